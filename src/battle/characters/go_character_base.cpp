/*
 * Carries one body through life after life, for heroes and enemies alike. InitializeAsync clears
 * what the last life left, finds the parts of the body, builds status, shooter and time effects
 * from the data, and ties its subscriptions to Life(), so they end with it. When the status
 * reports death, DieAndTell runs the dying and then publishes OnDie. In between, PhysicsStep sets
 * the pace of the behaviour tree, moves the body and keeps it in the room. Moving and attacking
 * are refused while it is dead or can't be controlled.
 */
#include "battle/characters/go_character_base.h"

#include "battle/characters/character_components.h"
#include "battle/hud/battle_ui.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "core/sound/sound_manager.h"
#include "data/characters/data_character_enemy.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

REGISTER_COMPONENT(GoCharacterBase);

GoCharacterBase::GoCharacterBase() = default;
GoCharacterBase::~GoCharacterBase() = default;

// ── Setting up ──

void GoCharacterBase::FirstSetting() {
  // The flag is set on the way in, so a second call does nothing as long as it stands.
  if (std::exchange(_isFirstSetting, true)) return;
  _characterComponents.clear();
  // An enemy's body is still hidden, and what it hid in the life before must be found again.
  for (auto* component : Host().GetAllInChildren<CharacterComponentBase>(true))
    _characterComponents.emplace_back(component);
  _characterAnimation = Get<CharacterAnimation>();
  _collisionEventHandler = GetOrAdd<CollisionEventHandler>();
  Collider = Get<engine::Collider>();
  // The order counts: FindBody sets the root and the model in which the next two search, and the
  // materials go to the visuals found last.
  FindBody();
  FindAnimation();
  FindVisuals();
  BattleUtil::SetBattleMaterialsAsync(_meshRenderers, "Battle").Forget();
  IsAutoUpdateRotation = false;
  InitializeFieldObject(&Host(), CharacterRoot.Get(), 30);
  ApplyMoveType();
}

void GoCharacterBase::FindBody() {
  ShieldRoot = Host().Find("ShieldRoot");
  if (ShieldRoot) ShieldRoot->SetActive(true);
  // Found once and kept, with its height. ApplyMoveType lifts the root of a flyer to 1.5, and a
  // later life would take that for the body's own height.
  if (!CharacterRoot) {
    CharacterRoot = Host().Find("CharacterRoot");
    if (CharacterRoot) _ownHeight = CharacterRoot->LocalPosition().y;
  }
  // The body itself stands in, so that the steps after this have a root to work with.
  if (!CharacterRoot) {
    LogError("CharacterRoot not found");
    CharacterRoot = Host();
  }
  CharacterRoot->SetActive(true);
  // The model is the first child, or the root itself if it has none, so it is never null for the
  // searches below.
  CharacterModeling = CharacterRoot->ChildCount() > 0 ? &CharacterRoot->Child(0) : CharacterRoot.Get();
  BoneRoot = CharacterModeling->Find("Bip001");
  ShootPoint = CharacterModeling->GetInChildren<BattleShootPoint>();
  _headNubTransform = CharacterRoot->Find("Bip001 HeadNub");
  auto* hitBox = Host().Find("HitBoxForMissile");
  _hitBoxForMissile = hitBox ? &hitBox->GetOrAdd<CollisionEventHandler>() : nullptr;
  // With a separate box for missiles the body itself ignores them, or one missile could count for
  // both.
  if (hitBox) _collisionEventHandler->SetIgnoreLayer(Layer::Missile);
}

void GoCharacterBase::FindVisuals() {
  _meshRenderers.clear();
  for (auto* visual : CharacterRoot->GetAllInChildren<WorldVisual>(true)) _meshRenderers.emplace_back(visual);
}

void GoCharacterBase::FindAnimation() {
  // The animation belongs on the object with the Animator: the body if it has one, otherwise the
  // model.
  auto& holder = Get<Animator>() ? Host() : *CharacterModeling;
  if (!_characterAnimation) _characterAnimation = holder.GetOrAdd<CharacterAnimation>();
  _characterAnimation->Initialize(&holder, this);
  _extensionCharacterAnimation = Get<CharacterAnimationGroupComponent>();
  if (!_extensionCharacterAnimation) return;
  for (auto& animation : _extensionCharacterAnimation->Animations)
    if (animation) animation->Initialize(&animation->Host(), this);
}

