#include "park/area/attractions/attraction_controller.h"

#include "app/completion_counter.h"
#include "assets/asset_bundle_manager.h"
#include "net/api_manager.h"
#include "park/area/area_look.h"
#include "park/area/attractions/attraction_menu.h"
#include "park/area/common_area_scene.h"
#include "park/area/popups/boost_result_popup.h"
#include "park/area/popups/reduce_time_attraction_popup.h"
#include "park/stage/spine_manager.h"
#include "rewards/results/receives_result_list_popups.h"
#include "rewards/results/receives_result_single_popup.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(Common::AttractionObject, Component, OnClick)
REGISTER(Common::AttractionController, Common::AttractionObject)
REGISTER(Common::TimeAttractionController, Common::AttractionObject)
REGISTER(Common::CommonAreaUIManager, Component)

namespace Common {
namespace {
using PopUpType = PopUpManager::PopUpType;

constexpr int kPressLayer = 1;
constexpr int kTutorialStall = 1, kLastWaveWithStock = 2;

bool MayGrow(const AttractionInfoBase& attraction) {
  return attraction.Level < attraction.MaxLevel && attraction.CanLvUp() == AttractionInfoBase::kPossible;
}
}  // namespace

// ---- both kinds -----------------------------------------------------------------------------------------------------
void AttractionObject::SetUp(const std::string& picture, Ref<Utility::CompletionCounter> counter) {
  objectAnimator = GetObject().GetAbove<Animator>();
  GetObject().layer = Layer::Default;  // on "UI" the stage would take a press on it for one on a button
  Ref<PointerEvents> events = GetObject().GetOrAdd<PointerEvents>();
  events->click.Set({this, [this](const PointerEvent&) { OnClick(); }});
  events->down.Set({this, [this](const PointerEvent&) { OnDown(); }});
  events->up.Set({this, [this](const PointerEvent&) { OnUp(); }});

  counter->Increment();
  auto arrived = [this, counter] {
    GetObject().Parent()->Child(1)->GetBelow<Image>(WithHidden)->picture = Get<Image>()->picture;
    counter->Decrement();
  };
  auto missing = [this, arrived] {
    Get<Image>()->picture = Picture::Find(AreaLook::CoveredAttraction);
    arrived();
  };
  AssetBundleManager::GetTexture(picture, Get<Image>(), {this, arrived}, {this, missing});
}

bool AttractionObject::TakesTouches() const {
  const TouchState state = SpineManager::instance()->TouchState;
  return state != TouchState::HoldUnit && state != TouchState::Land;
}

void AttractionObject::OnDown() {
  if (!TakesTouches() || SpineManager::instance()->IsTouchUnit()) return;
  objectAnimator->Play("Down", kPressLayer, 0);
  isDown = true;
}

void AttractionObject::OnUp() {
  if (std::exchange(isDown, false)) objectAnimator->Play("Up", kPressLayer, 0);
}

// ---- the main attraction --------------------------------------------------------------------------------------------
void AttractionController::Initialize(Ref<Utility::CompletionCounter> counter, Ref<CommonAreaScene> commonAreaScene,
                                      Ref<CommonAreaMenuPanel> menuPanel) {
  using namespace Utility::ClientAPI;
  scene = commonAreaScene;
  menu = menuPanel;
  AttractionInfo& model = scene->AttractionInfo();
  model.GetItemListForLvUp();

  const MainAttractionState state = model.GetState();
  const bool idle = state == MainAttractionState::Default;
  boosting->SetActive(state == MainAttractionState::Boost);
  boostComplete->SetActive(state == MainAttractionState::Complete);
  lvBalloon->SetActive(MayGrow(model));
  boostableBalloon->SetActive(idle && !MayGrow(model) && model.CanBoost());
  bonus->SetActive(BoostFlag(BoostParentObject::Attraction) != BoostType::Invalide && !scene->isTutorial);
  SetUp(AreaLook::MainAttractionPicture(model.ImagePath), counter);
}

void AttractionController::OnUpdate() {
  if (!scene || isCollecting) return;
  const AttractionInfo& model = scene->AttractionInfo();
  const MainAttractionState state = model.GetState();
  if (state == MainAttractionState::Boost)
    timer->text = UICommonUtility::GetRemainingTimeString(model.GetBoostRemainingTime());
  if (state == MainAttractionState::Complete && !boostComplete->Active()) ShowBoostFinish();
  lvBalloon->SetActive(MayGrow(model));
}

void AttractionController::ShowBoostFinish() {
  boostComplete->SetActive(true);
  lvBalloon->SetActive(false);
  boosting->SetActive(false);
}

void AttractionController::OnClick() {
  if (!TakesTouches() || isCollecting) return;
  if (scene->AttractionInfo().GetState() == MainAttractionState::Complete && boostComplete->Active()) {
    StartTask(Collect());
    return;
  }
  objectAnimator->Play("Select");
  menu->ShowMainAttraction(objectAnimator);
}

Task AttractionController::Collect() {
  isCollecting = true;
  boostComplete->SetActive(false);
  scene->AreaInfo().SavePreData();
  Answer<std::optional<API::BoostResult>> reply;
  co_await APIManager::Get<API::BoostResult>("attraction/boost_done", reply, {},
                                             {{"attraction_id", scene->AttractionInfo().AttractionId}});
  isCollecting = false;
  if (reply.Given()) BoostResultPopup::Present(co_await reply, scene);
}

// ---- time attractions -----------------------------------------------------------------------------------------------
TimeAttractionInfo& TimeAttractionController::Model() const {
  return scene->TimeAttractionInfo().at(std::size_t(index));
}

void TimeAttractionController::Initialize(Ref<Utility::CompletionCounter> counter, Ref<CommonAreaScene> commonAreaScene,
                                          Ref<CommonAreaMenuPanel> menuPanel) {
  if (index >= std::ssize(commonAreaScene->TimeAttractionInfo())) {
    GetObject().Parent()->SetActive(false);  // the area has fewer of them
    return;
  }
  scene = commonAreaScene;
  menu = menuPanel;
  onClickAction = {this, &TimeAttractionController::OpenMenu};
  CheckStockNum();
  Model().GetItemListForLvUp();
  prevState = Model().GetState();

  const bool tutorialStock =
      scene->isTutorial && index == kTutorialStall && scene->GetTutorialWave() <= kLastWaveWithStock;
  balloon->SetActive(tutorialStock);
  stockNum->text = std::to_string(tutorialStock ? 1 : Model().StockNum);
  lvBalloon->SetActive(!tutorialStock && MayGrow(Model()));
  if (!scene->isTutorial && prevState == TimeAttractionState::Receive) ShowBalloon();
  SetUp(AreaLook::TimeAttractionPicture(index, Model().ImagePath), counter);
}

void TimeAttractionController::CheckStockNum() {
  stockTimer.Stop();
  const double seconds = Model().CheckStockNum();
  constexpr double kLongestWait = 1;  // the park's clock goes on while the game stands still
  if (seconds > 0)
    stockTimer =
        After(float(std::min(seconds, kLongestWait)), {this, &TimeAttractionController::CheckStockNum}, Timing::Real);
}

void TimeAttractionController::ShowBalloon() {
  balloon->SetActive(true);
  lvBalloon->SetActive(false);
  onClickAction = {this, [this] { StartTask(Collect()); }};
}

void TimeAttractionController::OnUpdate() {
  if (!scene || scene->isTutorial || scene->IsShortCutAnimation) return;
  if (Model().GetState() != TimeAttractionState::Receive) return;
  if (std::exchange(prevState, TimeAttractionState::Receive) != TimeAttractionState::Receive) ShowBalloon();
  Model().CheckStockNum();
  stockNum->text = std::to_string(Model().StockNum);
}

bool TimeAttractionController::TakesTouches() const {
  return !scene->IsShortCutAnimation && AttractionObject::TakesTouches();
}

void TimeAttractionController::OnClick() {
  if (!TakesTouches()) return;
  const Callback<void()> action = onClickAction;  // it replaces itself
  action();
}

void TimeAttractionController::OpenMenu() {
  objectAnimator->Play("Select");
  scene->CurrentTimeAttractionIndex = index;
  menu->ShowTimeAttraction(index, objectAnimator);
}

void TimeAttractionController::BeginCollecting() {
  scene->CurrentTimeAttractionIndex = index;
  onClickAction = {};
  balloon->SetActive(false);
  scene->AreaInfo().SavePreData();
}

Task TimeAttractionController::Collect() {
  menu->HideMenu();  // it may show the other one, which is no longer the current
  BeginCollecting();
  const std::optional<API::StockResult> result = co_await ReceiveStock(Model().TimeAttractionId, StockRequest::Collect);
  if (!result) {
    ShowBalloon();
    co_return;
  }
  scene->Refresh();
  if (result->recieved_time_attraction_stock_item_id_arr.size() < 2)
    PopUpManager::OpenPopUp<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle)
        ->OpenTimeAttraction(scene, *result);
  else
    PopUpManager::OpenPopUp<ReceivesResultMultipleEventPopup>(PopUpType::ReceivesResultMultipleEvent)
        ->OpenTimeAttraction(scene, *result);
}

