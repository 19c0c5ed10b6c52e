#include "heroes/profile/trust_tab.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/common_utility.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_s.h"
#include "heroes/popups/unlock_conditions.h"
#include "heroes/profile/hero_profile_popups.h"
#include "heroes/profile/hero_profile_scene.h"
#include "heroes/profile/unlocks.h"
#include "ui/pop_up_manager.h"

REGISTER(HeroProfileTrustUI, Component)
REGISTER(HeroProfileStoryHeroUI, Component, OnStoryHeroBtnClicked)
REGISTER(HeroProfileTrustCardInfo, CardSmallInfoUIBase)

using PopUpType = PopUpManager::PopUpType;

namespace {
int NeededRank(const DB::StoryHero& story) {
  const DB::TrustRank* row = TableManager<DB::TrustRank>::Get(story.trust_rank_id);
  return row ? row->rank : 1;
}

// The hero's cards that can be had now, and that the player lacks.
std::vector<DB::Card*> MissingCards(std::uint32_t hero) {
  std::vector<DB::Card*> cards;
  for (DB::Card& card : TableManager<DB::Card>::GetData())
    if (card.unit_id == int(hero) && CardUtility::IsOnOffer(card) &&
        !CardDataManager::instance().GetUserCardByCardID(card.id))
      cards.push_back(&card);
  std::ranges::sort(cards, {}, &DB::Card::id);
  return cards;
}
}  // namespace

// A row's `trust` is the sum at which its rank is left.
TrustStanding TrustStanding::Of(int total) {
  const std::vector<DB::TrustRank*> ranks = TableManager<DB::TrustRank>::GetList();
  if (ranks.empty()) return {};
  const DB::TrustRank& last = *ranks.back();
  const int maxRank = std::ranges::max(ranks, {}, &DB::TrustRank::rank)->rank;
  if (total >= last.trust) return {.rank = last.rank, .maxRank = maxRank, .isMax = true};
  const DB::TrustRank& now = **std::ranges::find_if(ranks, [total](auto* row) { return row->trust > total; });
  return {.rank = now.rank, .next = now.rank < last.rank ? now.trust - total : 0, .maxRank = maxRank};
}

// ---- the tab --------------------------------------------------------------------------------------------------------
void HeroProfileTrustUI::OnCreate() {
  for (const HeroProfileGo& tab : TabGoList)
    tab.TabGo->Get<Button>()->clicked.Add({this, [this, button = tab.TabGo] { OnTabBtnClicked(button); }});
}

void HeroProfileTrustUI::Initialize(std::uint32_t heroId) {
  const int total = CardDataManager::instance().GetTrustValue(heroId);
  const TrustStanding standing = TrustStanding::Of(total);
  RankText->text = std::to_string(standing.rank);
  NumText->text = std::to_string(total);
  NextNumText->text = standing.next > 0 ? std::to_string(standing.next) : "MAX";
  BpMax01->SetActive(standing.isMax);

  initializeHeroEpisodeUI(heroId, standing);
  initializeCard(heroId);
  OnTabBtnClicked(TabGoList.at(std::size_t(TrustViewType::RELEASE_CONTENT)).TabGo);
}

void HeroProfileTrustUI::OnTabBtnClicked(Ref<Object> tabButton) { HeroProfileGo::Select(TabGoList, tabButton); }

void HeroProfileTrustUI::initializeHeroEpisodeUI(std::uint32_t heroId, const TrustStanding& standing) {
  episodeQueue.Clear(EpisodeScrollRect);
  for (const DB::StoryHero& story : TableManager<DB::StoryHero>::GetData())
    if (story.unit_id == int(heroId))
      episodeQueue.Add(EpisodeScrollRect, EpisodeTemplate)
          ->Get<HeroProfileStoryHeroUI>()
          ->Initialize(story, Unlocks::Of(story), standing.rank, standing.next, standing.maxRank);
  noStories->SetActive(EpisodeScrollRect->content->GetObject().ChildCount() == 0);
}

void HeroProfileTrustUI::initializeCard(std::uint32_t heroId) {
  CardDataManager& cards = CardDataManager::instance();
  CommonUtility::DestroyAllChilds(CardScrollRect->content->GetObject());
  CardScrollRect->content->pos = {};

  auto owned = OwnRows<DB::UserCard>([&](const DB::UserCard& own) { return cards.GetHeroID(own.id) == heroId; });
  std::ranges::sort(owned, {}, &DB::UserCard::id);
  for (DB::UserCard* own : owned) {
    DB::Card* card = cards.GetCard(own->card_id);
    Ref<CommonCardS> cell = AddCard(card, own);
    cell->SetTrustData(*card, own);
    cell->SetCardButtonActionClickOnly();
  }
  for (DB::Card* card : MissingCards(heroId)) {
    Ref<CommonCardS> cell = AddCard(card, nullptr);
    cell->SetNotPossession(true);
    cell->UnsetExButton();
    Copy(unAcquired, cell->GetObject());
  }
}

