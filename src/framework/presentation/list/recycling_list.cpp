/*
 * Shows a long list through a small set of views: the scroll offset gives the first record, and
 * views that fall out of the range get new records. Prepare must run first, since all sizes rest
 * on the item it measures. Fill and Grow then size the content, make views and draw; after that,
 * scroll events call Follow. Record and view are tied by id % _listCount, so a view whose record
 * stays in range needn't change while scrolling.
 */
#include "framework/presentation/list/recycling_list.h"

#include "engine/ui/event_system.h"
#include "engine/ui/mask.h"

namespace Tarsel {

bool RecyclingList::IsActiveAndStartAnimation() const {
  for (int i = 0; i < ViewCount(); ++i)
    if (!ViewAt(i).IsActiveAndStartAnimation()) return false;
  return true;
}

void RecyclingList::Prepare(Rectangle& listItem) {
  // Read first: changing the anchors can change the size of a stretched item, so it is set again
  // afterwards.
  _itemSize = listItem.Size();
  _itemPivot = listItem.pivot;
  _headerSize = 0;
  for (auto& header : _headerItems)
    if (header && header->Host().IsWithin(_contentRectTransform->Host())) _headerSize += header->Height();
  // Places of rows count from the content's upper left corner.
  listItem.anchorMin = listItem.anchorMax = {0, 1};
  listItem.SetSize(_itemSize);
  if (!_scrolls.Active()) _scrolls = _scrollRect->Scrolls().Subscribe([this] { Follow(false); }).AddTo(*this);
}

// ── Sizes and places ──

int RecyclingList::VisibleLines() const {
  // At least 1, so that items without size can't cause a division by zero.
  float pitch = std::max(1.0f, _itemSize[_axis] + _spacing[_axis]);
  return static_cast<int>(std::ceil(_viewPort->Size()[_axis] / pitch));
}

// Also sets _across, on which row places and view counts depend. In a vertical list 320 wide with
// items of 100 and spacing 10, (320 + 10) / 110 gives 3 columns; seven records then end in line (7
// - 1) / 3 = 2.
glm::vec2 RecyclingList::GetMaxContentSize() {
  auto pitch = _itemSize + _spacing;
  auto view = _viewPort->Size();
  int other = 1 - _axis;
  _across =
      pitch[other] > 0 ? std::max(1, static_cast<int>((view[other] + _spacing[other]) / pitch[other])) : 1;
  int lastLine = DataCount() > 0 ? (DataCount() - 1) / _across : _across == 1 ? -1 : 0;
  if (_isCreateSpaceAtEnd) lastLine += VisibleLines() - 1;
  int lastRow = IsVertical() ? lastLine : _across - 1;
  float height = (IsVertical() ? Before() : 0) + pitch.y * static_cast<float>(lastRow) + _itemSize.y +
                 static_cast<float>(IsVertical() ? _padding.bottom : _padding.Vertical());
  if (IsVertical()) return {view.x, height};
  return {pitch.x * static_cast<float>(lastLine) + _itemSize.x + static_cast<float>(_padding.Horizontal()),
          height};
}

// What lies before the first line.
float RecyclingList::Before() const {
  return IsVertical() ? _headerSize + static_cast<float>(_padding.top) : static_cast<float>(_padding.left);
}

glm::vec2 RecyclingList::GetListItemPosition(int id) const {
  int line = id / _across, inLine = id % _across;
  auto pitch = _itemSize + _spacing;
  bool vertical = IsVertical();
  float x = pitch.x * static_cast<float>(vertical ? inLine : line) + static_cast<float>(_padding.left);
  float y = pitch.y * static_cast<float>(vertical ? line : inLine) + static_cast<float>(_padding.top) +
            (vertical ? _headerSize : 0);
  return {x + _itemSize.x * _itemPivot.x, -y - _itemSize.y * (1 - _itemPivot.y)};
}

// How far it has been scrolled.
float RecyclingList::Offset() const {
  auto place = _contentRectTransform->anchoredPosition;
  return IsVertical() ? place.y : -place.x;
}

// How far its viewport's mask lets rows be seen that have left it.
float RecyclingList::SeenBefore() const {
  auto* mask = _viewPort->Get<RectMask>();
  return mask ? std::max(0.0f, -(IsVertical() ? mask->padding.w : mask->padding.x)) : 0;
}

void RecyclingList::FitContent() {
  auto size = GetMaxContentSize();
  if (!_dontContentRectSize) _contentRectTransform->SetSize(size);
}

void RecyclingList::HangContent() {
  auto& content = *_contentRectTransform;
  bool scrolls = content.Size()[_axis] > _viewPort->Size()[_axis];
  content.pivot = {IsVertical() || !scrolls ? 0.5f : 0, 1};
  content.anchorMin = content.anchorMax =
      IsVertical() ? glm::vec2(0.5f, scrolls ? 1 : 0.5f) : glm::vec2(scrolls ? 0 : 0.5f, 1);
}

// ── Filling ──

void RecyclingList::MakeViews() {
  // An offset between two lines shows part of one more than VisibleLines counts. With 3 visible
  // lines and 3 across, there are at most 15 views.
  _listCount = std::min(DataCount(), _across * (VisibleLines() + 2));
  for (int i = 0; i < ViewCount(); ++i) ViewAt(i).Host().SetActive(i < _listCount);
  for (int i = ViewCount(); i < _listCount; ++i) CreateView(i);
}

// The content's size comes first, since it yields _across for the views and the limit for
// scrolling. Animations come last, once the views in use have their IDs and the first index.
void RecyclingList::Fill(int startIndex, bool isReuse) {
  EventSystem::Renew(_contentRectTransform->Host());
  FitContent();
  if (_emptyMessage) _emptyMessage->SetActive(DataCount() == 0);
  if (!isReuse) DestroyViews();
  MakeViews();
  UpdateSelection(startIndex);
  for (int i = 0; i < ViewCount(); ++i) ViewAt(i).OnPlayAnimation();
}

void RecyclingList::Grow() {
  FitContent();
  if (_emptyMessage) _emptyMessage->SetActive(DataCount() == 0);
  MakeViews();
  // Draws all rows, since a changed _listCount gives records other views.
  Draw();
}

void RecyclingList::UpdateSelection(int id, const ScrollSnapOptions& options) {
  if (_isCenterAndLeft) HangContent();
  ScrollTo(std::max(0, id), options);
  Draw();
}

void RecyclingList::Draw() {
  Follow(true);
  ForEachShown([this](ListItemView& view, int) { view.OnUpdated(_first); });
}

void RecyclingList::Show(int id) {
  auto& view = ViewAt(id % _listCount);
  if (view.ID != id) EventSystem::Renew(view.Host());
  view.Host().SetName(std::to_string(id));
  view.SetAnchoredPosition(GetListItemPosition(id));
  view.ID = id;
  Bind(view, id);
}

// ── Scrolling ──

// Brings the views to the lines that are seen now; only those that were elsewhere get new data.
void RecyclingList::Follow(bool redraw) {
  if (_scrollRect->Dragging()) _scrollTween.Kill();
  if (_listCount == 0) {
    _first = 0;
    return;
  }
  float pitch = std::max(1.0f, _itemSize[_axis] + _spacing[_axis]);
  int line = static_cast<int>(std::max(0.0f, (Offset() - Before() - SeenBefore()) / pitch));
  // Stops at the last full set: with 20 records and 10 views, first is at most 10.
  int first = std::min(line * _across, DataCount() - _listCount);
  // Going from first 0 to 3 with 10 views, only records 10 to 12 are drawn, in views 0 to 2, which
  // have just left the top.
  int oldFirst = std::exchange(_first, first);
  for (int id = first; id < first + _listCount; ++id)
    if (redraw || id < oldFirst || id >= oldFirst + _listCount) Show(id);
}

bool RecyclingList::ScrollTo(int index, const ScrollSnapOptions& options) {
  if (DataCount() == 0) return false;
  float line = static_cast<float>(std::min(index, DataCount() - 1) / _across);
  float start = line * (_itemSize[_axis] + _spacing[_axis]);
  float view = _viewPort->Size()[_axis];
  float target = start;
  if (options.Mode == ScrollSnapMode::ClosestContentsRect) {
    float end = Before() + start + _itemSize[_axis];
    if (Offset() <= start && end <= Offset() + view) return false;
    // Moves just far enough to show the item's end, but not past its start if it is larger than
    // the viewport. Without header or spacing, item 3 of size 100 in a viewport of 250 at offset 0
    // gives 400 - 250 = 150.
    if (Offset() <= start) target = std::min(start, end - view);
  }
  target = std::clamp(target, 0.0f, std::max(0.0f, _contentRectTransform->Size()[_axis] - view));
  _scrollTween.Kill();
  _scrollRect->Stop();
  auto& content = *_contentRectTransform;
  // Scrolling sideways moves the content to the left, hence the minus, which Offset takes back.
  _scrollTween = Tween::To(
                     content, [&content, axis = _axis] { return content.anchoredPosition[axis]; },
                     [&content, axis = _axis](float place) { content.anchoredPosition[axis] = place; },
                     IsVertical() ? target : -target, options.SnapDuration)
                     .SetEase(options.EaseType);
  return true;
}

}  // namespace Tarsel
