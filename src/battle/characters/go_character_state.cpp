// What holds a character, where it may look, and how it is seen.
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_chain_character.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "framework/data/util/parabola_sampler.h"

namespace Korvane {

namespace {

// Adding and removing the material both go by this name, so the two calls must keep using the same
// one.
constexpr const char* frozenMaterial = "vfx_debuff_frozen_01";

// Brings degrees that are off by one turn at most into 0 to 360.
float Wrap(float angle) { return angle > 360 ? angle - 360 : angle < 0 ? angle + 360 : angle; }

}  // namespace

// ── Held ──

bool GoCharacterBase::IsFreeze() const {
  // Two holders can freeze a character, a direct SetFreeze and a running time effect. Releasing
  // one leaves it frozen while the other still holds.
  return _freezeByCustom || (_timeEffectManager && _timeEffectManager->IsFreeze);
}

bool GoCharacterBase::IsCantControlState() const {
  return _isEventControlLock || _freezeByCustom ||
         (_timeEffectManager && _timeEffectManager->IsCantControlState);
}

bool GoCharacterBase::IsInvincibility() const {
  return _timeEffectManager && _timeEffectManager->IsInvincibility;
}

bool GoCharacterBase::IsMoveFixedUpdate() const {
  return !IsKnockedBack() && !(_timeEffectManager && _timeEffectManager->IsSnare);
}

void GoCharacterBase::SetFreeze(bool enable, bool isIdle) {
  // Only the freezing is refused. A release goes through even for a character that ignores
  // freezing, so one frozen earlier can still be freed.
  if (enable && IgnoreFreeze) return;
  // Comes before the freeze, so that the pose held is the idle one.
  if (isIdle) _characterAnimation->Idle();
  _freezeByCustom = enable;
  _characterAnimation->Freeze(enable);
  // A release gives back the animation and the material but does not resume the logic that
  // freezing paused; that takes a call of ResumeLogic.
  if (!enable) {
    BattleUtil::RemoveEffectMaterialsAsync(_meshRenderers, frozenMaterial).Forget();
    return;
  }
  BattleUtil::AddEffectMaterialsAsync(_meshRenderers, frozenMaterial).Forget();
  Stop();
  PauseLogic();
}

void GoCharacterBase::Stun(bool enable, bool playAnimation) {
  if (!enable) {
    // The end of a stun must not thaw a character that SetFreeze still holds.
    if (!_freezeByCustom) _characterAnimation->Freeze(false);
    return;
  }
  Stop();
  PauseLogic();
  // A character frozen by a time effect gets no stun motion, though its logic is paused all the
  // same.
  if (!_timeEffectManager->IsFreeze) _characterAnimation->StunAsync(playAnimation, -1).Forget();
}

void GoCharacterBase::SetChain(bool enable, GoChainCharacter* chain) {
  _isChained = enable;
  // On release the pointer is cleared whatever chain was passed, so no old chain stays behind.
  _currentChain = enable ? chain : nullptr;
}

// ── Damage over time ──

void GoCharacterBase::SetIgnoreDotDamage(E_DotDamageType type, bool isIgnore) {
  _ignoreDotDamages[type] = isIgnore;
}

bool GoCharacterBase::IsIgnoreDotDamage(E_DotDamageType type) const {
  auto found = _ignoreDotDamages.find(type);
  // A type that was never set counts as not ignored.
  return found != _ignoreDotDamages.end() && found->second;
}

void GoCharacterBase::SetIgnoreDotDamage(const std::string& damageType, bool isIgnore) {
  // An empty name is passed over, while an unknown one throws in the conversion.
  if (!damageType.empty()) SetIgnoreDotDamage(ConvertDotDamageType(damageType), isIgnore);
}

bool GoCharacterBase::IsIgnoreDotDamage(const std::string& damageType) const {
  return !damageType.empty() && IsIgnoreDotDamage(ConvertDotDamageType(damageType));
}

E_DotDamageType GoCharacterBase::ConvertDotDamageType(const std::string& damageType) {
  auto type = TryParseEnum<E_DotDamageType>(damageType);
  // All is a valid name of the enum but not a single type of damage, so it is refused like a
  // misspelt one.
  if (!type || *type == E_DotDamageType::All) throw std::invalid_argument("invalid dot damage type");
  return *type;
}

// ── Jumping ──

Task<> GoCharacterBase::JumpAsync(glm::vec3 targetPos, float time, bool isLookTarget, float gravity,
                                  bool ignoreStateCheck) {
  // A character that cannot move does not jump either. With ignoreStateCheck it is thrown whatever
  // its state, and counts as thrown below.
  if (!ignoreStateCheck && (IsDie() || IsFreeze() || MoveSpeed() <= 0 || IsCantControlState())) co_return;
  ParabolaSampler arc(Position(), targetPos, gravity, time);
  auto direction = UnitOf(targetPos - Position());
  _isJump = true;
  _isThrown = ignoreStateCheck;
  // Gives this flight a number, by which it can tell later that a newer one has begun.
  int number = ++_jumpCount;
  // Without a jump event in the clip there is nothing to wait for, and the flight begins at once.
  auto takeOff = _characterAnimation->IsExistJumpEvent ? WaitTakeOff() : Task<>::FromResult();
  _characterAnimation->JumpAsync().Forget();
  co_await Life().Wait(takeOff);
  for (bool hasLanded = false; !hasLanded;) {
    co_await Life().NextStep();
    // Leaves the jump and throw flags as they are, since they now belong to the newer flight.
    if (number != _jumpCount) co_return;  // it was thrown up anew on its way
    float passed = BattleTime::GetDeltaTime(MyTeam());
    if (passed <= 0 && !IsFreeze()) continue;  // it would count as landed where it took off
    auto point = arc.Sample(passed);
    // A freeze in the air ends the flight at once: the character drops to height 0 at the point
    // reached.
    hasLanded = point.y <= 0 || IsFreeze();
    Host().SetPosition({point.x, hasLanded ? 0 : point.y, point.z});
    auto battle = BattleManager::Instance();
    auto* hero =
        isLookTarget && battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
    auto toHero = hero ? hero->Position() - Position() : glm::vec3(0);
    // Height is taken out of the way to the hero, so the jumper turns without tilting. With no
    // hero to face, it looks along the jump.
    LookAtUpdateByDirection(hero ? UnitOf({toHero.x, 0, toHero.z}) : direction, 2);
    OnJumpPosition.Publish({point.x, 0, point.z});
  }
  // Frozen or tossed on his way over water, a hero would come down in it and not get out.
  if (Host().Layer() == Layer::Player) Host().SetPosition(BattleUtil::GetNearestPosition(Position()));
  _isJump = _isThrown = false;
}

// Waits until the jump's clip leaves the ground, but not for ever: a clip that is broken off never does.
Task<> GoCharacterBase::WaitTakeOff() {
  bool isUp = false;
  float waited = 0;
  ScopedSubscription jump = _characterAnimation->OnJumpStart.Subscribe([&isUp] { isUp = true; });
  // A freeze or a death ends the wait too, and so does the passing of 1 second, in which case the
  // flight starts without the event.
  co_await Until([&] { return isUp || IsFreeze() || IsDie() || (waited += Time::Delta()) > 1; });
}

// ── Looking ──

void GoCharacterBase::SetLockAngle(float lockAngleOffset) {
  // The middle of the allowed range is the facing at this moment. Switching the lock on is a
  // separate step, for _lockDirection is not touched here.
  _lockAngleBase = Host().Angles().y;
  _lockAngleOffset = lockAngleOffset;
}

// Measures from the lower limit, so a range across 0 works. With base 350 and offset 30 the limits
// are 320 and 20, a span of 60. An angle of 40 lies 80 beyond the lower limit and becomes 20; an
// angle of 300 lies 340 beyond it and becomes 320.
float GoCharacterBase::GetClampAngleWithinLockLimit(float angle) const {
  if (!_lockDirection) return angle;
  float min = Wrap(_lockAngleBase - _lockAngleOffset);
  float max = Wrap(_lockAngleBase + _lockAngleOffset);
  float span = Wrap(max - min);
  float beyond = Wrap(angle - min);
  if (beyond <= span) return angle;
  return beyond > 180 ? min : max;
}

void GoCharacterBase::ClampLook() {
  if (!_lockDirection) return;
  auto angles = Host().Angles();
  // Wrapped first, because the limits are compared as angles from 0 to 360.
  angles.y = GetClampAngleWithinLockLimit(Wrap(angles.y));
  Host().SetAngles(angles);
  UpdateRotation();
}

void GoCharacterBase::LookAtDirect(glm::vec3 target, bool ignoreConditions, bool isImmediate) {
  if (!ignoreConditions) {
    if (IsDie() || IsCantControlState()) return;
    // Stored before the lock is tested, so a character that may not turn still knows where to aim
    // its missiles.
    LastLookTargetPosition = target;
    if (_lockDirection && _lockAngleOffset == 0) return;
  }
  // Ignoring the conditions skips the state checks and the stored target, but the clamp that
  // follows still keeps the look within the lock.
  BattleFieldObject::LookAtDirect(target, ignoreConditions, isImmediate);
  ClampLook();
}

void GoCharacterBase::LookAtUpdate(glm::vec3 target, float rotationSpeed, bool invertDirection) {
  if (IsDie() || IsCantControlState() || (_lockDirection && _lockAngleOffset == 0)) return;
  // Taken before the turn, so a shot follows the facing from before this update and lags behind
  // the model by one step.
  _shootDirection = Host().Forward();
  BattleFieldObject::LookAtUpdate(target, rotationSpeed, invertDirection);
  ClampLook();
}

void GoCharacterBase::LookAtUpdateByDirection(glm::vec3 direction, float rotationSpeedRate) {
  if (IsDie() || IsCantControlState() || (_lockDirection && _lockAngleOffset == 0)) return;
  _shootDirection = Host().Forward();
  // The turn allowed in this step: a speed of 10, a frame of 0.02 and a rate of 2 give 0.4. Battle
  // time is used, so the turn slows with the team's time.
  float most = LookAtRotationSpeed() * BattleTime::GetDeltaTime(MyTeam()) * rotationSpeedRate;
  Host().TurnTowards({direction.x, 0, direction.z}, most);
  ClampLook();
  UpdateRotation();
}

// ── Buffs ──

Shared<TimeEffectBase> GoCharacterBase::ApplyTimeEffect(Shared<DataTimeEffect> data) {
  // The manager must exist here, whereas the state queries above also answer without one.
  return _timeEffectManager->Apply(std::move(data));
}

// ── Bars ──

void GoCharacterBase::SetVisibleHpBar(bool visible) {
  if (_gaugeBar) _gaugeBar->Host().SetActive(visible);
  if (_gaugeBossBar) _gaugeBossBar->Host().SetActive(visible);
}

void GoCharacterBase::HideHpBar(bool hideBossBar) {
  if (_gaugeBar) _gaugeBar->Host().SetActive(false);
  if (_gaugeBossBar && hideBossBar) _gaugeBossBar->Host().SetActive(false);
}

void GoCharacterBase::ShowHpBar() {
  // A character that is not active keeps its bars hidden; SetVisibleHpBar makes no such check.
  if (IsActive()) SetVisibleHpBar(true);
}

const GoCharacterBase* GoCharacterBase::BossLeft() const {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->EnemyManager) return nullptr;
  auto& enemies = battle->EnemyManager->FieldEnemies();
  auto boss = std::ranges::find_if(enemies, [](const Ptr<GoCharacterEnemy>& enemy) {
    // A boss in the midst of dying no longer counts, so the last one to fall finds nobody left.
    return enemy && enemy->IsBoss() && !enemy->IsInDieProcess() && !enemy->IsDie();
  });
  return boss == enemies.end() ? nullptr : boss->Get();
}

