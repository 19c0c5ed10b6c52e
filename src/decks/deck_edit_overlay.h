#pragma once
#include "app/engine.h"

// The deck editor as it lies over another scene, which sleeps meanwhile.
namespace UICommonUtility {
inline Lasting<int> DeckEditIndex;  // the deck that it opens with, from 0

// Opens it over `scene`. back: runs when it has gone again.
void SetDeckEditData(std::string scene, Callback<void()> back, int deckIndex);

void BackToParentOfDeckEdit();
}  // namespace UICommonUtility
