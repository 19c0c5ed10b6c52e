#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The two buttons below a card that is offered as the first hero.
class TutorialHeroSelect : public Component {
 public:
  FIELDS()

  // Presents the card.
  void OnSelectBtn(std::int64_t cardId);

  // Back to the heroes.
  void OnCancelBtn();
};

// The chosen card comes as if it had been drawn. A tap ends that, and tells the server the choice.
// Template: "Prefabs/Tutorial/TutorialScoutActUI".
class TutorialScoutActUI : public Component {
 public:
  FIELDS(rareBgAnimator, bg01Animator, cardWhite, boards, cardList, actSerif, fadeImage, teamLogo, nameBase, heroName,
         attrIcon, maskCharacterSSR, ssrBandGo, iconWhiteBorder, cardTitle, tapHint, costumeText)

  Ref<Object> BG;  // hides the card's popup, and stays when the presentation has gone

  void Initialize(std::int64_t cardId);

  // Counts once it has played through.
  void OnClickPanel();

 private:
  void ShowTeamAndNames();
  bool HasPlayed() const;
  Task PlaySounds();
  Task Leave();

  const DB::Card* cardData = nullptr;
  const DB::Unit* unit = nullptr;
  Ref<Animator> rareBgAnimator, bg01Animator;
  Ref<Image> cardWhite, actSerif, fadeImage;
  std::vector<Ref<Image>> boards, cardList;
  Ref<Object> teamLogo, nameBase, heroName, attrIcon;  // a child for each value, known by its name
  Ref<Object> maskCharacterSSR, ssrBandGo, iconWhiteBorder;
  Ref<Text> cardTitle;
  Ref<Object> tapHint;
  Ref<Text> costumeText;  // the one that comes with the card; shown with the hint
  bool isLeaving = false;
};
