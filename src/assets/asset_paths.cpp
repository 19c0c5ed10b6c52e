// Where each kind of asset lies: the functions of AssetBundleManager that know a path.
#include <unistd.h>

#include <fmt/format.h>

#include "app/feature_hooks.h"
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "net/item_manager.h"

using Utility::Const::ItemType;
using Utility::Const::TimeStatus;

namespace {
const std::string kRoot = "Assets/AssetBundle/";
const std::string kImages = kRoot + "Images/";

std::string Name(AssetBundleManager::Size size) { return std::string(ToText(size)); }

std::string EventFile(const char* format, std::int64_t id) {
  return kImages + "Event/Park/" + fmt::format(fmt::runtime(format), id);
}

// A picture for a callback.
TaskHandle GetPicture(std::string path, Callback<void(Shared<Picture>)> done, Callback<void()> failed) {
  auto arrived = [done, failed](Ref<PictureAsset> asset) {
    if (!asset) return failed();
    done(asset->picture);
  };
  return AssetBundleManager::GetObject<PictureAsset>(std::move(path), {anyone, arrived}, failed);
}

// Says in the debug log what has arrived, and whether somebody still waits for it.
template <class T>
Callback<void(T)> Logged(const std::string& path, Callback<void(T)> done) {
  return {anyone, [path, done](T loaded) {
    Log::Debug(fmt::format("##### GetObject() callback obj = {} : callback = {}", loaded ? path : "",
                           done ? "True" : "False"));
    done(loaded);
  }};
}

TaskHandle GetEventPicture(const std::string& path, Callback<void(Shared<Picture>)> done, Callback<void()> failed) {
  return GetPicture(path, Logged(path, std::move(done)), std::move(failed));
}

TaskHandle GetEventTemplate(const std::string& path, Callback<void(Ref<TemplateAsset>)> done, Callback<void()> failed) {
  return AssetBundleManager::GetObject<TemplateAsset>(path, Logged(path, std::move(done)), std::move(failed));
}

// A picture for an image, unless that has asked for another one meanwhile. reveal: the image is hidden until then.
TaskHandle PutPicture(std::string path, Ref<Image> image, bool reveal, Callback<void()> done = {},
                      Callback<void()> failed = {}) {
  const auto arrived = [load = LatestLoad(image), image, reveal, done](Shared<Picture> picture) {
    if (load.Arrive()) {
      image->picture = picture;
      if (reveal) image->SetEnabled(true);
    }
    done();
  };
  return GetPicture(std::move(path), {anyone, arrived}, std::move(failed));
}

// A copy of a template below a parent that may have gone meanwhile.
TaskHandle GetCopy(std::string path, Ref<Object> parent, AssetBundleManager::Made done, Callback<void()> failed = {}) {
  auto place = [parent, done, failed](Ref<TemplateAsset> asset) {
    if (!asset || !parent) return failed();
    done(Copy(asset->root, parent));
  };
  return AssetBundleManager::GetObject<TemplateAsset>(std::move(path), {anyone, place}, failed);
}
}  // namespace

// ---- pictures -------------------------------------------------------------------------------------------------------
TaskHandle AssetBundleManager::GetTexture(std::string path, Ref<Image> image, Callback<void()> done,
                                          Callback<void()> failed) {
  return PutPicture(std::move(path), image, false, std::move(done), failed);
}

TaskHandle AssetBundleManager::GetItemSTexture(std::string id, Ref<Image> image) {
  return GetTexture(kImages + "Items/S/ItemS" + id + ".png", image);
}

TaskHandle AssetBundleManager::GetItemSTexture(std::int64_t id, Ref<Image> image) {
  return GetItemSTexture(fmt::format("{:05}", id), image);
}

TaskHandle AssetBundleManager::GetDressSTexture(std::string id, Ref<Image> image) {
  return GetTexture(kImages + "Costume/S/CostumeS" + id + ".png", image);
}

TaskHandle AssetBundleManager::GetStillTexture(std::string id, Ref<Image> image) {
  return GetTexture(kImages + "Adv/Still/AdvStill" + id + ".png", image);
}

TaskHandle AssetBundleManager::GetStillThumbnailTexture(std::string id, Ref<Image> image) {
  return GetTexture(kImages + "Adv/StillS/AdvStillS" + id + ".png", image);
}

