/*
 * Runs a see-through copy of a hero that strikes with the same weapon, each time it is told to.
 * InitializeAsync has to finish first, since it loads the data, the weapon and the animation
 * events that the rest relies on. AttackAsync stores the index, damage and target and starts a
 * motion; an event in that motion then leads through OnAttackEvent and GetSkill to ShootMissile,
 * which reads the stored values. Attacks therefore have to follow one another, as a second one
 * begun too early would replace the values of a shot still to come.
 */
#include "battle/characters/go_character_hero_illusion.h"

#include "battle/characters/character_attachers.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/collision_event_handler.h"
#include "common/pools/simple_pool.h"
#include "engine/draw/visual.h"
#include "master/config_masters.h"

namespace Korvane {

REGISTER_COMPONENT(GoCharacterHeroIllusion);

// Both the mean length in ApplyAttackSpeed and the choice of motion in AttackAsync count on this
// number, and the list of step names has to match it.
static constexpr int attackMotions = 3;

GoCharacterHeroIllusion::GoCharacterHeroIllusion() { _myTeam = E_Team::Player; }
GoCharacterHeroIllusion::~GoCharacterHeroIllusion() = default;

Task<> GoCharacterHeroIllusion::InitializeAsync(Shared<DataCharacter> dataCharacter,
                                                std::shared_ptr<MissileManager> missileManager) {
  // Set before the base class is initialized and before ResetWeaponAnimation, which reads the
  // weapon from it.
  DataHero = std::dynamic_pointer_cast<DataCharacterHero>(dataCharacter);
  co_await GoCharacterBase::InitializeAsync(dataCharacter, std::move(missileManager));
  auto rootRotation = KeepRootRotation();
  _weaponAttacher = GetOrAdd<CharacterWeaponAttacher>();
  co_await _weaponAttacher->InitializeAsync(DataHero->DataEquipWeapon, CharacterRoot);
  ResetWeaponAnimation();
  _characterAnimation->SetIsOutsideRange(false);
  _characterAnimation->OnEvent
      .Subscribe([this](const CharacterAnimation::BoneEvent& event) { OnAttackEvent(event); })
      .AddTo(Life());
  _characterAnimation->OnEffectEvent
      .Subscribe(
          [this](const CharacterAnimation::EffectEvent& event) { PlayAnimationEffect(event).Forget(); })
      .AddTo(Life());

  SetAngle(GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroFakeAngle, 35));
  if (auto* mark = Host().Find("ControlMark")) mark->SetActive(false);
  // The copy takes no part in collisions and moves to a layer of its own, so that it isn't treated
  // as the hero.
  CollisionDeactivate();
  Host().SetLayer(Layer::CharacterIllusion);
  FindVisuals();
  SetAlpha(0.6f);
  co_await BattleUtil::SetBattleMaterialsAsync(_meshRenderers, "Illusion");
}

void GoCharacterHeroIllusion::RemoveAllComponents() {
  if (_characterStatus) _characterStatus->Dispose();
  if (_weaponAttacher) _weaponAttacher->Destroy();
  Destroy();
}

// The same object is also kept under its derived type, because the charge speed that
// ApplyAttackSpeed needs belongs to a hero's status.
std::shared_ptr<CharacterStatus> GoCharacterHeroIllusion::CreateStatusManager(
    Shared<DataCharacter> dataCharacter) {
  StatusHero = std::make_shared<CharacterStatusHero>();
  StatusHero->Init(std::move(dataCharacter), Host());
  return StatusHero;
}

// Returned by reference, so the string is static and outlives the call.
const std::string& GoCharacterHeroIllusion::DustEffect() const {
  static const std::string dust = "PC/vfx_pc_common_walk_01";
  return dust;
}

// ── Attacking ──

void GoCharacterHeroIllusion::ResetWeaponAnimation() {
  _characterAnimation
      ->SetWeaponAnimation(DataHero->DataEquipWeapon->WeaponType, DataHero->IsWeaponUnique(), true)
      .Forget();
  _characterAnimation->SetIsMoveChargeAttack(false);
  _characterAnimation->SetIsSingleAttack(true);
  ApplyAttackSpeed(_characterStatus->AtkSpeed());
}

// The three attacks share one speed, which their mean length decides.
void GoCharacterHeroIllusion::ApplyAttackSpeed(int speed) {
  // A speed of zero would stop the motion and with it the event that shoots, so a low value takes
  // its place.
  if (speed <= 0) {
    LogError("Invalid Attack Speed : {}", speed);
    speed = 10;
  }
  auto type = DataHero->DataEquipWeapon->WeaponType;
  float length = 0;
  for (auto* step : {"Attack", "Attack2", "Attack3"})
    length += _characterAnimation->GetWeaponAnimationLength(type, DataHero->Master->Name, step);
  // Lengths of 0.8, 0.7 and 0.9 have a mean of 0.8, and a speed of 150 makes the rate 1.2. At that
  // rate the three motions take 2.4 / 1.2 = 2 seconds, which is the 300 / speed in the log below.
  // At a speed of 100 an attack lasts one second on average, whatever the weapon's clips are.
  float rate = length / attackMotions * static_cast<float>(speed) / 100;
  for (int i = 1; i <= attackMotions; ++i) _characterAnimation->SetAttackSpeed(rate, i);
  LogTrace("Weapon Combo Time : {}, attackTime(x3) : {}, result speedRate =>> {}", length,
           300.0f / static_cast<float>(speed), rate);
  _characterAnimation->SetChargeSpeed(StatusHero->ChargeAtkSpeed());
}

