/*
 * Turns a story table into chapters and lets the player pick an episode, whose dialogue is the
 * answer. The main and the event popup build their chapters with ChaptersOf, set how they are
 * labelled and folded, and pass them to PickAsync. That fills the views, opens the popup, scrolls
 * to the chapter last reached and shows pending rewards. A pick comes back from an episode row
 * through a callback that stores the dialogue and closes the popup; without a pick the answer
 * stays empty.
 */
#include "popups/stories/popup_story.h"

#include "data/missions/event_badge_state.h"
#include "master/story_masters.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupStoryChapter);
REGISTER_COMPONENT(PopupStory);
REGISTER_COMPONENT(PopupEventStory);

namespace {

// Empty for an open story, otherwise the condition to show. Any type but the account level is
// treated as a world id; a world without a master row is shown with group 0.
std::string StoryLockText(const std::string& openType, int openValue) {
  if (EventBadgeState->IsStoryOpen(openType, openValue)) return "";
  if (openType == EnumName(MainStoryOpenType::AccountLevel))
    return Localize::Get("UI_STORY_MAIN_UNLOCK_001", {openValue});
  auto world = UserWorldInfoUseCase().GetModel(openValue);
  return Localize::Get("UI_STORY_MAIN_UNLOCK_002",
                       {world->Master() ? world->Master()->GroupId : 0, world->Data.Name()});
}

// ChaptersOf puts the same LastCompleted into every episode, so the chapter alone is enough to
// tell. Where no row has that id, no chapter matches.
bool HoldsLastCompleted(const StoryChapter& chapter) {
  return std::ranges::any_of(chapter.Episodes,
                             [](auto& episode) { return episode.Id == episode.LastCompleted; });
}

// In the order in which the table first names them.
template <class Master>
std::vector<StoryChapter> ChaptersOf(int lastCompleted) {
  std::vector<StoryChapter> chapters;
  for (auto& row : Master::GetList()) {
    // Rows of a group needn't be adjacent: groups 1, 2, 1 give two chapters, the first with two
    // episodes.
    auto chapter = std::ranges::find(chapters, row->Group, &StoryChapter::Number);
    // A chapter is made only for a row that is added to it right away, so it is never empty, and
    // its name and picture come from that first row. The result of insert has to be kept, because
    // growing the vector invalidates the old iterator.
    if (chapter == chapters.end())
      chapter = chapters.insert(chapter,
                                {.Number = row->Group, .NameKey = row->ChapterName, .Picture = row->BgImage});
    chapter->Episodes.push_back(
        {.Id = row->Id,
         .OpenStoryId = row->OpenStoryId,
         .LastCompleted = lastCompleted,
         .Caption = Localize::Get("UI_STORY_EPISODE_NAME", {row->Order, Localize::Get(row->EpisodeName)}),
         .Name = Localize::Get(row->EpisodeName),
         .LockText = StoryLockText(row->OpenType, row->OpenValue),
         .Dialogue = row->Dialogue,
         .RewardGroup = row->Reward});
  }
  return chapters;
}

}  // namespace

void PopupStoryChapter::Initialize(const StoryChapter& chapter, RewardTap rewardTap,
                                   const PopupStoryEpisode::Play& play) {
  constexpr int onlyNamed = 0, open = 1, locked = 2;
  // The first episode stands for the chapter, so later ones can be locked in a chapter that looks
  // open. front() needs at least one episode.
  auto& first = chapter.Episodes.front();
  Ui::Look(_chapterType, !chapter.IsNumbered ? onlyNamed : first.IsLock() ? locked : open);
  Ui::Localized(chapter.IsNumbered ? _chapterName : _prologue, chapter.NameKey);
  Ui::Localized(_chapterNum, "UI_STORY_MAIN_CHAPTER_NO", {chapter.Number});
  Ui::Text(_lock, first.LockText);
  Ui::Picture(_bgImage, {"Atlas_SceneStory", chapter.Picture});
  Ui::FillCopies(_episodeBase, chapter.Episodes, [&](PopupStoryEpisode& row, const StoryEpisode& episode) {
    row.Initialize(episode, rewardTap, play);
  });
  Ui::Show(_reddot, std::ranges::any_of(chapter.Episodes, &StoryEpisode::IsNext));
  _toggle->SetSilently(chapter.IsUnfolded);
}

Task<std::string> PopupStoryBook::PickAsync(std::vector<StoryChapter> chapters, RewardTap rewardTap,
                                            std::vector<Reward> rewards) {
  // The dialogue is stored before Close, since closing lets PickAsync resume and return it.
  auto pick = [this](const std::string& dialogue) {
    _dialogue = dialogue;
    Close(Confirmed);
  };
  Ptr<Rectangle> reached;
  Ui::FillCopies(_chapterBase, chapters, [&](PopupStoryChapter& view, const StoryChapter& chapter) {
    view.Initialize(chapter, rewardTap, pick);
    // This is the chapter's rectangle, not the episode's, and it stays null where no chapter
    // matches.
    if (HoldsLastCompleted(chapter)) reached = view.Get<Rectangle>();
  });
  // The task is kept and awaited last, so that scrolling and rewards happen while the popup is
  // open. Awaiting it here would put both off until after it closed.
  auto closed = ShowAndWaitAsync();
  ScrollToChildAsync(_scroll, reached).Forget();
  co_await Ui::ShowRewardsAsync(rewards);
  co_await closed;
  co_return _dialogue;
}

Task<std::string> PopupStory::ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                                        std::vector<Reward> rewards) {
  constexpr int firstPrologueNumber = 10'000'000;
  auto chapters = ChaptersOf<MainStoryMaster>(userDataModel->LastCompleteMainStoryId);
  for (auto& chapter : chapters) {
    // Numbers from 1 to 9,999,999 are chapters proper; 0, negative ones and those from 10,000,000
    // up show only their name.
    chapter.IsNumbered = chapter.Number >= 1 && chapter.Number < firstPrologueNumber;
    chapter.IsUnfolded = HoldsLastCompleted(chapter);
  }
  co_return co_await PickAsync(std::move(chapters), RewardTap::Nothing, std::move(rewards));
}

Task<std::string> PopupEventStory::ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                                             std::vector<Reward> rewards) {
  auto chapters = ChaptersOf<EventStoryMaster>(userDataModel->LastCompleteEventStoryId);
  for (auto& chapter : chapters) {
    // Event chapters go by name alone and all start unfolded, so the last completed episode serves
    // only to find where to scroll.
    chapter.IsNumbered = false;
    chapter.IsUnfolded = true;
  }
  co_return co_await PickAsync(std::move(chapters), RewardTap::Detail, std::move(rewards));
}

}  // namespace Korvane
