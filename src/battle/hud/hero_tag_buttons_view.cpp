/*
 * Runs the two buttons that call the partner hero in, of which one is visible at a time. Each
 * button belongs to one hero and derives its look from lock, death, control and cooldown, in that
 * order. The pair forwards the hero's cooldown and death to the button, publishes clicks, and
 * exchanges the buttons when the heroes swap. While a tag skill animation plays, cooldown updates
 * go to WaitCoolTime instead of CoolTime.
 */
#include "battle/hud/hero_tag_buttons_view.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "ui/buttons/ui_button.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(GoHeroTagButton);
REGISTER_COMPONENT(HeroTagButtonsView);

Stream<Unit> GoHeroTagButton::OnClick() const { return ClicksOf(_button); }

Task<> GoHeroTagButton::InitializeAsync(Ptr<GoCharacterHero> hero) {
  // Must come first, since CoolTime returns at once without a hero.
  Hero = hero;
  CoolTime(1, 0);
  hero->Status()
      ->OnUpdateHp.Subscribe([this](const CharacterStatus::HpParam& hp) { ShowHp(hp); })
      .AddTo(*this);
  // The event reports later changes; the present value has to be fetched once.
  ShowHp(hero->Status()->GetHpInfo());
  SetStatus(_button->interactable ? E_StatusType::Normal : E_StatusType::Lock);
  Ui::Look(_elementBgTypeSetting, std::min(hero->GetElementType(), E_ElementType::Neutral));
  ShowAvailable(false);
  co_await UIExtension::LoadIconAsync(_icon, Icon::PortraitOf(*hero->DataHero->Master));
}

void GoHeroTagButton::SetStatus(E_StatusType status) {
  // Stores the new status and changes the look only if it differs, so the frequent cooldown
  // updates cost little.
  if (std::exchange(_status, status) != status) Ui::Look(_statusTypeSetting, status);
}

void GoHeroTagButton::ShowAvailable(bool isAvailable) {
  for (auto& effect : _availableTagEffect) Ui::Show(effect, isAvailable);
}

void GoHeroTagButton::ShowHp(const CharacterStatus::HpParam& hp) {
  _hpSlider->Set(hp.Rate);
  Ui::Text(_hp, hp.Hp);
}

// A hero is out of play when dead, or when in control while there is a partner. A lone hero in
// control still counts as in play, so the button keeps showing the cooldown.
bool GoHeroTagButton::IsOutOfPlay() const {
  auto& party = BattleManager::Instance()->PlayerManager;
  return Hero->IsDie() || (party && party->SubHero() && party->ControlHero() == Hero.Get());
}

// `rate` runs up to 1 as the cooldown passes. Rate 0.25 with 7.5 seconds left sets the slider to
// 0.75 and the text to "7".
void GoHeroTagButton::CoolTime(float rate, float remainTime) {
  if (!Hero) return;
  if (_isLocked) return ShowAvailable(false);  // it looks the same until it is unlocked
  if (IsOutOfPlay()) {
    // The flag lets the slider and text be reset once, not with each update; it is cleared when
    // the hero is back in play.
    if (!_isDisabled) SetDisable();
    ShowAvailable(false);
    SetStatus(Hero->IsDie() ? E_StatusType::Die : E_StatusType::Normal);
    return;
  }
  bool isReady = remainTime <= 0;
  ShowAvailable(isReady);
  _isDisabled = false;
  SetStatus(isReady ? E_StatusType::Normal : E_StatusType::CoolTime);
  _cooltimeSlider->Set(1 - rate);
  Ui::Show(_cooltimeEffect, _cooltimeSlider->value > 0);
  // Only switches the button on. Switching it off is left to Lock and to the hero's death.
  if (rate >= 1) _button->interactable = true;
  // The cast cuts off the fraction, so the last second reads "0".
  Ui::Text(_cooltime, isReady ? "" : std::to_string(static_cast<int>(remainTime)));
}

void GoHeroTagButton::SetDisable() {
  _isDisabled = true;
  Ui::Text(_cooltime, "");
  _cooltimeSlider->Set(1);
}

