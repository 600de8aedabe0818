#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "ui/icons/character_card_view.h"

namespace Korvane {

// Lets the player choose the heroes that a summon features.
class PopupCustomPickupList final : public PopupBase {
  COMPONENT(PopupCustomPickupList, PopupBase)
  SETTINGS((Ptr<CharacterCardView>, _cardViewTemplete), (Ptr<UIButton>, _confirm), (Ptr<Button>, _cancel),
           (Ptr<Label>, _countText))
 public:
  static constexpr size_t HeroesToChoose = 3;

  // The places of the chosen ones among the candidates, in the order of choosing; nothing without a choice.
  Task<std::optional<std::vector<int>>> ShowAsync(std::vector<int> characterIds,
                                                  std::vector<int> selectedIds);

 private:
  void SetList(const std::vector<int>& characterIds, const std::vector<int>& selectedIds);
  void Toggle(int index);
  void ShowChoice();

  std::vector<Ptr<CharacterCardView>> _cards;
  std::vector<int> _selectIndex;
};

}  // namespace Korvane
