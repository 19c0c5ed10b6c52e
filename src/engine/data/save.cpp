// A sealed record: a line of JSON that names the class, its shape and the check sum of what follows, then the record as
// JSON.
#include "engine/data.h"

namespace engine {
namespace {
struct SealHead {
  std::string type;
  std::uint32_t shape = 0, crc = 0;
  FIELDS(type, shape, crc)
};
REGISTER(SealHead, void)

// Changes with every name, kind and order of a field, nested ones included: whoever changes a record makes older files
// count as absent.
void AddShape(std::uint32_t& sum, const TypeInfo& t, int depth);

void AddShape(std::uint32_t& sum, const ValueType& v, int depth) {
  const char kind[] = {char(v.kind), char(v.kind == Kind::Int || v.kind == Kind::Float ? v.size : 0)};
  sum = Crc32({kind, 2}, sum);
  if (v.element) AddShape(sum, *v.element, depth);
  // A record may hold a list of its own kind.
  if (v.kind == Kind::Record && depth < 8) AddShape(sum, v.type(), depth + 1);
}

void AddShape(std::uint32_t& sum, const TypeInfo& t, int depth) {
  for (auto& f : t.Fields()) {
    sum = Crc32(f.name, sum);
    AddShape(sum, *f.value, depth);
  }
}

std::uint32_t ShapeOf(const TypeInfo& t) {
  std::uint32_t sum = 0;
  AddShape(sum, t, 0);
  return sum;
}
}  // namespace

std::string SealText(const TypeInfo& t, std::string_view content) {
  return Json::Write(SealHead{t.name, ShapeOf(t), Crc32(content)}).append("\n").append(content);
}

std::optional<std::string_view> UnsealText(const TypeInfo& t, std::string_view sealed) {
  const auto end = sealed.find('\n');
  if (end == sealed.npos) return {};
  auto head = Json::Read<SealHead>(sealed.substr(0, end));
  sealed.remove_prefix(end + 1);
  if (!head || head->type != t.name || head->shape != ShapeOf(t) || head->crc != Crc32(sealed)) return {};
  return sealed;
}

std::string SealAny(const TypeInfo& t, const void* record) { return SealText(t, Json::WriteRecord(t, record)); }

bool UnsealAny(const TypeInfo& t, void* to, std::string_view text) {
  auto content = UnsealText(t, text);
  return content && Json::ReadRecord(t, to, *content);
}
}  // namespace engine
