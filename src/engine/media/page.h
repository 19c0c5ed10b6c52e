#pragma once
// A page of simple HTML, laid out and drawn without a browser: text, lists, tables, pictures, links. It is laid out 480
// CSS pixels wide and drawn larger, so that its lines break alike on every screen.
#include <memory>
#include <string>
#include <vector>
#include "engine/core/math.h"
typedef struct _cairo cairo_t;

namespace engine {
// An HTML text, laid out; it draws the part that is in view.
class Page {
 public:
  static constexpr int kWidth = 480;
  Page(const std::string& html, std::string url);
  ~Page();

  // False: it is nested so deeply that laying it out would take for ever. It is empty then.
  bool Good() const { return good_; }

  // All lengths in CSS pixels.
  int Height() const;

  // The part below `top`, at the origin.
  void Draw(cairo_t*, double top, double height);

  // Its whole address; "" for none.
  std::string LinkAt(Vec2i);

  // Addresses that it has named since the last time.
  std::vector<std::string> WantedPictures();

  // Lays the page out again.
  void GivePicture(const std::string& address, const std::string& png);

 private:
  struct Body;
  std::unique_ptr<Body> body_;
  bool good_ = false;
};

// "http://h/a/b" and "c" are "http://h/a/c".
std::string JoinUrl(const std::string& base, const std::string& reference);
}  // namespace engine
