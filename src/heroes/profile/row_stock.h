#pragma once
#include "app/template_queue.h"
#include "ui/ui_common_utility.h"

// The rows of a short list that is filled again and again: those of the last hero serve the next.
class RowStock {
 public:
  // Takes all rows out of the list, and scrolls it to its top.
  void Clear(Ref<ScrollView> list) {
    if (queue_) UICommonUtility::EnqueueAllChilds(*queue_, list->content->GetObject());
    list->content->pos = {};
  }

  // One more row, at the end.
  Ref<Object> Add(Ref<ScrollView> list, Ref<Object> pattern) {
    if (!queue_) queue_.emplace(pattern);
    Ref<Object> row = queue_->DequeueGo();
    row->SetParent(list->content->GetObject(), Keep::Nothing);
    return row;
  }

 private:
  std::optional<TemplateQueue> queue_;
};
