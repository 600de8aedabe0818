/*
 * Works out the strength of enemies, the battle power that worlds ask for and the levels of stages
 * from one file of factors. ApplyDifficulty reads the file and changes the tables in place, in
 * three steps whose order matters: AskForPower must see the levels as they are written, before
 * RaiseLevels moves them. The tables must be freshly read, since the factors multiply what stands
 * in them.
 */
#include "difficulty.h"

#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "master/enemy_masters.h"
#include "master/world_masters.h"

namespace Korvane {
namespace {

// At level 1 and at the highest level of enemies; it grows evenly in between.
using Growth = std::array<double, 2>;
constexpr int highestLevel = 100;
using LevelsByFloor = std::map<int, std::vector<int>>;  // of its stages, by their GroupId

struct EnemyStrength {
  FIELDS((Growth, Hp), (Growth, Attack))  // times what the enemy's row says
};

struct Difficulty {
  FIELDS((EnemyStrength, Enemies), (EnemyStrength, Bosses), (Growth, WorldBattlePower),
         (LevelsByFloor, MoreLevels))  // of all its enemies
};

// Rounds to the nearest whole number, and halves away from zero: 50 times 1.25 is 62.5 and gives
// 63.
int Times(int base, double factor) { return static_cast<int>(std::lround(base * factor)); }

int PowerAt(int level, Growth power) {
  // 0 at level 1 and 1 at level 100. With a power from 1000 to 3970, level 3 comes to 1060, which
  // is then rounded to hundreds: 1100.
  double grown = (level - 1.0) / (highestLevel - 1);
  return 100 * static_cast<int>(std::lround((power[0] + grown * (power[1] - power[0])) / 100));
}

void StrengthenEnemies(SourceTable& enemies, const Difficulty& difficulty, Complaints& complaints) {
  for (size_t i = 0; i < enemies.Count(); ++i) {
    auto& enemy = enemies.Row<EnemyMaster>(i);
    // The file alone decides these values, so a row that has its own is reported.
    if (enemy.HpMax != 0 || enemy.AttackMax != 0)
      complaints.push_back(enemies.Place(i, "HpMax, AttackMax") + "come from Difficulty.json");
    auto& strength = enemy.Grade == "Boss" ? difficulty.Bosses : difficulty.Enemies;
    // The highest value comes first, as both are reckoned from the written HpMin. With 50 and the
    // factors 2 and 10 the row gets 100 and 500; the other way round the second would be 1000.
    enemy.HpMax = Times(enemy.HpMin, strength.Hp[1]);
    enemy.HpMin = Times(enemy.HpMin, strength.Hp[0]);
    enemy.AttackMax = Times(enemy.AttackMin, strength.Attack[1]);
    enemy.AttackMin = Times(enemy.AttackMin, strength.Attack[0]);
  }
}

// A stage asks for the power that fits its last room.
void AskForPower(SourceTable& worlds, SourceTable& stages, Growth power, Complaints& complaints) {
  std::map<int, int> lastLevels;
  for (size_t i = 0; i < stages.Count(); ++i) {
    auto& stage = stages.Row<StageMaster>(i);
    // A world that isn't in the map yet starts at 0, and the highest level of its stages remains.
    lastLevels[stage.WorldId] = std::max(lastLevels[stage.WorldId], stage.Level);
  }
  for (size_t i = 0; i < worlds.Count(); ++i) {
    auto& world = worlds.Row<WorldMaster>(i);
    if (world.WorldBattlePower != 0)
      complaints.push_back(worlds.Place(i, "WorldBattlePower") + "comes from Difficulty.json");
    // A world without stages keeps what its row says.
    if (auto last = lastLevels.find(world.World); last != lastLevels.end())
      world.WorldBattlePower = PowerAt(last->second, power);
  }
}

void RaiseLevels(SourceTable& stages, SourceTable& worlds, const LevelsByFloor& moreLevels) {
  std::map<int, int> moreInWorld;
  for (size_t i = 0; i < worlds.Count(); ++i) {
    auto& world = worlds.Row<WorldMaster>(i);
    auto more = moreLevels.find(world.GroupId);
    // Index counts from 1, so index 3 takes the third number of its floor. Worlds beyond the end
    // of the list get nothing added.
    if (more != moreLevels.end() && world.Index >= 1 && world.Index <= std::ssize(more->second))
      moreInWorld[world.World] = more->second[static_cast<size_t>(world.Index) - 1];
  }
  for (size_t i = 0; i < stages.Count(); ++i) {
    auto& stage = stages.Row<StageMaster>(i);
    // A world without an entry adds 0. The numbers may be negative, but no level falls below 1:
    // level 3 with -5 becomes 1.
    stage.Level = std::max(1, stage.Level + moreInWorld[stage.WorldId]);
  }
}

}  // namespace

void ApplyDifficulty(const std::string& file, SourceTables& tables, Complaints& complaints) {
  auto text = Files::Read(file);
  if (!text) return;
  try {
    // While this lives, a word that the structs don't know becomes a FormatError, so a misspelt
    // name is reported. It is thrown before the first table is changed.
    UnknownWords mistakes([](auto& word) { throw FormatError(word); });
    auto difficulty = FromJson<Difficulty>(*text);
    auto &worlds = tables.at("WorldMaster"), &stages = tables.at("StageMaster");
    StrengthenEnemies(tables.at("EnemyMaster"), difficulty, complaints);
    AskForPower(worlds, stages, difficulty.WorldBattlePower, complaints);
    RaiseLevels(stages, worlds, difficulty.MoreLevels);
  } catch (const FormatError& error) {
    complaints.push_back(fmt::format("{}: {}", file, error.what()));
  }
}

}  // namespace Korvane
