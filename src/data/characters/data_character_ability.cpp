/*
 * Makes one kind of ability out of rows from two different tables, for equipment skills and
 * revenant abilities. The constructors copy the columns and read the enums; after that an ability
 * can tell whether it applies to a hero, what battle power it adds and which status skills it
 * brings. Lists of status skills are shared between abilities with the same rows.
 */
#include "data/characters/data_character_ability.h"

#include "framework/upward.h"
#include "master/config_masters.h"

namespace Korvane {
namespace {
const NullableString noText;
}

DataCharacterAbility::DataCharacterAbility(Row<EquipSkillMaster> master)
    : SkillId(master->SkillId),
      Icon(master->Icon),
      NameKey(master->NameKey),
      DescKey(master->DescKey),
      DescPoint(master->DescPoint),
      BattlePowerValue(master->BattlePowerValue),
      BattlePowerCalcuValue(master->BattlePowerCalcuValue),
      Grade(master->Grade),
      _row(master) {
  ReadEnum(master->SkillType, SkillType);
  ReadEnum(master->ReferenceBattlePowerType, BattlePowerType);
  for (int group : {master->ApplyHero1, master->ApplyHero2, master->ApplyHero3}) {
    // A 0 marks a column that names no hero group.
    if (group != 0) ApplyHeroList.push_back(group);
  }
  // Without a list the ability is for all heroes and active at once; with one it waits for
  // ApplyHero.
  IsActive = ApplyHeroList.empty();
}

DataCharacterAbility::DataCharacterAbility(Row<RevenantAbilityMaster> master)
    : Id(master->id),
      SkillId(master->SkillId),
      Icon(master->Icon),
      NameKey(master->NameKey),
      DescKey(master->DescKey),
      DescPoint(noText),
      BattlePowerValue(master->BattlePowerValue),
      BattlePowerCalcuValue(master->BattlePowerCalcuValue),
      _row(master) {
  ReadEnum(master->SkillType, SkillType);
  ReadEnum(master->ApplyType, ApplyType);
  ReadEnum(master->ReferenceBattlePowerType, BattlePowerType);
}

void DataCharacterAbility::ApplyHero(int heroGroupId) {
  // Decided afresh on each call, so a hero outside the list switches off what an earlier one
  // switched on.
  IsActive = ApplyHeroList.empty() || std::ranges::find(ApplyHeroList, heroGroupId) != ApplyHeroList.end();
}

float DataCharacterAbility::GetBattlePower(int hp, int atk) const {
  // IsActive plays no part here, so a caller that wants only active abilities has to check it.
  // With a factor of 0.5, 2000 hp are worth 1000.
  switch (BattlePowerType) {
    case E_BattlePowerType::BattlePowerValue:
      return BattlePowerValue * BattlePowerCalcuValue;
    case E_BattlePowerType::HP:
      return BattlePowerCalcuValue * static_cast<float>(hp);
    case E_BattlePowerType::Attack:
      return BattlePowerCalcuValue * static_cast<float>(atk);
    case E_BattlePowerType::None:
      break;
  }
  return 0;
}

float DataCharacterAbility::GetGradeBattlePower() const {
  // The grade is padded to two digits: 3 looks up "EquipSubSkillGrade03BattlePowerCalcuValue".
  auto key = fmt::format("EquipSubSkillGrade{:02}BattlePowerCalcuValue", Grade);
  return static_cast<float>(GlobalConfigMaster::GetInt(key, 0));
}

std::shared_ptr<const StatusSkillList> DataCharacterAbility::ReadStatusSkills() const {
  // One empty list serves every ability without status skills, so the result is never null.
  static const auto none = std::make_shared<const StatusSkillList>();
  // By the first row, which the skills hold: as long as they live, no other has its address.
  static std::unordered_map<const StatusSkillMaster*, std::weak_ptr<const StatusSkillList>> known;
  if (SkillType != E_AbilitySkillType::Status) return none;
  auto rows = StatusSkillMaster::Where<&StatusSkillMaster::SkillId>(SkillId);
  if (rows.empty()) return none;
  // A new key gets an empty weak pointer, whose lock() fails just like that of a list nobody holds
  // any more; both cases go on to build the list.
  auto& shared = known[rows.front().get()];
  if (auto skills = shared.lock()) return skills;
  StatusSkillList skills;
  // Two passes put the "Default" rows first and keep the table's order within each group: Default,
  // other, Default comes out as rows 1, 3, 2.
  for (bool isFlat : {true, false}) {
    for (auto& row : rows) {
      if ((row->Apply == "Default") == isFlat) skills.push_back(std::make_shared<DataStatusSkill>(row, 1));
    }
  }
  auto list = std::make_shared<const StatusSkillList>(std::move(skills));
  // The map holds the list only weakly, so it is freed with its last user, and a later call fills
  // the same entry again.
  shared = list;
  return list;
}

std::string DataCharacterAbility::Name() const { return LocalizeText(NameKey); }
std::string DataCharacterAbility::Desc() const { return LocalizeText(DescKey); }

}  // namespace Korvane
