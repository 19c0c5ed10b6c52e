#pragma once
#include "app/engine.h"
#include "net/records/names.h"
class CostumeChangePopupUIBase;
struct DeckData;

// One of a hero's costumes, to choose from.
class CostumeInfoUI : public Component {
 public:
  FIELDS(SampleCostumeImage, SelectGo, SettingGo, SetupBalloonGo)

  // currentClothID: what the hero wears now.
  void Initialize(Ref<CostumeChangePopupUIBase> popup, const DB::Dress& dress, std::int64_t currentClothID, int index);

  void OnSelected();
  void OnUnSelected();

 private:
  Ref<Object> SampleCostumeImage;
  Ref<Object> SelectGo;
  Ref<Object> SettingGo, SetupBalloonGo;  // both mark what is worn
  Ref<Image> rawImage;
};

// A hero in the present battle costume and in a chosen one, side by side, above all that the player owns.
class CostumeChangePopupUIBase : public Component {
 public:
  FIELDS(BeforeClothNameText, BeforeClothInfoText, AfterClothNameText, AfterClothInfoText, NoSelectClothGo, ChangeBtnGo,
         ClothScrollRect, ClothTemplate, CardNameGo, SDPosOffset, SDScale)

  // Whose costume it is; each has its own label below CardNameGo.
  MEMBER_ENUM(NameTextType, CARD, HERO, MYROOM, AREA)

  virtual void Initialize(std::int64_t beforeClothID, std::int64_t heroID, NameTextType type, const std::string& name);

  // index: in the list.
  virtual void OnClothSelected(int index, std::int64_t clothID);

  virtual void OnModifyBtnClicked();
  void OnCancelBtnClicked();

 protected:
  static constexpr std::int64_t NONE_CHOSEN = -1;
  std::int64_t currentSelect = NONE_CHOSEN;

 private:
  // Its figure comes below the parent of `info`, and into `figure`.
  void showCostume(std::int64_t clothID, Ref<Text> name, Ref<Text> info, Ref<Object>& figure);

  void showChoice(bool chosen);
  void buildList(std::int64_t heroID, std::int64_t beforeClothID);

  Ref<Text> BeforeClothNameText, BeforeClothInfoText, AfterClothNameText, AfterClothInfoText;
  Ref<Object> NoSelectClothGo, ChangeBtnGo;
  Ref<ScrollView> ClothScrollRect;
  Ref<Object> ClothTemplate, CardNameGo;
  float SDPosOffset = -25, SDScale = 50;  // height and size of the figures

  Ref<Object> beforeHeroGo, afterHeroGo;
  std::vector<Ref<CostumeInfoUI>> costumeInfoUIList;
};

// Popup DeckEditCostumeChange: the costume of one slot of a deck.
class CostumeChangePopupUI : public CostumeChangePopupUIBase {
 public:
  FIELDS()

  using CostumeChangePopupUIBase::Initialize;
  void Initialize(DeckData& deck, int slotIndex);

  void OnClothSelected(int index, std::int64_t clothID) override;
  void OnModifyBtnClicked() override;

 private:
  DeckData* deckData = nullptr;
  int slot = 0;
};
