#include "rewards/login/login_bonus_base.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/stage/spine_manager.h"
#include "rewards/login_bonus_manager.h"
#include "rewards/reward_view.h"
#include "scenario/actor.h"

REGISTER(LoginBonusBase, Component)

using Utility::Const::ItemType;

namespace {
// None for the kinds that a card does not show.
std::optional<Utility::BaseItemData> PrizeOf(const DB::LoginBonusTable& day) {
  using enum ItemType;
  constexpr ItemType kShown[] = {DIA, KISEKI, ITEM, DECO, CARD, DRESS, STORY};
  if (!std::ranges::count(kShown, ItemType(day.prize_type))) return {};
  return Utility::ItemManager::GetItem(ItemType(day.prize_type), day.prize_id, day.prize_amount);
}

void ShowPrize(const std::optional<Utility::BaseItemData>& prize, Ref<Image> icon) {
  icon->SetEnabled(false);
  if (!prize) return;
  if (prize->Type != ItemType::CARD) {
    AssetBundleManager::GetItemTexture(prize->Type, prize->BundleID, Utility::Const::Size::S, icon);
  } else if (auto* master = TableManager<DB::Card>::Get(prize->PK)) {
    Ref<Object> card = Copy(Templates::Get("Prefabs/Common/CommonCardS"), icon->GetObject(), Keep::Nothing);
    card->SetLocalScale(Utility::ItemManager::ITEM_CARD_SIZE);
    card->GetOrAdd<Group>()->catches = false;
    card->Get<CommonCardS>()->Set(master);
  }
}

std::string SpokenPrize(const DB::LoginBonusTable* day) {
  const auto prize = day ? PrizeOf(*day) : std::nullopt;
  const bool spoken = prize && prize->Type <= ItemType::ITEM;  // diamonds, kiseki and items
  return spoken ? RewardView::NameAndNum(*prize) : "";
}

// Empty pieces count.
std::vector<std::string> Pieces(const std::string& text, std::string_view between) {
  std::vector<std::string> pieces;
  for (std::size_t at = 0; at <= text.size();) {
    const std::size_t end = std::min(text.find(between, at), text.size());
    pieces.push_back(text.substr(at, end - at));
    at = end + between.size();
  }
  return pieces;
}
}  // namespace

void LoginBonusBase::Set(const DB::LoginBonusTable& granted, Callback<void()> end) {
  *Common::SpineManager::IsDontTouch = true;
  today = &granted;
  endAction = end;
  for (const auto& day : TableManager<DB::LoginBonusTable>::GetData())
    if (day.login_bonus_id == today->login_bonus_id) loginBonusTable.push_back(&day);

  Load();
  serifData = GetCharaText(today->character_message, Tomorrow());
  ChangeCharaText(serifData.empty() ? "" : serifData[0].serif);
  SetBonusGetItem();
  status = LoginBonusStatus::TAP_BEFORE;
}

const DB::LoginBonus& LoginBonusBase::Campaign() const {
  return *TableManager<DB::LoginBonus>::Get(today->login_bonus_id);
}

const DB::LoginBonusTable* LoginBonusBase::RowOfDay(int day) const {
  const auto found = std::ranges::find(loginBonusTable, day, &DB::LoginBonusTable::day);
  return found == loginBonusTable.end() ? nullptr : *found;
}

const DB::LoginBonusTable* LoginBonusBase::Tomorrow() const {
  const bool isLastDay = std::ranges::none_of(loginBonusTable, [this](auto* row) { return row->day > today->day; });
  return RowOfDay(isLastDay ? 1 : today->day + 1);
}

// ---- the card -------------------------------------------------------------------------------------------------------
void LoginBonusBase::LoadTemplate(const std::string& name) {
  loginGO = Copy(Templates::Get("Prefabs/LoginBonus/" + name), GetObject());
  SetObjectDate(loginGO, today->day - 1, 0);
}

void LoginBonusBase::SetObjectDate(Ref<Object>, int day, int max) {
  Ref<Object> group = baseItemGO->Parent();
  const int slots = (max != 0 ? max : group->ChildCount()) - 1;
  for (int i = 0; i < slots; ++i) {
    Ref<Object> slot = Copy(baseItemGO, max != 0 ? group : group->Child(i));
    slot->SetLocalPosition({});
    SetSlot(slot, i, day);
  }
  baseItemGO->SetActive(false);
}

void LoginBonusBase::SetSlot(Ref<Object> slot, int index, int day) {
  SetLoginBonusData(slot, index + 1);
  const bool acquired = index < day;
  slot->Child("Get")->SetActive(acquired);
  slot->Child("Cursor")->SetActive(false);
  slot->Child("NextSign")->SetActive(false);
  slot->Get<Animator>()->SetEnabled(acquired);
  if (acquired) slot->Get<Animator>()->Play("GetIconAcquired");
  if (index == day) currentStampGO = slot->Child("Get");
  if (index == day + 1) nextSlot_ = slot;
}

void LoginBonusBase::SetLoginBonusData(Ref<Object> slot, int day) {
  const auto* row = RowOfDay(day);
  ShowPrize(row ? PrizeOf(*row) : std::nullopt, slot->Get<Image>("Item/Cmn_SampleItemS"));
  slot->Get<Text>("Item/Text")->text = row ? RewardView::Times(row->prize_amount) : "";

  const auto& numbers = GetObject().GetAbove<LoginBonusManager>()->NumSprite();
  Ref<Image> number = slot->Child("NumFont")->GetBelow<Image>();
  number->SetEnabled(day <= int(numbers.size()));
  if (number->Enabled()) number->picture = numbers[day - 1];
}

