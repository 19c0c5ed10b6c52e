#pragma once
// Compiled once and read by every file: what nearly all of them need anyway.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/core.h"
