/*
 * Paints indexed triangles into the pixels of the target texture, on the processor. Draw limits
 * the clip to the target, then walks the indices: six that form an upright rectangle go to
 * RectangleFiller, which reuses texture rows already brought to width, and any others go by threes
 * to FillTriangle, which works out a span for each row. Both find texels by fixed-point places,
 * tint them and lay them down according to the blend. A target has to be set before Clear or Draw.
 * Scratch rows belong to the thread and outlive the call.
 */
#include "engine/draw/soft_renderer.h"

#include <climits>

#include "engine/draw/pixel_rows.h"

namespace engine {
namespace {

using Pixel = Texture::Pixel;

// Two parts of a pixel side by side in one number, with room between them.
constexpr uint32_t halves = 0x00FF00FF;

// `part` is the share of b, from 0 to 256. Each sum is at most 255 * 256, which fits in 16 bits,
// so no part spills into its neighbour. The high pair is masked where it stands instead of being
// shifted down and up again.
uint32_t Mix(uint32_t a, uint32_t b, uint32_t part) {
  uint32_t low = ((a & halves) * (256 - part) + (b & halves) * part) >> 8;
  uint32_t high = ((a >> 8) & halves) * (256 - part) + ((b >> 8) & halves) * part;
  return (low & halves) | (high & ~halves);
}

// Quicker than std::floor, which is a call here.
int Floor(float value) {
  // The cast cuts towards zero, so a negative fraction comes out one too high: -1.5 gives -1,
  // which is greater, and one is taken off. The value must fit an int.
  int whole = static_cast<int>(value);
  return whole - (static_cast<float>(whole) > value);
}

// Places in the texture are in 256ths of a pixel, and whole pixels are their middles.
int Fixed(float place) { return Floor(place * 256 + 0.5f); }

// So far behind the start. Wherever in a texture a picture lies, it is the same.
int FixedBehind(float start, float way) {
  // The whole part is split off first, so that float rounding acts on small numbers only. Start
  // 1000.25 and way 0.5 give 256000 + 192.
  int whole = Floor(start);
  return whole * 256 + Fixed(start - static_cast<float>(whole) + way);
}

// A bare view that owns nothing: the texture must stay alive and unchanged in size while it is
// used.
struct Source {
  explicit Source(const Texture& texture)
      : pixels(texture.Pixels().data()), width(texture.Width()), height(texture.Height()) {}

  // Places outside take the nearest edge texel, so neighbours can be asked for without a check.
  uint32_t Texel(int x, int y) const {
    uint32_t value;
    std::memcpy(&value, &pixels[std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1)], 4);
    return value;
  }
  // Mixes up to four texels, with x and y in 256ths. An x of 384 is halfway between columns 1 and
  // 2. Where a fraction is 0, the neighbour on that side is not read.
  uint32_t At(int x, int y) const {
    int left = x >> 8, top = y >> 8;
    auto partX = static_cast<uint32_t>(x & 255), partY = static_cast<uint32_t>(y & 255);
    auto upper = partX ? Mix(Texel(left, top), Texel(left + 1, top), partX) : Texel(left, top);
    if (!partY) return upper;
    auto lower = partX ? Mix(Texel(left, top + 1), Texel(left + 1, top + 1), partX) : Texel(left, top + 1);
    return Mix(upper, lower, partY);
  }

  const Pixel* pixels;
  int width, height;
};

// First pixel whose middle lies at or behind an edge.
int FirstAfter(float edge) { return -Floor(0.5f - edge); }

// A row of pixels, ready to be laid over others.
struct Row {
  // Only grows, so its size says nothing about the row in it; each method is told the count.
  std::vector<Pixel> pixels;
  bool isOpaque = false, isClear = false;

