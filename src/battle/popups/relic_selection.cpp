/*
 * Keeps track of which cards of an offer are chosen and turns cards to their other text. SetLimit
 * fixes how many have to be taken, Toggle changes the choice, and Confirm and Show both judge it
 * by IsComplete.
 */
#include "battle/popups/relic_selection.h"

#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "ui/kit/parts.h"

namespace Korvane {

Task<> FlipCardsAsync(std::vector<Ptr<RelicCardBase>> cards) {
  SoundExtension::Play(E_Se::Touch);
  auto block = HoldInput();
  std::vector<Task<>> flips;
  // Hidden cards are passed over. The input block lasts until the slowest flip is done.
  for (auto& card : cards)
    if (card->Host().ActiveInTree()) flips.push_back(card->Flip(0, true));
  co_await WhenAll(flips);
}

void RelicSelection::SetLimit(int limit, size_t offered) {
  // With a limit of 3 and two cards offered it becomes 2; otherwise the choice could never be
  // complete.
  _limit = std::min(limit, static_cast<int>(offered));
}

void RelicSelection::Toggle(RelicCardBase& card) {
  if (std::erase(_cards, &card) > 0) return card.Unselect();
  // With a limit of 2 and A, B chosen, tapping C drops A and leaves B, C.
  if (IsComplete()) {
    _cards.front()->Unselect();
    _cards.erase(_cards.begin());
  }
  _cards.emplace_back(card);
  card.Select();
}

void RelicSelection::Clear() {
  for (auto& card : std::exchange(_cards, {})) card->Unselect();
}

bool RelicSelection::Confirm() const {
  if (!IsComplete())
    App::Popup->ShowToastMessage(IsEmpty() ? "TOASTMSG_SELECT_RELIC"
                                           : "TOASTMSG_RELICSTORE_CHOICE_LIMIT_COUNT");
  return IsComplete();
}

void RelicSelection::Show(const Ptr<Label>& count, UIButton& obtain) const {
  Ui::Localized(count, "POPUP_RELICSTORE_CHOICE_LIMIT_COUNT", {_cards.size(), _limit});
  obtain.SetButtonType(IsComplete() ? E_ButtonType::Enable : E_ButtonType::Disable);
}

}  // namespace Korvane
