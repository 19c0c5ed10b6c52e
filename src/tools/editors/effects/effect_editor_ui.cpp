#include "tools/editors/effects/effect_editor_ui.h"

#include "app/app_scene_manager.h"
#include "app/texts.h"
#include "battle/sim/battle_resources.h"
#include "tools/editors/controls.h"
#include "tools/editors/units/switch_editor_scene.h"
#include "tools/editors/units/unit_lists.h"

using namespace EditorControls;

REGISTER(EffectEditorUI, Component, OnEditTargetDropdownChanged, OnUseEffectUnitTypeDropdownChanged,
         OnUseEffectDropdownValueChanged, OnAnimTypeDropdownValueChanged, OnSelfDropdownValueChanged,
         OnSelfNumSliderChanged, OnEnemyDropdownValueChanged, OnEnemyNumSliderChanged, OnReplayBtnClicked,
         OnStopBtnClicked, OnKeySignInputFieldChanged, OnCopyKeySignBtnClicked, OnSaveBtnClicked,
         OnSwitchBattleUnitAnimEditorBtnClicked)

namespace {
const std::string kSkillBackgrounds = "Assets/AssetBundle/Effects/Battle/Prefabs/Other/Ef_BG_Skillattack_";
}  // namespace

Task EffectEditorUI::Start() {
  TimelineUI->sought.Add({this, &EffectEditorUI::OnTimelineSliderValueChanged});
  TimelineUI->OnEndDragEvent.Add({this, &EffectEditorUI::OnKeySignPositionChanged});
  TimelineUI->initializeKeySignInfo(TimelineEditorUtility::VocabularyOf<BattleAnimKeyType>());
  co_await Until([this] { return Editor->IsReady(); });

  // Without a hand-over these are the first of each list.
  const SwitchEditorScene& handed = SwitchEditorScene::instance();
  Select(*EditTargetDropdown, int(UnitLists::TargetOf(handed.AnimType)));
  Select(*UserEffectUnitType, int(handed.PathType));
  Fill(*AnimTypeDropdown, UnitLists::MotionNames(editTarget()));
  Select(*AnimTypeDropdown, ToText(handed.AnimType));
  for (Ref<DropDown> members : {SelfDropdown, EnemyDropdown})
    Fill(*members, UnitLists::Units(EditTarget::BATTLE, BattleUnitPathType::HERO));
  InitializeSkillBg();

  Fill(*UseEffectDropdown, UnitLists::Units(editTarget(), userType()));
  UnitLists::SelectUnit(*UseEffectDropdown, handed.HeroID);
  co_await changeUser(UseEffectDropdown->Selected());
  isInit = true;
  OnSelfDropdownValueChanged();
  OnEnemyDropdownValueChanged();
}

// ---- who stands on the stage ----

void EffectEditorUI::OnEditTargetDropdownChanged() {
  if (!isInit) return;
  Fill(*AnimTypeDropdown, UnitLists::MotionNames(editTarget()));
  initializeUseEffectDropdown();
}

void EffectEditorUI::OnUseEffectUnitTypeDropdownChanged() {
  if (isInit) initializeUseEffectDropdown();
}

void EffectEditorUI::initializeUseEffectDropdown() {
  Fill(*UseEffectDropdown, UnitLists::Units(editTarget(), userType()));
  OnUseEffectDropdownValueChanged();
}

void EffectEditorUI::OnUseEffectDropdownValueChanged() { StartTask(changeUser(UseEffectDropdown->Selected())); }

Task EffectEditorUI::changeUser(std::string unit) {
  currentUnitAnimData = nullptr;
  TimelineUI->RemoveAllKeySign();
  removeSkillBg();
  if (unit.empty()) co_return;
  if (!co_await Editor->ChangeUseEffectGo(unit, editTarget(), userType(), {this, &EffectEditorUI::onCharacterCleared}))
    co_return;

  currentUnitAnimData = &BattleUnitAnimEditor::GetUnitAnimData(unit, editTarget(), userType());
  if (currentUnitAnimData->BattleAnimDataList.empty()) {
    std::vector<BattleAnimType> motions = AllOf<BattleAnimType>();
    std::erase(motions, BattleAnimType::NONE);
    unsaved_ = {currentUnitAnimData->BattleUnitID, {}};
    BattleUnitAnimEditor::AddMissingClips(unsaved_, motions, Editor->useEffectUnitAnimator());
    currentUnitAnimData = &unsaved_;
  }
  OnAnimTypeDropdownValueChanged();
}

void EffectEditorUI::OnSelfDropdownValueChanged() {
  if (isInit) Editor->ChangeMember(true, SelfDropdown->Selected(), int(SelfNumSlider->value));
}

void EffectEditorUI::OnEnemyDropdownValueChanged() {
  if (isInit) Editor->ChangeMember(false, EnemyDropdown->Selected(), int(EnemyNumSlider->value));
}

void EffectEditorUI::onCharacterCleared(bool selfOrEnemy) {
  const Ref<DropDown> members = selfOrEnemy ? SelfDropdown : EnemyDropdown;
  if (!isInit || members->options.empty()) return;
  (selfOrEnemy ? SelfNumSlider : EnemyNumSlider)->value = 1;
  Editor->ChangeMember(selfOrEnemy, members->Selected(), 1);  // the slider may have stood there already
}

// ---- playing ----

BattleAnimType EffectEditorUI::motion() const { return UnitLists::SelectedMotion(*AnimTypeDropdown); }

BattleAnimClipData* EffectEditorUI::getCurrentBattleAnimClipData() const {
  return BattleUnitAnimEditor::FindClip(currentUnitAnimData, motion());
}

