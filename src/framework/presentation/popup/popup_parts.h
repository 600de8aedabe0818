/*
 * Supplies the button, the animations and the frame that popups are built from. ShowAsync and
 * HideAsync of an animation both go through the private PlayAsync and differ just in its flag,
 * while the movement itself comes from a subclass's PlayAnimation. The alpha and scale variants
 * each hold one motion for appearing and one for going. PopupParent owns the choice among them:
 * its popup type picks the entry of its animation list.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/anim/ease.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Tarsel {

// Parts that popup templates can be put together from.

struct ButtonData {
  NESTED_ENUM(ButtonType, Default, Close, Yes, No);

  ButtonData(std::string text, ButtonType type) : Text(std::move(text)), Type(type) {}
  // With the usual text of its type.
  explicit ButtonData(ButtonType type);

  std::string Text;
  ButtonType Type;
};

class PopupButton : public Component {
  COMPONENT(PopupButton, Component)
  SETTINGS((Ptr<Label>, _text), (Ptr<Image>, _image), (Ptr<engine::Button>, _button))
 public:
  Ptr<engine::Button> Button() const { return _button; }
  Task<> InitializeAsync(ButtonData buttonData);
};

// How a popup appears and goes.
class PopupAnimationBase : public Component {
  COMPONENT_BASE(PopupAnimationBase, Component)
 public:
  bool IsPlaying() const { return _isPlaying; }
  bool IsActive() const { return _isActive; }  // the last one was its appearance
  Task<> ShowAsync() { return PlayAsync(true); }
  Task<> HideAsync() { return PlayAsync(false); }
  // True asks for the appearance, false for the way out. The task has to last as long as the
  // movement, so that whoever awaits it knows when the popup has settled.
  virtual Task<> PlayAnimation(bool isShow) = 0;

 private:
  Task<> PlayAsync(bool isShow);
  bool _isPlaying = false;
  bool _isActive = false;
};

// InOutBack swings past both ends, so a value driven by it can briefly leave the range between its
// start and its target.
struct PopupMotion {
  FIELDS((Ease, TweenEaseType, Ease::InOutBack), (float, Duration, 0.2f))
};

class PopupAnimationAlpha : public PopupAnimationBase {
  COMPONENT(PopupAnimationAlpha, PopupAnimationBase)
  SETTINGS((PopupMotion, _showMotion), (PopupMotion, _hideMotion), (float, targetAlpha))
 public:
  Task<> PlayAnimation(bool isShow) override;
};

class PopupAnimationScale : public PopupAnimationBase {
  COMPONENT(PopupAnimationScale, PopupAnimationBase)
  SETTINGS((PopupMotion, _showMotion), (PopupMotion, _hideMotion), (float, smallScale))
 public:
  Task<> PlayAnimation(bool isShow) override;
};

// The order matters: PopupParent uses the value as an index into its animations.
ENUM(E_PopupType, Normal, Scene);

// A popup's frame. It hides itself at first.
class PopupParent : public Component {
  COMPONENT(PopupParent, Component)
  SETTINGS((Ptr<Rectangle>, _contentsRoot), (std::vector<Ptr<PopupAnimationBase>>, _animations),
           (Ptr<Rectangle>, _bottomButtonContainer), (Ptr<Image>, _bottomContainerBg),
           (Ptr<Rectangle>, _headerRoot), (Ptr<Button>, _closeButton), (Ptr<Button>, _outsideButton),
           (Ptr<Button>, _blackMask), (Ptr<Label>, _title), (Ptr<Image>, _bgImage),
           (Ptr<Image>, _innerBgImage), (Ptr<Rectangle>, _bgDecoRoot),
           (E_PopupType, _popupType, E_PopupType::Normal))
 public:
  // Normal takes the first entry and Scene the second. A frame of type Scene with one animation
  // makes at() throw std::out_of_range.
  PopupAnimationBase* Animation() const { return _animations.at(static_cast<size_t>(_popupType)).Get(); }
  Object* Title() const { return _title->Host().Parent(); }  // what holds the title's text

 protected:
  void OnCreated() override;
};

}  // namespace Tarsel
