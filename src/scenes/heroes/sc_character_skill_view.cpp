/*
 * Shows a hero's tag skill or passive skill step by step and tells what a locked step still needs.
 * SkillViewSelect sets the hero and the kind of skill, finds how many steps are open and starts at
 * the highest of them. The arrows then move _curStep, and UpdateInfo redraws the details from that
 * shared state, so the state has to be set before it is called.
 */
#include "scenes/heroes/sc_character_skill_view.h"

#include "popups/heroes/popup_skill_info.h"
#include "popups/summons/popup_tag_skill.h"

namespace Korvane {

REGISTER_COMPONENT(ScCharacterSkillView);

void ScCharacterSkillView::OnCreated() {
  OnTap(_tagSkillView->OnClick(), this, [this] { return SkillViewSelect(_heroData, false); });
  OnTap(_passiveSkillView->OnClick(), this, [this] { return SkillViewSelect(_heroData, true); });
  OnTap(_leftStepBtn, this, [this] { Step(-1); });
  OnTap(_rightStepBtn, this, [this] { Step(1); });
  OnTap(_videoBtn, this, &ScCharacterSkillView::PlayVideoAsync);
}

Task<> ScCharacterSkillView::SkillViewSelect(HeroData data, bool isPassive) {
  // Both are set before the loop, because HasFormOf and GradeOf read them.
  _heroData = data;
  _isPassive = isPassive;
  _openCount = 0;
  // A step is open when its form has the skill and the hero's grade is high enough. With the
  // default grades 1, 3, 5 and a hero of grade 3 whose forms all have it, steps 0 and 1 pass:
  // _openCount is 2 and _curStep becomes 1. If none passes, step 0 is shown as locked.
  for (int step = 0; step <= LastStep; ++step)
    if (HasFormOf(step) && data->Master->Grade >= GradeOf(step)) _openCount = step + 1;
  _curStep = std::max(_openCount - 1, 0);

  Ui::Show(_tagSelected, !isPassive);
  Ui::Show(_passiveSelected, isPassive);
  Ui::Show(_videoBtn, !isPassive);
  Ui::Show(_cooldownText, !isPassive || PassiveOfStep()->SkillType == "UpgradeTagSkill");
  Ui::Text(_descSkillTypeName, TagSkillInfoView::TitleOf(isPassive));
  UpdateInfo("UI_REVENANT_TXT_LIBERATION_GRADE");
  co_await _tagSkillView->InitializeAsync(data, false, true, _curStep + 1);
  co_await _passiveSkillView->InitializeAsync(data, true, true, _curStep + 1);
}

int ScCharacterSkillView::GradeOf(int step) const {
  // The grades are settings, so at() throws if a list has fewer entries than there are steps.
  return (_isPassive ? _passiveLevels : _tagLevels).at(static_cast<size_t>(step));
}

Row<RevenantMaster> ScCharacterSkillView::FormOf(int step) const {
  return SkillSteps::FormsOf(*_heroData->Master, _isPassive).at(static_cast<size_t>(step));
}

bool ScCharacterSkillView::HasFormOf(int step) const {
  return SkillSteps::HasSkillOf(*_heroData->Master, *FormOf(step), _isPassive);
}

void ScCharacterSkillView::Step(int by) {
  // A step past either end is ignored, which keeps _curStep within 0 to LastStep for the lookups
  // by step.
  if (_curStep + by < 0 || _curStep + by > LastStep) return;
  _curStep += by;
  UpdateInfo("UI_REVENANT_TXT_DETAIL_POPUP_DESC_02");
}

void ScCharacterSkillView::UpdateInfo(std::string_view gradeKey) {
  _descSkillView->InitializeAsync(_heroData, _isPassive, true, _curStep + 1).Forget();
  Ui::Text(_levelText, _curStep + 1);
  _leftStepBtn->SetLock(_curStep == 0);
  _rightStepBtn->SetLock(_curStep == LastStep);
  Ui::Text(_cooldownText, CooldownOf(*_heroData));

  auto describe = [this](const auto& skill) {
    Ui::Localized(_descSkillName, skill->NameKey);
    Ui::Localized(_descSkillDescription, skill->DescKey);
  };
  // Tag skills are keyed by the hero's name and the step counted from 1, so _curStep 1 looks for
  // the name followed by "_2".
  if (_isPassive)
    describe(PassiveOfStep());
  else
    describe(HeroTagSkillMaster::Get(fmt::format("{}_{}", _heroData->Master->Name, _curStep + 1)));

  Ui::Show(_condition, _curStep >= _openCount);
  // Where the form has the skill, the grade is what is missing, and the text names it. Otherwise
  // the text names the rarity of the form that the step needs.
  auto lack = HasFormOf(_curStep)
                  ? Localize::Get(gradeKey, {GradeOf(_curStep)})
                  : Localize::Get("UI_REVENANT_TXT_DETAIL_POPUP_DESC_02", {FormOf(_curStep)->Rarity});
  Ui::Text(_conditionText, Localize::Get("UI_REVENANT_TXT_DETAIL_POPUP_DESC_01") + " " + lack);
}

Task<> ScCharacterSkillView::PlayVideoAsync() {
  // The description label is optional; without it the popup gets an empty text.
  return OpenPopupAsync<PopupTagSkill>(std::string(_heroData->Master->Name), _curStep + 1,
                                       _descSkillDescription ? _descSkillDescription->text : "", false);
}

}  // namespace Korvane
