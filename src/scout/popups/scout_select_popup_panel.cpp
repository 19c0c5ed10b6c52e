#include "scout/popups/scout_select_popup_panel.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "app/template_queue.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "ui/change_text.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(ScoutSelectPopupPanel, ScoutPopupHost)
REGISTER(ScoutSelectCardUI, ScoutPage, OnClickOKButton)
REGISTER(ScoutSelectConfirmUI, ScoutPage, OnScoutBtnClicked)

using Utility::Const::ItemType;

namespace {
constexpr int kParkedCells = 20;

// The cards that this way to pay can bring, in the order of the table.
std::vector<const DB::GachaTable*> PrizesOf(const GachaInfo& option) {
  std::vector<const DB::GachaTable*> prizes;
  const DB::GachaConsume* way = TableManager<DB::GachaConsume>::Get(option.ConsumeId);
  for (const DB::GachaTable& row : TableManager<DB::GachaTable>::GetData())
    if (way && row.group_id == way->table_group_id && TableManager<DB::Card>::Get(row.prize_id)) prizes.push_back(&row);
  return prizes;
}

DB::UserCard* OwnCopy(std::int64_t card) { return CardDataManager::instance().GetUserCardByCardID(card); }
}  // namespace

void ScoutSelectPopupPanel::OpenSelectCard(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  if (!IsOpen()) ShowCards(scout, option);
}

void ScoutSelectPopupPanel::ShowCards(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  ShowPage(SelectScoutCardObj);
  SelectScoutCardObj->Get<ScoutSelectCardUI>()->Initialize(scout, option);
}

void ScoutSelectPopupPanel::OpenSelectConfirmObj(Shared<ScoutData> scout, Shared<GachaInfo> option, int cardId,
                                                 const DB::UserCard* cardData) {
  ShowPage(SelectScoutConfirmObj);
  SelectScoutConfirmObj->Get<ScoutSelectConfirmUI>()->Initialize(scout, option, cardId, cardData);
}

void ScoutSelectCardUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  Remember(scout, option);
  selectedId = -1;
  enableButton->SetActive(false);
  focusFrame->SetActive(false);
  focusFrame->SetParent(GetObject(), Keep::Local);

  if (!cardQueue) cardQueue = new TemplateQueue(CardTemplate, kParkedCells);
  UICommonUtility::EnqueueAllChilds(*cardQueue, CardScrollRect->content->GetObject());
  for (const DB::GachaTable* prize : PrizesOf(*option)) AddCell(*TableManager<DB::Card>::Get(prize->prize_id));
  CardScrollRect->content->LayoutNow();
  CardScrollRect->SetPosition({0, 1});
}

void ScoutSelectCardUI::AddCell(DB::Card& master) {
  Ref<Object> cell = cardQueue->DequeueGo();
  cell->SetParent(CardScrollRect->content->GetObject(), Keep::Nothing);
  Ref<CommonCardS> widget = cell->GetBelow<CommonCardS>();
  widget->Set(&master, OwnCopy(master.id), nullptr, CommonCardBase::SceneFilter::SelectScout);
  widget->SetCardButtonActionSelectScout({this, &ScoutSelectCardUI::ChangeFocus});
  widget->SetNotPossession(false);
}

void ScoutSelectCardUI::ChangeFocus(Ref<CommonCardS> widget) {
  focusFrame->SetParent(widget->GetObject(), Keep::Nothing);
  focusFrame->SetLocalPosition({2, 2, 0});
  focusFrame->SetIndex(0);
  focusFrame->SetActive(true);
  selectedId = int(widget->CardId);
  selectedCardData = OwnCopy(selectedId);
  enableButton->SetActive(true);
}

void ScoutSelectCardUI::OnClickOKButton() {
  if (selectedId < 0 || !CanCancelBtn) return;
  GetObject().GetAbove<ScoutSelectPopupPanel>()->OpenSelectConfirmObj(scoutData, gachaInfo, selectedId,
                                                                      selectedCardData);
}

void ScoutSelectCardUI::OnDestroy() { Destroy(cardQueue); }

void ScoutSelectConfirmUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option, int picked,
                                      const DB::UserCard* cardData) {
  Remember(scout, option);
  cardId = picked;
  DB::Card* master = TableManager<DB::Card>::Get(cardId);
  if (!master) return Close();
  CardStatus status = CardStatus::DEFAULT;
  if (cardData)
    status = cardData->over_limit_count < master->limit_count ? CardStatus::LIMIT_OVER : CardStatus::CONVERSION;
  ShowOnly(typeLayout, int(status));
  Fill(typeLayout.at(int(status)), *master);
}

void ScoutSelectConfirmUI::Fill(Ref<Object> layout, DB::Card& master) {
  Ref<Object> place = layout->Child("Group/Cmn_SampleCardS");
  if (!card) card = Copy(Templates::Get("Prefabs/Common/CommonCardS"), place)->Get<CommonCardS>();
  card->GetObject().SetParent(place, Keep::Nothing);
  card->Set(&master, OwnCopy(master.id), nullptr, CommonCardBase::SceneFilter::SelectScoutConfirm);
  card->SetNotPossession(false);
  layout->Get<Text>("Group/NameText")->text = TeamInfo::GetHeroName(master.unit_id);
  layout->Get<Text>("Group/NickNameText")->text = master.name;

  const ItemType kind = gachaInfo->ConsumeType == ScoutData::ConsumeType::TICKET ? ItemType::ITEM : ItemType::DIA;
  const auto price = Utility::ItemManager::GetItem(kind, gachaInfo->FirstItemID()).value_or(Utility::BaseItemData{});
  if (!price.BundleID.empty())
    AssetBundleManager::GetItemSTexture(price.BundleID, layout->Get<Image>("CostItem/Cmn_SampleItemS"));
  layout->Get<Text>("CostItem/CostNumText")->text = std::to_string(gachaInfo->ItemNum);
  layout->Get<Text>("CostItem/HoldNumText")->text = ChangeText(price.Num, price.Num - gachaInfo->ItemNum);
}

void ScoutSelectConfirmUI::OnScoutBtnClicked() {
  if (TimeInfo::NowData() >= scoutData->EndTime) Host()->PopUpOutAnimation();  // makes room for the refusal
  for (const DB::GachaTable* prize : PrizesOf(*gachaInfo))
    if (prize->prize_id == cardId) return Draw(prize->id);
  Log::Error(fmt::format("scout {} does not offer the card {}", scoutData->ScoutID, cardId));
  OnCancelBtnClicked();
}

void ScoutSelectConfirmUI::OnCancelBtnClicked() {
  if (!CanCancelBtn) return;
  CanCancelBtn = false;
  Host()->PopUpOutAnimation();
  StartTask(BackToCards());
}

Task ScoutSelectConfirmUI::BackToCards() {
  co_await Seconds(kCloseSeconds);
  GetObject().GetAbove<ScoutSelectPopupPanel>()->ShowCards(scoutData, gachaInfo);
}
