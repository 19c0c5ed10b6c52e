#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// After a victory in an event: the special boss has come. A tap leads to the event's bosses.
// Template: "Battle/Results/SpecialBossBanner".
class EncounterSpecialBossUI : public Component {
 public:
  FIELDS(ShadowCharacterImage, CharacterImage, LvText, NameText, TouchScreenGo)

  // Before its object is shown.
  void Initialize(const DB::Model::Quest& boss, std::int64_t event);

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Ref<Image> ShadowCharacterImage, CharacterImage;
  Ref<Text> LvText, NameText;
  Ref<Object> TouchScreenGo;  // its clip shows it; a tap counts from then on
  const DB::Model::Quest* quest = nullptr;
  std::int64_t eventID = 0;
};
