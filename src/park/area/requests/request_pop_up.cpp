#include "park/area/requests/request_pop_up.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/detail_base.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "park/area/requests/request_result_pop_up.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "shop/shop_popups.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

REGISTER(Common::RequestPopUp, Common::BasePopup)

namespace Common {
namespace {
namespace ItemManager = Utility::ItemManager;
using PopUpType = PopUpManager::PopUpType;
using Utility::Const::ItemType;

enum RequestType { kItems, kOtherGoal };

constexpr std::size_t REQUEST_MAX = 3;
constexpr Vec2 ItemListPosLeft{-105, -9.5f}, ItemListPosMidLeft{-55, -9.5f}, ItemListPosCenter{0, -9.5f},
    ItemListPosMidRight{55, -9.5f}, ItemListPosRight{105, -9.5f};

// For one, two and three items.
constexpr Vec2 kSlotPlaces[REQUEST_MAX][REQUEST_MAX] = {{ItemListPosCenter},
                                                        {ItemListPosMidLeft, ItemListPosMidRight},
                                                        {ItemListPosLeft, ItemListPosCenter, ItemListPosRight}};

constexpr const char* kReport = "報告する";
constexpr int kTutorialWish = 20211;  // names an icon

void OpenDetails(const DB::Item& item) {
  PopUpManager::OpenPopUp<PopUpShopDetailItem>(PopUpType::ShopDetailItem)->Initialize(item);
}

std::vector<ItemInfo> WantedItems(const DetailBase& goal) {
  std::vector<ItemInfo> wanted;
  for (const auto& entry : goal.GetDataList())
    wanted.push_back({int(ItemType::ITEM), entry.id, "", ItemManager::GetNum(ItemType::ITEM, entry.id), entry.count});
  return wanted;
}
}  // namespace

void RequestPopUp::Show(const DB::Work& work, const DB::UserWork& uwork, Callback<void()> act, bool flag) {
  isConnect = false;
  workData = &work;
  success = act;
  const auto* guest = TableManager<DB::Guest>::Get(work.guest_id);
  const auto goal = Utility::ValuePurse::DetailData(work.detail, work.value, work.cls_name);
  title->text = work.name;
  name->text = guest ? guest->name : "";
  serif->text = work.serif;
  detail->text = goal->GetDetail();
  if (guest) AreaLook::ShowGuest(guestPlace, guest->spine_id, ConstantAnimation::Talk);

  const bool wantsItems = work.cls_name == "ItemList";
  ShowOnly(requestType, wantsItems ? kItems : kOtherGoal);
  progressText->text =
      fmt::format("達成率({}/{})", std::min(uwork.current_progress, uwork.max_progress), uwork.max_progress);
  if (wantsItems ? ShowItems(WantedItems(*goal)) : flag)
    ShowButton(kReport, {this, &RequestPopUp::OnClickReportButton});
  else if (work.cls_name == "HeroShow")
    ShowButton("ヒーローショー\nに行く", {this, [this] { OnClickGoHeroShowButton(*workData); }});
  else
    ShowButton(nullptr);
  ShowRewards();
}

bool RequestPopUp::ShowItems(const std::vector<ItemInfo>& wanted) {
  const std::size_t shown = std::min(wanted.size(), REQUEST_MAX);
  ShowOnly(requestItemParent, -1);
  for (std::size_t i = 0; i < shown; ++i) {
    const ItemInfo& line = wanted[i];
    const DB::Item* item = TableManager<DB::Item>::Get(line.ItemId);
    if (!item) continue;
    Ref<Object> slot = requestItemParent[i];
    const std::string held =
        AreaLook::Coloured(line.Num < line.NeedNum ? AreaLook::kShort : "#000000", std::to_string(line.Num));
    ShowSlot(slot, fmt::format("{}/{}", held, line.NeedNum));
    AssetBundleManager::GetItemSTexture(item->image_id, slot->Get<Image>("Icon"));
    slot->Get<Rect>()->pos = kSlotPlaces[shown - 1][i];
    slot->Get<Button>()->clicked.Set({this, [item] { OpenDetails(*item); }});
  }
  return std::ranges::all_of(wanted, [](const ItemInfo& line) { return line.Num >= line.NeedNum; });
}

void RequestPopUp::ShowSlot(Ref<Object> slot, std::string count) {
  slot->SetActive(true);
  slot->Get<Text>("TextBase/Num")->text = std::move(count);
  slot->Get<Button>()->clicked.Clear();
}

void RequestPopUp::ShowButton(const char* label, Callback<void()> action) {
  requestOnButton->SetActive(label != nullptr);
  requestButton->SetActive(label == nullptr);
  if (!label) return;
  Ref<Text> text = requestOnButton->GetBelow<Text>(WithHidden);
  text->text = label;
  text->size = text->text.find('\n') == std::string::npos ? 26 : 20;
  requestOnButton->GetOrAdd<Button>()->clicked.Set(action);
}

// Everything that any request may give.
void RequestPopUp::ShowRewards() {
  resultHeading->SetActive(true);
  ShowOnly(resultItem->Children(), -1);
  std::vector<int> shown;
  for (const auto& prize : TableManager<DB::WorkPrize>::GetData()) {
    if (std::ranges::count(shown, prize.prize_id) > 0) continue;
    AssetBundleManager::GetItemTextureForID(ItemType(prize.prize_type), prize.prize_id, Utility::Const::Size::S,
                                            RewardIcon(int(shown.size())));
    shown.push_back(prize.prize_id);
  }
}

Ref<Image> RequestPopUp::RewardIcon(int index) {
  Ref<Object> icon =
      index < resultItem->ChildCount() ? resultItem->Child(index) : Copy(resultItem->Child(0), resultItem);
  icon->SetActive(true);
  return icon->Get<Image>();
}

void RequestPopUp::OnClickReportButton() {
  if (!isConnect) TaskManager::StartCoroutine(Report());
}

Task RequestPopUp::Report() {
  isConnect = true;
  CommonAreaScene::Shown()->AreaInfo().SavePreData();
  Answer<std::optional<API::WorkResult>> reply;
  co_await APIManager::Get<API::WorkResult>("work/report", reply, {}, {{"work_id", workData->id}});
  isConnect = false;
  if (!reply.Given()) {
    Log::Debug("失敗");
    co_return;
  }
  const API::WorkResult result = (co_await reply).value_or(API::WorkResult());
  PopUpManager::ReplacePopUp<RequestResultPopUp>(PopUpType::RequestResult)
      ->Show(*workData, result.pickuped_work_prize_id_arr, result.open_story_list);
  success();
}

void RequestPopUp::OnClickGoHeroShowButton(const DB::Work& work) {
  const WorkValue show = Json::Read<WorkValue>(work.value).value_or(WorkValue());
  for (const auto& quest : TableManager<DB::Model::Quest>::GetData()) {
    if (quest.team_id != show.id || quest.difficulty != show.value) continue;
    *PrepareBattleScene::ToStageType = StageType::HERO_SHOW;
    *PrepareBattleScene::ToQuestID = quest.id;
    AppSceneManager::ChangeScene<PrepareBattleScene>();
    return;
  }
}

std::optional<JsonToItemData> RequestPopUp::GetItemData(const std::string& _str) {
  return Json::Read<JsonToItemData>(_str);
}

void RequestPopUp::TutorialShow(Callback<void()> act, bool flag) {
  success = act;
  title->text = "グルメな迷子";
  name->text = "依頼：迷子の男の子";
  serif->text =
      "うぅ、お腹空いたよぉ……パパもママも\n"
      "どこかに行っちゃったし、もう最悪だよぉ！\n"
      "グスン！　せめて美味しいものがあれば、\n"
      "2人がボクのことを探しにきてくれるまで、\n"
      "いい子にして待っていられるんだけどなぁ";
  detail->text = "";
  AreaLook::ShowGuest(guestPlace, kTutorialGuest, ConstantAnimation::Talk);

  ShowOnly(requestType, kItems);
  ShowOnly(requestItemParent, 1);
  ShowSlot(requestItemParent[1], flag ? "1/1" : "0/1");
  AssetBundleManager::GetItemSTexture(kTutorialWish, requestItemParent[1]->Get<Image>("Icon"));
  ShowButton(flag ? kReport : nullptr);

  resultHeading->SetActive(false);
  ShowOnly(resultItem->Children(), -1);
  AssetBundleManager::GetItemSTexture(ItemManager::KisekiID, RewardIcon(0));
  AssetBundleManager::GetItemSTexture(kTutorialPrize, RewardIcon(1));
}

void RequestPopUp::TutorialOnClickReportButton() {
  PopUpManager::ReplacePopUp<RequestResultPopUp>(PopUpType::RequestResult)->TutorialShow();
  PopUpManager::RemoveOutSideButton();
  SpineManager::instance()->CalmGuest(SpineManager::kWorkGuest);
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  HeaderController::SetKiseki(std::to_string(RequestResultPopUp::kTutorialKiseki));
}
}  // namespace Common
