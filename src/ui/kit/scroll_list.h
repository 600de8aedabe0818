#pragma once

#include "framework/presentation/list/recycling_list.h"
#include "ui/kit/parts.h"

namespace Korvane {

// A list of any length that scrolls up and down; a grid where several rows fit side by side. It stands beside
// a ScrollView, whose content's first child is the row. A row that is stretched sideways is as wide as the
// list. Rows are recycled, so `fill` sets everything that can differ between them:
//
//   _list->Show<MailRow>(mails, [this](MailRow& row, const MailModel& mail) {
//     Ui::Text(row._title, mail.Title);
//     OnTap(row._button, this, [this, mail] { return ReadAsync(mail); });
//   });
class ScrollList : public RecyclingList {
  COMPONENT(ScrollList, RecyclingList)
  SETTINGS((Ptr<Rectangle>, _listItem))  // the row, where it isn't the content's first child
 public:
  ScrollList() : RecyclingList(Axis::Vertical) {}

  // From the item at `startIndex` on. `Row` is any component on the row; `fill` may take the index too.
  template <class Row, class Item, class Fill>
  void Show(std::vector<Item> items, Fill fill, int startIndex = 0) {
    int count = static_cast<int>(items.size());
    ShowRows(count, FillerOf<Row>(std::move(items), std::move(fill)), startIndex);
  }
  // Other items, while the list stays scrolled as it is.
  template <class Row, class Item, class Fill>
  void Replace(std::vector<Item> items, Fill fill) {
    int count = static_cast<int>(items.size());
    ShowRows(count, FillerOf<Row>(std::move(items), std::move(fill)), std::nullopt);
  }
  // Fills the rows again, after their items or the selection have changed.
  void Refresh();
  int Count() const { return _count; }
  // The row that shows this item now; null while it is scrolled away.
  Object* RowAt(int index) const;

 protected:
  explicit ScrollList(Axis axis) : RecyclingList(axis) {}
  void OnLateFrame() override;

 private:
  using Filler = std::function<void(Object& row, int index)>;

  template <class Row, class Item, class Fill>
  static Filler FillerOf(std::vector<Item> items, Fill fill) {
    return [items = std::move(items), fill](Object& row, int index) mutable {
      Ui::filling::FillOne(fill, *Ptr<Row>(row.Get<Row>()), items[static_cast<size_t>(index)], index);
    };
  }
  void ShowRows(int count, Filler filler, std::optional<int> startIndex);
  void FindParts();
  void FitRows();

  int DataCount() const override { return _count; }
  int ViewCount() const override { return static_cast<int>(_rows.size()); }
  ListItemView& ViewAt(int place) const override { return *_rows[static_cast<size_t>(place)]; }
  void CreateView(int index) override;
  void DestroyViews() override;
  void Bind(ListItemView& view, int index) override { _filler(view.Host(), index); }

  int _count = 0;
  Filler _filler;  // empty before the first list
  std::vector<Ptr<ListItemView>> _rows;
  bool _isRowStretched = false;
  glm::vec2 _fittedTo{0};          // the viewport's size
  std::optional<int> _startIndex;  // until the player drags the list
};

// The same, sideways.
class ScrollStrip final : public ScrollList {
  COMPONENT(ScrollStrip, ScrollList)
 public:
  ScrollStrip() : ScrollList(Axis::Horizontal) {}
};

}  // namespace Korvane
