// Any text as JSON: into a record with every kind of field, into a value, and back.
#include "engine/data.h"
using namespace engine;

struct Leaf {
  std::int64_t id = 0;
  std::string name;
  FIELDS(id, name)
};

struct Tree {
  bool a = false;
  std::int32_t b = 0;
  std::uint64_t c = 0;
  float d = 0;
  double e = 0;
  std::string f;
  DateTime g;
  Leaf h;
  std::vector<Tree> i;
  std::vector<std::string> j;
  std::vector<std::int16_t> k;
  std::optional<std::int32_t> l;
  FIELDS(a, b, c, d, e, f, g, h, i, j, k, l)
};
REGISTER(Leaf, void)
REGISTER(Tree, void)

static void Visit(const Json::Value& v) {
  (void)v.Integer();
  (void)v.Number();
  (void)v.Flag();
  (void)v.Text();
  for (auto& [key, value] : v.Members()) {
    (void)v.At(key);
    Visit(value);
  }
  for (auto& item : v.Items()) Visit(item);
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  const std::string_view text(data, size);
  if (auto v = Json::Parse(text)) Visit(*v);
  (void)Json::ReadList<std::int32_t>(text);
  if (auto tree = Json::Read<Tree>(text)) {  // what was read once reads the same for ever
    const std::string once = Json::Write(*tree);
    auto again = Json::Read<Tree>(once);
    if (!again || Json::Write(*again) != once) __builtin_trap();
  }
  return 0;
}
