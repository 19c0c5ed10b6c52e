#include "app/singleton.h"

namespace SingletonGameObject {
namespace {
constexpr const char* kName = "SingletonObject";
Ref<Object> shared;
}  // namespace

Ref<Object> getObject() {
  if (!shared) shared = FindObject(kName);
  if (!shared) shared = Object::Create(kName);
  return shared;
}

void destroyObject() {
  if (shared) DestroyNow(shared);
}
}  // namespace SingletonGameObject
