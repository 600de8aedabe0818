/*
 * Runs the interface of a battle room. InitializeAsync fits the stage views to the world and the
 * current room, prepares icons and damage numbers, and then connects touch areas, animation sounds
 * and the auto battle button. The Spawn methods for bars all go through ShowBar, which rents the
 * bar or makes a new one depending on its type, fills it and switches it on. The ordinary and the
 * invasion level view are two objects of one class, reached through short forwarding methods.
 */
#include "battle/hud/battle_ui.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/driver/scene_param.h"
#include "battle/hud/battle_level_up_view.h"
#include "battle/hud/gauge_bar_enemy.h"
#include "battle/hud/hero_gauge_bars.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/hud/stage_info_views.h"
#include "battle/hud/start_banners.h"
#include "battle/input/touch_control_view.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/presenter/common_ui_root_view.h"
#include "common/presenter/taps.h"
#include "core/effects/wait_for_animator_transition.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "engine/timeline/timeline_player.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/layout_group.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/upward.h"
#include "ui/buttons/ui_btn_utility.h"
#include "ui/kit/parts.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(BattleUI);

void BattleUI::OnCreated() {
  OnTap(_pause, this, [this] { OnPause.Publish(); });
}

Task<> BattleUI::InitializeAsync(LifePtr<BattleManager> battleManager) {
  ShowStageViews(*battleManager);
  DamageTextManager = std::make_shared<BattleDamageTextManager>(_damageRoot.Get());
  for (auto& change : {_roomChangeIn, _roomChangeOut}) Ui::Hide(change);
  if (_buffIconView) co_await _buffIconView->InitializeAsync();
  co_await DamageTextManager->InitializeAsync();
  KeepDragsFromClicking();
  if (_UIAnimationEventBridge)
    _UIAnimationEventBridge->OnEvent()
        .Subscribe([this](const std::string& name) { PlayAnimationSound(name); })
        .AddTo(*this);
  WatchAutoBattle(*battleManager);
  InputBlockController::ForceRelease();
  CheckEventSystem().Forget();
}

void BattleUI::PlayAnimationSound(const std::string& eventName) {
  // The names come from events in the animation; those not listed here make no sound.
  if (eventName == "CountDown") PlaySoundEffect("SE_UI_TimeCount");
  if (eventName == "Start") PlaySoundEffect("SE_UI_TimeCount_Start");
}

void BattleUI::ShowStageViews(BattleManager& battleManager) {
  auto& map = *battleManager.DataMap;
  auto& layouts = battleManager.SceneParam()->RoomLayoutPackets;
  // Either count is enough: with one layout or one room there is no way to show, and the progress
  // view stays hidden.
  bool isSingleRoom = layouts.size() == 1 || map.Rooms().size() == 1;
  Ui::Show(_stageProcessView, !isSingleRoom);
  if (!isSingleRoom && _stageProcessView)
    _stageProcessView->Initialize(*battleManager.DataWorld, RoomWay::Of(map, layouts));

  // Null when the current room is not a battle, which the cases below test before they use it.
  auto* room = dynamic_cast<DataStageRoomBattle*>(map.CurrentRoom.get());
  switch (battleManager.DataWorld->WorldType) {
    case E_WorldType::Durirude:
      _stageDurirudeView->Initialize(battleManager.Point(), map.CurrentRoom->IsBattleRoom());
      // Stays hidden until ShowDurirudeGetPointAsync has points to show.
      Ui::Hide(_durirudeGetPoint);
      break;
    case E_WorldType::Storehouse:
      if (room) ShowSubWorldView(battleManager);
      break;
    case E_WorldType::Tutorial:
      if (_pause) _pause->SetEnabled(false);
      Ui::Hide(_pause);
      break;
    case E_WorldType::Gloomrift:
    case E_WorldType::Zedizev:
      if (room && room->ClearConditionType != E_BattleClearConditionType::Default)
        ShowSubWorldView(battleManager);
      break;
    default:
      break;
  }
}

