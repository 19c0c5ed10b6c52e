#pragma once
#include "app/panel_base.h"
#include "cards/widgets/common_card_ll.h"
#include "home/profile/card_zoom.h"
#include "ui/button_extention.h"
#include "ui/pop_up_manager.h"

// The scene around MyProfilePanel.
class MyProfileScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
};

// What the player and others know of the player: two pages, and the favourite card beside them.
class MyProfilePanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(Status, USER_STATUS, PLAYER_STATUS)
  FIELDS(mainPanelAniamtor, frontPanelAniamtor, userStatusGo, playerStatusGo, userStatusTab, playerStatusTab, favoCard,
         gaugeImage, copyBtn, userNameChangeBtn, heroineFirstNamesBtn, heroineLastNamesBtn, commenBtn, changeBtn,
         cardButton, nameText, heroNameText, heroLastNameText, commentText, zoom, parkIconImg)
  Task DoAwake() override;
  Task OnBusiness() override;
  void UserStatusBtnClicked();
  void PlayerStatusBtnClicked();
  void OnClickCopyBtn();
  void OnClickUserNameChangeBtn();
  void OnClickHeroineFirstNamesBtn();
  void OnClickHeroineLastNamesBtn();
  void OnClickCommenBtnBtn();
  void OnClickExpansion();
  void OnClickCardDetailPopup();
  void EditFavoriteCard();

  // Sends all four texts as they are shown, in one request.
  void SendEditData();

 private:
  void ChangeTab(Status);
  void SetUserStatus();
  void SetPlayerStatus();
  void SetUserData();
  void ShowParkRank();
  std::int64_t FavoriteCard() const;

  // Opens a popup that changes one text of the profile, sends the text and shows what the server has made of it.
  template <class T>
  Ref<T> OpenEdit(PopUpManager::PopUpType, const char* field, std::string DB::UserProfile::* value, Ref<Text> shown);

  // Into `pending`.
  Callback<void(const std::string&)> TakeText();

  void SendEdit(const char* field, std::string DB::UserProfile::* value, Ref<Text> shown);
  void SendFavorite(std::int64_t card, bool bloom);

  Ref<Animator> mainPanelAniamtor, frontPanelAniamtor;
  Ref<Object> userStatusGo, playerStatusGo;    // the pages; each row has the name of what it shows
  Ref<Object> userStatusTab, playerStatusTab;  // children: chosen, not chosen
  Ref<CommonCardLL> favoCard;
  Ref<CardZoom> zoom;  // enlarges it
  Ref<Image> gaugeImage, parkIconImg;
  Ref<Button> copyBtn, userNameChangeBtn, heroineFirstNamesBtn, heroineLastNamesBtn, commenBtn, changeBtn;
  Ref<ButtonExtention> cardButton;
  Ref<Text> nameText, heroNameText, heroLastNameText, commentText;
  std::string pending;  // what the open edit popup has handed over
  bool userStatusFilled = false;
};
