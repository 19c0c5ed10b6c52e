// Shows a page of the game's server over everything else. It keeps one picture of the part that is seen, and draws it
// anew when it has moved.
#include <cairo.h>
#include <algorithm>
#include <cmath>
#include "engine/data.h"
#include "engine/data/addresses.h"
#include "engine/media.h"
#include "engine/media/page.h"
#include "engine/phone.h"
#include "engine/ui.h"
#include "engine/ui/finger_scale.h"
#include "engine/ui/input.h"

namespace engine {
REGISTER(WebView, Component)

namespace {
constexpr std::size_t kLargestPage = 1 << 20;
constexpr float kTap = 10;    // that a finger may move in a tap, times FingerScale
constexpr int kOrder = 1000;  // above all other canvases

std::string Escaped(const std::string& text) {
  std::string safe;
  for (char c : text) {
    if (c == '&' || c == '<' || c == '>' || c == '"')
      safe += "&#" + std::to_string(int(c)) + ";";
    else
      safe += c;
  }
  return safe;
}
}  // namespace

struct WebView::State {
  struct Asked {
    std::string address;
    Transfer transfer;
  };

  std::string url, home;  // home: server of the first page, the only one that gets the headers
  Pairs headers;
  Transfer loading;
  std::vector<Asked> pictures;
  std::unique_ptr<Page> page;
  bool waiting = false, visible = false, stale = true;  // stale: what is shown is not the page's present look
  int left = 0, top = 0, right = 0, bottom = 0;
  Vec2i size;                          // of the view in pixels
  float at = 0, speed = 0, moved = 0;  // pixels above the view; pixels a frame at 60 a second
  bool held = false;
  Vec2 finger;  // where it was in the last frame
  Ref<Object> canvas;
  Ref<Rect> rect;
  Ref<RawImage> image;

  float Scale() const { return float(size.x) / Page::kWidth; }

  void Show(const std::string& html) {
    waiting = false;
    page = std::make_unique<Page>(html, url);
    pictures.clear();
    at = speed = 0;
    stale = true;
  }

  void ShowFailure() {
    Show("<body><center><p>ページを読み込めませんでした</p><p><a href=\"" + Escaped(url) +
         "\">もう一度</a></p></center></body>");
  }

  Transfer Fetch(const std::string& address) {
    return Http::Send({.url = address, .headers = Http::Origin(address) == home ? headers : Pairs(), .timeout = 30});
  }

