#pragma once

#include "engine/timeline/timeline_player.h"
#include "engine/timeline/tracks.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterHero;

// Plays the staged moments of a battle, above all the tag of a hero, with the heroes that are there: tracks
// whose names contain "Partner" belong to the partner, the others to the controlled hero. Their signals come
// back here.
class TimelineController final : public Component, public SignalReceiver {
  COMPONENT(TimelineController, Component)
  SETTINGS((Ptr<TimelinePlayer>, _director),                // plays them all
           (std::vector<Ptr<TimelinePlayer>>, _timelines))  // found by the names of their objects
 public:
  // Ends with the timeline; at once for an unknown one.
  Task<> PlayTimelineAsync(std::string timelineName);
  Task<> PlayTimelineAsync(int index);
  void OnSignal(const TimelineSignal& signal) override;

 private:
  Task<> PlayTimelineInternalAsync(Ptr<TimelinePlayer> timeline);
  Task<> SetBindings(Ptr<TimelinePlayer> timeline);
  Task<> DressParticles(std::shared_ptr<ControlTrack> track, std::string heroName);
  static void DressAnimations(AnimationTrack& track, GoCharacterHero& hero);
};

}  // namespace Korvane
