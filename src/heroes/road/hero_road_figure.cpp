// The hero on the board: how it is loaded, walks and reacts.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "decks/hero_cloth_data_manager.h"
#include "heroes/road/hero_road_grid_ui.h"
#include "heroes/road/hero_road_panel.h"
#include "net/find_rows.h"
#include "net/records/cards.h"
#include "net/table_manager.h"

using Common::ActionState;

namespace {
struct Reaction {
  ActionState action;
  int weight;
  const char* motion;
};

constexpr Reaction ActionStateRate[] = {{ActionState::Joy, 2500, "joy"},
                                        {ActionState::Unique, 2500, "unique"},
                                        {ActionState::Amazed, 2500, "amazed"},
                                        {ActionState::UpSet, 2500, "upset"}};
constexpr int kAllWeights = 10000;
constexpr Vec3 kPlaceInStudio{0, .8f, 0};

const DB::Dress* UniformOf(std::int64_t hero) {
  return FindRow<DB::Dress>([&](auto& dress) {
    return dress.hero_id == hero && dress.type == int(HeroClothDataManager::ClothType::UNIFORM);
  });
}
}  // namespace

// ---- loading --------------------------------------------------------------------------------------------------------
void HeroRoadPanel::InitHeroCharacter() {
  heroCharacterCamera = Copy(Templates::Get("Prefabs/Hero/HeroRoad/Studio"))->GetBelow<Camera>();

  // As many pixels as the image covers on the screen, or the hero is blurred in a large window.
  Ref<Rect> image = HeroImage->Get<Rect>();
  const float sharpness = std::max(1.f, float(Screen::Size().x) / GetObject().GetAbove<CanvasScaler>()->reference.x);
  const Vec2 pixels = image->Size() * sharpness;
  const Shared<Target> heroTexture = new Target({int(pixels.x), int(pixels.y)});
  heroCharacterCamera->target = heroTexture;
  HeroImage->texture = heroTexture;
}

Task HeroRoadPanel::initializeHero() {
  if (heroCharacterObject) DestroyNow(heroCharacterObject);
  if (!userCardDB || !cardDB) {
    Log::Error(" *** DB取得エラー *** ");
    co_return;
  }
  co_await coroutine_HeroCharacterSpineDataSetting(cardDB);
}

Task HeroRoadPanel::coroutine_HeroCharacterSpineDataSetting(const DB::Card* card) {
  if (const DB::Dress* uniform = UniformOf(card->unit_id))
    AssetBundleManager::GetMyRoomSpine(uniform->spine_id, heroCharacterCamera->GetObject().Parent(),
                                       {this, [this, id = card->id](Ref<Object> figure) { OnHeroLoaded(figure, id); }});
  co_await NextFrame();
}

void HeroRoadPanel::OnHeroLoaded(Ref<Object> figure, std::int64_t card) {
  const bool wanted = !heroCharacterObject && cardDB && cardDB->id == card;
  if (!wanted) return DestroyNow(figure);

  heroCharacterObject = figure;
  figure->name = std::to_string(card);
  figure->layer = Layer::Spine;
  figure->SetLocalPosition(kPlaceInStudio);
  figure->SetLocalScale(characterScale);
  if (Ref<Figure> drawing = figure->GetBelow<Figure>()) drawing->SetColour("shadow", {0, 0, 0, 0});
  animator = figure->GetBelow<Animator>();
  if (animator) {
    SetAnimationData();
    animator->Play("normal");
  }

  Ref<HeroRoadGridUI> square = SquareView(CardDataManager::instance().GetHeroRoadIndex(UserCardID));
  const float x = square ? square->GetObject().LocalPosition().x : gridStartPos.x;
  Object& image = HeroImage->GetObject();
  image.SetParent(GridRootGo, Keep::Nothing);
  image.SetLocalPosition({x, heroImagePos.y, heroImagePos.z});
  image.SetActive(true);
}

// For figures that listen to the ends of their motions.
void HeroRoadPanel::SetAnimationData() {
  Ref<Object> figure = animator->GetObject();
  for (const Clip* clip : animator->Clips()) {
    if (clip->loop) continue;
    animator->AddEvent(clip->name, 0, {figure, [figure] { figure->Call("OnFirstFrame"); }});
    animator->AddEvent(clip->name, clip->length, {figure, [figure] { figure->Call("OnLastFrame"); }});
  }
}

// ---- walking --------------------------------------------------------------------------------------------------------
Task HeroRoadPanel::MoveHeroToGrid(int gridIndex) {
  if (!heroCharacterObject) co_return;
  heroMoveEnumerator.Stop();
  charRunFlg = false;
  Ref<HeroRoadGridUI> square = SquareView(gridIndex);
  if (!square) co_return;
  heroMoveEnumerator = StartTask(heroMove(square->GetObject().LocalPosition()));
  co_await Until([this] { return !heroMoveEnumerator.Running(); });
}

Task HeroRoadPanel::heroMove(Vec3 targetPos) {
  if (!animator) {
    Log::Error(" *** animator error *** ");
    co_return;
  }
  charRunFlg = true;
  animator->Play("walk");
  AudioManager::Play("SE_Common", "SE_Road_Move");

  Ref<Object> image = HeroImage->GetObject();
  const float start = image->LocalPosition().x;
  const float way = targetPos.x - start;
  const float seconds = std::abs(way) / (heroMoveSpeed * debug_move_speed);
  image->SetLocalRotation({0, way > 0 ? 0.f : 180.f, 0});
  for (float elapsed = 0; elapsed < seconds;) {
    elapsed += Clock::delta;
    image->SetLocalPosition({start + way * std::min(elapsed / seconds, 1.f), heroImagePos.y, heroImagePos.z});
    co_await NextFrame();
  }

  charRunFlg = false;
  animator->Play("joy");
  AudioManager::Play("SE_Common", "Stop_SE");
}

// ---- at rest --------------------------------------------------------------------------------------------------------
void HeroRoadPanel::SetSDChangeAnimation() {
  if (Ref<Button> area = imageSD ? imageSD->Get<Button>("TouchArea") : nullptr)
    area->clicked.Set({this, &HeroRoadPanel::PlayerAnimation});
}

void HeroRoadPanel::PlayerAnimation() {
  if (!TakesTaps() || !animator) return;
  const Reaction* reaction = std::ranges::find(ActionStateRate, GetStateLottely(), &Reaction::action);
  animator->Play(reaction != std::end(ActionStateRate) ? reaction->motion : "normal");
}

ActionState HeroRoadPanel::GetStateLottely() const {
  int roll = Random::LookInt(1, kAllWeights);
  for (const Reaction& reaction : ActionStateRate) {
    if (roll < reaction.weight) return reaction.action;
    roll -= reaction.weight;
  }
  return ActionState::Wait;
}

void HeroRoadPanel::DoUpdate() {
  if (animator && !charRunFlg && animator->State().time >= 1) animator->Play("normal");
}
