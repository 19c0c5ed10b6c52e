#pragma once
#include "heroes/profile/hero_profile_panel.h"

class HeroProfileHeroSelectPanel;
class HeroProfilePopupPanel;

// The heroes' profiles: first the teams to choose a hero from, then that hero.
// Back from a story or an episode, it reports the reading and shows the hero again.
class HeroProfileScene : public AppFw::SceneBase {
 public:
  MEMBER_ENUM(state, HERO_SELECT, HERO_PROFILE)
  FIELDS(heroProfileHeroSelectPanel, heroProfilePanel, heroProfilePopupPanel)

  // Set all three before the change to this scene, and it opens with that hero and tab.
  static inline Lasting<bool> otherSceneCallFlg;
  static inline Lasting<std::uint32_t> heroIDFromOtherScene;
  static inline Lasting<HeroProfilePanel::InfoType> tabTypeFromOtherScene;

  Task DoAwake() override;
  void ShowHeroSelectPanel();

  // The back button rests until the hero is there.
  void ShowHeroProfile(std::uint32_t heroID, bool isDefault, bool isMouthOpen, const std::string& mien,
                       HeroProfilePanel::InfoType);

  // From a hero to the teams, from the teams to the hero tab.
  void OnReturnBtnClicked();

  // Runs the action when the loading screen has gone.
  static Task CheckLoading(Callback<void()> action);

  Ref<HeroProfileHeroSelectPanel> heroProfileHeroSelectPanel;
  Ref<HeroProfilePanel> heroProfilePanel;
  Ref<HeroProfilePopupPanel> heroProfilePopupPanel;
  state status = state::HERO_SELECT;

 private:
  Task ReportReading(int scenarioType, std::int64_t story);
  void ShowAfterScenario(std::uint32_t hero, HeroProfilePanel::InfoType);

  bool isTutorial = false;
};
