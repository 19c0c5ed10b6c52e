#pragma once
// Snapshots of the attractions of an area. The scene makes them anew after each request; only what follows the clock
// changes in between.
#include "net/client_api.h"
#include "net/records/replies.h"
#include "park/area/area_info.h"
#include "park/area/area_records.h"

ENUM(MainAttractionState, Default, Boost, Complete)
ENUM(TimeAttractionState, Default, Receive, Complete)

// What both kinds have in common: a level, and the price of the next one.
class AttractionInfoBase {
 public:
  // The answers of CanLvUp.
  enum LvUpCheck { kPossible, kBusy, kKisekiShort, kAreaTooLow, kMaterialsShort };

  FIELDS(Level, MaxLevel, IsBoost, ImagePath, AttaractionDataList)
  std::int32_t Level = 1, MaxLevel = 0;
  std::string ImagePath;  // names the picture of the present level
  ::TeamType TeamType = ::TeamType::NONE;
  bool IsBoost = false;  // this and the next: only from development files
  std::vector<AttractionData> AttaractionDataList;

  std::string GetName() const { return name; }

  std::string GetDetail() const { return detail; }

  int GetBonusNum() const { return Level; }

  // What level i + 1 gives, in orange while it is not reached; empty for a level that does not exist.
  std::string GetBonusDetail(int i) const;

  // The materials of the next level, held and needed. CanLvUp goes by what the last call has found.
  std::vector<ItemInfo> GetItemListForLvUp();

  // The area level that the next level needs, in words.
  std::string GetDetailForLvUp() const;

  // The area's level is above this one's.
  bool EnoughKey() const;

  int GetKisekiForLvUp() const;
  bool EnoughKiseki() const;

  // Kiseki before and after the next level.
  std::string GetHoldKiseki() const;

  // Does not ask whether there is a next level.
  LvUpCheck CanLvUp() const;

  // What a boost has given, raised by the campaign if there is one.
  static std::vector<ItemInfo> GetBoostResultItem(const std::optional<API::BoostResult>&,
                                                  Utility::ClientAPI::BoostType = {});

 protected:
  // A row of either table of levels.
  struct LevelTerms {
    std::string image, bonus;
    int kiseki = 0;
    std::vector<ItemInfo> materials;
  };

  // Takes over the attraction's own row and the rows of its levels.
  template <class Master, class Row>
  void Read(int id, std::int32_t Row::* attraction, ::TeamType, int areaPk);

  const LevelTerms& Terms() const;

  int areaPk = 0;
  std::vector<int> levelPkList;  // from level 1
  bool busy = false;             // a boost or stock must be collected first

 private:
  std::string name, detail;
  std::vector<LevelTerms> levels;
  AreaInfo area;
  bool enoughItem = false;
};

// The main attraction: boosted with tickets, it gives items when its time is over.
class AttractionInfo : public AttractionInfoBase {
 public:
  FIELDS(AttractionId)
  AttractionInfo() = default;
  AttractionInfo(int attractionId, ::TeamType, int areaPk);
  std::int32_t AttractionId = 0;

  MainAttractionState GetState() const;

  // Negative once it is over.
  TimeSpan GetBoostRemainingTime() const;

  // Boost tickets, not diamonds.
  int GetNeedDiaForBoost() const;

  bool CanBoost() const;

  // The player has a diamond.
  bool CanShort() const;

  // What a boost may give at this level, each thing once.
  std::vector<ItemInfo> GetItemList() const;

 private:
  DateTime boostDate;
};

// A stall whose stock fills by the server's clock.
class TimeAttractionInfo : public AttractionInfoBase {
 public:
  FIELDS(TimeAttractionId)
  TimeAttractionInfo() = default;
  TimeAttractionInfo(int timeAttractionId, ::TeamType, int areaPk);
  std::int32_t TimeAttractionId = 0;
  int StockNum = 0;  // done, as CheckStockNum has last counted it

  TimeAttractionState GetState() const;

  // Done now.
  int GetStockNum() const;

  // Sets StockNum. Returns the seconds until the next one is done; 0 when none is pending.
  double CheckStockNum();

  // Until the next one and until the last one is done; the most negative span when none is pending.
  TimeSpan GetNextStockRemainingTime() const;
  TimeSpan GeStocktRemainingTime() const;

  // Fills with diamonds that are left today.
  int GetStockLimitNum() const;

  // 0: it may be filled; 1: no more today.
  int CanShort() const { return GetStockLimitNum() == 0; }

  // What its stock may hold at this level, each thing once.
  std::vector<ItemInfo> GetItemList() const;

  void SetStockResult(API::StockResult result) { stockResult = std::move(result); }

  // Thing i of that result: "・ソーダ×2"; empty beyond it.
  std::string GetStockDetail(int i) const;

 private:
  // Of the stock that is not done, the nearest first.
  std::vector<TimeSpan> PendingTimes() const;

  std::string timeAttractionPK;
  API::StockResult stockResult;
};