// Remembers how the Root bone is turned and turns it back when the result is disposed. The caller
// must hold the result, for dropping it restores the rotation at once. Without such a bone it is
// empty and does nothing.
ScopedSubscription GoCharacterBase::KeepRootRotation() const {
  Ptr root = CharacterModeling->Find("Root");
  if (!root) return {};
  return Subscription::FromAction([root, rotation = root->LocalRotation()] {
    if (root) root->SetLocalRotation(rotation);
  });
}

void GoCharacterBase::ApplyMoveType() {
  bool isPlayer = MyTeam() == E_Team::Player;
  bool isFixed = Data->MoveType == E_MoveType::Fixed;
  if (isFixed && isPlayer) {
    LogError("Invalid setting : {}", Data->Prefab);
    return;
  }
  // Another kind of enemy may have had this body before.
  Host().SetLayer(isFixed ? Layer::EnemyFixed : _ownLayer);
  // Nothing pushes it into the ground or the air.
  if (auto* body = Rigidbody()) body->frozen = {isFixed, true, isFixed};
  Tween::KillAll(*CharacterRoot);  // its last fall or flight may have been broken off
  // Only the height is put back; a flyer of the life before may have left the root at 1.5.
  if (Data->MoveType != E_MoveType::Flying) {
    auto place = CharacterRoot->LocalPosition();
    CharacterRoot->SetLocalPosition({place.x, _ownHeight, place.z});
    return;
  }
  // The root is lifted while the body stays on the ground. The flying layer replaces the one set
  // above, so this has to come later.
  CharacterRoot->SetLocalPosition({0, 1.5f, 0});
  Host().SetLayer(isPlayer ? Layer::PlayerFlying : Layer::EnemyFlying);
  LogTrace("{} set flying layer", Host().Name());
}

// `activeOnly` concerns the additional animations; the main one is handled first in either case.
void GoCharacterBase::ForEachAnimation(const std::function<void(CharacterAnimation&)>& action,
                                       bool activeOnly) {
  if (_characterAnimation) action(*_characterAnimation);
  if (!_extensionCharacterAnimation) return;
  for (auto& animation : _extensionCharacterAnimation->Animations)
    if (animation && (!activeOnly || animation->Host().ActiveInTree())) action(*animation);
}

// Bodies are used again: nothing of the life before may be left.
void GoCharacterBase::ResetLife() {
  // Comes first: what is tied to Life() further down must belong to the new life and not to the
  // old one.
  _lives.Renew();
  if (auto battle = BattleManager::Instance())
    Subscription::FromAction([this] { EndLife(); }).AddTo(battle.Life()).AddTo(Life());
  Subscription::FromAction([this] {
    if (_treeOwner) _treeOwner->StopBehaviour();
  }).AddTo(Life());
  StopRoutines();
  // Assigns just the CharacterState part of this object, so all its fields go back to their
  // defaults at once. A field kept outside it has to be reset by hand here.
  static_cast<CharacterState&>(*this) = CharacterState();
  _velocity = {};
  ClearExternalVelocity();
  BattleFieldObject::SetTarget(nullptr);
  CurrentTargetForAI = nullptr;
  LastLookTargetPosition = {};
  if (auto* body = Rigidbody()) body->velocity = {};
  // These are still the visuals gathered before this reset, and some may have been destroyed
  // since.
  for (auto& visual : _meshRenderers) {
    if (!visual) continue;
    visual->overrides.Clear();
    if (visual->coat) visual->coat->Host().DestroyNow();  // it may have been frozen
  }
}

Task<> GoCharacterBase::InitializeAsync(Shared<DataCharacter> dataCharacter,
                                        std::shared_ptr<MissileManager> missileManager) {
  // Has to run before anything is built, because it ends the old life and wipes the state that the
  // steps below fill.
  ResetLife();
  _missileManager = std::move(missileManager);
  // Set before FirstSetting, which reads the move type from it.
  Data = std::move(dataCharacter);
  FirstSetting();
  WatchBody();
  _characterStatus = CreateStatusManager(Data);
  _moveSpeed = _characterStatus->MoveSpeed();
  _missileShooter = CreateMissileShooter();
  _missileShooter->SetParentCharacter(this);
  _timeEffectManager = std::make_shared<TimeEffectManager>(*this);
  // Needed for a body that has died before, since dying switched its collision off.
  CollisionActivate();
  // The scale must be set before the head is placed and the body measured, as both reckon with it.
  Host().SetLocalScale(Data->Scale);
  PlaceHead();
  MeasureBody();
  ApplyAttackSpeed(_characterStatus->AtkSpeed());
  WatchStatus();
  _timeEffectManager->Play();
  _damageTimeChecker.Clear();
  _damageTimeChecker.AddCheck(E_DamageType::GroundTrap, 0.5f);
  for (auto& component : _characterComponents) {
    if (!component) continue;
    LogTrace("Detected a character component => {}: {}", component->Host().Name(),
             component->GetClass().name);
    // They come after status, shooter and time effects, so that they find a finished character.
    component->Initialize(*this);
  }
  UpdateRotation();
  // The blackboard may still hold the scale of an earlier slowdown; PaceTree writes the current
  // one at each step.
  if (_treeOwner && _treeOwner->Blackboard) _treeOwner->Blackboard->Set("TimeScale", 1.0f);
  return Task<>::FromResult();
}

