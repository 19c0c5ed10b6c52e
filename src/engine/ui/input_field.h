#pragma once
// A text that the player types.
#include "engine/ui/graphics.h"
#include "engine/ui/pointer.h"

namespace engine {
class InputField : public Component, public PointerTaker {   // shown by the first Text below it
 public:
  FIELDS(interactable, text, hint, limit, masked, changed, ended)
  bool interactable = true; std::string text, hint; int limit = 0; bool masked = false;      // limit in UTF-16 units; 0: none
  Callback<char32_t(char32_t)> accept;                       // the character, another one, or 0 to drop it
  Event<void(const std::string&)> changed, ended;
  void Refresh();                                            // after a change of `text` by code
  void Edit(), EndEdit();                                    // what a tap on it and the enter key do
  bool Editing() const { return editing_; }
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;
 protected:
  void OnCreate() override; void OnLateUpdate() override; void OnDisable() override;
 private:
  friend class InputCaret; friend struct Typing;
  void Type(std::string_view), Compose(std::string_view, int caret), Key(int);
  std::string Shown(const std::string&) const;
  Ref<Text> shown_; Ref<Object> caret_; std::string half_; int at_ = 0, halfAt_ = 0; bool editing_ = false; Colour ink_; double since_ = 0;
};
}  // namespace engine
