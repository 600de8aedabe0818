/*
 * Draws a frame: first the cameras that have textures, then those of the screen, and at last the
 * canvases that cover it. Each camera collects the visuals in its layers and range, sorts them by
 * rank and draws them interleaved with the still visuals, then lays its filter over them and draws
 * its canvases. The lists live from frame to frame, because the last order is a good start for the
 * next.
 */
#include "engine/draw/frame.h"

#include <tuple>

#include "engine/core/log.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing_order.h"
#include "engine/draw/still_visuals.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

// World points to pixels from the upper left, with their distance as z.
glm::mat4 ViewOf(const Camera& camera, glm::vec2 pixels) {
  // Pixels per world unit: 1080 pixels at size 5 give 108. The matrices apply from the right: move
  // to the camera, turn into its axes, then scale, flip y and shift the middle.
  float scale = pixels.y / (2 * camera.size);
  glm::mat4 flat(1);
  flat[0][0] = scale;
  flat[1][1] = -scale;
  flat[3] = {pixels * 0.5f, 0, 1};
  auto turn = glm::mat4_cast(glm::inverse(camera.Host().Rotation()));
  glm::mat4 move(1);
  move[3] = glm::vec4(-camera.Host().Position(), 1);
  return flat * turn * move;
}

struct Seen {
  uint64_t rank;  // lower ones are drawn first
  int id;
  uint32_t slot;  // among the active visuals
  WorldVisual* visual;
  glm::mat4 place;

  // The id and the slot settle equal ranks, so figures at the same depth don't flicker between
  // frames.
  bool operator<(const Seen& other) const {
    return std::tie(rank, id, slot) < std::tie(other.rank, other.id, other.slot);
  }
};

// Keeps a camera's subject in sight.
class Sight {
 public:
  explicit Sight(const Camera& camera) : _camera(camera) {
    if (!camera.subject) return;
    _position = camera.subject->Position();
    _distance = glm::dot(_position - camera.Host().Position(), camera.Host().Forward());
    _turn = glm::inverse(camera.Host().Rotation());
  }
  // At which something is drawn that stands at that distance from the camera.
  float DistanceFor(const Object& object, const glm::mat4& place, float distance) const {
    // Without a subject _distance is the lowest float, so everything returns here unchanged.
    if (distance >= _distance || !(_camera.behindSubject & MaskOf(object.Layer()))) return distance;
    float size = glm::length(glm::vec3(place[0]));
    auto way = _turn * (_position - glm::vec3(place[3]));
    // Judged in the camera's axes: at size 1, the subject has to be within 1.6 units sideways and
    // less than 2.5 above the object's origin.
    bool hidesIt = std::abs(way.x) < 0.8f + 0.8f * size && way.y < 2.5f * size;
    // Among themselves they keep their order.
    return hidesIt ? _distance + 0.01f - (_distance - distance) * 1e-4f : distance;
  }

 private:
  const Camera& _camera;
  glm::vec3 _position{0};
  glm::quat _turn{1, 0, 0, 0};
  float _distance = std::numeric_limits<float>::lowest();
};

// Sorts what is nearly in order: takes out neighbours that stand the wrong way round, and merges them in again.
void SortAgain(std::vector<Seen>& seen) {
  // The front of `seen` holds the sorted run of `kept` elements. From 1 2 9 3 4 the strays are 9
  // and 3, and 1 2 4 remain.
  static auto& strays = *new std::vector<Seen>();
  strays.clear();
  size_t kept = 0;
  for (auto& each : seen) {
    if (kept == 0 || !(each < seen[kept - 1])) {
      seen[kept++] = each;
      continue;
    }
    // Either of the two may be the misplaced one, so both go. Dropping just the later would let
    // one large element push out all that follow it.
    strays.push_back(seen[--kept]);
    strays.push_back(each);
  }
  std::ranges::sort(strays, std::less());
  // Merges from the back, in place. `end` equals `kept` plus the strays left, so no write lands on
  // an element still to be merged; once the strays are used up, the rest already stands right.
  for (size_t end = seen.size(); !strays.empty(); --end) {
    bool isStrayLast = kept == 0 || !(strays.back() < seen[kept - 1]);
    seen[end - 1] = isStrayLast ? strays.back() : seen[--kept];
    if (isStrayLast) strays.pop_back();
  }
}

