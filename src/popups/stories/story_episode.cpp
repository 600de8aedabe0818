/*
 * Fills the row of one story episode and scrolls a list to a chosen row. Initialize draws the
 * row's state from StoryEpisode's predicates, and its tap handler checks the same conditions
 * before handing the dialogue to the caller's callback.
 */
#include "popups/stories/story_episode.h"

#include "master/reward_masters.h"

namespace Korvane {

REGISTER_COMPONENT(PopupStoryEpisode);

void PopupStoryEpisode::Initialize(const StoryEpisode& episode, RewardTap rewardTap, Play play) {
  constexpr int locked = 0, ready = 1, waiting = 2;
  _button->SetName(episode.IsLock() ? episode.LockText : episode.Caption);
  Ui::Text(_episodeName, episode.Name);
  _button->SetButtonType(episode.IsLock() ? locked : episode.IsCompletePrevStory() ? ready : waiting);
  _button->SetComplete(episode.IsComplete());
  Ui::Show(_reddot, episode.IsNext());
  auto row =
      episode.RewardGroup > 0 ? RewardMaster::First<&RewardMaster::GroupKey>(episode.RewardGroup) : nullptr;
  _reward->Initialize(RewardMasterExtension::ToRewardBase(row), rewardTap);
  OnTap(_button, this, [episode, play = std::move(play)] {
    if (episode.IsLock()) return Ui::Toast("TOASTMSG_STORY_LOCK_01");
    if (!episode.IsCompletePrevStory()) return Ui::Toast("TOASTMSG_STORY_LOCK_02");
    if (!episode.Dialogue.empty()) play(episode.Dialogue);
  });
}

Task<> ScrollToChildAsync(Ptr<ScrollView> scroll, Ptr<Rectangle> child) {
  co_await NextFrame();  // the rows take their sizes
  co_await NextFrame();  // the list its own
  if (!scroll || !child) co_return;
  float hidden = scroll->content->Size().y - scroll->Need<Rectangle>().Size().y;
  // The distance from the content's top to the child's upper edge, with y negative downward. At y
  // -300, height 100 and pivot 0.5 it is 300 - 50 = 250; with 600 hidden, the position becomes 1 -
  // 250 / 600, about 0.58, where 1 is the top.
  float top = -child->anchoredPosition.y - child->Size().y * (1 - child->pivot.y);
  if (hidden > 0) scroll->SetVerticalPosition(1 - std::clamp(top / hidden, 0.0f, 1.0f));
}

}  // namespace Korvane
