#pragma once
#include "app/engine.h"
#include "net/network_config.h"

// Popup SupportIndex: the ways to help.
class PopUpSupportIndex : public Component {
 public:
  FIELDS(inquiryBtn, informationBtn, frontInquiryBtn)
  void Initialize();

 private:
  void OnClickInquiryBtn();
  void OnClickInformationBtn();
  void OnClickFrontInquiryBtn();
  Ref<Button> inquiryBtn, informationBtn, frontInquiryBtn;
};

// Popup SupportInquiry: questions and answers, or how to ask.
class PopUpSupportInquiry : public Component {
 public:
  MEMBER_ENUM(eInquiryType, Inquiry, FrontInquiry)
  FIELDS(webViewRect, title)
  void Initialize(Utility::URLManager::UrlType page);
  void ChangeTab(eInquiryType);

 private:
  Ref<Rect> webViewRect;
  Ref<Text> title;
};

// Popups Information, SupporInformation: terms, rights, privacy.
class PopUpSupportInformation : public Component {
 public:
  MEMBER_ENUM(TabType, AgreementBtn, CopyrightBtn, PrivacyPolicyBtn)
  FIELDS(webViewRect, agreementBtn, copyrightBtn, privacyPolocyBtn)
  void Initialize();

  void OnAgreementBtn() { TabChageButton(TabType::AgreementBtn); }

  void OnCopyrightBtn() { TabChageButton(TabType::CopyrightBtn); }

  void OnPrivacyPolicyBtn() { TabChageButton(TabType::PrivacyPolicyBtn); }

  // Opens that page and lights its tab.
  void TabChageButton(TabType);

 private:
  Ref<Rect> webViewRect;
  Ref<Object> agreementBtn, copyrightBtn, privacyPolocyBtn;
};

// Popup ImportantNotation: what the law wants to be said about paid things.
class ImportantNotation : public Component {
 public:
  MEMBER_ENUM(Tab, Fund, Scc)
  FIELDS(tabObjects, FundObj, SccObj, webViewRect)
  void Initialize(Utility::URLManager::UrlType page);
  void ChangeTab(Tab);

 private:
  std::vector<Ref<Object>> tabObjects;  // the lit look of each tab
  Ref<Object> FundObj, SccObj;
  Ref<Rect> webViewRect;
};

// Popup Help: the pages about how to play.
class HelpPanel : public Component {
 public:
  FIELDS(rect)
  void Open();

 private:
  Ref<Rect> rect;
};