void BattleUI::ShowSubWorldView(BattleManager& battleManager) {
  // Casting to a reference throws if the room is no battle, so callers check that first.
  auto& room = dynamic_cast<DataStageRoomBattle&>(*battleManager.DataMap->CurrentRoom);
  SetBattleToastText(battleManager.GetTargetInfo().Title);
  Ui::Show(_stageSubWorldView);
  // The view learns only whether there is a time limit: a Timeout of 60 passes true, 0 passes
  // false.
  if (_stageSubWorldView) _stageSubWorldView->Initialize(room.Master->Timeout > 0);
  UpdateConditionTitle(room, battleManager);
}

void BattleUI::KeepDragsFromClicking() {
  for (auto& area : _touchEventHandlers) {
    // A button on the touch area is off from the drag to its end, so that moving the stick does
    // not count as a click. Areas without a button need none of this.
    Ptr<Button> button = area->Get<Button>();
    if (!button) continue;
    area->OnEventDrag().Subscribe([button] { button->SetEnabled(false); }).AddTo(*this);
    area->OnEventDragEnd().Subscribe([button] { button->SetEnabled(true); }).AddTo(*this);
  }
}

void BattleUI::WatchAutoBattle(BattleManager& battleManager) {
  // Shows the saved option first, as a room without an AutoBattleMgr gets no further than the next
  // line.
  RefreshAutoBattle(OptionSaveData::Instance().IsAutoBattle);
  if (!battleManager.AutoBattleMgr) return;
  // The tap only toggles. The button's look follows isOn below, so a change made elsewhere shows
  // as well.
  OnTap(_btnAuto, this, [autoBattle = battleManager.AutoBattleMgr] { autoBattle->Toggle(); });
  battleManager.AutoBattleMgr->isOn.Subscribe([this](bool isOn) { RefreshAutoBattle(isOn); }).AddTo(*this);
}

void BattleUI::RefreshAutoBattle(bool isOn) {
  if (_btnAuto) Ui::Look(_btnAuto->selectType, isOn ? 1 : 0);
}

Task<> BattleUI::CheckEventSystem() {
  // Looks a frame later, when the objects of the scene have had time to start. An event system
  // that is off by then is switched on and made current, as the interface needs one for its input.
  co_await NextFrame();
  if (!_eventSystem || _eventSystem->Enabled()) co_return;
  _eventSystem->SetEnabled(true);
  _eventSystem->MakeCurrent();
}

// ── Bars ──

template <class Bar>
Bar& BattleUI::RentBar(const Ptr<Bar>& original, Object* root) {
  // Not made with this object: the scene before would take it along.
  if (!_pool) _pool = std::make_unique<SimplePool>("BattleUIPool", false);
  // A used bar can come with the parent, place and scale of its last use, so all three are set
  // anew.
  auto& object = *_pool->Rent(original->Host());
  object.SetParent(root, false);
  object.SetLocalPosition({0, 0, 0});
  object.SetLocalScale(1);
  return object.template Need<Bar>();
}

// Null where the layouts lack it or a part of it: the fight goes on without.
template <class Bar, class Fill>
Bar* BattleUI::ShowBar(const Ptr<Bar>& original, const Ptr<Object>& root, Fill fill) {
  // A MissingObject thrown while the bar is made or filled ends here as a log entry and null, so
  // whoever calls a Spawn method must be ready for null.
  try {
    // Types derived from GaugeBarBase come from the pool and go back through ReturnHpBar. Others
    // are plain copies and must not be given to it.
    auto& bar = [&]() -> Bar& {
      if constexpr (std::derived_from<Bar, GaugeBarBase>) return RentBar(original, root.Get());
      return Instantiate(*original, root.Get());  // a hero's own, for the whole room
    }();
    // Filled before it is switched on, so that a rented bar doesn't appear with the values of its
    // last owner.
    fill(bar);
    bar.Host().SetActive(true);
    return &bar;
  } catch (const MissingObject& error) {
    LogError("A bar can't be shown: {}", error.what());
    return nullptr;
  }
}

