#include "net/use_item_base.h"
#include <fmt/format.h>
#include "net/client_api.h"
#include "net/item_manager.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "net/table_manager.h"

REGISTER(UseItemBase::PurseData, void)

UseItemBase::UseItemBase(const DB::Item& item)
    : name(item.name), itemId(item.id), data(Json::Read<PurseData>(item.value).value_or(PurseData())) {}

bool UseItemBase::CanUse() const { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, itemId) > 0; }

std::string UseItemBase::GetUseText() const { return name + "を使用しますか?"; }

std::string UseItemBase::GetResultText(int) const { return name + "を使用しました"; }

UseItemBase::ResultType UseItemBase::GetResultType() const { return ResultType::DEFAULT; }

namespace {
// Makes it day or night in the park.
class TimeLeapItem : public UseItemBase {
 public:
  using UseItemBase::UseItemBase;

  bool CanUse() const override {
    return UseItemBase::CanUse() && int(Utility::ClientAPI::GetTimeStatus()) != data.type;
  }

  std::string GetUseText() const override {
    return fmt::format("下記アイテムを使用して\n遊園地の時間帯を<color=#00a0e9>{}</color>に変更しますか？",
                       TimeOfDay());
  }

  std::string GetResultText(int) const override {
    return fmt::format("遊園地の時間帯が<color=#00a0e9>{}</color>になりました", TimeOfDay());
  }

 private:
  const char* TimeOfDay() const {
    return Utility::Const::TimeStatus(data.type) == Utility::Const::TimeStatus::NOON ? "昼" : "夜";
  }
};

constexpr int kOrdinaryWork = 1, kImportantWork = 2, kInvitedWork = 3;  // DB::Work::kind

// Brings more requests of guests.
class WorkItem : public UseItemBase {
 public:
  using UseItemBase::UseItemBase;

  bool CanUse() const override {
    for (auto& mine : TableManager<DB::UserWork>::GetData())
      if (auto* work = TableManager<DB::Work>::Get(mine.work_id);
          work && (work->kind == kOrdinaryWork || work->kind == kInvitedWork))
        return false;
    return true;
  }

  std::string GetUseText() const override { return "おねがいチケットを使用して\nおねがいの発生数を増やしますか？"; }

  std::string GetResultText(int index) const override {
    if (index == 0) return "以下のエリアでお願いが発生しました";
    std::string areas;
    if (index == 1)
      for (auto& mine : TableManager<DB::UserWork>::GetData()) {
        auto* work = TableManager<DB::Work>::Get(mine.work_id);
        auto* area = work && work->kind != kImportantWork ? TableManager<DB::Area>::Get(work->area_id) : nullptr;
        if (area) areas += "・" + area->name + "\n";
      }
    return areas;
  }

  ResultType GetResultType() const override { return ResultType::CUSTOM01; }
};
}  // namespace

Shared<UseItemBase> Utility::UseItemPurse::ItemData(const DB::Item& item) {
  Log::Debug("name " + item.cls_name);
  if (item.cls_name == "TimeLeap") return new TimeLeapItem(item);
  return new WorkItem(item);
}
