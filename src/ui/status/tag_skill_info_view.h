#pragma once

#include "data/characters/data_character_hero.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// A hero's tag skill and its passive skill grow in steps, each of which opens at a rarity.
struct SkillSteps {
  // For each of the three steps, the hero's last form of the rarity that opens it. The last rarity opens those for
  // which none is named. Throws MissingObject where he has no such form.
  static std::vector<Row<RevenantMaster>> FormsOf(const RevenantMaster& hero, bool isPassive);
  // From the form's rarity on, and below it where the hero fights with that tag skill already.
  static bool HasSkillOf(const RevenantMaster& hero, const RevenantMaster& form, bool isPassive);
  // The passive skill of a form. Throws MissingObject where it has none.
  static Row<RevenantAbilityMaster> PassiveOf(const RevenantMaster& form);
};

// One step of a hero's tag skill or passive skill.
class TagSkillInfoView : public Component {
  COMPONENT(TagSkillInfoView, Component)
  SETTINGS((Ptr<Label>, _skillType), (Ptr<Image>, _icon), (Ptr<UIButton>, _button),
           (Ptr<Label>, _openCondition),        // the rarity at which a passive step opens
           (Ptr<UITypeSetting>, _levelType),    // with the step's number, and without
           (Ptr<UITypeSetting>, _passiveType))  // tag skill, passive skill
 public:
  using HeroPtr = Shared<DataCharacterHero>;

  // `step` counts from 1; `bLevel` shows its number.
  Task<> InitializeAsync(HeroPtr data, bool isPassive, bool bLevel, int step);
  // The hero of the last fill, at each tap.
  Stream<HeroPtr> OnClick() const { return _subjectClick; }

  static std::string TitleOf(bool isPassive);

 protected:
  void OnDestroyed() override { _disposable.Close(); }

 private:
  Task<> ShowPassiveAsync(HeroPtr hero, int step);

  Subject<HeroPtr> _subjectClick;
  Subscriptions _disposable;  // of the present fill
};

}  // namespace Korvane
