/*
 * Sets up a small battle whose cases all start from the same positions, and offers what happens in
 * it as plain numbers. SetUp adds the rows and the ground, makes the managers, enters the room and
 * only then adds the characters and starts the enemy's AI. Cases act through Hit, HangMissile and
 * Afflict and let time pass through Watch, which also records shots and peaks that would be gone
 * by the end. Frames turned in another way are missing from those records.
 */
#pragma once

#include "battle/ai/nc_wait_sync_manager.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/shield_hp.h"
#include "battle/gimmicks/go_gimmick_shooters.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/skills/data_time_effect.h"
#include "stage_test.h"
#include "support/body_parts.h"

namespace Korvane {

// An empty room of thirteen cells by thirteen. In its middle an enemy that walks 2 units a second faces up;
// the hero stands 4 units to its right, and another enemy 3 to its left. Three idle towers stand in corners,
// two of group 1 and one of group 2. All is public, for the cases of tables.
class Arena : public StageTest {
 public:
  using BattleTest::AddEnemy;
  using BattleTest::battle;

  float Right() const { return enemy->Position().x - middle.x; }
  float Up() const { return enemy->Position().z - middle.z; }
  float Moved() const { return std::hypot(Right(), Up()); }
  float ToHero() const { return glm::distance(enemy->Position(), hero->Position()); }
  // Brings the angle into the range from -180 to 180, so 350 reads as -10.
  float Yaw() const { return std::remainder(enemy->Host().Angles().y, 360.0f); }
  // The enemy under test is taken off the count, so the start gives 1. The subtraction is done on
  // a float, so an empty field gives -1 and doesn't wrap around.
  float Others() const { return static_cast<float>(battle->EnemyManager->FieldEnemies().size()) - 1; }
  // Of the enemies' side, so far.
  float Shots() const { return static_cast<float>(_shots.size()); }

  // Turns one frame and then looks, so what appears and vanishes within a single frame is not
  // seen. The hero is used without a check and must still exist, while the enemy may be gone.
  void Watch() {
    Loop::Frame();
    for (auto& missile : Flying())
      if (missile->MyTeam == E_Team::Enemy) _shots.insert(missile.Get());
    mostWarnings =
        std::max(mostWarnings, static_cast<float>(Object::FindAll<WarningAttackGuideBase>().size()));
    if (enemy) highest = std::max(highest, enemy->Position().y);
    // Stays true once set, however short the charge was.
    hasCharged |= hero->StatusHero->IsCharging();
  }
  void WatchFor(double seconds) {
    // The end is fixed at the start, so the last frame may run a little past it, and zero seconds
    // turn no frame at all.
    for (double end = Time::Now() + seconds; Time::Now() < end;) Watch();
  }

