/*
 * Takes a reusable missile through one shot: readying, launch, flight and the effects around it.
 * Initialize wipes what the last shot left, attaches skills and subscribes to the collider;
 * ShootAsync then waits out any delay and ShootInternal sets it flying. From there OnStep does the
 * work of each physics step, from following the shooter and ageing to growing, spinning and
 * sending out further missiles, and any of these may end the shot. Whatever waits across frames
 * therefore keeps the Life() it began with and asks it before touching the missile again. The
 * target search shares one list of characters per side among all missiles.
 */
#include "battle/missiles/go_missile_base.h"

#include "battle/characters/go_character_base.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/missiles/missile_manager.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/missiles/missile_skill_base.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/condition_property_up.h"
#include "battle/rules/directions.h"
#include "battle/rules/team_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/models/missile_body.h"
#include "core/sound/sound_manager.h"
#include "data/characters/units.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"
#include "engine/physics/physics_world.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(GoMissileBase);

GoMissileBase::GoMissileBase() = default;
GoMissileBase::~GoMissileBase() = default;

// ── Making ready ──

void GoMissileBase::OnCreated() {
  // Found before OnAwake, so that kinds of missile can already use the handler there. It is
  // switched off at the end and comes on again through the timer in ShootInternal.
  FindCollisionHandler();
  for (auto* trail : Host().GetAllInChildren<TrailRenderer>(true)) _trailRenderers.emplace_back(trail);
  for (auto* particles : Host().GetAllInChildren<ParticleSystem>(true)) _particles.emplace_back(particles);
  _animation = Get<AnimationClipPlayer>();
  OnAwake();
  _collisionEventHandler->Deactivate();
}

// Takes the handler from the settings, else from a child, else adds one. After this the pointer is
// set, which is why the other methods use it without asking.
void GoMissileBase::FindCollisionHandler() {
  if (!_collisionEventHandler)
    _collisionEventHandler = Host().GetInChildren<Korvane::CollisionEventHandler>(true);
  if (!_collisionEventHandler) _collisionEventHandler = Host().Add<Korvane::CollisionEventHandler>();
  _collisionEventHandler->GetCollider();
}

void GoMissileBase::Initialize(std::shared_ptr<MissileManager> manager, E_Team myTeam,
                               Shared<DataMissile> data, std::shared_ptr<DamageParameter> damageParameter,
                               std::shared_ptr<Korvane::MissileShooter> shooter,
                               std::optional<glm::vec3> targetPos, int inheritCount) {
  // A new life begins before anything else, so that all subscriptions made below with
  // AddTo(Life()) belong to this shot and not to the one before.
  _lives.Renew();
  // Assigning to the base part resets every field of MissileUse at once, the target, volume and
  // skill bonuses among them. Setters such as SetTarget must therefore be called after Initialize,
  // or their values are lost. Fields declared in GoMissileBase itself are not touched and need
  // their own reset, as OnDestroyEvent gets below.
  static_cast<MissileUse&>(*this) = MissileUse();
  _manager = std::move(manager);
  MyTeam = myTeam;
  _data = std::move(data);
  _damageParameter = std::move(damageParameter);
  _shooter = std::move(shooter);
  OnDestroyEvent = {};

  auto& damage = *_damageParameter;
  // The element that came with the damage stays only if it is not neutral and the data lets the
  // character's element apply. In either other case the missile's own element replaces it.
  if (damage.ElementType == E_ElementType::Neutral || !_data->ApplyCharacterElementType())
    damage.ElementType = _data->ElementType;
  // Melee missiles trade the Missile damage type for MeleeMissile. The parameter is changed in
  // place, so the check keeps a parameter that has the type already from getting it twice.
  if (Master().IsMeleeMissile == 1 && !damage.IsDamageType(E_DamageType::MeleeMissile)) {
    damage.AddDamageType(E_DamageType::MeleeMissile);
    std::erase(damage.DamageTypes, E_DamageType::Missile);
  }

  if (auto* body = Host().GetInChildren<MissileBody>(true))
    body->Dress(MyTeam != E_Team::Player, damage.ElementType);
  _inheritCount = inheritCount;
  // Set before AttachSkills, since skills add to this number through AddMaxPenetrateCount and a
  // later assignment would wipe out their share.
  _maxPenetrateCount = Master().Penetration;
  _parent = damage.Executor;
  bool isLinked = Master().LinkParentMove == 1 || Master().LinkParentDirection == 1 ||
                  _data->MissileType == E_MissileLogicType::Lazer;
  // Once that character is gone its body may be another's.
  if (auto* character = isLinked && _parent ? _parent->Get<GoCharacterBase>() : nullptr)
    Subscription::FromAction([this] { _parent = nullptr; }).AddTo(character->Life()).AddTo(Life());
  if (_animation && _animation->Clip()) {
    _animation->Pause();
    _animation->SetNormalizedTime(0);
  }
  // The reset above has cleared _shootPointRoot, so it is looked up anew among the direct
  // children. If several are called "Root", the last one counts.
  _effectRoots.clear();
  for (int i = 0; i < Host().ChildCount(); ++i) _effectRoots.emplace_back(Host().Child(i));
  for (auto& child : _effectRoots)
    if (child->Name() == "Root") _shootPointRoot = child;
  ResetShootPointRoot();

  // Skills come before WatchColliders, which asks once whether OnTeamContactEvent has subscribers.
  // An enemy missile whose skill subscribed later would still pass through its friends without a
  // contact.
  AttachSkills();
  WatchColliders();
  if (Master().ObstacleForwardOnly == 1 && _manager->ForwardOnlyBoxPool) AttachForwardOnlyBox();
  OnInitialized(targetPos);
}

