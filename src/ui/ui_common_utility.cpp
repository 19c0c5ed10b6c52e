#include "ui/ui_common_utility.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/template_queue.h"
#include "assets/asset_bundle_manager.h"
#include "battle/sim/battle_unit.h"
#include "cards/card_details_popup.h"
#include "cards/common_card_base.h"
#include "decks/deck_select_panel.h"
#include "home/header_controller.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "shop/shop_popups.h"
#include "ui/pop_up_manager.h"

using Utility::Const::ItemType;

REGISTER(BuffIconPrefab, void)

namespace UICommonUtility {
namespace {
bool Contains(const std::string& name, std::string_view part) { return name.find(part) != std::string::npos; }

struct DeckEditor {                                    // what lies below the deck editor while it is open
  std::string parentScene;
  Callback<void()> back;
};
Lasting<DeckEditor> editor;

// Header and popups stay; of the scene's "UI" the first two children do (its cameras), the rest and everything else sleeps.
void WakeParentScene(bool awake) {
  Scene* scene = Scenes::Get(editor->parentScene);
  if (!scene) return;
  for (auto& root : scene->Roots()) {
    if (root->name == "Header" || root->name == "PopUpManager(Clone)") continue;
    if (root->name != "UI") {
      root->SetActive(awake);
      continue;
    }
    for (int i = 2; i < root->ChildCount(); ++i) root->Child(i)->SetActive(awake);
  }
}

// Header and popups are drawn by the cameras of the scene that is awake.
void TakeCameras() {
  HeaderController::SetCamera();
  if (PopUpManager::instance()) PopUpManager::SetCamera();
}

// The image that a slot shows things in: its own, or the one made above it.
Ref<Image> PictureOf(Ref<Object> slot) {
  Ref<Image> own = slot->Get<Image>();
  if (!own) return {};
  if (slot->ChildCount() == 0) return CreateRawImage(own);
  for (auto& child : slot->Children())
    if (Ref<Image> image = child->GetBelow<Image>(WithHidden)) return image;
  return {};
}

Ref<Object> MakeBuffIcon(const std::vector<BuffIconPrefab>& icons, Ref<Object> place, BuffType type, bool up) {
  auto icon = std::find_if(icons.begin(), icons.end(), [&](auto& i) { return i.Type == type && i.IsOn == up; });
  return icon == icons.end() ? Ref<Object>() : Copy(icon->Prefab, place, Keep::Nothing);
}
}  // namespace

void ShowHideButton(Ref<Object> button, bool on) {
  ShowHideButtonOnOnly(button, on);
  button->Child("Off")->SetActive(!on);
}
void ShowHideButtonOnOnly(Ref<Object> button, bool on) { button->Child("On")->SetActive(on); }
bool IsButtonOn(Ref<Object> button) { return button->Child("On")->Active(); }
void ShowHideGo(Ref<Object> parent, bool on) {
  for (auto& child : parent->Children()) {
    if (Contains(child->name, "On")) child->SetActive(on);
    else if (Contains(child->name, "Off")) child->SetActive(!on);
  }
}
void ShowHideChildGo(Ref<Object> parent, const std::string& part, int from) {
  for (int i = from; i < parent->ChildCount(); ++i) parent->Child(i)->SetActive(!part.empty() && Contains(parent->Child(i)->name, part));
}
Task WaitForFrames(int count) { co_await Frames(count); }

std::string GetRemainingTimeString(TimeSpan left) {
  if (left.ticks < 0) left = {};
  return fmt::format("{:02}:{:02}:{:02}", left.Hours(), left.Minutes(), left.Seconds());
}

void SetRemainingTime(Ref<Component> owner, Ref<Text> days, Ref<Text> time, TimeSpan left, Callback<void()> everySecond) {
  if (left.ticks < 0) left = {};
  const bool inDays = left.TotalSeconds() >= 86400;
  days->GetObject().SetActive(inDays);
  time->GetObject().SetActive(!inDays);
  if (inDays) {
    days->text = fmt::format("残り{}日", left.Days());
    return;
  }
  time->text = left.Hours() < 1 ? fmt::format("残り{}分", left.Minutes()) : fmt::format("残り{}時間", left.Hours());
  time->colour = Colour{1, 0, 0};
  owner->Every(0, 1, everySecond);
}

std::string GetPropertyString(const DB::Quest& quest) {
  static constexpr const char* names[] = {"ノーマル", "エキサイト", "ワンダー", "ハッピー"};
  return quest.element_bonus >= 1 && quest.element_bonus <= 4 ? names[quest.element_bonus - 1] : "";
}
std::string GetSortingOrderString(TableDataSortingOrder order) { return order == TableDataSortingOrder::ASCEND ? "▲" : "▼"; }

std::string getBuffUIString(BuffType type, bool up) {
  static constexpr const char* names[] = {"HPRecover", "Atk", "Def", "HP"};
  return std::string(type <= BuffType::HP ? names[int(type)] : "") + (up ? "Up" : "Down");
}

void ChangeImage(Ref<Object> icon, const Utility::BaseItemData& item) {
  Ref<Image> image = PictureOf(icon);
  if (Contains(icon->name, "Costume")) {
    icon->SetActive(item.Type == ItemType::DRESS);
    if (icon->Active()) AssetBundleManager::GetDressSTexture(item.BundleID, image);
  } else if (Contains(icon->name, "Card")) {
    icon->SetActive(item.Type == ItemType::CARD);
    if (!icon->Active()) return;
    if (Ref<CommonCardS> card = icon->Get<CommonCardS>()) card->Set(TableManager<DB::Card>::Get(item.PK));
    icon->SetLocalScale({.6f, .6f, 1});
  } else if (Contains(icon->name, "Item")) {
    icon->SetActive(item.Type == ItemType::DIA || item.Type == ItemType::KISEKI || item.Type == ItemType::ITEM);
    if (icon->Active()) AssetBundleManager::GetItemSTexture(item.BundleID, image);
  } else if (Contains(icon->name, "Deco")) {
    icon->SetActive(item.Type == ItemType::DECO);
    if (icon->Active()) AssetBundleManager::GetDecoImage(item.BundleID, "S", image);
  }
}
void ChangeStoryImage(Ref<Object> icon) {
  Ref<Image> image = PictureOf(icon);
  icon->SetActive(Contains(icon->name, "Item"));
  if (icon->Active()) AssetBundleManager::GetItemSTexture(std::int64_t(Utility::ItemManager::STORY_BUNDLEID), image);
}
Ref<Image> CreateRawImage(Ref<Image> image) {
  Ref<Object> above = Object::Create("RawImage", image->GetObject());
  above->Add<Rect>()->size = image->Get<Rect>()->size;
  image->SetEnabled(false);
  return above->Add<Image>();
}
Task LoadAndSetSprite(Ref<Image> image, std::string path) {
  co_await NextFrame();
  if (image) image->picture = Picture::Find(path);
}

void OpenInfoPopup(ItemType type, std::int64_t id) {
  using Type = PopUpManager::PopUpType;
  if (type == ItemType::ITEM) {
    if (auto* item = TableManager<DB::Item>::Get(id)) PopUpManager::OpenPopUp<PopUpShopDetailItem>(Type::ShopDetailItem)->Initialize(*item);
  } else if (type == ItemType::DECO) {
    if (auto* decoration = TableManager<DB::Decoration>::Get(id)) PopUpManager::OpenPopUp<PopUpShopDetailsDecoration>(Type::ShopDetailDecoration)->Initialize(*decoration);
  } else if (type == ItemType::CARD) {
    PopUpManager::OpenPopUp<PopUpScoutCardDetails>(Type::ScoutCardDetails)->Initialize(id);
  } else if (type == ItemType::DRESS) {
    if (auto* dress = TableManager<DB::Dress>::Get(id)) PopUpManager::OpenPopUp<PopUpShopDetailItem>(Type::ShopDetailItem)->Initialize(*dress);
  }
}

void ShowSpecialBossStand(const std::string& bossStand, Ref<Image> image, Callback<void(Ref<Object>)> done) {
  Log::Debug(bossStand);
  const auto stand = Json::Read<API::SpecialBossStand>(bossStand).value_or(API::SpecialBossStand{});
  image->SetEnabled(false);
  AssetBundleManager::GetAdvCharaData(stand.asset, image->GetObject(), {image, [pose = stand.pose, done](Ref<Object> actor) {
    if (!actor) return;
    if (Ref<Object> clothing = actor->Child("Clothing")) ShowHideChildGo(clothing, pose);
    if (Ref<Object> faces = actor->Child("Face"))
      for (auto& face : faces->Children()) face->SetActive(face->name == "Usually");
    for (auto& [path, on] : {std::pair{"Face/Usually/202/Default", true}, {"Face/Usually/202/On", false}, {"EmotionIcon01", false}, {"EmotionIcon02", false}})
      if (Ref<Object> part = actor->Child(path)) part->SetActive(on);
    done(actor);
  }});
}

void EnqueueAllChilds(TemplateQueue& queue, Ref<Object> parent) {
  for (int i = parent->ChildCount() - 1; i >= 0; --i) queue.EnqueueGo(parent->Child(i));
}

void ShowBuffIcon(const std::vector<BuffIconPrefab>& icons, Ref<Object> place, BuffType type, bool up) {
  if (std::none_of(icons.begin(), icons.end(), [&](auto& i) { return i.Type == type && i.IsOn == up; })) return;
  CommonUtility::DestroyAllChilds(place);
  MakeBuffIcon(icons, place, type, up);
}
void ShowBuffIcon(const std::vector<BuffIconPrefab>& icons, Ref<Object> place, Ref<BattleUnit> unit, float gap) {
  if (!unit) return;
  CommonUtility::DestroyAllChilds(place);
  Ref<Rect> last;                                      // the row grows to the left
  for (auto [type, up] : {std::pair{BuffType::ATK, true}, {BuffType::DEF, true}, {BuffType::ATK, false}, {BuffType::DEF, false}, {BuffType::HP_REGENE, true}}) {
    Ref<Object> icon = unit->ContainBuff(type, up) ? MakeBuffIcon(icons, place, type, up) : Ref<Object>();
    if (!icon) continue;
    Ref<Rect> rect = icon->Get<Rect>();
    icon->SetLocalPosition({last ? last->GetObject().LocalPosition().x - last->Size().x / 2 - rect->Size().x / 2 - gap : 0, 0, 0});
    icon->SetActive(true);
    last = rect;
  }
}

void SetDeckEditData(std::string scene, Callback<void()> back, int deckIndex) {
  *DeckEditIndex = deckIndex;
  editor->parentScene = scene;
  editor->back = back;
  WakeParentScene(false);
  Scene* loaded = Scenes::Get("DeckEditScene");
  if (!loaded) {
    AppSceneManager::AddScene<DeckEditScene>();
    return;
  }
  for (auto& root : loaded->Roots()) {
    root->SetActive(true);
    if (Ref<DeckEditScene> controller = root->Get<DeckEditScene>()) controller->OnEditDeckBtnClicked();
  }
  TakeCameras();
}
bool IsBelowDeckEdit(const std::string& scene) {
  Scene* loaded = Scenes::Get("DeckEditScene");
  return loaded && scene == editor->parentScene && std::ranges::any_of(loaded->Roots(), [](auto& root) { return root->Active(); });
}
void BackToParentOfDeckEdit() {
  if (Scene* loaded = Scenes::Get("DeckEditScene"))
    for (auto& root : loaded->Roots()) root->SetActive(false);
  WakeParentScene(true);
  TakeCameras();
  std::exchange(editor->back, {})();
}
}  // namespace UICommonUtility
