#pragma once
// A choice among several texts.
#include "engine/ui/pointer.h"

namespace engine {
// Shows the selected option in its first Text; a tap opens the list.
class DropDown : public Component, public PointerTaker {
 public:
  FIELDS(options, value, changed)
  std::vector<std::string> options;
  int value = 0;
  Event<void(int)> changed;  // also when code sets `value`: in the late update

  // After a change of `options`.
  void Refresh();

  // "" when none is.
  std::string Selected() const;

  void Choose(int);
  void Close();
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 private:
  void Open();
  Ref<Object> list_;
  int last_ = 0;
};
}  // namespace engine