void GoMissileBase::AttachSkills() {
  MissileSkills skills;
  // Works on copies, because merging changes a skill and the originals serve other shots too.
  for (auto& own : _data->SelfMissileSkills) skills.push_back(own->Copy());
  if (_data->DataMissileSkillsFromExternal) {
    for (auto& skill : *_data->DataMissileSkillsFromExternal) {
      if (!skill) continue;
      // An outside skill is merged into the first one of its type. If there is none, or Merge
      // refuses, it is added beside the others, so one type can occur twice.
      auto same = std::ranges::find(skills, skill->SkillType, [](auto& s) { return s->SkillType; });
      if (same == skills.end() || !(*same)->Merge(*skill)) skills.push_back(skill->Copy());
    }
  }

  // Made before the handlers below, as AddConditionPropertyUp writes into this list without
  // checking that it exists.
  _conditionProperties = MakeRecycled<ConditionPropertyUps>();
  auto bonuses = MakeRecycled<MonsterDamageBonuses>();
  _missileSkills.clear();
  for (auto& skill : skills) {
    if (skill->MonsterDamageBonus) bonuses->push_back(skill->MonsterDamageBonus);
    if (auto handler = MissileSkillFactory::Get(*this, skill)) _missileSkills.push_back(std::move(handler));
  }
  if (Master().AddCritical > 0)
    _conditionProperties->push_back(std::make_shared<ConditionPropertyUp>(
        ConditionPropertyUp::E_Condition::Always, 0, ConditionPropertyUp::E_Property::Critical,
        Master().AddCritical));
  auto& external = _data->DamageBonusListFromExternal;
  bonuses->insert(bonuses->end(), external.begin(), external.end());

  _damageParameter->SetMonsterDamageBonus(bonuses);
  _damageParameter->SetConditionPropertyUp(_conditionProperties);
  _damageParameter->SetApplyCritical(Master().ApplyCriticalRate == 1);
  _damageParameter->IsAreaOfEffect = Master().IsAreaOfEffect == 1;
  _damageParameter->ApplyShooterAsKnockbackOrigin = Master().ApplyShooterAsKnockbackOrigin == 1;
}

