/*
 * Lists the story episodes of one hero and scrolls to the one last completed. The packet supplies
 * both keys: its group selects the hero and the story rows, and its story id marks the progress.
 * No choice is returned, because the rows get SceneMove::ToDialogue as their play callback.
 */
#include "popups/stories/popup_story_character.h"

#include "master/hero_masters.h"

namespace Korvane {

REGISTER_COMPONENT(PopupStoryCharacter);
REGISTER_COMPONENT(PopupStoryEvent);

Task<> PopupStoryCharacter::ShowAsync(RevenantStoryPacket revenantStory) {
  // Without a hero row the title and portrait stay as they are, but the episodes are still listed.
  if (auto hero = RevenantMaster::First<&RevenantMaster::GroupKey>(revenantStory.RevenantGroupId)) {
    SetTitle(Localize::Get("HERO_STORY_TITLE", {Localize::Get(hero->NameKey)}));
    Ui::Picture(_portrait, Icon::PortraitOf(*hero));
  }
  Ptr<Rectangle> reached;
  auto rows = RevenantStoryMaster::Where<&RevenantStoryMaster::CharKey>(revenantStory.RevenantGroupId);
  Ui::FillCopies(_slotBase, rows, [&](PopupStoryEpisode& slot, auto& row) {
    StoryEpisode episode{.Id = row->Id,
                         .OpenStoryId = row->OpenStoryId,
                         .LastCompleted = revenantStory.StoryId,
                         .Caption = Localize::Get(row->StoryName),
                         .Dialogue = row->DialogueIntro,
                         .RewardGroup = row->Reward};
    slot.Initialize(episode, RewardTap::Detail, &SceneMove::ToDialogue);
    // Here the target is the episode's own slot; it stays null where no row has that id.
    if (row->Id == revenantStory.StoryId) reached = slot.Get<Rectangle>();
  });
  ScrollToChildAsync(_scroll, reached).Forget();
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
