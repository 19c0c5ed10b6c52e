#include "cards/details/pop_up_scout_card_details.h"

#include <fmt/format.h>

#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/team_info.h"
#include "assets/latest_load.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "ui/resources_ui_sprite_utility.h"
#include "ui/ui_common_utility.h"

REGISTER(PopUpScoutCardDetails, Component, OnClickCardButton, OnClickDressButton, OnClickBloomButton)

using CardParts::Show;

namespace {
constexpr const char* kLineIcons[] = {"Cmn_FrontRowIcon01", "Cmn_MiddleRowIcon01", "Cmn_BackRowIcon01"};

void PutOnStage(Ref<Object> hero) {
  CommonUtility::SetLayerRecursively(hero, Layer::Popup);
  hero->SetLocalPosition({0, -150, 0});
  hero->SetLocalRotation({});
  hero->SetLocalScale({160, 160, 160});
  if (Ref<Figure> figure = hero->GetBelow<Figure>(WithHidden)) figure->SetColour("shadow", {0, 0, 0, .5f});
}
}  // namespace

void PopUpScoutCardDetails::Initialize(std::int64_t id) {
  card_ = CardDataManager::instance().GetCard(id);
  if (!card_) return Log::Error(fmt::format("there is no card {} to show", id));
  isBloom = false;
  viewType = ViewType::CARD;
  cardLL->Set(card_);
  FillHero();
  FillValues();
  updataData();
}

void PopUpScoutCardDetails::FillHero() {
  using namespace ResourcesUiSpriteUtility;
  const auto* info = TableManager<DB::Model::UnitInfo>::Get(card_->unit_id);
  nameText->text = TeamInfo::GetHeroName(card_->unit_id);
  name2Text->text = card_->name;
  voiceName->text = info ? "CV " + info->voice_group_id : "";

  const int team = CardUtility::GetTeamID(card_);
  teamBase01->picture = LoadShineIconSprite(team);
  teamBase02->picture = LoadLineIconSprite(team);
  teamBase03->picture = LoadTeamIconSprite(team);
  if (Scenes::Active() == ClassName<MenuTopScene>())
    UICommonUtility::ShowHideChildGo(teamBase01->GetObject().Parent(), fmt::format("Team{}", team));

  for (int line = 1; const char* icon : kLineIcons) Show(Convoy->Child(icon), line++ == CardUtility::GetConvoy(card_));
}

void PopUpScoutCardDetails::FillValues() {
  const CardStatusData status = CardStatus::GetHighestStatus(*card_);
  hpValue->text = std::to_string(status.hp);
  atkValue->text = std::to_string(status.atk);
  defValue->text = std::to_string(status.def);
  criticalValue->text = fmt::format("{}%", card_->CRI);
  avoidanceValue->text = fmt::format("{}%", card_->AGL);
  const DB::Skill* skill = TableManager<DB::Skill>::Get(card_->skill_id);
  skillName->text = skill ? skill->name : "";
  skillDetail->text = skill ? skill->detail : "";
}

void PopUpScoutCardDetails::updataData() {
  if (!card_) return;
  spineParent->SetActive(viewType == ViewType::SPINE);
  cardButton->SetActive(viewType == ViewType::SPINE);
  cardLL->SetLabelIcon(card_->id);
  if (viewType == ViewType::SPINE) return ShowCostume();
  dressButton->SetActive(card_->dress_id != 0);
  Show(bloomButton->Child("BeforeText"), isBloom);
  Show(bloomButton->Child("AfterText"), !isBloom);
  cardLL->ChangeCardImage(isBloom);
}

void PopUpScoutCardDetails::ShowCostume() {
  const DB::Dress* dress = TableManager<DB::Dress>::Get(card_->dress_id);
  if (!dress) return Log::Error(fmt::format("there is no costume {} to show", card_->dress_id));
  spineParent->Get<Text>("Name")->text = dress->name;
  LatestLoad::Replace(spineParent->Child("Stage"), MyRoomUnit::FigurePath(dress->spine_id),
                      {this, [](Ref<Object> hero) { PutOnStage(hero); }});
}

void PopUpScoutCardDetails::OnClickCardButton() {
  viewType = ViewType::CARD;
  updataData();
}

void PopUpScoutCardDetails::OnClickDressButton() {
  viewType = ViewType::SPINE;
  updataData();
}

void PopUpScoutCardDetails::OnClickBloomButton() {
  isBloom = !isBloom;
  updataData();
}

// A tap on the costume's button ends with the finger lifted: the next press is a new one.
void PopUpScoutCardDetails::OnUpdate() {
  if (viewType == ViewType::SPINE && Pointer::Pressed()) OnClickCardButton();
}