void GoMissileBase::WatchColliders() {
  if (auto* collider = _collisionEventHandler->GetCollider()) {
    // Missiles of one team have no business with each other, nor have most shots of enemies with the friends
    // whom they fly through.
    PhysicsWorld::SetSide(*collider, 1 + static_cast<int>(MyTeam));
    // Decided once for each shot. Missiles of other sides meet all layers, while those of enemies
    // leave out the enemy layer unless somebody listens for contacts with friends.
    bool meetsFriends = MyTeam != E_Team::Enemy || OnTeamContactEvent.HasSubscribers();
    PhysicsWorld::MeetOnly(*collider, meetsFriends ? engine::allLayers : ~BattleUtil::LayerMaskEnemy);
  }
  // The handler stays with the object from shot to shot. Without AddTo(Life()) a missile on its
  // third shot would handle each touch three times.
  _collisionEventHandler->OnEnterTrigger
      .Subscribe([this](const Ptr<engine::Collider>& collider) { CommonCollisionProcess(*collider, false); })
      .AddTo(Life());
  _collisionEventHandler->OnExit
      .Subscribe([this](const Ptr<engine::Collider>& collider) {
        // Neither side nor target is checked here: whichever character leaves the collider is
        // reported, and things without a character are passed over.
        Ptr character = collider->Host().Get<GoCharacterBase>();
        if (!character) return;
        OnAttackLeaveEvent.Publish({collider, character});
        if (IsScripted()) _shooter->OnLeaveCharacter.Publish({character, *this});
      })
      .AddTo(Life());
  auto battle = BattleManager::Instance();
  if (Master().RemoveAfterRoomClear > 0 && battle)
    battle->OnBattleClear.Subscribe([this] { ForceDestroy(true); }).AddTo(Life());
}

// Rents a second collider that looks for obstacles only ahead. Its touches go to
// ObstacleCollisionProcess, and what is published on OnCollisionObstacleEvent comes back into
// CommonCollisionProcess marked as an obstacle hit. The box belongs to the missile until
// OnDestroyEvent, which hands it back to the pool.
void GoMissileBase::AttachForwardOnlyBox() {
  auto pool = _manager->ForwardOnlyBoxPool;
  auto& box = pool->Rent();
  box.SetParent(&Host(), false);
  box.SetLocalRotation({1, 0, 0, 0});  // not as the last missile left it
  auto* collider = _collisionEventHandler->GetCollider();
  // Boxes and spheres have a center that may lie off the object's origin, and the rented box is
  // put there. For other shapes it sits at the origin.
  bool hasCenter = dynamic_cast<BoxCollider*>(collider) || dynamic_cast<SphereCollider*>(collider);
  box.SetLocalPosition(hasCenter ? collider->center : glm::vec3(0));
  auto& handler = box.GetOrAdd<Korvane::CollisionEventHandler>();
  if (auto* ahead = handler.GetCollider()) {
    PhysicsWorld::MeetOnly(*ahead, ~MaskOf(Layer::Missile));
    PhysicsWorld::TellLast(*ahead);  // a chest feels the missile itself before this ends it
  }
  auto touches = handler.OnEnterTrigger.Subscribe(
      [this](const Ptr<engine::Collider>& other) { ObstacleCollisionProcess(*other); });
  OnCollisionObstacleEvent
      .Subscribe([this](const Ptr<engine::Collider>& other) { CommonCollisionProcess(*other, true); })
      .AddTo(Life());
  OnShootEvent.Subscribe([box = Ptr(box)] { box->SetActive(true); }).AddTo(Life());
  OnDestroyEvent.Subscribe([pool, box = Ptr(box), touches]() mutable {
    // Ended by hand because the box goes on to another missile, whose obstacles would otherwise be
    // reported to this one as well. It is also taken off its parent before it goes back.
    touches.Dispose();
    if (!box) return;
    box->SetParent(nullptr);
    pool->Return(*box);
  });
}

void GoMissileBase::SetShootPointRoot(Object* shootPoint, glm::vec3 shootPointOffset) {
  // Moves only the child that is seen. The missile itself, from which flight and targeting are
  // reckoned, stays where it is.
  if (shootPoint && _shootPointRoot) _shootPointRoot->SetPosition(shootPoint->Position() + shootPointOffset);
}

void GoMissileBase::ResetShootPointRoot() {
  if (_shootPointRoot) _shootPointRoot->SetLocalPosition({0, 0, 0});
}

void GoMissileBase::SetShootPointRootLocalPosition(const Object& shootPoint) {
  if (_shootPointRoot) _shootPointRoot->SetLocalPosition(shootPoint.LocalPosition());
}

const std::shared_ptr<Korvane::MissileShooter>& GoMissileBase::MissileShooter() {
  // Only a missile that was given no shooter makes its own, and only when one is first asked for.
  if (!_shooter) _shooter = Korvane::MissileShooter::Create(_manager, MyTeam, &Host());
  return _shooter;
}

// ── The shot ──