void GoCharacterBase::WatchBody() {
  // Body and missile box report to the same method, so a hit counts alike wherever it lands.
  auto watch = [this](CollisionEventHandler& handler) {
    handler.OnCollisionDamageEvent
        .Subscribe([this](ICollisionAttacker* attacker) { OnCollisionDamageEvent(*attacker); })
        .AddTo(Life());
  };
  watch(*_collisionEventHandler);
  if (_hitBoxForMissile) watch(*_hitBoxForMissile);

  // It stops running when it has stood still for two frames.
  _disposeIdle.Dispose();
  _disposeIdle = EveryLateFrame().Subscribe([this, first = glm::vec3(0), isSecond = false]() mutable {
    // Frames go in pairs: the first notes the velocity, the second compares it. A single frame
    // without a call to Move therefore doesn't break the run.
    if (!std::exchange(isSecond, !isSecond)) {
      first = _velocity;
    } else if (first == _velocity && !IsMoving() && IsTransitionIdle() && _characterAnimation->IsRunning()) {
      Idle();
    }
  });
  _disposeIdle.AddTo(Life());
}

void GoCharacterBase::MeasureBody() {
  auto* capsule = Get<CapsuleCollider>();
  // Without a capsule, radius and mark size stay as they are.
  if (!capsule) return;
  // A radius of 0.5 at scale 2 gives 1.0 and a medium mark. Exactly 1.5 is already large, exactly
  // 0.9 still small.
  ColliderRadius = capsule->radius * Host().LocalScale().x;
  TargetMarkSize = ColliderRadius >= 1.5f  ? E_TargetMarkSize::Large
                   : ColliderRadius > 0.9f ? E_TargetMarkSize::Medium
                                           : E_TargetMarkSize::Small;
}

void GoCharacterBase::WatchStatus() {
  // Null for anyone but an enemy, who then can't be a boss.
  auto* enemy = dynamic_cast<DataCharacterEnemy*>(Data.get());
  bool isBoss = enemy && enemy->Grade == E_EnemyGrade::Boss;
  _characterStatus->OnUpdateAttackSpeed.Subscribe([this](int speed) { ApplyAttackSpeed(speed); })
      .AddTo(Life());
  // The event doesn't wait for the dying, which goes on for several frames by itself.
  _characterStatus->OnDie.Subscribe([this] { DieAndTell().Forget(); }).AddTo(Life());

  CreateHpBar();
  if (isBoss) CreateBossHpBar();
  // Without a bar there is nothing to show, and changes of the hit points aren't followed either.
  if (!_gaugeBar) return;
  auto bossHp = [enemies = BattleManager::Instance()->EnemyManager] {
    return enemies->GetCombinedBossHpParam();
  };
  // A boss who is just being made isn't yet among those of the field.
  auto first = _characterStatus->GetHpInfo();
  // With 1000 of his own and 0 on the field the bars begin at 1000; if the bosses together have
  // 3000, they begin at that.
  if (isBoss && bossHp().MaxHp > first.MaxHp) first = bossHp();
  _gaugeBar->UpdateGauge(first);
  if (_gaugeBossBar) _gaugeBossBar->UpdateGauge(first);
  _characterStatus->OnUpdateHp
      .Subscribe([this, bossHp](const CharacterStatus::HpParam& hp) {
        // From here on the small bar shows the hit points that were reported and the boss bar
        // those of all bosses together.
        if (_gaugeBar) _gaugeBar->UpdateGauge(hp);
        if (_gaugeBossBar) _gaugeBossBar->UpdateGauge(bossHp());
      })
      .AddTo(Life());
}

