#pragma once

#include "scenes/scene_kit.h"
#include "scenes/story/sc_dialogue_view.h"

namespace Korvane {

// Plays a story and pays for it, or leads a new player through the prologue.
class ScDialoguePresenter final : public ScenePresenter<E_Scene::ScDialogue> {
  COMPONENT(ScDialoguePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScDialogueView>, _view))  // stays hidden: each script plays in a copy
 public:
  Task<> InitializeAsync(std::string dialogueName) override;
  Task<> FinishOpenAsync() override;

 private:
  Task<> SetView(std::string name);
  Task<> EndAsync(std::string name);
  Task<> ContinuePrologueAsync(std::string ended);
  Task<> ClaimAndLeaveAsync(std::string name);
  Task<> EndMainStoryAsync(Row<MainStoryMaster> story);
  Task<> EndEventStoryAsync(Row<EventStoryMaster> story);
  Task<> EndHeroStoryAsync(Row<RevenantStoryMaster> story);
  void Leave();

  std::optional<std::string> _dialogueName;  // none where the scene was started on its own
  Ptr<ScDialogueView> _stage;
  bool _isStartPrologue = false;
};

}  // namespace Korvane
