#include "park/area/popups/diamond_popup.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "home/menu/menu_info.h"
#include "net/item_manager.h"
#include "park/area/area_look.h"
#include "ui/change_text.h"

REGISTER(Common::DiamondPopup, Common::BasePopup, OnClickGoShop)

namespace Common {
bool DiamondPopup::ShowPrice(int cost) {
  return ShowPrice(cost, Utility::ItemManager::GetNum(Utility::Const::ItemType::DIA, Utility::ItemManager::DiamondID));
}

bool DiamondPopup::ShowPrice(int cost, int held) {
  const bool enough = held >= cost;
  costNum->text = std::to_string(cost);
  holdNum->text = cost > 0 ? ChangeText(held, held - cost) : std::to_string(held);
  noHoldNum->text = std::to_string(held);
  holdNum->GetObject().SetActive(enough);
  noHoldNum->GetObject().SetActive(!enough);
  shopButton->SetActive(!enough);
  attention->SetActive(!enough);
  return enough;
}

void DiamondPopup::OnClickGoShop() {
  auto& menu = SceneInfoManager::GetSceneInfo<MenuInfo>();
  menu.Init();
  menu.SetMenu(MenuInfo::Menu::Shop);
  menu.SetShop(MenuInfo::Shop::Diamond);
  menu.SetReturnBtn(MenuInfo::ReturnBtn::COMMON_AREA_SCENE);
  AppSceneManager::ChangeScene<MenuTopScene>();
}
}  // namespace Common
