/*
 * Turns the settings of a template's tween into a running one when it is first played. Built makes
 * it through Build and keeps it, so playing, reversing and completing all steer the same tween
 * until Rebuild drops it or something kills it. While the component is inactive, what starts
 * playing is paused at once; activation restarts or resumes it.
 */
#include "engine/anim/tween_animation.h"

#include "engine/core/log.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"

namespace engine {

REGISTER_COMPONENT(TweenAnimation);

Tween TweenAnimation::Move(Object& object) const {
  if (auto* rectangle = object.Rectangle().Get()) {
    glm::vec2 start = relative ? rectangle->anchoredPosition : glm::vec2(0);
    return Tween::AnchoredMove(*rectangle, start + glm::vec2(endValue), duration);
  }
  return Tween::LocalMove(object, endValue + (relative ? object.LocalPosition() : glm::vec3(0)), duration);
}

Tween TweenAnimation::Size(Object& object) const {
  auto* rectangle = object.Rectangle().Get();
  // An empty tween counts as killed, which is how Built notices that there is nothing to change.
  if (!rectangle) return {};
  return Tween::To(
      object, [rectangle] { return rectangle->Size(); },
      [rectangle](glm::vec2 size) { rectangle->SetSize(size); },
      glm::vec2(endValue) + (relative ? rectangle->Size() : glm::vec2(0)), duration);
}

Tween TweenAnimation::Recolor(Object& object) const {
  if (auto* graphic = object.Get<Graphic>()) return Tween::To(*graphic, &Graphic::color, endColor, duration);
  if (auto* sprite = object.Get<SpriteRenderer>())
    return Tween::To(*sprite, &SpriteRenderer::color, endColor, duration);
  return {};
}

Tween TweenAnimation::Fade(Object& object) const {
  auto fade = [&](auto& visual) {
    return Tween::To(
        visual, [&visual] { return visual.color.a; }, [&visual](float alpha) { visual.color.a = alpha; },
        endAlpha, duration);
  };
  if (auto* group = object.Get<CanvasGroup>())
    return Tween::To(*group, &CanvasGroup::alpha, endAlpha, duration);
  if (auto* graphic = object.Get<Graphic>()) return fade(*graphic);
  if (auto* sprite = object.Get<SpriteRenderer>()) return fade(*sprite);
  return {};
}

Tween TweenAnimation::Build() {
  Object& object = target ? *target : Host();
  switch (kind) {
    case TweenKind::Move:
      return Move(object);
    case TweenKind::Size:
      return Size(object);
    case TweenKind::Color:
      return Recolor(object);
    case TweenKind::Fade:
      return Fade(object);
    case TweenKind::Scale:
      // Runs the other way round: with an endValue of 0 and a present scale of 1 it grows from 0
      // to 1. `relative` plays no part here.
      if (arrives)
        return Tween::Value(object, endValue, object.LocalScale(), duration,
                            [&object](glm::vec3 scale) { object.SetLocalScale(scale); });
      return Tween::Scale(object, relative ? object.LocalScale() * endValue : endValue, duration);
    case TweenKind::Rotate:
      return relative ? Tween::LocalRotateBy(object, endValue, duration)
                      : Tween::LocalRotate(object, endValue, duration);
    case TweenKind::Shake:
      return Tween::Shake(object, duration, endValue, {.vibrato = vibrato});
    case TweenKind::None:
      break;
  }
  return Tween::Value(*this, 0.0f, 1.0f, duration, [](float) {});
}

Tween& TweenAnimation::Built() {
  // A tween that has merely ended is not killed, so it is played again with its old start and end.
  if (!_tween.Killed()) return _tween;
  _tween = Build();
  if (_tween.Killed()) {
    LogWarning("the tween \"{}\" of \"{}\" finds nothing to change", id, Host().Name());
    _tween = Tween::Value(*this, 0.0f, 1.0f, duration, [](float) {});
  }
  // Reusable, because a run that isn't gives up its functions at its end and could not be
  // replayed. A subscriber to Completed may destroy this component, so `self` is checked again
  // before onComplete runs.
  _tween.SetDelay(delay).SetLoops(loops, loopMode).SetReusable().OnComplete([self = Ptr(this)] {
    if (!self) return;
    self->_completed.Publish({});
    if (self) RunAll(self->onComplete);
  });
  if (ease != Ease::Unset) _tween.SetEase(ease);
  if (unscaled) _tween.SetClock(Clock::Unscaled);
  return _tween;
}

void TweenAnimation::Restart() {
  Built().Restart();
  // Has to follow the start, since playing clears the pause.
  if (!IsActive()) _tween.Pause();
}

void TweenAnimation::PlayForwards() {
  Built().PlayForwards();
  if (!IsActive()) _tween.Pause();
}

void TweenAnimation::PlayBackwards() {
  Built().PlayBackwards();
  if (!IsActive()) _tween.Pause();
}

void TweenAnimation::Complete() {
  // One that was never built or has already ended is started first, so that there is something to
  // complete.
  if (!_tween.Active()) Restart();
  _tween.Complete();
}

void TweenAnimation::Rebuild() {
  _tween.Kill();
  _tween = {};
}

void TweenAnimation::OnActivated() {
  if (autoPlay)
    Restart();
  else
    _tween.Resume();
}

std::vector<TweenAnimation*> TweenAnimation::FindAll(const Object& object, std::string_view id) {
  auto found = object.GetAllInChildren<TweenAnimation>(true);
  std::erase_if(found, [&](auto* tween) { return tween->id != id; });
  return found;
}

void TweenAnimation::RestartAll(const std::string& name) {
  for (auto* tween : FindAll(Host(), name)) tween->Restart();
}

float TweenAnimation::LongestDuration(std::string_view name) const {
  float longest = 0;
  // They start together, so the longest one counts: a delay of 0.2 and three loops of 0.5 make
  // 1.7. Without a match the result is 0.
  for (auto* tween : FindAll(Host(), name)) longest = std::max(longest, tween->FullDuration());
  return longest;
}

}  // namespace engine
