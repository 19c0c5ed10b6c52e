#include "cards/album/dress_list.h"

#include "app/common_utility.h"
#include "app/team_info.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "cards/album/album_list.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"

REGISTER(DressList, Component, OnPossessionOnlyBtnClick, OnOrderBtnClick)
REGISTER(DressIcon, Component)
REGISTER(DressInfo, Component)

namespace {
constexpr const char* kWearer = "対象キャラクター：";

DB::UserDress* Owned(const DB::Dress& dress) {
  return OwnRow<DB::UserDress>([&](const DB::UserDress& own) { return own.dress_id == dress.id; });
}
}  // namespace

// ---- the list ----
void DressList::OpenDressList(Open open) {
  AlbumList::ScrollToTop(GetObject());
  if (std::exchange(initList, true)) return;
  open_ = std::move(open);
  ChangeList();
}

void DressList::ChangeList() {
  const DateTime now = TimeInfo::NowData();
  viewDressIconList = TableManager<DB::Dress>::GetList();
  std::erase_if(viewDressIconList, [&](const DB::Dress* dress) {
    const bool listed = dress->open_at <= now && now < dress->close_at;
    return !listed || (isPossesionOnly && !Owned(*dress));
  });
  AlbumList::Sort(viewDressIconList, isAscendingOrder, &DB::Dress::hero_id,
                  [](const DB::Dress& dress) { return std::pair(dress.type, dress.id); });
  SetDressIconList();
}

void DressList::SetDressIconList() {
  AlbumList::Bind(GetObject(), viewDressIconList.size(), {this, &DressList::FillCell});
}

void DressList::FillCell(std::size_t index, Ref<Object> cell) {
  DB::Dress& dress = *viewDressIconList[index];
  cell->Get<DressIcon>()->Set(open_, dress, Owned(dress));
}

void DressList::OnPossessionOnlyBtnClick() {
  isPossesionOnly = AlbumList::Flip(PossessionOn, PossessionOff);
  ChangeList();
}

void DressList::OnOrderBtnClick() {
  isAscendingOrder = AlbumList::Flip(orderAscendObject, orderDescendObject);
  ChangeList();
}

// ---- a cell ----
void DressIcon::Set(DressList::Open open, DB::Dress& dress, DB::UserDress* userDress) {
  constexpr Colour kDark{.25f, .25f, .25f, 1};
  DressId = dress.id;
  DressMaster = &dress;
  UserDress = userDress;
  GetObject().SetActive(true);
  AssetBundleManager::GetItemTexture(Utility::Const::ItemType::DRESS, dress.image_id, Utility::Const::Size::S, image);
  image->colour = userDress ? Colour{} : kDark;
  noPosessionGo->SetActive(!userDress);

  const Ref<Button> button = image->Get<Button>();
  button->SetEnabled(userDress);
  button->clicked.Set({this, [this, open] { open(*DressMaster); }});
}

// ---- the details ----
void DressInfo::SetNoData() {
  Get<Text>("NameText")->text = kWearer;
  Get<Text>("CostumeNameText")->text = "";
  Get<Text>("DescriptionText")->text = "";
  LatestLoad::Cancel(dressImage);
  dressImage->picture = {};
  LatestLoad::Cancel(sprinRoot);
  CommonUtility::DestroyAllChilds(sprinRoot);
}

void DressInfo::SetData(const DB::Dress& dress) {
  Get<Text>("NameText")->text = kWearer + TeamInfo::GetHeroName(dress.hero_id);
  Get<Text>("CostumeNameText")->text = dress.name;
  Get<Text>("DescriptionText")->text = dress.detail;
  AssetBundleManager::GetDressSTexture(dress.image_id, dressImage);
  LatestLoad::Replace(sprinRoot, MyRoomUnit::FigurePath(dress.spine_id), {this, &DressInfo::Place});
}

void DressInfo::Place(Ref<Object> figure) {
  figure->SetLocal({});
  figure->SetLocalScale({1.5f, 1.5f, 1.5f});
  figure->SetLayer(Layer::Popup);
  if (Ref<Renderer> renderer = figure->GetBelow<Renderer>(WithHidden)) renderer->order = 1;
  Common::SpineManager::SetSpineShadowColor(figure, spneShadowColor);
  StartTask(WaitSpineActive(figure));
}

Task DressInfo::WaitSpineActive(Ref<Object> figure) {
  co_await Seconds(.1f);
  if (figure) figure->SetActive(true);
}
