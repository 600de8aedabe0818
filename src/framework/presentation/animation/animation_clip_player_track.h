#pragma once

#include "engine/timeline/timeline_player.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Tarsel {

// Lets a timeline move a clip player: each clip shows the whole animation, however long that is.
struct AnimationClipPlayerTrack : TimelineTrack {
  MIXED_RECORD(AnimationClipPlayerTrack)
  FIELDS_AFTER(TimelineTrack, (std::vector<TimelineClip>, Clips))
  void Process(TimelinePlayer& player, double from, double to) override;
};
REGISTER_MIXED_RECORD(AnimationClipPlayerTrack);

}  // namespace Tarsel
