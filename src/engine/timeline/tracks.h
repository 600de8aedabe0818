#pragma once

#include "engine/anim/clip.h"
#include "engine/templates/template.h"
#include "engine/timeline/timeline_player.h"

namespace engine {

// Poses the bound object.
struct AnimationTrack : TimelineTrack {
  struct Part : TimelineClip {
    FIELDS_AFTER(TimelineClip, (AssetLink<engine::Clip>, Animation), (float, Speed, 1.0f))
  };
  MIXED_RECORD(AnimationTrack)
  FIELDS_AFTER(TimelineTrack, (std::vector<AnimationTrack::Part>, Clips))
  void Process(TimelinePlayer& player, double from, double to) override;

 private:
  std::map<std::pair<const Clip*, int>, BoundClip> _bound;  // and the object's id
};
REGISTER_MIXED_RECORD(AnimationTrack);

// Puts copies of templates below the bound object, each for the time of its clip.
struct ControlTrack : TimelineTrack {
  struct Part : TimelineClip {
    FIELDS_AFTER(TimelineClip, (AssetLink<Template>, Prefab))
  };
  MIXED_RECORD(ControlTrack)
  FIELDS_AFTER(TimelineTrack, (std::vector<ControlTrack::Part>, Clips))
  void Process(TimelinePlayer& player, double from, double to) override;
  void Stop(TimelinePlayer& player) override;

 private:
  std::map<size_t, Ptr<Object>> _copies;  // by clip
};
REGISTER_MIXED_RECORD(ControlTrack);

// A moment at which something should happen, and what goes with it.
struct TimelineSignal {
  FIELDS((float, Time), (std::string, Signal), (float, First), (float, Second), (std::string, Text))
};

// Components that hear the signals of tracks bound to their object.
class SignalReceiver {
 public:
  virtual void OnSignal(const TimelineSignal& signal) = 0;

 protected:
  ~SignalReceiver() = default;
};

struct SignalTrack : TimelineTrack {
  MIXED_RECORD(SignalTrack)
  FIELDS_AFTER(TimelineTrack, (std::vector<TimelineSignal>, Markers))
  void Process(TimelinePlayer& player, double from, double to) override;
};
REGISTER_MIXED_RECORD(SignalTrack);

}  // namespace engine
