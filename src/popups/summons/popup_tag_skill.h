#pragma once

#include "engine/video/video_player.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// A short video of a hero. One that can't be played ends the popup with a word to the player, or silently
// before it is seen.
class PopupTagSkill final : public PopupBase {
  COMPONENT(PopupTagSkill, PopupBase)
  SETTINGS((Ptr<VideoPlayer>, _videoPlayer), (Ptr<Object>, _skillDescRoot), (Ptr<Label>, _skillDesc))
 public:
  // One step of a tag skill, counted from 1, over and over until the player closes it.
  Task<> ShowAsync(std::string characterName, int index, std::string desc, bool isStarter);
  // The hero's entrance, once; with `isUserClose` the player has asked for it. Only the close button ends it
  // early, and only then. False where it wasn't played to its end.
  Task<bool> ShowAsyncForSummon(std::string characterName, bool isUserClose);
  // Opens the popup for that.
  static Task<bool> PlaySummonVideoAsync(std::string characterName, bool isUserClose);

 private:
  Task<bool> PlayAsync(std::string assetPath, std::string fileName, bool isAskedFor);
  Task<> CloseAtEndAsync(std::string file);

  bool _hasEnded = false;
};

}  // namespace Korvane
