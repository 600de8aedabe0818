/*
 * Puts a hero together from its row, its level and its equipment, and keeps its stats in step as
 * equipment and party abilities change. Each change of equipment edits the worn list, makes the
 * pets again if a pet is involved, settles which weapon is in hand and then works out the passive
 * skills and the stats from scratch. Changing party abilities runs only that last step. The charge
 * and missile queries read the weapon in hand and the passive skills as the latest update left
 * them.
 */
#include "data/characters/data_character_hero.h"

#include "data/characters/battle_power.h"

namespace Korvane {
namespace {

bool IsWeapon(const Shared<DataEquip>& equip) { return equip->EquipType == E_EquipType::Weapon; }

bool IsPet(const Shared<DataEquip>& equip) { return equip->EquipType == E_EquipType::Pet; }

void CheckWearable(const Shared<DataEquip>& equip) {
  // The range test relies on the order of E_EquipType. A weapon must also be a DataEquipWeapon, or
  // the cast in FindWeapon would give null. Callers check before they change anything, so a throw
  // leaves the hero as it was.
  bool isWearable = equip->EquipType >= E_EquipType::Weapon && equip->EquipType <= E_EquipType::Pet &&
                    (!IsWeapon(equip) || std::dynamic_pointer_cast<DataEquipWeapon>(equip));
  if (!isWearable) throw std::out_of_range(fmt::format("equipment {} can't be worn", equip->Master->id));
}

// Where a hero's plain weapon stands in the equipment table.
int BaseWeaponId(E_WeaponType type) {
  bool hasWeapon = type >= E_WeaponType::Sword && type <= E_WeaponType::Blunt;
  // A type with the value 2 gives 110000. 0 stands for no plain weapon.
  return hasWeapon ? 90000 + 10000 * static_cast<int>(type) : 0;
}

}  // namespace

DataCharacterHero::DataCharacterHero(Row<RevenantMaster> master, EquipList equips, LentSkills lentSkills,
                                     int level, bool allowBaseWeapon)
    : Master(std::move(master)),
      _equips(std::move(equips)),
      _allowBaseWeapon(allowBaseWeapon),
      _lentSkills(std::move(lentSkills)) {
  SetLevel(level);
  RemainHp = _levelStats.Hp;
  Prefab = Master->Prefab;
  DefaultMoveSpeedForAnimation = GetMoveSpeedForInGame(Master->DefaultMoveSpeedForAnimation);
  ReadEnum(Master->MoveType, MoveType);
  ReadEnum(Master->WeaponType, WeaponType);
  ReadEnum(Master->Rarity, Rarity);
  ReadEnum(Master->ElementType, ElementType);
  // The steps from here on need the level stats and the enums read above. UpdateEquips comes last
  // because it combines the abilities with the equipment and uses the weapon and element types.
  AddHeroSkills();
  AddAbilities();
  AddPets();
  UpdateEquips();
}

void DataCharacterHero::SetLevel(int level) {
  Level = level;
  _levelStats = StatsAtLevel(*Master, level, Master->MaxLevel);
  auto time = [&](float min, float max) { return GetLevelDesignFloat(1, level, Master->MaxLevel, min, max); };
  _tagCoolTime = time(Master->TagCooltimeMin, Master->TagCooltimeMax);
  StartTagCoolTime = time(Master->StartTagCooltimeMin, Master->StartTagCooltimeMax);
}

void DataCharacterHero::AddHeroSkills() {
  for (auto* key : {&Master->StartHeroSkill1, &Master->StartHeroSkill2, &Master->StartHeroSkill3,
                    &Master->StartHeroSkill4, &Master->StartHeroSkill5}) {
    auto row = key->empty() ? nullptr : HeroSkillMaster::GetOrDefault(*key);
    if (row) HeroSkills.push_back(std::make_shared<DataHeroSkill>(row));
  }
}

void DataCharacterHero::AddAbilities() {
  std::string_view tagSkill = Master->TagSkill;
  for (auto& row :
       RevenantAbilityMaster::Where<&RevenantAbilityMaster::AbilityGroupKey>(Master->AbilityGroupKey)) {
    auto ability = std::make_shared<DataCharacterAbility>(row);
    // The last such ability in table order wins over the row's own tag skill. The view stays valid
    // because CharacterAbilities keeps the ability, and with it the text.
    if (ability->SkillType == E_AbilitySkillType::UpgradeTagSkill) tagSkill = ability->SkillId;
    CharacterAbilities.push_back(std::move(ability));
  }
  TagSkill = std::make_shared<DataHeroTagSkill>(tagSkill);
}

std::string DataCharacterHero::Name() const { return LocalizeText(Master->NameKey); }
std::string DataCharacterHero::Desc() const { return LocalizeText(Master->DescKey); }

int DataCharacterHero::GetBattlePower() const {
  float power = GetBaseBattlePower("Revenant", Master->Rarity, Master->Grade, Level, Master->MaxLevel);
  // Only the level's stats count here, since the equipment adds its own power below. The plain
  // weapon isn't in the worn list and so adds nothing.
  power += GetStatBattlePower(_levelStats, true);
  double equipment = 0, abilities = 0;
  for (auto& equip : _equips) equipment += equip->GetBattlePower();
  for (auto& ability : CharacterAbilities) abilities += ability->GetBattlePower(Hp(), Atk());
  // Cut off once, after adding: 100.6 and 50.6 make 151, not 150.
  return MathfExt::TruncateToInt(power + static_cast<float>(equipment) + static_cast<float>(abilities));
}

void DataCharacterHero::SetEquip(Shared<DataEquip> equip) { ChangeEquip(std::move(equip), nullptr); }

void DataCharacterHero::UnEquip(const Shared<DataEquip>& equip) {
  CheckWearable(equip);
  RemoveEquip(equip);
  if (IsPet(equip)) AddPets();
  UpdateEquips();
}

void DataCharacterHero::ChangeEquip(Shared<DataEquip> newEquip, const Shared<DataEquip>& removeEquip) {
  CheckWearable(newEquip);
  if (removeEquip) RemoveEquip(removeEquip);
  // Before the new one is added, or it would be erased too. Other kinds don't displace each other;
  // a caller names the piece to take off.
  if (IsWeapon(newEquip)) std::erase_if(_equips, &IsWeapon);
  _equips.push_back(newEquip);
  if (IsPet(newEquip) || (removeEquip && IsPet(removeEquip))) AddPets();
  UpdateEquips();
}

// This piece, or else one like it: the hero may have been given another copy of its data.
void DataCharacterHero::RemoveEquip(const Shared<DataEquip>& equip) {
  auto at = std::ranges::find(_equips, equip);
  if (at == _equips.end())
    at = std::ranges::find_if(_equips, [&](auto& worn) { return worn->Master->id == equip->Master->id; });
  if (at != _equips.end()) _equips.erase(at);
}

void DataCharacterHero::AddPets() {
  Pets.clear();
  for (auto& equip : _equips) {
    if (!IsPet(equip)) continue;
    // A pet has the id of its equipment.
    if (auto row = PetMaster::GetOrDefault(equip->Master->id))
      Pets.push_back(std::make_shared<DataCharacterPet>(row, equip->Level()));
    else
      LogError("pet master not found : {}", equip->Master->id);
  }
}

void DataCharacterHero::UpdateEquips() {
  // The weapon comes first: the charge steps and the equipment's stats both depend on which one is
  // in hand.
  TakeWeapon();
  UpdateStatusSkill();
}

void DataCharacterHero::TakeWeapon() {
  auto weapon = FindWeapon();
  // With the same weapon still in hand, a script set by ChangeWeaponMissile survives a change of
  // other equipment.
  if (weapon == DataEquipWeapon) return;
  DataEquipWeapon = weapon;
  _ownBaseScripts.clear();
  if (weapon && weapon->WeaponType != E_WeaponType::Default)
    weapon->SetWeaponTypes(ElementType, Master->Name);
}

Shared<DataEquipWeapon> DataCharacterHero::FindWeapon() {
  auto worn = std::ranges::find_if(_equips, &IsWeapon);
  if (worn != _equips.end()) return std::dynamic_pointer_cast<Korvane::DataEquipWeapon>(*worn);
  int id = _allowBaseWeapon ? BaseWeaponId(WeaponType) : 0;
  if (id == 0) return nullptr;
  // Made once and kept, so that TakeWeapon sees the same pointer each time and doesn't take it for
  // a new weapon.
  if (!_baseWeapon)
    _baseWeapon = std::dynamic_pointer_cast<Korvane::DataEquipWeapon>(DataEquip::Create(id, 0));
  if (!_baseWeapon) throw MissingObject(fmt::format("no weapon {}", id));
  return _baseWeapon;
}

// Only the weapon in its hand counts.
Stats DataCharacterHero::EquipStats() const {
  Stats stats;
  // The plain weapon isn't in the worn list, so it is added here. The first test matters when both
  // pointers are null, as there is nothing to read then.
  if (_baseWeapon && DataEquipWeapon == _baseWeapon) stats += _baseWeapon->AllStats();
  for (auto& equip : _equips) {
    if (!IsWeapon(equip) || equip == DataEquipWeapon) stats += equip->AllStats();
  }
  return stats;
}

// The worn weapon stays in the list, so the next change of equipment puts it back in hand.
void DataCharacterHero::ForceRemoveWeapon() {
  DataEquipWeapon = nullptr;
  _stats = _levelStats + EquipStats() + _passive.ForStats();
}

void DataCharacterHero::UpdateStatusSkill() {
  Abilities = CharacterAbilities;
  for (auto& equip : _equips)
    Abilities.insert(Abilities.end(), equip->AbilitySkills.begin(), equip->AbilitySkills.end());
  // Starting afresh keeps the effects from piling up when this runs again.
  _passive =
      StatusSkillManager(_levelStats + EquipStats(), _tagCoolTime, ChargeStepsOf(DataEquipWeapon.get()));
  ForEachStatusSkill([this](auto& skill) { _passive.Apply(*skill); },
                     [this](auto& shared) { _passive.Apply(shared); });
  _stats = _levelStats + EquipStats() + _passive.ForStats();
}

// The order matters: shares are taken of what was added before.
template <class Visit, class VisitShared>
void DataCharacterHero::ForEachStatusSkill(Visit visit, VisitShared visitShared) const {
  auto visitAll = [&](std::span<const Shared<DataCharacterAbility>> abilities) {
    for (auto& ability : abilities)
      if (ability->IsActive) std::ranges::for_each(ability->StatusSkills(), visit);
  };
  // A hero's own party abilities are left out here and come with _partyAbilities, so they count
  // once, and only after UpdatePartyAbilities has run.
  for (auto& ability : CharacterAbilities)
    if (ability->ApplyType == E_AbilityApplyType::Self) visitAll({&ability, 1});
  if (_lentSkills) visitShared(*_lentSkills);
  // Relies on Abilities starting with exactly the hero's own, as UpdateStatusSkill lays it out.
  visitAll(std::span(Abilities).subspan(CharacterAbilities.size()));  // the equipment's
  visitAll(_partyAbilities);
}

std::vector<std::pair<Shared<DataStatusSkill>, int>> DataCharacterHero::StatusSkillDataList() const {
  std::vector<std::pair<Shared<DataStatusSkill>, int>> list;
  // Replays the skills in the same order on a separate manager, so each number is what that skill
  // added in its turn and the hero's own totals stay untouched.
  auto passive = _passive.Blank();
  auto add = [&](auto& skill) { list.emplace_back(skill, passive.Apply(*skill)); };
  ForEachStatusSkill(add, [&](auto& shared) { std::ranges::for_each(shared.All(), add); });
  return list;
}

void DataCharacterHero::UpdatePartyAbilities(const DataCharacterHero* partner) {
  // Replaces the earlier set, so a new partner's abilities don't add to the last one's. The
  // partner isn't changed and needs a call of its own.
  _partyAbilities.clear();
  for (auto* hero : {static_cast<const DataCharacterHero*>(this), partner}) {
    if (!hero) continue;
    for (auto& ability : hero->CharacterAbilities) {
      if (ability->ApplyType == E_AbilityApplyType::Party) _partyAbilities.push_back(ability);
    }
  }
  UpdateStatusSkill();
}

MissileScripts DataCharacterHero::WeaponBaseMissileScripts() const {
  // Replaces the base attacks only; the charge attacks still come from the weapon.
  if (!_ownBaseScripts.empty()) return _ownBaseScripts;
  return DataEquipWeapon ? DataEquipWeapon->MissileBaseScripts() : MissileScripts();
}

MissileScripts DataCharacterHero::WeaponChargeMissileScripts() const {
  return DataEquipWeapon ? DataEquipWeapon->GetChargeMissileScript() : MissileScripts();
}

MissileScripts DataCharacterHero::WeaponChargeEnhancedMissileScripts() const {
  return DataEquipWeapon ? DataEquipWeapon->GetChargeEnhancedMissileScript() : MissileScripts();
}

Row<EquipWeaponChargeMaster> DataCharacterHero::ChargeStepAt(int chargeCount) const {
  auto steps = DataEquipWeapon ? DataEquipWeapon->ChargeSteps() : Rows<EquipWeaponChargeMaster>();
  if (steps.empty()) return nullptr;
  // With three steps, counts 0 and 1 give the first, 3 the third and 5 the third again.
  return steps[static_cast<size_t>(std::clamp(chargeCount - 1, 0, static_cast<int>(steps.size()) - 1))];
}

float DataCharacterHero::ChargeMovePower(int chargeCount) const {
  auto step = ChargeStepAt(chargeCount);
  // The passive bonus gets the count as it came, not limited to the last step. Without a step it
  // isn't added at all.
  return step ? step->ChargeMovePower + _passive.ChargeMovePower(chargeCount) : 0;
}

float DataCharacterHero::ChargeMoveTime(int chargeCount) const {
  auto step = ChargeStepAt(chargeCount);
  return step ? step->ChargeMoveTime + _passive.ChargeMoveTime(chargeCount) : 0;
}

float DataCharacterHero::ChargeMoveStopDistance(int chargeCount) const {
  auto step = ChargeStepAt(chargeCount);
  return step ? step->ChargeMoveEnemyStopDistance + _passive.ChargeMoveStopDistance(chargeCount) : 0;
}

float DataCharacterHero::ChargeMoveObjectStopDistances(int chargeCount) const {
  auto step = ChargeStepAt(chargeCount);
  return step ? step->ChargeMoveObjectStopDistance : 0;
}

}  // namespace Korvane