  // What is in the buffer is left from earlier rows. The caller has to write the first `count`
  // pixels before using them.
  Pixel* Begin(int count) {
    if (pixels.size() < static_cast<size_t>(count)) pixels.resize(static_cast<size_t>(count));
    return pixels.data();
  }
  void Tint(int count, Pixel color) {
    if (color != Pixel{255, 255, 255, 255}) PixelRows::Tint(pixels.data(), pixels.data(), count, color);
  }
  // Finds in one pass whether Put can take a shortcut. It has to come after tinting, as a tint can
  // make an opaque row translucent.
  void Measure(int count) {
    uint32_t all = ~0u, any = 0;
    for (int i = 0; i < count; ++i) {
      uint32_t pixel;
      std::memcpy(&pixel, pixels.data() + i, 4);
      all &= pixel;
      any |= pixel;
    }
    // Alpha is the last byte, which is the top one of the number on a little-endian machine.
    isOpaque = all >> 24 == 255;
    isClear = any == 0;
  }
  // Mask is asked for first, so the shortcuts hold for other blends only. A row that was not
  // measured has both flags false and is laid over in full.
  void Put(Pixel* to, int count, Blend blend) const {
    if (blend == Blend::Mask)
      PixelRows::Mask(to, pixels.data(), count);
    else if (isOpaque)
      std::memcpy(to, pixels.data(), static_cast<size_t>(count) * sizeof(Pixel));
    else if (!isClear)
      PixelRows::LayOver(to, pixels.data(), count);
  }
};

void FillWith(Pixel* to, int count, uint32_t pixel) {
  for (int i = 0; i < count; ++i) std::memcpy(to + i, &pixel, 4);
}

// Places in a line are in 65536ths. As the steps are even, the two ends bound everything between
// them. The last texel is ruled out because its right or lower neighbour is read too: with a width
// of 4, column 2 is the last that passes. 64 bits keep a long row from overflowing.
bool IsInside(const PixelRows::Line& line, int count, const Source& source) {
  auto holds = [count](int first, int step, int size) {
    auto last = first + int64_t{step} * (count - 1);
    return std::min<int64_t>(first, last) >= 0 && std::max<int64_t>(first, last) >> 16 < size - 1;
  };
  return holds(line.x, line.stepX, source.width) && holds(line.y, line.stepY, source.height);
}

void Sample(Pixel* to, int count, const Source& source, PixelRows::Line line) {
  // Decided once for the row: inside, four texels are read straight from memory; otherwise each
  // read is held to the edges by At.
  bool isInside = IsInside(line, count, source);
  for (int i = 0; i < count; ++i, line.x += line.stepX, line.y += line.stepY) {
    if (isInside) {
      auto* upper = source.pixels + (line.y >> 16) * source.width + (line.x >> 16);
      PixelRows::Between(to + i, upper, upper + source.width, line.x >> 8 & 255, line.y >> 8 & 255);
    } else {
      auto pixel = source.At(line.x >> 8, line.y >> 8);
      std::memcpy(to + i, &pixel, 4);
    }
  }
}

// One side of a triangle, by the middles of rows.
struct Side {
  // A flat side divides by zero, but its slope is not used: no row's middle lies between its ends,
  // so FillTriangle picks the other side for every row.
  Side(const Vertex& from, const Vertex& to)
      : start(from.position), slope((to.position.x - from.position.x) / (to.position.y - from.position.y)) {}
  float At(float y) const { return start.x + (y - start.y) * slope; }
  glm::vec2 start;
  float slope;
};

// What changes evenly over a triangle: the place in the texture and the colour.
using Values = std::array<float, 6>;

// Its fraction of the texture's size may miss a place by a trace, and differently elsewhere.
float PlaceOf(float fraction, int size) {
  // Taking off half a pixel makes the middles of texels whole numbers: 0.5 of 4 pixels is place
  // 1.5, between texels 1 and 2.
  return static_cast<float>(Fixed(fraction * static_cast<float>(size) - 0.5f)) / 256;
}

Values ValuesOf(const Vertex& vertex, const Source& source) {
  return {PlaceOf(vertex.place.x, source.width), PlaceOf(vertex.place.y, source.height),
          static_cast<float>(vertex.color[0]),   static_cast<float>(vertex.color[1]),
          static_cast<float>(vertex.color[2]),   static_cast<float>(vertex.color[3])};
}

// Each row is a span between the long side, from the top corner to the bottom one, and whichever
// short side is at that height. Texture places and colours change evenly, so two slopes for each
// value serve the whole triangle.
void FillTriangle(Texture& target, const Source& source, std::array<const Vertex*, 3> corners, PixelBox clip,
                  Blend blend) {
  // Equal heights are ordered by x. Two triangles that share a side therefore compute it from the
  // same end and get the same numbers, which leaves neither a gap nor a doubled pixel along it.
  auto sort = [](auto*& upper, auto*& lower) {
    auto &a = upper->position, &b = lower->position;
    if (b.y < a.y || (b.y == a.y && b.x < a.x)) std::swap(upper, lower);
  };
  auto& [a, b, c] = corners;
  sort(a, b);
  sort(b, c);
  sort(a, b);
  // The top row counts and the bottom one does not, so triangles that meet at a height do not both
  // paint it.
  int top = std::max(clip.top, FirstAfter(a->position.y));
  int bottom = std::min(clip.bottom, FirstAfter(c->position.y));
  auto ab = b->position - a->position, ac = c->position - a->position;
  // Twice the area, with a sign that depends on which way the corners turn. The sign cancels in
  // the slopes below; zero would be a divisor there.
  float area = ab.x * ac.y - ab.y * ac.x;
  if (area == 0 || top >= bottom) return;

  bool sameColor = a->color == b->color && a->color == c->color;
  bool samePlace = a->place == b->place && a->place == c->place;
  auto atA = ValuesOf(*a, source), atB = ValuesOf(*b, source), atC = ValuesOf(*c, source);
  Values perX, perY;
  // With one colour only the two places get slopes. The other entries stay unset and must not be
  // read. For ab {4, 0}, ac {0, 4} and a value rising by 8 along ab, perX is 8 * 4 / 16 = 2.
  for (size_t i = 0; i < (sameColor ? 2 : atA.size()); ++i) {
    float alongAb = atB[i] - atA[i], alongAc = atC[i] - atA[i];
    perX[i] = (alongAb * ac.y - alongAc * ab.y) / area;
    perY[i] = (alongAc * ab.x - alongAb * ac.x) / area;
  }

  thread_local Row row;
  Side longSide(*a, *c), upperSide(*a, *b), lowerSide(*b, *c);
  for (int y = top; y < bottom; ++y) {
    float middle = static_cast<float>(y) + 0.5f;
    float oneEnd = longSide.At(middle);
    float otherEnd = (middle < b->position.y ? upperSide : lowerSide).At(middle);
    // `start` is where the row begins without the clip, and `left` where painting begins.
    int start = FirstAfter(std::min(oneEnd, otherEnd)), left = std::max(clip.left, start);
    int count = std::min(clip.right, FirstAfter(std::max(oneEnd, otherEnd))) - left;
    if (count <= 0) continue;
    float dy = middle - a->position.y;
    auto behindA = [&](size_t i, int x) {
      return perX[i] * (static_cast<float>(x) + 0.5f - a->position.x) + perY[i] * dy;
    };
    auto fixed = [](float value) { return static_cast<int>(std::lrint(value * 65536)); };
    // The 128 is half of a 256th, so that the later shift by 8 rounds instead of cutting off.
    auto placeAt = [&](size_t i, int x) { return fixed(atA[i]) + fixed(behindA(i, x)) + 128; };
    // From where the row begins, also where only a part of it is painted: each pixel is then the same.
    PixelRows::Line line{placeAt(0, start), placeAt(1, start), fixed(perX[0]), fixed(perX[1])};
    // Whole steps are added in integers, so a clipped row meets the very places that the full row
    // would.
    line.x += line.stepX * (left - start);
    line.y += line.stepY * (left - start);
    auto* to = target.Row(y) + left;
    // Samples, tints and lays in one go. It needs one colour for the row and places that all have
    // their neighbours; other cases go through the scratch row.
    if (sameColor && !samePlace && blend == Blend::Over && IsInside(line, count, source)) {
      PixelRows::LayLine(to, source.pixels, source.width, line, count, a->color);
      continue;
    }
    auto* pixels = row.Begin(count);
    if (samePlace)
      FillWith(pixels, count, source.At(Fixed(atA[0]), Fixed(atA[1])));
    else
      Sample(pixels, count, source, line);
    if (sameColor) {
      row.Tint(count, a->color);
    } else {
      for (int x = 0; x < count; ++x)
        for (size_t part = 0; part < 4; ++part) {
          // The colour is worked out anew for every pixel. Rounding may carry it slightly past 0
          // or 255, hence the clamp before it becomes a byte.
          float tint = atA[part + 2] + behindA(part + 2, left + x);
          pixels[x][part] =
              TimesByte(pixels[x][part], static_cast<int>(std::clamp(tint + 0.5f, 0.0f, 255.0f)));
        }
    }
    row.Put(to, count, blend);
  }
}

// An upright rectangle of one colour, which is what most of the interface consists of. Each row of the
// texture is brought to its width once.
class RectangleFiller {
 public:
  // `from` is the upper left corner and `to` the lower right one. IsRectangle has made sure that
  // they differ in both directions, which the two divisions rely on.
  void Fill(Texture& target, const Source& source, const Vertex& from, const Vertex& to, PixelBox clip,
            Blend blend) {
    int left = std::max(clip.left, FirstAfter(from.position.x));
    int right = std::min(clip.right, FirstAfter(to.position.x));
    int top = std::max(clip.top, FirstAfter(from.position.y));
    int bottom = std::min(clip.bottom, FirstAfter(to.position.y));
    _count = right - left;
    if (_count <= 0 || top >= bottom) return;
    _color = from.color;
    auto start = ValuesOf(from, source), end = ValuesOf(to, source);
    float stepX = (end[0] - start[0]) / (to.position.x - from.position.x);
    float stepY = (end[1] - start[1]) / (to.position.y - from.position.y);
    SetColumns(start[0], from.position.x, left, stepX, source.width);
    // Kept rows are known by their number alone. Texture, colour or columns may have changed since
    // the last rectangle, so all of them are forgotten.
    _upperAt = _lowerAt = _mixedAt = INT_MIN;

    for (int y = top; y < bottom; ++y) {
      int place = FixedBehind(start[1], (static_cast<float>(y) + 0.5f - from.position.y) * stepY);
      // When shrinking, rows of the texture are skipped and keeping them gains little. A constant
      // row cannot go this way, because SetColumns fills no columns for it.
      if (stepY > 1 && !_isConstant && blend == Blend::Over)
        LayShrunk(target.Row(y) + left, source, place);
      else
        RowAt(source, place).Put(target.Row(y) + left, _count, blend);
    }
  }

