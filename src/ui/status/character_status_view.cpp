/*
 * Fills a hero's panel, either from the hero's data or with just a few given numbers. Both ways
 * end in Initiailze of the rows, where a plain fill becomes the base of later comparisons, so the
 * numbers given to Initialize also replace that base.
 */
#include "ui/status/character_status_view.h"

#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(CharacterStatusView);

namespace {

void FillPlain(const Ptr<StatusTextWithIconView>& row, CharacterStatusEntity status) {
  if (row) row->Initiailze(&status, false);
}

}  // namespace

Task<> CharacterStatusView::InitializeAsync(HeroPtr dataCharacter, bool isChange) {
  using enum E_CharacterStatus;
  isChangeStat = isChange;
  Ui::Text(_nameText, fmt::format("Lv.{} {}", dataCharacter->Level, dataCharacter->Name()));
  SetLevel(std::to_string(dataCharacter->Level));
  auto stats = GetCharacterStatusEntities(*dataCharacter);
  auto rows = RowsWith({{_evasionMili, EvasionMelee},
                        {_bossDamageRate, BossDamageRate},
                        {_elementDamageRate, ElementDamageRate}});
  for (auto& [view, stat] : rows) view->Initiailze(FindStatus(stats, stat), isChange);
  if (_weaponIcon) _weaponIcon->InitializeAsync(*dataCharacter).Forget();
  if (_gradeIcon) _gradeIcon->Initialize(dataCharacter->Master->Grade);

  // The stats are written before the first wait. The two skills are then filled one after the
  // other, while the weapon icon isn't waited for.
  if (_tagSkillView) co_await _tagSkillView->InitializeAsync(dataCharacter, false, true, 1);
  if (_passiveSkillView) co_await _passiveSkillView->InitializeAsync(dataCharacter, true, true, 1);
}

void CharacterStatusView::Initialize(int atk, int hp) {
  FillPlain(_atk, {E_CharacterStatus::Attack, atk});
  FillPlain(_hp, {E_CharacterStatus::Hp, hp});
}

void CharacterStatusView::Initialize(int atk, int hp, int critical) {
  Initialize(atk, hp);
  FillPlain(_critical, {E_CharacterStatus::Critical, critical});
}

void CharacterStatusView::SetLevel(std::string level) { Ui::Text(_levelText, std::move(level)); }

// Defence joins the rows that ShowValues and ShowModValues write to. RowsWith takes its main rows
// from the base class, so defence isn't listed twice there.
std::vector<StatusPanel::StatRow> CharacterStatusView::MainRows() const {
  auto rows = StatusPanel::MainRows();
  rows.push_back({_def, E_CharacterStatus::Def});
  return rows;
}

}  // namespace Korvane