Task<> GoMissileBase::ShootAsync() {
  // Compares the chance with a roll that is at least 1, so a probability of 0 never shoots. A
  // failed roll ends the missile immediately, without effects.
  if (Master().ShootProbability < Random::Range(1, 1001)) co_return ForceDestroy(true);
  // Not awaited, so warning and start delay run side by side. With a warning of 1.5 seconds and a
  // delay of 1, the missile leaves half a second before the warning is due to end.
  if (Master().WarningTime > 0) ShowWarningAsync().Forget();
  if (Master().StartDelayTime > 0) co_await Life().Wait(BattleTime::Delay(MyTeam, Master().StartDelayTime));
  // The missile may have been ended during the delay, for instance because the room was cleared.
  if (!_flagDestroyed) ShootInternal();
}

void GoMissileBase::ShootInternal() {
  StartPositionByShoot = Host().Position();
  Host().SetActive(true);
  OnShootEvent.Publish(*this);
  // A subscriber may have ended the missile during the event, and nothing of the shot may start
  // after that.
  if (_flagDestroyed) return;
  // A missile with a clip leaves effect and sound to the clip, which calls OnAnimationCreateEffect
  // and OnAnimationCreateSE at its own moments. Doing both here would double them.
  if (_animation) {
    _animation->PlayAsync().Forget();
  } else {
    PlaySe(Master().CreateSE, Master().CreateSEDelay, _shootSeVolume);
    CreateCreateEffectAsync().Forget();
  }
  _collisionEventHandler->ColliderOnOffTimer(Master().ColliderStartDelay);

  // Skills add a share of the missile's own scale: a rate of 1.5 with a skill rate of 0.2 gives
  // 1.5 * 1.2 = 1.8.
  _flight.Scale = ConvertIntToRate(Master().Scale) * (1 + ConvertIntToRate(_addScaleByMissileSkill));
  Host().SetLocalScale(_flight.Scale);
  _flight.SpinSpeed = ConvertIntToRotationAngle(Master().Rotation);
  _flight.ParentPosition = _parent ? _parent->Position() : StartPositionByShoot;
  // Read again after OnShootEvent, since a subscriber may have moved the missile.
  // StartPositionByShoot keeps the place from before it.
  _startPosition = Host().Position();
  _elapsedTime = 0;
  _isFlying = true;
}

void GoMissileBase::OnStep() {
  if (!_isFlying || _flagDestroyed) return;
  float delta = BattleTime::GetDeltaTime(MyTeam);
  _elapsedTime += delta;
  // Holds the life this step began with. _flagDestroyed would not do, because Initialize clears
  // it: a missile ended and fired again within the step would look alive and be moved by the old
  // step.
  auto goesOn = [life = Life()] { return !life.IsOver(); };
  ResetCollider(delta);
  FollowParent();
  LoseLife(delta);
  if (goesOn()) Grow(delta);
  if (goesOn()) Spin(delta);
  if (goesOn()) MakeMoveMissiles(delta);
  if (goesOn()) OnFlight(delta);
}

void GoMissileBase::ResetCollider(float delta) {
  if (Master().ColliderResetTime <= 0) return;
  _flight.SinceReset += delta;
  if (_flight.SinceReset < Master().ColliderResetTime) return;
  // Time beyond the mark is dropped. With a reset time of 0.5 and steps of 0.2 the collider is
  // reset after 0.6 seconds, then again after 1.2.
  _flight.SinceReset = 0;
  _collisionEventHandler->ResetCollider();
}

void GoMissileBase::FollowParent() {
  if (!_parent) return;
  if (Master().LinkParentMove == 1) {
    auto position = _parent->Position();
    // Adds the way the shooter went since the last step instead of taking his place, so the
    // missile keeps its distance and its own movement: if he goes from 2 to 5, a missile at 10
    // comes to 13. ShootInternal sets the first ParentPosition, without which the first step would
    // add his whole position.
    Host().SetPosition(Host().Position() + position - _flight.ParentPosition);
    _flight.ParentPosition = position;
  }
  if (Master().LinkParentDirection == 1) Host().LookAt(Host().Position() + _parent->Forward());
}

void GoMissileBase::LoseLife(float delta) {
  // A lifetime of 0 or less means that time alone does not end the missile.
  if (Master().LifeTime <= 0) return;
  _flight.Life += delta;
  for (auto& particles : _particles)
    if (particles) particles->simulationSpeed = BattleTime::GetTimeScale(MyTeam);
  // EndLife takes at least a frame, and steps go on meanwhile. The flag lets only the first step
  // past the limit start it.
  if (_flight.Life <= Master().LifeTime || std::exchange(_flight.IsLifeOver, true)) return;
  EndLife().Forget();
}

