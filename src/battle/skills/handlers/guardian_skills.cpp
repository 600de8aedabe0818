/*
 * Builds guardians from a prefab, hangs them on a named orbit object and lets that orbit follow
 * whichever hero is in play. Apply starts the load, BuildAsync creates the guardians and SetUp
 * wires each one by the components its prefab has. Dismiss, run at release, ends the wait and
 * destroys the guardians but leaves the orbit. The speed skill finds the same orbits by name, so
 * it works on those already there.
 */
#include <charconv>

#include "battle/characters/go_character_pet.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/go_collision_time_effect.h"
#include "battle/gimmicks/missile_blocker.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/party/pet_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/battle_util.h"
#include "battle/skills/handlers/hero_skill_family.h"

namespace Korvane {
namespace {

// The names serve both to find an orbit and to create it, so they must stay the same in both uses.
// Two names let the two kinds of guardian circle separately.
constexpr const char* firstOrbit = "GoAutoRotation_Hero";
constexpr const char* secondOrbit = "GoAutoRotation_Hero_2";

// Hidden ones too: they are until the fight begins.
GoAutoRotation* FindOrbit(std::string_view name) {
  for (auto* orbit : Object::FindAll<GoAutoRotation>(true))
    if (orbit->Host().Name() == name) return orbit;
  return nullptr;
}

std::function<bool(Tag)> IsOpponentOf(const GoCharacterHero& hero) {
  // Copies the team, not the hero, so the test can outlive the hero.
  return [team = hero.MyTeam()](Tag tag) { return BattleUtil::IsTargetTag(team, tag); };
}

// Guardians circle around the hero in play. What they do is up to their model: take missiles, hurt whom they
// touch, put an effect on them. One that has taken enough missiles may turn into a pet.
class HeroSkillApplyAttachCharacter final : public HeroSkillApplyHandler {
 public:
  explicit HeroSkillApplyAttachCharacter(const char* orbit) : _orbitName(orbit) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (IsControlHero()) BuildAsync(isFirstApply).Forget();
    // Registered even when nothing was built, as Dismiss copes with an empty list.
    UndoAtRelease([this] { Dismiss(); });
  }

 private:
  // A higher level of the second kind doesn't bring as many again.
  int NewGuardians(bool isFirstApply) const {
    // For a guard skill, a product of 4 brings 3, and a product of 2 brings 2 at the first apply
    // but 1 later. So a Param1 of 2 at level 2 gives 4, hence 3. Other products stay as they are.
    int count = Row().Param1 * Data->Level;
    if (!IsGuardSkill()) return count;
    LogTrace("---------- Guard Attacher : {} + isFirstApply : {}", count, isFirstApply);
    if (count == 4) return 3;
    return count == 2 && !isFirstApply ? 1 : count;
  }

  Task<> BuildAsync(bool isFirstApply) {
    // Tied to _standing, which Dismiss ends, so a release during the load also reaches this wait.
    auto original =
        co_await _standing.Current().Wait(Battle().PrefabCache->GetOrLoadAsync("Effect/" + Row().SkillId));
    if (!original || !_hero) co_return;
    // An orbit left by an earlier skill is used again, so guardians of several skills can share
    // one circle.
    Ptr<GoAutoRotation> orbit = FindOrbit(_orbitName);
    if (!orbit) orbit = Object::Create(_orbitName).Add<GoAutoRotation>();
    for (int i = 0, count = NewGuardians(isFirstApply); i < count; ++i)
      SetUp(*_guardians.emplace_back(Instantiate(*original, &orbit->Host())));

    // Gets all children of the orbit, not just the new guardians, so that older ones are arranged
    // together with them. A Param4 below 1 means a speed of 50.
    orbit->Initialize(&_hero->Host(), orbit->Host().Children(),
                      {.RotationSpeed = Row().Param4 >= 1 ? static_cast<float>(Row().Param4) : 50,
                       .RadiusMin = Radius(),
                       .RadiusMax = Radius(),
                       .RadiusSpeed = 2,
                       .LookOutward = true});
    Follow(orbit, *_hero);
    // Keeps the circle with the hero in play after a swap. The orbit is captured as a Ptr and
    // tested in Follow, since it may be gone by then.
    ListenForRoom(Battle().OnSwapCharacter, [orbit](const Ptr<GoCharacterHero>& incoming) {
      if (incoming) Follow(orbit, *incoming);
    });
  }
  void Dismiss() {
    _standing.End();
    for (auto& guardian : std::exchange(_guardians, {}))
      if (guardian) guardian->DestroyNow();
  }

  float Radius() const { return Row().Param5 >= 1 ? Rate(Row().Param5) : 1; }
  static void Follow(const Ptr<GoAutoRotation>& orbit, GoCharacterHero& hero) {
    if (orbit && Battle().Controller) orbit->SetDependencyHero(*Battle().Controller, hero);
  }

