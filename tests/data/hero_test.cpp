/*
 * Builds a hero, his equipment and his abilities from a handful of master rows and checks what
 * comes out: stats, battle power, weapon scripts and the texts shown to the player. The fixture's
 * constructor lays down the rows its tests share; a test adds its own abilities and status skills
 * before it calls Hero, which makes him at level 6. As his stats span levels 1 to 11, that is
 * halfway between Min and Max. Rates are thousandths in the rows and fractions in the hero, so 60
 * becomes 0.06.
 */
#include <gmock/gmock.h>

#include "data/characters/character_status.h"
#include "data/characters/data_character_hero.h"
#include "data/equipment/data_equip_extension.h"
#include "engine/core/random.h"
#include "engine/draw/sprite.h"
#include "master/config_masters.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// A swordsman whose stats double over eleven levels, and things for him to wear.
struct HeroTest : testing::Test {
  // PlainSword is the weapon a hero holds when he wears no other; it counts in his attack but is
  // not in Equips().
  enum Id { Armor = 1, Ring = 2, Pet = 3, Sword = 4, Staff = 5, PlainSword = 100000 };

  HeroTest() {
    rows.Add<RevenantMaster>({.id = 1,
                              .GroupKey = 7,
                              .Rarity = "SSR",
                              .Grade = 2,
                              .WeaponType = "Sword",
                              .Name = "Arin",
                              .ElementType = "Fire",
                              .MaxLevel = 11,
                              .TagSkill = "Dash",
                              .HpMin = 1000,
                              .HpMax = 2000,
                              .AttackMin = 100,
                              .AttackMax = 200,
                              .DefMin = 10,
                              .DefMax = 20,
                              .BossDamageMin = 40,
                              .BossDamageMax = 80,
                              .TagCooltimeMin = 8,
                              .TagCooltimeMax = 8,
                              .AbilityGroupKey = 70});
    for (auto key : {"Dash", "Storm"}) rows.Add<HeroTagSkillMaster>({.Key = key});
    // At level 6 of 11 the armor gives 500 + 100 × 5 / 10 = 550 hit points.
    AddEquip({.id = Armor, .EquipType = "Armor", .MaxLevel = 11, .HpMin = 500, .HpMax = 600});
    AddEquip({.id = Ring, .EquipType = "Ring", .HpMin = 30, .BossDamageMin = 5, .EquipSkillMain1 = 1});
    // Pet has two rows: the 7 here goes to the wearer's attack, the 3 in PetMaster below is the
    // attack of the pet itself.
    AddEquip({.id = Pet, .EquipType = "Pet", .AttackMin = 7});
    AddWeapon({.id = PlainSword, .EquipType = "Weapon", .AttackMin = 30}, "Sword");
    AddWeapon({.id = Sword, .EquipType = "Weapon", .AttackMin = 100, .ChargeSpeedMin = 90}, "Sword");
    AddWeapon({.id = Staff, .EquipType = "Weapon", .AttackMin = 60}, "Staff");
    rows.Add<PetMaster>({.id = Pet, .AttackMin = 3, .AttackMax = 3});
    rows.Add<EquipSkillMaster>({.id = 1, .SkillType = "Status", .SkillId = "Spikes", .Grade = 3});
    // Wave_Arin_Enhanced stands before Wave_Arin, so a lookup that took the first key with the
    // right beginning would find the wrong one.
    for (auto key : {"Slash", "Slash_Arin", "Slash_Range", "Wave", "Wave_Arin_Enhanced", "Wave_Arin"})
      rows.Add<MissileScriptMaster>({.id = ++lastId, .Key = key, .MissileId = "Blade"});
    rows.Add<MissileMaster>({.MissileId = "Blade"});
    // Two charge levels: the first has a move power of 10 and no missile, the second has 20 and
    // fires Wave.
    for (float time : {1.0f, 2.0f})
      rows.Add<EquipWeaponChargeMaster>({.id = ++lastId,
                                         .ChargeSkillGroupKey = "Charge",
                                         .ChargeTime = time,
                                         .MissileId = time == 1 ? "" : "Wave",
                                         .ChargeMovePower = 10 * time});
  }

