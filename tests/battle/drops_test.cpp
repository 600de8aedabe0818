/*
 * Checks how souls and hearts lying on the field are counted, picked up and cleared away. A
 * pick-up is played by publishing a drop's OnGet with whoever takes it, and the manager's own
 * events are written into one string, so that order and number can be compared together. Both the
 * hero and a thieving enemy act as takers.
 */
#include "battle/stage/field_drop_manager.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_drop_item.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

struct DropsTest : BattleTest {
  DropsTest() {
    battle->FieldDrop = drops;
    drops->InitializeAsync(1000).Get();
    // Set up before any drop is made, so that heard is complete. "all" has no space because it is
    // expected last.
    drops->OnGetSoul.Subscribe([this] { heard += "soul "; });
    drops->OnGetHeal.Subscribe([this] { heard += "heal "; });
    drops->OnDropGetComplete.Subscribe([this] { heard += "all"; });
  }
  std::shared_ptr<FieldDropManager> drops = std::make_shared<FieldDropManager>();
  GoCharacterHero& hero = Object::Create("Hero").Add<GoCharacterHero>();
  std::string heard;
};

TEST_F(DropsTest, ArePickedUpOnce) {
  auto *soul = drops->DropSoul({}), *heal = drops->DropHeal({1, 0, 0});
  EXPECT_EQ(drops->GetClosestFieldDrop({}, E_FieldDropType::Heal), heal);
  EXPECT_EQ(drops->GetClosestFieldDrop({}, E_FieldDropType::Gold), nullptr);
  soul->OnGet.Publish(hero);
  // The drop has been taken already, so this second pick-up must neither be heard nor lower the
  // count again.
  soul->OnGet.Publish(hero);
  EXPECT_EQ(drops->FieldDropCount(), 1);
  // The same object lies somewhere else now.
  EXPECT_EQ(drops->DropSoul({}), soul);
  // The object is in use again and can be picked up once more; what marked it as taken may not
  // stick to it. "all" comes with the last drop, the heal.
  soul->OnGet.Publish(hero);
  heal->OnGet.Publish(hero);
  EXPECT_EQ(heard, "soul soul heal all");
}

TEST_F(DropsTest, OfAnEventAreTheEventsOwn) {
  // The second argument marks a drop of an event. It is left out of the count and taking it is not
  // announced.
  drops->DropSoul({}, true)->OnGet.Publish(hero);
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(drops->IsExistFieldDrop());
}

TEST_F(DropsTest, NoneStaysBehindWhenTheRunEnds) {
  // These pointers test as false once their objects are destroyed, which the frame below brings
  // about.
  Ptr soul = drops->DropSoul({}), chests = drops->DropSoul({}, true);
  BattleAssetManager::Instance().Clear();
  Loop::Frame();
  EXPECT_FALSE(soul);
  EXPECT_FALSE(chests);
}

TEST_F(DropsTest, SomeEnemiesCollectThem) {
  rows.Add<EnemySpecialSkillMaster>({.Key = "Greed", .SkillType = "CollectFieldDrop", .TargetId = "Heal"});
  auto row = EnemyRow("Thief");
  row.SpecialSkill1 = "Greed";
  rows.Add<EnemyMaster>(row);
  auto& thief = Object::Create("Thief").Add<GoCharacterEnemy>();
  thief.Data = EnemyData("Thief");
  auto *soul = drops->DropSoul({}), *heal = drops->DropHeal({});
  // The thief's skill names Heal, so the soul stays where it is. The heal vanishes from the count,
  // but OnGetHeal is kept for the hero and stays silent.
  soul->OnGet.Publish(thief);
  EXPECT_EQ(drops->FieldDropCount(), 2);
  heal->OnGet.Publish(thief);
  EXPECT_EQ(drops->FieldDropCount(), 1);
  EXPECT_EQ(heard, "");
  drops->TryDropHeal({});
  EXPECT_EQ(drops->FieldDropCount(), 2);
}

}  // namespace
}  // namespace Korvane
