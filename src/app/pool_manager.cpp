#include "app/pool_manager.h"
#include "app/common_objects.h"

#include <algorithm>

namespace utility {
// Sits on a template and on all its copies: the number of their pool.
class ObjectID : public Component {
 public:
  FIELDS(id)
  int id = -1;
};

static Ref<Object> Place(Ref<Object> copy, Vec3 position, Quat rotation) {
  Pose place = copy->World();
  place.position = position;
  place.rotation = rotation;
  copy->SetWorld(place);
  copy->SetActive(true);
  return copy;
}

Pool::Pool(Ref<Object> prefab, int count, int id, Ref<Object> specialParent)
    : id_(id), prefab_(prefab), root_(Object::Create("Pool_" + prefab->name)) {
  if (specialParent) root_->SetParent(specialParent);
  PrePopulate(count);
}

Ref<Object> Pool::Make() {
  Ref<Object> copy = CommonUtility::LoadPrefab(prefab_, root_);
  copy->GetOrAdd<ObjectID>()->id = id_;
  all_.push_back(copy);
  ++totalCount_;
  return copy;
}

void Pool::PrePopulate(int count) {
  for (int i = 0; i < count; ++i) Unspawn(Make());
}

void Pool::MatchPopulation(int count) { PrePopulate(count - totalCount_); }

Ref<Object> Pool::Spawn(Vec3 position, Quat rotation) {
  Ref<Object> copy;
  while (!copy && !available_.empty()) {
    copy = available_.front();
    available_.pop_front();
  }
  return Place(copy ? copy : Make(), position, rotation);
}

Ref<Object> Pool::SpawnNoPool(Vec3 position, Quat rotation) { return Place(Make(), position, rotation); }

void Pool::Unspawn(Ref<Object> copy) {
  available_.push_back(copy);
  copy->SetActive(false);
}

void Pool::UnspawnAll() {
  for (auto& copy : std::exchange(all_, {})) Destroy(copy);
  available_.clear();
}

void Pool::DeletePool() {
  UnspawnAll();
  Destroy(root_);
}

void Pool::HideInHierarchy(Ref<Object> parent) {
  for (auto& copy : all_)
    if (copy) copy->SetParent(parent);
}

int PoolManager::getPoolId(Ref<Object> object) {
  auto mark = object ? object->Get<ObjectID>() : nullptr;
  return mark ? mark->id : -1;
}

Pool* PoolManager::PoolOf(Ref<Object> prefabOrCopy) {
  auto pool = pools_.find(getPoolId(prefabOrCopy));
  return pool == pools_.end() ? nullptr : &pool->second;
}

bool PoolManager::hasPool(Ref<Object> prefab) { return PoolOf(prefab); }

void PoolManager::AddPool(Ref<Object> prefab, int count, Ref<Object> parent) {
  if (Pool* pool = PoolOf(prefab)) return pool->PrePopulate(count);
  const int id = (*nextId_)++;
  prefab->GetOrAdd<ObjectID>()->id = id;
  pools_.try_emplace(id, prefab, count, id, parent);
}

Ref<Object> PoolManager::Spawn(Ref<Object> prefab, Vec3 position, Quat rotation, int ahead, Ref<Object> parent) {
  if (!prefab) return {};
  if (!hasPool(prefab)) AddPool(prefab, ahead, parent);
  return PoolOf(prefab)->Spawn(position, rotation);
}

void PoolManager::Later(float delay, Callback<void()> action) {
  constexpr float atOnce = .0001f;
  if (delay <= atOnce) return action();
  After(delay, action);
}

void PoolManager::Spawn(Ref<Object> prefab, Vec3 position, Quat rotation, float delay, float unSpawnDelay, int ahead) {
  Later(delay, {this, [=, this] { UnSpawn(unSpawnDelay, Spawn(prefab, position, rotation, ahead)); }});
}

void PoolManager::UnSpawn(Ref<Object> object) {
  if (!object) return;
  if (Pool* pool = PoolOf(object)) return pool->Unspawn(object);
  Destroy(object);
}

void PoolManager::UnSpawn(float delay, Ref<Object> object) {
  Later(delay, {this, [this, object] { UnSpawn(object); }});
}

void PoolManager::UnSpawnAll(Ref<Object> prefab) {
  if (Pool* pool = PoolOf(prefab)) pool->UnspawnAll();
}

void PoolManager::DeletePool(Ref<Object> prefab) {
  Pool* pool = PoolOf(prefab);
  if (!pool) return;
  pool->DeletePool();
  pools_.erase(getPoolId(prefab));
  DestroyNow(prefab->Get<ObjectID>());
}

void PoolManager::SpawnQueue(const Queue& queue, SpawnObject wish) {
  wish.returnObj({});
  if (std::ranges::find(queues_, queue) == queues_.end()) queues_.push_back(queue);
  const auto same = std::ranges::find(*queue, wish.key, &SpawnObject::key);
  if (same == queue->end()) return queue->push_back(std::move(wish));
  *same = std::move(wish);
}

void PoolManager::UnSpawnQueue(const Queue& queue, std::uint32_t key, Ref<Object> served) {
  if (std::erase_if(*queue, [key](const SpawnObject& wish) { return wish.key == key; }) == 0) UnSpawn(served);
}

void PoolManager::UnSpawnQueue(const Queue& queue) { queue->clear(); }

void PoolManager::OnUpdate() {
  for (;;) {
    std::erase_if(queues_, [](const Queue& queue) { return queue->empty(); });
    if (queues_.empty()) return;
    const SpawnObject wish = queues_.front()->front();
    queues_.front()->pop_front();
    wish.returnObj(Spawn(wish.prefab, wish.position, wish.rotation, 1, wish.parentNode));
    wish.onComplete(wish.key);
    if (--untilPause_ > 0) continue;
    untilPause_ = queueSpawnPerFrame;
    return;
  }
}
}  // namespace utility
REGISTER(utility::PoolManager, Component)
REGISTER(utility::ObjectID, Component)
