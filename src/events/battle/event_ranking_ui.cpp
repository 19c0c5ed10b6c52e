#include "events/battle/event_ranking_ui.h"
#include <algorithm>
#include "app/scene_info_manager.h"
#include "cards/widgets/common_card_s.h"
#include "home/profile/user_profile.h"
#include "net/api_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/room/myroom_info.h"
#include "ui/pop_up_manager.h"

REGISTER(EventRankingUI, Component, OnDetailBtnClicked)

namespace {
constexpr int Crowns = 3;
constexpr int FirstHeroCard = 110201001;

// For a profile whose favourite is no hero's card.
DB::Card* FallbackCard() {
  for (DB::Card& card : TableManager<DB::Card>::GetData()) return &card;
  return nullptr;
}
}  // namespace

void EventRankingUI::Initialize(const API::EventBattleRanking& row) {
  eventBattleRanking = row;
  const bool mine = row.u == APIManager::userId();
  selfFrameGo->SetActive(mine);
  SelfFrameGo->SetActive(mine);
  blueFrameGo->SetActive(!mine);
  DetailGo->SetActive(!mine);
  ShowRank(mine);

  const DB::UserProfile* profile = TableManager<DB::UserProfile>::Get(UserId());
  ShowCard(profile);
  UserNameText->text = profile ? profile->user_name : "プロフィール無し";
  EventPointNumText->text = std::to_string(row.s);
  ParkRankImage->picture = ParkRankImageList[std::size_t(std::clamp(row.p, 1, int(ParkRankImageList.size())) - 1)];
}

void EventRankingUI::ShowRank(bool mine) {
  const int rank = eventBattleRanking.r;
  Rank1Go->SetActive(rank == 1);
  Rank2Go->SetActive(rank == 2);
  Rank3Go->SetActive(rank == 3);
  RankMineGo->SetActive(rank > Crowns && mine);
  RankOtherGo->SetActive(rank > Crowns && !mine);
  if (rank > Crowns) (mine ? RankMineGo : RankOtherGo)->Get<Text>("RankText")->text = std::to_string(rank);
}

void EventRankingUI::ShowCard(const DB::UserProfile* profile) {
  const bool hasFavourite = profile && profile->favorite_card_id >= FirstHeroCard;
  DB::Card* favourite = hasFavourite ? TableManager<DB::Card>::Get(profile->favorite_card_id) : nullptr;
  DB::Card* card = favourite ? favourite : FallbackCard();
  HeroCardGo->SetActive(profile && card);
  if (!HeroCardGo->Active()) return;

  const bool bloom = favourite && profile->bloom == 1;
  const Ref<CommonCardS> view = HeroCardGo->GetBelow<CommonCardS>(WithHidden);
  view->SetFriendBloom(bloom);
  view->Set(card, nullptr, nullptr, CommonCardS::SceneFilter::FriendList);
  view->SetBlooming(*card, bloom);
  view->OverLimitAnimation(eventBattleRanking.h);
}

std::int64_t EventRankingUI::UserId() const { return std::atoll(eventBattleRanking.u.c_str()); }

void EventRankingUI::OnDetailBtnClicked() {
  if (asking.Running()) return;
  // Every change closes the profile; the next look at it asks the server anew.
  const Callback<void()> close = [] { PopUpManager::CloseAllPopUp(); };
  UserProfile::Relation after;
  after.followed = close;
  after.unfollowed = close;
  after.removed = close;
  const bool inTheirRoom = SceneInfoManager::GetSceneInfo<MyroomInfo>().FreiendId == UserId();
  asking = StartTask(UserProfile::Ask(UserId(), after, inTheirRoom, false));
}
