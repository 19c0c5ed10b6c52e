#pragma once
#include "cards/widgets/deck_card_info_base_ui.h"
struct DeckData;

// A row that tells what a deck gets for certain members: name, description, and who they are in words and pictures.
// It lays itself out from the answers of a subclass.
class DeckConditionRow : public Component {
 public:
  FIELDS(InfoText, MemberText, LabelCardText, LabelHeroText, ActiveHeroHeroTextGo, ActiveHeroCardTextGo,
         SettingNameText, NoSetNameText, SettingGo, CardTemplate, ChangeCardTemplate, CardRoot, NoConditionGo,
         ConditionGo)

  // The deck has it now.
  virtual bool IsSet() const { return false; }

  virtual std::string GetName() const { return {}; }

  virtual std::string GetInfo() const { return {}; }

 protected:
  void layOut();

  // The names of the members.
  virtual std::string getHeroOrCardString() const { return {}; }

  virtual Colour getMemberTextColor() const { return {1, 1, 1, 1}; }

  // True: the members are heroes; false: cards.
  virtual bool isHeroOrCard() const { return true; }

  // False: NoConditionGo stands in for their pictures.
  virtual bool isVisible() const { return true; }

  virtual int getCardNum() const { return 0; }

  virtual void initializeCard(Ref<Object> /*icon*/, int /*index*/) {}

  Ref<Text> InfoText, MemberText;
  Ref<Object> LabelCardText, LabelHeroText;                // what kind of members it asks for
  Ref<Object> ActiveHeroHeroTextGo, ActiveHeroCardTextGo;  // the caption of their names
  Ref<Text> SettingNameText, NoSetNameText;                // its name while it is set, and while not
  Ref<Object> SettingGo;
  Ref<Object> CardTemplate, ChangeCardTemplate;  // a member's icon, and the card in it
  Ref<Object> CardRoot;                          // holds the icons
  Ref<Object> NoConditionGo;
  Ref<Object> ConditionGo;  // a condition in words
};

// Such a row for one kind of record.
template <class T>
class DeckEditConditionPopupBase : public DeckConditionRow {
 public:
  // Both must outlive the row.
  virtual void Initialize(const DeckData& deck, const T& condition) {
    deckData = &deck;
    data = &condition;
    layOut();
  }

 protected:
  const DeckData* deckData = nullptr;
  const T* data = nullptr;
};

// The icon of a member in such a row: a hero or a master card. It takes no touches.
class SpecialAttackActiveMemberCardInfo : public CardSmallInfoUIBase {
 public:
  FIELDS()

  using CardSmallInfoUIBase::Initialize;
  void Initialize(std::uint32_t hero);
  void InitializeByCardID(std::int64_t card, Ref<Object> cardTemplate);

  // One of them is 0.
  std::int64_t cardID = 0;
  std::uint32_t heroID = 0;

 protected:
  void initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*, const Rows<DB::Unit>*) override;

 private:
  void letTouchesThrough();
};
