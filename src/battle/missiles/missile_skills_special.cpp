// Skills that reach beyond the missile's own damage.

#include <charconv>

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/go_character_pet.h"
#include "battle/gimmicks/go_gimmick_black_hole.h"
#include "battle/missiles/missile_skill_kinds.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/directions.h"
#include "data/characters/units.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

// A charge attack puts it on everyone it hits, at once.
class MissileSkillChargeAttackTimeEffect final : public MissileSkillBase {
 public:
  void Initialize(GoMissileBase& missile, Shared<DataMissileSkill> data) override {
    MissileSkillBase::Initialize(missile, std::move(data));
    // Missiles of other attack types get no subscription, and the skill then does nothing for
    // them.
    if (missile.Data()->AttackType != DataMissile::E_AttackType::ChargeSkill) return;
    auto row = TimeEffectMaster::GetOrDefault(Master().TargetId);
    if (!row) {
      LogError("TimeEffectMaster not found  : {}", Master().TargetId);
      return;
    }
    // One effect object is built here and handed to every character hit, so its level and custom
    // value are the same for all of them.
    auto effect = std::make_shared<DataTimeEffect>(row, Level());
    auto* executor = _damageParameter->Executor.Get();
    auto* hero = executor ? executor->Get<GoCharacterHero>() : nullptr;
    // The attack is read once, now. A later change to the hero's attack does not reach this
    // effect. Where no hero is the executor, the attack of the damage parameter stands in.
    effect->CustomValueByExternal = hero ? hero->StatusHero->Atk() : _damageParameter->Attack();
    missile.OnAttackEvent
        .Subscribe([effect](const Contact& contact) {
          if (contact.Character) contact.Character->ApplyTimeEffect(effect);
        })
        .AddTo(disposables);
  }
};

// Now and then a pet appears where it hits.
class MissileSkillSummonPet final : public MissileSkillBase {
 public:
  void Initialize(GoMissileBase& missile, Shared<DataMissileSkill> data) override {
    MissileSkillBase::Initialize(missile, std::move(data));
    std::string_view id = Master().TargetId;
    // Parsing stops at the first character that is no digit, so "12a" yields 12 without an error.
    // When it fails, the id stays 0, and the table is asked for that id on a hit.
    if (std::from_chars(id.data(), id.data() + id.size(), _summonPetId).ec != std::errc())
      LogError("Summon pet ID invalid {}", id);
  }

 private:
  void OnAttackEvent(const Hit& hit) override {
    MissileSkillBase::OnAttackEvent(hit);
    auto* executor = _damageParameter->Executor.Get();
    auto* character = executor ? executor->Get<GoCharacterBase>() : nullptr;
    if (!character || !hit.Collider || Random::Range(0, 1000) < Master().Param1) return;
    // The limit goes by pet id across all missiles: with Param3 = 2 and two such pets out, a third
    // is not summoned.
    if (counter[Master().TargetId] >= Master().Param3) return;
    auto row = PetMaster::GetOrDefault(_summonPetId);
    if (!row) {
      LogError("Summon pet not found : {}", _summonPetId);
      return;
    }
    int attack = character->Status() ? character->Status()->Atk() : 100;
    auto pet = std::make_shared<DataCharacterPet>(row, 0);
    // The pet's attack is a share of the summoner's, rounded up: an attack of 151 and a SkillValue
    // of 500 give 75.5, so 76.
    pet->SetAttack(
        MathfExt::RoundUpToInt(static_cast<float>(attack) * ConvertIntToRate(Master().SkillValue)));
    // A step of length 1 in a random direction, so the pet appears beside what was hit and not
    // inside its centre.
    auto way = Turned({1, 0, 0}, static_cast<float>(Random::Range(0, 360)));
    Summon(pet, hit.Collider->Host().Position() + way).Forget();
  }

