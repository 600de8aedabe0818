/*
 * Runs three tag skills during which the player moves the hero with the stick. A shared base
 * switches the animation phase, listens to the controller and keeps those subscriptions together,
 * so that one call ends the steering. In each skill ProcessAsync plays the opening, waits for it
 * and starts MovingShotAsync without waiting for its end. That second task steers, attacks, undoes
 * its changes and finally calls EndSetting.
 */
#include "battle/input/hero_controller.h"
#include "battle/party/tagskills/tag_skill_family.h"
#include "engine/core/text.h"
#include "master/config_masters.h"

namespace Korvane {
namespace {

// The player steers the hero while its skill goes on.
class SteeredTagSkill : public TagSkillPlayerBase {
 protected:
  // The skills here call EndSetting themselves, long after ProcessAsync has returned.
  bool EndsLater() const override { return true; }
  void OnAnimationTagEvent(glm::vec3, Object*) override {}
  void EndSetting() override {
    // Gives back the camera lead that BeginSteering took away.
    SetCameraLead(true);
    TagSkillPlayerBase::EndSetting();
  }

  // A staged phase sets two more flags: the begin flag when it starts, and the end flag, which is
  // cleared at the start and set at the finish.
  void SetPhase(bool on, bool isStaged) {
    auto& animator = *_hero->Animation()->Animator();
    animator.SetBool("TagSpecialPhase", on);
    // The body goes on to the next room, even out of the middle of it.
    if (on)
      Tie(Subscription::FromAction([animator = Ptr(animator)] {
        if (animator) animator->SetBool("TagSpecialPhase", false);
      }));
    if (!isStaged) return;
    if (on) animator.SetBool("TagSpecialEnableBegin", true);
    animator.SetBool("TagSpecialEnableEnd", !on);
  }

  // From now on the stick moves the hero; a light first push doesn't count.
  void BeginSteering(bool isMoveAnimation, bool stopsAtRelease) {
    _isMoving = false;
    // Handlers of an earlier steering go first, or one push would move the hero twice. This also
    // happens when the hero is no longer in play and nothing new is added.
    _controls.Clear();
    if (!IsInPlay()) return;
    SetCameraLead(false);
    _hero->CollisionActivate();
    _hero->SetVisibleHpBar(true);
    auto& controller = *BattleManager::Instance()->Controller;
    _controls.Add(Tie(controller.OnInput.Subscribe([this, isMoveAnimation](const InputInfo& input) {
      // Once past 0.1 the push stays accepted: powers of 0.05, 0.2 and 0.05 give idle, move and
      // move.
      _isMoving = _isMoving || input.Power > 0.1f;
      // The y of the stick becomes the z of the world, as the hero walks on level ground.
      if (_isMoving)
        _hero->Move({input.Direction.x, 0, input.Direction.y}, 1, false, isMoveAnimation);
      else
        _hero->Idle();
      OnSteered();
    })));
    _controls.Add(Tie(controller.OnRelease.Subscribe([this, stopsAtRelease] {
      // With this the next push must pass the threshold again; without it even a light one moves
      // the hero at once.
      if (stopsAtRelease) _isMoving = false;
      _hero->Stop();
    })));
  }
  virtual void OnSteered() {}  // each time the player pushes the stick

  // Turns to its target, and to the next one when that has gone.
  void KeepAiming(float turnSpeed) {
    // Joins _controls, so it must be called after BeginSteering, which clears them, and it ends
    // with EndSteering.
    _controls.Add(Tie(EveryStep().Subscribe([this, turnSpeed] {
      auto* target = _hero->Target();
      auto* character = dynamic_cast<GoCharacterBase*>(target);
      // A target that is no character can't be dead by this test; it is replaced when it is gone.
      if (!target || (character && character->IsDie())) {
        auto* next = BattleUtil::FindTarget(_hero->MyTeam(), _hero->Position());
        if (next && next != target) _hero->SetTarget(_hero->FindTarget());
      }
      // Asked for again, because the lines above may have changed the target.
      if (_hero->Target()) _hero->LookAtUpdate(_hero->Target()->Position(), turnSpeed);
    })));
  }
  void EndSteering() {
    _controls.Clear();
    _hero->Stop();
  }

