#pragma once

#include "battle/hud/battle_buff_icon_view.h"
#include "battle/hud/battle_damage_text_manager.h"
#include "battle/hud/battle_notification_view.h"
#include "battle/hud/gauge_bar_base.h"
#include "battle/hud/get_skill_info_view.h"
#include "engine/anim/animator.h"
#include "engine/core/lifetime.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "framework/data/assets/row.h"
#include "framework/presentation/popup/popup_base.h"
#include "framework/presentation/widgets/pointer_streams.h"

namespace engine {
class TimelinePlayer;
}

namespace Korvane {

class BattleBossRoomStartView;
class BattleExperienceStartView;
class BattleLevelUpView;
class BattleManager;
class BattleWaveStepStartView;
class BattleWorldClearMissionStartView;
class ChargeSkillBar;
class CommonUIRootView;
class DataCharacterHero;
class DataStageRoomBattle;
class FloatingElementByUICamera;
class GaugeBarBoss;
class GaugeBarDash;
class GaugeBarEnemy;
class GoCharacterHero;
class HeroTagButtonsView;
class StageDurirudeGetPoint;
class StageDurirudeView;
class StageProcessView;
class StageSubWorldView;
class TouchControlView;
class UIAnimationEventBridge;
class UIBtnUtility;
struct DataWorldClearMission;
struct WorldMaster;

// The interface of a battle. It lasts as long as the room, and so does what is tied to it. It only shows what
// it is told, and reports what the player wants.
class BattleUI : public Component {
  COMPONENT(BattleUI, Component)
  SETTINGS((Ptr<engine::Canvas>, _canvas), (Ptr<Object>, _defaultUIRoot), (Ptr<Object>, _miscRoot),
           (Ptr<Animator>, _commonUIAnimator), (Ptr<UIAnimationEventBridge>, _UIAnimationEventBridge),
           (Ptr<CommonUIRootView>, _commonUI), (Ptr<TimelinePlayer>, _playableDirector),  // a boss appears
           (Ptr<engine::EventSystem>, _eventSystem), (Ptr<Tarsel::PopupRoot>, _popuproot),
           // Bars
           (Ptr<Object>, _ememyGaugeRoot), (Ptr<GaugeBarEnemy>, _enemyGaugePrefab),
           (Ptr<GaugeBarEnemy>, _enemyGaugeChampionPrefab), (Ptr<Object>, _enemyBossGaugeRoot),
           (Ptr<GaugeBarBoss>, _enemyBossGaugePrefab), (Ptr<GaugeBarBase>, _heroGaugePrefab),
           (Ptr<GaugeBarBase>, _objectGaugePrefab), (Ptr<ChargeSkillBar>, _chargeBarPrefab),
           (Ptr<GaugeBarDash>, _dashbarPrefab),
           // Views
           (Ptr<HeroTagButtonsView>, _heroTagView), (Ptr<BattleBuffIconView>, _buffIconView),
           (Ptr<Object>, _damageRoot), (Ptr<Korvane::GetSkillInfoView>, _getSkillInfoView),
           (Ptr<BattleNotificationView>, _deathCallView), (Ptr<Object>, _deathCallIcon),
           (Ptr<Object>, _deathCallIconEffect), (Ptr<TouchControlView>, _touchView),
           (std::vector<Ptr<EventTriggerHandler>>, _touchEventHandlers),  // where the stick can begin
           (Ptr<StageProcessView>, _stageProcessView), (Ptr<StageSubWorldView>, _stageSubWorldView),
           (Ptr<StageDurirudeView>, _stageDurirudeView), (Ptr<StageDurirudeGetPoint>, _durirudeGetPoint),
           (Ptr<Object>, _freeField),  // what nothing of the interface covers for long
           (Ptr<Object>, _roomChangeIn), (Ptr<Object>, _roomChangeOut),
           // Buttons and texts
           (Ptr<Button>, _pause), (Ptr<UIBtnUtility>, _btnAuto), (Ptr<Label>, _battleToastText),
           (Ptr<Object>, _vfx_First), (Ptr<Object>, _vfx_Seconds),
           // What opens a room
           (Ptr<BattleBossRoomStartView>, _battleBossRoomStartView),
           (Ptr<BattleWorldClearMissionStartView>, _battleWorldClearMissionView),
           (Ptr<BattleWaveStepStartView>, _battleWaveTitleView),
           (Ptr<BattleExperienceStartView>, _battleExperienceStartViewView),
           (Ptr<Object>, _cutinSpineEffectRoot), (Ptr<Object>, _captionRoot), (Ptr<Label>, _captionText),
           (std::vector<Ptr<Object>>, _caption_Water), (std::vector<Ptr<Object>>, _caption_Lightning),
           (std::vector<Ptr<Object>>, _caption_Fire), (Ptr<BattleLevelUpView>, _levelUpView),
           (Ptr<BattleLevelUpView>, _invasionLevelUpView),
           // Tutorial
           (AssetLink<AnimatorGraph>, _animatorControllerTutorial), (Ptr<Label>, _tutorialTitle),
           (Ptr<Label>, _tutorialDesc), (Ptr<Label>, _tutorialGoalTitle), (Ptr<Label>, _tutorialGoalCount),
           (Ptr<Label>, _tutorialGoalDesc), (Ptr<Object>, _chargeMask), (Ptr<Button>, _tutorialSkipButton),
           (Ptr<Object>, _tutorialBlocker))
 public:
  Subject<> OnPause;         // by the button or the back key
  Subject<> OnSkipTutorial;  // after the player has confirmed it

