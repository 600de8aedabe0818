/*
 * Makes a frame in two steps: Update lets `draw` run, which only records strokes and mixes a
 * checksum of each into the tiles it touches, then compares these sums with the last frame's and
 * paints where they differ. Another texture that is drawn into has one sum for all of it, which
 * goes into the tiles when that texture is drawn, so changes inside it reach the picture. Strokes
 * hold bare pointers, so their textures must live until Update ends. Calls made outside Update go
 * straight to the direct renderer.
 */
#include "engine/draw/repainter.h"

#include <bit>

namespace engine {
namespace {

constexpr int tileSide = 32;  // pixels

int TilesFor(int pixels) { return (pixels + tileSide - 1) / tileSide; }

// The turn and the product make the order count: the same strokes in another order give another
// sum. A value must consist of whole 32-bit words; three vertices make fifteen.
template <class Value>
uint64_t Summed(uint64_t sum, const Value& value) {
  for (auto word : std::bit_cast<std::array<uint32_t, sizeof(Value) / 4>>(value))
    sum = (std::rotl(sum, 23) ^ word) * 0x9E3779B97F4A7C15;
  return sum;
}

PixelBox PixelsAround(glm::vec2 a, glm::vec2 b, glm::vec2 c) {
  auto whole = [](glm::vec2 place) { return glm::ivec2(glm::clamp(place, -1.0f, 1e6f)); };
  // The clamp keeps far places within what an int can hold. The right and lower edges are
  // exclusive, hence the 1: from 10.2 to 20.7 gives 10 to 21.
  auto low = whole(glm::min(a, glm::min(b, c))), high = whole(glm::max(a, glm::max(b, c))) + 1;
  return {low.x, low.y, high.x, high.y};
}

}  // namespace

// One less than the machine's threads, at most 4; an unknown number is told as 0 and gives 0 too.
Repainter::Repainter() : _crew(std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 0, 4)) {}

std::span<const PixelBox> Repainter::Update(Texture& picture, const std::function<void()>& draw) {
  _picture = &picture;
  _isAllChanged = !picture.TakeChanged().Empty();  // a new one
  _columns = TilesFor(picture.Width());
  // The last frame's sums move aside before the new ones start from zero.
  _tiles.swap(_lastTiles);
  _tiles.assign(static_cast<size_t>(_columns * TilesFor(picture.Height())), 0);
  _textures.clear();
  ScopedSubscription updating = Subscription::FromAction([this] {
    _picture = nullptr;
    _strokes.clear();
    _vertices.clear();
    _indices.clear();
  });
  draw();
  FindChangedParts();
  if (!_changed.empty()) Paint();
  return _changed;
}

// One box for each run of rows with changes, as each box costs another pass over all triangles.
void Repainter::FindChangedParts() {
  _changed.clear();
  if (_isAllChanged || _tiles.size() != _lastTiles.size()) return _changed.push_back(_picture->Bounds());
  for (size_t i = 0; i < _tiles.size(); ++i) {
    if (_tiles[i] == _lastTiles[i]) continue;
    int left = static_cast<int>(i) % _columns * tileSide, top = static_cast<int>(i) / _columns * tileSide;
    // Neighbouring rows share an edge and are joined: after row 0, whose bottom is 32, row 1
    // starts at 32 and goes into the same box, while row 2 at 64 begins another.
    if (_changed.empty() || _changed.back().bottom < top) _changed.emplace_back();
    _changed.back() =
        _changed.back().Around(_picture->Bounds().Within({left, top, left + tileSide, top + tileSide}));
  }
}

Repainter::Sum& Repainter::SumOf(const Texture& texture) {
  for (auto& [known, sum] : _textures)
    if (known == &texture) return sum;
  return _textures.emplace_back(&texture, Summed(0, &texture)).second;
}

