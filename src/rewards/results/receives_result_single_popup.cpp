#include "rewards/results/receives_result_single_popup.h"

#include <fmt/format.h>

#include "app/team_info.h"
#include "assets/audio_manager.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/area/common_area_scene.h"
#include "rewards/results/stock_receipt.h"
#include "rewards/reward_view.h"

REGISTER(ReceivesResultSinglePopup, Component)

using Utility::Const::ItemType;

void ReceivesResultSinglePopup::Open(Type type, const Utility::BaseItemData& thing, bool discardDress,
                                     bool cantReceiveExist, int eventPoint) {
  Log::Debug(fmt::format("type = {}", ToText(type)));
  Log::Debug(fmt::format("ITEM_TYPE = {}", ToText(thing.Type)));
  HideAllBlocks();
  ShowTitleAndDetail(type, thing, discardDress, eventPoint);
  if (cantReceiveExist) Show(presentErrorReceiveErrorText);
  titleIcon->SetActive(type == Type::PRESENT_BOX || (type != Type::CAN_NOT_RECEIVE && !discardDress));
  if (titleIcon->Active()) AudioManager::Play("SE_Common", "SE_AreaItemGet");
  ShowPicture(thing);
  ShowName(thing);
}

void ReceivesResultSinglePopup::OpenTimeAttraction(Ref<CommonAreaScene> scene, const API::StockResult& result) {
  const auto things = StockReceipt::Things(result);
  const auto thing = things.empty() ? Utility::BaseItemData() : things.front();
  HideAllBlocks();
  Show(commonTitleText);
  Show(timeAttractionRewardText, StockReceipt::Sentence(*scene, true));
  titleIcon->SetActive(true);
  AudioManager::Play("SE_Common", "SE_AreaItemGet");
  ShowPicture(thing);
  Show(itemNameText, RewardView::NameAndNum(thing));
}

void ReceivesResultSinglePopup::HideAllBlocks() {
  if (presentSentence_.empty()) presentSentence_ = presentReceivedText->text;
  for (auto& group : blockGroups)
    for (auto& block : group->Children()) block->SetActive(false);
}

void ReceivesResultSinglePopup::Show(Ref<Object> part) {
  for (; part.Get() != &GetObject(); part = part->Parent()) part->SetActive(true);
}

void ReceivesResultSinglePopup::Show(Ref<Text> part) { Show(Ref<Object>(part->GetObject())); }

void ReceivesResultSinglePopup::Show(Ref<Text> part, std::string text) {
  part->text = std::move(text);
  Show(part);
}

void ReceivesResultSinglePopup::ShowTitleAndDetail(Type type, const Utility::BaseItemData& thing, bool discardDress,
                                                   int eventPoint) {
  switch (type) {
    case Type::PRESENT_BOX:
      Show(commonTitleText);
      Show(presentReceivedText, presentSentence_);
      break;
    case Type::CAN_NOT_RECEIVE:
      Show(commonTitleErrorText);
      Show(presentReceivedErrorText);
      break;
    case Type::MISSION:
      Show(commonTitleText);
      Show(missionRewardDetailGo);
      break;
    case Type::STORY_POPUP:
      Show(storyRewardTitleText);
      Show(storyRewardDetailGo);
      break;
    case Type::HERO_ROAD:
      Show(commonTitleText);
      Show(heroRoadGo);
      break;
    case Type::SCOUT_RESULT_GET_BONUS:
      Show(scoutBonusTitleText);
      Show(scoutBonusGo);
      break;
    case Type::SCOUT_RESULT_GET_COSTUME:
      Log::Debug("---------- 衣装獲得 ----------");
      Show(costumeTitleText);
      Show(costumeReceiveText);
      break;
    case Type::DISCARD_DRESS:
      Show(commonTitleText);
      Show(discardDress ? costumeDiscardText : costumeReceiveText);
      break;
    case Type::BATTLE_CHALLENGE_POPUP:
      Show(completeTitleText);
      Show(challengeCompleteGo);
      break;
    case Type::EVENT_BATTLE:
      Show(eventRewardTitleText);
      Show(thing.Type == ItemType::STORY ? eventStoryRewardText : eventRewardPointText, std::to_string(eventPoint));
      break;
    case Type::LIMIT_BREAK:
      Show(commonTitleText);
      Show(presentReceivedText, "限界突破が完了したキャラクターの\nデコレーションアイテムを受け取りました");
      break;
  }
  // The sequence counts on this popup to say so when a discarded costume came with the reward.
  if (discardDress && (type == Type::PRESENT_BOX || type == Type::MISSION)) Show(costumeDiscardText);
}

void ReceivesResultSinglePopup::ShowPicture(const Utility::BaseItemData& thing) {
  RewardView::ShowThing(thing, commonThum, cardS);
  if (cardS->GetObject().Active()) {
    if (auto* own = CardDataManager::instance().GetUserCardByCardID(thing.PK))
      cardS->Set(TableManager<DB::Card>::Get(thing.PK), own);
  }
  Ref<Text> count = commonThum->Get<Text>("NumText");
  count->text = RewardView::Times(thing.Num);
  count->GetObject().SetActive(thing.Type == ItemType::DECO);
}

void ReceivesResultSinglePopup::ShowName(const Utility::BaseItemData& thing) {
  switch (thing.Type) {
    case ItemType::ITEM:
      Show(thing.LimitAt ? limitItemNameText : itemNameText, RewardView::NameAndNum(thing));
      if (thing.LimitAt) Show(limitItemLimitText, "有効期限：" + thing.LimitAt.Format("yyyy/MM/dd HH:mm") + "まで");
      break;
    case ItemType::DIA:
    case ItemType::PAID_DIA:
    case ItemType::KISEKI:
    case ItemType::DRESS:
    case ItemType::DIRECT_BP_RECOVERY: Show(itemNameText, RewardView::NameAndNum(thing)); break;
    case ItemType::DECO: Show(decoNameText, RewardView::NameAndNum(thing)); break;
    case ItemType::STORY: Show(storyNameText, thing.Name); break;
    case ItemType::CARD:
      Show(cardNickNameText, thing.Name);
      Show(cardHeroNameText, RewardView::HeroNameOfCard(thing.PK));
      break;
    case ItemType::COSTUME: {
      Log::Debug("ITEM_BUNDLE_ID = " + thing.BundleID);
      const auto* dress = TableManager<DB::Dress>::Get(thing.PK);
      Show(costumeNameText, thing.Name + RewardView::Times(1));
      Show(costumeNickNameText, dress ? fmt::format("【{}】", TeamInfo::GetHeroNickName(dress->hero_id)) : "");
      Show(costumeHeroNameText, dress ? TeamInfo::GetHeroName(dress->hero_id) : "");
      break;
    }
    case ItemType::DAILY_SERVICE:
    case ItemType::SET: Log::Error(fmt::format("Not compatible type {}", ToText(thing.Type))); break;
    case ItemType::NONE: break;
  }
}
