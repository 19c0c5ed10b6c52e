#include "home/friends/like_pop_up.h"

#include <fmt/format.h>
#include <algorithm>
#include <set>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "app/time_info.h"
#include "home/profile/user_profile.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "park/room/myroom_info.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(LikePopUp, PopUpBase, OpenLike, ChangeTab)
REGISTER(LikeUserData, Component, DetailButton, LikeBtnOnClick)
REGISTER(LikeRemuneration, Component)

using PopUpType = PopUpManager::PopUpType;

// ---- whom this device has liked -------------------------------------------------------------------------------------
// "UserLikeList" holds the ids, and under each id stands the time of the like.
static const char* const kList = "UserLikeList";

static std::vector<std::string> Remembered() { return SplitText(Prefs().Text(kList), ','); }

static void Remember(const std::vector<std::string>& ids) {
  Prefs().Set(kList, Joined(ids, ","));
  Prefs().Save();
}

void LikeMemory::Add(std::int64_t user) {
  const std::string id = std::to_string(user);
  Prefs().Set(id, TimeInfo::NowData().Print());
  auto ids = Remembered();
  if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
  Remember(ids);
}

void LikeMemory::Expire() {
  auto ids = Remembered();
  const auto expired = std::erase_if(ids, [](const std::string& liked) {
    DateTime moment;
    if (DateTime::Parse(Prefs().Text(liked), moment) && moment) {
      const TimeSpan since = TimeInfo::NowData() - moment;
      // One that is still to come is of a clock that ran ahead; by a second or so it always may.
      if (TimeSpan::OfSeconds(-60) <= since && since <= TimeSpan::OfSeconds(86400)) return false;
    }
    Prefs().Remove(liked);
    return true;
  });
  if (expired > 0) Remember(ids);
}

bool LikeMemory::Has(std::int64_t user) {
  auto listed = [user] { return std::ranges::count(Remembered(), std::to_string(user)) > 0; };
  if (listed()) Expire();
  return listed();
}

static int Kiseki() {
  return Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI, Utility::ItemManager::KisekiID);
}

// ---- sending one ----------------------------------------------------------------------------------------------------
void LikeRemuneration::ShowState(Ref<Object> likeBtn, std::int64_t user) {
  const bool on = !LikeMemory::Has(user);
  UICommonUtility::ShowHideButton(likeBtn, on);
  likeBtn->Get<Button>()->interactable = on;
}

Task LikeRemuneration::Send(Ref<Object> likeBtn, std::int64_t user, std::string userName) {
  if (!UICommonUtility::IsButtonOn(likeBtn)) co_return;
  const int kisekiBefore = Kiseki();
  const auto liked = [=](std::optional<API::UserLikeInfo> reply) {
    LikeMemory::Add(user);
    if (likeBtn) ShowState(likeBtn, user);
    PopUpManager::OpenPopUp<LikeRemuneration>(PopUpType::LikeRemuneration)
        ->Initialize(reply.value_or(API::UserLikeInfo()), userName, kisekiBefore);
  };
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get<API::UserLikeInfo>("like/send", {anyone, liked}, {},
                                              {{"from_user_id", APIManager::userId()}, {"to_user_id", user}});
  if (refusal.Code())  // another device has sent one
    ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Message, "いいねを送れません",
                                 "同じ人に送れるのは、\n1日に1回までです。");
}

// No tags in what players call themselves.
static std::string Plain(const std::string& name) { return ReplaceAll(name, "<", "＜"); }

void LikeRemuneration::Initialize(const API::UserLikeInfo& reply, std::string userName, int kisekiBefore, int) {
  const int amount = !reply.prize_list.empty() && reply.prize_list[0].id == 1 ? reply.prize_list[0].num : 0;
  const bool inRoom = AppSceneManager::CurrentSceneName() == ClassName<MyRoomScene>();
  const char* liked = inRoom ? "のマイルームにLIKEし、" : "にLIKEし、";
  SingleDetailText->text = fmt::format("[{}]{}\n<color={}>キセキ×{}</color>を獲得しました", Plain(userName), liked,
                                       Utility::Const::USE_COLOR, amount);
  SingleNumText->text = ChangeText(kisekiBefore, Kiseki());
}

// ---- the popup ------------------------------------------------------------------------------------------------------
void LikePopUp::OpenLike() {
  Start(Load(Tab::FROM, {this, [this] { PopUpBase::Open({}, {}, GetObject().Child(1)->Child(0)); }}));
}

void LikePopUp::ChangeTab(Tab tab) { Start(Load(tab, {})); }

void LikePopUp::OpenUserDetail(const PlayerRow::Player& player) {
  UserProfile::Relation after;
  after.followed = after.unfollowed = after.removed = {this, [this] {
    PopUpManager::ClosePopUp(1);
    ChangeTab(tab_);
  }};
  const bool inTheirRoom = SceneInfoManager::GetSceneInfo<MyroomInfo>().FreiendId == player.id;
  TaskManager::StartCoroutine(UserProfile::Ask(player.id, after, inTheirRoom, player.limitBreak));
}

