/*
 * Fills the view of one step of a hero's tag skill or passive skill and works out which form of
 * the hero belongs to each step. A fill first drops the click subscription of the one before, then
 * sets looks and texts, and loads the icon last. A tag skill's icon follows from the hero's name
 * and the step, a passive one's from the form of that step and its ability row. The rarities of
 * the steps come from the global settings, so a rarity there that the hero lacks ends a passive
 * fill with an exception.
 */
#include "ui/status/tag_skill_info_view.h"

#include "common/localization/localize.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(TagSkillInfoView);

std::vector<Row<RevenantMaster>> SkillSteps::FormsOf(const RevenantMaster& hero, bool isPassive) {
  auto rarities =
      GlobalConfigMaster::GetString(isPassive ? "PassiveSkillOpenRarity" : "TagSkillOpenRarity", "");
  // Keeps the order of the setting: with "A:B" the steps get the forms of A, of B and of B again.
  std::vector<Row<RevenantMaster>> forms;
  for (auto& rarity : Split(rarities, ':')) {
    Row<RevenantMaster> last;
    for (auto& form : RevenantMaster::Where<&RevenantMaster::GroupKey>(hero.GroupKey))
      if (form->Rarity == rarity) last = form;
    if (!last) throw MissingObject(fmt::format("The form \"{}\" of the hero {}", rarity, hero.GroupKey));
    forms.push_back(last);
  }
  while (forms.size() < 3) forms.push_back(forms.empty() ? RevenantMaster::Get(hero.id) : forms.back());
  return forms;
}

bool SkillSteps::HasSkillOf(const RevenantMaster& hero, const RevenantMaster& form, bool isPassive) {
  // Compares places in the Rarity enum, so its members have to stand from lowest to highest.
  return ParseEnum<Rarity>(hero.Rarity) >= ParseEnum<Rarity>(form.Rarity) ||
         (!isPassive && hero.TagSkill == form.TagSkill);
}

Row<RevenantAbilityMaster> SkillSteps::PassiveOf(const RevenantMaster& form) {
  auto abilities =
      RevenantAbilityMaster::Where<&RevenantAbilityMaster::AbilityGroupKey>(form.AbilityGroupKey);
  if (abilities.empty()) throw MissingObject(fmt::format("The passive skill of the hero {}", form.id));
  return abilities.back();
}

std::string TagSkillInfoView::TitleOf(bool isPassive) {
  return Localize::Get(isPassive ? "UI_REVENANT_TXT_DETAIL_POPUP_TITLE_02"
                                 : "UI_REVENANT_TXT_DETAIL_POPUP_TITLE_01");
}

Task<> TagSkillInfoView::InitializeAsync(HeroPtr data, bool isPassive, bool bLevel, int step) {
  _disposable.Clear();
  Ui::Look(_passiveType, isPassive ? 1 : 0);
  Ui::Text(_skillType, TitleOf(isPassive));
  Ui::Show(_openCondition, isPassive);
  if (_button) {
    _button->OnClickEvent().Subscribe([this, data] { _subjectClick.Publish(data); }).AddTo(_disposable);
    _button->SetButtonType(E_ButtonType::Enable);
    _button->SetName(isPassive ? "P" : "T");
    _button->SetCount(static_cast<int64_t>(step));
    Ui::Look(_levelType, bLevel ? 0 : 1);
  }
  if (isPassive) co_return co_await ShowPassiveAsync(data, step);
  DataHeroTagSkill skill(fmt::format("{}_{}", data->Master->Name, step));
  co_await UIExtension::LoadIconAsync(_icon, Icon::Of(skill));
}

Task<> TagSkillInfoView::ShowPassiveAsync(HeroPtr hero, int step) {
  // Step 1 is entry 0. A step of 0 wraps round to a huge index, on which at() throws as it does
  // past the end.
  auto ability =
      SkillSteps::PassiveOf(*SkillSteps::FormsOf(*hero->Master, true).at(static_cast<size_t>(step - 1)));
  // Where several forms share an ability group, the text names the rarity of the first row that
  // has it, which need not be the form picked above.
  auto opener = RevenantMaster::First<&RevenantMaster::AbilityGroupKey>(ability->AbilityGroupKey);
  Ui::Text(_openCondition, Localize::Get("UI_REVENANT_TXT_DETAIL_POPUP_DESC_02", {opener->Rarity}));
  co_await UIExtension::LoadIconAsync(_icon, Icon::HeroSkill(ability->Icon));
}

}  // namespace Korvane
