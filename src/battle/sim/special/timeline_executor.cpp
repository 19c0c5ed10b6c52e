#include "battle/sim/special/timeline_executor.h"

#include "assets/asset_bundle_manager.h"
#include "ui/screen_shapes.h"

using TimelineUtility::KeyData;
using TimelineUtility::TimelineKeyFrameData;

REGISTER(TimelineUtility::KeyData, void)
REGISTER(TimelineUtility::TimelineKeyFrameData, void)
REGISTER(TimelineUtility::TimelineData, void)
REGISTER(TimelineExecutorBase, Component)

const char* Label(SpecialAttackKeyType type) {
  switch (type) {
    case SpecialAttackKeyType::PREFAB_LOAD: return "Prefab Name, Destroy Time;AnimName";
    case SpecialAttackKeyType::EFFECT: return "Effect Name,FROM/BACK(描画順)";
    case SpecialAttackKeyType::CAMERA_ANIMATION: return "Prefab Name,Time;AnimName";
    case SpecialAttackKeyType::CHARACTER_ANIMATION: return "GameObject Name;To Child GameObject Path,AnimName";
    case SpecialAttackKeyType::GAMEOBJECT_ACTIVE: return "GameObject Name,True/False";
    case SpecialAttackKeyType::SOUND_AISAC: return "Aisac Key,Aisac Gain";
    case SpecialAttackKeyType::CAMERA_SHAKE: return "x;y;time,";
    default: return ",";
  }
}

const char* Label(ScoutEffectKeyType type) {
  switch (type) {
    case ScoutEffectKeyType::PREFAB_LOAD: return "Prefab Name:Sorting Order, Destroy Time;AnimName";
    case ScoutEffectKeyType::GAMEOBJECT_ACTIVE: return "GameObject Name,True/False";
    case ScoutEffectKeyType::SOUND_AISAC: return "Aisac Key,Aisac Gain";
    case ScoutEffectKeyType::CAMERA_SHAKE: return "x;y;time,";
    default: return ",";
  }
}

namespace {
const Clip* ClipNamed(const Animator& animator, const std::string& name) {
  for (const Clip* clip : animator.Clips()) {
    if (clip->name == name) return clip;
  }
  return nullptr;
}

// Brings a new object's animation to where it is elapsedTime seconds after its key.
void StartAnimation(Animator& animator, const std::string& animName, float elapsedTime) {
  if (elapsedTime == 0) {
    if (!animName.empty()) animator.Play(animName, 0, 0);
  } else if (animName.empty()) {
    const StateInfo state = animator.State();
    if (state.length > 0) animator.Play(std::string(state.name), 0, elapsedTime / state.length);
  } else if (const Clip* clip = ClipNamed(animator, animName)) {
    animator.Play(animName, 0, elapsedTime / clip->length);
  }
}
}  // namespace

// ---- playing --------------------------------------------------------------------------------------------------------

void TimelineExecutorBase::Spawn(Timeline timeline, Callback<void()> onFin, Ref<Entity> context, KeyCall key) {
  version = 0;
  coroutinesList.push_back(StartTask(SpawnCoroutine(std::move(timeline), onFin, context, 0, key)));
}

Task TimelineExecutorBase::SpawnCoroutine(Timeline timeline, Callback<void()> onFin, Ref<Entity> context,
                                          float elapsedTime, KeyCall key) {
  bool finished = false;
  for (float now = elapsedTime; now <= timeline.Length;) {
    co_await NextFrame();
    const float before = now;
    now += Clock::delta;
    currentTime = now;

    bool reported = false;
    for (const TimelineKeyFrameData& frame : timeline.GetKeyFrameList()) {
      if (before <= frame.Time && frame.Time < now) reported |= spawn(frame, context, key, 0);
    }
    if (reported && !std::exchange(finished, true)) finish(onFin);
  }
  if (!finished) finish(onFin);
  // Those that still run may belong to the timeline that onFin has begun.
  std::erase_if(coroutinesList, [](TaskHandle& task) { return !task.Running(); });
}

bool TimelineExecutorBase::spawn(const TimelineKeyFrameData& frame, Ref<Entity> context, KeyCall key,
                                 float elapsedTime) {
  Answer<> isFin;
  for (const KeyData& data : frame.GetKeyDataList())
    coroutinesList.push_back(StartTask(spawnEvent(data, context, key, isFin, elapsedTime, version)));
  return isFin.Given();
}

void TimelineExecutorBase::finish(Callback<void()> onFin) {
  cameraReset();
  onFin();
}

Task TimelineExecutorBase::SpawnAtTime(Timeline timeline, Callback<void()> onFin, Ref<Entity> context, float time,
                                       KeyCall key) {
  ++version;
  ResumeAllCorutines();
  co_await Seconds(.1f);

  for (TaskHandle& task : std::exchange(coroutinesList, {})) task.Stop();
  RemoveObjects();

  std::multimap<float, const TimelineKeyFrameData*> past;
  for (const TimelineKeyFrameData& frame : timeline.GetKeyFrameList()) {
    if (frame.Time < time) past.emplace(frame.Time, &frame);
  }
  bool finished = false;
  for (const auto& [due, frame] : past) {
    if (spawn(*frame, context, key, time - due) && !std::exchange(finished, true)) finish(onFin);
  }
  coroutinesList.push_back(StartTask(SpawnCoroutine(timeline, onFin, context, time, key)));
  Clock::scale = 1;
}

void TimelineExecutorBase::RemoveObjects() {
  cameraReset();
  for (const auto& [name, objects] : std::exchange(loadedGoDict, {})) {
    for (Ref<Object> object : objects) Destroy(object);
  }
}

