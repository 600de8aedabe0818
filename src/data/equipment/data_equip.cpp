/*
 * Builds equipment from its table rows and works out its stats, abilities, battle power and texts.
 * Create picks the class, the constructor sets the level first and then fills the ability lists,
 * and the power is computed afresh at each call. The three lists share their ability objects, so
 * what SetEquipCharacter does through one shows in the others.
 */
#include "data/equipment/data_equip.h"

#include "data/characters/battle_power.h"
#include "data/equipment/data_equip_weapon.h"
#include "framework/upward.h"
#include "master/config_masters.h"

namespace Korvane {

Shared<DataEquip> DataEquip::Create(int id, int level, const std::vector<EquipmentOption>& options) {
  auto row = EquipMaster::GetOrDefault(id);
  if (!row) {
    LogError("Equip Master null : {}", id);
    return nullptr;
  }
  auto type = TryParseEnum<E_EquipType>(row->EquipType);
  if (!type) return nullptr;
  if (type != E_EquipType::Weapon) return std::make_shared<DataEquip>(row, level, options);
  // A weapon needs a second row under the same id. Without it there is no piece at all, rather
  // than one that lacks its weapon data.
  if (auto weapon = EquipWeaponMaster::GetOrDefault(id))
    return std::make_shared<DataEquipWeapon>(weapon, row, level, options);
  LogError("Equip weapon master not found : {}", id);
  return nullptr;
}

Shared<DataEquip> DataEquip::Create(const EquipmentPacket& userEquip) {
  return Create(userEquip.EquipmentId, userEquip.Level, userEquip.ToEquipOptions());
}

DataEquip::DataEquip(Row<EquipMaster> master, int level, const std::vector<EquipmentOption>& options)
    : Master(std::move(master)) {
  SetLevel(level);
  ReadEnum(Master->EquipType, EquipType);
  ReadEnum(Master->Rarity, Rarity);
  // The order of the next steps sorts the abilities: MainSkills is copied after the first two, the
  // third comes next, and what is added after that are options. With three own skills and two
  // options, AbilitySkills holds 5, MainSkills 2 and SubSkills the last 2.
  for (int id : {Master->EquipSkillMain1, Master->EquipSkillMain2}) AddAbility(id);
  MainSkills = AbilitySkills;
  AddAbility(Master->EquipSkillMain3);
  // Counted, not taken as 3, because AddAbility skips an id that is 0 or has no row.
  auto ownCount = std::ssize(AbilitySkills);
  for (auto& option : options) AddAbility(option.OptionID);
  SubSkills.assign(AbilitySkills.begin() + ownCount, AbilitySkills.end());
}

// Keeps level and stats in step. It recomputes from the piece's own row, so stats taken over by
// TakeStrength are replaced.
void DataEquip::SetLevel(int level) {
  _level = level;
  _stats = StatsAtLevel(*Master, level, Master->MaxLevel);
}

void DataEquip::AddAbility(int id) {
  if (id == 0) return;
  auto row = EquipSkillMaster::GetOrDefault(id);
  if (!row) return LogError("EquipSkill not found :{}", id);
  AbilitySkills.push_back(std::make_shared<DataCharacterAbility>(row));
}

void DataEquip::SetEquipCharacter(int heroGroupId) {
  for (auto& ability : AbilitySkills) ability->ApplyHero(heroGroupId);
}

float DataEquip::GetBattlePower() const {
  float power = GetBaseBattlePower(EnumName(EquipType), Master->Rarity, Grade(), _level, MaxLevel());
  power += GetStatBattlePower(_stats, false);
  // An option that it has by itself, too, adds nothing. Only one from the same row refers to the same text.
  auto own = std::span(AbilitySkills).first(AbilitySkills.size() - SubSkills.size());
  double options = 0;
  for (auto& ability : SubSkills)
    if (std::ranges::none_of(own, [&](auto& it) { return &it->SkillId == &ability->SkillId; }))
      options += ability->GetGradeBattlePower();
  power += static_cast<float>(options);
  return IsExclusiveWeapon() ? power * GlobalConfigMaster::GetFloat("PrivateWeaponBattlePowerCalcuValue", 0)
                             : power;
}

std::string DataEquip::Name() const {
  auto name = LocalizeText(Master->NameKey);
  if (!IsExclusiveWeapon()) return name;
  auto hero = RevenantMaster::GetByGroupKey(Master->PrivateTarget, 1);
  if (!hero) return name;
  return fmt::format("{}({} {})", name, LocalizeText(hero->NameKey),
                     LocalizeText("UI_TEXT_EXCLUSIVE_WEAPON"));
}

std::string DataEquip::Desc() const { return LocalizeText(Master->DescKey); }

std::string DataEquip::GetEquipTypeString() const {
  if (EquipType != E_EquipType::Weapon) return EnumName(EquipType);
  // Found by group and grade, so this works without a cast to DataEquipWeapon; without a row the
  // answer is plain "Weapon".
  auto row = EquipWeaponMaster::GetByGroupKey(Master->GroupKey, Grade());
  return row ? std::string(row->WeaponType) : EnumName(EquipType);
}

}  // namespace Korvane