std::shared_ptr<MissileShooter> GoCharacterBase::CreateMissileShooter() {
  return CreateMissileShooterWithTeam(MyTeam());
}

// Makes a new shooter at each call, with the missile manager that InitializeAsync was given, so it
// is of use after that.
std::shared_ptr<MissileShooter> GoCharacterBase::CreateMissileShooterWithTeam(E_Team team) {
  return MissileShooter::Create(_missileManager, team, &Host());
}

bool GoCharacterBase::IsActive() const { return Host().ActiveInTree() && !_hideByAnimation; }

bool GoCharacterBase::IsCollisionActive() const {
  auto* collider = _collisionEventHandler->GetCollider();
  return collider && collider->Enabled();
}

void GoCharacterBase::CollisionActivate() {
  _collisionEventHandler->Activate();
  if (_hitBoxForMissile) _hitBoxForMissile->Activate();
}

// Both go off together; if the box stayed on, missiles would still hit.
void GoCharacterBase::CollisionDeactivate() {
  _collisionEventHandler->Deactivate();
  if (_hitBoxForMissile) _hitBoxForMissile->Deactivate();
}

void GoCharacterBase::ClearResources(bool clearAnimationResources) {
  // Life ends first, so that nothing tied to it works on parts that are being destroyed.
  EndLife();
  BattleFieldObject::ClearResources(true);
  // The flag decides about CharacterAnimation alone; the Animators below are destroyed in either
  // case.
  if (clearAnimationResources && _characterAnimation) _characterAnimation->Destroy();
  for (auto* animator : Host().GetAllInChildren<Animator>(true)) animator->Destroy();
}

// ── Dying ──

Task<> GoCharacterBase::DieAnimationAsync(bool) { return _characterAnimation->DieAsync(); }

Task<> GoCharacterBase::DieAndTell() {
  // A second call must stop here. DieProcessAsync would return to it at once, and OnDie would be
  // published again before the first dying is over.
  if (_isInDieProcess) co_return;
  co_await DieProcessAsync(true);
  OnDie.Publish(this);
}

Task<> GoCharacterBase::DieProcessAsync(bool showEffect) {
  if (std::exchange(_isInDieProcess, true)) co_return;
  // One that dies in a jump lands first, so what follows happens on the ground.
  co_await Life().Until([this] { return !_isJump; });
  HideHpBarByDie().Forget();
  // Told before the last animation, while place and status can still be read. The special skills
  // that act on dying hang on this.
  OnDieBefore.Publish(this);
  Stop();
  if (Data->MoveType == E_MoveType::Flying) {
    auto place = CharacterRoot->LocalPosition();
    // Not awaited: a flyer sinks while its last animation already plays.
    Tween::LocalMove(*CharacterRoot, {place.x, 0, place.z}, 0.2f).Forget();
  }
  CollisionDeactivate();
  auto life = Life();
  // The wait belongs to the life that is ending, not to one the body may begin later.
  co_await life.Wait(DieAnimationAsync(showEffect));
  // A last animation may end with the light on, as the countdown of the explosion does.
  SetRimLight(false);
  Clear();
  // Lowered at the very end, so that calls made during the dying are dropped.
  _isInDieProcess = false;
}

// ── Moving ──

void GoCharacterBase::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  if (IsDie() || IsCantControlState()) return;
  BattleFieldObject::Move(direction, power, lookDirection, true);
  // Kept above zero, so the running animation never gets a rate of 0.
  float speed = std::max(MoveSpeed() * power, 0.001f);
  if (isMoveAnimation) {
    float normal = Data->DefaultMoveSpeedForAnimation;
    // The legs keep up with the ground: speed 6 with a normal speed of 4 plays at 1.5. Without a
    // normal speed it plays at 1.
    float rate = normal > 0 ? speed / normal : 1;
    ForEachAnimation(
        [rate](CharacterAnimation& animation) {
          if (!animation.Animator()) return;
          animation.SetMoveSpeed(rate);
          animation.Run();
        },
        true);
  }
  PuffDust();
  // A vehicle drives where it looks.
  if (Data->IsVehicle) _velocity = Host().Forward() * speed;
}

