// The style sheet: resources/styles.xml. Elements: colour, font, box, material, and styles of components, of which only
// those of texts are read here.
#include "engine/draw/style.h"
#include <algorithm>
#include <cstring>
#include <pugixml.hpp>
#include <unordered_map>
#include "engine/core/resources.h"
#include "engine/data.h"

namespace engine {
namespace {
struct Sheet {
  std::unordered_map<std::string, std::string> palette;
  std::unordered_map<std::string, Style::Font> fonts;
  std::unordered_map<std::string, Style::Frame> frames;
  std::unordered_map<std::string, Style::TextLook> texts;
  std::unordered_map<std::string, Shared<Material>> materials;  // shared by all who ask for the name
};

std::string WithColours(const Sheet& sheet, std::string_view text, int depth = 0) {
  std::string out;
  out.reserve(text.size());
  for (std::size_t i = 0; i < text.size();) {
    if (text[i] == '@' && depth < 4) {
      std::size_t end = i + 1;
      while (end < text.size() && (std::isalnum(static_cast<unsigned char>(text[end])) || text[end] == '-')) ++end;
      auto found = sheet.palette.find(std::string(text.substr(i + 1, end - i - 1)));
      if (found != sheet.palette.end()) {
        out += WithColours(sheet, found->second, depth + 1);
        i = end;
        continue;
      }
    }
    out += text[i++];
  }
  return out;
}

std::vector<std::string> Words(const std::string& text) {
  std::vector<std::string> words;
  for (std::size_t i = 0; (i = text.find_first_not_of(' ', i)) != text.npos;) {
    std::size_t end = std::min(text.find(' ', i), text.size());
    words.push_back(text.substr(i, end - i));
    i = end;
  }
  return words;
}

float NumberOf(const std::vector<std::string>& words, std::size_t i, float otherwise = 0) {
  return i < words.size() ? float(std::atof(words[i].c_str())) : otherwise;
}

std::string WordOf(const std::vector<std::string>& words, std::size_t i, std::string otherwise) {
  return i < words.size() ? words[i] : otherwise;
}

Style::Frame ReadFrame(const Sheet& sheet, const pugi::xml_node& node, const std::string& kind) {
  auto words = [&](const char* attribute) {  // "@*" is the colour of the kind
    std::string text = node.attribute(attribute).value();
    for (std::size_t at; (at = text.find("@*")) != text.npos;) text.replace(at + 1, 1, kind);
    return Words(WithColours(sheet, text));
  };
  Style::Frame frame;
  frame.name = node.attribute("name").value();
  frame.kind = kind;
  frame.radius = node.attribute("radius").as_float(20);
  frame.height = node.attribute("height").as_float();
  frame.gloss = node.attribute("gloss").as_float();
  if (auto fill = words("fill"); !fill.empty()) {
    frame.top = fill.front();
    frame.bottom = fill.back();
  }
  auto border = words("border"), lip = words("lip"), line = words("line"), shadow = words("shadow");
  frame.border = NumberOf(border, 0);
  frame.borderColour = WordOf(border, 1, "#fff");
  frame.lip = NumberOf(lip, 0);
  frame.lipColour = WordOf(lip, 1, "#000");
  frame.line = NumberOf(line, 0);
  frame.lineColour = WordOf(line, 1, "#000");
  frame.inset = NumberOf(line, 2, 6);
  frame.dash = NumberOf(line, 3);
  frame.shadowX = NumberOf(shadow, 0);
  frame.shadowY = NumberOf(shadow, 1);
  frame.blur = NumberOf(shadow, 2);
  frame.shadowColour = WordOf(shadow, 3, "#000");
  frame.shadowOpacity = shadow.empty() ? 0 : NumberOf(shadow, 4, .25f);
  return frame;
}

Colour ColourOf(const Sheet& sheet, const char* text) { return Colour(WithColours(sheet, text).c_str()); }

void ReadNode(Sheet& sheet, const pugi::xml_node& node) {
  const std::string element = node.name(), name = node.attribute("name").value();
  if (element == "font") {
    sheet.fonts[name] = {node.attribute("family").as_string("M PLUS 1"), node.attribute("weight").as_int(400),
                         node.attribute("soft").as_float()};
  } else if (element == "box") {
    auto kinds = Words(node.attribute("kinds").value());
    for (auto& kind : kinds) sheet.frames[name + "." + kind] = ReadFrame(sheet, node, kind);
    if (kinds.empty()) sheet.frames[name] = ReadFrame(sheet, node, "");
  } else if (element == "Text") {
    Style::TextLook look;
    if (auto colour = node.attribute("colour")) look.colour = ColourOf(sheet, colour.value());
    if (auto colour = node.attribute("outlineColour")) look.outlineColour = ColourOf(sheet, colour.value());
    if (auto colour = node.attribute("shadowColour")) look.shadowColour = ColourOf(sheet, colour.value());
    look.outline = node.attribute("outline").as_float();
    Vec2::Parse(node.attribute("shadow").value(), look.shadow);
    sheet.texts[name] = look;
    auto& material = sheet.materials[name];  // a text that is given this material takes on the style
    if (!material) {
      material = new Material;
      material->name = name;
    }
  } else if (element == "material") {
    Shared<Material> material = new Material;
    material->name = name;
    for (auto attribute : node.attributes()) {
      const char* value = attribute.value();
      if (std::strcmp(attribute.name(), "name") == 0) continue;
      if (*value == '#' || *value == '@')
        material->Set(attribute.name(), ColourOf(sheet, value));
      else if (char* end; std::strtof(value, &end), *value && !*end)
        material->Set(attribute.name(), attribute.as_float());
      else if (auto picture = Picture::Find(value))
        material->Set(attribute.name(), picture);
    }
    sheet.materials[name] = material;
  }
}

const Sheet& TheSheet() {
  static Lasting<Sheet> kept;
  static Lasting<bool> read;
  if (*read) return *kept;
  *read = true;
  for (auto node : StyleSheet().children("colour"))
    kept->palette[node.attribute("name").value()] = node.attribute("value").value();
  for (auto node : StyleSheet().children()) ReadNode(*kept, node);
  return *kept;
}

template <class Map>
auto* FindIn(const Map& map, std::string_view name) {
  auto found = map.find(std::string(name));
  return found == map.end() ? nullptr : &found->second;
}
}  // namespace

namespace Style {
const Font& FontOf(std::string_view name) {
  static const Font plain;
  const Sheet& sheet = TheSheet();
  if (auto* font = FindIn(sheet.fonts, name)) return *font;
  static Lasting<std::vector<std::string>> reported;
  if (std::find(reported->begin(), reported->end(), name) == reported->end()) {
    reported->emplace_back(name);
    Log::Error("no font \"" + std::string(name) + "\" in the style sheet");
  }
  auto* body = FindIn(sheet.fonts, "body");
  return body ? *body : plain;
}

const Frame* FrameOf(std::string_view name) { return FindIn(TheSheet().frames, name); }

const TextLook* TextOf(std::string_view name) { return FindIn(TheSheet().texts, name); }

std::string Colours(std::string_view text) { return WithColours(TheSheet(), text); }
}  // namespace Style

Shared<Material> Material::Find(std::string_view name) {
  const Sheet& sheet = TheSheet();
  if (auto* material = FindIn(sheet.materials, name)) return *material;
  return {};
}
}  // namespace engine
