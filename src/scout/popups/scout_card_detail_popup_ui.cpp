#include "scout/popups/scout_card_detail_popup_ui.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "cards/card_status.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "scout/popups/scout_top_popup_panel.h"
#include "scout/scout_figure.h"
#include "scout/scout_manager.h"

REGISTER(ScoutCardDetailPopupUI, ScoutPage, OnClickProvisionPercentage, OnScoutBtnClicked)
REGISTER(ScoutCardDetailListNode, IScrollNode, OnClickCardButton, OnClickDressButton, OnClickBloomButton)

using Utility::Const::ItemType;

namespace {
// By DB::Unit::line_id, from 1.
constexpr const char* kRowIcons[] = {"Cmn_FrontRowIcon01", "Cmn_MiddleRowIcon01", "Cmn_BackRowIcon01"};

const DB::Model::UnitInfo* ProfileOf(const DB::Unit& hero) {
  return FindRow<DB::Model::UnitInfo>([&](auto& profile) { return profile.unit_id == hero.id; });
}

void ShowOnly(Ref<Object> holder, std::string_view name) {
  for (Ref<Object> child : holder->Children()) child->SetActive(child->name == name);
}
}  // namespace

void ScoutCardDetailPopupUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  Remember(scout, option);
  gachaTableList = ScoutManager::GetTableList(*scout);
  std::erase_if(gachaTableList, [](DB::GachaTable* prize) { return !TableManager<DB::Card>::Get(prize->prize_id); });
  scrollController->SetMaxCount(int(gachaTableList.size()));
  scrollController->SetIndex(0);
  scrollController->SetScrollSize();
  Child("ProvisionPercentageBtn")->SetActive(!scout->IsCoin());
  Child("ScoutBtn")->SetActive(bool(option));
}

void ScoutCardDetailPopupUI::OnClickProvisionPercentage() {
  if (CanCancelBtn) GetObject().GetAbove<ScoutTopPopupPanel>()->OpenProportionGo(scoutData, gachaInfo);
}

void ScoutCardDetailPopupUI::OnScoutBtnClicked() { Draw(); }

void ScoutCardDetailListNode::UpdateItem(int index) {
  const auto& prizes = GetObject().GetAbove<ScoutCardDetailPopupUI>()->GachaList();
  if (index >= int(prizes.size())) return;
  Line->SetActive(index + 1 < int(prizes.size()));
  DB::Card* card = TableManager<DB::Card>::Get(prizes[index]->prize_id);
  if (card == card_) return;
  card_ = card;
  viewType = ViewType::CARD;
  ShowValues();
  if (const DB::Unit* hero = TableManager<DB::Unit>::Get(card->unit_id)) ShowHero(*hero);
  updataData();
}

void ScoutCardDetailListNode::ShowValues() {
  const CardStatusData values = CardStatus::GetHighestStatus(*card_);
  name2Text->text = card_->name;
  hpValue->text = std::to_string(values.hp);
  atkValue->text = std::to_string(values.atk);
  defValue->text = std::to_string(values.def);
  criticalValue->text = fmt::format("{}%", card_->CRI);
  avoidanceValue->text = fmt::format("{}%", card_->AGL);
  const DB::Skill* skill = TableManager<DB::Skill>::Get(card_->skill_id);
  skillName->text = skill ? skill->name : "";
  skillDetail->text = skill ? skill->detail : "";
  ShowOnly(AttrIcon, fmt::format("Cmn_IconAttr0{}L", card_->elem));
}

void ScoutCardDetailListNode::ShowHero(const DB::Unit& hero) {
  const DB::Model::UnitInfo* profile = ProfileOf(hero);
  nameText->text = fmt::format("{} {}", hero.name_l, hero.name_f);
  voiceName->text = profile ? "CV " + profile->voice_group_id : "";
  ShowOnly(HeroName, fmt::format("Cmn_HeroName{}L", hero.id));
  ShowOnly(teamBase01, fmt::format("ShineIcon0{}", hero.team_id));
  ShowOnly(teamBase02, fmt::format("LineIcon0{}", hero.team_id));
  ShowOnly(teamBase03, fmt::format("TeamIcon0{}", hero.team_id));
  for (Ref<Object> plates : NameBase->Children())
    ShowOnly(plates, fmt::format("Cmn_CardNameBase{}_0{}L", hero.team_id, card_->rarity));
  const bool hasRow = hero.line_id >= 1 && hero.line_id <= int(std::size(kRowIcons));
  ShowOnly(Convoy, hasRow ? kRowIcons[hero.line_id - 1] : "");
}

void ScoutCardDetailListNode::updataData() {
  ScoutFigure::Clear(spineParent->Child("Place"));
  spineParent->SetActive(viewType == ViewType::SPINE);
  if (viewType == ViewType::SPINE) return ShowCostume();

  dressButton->SetActive(card_->dress_id != 0);
  cardButton->SetActive(false);
  bloomButton->Child("BeforeText")->SetActive(isBloom);
  bloomButton->Child("AfterText")->SetActive(!isBloom);
  Card->SetActive(true);
  AssetBundleManager::GetItemTexture(ItemType::CARD, card_->asset_id, Utility::Const::Size::LL, cardImage, isBloom);
  ShowOnly(RarityIcon, fmt::format("Cmn_IconRarity0{}_{}L", card_->rarity, int(isBloom)));
}

void ScoutCardDetailListNode::ShowCostume() {
  const auto place = [](Ref<Object> figure) {
    figure->layer = Layer::Popup;
    figure->SetLocalPosition({0, -150, 0});
    figure->SetLocalScale({160, 160, 160});
  };
  ScoutFigure::Show(spineParent->Child("Place"), card_->dress_id, {this, place});
}

void ScoutCardDetailListNode::OnClickCardButton() {
  viewType = ViewType::CARD;
  updataData();
}

void ScoutCardDetailListNode::OnClickDressButton() {
  viewType = ViewType::SPINE;
  updataData();
}

void ScoutCardDetailListNode::OnClickBloomButton() {
  isBloom = !isBloom;
  updataData();
}

void ScoutCardDetailListNode::OnUpdate() {
  if (viewType == ViewType::SPINE && Pointer::Pressed()) OnClickCardButton();
}
