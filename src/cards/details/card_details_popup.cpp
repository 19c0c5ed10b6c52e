#include "cards/details/card_details_popup.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "app/team_info.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/details/hero_facts.h"
#include "cards/widgets/card_parts.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "scenario/tutorial/tutorial_hero_select.h"

REGISTER(CardDetailsPopup, Component, OnClickStatus, OnClickProfile, OnClickExpansion, OnClickBlooming, OnClickVoiceBtn,
         OnClickClose)

using namespace CardParts;

namespace {
constexpr int kTutorialExp = 30;  // what the first choice shows as missing for level 2
constexpr const char* kStatusTab = "Tab/UserInformationTabBtn";

// "1200(+50)": what the card has by itself, and what its road adds.
std::string WithBonus(int total, int bonus) {
  return bonus == 0 ? std::to_string(total) : fmt::format("{}<color=#5DCCFF>(+{})</color>", total - bonus, bonus);
}

std::string BloodText(int blood) {
  const auto type = CardDetailsPopup::BloodType(blood);
  if (type == CardDetailsPopup::BloodType::None) return "不明";
  const bool named = type >= CardDetailsPopup::BloodType::A && type < CardDetailsPopup::BloodType::None;
  return named ? fmt::format("{}型", ToText(type)) : fmt::format("{}型", blood);
}

float Part(int value, int whole) { return whole > 0 ? std::clamp(float(value) / float(whole), 0.f, 1.f) : 0; }

// A frame later: the next popup may be this one again, and then shows it once more.
Task DestroyIfHidden(Ref<Object> popup) {
  co_await NextFrame();
  if (popup && !popup->Active()) Destroy(popup);
}
}  // namespace

// ---- opening --------------------------------------------------------------------------------------------------------
bool CardDetailsPopup::Begin(std::int64_t id) {
  StopTasks();
  closeBtn->SetActive(true);
  tutorialBtn->SetActive(false);
  Show(Child(kStatusTab));
  card_ = CardDataManager::instance().GetCard(id);
  if (!card_) {
    Log::Error(fmt::format("there is no card {} to show", id));
    return false;
  }
  CommonCard = PlaceLargeCard(cardLL);
  Card->Get<Animator>()->Play("Rest", 0, 1);
  FillProfile();
  return true;
}

void CardDetailsPopup::Initialize(std::int64_t id, TabView view, SceneFilter scene, bool isBloom) {
  if (!Begin(id)) return;
  DB::UserCard* own = CardDataManager::instance().GetUserCardByCardID(id);
  const bool profileOnly = view == TabView::PROFILE_ONLY;
  hasBloomed_ = IsBloomed(own);
  if (!profileOnly) FillStatus(own);

  const bool bloomed = scene == SceneFilter::None ? hasBloomed_ : isBloom;
  CommonCard->Set(card_, profileOnly ? nullptr : own);
  ShowForm(bloomed);
  ShowExpanded(false);
  bloomingBton->SetActive(scene == SceneFilter::None && hasBloomed_);
  if (profileOnly) Show(Child(kStatusTab), false);
  ShowTab(profileOnly ? TabType::Profile : TabType::Status);
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0003_PopUP");
}

void CardDetailsPopup::TutorialInitialize(std::int64_t id, Callback<void()> cancelled) {
  if (!Begin(id)) return;
  hasBloomed_ = false;
  FillStatus(nullptr);
  exp->text = fmt::format("あと{}", kTutorialExp);
  CommonCard->Set(card_);
  ShowForm(false);
  ShowExpanded(false);
  bloomingBton->SetActive(false);
  ShowTab(TabType::Status);
  SetTutorialBtn(cancelled);
}

void CardDetailsPopup::SetTutorialBtn(Callback<void()> cancelled) {
  closeBtn->SetActive(false);
  tutorialBtn->SetActive(true);
  Ref<TutorialHeroSelect> choice = tutorialBtn->GetOrAdd<TutorialHeroSelect>();
  const auto cancel = [this, choice, cancelled] {
    choice->OnCancelBtn();
    StopVoice();
    cancelled();
  };
  const auto select = [this, choice] {
    choice->OnSelectBtn(card_->id);
    StopVoice();
  };
  tutorialBtn->Child(0)->Get<Button>()->clicked.Set({this, cancel});
  tutorialBtn->Child(1)->Get<Button>()->clicked.Set({this, select});
}

