// The painter: from pictures, colours and materials to quads of the batch.
#include <algorithm>
#include <cmath>
#include "engine/draw/look.h"
#include "engine/draw/pictures.h"

namespace engine {
void Painter::SetWorld(const Pose& pose) {
  world = pose;
  Measure();
  steadyPixels = pixelsPerUnit;
}

void Painter::Enter(const Object& object) { Enter(object, object.Local()); }

void Painter::Enter(const Object& object, const Pose& local) {
  const Motion& m = object.motion;
  world = world * WithMotion(local, m);
  Measure();
  steadyPixels *= std::max(std::fabs(local.scale.x), std::fabs(local.scale.y));
  opacity *= m.opacity;
  tint = tint * m.tint;
}

void Painter::Measure() {
  origin_ = world.position;
  right_ = world.rotation({world.scale.x, 0, 0});
  up_ = world.rotation({0, world.scale.y, 0});
  const Vec3 at = view.ToPixels(origin_);
  pixelsPerUnit =
      std::max(Length(Vec2(view.ToPixels(origin_ + right_) - at)), Length(Vec2(view.ToPixels(origin_ + up_) - at)));
}

// Where a pixel of the screen lies in a texture that is stretched over the box.
MaskShape Painter::Shape(Box box, Texture* texture, const float (&uv)[4]) const {
  MaskShape shape{texture,
                  {},
                  {std::min(uv[0], uv[2]), std::min(uv[1], uv[3]), std::max(uv[0], uv[2]), std::max(uv[1], uv[3])},
                  false};
  const Vec3 at = view.ToPixels(At(box.at)), x = view.ToPixels(At(box.at + Vec2{box.size.x, 0})) - at,
             y = view.ToPixels(At(box.at + Vec2{0, box.size.y})) - at;
  const float area = x.x * y.y - x.y * y.x;
  if (std::fabs(area) < 1e-6f) return shape;
  const float across[3] = {y.y / area, -y.x / area, -(y.y * at.x - y.x * at.y) / area},
              upwards[3] = {-x.y / area, x.x / area, (x.y * at.x - x.x * at.y) / area};
  // The picture's first row is the top one.
  for (int i = 0; i < 3; ++i) {
    shape.toUv[i] = across[i] * (uv[2] - uv[0]);
    shape.toUv[3 + i] = upwards[i] * (uv[1] - uv[3]);
  }
  shape.toUv[2] += uv[0];
  shape.toUv[5] += uv[3];
  return shape;
}

namespace {
// Draws pieces of one picture, cut off at the right and at the top.
struct Sheet {
  Painter& painter;
  BatchState state;
  Vertex point;
  Vec2 most;

