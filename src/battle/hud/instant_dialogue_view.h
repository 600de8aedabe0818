/*
 * Declares a bubble that says one line at a time and a manager that makes such bubbles from one
 * template. Create returns a bubble that is already initialized; its caller then uses Show and
 * Hide, while the manager's Hide closes its bubbles together.
 */
#pragma once

#include "engine/anim/tween.h"
#include "engine/templates/template.h"
#include "engine/ui/canvas_group.h"
#include "framework/framework.h"
#include "framework/presentation/widgets/adjust_position.h"

namespace Korvane {

class FloatingElementByUICamera;
class TypewriteText;

// A speech bubble over a character.
class InstantDialogueView : public Component {
  COMPONENT(InstantDialogueView, Component)
  SETTINGS((Ptr<CanvasGroup>, _textRoot), (Ptr<Rectangle>, _textFrame),  // stays on the screen
           (Ptr<TypewriteText>, _desc))
 public:
  void Initialize(Object* target);
  // Nothing while another line is there.
  void Show(std::string dialogueString, float textSpeed);
  void Hide();
  // Turns false as soon as Hide begins, while the bubble is still fading out.
  bool IsShowing() const { return _flagShow; }

 private:
  Ptr<Object> _targetCharacter;
  // Made by the first Show and reused by later ones.
  std::shared_ptr<FloatingElementByUICamera> _floating;
  std::unique_ptr<AdjustPosition> _adjustTextBox;
  Tween _fade;
  bool _flagShow = false;
};

// Bubbles for everybody who speaks.
class InstantDialogueViewManager {
 public:
  InstantDialogueViewManager(Shared<Template> prefab, Object* root)
      : _prefab(std::move(prefab)), _root(root) {}
  InstantDialogueView& Create(Object* target);
  void Hide();

 private:
  Shared<Template> _prefab;
  Ptr<Object> _root;
  std::vector<Ptr<InstantDialogueView>> _caches;
};

}  // namespace Korvane
