#pragma once
#include "cards/widgets/common_card_s.h"

// "Prefabs/Friends/PlayerRow": another player in a list. What more a list shows of them, its own component adds.
class PlayerRow : public Component {
 public:
  FIELDS(card, parkRank, userName, login, comment, friendMark, likeBtn)

  // What the lists know; the rest comes from the player's rows in the data store.
  struct Player {
    std::int64_t id = 0;
    std::string name, comment;
    std::int64_t favoriteCard = 0;
    bool limitBreak = false;  // of that card: all are done
    std::int32_t parkRank = 0;

    // From an entry of any reply that lists players.
    template <class Entry>
    static Player Of(const Entry& entry) {
      return {entry.user_id,  entry.name, entry.comment, entry.favorite_card_id, entry.favorite_card_LimitBreak,
              entry.park_rank};
    }
  };

  void Show(Player player, bool isFriend, CommonCardBase::SceneFilter cardLook);

  // With the state that it has for this player.
  void ShowLikeButton(bool shown);

  void SendLike();

  const Player& Shown() const { return player_; }

 private:
  void ShowCard(CommonCardBase::SceneFilter look);

  Ref<CommonCardS> card;
  Ref<Object> parkRank, friendMark, likeBtn;
  Ref<Text> userName, login, comment;
  Player player_;
};
