/*
 * Holds small building blocks for popups: button captions, show and hide animations, and a parent
 * that starts hidden. PlayAsync keeps the playing state around PlayAnimation, which the alpha and
 * scale versions fill with their own tween.
 */
#include "framework/presentation/popup/popup_parts.h"

#include "engine/anim/tween.h"
#include "engine/ui/canvas_group.h"
#include "framework/upward.h"

namespace Tarsel {

REGISTER_COMPONENT(PopupButton);
REGISTER_COMPONENT(PopupAnimationAlpha);
REGISTER_COMPONENT(PopupAnimationScale);
REGISTER_COMPONENT(PopupParent);

ButtonData::ButtonData(ButtonType type) : Type(type) {
  static const std::map<ButtonType, std::string> keys = {{ButtonType::Default, "DEFAULT"},
                                                         {ButtonType::Close, "CLOSE"},
                                                         {ButtonType::Yes, "YES"},
                                                         {ButtonType::No, "NO"}};
  // Yes gives the key SYSTEM_POPUP_YES. A type that is not in the table makes at() throw.
  Text = LocalizeText("SYSTEM_POPUP_" + keys.at(type));
}

Task<> PopupButton::InitializeAsync(ButtonData buttonData) {
  _text->text = buttonData.Text;
  return Task<>::FromResult();
}

Task<> PopupAnimationBase::PlayAsync(bool isShow) {
  _isPlaying = true;
  // Set before the motion starts, so it already tells the goal while _isPlaying is true.
  _isActive = isShow;
  co_await PlayAnimation(isShow);
  _isPlaying = false;
}

Task<> PopupAnimationAlpha::PlayAnimation(bool isShow) {
  auto& motion = isShow ? _showMotion : _hideMotion;
  auto& group = Host().GetOrAdd<CanvasGroup>();
  // The start value is set outright: showing runs from targetAlpha to 1, hiding from 1 to
  // targetAlpha, wherever an earlier motion stopped.
  group.alpha = isShow ? targetAlpha : 1;
  auto tween = Tween::To(group, &CanvasGroup::alpha, isShow ? 1 : targetAlpha, motion.Duration);
  co_await tween.SetEase(motion.TweenEaseType).SetClock(Clock::Unscaled);
}

Task<> PopupAnimationScale::PlayAnimation(bool isShow) {
  auto& motion = isShow ? _showMotion : _hideMotion;
  float start = isShow ? smallScale : 1;
  Host().SetLocalScale({start, start, Host().LocalScale().z});
  auto tween = Tween::Scale(Host(), isShow ? 1 : smallScale, motion.Duration);
  // On the unscaled clock it also runs while game time is slowed or stopped.
  co_await tween.SetEase(motion.TweenEaseType).SetClock(Clock::Unscaled);
}

void PopupParent::OnCreated() {
  if (_bgDecoRoot) _bgDecoRoot->Host().SetActive(false);
  Host().SetActive(false);
  _popupType = E_PopupType::Normal;
}

}  // namespace Tarsel
