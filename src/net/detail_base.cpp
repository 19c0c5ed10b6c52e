#include "net/detail_base.h"
#include "app/texts.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/table_manager.h"

REGISTER(DetailBase::PurseData, void)

namespace {
using Purse = DetailBase::PurseData;

std::string Fill(std::string_view text, std::string_view mark, int number) {
  return ReplaceAll(text, mark, std::to_string(number));
}

std::string Fill(std::string_view text, std::string_view mark, std::string_view words) {
  return ReplaceAll(text, mark, words);
}

// ---- what "{id}" stands for -----------------------------------------------------------------------------------------
constexpr const char* Any = "いずれか";

template <class Row>
std::string NameOf(int id) {
  auto* row = TableManager<Row>::Get(id);
  return row ? row->name : Any;
}

template <class Row>
std::string NameOrLogged(int id, const char* otherwise, const char* complaint) {
  if (auto* row = TableManager<Row>::Get(id)) return row->name;
  Log::Error(std::to_string(id) + complaint);
  return otherwise;
}

template <std::size_t n>
std::string Word(const char* const (&words)[n], int id, const char* otherwise = Any) {
  return id >= 1 && id <= int(n) ? words[id - 1] : otherwise;
}

std::string RaidLevel(int id) { return Word({"EASY", "NORMAL", "HARD", "SPECIAL"}, id); }

std::string EventLevel(int id) { return Word({"EASY", "NORMAL", "HARD", "EXPERT"}, id); }

std::string Difficulty(int id) { return Word({"初級", "中級", "上級"}, id); }

std::string MissionKind(int id) { return Word({"デイリー", "ノーマル", "イベント", "初心者", "ウィークリー"}, id); }

std::string ScoutKind(int id) {
  return Word({"ダイヤスカウト", "コインガチャ", "いずれかのガチャ"}, id, "いずれかのガチャ");
}

std::string HeroName(int id) {
  auto* hero = TableManager<DB::Unit>::Get(id);
  return hero ? hero->name_f + " " + hero->name_l : Any;
}

std::string EventItem(int id) { return NameOrLogged<DB::Item>(id, "イベントアイテム", "のアイテムを登録して下さい"); }

std::string TradeCharacter(int id) {
  return NameOrLogged<DB::EventExchangeCharacter>(id, "交換キャラクター", "の交換キャラクターを登録して下さい");
}

// ---- the kinds ------------------------------------------------------------------------------------------------------
struct DetailKind {
  const char* className;
  std::string (*name)(int id);
  bool value, count;  // whether "{value}" and "{count}" are filled too
};

constexpr DetailKind kinds[] = {
    {"Item", NameOf<DB::Item>, false, true},
    {"RaidBoss", RaidLevel, false, true},
    {"EventQuest", EventLevel, false, true},
    {"HeroCard", NameOf<DB::Team>, true, true},
    {"Story", NameOf<DB::Team>, true, true},
    {"Scout", ScoutKind, true, true},
    {"EventAttractionLv", NameOf<DB::EventAttraction>, false, true},
    {"Battle", Difficulty, true, true},
    {"EventItem", EventItem, false, true},
    {"TradeCharacter", TradeCharacter, false, false},
    {"MissionClear", MissionKind, true, true},
    {"Area", NameOf<DB::Area>, true, true},
    {"Attraction", NameOf<DB::Area>, true, true},
    {"AttractionLv", NameOf<DB::Area>, true, true},
    {"HeroShow", NameOf<DB::Area>, true, true},
    {"TimeAttraction", NameOf<DB::Area>, true, true},
    {"TimeAttractionBoost", NameOf<DB::Area>, true, true},
    {"TimeAttractionLv", NameOf<DB::Area>, true, true},
};

// A condition whose "{id}" is put into words as its kind says.
class NamedDetail : public DetailBase {
 public:
  NamedDetail(const DetailKind& kind, std::string detail, const std::string& value)
      : DetailBase(std::move(detail), value), kind_(kind) {}

  std::string GetDetail() override {
    if (!given) return detail;
    detail = Fill(detail, "{id}", kind_.name(data.id));
    if (kind_.value) detail = Fill(detail, "{value}", data.value);
    if (kind_.count) detail = Fill(detail, "{count}", data.count);
    return detail;
  }

 private:
  const DetailKind& kind_;
};

// What an area's level gives to its team.
class TeamBuffDetail : public DetailBase {
 public:
  using DetailBase::DetailBase;

  std::string GetDetail() override {
    if (!given) return detail;
    detail = Fill(detail, "{id}", NameOf<DB::Team>(data.id));
    detail = Fill(detail, "{type}", Word({"HP", "攻撃力", "防御力"}, data.type, "???"));
    return detail = Fill(detail, "{buff}", data.buff);
  }
};

// Ranks have a text of their own.
class ParkRankDetail : public DetailBase {
 public:
  using DetailBase::DetailBase;

  std::string GetDetail() override {
    if (!given) return detail;
    for (auto& rank : TableManager<DB::ParkRankTable>::GetData())
      if (rank.rank == data.count) return detail = Fill(detail, "{count}", rank.park_rank);
    return detail = Fill(detail, "{count}", data.count);
  }
};

// A line for each item.
class ItemListDetail : public DetailBase {
 public:
  ItemListDetail(std::string detail, const std::string& value) : DetailBase(std::move(detail), "") {
    dataList = Json::ReadList<Purse>(value);
  }

  std::string GetDetail() override {
    if (filled_ || dataList.empty()) return detail;
    std::vector<std::string> lines;
    for (auto& item : dataList)
      lines.push_back(Fill(Fill(detail, "{id}", NameOf<DB::Item>(item.id)), "{count}", item.count));
    filled_ = true;
    return detail = Joined(lines, "\n");
  }

 private:
  bool filled_ = false;
};
}  // namespace

DetailBase::DetailBase(std::string text, const std::string& value) : detail(std::move(text)), given(!value.empty()) {
  Json::Into(data, value);
}

std::string DetailBase::GetDetail() {
  return given ? detail = Fill(Fill(detail, "{value}", data.value), "{count}", data.count) : detail;
}

int DetailBase::GetProgress() const { return std::max(data.count, 1); }

const std::vector<Purse>& DetailBase::GetDataList() const { return dataList; }

Shared<DetailBase> Utility::ValuePurse::DetailData(std::string detail, std::string value,
                                                   const std::string& className) {
  if (className == "ItemList") return new ItemListDetail(std::move(detail), value);
  if (className == "TeamBuff") return new TeamBuffDetail(std::move(detail), value);
  if (className == "ParkRank") return new ParkRankDetail(std::move(detail), value);
  for (auto& kind : kinds)
    if (className == kind.className) return new NamedDetail(kind, std::move(detail), value);
  return new DetailBase(std::move(detail), value);
}

Shared<DetailBase> AttractionDetail(std::string detail, const std::string& value) {
  static constexpr DetailKind kind{"", NameOf<DB::Attraction>, false, true};
  return new NamedDetail(kind, std::move(detail), value);
}

Shared<DetailBase> UnitDetail(std::string detail, const std::string& value) {
  static constexpr DetailKind kind{"", HeroName, true, true};
  return new NamedDetail(kind, std::move(detail), value);
}
