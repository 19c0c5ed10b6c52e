#include "heroes/road/hero_road_grid_ui.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "heroes/road/hero_road_panel.h"
#include "heroes/road/road_rules.h"
#include "net/records/player.h"
#include "ui/modal.h"

REGISTER(HeroRoadGridUI, Component)

using RoadRules::GridType;

namespace {
constexpr const char* kOpenFace = "BackBase/Released";
constexpr const char* kClosedFace = "BackBase/Unopened";

Ref<Object> SquareTemplate(const char* kind) {
  return Templates::Get(fmt::format("prefabs/Hero/HeroRoad/Cmn_HeroRoadSquare{}01", kind));
}

bool HasPlayed(Ref<Animator> animator, std::string_view state) {
  return !animator || animator->State().name != state || animator->State().time >= 1;
}
}  // namespace

// ---- building -------------------------------------------------------------------------------------------------------
void HeroRoadGridUI::SetBaseComponent(Ref<::HeroRoadPanel> parent) {
  if (parent) HeroRoadPanel = parent;
}

void HeroRoadGridUI::Initialize(const DB::UserCard* userCard, int squareBefore) {
  if (!userCard) return Log::Error(" *** DB取得エラー *** ");
  CardDataManager& cards = CardDataManager::instance();
  IsPlayAnim = false;
  gridIndex = squareBefore + 1;
  ShowSelection(false);
  FinishGo->SetActive(false);
  CommonUtility::DestroyAllChilds(HeroRoadSquareParentGo);

  const auto& data = cards.GetHeroRoadData(userCard->card_id)->GridList.at(std::size_t(gridIndex)).GridValue;
  Ref<Object> resObj = GetGetResourceRaodData(data);
  if (!resObj) return Log::Error(" *** get error data *** ");
  squareObj = Copy(resObj, HeroRoadSquareParentGo);
  Log::Debug(" *** squareObj *** = " + squareObj->name);
  squareAnimator = squareObj->Get<Animator>();
  selectAnimator = Get<Animator>();

  const bool open = cards.IsHeroRoadOpen(*userCard, gridIndex);
  squareObj->Child(kOpenFace)->SetActive(open);
  squareObj->Child(kClosedFace)->SetActive(!open);
  if (open) {
    PlayFinAnim();
  } else if (RoadRules::IsOutOfReach(cards.GetStatusLimit(*userCard, gridIndex))) {
    Log::Debug(" *** 未開放 *** ");
    SetUnableAnimaiton();
  } else {
    Log::Debug(" *** 開放 *** ");
  }
  if (RoadRules::IsStat(data.Type)) squareObj->Get<Text>("FrontBase/Text")->text = GetRoadInfoString(data);

  squareObj->GetOrAdd<Modal>();
  squareObj->GetOrAdd<Button>()->clicked.Set({this, [this] { HeroRoadPanel->OnGridBtnClicked(gridIndex); }});
}

Ref<Object> HeroRoadGridUI::GetGetResourceRaodData(const HeroRoadData::GridData& data) {
  switch (data.Type) {
    case GridType::HP: return SquareTemplate("Hp");
    case GridType::ATK: return SquareTemplate("Atk");
    case GridType::DEF: return SquareTemplate("Def");
    case GridType::VOICE: return SquareTemplate("Voice");
    case GridType::STORY: return SquareTemplate("Story");
    case GridType::ADVANCE: return {};
  }
  Log::Debug(" *** 例外 null *** ");
  return {};
}

std::string HeroRoadGridUI::GetRoadInfoString(const HeroRoadData::GridData& data) {
  const char* kind = RoadRules::NameOf(data.Type);
  return RoadRules::IsStat(data.Type) ? fmt::format("{}+{}", kind, RoadRules::AmountOf(data)) : kind;
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void HeroRoadGridUI::SetSelectInAnimation() {
  unable_ = false;
  ShowSelection(true);
  PlayOnSquare("SelectIn");
  if (selectAnimator) selectAnimator->Play("In", 0, 0);
  SetBlockRaCast(false);
}

void HeroRoadGridUI::OnUnSelectGrid() {
  unable_ = false;
  ShowSelection(false);
  PlayOnSquare("Default");
  SetBlockRaCast(true);
}

void HeroRoadGridUI::SetUnableAnimaiton() {
  unable_ = true;
  ShowSelection(false);
  PlayOnSquare("Unable");
}

void HeroRoadGridUI::SetBlockRaCast(bool enable) {
  if (Ref<Group> group = gridGrupCanvas->Get<Group>()) group->catches = enable;
}

void HeroRoadGridUI::ShowSelection(bool selected) {
  for (const Ref<Object>& decoration : SelectedGoList) decoration->SetActive(selected);
}

void HeroRoadGridUI::PlayOnSquare(const char* state) {
  if (squareAnimator) squareAnimator->Play(state, 0, 0);
}

// ---- opening --------------------------------------------------------------------------------------------------------
void HeroRoadGridUI::OnEnable() {
  CardDataManager::instance().RegisterCardCallback({this, &HeroRoadGridUI::onCardInfoChanged});
}

void HeroRoadGridUI::OnDisable() {
  CardDataManager::instance().UnRegisterCardCallack({this, &HeroRoadGridUI::onCardInfoChanged});
}

void HeroRoadGridUI::onCardInfoChanged(std::int64_t userCardID, CardDataManager::CardOperation) {
  const bool reached = HeroRoadPanel && userCardID == HeroRoadPanel->UserCardID &&
                       CardDataManager::instance().GetHeroRoadIndex(userCardID) == gridIndex;
  if (reached) StartTask(OnOpenGrid(false));
}

// A tap may play another state meanwhile: that ends the wait too.
Task HeroRoadGridUI::OnOpenGrid(bool playFinGoAnim) {
  if (!squareObj) co_return;
  IsPlayAnim = true;
  squareObj->Child(kOpenFace)->SetActive(true);
  PlayOnSquare("ChangeIn");
  if (selectAnimator) selectAnimator->Play("Out", 0, 0);
  co_await NextFrame();
  co_await Until([this] { return HasPlayed(squareAnimator, "ChangeIn") && HasPlayed(selectAnimator, "Out"); });

  squareObj->Child(kClosedFace)->SetActive(false);
  if (playFinGoAnim) PlayFinAnim();
  IsPlayAnim = false;
}

void HeroRoadGridUI::PlayFinAnim() {
  FinishGo->SetActive(true);
  FinishGo->GetBelow<Animator>(WithHidden)->Play("In", 0, 0);
}