void GoCharacterBase::PuffDust() {
  constexpr float dustTime = 0.24f;
  // Counts while it moves, as Move is what calls this, and in the time of its team.
  _curMoveDustTime += BattleTime::GetDeltaTime(MyTeam());
  // The count isn't reset here, so one that was hidden puffs as soon as it is seen moving again.
  if (_curMoveDustTime <= dustTime || DustEffect().empty() || !IsActive()) return;
  _curMoveDustTime = 0;
  BattleUtil::CreateEffectAsync("Common/" + DustEffect(), Position(), 2).Forget();
}

const std::string& GoCharacterBase::DustEffect() const {
  // Returned by reference, so the empty name must outlive the call. A kind that raises dust gives
  // its own.
  static const std::string none;
  return none;
}

void GoCharacterBase::RandomMoveSound(float power, const std::vector<std::string>& soundList,
                                      std::function<void()> onComplete) {
  // Without sounds `onComplete` isn't called either.
  if (soundList.empty()) return;
  auto& sound = soundList[static_cast<size_t>(Random::Sound(static_cast<int>(soundList.size())))];
  float normal = Data->DefaultMoveSpeedForAnimation;
  float speed = _characterStatus->MoveSpeed() * std::min(power, 1.0f);  // a rush would thunder
  // The volume follows the speed: 4 against a normal speed of 5 gives 0.8.
  float volume = std::max(speed, 0.001f) / (normal > 0 ? normal : 1);
  SoundManager::Instance().PlaySe(sound, {.volumeScale = volume, .onComplete = std::move(onComplete)});
}

void GoCharacterBase::Idle() {
  ForEachAnimation([](CharacterAnimation& animation) { animation.Idle(); }, true);
  _velocity = {};
}

void GoCharacterBase::PhysicsStep() {
  // Done before the checks below, so the tree is paced even if the body is kinematic or has no
  // rigid body.
  if (_treeOwner) PaceTree();
  auto* body = Rigidbody();
  if (!body || body->isKinematic) return;
  if (!IsMoveFixedUpdate()) {
    // One that is pushed flies on, unless it is dead or held.
    if (IsDie() || _timeEffectManager->IsSnare) body->velocity = {};
    return;
  }
  BattleFieldObject::PhysicsStep();
  // After the move, as it corrects the place that was reached.
  KeepInRoom();
}

void GoCharacterBase::PaceTree() {
  float scale = BattleTime::GetTimeScale(MyTeam());
  if (_treeOwner->Blackboard) _treeOwner->Blackboard->Set("TimeScale", scale);
  // When its team's time stands still, the tree is paused. ContinueTree starts it again at a later
  // step, once the scale is back.
  if (scale == 0) return _treeOwner->PauseBehaviour();
  _treeOwner->UpdateInterval = scale == 1 ? 0 : BattleTime::GetFixedTickTime(MyTeam());
  ContinueTree();
}

void GoCharacterBase::ContinueTree() {
  // A tree that PauseLogic stopped stays so, and so does one whose character is held. PaceTree
  // asks again at each step, so nobody has to wake it after a hold.
  if (_treeOwner && _treeOwner->IsPaused() && !IsAiPaused && !IsHeld()) _treeOwner->StartBehaviour();
}

bool GoCharacterBase::IsHeld() const {
  return _isThrown || BattleTime::GetTimeScale(MyTeam()) == 0 ||
         (_timeEffectManager && _timeEffectManager->HoldsCharacter());
}

void GoCharacterBase::KeepInRoom() {
  auto battle = BattleManager::Instance();
  // Once the room is cleared the bounds no longer hold it back.
  if (!battle || !battle->Stage || battle->IsRoomClear || !CheckOutBound()) return;
  auto position = Position();
  if (!battle->Stage->BackgroundManager->WorldBound.Contains(position))
    Host().SetPosition(BattleUtil::GetNearestPosition(position));
}

// ── Its own will ──

void GoCharacterBase::PauseLogic() {
  // Pausing the tree alone wouldn't last: the next physics step would start it again if this flag
  // weren't up.
  IsAiPaused = true;
  if (_treeOwner) _treeOwner->PauseBehaviour();
}

void GoCharacterBase::ResumeLogic() {
  IsAiPaused = false;
  // If it is still held, the tree stays paused and PaceTree starts it later.
  ContinueTree();
}

void GoCharacterBase::RestartLogic() {
  IsAiPaused = false;
  // Unlike ResumeLogic, this doesn't ask whether it is held.
  if (_treeOwner) _treeOwner->RestartBehaviour();
}

// ── Attacking ──

