#include "engine/draw/frame.h"

#include <bit>

#include "engine/core/log.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing_order.h"
#include "engine/draw/painter.h"
#include "engine/draw/visual.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

// World points to pixels from the upper left, with their distance as z.
glm::mat4 ViewOf(const Camera& camera, glm::vec2 pixels) {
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
  int place;  // its number among the places
  WorldVisual* visual;
};

// By sorting order, then the farther first. The bits of numbers that aren't negative rise as they do.
uint64_t RankOf(int sortingOrder, float beyondNearest) {
  auto order = static_cast<uint64_t>(int64_t{sortingOrder} - std::numeric_limits<int>::min());
  return order << 32 | ~std::bit_cast<uint32_t>(beyondNearest);
}

void DrawWorld(const Camera& camera, Painter& painter) {
  // Kept from frame to frame.
  static auto& seen = *new std::vector<Seen>();
  static auto& places = *new std::vector<glm::mat4>();
  seen.clear();
  places.clear();
  auto position = camera.Host().Position(), forward = camera.Host().Forward();
  auto& active = WorldVisual::Active();
  for (size_t i = 0; i < active.size(); ++i) {
    // Waiting for memory is most of the work here.
    if (i + 8 < active.size()) __builtin_prefetch(active[i + 8]), __builtin_prefetch(&active[i + 4]->Host());
    auto* visual = active[i];
    auto& host = visual->Host();
    if (visual->IsBlank() || !(camera.layers & MaskOf(host.Layer())) || visual->IsInCanvas()) continue;
    auto place = host.WorldMatrix();
    float distance = glm::dot(glm::vec3(place[3]) - position, forward);
    if (distance < camera.nearest || distance > camera.farthest) continue;
    seen.push_back({RankOf(visual->sortingOrder, distance - camera.nearest), host.Id(),
                    static_cast<int>(places.size()), visual});
    places.push_back(place);
  }
  std::ranges::sort(seen, [](auto& a, auto& b) { return a.rank != b.rank ? a.rank < b.rank : a.id < b.id; });
  for (auto& each : seen) {
    painter.SetPlace(places[static_cast<size_t>(each.place)]);
    each.visual->DrawWithLook(painter);
  }
}

void DrawCamera(const Camera& camera, const std::vector<Canvas*>& canvases, Texture* target, glm::vec2 size) {
  Painter painter(target, size, ViewOf(camera, size));
  if (!camera.overlay)
    Renderer::Current().Clear(camera.background, {0, 0, static_cast<int>(size.x), static_cast<int>(size.y)});
  DrawWorld(camera, painter);
  if (camera.filter.a > 0) {
    painter.SetPlace(glm::inverse(ViewOf(camera, size)));
    painter.Fill({{0, 0}, size}, camera.filter);
  }
  for (auto* canvas : canvases)
    if (canvas->IsSeenBy(camera)) canvas->Draw(painter);
}

std::shared_ptr<Texture> WorldPicture(glm::ivec2 size) {
  static auto& picture = *new std::shared_ptr<Texture>();
  if (!picture || picture->Width() != size.x || picture->Height() != size.y)
    picture = std::make_shared<Texture>(size.x, size.y);
  return picture;
}

}  // namespace

void DrawFrame(Texture* target, glm::vec2 size, float worldScale) {
  static auto& cameras = *new std::vector<Camera*>();
  static auto& canvases = *new std::vector<Canvas*>();
  ListInDrawingOrder(cameras);
  ListInDrawingOrder(canvases);
  for (auto* camera : cameras)
    if (camera->target) DrawCamera(*camera, canvases, camera->target.get(), camera->TargetSize());

  std::erase_if(cameras, [](auto* camera) { return camera->target != nullptr; });
  auto scaled = glm::max(glm::ivec2(glm::round(size * worldScale)), glm::ivec2(1));
  auto world = worldScale < 1 && !cameras.empty() ? WorldPicture(scaled) : nullptr;
  auto* worldTarget = world ? world.get() : target;
  Renderer::Current().SetTarget(worldTarget);
  Renderer::Current().Clear(Color::black, {0, 0, static_cast<int>(size.x), static_cast<int>(size.y)});
  for (auto* camera : cameras) DrawCamera(*camera, canvases, worldTarget, world ? glm::vec2(scaled) : size);

  Painter painter(target, size, Painter::ScreenView(size));
  if (world) painter.DrawTexture(*world, {{0, 0}, {1, 1}}, {{0, 0}, size}, Color::white);
  for (auto* canvas : canvases)
    if (canvas->CoversScreen()) canvas->Draw(painter);
}

void DrawCameras(const std::vector<Camera*>& cameras, Texture& target) {
  glm::vec2 size(target.Width(), target.Height());
  for (auto* camera : cameras) DrawCamera(*camera, Canvas::InDrawingOrder(), &target, size);
  Renderer::Current().ReadBack(target);
}

}  // namespace engine
