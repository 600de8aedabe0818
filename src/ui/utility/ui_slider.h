#pragma once

#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "framework/framework.h"

namespace Korvane {

// Writes a slider's value on a label: "46%" or "0.5".
class UISlider : public Component {
  COMPONENT(UISlider, Component)
  SETTINGS((bool, _isTextPercentage), (Ptr<Label>, _text),
           (Ptr<engine::Slider>, _slider))  // without one, that on its own object
 public:
  engine::Slider& Slider();

 protected:
  void OnCreated() override;
};

}  // namespace Korvane
