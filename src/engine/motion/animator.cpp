#include "engine/motion.h"

namespace engine {
REGISTER(Animator, Component)

Shared<Controller> Controller::Find(std::string_view) { return {}; }
void Animator::Play(std::string_view, int, float) {}
void Animator::Trigger(std::string_view) {}
void Animator::SetBool(std::string_view, bool) {}
bool Animator::GetBool(std::string_view) const { return false; }
StateInfo Animator::State(int) const { return {"", 1, 0}; }
bool Animator::Pending(int) const { return false; }
bool Animator::Finished(int) const { return true; }
bool Animator::HasState(std::string_view, int) const { return false; }
int Animator::Layer(std::string_view) const { return 0; }
std::vector<const Clip*> Animator::Clips() const { return {}; }
const Clip* Animator::FindClip(std::string_view, bool) const { return nullptr; }
const Clip* Animator::Playing(int) const { return nullptr; }
void Animator::AddEvent(std::string_view, float, Callback<void()>) {}
void Animator::ClearEvents(std::string_view) {}
}  // namespace engine
