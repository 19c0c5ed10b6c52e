#pragma once
#include "app/panel_base.h"
#include "cards/album/dress_list.h"
#include "cards/album/still_list.h"
#include "ui/pop_up_base.h"

// Everything that can be collected, owned or not.
class AlbumScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
};

// The album's top page with its three buttons, and the list behind each: cards, costumes, pictures of stories.
class AlbumPanel : public AppFw::PanelBase {
 public:
  FIELDS(AlbumTop, AlbumList, CardList, CostumeList, StillList, dressInfo, stillView, albumListAnimation, popUpGo)
  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // Shows the top page.
  void Initialized();

  // Each fetches what the player has, then opens its page.
  Task GetCardList();
  Task GetCostumeList();
  Task GetStillList();

 private:
  void SetHeader();
  void CreateCardList();
  void ShowPage(Ref<Object> page, const char* title, const char* hint);
  void LeavePage();
  Task AnimationEnd();
  void OpenDress(DB::Dress& dress);
  void OpenStill(DB::Still& still);
  void OpenInSlot(Ref<Object> content);

  Ref<Object> AlbumTop, AlbumList;
  Ref<Object> CardList, CostumeList, StillList;  // the pages in AlbumList
  Ref<DressInfo> dressInfo;
  Ref<StillView> stillView;
  Ref<Animator> albumListAnimation;
  Ref<PopUpBase> popUpGo;  // the level of popups that shows the two
  TaskHandle leaving_;
};
