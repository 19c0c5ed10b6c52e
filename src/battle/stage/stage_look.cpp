#include "battle/stage/stage_look.h"
#include <fmt/format.h>
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_type.h"
#include "home/shell/header_controller.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

namespace ClientAPI = Utility::ClientAPI;

namespace {
// Any other boost raises the rewards.
bool LowersCost(ClientAPI::BoostType boost) {
  return boost == ClientAPI::BoostType::BPCostHalf || boost == ClientAPI::BoostType::BPCostFourth;
}

void onShadowCharacterCreated(Ref<Object> character, Ref<Image> shadow) {
  if (const Ref<Object> face = character->Child("Face")) face->SetActive(false);
  const Ref<Object> clothing = character->Child("Clothing");
  if (!clothing) return;
  for (const auto& part : clothing->AllBelow<Image>(WithHidden)) {
    part->colour = shadow->colour;
    part->material = shadow->material;
  }
}
}  // namespace

namespace StageLook {
void ShowDifficulty(Ref<Object> icons, const DB::Model::Quest& quest) {
  const std::string word = LowerCase(StageDataManager::instance().GetDifficultyText(quest));
  for (const auto& icon : icons->Children()) icon->SetActive(Contains(LowerCase(icon->name), word));
}

const char* DifficultyColour(int difficulty) {
  switch (difficulty) {
    case QuestDifficulty::Easy: return "#8ceec0";
    case QuestDifficulty::Normal: return "#b3f7fd";
    case QuestDifficulty::Hard: return "#ffbebe";
    default: return "";
  }
}

void ShowTitle(Ref<Object> variants, const DB::Model::Quest& quest) {
  const std::string team = quest.team_id == 0 ? "Joint" : std::to_string(quest.team_id);
  ShowTitle(variants, IsOfEvent(StageType(quest.type)) ? "Event" : team, quest);
}

void ShowTitle(Ref<Object> variants, const std::string& mark, const DB::Model::Quest& quest) {
  UICommonUtility::ShowHideChildGo(variants, mark);
  for (const auto& variant : variants->Children()) variant->GetBelow<Text>(WithHidden)->text = quest.name;
}

std::string PosterPath(int image) {
  return fmt::format("Assets/AssetBundle/Images/Battle/Image/BattleImage{}.png", image);
}

std::string EventPosterPath(int image) {
  return fmt::format("Assets/AssetBundle/Images/Event/Battle/EventBattleImage{}.png", image);
}

void ShowBossPoster(Ref<Image> poster, const DB::Model::Quest& quest) {
  const bool ofEvent = IsOfEvent(StageType(quest.type));
  int image = quest.image_id;
  if (quest.IsEventSpecialBoss()) image += PosterOfPresentBoss;
  if (image < 1) image = ofEvent ? PlainEventBossPoster : PlainPoster;
  AssetBundleManager::GetTexture(ofEvent ? EventPosterPath(image) : PosterPath(image), poster);
}

void ShowBoostIcon(const std::vector<Ref<Object>>& icons, ClientAPI::BoostType boost) {
  ShowOnly(icons, int(boost) - 1);
}

int ShowBoostedCost(ClientAPI::BoostParentObject place, int cost, const std::vector<Ref<Object>>& icons) {
  const bool tutorial = *HeaderController::isTutorial || QuestDataManager::instance().IsTutorial;
  const ClientAPI::BoostType boost = tutorial ? ClientAPI::BoostType::Invalide : ClientAPI::BoostFlag(place);
  ShowBoostIcon(icons, boost);
  return LowersCost(boost) ? ClientAPI::BoostRateResult(place, cost) : cost;
}

void ShowBossStand(const std::string& bossStand, Ref<Image> figure, Ref<Image> shadow) {
  for (const Ref<Image> place : {figure, shadow})
    for (const auto& earlier : place->GetObject().Children()) Destroy(earlier);
  if (bossStand.empty()) return;
  UICommonUtility::ShowSpecialBossStand(
      bossStand, shadow, {shadow, [shadow](Ref<Object> character) { onShadowCharacterCreated(character, shadow); }});
  UICommonUtility::ShowSpecialBossStand(bossStand, figure);
}

std::string BpText() {
  return fmt::format("{}/{}", StageDataManager::instance().GetBp(), StageDataManager::instance().GetMaxBp());
}

std::string CostText() {
  const auto isCheaper = [](auto place) { return LowersCost(ClientAPI::BoostFlag(place)); };
  const int cost = StageDataManager::instance().QuestCost;
  if (isCheaper(ClientAPI::BoostParentObject::HeroShow) || isCheaper(ClientAPI::BoostParentObject::BattleStart))
    return fmt::format("<color=#ff4e00>{}</color>", cost);
  return std::to_string(cost);
}

std::int64_t OriginOf(std::int64_t event) {
  for (auto& top : TableManager<DB::StoryEventTop>::GetData())
    if (top.event_id == event) return top.origin_id;
  return event;
}
}  // namespace StageLook
