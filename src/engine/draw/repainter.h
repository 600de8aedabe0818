#pragma once

#include <functional>

#include "engine/draw/soft_renderer.h"

namespace engine {

// Draws in memory, and keeps one picture up to date by drawing only those parts of it that change.
class Repainter final : public Renderer {
 public:
  // `draw` paints the whole picture with this renderer. It is called once to learn what differs from the last
  // time, and once more if anything does. Gives the parts that were painted anew.
  std::span<const PixelBox> Update(Texture& picture, const std::function<void()>& draw);

  void SetTarget(Texture* target) override;
  void Clear(Color color, PixelBox part) override;
  void Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
            PixelBox clip, Blend blend) override;
  void ReadBack(Texture&) override {}

 private:
  // A checksum of all that was drawn somewhere, in its order.
  using Sum = uint64_t;

  void Compare(const std::function<void()>& draw);
  void FindChangedParts();
  // To the tiles that the part touches, or to the other texture that is drawn into.
  void Note(Sum what, PixelBox part);
  Sum& SumOf(const Texture& texture);
  template <class Paint>
  void PaintWithin(PixelBox clip, Paint paint);

  SoftRenderer _renderer;
  Texture* _target = nullptr;
  Texture* _picture = nullptr;  // while it is updated
  bool _isComparing = false;
  bool _isAllChanged = false;
  int _columns = 0;
  std::vector<Sum> _tiles, _lastTiles;  // row by row
  std::vector<std::pair<const Texture*, Sum>> _textures;
  std::vector<PixelBox> _changed;
};

}  // namespace engine
