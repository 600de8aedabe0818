/*
 * Runs a familiar that shows one of its looks and keeps turning to the target found from its
 * place. Initialize starts a task that waits half a second, turns the familiar at once to a target
 * and fires a single missile.
 */
#include "battle/party/tagskills/go_hermit_pet.h"

#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/damage_parameter.h"

namespace Korvane {

REGISTER_COMPONENT(GoHermitPet);

GoHermitPet::GoHermitPet() {
  _myTeam = E_Team::Player;
  _lookAtRotationSpeed = 10;
}

void GoHermitPet::Initialize(Shared<DataMissileScript> script,
                             std::shared_ptr<DamageParameter> damageParameter) {
  ShootAsync(std::move(script), std::move(damageParameter)).Forget();
}

void GoHermitPet::SetPetTypeActive(int index) {
  // Empty entries are skipped. An index outside the list hides the looks altogether, as index 3
  // does with three of them.
  for (size_t i = 0; i < _petTypes.size(); ++i)
    if (_petTypes[i]) _petTypes[i]->SetActive(static_cast<int>(i) == index);
}

// Its place is that on the circle.
void GoHermitPet::PhysicsStep() {
  if (auto* target = BattleUtil::FindTarget(E_Team::Player, Position())) LookAtUpdate(target->Position());
}

Task<> GoHermitPet::ShootAsync(Shared<DataMissileScript> script,
                               std::shared_ptr<DamageParameter> damageParameter) {
  co_await Delay(0.5);
  // The familiar or the whole battle may have gone during the wait.
  if (!Alive() || !BattleManager::IsExist()) co_return;
  damageParameter->Executor = Host();
  auto shooter = MissileShooter::Create(BattleManager::Instance()->MissileManager, E_Team::Player, &Host());
  MissileShooter::Shot shot{
      .ShootPos = Position(), .MissileScript = script, .DamageParameter = damageParameter};
  if (auto* target = BattleUtil::FindTarget(E_Team::Player, Position())) {
    LookAtDirect(target->Position(), false, true);
    shot.Target = target->Host();
    shot.TargetPos = target->Position();
  }
  // Read after the turn above, so the missile flies the way the familiar now faces. Without a
  // target it goes straight ahead.
  shot.Direction = Host().Forward();
  co_await shooter->ShootAsync(std::move(shot));
}

}  // namespace Korvane