GaugeBarBase* BattleUI::SpawnEnemyHp(GoCharacterBase& character) {
  // Accepts enemies only: for another character the cast throws, and it does so outside the catch
  // in ShowBar.
  auto& enemy = *dynamic_cast<GoCharacterEnemy&>(character).DataEnemy();
  // A reinforced enemy gets the champion bar whatever his grade, and so does one of grade Boss.
  bool isStrong = enemy.IsReinforce || enemy.Grade == E_EnemyGrade::Boss;
  return ShowBar(isStrong ? _enemyGaugeChampionPrefab : _enemyGaugePrefab, _ememyGaugeRoot, [&](auto& bar) {
    bar.Host().SetSiblingIndex(0);  // under the heroes' bars
    bar.Initialize(character, false);
  });
}

GaugeBarBase* BattleUI::SpawnBossHp(GoCharacterBase& character) {
  // While a boss bar is active, the next boss gets that same bar, without a new Initialize here.
  // Inactive bars don't count, so after the shared bar has been switched off the next call shows a
  // fresh one.
  for (auto& child : _enemyBossGaugeRoot->Children())
    if (auto* bar = child->ActiveSelf() ? child->Get<GaugeBarBoss>() : nullptr) return bar;
  return ShowBar(_enemyBossGaugePrefab, _enemyBossGaugeRoot, [&](auto& bar) {
    bar.Initialize(character, true);
    LayoutGroup::Mark(bar.Host());  // one that is used again has lost its place
  });
}

GaugeBarBase* BattleUI::SpawnHeroHp(GoCharacterBase& character) {
  return ShowBar(_heroGaugePrefab, _ememyGaugeRoot, [&](auto& bar) { bar.Initialize(character, false); });
}

GaugeBarBase* BattleUI::SpawnBoxHp(Object& head, bool) {
  return ShowBar(_objectGaugePrefab, _ememyGaugeRoot, [&](auto& bar) { bar.HpGaugeBar()->Initialize(head); });
}

ChargeSkillBar* BattleUI::SpawnChargeBar(GoCharacterHero& hero) {
  return ShowBar(_chargeBarPrefab, _ememyGaugeRoot, [&](auto& bar) { bar.Initialize(hero); });
}

GaugeBarDash* BattleUI::SpawnDashBar(GoCharacterHero& hero) {
  return ShowBar(_dashbarPrefab, _ememyGaugeRoot, [&](auto& bar) { bar.Initialize(hero); });
}

// The pool is made by the first RentBar, so only a bar that was rented may come here.
void BattleUI::ReturnHpBar(GaugeBarBase& bar) { _pool->Return(bar.Host()); }

// ── All that stands at the edges ──

Task<> BattleUI::ShowCommonUIAsync() {
  // The two flags are kept opposite. HideCommonUIAsync reads "Disappear" again after its wait, and
  // finding it false tells it that this method has run meanwhile.
  _commonUIAnimator->SetBool("Disappear", false);
  _commonUIAnimator->SetBool("Appear", true);
  Ui::Show(_miscRoot);
  co_await WaitForAnimatorTransition(_commonUIAnimator, 0, true, "Appear");
}

Task<> BattleUI::HideCommonUIAsync() {
  _commonUIAnimator->SetBool("Appear", false);
  _commonUIAnimator->SetBool("Disappear", true);
  co_await WaitForAnimatorTransition(_commonUIAnimator, 0, true, "Disappear");
  // Unless it has been shown again meanwhile, or the battle is gone.
  if (_commonUIAnimator && _commonUIAnimator->GetBool("Disappear")) Ui::Hide(_miscRoot);
}

Task<> BattleUI::ToggleCommonUI(bool on, float duration) {
  // The effect goes before the fade out and returns after the fade in, so it does not stand alone
  // over a faded interface.
  if (!on) Ui::Hide(_deathCallIconEffect);
  float alpha = on ? 1 : 0;
  auto fade = [&](Object& root) {
    auto& group = root.GetOrAdd<CanvasGroup>();
    // An earlier fade of the same group would go on changing alpha against the new one.
    Tween::KillAll(group);
    return Tween::To(group, &CanvasGroup::alpha, alpha, duration);
  };
  // Both fades start together and last equally long, so waiting for the second covers the first.
  fade(*_miscRoot);
  co_await fade(*_defaultUIRoot);
  if (on) Ui::Show(_deathCallIconEffect);
}

