/*
 * Skill handlers that bring in a helper: a copy of the hero, the partner hero or a pet. Making a
 * helper and letting it attack take time, so these are coroutines started from Apply or from an
 * event and not awaited there. After each wait the heroes, targets and helpers may be gone, which
 * is why the pointers are checked again before use. The pet skills go through the room's pet
 * manager, which also removes what they have added. The function at the end ties the handlers to
 * their skill types.
 */
#include <charconv>

#include "battle/characters/go_character_hero_illusion.h"
#include "battle/characters/go_character_pet.h"
#include "battle/party/pet_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/skills/handlers/hero_skill_family.h"

namespace Korvane {
namespace {

// A copy of the hero steps out behind it and repeats its attack.
class HeroSkillApplyCharacterIllusion final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    // With a weapon that doesn't fit, Apply stops before anything is created or listened to.
    if (!CheckWeaponLimit(hero)) return;
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    CreateAsync().Forget();
    Listen(hero.OnNormalAttackEnd, [this](const GoCharacterHero::AttackEnd& attack) {
      // The chance is rolled first, so a failed roll doesn't get as far as the cooltime.
      if (_hero->IsActive() && CanActive() && RollOrAlways(Row().Param2) &&
          PassCooltime(Rate(Row().Param3)) && attack.Target)
        AttackAsync(attack).Forget();
    });
  }

 private:
  // Loads, places and prepares the copy, then leaves it active but hidden.
  Task<> CreateAsync() {
    auto original = co_await BattlePrefabCache::Load(_hero->DataHero->GetPrefabPath());
    if (!original || !_hero) co_return;
    auto& object = InstantiateHidden(*original);
    object.SetPosition(_hero->Position() + glm::vec3(0, 0, -0.3f));
    Ptr<GoCharacterHeroIllusion> illusion = object.GetOrAdd<GoCharacterHeroIllusion>();
    co_await illusion->InitializeAsync(_hero->DataHero, Battle().MissileManager);
    if (!illusion) co_return;
    illusion->HideCharacter();
    illusion->Host().SetActive(true);
    // Set only now that the copy is fully prepared. An attack that comes earlier finds null and
    // leaves the copy out.
    _illusion = illusion;
  }

  // Takes the attack by value, since the event's reference may be gone after the first wait.
  // Param1 is the wait before the copy appears and again the time it stays after its attack.
  Task<> AttackAsync(GoCharacterHero::AttackEnd attack) {
    co_await Life().Delay(Rate(Row().Param1));
    if (!_illusion) co_return;
    _illusion->Host().SetActive(true);
    _illusion->Host().SetPosition(_hero->Position() + glm::vec3(0, 0, -1));
    _illusion->ShowCharacter();
    AttachEffectAsync(_illusion, false).Forget();
    co_await _illusion->AttackAsync(attack.Index, attack.DamageParameter, attack.Target);
    AddActiveCount();
    co_await Life().Delay(Rate(Row().Param1));
    if (!_illusion) co_return;
    AttachEffectAsync(_illusion, false).Forget();
    _illusion->HideCharacter();
  }

  Ptr<GoCharacterHeroIllusion> _illusion;  // null until it is made
};

// The other hero joins in the attack, with this one's weapon.
class SyncAttackSkill : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // Both kinds of joined attack use charge damage, the normal one included.
    _damage = RelicDamage(E_HeroAttackType::Charge);
  }

 protected:
  // The last one is for all further steps, too. Null for none.
  static Shared<DataMissileScript> At(const MissileScripts& scripts, int index) {
    // With 3 scripts, index 1 gives the second and index 5 is cut to 2, the third. The test for
    // empty must come first, because size() - 1 would wrap around to a huge number.
    return scripts.empty() ? nullptr : scripts[std::min(static_cast<size_t>(index), scripts.size() - 1)];
  }

  // Holds the partner still, turns it to the enemy nearest to itself, fires and lets it go again.
  // The hero's own target plays no part. Without a script the partner still stops and turns but
  // fires nothing.
  Task<> JoinAsync(Shared<DataMissileScript> script) {
    Ptr<GoCharacterHero> partner = Partner();
    if (!partner || partner->IsDie() || !CanActive()) co_return;
    LifePtr<GoCharacterBase> target = Battle().EnemyManager->GetClosestCharacter(partner->Position());
    if (!target) co_return;
    // Made by the partner, not by this hero, and kept for later attacks.
    if (!_shooter) _shooter = partner->CreateMissileShooter();
    AddActiveCount();
    // Each pause needs the ResumeLogic at the end. That one depends only on the partner, so it
    // also runs when the target is lost during the wait; altogether the partner stands for about
    // 0.6.
    partner->PauseLogic();
    partner->Stop();
    co_await Life().Delay(0.1);
    if (partner && target) {
      partner->SetTarget(dynamic_cast<GoCharacterEnemy*>(target.Get()));
      if (partner->IsTaggedOut) partner->HideTargeting();  // the mark is that of the hero in play
      partner->LookAtDirect(target->Position());
      if (script)
        Shoot(*_shooter, script, _damage, partner->Position() + BattleManager::DefaultShootPosUp,
              &target->Host(), partner->Host().Forward());
    }
    co_await Life().Delay(0.5);
    if (partner) partner->ResumeLogic();
  }

 private:
  std::shared_ptr<MissileShooter> _shooter;
  std::shared_ptr<DamageParameter> _damage;
};

