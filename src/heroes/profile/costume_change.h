#pragma once
#include "app/engine.h"
#include "net/records/names.h"

class HeroProfileCostumeItemList;
class HeroProfileCostumeUI;
class MyHeroSelect;

// Empties the place, and stands the figure of that costume on it when it has come. Null leaves it empty.
void ShowCostumeFigure(Ref<Object> place, const DB::Dress*, Vec3 feet, float scale, Layer);

// Popup CostumeChange: what a hero wears now, beside what the player picks from the hero's wardrobe.
// Its owner hears of a change only when the server has made it.
class HeroProfileCostumeChangePopupUI : public Component {
 public:
  MEMBER_ENUM(CostumeType, MYROOM, PARK)
  MEMBER_ENUM(NameTextType, NONE, CARD, HERO, MYROOM, AREA)
  FIELDS(BeforeClothNameText, BeforeClothInfoText, AfterClothNameText, AfterClothInfoText, NoSelectClothGo, ChangeBtnGo,
         button, CardNameGo, scrollRootTF, itemListTF, SDPosOffset, SDScale)

  // For the figure of the room or of the park, which wears that costume now.
  void OpenCostumeChangePopup(CostumeType, DB::Dress* current, Ref<HeroProfileCostumeUI> owner);
  void OpenCostumeChangePopup(CostumeType, DB::Dress* current, Ref<MyHeroSelect> owner);

  void OnClothSelected(int index, std::int64_t clothID);

  // Nothing before a choice.
  void OnModifyBtnClicked();

 private:
  static constexpr std::int64_t kNoChoice = -1;

  void Open(CostumeType, DB::Dress* current);
  void ShowHeroName(NameTextType);
  void ShowChoice(const DB::Dress*);

  // On the child "Figure" beside that text.
  void LoadSpinData(Ref<Text> beside, const DB::Dress*);

  Task MakeCells(std::vector<const DB::Dress*> costumes);
  Task ApResponseData();

  Ref<Text> BeforeClothNameText, BeforeClothInfoText, AfterClothNameText, AfterClothInfoText;
  Ref<Object> NoSelectClothGo, ChangeBtnGo;
  Ref<Button> button;
  Ref<Object> CardNameGo;  // has a text for each NameTextType that is used, named after it
  Ref<Object> scrollRootTF, itemListTF;
  float SDPosOffset = -25, SDScale = 100;

  Ref<HeroProfileCostumeUI> heroProfileCostumeUI;  // one of the two
  Ref<MyHeroSelect> myHeroSelect;
  CostumeType type = CostumeType::MYROOM;
  DB::Dress* dressDB = nullptr;                      // what is worn
  std::int64_t dressCurrentSelectIndex = kNoChoice;  // the id of what is chosen
  std::vector<Ref<HeroProfileCostumeItemList>> costumeInfoUIList;
  TaskHandle makingCells_;
};

// One costume of that wardrobe.
class HeroProfileCostumeItemList : public Component {
 public:
  FIELDS(SelectGo, SettingGo, SettingFrameGo, rawImageTF)
  void Initialize(Ref<HeroProfileCostumeChangePopupUI>, const DB::Dress&, std::int64_t currentClothID, int index);

  // The mark "chosen".
  void SetSelectedEnable(bool on);

  // The mark "worn".
  void SetSettingEnable(bool on);

  void OnUnSelected();

  bool isSetting = false;  // it is worn

 private:
  Ref<Object> SelectGo, SettingGo;
  Ref<Object> SettingFrameGo;  // around the worn one, until something is chosen
  Ref<Object> rawImageTF;
};
