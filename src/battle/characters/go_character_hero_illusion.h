#pragma once

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "data/characters/data_character_hero.h"

namespace Korvane {

class CharacterStatusHero;
class CharacterWeaponAttacher;
class GoCharacterEnemy;

// A copy of a hero that a skill shows for the moment of an attack. It repeats the hero's attack, and nothing
// can touch it.
class GoCharacterHeroIllusion final : public GoCharacterBase {
  COMPONENT(GoCharacterHeroIllusion, GoCharacterBase)
 public:
  GoCharacterHeroIllusion();
  ~GoCharacterHeroIllusion() override;

  // A default value has its shot at the origin, which a listener cannot tell from a real shot
  // fired there.
  struct AttackStart {
    Ptr<GoCharacterEnemy> Target;
    glm::vec3 ShootPosition{0};
  };
  Subject<AttackStart> OnNormalAttackStart;
  Subject<int> OnNormalAttackEnd;  // which step

  Task<> InitializeAsync(Shared<DataCharacter> dataCharacter,
                         std::shared_ptr<MissileManager> missileManager) override;
  // That step of the hero's combo, counted from 0, with the damage of the hero's own shot.
  Task<> AttackAsync(int attackIndex, std::shared_ptr<DamageParameter> damageParam,
                     Ptr<BattleFieldObject> target);
  // This overload is marked override, so a caller that knows only GoCharacterBase lands here and
  // not in the combo version.
  Task<> AttackAsync(std::string trigger, Ptr<Object> target) override;

  Shared<DataCharacterHero> DataHero;
  std::shared_ptr<CharacterStatusHero> StatusHero;

  E_Team MyTeam() const override { return E_Team::Player; }
  // May be null even though IsExistTarget answers true, so check the pointer itself before using
  // it.
  BattleFieldObject* Target() const override { return _aim.Get(); }
  bool IsActive() const override { return !IsDie(); }
  bool IsInvincibility() const override { return true; }
  bool IsTargetTag(engine::Tag) const override { return false; }
  // Code that asks any character for its damage must expect null from this one; the damage of an
  // attack comes in through AttackAsync.
  std::shared_ptr<DamageParameter> DamageParam() const override { return nullptr; }
  E_ElementType GetElementType() const override { return DataHero->ElementType; }
  bool IsExistTarget() const override { return true; }
  bool CanAttack() const override { return true; }
  Shared<DataMissileScript> GetSkill(int index) override;
  void ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                    Object* shootPoint) override;
  void ApplyAttackSpeed(int speed) override;
  void ResetWeaponAnimation();

  // Switches the model root and leaves the host object active, unlike GoCharacterPet, whose Show
  // and Hide switch the host.
  void ShowCharacter() { CharacterRoot->SetActive(true); }
  void HideCharacter() { CharacterRoot->SetActive(false); }
  void SetLookRotationSpeed(float speed) { SetLookAtRotationSpeed(speed); }
  void DisposeEventForSceneMove() { _disposeIdle.Dispose(); }
  void RemoveAllComponents();

 protected:
  std::shared_ptr<CharacterStatus> CreateStatusManager(Shared<DataCharacter> dataCharacter) override;
  void CreateHpBar() override {}
  const std::string& DustEffect() const override;

 private:
  void OnAttackEvent(const CharacterAnimation::BoneEvent& event);
  Task<> PlayAnimationEffect(CharacterAnimation::EffectEvent event);

  Ptr<BattleFieldObject> _aim;
  Ptr<CharacterWeaponAttacher> _weaponAttacher;
  std::shared_ptr<DamageParameter> _currentDamageParam;
  int _currentAttackIndex = 0;
};

}  // namespace Korvane
