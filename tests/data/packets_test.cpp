/*
 * Pins down the numbers behind enum members, the conversions between related enums and the reading
 * of JSON packets. Some enums spell the same member with different numbers, such as Material with
 * 14 and 1, so a plain cast between them could give another member. Packets are read by FromJson,
 * while a string field that holds JSON of its own is parsed when its options are asked for.
 */
#include <gmock/gmock.h>

#include "data/entities/user_entities.h"
#include "data/enums/conversions.h"
#include "data/packets/account_packets.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Each enum's last members move when one before them is left out.
TEST(Enums, LookAlikesKeepTheirOwnNumbers) {
  EXPECT_EQ(0, static_cast<int>(E_WorldType::Gloomrift));
  EXPECT_EQ(1, static_cast<int>(WorldType::Gloomrift));
  EXPECT_EQ(4, static_cast<int>(E_RoomType::Boss));
  EXPECT_EQ(2, static_cast<int>(RoomType::Boss));
  EXPECT_EQ(14, static_cast<int>(E_ItemType::Material));
  EXPECT_EQ(1, static_cast<int>(ItemType::Material));
  EXPECT_EQ(119, static_cast<int>(E_HeroSkillType::Guardian_2));
  EXPECT_EQ(44, static_cast<int>(E_MissileSkillType::AroundEnemyPulling));
  EXPECT_EQ(34, static_cast<int>(E_StatusSkillType::CriticalDamageReduce));
  EXPECT_EQ(46, static_cast<int>(CauseType::RemoveDuplicatedRevenants));
  EXPECT_EQ(33, static_cast<int>(E_GlobalConfig::TagSkillInvincibilityTimeMovable));
  EXPECT_EQ(58, static_cast<int>(E_Scene::Back));
}

TEST(Enums, ConvertByNameNotByNumber) {
  EXPECT_EQ(E_EquipType::Ring, ConvertEquipType(E_EquipSlot::RingRight));
  EXPECT_EQ(E_EquipType::Pet, ConvertEquipType(E_EquipSlot::Pet));
  EXPECT_EQ(E_EquipType::Default, ConvertEquipType(E_EquipSlot::Invalid));
  // Two slots share the type Ring, so the way back can't tell them apart and gives the left one.
  EXPECT_EQ(E_EquipSlot::RingLeft, ConvertEquipSlot(E_EquipType::Ring));
  // Default belongs to no slot. The fallback here is Weapon, while ConvertEquipSlotInvalid says
  // Invalid.
  EXPECT_EQ(E_EquipSlot::Weapon, ConvertEquipSlot(E_EquipType::Default));
  EXPECT_EQ(E_EquipSlot::Invalid, ConvertEquipSlotInvalid(E_EquipType::Default));
  EXPECT_EQ(E_EquipSlot::RingRight, ToEquipSlot(EquipSlotType::RingRight));
  EXPECT_EQ(E_EquipSlot::Invalid, ToEquipSlot(EquipSlotType::None));
  EXPECT_EQ(EquipSlotType::RingLeft, ToEquipSlot(E_EquipType::Ring));
  EXPECT_EQ(E_RoomStartPosition::Left, ConvertRoomStartPosition(E_Direction4::Left));
  EXPECT_EQ(E_Direction4::Up, ConvertDirection4(E_RoomStartPosition::Center));
  // 7 is no direction; the fallback is Up.
  EXPECT_EQ(E_Direction4::Up, ReverseDirection(static_cast<E_Direction4>(7)));
  EXPECT_EQ("Character", ToDescription(E_StorehouseType::LevelUp));
  EXPECT_EQ("Weapon", ToDescription(E_StorehouseType::Weapon, "unused"));
}

TEST(Packets, ReadWhatTheServerSends) {
  auto account = FromJson<AccountPacket>(
      R"({"AccountIdx": 5000000000, "Nickname": null, "MarketId": 2, "UnLockedDurirude": true,
          "ProfileImage": {"Frames": [1, 2], "SeletedFrameId": 7}})");
  // Beyond 32 bits, so the field has to hold 64.
  EXPECT_EQ(5000000000, account.AccountIdx);
  EXPECT_EQ(StoreType::Google, account.MarketId);
  // The key in the text is spelt like the field; renaming the field alone would lose the value.
  EXPECT_EQ(7, account.ProfileImage.SeletedFrameId);

  auto stars = FromJson<GainStarByStagePacket>(R"({"WorldId": 3, "GainStars": [true, false, true]})");
  EXPECT_THAT(stars.GainStars, ElementsAre(true, false, true));

  // An empty option string means no options, not a parse error.
  EXPECT_TRUE(EquipmentPacket().ToEquipOptions().empty());
  EquipmentPacket equip{.OptionString = R"([{"IsLock":true,"OptionID":4},{"IsLock":false,"OptionID":5}])"};
  auto options = equip.ToEquipOptions();
  ASSERT_EQ(2u, options.size());
  EXPECT_TRUE(options[0].IsLock);
  EXPECT_EQ(5, options[1].OptionID);
}

}  // namespace
}  // namespace Korvane
