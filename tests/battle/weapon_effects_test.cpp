/*
 * Shoots with the hero's weapon and checks what sword and gun do beyond their plain damage. Arm
 * writes the type and chances into the weapon and its master row and builds a shooter for the
 * hero, so it has to come before Attack. Attack fires one close shot of 100 and lets it land
 * before it returns, so the result can be read straight away. Chances of 0 and 100 leave nothing
 * to luck; one test counts kills at 5.
 */
#include "arena.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_base.h"

namespace Korvane {
namespace {

// The hero's weapon does what it only does by chance each time.
class WeaponEffects : public Arena {
 protected:
  void Arm(E_WeaponType type, int param1, int param2 = 0) {
    auto& weapon = *hero->DataHero->DataEquipWeapon;
    weapon.WeaponType = type;
    auto& row = const_cast<EquipWeaponMaster&>(*weapon.WeaponMaster);
    row.Param1 = param1;
    row.Param2 = param2;
    _arm = MissileShooter::Create(battle->MissileManager, E_Team::Player, &hero->Host());
    _arm->SetParentCharacter(hero.Get());
  }
  // With 100 damage, from just below that place.
  void Attack(glm::vec3 place) {
    auto script = Script(Ball());
    script->SetWeaponType(hero->DataHero->DataEquipWeapon->WeaponType);
    script->SetRangeType(DataMissile::E_RangeType::Close);
    _arm->ShootAsync(
            {.ShootPos = place + glm::vec3(0, 0.5f, -1),
             .Direction = {0, 0, 1},
             .MissileScript = script,
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &hero->Host())})
        .Forget();
    WatchFor(0.3);
  }

 private:
  std::shared_ptr<Korvane::MissileShooter> _arm;
};

TEST_F(WeaponEffects, ASwordStrikesDownShotsAndStrikesTwice) {
  auto enemys = MissileShooter::Create(battle->MissileManager, E_Team::Enemy, &enemy->Host());
  auto place = middle + glm::vec3(2, 0, 0);
  for (int chance : {0, 100}) {
    Arm(E_WeaponType::Sword, chance, chance);
    enemys
        ->ShootAsync({.ShootPos = place + glm::vec3(0, 0.5f, 0),
                      .MissileScript = std::make_shared<DataMissileScript>("One"),
                      .DamageParameter = enemy->GetDamageParam()})
        .Forget();
    Ptr shot(*Flying().back());
    Attack(place);
    EXPECT_EQ(shot->IsDestroyed(), chance == 100);
    int hp = enemy->CurrentHp();
    Attack(enemy->Position());
    EXPECT_EQ(hp - enemy->CurrentHp(), chance == 100 ? 200 : 100);
  }
}

// A chance of 5 in 100 gives 2 kills in 40 shots on average, and 10 or more come up about once in
// 50,000 runs. Each shot gets a fresh target, so no kill comes from damage adding up.
TEST_F(WeaponEffects, AHeadshotIsRare) {
  Arm(E_WeaponType::Gun, 5);
  int kills = 0;
  for (int shot = 0; shot < 40; ++shot) {
    auto& target = AddEnemy("Slime", middle + glm::vec3(0, 0, 3));
    Attack(target.Position());
    kills += target.IsDie();
    battle->EnemyManager->ForceRemove(target, false);
  }
  EXPECT_LT(kills, 10);
}

TEST_F(WeaponEffects, AHeadshotKillsNobodyWhoHasToBeFought) {
  auto king = EnemyRow("King");
  king.Grade = "Boss";
  rows.Add(king);
  Arm(E_WeaponType::Gun, 100);

  auto& boss = AddEnemy("King", middle + glm::vec3(0, 0, 3));
  Attack(boss.Position());
  EXPECT_EQ(boss.CurrentHp(), 900);

  int suffered = 0;  // by whom this one is a part of
  // Takes the damage in place of the enemy's own hit points, which is why 1000 are left below.
  enemy->Status()->SetDamageInjection([&](int damage) { suffered += damage; });
  Attack(enemy->Position());
  EXPECT_EQ(suffered, 100);
  enemy->Status()->SetDamageInjection(nullptr);

  // One lesson is about charge attacks.
  auto& room = const_cast<RoomMasterBase&>(*battle->DataMap->CurrentRoom->Master);
  auto& world = const_cast<E_WorldType&>(battle->DataWorld->WorldType);
  world = E_WorldType::Tutorial;
  room.StagePrefab = "Stage_Tutorial_003";
  Attack(enemy->Position());
  EXPECT_EQ(enemy->CurrentHp(), 1000);

  world = E_WorldType::Gloomrift;
  Attack(enemy->Position());
  // The same weapon in the same room kills once the world is no longer the tutorial, so the
  // survivals before came from the exceptions and not from a gun without effect.
  EXPECT_EQ(enemy->CurrentHp(), 0);
}

}  // namespace
}  // namespace Korvane
