#pragma once

#include "common/presenter/scene_presenter_base.h"
#include "engine/templates/template.h"
#include "scenes/dialogue/dialogue_tree.h"
#include "scenes/tutorial/tutorial_widgets.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

ENUM(Anchored, middle, top, down);

// What lessons can point at. Elements are named by paths, since menus, popups and the rows of lists are no
// part of a scene's file: "Bar/Shop" is a shown Shop anywhere below a Bar, the first as one reads.
class TutorialNavi final : public Component {
 public:
  struct TutorialList {
    FIELDS((std::string, _tutorialID), (std::string, _rect),  // lies in the light
           (Anchored, _anchor), (float, _dialogueBoxY),       // where the speech box stands meanwhile
           (std::string, _targetButton))                      // is pressed; else what lies in the light
  };
  COMPONENT(TutorialNavi, Component)
  SETTINGS((std::vector<TutorialNavi::TutorialList>, tutorialList))
 public:
  // Null where none is shown.
  static Rectangle* Find(const std::string& path);
};

// Plays lessons over the scene that it is part of.
class TutorialManager final : public Component, public ITutorialManager, public IDialogueActor {
  COMPONENT(TutorialManager, Component)
  SETTINGS((Ptr<DialogueTreeController>, _treeController), (Ptr<TutorialNavi>, _tutorialNavi),
           (Ptr<Label>, _subText), (Ptr<Label>, _subLocationText),
           (std::vector<Ptr<Object>>, _dialogueRoots),  // by E_DIALOGUE_TARGET_DESCRIPTION
           (std::vector<Ptr<UIButton>>, _dialogueChoices),
           (Ptr<Object>, _guard))  // takes the touches while a spotlight is about to come
 public:
  // Null for a scene without lessons.
  static TutorialManager* Of(const ScenePresenterBase& scene);

  // Ends with the script.
  Task<> InitializeAsync(std::string dialogueName) override;
  bool IsRunning() const override { return _isDialogueRunning; }
  // Stops the script, and removes what it shows.
  void CleanUp() override;
  // The player is to tap: on the speech box, a spotlight or an option.
  bool IsWaitingForPlayer() const;

  Stream<Unit> OnCustomEvent() const { return _subjectCustomEvent; }
  void TriggerCustomEvent();
  // Also for one that came while the script was still loading.
  Task<> WaitForCustomEventAsync();
  const TutorialNavi::TutorialList* GetNaviInfo(const std::string& naviId) const;

  Task<> OnSubtitlesRequest(AnyStatement statement) override;
  Task<int> OnMultipleChoiceRequest(MultipleChoiceRequest request) override;

 protected:
  void OnCreated() override;

 private:
  Task<> LoadWidgetsAsync();
  Task<> Stage(Statement) { return Task<>::FromResult(); }
  Task<> Stage(SayStatement line);
  Task<> Stage(TutorialDialogueStatement line);
  Task<> Stage(FocusStatement focus);
  Task<Ptr<Rectangle>> FindTargetAsync(std::string path);
  // Throws Cancelled when the script is stopped meanwhile.
  Task<> WaitInScriptAsync(std::function<bool()> isOver);

  Ptr<TutorialDialogue> _tutorialDialogue;
  Shared<Template> _focusObjectAsset;
  std::map<std::string, Ptr<TutorialFocus>> _activatedFocusList;  // by navigation id
  bool _isDialogueRunning = false;
  bool _hasCustomEvent = false;
  Subject<Unit> _subjectNext, _subjectCustomEvent;
};

}  // namespace Korvane
