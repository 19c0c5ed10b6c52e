#include "park/room/editor/decoration_panel.h"

#include "app/scenes.h"
#include "app/unity_android.h"
#include "battle/screens/resume_battle_ui.h"
#include "home/menu/menu_info.h"
#include "park/room/editor/stock_room.h"

REGISTER(DecorationPanel, AppFw::PanelBase, OnClickStockRoomBtn)

Task DecorationPanel::DoAwake() { co_return; }

Task DecorationPanel::OnBusiness() {
  StockRoomPanle = Child("StockRoom");
  co_return;
}

void DecorationPanel::OnClickStockRoomBtn(int type) {
  if (isLoading || !StockRoomPanle) return;
  if (StockRoom::Type(type) != StockRoom::Type::SHOP) {
    StopTasks("OpenStockRoom");
    StartTask(OpenStockRoom(type), "OpenStockRoom");
    return;
  }
  auto& menu = SceneInfoManager::GetSceneInfo<MenuInfo>();
  menu.SetMenu(MenuInfo::Menu::Shop);
  menu.SetShop(MenuInfo::Shop::Decoration);
  menu.SetReturnBtn(MenuInfo::ReturnBtn::MY_ROOM);
  ChangeScene<MenuTopScene>();
}

Task DecorationPanel::OpenStockRoom(int type) {
  Ref<StockRoom> room = StockRoomPanle->GetOrAdd<StockRoom>();
  co_await Until([room] { return !room->IsClosing(); });
  if (StockRoomPanle->Active()) co_return;
  room->popupParent = this;
  room->type = StockRoom::Type(type);
  room->Show();
  UnityAndroid::StackEscapeCallback({room, &StockRoom::Close});
  outSideButton->clicked.Set({room, &StockRoom::Close});
}

void DecorationPanel::ShowResumeBattleUI() { Child("ResumeBattle")->GetOrAdd<ResumeBattleUI>()->Show(); }