void BattleUI::SceneOutAnimation() {
  if (_commonUIAnimator) _commonUIAnimator->SetTrigger("SceneOut");
}

void BattleUI::SceneInAnimation() {
  if (_commonUIAnimator) _commonUIAnimator->SetTrigger("SceneIn");
}

// ── Messages ──

void BattleUI::SetBattleToastText(std::string text) { Ui::Text(_battleToastText, std::move(text)); }

void BattleUI::ProcessBattleToastMessage(std::string key) {
  // Takes a key, unlike SetBattleToastText, which takes the finished text. The text is set before
  // the trigger, so the toast does not open with the old one.
  SetBattleToastText(Localize::Get(key));
  _commonUIAnimator->SetTrigger("Toast");
}

Task<> BattleUI::ShowDurirudeGetPointAsync(int point) {
  if (!_durirudeGetPoint) co_return;
  _durirudeGetPoint->Host().SetActive(true);
  co_await _durirudeGetPoint->PlayAsync(point);
}

void BattleUI::SetGradeUpRelic(int gradeUp) {
  // For 3, both effects are hidden and only _vfx_Seconds comes back; for 1, both stay hidden and
  // no sound plays.
  for (auto& [effect, grade] : {std::pair(_vfx_First, 2), std::pair(_vfx_Seconds, 3)}) {
    Ui::Hide(effect);  // the same one again plays again
    Ui::Show(effect, gradeUp == grade);
  }
  if (gradeUp == 2 || gradeUp == 3) PlaySoundEffect("SE_UI_Slot_Fever");
}

// ── Soul levels ──

void BattleUI::InitializeLevelUpView(BattleLevelUpView& view, BattleManager& battleManager) {
  // Copies the level, maximum and rate of this moment. It also empties the view's queue, so call
  // it before gains are reported, or they are lost.
  view.Initialize(battleManager.GetCurrentLevel(), battleManager.GetMaxLevel(),
                  battleManager.GetCurrentExpRate(battleManager.Soul()));
}

void BattleUI::InitializeLevelUpView(BattleManager& battleManager) {
  InitializeLevelUpView(*_levelUpView, battleManager);
}
Task<> BattleUI::ShowLevelUpViewAsync() { return _levelUpView->ShowAsync(); }
Task<> BattleUI::HideLevelUpViewAsync() { return _levelUpView->HideAsync(); }
// Returns at once, as the gain is only queued. One reported before the view is shown waits until
// then; the task of HideLevelUpViewAsync covers all that are queued.
void BattleUI::ShowExpProgress(float currentRate, int levelUpCount) {
  _levelUpView->ShowExpProgress(currentRate, levelUpCount);
}

void BattleUI::InitializeInvasionLevelUpView(BattleManager& battleManager) {
  InitializeLevelUpView(*_invasionLevelUpView, battleManager);
}
// The invasion view has its own level and queue, so its gains don't move the ordinary one.
Task<> BattleUI::ShowInvasionLevelUpViewAsync() { return _invasionLevelUpView->ShowAsync(); }
Task<> BattleUI::HideInvasionLevelUpViewAsync() { return _invasionLevelUpView->HideAsync(); }
void BattleUI::ShowInvasionExpProgress(float currentRate, int levelUpCount) {
  _invasionLevelUpView->ShowExpProgress(currentRate, levelUpCount);
}
// Initialize hides the description, so set it after InitializeInvasionLevelUpView; this call makes
// it visible again.
void BattleUI::UpdateInvasionStepDescription(std::string description) {
  _invasionLevelUpView->UpdateStepDescription(std::move(description));
}
// The text arrives ready to show: the view neither counts nor formats the time, so each change
// needs another call.
void BattleUI::UpdateInvasionTimer(std::string timerText) {
  _invasionLevelUpView->UpdateTimer(std::move(timerText));
}

}  // namespace Korvane
