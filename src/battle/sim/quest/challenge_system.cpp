#include "battle/sim/quest/challenge_system.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/team_info.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/units/battle_unit.h"
#include "battle/sim/wave_battle.h"
#include "battle/stage/stage_data_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/models.h"
#include "net/table_manager.h"

namespace {
ChallengeSystem::Party PresentParty() {
  ChallengeSystem::Party party;
  const Ref<BattleManager> battle = BattleManager::instance();
  if (!battle || !battle->WaveBattle) return party;
  for (const auto& hero : battle->WaveBattle->HeroBattleUnitList) party.heroes.push_back(&hero->BattleUnitData);
  party.wonWithoutLoss = battle->Win && battle->WaveBattle->HeroAliveNum == std::ssize(party.heroes);
  return party;
}

float Power(const ChallengeSystem::Party& party) {
  float power = 0;
  for (const auto* hero : party.heroes)
    power += UserCardUtility::GetPower(CardDataManager::instance().GetUserCard(hero->UserCardID));
  return power;
}

const char* ElementName(std::uint32_t element) {
  switch (element) {
    case 2: return "エキサイト";
    case 3: return "ワンダー";
    case 4: return "ハッピー";
    default: return "ノーマル";
  }
}
}  // namespace

void ChallengeSystem::Initialize() { Initialize(BattleManager::instance()->QuestID); }

void ChallengeSystem::Initialize(std::int64_t questID) {
  Datas = {};
  isCleardChallengeIds.clear();
  UseContinuous = false;
  UseSpecialAttackNum = 0;
  UseSkillNum = 0;

  const auto* quest = StageDataManager::instance().GetQuest(questID);
  if (!quest) return;
  const auto challenges = StageDataManager::instance().GetChallengeData(*quest);
  std::copy_n(challenges.begin(), std::min(challenges.size(), Datas.size()), Datas.begin());
  for (auto& own : TableManager<DB::UserQuestChallenge>::GetData())
    if (own.quest_id == questID) isCleardChallengeIds.push_back(own.challenge_id);
}

const ChallengeData* ChallengeSystem::Slot(int index) const {
  return index >= 0 && index < MAX_CHALLENGE_NUM ? &Datas[std::size_t(index)] : nullptr;
}

void ChallengeSystem::SetChallengeData(int index, std::int64_t challengeId, ChallengeType type, std::uint32_t param1,
                                       std::uint32_t param2, std::optional<bool> isClear) {
  if (Slot(index)) Datas[std::size_t(index)] = {challengeId, type, param1, param2, isClear};
}

int ChallengeSystem::GetChallengeNum() const {
  return int(std::ranges::count_if(Datas, [](auto& slot) { return slot.Type != ChallengeType::NONE; }));
}

bool ChallengeSystem::IsChallengeCleared(int index) const {
  const ChallengeData* slot = Slot(index);
  return slot && std::ranges::count(isCleardChallengeIds, slot->ChallengeId) > 0;
}

bool ChallengeSystem::WasClearedBefore(int index) const {
  const ChallengeData* slot = Slot(index);
  return slot && slot->isClear.value_or(IsChallengeCleared(index));
}

bool ChallengeSystem::IsChallengeClear(int index) const { return IsChallengeClear(index, PresentParty()); }

bool ChallengeSystem::IsChallengeClear(int index, const Party& party) const {
  const ChallengeData* slot = Slot(index);
  if (!slot) return false;
  const std::int64_t wanted = slot->Param1;
  const auto ofTeam = [&](auto* hero) {
    return TeamInfo::GetTeamTypeOfHero(hero->HeroID) == TeamInfo::GetTeamType(int(wanted));
  };
  switch (slot->Type) {
    case ChallengeType::NONE: return false;
    case ChallengeType::ALL_ALIVE: return party.wonWithoutLoss;
    case ChallengeType::TEAM: return std::ranges::count_if(party.heroes, ofTeam) == slot->Param2;
    case ChallengeType::UNIT:
      return std::ranges::any_of(party.heroes, [&](auto* hero) { return hero->HeroID == wanted; });
    case ChallengeType::SPECIAL_ATTACK: return UseSpecialAttackNum >= wanted;
    case ChallengeType::SKILL: return UseSkillNum >= wanted;
    case ChallengeType::NOT_CONTINUEOUS: return !UseContinuous;
    case ChallengeType::TEAM_PROPERTY:
      return std::ranges::all_of(party.heroes, [&](auto* hero) { return hero->Property == wanted; });
    case ChallengeType::STRENGTH_UP: return Power(party) >= float(wanted);
    case ChallengeType::STRENGTH_DOWN: return Power(party) <= float(wanted);
  }
  return false;
}

bool ChallengeSystem::CheckChallengeAllClear() {
  isAllClear = std::ranges::all_of(Datas, [](auto& slot) { return slot.isClear.value_or(true); });
  return *isAllClear;
}

std::string ChallengeSystem::GetChallengeString(int index) const {
  const ChallengeData* slot = Slot(index);
  return slot ? GetChallengeString(*slot) : "";
}

std::string ChallengeSystem::GetChallengeString(const ChallengeData& data) {
  switch (data.Type) {
    case ChallengeType::NONE: return "";
    case ChallengeType::ALL_ALIVE: return "１人も倒れずクリア";
    case ChallengeType::TEAM:
      return fmt::format("{}全員を含むチームでクリア",
                         TeamInfo::GetTeamName(TeamInfo::GetTeamType(int(data.Param1)), true));
    case ChallengeType::UNIT:
      return fmt::format("<color=#00a0e9>【{}】{}</color>をチームでクリア", TeamInfo::GetHeroNickName(data.Param1),
                         TeamInfo::GetHeroName(data.Param1));
    case ChallengeType::SPECIAL_ATTACK: return "超必殺技を使ってクリア";
    case ChallengeType::SKILL: return fmt::format("スキルを{}回使ってクリア", data.Param1);
    case ChallengeType::NOT_CONTINUEOUS: return "コンティニューなしでクリア";
    case ChallengeType::TEAM_PROPERTY: return fmt::format("{}だけのチームでクリア", ElementName(data.Param1));
    case ChallengeType::STRENGTH_UP: return fmt::format("総合値{}以上", data.Param1);
    case ChallengeType::STRENGTH_DOWN: return fmt::format("総合値{}以下", data.Param1);
  }
  return "";
}

std::string ChallengeSystem::GetChallengeInfo() const {
  const auto flag = [this](ChallengeType type) {
    for (int i = 0; i < MAX_CHALLENGE_NUM; ++i)
      if (Slot(i)->Type == type && IsChallengeClear(i)) return 1;
    return 0;
  };
  return fmt::format("{{\n\t\"usc\":{},\n\t\"ussf\":{},\n\t\"ndf\":{}\n}}", flag(ChallengeType::SKILL),
                     flag(ChallengeType::SPECIAL_ATTACK), flag(ChallengeType::ALL_ALIVE));
}