TaskHandle AssetBundleManager::GetItemTexture(ItemType type, std::string id, Size size, Ref<Image> image, int bloom) {
  const std::string s = Name(size);
  if (image) image->SetEnabled(false);
  LatestLoad::Cancel(image);  // also for a kind that has no picture
  std::string path;
  switch (type) {
    case ItemType::DIA: path = fmt::format("Items/{0}/Item{0}{1:05}.png", s, Utility::ItemManager::DiamondID); break;
    case ItemType::KISEKI: path = fmt::format("Items/{0}/Item{0}{1:05}.png", s, Utility::ItemManager::KisekiID); break;
    case ItemType::ITEM:
    case ItemType::DIRECT_BP_RECOVERY:
    case ItemType::STORY: path = fmt::format("Items/{0}/Item{0}{1}.png", s, id); break;
    case ItemType::DECO: path = fmt::format("Decos/{0}/Deco{0}{1}.png", s, id); break;
    case ItemType::CARD: path = fmt::format("Card/{0}/Card{0}{1}_{2}.png", s, id, bloom); break;
    case ItemType::DRESS: path = fmt::format("Costume/{0}/CostumeS{1}.png", s, id); break;
    case ItemType::DAILY_SERVICE:
    case ItemType::SET: Log::Error(fmt::format("Not compatible type {}", ToText(type))); return {};
    default: return {};
  }
  return PutPicture(kImages + path, image, true);
}

TaskHandle AssetBundleManager::GetItemTextureForID(ItemType type, std::int64_t id, Size size, Ref<Image> image) {
  const auto item = Utility::ItemManager::GetItem(type, id);
  return GetItemTexture(type, item ? item->BundleID : "", size, image);
}

TaskHandle AssetBundleManager::GetCardImage(std::string id, Size size, int bloom, Callback<void(Shared<Picture>)> done,
                                            Callback<void()> failed) {
  return GetPicture(kImages + fmt::format("Card/{0}/Card{0}{1}_{2}.png", Name(size), id, bloom), done, failed);
}

TaskHandle AssetBundleManager::GeDressCommonCard(std::string id, Ref<Image> image) {
  return GetTexture(kImages + "Card/LL/CardLL" + id + ".png", image);
}

TaskHandle AssetBundleManager::GetCardDeckThumbnail(std::string id, std::string size, Ref<Image> image) {
  return GetTexture(kImages + fmt::format("Card/{0}/Card{0}{1}_0.png", size, id), image);
}

TaskHandle AssetBundleManager::GetCardDeckThumbnail(std::string id, std::string size,
                                                    Callback<void(Shared<Picture>)> done, Callback<void()> failed) {
  return GetPicture(kImages + fmt::format("Card/{0}/Card{0}{1}_0.png", size, id), done, failed);
}

TaskHandle AssetBundleManager::GetDecoImage(std::string id, std::string size, Ref<Image> image) {
  return GetTexture(kImages + fmt::format("Decos/{0}/Deco{0}{1}.png", size, id), image);
}

TaskHandle AssetBundleManager::GetUniqueCharactor(std::string id, int bloom, Ref<Image> image) {
  return GetTexture(kImages + fmt::format("Character/S/CharaS{}_{}.png", id, bloom), image);
}

TaskHandle AssetBundleManager::GetUniqueCharacterL(std::string id, int bloom, Ref<Image> image, Callback<void()> done,
                                                   Callback<void()> failed) {
  return GetTexture(kImages + fmt::format("Character/L/CharaL{}_{}.png", id, bloom), image, done, failed);
}

TaskHandle AssetBundleManager::GetStoryHeroThumbnail(std::string name, Ref<Image> image) {
  return GetTexture(kImages + "Story/Heros/" + name + ".png", image);
}

TaskHandle AssetBundleManager::GetStoryEventThumbnail(std::string name, Ref<Image> image) {
  return GetTexture(kImages + "Story/Event/" + name + ".png", image);
}

TaskHandle AssetBundleManager::GetMainStoryChapterThumbnail(std::string name, Ref<Image> image) {
  return GetTexture(kImages + "Story/Parts/" + name + ".png", image);
}

TaskHandle AssetBundleManager::GetMainStoryTeamImageThumbnail(std::string name, Ref<Image> image) {
  return GetTexture(kImages + "Story/Teams/" + name + ".png", image);
}

TaskHandle AssetBundleManager::GetMainStoryTeamIconThumbnail(std::string name, Ref<Image> image) {
  return GetTexture(kImages + "Story/Logos/" + name + ".png", image);
}

TaskHandle AssetBundleManager::GetEventAreaIcon(std::int64_t event, Callback<void(Shared<Picture>)> done,
                                                Callback<void()> failed) {
  return GetPicture(EventFile("AreaEventBtn{:04}.png", event), done, failed);
}

TaskHandle AssetBundleManager::GetEventAreaLusterIcon(std::int64_t event, Callback<void(Shared<Picture>)> done,
                                                      Callback<void()> failed) {
  return GetPicture(EventFile("AreaEventBtnLuster{:04}.png", event), done, failed);
}

TaskHandle AssetBundleManager::GetEventAreaTopBg(std::int64_t event, Callback<void(Shared<Picture>)> done,
                                                 Callback<void()> failed) {
  return GetEventPicture(EventFile("EventAreaBg{:04}.png", event), done, failed);
}

