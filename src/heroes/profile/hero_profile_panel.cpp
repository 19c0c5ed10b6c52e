#include "heroes/profile/hero_profile_panel.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "cards/details/card_details_popup.h"
#include "cards/details/hero_facts.h"
#include "cards/widgets/card_parts.h"
#include "heroes/profile/costume_tab.h"
#include "heroes/profile/episode_tab.h"
#include "heroes/profile/trust_tab.h"
#include "heroes/profile/voice_tab.h"
#include "home/shell/header_controller.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "scenario/actor.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroProfileGo, void)
REGISTER(HeroProfilePanel, AppFw::PanelBase, OnCostumeChangeBtnClicked)
REGISTER(HeroProfileInfoUI, Component)

using Outfit = HeroProfilePanel::ConstumeType;

namespace {
constexpr float kWideScreen = 1440, kWideScreenLift = 20;

// So high the faces of all heroes are: children and giants alike are seen down to the hips.
constexpr float kFaceHeight = 50;

// An outfit, and the name of its clothes and faces in a figure.
struct OutfitCode {
  Outfit outfit;
  std::string code;
};

const OutfitCode changeCostumeTypeList[] = {{Outfit::PARK, "101"}, {Outfit::PLAIN_CLOTH, "301"}, {Outfit::HERO, "201"}};

const OutfitCode* CodeOf(Outfit outfit) {
  return std::ranges::find(changeCostumeTypeList, outfit, &OutfitCode::outfit);
}

const char* getBloodType(int blood) {
  static constexpr const char* types[] = {"A", "B", "O", "AB", "不明"};
  return blood >= 1 && blood <= std::ssize(types) ? types[blood - 1] : "";
}

// A profile that lacks a row shows empty lines, not those of the hero before.
template <class Row>
const Row& RowOrBlank(std::uint32_t hero) {
  static const Row blank;
  const Row* row = TableManager<Row>::Get(hero);
  return row ? *row : blank;
}
}  // namespace

void HeroProfileGo::Select(const std::vector<HeroProfileGo>& tabs, Ref<Object> pressed) {
  for (const HeroProfileGo& tab : tabs) {
    UICommonUtility::ShowHideButton(tab.TabGo, tab.TabGo == pressed);
    tab.Go->SetActive(tab.TabGo == pressed);
  }
}

// ---- the tabs -------------------------------------------------------------------------------------------------------
Task HeroProfilePanel::DoAwake() {
  for (const HeroProfileGo& tab : TabGoList)
    tab.TabGo->Get<Button>()->clicked.Add({this, [this, button = tab.TabGo] { OnTabBtnClicked(button); }});
  co_await NextFrame();
  if (GetObject().GetAbove<CanvasScaler>()->reference.x == kWideScreen)
    HeroNameBaseGo->Parent()->Get<Rect>()->pos.y += kWideScreenLift;
}

Task HeroProfilePanel::OnBusiness() { co_await NextFrame(); }

void HeroProfilePanel::Initialize(std::uint32_t hero, bool defaultPose, bool mouthOpen, const std::string& face,
                                  InfoType tab) {
  heroID = hero;
  isDefault = defaultPose;
  isMouthOpen = mouthOpen;
  mien = face;
  costumeType = Outfit::PARK;
  StopTasks("loadCharacter");
  StartTask(loadCharacter(), "loadCharacter");

  const DB::Unit& unit = RowOrBlank<DB::Unit>(heroID);
  const std::string teamName = TeamInfo::GetTeamName(TeamInfo::GetTeamType(int(heroID)), false);
  UICommonUtility::ShowHideChildGo(HeroNameBaseGo, teamName);
  NameText->text = unit.name_l + unit.name_f;
  Content<HeroProfileInfoUI>(InfoType::PROFILE)->Initialize(unit, RowOrBlank<DB::Model::UnitInfo>(heroID), teamName);
  LoadHeroProfileInfo();
  OnTabBtnClicked(TabGoList.at(std::size_t(tab)).TabGo);
}

void HeroProfilePanel::LoadHeroProfileInfo() {
  Content<HeroProfileTrustUI>(InfoType::TRUST)->Initialize(heroID);
  Content<HeroProfileVoiceUI>(InfoType::VOICE)->Initialize(heroID);
  Content<HeroProfileEpisodeUI>(InfoType::EPISODE)->Initialize(heroID);
  Content<HeroProfileCostumeUI>(InfoType::COSTUME)->Initialize(heroID);
}

void HeroProfilePanel::OnTabBtnClicked(Ref<Object> tabButton) {
  HeroProfileGo::Select(TabGoList, tabButton);
  const bool tabHasTheName = tabButton == TabGoList.at(std::size_t(InfoType::PROFILE)).TabGo;
  NameText->GetObject().SetActive(!tabHasTheName);
  HeroNameBaseGo->SetActive(!tabHasTheName);
}

