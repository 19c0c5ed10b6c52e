#pragma once
#include <map>

#include "app/panel_base.h"
#include "app/team_info.h"

class HeroProfileCharacterUI;

// A hero of a team's page, and how the profile first shows that hero.
struct HeroSetting {
  FIELDS(HeroId, IsDefault, IsMouthOpen, mien)
  std::uint32_t HeroId = 0;
  bool IsDefault = true;  // false: the second pose
  bool IsMouthOpen = false;
  std::string mien;  // "" for the usual face
};

// One page.
struct TeamOrderData {
  FIELDS(TeamType, HeroList)
  ::TeamType TeamType = ::TeamType::NONE;
  std::vector<HeroSetting> HeroList;
};

// What lies behind a team's page.
struct TeamObject {
  FIELDS(TeamType, Prefab)
  ::TeamType TeamType = ::TeamType::NONE;
  Ref<Object> Prefab;
};

// Tells a team's button its page.
class TeamButton : public Component {
 public:
  FIELDS(no)
  int no = 0;
};

// The teams, a page each, turned by swipes, arrows and a row of emblems. A tap on a hero opens the profile.
class HeroProfileHeroSelectPanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(Move, SCROLL, BUTTON, STAY, ARROW_BUTTON)
  FIELDS(TeamOrderList, TeamLineGoList, BgLineGoRoot, TeamNameRoot, MenuRoot, TeamScrollRect, TeamTemplateGo)
  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  void OnLeftArrowBtnClicked();
  void OnRightArrowBtnClicked();
  void OnTeamMenuBtnClicked(Ref<Object> button);

  // Follows the view with title, background, emblems and arrows.
  void _OnHeroProfileScrollViewChanged();

  // For a page that has got none of its pictures: the player may ask for them again.
  void OfferRetry();

  // Null for one that has no page.
  const TeamOrderData* PageOfTeam(TeamType) const;
  const TeamOrderData* TeamOfHero(std::uint32_t hero) const;

  Ref<ScrollView> TeamScrollRect;  // the children of its content are the pages
  TeamType currentTeamType = TeamType::PELMORA;
  bool isAdv = false;  // before the first showing: begin with currentTeamType, not with the first page

 protected:
  void OnDisable() override;

 private:
  int PageCount() const { return int(TeamOrderList.size()); }

  // Places of the view run from 0, the first page, to 1, the last.
  float Live() const { return TeamScrollRect->Position().x; }

  int getTeamIndexByScrollRect(float position) const;
  float getTeamScrollPosition(int page) const;

  void MakePages();
  void initializeTeamInfo();
  void SnapAfterRelease();
  void TurnByArrow(int pages);
  Task moveDeckScrollRect(float destination);
  void FinishMove();

  std::vector<TeamOrderData> TeamOrderList;
  std::vector<TeamObject> TeamLineGoList;
  Ref<Object> BgLineGoRoot;    // holds the present team's background
  Ref<Object> TeamNameRoot;    // a title for each team, named after it
  Ref<Object> MenuRoot;        // a button for each page
  Ref<Object> TeamTemplateGo;  // a page, to be copied

  std::map<TeamType, Ref<HeroProfileCharacterUI>> CharacterSelectDic;
  int currentTeamIndex = 0;
  float currentScrollPosition = 0;  // where the view rests, or is on its way to
  Move moveType = Move::SCROLL;
  bool isScroll = false;         // the view has moved since the last release
  bool isScrollByArrow = false;  // a button has asked for a move
  bool inMoving = false;
  bool init = false;
  bool hasOfferedRetry = false;  // once, until the player asks for it
};

// One team's page: its heroes side by side.
class HeroProfileCharacterUI : public Component {
 public:
  FIELDS(LayoutList)

  // Only the first call counts.
  void Initialize(Ref<HeroProfileHeroSelectPanel>, TeamType);

  // Asks for the heroes' pictures when they are shown. One without a picture can be chosen by the name.
  void SetEnableActor(bool enable);

  // From now on a tap offers the hero as the player's first choice.
  void SettutorialMode();

 private:
  void LoadAdvCharacter();
  void WaitLoadActor(Ref<Object> slot, const HeroSetting&);
  bool LacksPicture(Ref<Object> slot) const;
  void onHeroNameBtnClicked(const HeroSetting&);

  // By the number of heroes. A layout's children are the slots: each has a picture, and its first child takes the tap.
  std::vector<Ref<Object>> LayoutList;

  Ref<HeroProfileHeroSelectPanel> panel_;
  Ref<Object> layout_;
  TeamOrderData orderData;
  std::vector<Ref<Object>> actorDataList;  // the slots whose picture has come, or cannot be had
  int loading_ = 0;                        // pictures on their way
  bool enabled_ = false;
  bool isTutorial = false;
  bool isInitialized = false;
};
