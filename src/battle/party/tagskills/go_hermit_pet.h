#pragma once

#include "battle/rules/battle_field_object.h"

namespace Korvane {

class DamageParameter;
class DataMissileScript;

// One of the familiars that circle around a hero. It shoots once.
class GoHermitPet final : public BattleFieldObject {
  COMPONENT(GoHermitPet, BattleFieldObject)
  SETTINGS((std::vector<Ptr<Object>>, _petTypes))  // its looks
 public:
  GoHermitPet();
  void Initialize(Shared<DataMissileScript> script, std::shared_ptr<DamageParameter> damageParameter);
  // Shows that look alone.
  void SetPetTypeActive(int index);

 protected:
  void PhysicsStep() override;

 private:
  Task<> ShootAsync(Shared<DataMissileScript> script, std::shared_ptr<DamageParameter> damageParameter);
};

}  // namespace Korvane