void LoginBonusBase::SetBonusGetItem() {
  const auto prize = PrizeOf(*today);
  const std::string amount = RewardView::Times(today->prize_amount);
  getLoginBonusGO->Get<Text>("Name/ItemText")->text = (prize ? RewardView::RichName(*prize) : "アイテム") + amount;
  getLoginBonusGO->Get<Text>("Main/NumText")->text = amount;
  ShowPrize(prize, getLoginBonusGO->Get<Image>("Main/Cmn_SampleItemS"));
}

// ---- the character --------------------------------------------------------------------------------------------------
// The asset is "CardL40201001_0", a card with its bloom, or "Adv_Chara103", somebody from the stories.
void LoginBonusBase::Load() {
  constexpr std::string_view kCard = "CardL";
  const std::string& asset = today->asset;
  const bool isCard = asset.starts_with(kCard) && asset.size() > kCard.size() + 2;
  const bool isActor = !isCard && Contains(asset, "Adv");
  if (advCharaParent) advCharaParent->SetActive(isActor);
  if (!charaImage.empty()) charaImage[0]->GetObject().Parent()->SetActive(isCard);

  if (isCard) {
    const std::string card = asset.substr(kCard.size(), asset.size() - kCard.size() - 2);
    for (auto& image : charaImage)
      AssetBundleManager::GetItemTexture(ItemType::CARD, card, Utility::Const::Size::L, image, asset.back() - '0');
  } else if (isActor && advCharaParent) {
    AssetBundleManager::GetAdvCharaData(asset.substr(0, asset.find(',')), advCharaParent,
                                        {this, &LoginBonusBase::OnActorLoaded});
  }
}

void LoginBonusBase::OnActorLoaded(Ref<Object> character) {
  StartTask(Greet(character->Get<AdvEngine::Actor>()));
  CommonUtility::SetLayerRecursively(character, Layer::Popup);
}

// Waves, seen down to the hips, with room for the speech balloon above.
Task LoginBonusBase::Greet(Ref<AdvEngine::Actor> character) {
  constexpr float kFaceHeight = -66;
  co_await character->SetInfo({}, false);
  character->ChangePose("02");
  character->PutFaceAt(kFaceHeight);
}

std::vector<LoginBonusCharactor> LoginBonusBase::GetCharaText(const std::string& message,
                                                              const DB::LoginBonusTable* tomorrow) {
  constexpr std::string_view kTomorrow = "{$Tomorrow_Item}";
  if (message.empty()) return {};
  const std::string prize = SpokenPrize(tomorrow);
  std::vector<LoginBonusCharactor> pages;
  for (const std::string& page : Pieces(message, "@p")) {
    std::string text;
    for (const std::string& line : Pieces(page, "\n"))
      if (!line.empty() && !Contains(line, "<CHANGE_MIEN")) text += line + "\n";
    pages.push_back({ReplaceAll(text, kTomorrow, prize)});
  }
  return pages;
}

void LoginBonusBase::ChangeCharaText(const std::string& text) {
  if (!charaText) return;
  charaText->text = text;
  Object& balloon = *charaText->GetObject().Parent();
  balloon.SetActive(!text.empty());
  balloon.Get<Animator>()->Play("Default", 0, 0);
}

// ---- stamp and taps -------------------------------------------------------------------------------------------------
void LoginBonusBase::OnUpdate() {
  switch (status) {
    case LoginBonusStatus::TAP_BEFORE:
      if (*LoadingManager::inLoading) break;  // nobody would see the stamp
      AudioManager::Play("SE_Common", "SE_Login_IN");
      status = LoginBonusStatus::STAMP;
      break;
    case LoginBonusStatus::STAMP:
      if (++stampWait > STAMP_WAIT_TIME) Stamp();
      break;
    case LoginBonusStatus::TAP_WAIT:
      if (Pointer::Pressed()) ShowTomorrow();
      break;
    case LoginBonusStatus::TAP_AFTER:
      if (Pointer::Pressed()) endAction();
      break;
    default: break;
  }
}

void LoginBonusBase::Stamp() {
  status = LoginBonusStatus::TAP_WAIT;
  loginBonusAnimation->Play("Stamped", 0, 0);
  AudioManager::Play("SE_Common", "SE_Login_Stamp");
  if (!currentStampGO) return;
  currentStampGO->SetActive(true);
  currentStampGO->Parent()->Get<Animator>()->SetEnabled(true);
  currentStampGO->GetBelow<ParticleSystem>()->Play();
}

void LoginBonusBase::ShowTomorrow() {
  status = LoginBonusStatus::TAP_AFTER;
  loginBonusAnimation->Play("TapAfterIn", 0, 0);
  AudioManager::Play("SE_Common", "SE_Login_Get");
  if (serifData.size() > 1) ChangeCharaText(serifData[1].serif);
  if (!nextSlot_) return;
  nextSlot_->Child("Cursor")->SetActive(true);
  nextSlot_->Child("NextSign")->SetActive(true);
  nextSlot_->Get<Animator>()->SetEnabled(true);
  nextSlot_->Get<Animator>()->Play("NextCursorIn", 0, 0);
}
