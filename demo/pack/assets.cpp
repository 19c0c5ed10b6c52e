/*
 * Fills one map of assets by path in two passes: rows of pictures.csv are multiplied by the rows
 * of the tables they name, then the files on disk follow. The second pass needs the set of
 * templates collected by the first, and its entries replace equal paths.
 */
#include "pack/assets.h"
#include <filesystem>
#include <set>
#include "pack/picture.h"

namespace pack {
namespace fs = std::filesystem;

Assets Gather(const std::string& demo, const demo::Master& master) {
  Assets out;
  const std::string top = demo + "/assets/";
  auto add = [&](std::string path, Source source) {
    // The key names the picture to be made, so a.svg is listed as a.png while source.file still
    // names the svg.
    if (Drawn(source) && path.ends_with(".svg")) path.replace(path.size() - 3, 3, "png");
    out.insert_or_assign(path, std::move(source));  // a drawing of its own wins over the template: see the order below
  };
  std::set<std::string> templates;
  auto lines = demo::Table::read(top + "pictures.csv");
  for (auto line : lines.all()) {
    std::string path(line.text("path")), file(line.text("template"));
    templates.insert(file);
    for (auto row : master[line.text("table")].all())
      if (auto from = top + Fill(file, row); !Contents(from).empty()) add(Fill(path, row), {from, row});
  }
  for (auto& entry : fs::recursive_directory_iterator(top)) {
    auto path = entry.path().string().substr(top.size());
    auto folder = entry.path().parent_path().filename();
    bool piece = folder == "people" || folder == "bg";  // parts of cards and lessons
    static const std::set<std::string> kinds{".svg", ".prefab", ".asset", ".controller", ".bytes"};
    if (entry.is_regular_file() && !piece && !templates.contains(path) && kinds.contains(entry.path().extension()))
      add(path, {entry.path()});
  }
  return out;
}
}  // namespace pack
