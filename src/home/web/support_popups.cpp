#include <fmt/format.h>

#include "app/game_const.h"
#include "app/task_manager.h"
#include "home/web/support_popups.h"
#include "home/web/web_view_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(PopUpSupportIndex, Component)
REGISTER(PopUpSupportInquiry, Component, ChangeTab)
REGISTER(PopUpSupportInformation, Component, OnAgreementBtn, OnCopyrightBtn, OnPrivacyPolicyBtn)
REGISTER(ImportantNotation, Component, ChangeTab)
REGISTER(HelpPanel, Component, Open)

using Utility::URLManager::GetWebViewURL;
using Utility::URLManager::UrlType;

namespace {
std::string WithVersion(UrlType page) {
  return fmt::format("{}?api_ver={}&apk_ver={}", GetWebViewURL(page), GameConst::Game::API_VERSION,
                     GameConst::Game::GetVersionCode());
}

// The button's own popup is still open in this frame.
Task OpenPopup(Callback<void()> open) {
  co_await NextFrame();
  open();
}
}  // namespace

void PopUpSupportIndex::Initialize() {
  inquiryBtn->clicked.Set({this, &PopUpSupportIndex::OnClickInquiryBtn});
  informationBtn->clicked.Set({this, &PopUpSupportIndex::OnClickInformationBtn});
  frontInquiryBtn->clicked.Set({this, &PopUpSupportIndex::OnClickFrontInquiryBtn});
}

void PopUpSupportIndex::OnClickInquiryBtn() {
  TaskManager::StartCoroutine(OpenPopup({anyone, [] {
    PopUpManager::OpenPopUp<PopUpSupportInquiry>(PopUpManager::PopUpType::SupportInquiry)
        ->ChangeTab(PopUpSupportInquiry::eInquiryType::Inquiry);
  }}));
}

void PopUpSupportIndex::OnClickFrontInquiryBtn() {
  TaskManager::StartCoroutine(OpenPopup({anyone, [] {
    PopUpManager::OpenPopUp<PopUpSupportInquiry>(PopUpManager::PopUpType::SupportInquiry)
        ->ChangeTab(PopUpSupportInquiry::eInquiryType::FrontInquiry);
  }}));
}

void PopUpSupportIndex::OnClickInformationBtn() {
  TaskManager::StartCoroutine(OpenPopup({anyone, [] {
    PopUpManager::OpenPopUp<PopUpSupportInformation>(PopUpManager::PopUpType::SupporInformation)->Initialize();
  }}));
}

void PopUpSupportInquiry::Initialize(UrlType page) {
  if (page == UrlType::FrontInquiry) ChangeTab(eInquiryType::FrontInquiry);
  if (page == UrlType::Inquiry) ChangeTab(eInquiryType::Inquiry);
}

void PopUpSupportInquiry::ChangeTab(eInquiryType tab) {
  const bool asks = tab == eInquiryType::FrontInquiry;
  title->text = asks ? "お問い合わせ" : "お問い合わせの前に";
  WebViewManager::OpenWebView(WithVersion(asks ? UrlType::FrontInquiry : UrlType::Inquiry), webViewRect);
}

void PopUpSupportInformation::Initialize() { TabChageButton(TabType::AgreementBtn); }

void PopUpSupportInformation::TabChageButton(TabType type) {
  WebViewManager::OpenWebView(GetWebViewURL(type == TabType::AgreementBtn   ? UrlType::Term
                                            : type == TabType::CopyrightBtn ? UrlType::CopyrightBtn
                                                                            : UrlType::PrivacyPolicy),
                              webViewRect);
  UICommonUtility::ShowHideButton(agreementBtn, type == TabType::AgreementBtn);
  UICommonUtility::ShowHideButton(copyrightBtn, type == TabType::CopyrightBtn);
  UICommonUtility::ShowHideButton(privacyPolocyBtn, type == TabType::PrivacyPolicyBtn);
}

// Whoever opens it reads about funds first.
void ImportantNotation::Initialize(UrlType) { ChangeTab(Tab::Fund); }

void ImportantNotation::ChangeTab(Tab tab) {
  for (int i = 0; i < int(tabObjects.size()); ++i) UICommonUtility::ShowHideButton(tabObjects[i], i == int(tab));
  FundObj->SetActive(tab == Tab::Fund);
  SccObj->SetActive(tab == Tab::Scc);
  WebViewManager::OpenWebView(WithVersion(tab == Tab::Fund ? UrlType::Fund : UrlType::Scc), webViewRect);
}

void HelpPanel::Open() { WebViewManager::OpenWebView(GetWebViewURL(UrlType::HelpList), rect); }
