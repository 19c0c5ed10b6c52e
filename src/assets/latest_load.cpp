#include "assets/latest_load.h"

#include <unordered_map>

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"

namespace {
Lasting<std::uint64_t> begun;                                      // counts all loads
Lasting<std::unordered_map<std::uint64_t, std::uint64_t>> wanted;  // target → the load that it waits for
}  // namespace

LatestLoad::LatestLoad(Ref<Entity> target) : target_(target), number_(++*begun) {
  if (!target) return;
  targetId_ = target->Id();
  (*wanted)[targetId_] = number_;
}

bool LatestLoad::Arrive() const {
  const auto found = wanted->find(targetId_);
  if (found == wanted->end() || found->second != number_) return false;
  wanted->erase(found);
  return bool(target_);
}

void LatestLoad::Cancel(Ref<Entity> target) {
  if (target) wanted->erase(target->Id());
}

void LatestLoad::Replace(Ref<Object> place, std::string path, Callback<void(Ref<Object>)> done) {
  CommonUtility::DestroyAllChilds(place);
  const auto arrived = [load = LatestLoad(place), place, done](Ref<TemplateAsset> asset) {
    if (load.Arrive() && asset) done(Copy(asset->root, place));
  };
  AssetBundleManager::GetObject<TemplateAsset>(std::move(path), {anyone, arrived});
}
