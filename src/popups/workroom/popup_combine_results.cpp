/*
 * Fills the popups that show what a fusion has made: a list of cards after an automatic batch, or
 * one card with values before and after. Each ShowAsync fills its views first and then waits in
 * ShowAndWaitAsync. ShowResult does the part common to the single results, which is sound, card
 * and battle power; ShowRarities and ShowGrades add what a new rarity or a new grade changes.
 */
#include "popups/workroom/popup_combine_results.h"

#include "data/enums/conversions.h"
#include "popups/inventory/sc_conversion_sub_skill_list_view.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

REGISTER_COMPONENT(CombineChangeView);
REGISTER_COMPONENT(PopupCombineResult);
REGISTER_COMPONENT(PopupCombineResult_Equip);
REGISTER_COMPONENT(PopupCombineResultOneRarity);
REGISTER_COMPONENT(PopupCombineResultOneRarity_Equip);
REGISTER_COMPONENT(PopupCombineResultOne_Grade);
REGISTER_COMPONENT(PopupCombineResultOne_Grade_Equip);

namespace {

constexpr auto FusionSound = "SE_UI_Fusion_Success";

}  // namespace

Task<> PopupCombineResult::ShowAsync(FusionHeroes characterModels) {
  Ui::FillCopies(_cardViewTemplete, characterModels,
                 [](CharacterCardView& card, auto& hero) { card.Initialize(hero); });
  co_await ShowAndWaitAsync();
}

Task<> PopupCombineResult_Equip::ShowAsync(HeldEquips equipModels) {
  Ui::FillCopies(_cardViewTemplete, equipModels,
                 [](EquipIconView& icon, auto& piece) { icon.Initialize(piece->DataEquip); });
  co_await ShowAndWaitAsync();
}

void PopupCombineResultOne::ShowResult(CharacterCardView& card, const UserCharacterModel& before,
                                       const FusionHero& after) {
  PlaySoundEffect(FusionSound);
  card.Initialize(after);
  // The power of a hero goes in as text shortened by ToKMB, that of a piece, below, as a whole
  // number. The change view takes either, as long as both sides are of one type.
  auto powerOf = [](auto& hero) {
    return ToKMB(hero.DataCharacter->GetBattlePower(), false, E_NUMBER_SUFFIX_TYPE::K_100);
  };
  _battlePower->Initialize(powerOf(before), powerOf(*after));
}

void PopupCombineResultOne::ShowResult(EquipIconView& icon, const UserEquipModel& before,
                                       const UserEquipModel& after) {
  PlaySoundEffect(FusionSound);
  icon.Initialize(after.DataEquip);
  auto powerOf = [](auto& piece) { return static_cast<int64_t>(piece.DataEquip->GetBattlePower()); };
  _battlePower->Initialize(powerOf(before), powerOf(after));
}

// ── A new rarity ──

template <class Master>
void PopupCombineResultOneRarityBase::ShowRarities(const Master& before, const Master& after) {
  // The icons aren't waited for, so this needn't be a task, and the popup may open before they are
  // there.
  _prevRarity->InitializeAsync(before).Forget();
  _resultRarity->InitializeAsync(after).Forget();
  _rarity->Initialize(Localize::Get(before.Rarity), Localize::Get(after.Rarity));
  _maxLevel->Initialize(before.MaxLevel, after.MaxLevel);
}

int PopupCombineResultOneRarity::GetSkillLevelByRarity(Rarity rarity, bool bPassive) {
  auto steps = Split(
      GlobalConfigMaster::GetString(bPassive ? "PassiveSkillOpenRarity" : "TagSkillOpenRarity", ""), ':');
  // Counts the steps that the rarity has reached. With the steps R:SR a hero of N has level 0, one
  // of R level 1 and one of SR level 2.
  return static_cast<int>(
      std::ranges::count_if(steps, [&](auto& step) { return ParseEnum<Rarity>(step) <= rarity; }));
}

Task<> PopupCombineResultOneRarity::ShowAsync(FusionHero beforeCharacter, FusionHero afterCharacter) {
  auto before = beforeCharacter->DataCharacter, after = afterCharacter->DataCharacter;
  ShowResult(*_cardView, *beforeCharacter, afterCharacter);
  ShowRarities(*before->Master, *after->Master);

  int tagBefore = GetSkillLevelByRarity(before->Rarity, false),
      tag = GetSkillLevelByRarity(after->Rarity, false);
  int passiveBefore = GetSkillLevelByRarity(before->Rarity, true),
      passive = GetSkillLevelByRarity(after->Rarity, true);
  _tagLevel->Initialize(tagBefore, tag);
  _passLevel->Initialize(passiveBefore, passive);
  // Level 1 is shown as an unlocking and a higher one as a change of level; at 0 both are hidden.
  Ui::Show(_unlockObj, passive == 1);
  Ui::Show(_passLevel, passive > 1);
  Ui::Show(_tagObj, tag > tagBefore);
  Ui::Show(_passiveObj, passive > passiveBefore);
  Ui::Show(_emptyObj, tag <= tagBefore && passive <= passiveBefore);
  // The skill views are loaded just where the skill has grown, and before the popup is shown, so
  // that it opens with them filled.
  if (tag > tagBefore) co_await _tagSkillView->InitializeAsync(after, false, false, 1);
  if (passive > passiveBefore) co_await _passiveSkillView->InitializeAsync(after, true, false, 1);
  co_await ShowAndWaitAsync();
}

Task<> PopupCombineResultOneRarity_Equip::ShowAsync(HeldEquip beforeEquip, HeldEquip afterEquip) {
  auto before = beforeEquip->DataEquip, after = afterEquip->DataEquip;
  ShowResult(*_cardView, *beforeEquip, *afterEquip);
  ShowRarities(*before->Master, *after->Master);
  _slotCount->Initialize(OptionSlotCount(*before), OptionSlotCount(*after));
  // Judged by the rarity before the fusion: from N to R the slots stay hidden and the empty object
  // is shown instead.
  Ui::Show(_slotCount, before->Rarity > Rarity::N);
  Ui::Show(_emptyObj, before->Rarity <= Rarity::N);
  co_await ShowAndWaitAsync();
}

// ── A new grade ──

template <class Data>
void PopupCombineResultOneGradeBase::ShowGrades(const Data& before, const Data& after) {
  _beforeStar->Initialize(before.Master->Grade);
  _afterStar->Initialize(after.Master->Grade);
  // The type is named as int64_t, so both numbers are converted to whole ones before they become
  // text.
  _atk->Initialize<int64_t>(before.Atk(), after.Atk());
  _hp->Initialize<int64_t>(before.Hp(), after.Hp());
  _def->Initialize<int64_t>(before.Def(), after.Def());
}

Task<> PopupCombineResultOne_Grade::ShowAsync(FusionHero beforeCharacter, FusionHero afterCharacter) {
  ShowResult(*_cardView, *beforeCharacter, afterCharacter);
  ShowGrades(*beforeCharacter->DataCharacter, *afterCharacter->DataCharacter);
  co_await ShowAndWaitAsync();
}

Task<> PopupCombineResultOne_Grade_Equip::ShowAsync(HeldEquip beforeEquip, HeldEquip afterEquip) {
  ShowResult(*_cardView, *beforeEquip, *afterEquip);
  ShowGrades(*beforeEquip->DataEquip, *afterEquip->DataEquip);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
