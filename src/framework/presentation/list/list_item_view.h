#pragma once

#include "engine/object/object.h"
#include "engine/ui/rectangle.h"
#include "framework/framework.h"

namespace Tarsel {

// What all rows of lists have in common.
class ListItemView : public Component {
  COMPONENT_BASE(ListItemView, Component)
  SETTINGS((Ptr<Rectangle>, rectTransform))  // its own
 public:
  int ID = 0;  // the index of the data it shows

  void SetAnchoredPosition(glm::vec2 position) { Place().anchoredPosition = position; }
  Rectangle& Place() const { return rectTransform ? *rectTransform : *Host().Rectangle(); }

  virtual bool IsActiveAndStartAnimation() const { return false; }
  // After the list has been drawn anew, with the index at its top.
  virtual void OnUpdated(int firstListItemID) {}
  // The list has been filled; hidden rows hear it too.
  virtual void OnPlayAnimation() {}
};

// A row of a list. The list makes as many as are seen at once and gives each new data while it scrolls. What
// all rows need, such as a subject for their clicks, is in the context.
template <class TData, class TContext = Unit>
class ListItemViewBase : public ListItemView {
  COMPONENT_BASE(ListItemViewBase, ListItemView)
 public:
  TContext Context{};

  virtual void UpdateData(const TData& data) = 0;
  // Once, before its first data.
  virtual void OnCreated(const TData& data, int index) {}
  using Component::OnCreated;
};

}  // namespace Tarsel
