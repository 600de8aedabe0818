/*
 * Builds small rooms from grids of numbers and checks what a stage makes of them: where things
 * stand, when the gate opens, how waves come and what a room remembers. A test adds its rooms as
 * rows first, then enters one by number and lets the loop run so that waits and physics go on. The
 * stream tests begin with a hero in the middle of a jump over water and a partner ready to take
 * over. What a room remembers lies in the battle's map and not in the stage manager, so it
 * outlasts a stage that is replaced.
 */
#include "stage_test.h"

#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_gimmick_boxes.h"
#include "battle/gimmicks/go_portal.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/map_data.h"
#include "battle/stage/stage_penalty_manager.h"
#include "engine/navigation/navigation_grid.h"
#include "master/run_masters.h"

namespace Korvane {
namespace {

// A room of five by seven cells: three blocks in a row, two places for monsters, a pool and a crate.
constexpr const char* smallRoom = R"(1,1,1,1,1
1,101,1,102,1
1,20,20,20,1
1,1,1,1,1
1,1,10,1,1
1,301,1,1,1
1,1,1,1,1
)";

class RoomTest : public StageTest {
 protected:
  RoomTest() {
    auto grid = std::make_shared<TextAsset>();
    grid->Bytes = smallRoom;
    assets.Add("Tile/Small", grid);
  }
  // Two slimes, and one more when one of them is gone.
  void AddRoomWithWaves() {
    // The condition already holds when exactly one enemy is left: with two slimes on the field
    // nothing comes, with one the third joins it. It does so once, hence three enemies in total.
    rows.Add<BattleExtraWaveMaster>({.id = 1,
                                     .Key = "More",
                                     .Index = 1,
                                     .ConditionType = "CountUnder",
                                     .ConditionValue = 1,
                                     .RepeatCount = 1,
                                     .Monster1 = "Slime"});
    AddRoom({.StagePrefab = "Small", .ExtraWaveKey = "More", .Monster1 = "Slime", .Monster2 = "Slime"});
  }
  // Rounds to hundredths, as places computed in floats are seldom exact. Adding 0.0f turns a
  // negative zero, which -0.004 would give, into a plain one.
  static glm::vec3 Rounded(glm::vec3 place) { return glm::round(place * 100.0f) * 0.01f + 0.0f; }
  std::vector<Ptr<GoCharacterEnemy>> Enemies() const { return battle->EnemyManager->FieldEnemies(); }
};

TEST_F(RoomTest, StandsWhereItsGridSays) {
  AddRoom({.StagePrefab = "Small"});
  Enter(0, E_RoomStartPosition::Center);
  auto& ground = Ground();
  EXPECT_EQ(ground.WorldMin, glm::vec3(-2.5f, 0, -7));
  EXPECT_EQ(ground.WorldMax, glm::vec3(2.5f, 0, 0));
  ASSERT_EQ(ground.MonsterPositions.size(), 2);
  // Cells are one unit wide, x is centred on 0 and z runs down from 0. 101 is in the second row
  // and second column, so x is -2.5 + 1.5 = -1 and z is -1.5.
  EXPECT_EQ(Rounded(ground.MonsterPositions.at(1)), glm::vec3(-1, 0, -1.5f));
  EXPECT_EQ(Rounded(ground.MonsterPositions.at(2)), glm::vec3(1, 0, -1.5f));
  // Neither on the blocks and the crate nor in the pool.
  EXPECT_EQ(ground.WalkableTilePositions.size(), 35 - 3 - 1 - 1);

  // Each way in starts one and a half cells inside its border, halfway along it: from Left x is
  // -2.5 + 1.5 = -1 and z is -7 / 2 = -3.5.
  struct {
    E_RoomStartPosition from;
    glm::vec3 place;
  } ways[] = {{E_RoomStartPosition::Up, {0, 0, -1.5f}},
              {E_RoomStartPosition::Down, {0, 0, -5.5f}},
              {E_RoomStartPosition::Left, {-1, 0, -3.5f}},
              {E_RoomStartPosition::Right, {1, 0, -3.5f}}};
  for (auto& way : ways)
    EXPECT_EQ(Rounded(ground.GetStartPosition(way.from)), way.place) << EnumName(way.from);
}

TEST_F(RoomTest, OpensItsGateOnceEveryKeyAllows) {
  for (int i = 0; i < 2; ++i) AddRoom({.StagePrefab = "Small"});
  Enter(0);
  auto& ground = Ground();
  ASSERT_EQ(ground.Doors.size(), 1);
  auto& door = *ground.Doors[0];
  std::vector<E_Direction4> exits;
  battle->Stage->OnEnterExit.Subscribe([&](E_Direction4 side) { exits.push_back(side); });
  auto& hero = AddBox(Layer::Player, door.Host().Position(), {0.5f, 1, 0.5f});
  hero.SetTag(Tag::Player);
  hero.Add<RigidBody>().isKinematic = true;

  // Each key is a lock of its own, and the gate opens when none is left closed. Opening "fight"
  // alone must change nothing while "plates" still holds.
  ground.SetCustomGateOpen("plates", false);
  ground.SetCustomGateOpen("fight", false);
  ground.GateOpen("fight");
  Loop::Run(1);
  EXPECT_FALSE(door.IsOpen());
  EXPECT_TRUE(exits.empty());
  ground.GateOpen("plates");
  Loop::Run(1);
  EXPECT_TRUE(door.IsOpen());
  ASSERT_FALSE(exits.empty());
  EXPECT_EQ(exits[0], E_Direction4::Up);
}

TEST_F(RoomTest, SendsItsWavesAndIsCompleteOnce) {
  AddRoomWithWaves();
  AddRoom({.StagePrefab = "Small"});
  Enter(0);
  auto& stage = *battle->Stage;
  int completed = 0;
  stage.OnStageComplete().Subscribe([&](E_RoomType type) {
    ++completed;
    EXPECT_EQ(type, E_RoomType::Battle);
  });
  EXPECT_EQ(stage.GetTotalEnemyCount(), 3);
  ASSERT_EQ(Enemies().size(), 2);
  stage.Start();
  Loop::Run(3);
  EXPECT_EQ(Enemies().size(), 2);

  battle->EnemyManager->ForceRemove(*Enemies()[0], false);
  Loop::Run(4);
  EXPECT_EQ(Enemies().size(), 2);
  // The slime of the wave counts like the first two, so the fight goes on until the loop below has
  // removed it too. The loop asks for the list anew on each turn, since every removal changes it.
  EXPECT_FALSE(stage.IsBattleComplete());
  while (!Enemies().empty()) battle->EnemyManager->ForceRemove(*Enemies()[0], false);
  Loop::Run(1);
  EXPECT_TRUE(stage.IsBattleComplete());
  EXPECT_EQ(completed, 1);
}

// A pad throws the hero over a stream, from which nobody gets out; he is just in the middle of it.
class StreamTest : public RoomTest {
 protected:
  StreamTest() {
    auto grid = std::make_shared<TextAsset>();
    const std::string ground = "1,1,1,1,1,1,1,1,1\n", water = "10,10,10,10,10,10,10,10,10\n";
    // Water fills the third and fourth row, from z -2 to -4, over the whole width. There is no way
    // round it, and z -3 is as far from one shore as from the other.
    grid->Bytes = ground + ground + water + water + ground + ground + ground;
    assets.Add("Tile/Stream", grid);
    AddRoom({.StagePrefab = "Stream"});
    Enter(0);
    auto other = *RevenantMaster::Get(HeroId);
    other.id = 77;
    rows.Add(other);
    hero = AddHero({0, 0, -6});
    partner = AddHero({1, 0, -6}, other.id);
    hero->JumpAsync({0, 0, -1}, 1, true, -20, true).Forget();
    Loop::Run(0.6);
  }
  // The height has to be exactly 0 and the cell below walkable. Whoever has merely dropped into
  // the water passes the first check only.
  static bool IsAshore(const GoCharacterHero& who) {
    return who.Position().y == 0 && NavigationGrid::Find("Default")->CellAt(who.Position())->walkable;
  }
  Ptr<GoCharacterHero> hero, partner;
};

TEST_F(StreamTest, WhoIsTaggedInComesAshore) {
  // Columns are centred on whole numbers, so 0.0 is the middle of one and 0.5 the border between
  // two. The swap back at the end makes the hero the active one again for the next place.
  for (float x : {-0.7f, -0.25f, 0.0f, 0.5f}) {
    hero->Host().SetPosition({x, 1, -3});
    ASSERT_EQ(battle->PlayerManager->SwapCharacterAsync().Get(), partner);
    Loop::Frame();
    Loop::Frame();
    EXPECT_TRUE(IsAshore(*partner)) << x;
    ASSERT_EQ(battle->PlayerManager->SwapCharacterAsync().Get(), hero);
  }
}

TEST_F(StreamTest, WhoTakesOverFromAHeroWhoDiedInTheAirHasTheRoomCleared) {
  battle->UI = Instantiate(*LoadTemplate("Prefabs/UI/BattleUI")).Get<BattleUI>();
  battle->PetManager = std::make_shared<PetManager>(nullptr);
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  battle->FieldDrop = std::make_shared<FieldDropManager>();
  // No server is asked in this mode.
  const_cast<WorldMaster&>(*WorldMaster::GetOrDefault(World)).WorldType = "BattleExperience";
  AddRoom({.StagePrefab = "Stream"});
  // The constructor has opened a world already, and Enter opens none while there is one. Opening
  // again takes in the changed row and the second room. The room is then only chosen, not built,
  // so the hero stays where he is.
  Open();
  battle->DataMap->CurrentRoom = battle->DataMap->Rooms().at(0);
  bool isCleared = false;
  battle->OnBattleClear.Subscribe([&] { isCleared = true; });
  hero->Status()->InstantKill();
  CompleteRoom();
  EXPECT_FALSE(isCleared) << "until a hero stands";
  battle->SwapCharacterAsync(true).Forget();
  Loop::Run(0.1);
  partner->IsTagSkillEnd = true;
  Loop::Run(0.2);
  EXPECT_TRUE(isCleared);
}

// The timeline of a tag shows the one hero and hides the other, but the content may lack it, or its signals.
TEST_F(StreamTest, ATagNeedsNoTimeline) {
  battle->UI = Instantiate(*LoadTemplate("Prefabs/UI/BattleUI")).Get<BattleUI>();
  battle->PetManager = std::make_shared<PetManager>(nullptr);
  battle->AutoBattleMgr = std::make_shared<AutoBattleManager>();
  partner->SetInvisible();
  int ends = 0;
  partner->OnTagSkillEnd.Subscribe([&] { ++ends; });
  battle->SwapCharacterAsync(true).Forget();
  Loop::Run(1);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(partner->IsActive());
  EXPECT_TRUE(hero->IsTaggedOut);

  battle->PlayerManager->SwapCharacterAsync().Get();
  battle->StartTagSkill();  // by its only signal
  EXPECT_TRUE(hero->IsActive());
  EXPECT_TRUE(partner->IsActive()) << "until the timeline hides him, or ends";
}

TEST_F(StreamTest, WhoDiesInTheAirGoesThroughNoDoorOrPortal) {
  battle->UI = Instantiate(*LoadTemplate("Prefabs/UI/BattleUI")).Get<BattleUI>();
  battle->Controller = std::make_shared<Stick>();
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  AddRoom({.StagePrefab = "Stream"});
  Open();
  battle->DataMap->CurrentRoom = battle->DataMap->Rooms().at(0);
  WatchRunEffects();
  hero->Status()->InstantKill();
  battle->Stage->OnEnterExit.Publish(E_Direction4::Up);
  EXPECT_FALSE(battle->IsInTransition);
  OpenPortal();
  Object::FindAll<GoPortal>().at(0)->OnEnter.Publish({});
  EXPECT_FALSE(battle->IsInTransition);
}

TEST_F(StreamTest, WhoIsFrozenFallsAshore) {
  // There is water below him, so falling straight down would not pass the walkable check; he has
  // to be brought to a shore as well.
  hero->SetFreeze(true, false);
  Loop::Run(0.2);
  EXPECT_TRUE(IsAshore(*hero));
}

TEST_F(RoomTest, IsForgottenWhenItIsLeftBeforeItsLastWave) {
  AddRoomWithWaves();
  Enter(0);
  battle->Stage->Start();
  Loop::Run(3);
  // A weak pointer watches the room without holding it. A wave is still being waited for, and if
  // that wait owned the room, it would outlive the resets below.
  std::weak_ptr<DataStageRoomBase> room = battle->DataMap->CurrentRoom;
  battle->Stage = nullptr;
  battle->DataMap = nullptr;
  battle->DataWorld = nullptr;
  Loop::Run(1);
  EXPECT_TRUE(room.expired());
}

TEST_F(RoomTest, IsAsItWasLeft) {
  AddRoom({.StagePrefab = "Small"});
  AddRoom({.StagePrefab = "Small"});
  Enter(0);
  ASSERT_EQ(Ground().Gimmicks().size(), 1);
  auto& box = *Ground().Gimmicks()[0];
  std::const_pointer_cast<GimmickStateRawData>(box.GetRawData())->IsVisible = false;
  box.Host().Destroy();
  battle->DataMap->CurrentRoom->Enter();
  battle->Stage->Start();
  Loop::Run(0.5f);
  EXPECT_TRUE(battle->DataMap->CurrentRoom->IsComplete);

  // A new stage manager knows nothing of the first visit. The world is still open, so Enter hands
  // it the same room data. From that come the missing crate, the open door and the won fight, with
  // no second report of completion.
  battle->Stage = std::make_shared<StageManager>(nullptr, battle->EnemyManager);
  int completed = 0;
  Enter(0);
  battle->Stage->OnStageComplete().Subscribe([&] { ++completed; });
  battle->Stage->Start();
  Loop::Run(0.5f);
  EXPECT_TRUE(Ground().Gimmicks().empty());
  EXPECT_TRUE(battle->Stage->IsBattleComplete());
  EXPECT_TRUE(Ground().Doors.at(0)->IsOpen());
  EXPECT_EQ(completed, 0);
}

TEST_F(RoomTest, WhoIsTaggedInOnAPortalGoesOnIntoIt) {
  AddRoom({.StagePrefab = "Small"});
  Enter(0);
  battle->Stage->Start();
  battle->AutoBattleMgr = std::make_shared<AutoBattleManager>();
  auto& hero = AddHero({0, 0, -5});
  int controls = 0;
  hero.OnControlOn.Subscribe([&] { ++controls; });
  battle->StartTagSkill();
  EXPECT_EQ(controls, 1);
  // The first tag has handed over control. Under this protection the second must not do so again,
  // so the count stays at 1.
  hero.ProtectUntilNextRoom();
  battle->StartTagSkill();
  EXPECT_EQ(controls, 1);
}

// The game was closed between the clear and the way on. What the room counts for is counted now, and once.
TEST_F(RoomTest, CountsWhenTheRunIsTakenUpAfterTheFight) {
  AddRoom({.StagePrefab = "Small"});
  AddRoom({.StagePrefab = "Small"});
  AddHero({0, 0, 0});
  auto& run = *battle->SceneParam();
  run.IsRoomFought = true;
  std::string counted;
  battle->OnNoDamageClear.Subscribe([&] { counted += "unhurt "; });
  battle->OnDamageClear.Subscribe([&] { counted += "hurt "; });
  for (int hits : {0, 2}) {
    run.IsClearUncounted = true;
    run.RoomDamageCount = hits;
    Enter(0);
    battle->DataMap->CurrentRoom->Enter();
    // The last steps run twice for each entry, and the second time must add nothing; otherwise the
    // text would begin with two "unhurt".
    for (int i = 0; i < 2; ++i) {
      battle->LastProcessAsync().Forget();
      Loop::Run(0.1);
    }
  }
  EXPECT_EQ(counted, "unhurt hurt ");
}

TEST(RoomNodeTest, CountsItsRowsDownwards) {
  RoomNode node{.GridPosition = {2, 3}};
  std::vector<RoomNode> nodes{
      node, {.RoomId = 7, .GridPosition = {3, 4}}, {.RoomId = 8, .GridPosition = {3, 4}}};
  // On the map y grows downwards, so Up leads from 3 to 2. The position in the game turns the
  // sign, and 3 becomes -3.
  EXPECT_EQ(node.GetNeighborPosition(E_Direction8::Up), glm::ivec2(2, 2));
  EXPECT_EQ(node.GetNeighborRoom(nodes, E_Direction8::RightDown)->RoomId, 7);
  EXPECT_EQ(node.GetNeighborRoom(nodes, E_Direction8::Left), nullptr);
  EXPECT_EQ(node.GridPositionForInGame(), glm::ivec2(2, -3));
}

}  // namespace
}  // namespace Korvane
