/*
 * Runs a companion that fights beside a hero. InitializeAsync fetches its data and leaves the
 * behaviour tree stopped; StartAI then loads the tree and lets it act on the target and master
 * that SetAiTarget and SetMaster put on the blackboard. AttackAsync only chooses the missile
 * script and holds the cooldown, while the shot leaves when the animation's shoot event reaches
 * OnShoot and then ShootMissile. The body collider of StartBodyAttack is a second source of
 * damage, independent of the tree. InitializeAsync must come first, since the data and the tree
 * owner are set there.
 */
#include "battle/characters/go_character_pet.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "data/skills/data_missile_skill.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(GoCharacterPet);

GoCharacterPet::GoCharacterPet() { _myTeam = E_Team::Player; }
GoCharacterPet::~GoCharacterPet() = default;

Task<> GoCharacterPet::InitializeAsync(Shared<DataCharacter> dataCharacter,
                                       std::shared_ptr<MissileManager> missileManager) {
  // The cast gives null for data of any other kind, and the layer choice below reads it unchecked,
  // so only pet data may be passed in.
  _cachedData = std::dynamic_pointer_cast<DataCharacterPet>(dataCharacter);
  co_await GoCharacterBase::InitializeAsync(dataCharacter, std::move(missileManager));
  _treeOwner = GetOrAdd<BehaviourTreeOwner>();
  // Keeps the tree still until StartAI hands it a loaded behaviour.
  _treeOwner->StopBehaviour();
  Host().SetLayer(_cachedData->MoveType == E_MoveType::Flying ? Layer::PetFlying : Layer::Pet);
  Host().SetTag(Tag::Pet);
}

std::shared_ptr<CharacterStatus> GoCharacterPet::CreateStatusManager(Shared<DataCharacter> dataCharacter) {
  auto status = std::make_shared<CharacterStatus>();
  status->Init(std::move(dataCharacter), Host());
  return status;
}

// ── Its own will ──

Task<> GoCharacterPet::StartAI() {
  if (IsDie()) co_return;
  auto died = _characterStatus->OnDie.Subscribe([this] { _treeOwner->StopBehaviour(); });
  died.AddTo(Life());
  // Drops the subscription of an earlier start, or one shoot event would fire two missiles after a
  // second StartAI.
  _disposeShoot.Dispose();
  _disposeShoot =
      _characterAnimation->OnShootEvent.Subscribe([this](const Ptr<Object>& bone) { OnShoot(bone); });
  _disposeShoot.AddTo(Life());
  auto tree = co_await Life().Wait(
      AssetServices::Loader->LoadAsync<BehaviourTree>("BehaviourTree/" + _cachedData->Master->AI));
  _treeOwner->StartBehaviour(tree);
  if (_cachedData->Master->BodyAttackRate > 0) co_await StartBodyAttack();
}

void GoCharacterPet::SetAiTarget(GoCharacterBase* character) {
  // A null target changes nothing: the tree keeps the object it had. This also ends the chain
  // below when no enemy is left.
  if (!character) return;
  if (!_blackBoard) _blackBoard = GetOrAdd<Blackboard>();
  _treeOwner->Blackboard = _blackBoard;
  SetTarget(character);
  // Both keys get the same object, so a tree finds the target under either name. Change them
  // together.
  _blackBoard->Set("target", Ptr(character->Host()));
  _blackBoard->Set("testquill", Ptr(character->Host()));
  // The old target's death must no longer redirect the pet once it has a new one.
  _targetDeath.Dispose();
  // One death is enough, for the call inside subscribes anew to the next enemy. If the battle is
  // already gone, the chain stops.
  _targetDeath = character->OnDie.AsStream().First().Subscribe([this] {
    if (auto battle = BattleManager::Instance())
      SetAiTarget(battle->EnemyManager->GetClosestEnemy(Position()));
  });
  _targetDeath.AddTo(Life());
}

void GoCharacterPet::SetMaster(GoCharacterHero& hero) {
  if (!_blackBoard) _blackBoard = GetOrAdd<Blackboard>();
  _treeOwner->Blackboard = _blackBoard;
  _blackBoard->Set("master", Ptr(hero.Host()));
  _masterDeath.Dispose();
  _masterDeath = hero.OnDie.AsStream().First().Subscribe([this] {
    // The shooter is stopped before the pet is hidden, since Hide itself does not touch it.
    _missileShooter->Stop();
    Hide();
  });
  _masterDeath.AddTo(Life());
}

void GoCharacterPet::Show() {
  ResumeLogic();
  Stop();
  Host().SetActive(true);
}

void GoCharacterPet::Hide() {
  PauseLogic();
  Stop();
  Host().SetActive(false);
}

void GoCharacterPet::ResumeLogic() {
  GoCharacterBase::ResumeLogic();
  _characterAnimation->Idle();
}

void GoCharacterPet::Stop() {
  GoCharacterBase::Stop();
  // The check lets Stop be called before there is an animation.
  if (_characterAnimation) _characterAnimation->Idle();
}

bool GoCharacterPet::IsExistTarget() const {
  auto battle = BattleManager::Instance();
  return battle && !battle->EnemyManager->FieldEnemies().empty();
}

void GoCharacterPet::OnFrame() {
  // Time counts only between attacks. With a cooldown of 2, an attack lasting 1.5 is followed by a
  // wait of 2 from its end, not 0.5. The count starts at 0, so the first attack waits too.
  if (_checkAttackCooltime) _curAttackCool += BattleTime::GetDeltaTime(E_Team::Player);
}

