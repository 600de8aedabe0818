/*
 * Checks what UserEquipUseCase and its models tell about the pieces an account holds. The
 * constructor fills the master tables, Hold puts entities into the account's repository, and the
 * use case joins both into the models that the tests question. Packets come in through Update,
 * which stores the piece and returns its model. The repository is one shared instance, so the
 * fixture resets it, or the pieces of one test would be held in the next.
 */
#include "engine_test.h"
#include "master/config_masters.h"
#include "support/master_rows.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class HeldEquipmentTest : public EngineTest {
 protected:
  // The values are the table ids, counted up from 1, so PlainRing2 is 3 and Ring2 is 7. A log text
  // below names the 3.
  enum Id { Ring = 1, PlainRing, PlainRing2, Sword, Staff, BetterSword, Ring2 };

  HeldEquipmentTest() {
    Add({.id = Ring, .GroupKey = 1, .Rarity = "SR", .Grade = 1, .EquipType = "Ring"});
    Add({.id = Ring2, .GroupKey = 1, .Rarity = "SR", .Grade = 2, .EquipType = "Ring"});
    Add({.id = PlainRing, .GroupKey = 2, .Rarity = "N", .Grade = 1, .EquipType = "Ring"});
    Add({.id = PlainRing2, .GroupKey = 2, .Rarity = "N", .Grade = 2, .EquipType = "Ring"});
    Add({.id = Sword, .GroupKey = 3, .Rarity = "R", .Grade = 1, .EquipType = "Weapon"}, "Sword");
    Add({.id = Staff, .GroupKey = 4, .Rarity = "SSR", .Grade = 1, .EquipType = "Weapon"}, "Staff");
    Add({.id = BetterSword, .GroupKey = 3, .Rarity = "R", .Grade = 2, .EquipType = "Weapon"}, "Sword");
  }
  ~HeldEquipmentTest() override { RepositoryMain::Reset(); }

  // The row is a copy, and the level cap of 10 goes over whatever the caller gave. A weapon needs
  // a second row under the same id for its weapon type.
  void Add(EquipMaster row, const char* weaponType = nullptr) {
    row.MaxLevel = 10;
    rows.Add(row);
    if (weaponType)
      rows.Add<EquipWeaponMaster>({.id = row.id, .WeaponType = weaponType, .AnimationType = "Common"});
  }
  void Hold(std::vector<UserEquipEntity> pieces) { RepositoryMain::Instance().Equip.Set(std::move(pieces)); }

  UserEquipUseCase equipment;
  MasterRows rows;
};

TEST_F(HeldEquipmentTest, IsOfferedForFusionByTheBag) {
  // This rarity takes three free copies. Two free rings and a worn one list nothing; ring 4 makes
  // three free ones, and then the worn ring 3 is listed as well.
  Hold({{.Uid = 1, .EquipId = Ring}, {.Uid = 2, .EquipId = Ring}, {.Uid = 3, .EquipId = Ring}});
  EXPECT_THAT(equipment.GetTargetFusionableList(), ElementsAre(1, 2, 3));
  Hold({{.Uid = 1, .EquipId = Ring},
        {.Uid = 2, .EquipId = Ring},
        {.Uid = 3, .EquipId = Ring, .RevenantIdx = 9}});
  EXPECT_THAT(equipment.GetTargetFusionableList(), IsEmpty());
  equipment.Set({.Uid = 4, .EquipId = Ring});
  EXPECT_THAT(equipment.GetTargetFusionableList(), ElementsAre(1, 2, 3, 4)) << "the worn one too";

  Hold({{.Uid = 1, .EquipId = Staff}, {.Uid = 2, .EquipId = Staff}, {.Uid = 3, .EquipId = Staff}});
  EXPECT_FALSE(equipment.CanFusion()) << "it has no next grade";
  Hold({{.Uid = 1, .EquipId = PlainRing2}, {.Uid = 2, .EquipId = PlainRing2}, {.Uid = 5, .EquipId = 99}});
  EXPECT_FALSE(equipment.CanFusion());
}

