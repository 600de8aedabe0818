#pragma once

#include <deque>

#include "engine/anim/tween_animation.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

class DataHeroSkill;

// Presents the relics that the player has gained, one after the other.
class GetSkillInfoView : public Component {
  COMPONENT(GetSkillInfoView, Component)
  SETTINGS((Ptr<TweenAnimation>, _tween), (float, _waiting, 1.2f), (Ptr<Label>, _title),
           (Ptr<UITypeSetting>, _typeSetting),  // by grade
           (Ptr<Image>, _icon))
 public:
  using Skill = Shared<DataHeroSkill>;

  void Add(Skill skill) { _queue.push_back(std::move(skill)); }
  // Shows the waiting relics, then `skill` if there is one. Ends when the last has gone.
  Task<> ShowAsync(Skill skill = nullptr);
  void Show() { ShowAsync().Forget(); }

 private:
  Task<> ShowAllAsync();
  std::deque<Skill> _queue;
  Task<> _showing;
};

}  // namespace Korvane
