#pragma once
#include "app/engine.h"
#include "net/records/names.h"

class ButtonExtention;

// Beside the board: the card whose road it is, and how much of the road is open.
class HeroRoadSideMenu : public Component {
 public:
  FIELDS(cardNameText, cardNickNameText, cardLvText, cardRawImage, cardFrame, cardAttrIcon, cardNameBase, cardName,
         cardRarity, cardAdvanceStarList, cardProgrssBar, cardProgressText, overOpenButton)
  void InitializeCardInfo(const DB::UserCard&, const DB::Card&);

  // A long press on the picture opens the details of that master card.
  void SetHeroCardImageLongPress(std::int64_t card);

  // The button opens the status of that master card's road.
  void SetOverOpenButton(std::int64_t card);

  // Finds the texts, the bar and the stars at their usual places below "Group/ProgressInfo".
  void SetEditorHeroRoadPanel();

 protected:
  void OnCreate() override;

 private:
  void LoadPictures(const DB::Card&);
  void ShowPicture();
  void ShowMarks(const DB::Card&);
  void ShowProgress(const DB::UserCard&);

  Ref<Text> cardNameText, cardNickNameText, cardLvText;
  Ref<Image> cardRawImage, cardFrame;
  Ref<Object> cardAttrIcon;  // a child for each element
  Ref<Object> cardNameBase;  // a child for each team, with a plate for each rarity
  Ref<Object> cardName;      // a child for each hero
  Ref<Object> cardRarity;    // a child for each rarity, plain and bloomed
  std::vector<Ref<Object>> cardAdvanceStarList;
  Ref<Image> cardProgrssBar;
  Ref<Text> cardProgressText;
  Ref<Object> overOpenButton;

  Ref<ButtonExtention> cardButtonComp;
  std::string assetId_;  // of the two pictures
  Shared<Picture> beforeBolloming, afterBolloming;
  bool bloomed_ = false;
};
