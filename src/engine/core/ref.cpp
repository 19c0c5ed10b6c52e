// Handles: a table of slots, each with a generation that grows when its entity is made and when it is destroyed.
#include <algorithm>
#include "engine/core/internal.h"

namespace engine {
namespace {
EntitySlot none{nullptr, 1, 0};  // before the first entity
std::uint32_t slotCount = 0, slotCapacity = 0, firstFree = 0;

std::uint32_t NewSlot() {
  if (firstFree) {
    const std::uint32_t slot = firstFree;
    firstFree = entitySlots[slot].nextFree;
    return slot;
  }
  if (slotCount + 1 >= slotCapacity) {
    const std::uint32_t capacity = slotCapacity ? slotCapacity * 2 : 1024;
    auto* slots = new EntitySlot[capacity]();
    std::copy(entitySlots, entitySlots + slotCount + 1, slots);
    if (slotCapacity) delete[] entitySlots;
    entitySlots = slots;
    slotCapacity = capacity;
  }
  return ++slotCount;
}
}  // namespace

EntitySlot* entitySlots = &none;

// where: a text, or what the compiler calls the function, which ends with "[T = engine::Text]".
void ThrowNone(const char* where) {
  const std::string_view place = where;
  throw NoneError(place.find("T = ") == place.npos ? std::string(where) + " was used"
                                                   : "a reference to " + SimpleName(where) + " that is none was used");
}

Entity::Entity(Sort sort) : slot_(NewSlot()), sort_(sort) {
  static std::uint32_t ids = 0;
  id_ = ++ids;
  generation_ = ++entitySlots[slot_].generation;
  entitySlots[slot_].entity = this;
}

Entity::~Entity() { Core::Forget(this); }

void Core::Forget(Entity* e) {
  if (!e->Alive()) return;
  EntitySlot& slot = entitySlots[e->slot_];
  slot.entity = nullptr;
  ++slot.generation;
  slot.nextFree = firstFree;
  firstFree = e->slot_;
}

void Core::DestroyAllEntities() {
  for (std::uint32_t i = 1; i <= slotCount; ++i)
    if (Entity* e = entitySlots[i].entity) DestroyNow(*e);
}

int Core::EntityCount() {
  return int(std::count_if(entitySlots, entitySlots + slotCount + 1, [](auto& slot) { return slot.entity; }));
}

// ---- state of classes ---------------------------------------------------------------------------------------------
static LastingBase* lastings = nullptr;

void LastingBase::Keep(void* made, void (*destroy)(void*)) {
  value = made;
  free = destroy;
  next = lastings;
  lastings = this;
}

void Core::ForgetLastings() {
  // Destructors may use others, which are then made anew.
  for (int turn = 0; turn < 10 && lastings; ++turn)
    for (LastingBase *l = std::exchange(lastings, nullptr), *next; l; l = next) {
      next = l->next;
      l->free(std::exchange(l->value, nullptr));
    }
}
}  // namespace engine
