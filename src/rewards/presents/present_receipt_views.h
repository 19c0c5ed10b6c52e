#pragma once
// Plain receipts that take the present box's place in its popup level, and give it back when they are closed.
#include "app/engine.h"
#include "net/records/names.h"

class PresentReceiptView : public Component {
 public:
  FIELDS()
  void OnCloseBtnClicked();
};

// "Prefabs/Presents/ReceiveManyPresents".
class ReceiveManyPresentsUI : public PresentReceiptView {
 public:
  FIELDS(PresentTextRootGo, PresentTextGo)
  void SetData(const std::vector<DB::UserPresentBox*>& presents);

 private:
  Ref<Object> PresentTextRootGo;  // the content of its list
  Ref<Object> PresentTextGo;      // a line to copy
};

// "Prefabs/Presents/ReceiveOnePresent".
class ReceiveOnePresentUI : public PresentReceiptView {
 public:
  FIELDS(PresentText, ItemImage, DetailGo, ErrorGo)
  void SetData(const DB::UserPresentBox&);

 private:
  Ref<Text> PresentText;
  Ref<Image> ItemImage;
  Ref<Object> DetailGo, ErrorGo;  // it was received; it was not
};
