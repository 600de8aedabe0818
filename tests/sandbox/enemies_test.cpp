#include <map>
#include <ranges>

#include "engine/reflect/json.h"
#include "master/enemy_masters.h"
#include "master/missile_masters.h"
#include "master/mode_masters.h"
#include "master/world_masters.h"
#include "sample_content.h"

// Whether the sample content's enemies can do what they set out to.
namespace Korvane {
namespace {

using engine::Value;

using SampleEnemiesTest = SampleContentTest;

// How far a skill reaches that strikes all around its owner; 0 for others.
float ReachAround(std::string_view skill) {
  constexpr float blastRadius = 1.5f, heroRadius = 0.4f;
  auto script = MissileScriptMaster::First<&MissileScriptMaster::Key>(skill);
  auto missile = script ? MissileMaster::First<&MissileMaster::MissileId>(script->MissileId) : nullptr;
  return missile && missile->BulletType == "DirectSelf" ? blastRadius + heroRadius : 0;
}

// How near somebody is, at most, when the first skill of a sequence is used; 0 if it doesn't ask for that.
float NearnessForFirstSkill(const Value& sequence) {
  float nearness = 0;
  for (auto& task : sequence["children"].AsList()) {
    auto kind = task["class"].AsString();
    if (kind == "NcCheckDistanceClosestEnemy") nearness = static_cast<float>(task["Distance"].AsDouble());
    if (kind == "NcRunToTargetByPath") nearness = static_cast<float>(task["StopByDistance"].AsDouble());
    if (kind == "NcJumpTarget") return 0;
    if (kind == "NcShootClosestEnemy" || kind == "NcShootWithoutMotion")
      return task["SkillIndex"].AsInt(1) == 1 ? nearness : 0;
  }
  return 0;
}

TEST_F(SampleEnemiesTest, WhoWalksUpToSomebodyToStrikeReachesHim) {
  int strikes = 0;
  for (auto& enemy : EnemyMaster::GetList()) {
    float reach = ReachAround(enemy->Attack1);
    if (reach == 0) continue;
    auto file = fmt::format("sandbox/content/Resources/BehaviourTree/{}.tree.json", enemy->AI);
    auto tree = engine::ParseJson(Files::Read(file).value());
    for (auto& sequence : tree["children"].AsList()) {
      auto check = [&](const Value& each) {
        float nearness = NearnessForFirstSkill(each);
        strikes += nearness > 0;
        EXPECT_LT(nearness, reach) << enemy->Key;
      };
      check(sequence);
      for (auto& choice : sequence["children"].AsList()) check(choice);
    }
  }
  EXPECT_GT(strikes, 4);
}

// What an enemy shoots has the missile's element, not his.
TEST_F(SampleEnemiesTest, TheirElementIsThatOfTheirAttacks) {
  for (auto& enemy : EnemyMaster::GetList())
    for (auto* attack :
         {&enemy->Attack1, &enemy->Attack2, &enemy->Attack3, &enemy->Attack4, &enemy->Attack5}) {
      if (attack->empty()) continue;
      auto script = MissileScriptMaster::First<&MissileScriptMaster::Key>(*attack);
      auto missile = MissileMaster::First<&MissileMaster::MissileId>(script->MissileId);
      EXPECT_EQ(missile->ElementType, enemy->ElementType) << enemy->Key << ": " << *attack;
    }
}

// Without a template of its own an effect is a few sparks, which touch nobody.
TEST_F(SampleEnemiesTest, WhatCirclesAnEnemyCanTouchSomebody) {
  for (auto& skill : EnemySpecialSkillMaster::GetList()) {
    if (skill->SkillType != "RotationAround" || skill->TargetId2.empty()) continue;
    auto file =
        Files::Read(fmt::format("sandbox/content/Resources/Effect/{}.template.json", skill->TargetId));
    ASSERT_TRUE(file) << skill->Key;
    EXPECT_TRUE(engine::ParseJson(*file).Has("SphereCollider")) << skill->Key;
  }
}

TEST_F(SampleEnemiesTest, EveryFloorOfATowerIsHarderThanTheOneBelow) {
  std::map<int, std::map<int, int>> levels;  // by tower and floor
  for (auto& tower : DurirudeMaster::GetList()) {
    auto world = WorldMaster::Get(tower->World);
    levels[world->GroupId][world->Index] = StageMaster::First<&StageMaster::WorldId>(world->World)->Level;
  }
  EXPECT_FALSE(levels.empty());
  for (auto& [tower, floors] : levels)
    EXPECT_TRUE(std::ranges::is_sorted(floors | std::views::values, std::ranges::less_equal())) << tower;
}

}  // namespace
}  // namespace Korvane