  // SkillId2 has two meanings here. If the guardian blocks missiles and the id names a hero skill,
  // breaking it summons a pet and the rest is skipped. Otherwise the guardian may hurt on touch,
  // and the id names a time effect.
  void SetUp(Object& guardian) {
    if (auto* blocker = guardian.Get<MissileBlocker>()) {
      blocker->Initialize(*_hero, Row().Param2);
      // A broken guardian is only hidden. It stays in _guardians until Dismiss destroys it.
      blocker->OnBroken.Subscribe([&guardian] { guardian.SetActive(false); }).AddTo(guardian);
      if (!Row().SkillId2.empty() && HeroSkillMaster::GetOrDefault(Row().SkillId2)) {
        // Holding self keeps this handler alive as long as the subscription. That ends with the
        // guardian or with the handler's Life, whichever comes first.
        blocker->OnBroken
            .Subscribe([self = shared_from_this(), this](const Ptr<MissileBlocker>& broken) {
              if (broken && _hero) Break(broken->Host().Position());
            })
            .AddTo(guardian)
            .AddTo(Life());
        return;
      }
    }
    if (auto* attacker = guardian.Get<GoCollisionAttacker>()) {
      // Measured once at setup and never critical.
      auto damage = MeasuredDamage(E_HeroAttackType::Normal, Rate(Row().Param3));
      damage->SetApplyCritical(false);
      attacker->Initialize(damage, 0, IsOpponentOf(*_hero));
      if (!Row().AttachEffect.empty())
        ListenForRoom(attacker->OnHit(), [this, attacker = Ptr(attacker)](const Ptr<Collider>& hit) {
          if (attacker && hit) ShowHitAsync(attacker, hit).Forget();
        });
    }
    if (Row().SkillId2.empty()) return;
    if (auto effect = MakeTimeEffect(Row().SkillId2, 1, true, "Time effect master not found : "))
      guardian.GetOrAdd<GoCollisionTimeEffect>().Initialize(effect, IsOpponentOf(*_hero));
  }

  // Between the guardian and whom it has hit.
  Task<> ShowHitAsync(Ptr<GoCollisionAttacker> attacker, Ptr<Collider> hit) {
    // Everything needed from the attacker and the hit is read before the wait below, so either may
    // vanish while the effect loads.
    auto point = hit->Host().Position();
    point.y = 1;
    auto from = attacker->Collider ? attacker->Collider->ClosestPoint(point) : attacker->Host().Position();
    float height = from.y;
    // The effect sits at half the height of a capsule, so one of height 2 shows it at 1. For other
    // colliders the height of the contact point is kept.
    if (auto* capsule = dynamic_cast<CapsuleCollider*>(hit.Get())) height = capsule->height * 0.5f;
    auto effect = co_await BattleUtil::CreateEffectAsync(Row().AttachEffect, from, 2);
    if (!effect) co_return;
    effect->SetPosition({from.x, height, from.z});
    // With no distance between the two points there is no direction to look in, so the effect
    // keeps its rotation.
    if (auto direction = UnitOf(point - effect->Position()); direction != glm::vec3(0))
      effect->LookAt(effect->Position() + direction);
  }

  // Follows a chain of ids: SkillId2 names a hero skill, whose SkillId names the pet. A break in
  // the chain means no pet, though the effect may already show.
  void Break(glm::vec3 position) {
    if (!Row().AttachEffect.empty()) ShowBreakAsync(position).Forget();
    auto& key = Row().SkillId2;
    auto summon = HeroSkillMaster::GetOrDefault(key);
    if (!summon) return LogError("HeroSkillMaster Summon pet not found : {}", key);
    auto petId = ReadId(summon->SkillId, "Summon pet ID invalid ");
    auto row = petId ? PetMaster::GetOrDefault(*petId) : nullptr;
    if (!row) return;
    auto data = std::make_shared<DataCharacterPet>(row, 0);
    // Uses the hero's attack at the moment of breaking. With a rate of 0.5 and an attack of 200,
    // the pet gets 100.
    data->SetAttack(
        MathfExt::RoundUpToInt(Rate(summon->Param1) * static_cast<float>(_hero->StatusHero->Atk())));
    // Height is dropped, so the pet appears at ground level 0 below the broken guardian.
    PetManager::CreateFreePetAsync(data, {position.x, 0, position.z}).Forget();
  }

  Task<> ShowBreakAsync(glm::vec3 position) {
    Ptr<Object> parent = _hero->CharacterRoot->Parent();
    _attachEffect = co_await BattleUtil::CreateEffectAsync(Row().AttachEffect, position, 0, parent);
    if (!_attachEffect) co_return;
    _attachEffect->SetName(Row().AttachEffect);
    _attachEffect->SetRotation({1, 0, 0, 0});
    _attachEffect->SetActive(true);
  }

  std::string _orbitName;
  std::vector<Ptr<Object>> _guardians;
  LifetimeSource _standing;  // until it is released
};

class HeroSkillApplyAttachCharacterSpeedUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (!IsControlHero()) return;
    // An orbit that doesn't exist is skipped, not created.
    for (auto* name : {firstOrbit, secondOrbit})
      if (auto* orbit = FindOrbit(name)) orbit->SetSpeed(static_cast<float>(Row().Param4));
  }
};

// Makes the choice of orbit part of the type, so the table can hold a plain function without
// arguments.
template <bool isSecond>
Shared<HeroSkillApplyHandler> MakeGuardian() {
  return std::make_shared<HeroSkillApplyAttachCharacter>(isSecond ? secondOrbit : firstOrbit);
}

}  // namespace

HeroSkillKinds GuardianSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {Guardian, Any, MakeGuardian<false>},
      {Guardian_2, Any, MakeGuardian<true>},
      {GuardianSpeedUp, Any, Make<HeroSkillApplyAttachCharacterSpeedUp>},
  };
  return kinds;
}

}  // namespace Korvane