class HeroSkillApplySyncNormalAttack final : public SyncAttackSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    SyncAttackSkill::Apply(hero, isFirstApply);
    // The weapon's scripts are read once at Apply and kept in the listener.
    Listen(hero.OnNormalAttackEnd, [this, scripts = hero.DataHero->WeaponBaseMissileScripts()](
                                       const GoCharacterHero::AttackEnd& attack) {
      if (Roll(Row().Param1)) JoinAsync(At(scripts, attack.Index)).Forget();
    });
  }
};

class HeroSkillApplySyncChargeAttack final : public SyncAttackSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    SyncAttackSkill::Apply(hero, isFirstApply);
    // A charge attack uses the first script only and is joined without a roll.
    Listen(hero.OnChargeAttackStart, [this, scripts = hero.DataHero->WeaponChargeMissileScripts()] {
      JoinAsync(At(scripts, 0)).Forget();
    });
  }
};

// Whoever of the heroes is in play has it at its side.
class HeroSkillApplySummonPet final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // On a first apply, or once the game is running, the pet comes at once; otherwise it waits for
    // the start event, which is taken only once.
    if (isFirstApply || Battle().IsGameStarted)
      Summon();
    else
      Listen(Battle().OnGameStart.AsStream().First(), [this] { Summon(); });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    // Also meant for a pet that is still being created: CreateAsync sees the flag and removes it
    // on arrival.
    _isReleased = true;
    if (_pet && BattleManager::IsExist()) Battle().PetManager->RemovePet(_pet.Get());
  }

 private:
  void Summon() {
    // A hero who is waiting summons nothing.
    if (!_hero->IsActive()) return;
    auto id = ReadId(Row().SkillId, "Summon pet ID invalid ");
    if (!id) return;
    auto row = PetMaster::GetOrDefault(*id);
    if (!row) return LogError("Summon pet not found : {}", *id);
    auto data = std::make_shared<DataCharacterPet>(row, 0);
    int attack = _hero->DataHero->Atk();
    // The middle between both heroes; one who is alone counts for both.
    auto* partner = Partner();
    // With attacks of 100 and 60 the pet starts from 80, with 100 and no partner from 100. Param1
    // then scales this, and the result is rounded up.
    int partnerAttack = partner ? partner->StatusHero->Atk() : attack;
    data->SetAttack(
        MathfExt::RoundUpToInt(static_cast<float>(attack + partnerAttack) * 0.5f * Rate(Row().Param1)));
    data->IsRelicPet = true;
    CreateAsync(data).Forget();
  }

  Task<> CreateAsync(Shared<DataCharacterPet> data) {
    auto direction = Turned(_hero->Host().Forward(), 45);
    auto pet = co_await Battle().PetManager->CreatePetAsync(data, _hero->Position() + direction * 2.0f);
    if (!pet || !BattleManager::IsExist()) co_return;
    // The skill was released during creation. _pet was still null then, so Release had nothing to
    // remove and it is done here.
    if (_isReleased) co_return Battle().PetManager->RemovePet(pet.Get());
    pet->Host().LookAt(pet->Position() + direction);
    pet->SetTarget(pet->FindTarget());
    // The master is whoever is under control now, which after the wait need not be the hero who
    // summoned.
    auto& hero = *Players().ControlHero();
    pet->SetMaster(hero);
    pet->StartAI().Forget();
    _pet = pet;
    Battle().PetManager->RefreshPetBonus(hero);
    PetManager::KeepWithParty(pet);
  }

  Ptr<GoCharacterPet> _pet;
  bool _isReleased = false;
};

// Only the main hero's handler touches the bonus. Release adds the negative of the same Param1, so
// 20 is followed by -20; both ends must keep the same condition.
class HeroSkillApplyPetAttackUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (IsMainHero()) Battle().PetManager->ApplyPetAttackBonus(hero, Row().Param1);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (IsMainHero()) Battle().PetManager->ApplyPetAttackBonus(*_hero, -Row().Param1);
  }
};

}  // namespace

HeroSkillKinds CompanionSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  // Two types use the plain base handler, since their presence among the hero's skills is all that
  // is needed.
  static const HeroSkillKind kinds[] = {
      {CharacterIllusion, OtherTypes, Make<HeroSkillApplyCharacterIllusion>},
      {SyncNormalAttack, OtherSkills, Make<HeroSkillApplySyncNormalAttack>},
      {SyncChargeAttack, OtherSkills, Make<HeroSkillApplySyncChargeAttack>},
      {SummonPet, OtherSkills, Make<HeroSkillApplySummonPet>},
      {PetAttackUp, OtherSkills, Make<HeroSkillApplyPetAttackUp>},
      // The pets' manager looks for these among the hero's skills.
      {PetMissileBlocker, OtherSkills, Make<HeroSkillApplyHandler>},
      {PetEnchantElement, OtherSkills, Make<HeroSkillApplyHandler>},
  };
  return kinds;
}

}  // namespace Korvane
