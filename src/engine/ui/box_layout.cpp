/*
 * Sizes and places the children of a box on one axis at a time. Measure gathers what the children
 * need, going down into nested boxes through their BoxItem, and leaves the list in _children;
 * Arrange measures first and then turns that list into places. Heights of wrapped texts depend on
 * the width their rectangle has at that moment, so widths have to be applied before heights are
 * measured. While a Pass lives, a box reuses its last result for the same axis.
 */
#include "engine/ui/box_layout.h"

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

namespace engine {

REGISTER_COMPONENT(BoxItem);
REGISTER_COMPONENT(BoxLayout);

namespace {

// The count only goes up, so results kept from an earlier pass don't match a new one; 0 means that
// none runs.
int passCount = 0, runningPass = 0;

// The share of its height that a wrapped text can give up by taking smaller letters.
constexpr float textGive = 0.3f;

}  // namespace

// ── Children ──

Extent BoxItem::Measure(int axis) const {
  auto extent = MeasureContent(axis);
  float atLeast = axis == 0 ? minWidth : minHeight;
  // A minimum width raises only the wish, while a minimum height also raises the least.
  return {axis == 0 ? extent.least : std::max(extent.least, atLeast), std::max(extent.wanted, atLeast)};
}

Extent BoxItem::MeasureContent(int axis) const {
  if (auto* box = Get<BoxLayout>()) return box->Measure(axis);
  if (auto* label = Get<Label>()) return MeasureText(*label, axis);
  if (auto* group = Get<LayoutGroup>()) {
    float need = group->FittingSize(axis);
    return {need, need};
  }
  auto* scroll = Get<ScrollView>();
  auto* content = scroll && scroll->content ? scroll->content->Get<LayoutGroup>() : nullptr;
  if (!content) return {};
  // With content that needs 300 in a parent whose sizeDelta is -20, this asks for 320.
  float need = content->Need(axis) - content->Host().Parent()->Rectangle()->sizeDelta[axis];
  return {(axis == 0 ? scroll->horizontal : scroll->vertical) ? 0 : need, need};
}

Extent BoxItem::MeasureText(const Label& label, int axis) const {
  if (_measured.text != label.text || _measured.fontSize != label.fontSize) {
    // An empty label keeps the height of a line.
    auto size = label.text.empty() ? glm::vec2(0, label.Measure("A").y) : label.Measure(label.text);
    // Whole units plus one leave some room: 40.2 becomes 42, while 0 stays 0. Replacing the record
    // also forgets the wrapped height.
    _measured = {label.text, label.fontSize, glm::ceil(size) + glm::sign(size)};
  }
  if (axis == 0) return {0, _measured.unwrapped.x};
  float width = Host().Rectangle()->Width(), lineHeight = _measured.unwrapped.y;
  if (!label.wrap || width <= 0 || width >= _measured.unwrapped.x) return {lineHeight, lineHeight};
  if (_measured.wrappedAt != width) {
    _measured.wrappedAt = width;
    _measured.wrappedHeight = std::ceil(label.Measure(label.text, width).y) + 1;
  }
  return {_measured.wrappedHeight * (label.autoSize ? 1 - textGive : 1), _measured.wrappedHeight};
}

// ── Boxes ──

BoxLayout::Pass::Pass() { runningPass = ++passCount; }
BoxLayout::Pass::~Pass() { runningPass = 0; }

void BoxLayout::MeasureChildren(int axis) const {
  _children.clear();
  auto& host = Host();
  for (int i = 0; i < host.ChildCount(); ++i) {
    auto& object = host.Child(i);
    auto* rectangle = object.Rectangle().Get();
    if (auto* element = object.Get<LayoutElement>(); !rectangle || (element && element->ignored)) continue;
    auto* item = object.Get<BoxItem>();
    Child child{rectangle, {}, item ? item->grow : 0, item && item->IsAuto(axis), object.ActiveSelf()};
    if (!child.isAuto) {
      auto* group = object.Get<LayoutGroup>();
      float own = group && group->Fits(axis) ? group->FittingSize(axis) : rectangle->sizeDelta[axis];
      child.extent = {own, own};
    } else if (child.isShown) {
      child.extent = item->Measure(axis);
    }
    _children.push_back(child);
  }
}

Extent BoxLayout::Measure(int axis) const {
  // The children are kept for one axis only, so asking for the other one measures anew.
  if (runningPass != 0 && _measuredInPass == runningPass && _measuredAxis == axis) return _extent;
  _measuredInPass = runningPass;
  _measuredAxis = axis;
  MeasureChildren(axis);
  Extent sum;
  int count = 0;
  for (auto& child : _children) {
    if (!child.TakesRoom()) continue;
    ++count;
    auto [least, wanted] = child.extent;
    sum = axis == Along() ? Extent{sum.least + least, sum.wanted + wanted}
                          : Extent{std::max(sum.least, least), std::max(sum.wanted, wanted)};
  }
  float fixed = Margin(axis) + (axis == Along() ? spacing * static_cast<float>(std::max(0, count - 1)) : 0);
  return _extent = {sum.least + fixed, sum.wanted + fixed};
}

void BoxLayout::Arrange(int axis, Places& places) const {
  Measure(axis);
  if (axis == Along())
    ArrangeAlong(axis, places);
  else
    ArrangeAcross(axis, places);
}

// Hidden children are placed too, so that a list in one knows its room before it is shown.
void BoxLayout::ArrangeAcross(int axis, Places& places) const {
  float inner = Inner(axis);
  for (auto& child : _children) {
    float size = child.isAuto ? inner : child.extent.wanted;
    places.push_back(
        {child.rectangle, child.rectangle->Host().Id(), Before(axis) + Shift(axis, inner - size), size});
  }
}

void BoxLayout::ArrangeAlong(int axis, Places& places) const {
  // Children that grow start from nothing in a row, so that equal shares give equal widths.
  auto baseOf = [&](const Child& child) {
    if (child.grow <= 0 || !child.isAuto) return child.extent.wanted;
    return vertical ? child.extent.least : 0;
  };
  auto shareOf = [](const Child& child) { return child.isAuto ? child.grow : 0; };
  auto giveOf = [&](const Child& child) { return std::max(0.0f, baseOf(child) - child.extent.least); };

  // One spacing is added up front because the loop takes one off for each child, even the last.
  float rest = Inner(axis) + spacing, shares = 0, give = 0;
  for (auto& child : _children) {
    if (!child.TakesRoom()) continue;
    rest -= baseOf(child) + spacing;
    shares += shareOf(child);
    give += giveOf(child);
  }
  // With 300 inside, spacing 10, a fixed 100 and two children in a row that grow by 1, rest is 180
  // and each gets 90. Shares below 1 in total leave room over.
  float perShare = std::max(0.0f, rest) / std::max(shares, 1.0f);
  // Two texts that want 100 and can do with 70 in a room of 180, without spacing, give rest -20
  // and give 60; the squeeze of a third makes each 90.
  float squeeze = rest < 0 && give > 0 ? std::min(1.0f, -rest / give) : 0;
  float start = Before(axis) + Shift(axis, rest - perShare * shares + squeeze * give);
  for (auto& child : _children) {
    float size = baseOf(child) + perShare * shareOf(child) - squeeze * giveOf(child);
    places.push_back({child.rectangle, child.rectangle->Host().Id(), start, size});
    // A hidden child gets a place but moves nothing after it.
    if (child.TakesRoom()) start += size + spacing;
  }
}

}  // namespace engine
