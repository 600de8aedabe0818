#include <set>

#include "battle/skill_fight.h"
#include "master/equip_masters.h"
#include "master/missile_masters.h"
#include "sample_content.h"

// Whether the sample content's missiles reach whom they are meant for.
namespace Korvane {
namespace {

class SampleMissilesTest : public SkillFight {
 protected:
  void SetUp() override {
    UseSampleContent();
    battle->MissileManager->InitializeAsync().Forget();
    AddBox(Layer::Wall, {0.91f, 0, 0}, {1, 3, 9}).SetTag(Tag::Wall);
    shooter->OnCreate.Subscribe([this](const Ptr<GoMissileBase>& missile) {
      missile->OnAttackEvent.Subscribe([this](auto&&...) { ++hits; }).AddTo(missile->Life());
    });
  }
  // How often an attack that is aimed at somebody strikes.
  int HitsOn(Object& enemy, const std::string& attack) {
    hits = 0;
    shooter
        ->ShootAsync(
            {.ShootPos = {0, 1, 0},
             .MissileScript = std::make_shared<DataMissileScript>(attack),
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &owner),
             .TargetPos = enemy.Position(),
             .Target = &enemy})
        .Forget();
    Loop::Run(1);
    battle->MissileManager->ClearFieldMissile();
    return hits;
  }
  int hits = 0;
};

// Whoever shoots stands pressed to the wall, which a wide missile touches.
TEST_F(SampleMissilesTest, NoWallAlongsideStopsThem) {
  AddPost(Tag::Enemy, Layer::Enemy, 1.4f);
  int shots = 0;
  for (auto& missile : MissileMaster::GetList()) {
    if (missile->BulletType != "Linear") continue;
    ++shots;
    hits = 0;
    Shoot(*missile);
    Loop::Run(0.5);
    EXPECT_GT(hits, 0) << missile->MissileId;
    battle->MissileManager->ClearFieldMissile();
  }
  EXPECT_GT(shots, 20);
}

// Sword and hammer are thrown only at those farther away than they strike.
TEST_F(SampleMissilesTest, EveryAttackOfAWeaponReachesWhoStandsStill) {
  constexpr float strikingDistance = 2.5f, radius = 0.4f;
  std::set<std::string> attacks;
  for (auto& weapon : EquipWeaponMaster::GetList())
    for (auto& key : {weapon->BaseSkill1, weapon->BaseSkill2, weapon->BaseSkill3}) {
      if (!attacks.insert(key).second) continue;
      bool strikes = weapon->AttackType == "Short_Range";
      float edge = strikes ? strikingDistance : weapon->RangeCheck;
      auto& enemy = AddBox(Layer::Enemy, {0, 0, edge + radius}, {2 * radius, 3, 2 * radius});
      enemy.SetTag(Tag::Enemy);
      EXPECT_GT(HitsOn(enemy, key), 0) << key;
      enemy.Destroy();
    }
  EXPECT_GE(attacks.size(), 15u);
}

// A hero comes in where his partner stood, who may have shot from afar.
TEST_F(SampleMissilesTest, TagSkillsReachThePartnersTarget) {
  auto& enemy = AddBox(Layer::Enemy, {0, 0, 6}, {0.8f, 3, 0.8f});
  enemy.SetTag(Tag::Enemy);
  for (auto* key : {"Tag_Aster_1", "Tag_Brindle_1", "Tag_Garnet_1", "Tag_Hornet_Search_1"})
    EXPECT_GT(HitsOn(enemy, key), 0) << key;
}

// Heroes shoot at whomever they see, be it closely past a block.
TEST_F(SampleMissilesTest, NoCornerStopsWhatAWeaponShootsPastIt) {
  AddPost(Tag::Enemy, Layer::Enemy, 2.4f);
  AddBox(Layer::Obstacle, {0.6f, 0, 1}, {0.96f, 3, 0.96f}).SetTag(Tag::Obstacle);
  std::set<std::string> shots;
  for (auto& weapon : EquipWeaponMaster::GetList())
    for (auto& key : {weapon->BaseSkill1, weapon->BaseSkill2, weapon->BaseSkill3})
      for (auto& script : MissileScriptMaster::Where<&MissileScriptMaster::Key>(key)) {
        auto missile = MissileMaster::First<&MissileMaster::MissileId>(script->MissileId);
        if (missile->IsMeleeMissile == 1 || !shots.insert(missile->MissileId).second) continue;
        hits = 0;
        Shoot(*missile);
        Loop::Run(0.5);
        EXPECT_GT(hits, 0) << missile->MissileId;
        battle->MissileManager->ClearFieldMissile();
      }
  EXPECT_GE(shots.size(), 3u);
}

// Chests and barrels, which count their hits.
TEST_F(SampleMissilesTest, WhateverEndsThemHasFeltThem) {
  auto& chest = AddPost(Tag::Obstacle, Layer::Obstacle, 3);
  int felt = 0, shots = 0;
  chest.Add<CollisionEventHandler>()
      .OnEnterTrigger
      .Subscribe(
          [&](const Ptr<engine::Collider>& other) { felt += other->Host().Get<GoMissileBase>() ? 1 : 0; })
      .AddTo(chest);
  for (auto* id : {"GunBullet", "StaffOrb", "BookPage"})
    for (float z = 0; z < 0.4f; z += 0.05f, ++shots) {
      Shoot(Script(*MissileMaster::First<&MissileMaster::MissileId>(id)), {0, 1, z});
      Loop::Run(0.5);
      EXPECT_TRUE(Flying().empty()) << id;
    }
  EXPECT_EQ(felt, shots);
}

// Those of a tag skill set out to all sides, or from familiars that circle through the wall.
TEST_F(SampleMissilesTest, SeekersFindTheirWayOutOfAWall) {
  auto& enemy = AddPost(Tag::Enemy, Layer::Enemy, 4);
  struct {
    const char* Script;
    glm::vec3 From;
    int Count;
  } cases[] = {
      {"Tag_Finch_3", {0, 1, 0}, 6}, {"Tag_Tamsin", {0, 1, 0}, 4}, {"Tag_Pippa", {0.8f, 1, 0.7f}, 1}};
  for (auto& [script, from, count] : cases) {
    hits = 0;
    shooter
        ->ShootAsync(
            {.ShootPos = from,
             .MissileScript = std::make_shared<DataMissileScript>(script),
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::TagSkill, 100, &owner),
             .Target = &enemy})
        .Forget();
    Loop::Run(3);
    EXPECT_EQ(hits, count) << script;
  }
}

}  // namespace
}  // namespace Korvane
