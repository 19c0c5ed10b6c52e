#pragma once
#include <deque>

#include "app/engine.h"

class ScoutResultPanel;

namespace Scout {
// Plays the show of a draw from lists of steps that stand in the markup, and looks after its characters: the mascot
// in its cart, and a silhouette in the colour of its rarity for each prize. A coin draw has a machine instead.
class ScoutActAnimeManager : public Component {
 public:
  // What leads on from it: its own callbacks, or a tap.
  MEMBER_ENUM(PlayItemType, ANIMATOR, SCREEN_TAP)

  struct PlayItemCallback {
    FIELDS(time, callback)
    float time = -1;  // seconds into the clip, from its third frame on; negative: its end
    Event<void()> callback;
  };

  struct PlayListItem {
    FIELDS(name, clipName, animator, type, callback)
    std::string name;      // the state to play
    std::string clipName;  // its clip
    Ref<Animator> animator;
    PlayItemType type = PlayItemType::ANIMATOR;
    std::vector<PlayItemCallback> callback;
  };

  // One step: all its items start together.
  struct PlayListItemList {
    FIELDS(PlayItemList)
    std::vector<PlayListItem> PlayItemList;
  };

  using PlayList = std::vector<PlayListItemList>;

  FIELDS(scoutResultPanel, screenButton, scoutActUIGo, scoutStartEffectList, scout01EffectNormalList,
         scout01EffectRareList, socutSingleEffectList, scoutMultiEffectList, coinSingleEffectList, coinMultiEffectList,
         coin01EffectNormalList, coin01EffectRareList, coin10EffectNormalList, coin10EffectRareList, spineGo, cardName,
         backObj, velquinImage, coinGachaAct, scoutAct, touchScreen)

  // Clears the stage and starts the show of the draw in ScoutActInfo.
  void Init();

  // Jumps to the final pose.
  void ShowScoutResult();

  // Breaks the show off.
  void ResetScoutAct();

  // These destroy the silhouettes; mascot and cart; all of them.
  void SDSpineRemove();
  void VelquinSpineRemove();
  void AllSpineRemove();

  // ---- what steps and clips call ----
  void OnNextEffect();

  // The omen, rare or not: of a scout, of a single coin draw, of several.
  void PlayEffect01();
  void PlayCoinEffect01();
  void PlayCoinEffect10();

  // The entrance of one prize; of several, as the director switches their places on.
  void PlayHeroAndEnemyCharacterEffect();
  Task Play10CharacterEffect();

  // Shows the name of the next prize.
  void UpdateResultData();

  // From now on a tap on the screen leads to the last step.
  void OnScreenButton();

  // The rattle of the cart goes on until this is called.
  void StopCartSound();

  // Holds the last pose for a moment, then the cards are shown.
  Task WaitForFramwToShowScoutActUI();
  Task WaitForFrameToPlayCoinGachaOutAnim();

  bool spineGenerateFlg = false;  // silhouettes are still coming one by one

 private:
  void LoadVelquin();
  void LoadVelquinCar();
  void LoadHeroAndEnemySpine();

  // Starts a load that the loading screen waits for, however it ends.
  void Expect(Task load);
  Task CountWhenEnded(Task load);
  Task LoadOwnOrDefault(std::string part, std::string name, Ref<Object>* kept);
  Task LoadCharacter(std::string id, Ref<Object> slot, bool isLarge);
  Task PreparePictures();
  Task WaitForLoads();

  void PlayEffect();
  void PlayOmen(const PlayList& normal, const PlayList& rare);
  void playItem(const PlayListItem&);
  Task BindCallbacks(PlayListItem);
  Task WaitForTap();
  void SkipToLastStep();

  void showHideCharacterEffect(int rare, Ref<Object> character, bool playSound);
  Task waitForVelquinActive();
  Task delayHideEffect();
  void TakeFinalPose(Ref<Object> slot);

  Ref<ScoutResultPanel> scoutResultPanel;
  Ref<Button> screenButton;
  Ref<Object> scoutActUIGo;
  PlayList scoutStartEffectList, scout01EffectNormalList, scout01EffectRareList;
  PlayList socutSingleEffectList, scoutMultiEffectList;
  PlayList coinSingleEffectList, coinMultiEffectList;
  PlayList coin01EffectNormalList, coin01EffectRareList, coin10EffectNormalList, coin10EffectRareList;
  Ref<Object> spineGo;  // its children are the places "Hero", "Enemy", "Result1" …
  Ref<Text> cardName;
  Ref<Object> backObj;       // all that a coin draw does not show
  Ref<Object> velquinImage;  // holds mascot and cart
  Ref<Animator> coinGachaAct, scoutAct;
  Ref<Graphic> touchScreen;

  std::deque<PlayListItemList> playQueue;
  int resultIndex = 0;
  bool OnScreenBtnTappedFlg = false;  // taps count
  Ref<Object> velquinBase, velquin;
  int loadCount = 0, maxLoadCount = 0;
  std::string stateName;  // of directors and characters
  bool isMulti = false;
  bool hasEnded_ = false;                  // the cards are about to be shown
  std::vector<Shared<Picture>> prepared_;  // of the cards, kept until the next draw
};
}  // namespace Scout

// Lets the clips of its object call the show.
class ScoutAnimeEvent : public Component {
 public:
  FIELDS(animeManager)

  void OnUpdateResultData() { animeManager->UpdateResultData(); }

  void OnScreenButton() { animeManager->OnScreenButton(); }

 private:
  Ref<Scout::ScoutActAnimeManager> animeManager;
};
