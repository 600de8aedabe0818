/*
 * Turns sprites, text and shapes into coloured triangles in pixels, and gives them to a renderer
 * in batches. Most drawing passes its corners through the present place and its colours through
 * ColorOf, then ends in Quad or writes into the batch itself. Use starts a new batch when the
 * texture, clip, blend or painter changes, and Flush sends what has gathered, which must happen
 * before the target changes. Masked drawing goes to a layer of its own, by BeginMasked, BeginMask
 * and EndMasked in this order.
 */
#include "engine/draw/painter.h"

#include <bit>

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/discarded.h"
#include "engine/draw/stand_in.h"
#include "engine/draw/text_layout.h"

namespace engine {
namespace {

// Kept from frame to frame, so that drawing allocates nothing.
std::vector<std::shared_ptr<Texture>>& SpareLayers() {
  static auto& layers = *new std::vector<std::shared_ptr<Texture>>();
  return layers;
}

// Layers of another size are discarded on the way to a fitting one, so those of an old size don't
// pile up. The layer returned may still hold old pixels.
std::shared_ptr<Texture> TakeLayer(int width, int height) {
  auto& free = SpareLayers();
  while (!free.empty()) {
    auto layer = std::move(free.back());
    free.pop_back();
    if (layer->Width() == width && layer->Height() == height) return layer;
    Discard(std::move(layer));
  }
  return std::make_shared<Texture>(width, height);
}

// A list that only grows, and is written in place.
template <class T>
class Pile {
 public:
  // The span holds until the next Extend, which may move the list. Its elements can be left from
  // earlier use, so the caller has to write every one. With 4 used of 6, asking for 4 more makes
  // room for 16.
  std::span<T> Extend(size_t count) {
    if (_used + count > _room.size()) _room.resize(2 * (_used + count));
    return {_room.data() + std::exchange(_used, _used + count), count};
  }
  std::span<const T> All() const { return {_room.data(), _used}; }
  void Clear() { _used = 0; }

 private:
  std::vector<T> _room;
  size_t _used = 0;
};

// What is drawn at less than half its size comes from a smaller copy, or pixels between would be skipped. At the
// edges of the part, that one's pixels would let its neighbours shine through.
const Texture& FittingCopy(const Texture& texture, glm::vec2& from, glm::vec2& to, glm::vec2 drawn) {
  auto* copy = &texture;
  auto shrunk = glm::abs(to - from) / glm::max(drawn, 1e-3f);
  float pixel = 1;
  // The side that shrinks less decides. 100 pixels drawn on 20 shrink by 5: two halvings leave
  // 1.25, and `pixel` is 4, the width of the copy's pixel in the full texture.
  for (float by = std::min(shrunk.x, shrunk.y); by >= 2 && copy->Half(); by /= 2, pixel *= 2)
    copy = copy->Half();
  if (pixel == 1) return texture;
  // Half a pixel of the copy goes from each side, 2 pixels when `pixel` is 4. A part narrower than
  // that shrinks to its middle, and the sign keeps mirrored parts mirrored.
  auto edge = glm::min(glm::abs(to - from), pixel) * 0.5f * glm::sign(to - from);
  from += edge;
  to -= edge;
  return *copy;
}

const Sprite& White() {
  static auto& white = *new Shared<Sprite>(FindBuiltinSprite("White"));
  return *white;
}

}  // namespace

// The triangles that go to the renderer together. Who adds a shape fills in its corners. All painters share it,
// one at a time: a sprite's shadow is painted while the frame is.
class Painter::Batch {
 public:
  static Batch& Shared() {
    static auto& batch = *new Batch();
    return batch;
  }

  [[gnu::always_inline]] std::span<Vertex, 4> AddQuad() {
    // Indices count from the start of the batch, so this must be read before the vertices are
    // extended.
    int first = static_cast<int>(vertices.All().size());
    auto* index = indices.Extend(6).data();
    for (int corner : {0, 1, 2, 0, 2, 3}) *index++ = first + corner;
    return vertices.Extend(4).first<4>();
  }

