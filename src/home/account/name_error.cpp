#include "home/account/name_error.h"

#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(NameError, Component, CloseBtn)

void NameError::DateError(int level) {
  popUpNum = level;
  text->text = "無効な生年月日です";
}

void NameError::CloseBtn() { PopUpManager::ClosePopUp(popUpNum); }

void NameError::WordError() { text->text = "使用できない単語が含まれています"; }

void NameError::PurchaseLimitError() { text->text = "今月の購入可能金額を超えるため\n購入出来ません"; }

void NameError::PurchaseCancelError() { text->text = "購入をキャンセルしました"; }

void NameError::PurchaseRefusedError() { text->text = "購入を開始できませんでした\nしばらくしてからお試しください"; }

void NameError::DisabledPurchaseError() {
  ShopDataManager::instance().ResetShopData();
  text->text = "期間外または購入制限に達しているため\n購入できません";
}