// In battle, a living hero's unlocked button is shown as fully cooling down, without a number.
// Outside battle an unlocked one looks normal, but its available effects stay off.
void GoHeroTagButton::WaitCoolTime() {
  bool isBattle = BattleManager::Instance()->IsBattleMode();
  if (!isBattle) {
    if (!_isLocked) SetStatus(E_StatusType::Normal);
  } else if (Hero && !Hero->IsDie() && _status != E_StatusType::Lock) {
    SetStatus(E_StatusType::CoolTime);
    _cooltimeSlider->Set(1);
    Ui::Text(_cooltime, "");
  }
  ShowAvailable(isBattle && _status == E_StatusType::Normal);
}

void GoHeroTagButton::Lock() {
  // From here on CoolTime leaves status, slider and text alone, so later updates can't undo the
  // locked look.
  _isLocked = true;
  SetStatus(E_StatusType::Lock);
  Ui::Text(_cooltime, "");
  _button->interactable = false;
}

void GoHeroTagButton::Unlock() {
  _isLocked = false;
  SetStatus(E_StatusType::Normal);
  _button->interactable = true;
}

// ── The pair ──

Task<> HeroTagButtonsView::InitializeAsync(Ptr<GoCharacterHero> main, Ptr<GoCharacterHero> sub) {
  // The front button starts with the partner, because the main hero is the one in control; the
  // main hero's button waits behind it. A hero without a partner gets the front button alone.
  _currentButton = _fore;
  if (!sub) {
    co_await SetButtonAsync(main, _fore);
  } else {
    co_await SetButtonAsync(sub, _fore);
    co_await SetButtonAsync(main, _back);
    BattleManager::Instance()
        ->OnSwapCharacter.Subscribe([this](const Ptr<GoCharacterHero>& hero) { PlaySwap(hero.Get()); })
        .AddTo(*this);
  }
  Ui::Hide(_back);
}

Task<> HeroTagButtonsView::SetButtonAsync(Ptr<GoCharacterHero> hero, Ptr<GoHeroTagButton> button) {
  co_await button->InitializeAsync(hero);
  button->OnClick()
      .Subscribe([this, hero] {
        // Taps during the animation are swallowed, not kept for later.
        if (!_isAnimationPlaying) OnClick.Publish(hero);
      })
      .AddTo(*this);
  hero->StatusHero->OnUpdateTagCooltime
      .Subscribe([button](const CharacterStatusHero::CooltimeParam& cooltime) {
        if (BattleManager::Instance()->IsPlayingTagSkillAnimation)
          button->WaitCoolTime();
        else
          button->CoolTime(cooltime.Rate, cooltime.RemainTime);
      })
      .AddTo(*this);
  hero->OnDie
      .Subscribe([button] {
        button->CoolTime(0, 0);
        // CoolTime doesn't switch the button off, so a dead hero's has to be disabled here.
        button->Button()->interactable = false;
      })
      .AddTo(*this);
}

void HeroTagButtonsView::InvokeClick() { _currentButton->Button()->Click(); }

void HeroTagButtonsView::Lock() {
  IsLocked = true;
  // The hidden button is locked too, or a swap would bring up an unlocked one.
  for (auto& button : {_fore, _back}) button->Lock();
}

void HeroTagButtonsView::Unlock() {
  IsLocked = false;
  for (auto& button : {_fore, _back}) button->Unlock();
}

void HeroTagButtonsView::PlaySwap(GoCharacterHero* swapCharacter) {
  // Reacts only if the visible button's hero is the one coming in. With A in control and B on the
  // front button, a swap to B hides that button and shows A's; the next swap to A turns it round.
  if (!_currentButton || _currentButton->Hero.Get() != swapCharacter) return;
  _currentButton->CoolTime(0, 0);
  Ui::Hide(_currentButton);
  _currentButton = _currentButton == _fore ? _back : _fore;
  Ui::Show(_currentButton);
}

}  // namespace Korvane
