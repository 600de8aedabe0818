#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "scenes/dialogue/statements.h"
#include "ui/text/typewrite_text.h"
#include "ui/utility/ui_raycast.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// The speech box of a lesson.
class TutorialDialogue final : public Component {
  COMPONENT(TutorialDialogue, Component)
  SETTINGS((Ptr<Label>, _title), (Ptr<TypewriteText>, _mainText), (Ptr<Image>, _portraitImage),
           (Ptr<Button>, _nextButton), (Ptr<UITypeSetting>, _typeSetting),  // the speaker left or right
           (std::vector<Ptr<Object>>, _showTweens), (std::vector<Ptr<Object>>, _hideTweens),  // the same
           (Ptr<UIRaycast>, _uiRaycast), (Ptr<Rectangle>, _contentsRoot), (Ptr<Object>, _dialogueEnd))
 public:
  // Ends when the player has read the line. The box stays.
  Task<> ShowAsync(TutorialDialogueStatement statement, Stream<Unit> subjectNext);
  void Hide();
  // A line can be read, and waits for its tap.
  bool IsWaiting() const;
  Button* NextButton() const { return _nextButton.Get(); }
  // `anchor` is a share of the screen's height, from which the box's middle lies `y` upwards.
  void Place(float anchor, float y);

 private:
  bool _isActive = false;
  int _lastDirection = 0;
};

// Darkens the screen around one element.
class TutorialFocus final : public Component {
  COMPONENT(TutorialFocus, Component)
  SETTINGS((Ptr<Object>, _press), (Ptr<Button>, _blockButton))  // a pointing hand; the whole screen
 public:
  // Without a button, a press is for whatever control lies in the light.
  void Initialize(Ptr<Rectangle> target, Ptr<Button> targetButton);
  void ShowPress() { _press->SetActive(true); }
  void HidePress() { _press->SetActive(false); }
  // Until a tap anywhere has been passed on to the target, or the target is gone.
  Task<> WaitForPressAsync();
  // Where it is seen.
  bool IsWaiting() const { return _isReachable && (!_pressed || _press->ActiveSelf()); }

 protected:
  void OnLateFrame() override;

 private:
  void PassOnPress();

  Ptr<Rectangle> _target;
  Ptr<Button> _targetButton;
  bool _pressed = true, _isReachable = true;
};

// In pixels of the screen.
Box ScreenBoxOf(const Rectangle& element);
// One that the player has to answer before he can reach the element. The lessons' own overlay doesn't count.
bool IsUnderPopup(const Rectangle& element, const Object& overlay);

}  // namespace Korvane
