/*
 * Keeps one choice among texts and builds its list afresh at each opening. Open lays a large touch
 * area under the list and copies the item once for each option; a tapped row closes the list, then
 * hands its index to Set. Set and SetSilently meet in Change, whose answer keeps Set from telling
 * listeners when nothing changed. Close removes the rows and the touch area, on deactivation too.
 */
#include "engine/ui/dropdown.h"

#include "engine/templates/template.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/toggle.h"

namespace engine {

REGISTER_COMPONENT(Dropdown);

namespace {

constexpr int aboveEverything = 30000;

// Whatever covers the drop-down's own place, and whatever cuts it off, this lies over it.
void LiftAbove(Object& element, const Object& dropdown, int order) {
  auto* around = Canvas::Of(dropdown);
  auto& canvas = element.GetOrAdd<Canvas>();
  if (around) {
    canvas.space = around->space;
    canvas.camera = around->camera;
  }
  canvas.order = order;
  canvas.ownOrder = true;
}

}  // namespace

void Dropdown::OnCreated() {
  if (list) list->SetActive(false);
  if (item) item->SetActive(false);
  Refresh();
}

bool Dropdown::Change(int index) {
  // Without options the upper bound is 0 instead of -1, which keeps the clamp's bounds in order.
  // With 3 options, 7 becomes 2.
  index = std::clamp(index, 0, std::max(0, static_cast<int>(options.size()) - 1));
  if (index == value) return false;
  value = index;
  Refresh();
  return true;
}

void Dropdown::Set(int index) {
  if (!Change(index)) return;
  _changes.Publish(int(value));
  RunAll(onChange, value);
}

void Dropdown::SetSilently(int index) { Change(index); }

void Dropdown::Refresh() {
  bool known = value >= 0 && value < static_cast<int>(options.size());
  if (caption && !options.empty()) caption->text = known ? options[static_cast<size_t>(value)] : "";
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (!Reacts()) return;
  if (IsOpen())
    Close();
  else
    Open();
}

void Dropdown::Open() {
  if (IsOpen() || !list || !item) return;
  auto& outside = Object::Create("Outside", &Host());
  outside.Add<TouchArea>().Host().Rectangle()->SetSize(Canvas::designSize * 10.0f);
  outside.Add<Button>().Clicks().Subscribe([this] { Close(); }).AddTo(outside);
  // A notice must not lie below the list.
  EventSystem::ClickDrops().Subscribe([this] { Close(); }).AddTo(outside);
  LiftAbove(outside, Host(), aboveEverything);
  _outside = &outside;

  list->SetActive(true);
  LiftAbove(*list, Host(), aboveEverything + 1);
  // The item may lie deeper in the list, so the copies go beside it.
  auto& holder = item->IsWithin(*list) && item->Parent() ? *item->Parent() : *list;
  if (!holder.Get<LayoutGroup>()) {
    auto& column = holder.Add<VerticalLayoutGroup>();
    column.childWidth = ChildSize::Fill;
    column.fitHeight = true;
  }
  for (int i = 0; i < static_cast<int>(options.size()); ++i) MakeRow(i, holder);
}

void Dropdown::MakeRow(int index, Object& holder) {
  auto& row = Instantiate(*item, &holder);
  if (auto* text = row.GetInChildren<Label>(true)) text->text = options[static_cast<size_t>(index)];
  auto& toggle = row.GetOrAdd<Toggle>();
  // Marked silently and before anyone subscribes, so that this doesn't pass for a tap.
  toggle.SetSilently(index == value);
  toggle.Changes()
      .Subscribe([this, index] {
        // Closed first, so a listener that Set calls finds IsOpen false. A tap on the present
        // choice just closes the list.
        Close();
        Set(index);
      })
      .AddTo(toggle);
  row.SetActive(true);
  _rows.push_back(&row);
}

void Dropdown::Close() {
  // _rows is emptied before the first row goes, so a nested Close finds none to destroy again.
  for (auto& row : std::exchange(_rows, {}))
    if (row) row->Destroy();
  if (_outside) _outside->Destroy();
  if (list) list->SetActive(false);
}

}  // namespace engine
