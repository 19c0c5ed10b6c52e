#include "scout/popups/web_view_popup_ui.h"

#include "app/unity_android.h"
#include "home/web/web_view_manager.h"
#include "scout/popups/scout_top_popup_panel.h"
#include "scout/scout_data.h"

REGISTER(WebViewPopupUI, PopupUIBase, OnCancelBtnClicked)

using Utility::URLManager::GetWebViewURL;
using Utility::URLManager::UrlType;

void WebViewPopupUI::Initialize(const ScoutData& scout, bool details, bool boxContents) {
  UrlType page = details ? UrlType::Scout : UrlType::Ratio;
  titleText->text = scout.Type == ScoutData::ScoutType::COIN_CACHA ? "ガチャ詳細" : "スカウト詳細";
  if (boxContents) {
    page = UrlType::BoxContentDetail;
    titleText->text = "内容詳細";
  }
  tapOutside_.WindowOpens();
  WebViewManager::OpenWebView(GetWebViewURL(page) + "?gacha_id=" + std::to_string(scout.ScoutID), rect);
  if (Ref<Object> outside = GetObject().Parent()->Parent()->Child("Black"))
    outside->GetOrAdd<Button>()->clicked.Set({this, [this] {
      if (tapOutside_.Counts()) OnCancelBtnClicked();
    }});
}

void WebViewPopupUI::OnEnable() {
  PopupUIBase::OnEnable();
  UnityAndroid::StackEscapeCallback({this, &WebViewPopupUI::OnCancelBtnClicked});
}

void WebViewPopupUI::OnCancelBtnClicked() {
  if (!CanCancelBtn || !GetObject().ActiveInTree()) return;
  CanCancelBtn = false;
  WebViewManager::Close();
  if (auto host = GetObject().GetAbove<ScoutTopPopupPanel>()) host->ClosePopUp();
  StartTask(CancelBtnClicked(), "CancelBtnClicked");
  UnityAndroid::ReleaseEscapeCallback({this, &WebViewPopupUI::OnCancelBtnClicked});
}

Task WebViewPopupUI::CancelBtnClicked() {
  Finally ready([this] { CanCancelBtn = true; });
  co_await Seconds(.2f);
  if (auto host = GetObject().GetAbove<ScoutTopPopupPanel>()) host->OnCloseBtnClicked();
  WebViewManager::Close();  // a tab that was tapped meanwhile has opened another page
  GetObject().Parent()->SetActive(false);
  GetObject().SetActive(false);
}