// ---- the card's values ----------------------------------------------------------------------------------------------
void CardDetailsPopup::FillStatus(const DB::UserCard* own) {
  ShowTeam(teams, CardUtility::GetTeamID(card_));
  wName->text = card_->name;
  name->text = TeamInfo::GetHeroName(card_->unit_id);

  const int level = CardStatus::GetNowLv(own);
  const int cap = own ? CardUtility::GetCurrentMaxLevel(*card_, *own) : card_->max_level;
  const int width = CardStatus::GetNextExp(level);
  const int need = level >= cap ? 0 : own ? CardStatus::GetNextNeedExp(own, level) : width;
  nowLevel->text = std::to_string(level);
  maxLevelText->text = fmt::format("/{}", cap);
  exp->text = level >= cap ? "MAX" : fmt::format("あと{}", need);
  expGauge->fill = 1 - Part(need, width);

  const CardStatusData status = CardStatus::GetStatus(card_, level);
  hp->text = WithBonus(status.hp, UserCardUtility::GetUpHp(card_, own));
  atk->text = WithBonus(status.atk, UserCardUtility::GetUpAtk(card_, own));
  def->text = WithBonus(status.def, UserCardUtility::GetUpDefence(card_, own));
  agl->text = std::to_string(card_->AGL);
  cri->text = std::to_string(card_->CRI);

  const DB::Skill* skill = TableManager<DB::Skill>::Get(card_->skill_id);
  skillName->text = skill ? skill->name : "";
  skillDetail->text = skill ? skill->detail : "";
  LightIcons(limmitParent, own ? own->over_limit_count : 0);
  FillTrust(own);
  CheckHeroLoadStatus(own);
}

void CardDetailsPopup::FillTrust(const DB::UserCard* own) {
  const int have = own ? own->trust : 0;
  const int most = hasBloomed_ ? CardDataManager::instance().GetEvolutionData(card_->id)->max_trust : card_->max_trust;
  trust->text = fmt::format("{}/{}", have, most);
  trustGauge->fill = Part(have, card_->max_trust);
  BloomingTrustGauge->fill = Part(have - card_->max_trust, card_->max_trust);
  BloomingTrust->SetActive(hasBloomed_);
}

void CardDetailsPopup::CheckHeroLoadStatus(const DB::UserCard* own) {
  CardDataManager& cards = CardDataManager::instance();
  std::vector<std::int64_t> opened;
  if (own && !cards.GetUserHeroRoads(own->id).empty())
    opened = NumbersIn(cards.GetUserHeroRoads(own->id).front()->hero_road_id_csv);
  for (const std::int64_t id : opened) {
    using enum DB::Model::HeroRoad::SquareType;
    const auto* square = TableManager<DB::Model::HeroRoad>::Get(id);
    if (square && (square->square_type < int(HP) || square->square_type > int(STORY)))
      Log::Debug(fmt::format("=========未対応のマスタイプ=========={}", square->square_type));
  }
  heroLoad->text = fmt::format("{}/{}", opened.size(), cards.GetHeroRoadData(card_->id)->GridList.size());
}

// ---- its hero -------------------------------------------------------------------------------------------------------
void CardDetailsPopup::FillProfile() {
  static const DB::Model::UnitInfo unknown;
  const DB::Model::UnitInfo* row = TableManager<DB::Model::UnitInfo>::Get(card_->unit_id);
  const DB::Model::UnitInfo& info = row ? *row : unknown;
  const DB::Unit* hero = TableManager<DB::Unit>::Get(card_->unit_id);
  ShowTeam(p_teams, CardUtility::GetTeamID(card_));
  p_wName->text = card_->name;
  p_name->text = TeamInfo::GetHeroName(card_->unit_id);
  actor->text = "CV " + info.voice_group_id;
  age->text = info.GetAgeNotation();
  SetBirthDay(info.birthday);
  bloodType->text = BloodText(info.blood);
  hight->text = HeroFacts::WithUnit(info.height, "cm");
  weight->text = HeroFacts::WithUnit(info.weight, "kg");
  constellation->text = GetConstellation(info.star);
  ability->text = info.ability;
  hobby->text = info.hobby;
  wepon->text = hero ? hero->w_name : "";
  favolite->text = info.likes;
  dislike->text = info.dislikes;
}

void CardDetailsPopup::SetBirthDay(const std::string& monthAndDay) { birth->text = HeroFacts::Birthday(monthAndDay); }

