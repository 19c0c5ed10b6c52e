#include "park/room/deco_decoration_manager.h"

#include <algorithm>
#include <set>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/room/editor/decoration_popups.h"
#include "park/room/editor/edit_panel.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/room/my_room_ui_manager.h"
#include "park/room/room_panel.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"
#include "shop/shop_buy_item_popup_ui.h"
#include "ui/pop_up_manager.h"

REGISTER(Deco::DecorationManager, Component)

namespace Deco {
using Common::SpineManager;
using EditFlags = MyRoomSceneStateManager;
using State = DecorationData::EnumState;

// ---- records --------------------------------------------------------------------------------------------------------
void DecorationManager::Create(std::int64_t owner) {
  Object::Create("Manager")->Add<DecorationManager>()->createUserId = owner;
  UpdateDecoList();

  Ref<MyRoomUIManager> ui = MyRoomUIManager::instance();
  ui->AddStockBtn->Get<Button>()->clicked.Set([] { StockPopUp(); });
  ui->MoveDecoBtn->Get<Button>()->clicked.Set([] { MoveDeco(); });
  ui->InstallationPutBtn->Get<Button>()->clicked.Set([] { Installation(); });
  ui->InstallationCancelBtn->Get<Button>()->clicked.Set([] { Cancel(); });
  MyRoomUtility::HideGrids();
}

void DecorationManager::OnDestroy() {
  for (auto& record : allRecords) Destroy(record);
}

void DecorationManager::UpdateDecoList() {
  Ref<DecorationManager> room = instance();
  if (!room) return;
  std::map<std::int64_t, DB::Shop*> offers;
  for (DB::Shop& shop : TableManager<DB::Shop>::GetData())
    if (shop.product_type == DECOSHOP_TYPE) offers.try_emplace(shop.product_id, &shop);

  room->decoDataList.clear();
  std::set<std::int64_t> held;
  for (DB::UserDecoration& row : TableManager<DB::UserDecoration>::GetData()) {
    DB::Decoration* master = TableManager<DB::Decoration>::Get(row.decoration_id);
    if (row.user_id != room->createUserId || !master) continue;
    const auto offer = offers.find(master->id);
    room->AddRecord(&row, master, offer != offers.end() ? offer->second : nullptr);
    held.insert(master->id);
  }

  if (room->createUserId != APIManager::UserId()) return;
  for (const auto& [id, shop] : offers) {
    DB::Decoration* master = TableManager<DB::Decoration>::Get(id);
    if (!master || held.contains(id)) continue;
    DB::UserDecoration& row = room->unownedRows.emplace_back();
    row.decoration_id = std::int32_t(id);
    room->AddRecord(&row, master, shop);
  }
}

void DecorationManager::AddRecord(DB::UserDecoration* owned, DB::Decoration* master, DB::Shop* sold) {
  allRecords.push_back(new DecorationData(owned, master, sold));
  decoDataList.push_back(allRecords.back());
}

int DecorationManager::GetDecorationNum(std::int64_t decoration) {
  return int(std::ranges::count_if(instance()->decoDataList, [decoration](Ref<DecorationData> record) {
    return record->decotation->id == decoration && record->IsHad();
  }));
}

// ---- pieces ---------------------------------------------------------------------------------------------------------
namespace {
constexpr float kPixelsPerUnit = 100;
constexpr Vec2 kFloorPictureCorner{-.6f, -.3f};  // the lower left corner of a floor piece's picture, from its place
constexpr Vec3 kWallPictureMiddle{1.028f, 1.002f, 0};
constexpr float kWallPictureCells = 3;  // a wall piece's picture has room for so many, across and up

// Its own, else that of the first table, else none.
TaskOf<Shared<Picture>> LoadPictureOf(std::string name) {
  const std::string folder = "Assets/AssetBundle/Images/Decos/L/DecoL";
  Shared<Picture> picture = co_await AssetBundleManager::LoadPicture(folder + name + ".png");
  if (!picture) picture = co_await AssetBundleManager::LoadPicture(folder + "11001Floor.png");
  co_return picture;
}

void ShowTheme(Ref<DecorationData> record, Shared<Picture> picture) {
  Ref<MyRoomScene> scene = SpineManager::instance()->myRoomScene;
  const bool isPaper = record->SubType() == DecorationData::EnumSubType::PAPER;
  Ref<Image> background = isPaper ? scene->wallBackground : scene->floorBackground;
  Ref<Decoration> theme = background->GetObject().GetOrAdd<Decoration>();
  theme->SetData(record, {}, {});
  DecorationManager::AddCurrentDecoList(theme);
  if (picture) background->picture = picture;
}

// All of the picture takes taps; heroes walk round the cells that it stands on.
void ShapeFloorPiece(Ref<Object> piece, const DB::Decoration& master, Vec2 size) {
  constexpr float margin = .1f;
  Ref<Object> body = piece->GetBelow<Sprite>()->GetObject();
  const Vec2 middle = kFloorPictureCorner + size * .5f;
  body->SetLocalPosition({middle.x, middle.y, 0});
  body->Get<FloorBox>()->size = {size.x, size.y + margin, 0};

  const float columns = float(master.width), rows = float(master.height);
  const Vec3 foot{columns * .34f - .2f, rows * .05f + .15f, 0};  // the middle of its cells
  piece->Child("UnderLine")->SetLocalPosition(foot);
  piece->GetBelow<Obstacle>()->size = {DecorationData::WidthSize * columns + .2f,
                                       DecorationData::HeightSize * rows + .1f, 0};
}

// It fills the lower left cells of its picture, and is in nobody's way.
void ShapeWallPiece(Ref<Object> piece, const DB::Decoration& master, Vec2 size) {
  Ref<Object> body = piece->GetBelow<Sprite>()->GetObject();
  body->SetLocalPosition(kWallPictureMiddle);
  const Vec2 used{size.x / kWallPictureCells * float(master.width), size.y / kWallPictureCells * float(master.height)};
  Ref<FloorBox> box = body->Get<FloorBox>();
  box->size = {used.x, used.y, 0};
  box->centre = {(used.x - size.x) * .5f, (used.y - size.y) * .5f, 0};
  piece->Child("UnderLine")->SetLocalPosition({used.x * .5f, used.y * .5f, 0});
  piece->GetBelow<Obstacle>()->SetEnabled(false);
}

Ref<Decoration> MakePiece(Ref<DecorationData> record, Shared<Picture> picture) {
  constexpr Vec2 sizeWithoutPicture{1.5f, 1.5f};  // it must still be possible to tap it and put it away
  Ref<Object> object = Copy(Templates::Get("Area/Prefabs/DecoBase"), SpineManager::instance()->GetObject());
  object->name = "decorationGo" + std::to_string(object->Id());
  object->GetBelow<Sprite>()->picture = picture;
  const Vec2 size = picture ? picture->size * (1 / kPixelsPerUnit) : sizeWithoutPicture;
  const bool floor = record->CanPlaceFloor();
  if (floor)
    ShapeFloorPiece(object, *record->decotation, size);
  else
    ShapeWallPiece(object, *record->decotation, size);

  Ref<Object> footprint = Copy(Templates::Get("Prefabs/MyRoom/Grid"));
  footprint->name = "DecoGrid";
  footprint->SetActive(false);
  Ref<Decoration> piece = object->Add<Decoration>();
  piece->SetData(record, SpineManager::GetGridInfo(record->userDecoration->x_coordinate, floor),
                 footprint->Get<GridCreater>());
  return piece;
}
}  // namespace

void DecorationManager::PutMyRoomDeco() {
  Ref<DecorationManager> room = instance();
  for (auto& record : room->decoDataList)
    if (record->isPutInRoom() && !GetCurrentDecoration(record->userDecoration->id))
      room->StartTask(room->LoadDecorationGo(record, false));
}

TaskHandle DecorationManager::PutMyRoomDeco(Ref<DecorationData> record) {
  return instance()->StartTask(instance()->LoadDecorationGo(record, true));
}

Task DecorationManager::LoadDecorationGo(Ref<DecorationData> record, bool fromStock) {
  Shared<Picture> picture = co_await LoadPictureOf(record->PrefabName());
  if (record->isThema()) {
    ShowTheme(record, picture);
    if (!fromStock) co_return;
    AudioManager::Play("SE_Deco", "GAME_SE_02MYR_0031_Deco_Put");
    record->SetUpdateState();
    UpdateData();
    co_return;
  }

  Ref<Decoration> piece = MakePiece(record, picture);
  if (fromStock) {
    piece->GetObject().SetActive(false);
    co_await piece->_SetToPoint();
    if (selectedDecoration != piece) {
      // While its picture was on the way the player has chosen another piece, or left the editor.
      DestroyNow(piece->GetObject());
      co_return;
    }
    MoveDeco();
  }
  AddCurrentDecoList(piece);
}

// Under one key only: a piece gets a new one when it is bought, a background with each theme.
void DecorationManager::AddCurrentDecoList(Ref<Decoration> piece) {
  RemoveCurrentDecoList(piece);
  instance()->currentDecoList[piece->decorationData->userDecoration->id] = piece;
}

void DecorationManager::RemoveCurrentDecoList(Ref<Decoration> piece) {
  std::erase_if(instance()->currentDecoList, [piece](const auto& entry) { return entry.second == piece; });
}

void DecorationManager::AddUpdateDecoList(std::int64_t owned) {
  instance()->updateDecoDataList[owned] = GetCurrentDecoration(owned);
}

void DecorationManager::RemoveUpdateDecoList(std::int64_t owned) { instance()->updateDecoDataList.erase(owned); }

Ref<Decoration> DecorationManager::GetCurrentDecoration(std::int64_t owned) {
  const auto& pieces = instance()->currentDecoList;
  const auto found = pieces.find(owned);
  return found != pieces.end() ? found->second : Ref<Decoration>();
}

// ---- saving ---------------------------------------------------------------------------------------------------------
void DecorationManager::UpdateData() {
  for (const auto& [owned, piece] : instance()->currentDecoList) {
    if (!piece->decorationData->isUpdated || !piece->decorationData->IsHad()) continue;
    TaskManager::StartCoroutine(APIManager::Get("decoration/update", {}, {},
                                                {{"id", owned},
                                                 {"status", int(State::PUTON)},
                                                 {"x_coordinate", piece->gridInfo.triangleIndex},
                                                 {"y_coordinate", 0}}));
  }
}

// For pieces that have left the room already. If the server still has them placed they come back: the stock room
// would not offer them.
static Task SendToStock(std::string path, APIManager::Params params) {
  AudioManager::Play("SE_Deco", "GAME_SE_02MYR_0033_Deco_Stoer");
  Answer<> stored;
  co_await APIManager::Get(path, stored, {}, params);
  if (!stored.Given()) DecorationManager::PutMyRoomDeco();
}

Task DecorationManager::BackInStockAll() {
  for (auto& piece : SpineManager::instance()->GetObject().AllBelow<Decoration>()) piece->BackInStockRoom();
  co_await SendToStock("decoration/collect_all", {});
  PopUpManager::CloseAllPopUp();
}

void DecorationManager::BackInStockMyRoomDeco() {
  Ref<Decoration> piece = instance()->selectedDecoration;
  if (!piece) return;
  const std::int64_t owned = piece->decorationData->userDecoration->id;
  piece->BackInStockRoom();
  TaskManager::StartCoroutine(SendToStock("decoration/update", {{"id", owned}, {"status", int(State::STOCK)}}));
  EditTop();
}

// ---- the editor's screens -------------------------------------------------------------------------------------------
namespace {
Ref<EditPanel> Buttons() {
  Ref<MyRoomUIManager> ui = MyRoomUIManager::instance();
  ui->EditCanvas_Right->SetActive(true);
  return ui->EditPanel->Get<EditPanel>();
}

// The buttons that left take 0.1 s, and a quick player is a step further by then.
void ShowStep() { Buttons()->ShowStep(); }

Ref<MyRoomUIOutAnimationController> WaysOut() { return MyRoomUIManager::instance()->MyRoomUIOutAnimationController; }
}  // namespace

void DecorationManager::EditTop() {
  const bool wasPlacing = EditFlags::InMoveDecoMode();
  const bool wasEditing = EditFlags::InEditDecoTopMode() || EditFlags::InEditDecoMode();
  EditFlags::SetEditDecoTopFlag();
  HeaderController::HideHeader();
  HeaderController::HideFooter();
  SpineManager::StopSequencer();
  if (wasPlacing)
    WaysOut()->StartEditCanvasInstallationOutAnimation([] { ShowStep(); });
  else if (wasEditing)
    WaysOut()->StartEditCanvasDecoSelectOutAnimation([] { ShowStep(); });
  else
    ShowStep();
}

void DecorationManager::DecoSelect() {
  if (EditFlags::InEditDecoMode())
    WaysOut()->StartEditCanvasInstallationOutAnimation([] { ShowStep(); });
  else
    WaysOut()->StartEditCanvasEditTopOutAnimation([] { ShowStep(); });
}

void DecorationManager::MoveDeco() {
  Ref<DecorationManager> room = instance();
  if (!room->selectedDecoration || EditFlags::InMoveDecoMode()) return;
  room->StartTask(room->ReadyInstallation());
  EditFlags::SetMoveDecoFlag();
  if (room->selectedDecoration->decorationData->CanPlaceFloor())
    SpineManager::SwitchFloorGrid(true);
  else
    SpineManager::SwitchWallGrid(true);
}

Task DecorationManager::ReadyInstallation() {
  co_await NextFrame();
  if (!EditFlags::InMoveDecoMode()) co_return;
  WaysOut()->StartEditCanvasDecoSelectOutAnimation([] { ShowStep(); });
}

void DecorationManager::ReadyInstallationPurchase() { Buttons()->ShowStep(true); }

// ---- its buttons ----------------------------------------------------------------------------------------------------
void DecorationManager::Installation() {
  Ref<Decoration> piece = instance()->selectedDecoration;
  if (!piece) return;
  const auto put = [piece] {
    EditTop();
    piece->Installation();
  };
  if (piece->decorationData->IsHad())
    put();
  else
    ShopBuyItemPopupUI::OpenFor(piece->decorationData, {piece, put});
}

void DecorationManager::Cancel() { RoomPanel::CancelEditDecoMode(); }

void DecorationManager::StockPopUp() {
  Ref<Decoration> piece = instance()->selectedDecoration;
  if (!piece || !piece->decorationData->isPutInRoom()) return;
  PopUpManager::OpenPopUp<StockDecoPopUp>(PopUpManager::PopUpType::Stock)->Initialized();
}

// ---- drawing order --------------------------------------------------------------------------------------------------
void DecorationManager::StartSequencer() {
  StopSequencer();
  instance()->StartTask(instance()->Sequencer(), "Sequencer");
}

void DecorationManager::StopSequencer() { instance()->StopTasks("Sequencer"); }

Task DecorationManager::Sequencer() {
  constexpr int selectedOrder = 100, wallPieceDrop = 10;
  std::vector<Ref<Decoration>> pieces;
  for (;;) {
    pieces = *Decoration::decorationList;
    std::erase_if(pieces, [](Ref<Decoration> piece) { return piece->decorationData->isThema(); });
    std::ranges::sort(pieces, {}, [](Ref<Decoration> piece) {
      const Vec3 at = piece->GetObject().Position();
      return std::tuple(-at.z, -at.x, piece->Id());
    });
    for (int place = 0; auto& piece : pieces) {
      const int order = piece->decorationData->CanPlaceFloor() ? place : place - wallPieceDrop;
      piece->GetObject().GetBelow<Renderer>(WithHidden)->order = piece == selectedDecoration ? selectedOrder : order;
      ++place;
    }
    co_await NextFrame();
  }
}
}  // namespace Deco
