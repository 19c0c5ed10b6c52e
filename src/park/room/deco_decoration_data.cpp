#include "park/room/deco_decoration_data.h"

#include <algorithm>

#include "app/texts.h"
#include "net/records/park.h"
#include "net/records/player.h"

namespace Deco {
namespace {
using Main = DecorationData::EnumMainType;
using Sub = DecorationData::EnumSubType;

constexpr int kFloorType = 1;

struct Category {
  Sub sub;
  Main main;
  const char* name;
};

constexpr Category kCategories[] = {
    {Sub::DESK, Main::FURNITURE, "机"},
    {Sub::CHAIR, Main::FURNITURE, "椅子"},
    {Sub::STORAGE, Main::FURNITURE, "収納"},
    {Sub::LIGHT, Main::FURNITURE, "照明"},
    {Sub::FURNITURE_OTHERS, Main::FURNITURE, "その他"},
    {Sub::GOODS, Main::INTERIOR, "雑貨"},
    {Sub::PLANT, Main::INTERIOR, "植物"},
    {Sub::SCREEN, Main::INTERIOR, "衝立"},
    {Sub::POSTER, Main::INTERIOR, ""},
    {Sub::INTERIOR_OTHERS, Main::INTERIOR, "その他"},
    {Sub::FLOOR, Main::THEME, "床"},
    {Sub::PAPER, Main::THEME, "壁紙"},
    {Sub::THEME_OTHERS, Main::THEME, "その他"},
};

Category CategoryOf(Sub sub) {
  const auto* found = std::ranges::find(kCategories, sub, &Category::sub);
  return found != std::end(kCategories) ? *found : Category{sub, Main::OTHER, ""};
}
}  // namespace

std::string DecorationData::NameOf(const DB::Decoration& master, std::string_view lineBreak) {
  return ReplaceAll(master.name, "\n\n", lineBreak);
}

bool DecorationData::CanPlaceFloor() const { return decotation->type == kFloorType; }

bool DecorationData::isPutInRoom() const { return EnumState(userDecoration->status) == EnumState::PUTON; }

bool DecorationData::IsStock() const { return EnumState(userDecoration->status) == EnumState::STOCK; }

bool DecorationData::IsHad() const { return EnumState(userDecoration->status) != EnumState::NONE; }

std::string DecorationData::PrefabName() const { return std::to_string(decotation->id); }

Main DecorationData::MainType() const { return CategoryOf(SubType()).main; }

Sub DecorationData::SubType() const { return Sub(decotation->m_category); }

bool DecorationData::isThema() const { return SubType() == Sub::FLOOR || SubType() == Sub::PAPER; }

std::string DecorationData::GetSubTypeString() const { return CategoryOf(SubType()).name; }

std::string DecorationData::GetMainTypeString() const {
  constexpr const char* names[] = {"家具", "インテリア", "テーマ", "その他"};
  return names[int(MainType())];
}
}  // namespace Deco
