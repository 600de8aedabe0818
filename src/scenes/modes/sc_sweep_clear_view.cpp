/*
 * Lets the player choose the two heroes of a sweep and shows whether it can start. `_roster` is
 * the state behind it all: taps, the auto button and ended rests change it, and the screen is then
 * redrawn from it. Reset starts a new roster, ShowHeroes fills the list and waits for the next
 * return, and ShowChoice updates the chosen cards and the buttons. Initialize has to come first,
 * because the rest reads the world and the rules.
 */
#include "scenes/modes/sc_sweep_clear_view.h"

#include "scenes/modes/level_views.h"
#include "scenes/ready/daily_entries.h"
#include "ui/utility/remain_timer.h"

namespace Korvane {

REGISTER_COMPONENT(ScSweepClearRecipeCard);
REGISTER_COMPONENT(ScSweepClearInventoryViewItem);
REGISTER_COMPONENT(ScSweepClearView);

void ScSweepClearRecipeCard::SetRecipeCard(const SweepCondition& condition) {
  // A condition below N is raised to N, so the card and the text ask for the same rarity.
  auto least = std::max(condition.Rarity, Rarity::N);
  _card->Initialize(condition.Grade, least, condition.Element);
  Ui::Localized(_needText, "UI_SWEEP_NEED", {EnumName(least), condition.Level});
}

void ScSweepClearInventoryViewItem::UpdateData(const SweepRoster::Candidate& candidate, bool isChosen) {
  _characterCardView->Initialize(candidate.CharacterData);
  _characterCardView->SetSelect(isChosen, false);
  _characterCardView->SetEnable(candidate.State != SweepRoster::Fitness::Fit);
  auto back = candidate.CharacterData->SweepReturnDateTime;
  // The rest is shown only while the return lies ahead, and the countdown hides it at the end.
  Ui::Show(_characterCoolTimeObj, back > ServerTime::NowDateTime());
  Ui::Countdown(_characterCoolTimeText, back, {.OnEnd = [this] { Ui::Hide(_characterCoolTimeObj); }});
}

void ScSweepClearView::Initialize(Row<WorldMaster> world, Row<SweepMaster> rules, bool countsEntries) {
  _world = world;
  _rules = rules;
  _countsEntries = countsEntries;
  Ui::Localized(_descText, rules->SWEEP_CONDITION_TXT_KEY);
  Ui::Localized(_sweepTimeText, "SWEEP_COOL_TIME_TXT", {rules->SWEEP_COOL_TIME});
  Ui::FillSlots(_recipeCard, SweepCondition::Of(*rules),
                [](ScSweepClearRecipeCard& card, auto& condition) { card.SetRecipeCard(condition); });
  Ui::FillCopies(_tempItemIconView, UserWorldInfoUseCase().GetModel(world->World)->DisplayItems,
                 [this](ItemIconView& icon, auto& item) {
                   icon.Initialize(*item);
                   OnTap(icon, this, [item] { return Ui::ShowDetailAsync(*item); });
                 });
  Ui::Price(_startButton, E_ItemType::Elixir, world->NeedTicketCount);
  OnTap(_autoSettingButton, this, [this] {
    _roster.ChooseStrongest();
    ShowChoice();
  });
  // A change of stamina touches only the buttons, so the heroes chosen stay.
  WatchStamina(*this, [this] { UpdateButtons(); });
  Reset();
}

void ScSweepClearView::Reset() {
  _roster = SweepRoster(UserCharacterUseCase().GetAll(), *_rules, ServerTime::NowDateTime());
  ShowHeroes(true);
}

// Who comes back from his rest joins the others; the choice stays, and so does what the player looks at.
void ScSweepClearView::WaitForRested() {
  auto& timer = Host().GetOrAdd<RemainTimer>();
  // The host has a single timer for this, so the last subscription is dropped first; otherwise one
  // ended rest would be handled several times. This also holds when nobody is resting any more.
  timer.Ending.Dispose();
  auto back = _roster.NextReturn(ServerTime::NowDateTime());
  if (!back) return;
  timer.Ending = timer.OnComplete().Subscribe([this] {
    _roster = _roster.At(*_rules, ServerTime::NowDateTime());
    // Leads back here through ShowHeroes, which sets the timer for the next hero.
    ShowHeroes(false);
  });
  // One second late on purpose: a hero due at 12:00:00 is looked at from 12:00:01, when the return
  // clearly lies in the past.
  timer.Set(back->AddSeconds(1));
}

void ScSweepClearView::ShowHeroes(bool fromFirst) {
  auto fill = [this](ScSweepClearInventoryViewItem& row, const SweepRoster::Candidate& candidate) {
    row.UpdateData(candidate, _roster.IsChosen(candidate.CharacterData));
    // The hero is copied into the handler, because `candidate` refers into a roster that may be
    // replaced before the tap.
    OnTap(row._characterCardView, this, [this, hero = candidate.CharacterData] { Toggle(hero); });
  };
  if (fromFirst)
    _inventoryView->Show<ScSweepClearInventoryViewItem>(_roster.Candidates(), fill);
  else
    _inventoryView->Replace<ScSweepClearInventoryViewItem>(_roster.Candidates(), fill);
  ShowChoice();
  WaitForRested();
}

bool ScSweepClearView::HasEntry() const {
  // Where entries aren't counted there is always one, whatever DailyEntries says.
  return !_countsEntries || DailyEntries(_world->GroupId).Left() > 0;
}

void ScSweepClearView::Toggle(const SweepRoster::Hero& hero) {
  _roster.Toggle(hero);
  ShowChoice();
}

void ScSweepClearView::ShowChoice() {
  Ui::FillSlots(_mainCard, _roster.Chosen(), [this](CharacterCardView& card, const SweepRoster::Hero& hero) {
    // An empty slot comes as null and hides its card.
    Ui::Show(card, hero != nullptr);
    if (!hero) return;
    card.Initialize(hero);
    OnTap(card, this, [this, hero] { Toggle(hero); });
  });
  _inventoryView->Refresh();
  UpdateButtons();
}

void ScSweepClearView::UpdateButtons() {
  DailyEntries entries(_world->GroupId);
  // Without counted entries no advert is offered, so the start button stays in view.
  bool offersAdvert = _countsEntries && entries.OffersAdvert();
  Ui::Show(_entriesText, _countsEntries);
  Ui::Text(_entriesText, entries.Text());
  Ui::Text(_adCountText, entries.AdvertText());
  Ui::Show(_startAdButton, offersAdvert);
  Ui::Show(_startButton, !offersAdvert);
  // Grey unless the pair is complete, an entry is left and the price is held: at a price of 10,
  // holding 9 isn't enough.
  ShowUsable(*_startButton,
             _roster.IsComplete() && HasEntry() && Ui::Held(E_ItemType::Elixir) >= _world->NeedTicketCount);
}

}  // namespace Korvane