Task<> GoCharacterBase::HideHpBarByDie() {
  if (!_gaugeBar) co_return;
  // Asked before the fade and again after it, because a boss may arrive in between. The shared
  // boss bar fades only if no other boss stands now.
  bool isBossLeft = BossLeft() != nullptr;
  if (_gaugeBossBar && !isBossLeft) _gaugeBossBar->DieAsync().Forget();
  // The body may have begun another life before they have faded.
  auto bar = _gaugeBar, bossBar = _gaugeBossBar;
  auto battle = BattleManager::Instance();
  co_await bar->DieAsync();
  auto* left = BossLeft();
  // The newcomer gets the bar filled and shown anew, since the fade has just emptied it from view.
  if (left && bossBar) {  // one who came meanwhile may have taken it over
    bossBar->Reset();
    bossBar->Present(*left);
  }
  // A boss bar still in use by another must be neither hidden nor handed back below.
  if (isBossLeft || left) bossBar = nullptr;
  // Heroes keep their bars, for they may come back to life.
  bool isKept = MyTeam() == E_Team::Player || !battle || !battle->UI;
  for (auto& ended : {bar, bossBar}) {
    if (!ended) continue;
    ended->Host().SetActive(false);
    if (!isKept) battle->UI->ReturnHpBar(*ended);
  }
  // If the body was given a new bar during the fade, the pointers belong to its new life and must
  // stay.
  if (!isKept && _gaugeBar == bar) _gaugeBar = _gaugeBossBar = nullptr;
}

