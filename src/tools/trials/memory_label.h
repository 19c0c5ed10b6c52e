#pragma once
#include <string>

// What the program holds in memory, as the trials show it.
std::string MemoryLabel();