// ── Attacking ──

std::shared_ptr<DamageParameter> GoCharacterPet::GetDamageParam() const {
  auto& status = *_characterStatus;
  // Built anew for each call from the present status, so a change in attack or critical values
  // shows in the next shot.
  auto param = std::make_shared<DamageParameter>(E_DamageType::Missile, status.Atk(), &Host(), 0,
                                                 status.Critical(), status.CriticalDamageRate(), 1);
  param->IsRelicDamage = _cachedData->IsRelicPet;
  param->ElementType = GetElementType();
  param->ElementDamageRate = status.ElementDamageRate();
  param->BossDamageRate = status.BossDamageRate();
  return param;
}

void GoCharacterPet::SetExternalMissileSkills(const std::vector<Shared<DataMissileSkill>>& skills) {
  if (!_cachedData->MissileScript) return;
  _cachedData->MissileScript->ApplyMissileSkills(std::make_shared<MissileSkills>(skills));
}

Task<> GoCharacterPet::AttackAsync(std::string trigger, Ptr<Object> target) {
  _checkAttackCooltime = false;
  // OnShoot fires whatever is stored here, so it must be set before the base starts the animation.
  _currentSkill = _cachedData->MissileScript;
  // Runs when the coroutine's frame goes, whether the attack ended, threw or was broken off, so
  // the cooldown cannot stay switched off.
  auto end = ScopedSubscription(Subscription::FromAction([this] {
    _checkAttackCooltime = true;
    _curAttackCool = 0;
  }));
  co_await GoCharacterBase::AttackAsync(std::move(trigger), std::move(target));
}

void GoCharacterPet::OnShoot(const Ptr<Object>& bone) {
  if (!_missileShooter || !_currentSkill) return;
  // Without a bone the shot leaves from a fixed offset above the pet's own position.
  auto position = bone ? bone->Position() : Position() + BattleManager::DefaultShootPosUp;
  ShootMissile(_currentSkill, position, bone.Get(), nullptr);
}

void GoCharacterPet::ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                                  Object* shootPoint) {
  if (!skill || !_missileShooter) {
    LogError("invalid");
    return;
  }
  auto* target = Target();
  // This changes the shared script itself and not a copy, so other holders of the script see the
  // element as well.
  skill->SetElementType(GetElementType());
  // The shot is not waited for. The direction is the facing stored at the last turn, and the
  // target may be null.
  _missileShooter
      ->ShootAsync({.ShootPos = pos,
                    .Direction = _shootDirection,
                    .MissileScript = std::move(skill),
                    .DamageParameter = GetDamageParam(),
                    .TargetPos = LastLookTargetPosition,
                    .Target = target ? &target->Host() : nullptr,
                    .ShootBone = shootBone,
                    .ShootPoint = shootPoint})
      .Forget();
}

// Whoever stands in it is hurt again and again.
Task<> GoCharacterPet::StartBodyAttack() {
  auto& master = *_cachedData->Master;
  // Rounds up, so a small share still hurts: a rate of 0.25 with an attack of 10 gives 2.5 and
  // becomes 3. It is worked out once, and later changes of the attack value do not reach it.
  int attack = MathfExt::RoundUpToInt(ConvertIntToRate(master.BodyAttackRate) *
                                      static_cast<float>(_characterStatus->Atk()));
  auto damage = std::make_shared<DamageParameter>(E_DamageType::BodyAttack, attack, &Host());
  damage->ElementType = GetElementType();
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Prefabs/PetBodyCollider");
  // The pet may have gone while the prefab loaded, so its host must not be touched before this
  // check.
  if (!original || !Alive()) co_return;
  // A second start replaces the collider of the first; two of them would both do damage.
  if (_bodyAttacker) _bodyAttacker->Host().Destroy();
  auto& body = Instantiate(*original, &Host());
  body.SetLocalPosition({0, 0, 0});
  body.SetLocalScale(1);
  auto& capsule = body.GetOrAdd<CapsuleCollider>();
  capsule.isTrigger = true;
  // Takes the shape of the pet's own capsule, if it has one, so that the area that hurts matches
  // the body.
  if (auto* own = Get<CapsuleCollider>()) {
    capsule.center = own->center;
    capsule.radius = own->radius;
    capsule.height = own->height;
  }
  _bodyAttacker = body.GetOrAdd<GoCollisionAttacker>();
  _bodyAttacker->Initialize(damage, 0, [this](engine::Tag tag) { return IsTargetTag(tag); });
  // The floor of 0.1 keeps a zero or tiny interval in the data from resetting the collider on each
  // frame.
  float interval = std::max(ConvertIntToTime(_cachedData->Master->BodyAttackIntervalTime), 0.1f);
  _disposableBodyAttack.Dispose();
  // Resetting the collider is what lets the same enemy be hit again. The rest beyond the interval
  // is dropped: with 0.25 and frames of 0.1 it fires about every 0.3.
  _disposableBodyAttack = EveryFrame().Subscribe([this, interval, elapsed = 0.0f]() mutable {
    if ((elapsed += Time::Delta()) < interval) return;
    elapsed = 0;
    if (_bodyAttacker) _bodyAttacker->ResetCollider();
  });
  _disposableBodyAttack.AddTo(*this);
}

}  // namespace Korvane
