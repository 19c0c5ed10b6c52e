#include "assetfw/dispatcher.h"

REGISTER(BriskletMainthreadDispatcher, Component)

Ref<BriskletMainthreadDispatcher> BriskletMainthreadDispatcher::FindOrCreate() {
  constexpr const char* name = "BriskletMainthreadDispatcher";
  Ref<Object> carrier = FindObject(name);
  if (!carrier) {
    carrier = Object::Create(name);
    carrier->Persist();
  }
  return carrier->GetOrAdd<BriskletMainthreadDispatcher>();
}

void BriskletMainthreadDispatcher::OnCreate() { Loop::quitting.Add({this, &BriskletMainthreadDispatcher::Destroy}); }

void BriskletMainthreadDispatcher::Commit(Task routine) {
  std::lock_guard lock(lockObj);
  coroutines.push_back(std::move(routine));
}

static Task OneAfterTheOther(std::vector<Task> routines) {
  for (Task& routine : routines) co_await routine;
}

void BriskletMainthreadDispatcher::Commit(std::vector<Task> routines) { Commit(OneAfterTheOther(std::move(routines))); }

void BriskletMainthreadDispatcher::OnUpdate() {
  std::vector<Task> batch;  // what it commits begins in the next frame
  {
    std::lock_guard lock(lockObj);
    batch.swap(coroutines);
  }
  for (Task& routine : batch) StartTask(std::move(routine), "Brisklet");
}

void BriskletMainthreadDispatcher::Destroy() { engine::Destroy(GetObject()); }
