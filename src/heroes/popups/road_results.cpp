#include "heroes/popups/road_results.h"

#include <fmt/format.h>

#include <map>

#include "app/app_scene_manager.h"
#include "cards/card_data_manager.h"
#include "heroes/profile/hero_profile_scene.h"
#include "heroes/road/road_rules.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "park/room/editor/decoration_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(StatChangeView, Component)
REGISTER(PopUpStatusUp, StatChangeView)
REGISTER(PopUpVoiceOpen, Component)
REGISTER(PopUpEpisodeOpen, Component)
REGISTER(PopUpRoadStatus, Component)

using RoadRules::GridType;
using Tab = HeroProfilePanel::InfoType;

namespace {
constexpr float kRowStep = 40;

// What the last square of that kind in the range gives; 0 for none.
std::int64_t LastReward(const DB::Card& card, GridType kind, int startIndex, int gridIndex) {
  const std::int64_t after = RoadRules::SquareId(card.id, startIndex);
  const std::int64_t last = RoadRules::SquareId(card.id, gridIndex);
  std::int64_t reward = 0;
  for (const DB::Model::HeroRoad& square : TableManager<DB::Model::HeroRoad>::GetData())
    if (square.card_id == card.id && square.square_type == int(kind) + 1 && square.id > after && square.id <= last)
      reward = square.GetRewardValue();
  return reward;
}

void LeadToProfile(Ref<Object> button, std::uint32_t hero, Tab tab, const char* logLine) {
  const auto go = [hero, tab, logLine] {
    Log::Debug(logLine);
    *HeroProfileScene::otherSceneCallFlg = true;
    *HeroProfileScene::heroIDFromOtherScene = hero;
    *HeroProfileScene::tabTypeFromOtherScene = tab;
    AppSceneManager::ChangeScene<HeroProfileScene>();
  };
  button->Get<Button>()->clicked.Set({button, go});
}
}  // namespace

// ---- values ---------------------------------------------------------------------------------------------------------
std::array<Ref<Object>, 3> StatChangeView::Rows() const {
  return {BeforeHpText->GetObject().Parent(), BeforeAtkText->GetObject().Parent(), BeforeDefText->GetObject().Parent()};
}

void StatChangeView::HideRows() {
  for (const Ref<Object>& row : Rows()) row->SetActive(false);
}

void StatChangeView::ShowRow(const DB::UserCard& card, GridType stat, int gain) {
  const std::size_t index = std::size_t(stat);
  const float now = RoadRules::StatOf(card, stat);
  std::array{BeforeHpText, BeforeAtkText, BeforeDefText}.at(index)->text = fmt::format("{:.7g}", now - float(gain));
  std::array{AfterHpText, AfterAtkText, AfterDefText}.at(index)->text = fmt::format("{:.7g}", now);
  Rows()[index]->SetActive(true);
}

Vec3 StatChangeView::getTextPosition(int count) { return {0, kRowStep * float(1 - count % 3), 0}; }

void StatChangeView::setTextPosition() {
  std::vector<Ref<Object>> shown;
  for (const Ref<Object>& row : Rows())
    if (row->Active()) shown.push_back(row);
  float height = kRowStep / 2 * float(std::ssize(shown) - 1);
  for (const Ref<Object>& row : shown) {
    row->SetLocalPosition({0, height, 0});
    height -= kRowStep;
  }
}

void PopUpStatusUp::Set(std::int64_t userCardID, const std::vector<HeroRoadData::Grid>& gridDataList) {
  HideRows();
  const DB::UserCard* card = CardDataManager::instance().GetUserCard(userCardID);
  if (!card) return;
  std::map<GridType, int> gains;
  for (const HeroRoadData::Grid& grid : gridDataList)
    if (RoadRules::IsStat(grid.GridValue.Type)) gains[grid.GridValue.Type] += RoadRules::AmountOf(grid.GridValue);
  for (const auto& [stat, gain] : gains) ShowRow(*card, stat, gain);
  setTextPosition();
}

void PopUpStatusUp::SetBloomOpenWindow(const DB::CardEvolution*, const DB::UserCard& card) {
  HideRows();
  const DB::CardEvolution* bloom = CardDataManager::instance().GetEvolutionData(card.card_id);
  if (!bloom) return;
  if (bloom->HP >= 1) {
    ShowRow(card, GridType::HP, bloom->HP);
    ShowRow(card, GridType::ATK, bloom->ATK);
  }
  if (bloom->DEF >= 1) ShowRow(card, GridType::DEF, bloom->DEF);
  setTextPosition();
}

void PopUpStatusUp::AnnounceDecoration(const DB::UserCard& card) {
  const DB::CardEvolution* bloom = CardDataManager::instance().GetEvolutionData(card.card_id);
  if (bloom && bloom->decoration_id != 0)
    PopUpManager::OpenPopUp<PopUpDecorationOpen>(PopUpManager::PopUpType::DecorationOpen)->Set(card);
}

// ---- voices and episodes --------------------------------------------------------------------------------------------
void PopUpVoiceOpen::OpenVoice(const DB::Card& card, int startIndex, int gridIndex) {
  const DB::Voice* voice = TableManager<DB::Voice>::Get(LastReward(card, GridType::VOICE, startIndex, gridIndex));
  mesVoiceTitleText->text = voice ? voice->voice_name : "";
  LeadToProfile(voiceBtn, std::uint32_t(card.unit_id), Tab::VOICE, " *** ボイスへ *** ");
}

void PopUpEpisodeOpen::Set(const DB::Card& card, int startIndex, int gridIndex) {
  const auto* episode = TableManager<DB::StoryEpisode>::Get(LastReward(card, GridType::STORY, startIndex, gridIndex));
  mesEpisodeTitleText->text = episode ? episode->title : "";
  LeadToProfile(episodeBtn, std::uint32_t(card.unit_id), Tab::EPISODE, " *** エピソードへ *** ");
}

// ---- the whole road -------------------------------------------------------------------------------------------------
void PopUpRoadStatus::Set(std::int64_t card) {
  CardDataManager& cards = CardDataManager::instance();
  const DB::UserCard* own = cards.GetUserCardByCardID(card);
  const HeroRoadData* road = cards.GetHeroRoadData(card);
  if (!own || !road || road->GridList.empty()) return Log::Error(" HeroRoadData GET ERROR ");

  masuOpenNum->text = fmt::format("{}/{}", RoadRules::OpenedOf(*own), road->GridList.size());
  bloomingNum->text = fmt::format("{}/1", int(RoadRules::ProgressOf(*own).bloomed));
  const std::pair<GridType, Ref<Text>> lines[] = {{GridType::HP, hpOpenNum},
                                                  {GridType::ATK, atkOpenNum},
                                                  {GridType::DEF, defOpenNum},
                                                  {GridType::VOICE, voiceOpenNum},
                                                  {GridType::STORY, episodeOpenNum}};
  for (const auto& [kind, line] : lines) {
    const RoadRules::Tally tally = RoadRules::TallyOf(*own, *road, kind);
    line->text = fmt::format("{}/{}", tally.opened, tally.count);
  }
}
