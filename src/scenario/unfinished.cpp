// Stand-ins for what other screens open, until the help pages are written.
#include "scenario/mini_tutorial.h"

REGISTER(MiniTutorial, Component)
void MiniTutorial::Initialize(MiniTutorialType, Callback<void()> closed) { closed(); }
