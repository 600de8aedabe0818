#pragma once

#include "engine/ui/button.h"
#include "engine/ui/carousel_scroller.h"
#include "framework/framework.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/carousel/indicator.h"

namespace Tarsel {

// What all cells of carousels have in common.
class CarouselCellView : public Component {
  COMPONENT_BASE(CarouselCellView, Component)
 public:
  int Index() const { return _index; }  // of the item it shows
  bool IsVisible() const { return Host().ActiveSelf(); }
  virtual void SetVisible(bool visible) { Host().SetActive(visible); }
  // Its place along the view, from 0 to 1. By itself it moves to the side, one view's width an item.
  virtual void UpdatePosition(float position);

 protected:
  // Shows that moment of a clip that tells how a cell moves through the view; without a clip it moves to the
  // side.
  void Scrub(const Ptr<AnimationClipPlayer>& player, float position);

 private:
  friend class CarouselBase;
  int _index = -1;
  float _distance = 0;  // from the selected place, in items
};

// What a carousel and its cells share.
class CarouselContextBase {
 public:
  // A cell calls this with itself when it is pressed.
  std::function<void(CarouselCellView&)> OnPressedCell;
  std::function<void(int)> OnSelectedIndexChanged, OnSelectedIndexUnchanged;

  int SelectedIndex() const { return _selectedIndex; }  // -1 until something is selected
  void SetSelectedIndex(int value);

 private:
  int _selectedIndex = -1;
};

// A row of items that is dragged or stepped through and always comes to rest on one, the selected. See
// carousel.h.
class CarouselBase : public Component {
  COMPONENT_BASE(CarouselBase, Component)
  SETTINGS((float, _scrollDuration, 0.4f), (Ptr<Button>, _prevCellButton), (Ptr<Button>, _nextCellButton),
           (Ptr<CarouselScroller>, _scroller),  // without one it is made
           (Ptr<IndicatorBase>, _indicator), (Ptr<Object>, _emptyMessage),
           (bool, _loop),                  // after the last item comes the first
           (float, _cellInterval, 0.5f),   // from one cell to the next, as a share of the view
           (float, _selectedPlace, 0.5f))  // where the selected one stands, from 0 to 1
  OPERATIONS(Select, SelectNextCell, SelectPrevCell)
 public:
  bool IsShowPrevButton = true, IsShowNextButton = true;

  // Once, before the first items.
  void Initialize();
  // With animation. Beyond the ends the last or first one is meant, in a loop the next round.
  void Select(int index) { UpdateSelection(index, false); }
  void SelectNextCell() { Select(Context().SelectedIndex() + 1); }
  void SelectPrevCell() { Select(Context().SelectedIndex() - 1); }

  CarouselScroller& Scroller() const { return *_scroller; }
  Stream<Unit> OnBeginDrag() const { return _onBeginDrag; }
  Stream<Unit> OnEndDrag() const { return _onEndDrag; }

 protected:
  virtual void OnInitilalize() {}
  virtual CarouselContextBase& Context() const = 0;
  virtual int Count() const = 0;
  virtual Object& CellTemplate() const = 0;
  virtual CarouselCellView& MakeCell(Object& container) = 0;
  virtual void UpdateContent(CarouselCellView& cell, int index) = 0;

  // After the items have changed.
  void Refill(int selectedIndex, bool immediate);
  CarouselCellView* SelectedCell() const;

  Subject<int> _onSelected, _onPressed, _onValueChanged;

 private:
  void MakeContainer();
  void AddCell();
  void UpdateSelection(int index, bool immediate);
  void OnItemSelected(int index);
  void OnChanged(int index);
  void OnPressedCell(const CarouselCellView& cell);
  void OnPosition(float position);
  void Layout(float position, bool isForced);
  void Redraw() { Layout(_scroller->Position(), true); }

  Subject<Unit> _onBeginDrag, _onEndDrag;
  Ptr<Rectangle> _cellContainer;
  std::vector<Ptr<CarouselCellView>> _cells;  // item i is in cell number i modulo their count
  bool isInitialized = false;
  int dragStartIndex = 0;
};

}  // namespace Tarsel
