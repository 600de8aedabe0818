#pragma once

#include "battle/rules/character_status_hero.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

class GoCharacterHero;

// Tags a hero in: its portrait, its hit points, and how soon it is ready.
class GoHeroTagButton : public Component {
 public:
  NESTED_ENUM(E_StatusType, Normal, CoolTime, Lock, Die);
  COMPONENT(GoHeroTagButton, Component)
  SETTINGS((Ptr<UITypeSetting>, _statusTypeSetting), (Ptr<UITypeSetting>, _elementBgTypeSetting),
           (Ptr<Image>, _icon), (Ptr<Slider>, _cooltimeSlider), (Ptr<Object>, _cooltimeEffect),
           (Ptr<Label>, _cooltime), (Ptr<engine::Button>, _button), (Ptr<Slider>, _hpSlider),
           (Ptr<Label>, _hp), (std::vector<Ptr<Object>>, _availableTagEffect))
 public:
  Ptr<engine::Button> Button() const { return _button; }
  Stream<Unit> OnClick() const;
  Ptr<GoCharacterHero> Hero;

  Task<> InitializeAsync(Ptr<GoCharacterHero> hero);
  // The wait for the next tag: `rate` runs from 0 to 1, `remainTime` is in seconds.
  void CoolTime(float rate, float remainTime);
  // Somebody is just being tagged in.
  void WaitCoolTime();
  void Lock();
  void Unlock();

 private:
  void SetStatus(E_StatusType status);
  void ShowAvailable(bool isAvailable);
  void ShowHp(const CharacterStatus::HpParam& hp);
  void SetDisable();
  bool IsOutOfPlay() const;

  E_StatusType _status = E_StatusType::Normal;
  bool _isLocked = false;
  bool _isDisabled = false;
};

// The button of whoever isn't controlled.
class HeroTagButtonsView : public Component {
  COMPONENT(HeroTagButtonsView, Component)
  SETTINGS((Ptr<GoHeroTagButton>, _fore), (Ptr<GoHeroTagButton>, _back),
           (bool, _isAnimationPlaying))  // taps are ignored
 public:
  // The partner may be null.
  Task<> InitializeAsync(Ptr<GoCharacterHero> main, Ptr<GoCharacterHero> sub);
  Subject<Ptr<GoCharacterHero>> OnClick;  // whom the player wants
  // As if the player had tapped it.
  void InvokeClick();

  void Lock();
  void Unlock();
  bool IsLocked = false;
  Ptr<GoHeroTagButton> CurrentButton() const { return _currentButton; }
  // That hero has come in.
  void PlaySwap(GoCharacterHero* swapCharacter);

 private:
  Task<> SetButtonAsync(Ptr<GoCharacterHero> hero, Ptr<GoHeroTagButton> button);
  Ptr<GoHeroTagButton> _currentButton;
};

}  // namespace Korvane