Task<> GoMissileBase::EndLife() {
  // Taken before the wait, which a kind of missile may make longer. If the shot ends otherwise in
  // that time, the object may already fly again, and that new shot must not be ended here.
  auto life = Life();
  co_await CoroutineLifeTimeComplete();
  if (!life.IsOver()) DestroyProcess(E_MissileDestroyType::LifeTimeEnd, false);
}

Task<> GoMissileBase::CoroutineLifeTimeComplete() { co_await NextFrame(); }

void GoMissileBase::Grow(float delta) {
  float growth = ConvertIntToRate(Master().ScaleAccel) + ConvertIntToRate(_addScaleAccelByMissileSkill);
  if (growth == 0 || _elapsedTime < Master().ScaleAccelStartDelay) return;
  // At scale 1 and a growth of 0.5 a second, a step of 0.02 gives 1.01. A shrinking missile ends
  // below once it reaches 0, which takes a ScaleMin of 0 or less.
  _flight.Scale = glm::clamp(_flight.Scale + delta * growth, ConvertIntToRate(Master().ScaleMin),
                             ConvertIntToRate(Master().ScaleMax));
  Host().SetLocalScale(_flight.Scale);
  if (_flight.Scale <= 0) DestroyProcess(E_MissileDestroyType::LifeTimeEnd, false);
}

void GoMissileBase::Spin(float delta) {
  auto& row = Master();
  if ((row.Rotation == 0 && row.RotationAccel == 0) || _elapsedTime < row.RotationStartDelay) return;
  // A RotationLifeTime of 0 sets no limit. Past a limit the missile stops turning, but the clocks
  // below go on.
  if (row.RotationLifeTime == 0 || _flight.SpinTime <= row.RotationLifeTime) {
    if (row.RotationAccel != 0) {
      float change = ConvertIntToRotationAngle(row.RotationAccel) * delta;
      _flight.SpinSpeed =
          glm::clamp(_flight.SpinSpeed + (_flight.SpinsBack ? -change : change),
                     ConvertIntToRotationAngle(row.RotationMin), ConvertIntToRotationAngle(row.RotationMax));
    }
    OnRotation(_flight.SpinSpeed, delta);
  }
  _flight.SpinTime += delta;
  if (row.RotationInverseTime == 0) return;
  _flight.SinceTurn += delta;
  if (_flight.SinceTurn <= row.RotationInverseTime) return;
  // After each RotationInverseTime the speed starts from 0 and the acceleration changes its sign.
  // With a positive RotationAccel the missile swings back only if RotationMin is below 0, as the
  // clamp above would hold it otherwise.
  _flight.SinceTurn = _flight.SpinSpeed = 0;
  _flight.SpinsBack = !_flight.SpinsBack;
}

void GoMissileBase::OnRotation(float rotationSpeed, float delta) {
  // Multiplied from the left, so the turn is about the world's vertical axis however the missile
  // is tilted. At 60 degrees a second, a step of 0.5 turns it by 30.
  Host().SetRotation(glm::angleAxis(glm::radians(rotationSpeed * delta), glm::vec3(0, 1, 0)) *
                     Host().Rotation());
}

void GoMissileBase::MakeMoveMissiles(float delta) {
  if (_data->MoveMissileScript.empty() || delta <= 0) return;
  if (_data->MoveMissileLimitCount != 0 && _flight.MoveMissiles >= _data->MoveMissileLimitCount) return;
  _flight.SinceMoveMissile += delta;
  // The first missile waits for the start delay, later ones for the repeat time. With 1, 0.5 and a
  // limit of 3 they come after about 1, 1.5 and 2 seconds; a limit of 0 sets no end.
  if (_flight.SinceMoveMissile <
      (_flight.MoveMissiles == 0 ? _data->MoveMissileStartDelay : _data->MoveMissileRepeatTime))
    return;
  _flight.SinceMoveMissile = 0;
  ++_flight.MoveMissiles;
  CreateChildMissile(_data->MoveMissileScript);
}