  // v0: at the lower edge; ends: those of its sides at which the picture ends.
  void Piece(float left, float low, float right, float high, float u0, float v0, float u1, float v1,
             int ends = allSides, bool opaque = false) {
    if (right > most.x) {
      if (left >= most.x) return;
      u1 = u0 + (u1 - u0) * (most.x - left) / (right - left);
      right = most.x;
      ends |= rightSide;
    }
    if (high > most.y) {
      if (low >= most.y) return;
      v1 = v0 + (v1 - v0) * (most.y - low) / (high - low);
      high = most.y;
      ends |= topSide;
    }
    if (right <= left || high <= low) return;
    Vertex corners[4] = {point, point, point, point};
    corners[0].at = painter.At({left, low});
    corners[0].uv = {u0, v0};
    corners[1].at = painter.At({left, high});
    corners[1].uv = {u0, v1};
    corners[2].at = painter.At({right, high});
    corners[2].uv = {u1, v1};
    corners[3].at = painter.At({right, low});
    corners[3].uv = {u1, v0};
    painter.batch.Quad(state, corners, Sides(ends), opaque);
  }
};

// What is drawn into begins with its bottom row.
Spot SpotOf(Texture& texture) {
  return Gpu::FromBottom(texture) ? Spot{&texture, 0, 1, 1, 0} : Spot{&texture, 0, 0, 1, 1};
}

// Stretches a part of a texture over the box; with a frame in nine pieces, whose corners keep their size.
void Spread(Painter& painter, const Look& look, const Spot& spot, const Picture* frame, Box box, Vec2 part) {
  Sheet sheet{painter, painter.state, look.Point(), {1e9f, 1e9f}};
  sheet.state.texture = spot.texture;
  Spot rule;
  if (look.ruleTexture)
    rule = SpotOf(*look.ruleTexture);
  else if (look.rulePicture)
    rule = Pictures::Find(*look.rulePicture,
                          painter.steadyPixels * box.size.x / std::max(1.f, look.rulePicture->size.x), true);
  if (rule.texture) {
    sheet.state.rule =
        painter.batch.Keep(painter.Shape(box, rule.texture, {rule.left, rule.top, rule.right, rule.bottom}));
    sheet.state.range = look.range;
  }
  if (look.angle) {  // about the middle; the picture repeats
    Vertex corners[4] = {sheet.point, sheet.point, sheet.point, sheet.point};
    const float c = std::cos(look.angle), s = std::sin(look.angle);
    const Vec2 places[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
      const Vec2 from = places[i] + Vec2{-.5f, -.5f};
      corners[i].at = painter.At(box.at + Vec2{places[i].x * box.size.x, places[i].y * box.size.y});
      corners[i].uv = {.5f + from.x * c - from.y * s, .5f - (from.x * s + from.y * c)};
    }
    painter.batch.Quad(sheet.state, corners, allSides);
    return;
  }
  const float left = box.at.x, right = left + box.size.x, low = box.at.y, high = low + box.size.y;
  if (part.x < 1) sheet.most.x = left + box.size.x * part.x;
  if (part.y < 1) sheet.most.y = low + box.size.y * part.y;
  if (!frame) {
    const Box seen = spot.In(box);
    sheet.Piece(seen.at.x, seen.at.y, seen.at.x + seen.size.x, seen.at.y + seen.size.y, spot.left, spot.bottom,
                spot.right, spot.top, allSides, spot.opaque);
    return;
  }
  // Where the box is too small for the corners they shrink together.
  const Border& b = frame->border;
  const Border& out = Pictures::Of(*frame).outside;
  const float shrink =
      std::min({1.f, box.size.x / std::max(1.f, b.left + b.right), box.size.y / std::max(1.f, b.top + b.bottom)});
  const Vec2 whole{frame->size.x + out.left + out.right, frame->size.y + out.top + out.bottom};
  const float x[4] = {left - out.left * shrink, left + b.left * shrink, right - b.right * shrink,
                      right + out.right * shrink};
  const float y[4] = {low - out.bottom * shrink, low + b.bottom * shrink, high - b.top * shrink,
                      high + out.top * shrink};
  const float u[4] = {0, (out.left + b.left) / whole.x, 1 - (out.right + b.right) / whole.x, 1},
              v[4] = {1, 1 - (out.bottom + b.bottom) / whole.y, (out.top + b.top) / whole.y, 0};
  const float width = spot.right - spot.left, height = spot.bottom - spot.top;
  constexpr Sides endsAcross[3] = {leftSide, noSides, rightSide}, endsUp[3] = {bottomSide, noSides, topSide};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      sheet.Piece(x[column], y[row], x[column + 1], y[row + 1], spot.left + u[column] * width,
                  spot.top + v[row] * height, spot.left + u[column + 1] * width, spot.top + v[row + 1] * height,
                  endsAcross[column] | endsUp[row], spot.opaque && row == 1 && column == 1);
}
}  // namespace

void Painter::Draw(const Picture& picture, Vec2 size, const Material* material, Colour colour) {
  DrawPart(picture, {{-picture.pivot.x * size.x, -picture.pivot.y * size.y}, size}, {1, 1}, material, colour);
}

void Painter::Draw(const Picture& picture, Box box, const Material* material, Colour colour) {
  DrawPart(picture, box, {1, 1}, material, colour);
}

void Painter::DrawPart(const Picture& picture, Box box, Vec2 part, const Material* material, Colour colour) {
  const Look look = Dye(material, colour);
  if (!look.seen || box.size.x <= 0 || box.size.y <= 0 || part.x <= 0 || part.y <= 0) return;
  const Border& b = picture.border;
  const bool pieces = b.left + b.right + b.top + b.bottom > 0;
  const float scale =
      steadyPixels *
      (pieces ? 1 : std::max(box.size.x / std::max(1.f, picture.size.x), box.size.y / std::max(1.f, picture.size.y)));
  const Spot spot = Pictures::Find(picture, scale, look.angle != 0);
  if (spot.texture) Spread(*this, look, spot, pieces ? &picture : nullptr, box, part);
}

void Painter::Draw(Texture& texture, Box box, const Material* material, Colour colour) {
  const Look look = Dye(material, colour);
  if (look.seen && texture.size.x > 0 && box.size.x > 0 && box.size.y > 0)
    Spread(*this, look, SpotOf(texture), nullptr, box, {1, 1});
}

Look Painter::Dye(const Material* material, Colour colour) const {
  Look look = LookOf(material, colour * tint);
  look.colour.a *= opacity;
  look.seen &= look.colour.a >= .002f;  // less than half a step of 255
  return look;
}

void Painter::DrawTiled(const Picture& picture, Box box, const Material* material, Colour colour) {
  const Look look = Dye(material, colour);
  if (!look.seen || box.size.x <= 0 || box.size.y <= 0 || picture.size.x <= 0 || picture.size.y <= 0) return;
  const Spot spot = Pictures::Find(picture, steadyPixels, true);
  if (!spot.texture) return;
  Sheet sheet{*this, state, look.Point(), {1e9f, 1e9f}};
  sheet.state.texture = spot.texture;
  const float across = std::max(1.f, std::round(box.size.x / picture.size.x)),
              up = std::max(1.f, std::round(box.size.y / picture.size.y));
  sheet.Piece(box.at.x, box.at.y, box.at.x + box.size.x, box.at.y + box.size.y, 0, up, across, 0);
}

void Painter::Draw(const Picture& picture, const Vec2 (&places)[4], const Material* material, Colour colour,
                   float glow) {
  const Look look = Dye(material, colour);
  if (!look.seen || picture.size.x <= 0 || picture.size.y <= 0) return;
  const float scale = steadyPixels * std::max(Length(places[3] - places[0]) / picture.size.x,
                                              Length(places[1] - places[0]) / picture.size.y);
  const Spot spot = Pictures::Find(picture, scale);
  if (!spot.texture) return;
  BatchState with = state;
  with.texture = spot.texture;
  const Vertex point = look.Point(glow);
  Vertex corners[4] = {point, point, point, point};
  const Vec2 uv[4] = {
      {spot.left, spot.bottom}, {spot.left, spot.top}, {spot.right, spot.top}, {spot.right, spot.bottom}};
  const Vec2 parts[4] = {spot.from, {spot.from.x, spot.to.y}, spot.to, {spot.to.x, spot.from.y}};
  for (int i = 0; i < 4; ++i) {
    corners[i].at =
        At(Lerp(Lerp(places[0], places[3], parts[i].x), Lerp(places[1], places[2], parts[i].x), parts[i].y));
    corners[i].uv = uv[i];
  }
  batch.Quad(with, corners);
}

void Painter::Draw(const Mesh& mesh, const Picture* picture, const Material* material, Colour colour) {
  const Look look = Dye(material, colour);
  if (!look.seen || mesh.points.empty()) return;
  for (auto index : mesh.triangles)
    if (index >= mesh.points.size()) {
      Log::Error("a mesh names a point that it does not have");
      return;
    }
  const Spot spot = picture ? Pictures::Find(*picture, PictureScale(), true) : Atlas::White();
  if (!spot.texture) return;
  BatchState with = state;
  with.texture = spot.texture;
  static std::vector<Vertex> points;
  points.assign(mesh.points.size(), look.Point());
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vec2 uv = i < mesh.uv.size() ? mesh.uv[i] : Vec2();
    points[i].at = world.position + world.rotation(world.scale * mesh.points[i]);
    points[i].uv = {spot.left + uv.x * (spot.right - spot.left), spot.bottom + uv.y * (spot.top - spot.bottom)};
  }
  batch.Triangles(with, points, mesh.triangles);
}

