#pragma once

#include "scenes/scene_kit.h"
#include "ui/status/tag_skill_info_view.h"

namespace Korvane {

// The skill tab of the hero screen: the tag skill and the passive skill, in three steps each.
class ScCharacterSkillView final : public Component {
  COMPONENT(ScCharacterSkillView, Component)
  SETTINGS((Ptr<TagSkillInfoView>, _tagSkillView), (Ptr<TagSkillInfoView>, _passiveSkillView),
           (Ptr<Object>, _tagSelected), (Ptr<Object>, _passiveSelected), (Ptr<Label>, _descSkillName),
           (Ptr<Label>, _descSkillTypeName), (Ptr<Label>, _descSkillDescription),
           (Ptr<TagSkillInfoView>, _descSkillView), (Ptr<Label>, _cooldownText), (Ptr<Label>, _levelText),
           (Ptr<Object>, _condition), (Ptr<Label>, _conditionText),  // of a locked step
           (Ptr<UIButton>, _videoBtn), (Ptr<UIButton>, _leftStepBtn), (Ptr<UIButton>, _rightStepBtn),
           // The grade that each step needs, beside the rarity of its form.
           (std::vector<int>, _passiveLevels, std::vector{1, 3, 5}),
           (std::vector<int>, _tagLevels, std::vector{1, 3, 5}))
 public:
  using HeroData = Shared<DataCharacterHero>;

  Task<> InitializeAsync(HeroData data) { return SkillViewSelect(std::move(data), false); }
  // At the highest step that is open.
  Task<> SkillViewSelect(HeroData data, bool isPassive);

 protected:
  void OnCreated() override;

 private:
  static constexpr int LastStep = 2;

  int GradeOf(int step) const;
  // The form of the hero that brings the step's skill into battle.
  Row<RevenantMaster> FormOf(int step) const;
  bool HasFormOf(int step) const;
  Row<RevenantAbilityMaster> PassiveOfStep() const { return SkillSteps::PassiveOf(*FormOf(_curStep)); }
  void Step(int by);
  // The key is that of the text which names the grade that a locked step needs.
  void UpdateInfo(std::string_view gradeKey);
  Task<> PlayVideoAsync();

  HeroData _heroData;
  bool _isPassive = false;
  int _curStep = 0;
  int _openCount = 0;
};

}  // namespace Korvane
