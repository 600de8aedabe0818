/*
 * Shows single stats with the way they would change, and lets a panel address its rows by stat. A
 * difference comes about in two ways: Initiailze works it out from the row's own last plain fill,
 * so that fill has to come first, while ShowValue and ShowModValue are handed one that is ready.
 * StatusPanel pairs rows with stats and looks each stat up in the given lists, passing over rows
 * and stats that are missing.
 */
#include "ui/status/status_text_with_icon_view.h"

#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(StatusTextWithIconView);

namespace {

// A difference of attack speed is neither fast nor slow, so it gets no word for that.
std::string SignedInBrackets(const CharacterStatusEntity& difference) {
  // A negative value's text brings its own minus, so only the plus is added here.
  return fmt::format("({}{})", difference.Value < 0 ? "" : "+", difference.GetString(false));
}

}  // namespace

// The pointer leads into `entities`, so it holds only while that list lives and isn't changed.
const CharacterStatusEntity* FindStatus(const StatusList& entities, E_CharacterStatus type) {
  auto found = std::ranges::find(entities, type, &CharacterStatusEntity::Type);
  return found == entities.end() ? nullptr : &*found;
}

void StatusTextWithIconView::Initiailze(const CharacterStatusEntity* characterStatus, bool isChangeStat) {
  if (!characterStatus) return Host().SetActive(false);
  Ui::Text(_name, GetName(characterStatus->Type));
  Ui::Text(_status, characterStatus->GetString(true));
  if (_icon) _icon->sprite = characterStatus->GetIcon();

  (isChangeStat ? ChangeInt : BaseInt) = characterStatus->Value;
  if (!isChangeStat) _hasBase = true;
  // A plain fill has just set BaseInt, so its difference is 0 and an old trend is cleared.
  // Comparisons leave the base alone: after a plain 100, a comparison with 120 shows (+20), and a
  // further one with 90 shows (-10).
  int difference = _hasBase ? characterStatus->Value - BaseInt : 0;
  ShowTrend(difference);
  if (difference != 0) Ui::Text(_upgradeValue, fmt::format("({:+})", difference));
}

void StatusTextWithIconView::ShowValue(const CharacterStatusEntity& change,
                                       const CharacterStatusEntity& upgrade) {
  if (_upgradeValueTypeSetting)
    ShowTrend(upgrade.Value);
  else
    Ui::Show(_upgradeValue, true);
  Ui::Text(_upgradeValue, upgrade.GetString(false));
  Ui::Show(_change, true);
  Ui::Text(_change, change.GetString(true));
}

void StatusTextWithIconView::ShowModValue(const CharacterStatusEntity& status) {
  Ui::Show(_upgradeValue, true);
  Ui::Text(_upgradeValue, SignedInBrackets(status));
}

void StatusTextWithIconView::SetUpgradeValue(const CharacterStatusEntity& characterStatus) {
  if (!_upgradeValue_Mod) return;
  _upgradeValue_Mod->text = SignedInBrackets(characterStatus);
  _upgradeValue_Mod->color = characterStatus.Value < 0 ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1};
}

void StatusTextWithIconView::SetUITypeSetting(int Num) { Ui::Look(_upgradeValueTypeSetting, Num); }

// ── Panels ──

std::vector<StatusPanel::StatRow> StatusPanel::MainRows() const {
  using enum E_CharacterStatus;
  return {{_atk, Attack},
          {_hp, Hp},
          {_atkSpeed, AttackSpeed},
          {_critical, Critical},
          {_criticalDamage, CriticalDamage},
          {_battlePower, BattlePower}};
}

std::vector<StatusPanel::StatRow> StatusPanel::RowsWith(std::vector<StatRow> further) const {
  using enum E_CharacterStatus;
  // The class is named to pass over overrides: the one in CharacterStatusView adds _def, which
  // would then be listed twice.
  auto rows = StatusPanel::MainRows();
  rows.insert(rows.end(), {{_def, Def},
                           {_hit, Hit},
                           {_moveSpeed, MoveSpeed},
                           {_evasionMissile, EvasionMissile},
                           {_elementDamageReduce, ElementDamageReduce},
                           {_criticalDamageReduce, CriticalDamageReduce}});
  rows.insert(rows.end(), further.begin(), further.end());
  // Callers use the views without a null check, so rows that the template lacks have to go.
  std::erase_if(rows, [](auto& row) { return !row.View; });
  return rows;
}

void StatusPanel::ShowValues(const StatusList& changeEntities, const StatusList& upgradeEntities) {
  for (auto& [view, stat] : MainRows()) {
    auto* change = FindStatus(changeEntities, stat);
    auto* upgrade = FindStatus(upgradeEntities, stat);
    if (view && change && upgrade) view->ShowValue(*change, *upgrade);
  }
}

void StatusPanel::ShowModValues(const StatusList& entities) {
  for (auto& [view, stat] : MainRows())
    if (auto* status = FindStatus(entities, stat); view && status) view->ShowModValue(*status);
}

}  // namespace Korvane