void LikePopUp::Start(Task load) {
  load_.Stop();  // rows of the tab that was left must not come any more
  load_ = TaskManager::StartCoroutine(std::move(load));
}

Task LikePopUp::Load(Tab tab, Callback<void()> shown) {
  tab_ = tab;
  for (int i = 0; i < int(tabObjects.size()); ++i)
    UICommonUtility::ShowHideButton(tabObjects[std::size_t(i)], i == int(tab));
  countText->GetObject().Parent()->SetActive(tab == Tab::FROM);
  for (auto& note : {noLikeReceiveText, noLikeToGiveText, noFriendText}) note->SetActive(false);
  listNum->SetActive(false);  // until this tab has a count of its own
  CommonUtility::DestroyAllChilds(list);
  list->Get<Rect>()->pos = {};
  const auto showTotal = [this](std::optional<API::UserLikeInfo> reply) {
    countText->text = std::to_string(reply ? reply->total_receive_count : 0);
  };
  if (tab == Tab::FROM) co_await APIManager::Get<API::UserLikeInfo>("like/get_like_receive_count", {this, showTotal});
  if (tab == Tab::FRIEND)
    co_await LoadFriends();
  else
    co_await LoadLikes(tab);
  shown();
}

// Those who follow each other with the player.
// None: the request has failed and the player has given up.
static TaskOf<std::optional<std::vector<API::FriendData::Data>>> GetFriends() {
  Answer<std::optional<API::FriendData>> answer;
  co_await APIManager::Get<API::FriendData>("friend/get_friend", answer, {}, {{"user_id", APIManager::userId()}});
  if (!answer.Given()) co_return std::nullopt;
  const auto reply = co_await answer;
  co_return reply.value_or(API::FriendData()).user_friend_info_arr;
}

Task LikePopUp::LoadLikes(Tab tab) {
  Answer<std::optional<API::UserLikeInfo>> answer;
  co_await APIManager::Get<API::UserLikeInfo>(
      tab == Tab::FROM ? "like/get_from_user_by_to_user_id" : "like/get_to_user_by_from_user_id", answer);
  if (!answer.Given()) co_return;
  auto reply = co_await answer;
  ShowCount(tab, reply ? reply->user_like_info_arr.size() : 0);
  (tab == Tab::FROM ? noLikeReceiveText : noLikeToGiveText)->SetActive(!reply);
  if (!reply) co_return;
  std::set<std::int64_t> friends;
  if (auto data = co_await GetFriends())
    for (auto& one : *data) friends.insert(one.user_id);
  std::ranges::stable_sort(reply->user_like_info_arr, std::greater(), &API::UserLikeInfo::Data::like_date);
  for (auto& like : reply->user_like_info_arr)
    if (!like.last_login_date.empty()) AddRow()->SetLikeUserData(like, friends.contains(like.user_id));
}

Task LikePopUp::LoadFriends() {
  auto friends = co_await GetFriends();
  if (!friends) co_return;
  ShowCount(Tab::FRIEND, friends->size());
  noFriendText->SetActive(friends->empty());
  std::ranges::stable_sort(*friends, std::greater(), &API::FriendData::Data::follow_date);
  for (auto& one : *friends) AddRow()->SetLikeUserData(one);
}

void LikePopUp::ShowCount(Tab tab, std::size_t count) {
  listNum->SetActive(true);
  listNum->Get<Text>("NumText")->text = fmt::format("{}/{}", std::min<std::size_t>(count, LIST_MAX), LIST_MAX);
  const char* labels[] = {"WasLikeText", "DidLikeText", "FollowUpText"};
  for (int i = 0; i < 3; ++i) listNum->Child(labels[i])->SetActive(i == int(tab));
}

Ref<LikeUserData> LikePopUp::AddRow() { return Copy(row, list)->Get<LikeUserData>(); }

// ---- a row ----------------------------------------------------------------------------------------------------------
// With a comment that fits into its two lines.
template <class Entry>
static PlayerRow::Player PlayerOf(const Entry& entry) {
  auto player = PlayerRow::Player::Of(entry);
  if (Utf16Length(player.comment) > 36) player.comment = PartUtf16(player.comment, 0, 35) + "...";
  return player;
}

void LikeUserData::SetLikeUserData(const API::UserLikeInfo::Data& like, bool isFriend) {
  row->Show(PlayerOf(like), isFriend, CommonCardBase::SceneFilter::Like);
  row->ShowLikeButton(false);
  DateTime moment;
  if (DateTime::Parse(like.like_date, moment)) likeDate->text = UserProfile::TimeSince(moment);
  updateTime->text = like.like_date;
  likeDate->GetObject().Parent()->SetActive(true);
}

void LikeUserData::SetLikeUserData(const API::FriendData::Data& one) {
  row->Show(PlayerOf(one), true, CommonCardBase::SceneFilter::None);
  row->ShowLikeButton(true);
  likeDate->GetObject().Parent()->SetActive(false);
}

void LikeUserData::DetailButton() { GetObject().GetAbove<LikePopUp>()->OpenUserDetail(row->Shown()); }

void LikeUserData::LikeBtnOnClick() { row->SendLike(); }
