#pragma once
#include "net/item_manager.h"
#include "scout/popups/scout_page.h"

class ScoutDetailPopupUI;

// The popup for confirmations and details, on the scout screen and on the result screen.
class ScoutTopPopupPanel : public ScoutPopupHost {
 public:
  FIELDS(PremierWithBonusGo, PremierNoBonusGo, CoinGachaGo, ProportionGo, ScoutDetailGo, CardDetailGo, ContentDetailGo)

  // ---- these do nothing while it is open ----
  // The list of tickets, the question before diamonds are spent, or the news that they do not suffice.
  void OpenPremierGo(Shared<ScoutData>, Shared<GachaInfo>);
  void OpenCoinGachaGo(Shared<ScoutData>, Shared<GachaInfo>);
  void OpenScoutDetailGo(Shared<ScoutData>);

  // The featured cards.
  void OpenCardDetailGo(Shared<ScoutData>);

  // What is left in a box.
  void OpenContentDetailGo(Shared<ScoutData>);

  // ---- these lead on from another page ----
  void OpenChckTicketUseGo(Shared<ScoutData>, Shared<GachaInfo>, const Utility::BaseItemData& ticket);

  // The rates.
  void OpenProportionGo(Shared<ScoutData>, Shared<GachaInfo>);

 private:
  // Shows the page of exactly that class in there.
  template <class Page>
  Ref<Page> ShowPageIn(Ref<Object> container);
  Ref<Object> ContainerFor(const GachaInfo&) const;
  Ref<ScoutDetailPopupUI> ShowWebPages(Ref<Object> page, Shared<ScoutData>);

  Ref<Object> PremierWithBonusGo, PremierNoBonusGo;
  Ref<Object> CoinGachaGo, ProportionGo, ScoutDetailGo, CardDetailGo, ContentDetailGo;
};