void DrawWorld(const Camera& camera, const glm::mat4& view, Painter& painter) {
  auto& stills = StillVisuals::All();
  stills.Prepare(camera, view);
  // Kept from frame to frame. Hardly anything changes its place in the order from one to the next.
  static auto& seen = *new std::vector<Seen>();
  static auto& order = *new std::vector<uint32_t>();  // all slots of the active visuals
  static auto& unseen = *new std::vector<uint32_t>();
  seen.clear();
  unseen.clear();
  Sight sight(camera);
  auto position = camera.Host().Position(), forward = camera.Host().Forward();
  auto& active = WorldVisual::Active();
  // Keeps `order` a permutation of the slots when visuals come or go. It is shared by all cameras,
  // which is harmless as it is just a first guess for the sorting.
  std::erase_if(order, [&](auto slot) { return slot >= active.size(); });
  while (order.size() < active.size()) order.push_back(static_cast<uint32_t>(order.size()));
  for (size_t i = 0; i < order.size(); ++i) {
    // Waiting for memory is most of the work here.
    if (i + 8 < order.size())
      __builtin_prefetch(active[order[i + 8]]), __builtin_prefetch(&active[order[i + 4]]->Host());
    auto* visual = active[order[i]];
    auto& host = visual->Host();
    // Counted as unseen until it passes every test, so each `continue` leaves its slot in the
    // list.
    unseen.push_back(order[i]);
    if (visual->IsBlank() || !(camera.layers & MaskOf(host.Layer())) || visual->IsInCanvas()) continue;
    auto place = host.WorldMatrix();
    float distance = glm::dot(glm::vec3(place[3]) - position, forward);
    if (distance < camera.nearest || distance > camera.farthest) continue;
    unseen.pop_back();
    // Comes after the range test, which must judge the true distance.
    distance = sight.DistanceFor(host, place, distance);
    seen.push_back(
        {DrawingRank(visual->sortingOrder, distance - camera.nearest), host.Id(), order[i], visual, place});
  }
  SortAgain(seen);
  // The seen slots in drawing order, then the unseen ones: together all slots again, ready for the
  // next call.
  std::ranges::copy(unseen, std::ranges::transform(seen, order.begin(), &Seen::slot).out);
  for (size_t i = 0; i < seen.size(); ++i) {
    if (i + 4 < seen.size())
      __builtin_prefetch(seen[i + 4].visual), __builtin_prefetch(&seen[i + 4].visual->materials);
    // Still visuals that rank before this one go first, which merges both kinds into one order.
    // The call after the loop draws those that remain.
    stills.DrawBefore(seen[i].rank, seen[i].id, painter);
    painter.SetPlace(seen[i].place);
    seen[i].visual->DrawWithLook(painter);
  }
  stills.DrawBefore(std::numeric_limits<uint64_t>::max(), 0, painter);
}

// An overlay skips the clearing and so keeps the picture below it. The filter comes before the
// canvases, which it therefore doesn't tint.
void DrawCamera(const Camera& camera, const std::vector<Canvas*>& canvases, Texture* target, glm::vec2 size) {
  auto view = ViewOf(camera, size);
  Painter painter(target, size, view);
  if (!camera.overlay)
    Renderer::Current().Clear(camera.background, {0, 0, static_cast<int>(size.x), static_cast<int>(size.y)});
  DrawWorld(camera, view, painter);
  if (camera.filter.a > 0) {
    // Cancels the view, so that the rectangle can be given in pixels.
    painter.SetPlace(glm::inverse(view));
    painter.Fill({{0, 0}, size}, camera.filter);
  }
  for (auto* canvas : canvases)
    if (canvas->IsSeenBy(camera)) canvas->Draw(painter);
}

// Made anew only when the size changes.
std::shared_ptr<Texture> WorldPicture(glm::ivec2 size) {
  static auto& picture = *new std::shared_ptr<Texture>();
  if (!picture || picture->Width() != size.x || picture->Height() != size.y)
    picture = std::make_shared<Texture>(size.x, size.y);
  return picture;
}

}  // namespace

// With `worldScale` below 1 the world is drawn smaller and stretched, while the covering canvases
// stay sharp at full size.
void DrawFrame(Texture* target, glm::vec2 size, float worldScale) {
  static auto& cameras = *new std::vector<Camera*>();
  static auto& canvases = *new std::vector<Canvas*>();
  ListInDrawingOrder(cameras);
  ListInDrawingOrder(canvases);
  // These go first, so that the screen's cameras can show this frame's pictures.
  for (auto* camera : cameras)
    if (camera->target) DrawCamera(*camera, canvases, camera->target.get(), camera->TargetSize());

  std::erase_if(cameras, [](auto* camera) { return camera->target != nullptr; });
  // 1920 by 1080 at 0.5 gives 960 by 540; at least one pixel remains each way.
  auto scaled = glm::max(glm::ivec2(glm::round(size * worldScale)), glm::ivec2(1));
  auto world = worldScale < 1 && !cameras.empty() ? WorldPicture(scaled) : nullptr;
  auto* worldTarget = world ? world.get() : target;
  Renderer::Current().SetTarget(worldTarget);
  // Gives a black ground where no camera clears, such as when there are just overlays or none at
  // all.
  Renderer::Current().Clear(Color::black, {0, 0, static_cast<int>(size.x), static_cast<int>(size.y)});
  for (auto* camera : cameras) DrawCamera(*camera, canvases, worldTarget, world ? glm::vec2(scaled) : size);

  Painter painter(target, size, Painter::ScreenView(size));
  if (world) painter.DrawTexture(*world, {{0, 0}, {1, 1}}, {{0, 0}, size}, Color::white);
  for (auto* canvas : canvases)
    if (canvas->CoversScreen()) canvas->Draw(painter);
}

// Draws in the order of the list and into `target`, even for cameras that have a texture of their
// own. Reading back waits until the last has drawn.
void DrawCameras(const std::vector<Camera*>& cameras, Texture& target) {
  glm::vec2 size(target.Width(), target.Height());
  for (auto* camera : cameras) DrawCamera(*camera, Canvas::InDrawingOrder(), &target, size);
  Renderer::Current().ReadBack(target);
}

}  // namespace engine
