/*
 * Creates the pets of a battle and steers them as a group. Pets made by CreatePetAsync stand in
 * two parallel lists, and the group calls reach them through ForEach. Free pets are in neither
 * list: they are tied to the heroes by subscriptions and are passed over by bonuses, pausing and
 * ClearAll. The attack bonus is kept as one running rate, from which RefreshPetBonus works out
 * each pet's share again.
 */
#include "battle/party/pet_manager.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/go_character_pet.h"
#include "battle/gimmicks/missile_blocker.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

PetManager::PetManager(std::shared_ptr<MissileManager> missileManager)
    : _missileManager(std::move(missileManager)) {}
PetManager::~PetManager() = default;

GoCharacterBase* PetManager::GetClosestCharacter(glm::vec3) const {
  // The position plays no part: the first pet in the list is the answer, or null when there is
  // none.
  return _characters.empty() ? nullptr : _characters.front().Get();
}

Task<Ptr<GoCharacterPet>> PetManager::CreatePetAsync(Shared<DataCharacterPet> data, glm::vec3 pos) {
  // The wait is bound to the life of the battle, not to that of this manager.
  auto original =
      co_await BattleManager::Instance().Life().Wait(BattlePrefabCache::Load(data->GetPrefabPath()));
  if (!original) {
    LogError("{} pet not found : {}", data->Master->id, data->Prefab);
    co_return nullptr;
  }
  Ptr<Object> object = InstantiateAt(*original, pos);
  object->LookAt(pos + glm::vec3(0, 0, -1));
  Ptr<GoCharacterPet> pet = object->GetOrAdd<GoCharacterPet>();
  co_await pet->InitializeAsync(data, _missileManager);
  // Needs the status, so it comes after the initialization. A pet that joins late gets the whole
  // rate gathered so far.
  ApplyAttackBonus(*pet);
  // Listed only once it is ready, so group calls don't meet a pet that is still being set up. Both
  // lists must be kept in step.
  _pets.push_back(pet);
  _characters.emplace_back(pet);
  co_return pet;
}

Task<Ptr<GoCharacterPet>> PetManager::CreateFreePetAsync(Shared<DataCharacterPet> data, glm::vec3 pos) {
  auto battle = BattleManager::Instance();
  auto original = co_await battle.Life().Wait(battle->PrefabCache->GetOrLoadAsync(data->GetPrefabPath()));
  // No error is logged here, unlike in CreatePetAsync, so the caller learns of it only through the
  // null.
  if (!original) co_return nullptr;
  Ptr<GoCharacterPet> pet = InstantiateAt(*original, pos).GetOrAdd<GoCharacterPet>();
  co_await pet->InitializeAsync(data, battle->MissileManager);
  // With no hero in play the pet starts without a master and gets one when a hero next takes
  // control.
  if (auto* hero = battle->PlayerManager->ControlHero()) pet->SetMaster(*hero);
  KeepWithParty(pet);
  pet->StartAI().Forget();
  co_return pet;
}

void PetManager::KeepWithParty(const Ptr<GoCharacterPet>& pet) {
  // Covers the heroes there are at this moment; one who joins later is not followed. The
  // subscriptions end with the pet.
  for (auto& hero : BattleManager::Instance()->PlayerManager->Heroes())
    hero->OnControlOn
        .Subscribe([pet, hero] {
          // A hero who is dead does not become the master, so the pet keeps the one it has.
          if (hero->IsDie()) return;
          if (!pet->Host().ActiveSelf()) pet->Show();  // it has hidden when its master died
          pet->SetMaster(*hero);
        })
        .AddTo(*pet);
}

void PetManager::RemovePet(GoCharacterPet* pet) {
  if (!pet) return;
  // Taken out of both lists before the object is destroyed. A pet that is in neither is simply
  // destroyed.
  std::erase(_pets, Ptr(pet));
  std::erase(_characters, Ptr<GoCharacterBase>(pet));
  pet->Host().Destroy();
}

void PetManager::ApplyAttackBonus(GoCharacterPet& pet) const {
  auto& status = *pet.Status();
  // Reckoned from the base attack and rounded up: a rate of 250 on a base of 150 gives 37.5, so
  // 38.
  status.ApplyAttackUp(MathfExt::RoundUpToInt(ConvertIntToRate(PetBonusAttackRate) * status.BaseAtk()));
}

