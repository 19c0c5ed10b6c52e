#include "app/pool_manager.h"

namespace utility {
// Sits on a template and on all its copies: the number of their pool.
class ObjectID : public Component {
 public:
  FIELDS(id)
  int id = -1;
};

PoolManager::Pool* PoolManager::PoolOf(Ref<Object> object) {
  auto mark = object ? object->Get<ObjectID>() : nullptr;
  auto pool = mark ? pools_.find(mark->id) : pools_.end();
  return pool == pools_.end() ? nullptr : &pool->second;
}

bool PoolManager::hasPool(Ref<Object> prefab) { return PoolOf(prefab); }

Ref<Object> PoolManager::Make(Pool& pool, int id) {
  Ref<Object> copy = Copy(pool.prefab, pool.root, Keep::Nothing);
  copy->GetOrAdd<ObjectID>()->id = id;
  pool.all.push_back(copy);
  return copy;
}

void PoolManager::AddPool(Ref<Object> prefab, int count, Ref<Object> parent) {
  Pool* pool = PoolOf(prefab);
  if (!pool) {
    pool = &pools_[*nextId_];
    pool->prefab = prefab;
    pool->root = Object::Create("Pool_" + prefab->name);
    if (parent) pool->root->SetParent(parent);
    prefab->GetOrAdd<ObjectID>()->id = (*nextId_)++;
  }
  int id = prefab->Get<ObjectID>()->id;
  for (int i = 0; i < count; ++i) {
    Ref<Object> copy = Make(*pool, id);
    copy->SetActive(false);
    pool->available.push_back(copy);
  }
}

Ref<Object> PoolManager::Spawn(Ref<Object> prefab, Vec3 position, Quat rotation, int ahead, Ref<Object> parent) {
  if (!prefab) return {};
  if (!hasPool(prefab)) AddPool(prefab, ahead, parent);
  Pool& pool = *PoolOf(prefab);
  Ref<Object> copy;
  while (!copy && !pool.available.empty()) {
    copy = pool.available.front();
    pool.available.pop_front();
  }
  if (!copy) copy = Make(pool, prefab->Get<ObjectID>()->id);
  Pose place = copy->World();
  place.position = position;
  place.rotation = rotation;
  copy->SetWorld(place);
  copy->SetActive(true);
  return copy;
}

void PoolManager::UnSpawn(Ref<Object> object) {
  if (!object) return;
  if (Pool* pool = PoolOf(object)) {
    pool->available.push_back(object);
    object->SetActive(false);
  } else {
    Destroy(object);
  }
}

void PoolManager::UnSpawn(float delay, Ref<Object> object) {
  constexpr float atOnce = .0001f;
  if (delay > atOnce)
    After(delay, {this, [this, object] { UnSpawn(object); }});
  else
    UnSpawn(object);
}

void PoolManager::UnSpawnAll(Ref<Object> prefab) {
  Pool* pool = PoolOf(prefab);
  if (!pool) return;
  for (auto& copy : std::exchange(pool->all, {})) Destroy(copy);
  pool->available.clear();
}

void PoolManager::DeletePool(Ref<Object> prefab) {
  Pool* pool = PoolOf(prefab);
  if (!pool) return;
  UnSpawnAll(prefab);
  Destroy(pool->root);
  auto mark = prefab->Get<ObjectID>();
  pools_.erase(mark->id);
  DestroyNow(mark);
}
}  // namespace utility
REGISTER(utility::PoolManager, Component)
REGISTER(utility::ObjectID, Component)