  void AddEquip(EquipMaster row) {
    row.Rarity = "SR";
    rows.Add(row);
  }
  void AddWeapon(EquipMaster row, const char* type) {
    AddEquip(row);
    rows.Add<EquipWeaponMaster>({.id = row.id,
                                 .WeaponType = type,
                                 .AnimationType = "Common",
                                 .BaseSkill1 = "Slash",
                                 .ChargeSkillGroupKey = "Charge"});
  }
  // An ability of the hero's group, whose effect is the status skill of that name.
  void AddAbility(const char* skillId, const char* applyType = "Self", const char* skillType = "Status") {
    rows.Add<RevenantAbilityMaster>({.id = ++lastId,
                                     .AbilityGroupKey = 70,
                                     .ApplyType = applyType,
                                     .SkillType = skillType,
                                     .SkillId = skillId});
  }
  // Rows with the same skillId make one skill with several effects. A Percent value is in
  // thousandths, so 100 is a tenth.
  void AddStatus(const char* skillId, const char* type, const char* apply, int value) {
    rows.Add<StatusSkillMaster>(
        {.id = ++lastId, .SkillId = skillId, .SkillType = type, .Apply = apply, .SkillValue = value});
  }

  Shared<DataCharacterHero> Hero(EquipList equips = {}) {
    return std::make_shared<DataCharacterHero>(RevenantMaster::Get(1), std::move(equips), nullptr, 6);
  }

  MasterRows rows;
  // One counter for several tables. The constructor uses up 1 to 8, so abilities and status rows
  // begin at 9 and an ability given id 1 by hand doesn't clash with them.
  int lastId = 0;
};

TEST_F(HeroTest, HasTheStatsOfItsLevelAndEquipment) {
  auto bare = Hero();
  EXPECT_EQ(1500, bare->Hp());
  EXPECT_EQ(150 + 30, bare->Atk()) << "with the plain sword";
  EXPECT_EQ(15, bare->Def());
  EXPECT_FLOAT_EQ(0.06f, bare->BossDamageRate());
  EXPECT_EQ(PlainSword, bare->DataEquipWeapon->Master->id);
  EXPECT_TRUE(bare->Equips().empty());

  auto dressed = Hero({DataEquip::Create(Armor, 6), DataEquip::Create(Ring, 1), DataEquip::Create(Ring, 1),
                       DataEquip::Create(Sword, 1), DataEquip::Create(Pet, 1)});
  // Two rings with the same id both count, 30 hit points each.
  EXPECT_EQ(1500 + 550 + 30 + 30, dressed->Hp());
  // The sword takes the place of the plain one, whose 30 is gone from the sum.
  EXPECT_EQ(150 + 100 + 7, dressed->Atk());
  EXPECT_EQ(90, dressed->ChargeAtkSpeed());
  EXPECT_FLOAT_EQ(0.07f, dressed->BossDamageRate());
  EXPECT_EQ(1500, dressed->RemainHp) << "without its equipment";
  ASSERT_EQ(1u, dressed->Pets.size());
  EXPECT_EQ(3, dressed->Pets[0]->Atk());
}

TEST_F(HeroTest, TakesSharesOfWhatFlatSkillsHaveAdded) {
  AddAbility("Rage");
  // This row comes before the flat one, yet the flat 50 has to go in first: a tenth of 180 alone
  // would be 18, not 23.
  AddStatus("Rage", "AttackStatus", "Percent", 100);
  AddStatus("Rage", "AttackStatus", "Default", 50);
  AddStatus("Rage", "TagCooltimeReduce", "Percent", 250);
  AddAbility("Ghost", "Party");
  AddStatus("Ghost", "MaxHp", "Default", 1000);
  AddAbility("Storm", "Self", "UpgradeTagSkill");

  auto hero = Hero();
  EXPECT_EQ(180 + 50 + 23, hero->Atk()) << "23 is a tenth of 180 + 50";
  // 250 thousandths off a cooldown of 8 leave 6.
  EXPECT_FLOAT_EQ(6, hero->TagCoolTime());
  EXPECT_EQ(1500, hero->Hp()) << "party abilities wait for the battle";
  EXPECT_EQ("Storm", hero->TagSkill->Master->Key);
  std::vector<int> amounts;
  for (auto& [skill, amount] : hero->StatusSkillDataList()) amounts.push_back(amount);
  // A share of the attack is listed as the amount it came to, 23, while the cooldown keeps its
  // 250.
  EXPECT_THAT(amounts, ElementsAre(50, 23, 250));
}