void TimeAttractionController::PlayShortCutAnimation() {
  if (objectAnimator) objectAnimator->Play("ShortTime", 0, 0);
}

void TimeAttractionController::TutorialShowBalloon() {
  BeginCollecting();
  scene->CurrentTimeAttractionIndex = kTutorialStall;
  scene->Refresh();
  balloon->SetActive(false);  // the wave has not moved on yet, so the refresh has brought it back
  PopUpManager::OpenPopUp<ReceivesResultMultipleEventPopup>(PopUpType::ReceivesResultMultipleEvent)
      ->TutorialOpenTimeAttraction(scene);
  PopUpManager::RemoveOutSideButton();
}

// ---- all three ------------------------------------------------------------------------------------------------------
Task CommonAreaUIManager::Initialized(Ref<CommonAreaScene> commonAreaScene, Ref<CommonAreaMenuPanel> menu) {
  Answer<> complete;
  Ref<Utility::CompletionCounter> counter = Utility::CompletionCounter::Create(complete);
  GetObject().SetActive(true);
  mainAttraction->Initialize(counter, commonAreaScene, menu);
  for (auto& stall : subAttractionList) stall->Initialize(counter, commonAreaScene, menu);
  co_await complete;
}

void CommonAreaUIManager::SetShortCutAnimation() {
  for (auto& stall : subAttractionList) stall->PlayShortCutAnimation();
}
}  // namespace Common
