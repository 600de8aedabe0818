#pragma once

#include "engine/ui/scroll_view.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// An episode of any story, as far as this player has come.
struct StoryEpisode {
  int Id = 0;
  int OpenStoryId = 0;    // the episode before it; 0 for none
  int LastCompleted = 0;  // of its story
  std::string Caption;
  std::string Name;
  std::string LockText;  // what the player has yet to reach; empty where nothing keeps it shut
  std::string Dialogue;
  int RewardGroup = 0;

  bool IsLock() const { return !LockText.empty(); }
  bool IsCompletePrevStory() const { return OpenStoryId <= LastCompleted; }
  bool IsComplete() const { return !IsLock() && Id <= LastCompleted; }
  bool IsNext() const { return !IsLock() && IsCompletePrevStory() && Id > LastCompleted; }
};

// The row of an episode. A tap on one that can't be played yet says why.
class PopupStoryEpisode : public Component {
  COMPONENT(PopupStoryEpisode, Component)
  SETTINGS((Ptr<UIButton>, _button),  // with three looks: locked, ready, waiting for the episode before
           (Ptr<RewardIconView>, _reward), (Ptr<Object>, _reddot), (Ptr<Label>, _episodeName))
 public:
  using Play = std::function<void(const std::string& dialogue)>;
  void Initialize(const StoryEpisode& episode, RewardTap rewardTap, Play play);
};

// Brings a child of a scrolled column to the top, as far as the column reaches, once it has been laid out.
Task<> ScrollToChildAsync(Ptr<ScrollView> scroll, Ptr<Rectangle> child);

}  // namespace Korvane
