/*
 * Looks for faults of layout in the screen in front. OverlapSearch walks the tree of objects,
 * turns texts, buttons and figures into boxes of screen pixels, cuts them to their masks and
 * compares them in pairs. CutSearch works in the units of a list's viewport and looks for small
 * graphics that stay partly hidden however far the list is scrolled. Both do their work in the
 * constructor and leave the findings in faults, and the step runs the first search in two window
 * shapes.
 */
#include "app/journey/steps/overlap_steps.h"

#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/window_shape.h"
#include "battle/hud/battle_ui.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/figures/skeleton_graphic.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"
#include "engine/ui/scroll_view.h"

namespace Korvane {
namespace {

// A text, a button or a figure, with the pixels of the screen that it takes.
struct Occupant {
  const Object* object;
  Box place;
  std::string name;
  // Also set for bare touch areas, so that one lying on a figure isn't reported.
  bool isFigure = false;
};

// Boxes that don't meet give a negative size: 0 to 10 and 20 to 30 become 20 to 10. IsArea turns
// that down, so callers need no test of their own.
Box CommonPart(Box one, Box other) { return {glm::max(one.min, other.min), glm::min(one.max, other.max)}; }

// Edges may touch, or cross by a pixel or two.
bool IsArea(Box box) { return box.Size().x > 2 && box.Size().y > 2; }

// Converts two opposite corners only, which is enough as long as the object isn't rotated.
Box PlaceOnScreen(const Object& object, Box local) {
  return {glm::vec2(object.ToWorld({local.min, 0})), glm::vec2(object.ToWorld({local.max, 0}))};
}

// What its letters cover, in the label's own units.
Box InkOf(const Label& label) {
  constexpr float capitalHeight = 0.75f;  // of a letter's size
  auto box = label.Host().Rectangle()->LocalBox();
  // Starts inside out, so the first letter sets both corners. A label of nothing but spaces stays
  // that way and never counts as an area.
  Box ink{glm::vec2(FLT_MAX), glm::vec2(-FLT_MAX)};
  for (auto& letter : label.Letters()) {
    if (letter.code <= U' ') continue;
    auto foot = glm::vec2(box.min.x, box.max.y) + letter.place;
    ink.min = glm::min(ink.min, foot);
    // A letter of size 40 reaches 30 above its foot. What hangs below the line isn't counted.
    ink.max =
        glm::max(ink.max, foot + glm::vec2(letter.face->Advance(letter.code), capitalHeight) * letter.size);
  }
  return ink;
}

bool IsCutShort(const Label& label) {
  // The layout ends in an ellipsis that the text itself doesn't have, so letters were dropped to
  // make it fit.
  return !label.Letters().empty() && label.Letters().back().code == U'…' && !label.text.ends_with("…");
}

class OverlapSearch {
 public:
  explicit OverlapSearch(const Object& screen) {
    Collect(screen);
    // Each pair is compared once. Parents and earlier siblings are collected first, so the one
    // with the smaller index is the lower.
    for (size_t i = 0; i < _occupants.size(); ++i)
      for (size_t j = 0; j < i; ++j) Compare(_occupants[j], _occupants[i]);
  }
  std::vector<std::string> faults;

 private:
  void Collect(const Object& object) {
    // Ends the whole branch, since children of a hidden or fully transparent object can't be seen
    // either.
    if (!object.ActiveSelf() || CanvasGroup::On(object).alpha <= 0) return;
    // Bars and numbers follow the fighters wherever they go.
    if (auto* hud = object.GetInParents<BattleUI>();
        hud && (hud->_ememyGaugeRoot.Get() == &object || hud->_damageRoot.Get() == &object))
      return;
    if (auto* label = object.Get<Label>(); label && !label->text.empty() && label->color.a > 0) {
      Add({&object, InkOf(*label), "\"" + label->text + "\""});
      if (IsCutShort(*label)) faults.push_back(fmt::format("\"{}\" is cut short", label->text));
    } else if (object.Get<SkeletonGraphic>()) {
      Add({&object, object.Rectangle()->LocalBox(), "a figure", true});
    } else if (object.Get<Button>() && object.Rectangle()) {
      bool isUnseen =
          object.Get<TouchArea>() && object.ChildCount() == 0;  // it makes a figure answer touches
      Add({&object, object.Rectangle()->LocalBox(), "the button " + object.Name(), isUnseen});
    }
    for (int i = 0; i < object.ChildCount(); ++i) Collect(object.Child(i));
  }

  // Its place is still in its own units.
  void Add(Occupant occupant) {
    // A reference into the occupant, so the cuts below change what is stored.
    auto& place = occupant.place = PlaceOnScreen(*occupant.object, occupant.place);
    // Begins with the object itself and goes up to the root. What is scrolled out of a list has no
    // area left after this and is dropped.
    for (auto* around = occupant.object; around; around = around->Parent())
      if (auto* mask = around->Get<RectMask>())
        place = CommonPart(place, PlaceOnScreen(*around, mask->LocalBox()));
    bool isShade = place.Size().x >= Screen::Size().x - 1;  // it closes a popup, and lies under all of it
    if (!IsArea(place) || isShade) return;
    // Two pixels over the edge are allowed: a left side at -1 passes, one at -3 is reported.
    if (Box screen{glm::vec2(-2), Screen::Size() + 2.0f};
        !screen.Contains(place.min) || !screen.Contains(place.max))
      faults.push_back(occupant.name + " leaves the screen");
    _occupants.push_back(std::move(occupant));
  }

