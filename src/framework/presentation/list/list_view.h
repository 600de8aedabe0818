#pragma once

#include "engine/templates/template.h"
#include "framework/presentation/list/recycling_list.h"

namespace Tarsel {

// Shows records in rows of one kind:
//
//   class MailListView : public VerticalListView<MailListItem, std::shared_ptr<MailData>, MailListContext> {
//     COMPONENT(MailListView, VerticalListView<MailListItem, std::shared_ptr<MailData>, MailListContext>)
//   };
//   …
//   mailList->Initialize(context);
//   mailList->SetList(mails);
template <class TView, class TData, class TContext>
class ListViewBase : public RecyclingList {
  COMPONENT_BASE(ListViewBase, RecyclingList)
  SETTINGS((Ptr<TView>, _listItem))  // every row is a copy of it
 public:
  // Before the first list; later again for a new context, which only new rows get.
  void Initialize(TContext context = {}) {
    _context = std::move(context);
    Prepare(_listItem->Place());
  }
  // Shows these records from `startIndex` on; without reuse all rows are made anew.
  void SetList(std::vector<TData> dataList, int startIndex = 0, bool isReuse = true) {
    _dataList = std::move(dataList);
    if (_isReverse) std::ranges::reverse(_dataList);
    _fittedTo = _viewPort->Size();
    Fill(startIndex, isReuse);
    _listItem->Host().SetActive(false);
  }
  // Further records, without scrolling. Rows that have to be made for them go to the front of the pool when
  // `isDescending`.
  void AddList(std::vector<TData> dataList, bool isDescending = false) {
    if (_isReverse) std::ranges::reverse(dataList);
    _dataList.insert(_isReverse ? _dataList.begin() : _dataList.end(),
                     std::make_move_iterator(dataList.begin()), std::make_move_iterator(dataList.end()));
    _isDescending = isDescending;
    Grow();
    _isDescending = false;
    _listItem->Host().SetActive(false);
  }

  using RecyclingList::UpdateSelection;
  void UpdateSelection(const TView& targetView, const ScrollSnapOptions& options = {}) {
    UpdateSelection(targetView.ID, options);
  }
  // Gives the rows their records again, after these have changed.
  void UpdateViews() {
    ForEachShown([this](ListItemView& view, int id) { Bind(view, id); });
  }

 protected:
  using RecyclingList::RecyclingList;

  // The window may change its shape.
  void OnLateFrame() override {
    if (_dataList.empty() || _viewPort->Size() == _fittedTo) return;
    _fittedTo = _viewPort->Size();
    int before = ViewCount();
    Grow();
    for (int i = before; i < ViewCount(); ++i) ViewAt(i).OnPlayAnimation();
  }

  // Makes one more row and puts it into the pool.
  virtual TView& CreateItem(const TData& data, bool isDescending) {
    auto& view = Instantiate(*_listItem, &_contentRectTransform->Host());
    view.Host().SetActive(true);
    view.Host().SetSiblingIndex(0);
    view.Context = _context;
    _listItemViewList.insert(isDescending ? _listItemViewList.begin() : _listItemViewList.end(), &view);
    return view;
  }
  // Lets a row, which stands in its place already, show a record.
  virtual void UpdateData(TView& view, int dataId) {
    view.UpdateData(_dataList[static_cast<size_t>(dataId)]);
  }

  std::vector<TData> _dataList;
  std::vector<Ptr<TView>> _listItemViewList;  // some may be hidden
  TContext _context{};

 private:
  int DataCount() const override { return static_cast<int>(_dataList.size()); }
  int ViewCount() const override { return static_cast<int>(_listItemViewList.size()); }
  ListItemView& ViewAt(int place) const override { return *_listItemViewList[static_cast<size_t>(place)]; }
  void Bind(ListItemView& view, int index) override { UpdateData(static_cast<TView&>(view), index); }
  void CreateView(int index) override {
    auto& data = _dataList[static_cast<size_t>(index)];
    static_cast<ListItemViewBase<TData, TContext>&>(CreateItem(data, _isDescending)).OnCreated(data, index);
  }
  void DestroyViews() override {
    for (auto& view : std::exchange(_listItemViewList, {})) view->Host().Destroy();
  }

  bool _isDescending = false;  // while AddList runs
  glm::vec2 _fittedTo{0};      // the viewport's size
};

// Scrolls up and down.
template <class TView, class TData, class TContext = Unit>
class VerticalListView : public ListViewBase<TView, TData, TContext> {
  COMPONENT_BASE(VerticalListView, ListViewBase<TView, TData, TContext>)
 public:
  VerticalListView() : Super(RecyclingList::Axis::Vertical) {}
};

// Scrolls sideways.
template <class TView, class TData, class TContext = Unit>
class HorizontalListView : public ListViewBase<TView, TData, TContext> {
  COMPONENT_BASE(HorizontalListView, ListViewBase<TView, TData, TContext>)
 public:
  HorizontalListView() : Super(RecyclingList::Axis::Horizontal) {}
};

}  // namespace Tarsel
