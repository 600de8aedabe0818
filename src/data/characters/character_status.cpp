/*
 * Turns the stats of heroes and equipment into rows for display, and the rows into text. A list is
 * built by reading the data object into pairs of a stat and an int; the lists differ in their
 * order and in whether they drop rows of 0 or less. ToString then chooses the format by the stat
 * alone, so a value must already be in the unit that its stat is shown in. Comparisons subtract
 * row by row, which rests on MainStatsOf giving the same order each time.
 */
#include "data/characters/character_status.h"

#include "data/characters/common_icon_table.h"
#include "data/characters/data_character_hero.h"
#include "data/enums/conversions.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

using Status = E_CharacterStatus;

// 12345 → "1,234.5".
std::string WithOneDecimal(int tenths) {
  // The sign is written separately because the division loses it for small values: -5 / 10 is 0,
  // yet the text has to be "-0.5".
  return fmt::format("{}{}.{}", tenths < 0 ? "-" : "", GroupDigits(std::abs(tenths / 10)),
                     std::abs(tenths % 10));
}

// A sum of rates may have lost a hair: 0.06 + 0.07 + 0.07 is less than 0.2.
int PerMille(float rate) { return ConvertRateToInt(rate + 0.00001f); }

// Takes the raw attack speed, not the rounded one on display. Each bound belongs to the faster
// word: 230 is fast, 229 is normal.
const char* SpeedKey(int attackSpeed) {
  if (attackSpeed >= 250) return "UI_CHARACTER_STATUS_ATTACK_SPEED_VERY_FAST";
  if (attackSpeed >= 230) return "UI_CHARACTER_STATUS_ATTACK_SPEED_FAST";
  if (attackSpeed >= 200) return "UI_CHARACTER_STATUS_ATTACK_SPEED_NORMAL";
  if (attackSpeed >= 180) return "UI_CHARACTER_STATUS_ATTACK_SPEED_SLOW";
  return "UI_CHARACTER_STATUS_ATTACK_SPEED_VERY_SLOW";
}

const char* NameKey(Status status) {
  switch (status) {
    case Status::Attack:
      return "SYSTEM_STATUS_ATK";
    case Status::Hp:
      return "SYSTEM_STATUS_HP";
    case Status::Def:
      return "UI_REVENANT_TXT_DETAIL_STATUS_DEF";
    case Status::Critical:
      return "SYSTEM_STATUS_CRITICAL";
    case Status::CriticalDamage:
      return "SYSTEM_STATUS_CRITICAL_DAMAGE";
    case Status::AttackSpeed:
      return "SYSTEM_STATUS_ATK_SPEED";
    case Status::Hit:
      return "UI_REVENANT_TXT_DETAIL_STATUS_HIT";
    case Status::CriticalDamageReduce:
      return "UI_REVENANT_TXT_DETAIL_STATUS_CDD";
    case Status::MoveSpeed:
      return "SYSTEM_STATUS_MOVE_SPEED";
    case Status::BossDamageRate:
      return "UI_REVENANT_TXT_DETAIL_STATUS_BDA";
    case Status::ElementDamageRate:
      return "UI_REVENANT_TXT_DETAIL_STATUS_ADA";
    case Status::ElementDamageReduce:
      return "UI_REVENANT_TXT_DETAIL_STATUS_ADD";
    case Status::EvasionMelee:
      return "UI_REVENANT_TXT_DETAIL_STATUS_MDOD";
    case Status::EvasionMissile:
      return "UI_REVENANT_TXT_DETAIL_STATUS_PDOD";
    case Status::BattlePower:
      return "SYSTEM_COMMON_TXT_BATTLEPOWER";
    case Status::Evasion:
      break;
  }
  // Evasion has no text of its own and ends here; GetName turns the null into "Unknown".
  return nullptr;
}

// Of a hero or a piece of equipment.
template <class T>
std::vector<CharacterStatusEntity> MainStatsOf(const T& data) {
  // Rows of 0 stay in, so that two of these lists always match index by index. Callers that want
  // them gone remove them afterwards.
  return {{Status::Attack, data.Atk()},
          {Status::AttackSpeed, data.AtkSpeed()},
          {Status::Def, data.Def()},
          {Status::MoveSpeed, data.MoveSpeed()},
          {Status::Critical, data.Critical()},
          {Status::CriticalDamage, data.CriticalDamage()},
          {Status::Hp, data.Hp()}};
}

template <class T>
std::vector<CharacterStatusEntity> DifferencesOf(const T& data, const T* base) {
  auto rows = MainStatsOf(data);
  if (base)
    for (size_t i = 0; auto& row : MainStatsOf(*base)) rows[i++].Value -= row.Value;
  // Added after the loop, as the rows of the base have no battle power to subtract. The difference
  // is taken before the fraction is cut off: 10.6 - 9.9 gives 0, where cutting each first would
  // give 1.
  rows.push_back(
      {Status::BattlePower, static_cast<int>(data.GetBattlePower() - (base ? base->GetBattlePower() : 0))});
  return rows;
}

}  // namespace

