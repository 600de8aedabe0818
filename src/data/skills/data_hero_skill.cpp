/*
 * Keeps a hero skill's level, merges and event counters beside its master row, and moves them to
 * and from a raw record. The constructor for a raw record finds the row by key first, then
 * restores the numbers. IsEnhanced isn't in the record, so a restored skill starts without it.
 */
#include "data/skills/data_hero_skill.h"

#include "data/characters/data_character_hero.h"
#include "engine/core/text.h"
#include "framework/upward.h"

namespace Korvane {

DataHeroSkill::DataHeroSkill(Row<HeroSkillMaster> master) : Master(std::move(master)) {
  if (!ReadEnum(Master->SkillType, SkillType)) LogError("Hero skill type not found : {}", Master->SkillType);
}

DataHeroSkill::DataHeroSkill(const DataHeroSkillRawData& raw) : DataHeroSkill(raw.Key) {
  Level = raw.Level;
  Price = raw.Price;
  MergeCount = raw.MergeCount;
  CustomCount = raw.CustomCount;
  CustomCount2 = raw.CustomCount2;
}

Shared<DataHeroSkill> DataHeroSkill::Copy() const {
  auto copy = std::make_shared<DataHeroSkill>(*this);
  copy->MergeCount = 0;
  copy->IsEnhanced = false;
  return copy;
}

DataHeroSkillRawData DataHeroSkill::GetRawData() const {
  // The order must follow the FIELDS of DataHeroSkillRawData: swapped ints would still compile.
  return {Master->HeroSkillId, Level, Price, MergeCount, CustomCount, CustomCount2};
}

void DataHeroSkill::Merge(const DataHeroSkill& target) {
  Level += target.Level;
  // With a maximum of 5, merging 3 into 4 gives 7, cut to 5; the merge is counted all the same.
  if (Level > Master->MaxLevel) {
    Level = Master->MaxLevel;
    LogTrace("Max relic level {}", target.Master->HeroSkillId);
  }
  ++MergeCount;
}

void DataHeroSkill::DeMerge(const DataHeroSkill& target) {
  // Never below 1: taking 3 from 2 leaves 1.
  Level = std::max(Level - target.Level, 1);
  --MergeCount;
}

bool DataHeroSkill::Increase(int& count, int maxCount) {
  ++count;
  if (maxCount != 0) count = std::min(count, maxCount);
  return count <= maxCount;
}

bool DataHeroSkill::CheckWeaponLimit(const DataCharacterHero& hero) const {
  auto types = Split(Master->LimitWeaponTypes, ';');
  // An empty list allows every weapon; otherwise an entry must equal the enumerator's name.
  return types.empty() || std::ranges::find(types, EnumName(hero.WeaponType)) != types.end();
}

std::string DataHeroSkill::Name() const { return LocalizeText(Master->NameKey); }
std::string DataHeroSkill::Desc() const { return LocalizeText(Master->DescKey); }
std::string DataHeroSkill::Desc2() const { return LocalizeText(Master->DescKey2); }
std::string DataHeroSkill::FlavorText() const { return LocalizeText(Master->FlavorTextKey); }

}  // namespace Korvane
