#include "home/shell/local_notification_manager.h"

#include "app/game_setting.h"
#include "app/time_info.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/db_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"

REGISTER(LocalNotificationManager, Component)

namespace {
constexpr const char* kScheduled = "notification_Identifier_save";  // preference: the id of the notification that waits
constexpr const char* kChannel = "lumeto_android_channel";

void CancelScheduled() {
  const std::string id = Prefs().Text(kScheduled);
  if (id.empty()) return;
  Utility::LocalNotificationUtil::CancelNotification(id);
  Prefs().Set(kScheduled, "");
  Prefs().Save();
}

void Schedule(TimeSpan untilFull) {
  using namespace Utility::LocalNotificationUtil;
  Prefs().Set(kScheduled, RegistNotification(NotificationType::BpRecovered, untilFull.TotalSeconds() / 60,
                                             Prefs().Text(kScheduled)));
  Prefs().Save();
  Log::Debug("ローカルプッシュ通知を送りました");
}
}  // namespace

namespace Utility::LocalNotificationUtil {
std::string RegistNotification(NotificationType type, double afterMin, const std::string& identifier) {
  if (type != NotificationType::BpRecovered) return "";
  CancelNotification(identifier);
  // The game's clock is Japan's, the phone's is UTC.
  const DateTime fire = TimeInfo::NowData() + TimeSpan::OfSeconds(afterMin * 60 - 9 * 3600);
  return std::to_string(Phone::Notify(fire, kChannel, "BPが全回復しました！", ""));
}

void CancelNotification(const std::string& identifier) {
  if (!identifier.empty()) Phone::CancelNotification(std::atoi(identifier.c_str()));
}
}  // namespace Utility::LocalNotificationUtil

void LocalNotificationManager::Init() {
  Loop::paused.Add({this, &LocalNotificationManager::LocalNotificationPush});
  Loop::focused.Add({this, [this](bool has) { LocalNotificationPush(!has); }});
}

void LocalNotificationManager::LocalNotificationPush(bool away) {
  if (GameSetting::instance().GameSettingValues.PushNotification() == GameSetting::PushNotificationFlag::ON) {
    auto* user = OwnUser();
    if (!user || TableManager<DB::RankUserTable>::GetData().empty()) return;
    if (away && user->GetBP() < user->GetMaxBP()) return Schedule(user->GetBpRecoveryNotificationTimeSpan());
  }
  CancelScheduled();
}

// ---- achievements ---------------------------------------------------------------------------------------------------
namespace {
// One achievement for each rank; its id at the game service is "park_rank_5", "player_rank_30".
constexpr int kParkRanks[] = {2, 3, 4, 5, 6, 7}, kPlayerRanks[] = {10, 20, 30, 40, 50, 60, 70, 80, 90, 100};

void CallbackAchievementProgress(bool success) { Log::Debug(success ? "isSuccessed : True" : "isSuccessed : False"); }
}  // namespace

void UnityAndroidAchievement::init() {
  // Replies bring rows of friends too.
  DBManager::Stored<DB::Model::User>().Add({this, [this](DB::Model::User& user) {
    if (user.id == APIManager::UserId()) ExecuteAchievementUserRank();
  }});
  DBManager::Stored<DB::UserArea>().Add({this, [this](DB::UserArea& area) {
    if (area.user_id == APIManager::UserId()) ExecuteAchievementParkRank();
  }});
}

void UnityAndroidAchievement::Enable() { enabled_ = true; }

void UnityAndroidAchievement::Disable() { enabled_ = false; }

bool UnityAndroidAchievement::CanSocial() const { return enabled_ && Phone::IsAndroid() && Games::SignedIn(); }

bool UnityAndroidAchievement::ShowAchievement() {
  if (CanSocial()) Games::ShowAchievements();
  return CanSocial();
}

void UnityAndroidAchievement::ExecuteAchievementUserRank() {
  if (CanSocial()) Games::LoadAchievements({this, &UnityAndroidAchievement::AchievementUserRank});
}

void UnityAndroidAchievement::ExecuteAchievementParkRank() {
  if (CanSocial()) Games::LoadAchievements({this, &UnityAndroidAchievement::AchievementParkRank});
}

void UnityAndroidAchievement::AchievementUserRank(const List& list) {
  SetAchievementDictionary(list);
  for (int rank : kPlayerRanks)
    if (rank <= Utility::ClientAPI::GetRank()) Achievement("player_rank_" + std::to_string(rank));
}

void UnityAndroidAchievement::AchievementParkRank(const List& list) {
  SetAchievementDictionary(list);
  for (int rank : kParkRanks)
    if (rank <= Utility::ClientAPI::GetParkRank()) Achievement("park_rank_" + std::to_string(rank));
}

void UnityAndroidAchievement::SetAchievementDictionary(const List& list) {
  completed_.clear();
  for (const ::Achievement& achievement : list)
    if (achievement.percent >= 100) completed_.insert(achievement.id);
}

void UnityAndroidAchievement::Achievement(const std::string& id) {
  if (IsCompletedAchievement(id)) return;
  Log::Debug("実績解除 [" + id + "]");
  Games::Report(id, 100, {anyone, &CallbackAchievementProgress});
}
