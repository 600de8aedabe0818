#include "ui/kit/scroll_list.h"

#include "engine/ui/canvas_group.h"

namespace Korvane {

REGISTER_COMPONENT(ScrollList);
REGISTER_COMPONENT(ScrollStrip);

namespace {

constexpr float rowFadeTime = 0.2f;     // seconds
constexpr float longestStagger = 0.4f;  // until the last row begins
constexpr float rowStagger = 0.06f;     // from one row to the next

// The rows appear one after another, each once: a list that is filled again must not blink. Only the time in
// which they are seen counts, as scenes and popups fill their lists before they open.
class ScrollListRow final : public ListItemView {
  COMPONENT(ScrollListRow, ListItemView)
 public:
  void OnPlayAnimation() override {
    if (std::exchange(_hasCome, true)) return;
    auto& list = *Host().Parent();
    int rows = static_cast<int>(list.ChildCount());
    int fromTop = ID - _first;
    _untilShown = rowFadeTime + static_cast<float>(fromTop) *
                                    std::min(rowStagger, longestStagger / static_cast<float>(rows));
    _group = Host().GetOrAdd<CanvasGroup>();
    _group->alpha = 0;
  }
  void OnUpdated(int firstListItemID) override { _first = firstListItemID; }

 protected:
  void OnLateFrame() override {
    _hasCome = true;  // one that was made for further items stands there from the beginning
    if (_untilShown <= 0 || CanvasGroup::On(*Host().Parent()).alpha <= 0) return;
    // A frame that took long, as while a screen loads, skips nothing.
    _untilShown -= std::min(Time::UnscaledDelta(), 1.0f / 30);
    _group->alpha = std::clamp(1 - _untilShown / rowFadeTime, 0.0f, 1.0f);
  }

 private:
  Ptr<CanvasGroup> _group;
  bool _hasCome = false;
  float _untilShown = 0;  // seconds
  int _first = 0;         // at the top of the list
};
REGISTER_COMPONENT(ScrollListRow);

}  // namespace

void ScrollList::FindParts() {
  if (!_scrollRect) _scrollRect = Get<ScrollView>();
  if (!_contentRectTransform) _contentRectTransform = _scrollRect->content;
  auto& content = _contentRectTransform->Host();
  if (!_viewPort) _viewPort = content.Parent()->Rectangle();
  if (!_listItem) _listItem = content.Child(0).Rectangle();
  // The list places the rows and sizes the content itself.
  if (auto* arranger = content.Get<LayoutGroup>()) arranger->SetEnabled(false);
  _isRowStretched = _listItem->anchorMin.x != _listItem->anchorMax.x;
  _listItem->Host().SetActive(false);
}

void ScrollList::FitRows() {
  _fittedTo = _viewPort->Size();
  if (_isRowStretched) {
    float width = _fittedTo.x - static_cast<float>(_padding.Horizontal());
    _listItem->SetWidth(width);
    for (auto& row : _rows) row->Place().SetWidth(width);
  }
  Prepare(*_listItem);
}

void ScrollList::ShowRows(int count, Filler filler, std::optional<int> startIndex) {
  if (!_filler) FindParts();
  _count = count;
  _filler = std::move(filler);
  _startIndex = startIndex;
  FitRows();
  if (startIndex)
    Fill(*startIndex, true);
  else
    Grow();
}

// A popup is filled before it is laid out, so the list's size may come later.
void ScrollList::OnLateFrame() {
  if (!_filler) return;
  if (_viewPort->Size() != _fittedTo) {
    FitRows();
    Grow();
    if (_startIndex) UpdateSelection(*_startIndex);
  }
  if (_scrollRect->Dragging()) _startIndex.reset();
}

void ScrollList::Refresh() {
  ForEachShown([this](ListItemView& view, int index) { Bind(view, index); });
}

Object* ScrollList::RowAt(int index) const {
  Object* found = nullptr;
  ForEachShown([&](ListItemView& view, int shown) {
    if (shown == index) found = &view.Host();
  });
  return found;
}

void ScrollList::CreateView(int) {
  auto& row = Instantiate(_listItem->Host(), &_contentRectTransform->Host());
  _rows.emplace_back(row.Add<ScrollListRow>());
  row.SetActive(true);
}

void ScrollList::DestroyViews() {
  for (auto& row : std::exchange(_rows, {})) row->Host().Destroy();
}

}  // namespace Korvane