TaskHandle AssetBundleManager::GetEventAttractionImage(std::int64_t attraction, Callback<void(Shared<Picture>)> done,
                                                       Callback<void()> failed) {
  return GetEventPicture(EventFile("EventAttraction{:04}.png", attraction), done, failed);
}

TaskHandle AssetBundleManager::GetEventFeverAttractionImage(std::int64_t attraction,
                                                            Callback<void(Shared<Picture>)> done,
                                                            Callback<void()> failed) {
  return GetEventPicture(EventFile("EventAttractionLuster{:04}.png", attraction), done, failed);
}

TaskHandle AssetBundleManager::GetExchangeCharaIconImage(std::int64_t character, Callback<void(Shared<Picture>)> done,
                                                         Callback<void()> failed) {
  return GetExchangeCharaIconImage(fmt::format("{:03}", character), done, failed);
}

TaskHandle AssetBundleManager::GetExchangeCharaIconImage(std::string character, Callback<void(Shared<Picture>)> done,
                                                         Callback<void()> failed) {
  return GetEventPicture(kImages + "Park/ExchangeChara/ExchangeCharaIcon" + character + ".png", done, failed);
}

TaskHandle AssetBundleManager::GetEventAreaBgPrefab(std::int64_t event, Callback<void(Ref<TemplateAsset>)> done,
                                                    Callback<void()> failed) {
  return GetEventTemplate(EventFile("Prefabs/EventArea{:04}.prefab", event), done, failed);
}

TaskHandle AssetBundleManager::GetEventAreaBgPrefab(std::int64_t event, TimeStatus time,
                                                    Callback<void(Ref<TemplateAsset>)> done, Callback<void()> failed) {
  const char* file =
      time == TimeStatus::NOON ? "Prefabs/EventArea{:04}BgNoon.prefab" : "Prefabs/EventArea{:04}BgNight.prefab";
  return GetEventTemplate(EventFile(file, event), done, failed);
}

// ---- figures --------------------------------------------------------------------------------------------------------
TaskHandle AssetBundleManager::GetSpineData(std::string hero, Ref<Object> parent, Made done, Callback<void()> failed) {
  const std::string path = kRoot + "Spines/" + hero + "/spine.prefab";
  return GetCopy(path, parent, Logged(path, std::move(done)), failed);
}

TaskHandle AssetBundleManager::GetMyRoomSpine(std::string hero, Ref<Object> parent, Made done,
                                              Callback<void()> failed) {
  return GetCopy(kRoot + "Spines/Units/MyRoom/" + hero + "/spine.prefab", parent, done, failed);
}

TaskHandle AssetBundleManager::GetMyRoomSpine(int index, std::string hero, Ref<Object> parent,
                                              Callback<void(Ref<Object>, int)> done, Callback<void()> failed) {
  return GetMyRoomSpine(std::move(hero), parent, {anyone, [index, done](Ref<Object> figure) { done(figure, index); }},
                        std::move(failed));
}

TaskHandle AssetBundleManager::GetMyRoomSpine(std::string hero, Callback<void(Ref<Object>, std::string)> done,
                                              Callback<void()> failed) {
  auto arrived = [hero, done, failed](Ref<TemplateAsset> asset) {
    if (!asset) return failed();
    done(asset->root, hero);
  };
  return GetObject<TemplateAsset>(kRoot + "Spines/Units/MyRoom/" + hero + "/spine.prefab", {anyone, arrived}, failed);
}

TaskHandle AssetBundleManager::GetGuestSpine(std::string guest, Ref<Object> parent, Made done,
                                             Callback<void()> failed) {
  return GetCopy(kRoot + "Spines/Mobs/" + guest + ".prefab", parent, done, failed);
}

TaskHandle AssetBundleManager::GetAdvCharaData(std::string name, Ref<Object> parent, Made done,
                                               Callback<void()> failed) {
  auto arrived = [done](Ref<Object> actor) {
    FeatureHooks::MakeActor(actor);
    done(actor);
  };
  return GetCopy(kImages + fmt::format("Adv/ActorDatas/{0}/{0}.prefab", name), parent, {anyone, arrived},
                 std::move(failed));
}

// ---- movies ---------------------------------------------------------------------------------------------------------
TaskHandle AssetBundleManager::GetVideoFile(std::string path, std::string file, Callback<void(std::string)> done) {
  if (!PlainName(file)) {  // the name stands in a downloaded script
    Log::Error("no name for a movie: " + file);
    done("");
    return {};
  }
  const std::string local = Paths::Cache() + "/" + file + ".mp4";
  if (::access(local.c_str(), R_OK) == 0) {
    done(local);
    return {};
  }
  const auto store = [local, done](Ref<TextAsset> movie) { done(movie && WriteFile(local, movie->text) ? local : ""); };
  return GetObject<TextAsset>(path + file + ".mp4.bytes", {anyone, store}, {anyone, [done] { done(""); }});
}
