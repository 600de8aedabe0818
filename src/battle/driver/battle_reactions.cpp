/*
 * Runs what interrupts the fight: pausing, giving up, skipping the tutorial, tagging the partner
 * in, and the death of the controlled hero. The steps are coroutines that share state flags, such
 * as _hasLeft, _isSwapping and IsGameOver, and check them before they start and again after waits.
 * A tag goes from the swap through the hero's entry and his tag skill to the end of his
 * protection. A death leads to a revive, to an automatic tag that takes the same path, or to the
 * game over. Guards made with Finally undo temporary state on every way out, and leave the
 * battle's objects alone once its life is over.
 */
#include "api/battle/battle_endpoints.h"
#include "api/mission/mission_endpoints.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/driver/timeline_controller.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/input/hero_controller.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/popups/next_run.h"
#include "battle/popups/popup_pause.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_apply_revive.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/localization/localize.h"
#include "common/navigation/open_popup.h"
#include "common/pools/simple_pool.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "core/analytics/analytics.h"
#include "core/app.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "data/run/data_world.h"
#include "master/config_masters.h"
#include "master/story_masters.h"
#include "ui/kit/messages.h"
#include "userdata/account/user_data_model.h"
#include "userdata/option/option_save_data.h"
#include "userdata/state/game_data_manager.h"

