/*
 * Runs two tag skills that put helpers on the field for a limited time. One creates a pet that
 * fights by its own logic and is then stopped and removed. The other lets familiars circle around
 * a hero, raises that hero's attack speed while they stay, and can send one to the partner as
 * well. Both create their helpers at the animation event and clean up in the same task that made
 * them.
 */
#include "battle/characters/go_character_pet.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/missile_blocker.h"
#include "battle/party/pet_manager.h"
#include "battle/party/tagskills/go_hermit_pet.h"
#include "battle/party/tagskills/tag_skill_family.h"
#include "battle/room/battle_prefab_cache.h"
#include "engine/anim/tween.h"

namespace Korvane {
namespace {

// A pet fights for the hero for a while.
class TagSkillPlayerSummonPet final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    LookAtTarget(_hero->FindTarget());
    co_await PlayTagAnimation();
  }
  void EndSetting() override {
    TagSkillPlayerBase::EndSetting();
    // Given after the base has ended the skill; if the row is missing, the hero goes without.
    if (auto row = TimeEffectMaster::GetOrDefault("Invincibility1sForTag"))
      _hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(row, 1));
  }
  void OnAnimationTagEvent(glm::vec3, Object*) override { CreatePetAsync().Forget(); }

  Task<> CreatePetAsync() {
    auto row = PetMaster::GetOrDefault(Param(1));
    if (!row) {
      LogError("PetMaster not found : {}", Param(1));
      co_return;
    }
    auto data = std::make_shared<DataCharacterPet>(row, 0);
    // Worked out once, at the summoning; the pet keeps this value while it lives.
    data->SetAttack(AttackShare(2));
    auto direction = _hero->Host().Forward();
    auto pet = co_await PetManager::CreateFreePetAsync(data, _hero->Position() + direction);
    if (!pet) co_return;
    pet->Host().LookAt(pet->Position() + direction);
    pet->SetTarget(pet->FindTarget());
    co_await Life().Delay(Rate(3));
    // The pet may have been removed during its time, and again during its last animation below.
    if (!pet) co_return;
    // Logic and movement stop first, so it neither walks nor attacks while it falls.
    pet->PauseLogic();
    pet->Stop();
    co_await pet->Animation()->DieAsync();
    if (pet) pet->Host().Destroy();
  }
};

// Familiars circle around the hero, who attacks faster meanwhile.
class TagSkillPlayerHermit final : public TagSkillPlayerBase {
  Task<> InitializeAsync() override {
    co_await TagSkillPlayerBase::InitializeAsync();
    _prefab = co_await BattleManager::Instance()->PrefabCache->GetOrLoadAsync("SingleAssets/Character/" +
                                                                              Master().ParamString);
  }
  Task<> ProcessAsync() override {
    LookAtTarget(_hero->FindTarget());
    co_await PlayTagAnimation();
    co_await BlockControlAsync();
  }

  void OnAnimationTagEvent(glm::vec3, Object*) override {
    // The partner gets one too, whenever its own skill is over.
    if (auto* partner = Param(5) > 0 ? Partner() : nullptr)
      _partnersPet = Tie(partner->OnTagSkillEnd.Subscribe(
          [this, partner = Ptr(partner)] { CreatePetsAsync(1, partner, Rate(5)).Forget(); }));
    CreatePetsAsync(Param(3), _hero.Get(), Rate(1)).Forget();
  }

  Task<> CreatePetsAsync(int numberOfPets, Ptr<GoCharacterHero> targetHero, float duration) {
    if (!_prefab || !_missileScript || numberOfPets < 1) co_return;
    auto status = targetHero->StatusHero;
    // Rounded up: a rate of 0.25 on a base speed of 10 gives 3. The number is kept, so the same
    // amount comes off at the end.
    int bonus = MathfExt::RoundUpToInt(Rate(4) * static_cast<float>(status->BaseAtkSpeed()));
    status->ApplyAttackSpeedUp(bonus);
    _missileScript->SetAttackType(DataMissile::E_AttackType::TagSkill);
    targetHero->ProcessMissileSkillsAndBonus(*_missileScript, E_HeroAttackType::TagSkill);

    // A common parent lets one orbit carry the familiars and one call remove them.
    Ptr<Object> root = Object::Create("TagSkillPlayerHermit");
    for (int i = 0; i < numberOfPets; ++i) {
      auto& pet = Instantiate(*_prefab, root.Get()).GetOrAdd<GoHermitPet>();
      // The first familiar shows the first look and so on; the partner's single one has look 0.
      pet.SetPetTypeActive(i);
      if (auto* blocker = pet.Get<MissileBlocker>()) blocker->Initialize(*_hero, 0);
      // Asked for once per familiar, because each writes itself into it as the executor. The
      // damage is that of this skill's hero, even when the familiar circles around the partner.
      pet.Initialize(_missileScript, _hero->GetDamageParam(E_HeroAttackType::TagSkill, Rate(2)));
    }
    auto& orbit = root->Add<GoAutoRotation>();
    orbit.Initialize(&targetHero->Host(), root->Children(), {});
    orbit.SetRadiusUp(true);
    co_await Life().Delay(duration);
    // Goes through the kept status, so it doesn't depend on the hero's object still being there.
    status->ApplyAttackSpeedUp(-bonus);
    co_await CallBack(root);
  }

  Task<> CallBack(Ptr<Object> root) {
    if (!root) co_return;
    for (auto& pet : root->Children()) {
      // Shrinking and moving take 0.2 seconds, the same as the wait below, after which the parent
      // is destroyed.
      Tween::Scale(*pet, 0, 0.2f).SetEase(Ease::InBack);
      if (_hero) Tween::Move(*pet, _hero->Position(), 0.2f).SetEase(Ease::InBack);
    }
    co_await Life().Delay(0.2);
    if (root) root->Destroy();
  }

  Shared<Template> _prefab;
  ScopedSubscription _partnersPet;
};

}  // namespace

TagSkillKinds SummonTagSkills() {
  using enum E_HeroTagSkillType;
  static const TagSkillKind kinds[] = {
      {SummonPet, MakeTagSkill<TagSkillPlayerSummonPet>},
      {Hermit, MakeTagSkill<TagSkillPlayerHermit>},
  };
  return kinds;
}

}  // namespace Korvane
