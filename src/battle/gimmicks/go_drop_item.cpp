/*
 * Throws a drop into the room, lets it lie there and brings it to whoever may take it. Play starts
 * the throw, the touch listener and, if a distance is set, the watch for near players. A pickup is
 * announced through OnGet, either by a touch or at the end of FlyToPlayer, and the listeners
 * decide what it gives. Landing is signalled by `_isGrounded`, which holds back a flight asked for
 * too early. Rest and Wake make a lying drop cheap and bring it back before it flies.
 */
#include "battle/gimmicks/go_drop_item.h"

#include "battle/characters/character_distance_under_checker.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/a_star_path_move_helper.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "data/run/data_stage_map.h"
#include "engine/core/random.h"
#include "engine/physics/physics_world.h"
#include "engine/templates/object_pool.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(GoDropItem);
REGISTER_COMPONENT(GoDropItemFieldDrop);

namespace {

constexpr int dropSide = 10;  // none of a team's missiles

void Show(const Ptr<Object>& part, bool on) {
  if (part) part->SetActive(on);
}

// Anything with the player's tag must really be a hero; an enemy needs the special skill
// CollectFieldDrop.
bool CanPickUp(const GoCharacterBase& character) {
  if (character.Host().Tag() == Tag::Player) return dynamic_cast<const GoCharacterHero*>(&character);
  auto* enemy = dynamic_cast<const GoCharacterEnemy*>(&character);
  return enemy && std::ranges::any_of(enemy->DataEnemy()->SpecialSkills, [](auto& skill) {
           return skill.SpecialType == E_EnemySpecialSkill::CollectFieldDrop;
         });
}

// Whether it leaves a drop that has landed as it is.
bool IsInert(Component& part) {
  // Visuals count as inert only if their class has no frame hooks. A component of a kind not named
  // here keeps the drop awake, as it may still have work to do.
  if (!part.IsActive() || part.As<GoDropItem>() || part.As<engine::Collider>()) return true;
  auto& kind = part.GetClass();
  if (part.As<WorldVisual>()) return !kind.onFrame && !kind.onLateFrame;
  return part.As<CollisionEventHandler>() || part.As<PooledObject>();
}

GoCharacterHero* ControlledHero() {
  auto battle = BattleManager::Instance();
  return battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
}

}  // namespace

GoDropItem::GoDropItem() = default;
GoDropItem::~GoDropItem() = default;

void GoDropItem::SetPhase(Phase phase) {
  // Grounded only adds the ground part and leaves the others, because the drop is still bouncing
  // at that time and must stay visible.
  if (phase == Phase::Grounded) {
    Show(_groundRoot, true);
    return;
  }
  Show(_moveRoot, phase == Phase::MoveToPlayer);
  Show(_groundRoot, false);
  Show(_defaultRoot, phase == Phase::Drop);
}

// ── The throw ──

void GoDropItem::Play() {
  // A drop can be played again, so tweens and the landing call of the former throw must not reach
  // into this one.
  StopMoving();
  _isGrounded = false;
  SetPhase(Phase::Drop);
  if (_trail) {
    _trail->Clear();
    _trail->SetEnabled(false);
  }
  auto landing = Host().Position();
  if (_randomDropPosition) {
    // Raised by half the mesh's height: a mesh 0.6 high lands 0.3 up. Then the spot is scattered
    // by up to one unit along x and z and moved to the nearest position BattleUtil gives.
    landing.y += _mesh ? _mesh->WorldBounds().Size().y * 0.5f : 0.25f;
    landing.x += Random::Range(-1.0f, 1.0f);
    landing.z += Random::Range(-1.0f, 1.0f);
    landing = BattleUtil::GetNearestPosition(landing);
  }
  Throw(landing);
  ListenToTouches();
  WatchDistance();
}

void GoDropItem::Throw(glm::vec3 landing) {
  // One random value sets both time and height, so higher throws last longer. At 0.5 the throw
  // takes 2.5 seconds, peaks at 2.25 and may be taken after 0.75 seconds.
  float chance = Random::Value(), duration = 2 + chance;
  auto apex = (Host().Position() + landing) * 0.5f;
  apex.y = 1.5f + 1.5f * chance;
  if (_randomDropPosition) apex.z += 1 + 1.5f * chance;
  _dropSequence = Sequence(*this);
  _dropSequence.Append(Tween::Move(Host(), apex, duration / 2))
      .Append(Tween::Move(Host(), landing, duration / 2).SetEase(Ease::OutBounce))
      .SetEase(Ease::OutExpo)
      .OnComplete([this] { OnGrounded(); });
  if (_rotationRoot)
    _rotation = Tween::LocalRotateBy(*_rotationRoot, {0, 0, 1080}, duration).SetEase(Ease::OutExpo);
  // It may be taken while it is still falling.
  _landing = DelayedCall(duration * 0.3, [this] {
    _isGrounded = true;
    SetPhase(Phase::Grounded);
  });
}

void GoDropItem::StopMoving() {
  _dropSequence.Kill();
  _rotation.Kill();
  _landing.Cancel();
}

// In a long fight more than a thousand lie about.
void GoDropItem::Rest() {
  // All or nothing: a single part that is not inert leaves the whole drop awake.
  bool isInert = true;
  Host().ForEachInChildren<Component>(false, [&](Component& part) { isInert = isInert && IsInert(part); });
  if (!isInert) return;
  Host().ForEachInChildren<WorldVisual>(false, [](WorldVisual& visual) { visual.SetStill(true); });
  if (auto* collider = Get<engine::Collider>()) engine::PhysicsWorld::LetRest(*collider);
}

