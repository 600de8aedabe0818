/*
 * Fits canvases to the screen or their camera, lists them in drawing order, and walks their
 * objects to draw them or to find what a point hits. Active canvases stand in one shared list,
 * kept by activation and deactivation, and two phases of the loop fit everything in it. Drawing
 * and hit tests go down the tree the same way: an Influence sums up what an object's components
 * do, ForEachChild hands it on, and a nested canvas with its own order is left out because it is
 * walked by itself. Hits are gathered in drawing order and turned round at the end.
 */
#include "engine/ui/canvas.h"

#include "engine/core/loop.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing_order.h"
#include "engine/draw/painter.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic_effects.h"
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
void FindPlaceInTree(const Object& object, std::vector<int>& place) {
  // The indices are gathered upwards and then turned round: an object with index 2 under a root
  // with index 1 in scene 0 gives 0, 1, 2. Compared in order, a parent comes before what is below
  // it.
  place.clear();
  const Object* root = &object;
  for (auto* at = &object; at; at = at->Parent()) {
    place.push_back(at->SiblingIndex());
    root = at;
  }
  int scene = 0;
  while (scene < Scenes::Count() && &Scenes::At(scene) != root->Scene()) ++scene;
  place.push_back(scene);
  std::reverse(place.begin(), place.end());
}

// The search starts at the parent, since Canvas::Of would find a canvas on the object itself.
bool HasNoCanvasAbove(const Object& object) { return !object.Parent() || !Canvas::Of(*object.Parent()); }

// What a component is to a canvas.
enum class Part : uint8_t { Unknown, None, Graphic, WorldVisual, Canvas, Group, Mask, Effect };

Part FindPart(Component& component) {
  if (component.As<Graphic>()) return Part::Graphic;
  if (component.As<WorldVisual>()) return Part::WorldVisual;
  if (component.As<Canvas>()) return Part::Canvas;
  if (component.As<CanvasGroup>()) return Part::Group;
  if (component.As<RectMask>()) return Part::Mask;
  return component.As<GraphicEffect>() ? Part::Effect : Part::None;
}

// Asked for every component in every frame, so its class keeps the answer.
Part PartOf(Component& component) {
  auto& known = component.KnownClass().canvasPart;
  // Zero is Part::Unknown and means that the class has yet to be examined; the answer for one
  // component then holds for its whole class.
  if (!known) known = static_cast<uint8_t>(FindPart(component));
  return static_cast<Part>(known);
}

// What an object's components do to it and to everything below it.
struct Influence {
  CanvasGroup::Effect group;
  const RectMask* mask = nullptr;
  const Canvas* canvas = nullptr;
  bool hasVisuals = false, hasEffects = false;

  Influence(const Object& object, CanvasGroup::Effect outer) : group(outer) {
    for (auto& component : object.Components()) {
      auto part = PartOf(*component);
      // Taken before the test of Enabled, so a canvas that is switched off but has its own order
      // still keeps its branch out of the outer one.
      if (part == Part::Canvas) canvas = static_cast<const Canvas*>(component.Get());
      if (part == Part::None || !component->Enabled()) continue;
      if (part == Part::Graphic || part == Part::WorldVisual) hasVisuals = true;
      if (part == Part::Group) group = static_cast<CanvasGroup&>(*component).Within(outer);
      if (part == Part::Mask) mask = static_cast<const RectMask*>(component.Get());
      if (part == Part::Effect) hasEffects = true;
    }
  }
};

// Those that are shown as a part of the same canvas.
template <class Visit>
void ForEachChild(const Object& object, CanvasGroup::Effect group, Visit visit) {
  for (int i = 0; i < object.ChildCount(); ++i) {
    auto& child = object.Child(i);
    // Waiting for the memory of hundreds of bars and texts is most of the work.
    if (i + 1 < object.ChildCount())
      for (auto& component : object.Child(i + 1).Components()) __builtin_prefetch(component.Get());
    if (!child.ActiveSelf()) continue;
    Influence influence(child, group);
    if (!influence.canvas || !influence.canvas->ownOrder) visit(child, influence);
  }
}

struct HitTest {
  glm::vec3 point;
  std::vector<Graphic*> hits;