TEST_F(HeldEquipmentTest, IsMarkedForFusionWhileItsMaterialsAreFree) {
  using Pieces = std::vector<UserEquipEntity>;
  // The others are numbered from 2 by their place in the vector. The piece joins them after the
  // loop, which would otherwise overwrite the Uid 1 by which GetModel finds it.
  auto isMarked = [&](UserEquipEntity piece, Pieces others) {
    piece.Uid = 1;
    for (auto& other : others) other.Uid = &other - others.data() + 2;
    others.push_back(piece);
    Hold(others);
    return equipment.CanFusion(*equipment.GetModel(1));
  };
  // Gives PlainRing2 a next grade; without this row it couldn't be marked whatever its materials.
  Add({.id = 23, .GroupKey = 2, .Rarity = "N", .Grade = 3, .EquipType = "Ring"});
  UserEquipEntity worn{.EquipId = PlainRing2, .RevenantIdx = 7}, plain{.EquipId = PlainRing};
  EXPECT_TRUE(isMarked(worn, {plain}));
  EXPECT_FALSE(isMarked(worn, {{.EquipId = PlainRing2}})) << "only one with a single star is taken up";
  EXPECT_FALSE(isMarked(worn, {{.EquipId = PlainRing, .RevenantIdx = 7}}));
  EXPECT_FALSE(isMarked(worn, {{.EquipId = PlainRing, .IsLock = true}}));
  EXPECT_FALSE(isMarked({.EquipId = PlainRing2, .IsLock = true}, {plain}));
  EXPECT_FALSE(isMarked({.EquipId = 23}, {plain})) << "the highest grade";
  // An SR ring takes two free copies, where the N ring took one. Ring2 is of the same group but of
  // grade 2, so it doesn't count as the second.
  UserEquipEntity rare{.EquipId = Ring};
  EXPECT_TRUE(isMarked(rare, {rare, rare}));
  EXPECT_FALSE(isMarked(rare, {rare, {.EquipId = Ring2}}));
}

TEST_F(HeldEquipmentTest, FindsABetterPieceForTheSameHands) {
  // None of these will do for piece 1: the staff is another weapon type, the ring another kind of
  // equipment, and the better sword is worn by hero 8.
  Hold({{.Uid = 1, .EquipId = Sword, .RevenantIdx = 7},
        {.Uid = 2, .EquipId = Staff},
        {.Uid = 3, .EquipId = Ring},
        {.Uid = 4, .EquipId = BetterSword, .RevenantIdx = 8}});
  auto worn = equipment.GetModel(1);
  EXPECT_EQ(nullptr, equipment.GetBetterThanPerformance(*worn));
  equipment.Set({.Uid = 5, .EquipId = BetterSword});
  EXPECT_EQ(5, equipment.GetBetterThanPerformance(*worn)->Uid);

  // Lets a point of attack count as a point of battle power, which then outweighs rarity: the R
  // hat has 90, the SR hat 50. Whoever wears the first finds nothing better; whoever wears the
  // second is offered the first.
  rows.Add<GlobalConfigMaster>({.Key = "AttackBattlePowerCalcuValue", .ValueFloat = 1});
  Add({.id = 41, .Rarity = "R", .EquipType = "Hat", .AttackMin = 90, .AttackMax = 90});
  Add({.id = 42, .Rarity = "SR", .EquipType = "Hat", .AttackMin = 50, .AttackMax = 50});
  for (auto [strong, rare] : {std::pair(7, 0), {0, 7}}) {
    Hold({{.Uid = 1, .EquipId = 41, .RevenantIdx = strong}, {.Uid = 2, .EquipId = 42, .RevenantIdx = rare}});
    auto better = equipment.GetBetterThanPerformance(*equipment.GetModel(strong ? 1 : 2));
    EXPECT_EQ(better != nullptr, rare != 0) << "of two pieces one is the better, whichever is worn";
  }
}

