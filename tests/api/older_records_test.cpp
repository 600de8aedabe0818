/*
 * Turns one reward line into the older record types and compares each as a JSON list after a trip
 * through MessagePack, which pins the order of the fields as well as their values. Types without a
 * counterpart and numbers that don't fit must throw.
 */
#include <gmock/gmock.h>

#include "api/common/common_records.h"
#include "api/common/reward_records.h"
#include "engine/reflect/msgpack.h"

namespace Api::Model {
namespace {

TEST(OlderRecords, AreMadeOfARewardsLine) {
  // The numbers all differ, so a field that lands in the wrong place shows.
  RewardModel line{.Type = E_ItemType::SubWorldTicket,
                   .Id = 1,
                   .Uid = 2,
                   .Count = 3,
                   .TotalCount = 4,
                   .ValueArray = {5, 6, 7, 8, 9}};
  auto listed = [](const auto& record) { return WriteJson(ParseMessagePack(ToMessagePack(record))); };
  // The values 5 to 9 arrive as 5, 6, 7, 9, 8: the last two change places.
  EXPECT_EQ(listed(ToStamina(line)), "[2,5,6,7,9,8,0,0]");
  EXPECT_EQ(listed(ToUserItem(line)), "[1,3,4]");
  EXPECT_EQ(listed(ToUserEquip(line)), "[2,1,3,[5,6,7,8,9],false]");
  EXPECT_EQ(listed(ToCharacterPiece(line)), "[3,4,2,1,false]");
  EXPECT_EQ(ToUserHero(line).Equips.at(E_EquipSlot::Hat), 7);
  EXPECT_EQ(ItemTypeConvert::ToItemType(E_StaminasType::Story), E_ItemType::Elixir);

  EXPECT_THROW(ToStamina({.Type = E_ItemType::Coin}), std::out_of_range);
  // Five billion is more than 32 bits can hold, and it must throw instead of being cut.
  EXPECT_THROW(ToUserEquip({.ValueArray = {5'000'000'000}}), std::overflow_error);
  EXPECT_THROW(ToCharacterPiece({.Id = -1}), std::overflow_error);

  EXPECT_EQ(listed(Common::BaseResponse()), "[[0,0,0,{}]]");
  // A list in a list, then a text of two characters. Fields missing behind it are accepted.
  EXPECT_EQ(FromMessagePack<Common::BaseRequest>("\x91\x91\xA2me").Common->Uuid, "me");
}

}  // namespace
}  // namespace Api::Model
