#pragma once
#include "cards/widgets/common_card_base.h"

// The large card with its name plate, 360 × 480.
class CommonCardLL : public CommonCardBase {
 public:
  FIELDS(NameBase, HeroName, cardName)
  void Set(DB::Card*, DB::UserCard* = nullptr, const Deck* = nullptr, SceneFilter = SceneFilter::None,
           AccessoriesFilter = AccessoriesFilter::None, bool isCardTextureSet = true) override;

  // Loads and shows the bloomed or the plain form.
  void SetCardImage(const DB::Card&, bool bloom);

  // Between the two that Set has loaded.
  void ChangeCardImage(bool bloom);

  void SetNamebase(bool on);
  void SetHeroName(bool on);

  // Event bonus.
  void SetLabelIcon(bool on);

  // The same, when that card has one now.
  void SetLabelIcon(std::int64_t card);

 private:
  void ShowNames(const DB::Card&);
  void ShowRarity(const DB::Card&);
  void Forget(const DB::Card&);
  void LoadPicture(bool bloom);

  Ref<Object> NameBase, HeroName;
  Ref<Text> cardName;
  Shared<Picture> beforeBolloming, afterBolloming;
  std::string assetId_;  // of these two
};