void GoMissileBase::CreateChildMissile(const std::string& missileScript) {
  auto current = DamageParam();
  // The child gets a copy, because its Initialize writes element and damage types into the
  // parameter it is given, and this missile still hits with its own.
  auto damage = current->Copy(&Host(), current->AttackRate);
  auto script = std::make_shared<DataMissileScript>(missileScript);
  script->SetAttackType(_data->AttackType);
  script->SetElementType(damage->ElementType);
  script->SetWeaponType(_data->WeaponType);
  if (_data->IsOutsideRange) script->SetIsOutsideRange();
  if (_data->DataMissileSkillsFromExternal) {
    auto inherited = std::make_shared<MissileSkills>();
    // Skills with a LimitInheritCount of 0 are not handed on. They are left out of a new list, so
    // the shared one stays as it is.
    for (auto& skill : *_data->DataMissileSkillsFromExternal)
      if (skill && skill->LimitInheritCount != 0) inherited->push_back(skill);
    script->ApplyMissileSkills(inherited);
  }
  if (!_data->DamageBonusListFromExternal.empty())
    script->ApplyMonsterDamageBonus(_data->DamageBonusListFromExternal);
  MissileShooter()
      ->ShootAsync({.ShootPos = Host().Position(),
                    .Direction = Level(Host().Forward()),
                    .MissileScript = script,
                    .DamageParameter = damage,
                    .InheritCount = _inheritCount + 1,
                    .Target = _target,
                    .Team = MyTeam})
      .Forget();
}

// ── Speed ──

float GoMissileBase::StartSpeed() const {
  return static_cast<float>(_data->SpeedStart() + _addStartSpeedByMissileSkill);
}

float GoMissileBase::Accelerate(float speed, float delta) const {
  auto& row = Master();
  if (row.SpeedAccel == 0 || _elapsedTime <= row.SpeedAccelStartDelay) return speed;
  // At speed 300 and an acceleration of 200, half a second gives 400, or 350 if that is the
  // maximum. The limits hold only while accelerating: before the start delay, or without
  // acceleration, the speed comes back unchanged.
  return std::min(
      std::max(speed + delta * static_cast<float>(row.SpeedAccel), static_cast<float>(row.LimitSpeedMin)),
      static_cast<float>(row.LimitSpeedMax));
}

float GoMissileBase::WayOf(float speed, float delta) const {
  // Speeds are in hundredths of a unit a second: 500 over 0.02 seconds, without a bonus from
  // skills, makes 0.1 units.
  return delta * speed * (1 + ConvertIntToRate(_addSpeedRateByMissileSkill)) * 0.01f;
}

// ── Targets and skills ──

struct GoMissileBase::Standing {
  Ptr<GoCharacterBase> character;
  glm::vec3 position;
};

namespace {

// Whoever moves does so in frames or in physics steps.
int moveCount = 0;
[[maybe_unused]] const bool stations = Loop::AddStation(Phase::Step, [] { ++moveCount; }) &&
                                       Loop::AddStation(Phase::Update, [] { ++moveCount; });

bool CanBeFound(const Ptr<GoCharacterBase>& character) {
  return character && !character->IsDie() && !character->IsGimmick() && character->IsActive();
}

}  // namespace

// Listed once for all missiles of a side, as hundreds of them may find nobody in one step after another.
const std::vector<GoMissileBase::Standing>& GoMissileBase::Targets() const {
  // A list holds as long as no step or frame has begun since, the team is the same and its number
  // of characters has not changed. The number catches those who join in the middle of a step. The
  // -1 matches no count, so the first call fills the list.
  struct Known {
    int moves = -1;
    const ITeamManager* team = nullptr;
    size_t count = 0;
    std::vector<Standing> standing;
  };
  static auto& known = *new std::map<E_Team, Known>();
  static const std::vector<Ptr<GoCharacterBase>> nobody;
  auto* team = BattleUtil::GetTargetTeamManager(MyTeam);
  auto& characters = team ? team->Characters() : nobody;
  auto& [moves, listed, count, standing] = known[MyTeam];
  if (moves == moveCount && listed == team && count == characters.size()) return standing;
  moves = moveCount;
  listed = team;
  count = characters.size();
  standing.clear();
  for (auto& character : characters)
    if (CanBeFound(character)) standing.push_back({character, character->Position()});
  return standing;
}