  // In the time of the player's side; earlier when the hero dies or is tagged out.
  Task<> LastAsync(float duration, std::function<void()> eachFrame = {}) {
    float elapsed = 0;
    // The lambda refers to elapsed and eachFrame, which live on in this coroutine while it waits.
    co_await Life().Until([&] {
      if (eachFrame) eachFrame();
      elapsed += BattleTime::GetDeltaTime(E_Team::Player);
      return elapsed > duration || !_hero->IsActive();
    });
  }

  // Somebody who moves about is not safe for long.
  Task<> DelayedInvincibilityOff() {
    // Remembered before the wait, so that the protection ended later is the one that stood at the
    // start.
    int protection = _hero->TagProtection();
    // The setting is in milliseconds; its default of 1500 makes 1.5 seconds.
    co_await Life().Delay(GlobalConfigMaster::GetInt(E_GlobalConfig::TagSkillInvincibilityTimeMovable, 1500) *
                          0.001);
    _hero->EndTagProtection(protection);
  }

 private:
  Subscriptions _controls;
  bool _isMoving = false;
};

// Spins and shoots all around.
class TagSkillPlayerMovingShot final : public SteeredTagSkill {
  Task<> ProcessAsync() override {
    LookAtTarget();
    SetPhase(true, false);
    PlayTagAnimation().Forget();
    co_await Life().Delay(1);
    MovingShotAsync().Forget();
  }
  // A push of the stick also picks the target anew, so the aim follows the movement.
  void OnSteered() override { _hero->SetTarget(_hero->FindTarget()); }

  void ShootOnce() {
    if (_missileScript) _hero->ShootTagMissile(_missileScript, _hero->Position(), nullptr, Rate(1), false);
  }
  Task<> MovingShotAsync() {
    BeginSteering(true, false);
    ShootOnce();
    // The lower bound keeps a rate of zero from asking for a timer without a period.
    auto shots = Interval(std::max(Rate(2), 0.01f)).Subscribe([this] {
      if (BattleTime::GetTimeScale(E_Team::Player) > 0) ShootOnce();  // the room's time may have run out
    });
    Tie(shots);
    co_await LastAsync(Rate(3), [this] {
      auto& host = _hero->Host();
      // Adds 1000 to the angle per second of the player side's time, so a step of 0.02 seconds
      // adds 20. When that time stands still, so does the spin.
      host.SetRotation(host.Rotation() * FromAngles({0, 1000 * BattleTime::GetDeltaTime(E_Team::Player), 0}));
      _hero->UpdateRotation();
    });
    // Stopped before the wait for the closing animation, during which nothing more should be
    // fired.
    shots.Dispose();
    EndSteering();
    SetPhase(false, false);
    auto isOut = [hero = _hero] { return !hero || !hero->IsActive(); };
    // The hero may be gone or inactive before it reaches either state; isOut ends the wait then.
    co_await Life().Wait(_hero->Animation()->AwaitStateAsync({"Idle", "Run"}, isOut));
    EndSetting();
  }
};

// A series of attacks with a weapon of its own, each at its own speed.
class TagSkillPlayerOutsider final : public SteeredTagSkill {
  Task<> ProcessAsync() override {
    LookAtTarget();
    // The same object serves several plays, so the old speeds go first. A text of "1;1.5;2" gives
    // three attacks; a part that is no number counts as 0.
    _attackSpeedList.clear();
    for (auto& speed : Split(Master().ParamString, ';'))
      _attackSpeedList.push_back(std::strtof(speed.c_str(), nullptr));
    _currentAttackIndex = 0;
    _hero->EnableUniqueWeapon();
    SetPhase(true, true);
    PlayTagAnimation().Forget();
    co_await Life().Delay(AnimationMilliseconds("Outsider_Base_Tag_Ready") * 0.001);
    ApplySpeed();
    MovingShotAsync().Forget();
    DelayedInvincibilityOff().Forget();
  }

