/*
 * Gets a player past whatever covers the screen, by one try a call. AnswerAsync sorts popups by
 * their type: questions, relic offers, result pages and the rest go to a helper or to a button of
 * their own. _tries counts the calls for each popup and scene, and that count picks the next card,
 * control or way out, so the same Answers must be kept between calls. Where a tap finds no hold,
 * some helpers fall back on the back key or another place.
 */
#include "app/journey/steps/answers.h"

#include "app/journey/hands.h"
#include "app/journey/screen_reader.h"
#include "battle/popups/popup_battle_continue.h"
#include "battle/popups/popup_battle_result.h"
#include "battle/popups/popup_pause.h"
#include "battle/popups/popup_relic_shop.h"
#include "battle/popups/popup_relic_shop_invasion.h"
#include "common/localization/localize.h"
#include "engine/draw/screen.h"
#include "framework/presentation/popup/popup_system.h"

namespace Korvane {

Task<> Answers::AnswerAsync(Ptr<PopupBase> popup) {
  size_t tries = _tries[popup->Host().Id()]++;
  if (popup->Get<PopupSystem>()) {
    co_await AnswerQuestionAsync(popup);
  } else if (Ptr shop = popup->Get<PopupRelicShop>()) {
    bool isFree = shop->_obtainButton->Host().ActiveInTree();
    // With three relics a free shop gets 12 tries and a priced one 6, four or two rounds of the
    // cards, before it is left without buying.
    bool isInVain = tries >= (isFree ? 4 : 2) * shop->_relicItems.size();  // or too dear
    Component* confirm = isFree ? shop->_obtainButton.Get() : shop->_buyPointButton.Get();
    co_await TakeRelicAsync(popup, isInVain ? shop->_dontBuyButton.Get() : confirm, tries);
  } else if (auto* invasion = popup->Get<PopupRelicShopInvasion>()) {
    co_await TakeRelicAsync(popup, invasion->_obtainButton.Get(), tries);
  } else if (auto* choice = popup->Get<RelicChoiceBase>()) {
    co_await TakeRelicAsync(popup, choice->_selectButton.Get(), tries);
  } else if (auto* deathCall = popup->Get<PopupRelicDeathCall>()) {
    co_await Hands::TryTapAsync(deathCall->_yesButton.Get());
  } else if (auto* firstPage = popup->Get<PopupBattleResult_01>()) {
    co_await Hands::TryTapAsync(firstPage->NextButton());
  } else if (popup->Get<PopupBattleResult>() || popup->Get<PopupBattleContinue>()) {
    // Their other buttons cost something; an offer to continue runs out by itself.
    co_await Hands::TryTapAsync(popup->_closeButton.Get());
  } else if (auto* pause = popup->Get<PopupPause>(); pause && _aim == Aim::Home) {
    co_await Hands::TryTapAsync(pause->_exitGameButton.Get());
  } else {
    co_await CloseAsync(popup, tries);
  }
}

// At the start and in a battle yes leads on. Elsewhere it may buy something, so no is tried first, and twice.
Task<> Answers::AnswerQuestionAsync(Ptr<PopupBase> question) {
  constexpr int firmness = 2;
  auto& dialog = *question->Get<PopupSystem>();
  bool isStuck = !IsAtStart() && dialog._desc->text == Localize::Get("UI_BATTLE_DATA_MISSING");
  // The count grows only where the conditions before it leave the case open: the first two answers
  // are then no, the third is yes. It goes by the question's text, since a question asked again
  // may come in a new popup.
  bool agrees = !isStuck && (IsAtStart() || IsScene("ScBattle") || _aim == Aim::Battle ||
                             _declined[dialog._desc->text]++ >= firmness);
  if (!co_await Hands::TryTapAsync((agrees ? dialog._yes : dialog._no).Get()))
    co_await Hands::PressBackAsync();
}

Task<> Answers::TakeRelicAsync(Ptr<PopupBase> offer, Ptr<Component> confirmButton, size_t tries) {
  auto cards = offer->Host().GetAllInChildren<RelicCardBase>();
  // Three cards are taken in the order 0, 1, 2, 0, whether or not the last confirmation worked.
  if (!cards.empty()) co_await Hands::TryTapAsync(cards[tries % cards.size()]);
  co_await Hands::TryTapAsync(confirmButton.Get());
}

Task<> Answers::CloseAsync(Ptr<PopupBase> popup, size_t tries) {
  constexpr size_t patience = 8;
  if (tries >= patience)
    co_await TapAnythingAsync(tries - patience);
  else if (!popup->DisableBackKey() && !popup->BackKeyLock())
    co_await Hands::PressBackAsync();
  else if (!co_await Hands::TryTapAsync(popup->_closeButton.Get()) && popup && popup->_outsideButton)
    co_await Hands::TapAsync(Screen::Size() * glm::vec2(0.5f, 0.02f));
}

Task<> Answers::LeaveSceneAsync() {
  constexpr size_t patience = 4;
  // Tries 0 to 3 press back; then 4 and 6 tap the controls 0 and 1, while 5 and 7 press back
  // again.
  size_t tries = _tries[SceneOnScreen()->Id()]++;
  // In a battle other buttons would change the player's settings.
  if (tries < patience || tries % 2 == 1 || IsScene("ScBattle"))
    co_await Hands::PressBackAsync();
  else
    co_await TapAnythingAsync((tries - patience) / 2);
}

// The uppermost first.
Task<> Answers::TapAnythingAsync(size_t tries) {
  auto controls = ControlsOnScreen();
  // The one index beyond the controls stands for the middle of the screen, and keeps the divisor
  // above zero when there are no controls.
  size_t index = tries % (controls.size() + 1);
  auto place = index < controls.size() ? TouchPlaceOf(*controls[controls.size() - 1 - index]) : std::nullopt;
  co_await Hands::TapAsync(place.value_or(Screen::Size() * 0.5f));
}

}  // namespace Korvane
