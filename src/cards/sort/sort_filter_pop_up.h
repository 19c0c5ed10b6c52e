#pragma once
#include "app/engine.h"

// Content of the popup type Sort.
class SortFilterPopUp : public Component {
 public:
  MEMBER_ENUM(Type, PresentBox, HeroCard)
  FIELDS(presentBoxSort, heroCardSort)
  Ref<Object> presentBoxSort, heroCardSort;
  void Open(Type);

  void OpenHeroCardSort() { Open(Type::HeroCard); }

  void OpenPrensetBoxSort() { Open(Type::PresentBox); }
};
