/*
 * Gives children their places and sizes, one axis at a time. Active groups stand in a shared list,
 * which the layout phase runs through for widths and then for heights. In Apply a group first fits
 * its own size, then lets Arrange work out the places, and writes those that differ from the last
 * ones. Mark empties that memory so that everything is written again, and RebuildNow does the
 * whole run at once for one branch.
 */
#include "engine/ui/layout_group.h"

#include "engine/core/loop.h"
#include "engine/ui/box_layout.h"
#include "engine/ui/label.h"

namespace engine {

REGISTER_COMPONENT(LayoutGroup);
REGISTER_COMPONENT(LayoutElement);
REGISTER_COMPONENT(VerticalLayoutGroup);
REGISTER_COMPONENT(HorizontalLayoutGroup);
REGISTER_COMPONENT(GridLayoutGroup);
REGISTER_COMPONENT(FlowLayoutGroup);

namespace {

// Parents mostly come before what is below them, as they are activated first.
std::vector<LayoutGroup*>& ActiveGroups() {
  static std::vector<LayoutGroup*> groups;
  return groups;
}

// The first that knows a size decides: a LayoutElement (0 counts, negative means unset), a nested
// group, the largest wish among the graphics, and last the present size.
float PreferredSize(const Rectangle& child, int axis) {
  auto& object = child.Host();
  if (auto* element = object.Get<LayoutElement>())
    if (float size = axis == 0 ? element->width : element->height; size >= 0) return size;
  if (auto* group = object.Get<LayoutGroup>()) return group->FittingSize(axis);
  float size = 0;
  for (auto& component : object.Components())
    if (auto* graphic = dynamic_cast<Graphic*>(component.Get()))
      size = std::max(size, graphic->PreferredSize()[axis]);
  return size > 0 ? size : child.Size()[axis];
}

// Both anchors go to the parent's left or top edge, so sizeDelta is the whole size. With start 10,
// size 100 and pivot 0.5 the position is 60 across, or -60 down, as y grows upwards.
void Put(Rectangle& child, int axis, float start, float size) {
  bool isRow = axis == 0;
  child.anchorMin[axis] = child.anchorMax[axis] = isRow ? 0.0f : 1.0f;
  child.sizeDelta[axis] = size;
  child.anchoredPosition[axis] = isRow ? start + child.pivot.x * size : -(start + (1 - child.pivot.y) * size);
}

}  // namespace

struct LayoutGroup::Run {
  // Heights follow from widths: a text wraps.
  static void All(const std::vector<LayoutGroup*>& groups) {
    // The axis is the outer loop, so the widths of all groups are set before the first height is
    // asked for.
    for (int axis : {0, 1}) {
      BoxLayout::Pass pass;
      for (auto* group : groups) group->Apply(axis);
    }
  }
  static const bool station;
};
const bool LayoutGroup::Run::station = Loop::AddStation(Phase::Layout, [] { Run::All(ActiveGroups()); });

void LayoutGroup::OnActivated() { ActiveGroups().push_back(this); }
void LayoutGroup::OnDeactivated() { std::erase(ActiveGroups(), this); }

void LayoutGroup::Mark(const Object& element) {
  // With nothing remembered, the comparison in Apply fails for each child, and all are put in
  // place again.
  auto forget = [](LayoutGroup& group) {
    for (auto& places : group._places) places.clear();
  };
  for (auto* at = element.Parent(); at; at = at->Parent())
    if (auto* group = at->Get<LayoutGroup>()) forget(*group);
  for (auto* group : element.GetAllInChildren<LayoutGroup>(true)) forget(*group);
}

void LayoutGroup::RebuildNow(const Object& element) {
  auto groups = element.GetAllInChildren<LayoutGroup>(true);
  std::erase_if(groups, [](auto* group) { return !group->Enabled(); });
  // Groups above the element forget their places too but are not run here; they follow in the next
  // layout phase if they are active.
  Mark(element);
  Run::All(groups);
}

template <class Visit>
void LayoutGroup::ForEachChild(Visit visit) const {
  auto& host = Host();
  for (int i = 0; i < host.ChildCount(); ++i) {
    auto& child = host.Child(i);
    auto* rectangle = child.Rectangle().Get();
    if (!rectangle || !child.ActiveSelf()) continue;
    auto* element = child.Get<LayoutElement>();
    if (!element || !element->ignored) visit(*rectangle);
  }
}

float LayoutGroup::FittingSize(int axis) const {
  float need = Need(axis);
  // Only the height has a limit: a need of 500 with maxHeight 300 gives 300.
  return axis == 1 && maxHeight > 0 ? std::min(need, maxHeight) : need;
}

float LayoutGroup::Inner(int axis) const {
  auto& rectangle = Host().Rectangle();
  return rectangle ? rectangle->Size()[axis] - Margin(axis) : 0;
}

// Children whose place is the same as last time are left where they are now.
void LayoutGroup::Apply(int axis) {
  if (!Host().Rectangle()) return;
  // The own size comes first, because Arrange reads it through Inner.
  if (Fits(axis)) {
    auto size = Host().Rectangle()->Size();
    float need = FittingSize(axis);
    if (size[axis] != need) {
      size[axis] = need;
      Host().Rectangle()->SetSize(size);
    }
  }
  // One buffer serves all groups to spare allocations, so Arrange must never lead to another
  // Apply.
  static Places now;
  now.clear();
  Arrange(axis, now);
  auto& last = _places[static_cast<size_t>(axis)];
  // The id is compared as well, since a new child may have the address of a deleted one.
  // Remembered pointers are only compared, never followed.
  for (size_t i = 0; i < now.size(); ++i)
    if (i >= last.size() || now[i] != last[i]) Put(*now[i].child, axis, now[i].start, now[i].size);
  last.assign(now.begin(), now.end());
}

// ── Rows and columns ──

float LinearLayoutGroup::SizeOf(const Rectangle& child, int axis) const {
  if (Mode(axis) != ChildSize::Own) return PreferredSize(child, axis);
  // A nested group that fits its children may not have been applied yet, as parents mostly run
  // first, so it is asked for its coming size.
  auto* group = child.Get<LayoutGroup>();
  return group && group->Fits(axis) ? group->FittingSize(axis) : child.Size()[axis];
}

float LinearLayoutGroup::Need(int axis) const {
  float sum = 0, largest = 0;
  int count = 0;
  ForEachChild([&](const Rectangle& child) {
    float size = SizeOf(child, axis);
    sum += size;
    largest = std::max(largest, size);
    ++count;
  });
  // Three children of 50 with spacing 10 need 170 along the group; across it, the largest one
  // counts.
  return Margin(axis) +
         (axis == _along ? sum + spacing * static_cast<float>(std::max(0, count - 1)) : largest);
}

void LinearLayoutGroup::Arrange(int axis, Places& places) const {
  bool fills = Mode(axis) == ChildSize::Fill;
  float inner = Inner(axis);
  if (axis != _along) {
    ForEachChild([&](Rectangle& child) {
      float size = fills ? inner : SizeOf(child, axis);
      places.push_back({&child, child.Host().Id(), Before(axis) + Shift(axis, inner - size), size});
    });
    return;
  }
  // What the children leave free. It is negative when they need more than there is; then nothing
  // is shrunk, and align decides on which side they stick out.
  float rest = inner + Margin(axis) - Need(axis);
  ForEachChild(
      [&](Rectangle& child) { places.push_back({&child, child.Host().Id(), 0, SizeOf(child, axis)}); });
  // Also keeps the division below from meeting a count of 0.
  if (places.empty()) return;
  float share = fills ? std::max(0.0f, rest) / static_cast<float>(places.size()) : 0;
  float start = Before(axis) + (fills ? 0 : Shift(axis, rest));
  for (auto& place : places) {
    place.size += share;
    place.start = start;
    start += place.size + spacing;
  }
}

// ── Grids ──

int GridLayoutGroup::Columns() const {
  if (columns > 0) return columns;
  float pitch = cellSize.x + spacing.x;
  // The last cell needs no spacing after it, so one is added to the room: 320 with cells of 100
  // and spacing 10 gives 330 / 110 = 3. The small addition keeps rounding from losing a column.
  return pitch > 0 ? std::max(1, static_cast<int>((Inner(0) + spacing.x) / pitch + 0.001f)) : 1;
}

float GridLayoutGroup::Need(int axis) const {
  int count = 0;
  ForEachChild([&](const Rectangle&) { ++count; });
  int across = Columns();
  // Seven children in 3 columns take 3 cells across and (7 + 2) / 3 = 3 down.
  int cells = axis == 0 ? std::min(count, across) : (count + across - 1) / across;
  return Margin(axis) +
         std::max(0.0f, static_cast<float>(cells) * (cellSize[axis] + spacing[axis]) - spacing[axis]);
}

void GridLayoutGroup::Arrange(int axis, Places& places) const {
  int across = Columns(), index = 0;
  // The block is shifted as a whole, so an unfinished last row still begins at the first column.
  float start = Before(axis) + Shift(axis, Inner(axis) + Margin(axis) - Need(axis));
  ForEachChild([&](Rectangle& child) {
    int cell = axis == 0 ? index % across : index / across;
    ++index;
    places.push_back({&child, child.Host().Id(),
                      start + static_cast<float>(cell) * (cellSize[axis] + spacing[axis]), cellSize[axis]});
  });
}

// ── Lines ──

float FlowLayoutGroup::SizeOf(const Rectangle& child, int axis) const {
  auto* group = child.Get<LayoutGroup>();
  if (group && group->Fits(axis)) return group->FittingSize(axis);
  return axis == 1 && child.Get<Label>() ? PreferredSize(child, axis) : child.Size()[axis];
}

// Need and Arrange share this walk, so they break lines alike. Children are appended as they come,
// and endLine corrects their starts once the line's length or height is known.
float FlowLayoutGroup::Flow(int axis, Places& places) const {
  float width = Inner(0), along = 0, longest = 0, down = 0, lineHeight = 0;
  auto first = places.size();
  auto endLine = [&] {
    longest = std::max(longest, along - spacing.x);
    float room = axis == 0 ? Shift(0, width - (along - spacing.x)) : 0;
    // Widths move the line by align; heights centre each child in its line.
    for (auto at = places.begin() + static_cast<ptrdiff_t>(first); at != places.end(); ++at)
      at->start += axis == 0 ? room : (lineHeight - at->size) / 2;
    first = places.size();
  };
  ForEachChild([&](Rectangle& child) {
    // In the height pass the widths have already been set, so the present ones give the same
    // lines.
    float own = axis == 0 ? SizeOf(child, 0) : child.Width();
    // At width 200 and spacing 10, children of 90 and 100 share a line (100 + 100), and a third
    // begins the next. A child too wide for any line still gets one, without an empty line before
    // it.
    if (along > 0 && along + own > width + 0.5f) {
      endLine();
      down += lineHeight + spacing.y;
      along = lineHeight = 0;
    }
    float size = axis == 0 ? own : SizeOf(child, 1);
    places.push_back({&child, child.Host().Id(), Before(axis) + (axis == 0 ? along : down), size});
    along += own + spacing.x;
    lineHeight = std::max(lineHeight, size);
  });
  endLine();
  return axis == 0 ? longest : down + lineHeight;
}

float FlowLayoutGroup::Need(int axis) const {
  Places places;
  return Margin(axis) + Flow(axis, places);
}

void FlowLayoutGroup::Arrange(int axis, Places& places) const { Flow(axis, places); }

}  // namespace engine
