#pragma once

#include "engine/anim/animated.h"
#include "engine/assets/asset_link.h"
#include "engine/object/object.h"
#include "engine/timeline/timeline.h"

namespace engine {

struct TimelineBinding {
  FIELDS((std::string, Track), (Ptr<Object>, Target))
};

// Plays a timeline in the animator phase.
//
//   director->Bind("Boss", &boss.Host());
//   director->Play();
//   co_await While([&] { return director->Playing(); });
class TimelinePlayer : public Component, private Animated {
  COMPONENT(TimelinePlayer, Component)
  SETTINGS((AssetLink<engine::Timeline>, timeline), (std::vector<TimelineBinding>, bindings),
           (bool, playsWhenShown), (float, speed, 1.0f))
  OPERATIONS(Play, Stop, Pause)
 public:
  // On from where it is; from the start after its end.
  void Play();
  void Pause() { _playing = false; }
  // Back to the start.
  void Stop();
  bool Playing() const { return _playing; }
  Stream<Unit> Started() const { return _started; }
  // At its end, and when it is stopped before.
  Stream<Unit> Stopped() const { return _stopped; }

  // Seconds; at the end the duration.
  double Time() const { return _time; }
  // Nothing on the way happens.
  void SetTime(double time);
  double Duration() const { return timeline ? static_cast<double>(timeline->Duration) : 0; }

  // Of the track of that name; null for none.
  Object* Bound(std::string_view track) const;
  void Bind(const std::string& track, Object* target);
  // This player's own tracks, which may be changed. Made anew from the timeline by Rebuild.
  const TimelineTracks& Tracks();
  void Rebuild();

 protected:
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  void Animate() override;
  void Process(double from, double to);
  void StopTracks();

  TimelineTracks _tracks;
  bool _built = false;
  bool _playing = false;
  bool _running = false;  // its tracks are at work
  bool _jumped = true;    // the next frame begins at this very moment
  double _time = 0;
  Subject<Unit> _started, _stopped;
};

}  // namespace engine
