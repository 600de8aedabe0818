#include "engine/ui/canvas.h"

#include "engine/core/loop.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/mask.h"

namespace engine {

REGISTER_COMPONENT(Canvas);

namespace {

std::vector<Canvas*>& ActiveCanvases() {
  static std::vector<Canvas*> canvases;
  return canvases;
}

void FitAll() {
  for (auto* canvas : ActiveCanvases()) canvas->Fit();
}
[[maybe_unused]] const bool stations =
    Loop::AddStation(Phase::Input, FitAll) && Loop::AddStation(Phase::Layout, FitAll);

// Where an object stands in the tree: its scene, then its index on each level.
std::vector<int> PlaceInTree(const Object& object) {
  std::vector<int> place;
  const Object* root = &object;
  for (auto* at = &object; at; at = at->Parent()) {
    place.push_back(at->SiblingIndex());
    root = at;
  }
  int scene = 0;
  while (scene < Scenes::Count() && &Scenes::At(scene) != root->Scene()) ++scene;
  place.push_back(scene);
  std::reverse(place.begin(), place.end());
  return place;
}

struct HitTest {
  glm::vec3 point;
  std::vector<Graphic*> hits;

  void Visit(const Object& object, CanvasGroup::Effect outer) {
    if (!object.ActiveSelf()) return;
    auto effect = outer;
    bool masked = false;
    for (auto& component : object.Components()) {
      if (!component->Enabled()) continue;
      if (auto* group = dynamic_cast<CanvasGroup*>(component.Get()))
        effect = group->Within(outer);
      else if (auto* mask = dynamic_cast<RectMask*>(component.Get()))
        masked = !mask->Contains(point);
    }
    if (effect.blocksRaycasts)
      for (auto& component : object.Components())
        if (auto* graphic = dynamic_cast<Graphic*>(component.Get()))
          if (graphic->Enabled() && graphic->raycastTarget && graphic->IsHit(point)) hits.push_back(graphic);
    if (!masked) VisitChildren(object, effect);
  }
  void VisitChildren(const Object& object, CanvasGroup::Effect effect) {
    for (int i = 0; i < object.ChildCount(); ++i) {
      auto* canvas = object.Child(i).Get<Canvas>();
      if (!canvas || !canvas->ownOrder) Visit(object.Child(i), effect);
    }
  }
};

}  // namespace

void Canvas::OnCreated() {
  GetOrAdd<Rectangle>();
  Fit();
}
void Canvas::OnActivated() {
  ActiveCanvases().push_back(this);
  Fit();
}
void Canvas::OnDeactivated() { std::erase(ActiveCanvases(), this); }

bool Canvas::IsRoot() const { return !Host().Parent() || !Of(*Host().Parent()); }

Canvas* Canvas::Of(const Object& element) { return element.GetInParents<Canvas>(true); }

std::vector<Canvas*> Canvas::InDrawingOrder() {
  struct Entry {
    int order;
    std::vector<int> place;
    Canvas* canvas;
  };
  std::vector<Entry> entries;
  for (auto* canvas : ActiveCanvases())
    if (canvas->ownOrder || canvas->IsRoot())
      entries.push_back({canvas->order, PlaceInTree(canvas->Host()), canvas});
  std::sort(entries.begin(), entries.end(),
            [](auto& a, auto& b) { return std::tie(a.order, a.place) < std::tie(b.order, b.place); });
  std::vector<Canvas*> canvases;
  for (auto& entry : entries) canvases.push_back(entry.canvas);
  return canvases;
}

float Canvas::PixelScale() const {
  auto ratio = Screen::Size() / designSize;
  return std::min(ratio.x, ratio.y);
}

void Canvas::Fit() {
  if (space == CanvasSpace::World || !IsRoot()) return;
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle) return;
  rectangle->anchorMin = rectangle->anchorMax = rectangle->pivot = glm::vec2(0.5f);
  rectangle->sizeDelta = Screen::Size() / PixelScale();
  if (space == CanvasSpace::Camera && camera) {
    Host().SetPosition(camera->ViewportToWorld({0.5f, 0.5f, distance}));
    Host().SetRotation(camera->Host().Rotation());
    Host().SetLocalScale(2 * camera->size / rectangle->sizeDelta.y);
  } else {
    Host().SetPosition({Screen::Size() * 0.5f, 0});
    Host().SetLocalScale(PixelScale());
  }
}

glm::vec3 Canvas::WorldPointAt(glm::vec2 screenPoint) const {
  auto* seenBy = space == CanvasSpace::Screen ? nullptr : camera ? camera.Get() : Camera::Main();
  if (!seenBy) return {screenPoint, Host().Position().z};
  auto start = seenBy->ScreenToWorld({screenPoint, 0});
  auto normal = Host().Forward();
  float along = glm::dot(seenBy->Host().Forward(), normal);
  if (std::abs(along) < 1e-6f) return start;
  return start + seenBy->Host().Forward() * (glm::dot(Host().Position() - start, normal) / along);
}

std::vector<Graphic*> Canvas::HitsAt(glm::vec2 screenPoint) const {
  HitTest test{WorldPointAt(screenPoint), {}};
  if (!IsActive()) return {};
  auto* parent = Host().Parent();
  test.Visit(Host(), parent ? CanvasGroup::On(*parent) : CanvasGroup::Effect{});
  std::reverse(test.hits.begin(), test.hits.end());
  return test.hits;
}

}  // namespace engine
