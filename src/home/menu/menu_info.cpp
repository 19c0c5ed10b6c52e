#include "home/menu/menu_info.h"

REGISTER(MenuInfo, ResettableScriptableObject)

void MenuInfo::Init() {
  Log::Debug(std::string("MenuInfo.Init ") + ToText(shop) + " → " + ToText(Shop::Diamond));
  *this = {};
}

void MenuInfo::SetMenu(Menu m) { menu = m; }

void MenuInfo::SetShop(Shop s) {
  Log::Debug(std::string("MenuInfo.SetShop ") + ToText(shop) + " → " + ToText(s));
  shop = s;
}

void MenuInfo::SetReturnBtn(ReturnBtn b) { returnBtn = b; }
