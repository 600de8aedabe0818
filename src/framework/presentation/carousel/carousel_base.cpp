/*
 * Shows a row of items with a few cells that are used again as the row moves. Buttons, presses and
 * Select go through UpdateSelection, which sends the scroller to the item and tells the context,
 * while targets that the scroller reports arrive in OnItemSelected. The context calls back into
 * OnChanged, or just publishes the selection if the index is the same. Positions from the scroller
 * pass through OnPosition to Layout, which places the cells. Initialize has to run before Refill,
 * since it makes the container and connects the scroller and the context.
 */
#include "framework/presentation/carousel/carousel_base.h"

#include "engine/ui/graphic.h"
#include "engine/ui/mask.h"
#include "framework/data/util/math_utility.h"

namespace Tarsel {

void CarouselCellView::UpdatePosition(float) {
  auto& place = *Host().Rectangle();
  auto* container = Host().Parent();
  if (container && container->Rectangle())
    place.anchoredPosition.x = _distance * container->Rectangle()->Width();
}

// The clip runs against the place: 0 shows its end and 1 its start. The fallback names the base
// class because an override that calls Scrub would otherwise call itself without end.
void CarouselCellView::Scrub(const Ptr<AnimationClipPlayer>& player, float position) {
  if (player && player->Clip())
    player->SetNormalizedTime(1 - position);
  else
    CarouselCellView::UpdatePosition(position);
}

void CarouselContextBase::SetSelectedIndex(int value) {
  bool isSame = value == _selectedIndex;
  // Stored before the callback, so that a listener who asks for the selected item gets the new
  // one.
  _selectedIndex = value;
  if (auto& told = isSame ? OnSelectedIndexUnchanged : OnSelectedIndexChanged) told(value);
}

// ── Setting up ──

void CarouselBase::Initialize() {
  // A second call would subscribe everything twice.
  if (std::exchange(isInitialized, true)) return;
  if (_prevCellButton) _prevCellButton->Clicks().Subscribe([this] { SelectPrevCell(); }).AddTo(*this);
  if (_nextCellButton) _nextCellButton->Clicks().Subscribe([this] { SelectNextCell(); }).AddTo(*this);
  MakeContainer();
  CellTemplate().SetActive(false);

  if (!_scroller) _scroller = &GetOrAdd<CarouselScroller>();
  if (!_scroller->Get<Graphic>()) _scroller->Host().Add<TouchArea>();
  _scroller->loop = _loop;
  _scroller->Positions().Subscribe([this](float position) { OnPosition(position); }).AddTo(*this);
  _scroller->Targets().Subscribe([this](int index) { OnItemSelected(index); }).AddTo(*this);
  auto tell = [this](const Subject<Unit>& subject) {
    // Taken at the start and the end of a drag. OnPosition measures from it how far the row has
    // moved.
    dragStartIndex = Context().SelectedIndex();
    subject.Publish();
  };
  _scroller->DragBegins().Subscribe([this, tell] { tell(_onBeginDrag); }).AddTo(*this);
  _scroller->DragEnds().Subscribe([this, tell] { tell(_onEndDrag); }).AddTo(*this);

  Context().OnPressedCell = [this](CarouselCellView& cell) { OnPressedCell(cell); };
  Context().OnSelectedIndexChanged = [this](int index) { OnChanged(index); };
  Context().OnSelectedIndexUnchanged = [this](int index) { _onSelected.Publish(index); };
  OnInitilalize();
}

// In the place of the cell that the others are copied from.
void CarouselBase::MakeContainer() {
  auto& cell = CellTemplate();
  auto& container = Object::Create("Cells", cell.Parent());
  container.Add<RectMask>();
  _cellContainer = &container.GetOrAdd<Rectangle>();
  container.SetSiblingIndex(cell.SiblingIndex());
  auto& from = *cell.Rectangle();
  _cellContainer->anchorMin = from.anchorMin;
  _cellContainer->anchorMax = from.anchorMax;
  _cellContainer->pivot = from.pivot;
  _cellContainer->anchoredPosition = from.anchoredPosition;
  _cellContainer->sizeDelta = from.sizeDelta;
}

void CarouselBase::AddCell() {
  auto& cell = MakeCell(_cellContainer->Host());
  auto& place = *cell.Host().Rectangle();
  auto size = _cellContainer->Size();
  place.anchorMin = place.anchorMax = place.pivot;
  place.anchoredPosition = {0, 0};
  place.SetSize(size);
  _cells.emplace_back(cell);
}

void CarouselBase::Refill(int selectedIndex, bool immediate) {
  _scroller->SetCount(Count());
  // Comes before the return for an empty list, because it also hides the cells that are left from
  // the old items.
  Redraw();
  if (_indicator) _indicator->Initialize(Count());
  if (_emptyMessage) _emptyMessage->SetActive(Count() == 0);
  if (Count() == 0) {
    if (_prevCellButton) _prevCellButton->Host().SetActive(false);
    if (_nextCellButton) _nextCellButton->Host().SetActive(false);
    return;
  }
  // Read before UpdateSelection overwrites it. For the same index the context only publishes the
  // selection, so OnChanged has to bring the buttons and the indicator up to date.
  int previous = Context().SelectedIndex();
  UpdateSelection(selectedIndex, immediate);
  // The index may be the same, but the items are not.
  if (selectedIndex == previous) OnChanged(Context().SelectedIndex());
}

// ── Selecting ──

void CarouselBase::UpdateSelection(int index, bool immediate) {
  if (Count() == 0) return;
  // With 5 items, 7 becomes 4 here. In a loop it stays 7 and wraps round to 2 below.
  if (!_loop) index = std::clamp(index, 0, Count() - 1);
  index = MathUtility::Repeat(index, Count());
  _scroller->ScrollTo(index, immediate ? 0 : _scrollDuration);
  Context().SetSelectedIndex(index);
  Redraw();
}

void CarouselBase::OnItemSelected(int index) {
  if (Count() == 0) return;
  Context().SetSelectedIndex(MathUtility::Repeat(index, Count()));
  // A forced layout updates the content of the visible cells, so they can react to the new
  // selection though their items are the same.
  Redraw();
}

void CarouselBase::OnChanged(int index) {
  if (!_loop) {
    if (_prevCellButton) _prevCellButton->Host().SetActive(index >= 1 && IsShowPrevButton);
    if (_nextCellButton) _nextCellButton->Host().SetActive(index < Count() - 1 && IsShowNextButton);
  }
  if (_indicator) _indicator->SetSelectedIndex(index);
  _onSelected.Publish(index);
}

void CarouselBase::OnPressedCell(const CarouselCellView& cell) {
  // Selects first, so listeners hear of the selection before the press and the index published
  // below is the pressed item's.
  UpdateSelection(cell.Index(), false);
  if (Count() > 0) _onPressed.Publish(Context().SelectedIndex());
}

// A hidden cell may still hold the index it last showed, so the index alone isn't enough.
CarouselCellView* CarouselBase::SelectedCell() const {
  for (auto& cell : _cells)
    if (cell && cell->IsVisible() && cell->Index() == Context().SelectedIndex()) return cell.Get();
  return nullptr;
}

// ── Moving ──

void CarouselBase::OnPosition(float position) {
  Layout(position, false);
  // Beyond the first or last item the cells still move, but no item is published.
  if (position < 0 || position > static_cast<float>(Count() - 1)) return;
  auto start = static_cast<float>(dragStartIndex);
  // From a start at 2, position 2.4 gives 2, 2.6 gives 3 and 1.4 gives 1.
  int index = dragStartIndex;
  // The published item leads the way once the row has moved more than half an item.
  if (position > start + 0.5f)
    index = static_cast<int>(std::ceil(position));
  else if (position < start - 0.5f)
    index = static_cast<int>(std::floor(position));
  _onValueChanged.Publish(index);
}

void CarouselBase::Layout(float position, bool isForced) {
  // The lower limit keeps the division below from zero and the row at 101 cells or fewer.
  float interval = std::max(0.01f, _cellInterval);
  // An interval of 0.5 needs 3 cells, at 0, 0.5 and 1. The small addend keeps a quotient just
  // below a whole number from losing a cell.
  size_t needed = static_cast<size_t>(1 / interval + 0.001f) + 1;
  while (_cells.size() < needed) AddCell();

  // The leftmost item in view. At position 2 with both settings at 0.5 it is 1, and items 1 to 3
  // stand at 0, 0.5 and 1.
  int first = static_cast<int>(std::ceil(position - _selectedPlace / interval - 0.001f));
  int cellCount = static_cast<int>(_cells.size());
  for (int item = first; item < first + cellCount; ++item) {
    // An item keeps its cell while the row moves: with 3 cells, going from items 1 to 3 on to 2 to
    // 4 gives only cell 1 a new item.
    auto& cell = *_cells[static_cast<size_t>(MathUtility::Repeat(item, cellCount))];
    float distance = static_cast<float>(item) - position;
    float place = _selectedPlace + distance * interval;
    // The last cell can fall outside the view: an interval of 0.3 makes 4 cells, and from 0.2 the
    // fourth would stand at 1.1.
    bool exists = Count() > 0 && (_loop || (item >= 0 && item < Count())) && place < 1.001f;
    if (exists != cell.IsVisible()) cell.SetVisible(exists);
    if (!exists) {
      if (isForced) cell._index = -1;  // what it showed may be out of date when it comes back
      continue;
    }
    // Only reached with items, so the count isn't zero here.
    int index = MathUtility::Repeat(item, Count());
    if (isForced || index != cell._index) {
      cell._index = index;
      UpdateContent(cell, index);
    }
    // Set before UpdatePosition, which reads it to move the cell aside.
    cell._distance = distance;
    cell.UpdatePosition(std::clamp(place, 0.0f, 1.0f));
  }
}

}  // namespace Tarsel
