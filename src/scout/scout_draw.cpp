#include "scout/scout_draw.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "app/unity_android.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/error_popup_panel.h"
#include "scout/scout_act_info.h"

namespace ScoutDraw {
namespace {
Lasting<bool> sending;

// To the scouts that are open now.
void ReadAnew() {
  if (Scenes::Active() == ClassName<ScoutTopScene>())
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<ScoutTopScene>();
}
}  // namespace

Request RequestOf(const ScoutData& scout, const GachaInfo& option, ScoutData::Choice choice) {
  const APIManager::Params::value_type way{"gacha_consume_id", option.ConsumeId};
  switch (scout.Type) {
    case ScoutData::ScoutType::SELECT_SCOUT:
      return {"gacha/select_gacha?", {way, {"selected_gacha_table_id", choice.value_or(0)}}};
    case ScoutData::ScoutType::COIN_CACHA: return {"gacha/coin_gacha?", {way, {"num", option.CardNum}}};
    case ScoutData::ScoutType::BOX_SCOUT: return {"gacha/box_gacha?", {way}};
    default: return {"gacha/gacha?", {way}};
  }
}

bool RefuseExpired(const ScoutData& scout, Ref<ErrorPopupPanel> panel) {
  if (TimeInfo::NowData() < scout.EndTime) return false;
  const Callback<void()> readAnew{anyone, ReadAnew};
  panel->Initialize("このスカウトは終了しました\nスカウト一覧に戻ります", "スカウト終了",
                    ErrorPopupPanel::PopupBaseType::TYPE_2, {{ErrorPopupPanel::ErrorBtnType::OK_BTN, readAnew}});
  UnityAndroid::VolatilityEscapeCallback(readAnew);  // the back key too
  return true;
}

TaskOf<bool> Send(Shared<ScoutData> scout, Shared<GachaInfo> option, ScoutData::Choice choice) {
  if (*sending) co_return false;
  *sending = true;
  const Finally ended([] { *sending = false; });

  const Request request = RequestOf(*scout, *option, choice);
  Answer<std::optional<API::ScoutResult>> reply;
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get<API::ScoutResult>(request.path, reply, {}, request.params);
  if (refusal.Code())
    ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Message, "スカウトできません",
                                 "受付が終わったか、\n回数の上限に達しています。",
                                 ErrorPopUpManager::Button{.callBack = {anyone, ReadAnew}});
  if (!reply.Given()) co_return false;
  const std::optional<API::ScoutResult> result = co_await reply;
  if (!result || result->list.empty()) {
    Log::Error(request.path + " has answered without prizes");
    UnityAndroid::ShowToast("結果を表示できませんでした。ヒーロー一覧をご確認ください");
    co_return false;
  }
  Log::Debug(Json::Write(*result));

  ScoutActInfo& draw = ScoutActInfo::Current();
  draw.Init();
  draw.ScoutData = scout;
  draw.GachaInfo = option;
  draw.Result = result->list;
  co_return true;
}
}  // namespace ScoutDraw
