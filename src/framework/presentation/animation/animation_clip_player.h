#pragma once

#include "engine/anim/clip_graph.h"
#include "engine/assets/asset_link.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Tarsel {

// Plays clips on its object without an animator's states.
class AnimationClipPlayerBase : public Component {
  COMPONENT(AnimationClipPlayerBase, Component)
  OPERATIONS(OnAnimationCustomEvent, OnAnimationEffectEvent, OnAnimationPlaySEEvent, Play, Stop, Pause,
             Restart)
 public:
  // From the start; ends when the clip has. A loop's first round counts.
  virtual Task<> PlayAsync() = 0;
  // From the end to the start.
  virtual Task<> PlayBackAsync() = 0;
  virtual void Play() = 0;
  virtual void Stop() = 0;  // at the start
  virtual void Pause() = 0;
  virtual void Restart() = 0;  // on from where it is
  virtual void SetSpeed(float speed) = 0;
  virtual float NormalizedTime() = 0;
  // Shows that moment, also while it is paused.
  virtual void SetNormalizedTime(float time) = 0;
  virtual float Time() = 0;  // seconds
  virtual void SetTime(float seconds) = 0;
  virtual float Length() = 0;
  virtual bool IsPlaying() = 0;

  // What the clip's events of these kinds say.
  Stream<AnimationEvent> OnCustomEvent() const { return _subjectOnCustomEvent; }
  Stream<AnimationEvent> OnEffectEvent() const { return _subjectOnEffectEvent; }
  Stream<AnimationEvent> OnPlaySEEvent() const { return _subjectOnPlaySEEvent; }
  void OnAnimationCustomEvent(const AnimationEvent& event) { _subjectOnCustomEvent.Publish(event); }
  void OnAnimationEffectEvent(const AnimationEvent& event) { _subjectOnEffectEvent.Publish(event); }
  void OnAnimationPlaySEEvent(const AnimationEvent& event) { _subjectOnPlaySEEvent.Publish(event); }

 protected:
  static void PlayFromStart(ClipNode& node);
  // Until a clip that runs forwards has ended, or runs no more.
  static bool HasPlayed(const ClipNode& node) { return node.speed <= 0 || node.NormalizedTime() >= 1; }
  static bool HasPlayedBack(const ClipNode& node) { return node.speed >= 0 || node.Time() <= 0; }
  int _playNumber = 0;  // tells a waiting run whether a newer one has taken over

 private:
  Subject<AnimationEvent> _subjectOnCustomEvent;
  Subject<AnimationEvent> _subjectOnEffectEvent;
  Subject<AnimationEvent> _subjectOnPlaySEEvent;
};

// Plays one clip.
class AnimationClipPlayer : public AnimationClipPlayerBase {
  COMPONENT(AnimationClipPlayer, AnimationClipPlayerBase)
  SETTINGS((AssetLink<engine::Clip>, _animationClip), (bool, _playAutomatically))
 public:
  const Shared<engine::Clip>& Clip() const { return _animationClip.Shared(); }
  Task<> PlayAsync() override;
  Task<> PlayBackAsync() override;
  void Play() override;
  void Stop() override;
  void Pause() override { Node().Pause(); }
  void Restart() override { Node().Play(); }
  void SetSpeed(float speed) override { Node().speed = speed; }
  float NormalizedTime() override { return Node().NormalizedTime(); }
  void SetNormalizedTime(float time) override;
  float Time() override { return Node().Time(); }
  void SetTime(float seconds) override { Node().SetTime(seconds); }
  float Length() override { return Node().Length(); }
  bool IsPlaying() override { return Node().IsPlaying(); }

 protected:
  void OnStarted() override;

 private:
  ClipNode& Node();
  std::optional<ClipGraph> _graph;
};

// Plays one of several clips at a time. The others rest at their start.
class MultipleAnimationClipPlayer : public AnimationClipPlayerBase {
  COMPONENT(MultipleAnimationClipPlayer, AnimationClipPlayerBase)
  SETTINGS((std::vector<AssetLink<Clip>>, _animationClips))
 public:
  const std::vector<AssetLink<Clip>>& Clips() const { return _animationClips; }
  void SetClipIndex(int index);
  // The first of that name; 0 where there is none.
  int GetClipIndexByName(std::string_view clipName) const;

  // The present clip, or the first one.
  void Play() override;
  void Play(int index);
  Task<> PlayAsync() override;
  Task<> PlayAsync(int index);
  Task<> PlayAsync(std::string clipName);
  Task<> PlayBackAsync() override;
  Task<> PlayBackAsync(int index);
  void Stop() override;
  void Pause() override { Current().Pause(); }
  void Restart() override { Current().Play(); }
  void SetSpeed(float speed) override { Graph().speed = speed; }
  float NormalizedTime() override { return Current().NormalizedTime(); }
  void SetNormalizedTime(float time) override { SetNormalizedTime(_currentIndex, time); }
  void SetNormalizedTime(int index, float time);
  void SetAllNormalizedTime(float time);
  float Time() override { return Current().Time(); }
  void SetTime(float seconds) override { Current().SetTime(seconds); }
  float Length() override { return Current().Length(); }
  // Whether it shows a clip at all, be that paused or not.
  bool IsPlaying() override { return _graph.has_value(); }

 private:
  ClipGraph& Graph();
  // Throws std::out_of_range before a clip was chosen.
  ClipNode& Current();
  int _currentIndex = -1;
  std::optional<ClipGraph> _graph;
};

// Plays clips one after the other by their numbers.
class AnimationClipsPlayer : public Component {
  COMPONENT(AnimationClipsPlayer, Component)
  SETTINGS((std::vector<AssetLink<Clip>>, _animationClips))
 public:
  const std::vector<AssetLink<Clip>>& Clips() const { return _animationClips; }
  int ClipCount() const { return static_cast<int>(_animationClips.size()); }
  Task<> PlayAsync(int index);
  // Throws std::out_of_range before anything was played.
  void Stop();
  float GetNormalizedTime(int index) { return Node(index).NormalizedTime(); }

 private:
  ClipNode& Node(int index);
  std::optional<ClipGraph> _graph;
  int _currentIndex = -1;
};

}  // namespace Tarsel