TEST_F(HeroTest, IsWorthItsLevelItsStatsItsEquipmentAndItsAbilities) {
  rows.Add<BattlePowerMaster>({.id = 1,
                               .Type = "Revenant",
                               .Rarity = "SSR",
                               .Grade = 2,
                               .BattlePowerMin = 1000,
                               .BattlePowerMax = 2001});
  rows.Add<BattlePowerMaster>({.id = 2, .Type = "Ring", .Rarity = "SR", .BattlePowerMin = 40});
  rows.Add<GlobalConfigMaster>({.Key = "HPBattlePowerCalcuValue", .ValueFloat = 0.5f});
  rows.Add<GlobalConfigMaster>({.Key = "EquipSubSkillGrade03BattlePowerCalcuValue", .ValueInt = 9});
  rows.Add<EquipSkillMaster>({.id = 8, .SkillId = "Spikes", .Grade = 3});
  rows.Add<RevenantAbilityMaster>(
      {.id = 1, .AbilityGroupKey = 70, .ReferenceBattlePowerType = "Attack", .BattlePowerCalcuValue = 0.1f});

  EXPECT_EQ(2268, Hero()->GetBattlePower()) << "1500.5 + 1500 × 0.5 + 180 × 0.1, cut";
  // Options 8 and 1 both have rows of grade 3, so counting both would give 40 + 15 + 18 = 73.
  // Option 1 is also the ring's main skill, and 0 has no row.
  auto ring = DataEquip::Create(Ring, 1, {{.OptionID = 8}, {.OptionID = 0}, {.OptionID = 1}});
  EXPECT_FLOAT_EQ(40 + 15 + 9, ring->GetBattlePower()) << "only the true option counts";
  // Hides the fixture's rows from here on, so master rows have to be added above this line.
  std::vector<int> rows;
  for (auto& row : GetStatusEntities(*ring)) rows.push_back(row.Value);
  EXPECT_THAT(rows, ElementsAre(30, 5, 64)) << "hit points, boss damage and battle power";
  // The ring's 30 hit points don't count again in the hero's own share: with 1530 × 0.5 in it the
  // sum would be 15 higher.
  EXPECT_EQ(2268 + 64, Hero({ring})->GetBattlePower());
}

TEST_F(HeroTest, ItsWeaponFiresWhatWasMadeForIt) {
  auto keys = [](const MissileScripts& scripts) {
    std::vector<std::string> keys;
    for (auto& script : scripts) keys.push_back(script ? script->Scripts[0].ScriptMaster->Key : "none");
    return keys;
  };
  auto sword = std::dynamic_pointer_cast<DataEquipWeapon>(DataEquip::Create(Sword, 1));
  EXPECT_THAT(keys(sword->MissileBaseScripts()), ElementsAre("Slash"));
  // By itself the sword finds no script for Wave, although the key is in the table; in the hero's
  // hands the same level finds Wave_Arin.
  EXPECT_THAT(keys(sword->GetChargeMissileScript()), ElementsAre("none", "none"));

  auto hero = Hero({sword});
  EXPECT_THAT(keys(hero->WeaponBaseMissileScripts()), ElementsAre("Slash_Arin", "Slash_Range"));
  EXPECT_THAT(keys(hero->WeaponChargeMissileScripts()), ElementsAre("none", "Wave_Arin"));
  EXPECT_THAT(keys(hero->WeaponChargeEnhancedMissileScripts()), ElementsAre("none", "Wave_Arin_Enhanced"));
  auto& missile = *hero->WeaponChargeMissileScripts()[1]->Scripts[0].DataMissile;
  EXPECT_EQ(E_ElementType::Fire, missile.ElementType);
  EXPECT_EQ(DataMissile::E_AttackType::ChargeSkill, missile.AttackType);
  EXPECT_EQ(10, hero->ChargeMovePower(0));
  // There are just two charge levels, so an index past the end gives the move power of the last
  // one.
  EXPECT_EQ(20, hero->ChargeMovePower(9));
}

