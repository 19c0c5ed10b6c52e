#include "park/stage/common_area_unit.h"

#include <algorithm>

#include "park/room/my_room_map_controller.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"
#include "park/stage/stage_constants.h"

REGISTER(Common::CommonAreaUnit, Component)

namespace Common {
namespace {
using State = AnimationState;
namespace Motions = ConstantAnimation;

constexpr std::pair<State, const char*> kMotions[] = {
    {State::Wait, Motions::Wait},     {State::Walk, Motions::Walk},     {State::Talk, Motions::Talk},
    {State::Wave, Motions::Wave},     {State::Unique, Motions::Unique}, {State::Hold, Motions::Hold},
    {State::HoldUp, Motions::HoldUp}, {State::Land, Motions::Land},     {State::Amazed, Motions::Amazed},
    {State::Joy, Motions::Joy},       {State::UpSet, Motions::UpSet},   {State::Nod, Motions::Nod},
    {State::Hit, Motions::Hit},       {State::Work, Motions::Work},
};

constexpr State ServeAnimationStates[] = {State::Wave, State::Talk, State::Wait, State::Unique};
constexpr State ReceiveAnimationStates[] = {State::Wave, State::Wait, State::Talk, State::Unique};

// The cell of the map below the pointer, if it is on a grid.
std::optional<MapIndex> PointedCell() {
  Vec3 point;
  if (!MyRoomUtility::GetHitPoint(Pointer::Position(), point)) return {};
  return MyRoomMapController::IndexAt(point);
}

bool IsFree(MapIndex cell) { return MyRoomMapController::instance()->CanPlaceDecoration(cell, 1, 1, true); }
}  // namespace

void CommonAreaUnit::SetUnitInfo(CommonAreaUnitInfo info, Ref<SpineManager> stage, Ref<RequestPopUp> request,
                                 Ref<RequestResultPopUp> result) {
  UnitInfo = std::move(info);
  spineManager = stage;
  requestPopUp = request;
  requestResultPopUp = result;
  animator = GetObject().GetBelow<Animator>();
  meshRenderer = GetObject().GetBelow<Renderer>();
  prevPos = GetObject().LocalPosition();

  Ref<FloorBox> box = GetObject().Add<FloorBox>();
  box->centre = {ColliderConst::CenterX, ColliderConst::CenterY, ColliderConst::CenterZ};
  box->size = {ColliderConst::SizeX, ColliderConst::SizeY, 0};
  box->trigger = true;
  agent = GetObject().Add<Walker>(false);
  DecideNextAnimation();
}

void CommonAreaUnit::OnDestroy() { Destroy(floor); }

void CommonAreaUnit::SetOrderInLayer(int order) { meshRenderer->order = order; }

// ---- motions --------------------------------------------------------------------------------------------------------
void CommonAreaUnit::PlayAnimationState(State state) {
  const auto* motion = std::ranges::find(kMotions, state, &std::pair<State, const char*>::first);
  if (motion == std::end(kMotions)) return;
  currentAnimName = motion->second;
  const bool goesOn = animator->State().name == currentAnimName && animator->State().time < 1;
  animator->Play(currentAnimName, 0, goesOn ? Animator::keep : 0);
}

void CommonAreaUnit::Begin(State state) {
  AnimationState = state;
  PlayAnimationState(state);
}

bool CommonAreaUnit::FinishAnimatinon() const {
  if (AnimationState == State::Hold || AnimationState == State::HoldUp) return false;
  if (currentAnimName.empty()) return true;  // its very first draw had no motion
  return animator->State().name == currentAnimName && animator->State().time * animator->speed >= 1;
}

void CommonAreaUnit::DecideNextAnimation() {
  Begin(State(Random::LookInt(0, int(State::SearchMiniAdvPartner) + 1)));
  if (AnimationState != State::Walk) return;
  const Vec3 from = GetObject().Position(), goal = GetRandomGoalPoint();
  corners.clear();
  conersCounter = 0;
  Floor::FindPath({from.x, from.z}, {goal.x, goal.z}, agent->radius, corners);
}

void CommonAreaUnit::OnClick(const CommonAreaUnitInfo& info) {
  if (info.UnitType != UnitType::Hero) return;
  Log::Debug("OnClick");
  Begin(State::Wave);
}

void CommonAreaUnit::OnUpdate() {
  if (!spineManager || IsStoppedByPress()) return;
  if (UnitInfo.UnitType == UnitType::Guest) return PlayAnimationState(State::Wait);
  switch (AnimationState) {
    case State::Walk:
      if (!Move()) DecideNextAnimation();
      break;
    case State::GoMiniTalkPartner:
    case State::GoMiniAdvPartner: GoToPartner(); break;
    case State::MiniAdv:
    case State::MiniTalk:
    case State::Hold: break;
    default:
      if (FinishAnimatinon()) DecideNextAnimation();
  }
}

bool CommonAreaUnit::IsStoppedByPress() const {
  if (!Pointer::Held() || !MyRoomUtility::GetSelectedObject(Layer::Spine)) return false;
  const bool hasPartner = AnimationState >= State::SearchMiniAdvPartner && AnimationState <= State::GoMiniAdvPartner;
  return spineManager->PopUpEnabled() || (Pointer::Pressed() && hasPartner);
}

// ---- walking --------------------------------------------------------------------------------------------------------
Vec3 CommonAreaUnit::GetRandomGoalPoint() {
  namespace Limit = ConstantCommonAreaMoveLimit;
  return {Random::LookFloat(Limit::Left, Limit::Right), 0, Random::LookFloat(Limit::Up, Limit::Down)};
}

bool CommonAreaUnit::IsGoal() const {
  constexpr float near = .1f;
  return conersCounter >= corners.size() || Distance(Vec2(GetObject().LocalPosition()), corners.back()) < near;
}

void CommonAreaUnit::Face() {
  const Vec3 place = GetObject().LocalPosition();
  if (place.x == prevPos.x) return;
  GetObject().SetLocalRotation({0, place.x > prevPos.x ? 0.f : 180.f, 0});
  prevPos = place;
}

// One step along its way, at one unit a second; false when it has passed the last corner.
bool CommonAreaUnit::Move() {
  Face();
  if (conersCounter >= corners.size()) return false;
  const Vec3 place = GetObject().LocalPosition(), corner{corners[conersCounter].x, corners[conersCounter].y, 0};
  const float left = Distance(place, corner);
  const bool arrives = left <= Clock::delta;
  GetObject().SetLocalPosition(arrives ? corner : Lerp(place, corner, Clock::delta / left));
  if (arrives) ++conersCounter;
  return conersCounter < corners.size();
}

// ---- talks ----------------------------------------------------------------------------------------------------------
void CommonAreaUnit::GoToPartner() {
  PlayAnimationState(State::Walk);
  if (Move()) return;
  if (!partnerUnit) return DecideNextAnimation();
  const bool inWords = AnimationState == State::GoMiniAdvPartner;
  AnimationState = partnerUnit->AnimationState = inWords ? State::MiniAdv : State::MiniTalk;
  StartTask(inWords ? TextLines() : ServeAnimations());
}

void CommonAreaUnit::EndTalk() {
  DecideNextAnimation();
  if (partnerUnit) partnerUnit->DecideNextAnimation();
}

Task CommonAreaUnit::ServeAnimations() {
  for (std::size_t step = 0; step < std::size(ServeAnimationStates) && partnerUnit; ++step) {
    PlayAnimationState(ServeAnimationStates[step]);
    partnerUnit->PlayAnimationState(ReceiveAnimationStates[step]);
    co_await Until([this] { return !partnerUnit || (FinishAnimatinon() && partnerUnit->FinishAnimatinon()); });
  }
  EndTalk();
}

Task CommonAreaUnit::TextLines() {
  PlayAnimationState(State::Wait);
  for (const MiniAdvInfo& line : std::vector(miniAdvInfos)) co_await ShowText(line);
  EndTalk();
}

Task CommonAreaUnit::ShowText(MiniAdvInfo line) {
  constexpr float letterSeconds = .5f;
  const bool speaks = !line.ServeText.empty();
  Ref<CommonAreaUnit> speaker = speaks ? Ref<CommonAreaUnit>(this) : partnerUnit;
  if (!speaker) co_return;
  Ref<Object> balloon = Copy(Templates::Get("Area/Balloon_Canvas"), speaker->GetObject());
  Finally remove([balloon] { Destroy(balloon); });
  balloon->Get<Canvas>()->camera = spineManager->Camera;
  balloon->SetLocalRotation(speaker->GetObject().Local().rotation.Degrees());  // its letters are never mirrored

  Ref<Object> side = balloon->Child("Balloon/Right");
  side->SetActive(true);
  for (SerifType style : AllOf<SerifType>()) side->Child(ToText(style))->SetActive(style == line.SerifType);
  side->Child("Cmn_VoiceBtn01")->SetActive(line.VoiceEnabled);
  Ref<Text> text = side->Get<Text>("Text");
  text->text = speaks ? line.ServeText : line.ReceiveText;
  for (text->visible = 0; text && text->visible < text->Characters();) {
    co_await RealSeconds(letterSeconds);
    if (text) ++text->visible;
  }
  if (!side) co_return;
  side->Get<Animator>()->Play("Out");
  co_await Until([side] { return !side || side->Get<Animator>()->Finished(); });
}

// ---- in the player's hand -------------------------------------------------------------------------------------------
void CommonAreaUnit::Hold() {
  if (AnimationState != State::Hold) holdUpPrevPos = GetObject().Position();
  Begin(State::Hold);
  SpineManager::SwitchFloorGrid(true);
  Vec3 point;
  if (!MyRoomUtility::GetHitPoint(Pointer::Position(), point)) return;
  GetObject().SetPosition(point);

  if (!floor) {
    floor = Object::Create("Floor");
    Ref<MeshRenderer> marker = floor->Add<MeshRenderer>();
    marker->mesh = MyRoomMapController::instance()->DecorationFloorMesh;
    marker->material = MyRoomMapController::instance()->DecorationFloorMaterial;
    marker->picture = Picture::Find("stage/cell");
  }
  const MapIndex cell = MyRoomMapController::IndexAt(point);
  MyRoomUtility::SetDecorationFloorColor(floor, IsFree(cell));
  floor->SetPosition(MyRoomMapController::PlaceOf({cell.Row, cell.Column, 0}));
}

void CommonAreaUnit::HoldUp() {
  // Asked first: a grid that is switched off is not hit.
  if (const auto cell = PointedCell(); cell && !IsFree(*cell)) GetObject().SetPosition(holdUpPrevPos);
  DecideNextAnimation();
  MyRoomUtility::HideGrids();
  Destroy(std::exchange(floor, {}));
}

bool SpineManager::SearchNearUnit(const CommonAreaUnit& unit) const {
  constexpr float near = 3;
  return std::ranges::any_of(_unitList, [&unit](Ref<MyRoomUnit> other) {
    return other->UnitInfo.UnitId != unit.UnitInfo.UnitId &&
           Distance(other->GetObject().Position(), unit.GetObject().Position()) < near;
  });
}
}  // namespace Common