  void OnAnimationTagEvent(glm::vec3, Object* bone) override {
    auto index = static_cast<size_t>(_missileIndex);
    if (index < _missileScripts.size())
      _hero->ShootTagMissile(_missileScripts[index], _hero->Position(), bone, Rate(1), true);
    // The event with index 1 closes one attack and brings the speed of the next.
    if (_missileIndex == 1) {
      ++_currentAttackIndex;
      ApplySpeed();
    }
    // An animation that says nothing would never end it.
    if (!_isAnimationEventComplete) _currentAttackIndex = _attackSpeedList.size();
  }
  void ApplySpeed() {
    // After the last attack the index equals the size of the list, where there is no speed to
    // read.
    if (!IsOver()) _hero->Animation()->SetAnimationSpeed(_attackSpeedList[_currentAttackIndex]);
  }
  bool IsOver() const { return _currentAttackIndex >= _attackSpeedList.size(); }

  Task<> MovingShotAsync() {
    BeginSteering(false, true);
    KeepAiming(static_cast<float>(Param(2)));
    _hero->MissileShooter()->UseLookDirectionAdjustment = true;
    // An animation that closes no cycle must not keep the hero for good.
    float left = 3 * static_cast<float>(_attackSpeedList.size());
    // Three speeds allow 9 seconds in all, counted in the time of the player's side.
    co_await Life().Until([&] {
      left -= BattleTime::GetDeltaTime(E_Team::Player);
      return IsOver() || !_hero->IsActive() || left < 0;
    });
    EndSteering();
    // The last attack leaves its own speed behind, and the finish should play at the normal one.
    _hero->Animation()->SetAnimationSpeed(1);
    SetPhase(false, true);
    co_await Life().Delay(AnimationMilliseconds("Outsider_Base_Tag_Finish") * 0.001);
    _hero->MissileShooter()->UseLookDirectionAdjustment = false;
    _hero->DisableUniqueWeapon();
    EndSetting();
  }

  std::vector<float> _attackSpeedList;
  size_t _currentAttackIndex = 0;
};

// Fires where it looks, and hits better meanwhile.
class TagSkillPlayerTinker final : public SteeredTagSkill {
  Task<> ProcessAsync() override {
    LookAtTarget();
    SetPhase(true, true);
    PlayTagAnimation().Forget();
    if (_hero->DataHero->WeaponType != E_WeaponType::Book) _hero->SetSubWeaponActive(true);
    co_await Life().Delay(AnimationMilliseconds("Tinker_Melee_Tag_Ready") * 0.001);
    MovingShotAsync().Forget();
    DelayedInvincibilityOff().Forget();
  }

  Task<> MovingShotAsync() {
    // Status and amount are kept over the wait, so that exactly what was added is taken away from
    // the same status.
    auto status = _hero->StatusHero;
    int critical = Param(2);
    BeginSteering(true, true);
    KeepAiming(static_cast<float>(Param(3)));
    status->ApplyCriticalUp(critical);
    _hero->MissileShooter()->UseLookDirectionAdjustment = true;
    if (_missileScript) _hero->ShootTagMissile(_missileScript, _hero->Position(), nullptr, 1, true);
    co_await LastAsync(Rate(1));
    status->ApplyCriticalUp(-critical);
    EndSteering();
    SetPhase(false, false);
    _hero->MissileShooter()->UseLookDirectionAdjustment = false;
    _hero->SetSubWeaponActive(false);
    EndSetting();
  }
};

}  // namespace

TagSkillKinds SteeredTagSkills() {
  using enum E_HeroTagSkillType;
  static const TagSkillKind kinds[] = {
      {MovingShot, MakeTagSkill<TagSkillPlayerMovingShot>},
      {Outsider, MakeTagSkill<TagSkillPlayerOutsider>},
      {Tinker, MakeTagSkill<TagSkillPlayerTinker>},
  };
  return kinds;
}

}  // namespace Korvane
