// Texts: damaged bytes, positions in what the game calls characters, lists in a text, Japanese order.
#include <unicode/ucol.h>
#include <unicode/unistr.h>
#include <charconv>
#include "engine/data.h"

namespace engine {
std::string CleanUtf8(std::string_view text) {
  std::string out;
  icu::UnicodeString::fromUTF8({text.data(), std::int32_t(std::min<std::size_t>(text.size(), INT32_MAX))})
      .toUTF8String(out);
  return out;
}

// A character of four bytes counts twice, all others once: positions come from texts and tables that were written that
// way.
static int Units(char c) {
  const auto b = static_cast<unsigned char>(c);
  return b >= 0xF0 ? 2 : (b & 0xC0) != 0x80;
}

int Utf16Length(std::string_view text) {
  int n = 0;
  for (char c : text) n += Units(c);
  return n;
}

// The first character that begins there or later.
static std::size_t ByteAt(std::string_view text, int position) {
  int n = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (const int u = Units(text[i])) {
      if (n >= position) return i;
      n += u;
    }
  }
  return text.size();
}

std::string PartUtf16(std::string_view text, int from, int count) {
  from = std::max(from, 0);
  const std::size_t first = ByteAt(text, from);
  std::size_t last = first;
  const std::int64_t end = std::int64_t(from) + std::max(count, 0);
  for (std::int64_t n = Utf16Length(text.substr(0, first)); last < text.size();) {
    n += Units(text[last]);
    if (n > end) break;
    do ++last;
    while (last < text.size() && !Units(text[last]));
  }
  return std::string(text.substr(first, last - first));
}

int FindUtf16(std::string_view text, std::string_view part, int from) {
  const std::size_t at = text.find(part, ByteAt(text, from));
  return at == text.npos ? -1 : Utf16Length(text.substr(0, at));
}

std::vector<std::string> SplitText(std::string_view text, char separator) {
  std::vector<std::string> parts;
  for (std::size_t from = 0, to = 0; !text.empty() && to != text.npos; from = to + 1)
    parts.emplace_back(text.substr(from, (to = text.find(separator, from)) - from));
  return parts;
}

std::vector<std::int64_t> NumbersIn(std::string_view text) {
  std::vector<std::int64_t> numbers;
  for (const char *at = text.data(), *end = at + text.size(); at != end;) {
    std::int64_t number;
    const auto [next, error] = std::from_chars(at, end, number);
    if (error == std::errc()) numbers.push_back(number);
    at = next == at ? at + 1 : next;
  }
  return numbers;
}

int CompareJapanese(std::string_view a, std::string_view b) {
  // Dear to make, kept for the run.
  static UCollator* order = [] {
    UErrorCode e = U_ZERO_ERROR;
    return ucol_open("ja", &e);
  }();
  UErrorCode e = U_ZERO_ERROR;
  return order ? int(ucol_strcollUTF8(order, a.data(), std::int32_t(a.size()), b.data(), std::int32_t(b.size()), &e))
               : a.compare(b);
}
}  // namespace engine
