/*
 * Checks that characters and effects are lent out and taken back. A returned character is handed
 * out again before another is made, Clear destroys what is left, and an effect switches itself off
 * when its time is up. Ice lies on a figure as a coat of materials that can be taken off again.
 */
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "common/pools/simple_pool.h"
#include "engine/draw/material.h"
#include "engine/figures/figure.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

struct BattleAssetsTest : BattleTest {
  BattleAssetManager& pools = BattleAssetManager::Instance();
};

TEST_F(BattleAssetsTest, CharactersAreUsedAgain) {
  auto first = pools.GetCharacterAsync("Monster/Slime").Get();
  ASSERT_TRUE(first);
  EXPECT_FALSE(first->ActiveSelf());
  pools.ReturnCharacter(*first);
  // The first call takes back the returned body; with that one out again, the second has to
  // produce another.
  EXPECT_EQ(pools.GetCharacterAsync("Monster/Slime").Get(), first);
  EXPECT_NE(pools.GetCharacterAsync("Monster/Slime").Get(), first);
  pools.Clear();
  Loop::Frame();
  EXPECT_FALSE(first);
  EXPECT_EQ(pools.GetCharacterAsync("Nowhere/Slime").Get(), nullptr);
  EXPECT_TRUE(Logged("Prefab not found : Nowhere/Slime"));
}

TEST_F(BattleAssetsTest, EffectsGoByThemselves) {
  auto& parent = Object::Create("Hand");
  auto effect = BattleUtil::CreateEffectAsync("Common/Spark", {1, 2, 3}, 1, parent).Get();
  ASSERT_TRUE(effect);
  EXPECT_EQ(effect->Parent(), &parent);
  EXPECT_EQ(effect->Position(), glm::vec3(1, 2, 3));
  // 0.9 and then 1.1 seconds lie on either side of the one second asked for.
  Loop::Run(0.9);
  EXPECT_TRUE(effect->ActiveSelf());
  Loop::Run(0.2);
  EXPECT_FALSE(effect->ActiveSelf());
  EXPECT_EQ(BattleUtil::CreateEffectAsync("", {}).Get(), nullptr);
}

TEST_F(BattleAssetsTest, IceCoversACharacterForAWhile) {
  auto& figure = Object::Create("Slime").Add<Figure>();
  assets.Add("Effect/_Material/Ice", std::make_shared<Material>());
  BattleUtil::AddEffectMaterialsAsync({figure}, "Ice").Get();
  ASSERT_TRUE(figure.coat);
  EXPECT_EQ(figure.coat->materials.size(), 1u);
  BattleUtil::RemoveEffectMaterialsAsync({figure}, "Ice").Get();
  EXPECT_TRUE(figure.coat->materials.empty());
}

}  // namespace
}  // namespace Korvane