void PetManager::ApplyPetAttackBonus(GoCharacterHero& controlHero, int attackRate) {
  // Rates add up: 100 and then 50 make 150. A negative rate takes a bonus back.
  PetBonusAttackRate += attackRate;
  RefreshPetBonus(controlHero);
}

void PetManager::RefreshPetBonus(GoCharacterHero& controlHero) {
  ForEach([this](GoCharacterPet& pet) {
    // The old bonus goes first, because the rate applied next is the total and not just what was
    // added.
    pet.Status()->ResetBonus();
    ApplyAttackBonus(pet);
  });
  auto& skills = controlHero.HeroSkillManager->Skills();
  // One such skill is enough, and several still set the blocker up once per refresh.
  if (std::ranges::any_of(skills,
                          [](auto& skill) { return skill->SkillType == E_HeroSkillType::PetMissileBlocker; }))
    ApplyPetAttackBlocker(controlHero);

  // Where several of these skills are held, the element of the last one stays.
  for (auto& skill : skills) {
    if (skill->SkillType != E_HeroSkillType::PetEnchantElement) continue;
    // A name that is no element counts as Neutral.
    auto element = TryParseEnum<E_ElementType>(skill->Master->SkillId).value_or(E_ElementType::Neutral);
    ForEach([element](GoCharacterPet& pet) { pet.DataPet()->ElementType = element; });
    auto& missileSkill = skill->Master->SkillId2;
    // Without a missile skill only the element changes.
    if (missileSkill.empty()) continue;
    auto row = MissilePropertyMaster::First<&MissilePropertyMaster::SkillId>(missileSkill);
    if (!row) {
      LogError("Missile skill not found : {}", missileSkill);
      continue;
    }
    MissileSkills external{std::make_shared<DataMissileSkill>(row, 1)};
    ForEach([&external](GoCharacterPet& pet) { pet.SetExternalMissileSkills(external); });
  }
}

void PetManager::ApplyPetAttackBlocker(GoCharacterHero& controlHero) {
  // GetOrAdd keeps it to one blocker per pet, however often the bonuses are refreshed.
  ForEach([&](GoCharacterPet& pet) { pet.GetOrAdd<MissileBlocker>().Initialize(controlHero, 0); });
}

void PetManager::ShowPets() {
  // Hiding works through the scale alone: the objects stay active and their AI runs on unless it
  // is paused too.
  ForEach([](GoCharacterPet& pet) { pet.Host().SetLocalScale(1); });
}
void PetManager::HidePets() {
  ForEach([](GoCharacterPet& pet) { pet.Host().SetLocalScale(0); });
}
void PetManager::PausePetAIs() {
  ForEach([](GoCharacterPet& pet) { pet.PauseLogic(); });
}
void PetManager::ResumePetAIs() {
  ForEach([](GoCharacterPet& pet) { pet.ResumeLogic(); });
}

void PetManager::Start(GoCharacterHero& masterHero, float attackDelay) {
  auto& enemies = BattleManager::Instance()->EnemyManager->FieldEnemies();
  // All pets begin with the same target, the first enemy on the field, or with none when the field
  // is empty.
  GoCharacterBase* target = enemies.empty() ? nullptr : enemies.front().Get();
  ForEach([&](GoCharacterPet& pet) {
    pet.SetAiTarget(target);
    pet.SetMaster(masterHero);
    StartPet(&pet, attackDelay).Forget();
  });
}

Task<> PetManager::StartPet(Ptr<GoCharacterPet> pet, float delay) {
  co_await pet->Life().Delay(delay);
  co_await pet->StartAI();
  // The pet may have gone or been switched off during the waits, so it is checked again, and one
  // that is not active does not go on thinking.
  if (pet && !pet->Host().ActiveInTree()) pet->PauseLogic();
}

void PetManager::SetMaster(GoCharacterHero& masterHero) {
  ForEach([&](GoCharacterPet& pet) { pet.SetMaster(masterHero); });
}

void PetManager::ClearAll() {
  ForEach([](GoCharacterPet& pet) {
    pet.ClearResources(true);
    pet.Host().Destroy();
  });
  _pets.clear();
  _characters.clear();
}

void PetManager::ForEach(const std::function<void(GoCharacterPet&)>& action) const {
  // Goes through a copy, so an action may add or remove pets. Entries that have become null are
  // skipped.
  for (auto& pet : std::vector(_pets))
    if (pet) action(*pet);
}

}  // namespace Korvane