Ref<CommonCardS> HeroProfileTrustUI::AddCard(DB::Card* card, DB::UserCard* own) {
  Ref<Object> cell = Copy(Templates::Get("Prefabs/Common/CommonCardS"), CardScrollRect->content->GetObject());
  cell->SetLocalScale({CARD_ICON_SCALE, CARD_ICON_SCALE, 1});
  cell->Get<CommonCardS>()->Set(card, own, nullptr, CommonCardBase::SceneFilter::HeroProfile_TrustConfirm);
  return cell->Get<CommonCardS>();
}

// ---- a story's row --------------------------------------------------------------------------------------------------
void HeroProfileStoryHeroUI::Initialize(const DB::StoryHero& story, const DB::UserStoryHero* own, int trustRank,
                                        int nextRankTrust, int maxRank) {
  storyHeroDB = &story;
  canRead = readable(story, own, trustRank, nextRankTrust, maxRank);
  EpisodeNumText->text = fmt::format("{}話", story.episode);
  EpisodeTitle->text = story.title;
  NewIconGo->SetActive(Unlocks::IsNew(own));
  LockGo->SetActive(!canRead);
  TrustRankText->text = std::to_string(NeededRank(story));
  TrustRankText->GetObject().Parent()->SetActive(!canRead);
}

bool HeroProfileStoryHeroUI::readable(const DB::StoryHero& story, const DB::UserStoryHero* own, int trustRank,
                                      int nextRankTrust, int maxRank) {
  if (!own) return false;
  return trustRank == maxRank ? nextRankTrust == 0 : trustRank >= NeededRank(story);
}

void HeroProfileStoryHeroUI::OnStoryHeroBtnClicked() {
  if (canRead)
    PopUpManager::OpenPopUp<HeroProfilePlaybackConfirmPopupUI>(PopUpType::EpisodePlayConfirmation)
        ->SetStoryHeroDataInfo(*storyHeroDB);
  else
    PopUpManager::OpenPopUp<PopUpStoryBloom>(PopUpType::StoryBloom)->Initialize(*storyHeroDB);
}

// ---- the cell -------------------------------------------------------------------------------------------------------
void HeroProfileTrustCardInfo::OnCreate() {
  if (Ref<Object> anchor = Child("Cmn_SampleCardS")) {
    cardParentTransform = anchor;
    if (Ref<Image> sample = anchor->Get<Image>()) sample->SetEnabled(false);
  }
  CardSmallInfoUIBase::OnCreate();
}

// A cell without a text and a mark of its own uses those of its card.
void HeroProfileTrustCardInfo::initializeCardUI(Ref<Object> card) {
  CardSmallInfoUIBase::initializeCardUI(card);
  trustValueText = Get<Text>("DegreeOfReliabilityGroup/Text");
  if (!trustValueText) trustValueText = degreeOfReliabilityNumText;
  NoHoldGo = GetObject().FindBelow("Cmn_NotPossessionFont01");
  if (!NoHoldGo) NoHoldGo = notPossessionGo;
}

void HeroProfileTrustCardInfo::initializeCardInfo(const Rows<DB::Card>* cards, const Rows<DB::UserCard>* userCards,
                                                  const Rows<DB::Unit>* units) {
  CardSmallInfoUIBase::initializeCardInfo(cards, userCards, units);
  const Shown shown = FindShown(cards, userCards);
  const bool held = shown.card && shown.userCard;
  if (held) {
    cardID = shown.card->id;
    trustValueText->text = fmt::format("{}/{}", shown.userCard->trust, shown.card->max_trust);
    CardParts::Show(degreeOfReliabilityNumGo);
  } else {
    accessoriesGo->SetActive(true);
    for (Ref<Object> mark : accessoriesGo->Children()) mark->SetActive(mark->name == "Blackout");
  }
  trustValueText->GetObject().SetActive(held);
  CardParts::Show(NoHoldGo, !held);
}

void HeroProfileTrustCardInfo::onPressCard() {
  if (Ref<HeroProfileScene> scene = AppFw::SceneBase::Current<HeroProfileScene>())
    scene->heroProfilePopupPanel->OpenCardDetailGo(cardID);
}
