#pragma once
#include "app/panel_base.h"
#include "net/records/names.h"

// The button of a tab and what it shows.
struct HeroProfileGo {
  FIELDS(TabGo, Go)
  Ref<Object> TabGo, Go;

  // Marks the pressed one among them, and shows its content alone.
  static void Select(const std::vector<HeroProfileGo>& tabs, Ref<Object> pressed);
};

// One hero: the figure of the stories at the left, five tabs at the right.
class HeroProfilePanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(InfoType, PROFILE, TRUST, VOICE, EPISODE, COSTUME)
  MEMBER_ENUM(ConstumeType, PARK, HERO, PLAIN_CLOTH)
  FIELDS(TabGoList, AdvCharacterSampleGo, HeroNameBaseGo, NameText)
  Task DoAwake() override;
  Task OnBusiness() override;

  // isDefault false: the second pose. mien: the name of a face, "" for the usual one.
  // It wakes the header's back button when the figure is there, or cannot be had.
  void Initialize(std::uint32_t heroID, bool isDefault, bool isMouthOpen, const std::string& mien, InfoType);

  void OnTabBtnClicked(Ref<Object> tabButton);

  // From the park's uniform to plain clothes, to the show's costume, and round again.
  void OnCostumeChangeBtnClicked();

 private:
  template <class T>
  Ref<T> Content(InfoType tab) const {
    return TabGoList.at(std::size_t(tab)).Go->template GetBelow<T>(WithHidden);
  }

  void LoadHeroProfileInfo();
  Task loadCharacter();
  Task WaitLoadCharacter(Ref<Object> figure);
  void InitializeCostume();

  // A little hop, whenever the figure appears or changes.
  void Greet();

  // Shows the face that the hero was opened with; none when the figure has no face.
  Ref<Object> ShowFaceSet();

  std::vector<HeroProfileGo> TabGoList;  // by InfoType
  Ref<Object> AdvCharacterSampleGo;      // holds the figure
  Ref<Object> HeroNameBaseGo;            // a plate for each team
  Ref<Text> NameText;

  std::uint32_t heroID = 0;
  bool isDefault = true;
  bool isMouthOpen = false;
  std::string mien;
  ConstumeType costumeType = ConstumeType::PARK;
  Ref<Object> heroImageGo;  // the figure, once it is shown
};

// The first tab: who the hero is.
class HeroProfileInfoUI : public Component {
 public:
  FIELDS(VoiceNameText, NameText, AgeText, BirthDataText, BloodTypeText, HeightText, WeightText, ConstellationText,
         AbilityText, WeaponText, HobbyText, SkillText, FavoriteThingsText, DislikeText, IntroductionText,
         HeroNameBaseGo, StageName)

  // teamName: in English, as the plates are named.
  void Initialize(const DB::Unit&, const DB::Model::UnitInfo&, const std::string& teamName);

 private:
  void SetStageName(const DB::Unit&);

  Ref<Text> VoiceNameText, NameText, AgeText, BirthDataText, BloodTypeText, HeightText, WeightText, ConstellationText;
  Ref<Text> AbilityText, WeaponText, HobbyText, FavoriteThingsText, DislikeText, IntroductionText;
  Ref<Text> SkillText;         // stays as the markup has it
  Ref<Object> HeroNameBaseGo;  // a plate for each team
  Ref<Object> StageName;       // a text for each team: "Team2Text"
};