  Task<> Summon(Shared<DataCharacterPet> data, glm::vec3 position) {
    auto battle = BattleManager::Instance();
    if (!battle || !battle->PlayerManager) co_return;
    std::string id = Master().TargetId;
    // Counted before the wait, so pets that are still loading take up room under the limit too.
    ++counter[id];
    // Lowers the count on every way out of the coroutine, also where no pet came about. It holds
    // its own copy of the id and needs nothing else from the skill.
    ScopedSubscription counted = Subscription::FromAction([id] { --counter[id]; });
    auto pet = co_await PetManager::CreateFreePetAsync(data, position);
    if (!pet) co_return;
    co_await pet->Life().Delay(ConvertIntToTime(Master().Param2));
    pet->Host().Destroy();
  }

  // Static, so that skills on different missiles see the same numbers.
  inline static std::map<std::string, int> counter;  // how many there are, by the id of the pet
  int _summonPetId = 0;
};

// Draws enemies to itself.
class MissileSkillAroundEnemyPulling final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    CreateBlackHole().Forget();
  }

  Task<> CreateBlackHole() {
    auto battle = BattleManager::Instance();
    auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
    if (!hero) co_return;
    // The creator sits on the hero and is used again by later missiles, so each setting is written
    // anew before a black hole is made.
    auto& creator = hero->Host().GetOrAdd<GimmickCreatorBlackHole>();
    creator.Prefab.clear();
    creator.Radius = ConvertIntToRate(_data->Param1);
    creator.ApplyTeam = E_Team::Enemy;
    creator.Speed = _data->Param2;
    auto blackHole = co_await creator.CreateBlackHole();
    if (!blackHole) co_return;
    // The missile may have ended during the wait. OnDestroyEvent then had no black hole to remove,
    // so the one that has just arrived is removed here instead of being attached.
    if (_isOver || !_missile) {
      Remove(blackHole.Get());
      co_return;
    }
    _blackHole = blackHole;
    blackHole->Initialize(creator, {0, 0, 0});
    // As a child it travels with the missile. The local position is set after the parent, because
    // it is measured from that parent.
    blackHole->Host().SetParent(&_missile->Host());
    blackHole->Host().SetLocalPosition({0, 0, 0});
  }

  void OnDestroyEvent(GoMissileBase&) override {
    // Set even when nothing is there to remove, since this is how a CreateBlackHole that is still
    // waiting learns of the end.
    _isOver = true;
    Remove(_blackHole.Get());
  }

  static void Remove(GoGimmickBase* blackHole) {
    if (!blackHole) return;
    blackHole->DeActivate();
    blackHole->Host().Destroy();
  }

  Ptr<GoGimmickBase> _blackHole;
  bool _isOver = false;
};

// The heroes change places.
class MissileSkillForceTag final : public MissileSkillBase {
  void OnCollisionObstacleEvent(engine::Collider&) override {
    if (_data->Param1 != 1) Activate();
  }
  void OnAttackEvent(const Hit& hit) override {
    MissileSkillBase::OnAttackEvent(hit);
    if (_data->Param1 != 0) Activate();
  }
  void Activate() {
    if (auto battle = BattleManager::Instance()) battle->SwapCharacterAsync(_data->Param2 == 1).Forget();
  }
};

}  // namespace

// Works like MakeFlightSkill: null means that the type is not handled here, and the caller has to
// check for it.
Shared<MissileSkillBase> MakeSpecialSkill(E_MissileSkillType type) {
  switch (type) {
    case E_MissileSkillType::ChargeAttackTimeEffect:
      return std::make_shared<MissileSkillChargeAttackTimeEffect>();
    case E_MissileSkillType::SummonPet:
      return std::make_shared<MissileSkillSummonPet>();
    case E_MissileSkillType::AroundEnemyPulling:
      return std::make_shared<MissileSkillAroundEnemyPulling>();
    case E_MissileSkillType::ForceTag:
      return std::make_shared<MissileSkillForceTag>();
    default:
      return nullptr;
  }
}

}  // namespace Korvane