  void Receive();
  void Fit(WebView&);
  void Scroll();
  void Draw();
  void DrawBar(cairo_t*) const;
};

WebView::State& WebView::Own() {
  if (!state_) state_ = new State;
  return *state_;
}

WebView::~WebView() { delete state_; }

void WebView::SetHeader(std::string name, std::string value) {
  Own().headers.emplace_back(std::move(name), std::move(value));
}

void WebView::SetMargins(int left, int top, int right, int bottom) {
  auto& s = Own();
  s.left = left;
  s.top = top;
  s.right = right;
  s.bottom = bottom;
}

void WebView::SetVisible(bool on) { Own().visible = on; }

void WebView::Load(std::string url) {
  auto& s = Own();
  if (s.home.empty()) s.home = Http::Origin(url);
  s.url = std::move(url);
  if (s.url.starts_with("file://")) {  // for who writes pages
    const auto html = ReadFile(s.url.substr(7));
    if (html)
      s.Show(*html);
    else
      s.ShowFailure();
    return;
  }
  if (!s.page) s.Show("");     // the colour of a page, until it comes
  s.loading = s.Fetch(s.url);  // drops an earlier page that is still under way
  s.waiting = true;
}

void WebView::State::Receive() {
  if (waiting && loading.Done()) {
    std::string wrong = loading.Error();
    if (wrong.empty() && loading.Status() != 200) wrong = "status " + std::to_string(loading.Status());
    if (wrong.empty() && loading.Body().size() > kLargestPage) wrong = "too long";
    if (wrong.empty()) {
      Show(loading.Body());
      if (!page->Good()) wrong = "nested too deeply";
    }
    if (!wrong.empty()) {
      Log::Error("page " + Http::Shortened(url) + ": " + wrong);
      ShowFailure();
    }
    loading = {};
  }
  if (!page) return;
  for (auto& address : page->WantedPictures())
    if (Http::Origin(address) == home && address.starts_with("http")) pictures.push_back({address, Fetch(address)});
  for (auto& picture : pictures) {
    if (!picture.transfer.Done()) continue;
    if (picture.transfer.Status() == 200) page->GivePicture(picture.address, picture.transfer.Body());
    picture.address.clear();
    stale = true;
  }
  std::erase_if(pictures, [](auto& picture) { return picture.address.empty(); });
}

// A canvas of its own, as large as the margins leave.
void WebView::State::Fit(WebView& view) {
  if (!canvas) {
    canvas = Object::Create("Page", view.GetObject());
    canvas->layer = Layer::UI;
    auto c = canvas->Add<Canvas>();
    c->order = kOrder;
    auto object = Object::Create("View", canvas);
    object->layer = Layer::UI;
    rect = object->Add<Rect>();
    rect->at = {{0, 0}, {0, 0}, {0, 0}};
    image = object->Add<RawImage>();
    image->texture = new Texture;
    auto events = object->Add<PointerEvents>();
    events->down.Add({&view, [this](const PointerEvent& e) { held = true, moved = speed = 0, finger = e.at; }});
    events->drag.Add({&view, [](const PointerEvent&) {}});  // keeps drags from what lies below
  }
  const Vec2i screen = Screen::Size(), now{std::max(1, screen.x - left - right), std::max(1, screen.y - top - bottom)};
  if (!(now == size)) {
    at = size.x ? at * float(now.x) / float(size.x) : 0;
    size = now;
    stale = true;
  }
  const float unit = std::max(canvas->Get<Canvas>()->Scale(), .001f);
  rect->pos = {float(left) / unit, float(bottom) / unit};
  rect->size = {float(size.x) / unit, float(size.y) / unit};
  canvas->SetActive(visible);
}

void WebView::State::Scroll() {
  const float before = at, time = Clock::unscaledDelta * 60;
  if (held) {
    const Vec2 now = Pointer::Position(), way = now - std::exchange(finger, now);
    const float by = way.y;
    at += by;
    moved += std::fabs(way.x) + std::fabs(way.y);
    if (Pointer::Held() && time > 0) speed += (by / time - speed) * .5f;  // a flick may stand still for a frame
  } else if (std::fabs(speed) > .3f) {
    at += speed * time;
    speed *= std::pow(.95f, time);
  }
  at -= Wheel::Turned() * float(size.y) / 5;
  const float most = page ? float(page->Height()) * Scale() - float(size.y) : 0;
  at = std::clamp(at, 0.f, std::max(0.f, most));
  if (std::lround(at) != std::lround(before)) stale = true;
}

// In the page's right margin, like that of a list: how much there is, and which part is seen.
void WebView::State::DrawBar(cairo_t* c) const {
  const double whole = page ? double(page->Height()) * double(Scale()) : 0;
  if (whole <= size.y + 1) return;
  const double width = 6 * double(Scale());
  const double track = size.y - 2 * width;
  const auto stroke = [&](double from, double to, Colour colour) {
    cairo_set_source_rgba(c, colour.r, colour.g, colour.b, colour.a);
    cairo_move_to(c, size.x - width, width + from * track);
    cairo_line_to(c, size.x - width, width + to * track);
    cairo_stroke(c);
  };
  cairo_set_line_width(c, width);
  cairo_set_line_cap(c, CAIRO_LINE_CAP_ROUND);
  stroke(0, 1, Colour("#00000030"));
  stroke(double(at) / whole, (double(at) + size.y) / whole, Colour("@sun"));
}

void WebView::State::Draw() {
  if (!std::exchange(stale, false)) return;
  std::vector<std::uint32_t> pixels(std::size_t(size.x) * std::size_t(size.y));
  auto* surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                                      CAIRO_FORMAT_RGB24, size.x, size.y, size.x * 4);
  auto* c = cairo_create(surface);
  cairo_set_source_rgb(c, 1, 1, 1);
  cairo_paint(c);
  cairo_scale(c, Scale(), Scale());
  if (page) page->Draw(c, double(std::lround(at)) / double(Scale()), double(size.y) / double(Scale()));
  cairo_identity_matrix(c);
  DrawBar(c);
  cairo_destroy(c);
  cairo_surface_destroy(surface);
  // Blue first to red first.
  for (auto& p : pixels) p = (p & 0xff) << 16 | (p & 0xff00) | (p >> 16 & 0xff) | 0xff000000u;
  image->texture->Set(size, pixels.data());
}

void WebView::Follow(const std::string& link) {
  const std::string host = Http::Origin(link);
  if (link.starts_with("app:"))
    message(link.substr(4));
  else if (!host.empty() && host == Own().home)
    Load(link);
  else if (link.starts_with("http://") || link.starts_with("https://"))
    Phone::OpenLink(link);
}

void WebView::OnLateUpdate() {
  auto& s = Own();
  s.Receive();
  s.Fit(*this);
  if (!s.visible) return;
  s.Scroll();
  s.Draw();
  if (!s.held || Pointer::Held()) return;
  s.held = false;
  if (s.moved >= kTap * FingerScale() || !s.page) return;
  s.speed = 0;
  const Vec2 from = Pointer::Position();
  const float down = float(Screen::Size().y) - from.y - float(s.top) + s.at;
  const std::string link = s.page->LinkAt({int((from.x - float(s.left)) / s.Scale()), int(down / s.Scale())});
  if (!link.empty()) Follow(link);
}
}  // namespace engine