void GoCharacterBase::AimAt(const Object* target) {
  // Without a target it shoots where it looks.
  if (!target) {
    _shootDirection = Host().Forward();
    return;
  }
  _shootDirection = UnitOf(target->Position() - Position());
}

Task<> GoCharacterBase::AttackAsync(std::string trigger, Ptr<Object> target) {
  if (IsDie() || IsCantControlState()) return Task<>::FromResult();
  AimAt(target.Get());
  ForEachAnimation([&](CharacterAnimation& animation) {
    // The main animation is left out here because it is started below, and its task is the one the
    // caller waits for.
    if (&animation != _characterAnimation.Get()) animation.Attack(trigger);
  });
  return _characterAnimation->AttackAsync(trigger);
}

void GoCharacterBase::AttackWithoutMotion(int skillIndex, E_CharacterPosition position, Object* target,
                                          bool useShootPointSpecial) {
  if (IsDie() || IsCantControlState()) return;
  AimAt(target);
  auto from = GetPosition(position);
  // A height of 0.6 is kept. On or below the ground it becomes 0.1, and above 1 the usual height
  // for shots.
  if (from.y <= 0)
    from.y = 0.1f;
  else if (from.y > 1)
    from.y = BattleManager::DefaultShootPosUp.y;
  auto* shootPoint = useShootPointSpecial && ShootPoint ? ShootPoint->ShootPointSpecial(skillIndex) : nullptr;
  ShootMissile(GetSkill(skillIndex), from, nullptr, shootPoint);
}

void GoCharacterBase::ApplyAttackSpeed(int speed) {
  float rate = static_cast<float>(speed) / 100;
  // A speed of 150 gives 1.5. Zero or less would stop the attack animation or turn it round, so it
  // becomes 0.1.
  if (rate <= 0) {
    LogError("{} invalid Speed 0f", Host().Name());
    rate = 0.1f;
  }
  ForEachAnimation([rate](CharacterAnimation& animation) {
    if (animation.Animator()) animation.SetAttackSpeed(rate);
  });
}

// ── Places on it ──

Object* GoCharacterBase::HeadTransformForUI() {
  if (_headTransformForUI || !CharacterRoot) return _headTransformForUI.Get();
  // A head already in the body is taken where it is. No height is measured for it, and without one
  // PlaceHead leaves it alone.
  _headTransformForUI = CharacterRoot->Find("AUTO_HEAD");
  if (_headTransformForUI) return _headTransformForUI.Get();
  float height = 0;
  if (_headNubTransform)
    height = _headNubTransform->Position().y;
  else
    for (auto& visual : _meshRenderers)
      if (visual) height = std::max(height, visual->WorldBounds().Size().y);
  // Kept free of the root's scale, so that PlaceHead can reckon with another one in a later life.
  _headHeight = height / CharacterRoot->Scale().y;
  _headTransformForUI = Object::Create("AUTO_HEAD", CharacterRoot.Get());
  PlaceHead();
  return _headTransformForUI.Get();
}

// The body's next owner may have another size.
void GoCharacterBase::PlaceHead() {
  if (!_headTransformForUI || !_headHeight) return;
  float scale = CharacterRoot->Scale().y;
  // The limits are meant in world units, so it is scaled first and divided again afterwards. A
  // height of 1.2 at scale 2 gives 2.9, which is 1.45 locally; at scale 4 it gives 5.3, cut to
  // 3.5, which is 0.875.
  _headTransformForUI->SetLocalPosition({0, std::clamp(*_headHeight * scale + 0.5f, 2.0f, 3.5f) / scale, 0});
}

glm::vec3 GoCharacterBase::TopPosition() const {
  if (_headNubTransform) return _headNubTransform->Position();
  float height = 0;
  for (auto& visual : _meshRenderers) {
    if (!visual) continue;
    auto layer = visual->Host().Layer();
    // Visuals on other layers don't make it taller.
    if (layer == Layer::Player || layer == Layer::Enemy || layer == Layer::Pet)
      height = std::max(height, visual->WorldBounds().Size().y);
  }
  return CharacterRoot->Position() + glm::vec3(0, height, 0);
}

glm::vec3 GoCharacterBase::GetPosition(E_CharacterPosition position) {
  if (position == E_CharacterPosition::Top) return HeadTransformForUI()->Position();
  auto place = Position();
  if (position == E_CharacterPosition::Center)
    place.y += (HeadTransformForUI()->Position().y - place.y) * 0.5f;
  return place;
}

}  // namespace Korvane
