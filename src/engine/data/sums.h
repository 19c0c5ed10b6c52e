#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace engine {
// Crc32 of a whole file, read piece by piece. None: it cannot be read.
std::optional<std::uint32_t> SumOfFile(const std::string& path);
}  // namespace engine