TEST_F(HeldEquipmentTest, FollowsTheServer) {
  equipment.Update(EquipmentPacket{.EquipmentIdx = 1,
                                   .EquipmentId = PlainRing,
                                   .Level = 3,
                                   .RevenantIdx = 7,
                                   .OptionString = R"([{"IsLock":false,"OptionID":4}])",
                                   .IsLock = true,
                                   .RegTime = 20240506070809});
  // This reply carries no RegTime, so the stored date stays. Its options are broken JSON, which
  // gives an empty list and a log entry instead of the options of the earlier packet.
  auto fused = equipment.Update(EquipmentPacket{
      .EquipmentIdx = 1, .EquipmentId = PlainRing2, .Level = 99, .RevenantIdx = 7, .OptionString = "[{"});
  EXPECT_EQ(2, fused->Grade());
  EXPECT_EQ(7, fused->RevenantIdx);
  EXPECT_EQ(DateTime::Of(2024, 5, 6, 7, 8, 9), fused->RegDateTime());
  EXPECT_THAT(fused->Options, IsEmpty());
  EXPECT_TRUE(Logged("options of equipment 1"));
  fused->SetLevel(99);
  EXPECT_EQ(10, fused->Level);

  // A piece without a row is stored all the same, with a null DataEquip that callers must reckon
  // with.
  auto unknown = equipment.Update(EquipmentPacket{.EquipmentIdx = 2, .EquipmentId = 99, .Level = 5});
  EXPECT_EQ(nullptr, unknown->DataEquip);
  EXPECT_FALSE(unknown->IsLevelUpAvailable());
  EXPECT_EQ(99, equipment.GetModel(2)->EquipId);
}

TEST_F(HeldEquipmentTest, KnowsWhetherARuneHelpsItsWearer) {
  rows.Add<EquipSkillMaster>({.id = 1, .ApplyHero1 = 1001});
  RepositoryMain::Instance().Character.Set(
      std::vector<UserCharacterEntity>{{.Uid = 7, .GroupKey = 1001}, {.Uid = 8, .GroupKey = 1002}});
  EquipmentPacket packet{.EquipmentIdx = 1,
                         .EquipmentId = Ring,
                         .Level = 1,
                         .OptionString = R"([{"IsLock":false,"OptionID":1}])"};
  // The rune is for hero group 1001. The wearer is the Uid of a held hero whose GroupKey is
  // compared: 7 leads to 1001, 8 to 1002, and 0 is nobody.
  for (auto [wearer, isHelped] : {std::pair(0, false), std::pair(8, false), std::pair(7, true)}) {
    packet.RevenantIdx = wearer;
    auto piece = equipment.Update(packet);
    EXPECT_EQ(isHelped, piece->DataEquip->SubSkills.at(0)->IsActive) << wearer;
    ++packet.Level;
    piece->Update(packet);
    EXPECT_EQ(isHelped, piece->DataEquip->SubSkills.at(0)->IsActive) << wearer << ", after a level";
  }
}

TEST_F(HeldEquipmentTest, HasRoomForOptionsByItsRarity) {
  // SR has two slots, so one option leaves room and two fill them. N has no entry and therefore no
  // slot. Of the held rings, an unworn one doesn't count.
  rows.Add<GlobalConfigMaster>(
      {.Key = "EquipSubSkillCount", .ValueString = R"([{"Rarity":"SR","SkillCount":2}])"});
  for (int id : {1, 2}) rows.Add<EquipSkillMaster>({.id = id});
  EXPECT_TRUE(equipment.GetDefaultModel(Ring, 1, {1})->IsEmptySubSkillSlot());
  EXPECT_FALSE(equipment.GetDefaultModel(Ring, 1, {1, 2})->IsEmptySubSkillSlot());
  EXPECT_FALSE(equipment.GetDefaultModel(PlainRing, 1)->IsEmptySubSkillSlot());
  Hold({{.Uid = 1, .EquipId = Ring}});
  EXPECT_FALSE(equipment.IsEmptySubSkillSlotInEquipped());
  Hold({{.Uid = 1, .EquipId = Ring, .RevenantIdx = 7}});
  EXPECT_TRUE(equipment.IsEmptySubSkillSlotInEquipped());
}

TEST_F(HeldEquipmentTest, FusesIntoItsNextGrade) {
  // The fusion goes from id 2 to id 3 and keeps level 4, while the option list ends up empty. No
  // row has grade 3 of this group, so a second fusion logs id 3 and the step of 1.
  auto ring = equipment.GetDefaultModel(PlainRing, 4, {0}), other = equipment.GetDefaultModel(PlainRing, 1);
  EXPECT_TRUE(ring->CanFusion(*other));
  ring->Fusion();
  EXPECT_EQ(std::tuple(ring->Grade(), ring->DataEquip->Level(), ring->Options.size()), std::tuple(2, 4, 0u));
  EXPECT_FALSE(ring->CanFusion(*other));
  ring->Fusion();
  EXPECT_TRUE(Logged("not found equip : 3 +1"));
}

}  // namespace
}  // namespace Korvane