void Painter::Fill(Box box, Colour colour, const Material* material) {
  Look look = Dye(material, colour);
  look.angle = 0;
  if (look.seen) Spread(*this, look, Atlas::White(), nullptr, box, {1, 1});
}

bool Painter::Clip(Box box) {
  float left = 1e9f, right = -1e9f, low = 1e9f, high = -1e9f;
  for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
    const Vec3 at = view.ToPixels(At(box.at + Vec2{corner.x * box.size.x, corner.y * box.size.y}));
    left = std::min(left, at.x);
    right = std::max(right, at.x);
    low = std::min(low, at.y);
    high = std::max(high, at.y);
  }
  const Recti outer = state.clip.width ? state.clip : Recti{0, 0, view.size.x, view.size.y};
  auto pixel = [](float v, int least, int most) { return int(std::clamp(std::round(v), float(least), float(most))); };
  const int x = pixel(left, outer.x, outer.x + outer.width), y = pixel(low, outer.y, outer.y + outer.height);
  const Recti clip{x, y, pixel(right, outer.x, outer.x + outer.width) - x,
                   pixel(high, outer.y, outer.y + outer.height) - y};
  if (clip.width <= 0 || clip.height <= 0) return false;
  state.clip = clip;
  return true;
}

bool Painter::Mask(const Picture& picture, Box box, bool hole) {
  if (!hole && !Clip(box)) return false;
  const int free = !state.mask[0] ? 0 : !state.mask[1] ? 1 : -1;
  if (free < 0) {
    static Lasting<bool> said;
    if (!*said) Log::Error("a mask inside two others is left out: \"" + picture.name + "\"");
    *said = true;
    return true;
  }
  if (box.size.x <= 0 || box.size.y <= 0) return hole;
  const Shared<Picture> exact = Pictures::Exact(picture, box.size);
  const Picture& shown = exact ? *exact : picture;
  const Spot spot = Pictures::Find(shown, steadyPixels * std::max(box.size.x / std::max(1.f, shown.size.x),
                                                                  box.size.y / std::max(1.f, shown.size.y)));
  if (!spot.texture) return hole || Pictures::ordering;  // what lies below may lack pixels too
  MaskShape shape = Shape(spot.In(box), spot.texture, {spot.left, spot.top, spot.right, spot.bottom});
  shape.hole = hole;
  state.mask[free] = batch.Keep(shape);
  return true;
}
}  // namespace engine
