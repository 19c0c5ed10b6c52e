#include "decks/popups/link_data_popup_ui.h"

#include <algorithm>

#include "decks/deck_parts.h"
#include "decks/link_data_manager.h"
#include "ui/recycle_grid_layout_group.h"

REGISTER(LinkDataInfoUI, DeckConditionRow)
REGISTER(LinkDataPopupUI, Component, OnCancelBtnClicked)

namespace {
constexpr const char* kUnknown = "?????";

bool Holds(const DeckData& deck, const LinkDataInst& link) {
  return link.IsRead && LinkDataManager::instance().CanUseLinkData(deck, link.LinkData.LinkID);
}
}  // namespace

// ---- a row ----------------------------------------------------------------------------------------------------------
void LinkDataInfoUI::Initialize(const DeckData& deck, const LinkDataInst& link) {
  DeckEditConditionPopupBase::Initialize(deck, link);
  MaskGo->SetActive(!link.IsRead);
}

bool LinkDataInfoUI::IsSet() const { return Holds(*deckData, *data); }

std::string LinkDataInfoUI::GetName() const { return data->LinkData.LinkName; }

std::string LinkDataInfoUI::GetInfo() const { return data->IsRead ? data->LinkData.LinkDescription : kUnknown; }

std::string LinkDataInfoUI::getHeroOrCardString() const {
  return data->IsRead ? DeckParts::NickNames(data->LinkData.HeroIDList) : kUnknown;
}

Colour LinkDataInfoUI::getMemberTextColor() const {
  const std::vector<std::int64_t>& members = data->LinkData.HeroIDList;
  return members.empty() ? DeckConditionRow::getMemberTextColor() : DeckParts::TeamColour(members.front());
}

bool LinkDataInfoUI::isVisible() const { return data->IsRead; }

int LinkDataInfoUI::getCardNum() const { return int(data->LinkData.HeroIDList.size()); }

void LinkDataInfoUI::initializeCard(Ref<Object> icon, int index) {
  icon->Get<SpecialAttackActiveMemberCardInfo>()->Initialize(
      std::uint32_t(data->LinkData.HeroIDList[std::size_t(index)]));
}

// ---- the popup ------------------------------------------------------------------------------------------------------
void LinkDataPopupUI::Initialize(const DeckData& deck) {
  deckData = &deck;
  GetObject().SetActive(true);
  linkDataList = LinkDataManager::instance().LinkDataDict();
  std::erase_if(linkDataList, [](auto* link) { return link->LinkData.Target == LinkData::LinkTarget::CARD; });
  std::ranges::sort(linkDataList, {},
                    [&deck](auto* link) { return std::pair(!Holds(deck, *link), link->LinkData.LinkID); });

  const auto grid = LinkDataScrollRect->content->Get<RecycleGridLayoutGroup>();
  grid->onVisibleListItem = {this, &LinkDataPopupUI::OnVisibleListItem};
  grid->SetListItemCount(int(linkDataList.size()));
  StartTask(DeckParts::RestAtTop(LinkDataScrollRect));
}

void LinkDataPopupUI::OnVisibleListItem(Ref<ListItemContent> item, Callback<void()> complete) {
  item->Get<LinkDataInfoUI>()->Initialize(*deckData, *linkDataList[std::size_t(item->index())]);
  complete();
}

void LinkDataPopupUI::OnCancelBtnClicked() { DeckParts::CloseFrameAround(GetObject()); }

void LinkDataPopupUI::OnDisable() { Destroy(GetObject()); }