void EffectEditorUI::OnAnimTypeDropdownValueChanged() {
  Editor->ChangeAnimType(motion());
  TimelineUI->InitializeSlider(0, Editor->GetAnimLength(motion()));
  initializeKeySign();
}

void EffectEditorUI::OnUpdate() {
  const Ref<Animator> animator = Editor->useEffectUnitAnimator();
  if (!animator || animator->speed <= 0) return;
  TimelineUI->ShowTime(Editor->GetCurrentAnimTime());
  if (LoopToggle->on && TimelineUI->Time() >= TimelineUI->Length()) OnReplayBtnClicked();
}

void EffectEditorUI::OnTimelineSliderValueChanged() {
  loopStartTime = TimelineUI->Time();
  if (TimelineUI->Length() > 0) Editor->PlayAnimAtTime(motion(), loopStartTime / TimelineUI->Length());
}

void EffectEditorUI::OnReplayBtnClicked() {
  const bool fromSlider = TimelineUI->PlaySetting == ::TimelineUI::PlayTimeSetting::FROM_TIMELINE;
  const float length = TimelineUI->Length();
  Editor->PlayAnim(motion(), fromSlider && loopStartTime < length ? loopStartTime / length : 0);

  removeSkillBg();
  const std::string unit = UseEffectDropdown->Selected();
  const bool isSkill = motion() == BattleAnimType::SKILL_RECOVER || motion() == BattleAnimType::SKILL_ATTACK;
  if (!isSkill || BattleUtility::GetBattleUnitID(unit) == 0) return;
  if (SkillBgDropdown->value == 0)
    SetDefaultSkillBg(userType(), unit);
  else
    StartTask(showSkillBg(SkillBgDropdown->Selected()), "background");
}

// ---- the backgrounds of skills ----

void EffectEditorUI::InitializeSkillBg() {
  std::vector<std::string> words = UnitLists::AssetNames(kSkillBackgrounds);
  words.insert(words.begin(), "スキル背景未設定");
  Fill(*SkillBgDropdown, std::move(words));
}

std::string EffectEditorUI::DefaultSkillBg(BattleUnitPathType type, const std::string& unit) {
  if (type != BattleUnitPathType::HERO) return "Boss";
  if (Contains(unit, "205_2")) return "DarkHero";
  constexpr const char* kTeams[] = {"Pelmora", "ZOR", "Vizadozu", "QuenvaR", "dolvine", "Marowin"};
  constexpr std::uint32_t kFirstTeam = 2, kLastTeam = 7;
  return kTeams[std::clamp(BattleUtility::GetBattleUnitID(unit) / 100, kFirstTeam, kLastTeam) - kFirstTeam];
}

void EffectEditorUI::SetDefaultSkillBg(BattleUnitPathType type, const std::string& unit) {
  StartTask(showSkillBg(DefaultSkillBg(type, unit)), "background");
}

Task EffectEditorUI::showSkillBg(std::string word) {
  constexpr float kBehindUnits = 100;
  skillAttackBgGo = co_await EffectManager::instance()->Spawn(kSkillBackgrounds + word + ".prefab");
  if (!skillAttackBgGo) co_return;
  const Vec3 at = skillAttackBgGo->Position();
  skillAttackBgGo->SetPosition({at.x, at.y, kBehindUnits});
}

void EffectEditorUI::removeSkillBg() {
  StopTasks("background");
  EffectManager::instance()->UnSpawn(std::exchange(skillAttackBgGo, {}));
}

// ---- frames ----

void EffectEditorUI::initializeKeySign() {
  if (const BattleAnimClipData* clip = getCurrentBattleAnimClipData())
    TimelineUI->ShowFrames(clip->AnimKeyList, {this, &EffectEditorUI::onKeySignBtnClicked});
  else
    TimelineUI->RemoveAllKeySign();
}

void EffectEditorUI::onKeySignBtnClicked(float time) {
  Editor->StopAnim();
  TimelineUI->Seek(time);
}

void EffectEditorUI::OnKeySignInputFieldChanged() {
  if (const auto typed = NumberIn(TimelineUI->KeySignInputField->text))
    changeKeyFrameTime(TimelineUI->CurrentSelectedKeySignTime, *typed);
}

void EffectEditorUI::OnKeySignPositionChanged(Ref<Object> go, float oriTime) {
  changeKeyFrameTime(oriTime, TimelineUI->GetSliderTime(go));
}

void EffectEditorUI::changeKeyFrameTime(float time, float newTime) {
  BattleAnimClipData* clip = getCurrentBattleAnimClipData();
  if (!clip || KeyFrames::SameTime(time, newTime)) return;
  KeyFrames::MoveFrame(clip->AnimKeyList, time, newTime);
  initializeKeySign();
}

void EffectEditorUI::OnCopyKeySignBtnClicked() {
  BattleAnimClipData* clip = getCurrentBattleAnimClipData();
  if (!clip) return;
  KeyFrames::CopyFrame(clip->AnimKeyList, TimelineUI->CurrentSelectedKeySignTime, TimelineUI->Time());
  initializeKeySign();
}

// ---- saving and leaving ----

void EffectEditorUI::OnSaveBtnClicked() {
  if (currentUnitAnimData) BattleUnitAnimEditor::Save(*currentUnitAnimData);
}

void EffectEditorUI::OnSwitchBattleUnitAnimEditorBtnClicked() {
  if (isInit) SwitchEditorScene::instance().SetCurrentHeroData(UseEffectDropdown->Selected(), motion(), userType());
  AppSceneManager::ChangeScene("BattleUnitAnimEditor");
}
