#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The album's page of costumes. What the player lacks is dark.
class DressList : public Component {
 public:
  using Open = Callback<void(DB::Dress&)>;
  FIELDS(PossessionOn, PossessionOff, orderAscendObject, orderDescendObject)

  // open: what a tap on an owned costume does. The list is built at the first opening only.
  void OpenDressList(Open open);

  // Builds the list anew from the two switches.
  void ChangeList();

  void OnPossessionOnlyBtnClick();
  void OnOrderBtnClick();

 private:
  void SetDressIconList();
  void FillCell(std::size_t index, Ref<Object> cell);

  Ref<Object> PossessionOn, PossessionOff;
  Ref<Object> orderAscendObject, orderDescendObject;
  bool initList = false;
  bool isPossesionOnly = false;
  bool isAscendingOrder = true;
  Open open_;
  std::vector<DB::Dress*> viewDressIconList;
};

// One cell of that page.
class DressIcon : public Component {
 public:
  FIELDS(image, noPosessionGo)
  std::int64_t DressId = -1;
  DB::Dress* DressMaster = nullptr;
  DB::UserDress* UserDress = nullptr;  // none: not owned

  void Set(DressList::Open open, DB::Dress& dress, DB::UserDress* userDress);

 private:
  Ref<Image> image;
  Ref<Object> noPosessionGo;
};

// A costume in full: its picture, its words, and its hero wearing it.
class DressInfo : public Component {
 public:
  FIELDS(dressImage, sprinRoot, spneShadowColor)

  void SetNoData();
  void SetData(const DB::Dress& dress);

 private:
  void Place(Ref<Object> figure);
  Task WaitSpineActive(Ref<Object> figure);

  Ref<Image> dressImage;
  Ref<Object> sprinRoot;  // where the hero stands
  Colour spneShadowColor{0, 0, 0, .5f};
};
