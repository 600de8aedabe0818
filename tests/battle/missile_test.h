/*
 * Sets up what the missile tests share: a prefab named Ball in the missile layer, a missile
 * manager that draws on the battle's prefab cache, and a shooter for the player's team. A test
 * describes a missile with Ball, wraps it with Script and hands it to Shoot, then lets time pass
 * and looks at what flies through Flying or First. All of them work on the one battle that
 * BattleTest owns.
 */
#pragma once

#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_manager.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/rules/damage_parameter.h"
#include "support/battle_test.h"

namespace Korvane {

// A battle with a missile "Ball" that flies 10 units a second, and posts to be hit.
class MissileTest : public BattleTest {
 protected:
  MissileTest() {
    auto ball = Object::CreateAsleep("Ball");
    ball->SetLayer(Layer::Missile);
    ball->SetTag(Tag::Missile);
    auto& collider = ball->Add<SphereCollider>();
    collider.isTrigger = true;
    collider.radius = 0.2f;
    // The prefab is in the assets before a manager or shooter exists that could ask for it.
    assets.Add("Effect/Ball", std::make_shared<Template>(ball));
    battle->MissileManager = std::make_shared<Korvane::MissileManager>(battle->PrefabCache);
    shooter = Korvane::MissileShooter::Create(battle->MissileManager, E_Team::Player, &owner);
  }
  // This body runs before the base fixture is torn down, so the battle is still there to let go of
  // its manager.
  ~MissileTest() override { battle->MissileManager = nullptr; }

  static MissileMaster Ball() {
    return {.MissileId = "Ball",
            .Prefab = "Ball",
            .BulletType = "Linear",
            .SkillRate = 1000,
            .SpeedStartMin = 1000,
            .Scale = 1000,
            .ScaleMax = 10000,
            .SpeedStartMax = 1000};
  }
  // The row is a copy, so a count left at 0 can become 1 here without touching the caller's row.
  static Shared<DataMissileScript> Script(const MissileMaster& missile, MissileScriptMaster row = {}) {
    auto script = std::make_shared<DataMissileScript>();
    if (row.MissilePerShot == 0) row.MissilePerShot = 1;
    if (row.ShotCount == 0) row.ShotCount = 1;
    script->Scripts.push_back(
        {.ScriptMaster = std::make_shared<MissileScriptMaster>(row),
         .DataMissile = std::make_shared<DataMissile>(std::make_shared<MissileMaster>(missile))});
    return script;
  }
  void Shoot(Shared<DataMissileScript> script, glm::vec3 from = {0, 1, 0},
             std::optional<glm::vec3> target = std::nullopt) {
    // Nobody waits for the shot; a test has to run the loop to see it go on.
    shooter
        ->ShootAsync(
            {.ShootPos = from,
             .MissileScript = script,
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &owner),
             .TargetPos = target})
        .Forget();
  }
  void Shoot(const MissileMaster& missile) { Shoot(Script(missile)); }

  std::vector<Ptr<GoMissileBase>> Flying() const { return battle->MissileManager->FieldMissiles(); }
  // Throws when nothing flies, as at checks the index.
  GoMissileBase& First() const { return *Flying().at(0); }

  // Somebody to hit, without any will of its own.
  static Object& AddPost(Tag tag, Layer layer, float z) {
    auto& post = AddBox(layer, {0, 0, z}, {4, 3, 0.5f});
    post.SetTag(tag);
    return post;
  }

  Object& owner = Object::Create("Owner");
  std::shared_ptr<Korvane::MissileShooter> shooter;
};

}  // namespace Korvane
