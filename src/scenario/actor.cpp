#include "scenario/actor.h"

#include "app/feature_hooks.h"

void FeatureHooks::MakeActor(Ref<Object> character) { character->GetOrAdd<AdvEngine::Actor>(); }