Task<> GoCharacterHeroIllusion::AttackAsync(int attackIndex, std::shared_ptr<DamageParameter> damageParam,
                                            Ptr<BattleFieldObject> target) {
  _currentAttackIndex = attackIndex;
  _currentDamageParam = std::move(damageParam);
  ResetWeaponAnimation();
  co_await Life().Delay(0.1);
  // The target may vanish during the delay, so it is tested only now. Without one the motion still
  // plays, but ShootMissile shoots nothing.
  _aim = target;
  if (target) LookAtDirect(target->Position());
  // A weapon may have more shots than there are motions.
  auto motion = fmt::format("Attack{}", attackIndex % attackMotions + 1);
  // Indexes 0, 1 and 2 play Attack1, Attack2 and Attack3, and index 3 begins again with Attack1.
  co_await AttackAsync(motion, target ? &target->Host() : nullptr);
}

// Waits until the animation is back in a resting state, so that the caller learns when the motion
// is over. Death or running ends the wait early.
Task<> GoCharacterHeroIllusion::AttackAsync(std::string trigger, Ptr<Object> target) {
  co_await GoCharacterBase::AttackAsync(std::move(trigger), std::move(target));
  co_await _characterAnimation->AwaitStateAsync(
      {"Idle", "Run"}, [this] { return IsDie() || _characterAnimation->IsRunning(); });
}

// The index counts from 1 and is held within the list: of three scripts, 0 gives the first and 5
// the last. The empty list must be ruled out first, as neither back nor clamp allows it. A throw
// always takes the last script.
Shared<DataMissileScript> GoCharacterHeroIllusion::GetSkill(int index) {
  auto scripts = DataHero->WeaponBaseMissileScripts();
  if (scripts.empty()) return nullptr;
  if (GoCharacterHero::Throws(*DataHero, Position())) return scripts.back();
  return scripts[static_cast<size_t>(std::clamp(index, 1, static_cast<int>(scripts.size())) - 1)];
}

void GoCharacterHeroIllusion::OnAttackEvent(const CharacterAnimation::BoneEvent& event) {
  if (event.Event.Int != 0) {
    LogError("OnAnimationEvent invalid int parameter => {}", event.Event.Int);
    return;
  }
  auto position = event.Bone ? event.Bone->Position() : Position() + BattleManager::DefaultShootPosUp;
  // The cast gives null when the target isn't an enemy or is gone, so listeners must expect that.
  OnNormalAttackStart.Publish({dynamic_cast<GoCharacterEnemy*>(_aim.Get()), position});
  // The stored index counts from 0 and GetSkill from 1.
  ShootMissile(GetSkill(_currentAttackIndex + 1), position, event.Bone.Get(), nullptr);
  OnNormalAttackEnd.Publish(_currentAttackIndex);
}

void GoCharacterHeroIllusion::ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                                           Object*) {
  if (!skill || !_missileShooter || !_aim || !_currentDamageParam) return;
  // The shot flies level, and its target point is set at a height of 0.5 whatever the target's own
  // height is.
  _shootDirection.y = 0;
  auto aim = _aim->Position();
  _missileShooter
      ->ShootAsync({.ShootPos = pos,
                    .Direction = _shootDirection,
                    .MissileScript = std::move(skill),
                    .DamageParameter = _currentDamageParam,
                    .TargetPos = glm::vec3(aim.x, 0.5f, aim.z),
                    .Target = &_aim->Host(),
                    .ShootBone = shootBone,
                    .ShootPoint = ShootPoint ? ShootPoint->ShootPoint() : nullptr})
      .Forget();
}

Task<> GoCharacterHeroIllusion::PlayAnimationEffect(CharacterAnimation::EffectEvent event) {
  Ptr animator = _characterAnimation->Animator();
  // Noted before the effect is loaded. If the clip changes meanwhile, the wait below ends at once
  // and the effect doesn't linger.
  auto clip = animator->CurrentClip();
  // An effect with a key above 0 belongs to a piece of equipment and shows only if the hero wears
  // it. A key of 0 shows for everyone.
  if (event.EquipKey > 0 && std::ranges::none_of(DataHero->Equips(), [&](auto& equip) {
        return equip->Master->id == event.EquipKey;
      }))
    co_return;
  auto pool = BattleManager::Instance()->EffectPool;
  auto place = BattleUtil::GetPositionWithCharacterPosition(*this, event.Position);
  auto effect = co_await BattleUtil::CreateEffectAsync(event.Name, place,
                                                       event.RemoveAfterAnimation ? 0 : 0.1f, Host());
  if (!effect || !event.RemoveAfterAnimation) co_return;
  co_await UntilOrGone([&] { return !animator || animator->CurrentClip() != clip; });
  // The effect may have gone during the wait, so it is tested again before it returns to the pool.
  if (effect) pool->Return(*effect);
}

}  // namespace Korvane
