#include <array>
#include <set>

#include "engine/reflect/json.h"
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
      skills.insert(static_cast<int>(child["SkillIndex"].AsInt()));
      isAnnounced = false;
    }
    AddAnnounced(child, skills);
  }
}

// Who steps off the line that is shown isn't aimed at anew.
TEST_F(SampleWarningsTest, ShotsGoWhereTheirLinesWere) {
  int announced = 0;
  for (auto& enemy : EnemyMaster::GetList()) {
    auto tree = Files::Read(fmt::format("sandbox/content/Resources/BehaviourTree/{}.tree.json", enemy->AI));
    std::set<int> skills;
    AddAnnounced(ParseJson(tree.value()), skills);
    for (int skill : skills)
      for (auto& script : MissileScriptMaster::Where<&MissileScriptMaster::Key>(AttackOf(*enemy, skill))) {
        ++announced;
        EXPECT_EQ(script->UpdateShootDirection, 0) << enemy->Key << ": " << script->Key;
      }
  }
  EXPECT_GT(announced, 10);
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
