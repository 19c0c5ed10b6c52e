#include "cards/card_list_base.h"

#include "app/common_utility.h"
#include "cards/card_status.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"

REGISTER(CardListBase, Component)

void CardListBase::ClearCardList() { CommonUtility::DestroyAllChilds(content); }

void CardListBase::SetUserCardListWithBloom(std::vector<DB::UserCard*> cards, Callback<void(std::int64_t, bool)> tapped,
                                            Scene scene, Line line) {
  ClearCardList();
  for (DB::UserCard* own : cards) {
    DB::Card* master = TableManager<DB::Card>::Get(own->card_id);
    if (!master) continue;
    for (int bloom = 0; bloom <= int(UserCardUtility::IsUserCardBloom(own->id, own->card_id)); ++bloom) {
      Ref<CommonCardS> card = Copy(Templates::Get("Prefabs/Common/CommonCardS"), content)->Get<CommonCardS>();
      card->Set(master, own, nullptr, scene, line, false);
      card->SetBlooming(*master, bloom == 1);
      card->SetCardButtonActionWithBloom(tapped);
    }
  }
}