  void Visit(const Object& object, const Influence& influence) {
    if (influence.group.blocksRaycasts)
      for (auto& component : object.Components())
        if (auto* graphic = component->As<Graphic>())
          if (graphic->Enabled() && graphic->raycastTarget && graphic->IsHit(point)) hits.push_back(graphic);
    // The mask limits only what is below it; graphics on its own object were tested above without
    // it.
    if (influence.mask && !influence.mask->Contains(point)) return;
    ForEachChild(object, influence.group, [&](auto& child, auto& own) { Visit(child, own); });
  }
};

struct Drawing {
  Painter& painter;

  void Visit(const Object& object, const glm::mat4& outerPlace, const Influence& influence) {
    auto place = outerPlace * object.LocalMatrix();
    auto* shape = dynamic_cast<const ShapeMask*>(influence.mask);
    if (influence.hasVisuals || influence.hasEffects || influence.mask) {
      painter.SetPlace(place);
      painter.SetAlpha(influence.group.alpha);
      // Only the object's own visuals are skipped at alpha 0. The walk goes on, since a group
      // below may ignore its parents and be visible.
      if (influence.group.alpha > 0 && (!shape || shape->showsGraphic)) DrawVisuals(object, influence);
    }
    if (object.ChildCount() == 0) return;

    auto clip = painter.Clip();
    if (influence.mask) painter.SetClip(clip.Within(painter.PixelsOf(influence.mask->LocalBox())));
    if (!painter.Clip().Empty()) {
      if (shape) painter.BeginMasked();
      ForEachChild(object, influence.group, [&](auto& child, auto& own) { Visit(child, place, own); });
      if (shape) {
        painter.BeginMask();
        // The children have changed the painter's place and alpha, so both are set again before
        // the mask's shape is drawn.
        painter.SetPlace(place);
        painter.SetAlpha(1);
        DrawVisuals(object, influence);
        painter.EndMasked();
      }
    }
    painter.SetClip(clip);
  }
  void DrawGraphic(Graphic& graphic) {
    auto* material = graphic.material.Get();
    if (!material) return graphic.Draw(painter);
    if (material->Tone != ImageTone::None) painter.SetTone(material->Tone);
    painter.SetOnlyAdds(material->OnlyAdds);
    graphic.Draw(painter);
    painter.SetOnlyAdds(false);
    if (material->Tone != ImageTone::None) painter.SetTone(ImageTone::None);
  }
  void DrawWorldVisual(WorldVisual& visual) {
    Painter::PlaceKeeper keeper(painter);
    visual.DrawWithLook(painter);
  }
  void DrawVisuals(const Object& object, const Influence& influence) {
    auto drawGraphics = [&] {
      for (auto& component : object.Components()) {
        auto part = component->Enabled() ? PartOf(*component) : Part::None;
        if (part == Part::Graphic) DrawGraphic(static_cast<Graphic&>(*component));
        if (part == Part::WorldVisual) DrawWorldVisual(static_cast<WorldVisual&>(*component));
      }
    };
    if (!influence.hasEffects) return drawGraphics();
    // Room for eight; further effects on the object are left out.
    std::array<const GraphicEffect*, 8> effects;
    size_t count = 0;
    for (auto& component : object.Components())
      if (auto* effect = component->As<GraphicEffect>();
          effect && effect->Enabled() && count < effects.size())
        effects[count++] = effect;
    for (size_t i = 0; i < count; ++i) effects[i]->DrawUnder(painter, drawGraphics);
    for (size_t i = 0; i < count; ++i) effects[i]->Begin(painter);
    drawGraphics();
    for (size_t i = 0; i < count; ++i) effects[i]->End(painter);
  }
};

// A walk begins at the canvas itself, so the groups on the objects above a nested one have to be
// gathered here.
CanvasGroup::Effect GroupsAbove(const Object& object) {
  return object.Parent() ? CanvasGroup::On(*object.Parent()) : CanvasGroup::Effect{};
}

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

bool Canvas::CoversScreen() const {
  return space == CanvasSpace::Screen || (space == CanvasSpace::Camera && !camera);
}

bool Canvas::IsSeenBy(const engine::Camera& viewer) const {
  if (space == CanvasSpace::World) return viewer.layers & MaskOf(Host().Layer());
  return space == CanvasSpace::Camera && camera == &viewer;
}

bool Canvas::IsRoot() const { return HasNoCanvasAbove(Host()); }

