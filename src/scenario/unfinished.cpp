// Stand-ins for what other screens open, until the help pages are written.
#include "scenario/actor.h"
#include "scenario/adv_info.h"
#include "scenario/mini_tutorial.h"

REGISTER(MiniTutorial, Component)

void MiniTutorial::Initialize(MiniTutorialType, Callback<void()> closed) { closed(); }

REGISTER(AdvInfo, ResettableScriptableObject)

void AdvInfo::Init() { *this = {}; }

REGISTER(AdvEngine::Actor, Component)
