#pragma once

#include "engine/ui/toggle.h"
#include "framework/presentation/popup/popup_base.h"
#include "ui/status/tag_skill_info_view.h"

namespace Korvane {

// "Cooldown 12.0 s", of the hero's tag skill.
std::string CooldownOf(const DataCharacterHero& hero);

// The three steps of a hero's tag skill or passive skill, and the rarity that opens each.
class PopupSkillInfo final : public PopupBase {
  COMPONENT(PopupSkillInfo, PopupBase)
  SETTINGS((Ptr<Label>, _mainTitle), (Ptr<Label>, _subTitle),  // the kind of skill, and its name
           (Ptr<TagSkillInfoView>, _tagSkillInfoView), (Ptr<Object>, _moviePlayIcon), (Ptr<Label>, _cooltime),
           (Ptr<Toggle>, _skillToggle1), (Ptr<Toggle>, _skillToggle2), (Ptr<Toggle>, _skillToggle3),
           (std::vector<Ptr<UITypeSetting>>, _skillOpen, 3),  // of each step: locked, open
           (Ptr<Label>, _skillDesc), (Ptr<Object>, _skillConditionRoot), (Ptr<Label>, _skillCondition))
 public:
  // Opens on the highest step that the hero has reached.
  Task<> ShowAsync(Shared<DataCharacterHero> data, bool isPassive);

 private:
  void Initialize();
  void UpdateInfo(size_t index);
  Task<> PlayVideoAsync();

  Shared<DataCharacterHero> _heroData;
  bool _isPassive = false;
  std::vector<Row<RevenantMaster>> _skillList;  // the hero's form at each step
  size_t _openCount = 0;                        // steps that the hero has reached
  size_t _curStep = 0;
};

}  // namespace Korvane
