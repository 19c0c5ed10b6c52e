#include "ui/ui_common_utility.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/template_queue.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "net/models.h"
#include "net/records/replies.h"

REGISTER(BuffIconPrefab, void)

namespace UICommonUtility {
void ShowHideButton(Ref<Object> button, bool on) {
  ShowHideButtonOnOnly(button, on);
  button->Child("Off")->SetActive(!on);
}

void ShowHideButtonOnOnly(Ref<Object> button, bool on) { button->Child("On")->SetActive(on); }

bool IsButtonOn(Ref<Object> button) { return button->Child("On")->Active(); }

void ShowHideGo(Ref<Object> parent, bool on) {
  for (auto& child : parent->Children()) {
    if (Contains(child->name, "On"))
      child->SetActive(on);
    else if (Contains(child->name, "Off"))
      child->SetActive(!on);
  }
}

void ShowHideChildGo(Ref<Object> parent, const std::string& part, int from) {
  for (int i = from; i < parent->ChildCount(); ++i)
    parent->Child(i)->SetActive(!part.empty() && Contains(parent->Child(i)->name, part));
}

Task WaitForFrames(int count) { co_await Frames(count); }

std::string GetRemainingTimeString(TimeSpan left) {
  if (left.ticks < 0) left = {};
  return fmt::format("{:02}:{:02}:{:02}", left.Hours(), left.Minutes(), left.Seconds());
}

void SetRemainingTime(Ref<Component> owner, Ref<Text> days, Ref<Text> time, TimeSpan left,
                      Callback<void()> everySecond) {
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

std::string GetSortingOrderString(TableDataSortingOrder order) {
  return order == TableDataSortingOrder::ASCEND ? "▲" : "▼";
}

std::string getBuffUIString(BuffType type, bool up) {
  static constexpr const char* names[] = {"HPRecover", "Atk", "Def", "HP"};
  return std::string(type <= BuffType::HP ? names[int(type)] : "") + (up ? "Up" : "Down");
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

// In that pose, with the usual face and no signs around the head.
static void OnAdvCharacterCreated(Ref<Object> actor, const API::SpecialBossStand& stand,
                                  Callback<void(Ref<Object>)> done) {
  if (!actor) return;
  if (Ref<Object> clothing = actor->Child("Clothing")) ShowHideChildGo(clothing, stand.pose);
  if (Ref<Object> faces = actor->Child("Face"))
    for (auto& face : faces->Children()) face->SetActive(face->name == "Usually");
  for (auto& [path, on] : {std::pair{"Face/Usually/202/Default", true},
                           {"Face/Usually/202/On", false},
                           {"EmotionIcon01", false},
                           {"EmotionIcon02", false}})
    if (Ref<Object> part = actor->Child(path)) part->SetActive(on);
  done(actor);
}

void ShowSpecialBossStand(const std::string& bossStand, Ref<Image> image, Callback<void(Ref<Object>)> done) {
  Log::Debug(bossStand);
  const auto stand = Json::Read<API::SpecialBossStand>(bossStand).value_or(API::SpecialBossStand{});
  image->SetEnabled(false);
  const auto created = [stand, done](Ref<Object> actor) { OnAdvCharacterCreated(actor, stand, done); };
  AssetBundleManager::GetAdvCharaData(stand.asset, image->GetObject(), {image, created});
}

void EnqueueAllChilds(TemplateQueue& queue, Ref<Object> parent) {
  for (int i = parent->ChildCount() - 1; i >= 0; --i) queue.EnqueueGo(parent->Child(i));
}
}  // namespace UICommonUtility
