#pragma once

#include "engine/ui/toggle.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// Gives a toggle one look while it is on and another while it is off.
class UIToggleSetting : public Component {
  COMPONENT(UIToggleSetting, Component)
  SETTINGS((UITypeSettingInfo, trueInfo), (UITypeSettingInfo, falseInfo))
 public:
  void Initialize();
  void Change(bool isToggle) { (isToggle ? trueInfo : falseInfo).Active(); }

 protected:
  void OnCreated() override { Initialize(); }

 private:
  Ptr<Toggle> _toggle;
};

}  // namespace Korvane
