#pragma once

#include "engine/assets/asset.h"
#include "engine/reflect/mixed.h"

namespace engine {

class TimelinePlayer;

// A stretch of a track.
struct TimelineClip {
  FIELDS((std::string, Name), (float, Start), (float, Duration, 1.0f), (float, BlendIn), (float, BlendOut))

  // 1 in its middle, less while it blends in and out, 0 outside.
  float WeightAt(double time) const;
  double End() const { return static_cast<double>(Start) + Duration; }
};

// One thing that happens along a timeline, mostly to the object that the player binds to its name. Games add
// kinds of their own:
//
//   struct FadeTrack : TimelineTrack {
//     MIXED_RECORD(FadeTrack)
//     FIELDS_AFTER(TimelineTrack, (std::vector<TimelineClip>, Clips))
//     void Process(TimelinePlayer& player, double from, double to) override;
//   };
//   REGISTER_MIXED_RECORD(FadeTrack);
//
// Every player works with copies, so that a track may keep what it needs while it plays.
struct TimelineTrack : MixedRecord {
  FIELDS((std::string, Name))

  // In each frame, with the moments at its beginning and end. At the very start `from` is less than 0.
  virtual void Process(TimelinePlayer& player, double from, double to) = 0;
  // The player has come to the end, or was stopped.
  virtual void Stop(TimelinePlayer& player) {}
};

using TimelineTracks = std::vector<std::shared_ptr<TimelineTrack>>;

// A staged sequence. Its file (NAME.timeline.json) reads
//
//   {
//     "duration": 2.5,
//     "tracks": [
//       {"class": "AnimationTrack", "name": "Hero", "clips": [{"start": 0.5, "animation": "Clips/Jump"}]},
//       {"class": "SignalTrack", "name": "Stage", "markers": [{"time": 1, "signal": "Shake", "first": 0.3}]}
//     ]
//   }
struct Timeline : Asset {
  static constexpr AssetKind Kind = AssetKind::Timeline;
  FIELDS((float, Duration), (TimelineTracks, Tracks))
};

}  // namespace engine
