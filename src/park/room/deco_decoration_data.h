#pragma once
#include "net/records/names.h"
#include "park/stage/grid_creater.h"

namespace Deco {
// One piece of the room's owner: the owner's row, the master row and, when it is sold, the shop's row.
class DecorationData : public Entity {
 public:
  // The `status` of the owner's row: not owned, in stock, in the room.
  MEMBER_ENUM(EnumState, NONE, STOCK, PUTON)
  MEMBER_ENUM(EnumMainType, FURNITURE, INTERIOR, THEME, OTHER)

  // The master row's `m_category`. DecorationSubType reads some of these numbers otherwise: never convert.
  MEMBER_ENUM(EnumSubType, DESK = 11, CHAIR, STORAGE, LIGHT, FURNITURE_OTHERS = 19, GOODS = 21, PLANT, SCREEN, POSTER,
              INTERIOR_OTHERS = 29, FLOOR = 31, PAPER, THEME_OTHERS = 39, OTHERS = 99)

  // Of one cell of a floor piece's obstacle.
  static constexpr float WidthSize = .65f, HeightSize = .27f;

  DecorationData(DB::UserDecoration* owned, DB::Decoration* master, DB::Shop* sold)
      : userDecoration(owned), decotation(master), shop(sold) {}

  DB::UserDecoration* userDecoration;  // the store's own row
  DB::Decoration* decotation;
  DB::Shop* shop;                            // null: not on sale
  std::optional<Common::GridInfo> gridInfo;  // where the editor last dropped it
  bool isUpdated = false;                    // its place must still be saved

  // Master data part the lines of a name by an empty line: `lineBreak` takes its place.
  static std::string NameOf(const DB::Decoration&, std::string_view lineBreak = "\n");

  std::string Name() const { return NameOf(*decotation); }

  // Else it hangs on the wall.
  bool CanPlaceFloor() const;

  bool isPutInRoom() const;
  bool IsStock() const;

  // In stock or in the room.
  bool IsHad() const;

  bool InShop() const { return shop; }

  // Names its pictures: "11001".
  std::string PrefabName() const;

  // OTHER for an unknown category.
  EnumMainType MainType() const;

  EnumSubType SubType() const;

  // Floor covering or wallpaper.
  bool isThema() const;

  // Empty for categories without a name.
  std::string GetSubTypeString() const;

  std::string GetMainTypeString() const;

  void SetUpdateState() { isUpdated = true; }
};
}  // namespace Deco
