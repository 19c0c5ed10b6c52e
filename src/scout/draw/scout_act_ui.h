#pragma once
#include "app/engine.h"
#include "net/records/names.h"

class ScoutResultPanel;

// Shows the drawn cards one by one: team, rarity, and only then the face. It starts when its object is switched on;
// each tap brings the next card, the last one the result screen. Other prizes are passed over. One of the rarest is
// never passed over unseen: a tap that comes too early only brings its face.
class ScoutActUI : public Component {
 public:
  FIELDS(RareBgAnimator, Bg01Animator, TeamBg, SSRTeamBgBoard1, SSRTeamBgBoard2, UsuallyCharacterImage,
         UsuallyCharacterGo, SSRCharacterGo, SSRCharacterImage, SSRBandImage, logoGo, teamAndRareGo, heroNameGo,
         rareIconGo, rareWhiteGo, attrIconGo, cardTitle, newMark, scoutResultPanel)

  // Paths of what it shows of that card: the picture, and for the rarest their words.
  static std::vector<std::string> PicturesOf(const DB::Card&);

  // On to the result screen.
  void OnFin();

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Task Begin();

  void OnTap();

  // False: no card is left.
  bool playCardEffect();

  // Seconds into the present card's clip.
  float Elapsed() const;

  // Leaves out what comes before the face of an SSR.
  void BringFace();
  void ShowPictures(const DB::Card&);
  void ShowTeamAndNames(const DB::Card&);
  Task PlayRareBg(std::string rare, int delay);
  Task PlaySounds(const DB::Card* card);
  void Speak(const DB::Card& card);
  Task PlayFaceSounds(const char* fanfare);

  Ref<Animator> RareBgAnimator, Bg01Animator;
  Ref<Image> TeamBg, SSRTeamBgBoard1, SSRTeamBgBoard2;
  Ref<Image> UsuallyCharacterImage, SSRCharacterImage;
  Ref<Object> UsuallyCharacterGo, SSRCharacterGo;  // their children show the same picture
  Ref<Image> SSRBandImage;
  Ref<Object> logoGo, teamAndRareGo, heroNameGo, rareIconGo, rareWhiteGo, attrIconGo;  // children are chosen by name
  Ref<Text> cardTitle;
  Ref<Object> newMark;
  Ref<ScoutResultPanel> scoutResultPanel;
  std::size_t playIndex = 0;  // the next prize to look at
  bool isPlaying = false;     // a card is shown
  const DB::Card* shown_ = nullptr;
  bool hasSpoken_ = false;  // the shown card, if it is an SSR
};