Object* GoMissileBase::FindTarget() const {
  bool seesAll = Master().UpdateTarget == 1;
  auto& origin = seesAll && _parent ? *_parent : Host();
  auto position = origin.Position(), forward = origin.Forward();
  auto sight = static_cast<float>(Master().GuideAngle);
  // Most stand far outside its sight, which is quicker to tell than their angle.
  float leastAhead = std::cos(glm::radians(std::min(sight, 180.0f))) - 0.01f;
  auto isInSight = [&](glm::vec3 way) {
    return glm::dot(forward, way) >= leastAhead * glm::length(way) - 0.001f &&
           AngleBetween(forward, way) < sight;
  };
  Object* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (auto& [character, place] : Targets()) {
    auto way = place - position;
    float distance = glm::length(way);
    // Asked again here, because a listed character may have died since the list was made. Of two
    // at the same distance the first listed wins.
    if (distance >= least || (!seesAll && !isInSight(Level(way))) || !CanBeFound(character)) continue;
    nearest = &character->Host();
    least = distance;
  }
  return nearest;
}

void GoMissileBase::AddConditionPropertyUp(const ConditionPropertyUps& bonuses) {
  _conditionProperties->insert(_conditionProperties->end(), bonuses.begin(), bonuses.end());
}

MissileSkills GoMissileBase::GetMissileSkills() const {
  MissileSkills skills;
  for (auto& handler : _missileSkills) skills.push_back(handler->Data());
  return skills;
}

void GoMissileBase::RemoveSkillByType(E_MissileSkillType type) {
  auto isOfType = [type](auto& skill) { return skill && skill->SkillType == type; };
  // A copy keeps the handlers alive until they are released, and lets Release run when
  // _missileSkills no longer holds them.
  auto handlers = _missileSkills;
  std::erase_if(_missileSkills, [&](auto& handler) { return isOfType(handler->Data()); });
  for (auto& handler : handlers)
    if (isOfType(handler->Data())) handler->Release();
  if (std::ranges::any_of(_data->SelfMissileSkills, isOfType)) {
    _data = std::make_shared<DataMissile>(*_data);  // the weapon's next shot has them again
    std::erase_if(_data->SelfMissileSkills, isOfType);
  }
  if (!_data->DataMissileSkillsFromExternal) return;
  // The list is that of all missiles of its owner.
  auto rest = std::make_shared<MissileSkills>(*_data->DataMissileSkillsFromExternal);
  std::erase_if(*rest, isOfType);
  _data->DataMissileSkillsFromExternal = rest;
}

void GoMissileBase::ColliderTimer(float time) { _collisionEventHandler->ColliderOnOffTimer(time); }

// ── As an attacker ──

bool GoMissileBase::IsTargetTag(engine::Tag tag) const { return BattleUtil::IsTargetTag(MyTeam, tag); }

std::shared_ptr<DamageParameter> GoMissileBase::DamageParam() const {
  // The time is written at each call into the one shared parameter. Whoever wants to keep or
  // change it takes a copy, as CreateChildMissile does.
  _damageParameter->ElapsedTimeForMissile = _elapsedTime;
  return _damageParameter;
}

const std::string& GoMissileBase::KeyForDamageTimeCheck() const {
  // With the id as key, all missiles of that id count as one attacker in the check of damage
  // times.
  return Master().CheckOverlapDamageBySameMissile == 1 ? Master().MissileId
                                                       : ICollisionAttacker::KeyForDamageTimeCheck();
}

bool GoMissileBase::IsOutOfWorldBounds() const {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->Stage) return false;
  return !battle->Stage->BackgroundManager->WorldBoundForMissile.Contains(Host().Position());
}

// ── Warnings, effects and sounds ──

Task<> GoMissileBase::ShowWarningAsync() {
  return ShowWarningAt((_parent ? *_parent : Host()).Position(), Master().WarningRange);
}

Task<> GoMissileBase::ShowWarningAt(glm::vec3 position, float range) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->WaringGuide) co_return;
  auto life = Life();
  auto prefab = Master().WarningPrefab.empty() ? "Common/Ingame/WarningAttackGroundBig"
                                               : std::string(Master().WarningPrefab);
  float time = Master().WarningTime;
  // Started before the warning is loaded, so loading counts as part of its time: of 1 second with
  // 0.3 spent loading, it is seen for 0.7.
  auto isOver = BattleTime::Delay(MyTeam, time);
  auto warning = co_await battle->WaringGuide->SpawnGround(prefab, position, range, time, life);
  if (!warning) co_return;
  // The shot ended during loading, before _warning was set, so HideWarning could not have reached
  // this one.
  if (life.IsOver()) {
    warning->Hide();
    co_return;
  }
  _warning = warning;
  co_await life.Wait(isOver);
  HideWarning();
}

