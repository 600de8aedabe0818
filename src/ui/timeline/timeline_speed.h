#pragma once

#include "engine/timeline/timeline_player.h"
#include "framework/framework.h"

// Timelines that change their own speed.
namespace Korvane {

// Stands beside a timeline's player and is bound to its speed tracks.
class TimelineSpeedController : public Component {
  COMPONENT(TimelineSpeedController, Component)
  SETTINGS((Ptr<TimelinePlayer>, director), (float, speed, 1.0f))
 public:
  void SetSpeed() {
    if (director) director->speed = speed;
  }

 protected:
  void OnCreated() override;
  void OnStarted() override { speed = 1; }
  void OnFrame() override;
};

// Each clip asks for a speed; where clips leave off, it is 1.
struct TimelineSpeedTrack : TimelineTrack {
  struct Clip : TimelineClip {
    FIELDS_AFTER(TimelineClip, (float, timeSpeed, 1.0f))
  };
  MIXED_RECORD(TimelineSpeedTrack)
  FIELDS_AFTER(TimelineTrack, (std::vector<TimelineSpeedTrack::Clip>, Clips))
  void Process(TimelinePlayer& player, double from, double to) override;
  void Stop(TimelinePlayer& player) override;
};
REGISTER_MIXED_RECORD(TimelineSpeedTrack);

// What a slow motion waits for.
class SlowMotionCondition : public Component {
  COMPONENT(SlowMotionCondition, Component)
  SETTINGS((bool, skip))  // it holds anyway
 public:
  bool CheckCheckEventCondition() { return skip || GetEventCondition(); }

 protected:
  virtual bool GetEventCondition() { throw std::logic_error("Not overwritten"); }
};

// Holds once a clip or a control has set it.
class SlowMotionEvent_Example : public SlowMotionCondition {
  COMPONENT(SlowMotionEvent_Example, SlowMotionCondition)
  SETTINGS((bool, checkTemp))
 protected:
  bool GetEventCondition() override { return checkTemp; }
};

ENUM(SlowMotionAction,
     ContinuousSlowing,        // until its condition holds
     SlowDownAndJumpToMarker,  // when its condition holds, it goes on at the marker
     Marker);

// Slows the timeline down during its clips and lets it recover between them.
struct SlowMotionTrack : TimelineTrack {
  struct Clip : TimelineClip {
    FIELDS_AFTER(TimelineClip, (SlowMotionAction, action), (std::string, markerToJumpTo),
                 (std::string, markerLabel),
                 (std::string, event_Method),  // the name to which the player binds the condition's object
                 (float, minTimelineSpeed, 0.1f), (float, lerpSpeed, 1.0f))
  };
  MIXED_RECORD(SlowMotionTrack)
  FIELDS_AFTER(TimelineTrack, (std::vector<SlowMotionTrack::Clip>, Clips))
  void Process(TimelinePlayer& player, double from, double to) override;
  void Stop(TimelinePlayer& player) override;

 private:
  void JumpTo(TimelinePlayer& player, const std::string& marker) const;
};
REGISTER_MIXED_RECORD(SlowMotionTrack);

}  // namespace Korvane
