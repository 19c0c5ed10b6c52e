#include "engine/data/record_markup.h"

#include <sstream>

#include "engine/core/resources.h"

namespace engine {
namespace {
bool HasText(const ValueType& type) {
  return type.kind != Kind::Reference && type.kind != Kind::Calls && type.kind != Kind::Pointer;
}

void WriteFields(const TypeInfo& type, const void* record, pugi::xml_node node);

void WriteElement(const ValueType& type, const void* value, pugi::xml_node node) {
  if (type.kind == Kind::Record) return WriteFields(type.type(), value, node);
  node.text() = PrintValue(type, value).c_str();
}

// Plain values are attributes; a record is an element, and so is each entry of a list.
void WriteFields(const TypeInfo& type, const void* record, pugi::xml_node node) {
  for (const Field& field : type.Fields()) {
    const std::string name(field.name);
    const ValueType& kind = *field.value;
    void* value = const_cast<char*>(static_cast<const char*>(record)) + field.offset;
    if (kind.kind == Kind::List) {
      if (!HasText(*kind.element)) continue;
      for (std::size_t i = 0; i < kind.list->size(value); ++i)
        WriteElement(*kind.element, kind.list->at(value, i), node.append_child(name.c_str()));
    } else if (kind.kind == Kind::Record) {
      WriteElement(kind, value, node.append_child(name.c_str()));
    } else if (HasText(kind)) {
      node.append_attribute(name.c_str()) = PrintValue(kind, value).c_str();
    }
  }
}
}  // namespace

std::string WriteRecordMarkup(const TypeInfo& type, const void* record) {
  pugi::xml_document document;
  WriteFields(type, record, document.append_child(type.name.c_str()));
  std::ostringstream text;
  document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
  return text.str();
}

bool ReadRecordMarkup(const TypeInfo& type, void* record, const std::string& file, std::string text) {
  const int errorsBefore = MarkupReader::errors;
  const TypeInfo* found = nullptr;
  void* read = MarkupReader(file, std::move(text)).ReadRecord(found);
  if (!read) return false;
  const bool good = found == &type && MarkupReader::errors == errorsBefore;
  if (good) CopyFields(type, record, read);
  found->destroy(read);
  return good;
}
}  // namespace engine
