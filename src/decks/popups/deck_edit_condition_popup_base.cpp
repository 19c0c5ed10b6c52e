#include "decks/popups/deck_edit_condition_popup_base.h"

#include "app/common_utility.h"
#include "assets/asset_bundle_manager.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/card_parts.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "park/room/my_hero_select.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(DeckConditionRow, Component)
REGISTER(SpecialAttackActiveMemberCardInfo, CardSmallInfoUIBase)

using CardParts::Show;

namespace {
constexpr float kIconPitch = 76, kIconScale = .503f;
}

void DeckConditionRow::layOut() {
  InfoText->text = GetInfo();
  const bool set = IsSet();
  Show(SettingGo, set);
  SettingNameText->GetObject().SetActive(set);
  NoSetNameText->GetObject().SetActive(!set);
  (set ? SettingNameText : NoSetNameText)->text = GetName();

  MemberText->text = getHeroOrCardString();
  MemberText->colour = getMemberTextColor();
  const bool heroes = isHeroOrCard();
  Show(LabelHeroText, heroes);
  Show(ActiveHeroHeroTextGo, heroes);
  Show(LabelCardText, !heroes);
  Show(ActiveHeroCardTextGo, !heroes);

  for (const Ref<Object>& old : CardRoot->Children()) DestroyNow(old);
  Show(NoConditionGo, !isVisible());
  if (!isVisible()) return;
  for (int i = 0; i < getCardNum(); ++i) {
    const Ref<Object> icon = Copy(CardTemplate, CardRoot, Keep::Nothing);
    icon->SetActive(true);
    icon->SetLocalPosition({float(i) * kIconPitch, 0, 0});
    icon->SetLocalScale({kIconScale, kIconScale, kIconScale});
    initializeCard(icon, i);
  }
}

// ---- a member -------------------------------------------------------------------------------------------------------
void SpecialAttackActiveMemberCardInfo::Initialize(std::uint32_t hero) {
  heroID = hero;
  cardID = 0;
  CommonUtility::DestroyAllChilds(GetObject());
  isCardInit = false;
  const Ref<Object> portrait = Copy(Templates::Get("Prefabs/Common/UniqueChara"), GetObject(), Keep::Nothing);
  if (const DB::Unit* row = TableManager<DB::Unit>::Get(hero))
    portrait->Get<MyHeroListItem>()->SetItemData(*row, false);
  letTouchesThrough();
}

void SpecialAttackActiveMemberCardInfo::InitializeByCardID(std::int64_t card, Ref<Object> cardTemplate) {
  cardID = card;
  heroID = 0;
  Initialize(0, cardTemplate);
}

void SpecialAttackActiveMemberCardInfo::initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*,
                                                           const Rows<DB::Unit>*) {
  Show(cardImage->GetObject().Parent());
  Show(accessoriesGo);
  Show(noCardGo, false);
  if (const DB::Card* card = CardDataManager::instance().GetCard(cardID)) {
    AssetBundleManager::GetCardDeckThumbnail(card->asset_id, getCardSize(), cardImage);
    initialize(*card);
    ShowOnly(accessoriesGo->Children(), attrIconGo);
    if (_commonCardS)
      _commonCardS->SetAttrIconImage(card->elem);
    else
      UICommonUtility::ShowHideChildGo(attrIconGo, std::to_string(card->elem));
  }
  letTouchesThrough();
}

void SpecialAttackActiveMemberCardInfo::letTouchesThrough() {
  for (const Ref<Graphic>& part : GetObject().AllBelow<Graphic>(WithHidden)) part->catches = false;
}
