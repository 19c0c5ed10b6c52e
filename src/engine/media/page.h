#pragma once
// A page of simple HTML, laid out and drawn without a browser: text, lists, tables, pictures, links. It is laid out 480 CSS pixels wide
// and drawn larger, so that its lines break alike on every screen.
#include <memory>
#include <string>
#include <vector>
#include "engine/core/math.h"
typedef struct _cairo cairo_t;

namespace engine {
class Page {
 public:
  static constexpr int kWidth = 480;
  Page(const std::string& html, std::string url);
  ~Page();
  int Height() const;                                        // all lengths in CSS pixels
  void Draw(cairo_t*, double top, double height);               // the part below `top`, at the origin
  std::string LinkAt(Vec2i);                                 // its whole address; "" for none
  std::vector<std::string> WantedPictures();                 // addresses that it has named since the last time
  void GivePicture(const std::string& address, const std::string& png);      // lays the page out again
 private:
  struct Body; std::unique_ptr<Body> body_;
};
std::string JoinUrl(const std::string& base, const std::string& reference);  // "http://h/a/b" and "c" are "http://h/a/c"
}  // namespace engine
