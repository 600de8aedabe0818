#pragma once

#include "engine/templates/template.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "framework/presentation/list/list_item_view.h"

namespace Tarsel {

// A list whose rows differ in size: each record has its own row, and a layout group arranges them.
template <class TView, class TData, class TContext = Unit>
class LayoutGroupListView : public Component {
  COMPONENT_BASE(LayoutGroupListView, Component)
  SETTINGS((Ptr<Rectangle>, _viewPort), (Ptr<LayoutGroup>, _content),
           (Ptr<TView>, _listItem),  // every row is a copy of it
           (Ptr<ScrollView>, _scrollRect), (Ptr<Object>, _emptyMessage))
 public:
  void Initialize(TContext context = {}) {
    _context = std::move(context);
    if (!_scrolls.Active()) _scrolls = _scrollRect->Scrolls().Subscribe([this] { FindSeen(); }).AddTo(*this);
  }

  virtual void SetList(std::vector<TData> dataList) {
    _dataList = std::move(dataList);
    if (_emptyMessage) _emptyMessage->SetActive(_dataList.empty());
    for (auto& row : std::exchange(_rows, {}))
      if (row.view) row.view->Host().Destroy();
    for (int i = 0; i < static_cast<int>(_dataList.size()); ++i) AddRow(i);
    _listItem->Host().SetActive(false);
    LayoutGroup::RebuildNow(_content->Host());
  }

 protected:
  // A row has come into sight or left it. After SetList the next scrolling tells of all that are seen.
  virtual void OnSwitchView(TView& view, bool enter) = 0;

  struct Row {
    Ptr<TView> view;
    bool isSeen = false;
  };
  std::vector<Row> _rows;  // in the records' order
  std::vector<TData> _dataList;
  TContext _context{};

 private:
  void AddRow(int index) {
    auto& data = _dataList[static_cast<size_t>(index)];
    auto& view = Instantiate(*_listItem, &_content->Host());
    view.Host().SetActive(true);
    view.Context = _context;
    _rows.push_back({&view});
    static_cast<ListItemViewBase<TData, TContext>&>(view).OnCreated(data, index);
    view.Host().SetName(std::to_string(index));
    view.ID = index;
    view.UpdateData(data);
  }

  void FindSeen() {
    float top = _content->Host().Rectangle()->anchoredPosition.y;
    float bottom = top + _viewPort->Height();
    for (size_t i = 0; i < _rows.size(); ++i) {
      auto view = _rows[i].view;
      if (!view) continue;
      auto box = view->Place().LocalBox();
      float start = -view->Place().anchoredPosition.y - box.max.y;
      bool isSeen = start + box.Size().y > top && start < bottom;
      if (isSeen == _rows[i].isSeen) continue;
      _rows[i].isSeen = isSeen;
      OnSwitchView(*view, isSeen);
    }
  }
  Subscription _scrolls;
};

}  // namespace Tarsel
