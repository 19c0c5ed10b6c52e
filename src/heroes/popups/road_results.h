#pragma once
// What a road has given, and what it still holds.
#include "cards/hero_road_data.h"
#include "net/records/names.h"

// A row each for HP, attack and defence, with the value before and after. A row is the parent of its first text.
class StatChangeView : public Component {
 public:
  FIELDS(BeforeHpText, AfterHpText, BeforeAtkText, AfterAtkText, BeforeDefText, AfterDefText)

  // The place of a row that is the first, second or third to be shown.
  static Vec3 getTextPosition(int count);

 protected:
  void HideRows();

  // Shows that the card's present value came about by this gain.
  void ShowRow(const DB::UserCard&, HeroRoadData::GridType, int gain);

  // Puts the rows that are shown around the middle.
  void setTextPosition();

 private:
  std::array<Ref<Object>, 3> Rows() const;

  Ref<Text> BeforeHpText, AfterHpText, BeforeAtkText, AfterAtkText, BeforeDefText, AfterDefText;
};

// Popup StatusUp.
class PopUpStatusUp : public StatChangeView {
 public:
  FIELDS()

  // After these squares have opened.
  void Set(std::int64_t userCardID, const std::vector<HeroRoadData::Grid>& gridDataList);

  // After a bloom. Its close action is AnnounceDecoration.
  void SetBloomOpenWindow(const DB::CardEvolution*, const DB::UserCard&);

  // Tells of the decoration that the card's bloom has given, if there is one.
  static void AnnounceDecoration(const DB::UserCard&);
};

// Popup VoiceOpen: names the voice, and leads to it.
class PopUpVoiceOpen : public Component {
 public:
  FIELDS(mesVoiceTitleText, voiceBtn)

  // For the last voice among the squares after `startIndex` up to `gridIndex`.
  void OpenVoice(const DB::Card&, int startIndex, int gridIndex);

 private:
  Ref<Text> mesVoiceTitleText;
  Ref<Object> voiceBtn;
};

// Popup EpisodeOpen: the same for an episode.
class PopUpEpisodeOpen : public Component {
 public:
  FIELDS(mesEpisodeTitleText, episodeBtn)
  void Set(const DB::Card&, int startIndex, int gridIndex);

 private:
  Ref<Text> mesEpisodeTitleText;
  Ref<Object> episodeBtn;
};

// Popup RoadStatus: how many squares of each kind are open.
class PopUpRoadStatus : public Component {
 public:
  FIELDS(masuOpenNum, bloomingNum, voiceOpenNum, episodeOpenNum, hpOpenNum, atkOpenNum, defOpenNum)

  // A master card.
  void Set(std::int64_t card);

 private:
  Ref<Text> masuOpenNum, bloomingNum, voiceOpenNum, episodeOpenNum, hpOpenNum, atkOpenNum, defOpenNum;
};
