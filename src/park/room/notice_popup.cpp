#include "park/room/notice_popup.h"

#include "app/unity_android.h"
#include "home/web/web_view_manager.h"
#include "net/item_manager.h"
#include "rewards/receive_prize_util.h"
#include "scenario/mini_tutorial.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(NoticePopup, PopUpBase, ChangeTab, CloseNotice)

using namespace Utility::URLManager;

void NoticePopup::Open() { Open(Tab::ALL); }

void NoticePopup::Open(Tab tab) {
  Ref<Object> content = GetObject().Child(1)->Child(0);
  PopUpBase::Open({this, &NoticePopup::ShowGifts}, {}, content);
  Ref<Object> button = content->Child("CloseBtn");
  if (!button) button = content->Child("CancelBtn");
  Ref<Button> close = button->GetBelow<Button>(WithHidden);
  if (!close) close = button->Add<Button>();
  close->clicked.Set({this, &NoticePopup::CloseNotice});
  UnityAndroid::ReleaseEscapeCallback();  // the plain way out gives way to this one
  UnityAndroid::StackEscapeCallback({this, &NoticePopup::CloseNotice});
  ChangeTab(tab);
}

void NoticePopup::ChangeTab(Tab tab) {
  Ref<Object> tabs[] = {allTab, updateTab, eventTab, bugTab};
  for (int i = 0; i < 4; ++i) UICommonUtility::ShowHideButton(tabs[i], i == int(tab));
  *NewsListId = int(tab);
  // Building the address forgets the article.
  WebViewManager::OpenWebView(GetWebViewURL(*specifiedNewsId ? UrlType::GetSpecifiedNews : UrlType::GetNews), webPanel);
}

void NoticePopup::CloseNotice() {
  WebViewManager::Close();
  ClosePopUp({this, &NoticePopup::ShowGifts});
}

void NoticePopup::ShowGifts() {
  if (std::exchange(*isMiniTutorial, false)) {
    PopUpManager::OpenPopUp<MiniTutorial>(PopUpManager::PopUpType::MiniTutorial)
        ->Initialize(MiniTutorial::MiniTutorialType::Summary);
    return;
  }
  std::vector<Utility::BaseItemData> gifts;
  for (auto id : std::exchange(gift_decoration_list, {}))  // once
    if (auto gift = Utility::ItemManager::GetItem(Utility::Const::ItemType::DECO, id, 1)) gifts.push_back(*gift);
  if (gifts.size() == 1)
    PopUpManager::OpenPopUp<ReceivesResultSinglePopup>(PopUpManager::PopUpType::ReceivesResultSingle)
        ->Open(ReceivesResultSinglePopup::Type::LIMIT_BREAK, gifts[0]);
  if (gifts.size() > 1)
    PopUpManager::OpenPopUp<ReceivesResultMultipleEventPopup>(PopUpManager::PopUpType::ReceivesResultMultipleEvent)
        ->MaxLimitBreakReword(gifts);
}
