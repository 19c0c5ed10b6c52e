#include "rewards/results/receives_result_list_popups.h"

#include "assets/audio_manager.h"
#include "cards/widgets/common_card_s.h"
#include "park/area/common_area_scene.h"
#include "rewards/results/stock_receipt.h"
#include "rewards/reward_view.h"
#include "ui/infinite_scroll.h"
#include "ui/showing.h"

using Things = std::vector<Utility::BaseItemData>;
using Utility::Const::ItemType;

// A line of ReceivesResultMultiplePopup.
class ReceivesResultMultipleNode : public IScrollNode {
 public:
  FIELDS(parentPopup, receiveText, itemImage, card)

  void UpdateItem(int index) override {
    receiveText->text = parentPopup->ReceiveTextArray.at(index);
    RewardView::ShowThing(parentPopup->things.at(index), itemImage, card);
  }

 private:
  Ref<ReceivesResultMultiplePopup> parentPopup;
  Ref<Text> receiveText;
  Ref<Image> itemImage;
  Ref<CommonCardS> card;
};

// A row of ReceivesResultMultipleEventPopup.
class ReceivesResultMultipleEventNode : public IScrollNode {
 public:
  FIELDS(parentPopup, itemImage, card, nameText, numText, partitionLine)

  void UpdateItem(int index) override {
    const Things& things = parentPopup->ReciveItemData;
    nameText->text = RewardView::NameAndNum(things.at(index));
    numText->text = RewardView::Times(things[index].Num);
    partitionLine->SetActive(index + 1 != int(things.size()));
    RewardView::ShowThing(things[index], itemImage, card);
  }

 private:
  Ref<ReceivesResultMultipleEventPopup> parentPopup;
  Ref<Image> itemImage;
  Ref<CommonCardS> card;
  Ref<Text> nameText, numText;
  Ref<Object> partitionLine;
};

REGISTER(ReceivesResultMultiplePopup, Component)
REGISTER(ReceivesResultMultipleNode, IScrollNode)
REGISTER(ReceivesResultMultipleEventPopup, Component)
REGISTER(ReceivesResultMultipleEventNode, IScrollNode)

namespace {
constexpr int kTutorialStockItem = 2207;
}  // namespace

void ReceivesResultMultiplePopup::Open(ReceivesResultSinglePopup::Type type, Things list, bool isDiscardDress,
                                       bool cantReceiveExist) {
  using enum ReceivesResultSinglePopup::Type;
  if (type == PRESENT_BOX)
    OpenPresentBox(std::move(list), isDiscardDress, cantReceiveExist);
  else if (type == MISSION)
    OpenMission(std::move(list), isDiscardDress);
  else if (type == CAN_NOT_RECEIVE)
    OpenCanNotReceive(std::move(list));
}

void ReceivesResultMultiplePopup::OpenPresentBox(Things list, bool isDiscardDress, bool cantReceiveExist) {
  for (auto& thing : list)
    if (thing.Type == ItemType::CARD) thing.Name = RewardView::WithHero(thing.Name, thing.PK);
  const bool allWell = !isDiscardDress && !cantReceiveExist;
  ShowList(std::move(list), allWell ? presentBoxReceiveText : presentBoxSingleErrorText,
           isDiscardDress || !cantReceiveExist);

  presentBoxSingleErrorReceiveErrorText->SetActive(cantReceiveExist);
  presentBoxSingleErrorDuplicationErrorText->SetActive(isDiscardDress);
  Vec3 place = presentBoxSingleErrorDuplicationErrorText->LocalPosition();
  place.y = cantReceiveExist ? -40 : -17;
  presentBoxSingleErrorDuplicationErrorText->SetLocalPosition(place);
}

void ReceivesResultMultiplePopup::OpenMission(Things list, bool isDiscardDress) {
  ShowList(std::move(list), isDiscardDress ? missionDuplicationErrorText : missionText, true);
}

void ReceivesResultMultiplePopup::TellOfPresentBox() { ShowOnly(messages->Children(), presentBoxText); }

void ReceivesResultMultiplePopup::OpenCanNotReceive(Things list) {
  ShowList(std::move(list), presentBoxErrorText, false);
}

void ReceivesResultMultiplePopup::OpenLimitBreakItems(Things list) { ShowList(std::move(list), {}, true); }

void ReceivesResultMultiplePopup::OpenTimeAttraction(Ref<CommonAreaScene> scene, const API::StockResult& result) {
  timeAttractionText->text = StockReceipt::Sentence(*scene, false);
  ShowList(StockReceipt::Things(result), timeAttractionText->GetObject(), true);
}

void ReceivesResultMultiplePopup::ShowList(Things list, Ref<Object> message, bool celebrate) {
  things = std::move(list);
  ReceiveTextArray.clear();
  for (auto& thing : things) ReceiveTextArray.push_back("・" + RewardView::NameAndNum(thing));
  ShowOnly(messages->Children(), message);
  titleIcon->SetActive(celebrate);
  if (celebrate) AudioManager::Play("SE_Common", "SE_AreaItemGet");
  RewardView::FillList(scroll, int(things.size()));
  RewardView::ShowListAfter(.25f, scroll);
}

void ReceivesResultMultipleEventPopup::MaxLimitBreakReword(Things list) {
  ShowList(std::move(list), "受け取り結果", maxLimitBreakReward);
}

void ReceivesResultMultipleEventPopup::OpenEventBattleReward(Things list, int eventPoint) {
  eventPointText->text = std::to_string(eventPoint);
  ShowList(std::move(list), "イベント報酬", eventPointText->GetObject().Parent());
}

void ReceivesResultMultipleEventPopup::ScoutDress(Things list) {
  Detail1Text->text = "以下の衣装を受け取りました";
  ShowList(std::move(list), "衣装獲得", Detail1Text->GetObject());
}

void ReceivesResultMultipleEventPopup::OpenTimeAttraction(Ref<CommonAreaScene> scene, const API::StockResult& result) {
  ShowStock(scene, StockReceipt::Things(result));
}

void ReceivesResultMultipleEventPopup::TutorialOpenTimeAttraction(Ref<CommonAreaScene> scene) {
  ShowStock(scene, {*Utility::ItemManager::GetItem(ItemType::ITEM, kTutorialStockItem, 1)});
}

void ReceivesResultMultipleEventPopup::ShowStock(Ref<CommonAreaScene> scene, Things list) {
  timeAttractionText->text = StockReceipt::Sentence(*scene, true);
  ShowList(std::move(list), "受け取り結果", timeAttractionText->GetObject());
}

void ReceivesResultMultipleEventPopup::ShowList(Things list, std::string title, Ref<Object> message) {
  ReciveItemData = std::move(list);
  titleText->text = std::move(title);
  ShowOnly(messages->Children(), message);
  AudioManager::Play("SE_Common", "SE_AreaItemGet");
  RewardView::FillList(scroll, int(ReciveItemData.size()));
  RewardView::ShowListWhenOpened(scroll);
}