TEST(CharacterStatus, IsWrittenAsThePlayerReadsIt) {
  using Status = E_CharacterStatus;
  struct Case {
    Status status;
    int value;
    const char* text;
  };
  // 99999 is still written out, 100000 becomes 100K and 1234567 is cut to 1M. The word for the
  // attack speed goes by the raw value, not by the rounded text: 179 and 180 both read 1.8 but get
  // different words, and 229 reads 2.3.
  const Case cases[] = {
      {Status::Attack, 99999, "99999"},
      {Status::Attack, -100000, "-100K"},
      {Status::Hp, 1234567, "1M"},
      {Status::Critical, 155, "15.5%"},
      {Status::Critical, -15, "-1.5%"},
      {Status::CriticalDamage, 12345, "1,234.5%"},
      {Status::AttackSpeed, 179, "1.8 (UI_CHARACTER_STATUS_ATTACK_SPEED_VERY_SLOW)"},
      {Status::AttackSpeed, 180, "1.8 (UI_CHARACTER_STATUS_ATTACK_SPEED_SLOW)"},
      {Status::AttackSpeed, 229, "2.3 (UI_CHARACTER_STATUS_ATTACK_SPEED_NORMAL)"},
      {Status::AttackSpeed, 240, "2.4 (UI_CHARACTER_STATUS_ATTACK_SPEED_FAST)"},
      {Status::AttackSpeed, 250, "2.5 (UI_CHARACTER_STATUS_ATTACK_SPEED_VERY_FAST)"},
  };
  // The extra parentheses keep the comma between the braces from splitting the macro's arguments.
  for (auto& [status, value, text] : cases)
    EXPECT_EQ(text, (CharacterStatusEntity{status, value}.GetString(true)));
  EXPECT_EQ("Unknown", GetName(Status::Evasion));
}

// All that anyone can see of a hero.
std::string Describe(const DataCharacterHero& hero) {
  // The test below takes two heroes with the same text as equal, so a value that dressing could
  // leave stale is caught only if it is written out here.
  std::string text;
  for (auto& row : GetCharacterStatusEntities(hero)) text += fmt::format("{} ", row.Value);
  text += fmt::format("| {} {} {} |", hero.MoveSpeed(), hero.AtkSpeed(), hero.ChargeAtkSpeed());
  for (auto& [skill, amount] : hero.StatusSkillDataList()) text += fmt::format(" {}", amount);
  text += fmt::format("| {} |", hero.DataEquipWeapon->Master->id);
  for (auto& pet : hero.Pets) text += fmt::format(" pet {}", pet->Level);
  for (auto& ability : hero.Abilities) text += " " + ability->SkillId;
  return text;
}

TEST_F(HeroTest, InWhateverOrderItDressesItIsLikeOneBuiltAfresh) {
  AddAbility("Rage");
  AddAbility("Bond", "Party");
  AddStatus("Rage", "AttackStatus", "Percent", 100);
  AddStatus("Bond", "MaxHp", "Percent", 200);
  // Spikes is the main skill of the ring, so this row makes a skill come and go with each ring.
  AddStatus("Spikes", "Def", "Default", 5);

  EquipList wardrobe;
  for (int id : {Armor, Ring, Ring, Pet, Sword, Staff}) wardrobe.push_back(DataEquip::Create(id, 1));
  auto hero = Hero(), partner = Hero();
  // A fixed seed, so that a failure at some step can be repeated.
  Random::Seed(1);
  for (int step = 0; step < 500; ++step) {
    auto& piece = wardrobe[static_cast<size_t>(Random::Range(0, static_cast<int>(wardrobe.size())))];
    // A reference to the hero's own list, which is why the count after the change can be compared
    // with the one before.
    auto& worn = hero->Equips();
    bool wasWorn = std::ranges::count(worn, piece) > 0;
    // The ternary below tests worn.empty() || step % 3 as a whole: on every third step the new
    // piece replaces the first one worn, if there is one, and otherwise it is simply put on.
    if (wasWorn)
      hero->UnEquip(piece);
    else
      hero->ChangeEquip(piece, worn.empty() || step % 3 ? nullptr : worn.front());
    ASSERT_NE(wasWorn, std::ranges::count(worn, piece) > 0);
    // 250 is divisible by 5, so the first battle step already brings in the partner's abilities.
    // The four steps after each such call must keep them through a change of equipment.
    bool isInBattle = step >= 250;
    if (isInBattle && step % 5 == 0) hero->UpdatePartyAbilities(partner.get());

    auto fresh = Hero(hero->Equips());
    if (isInBattle) fresh->UpdatePartyAbilities(partner.get());
    ASSERT_EQ(Describe(*fresh), Describe(*hero)) << "at step " << step;
  }
}