Shared<Sprite> CharacterStatusEntity::GetIcon() const { return CommonIconTable::Find(Type); }

std::string CharacterStatusEntity::ToString(int value, bool isAddSpeedDesc) const {
  switch (Type) {
    case Status::Critical:
    case Status::CriticalDamage:
    case Status::BossDamageRate:
    case Status::ElementDamageRate:
      // The value counts tenths of a percent: 255 becomes "25.5%".
      return WithOneDecimal(value) + "%";
    case Status::AttackSpeed: {
      // Rounded up to tenths, then shown with one decimal: 235 becomes 24 and reads "2.4", while
      // the word beside it still goes by 235.
      auto speed = WithOneDecimal(MathfExt::RoundUpToInt(static_cast<float>(value) / 10));
      return isAddSpeedDesc ? fmt::format("{} ({})", speed, LocalizeText(SpeedKey(value))) : speed;
    }
    default:
      // ElementDamageReduce and CriticalDamageReduce come here too, and so have no percent sign,
      // unlike the two damage rates.
      return ToKMB(value, false, E_NUMBER_SUFFIX_TYPE::K_100);
  }
}

std::vector<CharacterStatusEntity> GetStatusEntities(const DataEquip& equip) {
  std::vector<CharacterStatusEntity> rows = {
      {Status::Attack, equip.Atk()},
      {Status::AttackSpeed, equip.AtkSpeed()},
      {Status::MoveSpeed, equip.MoveSpeed()},
      {Status::Critical, equip.Critical()},
      {Status::CriticalDamage, equip.CriticalDamage()},
      {Status::Hp, equip.Hp()},
      {Status::Def, equip.Def()},
      {Status::EvasionMelee, equip.EvasionMelee()},
      {Status::EvasionMissile, equip.EvasionMissile()},
      {Status::Hit, equip.Hit()},
      {Status::BossDamageRate, PerMille(equip.BossDamageRate())},
      {Status::ElementDamageRate, PerMille(equip.ElementDamageRate())},
      {Status::ElementDamageReduce, equip.ElementDamageReduce()},
      {Status::CriticalDamageReduce, equip.CriticalDamageReduce()},
  };
  // Done before the battle power is added, so that its row is there even at 0.
  std::erase_if(rows, [](auto& row) { return row.Value <= 0; });
  rows.push_back({Status::BattlePower, MathfExt::TruncateToInt(equip.GetBattlePower())});
  return rows;
}

std::vector<CharacterStatusEntity> GetCharacterStatusEntities(const DataCharacterHero& hero) {
  // Nothing is dropped here: a stat of 0 keeps its row, and the list has the same length for every
  // hero. The two damage rates are fractions and go through PerMille, so 0.2 becomes 200 and reads
  // "20.0%".
  return {
      {Status::Attack, hero.Atk()},
      {Status::Hp, hero.Hp()},
      {Status::Def, hero.Def()},
      {Status::Critical, hero.Critical()},
      {Status::CriticalDamage, hero.CriticalDamage()},
      {Status::AttackSpeed, hero.AtkSpeed()},
      {Status::Hit, hero.Hit()},
      {Status::BattlePower, hero.GetBattlePower()},
      {Status::EvasionMelee, hero.EvasionMelee()},
      {Status::EvasionMissile, hero.EvasionMissile()},
      {Status::CriticalDamageReduce, hero.CriticalDamageReduce()},
      {Status::BossDamageRate, PerMille(hero.BossDamageRate())},
      {Status::ElementDamageRate, PerMille(hero.ElementDamageRate())},
      {Status::ElementDamageReduce, hero.ElementDamageReduce()},
  };
}

std::vector<CharacterStatusEntity> GetStatusEntities(const DataCharacterHero& hero) {
  auto rows = MainStatsOf(hero);
  // As with equipment, the battle power comes after this and is never dropped.
  std::erase_if(rows, [](auto& row) { return row.Value <= 0; });
  rows.push_back({Status::BattlePower, hero.GetBattlePower()});
  return rows;
}

std::vector<CharacterStatusEntity> GetStatusEntities(const DataEquip& newEquip, const DataEquip* baseEquip) {
  auto rows = DifferencesOf(newEquip, baseEquip);
  // Def may go only now: the subtraction pairs rows by index and needs both lists complete.
  // Differences of 0 or below stay, so the list also shows what gets worse.
  std::erase_if(rows, [](auto& row) { return row.Type == Status::Def; });
  return rows;
}

std::vector<CharacterStatusEntity> GetStatusEntities(const DataCharacterHero& levelupData,
                                                     const DataCharacterHero* data) {
  // Unlike the comparison of equipment, this one keeps Def.
  return DifferencesOf(levelupData, data);
}

std::string GetName(E_CharacterStatus status) {
  auto key = NameKey(status);
  return key ? LocalizeText(key) : "Unknown";
}

}  // namespace Korvane
