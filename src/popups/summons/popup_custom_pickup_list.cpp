/*
 * Shows the candidates as cards and confirms a choice of exactly HeroesToChoose. SetList builds
 * the cards and the starting choice, Toggle changes that choice, and ShowChoice redraws from it.
 * ShowAsync returns the places in _selectIndex, or nothing if the popup was closed another way.
 */
#include "popups/summons/popup_custom_pickup_list.h"

#include "ui/kit/popup_kit.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(PopupCustomPickupList);

Task<std::optional<std::vector<int>>> PopupCustomPickupList::ShowAsync(std::vector<int> characterIds,
                                                                       std::vector<int> selectedIds) {
  SetList(characterIds, selectedIds);
  ShowChoice();
  CloseOn(_cancel);
  OnTap(_confirm, this, [this] {
    if (_selectIndex.size() == HeroesToChoose) Close(Confirmed);
  });
  if (co_await ShowAndWaitAsync() != Confirmed) co_return std::nullopt;
  co_return _selectIndex;
}

void PopupCustomPickupList::SetList(const std::vector<int>& characterIds,
                                    const std::vector<int>& selectedIds) {
  _cards =
      Ui::FillCopies(_cardViewTemplete, characterIds, [&](CharacterCardView& card, int heroId, int index) {
        auto hero = UserCharacterUseCase().GetDefaultModel(heroId, 1);
        // A hidden card still uses up its index, so the places returned keep matching
        // characterIds.
        if (!hero) return Ui::Hide(card);
        hero->UpdateActive(true);
        card.Initialize(hero);
        if (std::ranges::count(selectedIds, heroId) > 0) _selectIndex.push_back(index);
        OnTap(card.OnClick(), this, [this, index] { Toggle(index); });
      });
}

void PopupCustomPickupList::Toggle(int index) {
  // A tap on a chosen card takes it out; otherwise it is added while there is room. From {4, 1,
  // 7}, a tap on 1 leaves {4, 7} and one on 2 then gives {4, 7, 2}.
  if (std::erase(_selectIndex, index) == 0 && _selectIndex.size() < HeroesToChoose)
    _selectIndex.push_back(index);
  ShowChoice();
}

void PopupCustomPickupList::ShowChoice() {
  for (int index = 0; auto& card : _cards)
    card->SetSelect(std::ranges::count(_selectIndex, index++) > 0, true);
  Ui::Text(_countText, fmt::format("{}/{}", _selectIndex.size(), HeroesToChoose));
  _confirm->SetButtonType(_selectIndex.size() == HeroesToChoose ? E_ButtonType::Enable
                                                                : E_ButtonType::Disable);
}

}  // namespace Korvane
