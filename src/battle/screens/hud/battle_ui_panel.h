#pragma once
#include <map>

#include "app/panel_base.h"
#include "battle/sim/battle_operation.h"

class BattleContinueUI;
class BattleDropItemEffectManager;
class BattleResultPanel;
class BattleScene;
class BattleUnit;
class BattleUnitInfo;
class BattleUnitMarks;
class TemplateQueue;
enum class StageType : int;

// What lies over a running battle: counters, the heroes' cells, the controls, and the banners that come and go. It
// lives on the battle's news; the battle waits for it twice, at the start and at a boss's warning. The tutorial drives
// some of it by hand. Template: Battle/Hud.
class BattleUIPanel : public AppFw::PanelBase {
 public:
  FIELDS(UnitMarks, WaveNumSpriteList, CurrentWaveImage, TotalWaveImage, ItemGoldNumText, ItemSilverNumText,
         ItemCopperNumText, QuestTalkGo, SkillAutoOnGo, SkillAutoOffGo, SpecialAttackImage, SpecialAttackLightOnGo,
         SpecialAttackLightOffGo, SpecialAttackAnimator, SkillMessageGo, SpeedOnGoList, HeroInfoGo, HeroIconTemplate,
         ContinueUI, BattleScene, ResultUIPanel, HeroShowStartPlayEffectGo, SortieStartPlayEffectGo, WaveChangeGo,
         BossEffectGo, SortieBossEffectGo, SpeialBossEffectGo, WinEffectGo, LoseEffectGo, HeaderGo, LinkBonusGo,
         LinkBonusTemplate, TrapBandBaseAnimator, TrapListAnimator, TrapGo, TrapTopGo, TrapMessageText, BattleMessageGo,
         SkillMaskImage, SkillMaskCurve, BattleDropItemEffectMgr)

  Ref<BattleUnitMarks> UnitMarks;  // bars over the fighters

  // The header.
  Ref<Object> HeaderGo;
  std::vector<Shared<Picture>> WaveNumSpriteList;  // from 1
  Ref<Image> CurrentWaveImage, TotalWaveImage;
  Ref<Text> ItemGoldNumText, ItemSilverNumText, ItemCopperNumText;
  Ref<BattleDropItemEffectManager> BattleDropItemEffectMgr;

  // The controls.
  Ref<Object> HeroInfoGo, HeroIconTemplate;
  Ref<Object> SkillAutoOnGo, SkillAutoOffGo;
  std::vector<Ref<Object>> SpeedOnGoList;  // 1, 1.5, 2
  Ref<Image> SpecialAttackImage;
  std::vector<Ref<Object>> SpecialAttackLightOnGo;   // while it is ready; the first is its button
  std::vector<Ref<Object>> SpecialAttackLightOffGo;  // while a hero is missing
  Ref<Animator> SpecialAttackAnimator;

  // What comes and goes.
  Ref<Object> QuestTalkGo, SkillMessageGo;
  Ref<Object> HeroShowStartPlayEffectGo, SortieStartPlayEffectGo;
  Ref<Object> BossEffectGo, SortieBossEffectGo, SpeialBossEffectGo;
  std::vector<Ref<Object>> WaveChangeGo, WinEffectGo;
  Ref<Object> LoseEffectGo;
  Ref<Object> LinkBonusGo, LinkBonusTemplate;
  Ref<Animator> TrapBandBaseAnimator, TrapListAnimator;
  Ref<Object> TrapGo, TrapTopGo, BattleMessageGo;
  Ref<Text> TrapMessageText;
  Ref<Image> SkillMaskImage;
  Curve SkillMaskCurve;

  // Its neighbours in the scene.
  Ref<::BattleScene> BattleScene;
  Ref<BattleContinueUI> ContinueUI;      // without it, no continue is offered
  Ref<BattleResultPanel> ResultUIPanel;  // without it, a win leads straight back to the battle top

  // Before the battle is built: from now on it listens.
  void PreInitialize();

  // After it: builds the display.
  void AfterInitialize();

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  void OnReceiveBattleInfo(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload);

  void OnSkillAutoBtnClicked();
  void OnSpeedBtnClicked();
  void OnSpecialAttackBtnClicked();

  // Also the back key.
  void OnStopBtnClicked();

  // None for an enemy.
  Ref<BattleUnitInfo> cellOf(Ref<BattleUnit> unit) const;

  // For the tutorial: binds every cell to its hero's skill again, and fills every cell's bar.
  void RegisterAllSkillBtn();
  void TutorialInitHpBar();

 protected:
  void OnDestroy() override;

 private:
  using Animators = std::vector<Ref<Animator>>;

  // ---- battle_ui_panel.cpp ----
  void initializeWaveInfo();
  void initBattleTimeUI();
  void initializeDropItemInfo(BattleUnitData::ItemInfo item);
  Task playItemIconAnimator(Ref<Animator> counter);
  void playStartScreen();
  Task onFinPlayStartScreen();
  void onPopupOpen();
  Task onPopupClose();
  void onBattleFailure();
  void onCancelBattle();
  Task onBattleResult();
  Task playDefeat();
  void returnToBattleTop();
  Ref<Object> startEffect() const;
  Ref<Animator> blurAnimator() const;
  static StageType stageType();

  // Switches them on or off, and gives the animators below them.
  static Animators showEffects(const std::vector<Ref<Object>>& effects, bool shown = true);

  // ---- hud_controls.cpp ----
  void initializeHeroIcon();
  void onSkillBtnClicked(int index);
  void initializeSkillAutoImage();
  void initializeSpeedBtn();
  void initializeSpecialAttackImage(bool isForceOn);
  void announceSpecialAttackAnew();
  Task delayToPlaySpecialAttackAnimAnim(std::string name);

  // ---- hud_overlays.cpp ----
  Task playWaveChangeStart();
  Task playWaveChangeAtEnd();
  void restartBattle();
  Task playEffectForRestartBattle();
  Task playLinkBonusUI(std::vector<LinkDataInst*> links);
  void preloadTrapPictures();
  void onLoadDistressTrapImageFin(const std::string& effectID, Ref<PictureAsset> asset);
  Task onDistrssTrapOccured(const DB::QuestTrap* trap);
  Task showDistressTrapMessage(const DB::QuestTrap* trap);
  void onQuestTalkStart(Ref<BattleUnit> speaker, const std::string& word);
  void onQuestTalkEnd();
  Task showHideSkillMaskImage();
  Task showSpeicalAttackName();
  void showHideBattleUI(bool active);

  Ref<Text> miracleNumText;
  std::map<int, int> deckIndexToHeroIconIndexDict;  // a hero's place in the deck → in the row of cells
  std::vector<Ref<BattleUnitInfo>> heroIconGoList;
  float oriSpeed = 1;  // before the pause
  Ref<TemplateQueue> linkBonusQueue;
  std::map<std::string, Shared<Picture>> distressTrapTexture;  // by effect; none while it loads
};

// A panel that shows nothing by itself, for templates of wave changes.
class WaveChangePanel : public AppFw::PanelBase {
 public:
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;
};