  void Compare(const Occupant& lower, const Occupant& upper) {
    // A caption may lie on its own button, and figures may cover each other.
    bool belongTogether = upper.object->IsWithin(*lower.object) || (lower.isFigure && upper.isFigure);
    if (!belongTogether && IsArea(CommonPart(lower.place, upper.place)))
      faults.push_back(upper.name + " lies on " + lower.name);
  }

  std::vector<Occupant> _occupants;
};

// All that scrolling can bring into sight, in the viewport's own units and at its present place.
Box ReachOf(const ScrollView& list, const Object& viewport, const RectMask& mask) {
  // Starts from the mask, which stays the answer along an axis that doesn't scroll or whose
  // content fits.
  auto view = viewport.Rectangle()->LocalBox(), reach = mask.LocalBox();
  auto& content = list.content->Host();
  auto local = content.Rectangle()->LocalBox();
  for (int axis : {0, 1}) {
    if (!(axis == 0 ? list.horizontal : list.vertical)) continue;
    float start = viewport.ToLocal(content.ToWorld({local.min, 0}))[axis];
    float end = viewport.ToLocal(content.ToWorld({local.max, 0}))[axis];
    if (end - start <= view.Size()[axis]) continue;
    // With a view from 0 to 400 and content from -100 to 700, the reach grows by 100 below and 300
    // above. With a mask as large as the view it becomes -100 to 700, wherever the list is
    // scrolled to now.
    reach.min[axis] += start - view.min[axis];
    reach.max[axis] += end - view.max[axis];
  }
  return reach;
}

class CutSearch {
 public:
  explicit CutSearch(const Object& screen) {
    for (auto* list : screen.GetAllInChildren<ScrollView>()) {
      auto* viewport = list->content ? list->content->Host().Parent() : nullptr;
      auto* mask = viewport ? viewport->Get<RectMask>() : nullptr;
      if (mask && list->IsActive())
        Collect(list->content->Host(), *viewport, ReachOf(*list, *viewport, *mask));
    }
  }
  std::vector<std::string> faults;

 private:
  void Collect(const Object& object, const Object& viewport, Box reach) {
    constexpr float largestMark = 150;
    // Stops at a mask further in, because what lies under it is cut by that mask and not by this
    // list alone.
    if (!object.ActiveSelf() || object.Get<RectMask>() || CanvasGroup::On(object).alpha <= 0) return;
    auto* graphic = object.Get<Graphic>();
    if (graphic && graphic->Enabled() && graphic->color.a > 0) {
      auto local = object.Get<Label>() ? InkOf(*object.Get<Label>()) : object.Rectangle()->LocalBox();
      auto size = local.Size();
      // Shrunk by 2 on every side, so a graphic that crosses the edge by that little still passes.
      Box place{glm::vec2(viewport.ToLocal(object.ToWorld({local.min, 0}))) + 2.0f,
                glm::vec2(viewport.ToLocal(object.ToWorld({local.max, 0}))) - 2.0f};
      // The shorter side decides: a strip of 100 by 600 is a mark, a picture of 200 by 300 isn't.
      bool isMark = size.x > 0 && size.y > 0 && std::min(size.x, size.y) < largestMark;
      bool isWhole = reach.Contains(place.min) && reach.Contains(place.max);
      // Only a graphic that is partly within reach is reported, not one that lies wholly outside.
      if (isMark && !isWhole && IsArea(CommonPart(place, reach)))
        faults.push_back(
            fmt::format("{} of {} is cut off by its list", object.Name(), object.Parent()->Name()));
    }
    for (int i = 0; i < object.ChildCount(); ++i) Collect(object.Child(i), viewport, reach);
  }
};

Task<> ExpectNoOverlap(Step step) {
  glm::ivec2 ownSize(Screen::Size());
  for (auto* shape : {"9:21", "9:16"}) {
    Screen::SetSize(SizeOfShape(shape));
    co_await NextFrame();  // a canvas takes the new size, then its layouts follow
    co_await NextFrame();
    co_await EndOfFrame();
    // Faults are noted and the loop goes on, so both shapes are looked at and the window gets its
    // own size back below.
    for (auto& fault : OverlapsOnScreen()) step.journey->NoteFault(fmt::format("at {} {}", shape, fault));
  }
  Screen::SetSize(ownSize);
  co_await NextFrame();
}

[[maybe_unused]] const bool overlapSteps = AddSteps({{"expect no overlap", &ExpectNoOverlap}});

}  // namespace

std::vector<std::string> OverlapsOnScreen() { return OverlapSearch(*ScreenInFront()).faults; }

std::vector<std::string> MarksCutOff() {
  auto* screen = ScreenInFront();
  return screen ? CutSearch(*screen).faults : std::vector<std::string>();
}

}  // namespace Korvane
