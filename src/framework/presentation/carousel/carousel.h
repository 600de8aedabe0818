#pragma once

#include "engine/templates/template.h"
#include "framework/presentation/carousel/carousel_base.h"

namespace Tarsel {

// Carousels may derive their own, with more for their cells.
template <class TData>
class CarouselContext : public CarouselContextBase {};

// Shows one item. It tells of a press by `Context->OnPressedCell(*this)`.
template <class TData, class TContext = CarouselContext<TData>>
class CarouselCell : public CarouselCellView {
  COMPONENT_BASE(CarouselCell, CarouselCellView)
 public:
  std::shared_ptr<TContext> Context;

  // Shows the cell, which was copied from a hidden template.
  virtual void SetupContext(std::shared_ptr<TContext> context) {
    Context = std::move(context);
    Host().SetActive(true);
  }
  virtual void UpdateContent(const TData& data) = 0;
};

// A row of items of which one is always selected:
//
//   banners->Initialize();
//   banners->OnPressed().Subscribe([this](const Banner& banner) { Open(banner); }).AddTo(*this);
//   banners->UpdateData(list, 0, true);
template <class TData, class TObject, class TContext = CarouselContext<TData>>
class Carousel : public CarouselBase {
  COMPONENT_BASE(Carousel, CarouselBase)
  SETTINGS((Ptr<TObject>, _cellBase))  // every cell is a copy of it
 public:
  // Shows these items and selects one of them. `immediate` leaves the animation out.
  void UpdateData(std::vector<TData> data, int selectedIndex, bool immediate) {
    _items = std::move(data);
    Refill(selectedIndex, immediate);
  }

  // Only while there are items.
  const TData& SelectedData() const { return ItemAt(_context->SelectedIndex()); }
  // Null where the selected item is out of view.
  TObject* SelectedCellObject() const { return static_cast<TObject*>(SelectedCell()); }

  // The selected item: each time one is asked for, also if it was selected already, and after a drag. It may
  // come several times.
  Stream<TData> OnSelected() const { return ItemsOf(_onSelected); }
  // After a press on a cell.
  Stream<TData> OnPressed() const { return ItemsOf(_onPressed); }
  // The item it is moving to, in every frame in which it moves.
  Stream<TData> OnValueChanged() const { return ItemsOf(_onValueChanged); }

 protected:
  const std::vector<TData>& Items() const { return _items; }
  TContext& Context() const override { return *_context; }

 private:
  const TData& ItemAt(int index) const { return _items.at(static_cast<size_t>(index)); }
  Stream<TData> ItemsOf(const Subject<int>& indexes) const {
    return indexes.AsStream().Map([this](int index) -> const TData& { return ItemAt(index); });
  }
  int Count() const override { return static_cast<int>(_items.size()); }
  Object& CellTemplate() const override { return _cellBase->Host(); }
  CarouselCellView& MakeCell(Object& container) override {
    auto& cell = Instantiate(*_cellBase, &container);
    cell.SetupContext(_context);
    return cell;
  }
  void UpdateContent(CarouselCellView& cell, int index) override {
    static_cast<TObject&>(cell).UpdateContent(ItemAt(index));
  }

  std::vector<TData> _items;
  std::shared_ptr<TContext> _context = std::make_shared<TContext>();
};

}  // namespace Tarsel
