#pragma once
#include <mutex>
#include "app/engine.h"

// Runs the framework's tasks on an object that survives every scene. What is committed begins in the next frame, in order.
class BriskletMainthreadDispatcher : public Component {
 public:
  FIELDS()
  static Ref<BriskletMainthreadDispatcher> FindOrCreate();
  void Commit(Task routine);                           // from any thread
  void Commit(std::vector<Task> routines);             // each begins when the one before it has ended
  void Destroy();
  void OnCreate() override;
  void OnUpdate() override;

 private:
  std::vector<Task> coroutines;
  std::mutex lockObj;
};
