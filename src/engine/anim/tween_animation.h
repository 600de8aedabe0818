#pragma once

#include "engine/anim/tween.h"
#include "engine/object/event_call.h"

namespace engine {

// What a tween of a template changes: None only takes its time. Shake trembles by the end value.
ENUM(TweenKind, None, Move, Rotate, Scale, Size, Color, Fade, Shake);

// A tween set up in a template. Code finds it by its id and plays it:
//
//   notice->RestartAll("Appear");
//   co_await Delay(notice->LongestDuration("Appear"));
//
// Settings count from its next Rebuild on. While it is hidden or disabled it stands still.
class TweenAnimation : public Component {
  COMPONENT(TweenAnimation, Component)
  SETTINGS((std::string, id), (TweenKind, kind), (Ptr<Object>, target),  // without one, its own object
           (bool, autoPlay, true),  // plays from the start each time it is shown
           (float, delay), (float, duration, 1.0f), (Ease, ease), (int, loops, 1),  // -1 for ever
           (LoopMode, loopMode), (bool, unscaled),  // goes on while the game stands still
           (glm::vec3, endValue, 0.0f), (Color, endColor), (float, endAlpha),
           (bool, relative),    // the end value counts from where it begins
           (bool, arrives),     // a scale: from the end value to the size that it has
           (int, vibrato, 10),  // turns of a shake in a second
           (EventCalls, onComplete))
  OPERATIONS(Restart, PlayForwards, PlayBackwards, Complete, RestartAll)
 public:
  void Restart();
  // Run on from where it is; backwards, only what was played.
  void PlayForwards();
  void PlayBackwards();
  // Jumps to the end, also while it is hidden.
  void Complete();
  // Forgets where it began: it leaves from what it finds next time, with the present settings.
  void Rebuild();
  bool Playing() const { return _tween.Playing(); }
  // At the end of playing forwards.
  Stream<Unit> Completed() const { return _completed; }
  // Delay and all loops, by the settings; one loop of an endless one.
  float FullDuration() const { return delay + duration * static_cast<float>(std::max(1, loops)); }

  // The animations of this id at an object or below it, hidden ones too.
  static std::vector<TweenAnimation*> FindAll(const Object& object, std::string_view id);
  // On its own object and below.
  void RestartAll(const std::string& id);
  float LongestDuration(std::string_view id) const;

 protected:
  void OnActivated() override;
  void OnDeactivated() override { _tween.Pause(); }
  void OnDestroyed() override { Rebuild(); }

 private:
  Tween& Built();
  Tween Build();
  Tween Move(Object& object) const;
  Tween Size(Object& object) const;
  Tween Recolor(Object& object) const;
  Tween Fade(Object& object) const;

  Tween _tween;
  Subject<Unit> _completed;
};

}  // namespace engine
