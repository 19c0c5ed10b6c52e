#include "app/completion_counter.h"
#include "app/manager_base.h"

namespace Utility {
namespace {
class Counters : public ManagerBase<Counters> {};
}  // namespace

Ref<CompletionCounter> CompletionCounter::Create(Callback<void()> complete) {
  Ref<CompletionCounter> counter = new CompletionCounter;
  counter->complete_ = std::move(complete);
  Counters::Instance().After(0, {counter, &CompletionCounter::Decrement});
  return counter;
}

void CompletionCounter::Increment() { ++count_; }

void CompletionCounter::Decrement() {
  if (--count_ != 0) return;
  // Whoever waits on the count may still read it.
  Scenes::loaded.Add({this, [this](const std::string&, LoadMode mode) {
    if (mode == LoadMode::Single) Destroy(*this);
  }});
  std::exchange(complete_, {})();
}
}  // namespace Utility
