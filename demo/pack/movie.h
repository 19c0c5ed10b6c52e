#pragma once
#include <string>

namespace pack {
// The opening movie of the stills and lines in demo/movie.txt. Returns its file in the cache folder; its sound is a cue
// of its own.
std::string Movie(const std::string& demo, const std::string& cache);
}  // namespace pack
