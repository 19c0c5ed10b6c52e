#include "app/template_queue.h"
#include "app/common_utility.h"

TemplateQueue::TemplateQueue(Ref<Object> templateGo, int count, Callback<void(Ref<Object>)> made)
    : template_(templateGo), root_(Object::Create(templateGo->name + "Root")) {
  for (int i = 0; i < count; ++i) {
    Ref<Object> copy = Copy(template_);
    made(copy);
    EnqueueGo(copy);
  }
}

void TemplateQueue::EnqueueGo(Ref<Object> object) {
  if (!object || !root_) return;
  object->SetParent(root_);
  object->SetActive(false);
  parked_.push_back(object);
}

Ref<Object> TemplateQueue::DequeueGo() {
  Ref<Object> object;
  while (!object && !parked_.empty()) {
    object = parked_.front();
    parked_.pop_front();
  }
  if (!object) object = Copy(template_);
  object->SetActive(true);
  return object;
}

void TemplateQueue::RemoveAllGo() {
  parked_.clear();
  if (root_) CommonUtility::DestroyAllChilds(root_);
}
