#pragma once

#include "engine/anim/animated.h"
#include "engine/anim/clip.h"

namespace engine {

// A clip at some moment, moved by code. Paused at its beginning until played.
class ClipNode {
 public:
  explicit ClipNode(Shared<Clip> clip) : _clip(std::move(clip)) {}

  void Play() { _playing = true; }  // on from where it is
  void Pause() { _playing = false; }
  bool IsPlaying() const { return _playing; }
  // Grows past the clip's length; a loop shows its rest.
  float Time() const { return static_cast<float>(_time); }
  // Events on the way are not called.
  void SetTime(float seconds);
  // 0 without a clip.
  float Length() const { return _clip ? _clip->Length : 0; }
  // 1 at the end, and always without a length.
  float NormalizedTime() const { return Length() > 0 ? Time() / Length() : 1; }

  float speed = 1;  // negative for backwards
  float weight = 1;

 private:
  friend class ClipGraph;
  void Advance(Object& object, double seconds);

  Shared<Clip> _clip;
  std::optional<BoundClip> _bound;
  double _time = 0;
  bool _playing = false;
  bool _atStart = true;                           // events at the very first moment are due
  bool _placed = true;                            // by code, for this frame
  std::optional<std::pair<float, float>> _shown;  // moment and weight
};

// Clips that pose one object together, by their weights, without an animator's states. It poses in the
// animator phase whenever something has changed, so that clips can be moved by hand while they are paused.
class ClipGraph final : private Animated {
 public:
  ClipGraph(Object& object, const std::vector<Shared<Clip>>& clips);
  ClipNode& operator[](size_t index) { return _nodes.at(index); }

  // Shows their moments at once. Who joins during the animator phase has his first turn a frame later.
  void Pose();

  float speed = 1;  // of all

 private:
  void Animate() override;

  Ptr<Object> _object;
  std::vector<ClipNode> _nodes;
};

}  // namespace engine