// ── Looks ──

void GoCharacterBase::SetHideSettingByAI(bool enable) {
  // A dead character keeps its visibility, so a late call from the tree cannot show it again.
  if (IsDie()) return;
  bool visible = !enable;
  OnVisibleCharacter.Publish(visible);
  _hideByAnimation = enable;
  CharacterRoot->SetActive(visible);
  if (ShieldRoot) ShieldRoot->SetActive(visible);
  SetVisibleHpBar(visible);
}

void GoCharacterBase::SetRimLight(bool on) {
  for (auto& visual : _meshRenderers) {
    if (!visual) continue;
    auto& look = visual->overrides;
    look.Set("_RimLight", on ? 1 : 0);
    // Switching off needs only the one flag; the other values stay set and have no reset here.
    if (!on) continue;
    look.Set("_RimLight_FeatherOff", 0);
    look.Set("_RimLight_Power", 1.0f);
    look.Set("_RimLight_InsideMask", 0.0001f);
    look.Set("_Tweak_RimLightMaskLevel", 0.4f);
  }
}

void GoCharacterBase::SetBaseColor(Color color) {
  for (auto& visual : _meshRenderers)
    if (visual)
      for (auto* name : {"_BaseColor", "_1st_ShadeColor", "_2nd_ShadeColor"})
        visual->overrides.Set(name, color);
}

void GoCharacterBase::SetTransparentMaterial() {
  for (auto& visual : _meshRenderers) {
    if (!visual) continue;
    // These switches go to the materials themselves, whereas the colour and the alpha go to the
    // overrides of each renderer.
    for (auto* material : visual->OwnMaterials()) {
      if (!material) continue;
      material->Set("_TransparentEnabled", 1);
      material->Set("_ClippingMode", 2);
    }
  }
}

void GoCharacterBase::SetAlpha(float alpha) {
  // The materials are switched on the first call only, and the mode stays on even when alpha
  // returns to 1.
  if (!std::exchange(_isTransparentMode, true)) SetTransparentMaterial();
  for (auto& visual : _meshRenderers)
    if (visual) visual->overrides.Set("_Tweak_transparency", alpha - 1);
}

}  // namespace Korvane