// What the player does beside fighting, and what befalls the heroes.
namespace Korvane {

// ── Pausing ──

Task<> BattleManager::PauseAsync() {
  if (IsInTransition || IsGameOver || _isPaused || _hasResult || _hasLeft) co_return;
  if (BaseRequest::IsAwaitingReply()) co_return;  // who left now would leave a room that may be won or not
  static const std::string key = "BattleManager";
  // The same key sets and restores the scale, so scales set under other keys aren't touched.
  TimeScale->SetGlobalTimeScale(key, 0);
  Controller->Stop();
  SoundManager::Instance().StopSe();
  OnPause.Publish();
  _isPaused = true;
  // Runs when the coroutine ends by any way, including an exception, and only after GiveUpAsync
  // has finished, so the game stands still while the server is told. If the battle's life is over,
  // only the flag is reset.
  auto resume = Finally([this] {
    _isPaused = false;
    if (Life().IsOver()) return;
    TimeScale->RestoreGlobalTimeScale(key);
    // Who gave up gets the time scale back, but neither control nor the resume event.
    if (_gaveUp) return;
    Controller->Start();
    OnResume.Publish();
  });

  bool wantsToLeave = co_await (IsWorldClearMissionAvailable() ? OpenPopupAsync<PopupPauseWorldClearMission>()
                                                               : OpenPopupAsync<PopupPause>());
  auto question = IsWorld(E_WorldType::Durirude) ? "UI_BATTLE_TXT_DURIRUDE_EXIT_WARNING"
                                                 : "SYSTEM_POPUP_BATTLE_EXIT_CONFIRM";
  // A no to the question doesn't reopen the popup: the pause ends and the fight goes on.
  if (wantsToLeave && co_await Ui::AskAsync(question)) co_await GiveUpAsync();
}

Task<> BattleManager::GiveUpAsync() {
  // Set before anything else, so that a hero's death from here on is ignored by OnHeroDeath and
  // the pause's guard doesn't give control back.
  _gaveUp = true;
  App::Popup->CloseAllPopup();
  StopCounting();
  // Set before the request, because tags and pauses check it and waiting tag skills end on it.
  _hasLeft = true;
  if (IsWorld(E_WorldType::Storehouse) || IsWorld(E_WorldType::Zedizev))
    if (auto user = UserDataUseCase().GetModel()) GameRedDotManager::Instance().UpdateBattleContents(*user);
  if (!IsOfflineMode()) {
    auto forget = Finally([] { BattleBreakUseCase::Delete(); });  // also where the server isn't reached
    // Who is called away meanwhile has left already: he is neither asked to repeat it nor led on.
    co_await RunCalls::InsistAsync(
        [life = Life()] { return life.Wait(Api::Battle::GiveUp::Request().ConnectAsync()); });
  }
  // The guard above has gone out of scope by now, so the break record is deleted before the battle
  // is left.
  LeaveBattle();
}

Task<> BattleManager::SkipTutorialAsync() {
  std::vector<int> lessons;
  // Optional lessons aren't reported as done.
  for (auto& row : TutorialMaster::GetList())
    if (!row->IsOptional) lessons.push_back(row->Id);
  // Brings the button back if the request fails or throws. Once _hasLeft is set, it stays away.
  auto anotherTry = Finally([this] {
    if (!_hasLeft && UI) UI->ShowTutorialSkipButton();
  });
  auto reply = co_await Api::Mission::UpdateTutorialStatus::Request{.TutorialIds = lessons}.ConnectAsync();
  if (!reply) co_return;
  // The local list changes only after the server has accepted it, so a failed request leaves both
  // as they were.
  GameDataManager::Instance().TutorialIds = lessons;
  // Must come before EndBattleAsync, or the guard would show the skip button again on the way out.
  _hasLeft = true;
  co_await EndBattleAsync(_sceneParam->ReturnScene, 0);
  AppsFlyerEventLogger::EventOccured(BattleTutorialEndAFEvt());
}

// ── Tagging ──

bool BattleManager::IsTagReady() const { return PlayerManager->TagPartner()->StatusHero->IsTagSkillReady(); }

// The cooltime is that of the hero who would come in, not of the one under control.
float BattleManager::PassedTagCooltime() const {
  return PlayerManager->TagPartner()->StatusHero->CurrentTagCooltime();
}

// A tap too early gets a sound, while a tap during a running tag skill is silently dropped. The
// given hero only decides whether the tap counts; the swap itself picks its partner through the
// party.
void BattleManager::OnTagButton(const HeroPtr& hero) {
  if (!hero || hero->IsDie() || (!IsGameStarted && !IsTutorial()) || PlayerManager->IsTagLocked()) return;
  if (!IsTagReady())
    SoundExtension::Play(E_Se::Tag_Notready);
  else if (!IsPlayingTagSkillAnimation)
    SwapCharacterAsync(false).Forget();
}

void BattleManager::OnDoubleTap() {
  auto tags = UI->TagButtonView();
  // Checked before the partner's cooltime is put to use, and again by SwapCharacterAsync, since a
  // tag can also come from elsewhere.
  if (!tags || IsPlayerNotAvailableForSwap() || !IsTagReady() || PlayerManager->IsTagLocked() ||
      IsPlayingTagSkillAnimation)
    return;
  if (!tags->IsLocked && OptionSaveData::Instance().IsDoubleTab) tags->InvokeClick();
}

// True means that no tag may start.
bool BattleManager::IsPlayerNotAvailableForSwap() const {
  if (IsGameOver || _isSwapping || _hasResult || _hasLeft || (IsInTransition && !IsTutorial())) return true;
  // A dead hero blocks the tag only while a revive may still come, or in the tutorial. Otherwise
  // he can be swapped out, which is what TryAutoTag relies on.
  return ControlHero()->IsDie() && (PlayerManager->IsReviveAvailable() || IsTutorial());
}

Task<> BattleManager::SwapCharacterAsync(bool) {
  if (IsPlayerNotAvailableForSwap()) co_return;
  CharacterVoiceManager::Instance().PlayAsync("Execute_Tag").Forget();
  // The three flags rise together but don't fall together: IsInTagTransition ends when the new
  // hero is in place, the other two only after his tag skill.
  _isSwapping = IsPlayingTagSkillAnimation = IsInTagTransition = true;
  // Slows enemies and neutrals to a tenth, while the player's team keeps its speed. The keys are
  // kept so that just these two entries are removed.
  std::array slowKeys{TimeScale->SetTimeScale(E_Team::Enemy, 0.1f),
                      TimeScale->SetTimeScale(E_Team::Neutral, 0.1f)};
  auto end = Finally([this, slowKeys] {
    _isSwapping = IsPlayingTagSkillAnimation = IsInTagTransition = false;
    if (Life().IsOver()) return;
    for (int key : slowKeys) TimeScale->RemoveTimeScale(key);
  });
  // Fetched before the swap, since BringInAsync needs the leaving hero as well. Both can be the
  // same one if there is no partner.
  HeroPtr outgoing = ControlHero();
  outgoing->ControlOff();
  HeroPtr incoming = co_await PlayerManager->SwapCharacterAsync();
  auto shield = co_await BringInAsync(outgoing, incoming);
  IsInTagTransition = false;
  co_await PlayTagSkillAsync(incoming);

  EndTagInvincibility(incoming, shield).Forget();
  // Ends the slow motion and the flags now. Left to the end of the scope, they would last through
  // the half second below.
  end.Dispose();
  incoming->IsTagged = true;
  // The other one may have died in the air, just before the room's last enemy, and have left before he was down.
  if (!IsGameOver && !incoming->IsDie()) ClearIfReserved().Forget();
  co_await WaitInBattle(0.5f);
  // The controlled hero is read anew, as another tag may have started during the wait.
  Camera->Follow(ControlHero()->Host(), false);
}

// Returns the shield that the hero comes with.
Task<Ptr<Object>> BattleManager::BringInAsync(HeroPtr outgoing, HeroPtr incoming) {
  PetManager->SetMaster(*incoming);
  // All heroes are protected, the leaving one too. EndTagInvincibility takes the protection back
  // from the same party.
  for (auto& hero : PlayerManager->Heroes()) hero->ProtectByTag();
  if (outgoing->IsFreeze()) outgoing->SetFreeze(false, false);
  // The hero who steps in for himself already has his effects and mustn't be handed them again.
  if (incoming != outgoing)
    incoming->TimeEffect()->ApplyTransferData(outgoing->TimeEffect()->GetTransferData(), true);
  incoming->EnableOutlineEffect("Outline_Player_TagInvincible");
  auto shield = co_await Life().Wait(BattleUtil::CreateEffectAsync(
      "Common/Buff/vfx_buff_Invincible_02", incoming->GetPosition(E_CharacterPosition::Center), 0,
      incoming->CharacterModeling));
  // The effect may be missing; the tag goes on without it, and EndTagInvincibility checks for that
  // too.
  if (shield) {
    shield->SetRotation({1, 0, 0, 0});
    shield->SetLocalScale(1);
  }
  incoming->StopFollowAI();
  incoming->Animation()->Idle();
  // Published before the tag skill starts, so listeners hear of the swap even if the skill is cut
  // short.
  OnSwapCharacter.Publish(incoming);
  EnemyManager->SetAiTarget(incoming.Get());
  // He can't be steered before his tag skill. Outside a fight, StartTagSkill gives the control
  // back.
  incoming->ControlOff();
  incoming->Stop();
  incoming->CollisionActivate();
  co_return shield;
}

Task<> BattleManager::PlayTagSkillAsync(HeroPtr incoming) {
  SoundExtension::Play(E_Se::Tag_Act);
  incoming->SetTarget(incoming->FindTarget());
  CharacterVoiceManager::Instance().PlayAsync("Execute_TagSkill").Forget();
  // The battle timers stand still for as long as the interface is hidden.
  auto showInterface = [this](bool show) {
    _pauseTimers = !show;
    (show ? UI->ShowCommonUIAsync() : UI->HideCommonUIAsync()).Forget();
    EnemyManager->ActivateIndicators(show);
  };
  {
    showInterface(false);
    // The block ends before the wait for the skill's end, so the interface returns as soon as the
    // timeline is over and the skill has begun.
    auto shown = Finally([&] {
      if (!Life().IsOver()) showInterface(true);
    });
    // Cleared before the timeline, whose signals may already start the skill or even see it end.
    // The check after the timeline reads the flag to avoid starting it twice.
    incoming->IsTagSkillEnd = false;
    if (TimelineController)
      co_await Life().Wait(TimelineController->PlayTimelineAsync("CharacterSwapWithSkill"));
    // Without a timeline, or its signals, his partner would stay, and the tag never end.
    if (!_hasLeft && SubHero() && !SubHero()->IsTaggedOut) HidePartnerCharacter();
    if (!_hasLeft && !incoming->IsDie() && !incoming->IsTagSkillEnd && !incoming->IsPlayingTagSkill())
      StartTagSkill();
  }
  // Each of these ends the wait, because a hero who dies or a fight that stops may never report
  // the end of the skill.
  co_await Life().Until([this, incoming] {
    return _hasLeft || incoming->IsTagSkillEnd || incoming->IsDie() || !IsBattleMode();
  });
  // Unwinds SwapCharacterAsync as well: its guard runs, and the steps after the skill are skipped.
  if (_hasLeft) throw Cancelled();
  // The skill may have killed the target chosen before it.
  incoming->SetTarget(incoming->FindTarget());
}

Task<> BattleManager::EndTagInvincibility(HeroPtr hero, Ptr<Object> shield) {
  int milliseconds = GlobalConfigMaster::GetInt(E_GlobalConfig::TagSkillInvincibilityTimeCommon, 1500);
  std::vector<std::pair<HeroPtr, int>> protections;
  // The numbers are noted before the wait, so that each hero is told which protection runs out,
  // not whichever he has by then.
  for (auto& each : PlayerManager->Heroes()) protections.emplace_back(each, each->TagProtection());
  // Milliseconds become seconds: 1500 gives 1.5.
  co_await WaitInBattle(static_cast<float>(milliseconds) / 1000);
  for (auto& [each, number] : protections)
    if (each) each->EndTagProtection(number);
  if (shield) EffectPool->Return(*shield);
  // Who was tagged in again meanwhile, for want of a partner, shines on.
  if (hero && (hero != ControlHero() || !hero->TagProtection())) hero->DisableOutlineEffect();
}

void BattleManager::StartTagSkill() {
  // Where no signal has shown him: a hidden body plays nothing.
  if (ControlHero()->IsTaggedOut && !ControlHero()->IsDie()) ChangeCharacter();
  HeroPtr swapped = PlayerManager->TagPartner();
  // Not awaited; PlayTagSkillAsync watches IsTagSkillEnd instead.
  if (IsBattleMode()) return ControlHero()->TagSkillAsync(swapped).Forget();
  // Without a fight no skill is played, and the waiting PlayTagSkillAsync ends because
  // IsBattleMode is false.
  ControlHero()->TagSkillCleanUp(*swapped);
  PlayerManager->ControlOn(false);
  ResumeAutoBattle();
}

// Giving control stops the hero's tree, and only a fight starts it again.
void BattleManager::ResumeAutoBattle() { ControlHero()->SetAutoBattle(AutoBattleMgr->isOn.Value()); }

void BattleManager::ChangeCharacter() {
  auto& hero = *ControlHero();
  // Turns him towards negative z: from (2, 0, 5) he looks at (2, 0, 4).
  hero.LookAtDirect(hero.Position() + glm::vec3(0, 0, -1));
  hero.ChangeNormalAsync().Forget();
}

void BattleManager::HidePartnerCharacter() {
  if (SubHero()) SubHero()->SetInvisible();
}

void BattleManager::ProcessRadiusKnockBack(float radius, float power,
                                           const std::string& shootDownMissileName) {
  if (IsBattleMode()) ControlHero()->RadiusKnockback(radius, power, shootDownMissileName);
}

// ── A hero dies ──

Task<> BattleManager::OnHeroDeath(Ptr<GoCharacterBase> character) {
  // A partner's death changes nothing here; only the controlled hero can end the run.
  if (character.Get() != ControlHero().Get() || _gaveUp || _hasResult) co_return;
  // A revive goes before an automatic tag. If one is available but TryRevive finds no handler for
  // it, the tag isn't tried instead.
  if (IsTutorial() || PlayerManager->IsReviveAvailable()) {
    co_await ProcessDyingTimeout();
    if (co_await TryRevive()) {
      // Enemies stay frozen until the hero is up again. The last of them may have fallen
      // meanwhile, hence the check for a reserved clear afterwards.
      ReleaseDyingTimeout();
      co_return co_await ClearIfReserved();
    }
  } else if (!PlayerManager->IsAllDie() && PlayerManager->IsAutoTagAvailable()) {
    if (co_await TryAutoTag()) co_return;
  }
  // A run that is already won isn't turned into a defeat by a late death.
  if (IsRunWon()) co_return;
  static const std::string key = "GameOver";
  TimeScale->SetGlobalTimeScale(key, 0);
  // Runs on unscaled time, since the global scale of 0 would stop a scaled timer for good. It is
  // tied to the UI and ends with it.
  engine::Timer(1, Clock::Unscaled)
      .Subscribe([this](int) { TimeScale->RestoreGlobalTimeScale(key); })
      .AddTo(*UI);
  if (!IsGameOver) co_await GameOverAsync();
}

Task<bool> BattleManager::TryRevive() {
  if (IsTutorial()) {
    // The tutorial revives with a rate of 1 and uses up no charge.
    co_await ReviveAsync(true, 1);
    co_return true;
  }
  std::optional<float> hpRate;  // the best of those that the relics give
  for (auto& handler : ControlHero()->HeroSkillManager->Handlers())
    if (auto revive = std::dynamic_pointer_cast<HeroSkillApplyRevive>(handler))
      hpRate = std::max(hpRate, std::optional(revive->ReviveHpRate));
  if (!hpRate) co_return false;
  co_await ReviveAsync(true, *hpRate);
  PlayerManager->DecrementReviveCount();
  co_return true;
}

// The partner steps in. False, and the charge is kept, where he can't.
Task<bool> BattleManager::TryAutoTag() {
  // A running swap must finish first: its guard would otherwise clear the flag set below, and the
  // new swap would be refused.
  co_await Life().Until([this] { return !_isSwapping; });
  IsPlayingTagSkillAnimation = true;  // no tag by hand meanwhile
  co_await ProcessDyingTimeout();
  ReleaseDyingTimeout();
  // IsGameOver has to be cleared before the next check, which refuses any swap while it is set.
  _pauseTimers = IsGameOver = IsPlayingTagSkillAnimation = false;
  if (IsPlayerNotAvailableForSwap() || PlayerManager->IsAllDie()) co_return false;
  co_await SwapCharacterAsync(false);
  PlayerManager->DecrementAutoTagCount();
  co_return true;
}

Task<> BattleManager::ProcessDyingTimeout() {
  _pauseTimers = true;
  // The keys go into a member because the freeze is lifted by another method, ReleaseDyingTimeout,
  // at a moment that the caller chooses.
  _dyingKeys = {TimeScale->SetTimeScale(E_Team::Enemy, 0), TimeScale->SetTimeScale(E_Team::Neutral, 0)};
  MissileManager->ClearFieldMissileByTeam(E_Team::Player);
  for (auto& hero : PlayerManager->Heroes()) hero->StatusHero->TagCooltimeReduce(100);
  co_await WaitInBattle(1.5f);
}

void BattleManager::ReleaseDyingTimeout() {
  // Takes the keys out of the member first, so a second call doesn't remove the same ones again.
  for (int key : std::exchange(_dyingKeys, {})) TimeScale->RemoveTimeScale(key);
}

}  // namespace Korvane
