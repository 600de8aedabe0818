#pragma once

#include "common/navigation/game_popups.h"
#include "popups/stories/story_episode.h"

namespace Korvane {

struct StoryChapter {
  int Number = 0;
  bool IsNumbered = true;  // a prologue or an event has only its name
  bool IsUnfolded = false;
  std::string NameKey, Picture;
  std::vector<StoryEpisode> Episodes;  // never empty
};

// A chapter's banner, which folds and unfolds its episodes.
class PopupStoryChapter final : public Component {
  COMPONENT(PopupStoryChapter, Component)
  SETTINGS((Ptr<UITypeSetting>, _chapterType),  // only named, open, locked
           (Ptr<PopupStoryEpisode>, _episodeBase), (Ptr<Label>, _prologue), (Ptr<Label>, _chapterNum),
           (Ptr<Label>, _chapterName), (Ptr<Label>, _lock), (Ptr<Object>, _reddot), (Ptr<Toggle>, _toggle),
           (Ptr<Image>, _bgImage))
 public:
  void Initialize(const StoryChapter& chapter, RewardTap rewardTap, const PopupStoryEpisode::Play& play);
};

// A story in chapters, from which the player picks an episode.
class PopupStoryBook : public PopupBase {
  COMPONENT_BASE(PopupStoryBook, PopupBase)
  SETTINGS((Ptr<ScrollView>, _scroll), (Ptr<PopupStoryChapter>, _chapterBase))
 protected:
  Task<std::string> PickAsync(std::vector<StoryChapter> chapters, RewardTap rewardTap,
                              std::vector<Reward> rewards);

 private:
  std::string _dialogue;
};

class PopupStory final : public PopupStoryBook, public IPopupStory {
  COMPONENT(PopupStory, PopupStoryBook)
 public:
  Task<std::string> ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                              std::vector<Reward> rewards) override;
};

class PopupEventStory final : public PopupStoryBook, public IPopupEventStory {
  COMPONENT(PopupEventStory, PopupStoryBook)
 public:
  Task<std::string> ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                              std::vector<Reward> rewards) override;
};

}  // namespace Korvane