std::string CardDetailsPopup::GetConstellation(int star) {
  static constexpr const char* signs[] = {"牡羊座", "牡牛座", "双子座", "蟹座",   "獅子座", "乙女座", "天秤座",
                                          "蠍座",   "射手座", "山羊座", "水瓶座", "魚座",   "不明"};
  return star >= 1 && star <= std::ssize(signs) ? signs[star - 1] : "";
}

// ---- touches --------------------------------------------------------------------------------------------------------
void CardDetailsPopup::OnClickStatus() { ShowTab(TabType::Status); }

void CardDetailsPopup::OnClickProfile() { ShowTab(TabType::Profile); }

void CardDetailsPopup::ShowTab(TabType tab) {
  for (const Ref<Object>& part : {statusParent, s_onTab, p_offTab}) part->SetActive(tab == TabType::Status);
  for (const Ref<Object>& part : {profileParent, p_onTab, s_offTab}) part->SetActive(tab == TabType::Profile);
}

void CardDetailsPopup::OnClickExpansion() {
  Ref<Animator> animator = Card->Get<Animator>();
  if (!CommonCard || !animator->Finished()) return;  // still on its way
  ShowExpanded(!expansionFlg);
  AudioManager::Play("SE_Common", expansionFlg ? "SE_Hero_CardTap" : "SE_00CMN_0004_PopClose");
  animator->Play(expansionFlg ? "In" : "Out", 0, 0);
}

void CardDetailsPopup::ShowExpanded(bool expanded) {
  if (expanded != expansionFlg) {
    const Callback<void()> shrink{this, &CardDetailsPopup::OnClickExpansion};
    if (expanded)
      UnityAndroid::StackEscapeCallback(shrink);
    else
      UnityAndroid::ReleaseEscapeCallback(shrink);
  }
  expansionFlg = expanded;
  bloomingBton->Get<Button>()->interactable = !expanded;
  CommonCard->SetNamebase(!expanded);
  CommonCard->SetHeroName(!expanded);
  Show(CommonCard->Child("Accessories/AttrIcon"), !expanded);
  Show(CommonCard->Child("Accessories/RarityIcon"), !expanded);
  FitCard();
}

// The enlarged card follows the height of the screen, also while that changes.
void CardDetailsPopup::FitCard() {
  float factor = BASE_SCREEN_RATE * float(Screen::Size().y) / float(Screen::Size().x);
  if (factor < 1) factor = 1 - cardLL->Local().scale.x * (1 - factor);
  if (!expansionFlg) factor = 1;
  cardLL->Parent()->SetLocalScale({cardDefaultScale.x * factor, cardDefaultScale.y * factor, 1});
}

void CardDetailsPopup::OnUpdate() {
  if (expansionFlg) FitCard();
}

void CardDetailsPopup::OnClickBlooming() {
  if (hasBloomed_) ShowForm(!BloomingBtnFlg);
}

void CardDetailsPopup::ShowForm(bool bloomed) {
  const DB::CardEvolution* evolution = CardDataManager::instance().GetEvolutionData(card_->id);
  BloomingBtnFlg = bloomed;
  voice->text = bloomed && evolution ? evolution->detail : card_->detail;
  Show(bloomingBton->Child(1), !bloomed);
  Show(bloomingBton->Child(2), bloomed);
  CommonCard->ChangeCardImage(bloomed);
}

void CardDetailsPopup::OnClickVoiceBtn() {
  if (!card_) return;
  StopVoice();
  AudioManager::Play("VO_Card_" + card_->asset_id, BloomingBtnFlg ? "VO_CARD_002" : "VO_CARD_001");
}

void CardDetailsPopup::StopVoice() const {
  if (card_) AudioManager::Stop("VO_Card_" + card_->asset_id);
}

// ---- closing --------------------------------------------------------------------------------------------------------
void CardDetailsPopup::OnClickClose() {
  Ref<Object> parent = GetObject().Parent();
  Ref<Object> around = parent ? parent->Parent() : Ref<Object>();
  if (Ref<Animator> popup = around ? around->GetAbove<Animator>() : Ref<Animator>())
    StartTask(EndAfter(popup));
  else
    Destroy(GetObject());
}

Task CardDetailsPopup::EndAfter(Ref<Animator> popup) {
  popup->Play("Out");
  co_await NextFrame();
  co_await Until([popup] { return popup->State().time >= 1; });
  Destroy(GetObject());
}

void CardDetailsPopup::OnDisable() {
  StopVoice();
  if (!GetObject().Active()) TaskManager::StartCoroutine(DestroyIfHidden(GetObject()));
}
