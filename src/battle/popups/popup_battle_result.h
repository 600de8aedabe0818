#pragma once

#include "api/battle/battle_report.h"
#include "data/run/data_world.h"
#include "engine/anim/animator.h"
#include "framework/presentation/popup/popup_base.h"
#include "framework/presentation/widgets/ease_value_view.h"
#include "ui/buttons/ui_button.h"
#include "ui/figures/character_spine_view.h"
#include "ui/icons/reward_items_view.h"

namespace Korvane {

struct WorldClearMission;

// What recommended heroes and weapons add to the tower's points, in per cent.
struct DurirudeBonus {
  int Character = 0;
  int Weapon = 0;

  static DurirudeBonus OfBattle();
  std::vector<std::string> Texts() const;  // one for each that there is
};

// The points of a run through the tower.
class PopupBattleResultDurirudeView : public Component {
  COMPONENT(PopupBattleResultDurirudeView, Component)
  SETTINGS((Ptr<Label>, _point), (Ptr<Label>, _buySkillPoint), (Ptr<Label>, _hitPenaltyPoint),
           (Ptr<Object>, _bonusPlusObj),  // between two bonuses
           (std::vector<Ptr<Label>>, _bonusPoint, 2), (Ptr<Label>, _totalPoint))
 public:
  void Initialize();
};

// The result of a run. It comes in two pages: the first, PopupBattleResult_01, with the stars, the rewards
// and the account's progress; then this one, or PopupBattleResultWorldClearMission where the world has stars.
//
// ShowAsync ends when everything has been played; the streams tell what the player wants then, and ResultTask
// hides the page when it is closed.
class PopupBattleResult : public PopupBase {
  COMPONENT(PopupBattleResult, PopupBase)
  SETTINGS((Ptr<Animator>, _animator), (Ptr<UITypeSetting>, _isClear),  // cleared, failed
           (Ptr<UITypeSetting>, _bg),                                   // by mode
           (Ptr<Label>, _title), (Ptr<Label>, _soulLevelText), (Ptr<Label>, _textPlayTime),
           (Ptr<Label>, _rankText), (Ptr<Gauge>, _expGauge), (Ptr<EaseText>, _expText),
           (Ptr<Label>, _needExpText), (Ptr<RewardItemsView>, _rewardItemPrefab),
           (Ptr<PopupBattleResultDurirudeView>, _resultDurirude), (Ptr<UIBuyButton>, _restartButton),
           (Ptr<UIBuyButton>, _nextButton), (Ptr<Object>, _leftMainSpineRoot),
           (Ptr<Object>, _leftSubSpineRoot), (Ptr<Object>, _rightMainSpineRoot),
           (Ptr<Object>, _rightSubSpineRoot), (Ptr<Button>, _goGacha), (Ptr<Button>, _goLevelUp),
           (Ptr<Button>, _dataBtn), (Ptr<Object>, _soulRoot), (Ptr<Label>, _textDialog),
           (Ptr<Label>, _adviceText), (Ptr<Object>, _tutorialFocus))
  OPERATIONS(ChangeLeftSpine, ChangeRightSpine)
 public:
  using Reward = Api::Battle::ClearRoom::Reward;

  virtual Task<> ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill, Reward reward, bool isPractice,
                           bool playRankUp, bool isTutorial);
  Task<> ResultTask();
  bool IsClearGame() const { return _isClearGame; }

  Stream<Unit> OnClickRestart() const { return ClicksOf(ButtonOf(_restartButton)); }
  // Nothing else leads on from the first page, so that one can't do without the button.
  Stream<Unit> OnClickNext() const {
    return IsFirstPage() ? _nextButton->OnClickEvent() : ClicksOf(NextButton());
  }
  Stream<Unit> OnClickShop() const { return ClicksOf(_goGacha); }
  Stream<Unit> OnClickMate() const { return ClicksOf(_goLevelUp); }
  Stream<Unit> OnClickClose() const { return _closeButton->Clicks(); }
  const Row<WorldMaster>& World() const { return _dataWorld->Master; }
  Button* NextButton() const { return ButtonOf(_nextButton); }
  // It is there, but the game doesn't go on yet.
  bool IsNextButtonDisabled() const;
  // After the player has bought stamina.
  void UpdateRestartInfo();

  // The main hero, or the other one, says something else.
  void ChangeLeftSpine() { SetSpineAnimationAndDialog(true, false); }
  void ChangeRightSpine() { SetSpineAnimationAndDialog(false, false); }
  void SetSpineAnimationAndDialog(bool isLeft, bool isInitialSet);
  void Tutorial_Start();

 protected:
  void OnFrame() override;
  virtual Task<> SetAnimationAsync(bool isClear);
  // The first page neither has portraits nor goes on to other worlds.
  virtual bool IsFirstPage() const { return false; }
  Task<> ShowPortraitsAsync();
  // Of the main mode, once this one is cleared. Null after the last.
  Row<WorldMaster> NextFloor() const;
  // One of each for every mission.
  struct StarParts {
    const std::vector<Ptr<Object>>& Stars;
    const std::vector<Ptr<Label>>& Texts;
    const std::vector<Ptr<UITypeSetting>>& Looks;
  };
  // The stars that the player has, and among them those that are new.
  void ShowStars(const std::vector<WorldClearMission>& missions, const StarParts& parts);
  // After a defeat, by what the account has now.
  void ShowAdvice();

  bool _isClearGame = false;
  E_WorldType _worldType{};
  Shared<DataWorld> _dataWorld;

 private:
  void ShowTitle(const WorldMaster& world);
  void ChooseHeroes();
  void SpeakLine(const RevenantMaster& hero, bool isLeft, bool withVoice);
  void CountZedizevEntry(const WorldMaster& world);
  void ShowGloomriftButtons();
  void ShowRank(int level, int exp);
  void SetButtons();
  void SetGloomriftButtons(const WorldMaster& world);
  void SetLevelButtons(const WorldMaster& world);
  void OfferNext(const WorldMaster& priced, const std::string& captionKey);
  bool IsCleared(const WorldMaster& world) const;
  void SetItems(const Reward& reward, bool isPractice);
  Task<> RankUp(Reward reward);
  void HurryRankUp();
  Task<> UpdateGaugeAsync(int exp, float rate);

  std::array<Ptr<UICharacterSpineView>, 4> _spineViews;  // left main, left sub, right main, right sub
  std::array<Row<RevenantMaster>, 2> _heroes;            // of the portraits: main, sub
  float _gaugeSeconds = 0.7f;                            // for each level, and for what remains
  int _enableCount = 0;                                  // entries that are left today
  bool _isTutorial = false, _wasStrongEnough = false;
};

class PopupBattleResult_01 final : public PopupBattleResult {
  COMPONENT(PopupBattleResult_01, PopupBattleResult)
  SETTINGS((std::vector<Ptr<Object>>, _starObjects, 3), (std::vector<Ptr<Label>>, _missionDescTexts, 3),
           (std::vector<Ptr<UITypeSetting>>, _missionTypeSettings, 3))
 public:
  Task<> ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill, Reward reward, bool isPractice,
                   bool playRankUp, bool isTutorial) override;
  void TutorialOff();

 protected:
  Task<> SetAnimationAsync(bool isClear) override;
  bool IsFirstPage() const override { return true; }
};

}  // namespace Korvane
