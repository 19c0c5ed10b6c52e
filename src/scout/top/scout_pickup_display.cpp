#include "scout/top/scout_pickup_display.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "scout/scout_figure.h"
#include "scout/scout_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(ScoutPickupDisplay, Component)

namespace {
constexpr float kSecondsEach = 5;
constexpr Vec3 kDropFrom{-160, 105, 0};
constexpr float kGround = 5, kFallPerFrame = 10;

constexpr std::pair<int, const char*> kOutlines[] = {{2, "#fb3295"}, {3, "#122763"}, {4, "#32b1d6"},
                                                     {5, "#f47f28"}, {6, "#18d278"}, {7, "#9d51a0"}};

Colour OutlineOf(int team) {
  Colour colour{1, 1, 1, 1};
  for (auto [known, code] : kOutlines)
    if (known == team && Colour::Parse(code, colour)) return colour;
  Log::Debug("invalid teamID");
  return colour;
}

std::vector<const DB::Card*> CostumeCardsOf(const ScoutData& scout) {
  std::vector<const DB::Card*> cards;
  const DB::Gacha* gacha = TableManager<DB::Gacha>::Get(scout.ScoutID);
  if (scout.Type != ScoutData::ScoutType::PREMIER_SCOUT || !gacha) return cards;
  if (ScoutData::FallSD(gacha->fall_sd) != ScoutData::FallSD::FALL_TRUE) return cards;
  for (const DB::GachaTable* prize : ScoutManager::GetTableList(scout))
    if (const DB::Card* card = TableManager<DB::Card>::Get(prize->prize_id); card && card->dress_id != 0)
      cards.push_back(card);
  return cards;
}
}  // namespace

void ScoutPickupDisplay::initializeHeroUI(const ScoutData& scout) {
  ScoutFigure::Clear(CharacterSDFrontGo->Child("Place"));
  heroGo = {};
  dressNum = 0;
  prizeIdList = CostumeCardsOf(scout);
  CharacterSDBackGo->SetActive(!prizeIdList.empty());
  CharacterSDFrontGo->SetActive(!prizeIdList.empty());
  if (prizeIdList.empty()) return;

  const std::string team = TeamInfo::GetTeamName(TeamInfo::GetTeamType(scout.GetPickUpHeroTeamType()), false);
  StartTask(UICommonUtility::LoadAndSetSprite(CharacterSDBackGo->Get<Image>("Glow"),
                                              "Images/Scout/Sd/Sdbase" + team + "_01"));
  charApper(*prizeIdList.front());
}

void ScoutPickupDisplay::charApper(const DB::Card& card) {
  timeCount = 0;
  heroGo = {};
  SpineUIColorChange(card);
  ScoutFigure::Show(CharacterSDFrontGo->Child("Place"), card.dress_id, {this, &ScoutPickupDisplay::OnFigureArrived});
}

int ScoutPickupDisplay::charApperNext(int shown) {
  const int next = (shown + 1) % int(prizeIdList.size());
  charApper(*prizeIdList[next]);
  return next;
}

void ScoutPickupDisplay::SpineUIColorChange(const DB::Card& card) {
  const DB::Unit* hero = TableManager<DB::Unit>::Get(card.unit_id);
  if (!hero) return;
  spineName->text = hero->name_l + " " + hero->name_f;
  spineNicName->text = card.name;
  spineName->outlineColour = OutlineOf(hero->team_id);
  spineNicName->outlineColour = spineName->outlineColour;
  AssetBundleManager::GetTexture(fmt::format("Assets/AssetBundle/Images/Scout/Sd/SdBase{}_01.png", hero->team_id),
                                 CharacterSDBackGo->Get<Image>("Base"));
}

void ScoutPickupDisplay::OnFigureArrived(Ref<Object> figure) {
  heroGo = figure;
  heroGo->layer = Layer::Default;
  heroGo->SetLocalPosition(kDropFrom);
  heroGo->SetLocalScale({100, 100, 100});
  anime = heroGo->GetBelow<Animator>();
  anime->Play("jump", 0, 0);
}

void ScoutPickupDisplay::OnUpdate() {
  if (prizeIdList.empty()) return;
  if (timeCount > kSecondsEach) {
    timeCount = 0;
    if (prizeIdList.size() > 1) dressNum = charApperNext(dressNum);
    return;
  }
  timeCount += Clock::delta;
  if (heroGo) Fall();
}

void ScoutPickupDisplay::Fall() {
  Vec3 place = heroGo->LocalPosition();
  if (place.y <= kGround) {
    if (anime->State().time >= 1) anime->Play("normal");
    return;
  }
  place.y -= kFallPerFrame;
  heroGo->SetLocalPosition(place);
  if (place.y <= kGround) anime->Play("land", 0, 0);
}
