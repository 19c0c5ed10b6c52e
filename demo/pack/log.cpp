#include "engine/core/log.h"
#include <iostream>
// Until the engine writes its own log.
namespace engine::Log { __attribute__((weak)) void Error(std::string_view text) { std::cerr << text << "\n"; } }