void GoMissileBase::HideWarning() {
  if (auto* warning = std::exchange(_warning, nullptr).Get()) warning->Hide();
}

Task<> GoMissileBase::ShowLandingWarningAsync(glm::vec3 position) {
  float range = Master().WarningRange;
  // Without a range in the data the collider gives the width: a sphere of radius 0.5 makes 1, a
  // box its size along x, and other shapes their bounds, but at most 1.
  if (range == 0) {
    auto* collider = _collisionEventHandler->GetCollider();
    if (auto* sphere = dynamic_cast<SphereCollider*>(collider))
      range = sphere->radius * 2;
    else if (auto* box = dynamic_cast<BoxCollider*>(collider))
      range = box->size.x;
    else if (collider)
      range = std::min(collider->WorldBounds().Size().x, 1.0f);
  }
  return ShowWarningAt(position, range);
}

void GoMissileBase::PlaySe(const std::string& name, float delay, float volume) const {
  if (!name.empty()) SoundManager::Instance().PlaySe(name, {.volumeScale = volume, .delay = delay});
}

Task<> GoMissileBase::CreateCreateEffectAsync() {
  auto life = Life();
  auto position = Host().Position();
  BattleUtil::CreateEffectAsync(Master().CreateEffect, position, 2).Forget();
  _trailEffect = nullptr;
  if (Master().TrailEffect.empty()) co_return;
  auto trail = co_await BattleUtil::CreateEffectAsync(Master().TrailEffect, position, 0.01f, Host());
  if (!trail || life.IsOver()) co_return;
  trail->SetLocalRotation({1, 0, 0, 0});
  _trailEffect = trail;
  _isSameTrail.emplace(*trail);
}

Task<> GoMissileBase::AttachEffectAsync(std::string assetName, E_MissileAttachPos, float scale) {
  // The name is entered before loading, so a second request for the same effect in this shot
  // returns at once, even while the first still loads.
  if (!_attachEffects.try_emplace(assetName).second) co_return;
  auto life = Life();
  auto effect = co_await BattleUtil::CreateEffectAsync(assetName, Host().Position(), 0, Host());
  if (!effect) co_return;
  if (life.IsOver()) {
    // The shot that asked for it is over, and the map may by now be that of the next one.
    effect->Destroy();
    co_return;
  }
  effect->SetLocalScale(scale);
  _attachEffects[assetName] = effect;
}

Task<> GoMissileBase::EffectAsync(std::string effectName, Ptr<engine::Collider> collider, float scale) {
  auto position = GetHitBoxPosition();
  return EffectAsync(std::move(effectName), collider ? collider->ClosestPoint(Host().Position()) : position,
                     scale);
}

// The name is taken by value because loading outlasts the call, and a reference could point to a
// string that is gone.
Task<> GoMissileBase::EffectAsync(std::string effectName, glm::vec3 pos, float scale) {
  if (effectName.empty() || !BattleManager::IsExist()) co_return;
  auto forward = Host().Forward();
  auto effect = co_await BattleUtil::CreateEffectWithDirectionAsync(effectName, pos, forward, 1);
  if (effect)
    effect->SetLocalScale(scale);
  else
    LogError("GoMissileBase EffectAsync failed to get or load prefab");
}

void GoMissileBase::OnAnimationCreateEffect() { CreateCreateEffectAsync().Forget(); }

void GoMissileBase::OnAnimationCreateSE() {
  PlaySe(Master().CreateSE, Master().CreateSEDelay, _shootSeVolume);
}

void GoMissileBase::OnAnimationShake(float time) {
  auto battle = BattleManager::Instance();
  if (battle && battle->Camera) battle->Camera->Shake(time, 0.5f);
}

void GoMissileBase::OnAnimationDestroy() {
  // Shown first, while the missile is still in its place; after DestroyProcess it may already have
  // been given back.
  ShowDestroyEffect();
  DestroyProcess(E_MissileDestroyType::None, false);
}

}  // namespace Korvane