TEST_F(HeroTest, StaysAsItIsWhenItCantWearAThing) {
  AddEquip({.id = 6, .EquipType = "Default", .HpMin = 9});
  auto hero = Hero();
  // The type Default has no place on a hero. Nothing may be added before the throw: the 9 hit
  // points of this piece would make 1509.
  EXPECT_THROW(hero->SetEquip(DataEquip::Create(6, 1)), std::out_of_range);
  EXPECT_EQ(1500, hero->Hp());
  AddEquip({.id = 9, .EquipType = "Pet"});  // without a pet
  auto pet = DataEquip::Create(9, 1);
  hero->SetEquip(pet);
  hero->UnEquip(pet);
  EXPECT_TRUE(hero->Equips().empty());
}

TEST_F(HeroTest, StatsAreListedShortAndAsDifferences) {
  auto values = [](const std::vector<CharacterStatusEntity>& list) {
    std::vector<int> numbers;
    for (auto& row : list) numbers.push_back(row.Value);
    return numbers;
  };
  DataCharacterHero low(RevenantMaster::Get(1), {}, {}, 1), high(RevenantMaster::Get(1), {}, {}, 11);
  // Without a second hero the list is short: attack, defense, hit points and battle power.
  EXPECT_THAT(values(GetStatusEntities(low)), ElementsAre(low.Atk(), 10, 1000, low.GetBattlePower()));
  // With one to compare, zeros are listed too. Attack is 230 - 130 = 100, as the plain sword is in
  // both; battle power is 0, since this test has no rows for it.
  EXPECT_THAT(values(GetStatusEntities(high, &low)), ElementsAre(100, 0, 10, 0, 0, 0, 1000, 0));
  auto armor = DataEquip::Create(Armor, 1), sword = DataEquip::Create(Sword, 1);
  // The armor's 500 hit points are what the sword lacks, hence the minus. A null comparison, as in
  // the next line, gives the plain values in the same seven places.
  EXPECT_THAT(values(GetStatusEntities(*sword, armor.get())), ElementsAre(100, 0, 0, 0, 0, -500, 0));
  EXPECT_THAT(values(GetStatusEntities(*armor, nullptr)), ElementsAre(0, 0, 0, 0, 0, 500, 0));
}

TEST_F(HeroTest, ShowsTheWholeSumOfItsRates) {
  AddEquip({.id = 6, .EquipType = "Ring", .BossDamageMin = 70});
  AddAbility("Hunt");
  AddStatus("Hunt", "BossDamageRate", "Default", 70);
  // Kept in a variable because shown points into it.
  auto stats = GetCharacterStatusEntities(*Hero({DataEquip::Create(6, 1)}));
  auto shown = std::ranges::find(stats, E_CharacterStatus::BossDamageRate, &CharacterStatusEntity::Type);
  ASSERT_NE(stats.end(), shown);
  // 60 + 70 + 70 thousandths. 0.06 and 0.07 have no exact binary form, so a sum that is cut
  // instead of rounded could read 19.9%.
  EXPECT_EQ("20.0%", shown->GetString(false)) << "6 % by its level, 7 % each by its ring and its ability";
}

TEST_F(HeroTest, EquipmentTellsOfItself) {
  AddWeapon({.id = 9, .Grade = 3, .EquipType = "Weapon", .PrivateTarget = 7, .AttackMin = 1200}, "Sword");
  // Create returns the base type; the weapon row added with the equipment is what the cast relies
  // on.
  auto weapon = std::dynamic_pointer_cast<DataEquipWeapon>(DataEquip::Create(9, 1));
  EXPECT_THAT(DataEquipExtension::GetStatusTexts(*weapon, "+"), ElementsAre("ATK + 1,200"));
  EXPECT_EQ(DataEquipExtension::GetGradeColor(*weapon), Color::blue);
  EXPECT_TRUE(weapon->IsUniqueWeaponMatch(7));
  EXPECT_FALSE(weapon->IsUniqueWeaponMatch(8));
}

TEST(StatIcons, EveryStatHasOneInTheGamesContent) {
  TempFolder folder;
  std::string table = "Resources/SpriteTable/CommonIconTable.json";
  // The path is relative, so the test has to run from the folder that holds sandbox.
  Files::Copy("sandbox/content/" + table, folder / ("shipped/" + table));
  for (auto stat : EnumValues<E_CharacterStatus>()) {
    auto icon = CharacterStatusEntity{stat, 0}.GetIcon();
    // An icon object alone is not enough: a name left in Missing fails the test as well.
    EXPECT_TRUE(icon && icon->Missing.empty()) << EnumName(stat);
  }
}

}  // namespace
}  // namespace Korvane
