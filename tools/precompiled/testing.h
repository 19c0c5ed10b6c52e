// What nearly every test needs: see ../precompile.cmake.
#include <algorithm>
#include <array>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <numeric>
#include <optional>
#include <ranges>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include <fmt/format.h>
#define GTEST_HAS_PTHREAD 1  // as the package tells the compiler
#include <gtest/gtest.h>
