#pragma once
#include "app/hold.h"
#include "net/records/names.h"

// The cut-scene of a bloom: the card turns into its new picture, the hero speaks, and a tap ends it.
class HeroRoadAct : public Component {
 public:
  FIELDS(deviceFooter, deviceTeamIcon, deviceName, cardLL, cardL, charaTF, hitTF)

  // `ended` gets what the bloom adds to the card; null when it adds nothing. The back key rests until then.
  void SetDataInfo(const DB::Card&, Callback<void(const DB::CardEvolution*)> ended);

  // ---- its clip calls these ----
  void Animaiton_DeviceFooter_Evnet();
  void Animaiton_Team_Evnet();

  // The picture before the bloom.
  void Animaiton_CardLL_Event();

  // The one after it. From now on a tap ends the scene.
  void Animaiton_CardL_Event();

  void PlayBloomVoice();

  static void SetLayerAllChild(Ref<Object>, Layer);

 private:
  std::string CardPath(const char* size, int bloom) const;
  void End();
  Task coroutine_DelWati();

  Ref<Image> deviceFooter, deviceTeamIcon, deviceName;
  Ref<Image> cardLL;
  std::vector<Ref<Image>> cardL;
  Ref<Object> charaTF;  // holds the cards
  Ref<Object> hitTF;    // takes all taps

  const DB::Card* card = nullptr;
  const DB::Unit* unit = nullptr;  // may be missing
  Callback<void(const DB::CardEvolution*)> onBloomEnd;
  Hold backKeyRests_;  // from SetDataInfo to End
};
