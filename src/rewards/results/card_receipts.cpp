#include "rewards/results/card_receipts.h"

#include "app/team_info.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "ui/change_text.h"

REGISTER(ICardInfoList, Component)
REGISTER(CardInfoNode, IScrollNode)
REGISTER(LimitBreakSinglePopup, CardInfoNode)
REGISTER(ConversionSinglePopup, CardInfoNode)
REGISTER(LimitBreakMultiplePopup, ICardInfoList)
REGISTER(ConversionMultiplePopup, LimitBreakMultiplePopup)

void CardInfoNode::UpdateItem(int index) {
  const auto& cards = GetObject().GetAbove<ICardInfoList>()->GetMstCardList();
  Set(cards.at(index), index + 1 != int(cards.size()));
}

void CardInfoNode::Set(std::int64_t mstCardId) { Set(TableManager<DB::Card>::Get(mstCardId), true); }

void CardInfoNode::Set(DB::Card* card, bool isLine) {
  if (lineObj) lineObj->SetActive(isLine);
  nickNameText->text = card ? card->name : "";
  heroNameText->text = card ? TeamInfo::GetHeroName(card->unit_id) : "";
  cardSIcon->GetObject().SetActive(card != nullptr);
  if (!card) return;
  cardSIcon->Set(card, CardDataManager::instance().GetUserCardByCardID(card->id), nullptr,
                 CommonCardBase::SceneFilter::SelectScoutConfirm, CommonCardBase::AccessoriesFilter::LimmitBreak, true);
}

void ConversionSinglePopup::Set(std::int64_t mstCardId, int beforeWingNum, int afterWingNum) {
  Set(TableManager<DB::Card>::Get(mstCardId), beforeWingNum, afterWingNum);
}

void ConversionSinglePopup::Set(DB::Card* card, int beforeWingNum, int afterWingNum) {
  CardInfoNode::Set(card, true);
  HoldNumText->text = ChangeText(beforeWingNum, afterWingNum);
}

void LimitBreakMultiplePopup::Set(const std::vector<std::int64_t>& mstCardIdList) {
  mstCardList.clear();
  for (std::int64_t id : mstCardIdList)
    if (auto* card = TableManager<DB::Card>::Get(id)) mstCardList.push_back(card);
  RewardView::FillList(layout, int(mstCardList.size()));
  RewardView::ShowListAfter(.5f, layout);
}

void ConversionMultiplePopup::Set(const std::vector<std::int64_t>& mstCardIdList, int beforeWingNum, int afterWingNum) {
  LimitBreakMultiplePopup::Set(mstCardIdList);
  HoldNumText->text = ChangeText(beforeWingNum, afterWingNum);
}
