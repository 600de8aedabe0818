#pragma once

#include "engine/ui/toggle.h"
#include "popups/workroom/fusion_rules.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// One set of an automatic fusion: its base, its materials and what they become.
class PopupCombineAutoViewItem final : public Component {
  COMPONENT(PopupCombineAutoViewItem, Component)
  SETTINGS((Ptr<CharacterCardView>, _mainCardView), (std::vector<Ptr<CharacterCardView>>, _recipeCardView),
           (Ptr<CharacterCardView>, _resultCardView), (Ptr<Toggle>, _selectToggle))
 public:
  void Initialize(const FusionHero& main, const FusionHeroes& recipes);
};

class PopupCombineAutoViewItem_Equip final : public Component {
  COMPONENT(PopupCombineAutoViewItem_Equip, Component)
  SETTINGS((Ptr<EquipIconView>, _mainCardView), (std::vector<Ptr<EquipIconView>>, _recipeCardView),
           (Ptr<EquipIconView>, _resultCardView), (Ptr<Toggle>, _selectToggle))
 public:
  void Initialize(const HeldEquip& main, const HeldEquips& recipes);
};

// Lets the player tick the sets to fuse. Those that would use up something he has levelled begin unticked.
class PopupCombineAutoBase : public PopupBase {
  COMPONENT_BASE(PopupCombineAutoBase, PopupBase)
  SETTINGS((Ptr<UIButton>, _autoCombineBtn), (Ptr<Toggle>, _allSelectToggle))
 protected:
  // The sets that are ticked; none where the popup was closed.
  template <class RowView, class Batch>
  Task<Batch> ChooseAsync(Ptr<RowView> original, Batch proposal);

 private:
  void AddTick(Ptr<Toggle> toggle, bool isTicked);
  void TickAll(bool isTicked);
  void ShowChoice();
  bool IsAnyTicked() const { return std::ranges::count(_isTicked, true) > 0; }

  std::vector<Ptr<Toggle>> _toggles;
  std::vector<bool> _isTicked;  // outlives the toggles
};

class PopupCombineAuto final : public PopupCombineAutoBase {
  COMPONENT(PopupCombineAuto, PopupCombineAutoBase)
  SETTINGS((Ptr<PopupCombineAutoViewItem>, _cardViewTemplete))
 public:
  Task<HeroFusionBatch> ShowAsync(HeroFusionBatch proposal);
};

class PopupCombineAuto_Equip final : public PopupCombineAutoBase {
  COMPONENT(PopupCombineAuto_Equip, PopupCombineAutoBase)
  SETTINGS((Ptr<PopupCombineAutoViewItem_Equip>, _cardViewTemplete))
 public:
  Task<EquipFusionBatch> ShowAsync(EquipFusionBatch proposal);
};

}  // namespace Korvane
