#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Tarsel {

// Shows which of a carousel's items is selected.
class IndicatorBase : public Component {
  COMPONENT(IndicatorBase, Component)
 public:
  virtual void SetSelectedIndex(int value) = 0;
  virtual void Initialize(int count) = 0;
};

// One mark, with a look for the selected item and one for the others.
class ToggleIndicatorItem : public Component {
  COMPONENT(ToggleIndicatorItem, Component)
  SETTINGS((Ptr<Object>, _activeView), (Ptr<Object>, _inactiveView))
 public:
  void UpdateView(bool active);
};

// A row of marks, one for each item.
class ToggleIndicator : public IndicatorBase {
  COMPONENT(ToggleIndicator, IndicatorBase)
  SETTINGS((Ptr<ToggleIndicatorItem>, _baseTip),  // further marks are copies of it
           (bool, _onlyAddInitialize))            // those in the template are no marks
 public:
  void SetSelectedIndex(int value) override;
  void Initialize(int count) override;

 protected:
  void OnCreated() override;

 private:
  std::vector<Ptr<ToggleIndicatorItem>> _objects;
};

}  // namespace Tarsel
