/*
 * Declares the popups that show what a fusion has made, in two branches. After an automatic batch
 * a popup lists just the results; after the fusion of one base it compares before and after. The
 * second branch shares its parts through base classes: PopupCombineResultOne has the battle power,
 * below it one base has the views for a new rarity and another those for a new grade, and the
 * final classes add the card of a hero or the icon of a piece.
 */
#pragma once

#include "popups/workroom/fusion_rules.h"
#include "ui/icons/grade_star_icon_view.h"
#include "ui/icons/small_icon_views.h"
#include "ui/kit/popup_kit.h"
#include "ui/status/tag_skill_info_view.h"

// What has come of a fusion.
namespace Korvane {

// ── Of an automatic batch ──

class PopupCombineResult final : public PopupBase {
  COMPONENT(PopupCombineResult, PopupBase)
  SETTINGS((Ptr<CharacterCardView>, _cardViewTemplete))
 public:
  // Takes the results by value, so the task keeps its own list while the popup is open.
  Task<> ShowAsync(FusionHeroes characterModels);
};

class PopupCombineResult_Equip final : public PopupBase {
  COMPONENT(PopupCombineResult_Equip, PopupBase)
  SETTINGS((Ptr<EquipIconView>, _cardViewTemplete))
 public:
  Task<> ShowAsync(HeldEquips equipModels);
};

// ── Of one base ──

// A value before the fusion and after it.
class CombineChangeView final : public Component {
  COMPONENT(CombineChangeView, Component)
  SETTINGS((Ptr<Label>, _before), (Ptr<Label>, _after))
 public:
  // Both values have to be of one type; a caller with mixed ones must name the type itself.
  template <class Value>
  void Initialize(Value before, Value after) {
    Ui::Text(_before, before);
    Ui::Text(_after, after);
  }
};

class PopupCombineResultOne : public PopupBase {
  COMPONENT_BASE(PopupCombineResultOne, PopupBase)
  SETTINGS((Ptr<CombineChangeView>, _battlePower))
 protected:
  // Both begin with the sound of a fusion.
  void ShowResult(CharacterCardView& card, const UserCharacterModel& before, const FusionHero& after);
  // The piece comes by reference where the hero above comes as a shared pointer, since the card is
  // given that pointer and the icon just DataEquip.
  void ShowResult(EquipIconView& icon, const UserEquipModel& before, const UserEquipModel& after);
};

class PopupCombineResultOneRarityBase : public PopupCombineResultOne {
  COMPONENT_BASE(PopupCombineResultOneRarityBase, PopupCombineResultOne)
  SETTINGS((Ptr<RarityIconView>, _prevRarity), (Ptr<RarityIconView>, _resultRarity),
           (Ptr<CombineChangeView>, _rarity), (Ptr<CombineChangeView>, _maxLevel),
           (Ptr<Object>, _emptyObj))  // no skill has grown
 protected:
  // Defined in the .cpp file, so it can be used just there; a popup in another file would not
  // link.
  template <class Master>
  void ShowRarities(const Master& before, const Master& after);
};

// The skill levels aren't read from the hero but worked out from the rarity before and after.
class PopupCombineResultOneRarity final : public PopupCombineResultOneRarityBase {
  COMPONENT(PopupCombineResultOneRarity, PopupCombineResultOneRarityBase)
  SETTINGS((Ptr<CharacterCardView>, _cardView), (Ptr<TagSkillInfoView>, _tagSkillView),
           (Ptr<TagSkillInfoView>, _passiveSkillView), (Ptr<CombineChangeView>, _tagLevel),
           (Ptr<CombineChangeView>, _passLevel), (Ptr<Object>, _tagObj), (Ptr<Object>, _passiveObj),
           (Ptr<Object>, _unlockObj))  // the passive skill is new
 public:
  Task<> ShowAsync(FusionHero beforeCharacter, FusionHero afterCharacter);
  // 0 below the rarity that opens the first.
  static int GetSkillLevelByRarity(Rarity rarity, bool bPassive);
};

class PopupCombineResultOneRarity_Equip final : public PopupCombineResultOneRarityBase {
  COMPONENT(PopupCombineResultOneRarity_Equip, PopupCombineResultOneRarityBase)
  SETTINGS((Ptr<EquipIconView>, _cardView), (Ptr<CombineChangeView>, _slotCount))
 public:
  Task<> ShowAsync(HeldEquip beforeEquip, HeldEquip afterEquip);
};

class PopupCombineResultOneGradeBase : public PopupCombineResultOne {
  COMPONENT_BASE(PopupCombineResultOneGradeBase, PopupCombineResultOne)
  SETTINGS((Ptr<GradeStarIconView>, _beforeStar), (Ptr<GradeStarIconView>, _afterStar),
           (Ptr<CombineChangeView>, _atk), (Ptr<CombineChangeView>, _hp), (Ptr<CombineChangeView>, _def))
 protected:
  // Data needs a Master with a Grade, and Atk, Hp and Def, so one body serves heroes and pieces.
  template <class Data>
  void ShowGrades(const Data& before, const Data& after);
};

class PopupCombineResultOne_Grade final : public PopupCombineResultOneGradeBase {
  COMPONENT(PopupCombineResultOne_Grade, PopupCombineResultOneGradeBase)
  SETTINGS((Ptr<CharacterCardView>, _cardView))
 public:
  Task<> ShowAsync(FusionHero beforeCharacter, FusionHero afterCharacter);
};

class PopupCombineResultOne_Grade_Equip final : public PopupCombineResultOneGradeBase {
  COMPONENT(PopupCombineResultOne_Grade_Equip, PopupCombineResultOneGradeBase)
  SETTINGS((Ptr<EquipIconView>, _cardView))
 public:
  Task<> ShowAsync(HeldEquip beforeEquip, HeldEquip afterEquip);
};

}  // namespace Korvane