  void Hit(GoCharacterBase& victim, int damage) {
    // The strike is given the place where the victim stands now; the wait lets it take effect
    // before the case looks.
    Strike(victim.Position(), damage);
    WatchFor(0.2);
  }
  // A missile of the player's that hardly moves.
  void HangMissile(glm::vec3 place) { Shoot(std::make_shared<DataMissileScript>("One"), place); }
  // "Slow", "Stun" or "Snare"
  static void Afflict(GoCharacterBase& victim, const char* effect) {
    victim.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(effect), 1));
  }

  Ptr<GoCharacterEnemy> enemy, other;
  Ptr<GoCharacterHero> hero;
  const glm::vec3 middle{0.5f, 0, -6.5f};
  float mostWarnings = 0, highest = 0;
  bool hasCharged = false;

 protected:
  void SetUp() override {
    AddRows();
    AddGround();
    battle->FieldDrop = std::make_shared<FieldDropManager>();
    battle->FieldDrop->InitializeAsync(0).Forget();
    // The order matters: the enemy manager is handed the missile manager, and the stage manager
    // below gets a copy of the enemy manager's pointer. Made the other way round, the stage would
    // keep whatever was there before.
    battle->EnemyManager = std::make_shared<Korvane::EnemyManager>(battle->MissileManager);
    battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
    battle->WaringGuide = std::make_shared<WarningAttackGuideManager>(battle->PrefabCache);
    battle->WaitSyncForAI = std::make_shared<NcWaitSyncManager>();
    for (int i = 0; i < 2; ++i) AddRoom({.StagePrefab = "Arena"});
    Enter(0);
    hero = AddHero(middle + glm::vec3(4, 0, 0));
    // Attacks in a case must not take the hero away, since the measurements read it all the time.
    hero->SetInvincibilityMode(true);
    enemy = AddEnemy("Actor", middle);
    other = AddEnemy("Slime", middle - glm::vec3(3, 0, 0));
    enemy->StartAI();
    Loop::Run(0.1);
    // Target and facing are set after the AI has run for a tenth of a second, so they replace
    // whatever it chose in that time.
    enemy->SetAiTarget(hero.Get());
    enemy->Host().SetAngles({0, 0, 0});
  }
  // Whatever has happened to enemies of that kind, their bodies serve the next ones as a fresh one does: after a
  // death, and behind a door.
  void ExpectCleanBodies(const char* key) {
    auto& enemies = *battle->EnemyManager;
    auto isAlive = [](auto& each) { return each && !each->IsDie(); };
    // One living enemy is killed so that its body goes through a death, while the others are sent
    // away alive. The wait ends when no dead enemy is left on the field, or after 300 frames, so
    // that a body that never goes can't hang the test.
    auto first = std::ranges::find_if(enemies.FieldEnemies(), isAlive);
    if (first != enemies.FieldEnemies().end()) (*first)->Status()->InstantKill();
    for (int frame = 0; frame < 300 && !std::ranges::all_of(enemies.FieldEnemies(), isAlive); ++frame)
      Watch();
    // Walks a copy, since sending enemies away may change the list itself.
    for (auto& each : std::vector(enemies.FieldEnemies())) enemies.ForceDisappear(*each);
    battle->EffectPool->ReturnAll();

    // Enemies are added until one gets a body on its first use, and that one is the measure for
    // the rest. With two used bodies in the pool, the first two enemies take them and the third is
    // fresh.
    std::vector<GoCharacterEnemy*> all{&AddEnemy(key)};
    while (all.back()->Host().Get<PooledObject>()->Use() > 1) all.push_back(&AddEnemy(key));
    // Asked of all of them, because a body that was asked in its earlier life would otherwise have
    // a part that the fresh one lacks.
    for (auto* each : all) each->HeadTransformForUI();  // it is made when first asked for
    Loop::Run(0.1);
    BodyParts fresh(all.back()->Host());
    for (auto* each : all) EXPECT_EQ(BodyParts(each->Host()).DifferenceFrom(fresh), "");
  }

 private:
  // Makes thirteen rows of thirteen cells. Row 0 has 324 at both ends and row 12 has 323 at its
  // start, so three of the four corners differ from the plain 1.
  void AddGround() {
    auto grid = std::make_shared<TextAsset>();
    for (int row = 0; row < 13; ++row)
      grid->Bytes += fmt::format("{},1,1,1,1,1,1,1,1,1,1,1,{}\n",
                                 row == 0    ? 324
                                 : row == 12 ? 323
                                             : 1,
                                 row == 0 ? 324 : 1);
    assets.Add("Tile/Arena", grid);
    for (auto [path, group] : {std::pair("Gimmick/BossTower", 1), {"Gimmick/FanTower", 2}}) {
      auto object = Object::CreateAsleep("Tower");
      auto& tower = object->Add<GimmickCreatorMissileTower>();
      tower.GroupId = group;
      tower.Direction = group == 1 ? E_Direction4::Down : E_Direction4::Up;
      tower.MissileInfos = {{.MissileScriptId = "One", .ShotDelay = 0.6f}, {.MissileScriptId = "Three"}};
      assets.Add(path, std::make_shared<Template>(object));
    }
  }

  void AddRows() {
    // The keys given to this row (One, Three, Pair, Shell, Idle) are names of rows and assets
    // added further down, so a key must be renamed in both places.
    auto actor = EnemyRow("Actor");
    actor.AI = "Idle";
    actor.Attack1 = "One";
    actor.Attack2 = "Three";
    actor.SummonKey1 = "Pair";
    actor.SpecialSkill1 = "Shell";
    rows.Add(actor);
    // The tree is added with nothing in it, so movement and attacks have to come from the case.
    auto idle = std::make_shared<BehaviourTree>();
    assets.Add("BehaviourTree/Idle", idle);
    auto ball = Ball();
    ball.SpeedStartMin = ball.SpeedStartMax = 10;  // none is gone before all are counted
    ball.IgnoreObstacle = 1;
    rows.Add(ball);
    for (auto* kind : {"Stun", "Snare"})
      rows.Add<TimeEffectMaster>({.SkillId = kind,
                                  .SkillCategory = "Harmful",
                                  .SkillType = kind,
                                  .OverlapType = "IdOverwrite",
                                  .Prob = 1000,
                                  .Time = 5});
    rows.Add<TimeEffectMaster>({.SkillId = "Slow",
                                .SkillCategory = "Harmful",
                                .SkillType = "MoveSpeed",
                                .SkillTypeParam = "Down",
                                .OverlapType = "IdOverwrite",
                                .Prob = 1000,
                                .Apply = "Percent",
                                .SkillValue = 500,
                                .Time = 5});
    rows.Add<MissileScriptMaster>(
        {.id = 2, .Key = "One", .MissileId = "Ball", .MissilePerShot = 1, .ShotCount = 1});
    rows.Add<MissileScriptMaster>({.id = 3,
                                   .Key = "Three",
                                   .MissileId = "Ball",
                                   .AngleRange = 60,
                                   .MissilePerShot = 3,
                                   .ShotCount = 1});
    // Both places name the same enemy, so one summoning can add two of a kind.
    rows.Add<EnemySummonMaster>({.Key = "Pair", .Monster1 = "Spawn", .Monster2 = "Spawn"});
    auto spawn = EnemyRow("Spawn");
    spawn.AI = "Idle";
    rows.Add(spawn);
    rows.Add<EnemySpecialSkillMaster>({.Key = "Shell", .SkillType = "Shield", .Param1 = 301, .Param3 = 100});
    rows.Add<EnemySpecialSkillMaster>(
        {.Key = "ChainCharacterForAI", .SkillType = "ChainCharacter", .Param1 = 500});
  }

  // The pointers serve only to tell missiles apart and are not followed, so they may outlast the
  // missiles.
  std::set<GoMissileBase*> _shots;
};

}  // namespace Korvane
