#pragma once
#include "net/records/names.h"
#include "scout/scout_data.h"

// On a premier scout: the featured heroes drop onto a small stage in their costumes, one every five seconds.
class ScoutPickupDisplay : public Component {
 public:
  FIELDS(CharacterSDBackGo, CharacterSDFrontGo, spineName, spineNicName)

  // Starts over for that scout, or hides when it has nobody to show.
  void initializeHeroUI(const ScoutData&);

 protected:
  void OnUpdate() override;

 private:
  void charApper(const DB::Card&);

  // Shows the card after that one, and returns its place in the list.
  int charApperNext(int dressNum);
  void OnFigureArrived(Ref<Object>);

  // Fills the name plate in the colours of the card's team.
  void SpineUIColorChange(const DB::Card&);
  void Fall();

  Ref<Object> CharacterSDBackGo;   // its children "Glow" and "Base" take the team's pictures
  Ref<Object> CharacterSDFrontGo;  // its child "Place" holds the hero
  Ref<Text> spineName, spineNicName;
  Ref<Object> heroGo;
  Ref<Animator> anime;
  float timeCount = 0;  // seconds since this hero was called
  int dressNum = 0;
  std::vector<const DB::Card*> prizeIdList;  // featured cards that bring a costume
};