 private:
  // The result is one of the three kept rows and is overwritten by later calls, so it has to be
  // used at once. Place 1152 is row 4 with part 128: an even mix of rows 4 and 5.
  const Row& RowAt(const Source& source, int place) {
    int row = std::clamp(place >> 8, -1, source.height - 1), part = place & 255;
    if (row != _upperAt) {
      // Going down, the old lower row is usually the new upper one. If 3 and 4 are held and 4 is
      // wanted, the swap alone does it.
      std::swap(_upper, _lower);
      std::swap(_upperAt, _lowerAt);
      if (row != _upperAt) Bring(source, row, _upper);
      _upperAt = row;
      _mixedAt = INT_MIN;
    }
    if (part == 0) return _upper;
    if (_lowerAt != row + 1) {
      Bring(source, row + 1, _lower);
      _lowerAt = row + 1;
    }
    // Target rows that fall on the same place, as when one texel row is stretched far, reuse the
    // mix.
    if (_mixedAt != place) {
      PixelRows::Mix(_mixed.Begin(_count), _upper.pixels.data(), _lower.pixels.data(), part, _count);
      _mixed.isOpaque = _upper.isOpaque && _lower.isOpaque;
      _mixed.isClear = _upper.isClear && _lower.isClear;
      _mixedAt = place;
    }
    return _mixed;
  }

