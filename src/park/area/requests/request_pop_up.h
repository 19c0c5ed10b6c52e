#pragma once
#include "net/records/names.h"
#include "park/area/area_records.h"
#include "park/area/popups/base_popup.h"

namespace Common {
// A guest's plea: what is wanted, how far it has come, and what may be given for it.
class RequestPopUp : public BasePopup {
 public:
  FIELDS(title, name, serif, detail, guestPlace, requestType, requestItemParent, resultItem, resultHeading,
         requestOnButton, requestButton, progressText)

  static constexpr const char* kTutorialGuest = "001/001/001";
  static constexpr int kTutorialPrize = 3;  // names an icon

  // act: after the report. flag: the server finds it fulfilled.
  void Show(const DB::Work& work, const DB::UserWork& uwork, Callback<void()> act, bool flag);

  void OnClickReportButton();

  // To the stage that the request names.
  void OnClickGoHeroShowButton(const DB::Work& work);

  static std::optional<JsonToItemData> GetItemData(const std::string& _str);

  void TutorialShow(Callback<void()> act, bool flag);
  void TutorialOnClickReportButton();

 private:
  // Returns whether all of them are held.
  bool ShowItems(const std::vector<ItemInfo>& wanted);

  void ShowSlot(Ref<Object> slot, std::string count);

  // Grey without a label.
  void ShowButton(const char* label, Callback<void()> action = {});

  void ShowRewards();
  Ref<Image> RewardIcon(int index);
  Task Report();

  Ref<Text> title, name, serif, detail, progressText;
  Ref<Object> guestPlace;
  std::vector<Ref<Object>> requestType;        // for items; for all other goals
  std::vector<Ref<Object>> requestItemParent;  // three slots, each with "Icon" and "TextBase/Num"
  Ref<Object> resultItem, resultHeading;       // the first child of the strip is the pattern
  Ref<Object> requestOnButton, requestButton;  // usable; grey
  const DB::Work* workData = nullptr;
  Callback<void()> success;
  bool isConnect = false;
};
}  // namespace Common
