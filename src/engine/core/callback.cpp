#include <algorithm>
#include <cstring>
#include "engine/core/internal.h"

namespace engine {
namespace {
// Owner of all callbacks without one.
class Run : public Entity {};

Ref<Entity> thisRun;
}  // namespace

const Ref<Entity>& ThisRun() {
  if (!thisRun) thisRun = new Run;
  return thisRun;
}

// ---- callbacks ----------------------------------------------------------------------------------------------------
CallbackBase::CallbackBase(const CallbackBase& o)
    : owner_(o.owner_), call_(o.call_), closure_(o.closure_), member_{o.member_[0], o.member_[1]} {
  if (closure_) ++closure_->uses;
}

CallbackBase::CallbackBase(CallbackBase&& o) noexcept
    : owner_(o.owner_),
      call_(std::exchange(o.call_, nullptr)),
      closure_(std::exchange(o.closure_, nullptr)),
      member_{o.member_[0], o.member_[1]} {}

CallbackBase& CallbackBase::operator=(CallbackBase o) noexcept {
  std::swap(owner_, o.owner_);
  std::swap(call_, o.call_);
  std::swap(closure_, o.closure_);
  std::swap(member_, o.member_);
  return *this;
}

CallbackBase::~CallbackBase() {
  if (closure_ && --closure_->uses == 0) closure_->free(closure_);
}

bool operator==(const CallbackBase& a, const CallbackBase& b) {
  return !std::memcmp(&a.owner_, &b.owner_, sizeof a.owner_) && a.call_ == b.call_ && a.closure_ == b.closure_ &&
         a.member_[0] == b.member_[0] && a.member_[1] == b.member_[1];
}

// ---- events -------------------------------------------------------------------------------------------------------
namespace {
// Makes and frees the lists of all events, and chains them so that they can be counted.
struct Lists : EventBase {
  struct Link : List {
    Link *newer = nullptr, *older = nullptr;
  };

  static inline Link* newest = nullptr;

  static List* Make() {
    auto* link = new Link;
    link->older = std::exchange(newest, link);
    if (link->older) link->older->newer = link;
    return link;
  }

  static void Release(List* list) {
    if (!list || --list->uses > 0) return;
    auto* link = static_cast<Link*>(list);
    (link->newer ? link->newer->older : newest) = link->older;
    if (link->older) link->older->newer = link->newer;
    delete link;
  }
};
}  // namespace

int Core::ListenerCount() {
  int count = 0;
  for (const Lists::Link* link = Lists::newest; link; link = link->older)
    count += int(std::ranges::count_if(link->calls, [](auto& call) { return bool(call); }));
  return count;
}

// A list that is being sent is never changed: whoever adds or removes gets a new one.
EventBase::Sending::~Sending() { Lists::Release(list); }

void EventBase::Clear() { Lists::Release(std::exchange(list_, nullptr)); }

bool EventBase::Empty() const {
  return bound.calls.empty() &&
         (!list_ || std::none_of(list_->calls.begin(), list_->calls.end(), [](auto& c) { return bool(c); }));
}

std::vector<CallbackBase>& EventBase::OwnCalls() {
  if (!list_) list_ = Lists::Make();
  if (list_->uses > 1) {
    List* own = Lists::Make();
    own->calls = list_->calls;
    --list_->uses;
    list_ = own;
  }
  return list_->calls;
}

void EventBase::AddCall(CallbackBase&& c) {
  if (!c) return;
  auto& calls = OwnCalls();
  // Before it grows: those whose owners have gone.
  if (calls.size() == calls.capacity()) std::erase_if(calls, [](const CallbackBase& x) { return !x; });
  calls.push_back(std::move(c));
}

void EventBase::RemoveCall(const CallbackBase& c) {
  if (!list_) return;
  auto& calls = OwnCalls();
  for (std::size_t i = calls.size(); i--;)
    if (calls[i] == c) {
      calls.erase(calls.begin() + long(i));
      return;
    }
}

void BoundCalls::Run(const Argument& value) const {
  const auto now = calls;  // a call may copy or destroy the object that holds them
  for (auto& c : now)
    if (Entity* target = c.target.Get()) try {
        c.method->call(target, c.method->name, c.argument.given ? c.argument : value);
      } catch (...) {
        ReportException(c.method->name);
      }
}
}  // namespace engine
