#pragma once

#include "battle/views/relic_cards.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// Turns the cards to their other text. Input is blocked meanwhile.
Task<> FlipCardsAsync(std::vector<Ptr<RelicCardBase>> cards);

// The cards of an offer that the player has chosen. One too many takes the place of the oldest.
class RelicSelection {
 public:
  // No more than are on offer.
  void SetLimit(int limit, size_t offered);
  void Toggle(RelicCardBase& card);
  void Clear();

  bool IsEmpty() const { return _cards.empty(); }
  // As many as may be taken: a further one takes the oldest one's place.
  bool IsComplete() const { return !IsEmpty() && std::ssize(_cards) >= _limit; }
  // Whether it is as many as must be taken; if not, the player is told.
  bool Confirm() const;
  void Show(const Ptr<Label>& count, UIButton& obtain) const;

  // What they offer, the oldest first.
  template <class Card>
  auto Items() const {
    std::vector<decltype(Card::Data)> items;
    for (auto& card : _cards) items.push_back(static_cast<Card&>(*card).Data);
    return items;
  }

 private:
  std::vector<Ptr<RelicCardBase>> _cards;
  int _limit = 0;
};

}  // namespace Korvane
