#pragma once

#include "engine/anim/tween.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "framework/presentation/list/list_item_view.h"

namespace Tarsel {

ENUM(ScrollSnapMode,
     ClosestContentsRect,  // only as far as needed to show it
     TopLeft);             // to the start of what is seen

struct ScrollSnapOptions {
  ScrollSnapMode Mode = ScrollSnapMode::ClosestContentsRect;
  float SnapDuration = 0;  // seconds
  Ease EaseType = Ease::Unset;
};

// A list that scrolls through any number of records with the few rows that fit its viewport and two more
// lines: a row that leaves at one end comes back at the other. Where several fit side by side it is a grid.
class RecyclingList : public Component {
  COMPONENT_BASE(RecyclingList, Component)
  SETTINGS((glm::vec2, _spacing, 0.0f, 0.0f), (Margins, _padding),
           (bool, _isCenterAndLeft),  // hangs the content anew before each draw
           (bool, _isReverse),        // the last record first
           (Ptr<Rectangle>, _viewPort), (bool, _dontContentRectSize),  // the content keeps its size
           (Ptr<Rectangle>, _contentRectTransform),
           (std::vector<Ptr<Rectangle>>, _headerItems),  // in the content, above the first row
           (Ptr<ScrollView>, _scrollRect),
           (bool, _isCreateSpaceAtEnd),  // so that the last row can scroll up to the start
           (Ptr<Object>, _emptyMessage))
 public:
  int GetListItemCount() const { return ViewCount(); }
  // Whether every row says so of itself.
  bool IsActiveAndStartAnimation() const;

  // Scrolls to a record and draws everything anew.
  void UpdateSelection(int id, const ScrollSnapOptions& options = {});
  // True if the content has to move for it.
  bool ScrollTo(int index, const ScrollSnapOptions& options);

 protected:
  enum class Axis { Horizontal, Vertical };
  explicit RecyclingList(Axis axis) : _axis(static_cast<int>(axis)) {}

  virtual int DataCount() const = 0;
  virtual int ViewCount() const = 0;
  virtual ListItemView& ViewAt(int place) const = 0;
  virtual void CreateView(int index) = 0;
  virtual void DestroyViews() = 0;
  // Lets the view show the record.
  virtual void Bind(ListItemView& view, int index) = 0;

  void Prepare(Rectangle& listItem);
  void Fill(int startIndex, bool isReuse);
  // After more records have come.
  void Grow();
  // The views that show a record, from the first.
  template <class Visit>
  void ForEachShown(Visit visit) const {
    for (int id = _first; id < _first + _listCount; ++id) visit(ViewAt(id % _listCount), id);
  }
  int FirstListItemID() const { return _first; }
  int LastListItemID() const { return _first + _listCount - 1; }
  // Of the row that shows the last of them; null while there is none.
  Rectangle* LastListElement() const {
    return _listCount > 0 ? &ViewAt(LastListItemID() % _listCount).Place() : nullptr;
  }

 private:
  bool IsVertical() const { return _axis == static_cast<int>(Axis::Vertical); }
  void FitContent();
  void HangContent();
  void MakeViews();
  void Follow(bool redraw);
  void Draw();
  void Show(int id);
  float Offset() const;
  float Before() const;
  float SeenBefore() const;
  glm::vec2 GetMaxContentSize();
  glm::vec2 GetListItemPosition(int id) const;
  int VisibleLines() const;

  int _axis;           // along which it scrolls
  int _across = 1;     // columns of a vertical list, rows of a horizontal one
  int _listCount = 0;  // views in use
  int _first = 0;      // record number i is always in view number i % _listCount
  glm::vec2 _itemSize{0};
  glm::vec2 _itemPivot{0.5f};
  float _headerSize = 0;
  Tween _scrollTween;
  Subscription _scrolls;
};

}  // namespace Tarsel
