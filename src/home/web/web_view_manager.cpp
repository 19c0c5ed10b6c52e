#include "home/web/web_view_manager.h"

#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"

REGISTER(WebViewManager, Component)

void WebViewManager::OpenWebView(std::string url, Ref<Rect> place) {
  Close();
  auto manager = instance();
  Destroy(manager->picture_);
  manager->m_filePath = std::move(url);
  manager->recttrans = place;
  manager->webView = Object::Create("WebView")->Add<WebView>();
  // The task ends with the view, which ends with the scene.
  manager->openCoroutine = manager->webView->StartTask(manager->WaitOpenWebView(), "WaitOpenWebView");
}

void WebViewManager::Close() {
  auto manager = instance();
  manager->openCoroutine.Stop();
  manager->screen_ = {};
  if (!manager->webView) return;
  manager->LeavePicture();
  DestroyNow(manager->webView->GetObject());
}

void WebViewManager::LeavePicture() {
  const Ref<RawImage> page = webView->GetObject().GetBelow<RawImage>();  // none before the page has been shown
  if (!page || !recttrans) return;
  picture_ = Object::Create("PageThatWas", recttrans->GetObject());
  picture_->layer = recttrans->GetObject().layer;
  Anchors::Parse("fill", picture_->GetOrAdd<Rect>()->at);
  picture_->Add<RawImage>()->texture = page->texture;
}

Task WebViewManager::WaitOpenWebView() {
  co_await RealSeconds(.3f);  // until the popup around it stands still
  webView->message.Add({this, [](const std::string& text) { Log::Debug(text); }});
  co_await NextFrame();
  const std::string session = APIManager::GetHsHeader();
  // For nobody else's eyes.
  if (!session.empty() && m_filePath.starts_with(Network::NetworkConfig::GetURL() + "/"))
    webView->SetHeader("APPSESSID", session);
  webView->Load(m_filePath);
  CalcurateScreenSpaceRect(recttrans);
  webView->SetVisible(true);
}

WebViewManager::ScreenRect WebViewManager::CalcurateScreenSpaceRect(Ref<Rect> place) {
  recttrans = place;
  screen_ = Screen::Size();
  const Vec2 size = recttrans->Size(), pivot = recttrans->at.pivot;
  const Vec3 topLeft = recttrans->ToScreen({-pivot.x * size.x, (1 - pivot.y) * size.y}),
             bottomRight = recttrans->ToScreen({(1 - pivot.x) * size.x, -pivot.y * size.y});
  webView->SetMargins(int(topLeft.x), screen_.y - int(topLeft.y), screen_.x - int(bottomRight.x), int(bottomRight.y));
  return {topLeft.x, bottomRight.y, bottomRight.x - topLeft.x, topLeft.y - bottomRight.y};
}

void WebViewManager::OnLateUpdate() {
  if (!webView || !screen_.x) return;
  if (recttrans && screen_ != Screen::Size()) CalcurateScreenSpaceRect(recttrans);  // a window may change its shape
  // Pages lie over everything: one must not hide the buttons of a failure.
  webView->SetVisible(!ErrorPopUpManager::IsOpenPopup());
}
