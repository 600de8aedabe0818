#pragma once

#include "data/packets/hero_packets.h"
#include "popups/stories/story_episode.h"

namespace Korvane {

// A hero's episodes. It starts the one that is picked itself.
class PopupStoryCharacter : public PopupBase {
  COMPONENT(PopupStoryCharacter, PopupBase)
  SETTINGS((Ptr<ScrollView>, _scroll), (Ptr<PopupStoryEpisode>, _slotBase), (Ptr<Image>, _portrait))
 public:
  Task<> ShowAsync(RevenantStoryPacket revenantStory);
};

// The same in a layout of its own, for a hero's event.
class PopupStoryEvent final : public PopupStoryCharacter {
  COMPONENT(PopupStoryEvent, PopupStoryCharacter)
};

}  // namespace Korvane
