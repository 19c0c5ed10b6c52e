#pragma once
#include "app/engine.h"
class ErrorPopupPanel;

// What the deck screens and their popups do in the same way.
namespace DeckParts {
inline constexpr const char* kNeedsACard = "カードは必ず1枚以上デッキに設定する必要があります";

// Hands over a new fighter in that costume, below `place`. A newer call for the same place, or its end, discards it.
Task LoadFigure(Ref<Object> place, std::int64_t costume, Callback<void(Ref<Object>)> done);

// Shows the mask until the popup is hidden or gone.
Task MaskWhileOpen(Ref<Object> mask, Ref<Object> popup);

// Keeps a list at its top, and still, while the popup around it comes in.
Task RestAtTop(Ref<ScrollView> list);

// Like ClosePopupAround, but in a panel of the scene's own the content stays in view while the panel leaves.
void CloseFrameAround(Ref<Object> content);

// A sentence with one button.
void Tell(Ref<ErrorPopupPanel> panel, std::string message, std::string title = "確認", Callback<void()> closed = {});

// "コメット, ノヴァ".
std::string NickNames(const std::vector<std::int64_t>& heroes);

// That of the hero's team, dark enough for small text on white.
Colour TeamColour(std::int64_t hero);
}  // namespace DeckParts
