#include "home/friends/player_row.h"

#include "app/task_manager.h"
#include "home/friends/like_pop_up.h"
#include "home/profile/user_profile.h"
#include "net/models.h"
#include "net/table_manager.h"

REGISTER(PlayerRow, Component)

void PlayerRow::Show(Player player, bool isFriend, CommonCardBase::SceneFilter cardLook) {
  player_ = std::move(player);
  ShowCard(cardLook);
  const auto* profile = TableManager<DB::UserProfile>::Get(player_.id);
  const auto* user = TableManager<DB::Model::User>::Get(player_.id);
  userName->text = profile ? profile->user_name : player_.name;
  login->text = user ? UserProfile::TimeSince(user->updated_at) : "";
  comment->text = player_.comment;
  UserProfile::ShowParkRank(parkRank, player_.parkRank);
  friendMark->SetActive(isFriend);
}

void PlayerRow::ShowCard(CommonCardBase::SceneFilter look) {
  DB::Card* favorite = TableManager<DB::Card>::Get(player_.favoriteCard);
  card->GetObject().SetActive(favorite);
  if (!favorite) return;
  const auto* profile = TableManager<DB::UserProfile>::Get(player_.id);
  const bool plain = look == CommonCardBase::SceneFilter::None;
  card->SetFriendBloom(profile ? profile->bloom : 0);
  card->Set(favorite, plain ? nullptr : UserProfile::CardOf(player_.id, favorite->id), nullptr, look);
  card->OverLimitAnimation(player_.limitBreak);
  card->UnsetExButton();
}

void PlayerRow::ShowLikeButton(bool shown) {
  likeBtn->SetActive(shown);
  if (shown) LikeRemuneration::ShowState(likeBtn, player_.id);
}

void PlayerRow::SendLike() { TaskManager::StartCoroutine(LikeRemuneration::Send(likeBtn, player_.id, player_.name)); }
