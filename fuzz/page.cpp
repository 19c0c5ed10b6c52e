// Any text as a web page, which is drawn and tapped.
#include "engine/media/page.h"
#include <cairo.h>
using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  static auto* paper = cairo_image_surface_create(CAIRO_FORMAT_RGB24, 480, 300);
  static auto* pen = cairo_create(paper);
  Page page(std::string(data, size), "http://host/web/page");
  for (auto& picture : page.WantedPictures()) page.GivePicture(picture, std::string(data, size));
  page.Draw(pen, 0, 300);
  for (int y = 0; y < 200; y += 20) (void)page.LinkAt({40, y});
  return 0;
}