void TimelineExecutorBase::StopAllCorutines() {
  for (TaskHandle& task : coroutinesList) task.Pause();
  Clock::scale = 0;
}

void TimelineExecutorBase::ResumeAllCorutines() {
  for (TaskHandle& task : coroutinesList) task.Resume();
  Clock::scale = 1;
}

// ---- objects --------------------------------------------------------------------------------------------------------

TaskOf<Ref<Object>> TimelineExecutorBase::preloadTemplate(std::string path) {
  if (preloadGoDict.contains(path)) co_return Ref<Object>();
  const Ref<Object> original = co_await AssetBundleManager::LoadObject(path, rootGo);
  if (original) {
    original->SetActive(false);
    preloadGoDict[path] = original;
  }
  co_return original;
}

TaskOf<Ref<Object>> TimelineExecutorBase::makeObject(std::string path, int keyVersion) {
  Ref<Object> object;
  if (auto ready = preloadGoDict.find(path); ready != preloadGoDict.end()) {
    object = Copy(ready->second);
    object->SetActive(true);
  } else {
    object = co_await AssetBundleManager::LoadObject(path, rootGo);
  }
  if (object && keyVersion != version) {
    DestroyNow(object);
    co_return Ref<Object>();
  }
  co_return object;
}

void TimelineExecutorBase::onCreateNewGo(Ref<Object> object) {
  forgetDestroyed();
  object->name = object->name.substr(0, object->name.find("(Clone)"));
  loadedGoDict[object->name].push_back(object);
}

void TimelineExecutorBase::forgetDestroyed() {
  for (auto& [name, objects] : loadedGoDict) std::erase_if(objects, [](Ref<Object> object) { return !object; });
  std::erase_if(loadedGoDict, [](const auto& entry) { return entry.second.empty(); });
}

Task TimelineExecutorBase::loadPrefab(std::string path, float destroyTime, std::string animName, float elapsedTime,
                                      int keyVersion, Callback<void(Ref<Object>)> onLoadPrefabFin) {
  const Ref<Object> object = co_await makeObject(path, keyVersion);
  if (!object) co_return;
  // The object's own animator, before the handlers put figures below it.
  Ref<Animator> animator = object->GetBelow<Animator>();
  onLoadPrefabFin(object);
  onCreateNewGo(object);
  if (!animator) animator = object->GetBelow<Animator>();
  if (animator) StartAnimation(*animator, animName, elapsedTime);

  constexpr float kStays = .001f;
  if (destroyTime <= kStays) co_return;
  for (float life = elapsedTime; life < destroyTime; life += Clock::delta) co_await NextFrame();
  if (object) DestroyNow(object);
  forgetDestroyed();
}

void TimelineExecutorBase::playCharacterAnimation(const std::string& name, const std::string& childPath,
                                                  const std::string& animName, float elapsedTime) {
  const auto named = loadedGoDict.find(name);
  if (named == loadedGoDict.end()) return;
  for (Ref<Object> object : named->second) {
    if (object && !childPath.empty()) object = object->Child(childPath);
    const Ref<Animator> animator = object ? object->GetBelow<Animator>() : Ref<Animator>();
    if (const Clip* clip = animator ? animator->FindClip(animName, true) : nullptr)
      animator->Play(clip->name, 0, elapsedTime / clip->length);
  }
}

void TimelineExecutorBase::setGameObjectActive(const std::string& name, bool active) {
  const auto named = loadedGoDict.find(name);
  if (named == loadedGoDict.end()) return;
  for (Ref<Object> object : std::vector(named->second)) {
    if (object) object->SetActive(active);
  }
}

// ---- the camera -----------------------------------------------------------------------------------------------------

Ref<Object> TimelineExecutorBase::cameraRig() const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  Ref<Object> rig = &camera->GetObject();
  while (rig->Parent() && rig->Parent() != rootGo) rig = rig->Parent();
  return rig;
}

Task TimelineExecutorBase::playCameraAnimation(std::string path, float moveTime, std::string animName,
                                               float elapsedTime, int keyVersion) {
  const Ref<Object> holder = co_await makeObject(path, keyVersion);
  if (!holder) co_return;
  onCreateNewGo(holder);
  if (const Ref<Object> rig = cameraRig()) rig->SetParent(holder);
  holder->SetActive(false);
  holder->SetActive(true);
  setCameraAnimSpeed(holder, moveTime, animName, elapsedTime);
}

void TimelineExecutorBase::setCameraAnimSpeed(Ref<Object> cameraAnimGo, float moveTime, const std::string& animName,
                                              float elapsedTime) {
  const Ref<Animator> animator = cameraAnimGo->GetBelow<Animator>();
  if (!animator || animator->Clips().empty()) return;
  const Clip* clip = animName.empty() ? animator->Clips().front() : ClipNamed(*animator, animName);
  if (!clip) return;
  if (moveTime > 0) animator->speed = clip->length / moveTime;
  animator->Play(clip->name, 0, moveTime > 0 ? elapsedTime / moveTime : 1);
}

void TimelineExecutorBase::cameraReset() {
  const Ref<Object> rig = cameraRig();
  if (!rig || rig->Get<Camera>() == Camera::Main()) return;
  Object& camera = Camera::Main()->GetObject();
  camera.SetParent({}, Keep::Local);
  camera.SetLocalScale({1, 1, 1});
  Destroy(rig);
  if (auto fitter = camera.Get<AutoResizeCamera>()) fitter->ForceUpdate();
}