// ---- the figure -----------------------------------------------------------------------------------------------------
Task HeroProfilePanel::loadCharacter() {
  const auto stay = HeaderController::HoldBackButton();
  heroImageGo = {};
  CommonUtility::DestroyAllChilds(AdvCharacterSampleGo);
  if (Ref<Image> placeholder = AdvCharacterSampleGo->Get<Image>()) placeholder->SetEnabled(false);

  const Ref<Asset> loaded = co_await AssetBundleManager::LoadAny(
      fmt::format("Assets/AssetBundle/Images/Adv/ActorDatas/Adv_Chara{0}/Adv_Chara{0}.prefab", heroID));
  if (const auto* original = dynamic_cast<TemplateAsset*>(loaded.Get()))
    co_await WaitLoadCharacter(Copy(original->root, AdvCharacterSampleGo));
}

Task HeroProfilePanel::WaitLoadCharacter(Ref<Object> figure) {
  figure->SetActive(false);
  Ref<AdvEngine::Actor> actorData = figure->GetOrAdd<AdvEngine::Actor>();
  co_await actorData->SetInfo({}, false);
  if (!isDefault) actorData->ChangePose("02");
  actorData->PutFaceAt(kFaceHeight);

  heroImageGo = figure;
  if (Ref<Object> faceSet = ShowFaceSet()) {
    for (Ref<Object> face : faceSet->Children()) CardParts::Show(face->Child("On/Eyes"), !mien.empty());
    CardParts::Show(faceSet->Child("Mouth"), isMouthOpen);
  }
  figure->SetActive(true);
  Greet();
}

void HeroProfilePanel::Greet() {
  if (Ref<Animator> hop = AdvCharacterSampleGo->Get<Animator>()) hop->Play("In", 0, 0);
}

Ref<Object> HeroProfilePanel::ShowFaceSet() {
  Ref<Object> usual = heroImageGo->Child("Face/Usually");
  Ref<Object> special = mien.empty() ? nullptr : heroImageGo->Child("Face/" + mien);
  if (!special) return usual;
  CardParts::Show(usual, false);
  CardParts::Show(special, true);
  return special;
}

void HeroProfilePanel::OnCostumeChangeBtnClicked() {
  if (!heroImageGo) return;
  const OutfitCode* next = CodeOf(costumeType) + 1;
  costumeType = next == std::end(changeCostumeTypeList) ? Outfit::PARK : next->outfit;
  InitializeCostume();
  Greet();
}

void HeroProfilePanel::InitializeCostume() {
  const std::string& code = CodeOf(costumeType)->code;
  Ref<Object> worn = heroImageGo->Child(fmt::format("Clothing/{}{}", code, isDefault ? "01" : "02"));
  Ref<Object> faceSet = ShowFaceSet();
  if (!worn || !faceSet) return;  // never a face without a body
  ShowOnly(worn->Parent()->Children(), worn);

  Ref<Object> face = faceSet->Child(code);
  if (!face) face = faceSet->Child(CodeOf(Outfit::PARK)->code);
  ShowOnly(faceSet->Children(), face);
  Ref<Object> ownMouth = face ? face->Child("On/Mouth") : nullptr;
  CardParts::Show(ownMouth ? ownMouth : faceSet->Child("Mouth"), isMouthOpen);
}

// ---- the first tab --------------------------------------------------------------------------------------------------
void HeroProfileInfoUI::Initialize(const DB::Unit& unit, const DB::Model::UnitInfo& info, const std::string& teamName) {
  UICommonUtility::ShowHideChildGo(HeroNameBaseGo, teamName);
  SetStageName(unit);
  NameText->text = unit.name_l + unit.name_f;
  VoiceNameText->text = fmt::format("CV {}", info.voice_group_id);
  AgeText->text = info.GetAgeNotation();
  BirthDataText->text = HeroFacts::Birthday(info.birthday);
  BloodTypeText->text = fmt::format("{}型", getBloodType(info.blood));
  HeightText->text = HeroFacts::WithUnit(info.height, "cm");
  WeightText->text = HeroFacts::WithUnit(info.weight, "kg");
  ConstellationText->text = CardDetailsPopup::GetConstellation(info.star);
  AbilityText->text = info.ability;
  WeaponText->text = unit.w_name;
  HobbyText->text = info.hobby;
  FavoriteThingsText->text = info.likes;
  DislikeText->text = info.dislikes;
  IntroductionText->text = unit.detail;
}

void HeroProfileInfoUI::SetStageName(const DB::Unit& unit) {
  CardParts::HideChildren(StageName);
  Ref<Text> name = StageName->Get<Text>(fmt::format("Team{}Text", unit.team_id));
  if (!name) return;
  name->text = unit.name;
  name->GetObject().SetActive(true);
}
