#pragma once

#include "engine/anim/tween_animation.h"
#include "scenes/dialogue/dialogue_tree.h"
#include "ui/buttons/ui_button.h"

// What stories and lessons do alike.
namespace Korvane::Staging {

void PlaySound(const AnyStatement& statement);

// Plays the tweens of that id at and below the target, and ends with the first. A duration above 0.01 seconds
// replaces their own; `prepare` sees the first before it starts.
Task<> CreateTween(std::string tweenId, Ptr<Object> target, float duration = 0,
                   std::function<void(TweenAnimation&)> prepare = {});

// Shows a button for each option, as far as there are buttons, for as long as it lives.
class ChoiceButtons {
 public:
  ChoiceButtons(std::vector<Ptr<UIButton>> buttons, const MultipleChoiceRequest& request);
  ChoiceButtons(const ChoiceButtons&) = delete;
  ~ChoiceButtons();

  bool IsAnswered() const { return _chosen.has_value(); }
  // The first option until the player has chosen.
  int Answer() const { return _chosen.value_or(_first); }

 private:
  std::vector<Ptr<UIButton>> _buttons;
  int _first;
  std::optional<int> _chosen;
  Subscriptions _taps;
};

}  // namespace Korvane::Staging