  // Where each row of the texture is needed only once, two are mixed before they are brought to its width.
  void LayShrunk(Pixel* to, const Source& source, int place) const {
    auto row = [&](int y) { return source.pixels + std::clamp(y, 0, source.height - 1) * source.width; };
    PixelRows::LayBetween(to, row(place >> 8), row((place >> 8) + 1), place & 255, _columns.data(), _count,
                          _color);
  }

  // Each from its own place on the target, so that a picture is the same in whatever parts it is painted.
  void SetColumns(float start, float edge, int left, float step, int width) {
    auto placeAt = [&](int i) {
      return FixedBehind(start, (static_cast<float>(left + i) + 0.5f - edge) * step);
    };
    int first = placeAt(0), last = placeAt(_count - 1);
    _first = first >> 8;
    _isConstant = step == 0 || width == 1;
    // Whole texels, one for each pixel, and all within the texture: Bring can then tint straight
    // from it. From place 1280, ten columns must end at 3584.
    _isExact = (first & 255) == 0 && last - first == (_count - 1) * 256 && first >= 0 && last >> 8 < width;
    // Must come before the columns are made: a texture one pixel wide has no right neighbour.
    if (_isConstant) return;
    _columns.clear();
    for (int i = 0; i < _count; ++i) {
      int place = std::clamp(placeAt(i), 0, (width - 1) * 256);
      // The left texel stops at the last but one, so the right one exists. With a width of 4,
      // place 768 becomes texel 2 with the whole weight of 256 on texel 3.
      int texel = std::min(place >> 8, width - 2);
      _columns.emplace_back(texel, place - texel * 256);
    }
  }

