#pragma once
// The markup files that ship with the program, for markup.cpp and templates.cpp.
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include "engine/core/internal.h"

namespace engine {
// name: "templates/ui/Window", as it is spelled on disk.
struct MarkupFile {
  std::string name, text;
};

// "templates", "ui/window": letter case does not count.
std::optional<MarkupFile> ReadMarkup(const char* folder, std::string_view path);

bool MarkupExists(const char* folder, std::string_view path);

// The entries of resources/styles.xml and of all files below resources/styles/.
pugi::xml_node StyleSheet();

// Of the style sheet, for the class or its bases.
pugi::xml_node FindStyle(const TypeInfo&, std::string_view name);

// Files may have changed.
void ForgetResources();

// Builds objects and records from one file. First the whole tree is made, then its fields are read, so that they can
// refer to all of it.
class MarkupReader {
 public:
  // file: for messages.
  MarkupReader(std::string file, std::string text);

  // Null when the text is damaged.
  Object* ReadTemplate(std::string name);

  std::vector<Object*> ReadScene();

  // Of the class that the element is named like; null without one.
  void* ReadRecord(const TypeInfo*&);

  static int errors;

 private:
  // field: only this one, from the attribute.
  struct Values {
    Component* component;
    pugi::xml_node node;
    const Field* field;
    pugi::xml_attribute attribute;
  };

  // at: byte in the text.
  void Wrong(std::ptrdiff_t at, const std::string& message);

  void Wrong(const pugi::xml_node&, const std::string& message);

  Object* Build(const pugi::xml_node&, Object* parent, int depth);

  // Of the template that a <use> names.
  Object* CopyOf(const pugi::xml_node&, int depth);

  // known: made by a template, whose parts can be named again.
  void Change(Object*, const pugi::xml_node&, bool known, int depth);

  void ReadAttributes(Object*, const pugi::xml_node&);
  void NoteShortForm(Object*, const pugi::xml_node&, const pugi::xml_attribute&);
  void FillAll();

  void ReadFields(const TypeInfo&, char* object, const pugi::xml_node&, Component*, int depth);
  void ReadText(const ValueType&, void* to, const char* text, Component*, const pugi::xml_node&,
                std::string_view field);
  void ReadReference(const ValueType&, Ref<Entity>&, const std::string& path, Component*, const pugi::xml_node&,
                     std::string_view field);
  void ReadCalls(std::vector<BoundCall>&, std::string_view text, Component*, const pugi::xml_node&);
  Object* At(Component* from, std::string_view path) const;

  std::string file_, text_;
  pugi::xml_document document_;
  std::vector<Object*> tops_;
  std::vector<Values> values_;
  int copied_ = 0;  // objects
  bool tooLarge_ = false;
};
}  // namespace engine
