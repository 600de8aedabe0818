#pragma once

#include "engine/anim/animator.h"
#include "engine/anim/tween_animation.h"
#include "engine/ui/pointer_event.h"
#include "scenes/heroes/liberation.h"
#include "scenes/heroes/sc_character_equipment_view.h"
#include "scenes/team/battle_ready_character_list_view.h"
#include "scenes/team/battle_ready_main_character_view.h"
#include "ui/status/character_status_view.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

ENUM(CharacterTab, List, Revenant, Equipment, Skill, Liberation);

// The badge that tells how a hero's battle power has changed.
class ScCharacterView final : public Component {
  COMPONENT(ScCharacterView, Component)
  SETTINGS((Ptr<UITypeSetting>, _levelUpAnim),  // gain, loss; plays whenever it is shown
           (Ptr<Label>, _changeBattelPowerText), (Ptr<Label>, _addBattelPowerText))
 public:
  void ActionBattlePower(const UserCharacterModel& characterModel, int oldBattlePower);
};

// The hero screen: the list of heroes, and one of them with its tabs and its liberation page.
class ScCharacterView_New final : public Component {
  COMPONENT(ScCharacterView_New, Component)
  SETTINGS((Ptr<CharacterTabViewLiberation>, _subView), (Ptr<Animator>, _uiAnimator),  // turns the pages
           (Ptr<RarityIconView>, _rarityIcon), (Ptr<Label>, _nameText), (Ptr<UIButton>, _prevBtn),
           (Ptr<UIButton>, _nextBtn), (Ptr<ToggleController>, _toggleController),
           (std::vector<Ptr<Object>>, _tabPages), (Ptr<BattleReadyMainCharacterView>, _mainCharacterView),
           (Ptr<BattleReadyCharacterListView>, _characterListView), (Ptr<Label>, _levelText),
           (Ptr<Label>, _maxLevelText), (Ptr<Button>, _levelUpBtn), (Ptr<UIBuyButton>, _levelUpBuyBtn),
           (Ptr<Object>, _lackNotice),                      // not even one level can be paid
           (float, _interval, 0.15f), (Ease, LevelUpEase),  // seconds for each level while it is held
           (Ptr<CharacterStatusView>, _characterStatusView), (Ptr<GradeStarIconView>, _gradeStarIcon),
           (Ptr<UIButton>, _liberationBtn),
           (Ptr<UITypeSetting>, _liberationTypeSetting),  // highest grade, can be paid, can't
           (Ptr<Object>, _levelupEffect),
           (Ptr<UITypeSetting>, _levelupTypeSetting),  // below the highest level, at it
           (Ptr<ScCharacterView>, _powerBadge), (Ptr<Object>, _loadingImage),
           (Ptr<TweenAnimation>, _cameraAnim), (Ptr<ScCharacterEquipmentView>, _characterEquipmentView),
           (Ptr<Toggle>, _lock), (Ptr<UIButton>, _resetButton), (Ptr<Button>, _helpButton))
 public:
  using HeroPtr = HeroScreens::HeroPtr;
  struct LevelUpWish {
    HeroPtr Hero;
    int Count = 0;
  };

  // No more come until FinishLevelUp.
  Subject<LevelUpWish> OnLevelUp;
  Stream<HeroPtr> OnClickCard() const { return _characterListView->OnClickCharacter(); }
  Stream<Unit> OnClickLeftBtn() const { return _prevBtn->OnClickEvent(); }
  Stream<Unit> OnClickRightBtn() const { return _nextBtn->OnClickEvent(); }
  Stream<Unit> OnClickLiberatoinBtn() const { return _liberationBtn->OnClickEvent(); }
  Stream<Unit> OnClickMoreBtn() const { return _characterStatusView->OnClickInfo(); }
  Stream<int> OnToggleChanged() const { return _toggleController->ChangeToggle; }
  const Ptr<UIButton>& btnPerformLiberation() const { return _subView->btnPerformLiberation; }

  // Null until one has been chosen.
  const HeroPtr& CurCharacterModel() const { return _data; }
  // Among those that the list's filter lets through; null for another.
  HeroPtr FindCharacterModel(int64_t uid) const { return _characterListView->FindCharacterModel(uid); }
  CharacterTab CurrentTab() const { return _currentTab; }
  // Revenant, Equipment or Skill.
  void SetCurrentTab(CharacterTab tab);

  // Fills the list. The team may be null.
  void Initialize(std::shared_ptr<UserDataModel> userDataModel, const Shared<UserTeamModel>& team,
                  HeroScreens::Heroes heroes);
  void ReturnToList(const Shared<UserTeamModel>& team, HeroScreens::Heroes heroes);
  // These show a hero as the account holds it now.
  Task<> CharacterSelected(int64_t uid);
  Task<> CharacterUpdate() { return InitializeView(_data->Uid, false); }
  // To the neighbour in the list; false where there is none.
  Task<bool> OnClickNextBtn(bool isNext);

  void OnLiberation(const LiberationModel& liberation);
  void LiberationToRevenant();
  void RefreshLiberationView(const LiberationModel& liberation) { _subView->RefreshUi(liberation).Forget(); }
  void SetLiberationButton(bool isActive, bool gradeUp);

  void ShowLock();

  Task<> CharacterLevelUp(HeroPtr characterModel, int oldBattlePower);
  // The wish has been dealt with, whether or not it was granted.
  void FinishLevelUp();
  // Waits for no more taps, and ends when what they have asked for has been dealt with.
  Task<> SettleLevelUp();

 protected:
  void OnCreated() override;

 private:
  void FillList(const Shared<UserTeamModel>& team, HeroScreens::Heroes heroes);
  Task<> InitializeView(int64_t uid, bool isSwap);

  // Forgets what has been counted, and shows the level and what the next one costs.
  void ResetLevelUp();
  void GetMaxBuyCount();
  // What so many levels cost together.
  UpgradeTable GetBuyCount(int buyCount) const;
  void SetLevelUpItems(int count);

  // Stops the count where it is. False where a press means nothing now.
  bool InterruptCount();
  void DropCount();
  void PressLevelUp();
  void ReleaseLevelUp(const PointerEvent& event);
  void SendLevelUp();

  HeroPtr _data;
  std::shared_ptr<UserDataModel> _userDataModel;
  CharacterTab _currentTab = CharacterTab::List;
  int _maxLevelCount = 0;  // levels that can be paid; 0 at the highest too
  int _buyCount = 0;       // levels counted so far
  Tween _countUp;
  ScopedSubscription _levelUpDelayCall;
  bool _isLevelUp = false;  // a wish is under way
  bool _isPressed = false;  // for the hero who is shown
};

}  // namespace Korvane
