#include "park/area/popups/area_result_popup.h"

#include "home/shell/header_controller.h"
#include "park/area/area_look.h"
#include "park/area/common_area_act_effect.h"
#include "park/area/common_area_scene.h"
#include "story/story_popups.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"

REGISTER(Common::AreaResultPopup, Common::BasePopup)

namespace Common {
std::vector<std::string> AreaResultPopup::GetOpenStoryID(const std::string& open_story_list) {
  if (open_story_list.empty()) return {};
  return SplitText(open_story_list, ',');
}

void AreaResultPopup::ShowCampaign(bool boosted) {
  bonusLogo->SetActive(boosted);
  for (auto& amount : {getKisekiNum, areaExp}) amount->colour = boosted ? AreaLook::ITEM_BONUS_COLOR : "@ink";
}

void AreaResultPopup::ShowKiseki(int before, int after) {
  getKisekiNum->text = std::to_string(after - before);
  holdKisekiNum->text = ChangeText(before, after);
}

void AreaResultPopup::ShowGauge(float fill, int gained, int missing) {
  gauge->fill = fill;
  areaExp->text = std::to_string(gained);
  nextAreaExp->text = std::to_string(missing);
}

void AreaResultPopup::ShowPresentGauge(int gained) {
  const AreaInfo& area = scene->AreaInfo();
  ShowGauge(area.IsTopLevel() ? 1 : area.GetNextLvUpExpRate(), gained, area.GetNextAreaExp());
  nextAreaExp->text = area.NextLevelText();
  if (gained == 0 && area.IsHeldByRank()) areaExp->text = "RANKアップで加算";  // the server keeps them until then
}

Task AreaResultPopup::GuageAniamtion(std::vector<std::string> storyIdList, int rise, float delay) {
  AreaInfo& area = scene->AreaInfo();
  const int start = area.GetPreExp();
  int lower = area.GetPrePreMaxExp();
  int upper = area.GetPreMaxExp();
  auto show = [&](int count) {
    if (area.IsTopLevel() && upper == area.GetNextAreaMaxExp()) return ShowPresentGauge(count - start);
    ShowGauge(upper > lower ? float(count - lower) / float(upper - lower) : 1, count - start, upper - count);
  };
  blockObjeck->SetActive(true);
  show(start);
  if (delay > 0) co_await Seconds(delay);

  for (int count = start; count < area.GetAreaExp();) {
    count += rise;
    show(count);
    if (count >= upper && area.IsLevelUp()) {
      CelebrateLevel(storyIdList);
      lower = std::exchange(upper, area.GetNextAreaMaxExp());
    }
    co_await NextFrame();
  }
  ShowPresentGauge(area.GetAreaExp() - start);
  blockObjeck->SetActive(false);
}

void AreaResultPopup::CelebrateLevel(const std::vector<std::string>& storyIdList) {
  auto announce = [storyIdList] {
    if (!storyIdList.empty())
      PopUpManager::OpenPopUp<StoryOpen>(PopUpManager::PopUpType::StoryOpen)->Initialize(storyIdList);
  };
  commonAreaActEffect->ShowAreaLevelUp({this, announce});
  HeaderController::instance()->SetStoryPanelNewIcon();
}
}  // namespace Common
