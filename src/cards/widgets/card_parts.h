#pragma once
#include "app/engine.h"
#include "net/records/names.h"

class CommonCardLL;
class RecycleGridLayoutGroup;

// What cards, their cells and their popups do to the parts of their templates. A missing part is passed over.
namespace CardParts {
void Show(Ref<Object> part, bool on = true);
void HideChildren(Ref<Object> parent);

// Of children that stand for the teams in their order, that of one team, 2 to 8.
Ref<Object> ShowTeam(Ref<Object> parent, int team);

// The large card below that place; it is made at the first call.
Ref<CommonCardLL> PlaceLargeCard(Ref<Object> place);

// Hidden when there is no picture.
void ShowPicture(Ref<Image>, Shared<Picture>);

// In a row of limit-break icons, so many show their second child.
void LightIcons(Ref<Object> row, int count);

// The first heart fills up to the card's most; the second, whose parent only a bloomed card shows, with what is more.
void FillHearts(Ref<Image> first, Ref<Image> second, const DB::Card&, int trust, bool bloomed);

// False for none.
bool IsBloomed(const DB::UserCard*);

// The picture of a deck's cell, in size "S" or "M".
void LoadDeckPicture(const DB::Card&, const std::string& size, bool bloomed, Ref<Entity> target,
                     Callback<void(Shared<Picture>)> done);

// Shows so many entries from the top of the list, in the cells that it has already.
void RefillFromTop(Ref<RecycleGridLayoutGroup> grid, std::size_t count);
}  // namespace CardParts
