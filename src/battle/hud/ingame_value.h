#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterHero;

// For developers: changes the size of the heroes and of the view while a battle runs.
class IngameValue : public Component {
 public:
  // Goes on while it is held.
  struct TestButton {
    FIELDS((Ptr<Button>, button), (bool, isAdd))
  };
  COMPONENT(IngameValue, Component)
  SETTINGS((Ptr<Label>, text_Character), (Ptr<Label>, text_Camera),
           (std::vector<IngameValue::TestButton>, TestButton_Character),
           (std::vector<IngameValue::TestButton>, TestButton_Camera), (float, firstDelay, 0.3f),
           (float, repeatDelay, 0.1f))
  OPERATIONS(Setting)
 public:
  void Setting();

 private:
  using Step = void (IngameValue::*)(bool isAdd);
  void Bind(const std::vector<TestButton>& buttons, Step step);
  Routine Repeat(Step step, bool isAdd);
  void press_CharacterSize(bool isAdd);
  void press_CameraDistance(bool isAdd);

  Ptr<GoCharacterHero> _mainCharacter, _subCharacter;
  float _camera_Distance = 0, _heroSize = 0;
  Routine _pressed;
};

}  // namespace Korvane
