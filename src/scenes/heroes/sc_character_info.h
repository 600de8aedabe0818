#pragma once

#include "scenes/heroes/hero_portrait.h"
#include "ui/animation/ui_animation_event_bridge.h"

namespace Korvane {

// A hero's profile, on a panel of the scene.
class ScCharacterInfoPopup final : public Component {
  COMPONENT(ScCharacterInfoPopup, Component)
  SETTINGS((Ptr<Label>, _characterName), (Ptr<Label>, _characterVoiceName), (Ptr<Label>, _weaponText),
           (Ptr<Label>, _elementText), (Ptr<Label>, _ageText), (Ptr<Label>, _birthdayText),
           (Ptr<Label>, _kindText), (Ptr<Label>, _homeText), (Ptr<Label>, _descText),
           (Ptr<WeaponIconView>, _weaponIconView))
 public:
  Task<> InitializeAsync(HeroScreens::HeroPtr character);
};

class ScCharacterInfoView final : public HeroPortraitView {
  COMPONENT(ScCharacterInfoView, HeroPortraitView)
  SETTINGS((Ptr<Label>, _characterName), (Ptr<WeaponIconView>, _weaponIconView),
           (Ptr<Label>, _characterDescText), (Ptr<Button>, _prevCharcterViewButton),
           (Ptr<Button>, _nextCharcterViewButton), (Ptr<Button>, _uiOffViewButton),
           (Ptr<Button>, _characterInfoCloseButton), (Ptr<Button>, _characterInfoViewButton),
           (Ptr<UIButton>, _storyViewButton), (Ptr<ScCharacterInfoPopup>, _characterInfoPopup))
  OPERATIONS(SetUI)
 public:
  // Ends a turn of the page too.
  Task<> UpdateCharacterView(HeroScreens::HeroPtr characterModel);
  void StartChangeAnimation(bool isPrevious) {
    _uiOffAnimator->SetBool(isPrevious ? "PagePrev" : "PageNext", true);
  }
  void SetCharacterProfile(bool bView) { _uiOffAnimator->SetBool("ViewInfo", bView); }
  // True leaves the hero alone, without the menus and without paging.
  void SetUI(bool isHidden);
};

// One hero after the other, with its profile and the way to its stories. It is opened with the hero's group,
// and on the way from a story also with what that has paid.
class ScCharacterInfoPresenter final : public ScenePresenter<E_Scene::ScCharacterInfo>,
                                       public OpenedWith<int> {
  COMPONENT(ScCharacterInfoPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScCharacterInfoView>, _view), (Ptr<UIAnimationEventBridge>, _eventBridge))
 public:
  Task<> InitializeAsync(int heroId) override;
  Task<> InitializeAsync(int heroId, std::vector<Reward> rewards) override;

 protected:
  void OnCameIn() override { CheckStoryRewardAsync().Forget(); }

 private:
  void ListenToView();
  void TurnPage(bool isPrevious);
  Task<> UpdateCharacter();
  Task<> OpenStoriesAsync();
  Task<> CheckStoryRewardAsync();

  std::vector<int> _groups;  // as the collection showed them
  size_t _curHeroIndex = 0;
  int _shownGroup = 0;  // lags behind while the page turns
  std::optional<std::vector<Reward>> _rewards;
};

}  // namespace Korvane
