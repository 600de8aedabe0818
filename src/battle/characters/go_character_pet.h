#pragma once

#include "battle/characters/go_character_base.h"
#include "data/characters/data_character_pet.h"

namespace Korvane {

class DataMissileSkill;
class GoCharacterHero;
class GoCollisionAttacker;

// A small companion that follows a hero and attacks by its own behaviour tree. Nothing hurts it; it hides
// when its master dies.
class GoCharacterPet final : public GoCharacterBase {
  COMPONENT(GoCharacterPet, GoCharacterBase)
 public:
  GoCharacterPet();
  ~GoCharacterPet() override;

  Task<> InitializeAsync(Shared<DataCharacter> dataCharacter,
                         std::shared_ptr<MissileManager> missileManager) override;
  const Shared<DataCharacterPet>& DataPet() const { return _cachedData; }

  Task<> StartAI();
  // Its tree's target; when that dies, the nearest enemy follows, if one is left.
  void SetAiTarget(GoCharacterBase* character);
  void SetMaster(GoCharacterHero& hero);
  void Show();
  void Hide();
  // In place of those that its missiles had from others.
  void SetExternalMissileSkills(const std::vector<Shared<DataMissileSkill>>& skills);

  E_Team MyTeam() const override { return E_Team::Player; }
  float LookAtRotationSpeed() const override { return 10; }
  void Stop() override;
  bool IsTargetTag(engine::Tag tag) const override { return tag == Tag::Enemy; }
  std::shared_ptr<DamageParameter> DamageParam() const override { return GetDamageParam(); }
  std::shared_ptr<DamageParameter> GetDamageParam() const;
  E_ElementType GetElementType() const override { return _cachedData->ElementType; }
  bool IsExistTarget() const override;
  bool CanAttack() const override { return _cachedData->Master->AttackCooltime <= _curAttackCool; }
  Task<> AttackAsync(std::string trigger, Ptr<Object> target) override;
  Shared<DataMissileScript> GetSkill(int) override { return _cachedData->MissileScript; }
  void ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                    Object* shootPoint) override;
  void ResumeLogic() override;

 protected:
  void OnFrame() override;
  std::shared_ptr<CharacterStatus> CreateStatusManager(Shared<DataCharacter> dataCharacter) override;
  void CreateHpBar() override {}
  void OnDamageProcess(ICollisionAttacker&, int, bool, bool) override {}

 private:
  void OnShoot(const Ptr<Object>& bone);
  Task<> StartBodyAttack();

  Shared<DataCharacterPet> _cachedData;
  Shared<DataMissileScript> _currentSkill;
  Ptr<Blackboard> _blackBoard;
  float _curAttackCool = 0;  // since its last attack
  bool _checkAttackCooltime = true;
  Ptr<GoCollisionAttacker> _bodyAttacker;
  Subscription _disposeShoot, _disposableBodyAttack, _targetDeath, _masterDeath;
};

}  // namespace Korvane
