#include "app/engine.h"

int main() { Loop::Step(0); }
