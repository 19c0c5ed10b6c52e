#pragma once
// A text that the player types.
#include "engine/ui/graphics.h"
#include "engine/ui/pointer.h"

namespace engine {
// Shown by the first Text below it.
class InputField : public Component, public PointerTaker {
 public:
  FIELDS(interactable, text, hint, limit, masked, changed, ended)

  bool interactable = true;
  std::string text, hint;
  int limit = 0;  // UTF-16 units; 0: none
  bool masked = false;

  Callback<char32_t(char32_t)> accept;  // the character, another one, or 0 to drop it
  Event<void(const std::string&)> changed, ended;

  // After a change of `text` by code.
  void Refresh();

  // What a tap on it and the enter key do.
  void Edit(), EndEdit();

  bool Editing() const { return editing_; }

  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 private:
  friend class InputCaret;
  friend struct Typing;
  void Type(std::string_view), Compose(std::string_view, int caret), Key(int);
  std::string Shown(const std::string&) const;
  Ref<Text> shown_;
  Ref<Object> caret_;
  std::string half_;
  int at_ = 0, halfAt_ = 0;
  bool editing_ = false;
  Colour ink_;
  double since_ = 0;
};
}  // namespace engine
