#include <gtest/gtest.h>

#include "data/entities/user_entities.h"
#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "data/packets/account_packets.h"
#include "data/packets/lobby_packets.h"

namespace Korvane {

TEST(Enums, LookAlikesKeepTheirOwnNumbers) {
  EXPECT_EQ(0, static_cast<int>(E_WorldType::Gloomrift));
  EXPECT_EQ(1, static_cast<int>(WorldType::Gloomrift));
  EXPECT_EQ(4, static_cast<int>(E_RoomType::Boss));
  EXPECT_EQ(2, static_cast<int>(RoomType::Boss));
  EXPECT_EQ(14, static_cast<int>(E_ItemType::Material));
  EXPECT_EQ(1, static_cast<int>(ItemType::Material));
  EXPECT_EQ(119, static_cast<int>(E_HeroSkillType::Guardian_2));
  EXPECT_EQ(46, static_cast<int>(CauseType::RemoveDuplicatedRevenants));
  EXPECT_EQ(58, static_cast<int>(E_Scene::Back));
}

}  // namespace Korvane