Canvas* Canvas::Of(const Object& element) {
  for (auto* object = &element; object; object = object->Parent())
    if (auto* canvas = object->Get<Canvas>()) return canvas;
  return nullptr;
}

void ListInDrawingOrder(std::vector<Canvas*>& canvases) {
  struct Entry {
    Canvas* canvas = nullptr;
    std::vector<int> place;
  };
  // Kept for the whole run and never made smaller; entries from `end` on are left over from longer
  // lists and must not be read.
  static auto& kept = *new std::vector<Entry>();  // with the memory of their places
  if (kept.size() < ActiveCanvases().size()) kept.resize(ActiveCanvases().size());
  auto end = kept.begin();
  for (auto* canvas : ActiveCanvases()) {
    // A nested canvas without its own order is drawn by the one around it, and listing it would
    // draw it twice.
    if (!canvas->ownOrder && !HasNoCanvasAbove(canvas->Host())) continue;
    end->canvas = canvas;
    FindPlaceInTree(canvas->Host(), end++->place);
  }
  std::sort(kept.begin(), end, [](auto& a, auto& b) {
    return std::tie(a.canvas->order, a.place) < std::tie(b.canvas->order, b.place);
  });
  canvases.clear();
  for (auto& entry : std::span(kept.begin(), end)) canvases.push_back(entry.canvas);
}

std::vector<Canvas*> Canvas::InDrawingOrder() {
  std::vector<Canvas*> canvases;
  ListInDrawingOrder(canvases);
  return canvases;
}

float Canvas::PixelScale() const {
  auto ratio = Screen::Size() / designSize;
  // The smaller ratio makes the whole design fit: a screen of 540 by 1200 gives 0.5 and 0.625, so
  // the scale is 0.5 and Fit makes the rectangle 1080 by 2400.
  return std::min(ratio.x, ratio.y);
}

void Canvas::Fit() {
  // A world canvas keeps its own place and size, and so does one below another canvas.
  if (space == CanvasSpace::World || !IsRoot()) return;
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle) return;
  // With both anchors on one point, sizeDelta is the size itself.
  rectangle->anchorMin = rectangle->anchorMax = rectangle->pivot = glm::vec2(0.5f);
  rectangle->sizeDelta = Screen::Size() / PixelScale();
  if (space == CanvasSpace::Camera && camera) {
    Host().SetPosition(camera->ViewportToWorld({0.5f, 0.5f, distance}));
    Host().SetRotation(camera->Host().Rotation());
    // Makes the height match twice the camera's size: for a size of 5 and a height of 2400 the
    // scale is 10 / 2400.
    Host().SetLocalScale(2 * camera->size / rectangle->sizeDelta.y);
  } else {
    Host().SetPosition({Screen::Size() * 0.5f, 0});
    Host().SetLocalScale(PixelScale());
  }
}

glm::vec3 Canvas::WorldPointAt(glm::vec2 screenPoint) const {
  auto* seenBy = space == CanvasSpace::Screen ? nullptr : camera ? camera.Get() : Camera::Main();
  // Pixels already are world positions here, so only the depth is added.
  if (!seenBy) return {screenPoint, Host().Position().z};
  auto start = seenBy->ScreenToWorld({screenPoint, 0});
  auto normal = Host().Forward();
  float along = glm::dot(seenBy->Host().Forward(), normal);
  if (std::abs(along) < 1e-6f) return start;
  // Follows the camera's forward direction from the start to the plane: a start at z -10, looking
  // along z at a canvas at z 5, goes on by 15.
  return start + seenBy->Host().Forward() * (glm::dot(Host().Position() - start, normal) / along);
}

std::vector<Graphic*> Canvas::HitsAt(glm::vec2 screenPoint) const {
  if (!IsActive()) return {};
  HitTest test{WorldPointAt(screenPoint), {}};
  test.Visit(Host(), Influence(Host(), GroupsAbove(Host())));
  std::reverse(test.hits.begin(), test.hits.end());
  return test.hits;
}

void Canvas::Draw(Painter& painter) const {
  painter.SetRestingScale(space == CanvasSpace::World ? 1 : PixelScale());
  auto* parent = Host().Parent();
  // Visit multiplies by the canvas's own matrix, so it gets only that of the parent.
  Drawing{painter}.Visit(Host(), parent ? parent->WorldMatrix() : glm::mat4(1),
                         Influence(Host(), GroupsAbove(Host())));
}

}  // namespace engine
