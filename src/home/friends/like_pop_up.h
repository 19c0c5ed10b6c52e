#pragma once
#include "home/friends/player_row.h"
#include "net/records/replies.h"
#include "ui/pop_up_base.h"

// A player can be liked again after a day. The device remembers whom it has liked, whoever plays on it.
namespace LikeMemory {
// Liked now.
void Add(std::int64_t user);

// Forgets the likes that are older than a day, and those whose time cannot be read.
void Expire();

// Liked within a day; forgets all that are older.
bool Has(std::int64_t user);
}  // namespace LikeMemory

// In the home scene: likes received and sent, and friends to like.
class LikePopUp : public PopUpBase {
 public:
  MEMBER_ENUM(Tab, FROM, TO, FRIEND)
  FIELDS(tabObjects, countText, noLikeReceiveText, noLikeToGiveText, noFriendText, listNum, list, row)
  static constexpr int LIST_MAX = 99;
  void OpenLike();
  void ChangeTab(Tab);

  // Shows the list anew when it has changed who follows whom.
  void OpenUserDetail(const PlayerRow::Player&);

 private:
  void Start(Task load);
  Task Load(Tab tab, Callback<void()> shown);
  Task LoadLikes(Tab tab);
  Task LoadFriends();
  void ShowCount(Tab, std::size_t count);
  Ref<class LikeUserData> AddRow();
  std::vector<Ref<Object>> tabObjects;
  Ref<Text> countText;  // likes received in all; its parent is shown on that tab
  Ref<Object> noLikeReceiveText, noLikeToGiveText, noFriendText, listNum;
  Ref<Object> list, row;  // what the rows lie below, and the one that is copied
  Tab tab_ = Tab::FROM;
  TaskHandle load_;
};

// What a row has there besides the player.
class LikeUserData : public Component {
 public:
  FIELDS(row, likeDate, updateTime)
  void SetLikeUserData(const API::UserLikeInfo::Data&, bool isFriend);
  void SetLikeUserData(const API::FriendData::Data&);
  void DetailButton();
  void LikeBtnOnClick();

 private:
  Ref<PlayerRow> row;
  Ref<Text> likeDate, updateTime;  // of the like: how long ago, and when
};

// Popup LikeRemuneration: what a like has earned.
class LikeRemuneration : public Component {
 public:
  FIELDS(SingleNumText, SingleDetailText)
  void Initialize(const API::UserLikeInfo&, std::string userName, int kisekiBefore, int parkCoinBefore = 0);

  // For buttons with the children "On" and "Off".
  static void ShowState(Ref<Object> likeBtn, std::int64_t user);

  // Nothing when it is off.
  static Task Send(Ref<Object> likeBtn, std::int64_t user, std::string userName);

 private:
  Ref<Text> SingleNumText, SingleDetailText;
};
