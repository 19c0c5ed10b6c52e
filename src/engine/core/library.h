#pragma once
#include <initializer_list>

namespace engine {
// Opens large system libraries that the program is not linked with, because loading all of them would take most of its
// start. To be called before the first use of one of their functions; from then on they are called as usual (but not by
// pointer, and they give no variables). The names are those after "-l": {"avformat", "avcodec"}. False: the system
// lacks one.
bool OpenLibraries(std::initializer_list<const char*> names);
}  // namespace engine
