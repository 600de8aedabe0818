#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "engine/figures/skeleton_graphic.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "master/story_masters.h"
#include "ui/text/typewrite_text.h"

namespace Korvane {

// A hero's figure in the interface. It breathes and looks around by itself until it is told to do something.
class UICharacterSpineView : public Component {
  COMPONENT(UICharacterSpineView, Component)
  SETTINGS((Ptr<SkeletonGraphic>, _spine))  // without one, the first below
 public:
  std::string SpineName;

  // Places it as the scene wants that figure. A hero that isn't held is grey. With a group it begins unseen.
  Task<> InitializeAsync(std::string resource, bool haveSkin, bool startIdle, Ptr<CanvasGroup> canvasGroup,
                         E_Scene scene);
  void Initialize(bool startIdle);
  Ptr<SkeletonGraphic> Spine() const { return _spine; }
  CanvasGroup* GetCanvasGroup() const { return _parentCanvasGroup.Get(); }

  void Idle();
  // Once, and then idle again, or on and on. What plays already isn't begun anew, and is over at once.
  void SetAnimation(std::string name, bool isLoop, std::function<void()> onComplete = {});
  void SetAnimation(E_SpineAnimation ani, bool isLoop) { SetAnimation(EnumName(ani), isLoop); }
  // Another animation follows in place of the idling.
  void SetAnimationThen(std::string name, std::string idle, bool isLoop,
                        std::function<void()> onComplete = {});
  // Beside the others, such as a face.
  void AddAnimation(int trackIndex, std::string name, bool isLoop, std::function<void()> onComplete = {});
  void SetColor(Color color);
  void SetDialogueHide();

 protected:
  void OnFrame() override;

 private:
  // False where it plays already.
  bool Play(int track, const std::string& name, bool isLoop, std::function<void()> onEnd);
  void BeginIdle();

  Ptr<CanvasGroup> _parentCanvasGroup;
  bool _isIdle = false;
  size_t _idleIndex = 0;
  float _idleTime = 0;
};

struct SpineExtension {
  // A copy of the figure's template below the parent; null where that has no such view.
  static Task<Ptr<UICharacterSpineView>> LoadSpineAsync(Ptr<Object> parent, std::string name);
};

// A figure that greets the player, and says something when it is touched.
class UICharacterSpineDialogueView : public Component {
  COMPONENT(UICharacterSpineDialogueView, Component)
  SETTINGS((Ptr<Object>, _spineParent), (Ptr<Button>, _touch), (Ptr<Object>, _typewriteTextRoot),
           (Ptr<TypewriteText>, _typewriteText))
 public:
  // `dialogues` are the groups of lines that it may say.
  Task<> InitializeAsync(std::string spine, bool isStartIdle, bool isActive,
                         std::vector<std::string> dialogues, std::string characterName);
  virtual void Initialize(std::vector<std::string> dialogues);
  Ptr<UICharacterSpineView> SpineView() const { return _spineView; }

 protected:
  void OnDestroyed() override { _line.Close(); }

  Ptr<UICharacterSpineView> _spineView;

 private:
  using Line = Row<InterfaceDialogueMaster>;
  void Say(const Line& line);
  void ShowText(const Line& line);
  void Greet(const std::vector<std::string>& dialogues);
  static bool IsBeingSaid(const Line& line);

  int _wish = 0;  // counts the heroes that were asked for
  Subscriptions _line;
  Line _said;
  ScopedSubscription _clickCharacter;
  std::string _characterName;
};

// One whose figure stands in the scene already.
class UICharacterStaticSpineDialogueView : public UICharacterSpineDialogueView {
  COMPONENT(UICharacterStaticSpineDialogueView, UICharacterSpineDialogueView)
  SETTINGS((Ptr<UICharacterSpineView>, _staticSpineView))
 public:
  void Initialize(std::vector<std::string> dialogues) override;
};

}  // namespace Korvane