  // From its first corner outwards; of at least three.
  std::span<Vertex> AddFan(size_t corners) {
    // Five corners give the triangles 0 1 2, 0 2 3 and 0 3 4, so nine indices.
    int first = static_cast<int>(vertices.All().size());
    auto* index = indices.Extend(3 * (corners - 2)).data();
    for (int i = first + 2; i < first + static_cast<int>(corners); ++i)
      for (int corner : {first, i - 1, i}) *index++ = corner;
    return vertices.Extend(corners);
  }

  // Its upper and lower corners by turns; of at least two pairs.
  std::span<Vertex> AddBand(size_t pairs) {
    int at = static_cast<int>(vertices.All().size());
    auto* index = indices.Extend(6 * (pairs - 1)).data();
    // Each step joins a pair to the one before it: corners 0 and 1 to 2 and 3, as 0 1 2 and 1 3 2,
    // which turn the same way round.
    for (size_t i = 1; i < pairs; ++i, at += 2)
      for (int corner : {0, 1, 2, 1, 3, 2}) *index++ = at + corner;
    return vertices.Extend(2 * pairs);
  }

  Pile<Vertex> vertices;
  Pile<int> indices;
  // The painter whose texture, clip and blend the gathered triangles need; null before the first
  // and after that painter is gone.
  Painter* user = nullptr;
};

Painter::Painter(Texture* target, glm::vec2 size, const glm::mat4& view, Renderer* renderer)
    : Painter(target,
              PixelBox{0, 0, static_cast<int>(std::ceil(size.x)), static_cast<int>(std::ceil(size.y))}, view,
              *renderer) {}

// With bounds this wide, Quad doesn't drop what lies outside a screen, so a recording holds it
// too.
Painter::Painter(Renderer& recorder, const glm::mat4& view)
    : Painter(nullptr, PixelBox{INT_MIN, INT_MIN, INT_MAX, INT_MAX}, view, recorder) {}

Painter::Painter(Texture* target, PixelBox bounds, const glm::mat4& view, Renderer& renderer)
    : _renderer(renderer),
      _target(target),
      _bounds(bounds),
      _clip(_bounds),
      _view(view),
      _batch(Batch::Shared()) {
  _renderer.SetTarget(target);
  SetPlace(glm::mat4(1));
}

Painter::~Painter() {
  Flush();
  if (_batch.user == this) _batch.user = nullptr;
}

// Turns y round, as pixels count from the top: at a height of 100, y = 0 lands on 100 and y = 100
// on 0.
glm::mat4 Painter::ScreenView(glm::vec2 size) {
  glm::mat4 view(1);
  view[1][1] = -1;
  view[3] = {0, size.y, 0, 1};
  return view;
}

void Painter::SetPlace(const glm::mat4& toWorld) {
  _toPixels = _view * toWorld;
  // The flat part of the same matrix, its origin and two axes. It has to be renewed whenever
  // `_toPixels` changes, or flat drawing and depth would part ways.
  _place = {glm::vec2(_toPixels[3]), glm::vec2(_toPixels[0]), glm::vec2(_toPixels[1])};
}

void Painter::Move(const glm::mat4& toPlace) {
  // Multiplied on the right, so `toPlace` is applied first and counts in the present place's
  // coordinates.
  _toPixels = _toPixels * toPlace;
  _place = {glm::vec2(_toPixels[3]), glm::vec2(_toPixels[0]), glm::vec2(_toPixels[1])};
}

float Painter::PixelsOfUnit() const {
  return std::sqrt(std::max({glm::dot(_toPixels[0], _toPixels[0]), glm::dot(_toPixels[1], _toPixels[1]),
                             glm::dot(_toPixels[2], _toPixels[2])}));
}

Texture::Pixel Painter::ColorOf(Color color) const {
  // A shape's colour replaces the given one and leaves out the tone; of the given colour just the
  // alpha still counts.
  if (_shape)
    color = _shape->color.WithAlpha(_shape->color.a * color.a);
  else if (_tone != ImageTone::None)
    color = Lerp(color, Toned(color, _tone), _toneStrength);
  float alpha = std::clamp(color.a, 0.0f, 1.0f) * _alpha * 255;
  // All four parts at once.
  using Floats = float __attribute__((vector_size(16)));
  using Ints = int __attribute__((vector_size(16)));
  using Bytes = uint8_t __attribute__((vector_size(4)));
  // The colour parts come out multiplied by alpha. With `_onlyAdds` the fourth part is 0 however
  // opaque the colour is.
  Floats parts{color.r, color.g, color.b, _onlyAdds ? 0.0f : 1.0f}, none{}, full = none + 1;
  parts = parts > none ? parts : none;
  // The half rounds to the nearest: a part of 1 at alpha 0.5 gives 127.5 + 0.5 = 128, and at full
  // alpha 255.5 is cut to 255.
  parts = (parts < full ? parts : full) * alpha + 0.5f;
  return std::bit_cast<Texture::Pixel>(__builtin_convertvector(__builtin_convertvector(parts, Ints), Bytes));
}

void Painter::SetGradient(Box box, const std::array<Color, 4>& corners) {
  auto size = glm::max(box.Size(), glm::vec2(1e-3f));
  auto origin = _place(box.min);
  glm::mat3 toPixels{glm::vec3(_place.x * size.x, 0), glm::vec3(_place.y * size.y, 0), glm::vec3(origin, 1)};
  // The way back from pixels is fixed here, so a later SetPlace doesn't move the gradient. A place
  // squashed to nothing has no inverse; the zero matrix then gives the first corner's colour
  // everywhere.
  _gradient = {glm::determinant(toPixels) == 0 ? glm::mat3(0) : glm::inverse(toPixels), corners};
}

Texture::Pixel Painter::GradientAt(glm::vec2 pixel, Texture::Pixel color) const {
  auto at = glm::clamp(glm::vec2(_gradient->fromPixels * glm::vec3(pixel, 1)), 0.0f, 1.0f);
  auto& corners = _gradient->corners;
  // The corners go round the box from its minimum: 0 and 3 lie at the low y, 1 and 2 at the high
  // one.
  auto tint = Lerp(Lerp(corners[0], corners[3], at.x), Lerp(corners[1], corners[2], at.x), at.y);
  auto part = [&](size_t i, float value) {
    // `color` is already multiplied by its alpha, so the tint's alpha has to scale the colour
    // parts as well as the fourth.
    return static_cast<uint8_t>(color[i] * std::clamp(value * tint.a, 0.0f, 1.0f) + 0.5f);
  };
  return {part(0, tint.r), part(1, tint.g), part(2, tint.b), part(3, 1)};
}

inline void Painter::Use(const Texture& texture) {
  if (_batch.user == this && _texture == &texture && _batchClip == _clip && _batchBlend == _blend) return;
  BeginBatch(texture);
}

void Painter::BeginBatch(const Texture& texture) {
  // Whoever used the batch sends it with its own texture, clip and blend. This comes before the
  // lines below, as that painter may be this one.
  if (_batch.user) _batch.user->Flush();
  _batch.user = this;
  _texture = &texture;
  _batchClip = _clip;
  _batchBlend = _blend;
}

// Another painter's triangles are left alone. The painter stays the user, so more can be added
// with the same settings. The texture is held by plain pointer and has to live until this has run.
void Painter::Flush() {
  if (_batch.user != this) return;
  if (auto indices = _batch.indices.All(); !indices.empty())
    _renderer.Draw(*_texture, _batch.vertices.All(), indices, _batchClip, _batchBlend);
  _batch.vertices.Clear();
  _batch.indices.Clear();
}

// The corners go round, and the first gets `from`, the third `to`. What lies wholly outside the
// clip, or has a colour of four zeros, is dropped before it can break up a batch.
void Painter::Quad(const Texture& texture, const std::array<glm::vec2, 4>& corners, glm::vec2 from,
                   glm::vec2 to, Texture::Pixel color) {
  auto low = glm::min(glm::min(corners[0], corners[1]), glm::min(corners[2], corners[3]));
  auto high = glm::max(glm::max(corners[0], corners[1]), glm::max(corners[2], corners[3]));
  if (color == Texture::Pixel{} || high.x <= _clip.left || high.y <= _clip.top || low.x >= _clip.right ||
      low.y >= _clip.bottom)
    return;
  if (texture.Half())
    Use(FittingCopy(texture, from, to,
                    {glm::length(corners[1] - corners[0]), glm::length(corners[3] - corners[0])}));
  else
    Use(texture);
  // The full texture's size, even when a smaller copy is drawn: `from` and `to` still count in its
  // pixels, and as fractions they fit each copy.
  glm::vec2 size{texture.Width(), texture.Height()};
  from /= size;
  to /= size;
  auto vertices = _batch.AddQuad();
  vertices[0] = {corners[0], color, from};
  vertices[1] = {corners[1], color, {to.x, from.y}};
  vertices[2] = {corners[2], color, to};
  vertices[3] = {corners[3], color, {from.x, to.y}};
  if (_gradient)
    for (auto& vertex : vertices) vertex.color = GradientAt(vertex.position, color);
}

// The upper left corner comes first, since the box's y goes up while `from` and `to` count rows
// from the top.
void Painter::QuadOf(const Texture& texture, Box box, glm::vec2 from, glm::vec2 to, Texture::Pixel color) {
  Quad(texture,
       {_place({box.min.x, box.max.y}), _place(box.max), _place({box.max.x, box.min.y}), _place(box.min)},
       from, to, color);
}

void Painter::Fill(Box box, Color color) {
  auto& white = White();
  // Its middle, so that no neighbour shines through.
  glm::vec2 middle{white.Corner.x + 2, static_cast<float>(white.Texture->Height()) - white.Corner.y - 2};
  QuadOf(*white.Texture, box, middle, middle, ColorOf(color));
}

void Painter::DrawTexture(const Texture& texture, Box part, Box box, Color color) {
  glm::vec2 size{texture.Width(), texture.Height()};
  // Parts count from the bottom: the upper half, 0.5 to 1, becomes rows 0 to 0.5 of the height.
  QuadOf(texture, box, glm::vec2(part.min.x, 1 - part.max.y) * size,
         glm::vec2(part.max.x, 1 - part.min.y) * size, ColorOf(color));
}

void Painter::DrawPart(const Sprite& sprite, Box part, Box box, Color color) {
  if (!sprite.Missing.empty()) return DrawStandIn(*this, sprite, box, color);
  if (!sprite.Texture) return;
  auto draw = [&](const Sprite& shown, Texture::Pixel tint) {
    auto height = static_cast<float>(shown.Texture->Height());
    auto low = shown.Corner + part.min * shown.Size, high = shown.Corner + part.max * shown.Size;
    QuadOf(*shown.Texture, box, {low.x, height - high.y}, {high.x, height - low.y}, tint);
  };
  if ((_shape || _tone != ImageTone::None) && !sprite.Texture->IsThere()) return;  // these read its pixels
  if (_shape) {
    // What hangs over is stretched with the rest.
    auto pixel = box.Size() / sprite.Size;
    auto& shape =
        ShapeOfSprite(sprite, _shape->grown / std::max(1e-3f, std::min(pixel.x, pixel.y)), _shape->soft);
    // Half of what the shape has more than the sprite, on each side. A sprite 100 wide in a box of
    // 200 has 2 units a pixel, so a shape 110 wide hangs over by 10.
    auto more = (shape.Size - sprite.Size) * 0.5f * pixel;
    box = {box.min - more + _shape->offset, box.max + more + _shape->offset};
    return draw(shape, ColorOf(color));
  }
  if (_tone == ImageTone::None || (sprite.IsGrey && _tone != ImageTone::Pixel))
    return draw(sprite, ColorOf(color));
  // The tone is put away while the toned copy is drawn, or ColorOf would tone it again, and is put
  // back below. At a strength of 0.3 the plain sprite comes first and the toned one over it with
  // 0.3 of the alpha. The copy already has `color` in it, so its tint is white.
  auto tone = std::exchange(_tone, ImageTone::None);
  if (_toneStrength < 1) draw(sprite, ColorOf(color));
  draw(TonedSprite(sprite, tone, color), ColorOf(Color::white.WithAlpha(color.a * _toneStrength)));
  _tone = tone;
}

void Painter::Draw(const Sprite& sprite, Box box, Color color, bool sliced, float borderScale) {
  if (!sprite.Missing.empty()) return DrawStandIn(*this, sprite, box, color);
  if (!sprite.Texture) return;
  if (!sliced || !sprite.HasBorder()) return DrawPart(sprite, {{0, 0}, {1, 1}}, box, color);
  if ((_shape || _tone != ImageTone::None) && !sprite.Texture->IsThere()) return;
  if (_shape) {
    // Corners are drawn at `borderScale`, so the growth is divided by it: 4 at a scale of 2 is 2
    // of the sprite's pixels.
    auto& shape = ShapeOfSprite(sprite, _shape->grown / borderScale, _shape->soft);
    return DrawSliced(shape, {box.min + _shape->offset, box.max + _shape->offset}, ColorOf(color),
                      borderScale);
  }
  if (_tone == ImageTone::None || (sprite.IsGrey && _tone != ImageTone::Pixel))
    return DrawSliced(sprite, box, ColorOf(color), borderScale);
  auto tone = std::exchange(_tone, ImageTone::None);
  if (_toneStrength < 1) DrawSliced(sprite, box, ColorOf(color), borderScale);
  DrawSliced(TonedSprite(sprite, tone, color), box, ColorOf(Color::white.WithAlpha(color.a * _toneStrength)),
             borderScale);
  _tone = tone;
}

void Painter::DrawSliced(const Sprite& sprite, Box box, Texture::Pixel tint, float borderScale) {
  auto border = sprite.Border * borderScale;
  auto overhang = sprite.Overhang * borderScale;
  // Where the corners don't fit they shrink together.
  auto inner = glm::max(box.Size(), glm::vec2(0));
  // What hangs over lies outside the box, so it takes no room from the corners.
  glm::vec2 corners{border.x + border.z - overhang.x - overhang.z,
                    border.y + border.w - overhang.y - overhang.w};
  // The tighter direction decides for both. Borders of 20 and 20 without overhang in a box 30 wide
  // shrink by 0.75, to 15 each.
  float shrink = std::min({1.0f, inner.x / std::max(corners.x, 1e-3f), inner.y / std::max(corners.y, 1e-3f)});
  border *= shrink;
  overhang *= shrink;
  box = {box.min - glm::vec2(overhang.x, overhang.y), box.max + glm::vec2(overhang.z, overhang.w)};

  auto height = static_cast<float>(sprite.Texture->Height());
  std::array<float, 4> xs{box.min.x, box.min.x + border.x, box.max.x - border.z, box.max.x};
  std::array<float, 4> ys{box.min.y, box.min.y + border.y, box.max.y - border.w, box.max.y};
  // Unscaled, unlike `xs`: a shrunken corner still shows its whole picture.
  std::array<float, 4> us{0, sprite.Border.x, sprite.Size.x - sprite.Border.z, sprite.Size.x};
  std::array<float, 4> vs{0, sprite.Border.y, sprite.Size.y - sprite.Border.w, sprite.Size.y};
  for (size_t row = 0; row < 3; ++row)
    for (size_t column = 0; column < 3; ++column) {
      // Where the corners meet, the middle has no width or height left.
      if (xs[column + 1] <= xs[column] || ys[row + 1] <= ys[row]) continue;
      QuadOf(*sprite.Texture, {{xs[column], ys[row]}, {xs[column + 1], ys[row + 1]}},
             {sprite.Corner.x + us[column], height - sprite.Corner.y - vs[row + 1]},
             {sprite.Corner.x + us[column + 1], height - sprite.Corner.y - vs[row]}, tint);
    }
}

void Painter::DrawFan(const Sprite& sprite, std::span<const glm::vec2> corners,
                      std::span<const glm::vec2> places, Color color) {
  if (!sprite.Texture || corners.size() < 3) return;
  // The fan goes straight into the batch, without Quad's clip test, smaller copies or gradient.
  // `places` are fractions of the sprite, and there must be one for each corner.
  Use(*sprite.Texture);
  glm::vec2 size{sprite.Texture->Width(), sprite.Texture->Height()};
  auto tint = ColorOf(color);
  auto vertices = _batch.AddFan(corners.size());
  for (size_t i = 0; i < corners.size(); ++i) {
    auto at = sprite.Corner + places[i] * sprite.Size;
    vertices[i] = {_place(corners[i]), tint, {at.x / size.x, 1 - at.y / size.y}};
  }
}

// A large picture of a ball for large figures, a small one where the large one would flicker.
const Sprite& Painter::BallFor(float radius) {
  static auto& small = *new Shared<Sprite>(FindBuiltinSprite("Ball"));
  static auto& large = *new Shared<Sprite>(FindBuiltinSprite("LargeBall"));
  return radius > 48 ? *large : *small;
}

// The points and radii are in pixels already; the place isn't applied.
void Painter::DrawLimb(glm::vec2 from, float fromRadius, glm::vec2 to, float toRadius, Color color) {
  auto& ball = BallFor(std::max(fromRadius, toRadius));
  auto tint = ColorOf(color);
  glm::vec2 size = ball.Size, corner{ball.Corner.x, ball.Texture->Height() - ball.Corner.y - size.y};
  // A picture 34 wide has a ball of 32, so the radius grows by 34/32 for the ball itself to keep
  // the size asked for.
  float edge = size.x / (size.x - 2);  // it has a clear pixel all round
  fromRadius *= edge;
  toRadius *= edge;
  auto way = to - from;
  float length = glm::length(way);
  // When one ball lies within the other, the larger is all there is to see. This also keeps a
  // length of zero from the division below.
  if (length < 0.75f || length <= std::abs(fromRadius - toRadius)) {
    float radius = std::max(fromRadius, toRadius);
    auto middle = fromRadius >= toRadius ? from : to;
    glm::vec2 low = middle - radius, high = middle + radius;
    return Quad(*ball.Texture, {low, {high.x, low.y}, high, {low.x, high.y}}, corner, corner + size, tint);
  }
  way /= length;
  glm::vec2 lit{-way.y, way.x};  // the side that the light falls on
  // Of the two sides, the one that points up, or to the left when the limb is upright. For a way
  // of (1, 0) the side (0, 1) is turned to (0, -1), as y goes down here.
  if (lit.x * 0.4f + lit.y > 0) lit = -lit;
  auto begin = from - way * fromRadius, end = to + way * toRadius;
  auto a = lit * fromRadius, b = lit * toRadius;
  glm::vec2 half{corner.x + size.x / 2, corner.y}, bottom{0, size.y};
  Quad(*ball.Texture, {begin + a, from + a, from - a, begin - a}, corner, half + bottom, tint);
  // Both texture places have the same x, so the ball's middle column is stretched along the limb
  // between its two half balls.
  Quad(*ball.Texture, {from + a, to + b, to - b, from - a}, half, half + bottom, tint);
  Quad(*ball.Texture, {to + b, end + b, end - b, to - b}, half, corner + size, tint);
}

void Painter::DrawPatch(glm::vec2 center, glm::vec2 halfWidth, glm::vec2 halfHeight, Color color) {
  DrawTurned(BallFor(glm::length(halfHeight)), center, halfWidth, halfHeight, color);
}

// The center and both half axes are in pixels. The sprite must have a texture, as it is read
// without a test.
void Painter::DrawTurned(const Sprite& sprite, glm::vec2 center, glm::vec2 toRight, glm::vec2 toTop,
                         Color color) {
  glm::vec2 corner{sprite.Corner.x, sprite.Texture->Height() - sprite.Corner.y - sprite.Size.y};
  Quad(*sprite.Texture,
       {center - toRight + toTop, center + toRight + toTop, center + toRight - toTop,
        center - toRight - toTop},
       corner, corner + sprite.Size, ColorOf(color));
}

// The corners are in pixels, not in the place's units as for DrawFan. The triangles all start at
// the first corner, so the whole shape has to be visible from there.
void Painter::FillShape(std::span<const glm::vec2> corners, Color color) {
  if (corners.size() < 3) return;
  auto& white = White();
  Use(*white.Texture);
  glm::vec2 place = (white.Corner + 2.0f) / glm::vec2(white.Texture->Width(), white.Texture->Height());
  auto tint = ColorOf(color);
  auto vertex = _batch.AddFan(corners.size()).begin();
  for (auto corner : corners) *vertex++ = {corner, tint, {place.x, 1 - place.y}};
}

void Painter::DrawBand(const Sprite& sprite, std::span<const BandPoint> points) {
  if (!sprite.Texture || points.size() < 2) return;
  Use(*sprite.Texture);
  glm::vec2 size{sprite.Texture->Width(), sprite.Texture->Height()};
  auto vertex = _batch.AddBand(points.size()).begin();
  for (auto& point : points) {
    auto tint = ColorOf(point.color);
    // Height 1 is the sprite's upper edge, and the result counts from the texture's top.
    auto at = [&](float height) {
      auto place = (sprite.Corner + glm::vec2(point.along, height) * sprite.Size) / size;
      return glm::vec2(place.x, 1 - place.y);
    };
    *vertex++ = {point.upper, tint, at(1)};
    *vertex++ = {point.lower, tint, at(0)};
  }
}

void Painter::Repeat(const Texture& texture, std::span<const Vertex> quads, glm::vec2 shift) {
  // Comes first, as it may empty the batch, and the numbers of the new corners are counted from
  // what is in it. The corners come in fours with finished colours and places, so the present
  // alpha, tone and place don't touch them.
  Use(texture);
  auto* index = _batch.indices.Extend(quads.size() / 4 * 6).data();
  int first = static_cast<int>(_batch.vertices.All().size()), end = first + static_cast<int>(quads.size());
  for (; first < end; first += 4)
    for (int corner : {0, 1, 2, 0, 2, 3}) *index++ = first + corner;
  auto* vertex = _batch.vertices.Extend(quads.size()).data();
  for (auto& corner : quads) *vertex++ = {corner.position + shift, corner.color, corner.place};
}

void Painter::DrawText(const TextLayout& text, glm::vec2 corner, const TextLook& look) {
  if (_shape)
    return DrawLetters(text, corner + _shape->offset, look,
                       look.outline + _shape->grown * (_shape->soft ? 0.25f : 0.5f), &Color::white);
  // From back to front: shadow, outline, then the letters over both.
  if (look.shadow != glm::vec2(0))
    DrawLetters(text, corner + look.shadow, look, look.outline, &look.shadowColor);
  if (look.outline > 0) DrawLetters(text, corner, look, look.outline, &look.outlineColor);
  DrawLetters(text, corner, look, 0, nullptr);
}

void Painter::DrawLetters(const TextLayout& text, glm::vec2 corner, const TextLook& look, float outline,
                          const Color* color) {
  float scale = glm::length(_place.y);
  if (scale < 1e-4f) return;
  // Letters that grow and shrink are drawn from one of a few sizes, those at rest from exactly theirs.
  float steps = std::round(std::log2(scale / _restingScale) * 2);
  // The steps are half powers of two. At 1.3 times the resting scale, log2 doubled is about 0.76
  // and rounds to 1, so letters are made at 1.41 times and drawn smaller.
  float drawn = std::abs(scale / _restingScale - 1) < 0.002f ? scale : _restingScale * std::exp2(steps / 2);
  bool exact = std::abs(drawn / scale - 1) < 0.002f && Upright();

  auto own = ColorOf(look.color);
  auto all = color ? ColorOf(color->WithAlpha(color->a * look.color.a)) : own;
  size_t count = text.Letters().size();
  if (look.visible >= 0) count = std::min(count, static_cast<size_t>(look.visible));
  for (size_t i = 0; i < count; ++i) {
    auto& letter = text.Letters()[i];
    if (letter.size <= 0) continue;
    auto* single = i < look.letters.size() ? &look.letters[i] : nullptr;
    float size = letter.size * drawn;
    // Very large ones are enlarged.
    float shrink = std::min(1.0f, 400.0f / size);
    // A letter of 800 pixels is made at 400, its outline shrunk by the same half, and `unit` below
    // brings it back to size.
    auto& glyph = letter.face->Find(letter.code, size * shrink, outline * drawn * shrink);
    if (!glyph.texture) continue;
    auto tint =
        color || !letter.hasColor ? all : ColorOf(letter.color.WithAlpha(letter.color.a * look.color.a));
    // A letter's own look colours just its face; in shadows and outlines the common colour stays.
    if (single && single->color && !color) tint = ColorOf(*single->color);
    glm::vec2 from{glyph.box.left, glyph.box.top}, to{glyph.box.right, glyph.box.bottom};
    auto place = corner + letter.place;
    if (exact && shrink == 1 && !letter.slanted && !single) {
      // Set on whole pixels and drawn one to one, so that letters at rest stay sharp.
      auto pixel = glm::round(_place(place)) + glyph.corner;
      auto end = pixel + to - from;
      Quad(*glyph.texture, {pixel, {end.x, pixel.y}, end, {pixel.x, end.y}}, from, to, tint);
      continue;
    }
    // From the glyph's pixels to the place's units. The y is turned round below, as glyphs count
    // downwards.
    float unit = 1 / (drawn * shrink);
    glm::vec2 upper = place + glyph.corner * glm::vec2(unit, -unit);
    glm::vec2 lower = upper + (to - from) * glm::vec2(unit, -unit);
    auto middle = (upper + lower) * 0.5f;
    auto put = [&](float x, float y) {
      // Leans by a fifth of the height above the letter's place: 10 up moves 2 to the right, and
      // points level with it stay.
      glm::vec2 point{letter.slanted ? x + (y - place.y) * 0.2f : x, y};
      if (single) {
        auto fromMiddle = point - middle;
        point = middle + single->offset + single->x * fromMiddle.x + single->y * fromMiddle.y;
      }
      return _place(point);
    };
    Quad(*glyph.texture,
         {put(upper.x, upper.y), put(lower.x, upper.y), put(lower.x, lower.y), put(upper.x, lower.y)}, from,
         to, tint);
  }
}

PixelBox Painter::PixelsOf(Box box) const {
  // In a turned place each of the four corners can be the outermost, so two wouldn't do.
  auto a = _place(box.min), b = _place(box.max), c = _place({box.min.x, box.max.y}),
       d = _place({box.max.x, box.min.y});
  auto low = glm::round(glm::min(glm::min(a, b), glm::min(c, d)));
  auto high = glm::round(glm::max(glm::max(a, b), glm::max(c, d)));
  // Turning a float beyond the range of int into one is undefined, so huge boxes are cut off
  // first.
  auto whole = [](float value) { return static_cast<int>(std::clamp(value, -1e6f, 1e6f)); };
  return {whole(low.x), whole(low.y), whole(high.x), whole(high.y)};
}

void Painter::BeginMasked() {
  // What has gathered belongs to the old target and must be sent before the change.
  Flush();
  // The layer is as large as the bounds, so that pixel coordinates mean the same on it.
  _layers.push_back({TakeLayer(_bounds.Width(), _bounds.Height()), _target, _clip});
  _target = _layers.back().texture.get();
  _renderer.SetTarget(_target);
  _renderer.Clear(Color::clear, _clip);
}

void Painter::BeginMask() {
  Flush();
  // The mask gets the clip that held when the layer began, whatever the content changed it to
  // since. This needs a BeginMasked that is still open.
  _clip = _layers.back().clip;
  _blend = Blend::Mask;
}

void Painter::EndMasked() {
  Flush();
  _blend = Blend::Over;
  auto layer = std::move(_layers.back());
  _layers.pop_back();
  _target = layer.below;
  _renderer.SetTarget(_target);
  glm::vec2 size{_bounds.right, _bounds.bottom};
  // The layer lies pixel on pixel over the target. Its colours are finished, so it is drawn in
  // plain white.
  Quad(*layer.texture, {glm::vec2(0), {size.x, 0}, size, {0, size.y}}, {0, 0}, size, {255, 255, 255, 255});
  // Must be sent before the layer goes back to the spare ones, where the next BeginMasked may
  // clear it or discard it.
  Flush();
  _texture = nullptr;
  SpareLayers().push_back(std::move(layer.texture));
}

}  // namespace engine
