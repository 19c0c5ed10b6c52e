// Rule 1 of the world: every column is a field of the client's record, and every cell is of its kind.
#include <algorithm>
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "net/records/quests.h"
#include "pack/check/world.h"

namespace check {
namespace {
// Maps the C++ type of a field to the kind that WrongKind tests. Integers of 8 bytes are long,
// smaller ones and bool are int. Any type not named here, such as a list, counts as text, so a
// cell for it is only tested for blanks and JSON.
template <class T>
constexpr const char* KindOf() {
  if constexpr (std::is_same_v<T, std::string>)
    return "text";
  else if constexpr (std::is_same_v<T, engine::DateTime>)
    return "date";
  else if constexpr (std::is_floating_point_v<T>)
    return "real";
  else if constexpr (std::is_integral_v<T>)
    return sizeof(T) == 8 ? "long" : "int";
  else
    return "text";
}

// The visitor handed to FieldAccess. It gets the names of the fields as one text and the fields
// themselves as arguments, and keeps name and kind by position.
struct Columns {
  std::map<std::string, std::string> all;

  // A record without fields needs this overload, since the template below would declare an array
  // of no elements for it.
  void operator()(const char*) {}

  template <class... F>
  void operator()(const char* names, F&...) {
    // For the names "id, name" with a 64-bit integer and a string, kinds is long, text, and the
    // result is id long, name text. There must be as many names as fields, or the index runs past
    // the array.
    const char* kinds[] = {KindOf<F>()...};
    std::size_t i = 0;
    for (auto& name : Split(names, ',')) {
      // Blanks behind the commas would become part of the key, and no column would match it. Only
      // letters, digits and underscores are kept.
      std::string plain;
      for (char c : name)
        if (std::isalnum(static_cast<unsigned char>(c)) || c == '_') plain += c;
      all[plain] = kinds[i++];
    }
  }
};

// The record is made only to have fields to hand to Visit. Their values do not matter, as Columns
// looks at nothing but their types.
template <class T>
std::map<std::string, std::string> ColumnsOf() {
  T record;
  Columns c;
  engine::FieldAccess::Visit(record, c);
  return c.all;
}

// QuestWaveEnemy becomes quest_wave_enemy. Every capital but the first gets its own underscore, so
// a record named with two capitals in a row needs a table name that is split between them.
std::string Snake(std::string_view name) {
  std::string out;
  for (char c : name) {
    if (std::isupper(static_cast<unsigned char>(c)) && !out.empty()) out += '_';
    out += char(std::tolower(static_cast<unsigned char>(c)));
  }
  return out;
}

// clang-format off
#define RECORDS \
  RECORD(Card) RECORD(CardLevel) RECORD(CardEvolution) RECORD(HeroRoad) RECORD(TrustRank) RECORD(Unit) \
  RECORD(UnitInfo) RECORD(Hero) RECORD(Team) RECORD(Dress) RECORD(Voice) RECORD(Skill) RECORD(SkillEffct) \
  RECORD(SkillCutinOffset) RECORD(SuperSkill) RECORD(LinkBonus) RECORD(LinkBonusEffect) RECORD(Quest) \
  RECORD(QuestWave) RECORD(QuestWaveEnemy) RECORD(QuestPrize) RECORD(QuestChallenge) RECORD(QuestSortieRate) \
  RECORD(QuestTrap) RECORD(QuestTrapEffect) RECORD(QuestTalk) RECORD(QuestTalkRate) RECORD(RankUserTable) \
  RECORD(Area) RECORD(AreaLevelTable) RECORD(ParkRankTable) RECORD(Attraction) RECORD(AttractionLevelTable) \
  RECORD(AttractionBoostItemTable) RECORD(Boost) RECORD(TimeAttraction) RECORD(TimeAttractionLevelTable) \
  RECORD(TimeAttractionStockItemTable) RECORD(Guest) RECORD(GuestRate) RECORD(Work) RECORD(WorkPrize) \
  RECORD(GondolaLevel) RECORD(GondolaHeroEffective) RECORD(Conversation) RECORD(PetitAdv) RECORD(Decoration) \
  RECORD(Facility) RECORD(Item) RECORD(DailyService) RECORD(VelquinExpireDate) RECORD(Shop) RECORD(SetProduct) \
  RECORD(SetProductList) RECORD(Gacha) RECORD(GachaConsume) RECORD(GachaTable) RECORD(GachaLimit) \
  RECORD(GachaOmake) RECORD(GachaTop) RECORD(Mission) RECORD(LoginBonus) RECORD(LoginBonusTable) RECORD(News) \
  RECORD(Info) RECORD(SlideBanner) RECORD(FooterInfo) RECORD(SerialData) RECORD(Event) RECORD(EventStory) \
  RECORD(EventAttraction) RECORD(EventAttractionLevel) RECORD(EventAttractionLevelRewardItem) \
  RECORD(EventAttractionItemReward) RECORD(EventAttractionNpcRate) RECORD(EventAreaPointReward) \
  RECORD(EventSpecialEffect) RECORD(EventExchangeCharacter) RECORD(EventExchangeCharacterPickup) \
  RECORD(EventExchangeGoodsTable) RECORD(EventExchangeBonus) RECORD(EventExchangeBonusTimeTable) \
  RECORD(EventBattle) RECORD(EventBattlePointReward) RECORD(EventRankingReward) RECORD(StoryMain) \
  RECORD(StoryMainSummary) RECORD(StoryMainTeam) RECORD(StoryHero) RECORD(StoryEpisode) RECORD(StoryEvent) \
  RECORD(StoryEventTop) RECORD(Still) RECORD(User) RECORD(UserProfile) RECORD(UserLogin) RECORD(UserRank) \
  RECORD(UserInfo) RECORD(UserSave) RECORD(UserMigration) RECORD(UserFriend) RECORD(UserLike) RECORD(UserYell) \
  RECORD(UserCard) RECORD(UserUnit) RECORD(UserMyHero) RECORD(UserDress) RECORD(UserHeroRoad) RECORD(UserVoice) \
  RECORD(UserStill) RECORD(UserDeck) RECORD(UserDeckDetail) RECORD(UserLinkBonus) RECORD(UserItem) \
  RECORD(UserDiamond) RECORD(UserDailyService) RECORD(UserDecoration) RECORD(UserOverLimitDecoration) \
  RECORD(UserPresentBox) RECORD(UserAutomaticGift) RECORD(UserShopHistory) RECORD(UserReceipt) RECORD(UserReceipts) \
  RECORD(UserTotalMonthlyPayment) RECORD(UserGacha) RECORD(UserGachaApply) RECORD(UserMission) \
  RECORD(UserLoginBonus) RECORD(UserQuest) RECORD(UserQuestChallenge) RECORD(UserBattle) RECORD(UserRaid) \
  RECORD(UserSpecialRaid) RECORD(UserArea) RECORD(UserAttraction) RECORD(UserTimeAttraction) \
  RECORD(UserTimeAttractionStock) RECORD(UserWork) RECORD(UserGondola) RECORD(UserFacility) RECORD(UserStoryMain) \
  RECORD(UserStoryHero) RECORD(UserStoryEpisode) RECORD(UserStoryEvent) RECORD(UserEventArea) \
  RECORD(UserEventAreaInfo) RECORD(UserEventAttraction) RECORD(UserEventAttractionChargeSuccess) \
  RECORD(UserEventAttractionDeckDetail) RECORD(UserEventExchange) RECORD(UserEventExchangeBonus) \
  RECORD(UserEventExchangeGoods) RECORD(UserEventReward) RECORD(UserEventBattle) RECORD(UserEventBattleBoss)
// clang-format on
}  // namespace

// The map is built on the first call and kept. A table whose record is not in RECORDS has no
// entry, and CheckColumns tells that no screen reads it.
const std::map<std::string, std::map<std::string, std::string>>& Fields() {
// RECORD is defined only here, around the one place where the list is expanded. The comma belongs
// to it because the list itself has none, and #R keeps the bare name for Snake.
#define RECORD(R) {Snake(#R), ColumnsOf<DB::R>()},
  static const std::map<std::string, std::map<std::string, std::string>> all{RECORDS};
#undef RECORD
  return all;
}

// Tells the first thing wrong with a cell, or nothing. An empty cell fits every kind; columns that
// must be filled need a rule of their own. It also has to leave first, as front and back need a
// character.
static std::string WrongKind(std::string_view text, const std::string& kind) {
  if (text.empty()) return "";
  if (text.front() == ' ' || text.back() == ' ') return "begins or ends with a blank";
  if (kind == "int" || kind == "long") {
    // Eighteen digits always fit into 64 bits, so stoll cannot overflow on what passes here. For
    // an int the value must survive the cast to 32 bits: 2147483647 does, 2147483648 does not.
    if (!Fits("-?\\d{1,18}", text)) return "is no whole number";
    if (auto v = std::stoll(std::string(text)); kind == "int" && v != std::int32_t(v)) return "is too large";
  }
  if (kind == "date" && text != "now" && !Fits("\\d{4}-\\d\\d-\\d\\d( \\d\\d:\\d\\d:\\d\\d)?", text))
    return "is no date like 2020-01-01 00:00:00";
  // Text may begin with a bracket and still be plain words, so it is only parsed when it holds a
  // quote too.
  if ((text[0] == '[' || text[0] == '{') && text.find('"') != text.npos && Json::parse(text).null())
    return "begins like JSON but is none";
  return "";
}

void CheckColumns(World& world) {
  // These tables have records, and would pass as known, but are to be refused all the same.
  static const std::set<std::string> unread{
      "quest_sortie_rate", "conversation",           "facility", "velquin_expire_date", "news", "info",
      "event_story",       "event_area_point_reward"};
  for (auto& [name, table] : world.tables) {
    auto record = Fields().find(name);
    // The loop must leave here when there is no record, because record->second is read for every
    // column below.
    if (record == Fields().end() || unread.contains(name)) {
      world.say(name, {}, "is read by no screen: leave it out");
      continue;
    }
    if (name == "boost") world.say(name, {}, "promises what the server does not grant: leave it out");
    bool start = world.started.contains(name);
    for (auto& column : table.columns()) {
      auto field = record->second.find(column);
      // Tables in world.started must not bring id or user_id. That is also why their keys are not
      // compared further down.
      if (field == record->second.end() || (start && (column == "id" || column == "user_id"))) {
        world.say(name, {}, "column " + column + " must not be there");
        continue;
      }
      for (auto& row : table.all())
        if (auto wrong = WrongKind(row.text(column), field->second); !wrong.empty())
          world.say(name, row, column + " " + std::string(row.text(column)) + " " + wrong);
    }
    // Keys are compared within one table. An id of 0, which an absent id also gives, is told as a
    // missing key even when several rows have it.
    std::set<std::int64_t> seen;
    if (!start)
      for (auto& row : table.all())
        if (!seen.insert(row.id()).second || !row.id()) world.say(name, row, row.id() ? "stands twice" : "has no key");
  }
}
}  // namespace check
