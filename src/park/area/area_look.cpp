#include "park/area/area_look.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "park/area/common_area_scene.h"

REGISTER(TeamLook, Component)

namespace AreaLook {
std::string Coloured(std::string_view colour, std::string_view text) {
  return fmt::format("<color={}>{}</color>", colour, text);
}

std::string Level(int level) { return fmt::format("Lv.{}", level); }

std::string MainAttractionPicture(const std::string& imagePath) {
  return fmt::format("Assets/AssetBundle/Images/Park/MainAttraction/{}.png", imagePath);
}

std::string TimeAttractionPicture(int index, const std::string& imagePath) {
  return fmt::format("Assets/AssetBundle/Images/Park/TimeAttraction{}/{}.png", index == 0 ? "A" : "B", imagePath);
}

void LoadGuest(const std::string& spineId, Ref<Object> parent, Callback<void(Ref<Object>)> arrived) {
  auto missing = [parent, arrived] { arrived(Copy(Templates::Get("Prefabs/Unit/UnknownGuest"), parent)); };
  AssetBundleManager::GetGuestSpine(spineId, parent, arrived, {parent, missing});
}

void ShowGuest(Ref<Object> place, const std::string& spineId, const char* motion) {
  CommonUtility::DestroyAllChilds(place);
  auto arrived = [place, motion](Ref<Object> figure) {
    for (auto& other : place->Children())
      if (other != figure) Destroy(other);
    Ref<Animator> animator = figure->GetBelow<Animator>(WithHidden);
    animator->unscaled = true;
    animator->Play(motion);
  };
  LoadGuest(spineId, place, {place, arrived});
}
}  // namespace AreaLook

void TeamLook::OnEnable() {
  const Ref<CommonAreaScene> scene = CommonAreaScene::Shown();
  if (!scene) return;
  const Colour colour = TeamInfo::GetColorCode(scene->teamType).c_str();
  switch (part) {
    case Part::Fill: Get<Graphic>()->colour = colour; break;
    case Part::Outline: Get<Text>()->outlineColour = colour; break;
    case Part::Emblem:
      Get<Image>()->picture = Picture::Find(fmt::format("icons/team{}", TeamInfo::GetTeamId(scene->teamType)));
      break;
  }
}
