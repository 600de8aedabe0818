/*
 * Moves the bound object's clip player to the timeline's moment: 3 s in a clip that starts at 2 s
 * and lasts 4 s gives 0.25.
 */
#include "framework/presentation/animation/animation_clip_player_track.h"

namespace Tarsel {

void AnimationClipPlayerTrack::Process(TimelinePlayer& player, double from, double to) {
  auto* object = player.Bound(Name);
  auto* shown = object ? object->Get<AnimationClipPlayer>() : nullptr;
  if (!shown) return;
  // A step beyond a clip's end still reaches it, and the player clamps the time to the last
  // moment.
  for (auto& clip : Clips)
    if (to >= clip.Start && from < clip.End() && clip.Duration > 0)
      shown->SetNormalizedTime(static_cast<float>((to - clip.Start) / clip.Duration));
}

}  // namespace Tarsel
