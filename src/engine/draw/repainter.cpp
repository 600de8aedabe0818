#include "engine/draw/repainter.h"

#include <bit>

namespace engine {
namespace {

constexpr int tileSide = 32;  // pixels

int TilesFor(int pixels) { return (pixels + tileSide - 1) / tileSide; }

template <class Value>
uint64_t Summed(uint64_t sum, const Value& value) {
  for (auto word : std::bit_cast<std::array<uint32_t, sizeof(Value) / 4>>(value))
    sum = (std::rotl(sum, 23) ^ word) * 0x9E3779B97F4A7C15;
  return sum;
}

PixelBox PixelsAround(glm::vec2 a, glm::vec2 b, glm::vec2 c) {
  auto whole = [](glm::vec2 place) { return glm::ivec2(glm::clamp(place, -1.0f, 1e6f)); };
  auto low = whole(glm::min(a, glm::min(b, c))), high = whole(glm::max(a, glm::max(b, c))) + 1;
  return {low.x, low.y, high.x, high.y};
}

}  // namespace

std::span<const PixelBox> Repainter::Update(Texture& picture, const std::function<void()>& draw) {
  _picture = &picture;
  ScopedSubscription updating =
      Subscription::FromAction([this] { _picture = nullptr, _isComparing = false; });
  Compare(draw);
  FindChangedParts();
  if (!_changed.empty()) draw();
  return _changed;
}

void Repainter::Compare(const std::function<void()>& draw) {
  _isAllChanged = !_picture->TakeChanged().Empty();  // a new one
  _columns = TilesFor(_picture->Width());
  _tiles.swap(_lastTiles);
  _tiles.assign(static_cast<size_t>(_columns * TilesFor(_picture->Height())), 0);
  _textures.clear();
  _isComparing = true;
  draw();
  _isComparing = false;
}

// One box for each run of rows with changes, as each box costs another pass over all triangles.
void Repainter::FindChangedParts() {
  _changed.clear();
  if (_isAllChanged || _tiles.size() != _lastTiles.size()) return _changed.push_back(_picture->Bounds());
  for (size_t i = 0; i < _tiles.size(); ++i) {
    if (_tiles[i] == _lastTiles[i]) continue;
    int left = static_cast<int>(i) % _columns * tileSide, top = static_cast<int>(i) / _columns * tileSide;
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

template <class Paint>
void Repainter::PaintWithin(PixelBox clip, Paint paint) {
  if (_target != _picture) return paint(clip);
  for (auto& part : _changed) paint(clip.Within(part));
}

void Repainter::SetTarget(Texture* target) {
  _target = target;
  _renderer.SetTarget(target);
}

void Repainter::Clear(Color color, PixelBox part) {
  if (_isComparing) return Note(Summed(Summed(0, color), part), part);
  PaintWithin(part, [&](PixelBox within) { _renderer.Clear(color, within); });
}

void Repainter::Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
                     PixelBox clip, Blend blend) {
  if (!_isComparing)
    return PaintWithin(clip,
                       [&](PixelBox within) { _renderer.Draw(texture, vertices, indices, within, blend); });
  if (!texture.TakeChanged().Empty()) _isAllChanged = true;
  auto manner = Summed(Summed(SumOf(texture), clip), blend);
  for (; indices.size() >= 3; indices = indices.subspan(3)) {
    auto &a = vertices[indices[0]], &b = vertices[indices[1]], &c = vertices[indices[2]];
    Note(Summed(manner, std::array{a, b, c}), PixelsAround(a.position, b.position, c.position).Within(clip));
  }
}

}  // namespace engine
