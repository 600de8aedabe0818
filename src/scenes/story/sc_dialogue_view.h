#pragma once

#include "engine/ui/toggle.h"
#include "scenes/dialogue/dialogue_tree.h"
#include "ui/buttons/ui_button.h"
#include "ui/figures/character_spine_view.h"

namespace Korvane {

// The scripts that a new player sees, in their order.
std::vector<std::string> PrologueNames();

// The stage on which one story is played.
class ScDialogueView final : public Component, public IDialogueActor {
  COMPONENT(ScDialogueView, Component)
  SETTINGS((Ptr<DialogueTreeController>, _treeController), (Ptr<TypewriteText>, _mainText),
           (Ptr<Label>, _subText), (Ptr<Label>, _subLocationText), (Ptr<Label>, _centerText),
           (Ptr<TypewriteText>, _narrationText), (Ptr<Toggle>, _autoPlay), (Ptr<Button>, _skipPlay),
           (Ptr<Button>, _nextPlay), (Ptr<Object>, _dimmed), (Ptr<Object>, _typewriteEnd),
           (Ptr<Image>, _skipImage),
           (std::vector<Ptr<Object>>, _dialogueRoots),  // by E_DIALOGUE_TARGET_DESCRIPTION
           (std::vector<Ptr<Label>>, _dialogueNames),   // left and right, each on a plate
           (std::vector<Ptr<UIButton>>, _dialogueChoices),
           (std::vector<Ptr<Object>>, _actorRoots),   // by E_DIALOGUE_TARGET_SPINE
           (std::vector<Ptr<Object>>, _effectRoots),  // by E_DIALOGUE_TARGET_EFFECT
           (std::vector<Ptr<Object>>, _commonRoots))  // by E_DIALOGUE_TARGET_MOVE
 public:
  // Ends when the script has begun. Throws for one that is no story's.
  Task<> InitializeAsync(std::string dialogueName);
  void SetDimmed(bool isShow);
  // The script's name, a second after its end, and whenever the player skips it.
  Stream<std::string> OnClickSkip() const { return _subjectSkip; }
  // Does nothing for a player who has logged in.
  Task<> NameAndLogInAsync();

  Task<> OnSubtitlesRequest(AnyStatement statement) override;
  Task<int> OnMultipleChoiceRequest(MultipleChoiceRequest request) override;

 private:
  void BindButtons();
  Task<> StartDialogue(std::string dialogueName);
  Task<> PlayAsync(DialogueTree tree);
  void Skip();

  Task<> Stage(Statement) { return Task<>::FromResult(); }
  Task<> Stage(NickNameStatement) { return NameAndLogInAsync(); }
  Task<> Stage(SayStatement line);
  Task<> Stage(ActorStatement actor);
  Task<> Stage(EffectStatement effect);
  Task<> Stage(CommonStatement change);

  void ShowSpeaker(const SayStatement& line);
  Task<> ReadAsync(Ptr<TypewriteText> text, SayStatement line);
  Task<> WaitForPlayerAsync(std::function<bool()> hasActed, float autoPlayTime);
  Task<> CreateActor(ActorStatement actor);
  Task<> ShowImageAsync(CommonStatement change);

  std::optional<E_DIALOGUE_TARGET_DESCRIPTION> _openBox;  // speech and narration share their place
  Ptr<UICharacterSpineView> _currentActor;
  std::array<std::vector<Ptr<UICharacterSpineView>>, 3> _actorList;
  bool _isAutoPlay = false;
  bool _isSkip = false;
  std::string _dialogueName;
  Subject<Unit> _subjectNext;
  Subject<std::string> _subjectSkip;
};

}  // namespace Korvane