  // ── Parts that others use ──
  Object* CanvasRoot() const { return &_canvas->Host(); }
  Ptr<Object> FreeField() const { return _freeField; }
  Ptr<Tarsel::PopupRoot> PopupRoot() const { return _popuproot; }
  Ptr<HeroTagButtonsView> TagButtonView() const { return _heroTagView; }
  Ptr<BattleBuffIconView> BuffIconView() const { return _buffIconView; }
  Ptr<Korvane::GetSkillInfoView> GetSkillInfoView() const { return _getSkillInfoView; }
  Ptr<BattleNotificationView> Notification() const { return _deathCallView; }
  Ptr<Object> DeathCallIcon() const { return _deathCallIcon; }
  Ptr<TouchControlView> TouchView() const { return _touchView; }
  const std::vector<Ptr<EventTriggerHandler>>& TouchEventHandlers() const { return _touchEventHandlers; }
  Ptr<Button> Pause() const { return _pause; }
  Ptr<UIBtnUtility> BtnAuto() const { return _btnAuto; }
  std::shared_ptr<BattleDamageTextManager> DamageTextManager;

  // Sets the interface up for the room. Bars, numbers and icons work once the task has ended.
  Task<> InitializeAsync(LifePtr<BattleManager> battleManager);
  void RefreshAutoBattle(bool isOn);

  // ── Bars; an enemy's goes back when he dies ──
  GaugeBarBase* SpawnEnemyHp(GoCharacterBase& character);
  // All bosses of a room share one bar.
  GaugeBarBase* SpawnBossHp(GoCharacterBase& character);
  GaugeBarBase* SpawnHeroHp(GoCharacterBase& character);
  // The bar of a thing that can be broken, floating at `head`. It looks the same with a shield.
  GaugeBarBase* SpawnBoxHp(Object& head, bool isShield);
  ChargeSkillBar* SpawnChargeBar(GoCharacterHero& hero);
  GaugeBarDash* SpawnDashBar(GoCharacterHero& hero);
  void ReturnHpBar(GaugeBarBase& bar);

  // ── All that stands at the edges ──
  Task<> ShowCommonUIAsync();
  Task<> HideCommonUIAsync();
  Task<> ToggleCommonUI(bool on, float duration);
  // The player leaves the room; he enters it.
  void SceneOutAnimation();
  void SceneInAnimation();

