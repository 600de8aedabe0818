#pragma once

#include "data/characters/data_character_pet.h"
#include "data/equipment/data_equip_weapon.h"
#include "data/skills/data_hero_skill.h"
#include "data/skills/data_hero_tag_skill.h"
#include "data/skills/status_skill_manager.h"

namespace Korvane {

using EquipList = std::vector<Shared<DataEquip>>;
// By which the account's heroes help everyone. Null for none.
using LentSkills = std::shared_ptr<const SharedStatusSkills>;

// A hero with all that it wears and can do. Its stats are those of its level and its equipment, and what its
// passive status skills make of both.
class DataCharacterHero final : public DataCharacter {
 public:
  // A hero without a weapon takes up the plain one of its kind, unless that is not allowed; it doesn't count
  // as worn. Throws MissingObject where the tables lack its tag skill or that weapon.
  explicit DataCharacterHero(Row<RevenantMaster> master, EquipList equips = {},
                             LentSkills lentSkills = nullptr, int level = 1, bool allowBaseWeapon = true);
  DataCharacterHero(const DataCharacterHero&) = delete;

  std::string Name() const override;
  std::string Desc() const;
  std::string ImageMetaName() const { return Master->Illust + "_meta"; }
  std::string GetPrefabPath() const override { return "SingleAssets/Character/" + Prefab; }

  float AddHealRate() const { return _passive.AddHpHealRate; }
  float TagCoolTime() const { return _tagCoolTime - _passive.TagCooltime; }
  // What the hero is worth by its level, its own stats, its equipment and its abilities.
  int GetBattlePower() const;

  // These throw std::out_of_range, and change nothing, for what can't be worn. A new weapon replaces the old.
  const EquipList& Equips() const { return _equips; }
  void SetEquip(Shared<DataEquip> equip);
  void UnEquip(const Shared<DataEquip>& equip);
  void ChangeEquip(Shared<DataEquip> newEquip, const Shared<DataEquip>& removeEquip);
  // To look at the hero with empty hands.
  void ForceRemoveWeapon();

  // The weapon's attacks; none without one.
  bool IsWeaponUnique() const { return DataEquipWeapon && DataEquipWeapon->IsUniqueWeapon(); }
  MissileScripts WeaponBaseMissileScripts() const;
  MissileScripts WeaponChargeMissileScripts() const;
  MissileScripts WeaponChargeEnhancedMissileScripts() const;
  // Attacks with this script alone until the weapon changes.
  void ChangeWeaponMissile(Shared<DataMissileScript> script) { _ownBaseScripts = {std::move(script)}; }

  // Of a step of the charge attack, counted from 0 for the time and from 1 for the moves. A step beyond the
  // last counts as the last.
  float ChargeTimeReduce(int chargeCount) const { return _passive.ChargeTimeReduce(chargeCount); }
  float ChargeMovePower(int chargeCount) const;
  float ChargeMoveTime(int chargeCount) const;
  float ChargeMoveStopDistance(int chargeCount) const;
  float ChargeMoveObjectStopDistances(int chargeCount) const;

  // In a battle the two heroes take on each other's party abilities. The partner may be null.
  void UpdatePartyAbilities(const DataCharacterHero* partner);
  // The passive status skills, each with what it added.
  std::vector<std::pair<Shared<DataStatusSkill>, int>> StatusSkillDataList() const;

  void SetRemainHpForNextStage(int hp) {
    RemainHp = hp;
    FlagRemainHp = true;
  }

  Row<RevenantMaster> Master;
  int64_t Uid = 0;  // of a held hero
  Korvane::Rarity Rarity{};
  E_WeaponType WeaponType{};
  float StartTagCoolTime = 0;                     // seconds before the first tag of a battle
  std::vector<Shared<DataHeroSkill>> HeroSkills;  // that it starts a battle with
  Shared<DataHeroTagSkill> TagSkill;
  Shared<Korvane::DataEquipWeapon> DataEquipWeapon;  // in its hand, or null
  std::vector<Shared<DataCharacterPet>> Pets;        // that its equipment brings
  AbilityList CharacterAbilities;                    // its own
  AbilityList Abilities;                             // its own, then its equipment's

  // During a run.
  int RemainHp = 0;  // that the next stage starts with, where the flag is set
  bool FlagRemainHp = false;
  int ReviveCount = 0;
  int AutoTagCount = 0;

 private:
  void SetLevel(int level);
  void AddHeroSkills();
  void AddAbilities();
  void RemoveEquip(const Shared<DataEquip>& equip);
  void AddPets();
  void TakeWeapon();
  Shared<Korvane::DataEquipWeapon> FindWeapon();
  Stats EquipStats() const;
  void UpdateEquips();
  void UpdateStatusSkill();
  template <class Visit, class VisitShared>
  void ForEachStatusSkill(Visit visit, VisitShared visitShared) const;
  Row<EquipWeaponChargeMaster> ChargeStepAt(int chargeCount) const;

  Stats _levelStats;
  float _tagCoolTime = 0;
  EquipList _equips;
  bool _allowBaseWeapon;
  Shared<Korvane::DataEquipWeapon> _baseWeapon;  // once it was needed
  MissileScripts _ownBaseScripts;
  LentSkills _lentSkills;
  AbilityList _partyAbilities;  // of both heroes of the battle
  StatusSkillManager _passive{{}, 0, {}};
};

}  // namespace Korvane
