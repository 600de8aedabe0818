#pragma once

#include "engine/ui/button.h"
#include "framework/framework.h"

namespace Tarsel {

// One tab that is a plain button.
class TabButtonView : public Component {
  COMPONENT(TabButtonView, Component)
  SETTINGS((Ptr<engine::Button>, _button),
           (std::vector<Ptr<Object>>, _actives),    // shown while it is selected
           (std::vector<Ptr<Object>>, _inactives))  // shown while it is not
 public:
  engine::Button& Button() const { return *_button; }
  Stream<Unit> OnClick() const { return _button->Clicks(); }
  virtual void UpdateView(bool isSelect);
};

// What one tab shows.
struct ContentList {
  FIELDS((std::vector<Ptr<Object>>, _contents))
};

// A bar of tabs, of which one is selected. It plays the sound of a touch for each click.
class TabButtonController : public Component {
  COMPONENT(TabButtonController, Component)
  SETTINGS((std::vector<Ptr<TabButtonView>>, _buttons), (std::vector<ContentList>, _contents),  // by tab
           (bool, _isAutoUpdateContent, true))  // selecting a tab also shows its content and no other
  OPERATIONS(Toggle, UpdateContent)
 public:
  // 0 until a tab is chosen, though no tab looks selected before the first Toggle.
  const Property<int>& TabIndex() const { return _tabIndex; }
  int TabCount() const { return static_cast<int>(_buttons.size()); }
  bool IsAutoUpdateContent() const { return _isAutoUpdateContent; }
  void SetIsAutoUpdateContent(bool isAuto) { _isAutoUpdateContent = isAuto; }

  void AddTabButton(TabButtonView& tabButton);
  void AddContent(int tabIndex, Object& content);
  void Toggle(int index);
  void UpdateContent();

 protected:
  void OnCreated() override;

 private:
  void ListenTo(int index);
  Property<int> _tabIndex;
};

}  // namespace Tarsel
