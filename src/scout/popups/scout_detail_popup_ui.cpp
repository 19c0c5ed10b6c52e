#include "scout/popups/scout_detail_popup_ui.h"
#include "scout/popups/web_view_popup_ui.h"

#include "ui/showing.h"

REGISTER(ScoutDetailPopupUI, Component, ChangeTab)
REGISTER(ScoutContentDetailPopupUI, ScoutDetailPopupUI)

void ScoutDetailPopupUI::SetTabNum(int num) {
  if (num != 0 && num != 2) return;
  for (int tab : {0, 1}) tabObjects.at(tab)->Parent()->SetActive(num == 2);
}

void ScoutDetailPopupUI::ChangeTab(int tab) {
  ShowOnly(tabObjects, tab);
  const bool details = Tab(tab) == Tab::NORMAL;
  if (!details && Tab(tab) != Tab::CONFIRMEDOVERRARELY) return;
  NormalObj->SetActive(details);
  ConfirmedOverRarelyObj->SetActive(!details);
  const char* line = details ? "スカウト詳細表示 スカウトID = " : "提供割合　　表示 スカウトID = ";
  Log::Debug(line + std::to_string(selectedTab->ScoutID));
  Get<WebViewPopupUI>("..")->Initialize(*selectedTab, details, false);
}
