/*
 * Adds a hero's skills, icons and further stat rows to what StatusPanel offers. Values come in
 * through InitializeAsync or the shorter Initialize overloads, and clicks go out as streams for
 * the owner to act on. A comparison shows differences only in rows that had a plain fill before.
 */
#pragma once

#include "ui/icons/grade_star_icon_view.h"
#include "ui/icons/small_icon_views.h"
#include "ui/status/status_text_with_icon_view.h"
#include "ui/status/tag_skill_info_view.h"

namespace Korvane {

// A hero's name, level, stats and two skills.
class CharacterStatusView : public StatusPanel {
  COMPONENT(CharacterStatusView, StatusPanel)
  SETTINGS((Ptr<TagSkillInfoView>, _tagSkillView), (Ptr<TagSkillInfoView>, _passiveSkillView),
           (Ptr<StatusTextWithIconView>, _bossDamageRate), (Ptr<StatusTextWithIconView>, _elementDamageRate),
           (Ptr<StatusTextWithIconView>, _evasionMili),  // of blows
           (Ptr<Button>, _statusDetailButton), (Ptr<Button>, _characterDetailButton),
           (Ptr<Button>, _changeButton), (Ptr<WeaponIconView>, _weaponIcon),
           (Ptr<GradeStarIconView>, _gradeIcon))
 public:
  using HeroPtr = Shared<DataCharacterHero>;

  // With `isChange` the stats are compared with those of the last plain fill.
  Task<> InitializeAsync(HeroPtr dataCharacter, bool isChange);
  // Only these rows.
  void Initialize(int atk, int hp);
  void Initialize(int atk, int hp, int critical);
  // Writes the level's own label; the level that InitializeAsync puts before the name stays as it
  // was.
  void SetLevel(std::string level);

  Stream<Unit> OnClickStatusDetail() const { return ClicksOf(_statusDetailButton); }
  Stream<Unit> OnClickCharacterDetail() const { return ClicksOf(_characterDetailButton); }
  Stream<Unit> OnClickChange() const { return ClicksOf(_changeButton); }
  // Where the template has no such view, a default Stream is returned, so the caller needn't know
  // which views exist.
  Stream<HeroPtr> OnClickTagSkill() const {
    return _tagSkillView ? _tagSkillView->OnClick() : Stream<HeroPtr>();
  }
  Stream<HeroPtr> OnClickPassiveSkill() const {
    return _passiveSkillView ? _passiveSkillView->OnClick() : Stream<HeroPtr>();
  }

 protected:
  std::vector<StatRow> MainRows() const override;
};

}  // namespace Korvane
