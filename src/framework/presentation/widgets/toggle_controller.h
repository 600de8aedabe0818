#pragma once

#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "framework/framework.h"
#include "framework/presentation/widgets/type_switcher.h"

namespace Tarsel {

// A tab made while the game runs.
class ToggleView : public Component {
  COMPONENT(ToggleView, Component)
  SETTINGS((Ptr<engine::Toggle>, _toggle), (Ptr<Label>, _text), (Ptr<Object>, _redDot), (Ptr<Label>, _count))
 public:
  Ptr<engine::Toggle> Toggle() const { return _toggle; }
  Object* RedDot() const { return _redDot.Get(); }
  // The object takes the text as its name too, by which red dots find it.
  void Initialize(const std::string& text, bool isShowRedDot = false, const std::string& count = {},
                  bool changeName = true);
  void UpdateCount(const std::string& count);
};

// A bar of tabs that are toggles, of which one is selected: at first number 0.
class ToggleController : public Component {
  COMPONENT(ToggleController, Component)
  SETTINGS((Ptr<ToggleView>, _toggleTemplate), (std::vector<Ptr<engine::Toggle>>, _toggles),
           (std::vector<Ptr<Object>>, _redDots),  // by tab, as the following
           (std::vector<Ptr<TypeSwitcher>>, _toggleTabType),
           (std::vector<Ptr<TypeSwitcher>>, _tabCompleteType))
  OPERATIONS(Toggle)
 public:
  // The tab that was selected, by the player or by Toggle.
  Subject<int> ChangeToggle;

  ToggleView* ToggleTemplate() const { return _toggleTemplate.Get(); }
  int Count() const { return static_cast<int>(_toggles.size()); }
  int ToggleIndex() const { return _toggleIndex; }
  std::string CurrentToggleName() const;

  // A copy of the template; null without one.
  ToggleView* AddToggle();
  void AddToggle(engine::Toggle& toggle);
  void DestroyToggles();

  // What no tab has as its number is ignored by all of these.
  void Toggle(int index);
  // Nobody is told, and there is no sound.
  void ToggleWithoutNotify(int index);
  void ShowToggle(int index);
  void HideToggle(int index);
  void SetRedDot(int index, bool isShow);
  void SetToggleTypeSetting(int index, int type, bool bProcess = true);

 protected:
  void OnCreated() override;

 private:
  engine::Toggle* ToggleAt(int index) const;
  void ListenToNew();
  int _toggleIndex = 0;
  int _heard = 0;  // so many of the tabs
};

}  // namespace Tarsel
