/*
 * Keeps the quads of visuals that stand still and repeats them, moved by as much as the view has
 * shifted. Add and Remove just note changes; Prepare works them off for a camera, picturing new
 * visuals through a Recorder and sorting them in, and pictures all anew when the view has turned
 * or zoomed. DrawBefore then walks the sorted list from where it last stopped, so its calls must
 * follow Prepare and come with rising ranks.
 */
#include "engine/draw/still_visuals.h"

#include <bit>

#include "engine/draw/camera.h"

namespace engine {
namespace {

// Keeps what is drawn as quads of one texture.
class Recorder final : public Renderer {
 public:
  explicit Recorder(std::vector<Vertex>& quads) : _quads(quads) {}

  void Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices, PixelBox,
            Blend blend) override {
    if (blend != Blend::Over || (this->texture && this->texture != &texture)) isMixed = true;
    this->texture = &texture;
    // Indices 0 1 2 0 2 3 are a quad, kept as corners 0 1 2 3. A lone triangle repeats its last
    // corner, 0 1 2 2, to fill four.
    while (indices.size() >= 3) {
      bool isQuad = indices.size() >= 6 && indices[3] == indices[0] && indices[4] == indices[2];
      for (size_t i : {0, 1, 2, isQuad ? 5 : 2}) _quads.push_back(vertices[static_cast<size_t>(indices[i])]);
      indices = indices.subspan(isQuad ? 6 : 3);
    }
  }
  void SetTarget(Texture*) override {}
  void Clear(Color, PixelBox) override {}
  void ReadBack(Texture&) override {}

  const Texture* texture = nullptr;
  bool isMixed = false;

 private:
  std::vector<Vertex>& _quads;
};

}  // namespace

// The bits of numbers that aren't negative rise as they do.
uint64_t DrawingRank(int sortingOrder, float beyondNearest) {
  // Taking away the lowest int makes orders start at 0, so they compare rightly without a sign.
  // Inverted bits put the farther first: 2.0 gives 0xBFFFFFFF, below the 0xC07FFFFF of 1.0.
  auto order = static_cast<uint64_t>(int64_t{sortingOrder} - std::numeric_limits<int>::min());
  return order << 32 | ~std::bit_cast<uint32_t>(beyondNearest);
}

StillVisuals& StillVisuals::All() {
  static auto& all = *new StillVisuals();
  return all;
}

void StillVisuals::Add(WorldVisual& visual) {
  _layers |= MaskOf(visual.Host().Layer());
  _new.push_back(&visual);
}

// One that is already pictured is known by its address alone from here on; Prepare compares it but
// doesn't follow it.
void StillVisuals::Remove(WorldVisual& visual) {
  if (std::erase(_new, &visual) == 0) _gone.push_back(&visual);
}

void StillVisuals::Prepare(const Camera& camera, const glm::mat4& view) {
  _camera = &camera;
  // Set to the end first, so that DrawBefore finds nothing to do if the camera shows none of these
  // layers.
  _next = _stills.size();
  if (!(camera.layers & _layers)) return;
  _next = 0;
  // Must come before the views are compared, or visuals that are gone would be drawn again for new
  // pictures. Their vertices stay behind as gaps until the next Sort.
  if (!_gone.empty()) {
    std::ranges::sort(_gone);
    std::erase_if(_stills, [&](auto& still) { return std::ranges::binary_search(_gone, still.visual); });
    _gone.clear();
  }
  if (glm::mat3(view) != glm::mat3(_view)) {
    for (auto& still : _stills) _new.push_back(still.visual);
    _stills.clear();
    _vertices.clear();
    _view = view;
  }
  if (!_new.empty()) {
    size_t oldCount = _stills.size();
    std::vector<WorldVisual*> others;
    for (auto* visual : std::exchange(_new, {}))
      if (!Picture(*visual)) others.push_back(visual);
    Sort(oldCount);
    for (auto* visual : others) visual->SetStill(false);
  }
  _shift = view[3] - _view[3];
}

// False for what can't be kept.
bool StillVisuals::Picture(WorldVisual& visual) {
  auto& host = visual.Host();
  auto place = host.WorldMatrix();
  size_t first = _vertices.size();
  Recorder recorder(_vertices);
  {
    // Painted for the kept view, not the camera's present one, so that one shift suits old and new
    // pictures alike.
    Painter painter(recorder, _view);
    painter.SetPlace(place);
    visual.DrawWithLook(painter);
  }
  if (recorder.isMixed || !recorder.texture) {
    // Takes back what was recorded. A visual that drew nothing ends here too.
    _vertices.resize(first);
    return false;
  }
  _stills.push_back({.order = visual.sortingOrder,
                     .distance = (_view * place[3]).z,
                     .layer = MaskOf(host.Layer()),
                     .id = host.Id(),
                     .texture = recorder.texture,
                     .visual = &visual,
                     .first = static_cast<uint32_t>(first),
                     .corners = static_cast<uint32_t>(_vertices.size() - first)});
  return true;
}

// The first oldCount are in order already, so just the new ones are sorted and then merged in.
// Copying the vertices in that order puts neighbours side by side in memory, as runs need, and
// closes gaps.
void StillVisuals::Sort(size_t oldCount) {
  auto isBefore = [](const Still& a, const Still& b) {
    return std::tuple(a.order, -a.distance, a.id) < std::tuple(b.order, -b.distance, b.id);
  };
  auto middle = _stills.begin() + static_cast<ptrdiff_t>(oldCount);
  std::sort(middle, _stills.end(), isBefore);
  std::inplace_merge(_stills.begin(), middle, _stills.end(), isBefore);
  std::vector<Vertex> sorted;
  sorted.reserve(_vertices.size());
  for (auto& still : _stills) {
    auto own = std::span(_vertices).subspan(still.first, still.corners);
    still.first = static_cast<uint32_t>(sorted.size());
    sorted.insert(sorted.end(), own.begin(), own.end());
  }
  _vertices = std::move(sorted);
}

void StillVisuals::DrawBefore(uint64_t rank, int id, Painter& painter) {
  std::span<const Vertex> run;  // of those that can be drawn at once
  const Texture* texture = nullptr;
  auto drawRun = [&] {
    if (!run.empty()) painter.Repeat(*texture, run, _shift);
    run = {};
  };
  for (; _next < _stills.size(); ++_next) {
    auto& still = _stills[_next];
    float distance = still.distance + _shift.z;
    auto own = DrawingRank(still.order, distance - _camera->nearest);
    if (own > rank || (own == rank && still.id > id)) break;
    bool isSeen =
        (_camera->layers & still.layer) && distance >= _camera->nearest && distance <= _camera->farthest;
    // Those between them may be gone.
    bool follows = run.empty() || &_vertices[still.first] == run.data() + run.size();
    if (!isSeen || still.texture != texture || !follows) drawRun();
    if (!isSeen) continue;
    texture = still.texture;
    run = {run.empty() ? &_vertices[still.first] : run.data(), run.size() + still.corners};
  }
  // The last run can't wait for the next call: whatever has the given rank comes after it.
  drawRun();
}

}  // namespace engine