void GoDropItem::Wake() {
  Host().ForEachInChildren<WorldVisual>(false, [](WorldVisual& visual) { visual.SetStill(false); });
}

// Otherwise the landing call could still mark a drop as grounded after it was put away.
void GoDropItem::OnDeactivated() {
  StopMoving();
  _distance = nullptr;
}

// ── Being picked up ──

void GoDropItem::ListenToTouches() {
  auto* collider = Get<engine::Collider>();
  // The subscription outlives a throw, so a second Play must not add another and announce each
  // touch twice.
  if (_touches.Active() || !collider || !collider->Enabled()) return;
  // In a long fight they lie everywhere, and have no business with each other, nor with missiles that fly over them.
  engine::PhysicsWorld::SetSide(*collider, dropSide);
  engine::PhysicsWorld::MeetOnly(*collider, BattleUtil::LayerMaskPlayer | BattleUtil::LayerMaskEnemy);
  _touches =
      GetOrAdd<CollisionEventHandler>().OnEnterTrigger.Subscribe([this](const Ptr<engine::Collider>& other) {
        auto* character = other->Host().Get<GoCharacterBase>();
        if (character && CanPickUp(*character)) OnGet.Publish(character);
      });
  _touches.AddTo(*this);
}

void GoDropItem::WatchDistance() {
  if (_distanceCheck <= 0) return;
  _distance = std::make_unique<CharacterDistanceUnderChecker>();
  // Fires once per throw, and the drop then flies without being lifted or turned.
  _distance->OnActive.AsStream().First().Subscribe([this] { MoveToPlayerAsync(10, true, true).Forget(); });
  _distance->Start(E_Team::Player, Host(), _distanceCheck);
}

Task<> GoDropItem::MoveToPlayerAsync(float moveSpeed, bool ignoreLiftUp, bool ignoreRotation) {
  // Ends a flight already under way, so that two do not move the drop at the same time.
  StopRoutines();
  auto flight = Start(FlyToPlayer(moveSpeed, ignoreLiftUp, ignoreRotation));
  co_await flight.GetTask();
}

Routine GoDropItem::FlyToPlayer(float moveSpeed, bool ignoreLiftUp, bool ignoreRotation) {
  co_await NextFrame();
  // A call during the fall waits here until the landing call sets the flag.
  co_await Until([this] { return _isGrounded; });
  // From here on the distance watch could only start this flight over again.
  _distance = nullptr;
  // Up to 0.15 seconds at random, so drops called together do not all leave at once.
  co_await Delay(Random::Range(0.0f, 0.15f));
  Wake();
  SetPhase(Phase::MoveToPlayer);
  // The throw may still be bouncing, and its tween would fight the chase over the position.
  StopMoving();
  Ptr hero = ControlledHero();
  if (!hero) co_return;
  auto direction = hero->Position() - Host().Position();
  if (!ignoreLiftUp) {
    // Whoever is near takes it before it is up, and it may fall anew elsewhere.
    _dropSequence = Sequence(*this);
    _dropSequence.Append(Tween::Move(Host(), Host().Position() + glm::vec3(0, 2, 1), 0.15f));
    co_await NextFrame();
  }
  ChaseMoveHelper chase(Host(), direction, moveSpeed, 5);
  if (!ignoreRotation) Host().LookAt(Host().Position() + Level(direction));
  if (_trail) {
    _trail->Clear();
    _trail->SetEnabled(true);
  }
  while (hero && chase.Update(Time::Delta(), hero->Position())) {
    co_await NextFrame();
    // The controlled hero is asked for each frame, so the drop turns to the new one after a
    // change. If there is none, the flight ends without a pickup.
    hero = ControlledHero();
  }
  if (hero) OnGet.Publish(hero);
}

void GoDropItem::EnableLightFog() {
  auto battle = BattleManager::Instance();
  // A light is lent only on maps with fog, and only if the battle has a pool for it.
  if (!battle || !battle->DataMap || !battle->DataMap->IsFogEnable() || !battle->LightFogPool) return;
  Ptr light(battle->LightFogPool->Rent());
  light->SetParent(&Host());
  light->SetLocalScale(1.5f);
  light->SetLocalPosition({0, 0, 0});
  light->SetActive(true);
  // The first pickup gives the light back, and later ones do not, so it is returned only once. It
  // is detached first, as it would otherwise stay tied to the drop while in the pool.
  OnGet.AsStream().First().Subscribe([light, pool = battle->LightFogPool] {
    if (!light) return;
    light->SetParent(nullptr);
    pool->Return(*light);
  });
}

Task<> GoDropItemFieldDrop::DisappearAsync() {
  if (_animationClipPlayer) co_await _animationClipPlayer->PlayAsync();
  // The drop may be gone after either wait, so it is tested each time, and completion is announced
  // only by one that still exists.
  if (!Alive()) co_return;
  auto scale = Host().LocalScale();
  // Only the height shrinks to 0; width and depth stay, so the drop is pressed flat.
  co_await Tween::Scale(Host(), {scale.x, 0, scale.z}, 0.4f).SetEase(Ease::OutQuart);
  if (Alive()) OnDisappearComplete.Publish();
}

}  // namespace Korvane
