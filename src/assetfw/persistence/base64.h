#pragma once
#include "app/engine.h"

// Base64 for the values of headers.
namespace Brisklet::Base64 {
inline std::string FromBytes(std::string_view bytes) { return engine::Base64(bytes); }

// Texts are UTF-8 already.
inline std::string FromString(std::string_view text) { return FromBytes(text); }

// Without the "=" at its end.
inline std::string Unpadded(std::string text) {
  text.erase(text.find_last_not_of('=') + 1);
  return text;
}
}  // namespace Brisklet::Base64
