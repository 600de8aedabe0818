/*
 * Shows one step at a time of a hero's tag or passive skill. ShowAsync collects the forms and
 * counts the open steps, UpdateInfo fills in what depends on the chosen step, and Initialize sets
 * the rest and connects the toggles, whose later changes lead back to UpdateInfo.
 */
#include "popups/heroes/popup_skill_info.h"

#include "popups/summons/popup_tag_skill.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupSkillInfo);

std::string CooldownOf(const DataCharacterHero& hero) {
  return FormatText("{0} {1:N1} {2}", {Localize::Get("SYSTEM_COMMON_COOLTIME"), hero.TagCoolTime(),
                                       Localize::Get("SYSTEM_COMMON_TIMEREMAINING_TXT_SECONDS")});
}

Task<> PopupSkillInfo::ShowAsync(Shared<DataCharacterHero> data, bool isPassive) {
  _heroData = data;
  _isPassive = isPassive;
  _skillList = SkillSteps::FormsOf(*data->Master, isPassive);
  // The count ends one past the highest step that has the skill, even if a lower one lacks it.
  for (size_t step = 0; step < _skillList.size(); ++step)
    if (SkillSteps::HasSkillOf(*data->Master, *_skillList[step], isPassive)) _openCount = step + 1;
  // Comes before Initialize, which reads _curStep. Two open steps give index 1; with none open,
  // max keeps the index at 0, as 0 - 1 would wrap round.
  UpdateInfo(std::max<size_t>(_openCount, 1) - 1);
  Initialize();
  co_await ShowAndWaitAsync();
}

void PopupSkillInfo::Initialize() {
  Ui::Text(_mainTitle, TagSkillInfoView::TitleOf(_isPassive));
  // The time shown is the tag skill's, so a passive shows it only where its type is
  // UpgradeTagSkill.
  if (_isPassive)
    Ui::Show(_cooltime, SkillSteps::PassiveOf(*_skillList[_curStep])->SkillType == "UpgradeTagSkill");
  Ui::Text(_cooltime, CooldownOf(*_heroData));
  Ui::Show(_moviePlayIcon, !_isPassive);
  if (!_isPassive) OnTap(_tagSkillInfoView->OnClick(), this, &PopupSkillInfo::PlayVideoAsync);

  std::array toggles{_skillToggle1, _skillToggle2, _skillToggle3};
  for (size_t step = 0; step < toggles.size(); ++step) {
    Ui::Look(_skillOpen.at(step), step < _openCount ? 1 : 0);
    // Silent, so that marking the present step doesn't count as a choice.
    toggles[step]->SetSilently(step == _curStep);
    auto choose = [this, step](bool isOn) {
      if (isOn) UpdateInfo(step);
    };
    toggles[step]->Changes().Subscribe(choose).AddTo(*this);
  }
}

void PopupSkillInfo::UpdateInfo(size_t index) {
  _curStep = index;
  auto& form = *_skillList.at(index);
  auto describe = [this](const auto& skill) {
    Ui::Localized(_subTitle, skill->NameKey);
    Ui::Localized(_skillDesc, skill->DescKey);
  };
  if (_isPassive)
    describe(SkillSteps::PassiveOf(form));
  else
    describe(HeroTagSkillMaster::Get(form.TagSkill));
  _tagSkillInfoView->InitializeAsync(_heroData, _isPassive, true, static_cast<int>(index) + 1).Forget();

  // An index against a count: with two steps open, 0 and 1 hide the condition and 2 shows it, with
  // the rarity of that form.
  Ui::Show(_skillConditionRoot, index >= _openCount);
  Ui::Text(_skillCondition, Localize::Get("UI_REVENANT_TXT_DETAIL_POPUP_DESC_01") + " " +
                                Localize::Get("UI_REVENANT_TXT_DETAIL_POPUP_DESC_02", {form.Rarity}));
}

Task<> PopupSkillInfo::PlayVideoAsync() {
  return OpenPopupAsync<PopupTagSkill>(std::string(_heroData->Master->Name), static_cast<int>(_curStep) + 1,
                                       _skillDesc ? _skillDesc->text : "", false);
}

}  // namespace Korvane