  void Bring(const Source& source, int y, Row& row) const {
    auto* to = row.Begin(_count);
    // RowAt asks for row -1 above the texture and for one past the end below it; both become the
    // edge row.
    y = std::clamp(y, 0, source.height - 1);
    auto* from = source.pixels + y * source.width;
    if (_isExact) {
      PixelRows::Tint(to, from + _first, _count, _color);
    } else if (_isConstant) {
      auto pixel = source.At(_first << 8, y << 8);
      FillWith(to, _count, pixel);
      row.Tint(_count, _color);
    } else {
      PixelRows::Bring(to, from, _columns.data(), _count);
      row.Tint(_count, _color);
    }
    row.Measure(_count);
  }

  int _count = 0;
  Pixel _color{};
  std::vector<PixelRows::Column> _columns;
  // The texel of the first column, for exact and constant rows.
  int _first = 0;
  bool _isConstant = false, _isExact = false;  // one column for all, or each pixel as it is
  Row _upper, _lower, _mixed;
  // Which texture row the first two hold, and for the mix its place in 256ths.
  int _upperAt = 0, _lowerAt = 0, _mixedAt = 0;
};

// Whether six indices make an upright rectangle, from its corner 0 to its corner 2. What lies flat in space
// may miss that by a trace.
bool IsRectangle(std::span<const Vertex> vertices, std::span<const int> six) {
  // The indices must run 0, 1, 2, 0, 2, 3. Positions may differ by a trace, but places and colours
  // must be equal. Corner 0 has to be the upper left one, so mirrored rectangles are painted as
  // triangles.
  if (six[3] != six[0] || six[4] != six[2]) return false;
  auto &a = vertices[six[0]], &b = vertices[six[1]], &c = vertices[six[2]], &d = vertices[six[5]];
  auto same = [](float x, float y) { return std::abs(x - y) < 0.01f; };
  return same(a.position.x, d.position.x) && same(a.position.y, b.position.y) &&
         same(b.position.x, c.position.x) && same(c.position.y, d.position.y) &&
         a.position.x < c.position.x && a.position.y < c.position.y && a.place.x == d.place.x &&
         a.place.y == b.place.y && b.place.x == c.place.x && c.place.y == d.place.y && a.color == b.color &&
         a.color == c.color && a.color == d.color;
}

}  // namespace

void SoftRenderer::Clear(Color color, PixelBox part) {
  part = part.Within(_target->Bounds());
  auto byte = [](float value) {
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
  };
  // Colours are stored multiplied by alpha: white at half alpha becomes 128 in all four parts.
  Texture::Pixel pixel{byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a),
                       byte(color.a)};
  for (int y = part.top; y < part.bottom; ++y)
    std::fill(_target->Row(y) + part.left, _target->Row(y) + std::max(part.left, part.right), pixel);
}

void SoftRenderer::Draw(const Texture& texture, std::span<const Vertex> vertices,
                        std::span<const int> indices, PixelBox clip, Blend blend) {
  clip = clip.Within(_target->Bounds());
  if (clip.Empty()) return;
  Source source(texture);
  thread_local RectangleFiller rectangles;
  // One or two indices left at the end are ignored.
  while (indices.size() >= 3) {
    if (indices.size() >= 6 && IsRectangle(vertices, indices)) {
      rectangles.Fill(*_target, source, vertices[indices[0]], vertices[indices[2]], clip, blend);
      indices = indices.subspan(6);
      continue;
    }
    FillTriangle(*_target, source, {&vertices[indices[0]], &vertices[indices[1]], &vertices[indices[2]]},
                 clip, blend);
    indices = indices.subspan(3);
  }
}

}  // namespace engine
