#include <array>
#include <set>

#include "battle/gimmicks/warning_attack_guides.h"
#include "common/models/hero_mark.h"
#include "engine/reflect/json.h"
#include "master/config_masters.h"
#include "master/enemy_masters.h"
#include "master/missile_masters.h"
#include "sample_content.h"

// Whether the sample content's enemies strike where and when the ground says so.
namespace Korvane {
namespace {

using SampleWarningsTest = SampleContentTest;

std::string AttackOf(const EnemyMaster& enemy, int index) {
  std::array attacks{enemy.Attack1, enemy.Attack2, enemy.Attack3, enemy.Attack4, enemy.Attack5};
  return std::string(attacks.at(static_cast<size_t>(index) - 1));
}

// Of the attacks whose way is drawn before they are shot.
void AddAnnounced(const Value& node, std::set<int>& skills) {
  bool isAnnounced = false;
  for (auto& child : node["children"].AsList()) {
    auto kind = child["class"].AsString();
    isAnnounced |= kind == "NcWarningLine" || kind == "NcWarningFanShape" || kind == "NcWarningLineShoot";
    if (isAnnounced && child.Has("SkillIndex")) {
      EXPECT_FALSE(child.Has("LookAtTime")) << "turns after who steps aside";
      skills.insert(static_cast<int>(child["SkillIndex"].AsInt()));
      isAnnounced = false;
    }
    AddAnnounced(child, skills);
  }
}

Value TreeOf(const EnemyMaster& enemy) {
  return ParseJson(
      Files::Read(fmt::format("sandbox/content/Resources/BehaviourTree/{}.tree.json", enemy.AI)).value());
}

// How far the enemy's body runs beyond the ends of the strips that announce it.
void AddOverruns(const Value& node, float scale, std::vector<float>& overruns) {
  constexpr float bodyRadius = 0.45f, stripLength = 3.5f;
  float shown = 0;
  for (auto& child : node["children"].AsList()) {
    auto kind = child["class"].AsString();
    if (kind == "NcWarningGroundLineFill") shown = static_cast<float>(child["HeightScale"].AsDouble());
    if (kind == "NcRunForward" && shown > 0)
      overruns.push_back(static_cast<float>(child["RunDistance"].AsDouble()) * 0.01f + bodyRadius * scale -
                         shown * stripLength);
    AddOverruns(child, scale, overruns);
  }
}

void AddSortingOrders(const Value& node, std::vector<int>& orders) {
  if (node.Has("sortingOrder")) orders.push_back(static_cast<int>(node["sortingOrder"].AsInt()));
  for (auto& [name, member] : node.AsMembers()) AddSortingOrders(member, orders);
  for (auto& each : node.AsList()) AddSortingOrders(each, orders);
}

// A circle may be no wider than the hero's own mark.
TEST_F(SampleWarningsTest, TheHerosMarkHidesNone) {
  const std::string folder = "sandbox/content/Resources/Effect/Common/Ingame/";
  std::vector<int> orders{GroundFan().sortingOrder};
  for (auto& file : Files::List(folder))
    if (file.starts_with("WarningAttack")) AddSortingOrders(ParseJson(*Files::Read(folder + file)), orders);
  const std::string traps = "sandbox/content/Resources/Prefabs/FootTrap/";
  for (auto& file : Files::List(traps))
    for (auto& part : ParseJson(*Files::Read(traps + file))["children"].AsList())
      if (part["name"].AsString() == "Warning") AddSortingOrders(part, orders);
  EXPECT_GT(orders.size(), 12);
  EXPECT_THAT(orders, testing::Each(testing::Gt(HeroMark().sortingOrder)));
}

// For how long an effect shows a mark that the hero's own doesn't hide.
float SecondsMarked(std::string_view effect) {
  auto file = Files::Read(fmt::format("sandbox/content/Resources/Effect/{}.template.json", effect));
  if (!file) return 0;  // a few sparks
  double longest = 0;
  for (auto& part : ParseJson(*file)["children"].AsList())
    if (auto& mark = part["ParticleSystem"]; mark["sortingOrder"].AsInt() > HeroMark().sortingOrder) {
      // Without colours of its own it fades in the last quarter of its life.
      double visible = mark.Has("colorOverLife") ? 1 : 0.75;
      longest = std::max(longest, visible * mark["startLifetime"].AsList().front().AsDouble());
    }
  return static_cast<float>(longest);
}

// A body hurts as soon as it is there.
TEST_F(SampleWarningsTest, MarksStayUntilAnEnemyStandsThere) {
  EXPECT_GE(SecondsMarked("Common/Mon/vfx_mon_common_spawn_01"),
            GlobalConfigMaster::GetFloat("ExtraWaveSpawnDelay", 2));
  for (auto& call : EnemySummonMaster::GetList())
    EXPECT_GE(SecondsMarked(call->SpawnEffectTarget), static_cast<float>(call->TargetSummonDelay) / 1000)
        << call->Key;
}

// Who steps off the line that is shown isn't aimed at anew.
TEST_F(SampleWarningsTest, ShotsGoWhereTheirLinesWere) {
  int announced = 0;
  for (auto& enemy : EnemyMaster::GetList()) {
    std::set<int> skills;
    AddAnnounced(TreeOf(*enemy), skills);
    for (int skill : skills)
      for (auto& script : MissileScriptMaster::Where<&MissileScriptMaster::Key>(AttackOf(*enemy, skill))) {
        ++announced;
        EXPECT_EQ(script->UpdateShootDirection, 0) << enemy->Key << ": " << script->Key;
      }
  }
  EXPECT_GT(announced, 10);
}

TEST_F(SampleWarningsTest, ChargesEndOnTheirStrips) {
  std::vector<float> overruns;
  for (auto& enemy : EnemyMaster::GetList()) AddOverruns(TreeOf(*enemy), enemy->Scale, overruns);
  EXPECT_THAT(overruns, testing::AllOf(testing::Not(testing::IsEmpty()), testing::Each(testing::Le(0))));
}

// What falls is announced until it lands, however far it flies.
TEST_F(SampleWarningsTest, CirclesStayUntilTheShotLands) {
  constexpr float longestWay = 21.3f;  // from the sky, or through a room
  int falling = 0;
  for (auto& row : MissileMaster::GetList()) {
    if (row->WarningTime <= 0 || row->SpeedStartMin <= 0) continue;
    ++falling;
    EXPECT_GE(row->WarningTime,
              row->StartDelayTime + longestWay * 100 / static_cast<float>(row->SpeedStartMin))
        << row->MissileId;
  }
  EXPECT_GT(falling, 0);
}

}  // namespace
}  // namespace Korvane