  // ── Messages ──
  void SetBattleToastText(std::string text);
  void ProcessBattleToastMessage(std::string key);
  Task<> ShowDurirudeGetPointAsync(int point);
  // Relics of that grade are offered: 2 or 3. Others end the effect.
  void SetGradeUpRelic(int gradeUp);

  // ── What opens a room ──
  // 1 a countdown, 2 that and the goal, 3 the goal, 4 a boss, 5 a boss and the goal. Input is free
  // afterwards.
  Task<> ProcessStartSequenceAsync(int startType);
  Task<> PlayBossRoomStartEffect(std::string name, E_ElementType elementType, bool isLastBoss,
                                 bool showToastGoal, float posZ);
  void InitializeBossRoomStartView(std::string name, E_ElementType elementType, bool isLastBoss);
  Task<> ProcessStartBossSequence(float posZ);
  Task<> ShowWaveInfoAsync(int waveCount, int enemyCount);
  Task<> ShowWaveBossInfoAsync(std::string name, E_ElementType elementType, bool isLastBoss);
  Task<> PlayWorldClearMissionStartEffect(Row<WorldMaster> master,
                                          std::shared_ptr<DataWorldClearMission> data,
                                          bool isWorldClearMissionAvailable);
  // Ends after the player has started the trial.
  Task<> PlayBattleExperienceStartEffect(Row<WorldMaster> master);
  void UpdateConditionTitle(const DataStageRoomBattle& room, BattleManager& battleManager);
  void SetCondition(float time, std::string text);
  void TriggerTimeLimitAnimation();
  void ShowDungeonInfoPanel();
  void ShowCutInControlCharacter();
  Task<> ShowCutIn(Shared<DataCharacterHero> hero);

  // ── Soul levels: of ordinary rooms, and of the invasion event ──
  void InitializeLevelUpView(BattleManager& battleManager);
  Task<> ShowLevelUpViewAsync();
  Task<> HideLevelUpViewAsync();
  void ShowExpProgress(float currentRate, int levelUpCount);
  void InitializeInvasionLevelUpView(BattleManager& battleManager);
  Task<> ShowInvasionLevelUpViewAsync();
  Task<> HideInvasionLevelUpViewAsync();
  void ShowInvasionExpProgress(float currentRate, int levelUpCount);
  void UpdateInvasionStepDescription(std::string description);
  void UpdateInvasionTimer(std::string timerText);

  // ── Tutorial ──
  void SetTutorialUI();
  void ShowTutorialSkipButton();
  void HideTutorialSkipButton();
  void InitializeTutorialInfoView(std::string titleKey, std::string descriptionKey,
                                  std::string goalDescriptionKey, bool ShowCount);
  void UpdateTutorialInfoView(int currentCount, int maxCount);
  void SetAnimatorTutorialType(int tutorialType);
  void SetAnimatorTutorialEvent();
  void SetTutorialBlocker(bool enable);

 protected:
  void OnCreated() override;

 private:
  template <class Bar>
  Bar& RentBar(const Ptr<Bar>& original, Object* root);
  template <class Bar, class Fill>
  Bar* ShowBar(const Ptr<Bar>& original, const Ptr<Object>& root, Fill fill);
  void ShowStageViews(BattleManager& battleManager);
  void ShowSubWorldView(BattleManager& battleManager);
  void KeepDragsFromClicking();
  void WatchAutoBattle(BattleManager& battleManager);
  Task<> CheckEventSystem();
  void PlayAnimationSound(const std::string& eventName);
  void InitializeLevelUpView(BattleLevelUpView& view, BattleManager& battleManager);
  Task<> AskSkipTutorial();

  std::unique_ptr<SimplePool> _pool;  // of bars
  std::shared_ptr<FloatingElementByUICamera> _chargeMaskFollow;
};

}  // namespace Korvane