void Repainter::Note(Sum what, PixelBox part) {
  if (_target != _picture) {
    auto& sum = SumOf(*_target);
    sum = Summed(sum, what);
    return;
  }
  part = part.Within(_picture->Bounds());
  if (part.Empty()) return;
  for (int row = part.top / tileSide; row < TilesFor(part.bottom); ++row)
    for (int column = part.left / tileSide; column < TilesFor(part.right); ++column) {
      auto& tile = _tiles[static_cast<size_t>(row * _columns + column)];
      tile = Summed(tile, what);
    }
}

void Repainter::SetTarget(Texture* target) {
  _target = target;
  _direct.SetTarget(target);
}

void Repainter::Record(Stroke stroke, std::span<const Vertex> vertices, std::span<const int> indices) {
  stroke.target = _target;
  // Offsets, as the vectors may move while they grow. The indices stay relative to the stroke's
  // own first vertex.
  stroke.firstVertex = _vertices.size();
  stroke.vertexCount = vertices.size();
  stroke.firstIndex = _indices.size();
  stroke.indexCount = indices.size();
  _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
  _indices.insert(_indices.end(), indices.begin(), indices.end());
  _strokes.push_back(stroke);
}

void Repainter::Clear(Color color, PixelBox part) {
  if (!_picture) return _direct.Clear(color, part);
  Note(Summed(Summed(0, color), part), part);
  Record({.clip = part, .color = color});
}

void Repainter::Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
                     PixelBox clip, Blend blend) {
  if (!texture.IsThere()) return;
  if (!_picture) return _direct.Draw(texture, vertices, indices, clip, blend);
  Record({.texture = &texture, .clip = clip, .blend = blend}, vertices, indices);
  // The sums know a texture by its address, not by its pixels, so new pixels in it mean painting
  // everything.
  if (!texture.TakeChanged().Empty()) _isAllChanged = true;
  auto manner = Summed(Summed(SumOf(texture), clip), blend);
  for (; indices.size() >= 3; indices = indices.subspan(3)) {
    auto &a = vertices[indices[0]], &b = vertices[indices[1]], &c = vertices[indices[2]];
    Note(Summed(manner, std::array{a, b, c}), PixelsAround(a.position, b.position, c.position).Within(clip));
  }
}

void Repainter::Paint() {
  std::span<const Stroke> left = _strokes;
  while (!left.empty()) {
    // Runs go in the order drawn, as a later one may draw the texture that an earlier one filled.
    auto end = std::ranges::find_if(left, [&](auto& stroke) { return stroke.target != left[0].target; });
    auto count = static_cast<size_t>(end - left.begin());
    Paint(left.first(count));
    left = left.subspan(count);
  }
}

void Repainter::Paint(std::span<const Stroke> strokes) {
  // Bands don't overlap, so no two threads write the same pixels.
  constexpr int bandHeight = 64;
  auto* target = strokes[0].target;
  _bands.clear();
  auto divide = [&](PixelBox part) {
    for (int top = part.top; top < part.bottom; top += bandHeight)
      _bands.push_back({part.left, top, part.right, std::min(top + bandHeight, part.bottom)});
  };
  if (target == _picture)
    std::ranges::for_each(_changed, divide);
  else
    divide(target->Bounds());
  _crew.Do(static_cast<int>(_bands.size()),
           [&](int i) { PaintWithin(_bands[static_cast<size_t>(i)], strokes); });
}

void Repainter::PaintWithin(PixelBox part, std::span<const Stroke> strokes) const {
  SoftRenderer renderer;
  renderer.SetTarget(strokes[0].target);
  for (auto& stroke : strokes) {
    auto clip = stroke.clip.Within(part);
    if (clip.Empty()) continue;
    if (stroke.texture)
      renderer.Draw(*stroke.texture, std::span(_vertices).subspan(stroke.firstVertex, stroke.vertexCount),
                    std::span(_indices).subspan(stroke.firstIndex, stroke.indexCount), clip, stroke.blend);
    else
      renderer.Clear(stroke.color, clip);
  }
}

}  // namespace engine
