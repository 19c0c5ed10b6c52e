/*
 * Sets up battles away from their usual scene and plays the part of the HUD, giving the states the
 * answers they wait for. The constructor waits for the figures, then registers OnNews, which
 * records and answers events, and NoteState, which follows the states. Begin clears both records
 * and builds a battle from plain data; BeginQuietly goes on into the fight with the attacks put
 * off. The destructor compares the errors logged meanwhile with the number a test expects.
 */
#include "arena.h"

#include <algorithm>

#include "app/app_scene_manager.h"
#include "battle/sim/effects/effect_manager.h"
#include "battle/sim/flow/battle_states.h"
#include "engine/core/log_watch.h"
#include "net/local_rows.h"
#include "net/records/cards.h"

Arena::Arena() {
  AppSceneManager::ChangeScene("MenuTopScene");  // nobody lives there who would draw numbers
  visit.WaitForScene("MenuTopScene");
  visit.WaitFor("the figures", [] { return BattleUtility::IsInit(); });
  // Taken after the loading, so that only errors from here on are held against the test.
  errorsBefore = Log::ErrorCount();

  Object::Create("Effects")->Add<EffectManager>();
  battle = Object::Create("Arena")->Add<BattleManager>();
  battle->RegisterBattleCallback(
      {anyone, [this](BattleOperation operation, Ref<BattleUnit>, const BattlePayload&) { OnNews(operation); }});
  Loop::At(Phase::Layout, {battle, [this] { NoteState(); }});
}

Arena::~Arena() {
  EXPECT_EQ(Log::ErrorCount() - errorsBefore, errorsExpected);
  DestroyNow(battle);
}

void Arena::NoteState() {
  if (!battle->BattleFSM) return;
  const std::string state = ToText(battle->BattleFSM->CurrentStateEnum);
  // Repeats are dropped, and a state that comes and goes within one frame is not seen.
  if (course.empty() || course.back() != state) course.push_back(state);
}

void Arena::OnNews(BattleOperation operation) {
  // Written down before the answer, so that news set off by the answer stand after it.
  news.push_back(operation);
  if (operation == BattleOperation::WAVE_CHANGE_START)
    battle->BattleFSM->GetState<BattleIdleState>(Flow::IDLE)->OnAnimStateFin();
  if (operation == BattleOperation::BATTLE_START)
    battle->BattleFSM->GetState<BattleStartState>(Flow::START)->UIEffectAnimator.emplace();
  // Builds the values anew from the bare data, which wipes out the link bonus.
  if (operation == BattleOperation::LINK_BONUS_OCCUR && !keepsBonuses)
    for (Ref<BattleUnit> unit : battle->WaveBattle->HeroBattleUnitList) unit->InitializeBattleUnitData();
}

BattleUnitData Arena::Hero(int line, int order) {
  BattleUnitData hero;
  hero.HeroID = 201;
  hero.ClothID = 2011001;
  hero.HP = 1000;
  hero.Attack = 100;
  hero.Property = 1;
  hero.Convoy = std::uint8_t(line);
  hero.BattleOrder = order;
  return hero;
}

BattleUnitData Arena::Enemy(int line) {
  BattleUnitData enemy = Hero(line);
  enemy.HeroID = 37;
  enemy.ClothID = 37;
  return enemy;
}

std::uint32_t Arena::Skill(int motion, int targetType, const std::string& range, const std::vector<Effect>& effects) {
  DB::Skill skill;
  // One counter serves skills and effects: skill 990001 with two effects has 990003 before 990002
  // in its list.
  skill.id = ++lastRow;
  skill.gage_gain_g = 200;
  skill.gage_gain_a = 60;
  skill.skill_motion_id = motion;
  skill.target_type = targetType;
  skill.target_range = range;
  for (const auto& [name, numbers] : effects) {
    DB::SkillEffct effect;
    effect.id = ++lastRow;
    effect.cls_name = name;
    effect.value = numbers;
    LocalRows::Add(effect);
    skill.skill_effect_id_list = std::to_string(effect.id) + "," + skill.skill_effect_id_list;  // not in their order
  }
  LocalRows::Add(skill);
  return std::uint32_t(skill.id);
}

void Arena::Begin(const Side& heroes, const std::vector<Side>& waves, std::int64_t quest) {
  battle->RemoveData();
  news.clear();
  course.clear();
  std::vector<WaveData> waveList;
  for (const Side& enemies : waves) waveList.push_back({.BattleUnitDataList = enemies});
  battle->Initialize(quest, battle->EventID);
  battle->Initialize(heroes, waveList, 0, {}, battle->IsTutorial);
}

void Arena::BeginQuietly(const Side& heroes, const std::vector<Side>& waves, std::int64_t quest) {
  Begin(heroes, waves, quest);
  WaitFor(Flow::START);
  // Done between the two waits: the units are there by START, and in BATTLE they would begin to
  // strike.
  for (Ref<BattleUnit> unit : battle->WaveBattle->AllUnits()) unit->ElapsedAttackTime = -1000;
  WaitFor(Flow::BATTLE);
  visit.Wait(1);  // one side closes the gap
}

void Arena::Finish(Ref<BattleUnit> unit) {
  visit.WaitFor("the end of its motion", {anyone, [unit] { return unit->GetCurrentUnitState() == UnitState::IDLE; }});
  // The motion may have been an attack that set the count back, so the next one is put off again.
  unit->ElapsedAttackTime = -1000;
}

int Arena::Heard(BattleOperation operation) const { return int(std::ranges::count(news, operation)); }
