#include "home/account/name_error.h"

#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(NameError, Component, CloseBtn)

void NameError::Say(const char* heading, const char* sentence, const char* picture) {
  title->text = heading;
  text->text = sentence;
  icon->picture = Picture::Find(picture);
}

void NameError::DateError(int level) {
  popUpNum = level;
  Say("エラー", "無効な生年月日です");
}

void NameError::CloseBtn() { PopUpManager::ClosePopUp(popUpNum); }

void NameError::WordError() { Say("エラー", "使用できない単語が含まれています"); }

void NameError::PurchaseLimitError() { Say("購入できません", "今月の購入可能金額を超えるため\n購入出来ません"); }

void NameError::PurchaseCancelError() { Say("キャンセル", "購入をキャンセルしました", "icons/shop"); }

void NameError::PurchaseRefusedError() {
  Say("購入できません", "購入を開始できませんでした\nしばらくしてからお試しください");
}

void NameError::DisabledPurchaseError() {
  ShopDataManager::instance().ResetShopData();
  Say("購入できません", "期間外または購入制限に達しているため\n購入できません");
}
