// Any bytes as a bundle, and any files in a sound one: every entry is listed and read as what its name promises.
//
// An input that begins with "PK" is the bundle itself. Any other is packed into one first, so that its sums fit: a line
// "== NAME" begins a file.
#include <unistd.h>
#include "engine/data.h"
using namespace engine;

namespace {
std::string Packed(std::string_view text) {
  constexpr std::string_view mark = "== ";
  Pairs files;
  while (!text.empty()) {
    const auto end = std::min(text.find('\n'), text.size());
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.starts_with(mark))
      files.emplace_back(line.substr(mark.size()), "");
    else if (!files.empty())
      files.back().second.append(line).append("\n");
  }
  return PackBundle(files);
}
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  static const std::string file = "/tmp/funfair-fuzz-bundle-" + std::to_string(getpid());
  const std::string_view input(data, size);
  WriteFile(file, input.starts_with("PK") ? std::string(input) : Packed(input), FileAccess::Private, false);
  if (auto bundle = Bundle::Open(file))
    for (auto& name : bundle->Names()) {
      (void)bundle->Bytes(name);
      if (auto* sign = dynamic_cast<TemplateAsset*>(bundle->LoadAny(name).Get())) (void)Copy(sign->root);
    }
  Loop::Reset();
  unlink(file.c_str());
  (void)Gunzip(input);  // the other packed thing that comes from outside
  return 0;
}
