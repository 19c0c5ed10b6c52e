#include "rewards/login_bonus_manager.h"

#include <algorithm>

#include "app/common_utility.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/stage/spine_manager.h"
#include "rewards/login/login_bonus_cards.h"

REGISTER(LoginBonusManager, Component)

namespace {
// DB::LoginBonus::type.
enum CampaignType { Normal = 1, ComeBack, Beginner, EventFirst, EventLast };

// Null when master data lack the day or its campaign.
const DB::LoginBonus* CampaignOf(std::int32_t dayId) {
  const auto* day = TableManager<DB::LoginBonusTable>::Get(dayId);
  return day ? TableManager<DB::LoginBonus>::Get(day->login_bonus_id) : nullptr;
}

bool HasNoCard(std::int32_t dayId) {
  const auto* campaign = CampaignOf(dayId);
  if (campaign && campaign->type >= Normal && campaign->type <= EventLast) return false;
  Log::Error("no card for the login bonus day " + std::to_string(dayId));
  return true;
}

Ref<LoginBonusBase> AddCard(Ref<Object> holder, int type) {
  switch (type) {
    case Normal: return holder->Add<NormalLoginBonus>();
    case ComeBack: return holder->Add<ComeBackLoginBonus>();
    case Beginner: return holder->Add<BeginerLoginBonus>();
    default: return holder->Add<EventLoginBonus>();
  }
}

// Over header and footer, like a popup.
void PutInFront(Ref<Object> holder) {
  Ref<Camera> camera = FindTagged("UI_CameraBase")->Child(1)->Get<Camera>();
  for (auto& canvas : holder->AllBelow<Canvas>(WithHidden)) canvas->camera = camera;
  CommonUtility::SetLayerRecursively(holder, Layer::Popup);
}
}  // namespace

void LoginBonusManager::OnCreate() {
  constexpr int kLongestCard = 15;
  for (int day = int(numSprite.size()) + 1; day <= kLongestCard; ++day)
    numSprite.push_back(Picture::Find("rewards/days/" + std::to_string(day)));
}

void LoginBonusManager::SetLoginData(std::vector<std::int32_t> ids) {
  std::erase_if(ids, HasNoCard);
  std::stable_sort(ids.begin(), ids.end(),
                   [](int a, int b) { return CampaignOf(a)->order_num > CampaignOf(b)->order_num; });
  loginBonusTable = std::move(ids);
  tableCount = 0;
  *Common::SpineManager::IsDontTouch = true;
  GetObject().SetActive(true);
  if (loginBonusTable.empty())
    After(0, {this, &LoginBonusManager::ChangeData});  // the caller has yet to give its end callback
  else
    ChangeData();
}

void LoginBonusManager::SetEndCallback(Callback<void()> ended) { endCallback = ended; }

void LoginBonusManager::ChangeData() {
  if (tableCount == int(loginBonusTable.size())) {
    std::exchange(endCallback, {})();
    GetObject().SetActive(false);
    return;
  }
  const std::int32_t dayId = loginBonusTable[tableCount++];
  Ref<Object> holder = Object::Create("LoginCard", GetObject());
  Ref<LoginBonusBase> card = AddCard(holder, CampaignOf(dayId)->type);
  card->Set(*TableManager<DB::LoginBonusTable>::Get(dayId), {this, &LoginBonusManager::OnCardClosed});
  PutInFront(holder);
}

void LoginBonusManager::OnCardClosed() {
  DestroyNow(GetObject().Child(0));
  ChangeData();
}
