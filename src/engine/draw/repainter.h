#pragma once

#include <functional>

#include "engine/core/crew.h"
#include "engine/draw/soft_renderer.h"

namespace engine {

// Draws in memory, and keeps one picture up to date by painting only those parts of it that change. Other
// threads paint them.
class Repainter final : public Renderer {
 public:
  Repainter();

  // `draw` draws the whole picture with this renderer. Gives the parts that were painted anew.
  std::span<const PixelBox> Update(Texture& picture, const std::function<void()>& draw);

  void SetTarget(Texture* target) override;
  void Clear(Color color, PixelBox part) override;
  void Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
            PixelBox clip, Blend blend) override;
  void ReadBack(Texture&) override {}

 private:
  // A checksum of all that was drawn somewhere, in its order.
  using Sum = uint64_t;

  // Something drawn, which is painted when all is known.
  struct Stroke {
    Texture* target;
    const Texture* texture;  // none where the part is cleared
    PixelBox clip;
    Color color{};
    Blend blend = Blend::Over;
    size_t firstVertex = 0, vertexCount = 0, firstIndex = 0, indexCount = 0;
  };

  void FindChangedParts();
  // To the tiles that the part touches, or to the other texture that is drawn into.
  void Note(Sum what, PixelBox part);
  Sum& SumOf(const Texture& texture);
  void Record(Stroke stroke, std::span<const Vertex> vertices = {}, std::span<const int> indices = {});
  void Paint();
  // All onto the same texture.
  void Paint(std::span<const Stroke> strokes);
  void PaintWithin(PixelBox part, std::span<const Stroke> strokes) const;

  SoftRenderer _direct;  // for whoever draws at another time
  Texture* _target = nullptr;
  Texture* _picture = nullptr;  // while it is updated
  std::vector<Stroke> _strokes;
  std::vector<Vertex> _vertices;
  std::vector<int> _indices;

  bool _isAllChanged = false;
  int _columns = 0;
  std::vector<Sum> _tiles, _lastTiles;  // row by row
  std::vector<std::pair<const Texture*, Sum>> _textures;
  std::vector<PixelBox> _changed, _bands;
  Crew _crew;
};

}  // namespace engine
