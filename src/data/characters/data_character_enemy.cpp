/*
 * Builds the enemies of a battle from rows of the enemy tables, together with their attacks,
 * special skills and summons. An enemy is made for a level and may then take a row picked by
 * DataEnemyReinforce, which raises its level first and its other values after that. A summon holds
 * only a row and a level until its enemies are asked for. Unknown keys of summons, summoned
 * enemies and special skills are logged and yield nothing.
 */
#include "data/characters/data_character_enemy.h"

#include "data/enums/constants.h"
#include "data/enums/conversions.h"
#include "data/run/seeds.h"

namespace Korvane {
namespace {

// Raises each stat by the share that the column named like it gives.
template <class T>
void Raise(Stats& stats, const T& shares) {
  auto raise = [](auto& stat, int perMille) {
    auto more = ConvertIntToRate(perMille) * static_cast<float>(stat);
    if constexpr (std::is_same_v<std::remove_reference_t<decltype(stat)>, int>)
      stat += MathfExt::RoundUpToInt(more);
    else
      stat += more;
  };
// A stat whose column this type of row lacks is left out at compile time, so renaming a column
// would silently stop it from raising its stat.
#define STAT(type, name, column) \
  if constexpr (requires { shares.column; }) raise(stats.name, shares.column);
  EACH_STAT(STAT)
#undef STAT
}

}  // namespace

DataEnemySpecialSkill::DataEnemySpecialSkill(Row<EnemySpecialSkillMaster> master)
    : Master(std::move(master)) {
  if (!ReadEnum(Master->SkillType, SpecialType)) LogError("parsing error : {}", Master->SkillType);
}

DataEnemySummon::DataEnemySummon(std::string_view key, int level)
    : Master(EnemySummonMaster::GetOrDefault(key)), _level(level) {
  if (!Master) LogError("not found enemySummon master : {}", key);
}

const std::vector<Shared<DataCharacterEnemy>>& DataEnemySummon::Enemies() const {
  if (_enemies) return *_enemies;
  // Set before the row is checked, so an unknown key is remembered as an empty list. Later calls
  // return the same enemies, and a change to one shows everywhere.
  auto& enemies = _enemies.emplace();
  if (!Master) return enemies;
  auto& row = *Master;
  for (auto* key : {&row.Monster1, &row.Monster2, &row.Monster3, &row.Monster4, &row.Monster5, &row.Monster6,
                    &row.Monster7, &row.Monster8, &row.Monster9, &row.Monster10}) {
    if (key->empty()) continue;
    if (auto enemy = EnemyMaster::GetOrDefault(*key))
      enemies.push_back(std::make_shared<DataCharacterEnemy>(enemy, _level));
    else
      LogError("not found enemy {}", *key);
  }
  return enemies;
}

DataEnemyReinforce::DataEnemyReinforce(std::string_view key, int seed) : _choice(DiceOf(seed)) {
  for (auto& row : EnemyReinforceMaster::Where<&EnemyReinforceMaster::Key>(key))
    _choice.Add(row, row->ProbWeight);
}

// The sum is 0 for a key without rows, for instance. Reinforce takes the resulting null as nothing
// to do.
Row<EnemyReinforceMaster> DataEnemyReinforce::Pick() {
  return _choice.Sum() > 0 ? _choice.Choice().first : nullptr;
}

// The row must not be null. The resistances are read through Master because the argument has been
// moved from by then, so Master has to stay declared before them.
DataCharacterEnemy::DataCharacterEnemy(Row<EnemyMaster> master, int level, int dropCount)
    : Master(std::move(master)),
      DamageStopResist(Master->DamgeStopResist),
      KnockbackResist(Master->KnockbackResist),
      DropCount(dropCount) {
  auto& row = *Master;
  const NullableString* attacks[] = {
      &row.Attack1,  &row.Attack2,  &row.Attack3,  &row.Attack4,  &row.Attack5,  &row.Attack6,  &row.Attack7,
      &row.Attack8,  &row.Attack9,  &row.Attack10, &row.Attack11, &row.Attack12, &row.Attack13, &row.Attack14,
      &row.Attack15, &row.Attack16, &row.Attack17, &row.Attack18, &row.Attack19, &row.Attack20};
  std::ranges::transform(attacks, Skills.begin(), [](auto* key) { return DataMissileScript::Create(*key); });
  ApplyLevel(level);
  ReadEnum(row.MoveType, MoveType);
  ReadEnum(row.ElementType, ElementType);
  ReadEnum(row.Grade, Grade);
  MonsterTypes = ReadMonsterTypes({&row.MonType1, &row.MonType2, &row.MonType3}, "Monster Type invalid");
  for (auto* key : {&row.SpecialSkill1, &row.SpecialSkill2}) AddSpecialSkill(*key);
  for (auto* sound : {&row.MoveSound1, &row.MoveSound2}) {
    if (!sound->empty()) MoveSounds.push_back(*sound);
  }
  Prefab = row.Prefab;
  Scale = row.Scale;
  IsVehicle = row.IsVehicle == 1;
  DefaultMoveSpeedForAnimation = GetMoveSpeedForInGame(row.DefaultMoveSpeedForAnimation);
  for (auto* key : {&row.SummonKey1, &row.SummonKey2, &row.SummonKey3}) {
    if (!key->empty()) Summons.push_back(std::make_shared<DataEnemySummon>(*key, level));
  }
}

// Building anew from the row sheds the stats, skills and colour of a reinforcement. Level already
// includes any levels that one added, so these stay.
Shared<DataCharacterEnemy> DataCharacterEnemy::Clone() const {
  auto clone = std::make_shared<DataCharacterEnemy>(Master, Level, DropCount);
  clone->IndexForBattle = IndexForBattle;
  clone->FieldDropCount = FieldDropCount;
  return clone;
}

void DataCharacterEnemy::ApplyLevel(int level) {
  Level = level;
  _stats = StatsAtLevel(*Master, level, Const::MAX_LEVEL_MONSTER);
  auto atLevel = [&](int min, int max) {
    return GetLevelDesign(1, level, Const::MAX_LEVEL_MONSTER, static_cast<float>(min),
                          static_cast<float>(max));
  };
  ShieldHp = atLevel(Master->ShieldHpMin, Master->ShieldHpMax);
  ShieldRegenSpeed = atLevel(Master->ShieldRegenSpeedMin, Master->ShieldRegenSpeedMax);
}

void DataCharacterEnemy::Reinforce(const Row<EnemyReinforceMaster>& master) {
  if (!master) return;
  LogTrace("Reinforce Monster : {}", Master->Key);
  // This replaces all stats, so it must come before Raise: an enemy of level 10 with AddLevel 5
  // gets its shares of the stats at level 15.
  ApplyLevel(Level + master->AddLevel);
  Raise(_stats, *master);
  DamageStopResist += master->AddDamgeStopResist;
  KnockbackResist += master->AddKnockbackResist;
  IsReinforce = true;
  // Taken from the row's own scale, 1.2 and 1.5 give 1.8 however often this runs, whereas levels
  // and resistances add up with each call.
  Scale = Master->Scale * master->Scale;
  auto color = E_ReinforceColor::Yellow;
  if (!ReadEnum(master->ColorType, color))
    LogError("Reinforce Color Error : setting color to {}", EnumName(color));
  ReinforceColor = ConvertColor(color);
  for (auto* key : {&master->SpecialSkill1, &master->SpecialSkill2, &master->SpecialSkill3})
    AddSpecialSkill(*key);
}

// The type is tested before the skill is made, because the constructor of DataEnemySpecialSkill
// only logs a bad type and would still leave an entry.
void DataCharacterEnemy::AddSpecialSkill(const NullableString& key) {
  if (key.empty()) return;
  auto row = EnemySpecialSkillMaster::GetOrDefault(key);
  if (!row)
    LogError("Enemy skill not found : {}", key);
  else if (!TryParseEnum<E_EnemySpecialSkill>(row->SkillType))
    LogError("parsing error : {}", row->SkillType);
  else
    SpecialSkills.emplace_back(row);
}

std::string DataCharacterEnemy::Name() const { return LocalizeText(Master->NameKey); }

}  // namespace Korvane
