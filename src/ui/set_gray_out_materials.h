#pragma once
#include "app/engine.h"

// Everything below it, pictures and texts.
class SetGrayOutMaterials : public Component {
 public:
  FIELDS()
  void SetGrayOut();

  // As before.
  void SetGrayIn();

 private:
  struct DarkText {
    Ref<Text> text;
    Colour before;
  };

  bool grey_ = false;
  std::vector<Ref<Graphic>> graphics_;
  std::vector<DarkText> texts_;
};
