#pragma once
#include <mutex>
#include "app/engine.h"

// Runs the framework's tasks on an object that survives every scene. What is committed begins in the next frame, in
// order.
class BriskletMainthreadDispatcher : public Component {
 public:
  FIELDS()
  static Ref<BriskletMainthreadDispatcher> FindOrCreate();

  // From any thread.
  void Commit(Task routine);

  // Each begins when the one before it has ended.
  void Commit(std::vector<Task> routines);

  void Destroy();
  void OnCreate() override;
  void OnUpdate() override;

 private:
  std::vector<Task> coroutines;
  std::mutex lockObj;
};
