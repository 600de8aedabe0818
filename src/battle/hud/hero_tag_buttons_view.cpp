#include "battle/hud/hero_tag_buttons_view.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "common/sound/sound_extension.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {

REGISTER_COMPONENT(GoHeroTagButton);
REGISTER_COMPONENT(HeroTagButtonsView);

Stream<Unit> GoHeroTagButton::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch);
}

Task<> GoHeroTagButton::InitializeAsync(Ptr<GoCharacterHero> hero) {
  Hero = hero;
  CoolTime(1, 0);
  hero->Status()
      ->OnUpdateHp.Subscribe([this](const CharacterStatus::HpParam& hp) { ShowHp(hp); })
      .AddTo(*this);
  ShowHp(hero->Status()->GetHpInfo());
  SetStatus(_button->interactable ? E_StatusType::Normal : E_StatusType::Lock);
  _elementBgTypeSetting->Active(std::min(hero->GetElementType(), E_ElementType::Neutral));
  ShowAvailable(false);
  co_await UIExtension::LoadIconAsync(_icon, Icon::PortraitOf(*hero->DataHero->Master));
}

void GoHeroTagButton::SetStatus(E_StatusType status) {
  if (Status() != status) _statusTypeSetting->Active(status);
}

void GoHeroTagButton::ShowAvailable(bool isAvailable) {
  for (auto& effect : _availableTagEffect) effect->SetActive(isAvailable);
}

void GoHeroTagButton::ShowHp(const CharacterStatus::HpParam& hp) {
  _hpSlider->Set(hp.Rate);
  _hp->text = std::to_string(hp.Hp);
}

bool GoHeroTagButton::IsOutOfPlay() const {
  auto& party = BattleManager::Instance()->PlayerManager;
  return Hero->IsDie() || (party && party->SubHero() && party->ControlHero() == Hero.Get());
}

void GoHeroTagButton::CoolTime(float rate, float remainTime) {
  if (!Hero) return;
  if (_isLocked) return ShowAvailable(false);  // it looks the same until it is unlocked
  if (IsOutOfPlay()) {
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
  _cooltimeEffect->SetActive(_cooltimeSlider->value > 0);
  if (rate >= 1) _button->interactable = true;
  _cooltime->text = isReady ? "" : std::to_string(static_cast<int>(remainTime));
}

void GoHeroTagButton::SetDisable() {
  _isDisabled = true;
  _cooltime->text.clear();
  _cooltimeSlider->Set(1);
}

void GoHeroTagButton::WaitCoolTime() {
  bool isBattle = BattleManager::Instance()->IsBattleMode();
  if (!isBattle) {
    if (!_isLocked) SetStatus(E_StatusType::Normal);
  } else if (Hero && !Hero->IsDie() && Status() != E_StatusType::Lock) {
    SetStatus(E_StatusType::CoolTime);
    _cooltimeSlider->Set(1);
    _cooltime->text.clear();
  }
  ShowAvailable(isBattle && Status() == E_StatusType::Normal);
}

void GoHeroTagButton::Lock() {
  _isLocked = true;
  SetStatus(E_StatusType::Lock);
  _cooltime->text.clear();
  _button->interactable = false;
}

void GoHeroTagButton::Unlock() {
  _isLocked = false;
  SetStatus(E_StatusType::Normal);
  _button->interactable = true;
}

// ── The pair ──

Task<> HeroTagButtonsView::InitializeAsync(Ptr<GoCharacterHero> main, Ptr<GoCharacterHero> sub) {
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
  _back->Host().SetActive(false);
}

Task<> HeroTagButtonsView::SetButtonAsync(Ptr<GoCharacterHero> hero, Ptr<GoHeroTagButton> button) {
  co_await button->InitializeAsync(hero);
  button->OnClick()
      .Subscribe([this, hero] {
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
        button->Button()->interactable = false;
      })
      .AddTo(*this);
}

void HeroTagButtonsView::InvokeClick() { _currentButton->Button()->Click(); }

void HeroTagButtonsView::Lock() {
  IsLocked = true;
  for (auto& button : {_fore, _back}) button->Lock();
}

void HeroTagButtonsView::Unlock() {
  IsLocked = false;
  for (auto& button : {_fore, _back}) button->Unlock();
}

void HeroTagButtonsView::PlaySwap(GoCharacterHero* swapCharacter) {
  if (!_currentButton || _currentButton->Hero.Get() != swapCharacter) return;
  _currentButton->CoolTime(0, 0);
  _currentButton->Host().SetActive(false);
  _currentButton = _currentButton == _fore ? _back : _fore;
  _currentButton->Host().SetActive(true);
}

}  // namespace Korvane
