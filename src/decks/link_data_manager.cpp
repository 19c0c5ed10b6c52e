#include "decks/link_data_manager.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/texts.h"
#include "cards/card_data_manager.h"
#include "decks/deck_data.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/ui_common_utility.h"

REGISTER(LinkBonusData, void)
REGISTER(LinkBonusSaveData, void)

namespace {
const char* Description(LinkData::BonusType type) {
  switch (type) {
    case LinkData::BonusType::HP: return "メンバーのHPがアップ";
    case LinkData::BonusType::ATK: return "メンバーのATKがアップ";
    case LinkData::BonusType::DEF: return "メンバーのDEFがアップ";
  }
  return "";
}

// 0 for a text that is no number.
std::int64_t IdOf(std::string_view text) { return ToNumber<std::int64_t>(Trimmed(text)).value_or(0); }

std::int64_t MasterCardOf(const DeckData& deck, std::int64_t slotId) {
  if (!deck.IsUserCardID) return slotId;
  const DB::UserCard* own = CardDataManager::instance().GetUserCard(slotId);
  return own ? own->card_id : 0;
}
}  // namespace

// ---- the catalogue --------------------------------------------------------------------------------------------------
const std::vector<LinkDataInst*>& LinkDataManager::LinkDataDict() {
  const bool otherPlayer = account_.Changed();
  if (masterData_.Changed() || otherPlayer) {
    createLinkData();
    createLinkSaveData();
  }
  return links_;
}

void LinkDataManager::createLinkData() {
  links_.clear();
  for (auto& hero : TableManager<DB::Unit>::GetData()) addMember(hero.id, hero.link_id, LinkData::LinkTarget::HERO);
  for (auto& card : TableManager<DB::Card>::GetData()) addMember(card.id, card.link_id, LinkData::LinkTarget::CARD);
}

void LinkDataManager::addMember(std::int64_t member, const std::string& linkIds, LinkData::LinkTarget target) {
  for (const std::int64_t id : NumbersIn(linkIds)) {
    const DB::LinkBonus* row = TableManager<DB::LinkBonus>::Get(id);
    if (!row) continue;
    LinkDataInst* link = listed(id);
    if (!link) link = createLinkDataInst(*row, target);
    if (link) link->LinkData.HeroIDList.push_back(member);
  }
}

LinkDataInst* LinkDataManager::createLinkDataInst(const DB::LinkBonus& row, LinkData::LinkTarget target) {
  const DB::LinkBonusEffect* effect = TableManager<DB::LinkBonusEffect>::Get(row.link_bonus_effect_id);
  if (!effect) return nullptr;
  const auto type = LinkData::BonusType(effect->effect_type);
  records_.push_back({{.LinkID = row.id,
                       .LinkName = row.name,
                       .LinkDescription = Description(type),
                       .HeroIDList = {},
                       .TargetNum = row.target_count,
                       .Target = target,
                       .LinkBonusType = type,
                       .LinkBonusValue = effect->value}});
  return links_.emplace_back(&records_.back());
}

void LinkDataManager::createLinkSaveData() {
  const auto markRead = [this](std::int64_t id) {
    if (LinkDataInst* link = listed(id)) link->Read();
  };
  if (const auto saved = CommonUtility::LoadData<LinkBonusSaveData>(LINK_DATA_SAVE_FILE))
    for (const LinkBonusData& entry : saved->LinkBonusDataList)
      if (entry.IsRead) markRead(entry.linkBonusID);
  for (const DB::UserLinkBonus* row : OwnRows<DB::UserLinkBonus>())
    for (const std::int64_t id : NumbersIn(row->link_id_csv)) markRead(id);
}

LinkDataInst* LinkDataManager::listed(std::int64_t id) const {
  const auto found = std::ranges::find_if(links_, [id](auto* link) { return link->LinkData.LinkID == id; });
  return found == links_.end() ? nullptr : *found;
}

// ---- questions ------------------------------------------------------------------------------------------------------
LinkDataInst* LinkDataManager::GetLinkData(std::int64_t link) {
  LinkDataDict();
  return listed(link);
}

std::vector<LinkDataInst*> LinkDataManager::GetLinkDataList(const std::string& linkBonusId) {
  std::vector<LinkDataInst*> links;
  if (linkBonusId.empty()) return links;
  for (const std::string& part : SplitText(linkBonusId, ','))
    if (LinkDataInst* link = GetLinkData(IdOf(part))) links.push_back(link);
  return links;
}

bool LinkDataManager::CanUseLinkData(const DeckData& deck, std::int64_t linkId) {
  const LinkDataInst* link = GetLinkData(linkId);
  if (!link) return false;
  const std::vector<std::int64_t>& members = link->LinkData.HeroIDList;
  if (link->LinkData.Target == LinkData::LinkTarget::HERO) {
    const std::vector<std::int64_t> heroes = deck.GetHeroID();
    return std::ranges::all_of(members, [&](std::int64_t hero) { return std::ranges::count(heroes, hero) > 0; });
  }
  const auto isMember = [&](std::int64_t id) {
    return id != 0 && std::ranges::count(members, MasterCardOf(deck, id)) > 0;
  };
  return std::ranges::count_if(deck.CardIDList, isMember) >= link->LinkData.TargetNum;
}

BuffType LinkDataManager::GetBuffType(LinkData::BonusType type) {
  if (type == LinkData::BonusType::ATK) return BuffType::ATK;
  return type == LinkData::BonusType::DEF ? BuffType::DEF : BuffType::HP;
}

// ---- what the player has found --------------------------------------------------------------------------------------
void LinkDataManager::Read(std::int64_t linkId) {
  LinkDataInst* link = GetLinkData(linkId);
  if (!link) return;
  link->Read();
  SendLinkDataCallback(LinkOperation::LINK_DATA_READ, *link);
}

void LinkDataManager::SaveLinkBonusData() {
  LinkBonusSaveData save;
  for (const LinkDataInst* link : LinkDataDict())
    save.LinkBonusDataList.push_back({link->LinkData.LinkID, link->IsRead});
  CommonUtility::SaveData(LINK_DATA_SAVE_FILE, save);
}

void LinkDataManager::RegisterLinkDataCallback(Listener listener) { linkDataCallback.Add(listener); }

void LinkDataManager::UnRegisterLinkDataCallback(Listener listener) { linkDataCallback.Remove(listener); }

void LinkDataManager::SendLinkDataCallback(LinkOperation operation, LinkDataInst& link) {
  linkDataCallback(operation, link);
}
