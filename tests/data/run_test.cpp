/*
 * Checks a whole run: how a world lays out maps and rooms from the tables and a seed, how battles,
 * invasions and towers work out levels, souls and points, and how penalties, bonuses and stars
 * follow the player's progress. A world draws from the global random generator, so that is seeded
 * before the world is built. The world then has one current map and the map one current room, and
 * stars are judged by that position. Towards the end, state is saved and loaded into objects that
 * began differently. The fixture's ids and levels are built into many expected numbers.
 */
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_event.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_stage_room_relic.h"
#include "data/run/data_stage_room_tutorial.h"
#include "data/run/data_world.h"
#include "data/run/world_clear_mission.h"
#include "engine_test.h"
#include "master/config_masters.h"
#include "master/reward_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

using testing::AnyOf;
using testing::ElementsAre;
using testing::SizeIs;

// A main-floor world of two maps. Map 1: a battle, one of two battles, relics, an event, a boss. Map 2: one
// of the two battles that map 1 had, and the last boss.
class RunTest : public EngineTest {
 protected:
  RunTest() {
    _rows.Add<WorldMaster>({.World = 1,
                            .WorldType = "Gloomrift",
                            .BackgroundKey = "Forest",
                            .StartSoul = 30,
                            .DisplayItemIds = 5,
                            .ClearMissionGroup = 9});
    _rows.Add<StageBattleBackgroundMaster>({.Key = "Forest", .AssetName = "Forest"});
    // Level 1 gives 10 hit points and level 4 gives 40; a tower test below counts on it.
    _rows.Add<EnemyMaster>({.Key = "Bat", .Grade = "Normal", .HpMin = 10, .HpMax = 1000});
    _rows.Add<EnemyMaster>({.Key = "Dragon", .Grade = "Boss"});

    AddRoom(1, 1, 101, "Battle", "Bat");
    AddRoom(1, 2, 102, "Battle", "Bat");
    AddRoom(1, 2, 103, "Battle", "Bat");
    AddRoom(1, 3, 104, "Relic");
    AddRoom(1, 4, 105, "Special");
    AddRoom(1, 5, 106, "Boss", "Dragon");
    // Rooms 102 and 103 already have their room rows, so map 2 adds just the stage rows that place
    // them again.
    AddStage(2, 1, 102, "Battle");
    AddStage(2, 1, 103, "Battle");
    AddRoom(2, 2, 107, "Boss", "Dragon");

    _rows.Add<SelectSkillRelicRoomMaster>({.Id = 1, .RoomId = 104, .SkillGroupID = 40});
    _rows.Add<SelectSkillConditionMaster>({.SkillGroupID = 40, .Count = 3, .SelectLimit = 1});
    for (int i = 1; i <= 5; ++i) {
      _rows.Add<HeroSkillMaster>(
          {.id = i, .HeroSkillId = fmt::format("Relic{}", i), .SkillType = "Missile", .MaxLevel = 3});
      _rows.Add<BattleSkillDropRuleMaster>({.Id = i, .SkillGroupID = 40, .HeroSkill = i, .rate = 10});
    }
    _rows.Add<SpecialRoomConfigMaster>({.Id = 1, .RoomId = 105, .SpecialType = "Pome", .Rate = 70});
    _rows.Add<SpecialRoomConfigMaster>({.Id = 2, .RoomId = 105, .SpecialType = "DeathCall", .Rate = 30});
    // Leads from boss room 106 to death call 7, the row after it; the room's DeathcallEventMaster
    // is found this way.
    _rows.Add<BossRoomAfterEventMaster>({.id = 1, .Roomid = 106, .BossEventId = 7});
    _rows.Add<DeathCallMaster>({.Id = 7});
    _rows.Add<GlobalConfigMaster>({.Key = "SkillPriceByGrade",
                                   .ValueString = R"([{"Grade":"1","Price":100},{"Grade":"2","Price":5}])"});
  }

  void AddStage(int stage, int sequence, int room, const char* type, const char* world = "Gloomrift",
                int worldId = 1) {
    // Level is ten times the stage, so battles on map 1 are fought at level 10 and on map 2 at 20.
    _rows.Add<StageMaster>({.Id = ++_lastId,
                            .StageId = stage,
                            .WorldId = worldId,
                            .WorldType = world,
                            .RoomId = room,
                            .Sequence = sequence,
                            .RoomType = type,
                            .Level = 10 * stage});
  }
  void AddRoom(int stage, int sequence, int room, const char* type, const char* monster = "") {
    AddStage(stage, sequence, room, type);
    // Leaves a gap at Monster2, so enemies stand at places 0 and 2. A room without a monster gets
    // a SoulMax of 0.
    _rows.Add<GloomriftRoomMaster>({.Id = room,
                                    .RoomId = room,
                                    .RoomType = type,
                                    .SoulMin = 10,
                                    .SoulMax = *monster ? 20 : 0,
                                    .ClearCondition = "Default",
                                    .Monster1 = monster,
                                    .Monster3 = monster});
  }
  // World 2, of three battles.
  void AddTower(DurirudeMaster tower) {
    _rows.Add<WorldMaster>({.World = 2, .WorldType = "Durirude", .BackgroundKey = "Forest"});
    _rows.Add<DurirudeMaster>(tower);
    // Rooms 201 to 203, all in stage 1, so the drift of the tower's levels begins at 10.
    for (int i = 1; i <= 3; ++i) {
      AddStage(1, i, 200 + i, "Battle", "Durirude", 2);
      _rows.Add<DurirudeRoomMaster>({.Id = i, .RoomId = 200 + i, .RoomType = "Battle", .Monster1 = "Bat"});
    }
  }
  // A room without a place in the world above, of a tower or Storehouse.
  template <class T>
  Shared<DataStageRoomBattle> Battle(const char* worldType, T room) {
    // Ids of 900 stay clear of the fixture's own, and world 900 holds just this row, by which it
    // is found again.
    room.Id = room.RoomId = 900;
    room.RoomType = "Battle";
    if constexpr (requires { room.ClearCondition; }) room.ClearCondition = "Default";
    _rows.Add<T>(room);
    AddStage(1, 1, 900, "Battle", worldType, 900);
    return std::make_shared<DataStageRoomBattle>(StageMaster::First<&StageMaster::WorldId>(900));
  }

  Shared<DataWorld> LayOut(unsigned seed) {
    // Comes before the world exists, so that whatever building or initializing it draws follows
    // from the seed. Two calls with one seed must give equal worlds.
    Random::Seed(seed);
    auto world = std::make_shared<DataWorld>(1);
    world->InitializeAsync().Get();
    return world;
  }

  MasterRows _rows;
  int _lastId = 0;
};

std::vector<int> RoomIds(const DataStageMap& map) {
  std::vector<int> ids;
  for (auto& room : map.Rooms()) ids.push_back(room->RoomId());
  return ids;
}

// What a player would see of the run: rooms, souls, events and offers.
std::string Describe(DataWorld& world) {
  std::string text;
  // Walks the world to its last map, so a world can be described in full just once. The first map
  // is read before NextMap is called, which returns false when none is left.
  do {
    for (auto& room : world.CurrentMap->Rooms()) {
      text += fmt::format("{}:", room->RoomId());
      if (auto battle = std::dynamic_pointer_cast<DataStageRoomBattle>(room))
        text += std::to_string(battle->Soul());
      if (auto event = std::dynamic_pointer_cast<DataStageRoomEvent>(room))
        text += event->EventMaster->SpecialType;
      if (auto relics = std::dynamic_pointer_cast<DataStageRoomRelic>(room))
        for (auto& relic : relics->Pick({}, {}, relics->SelectSkillCount()))
          text += relic->Master->HeroSkillId;
      text += ' ';
    }
  } while (world.NextMap());
  return text;
}

TEST_F(RunTest, TheSameSeedGivesTheSameRun) {
  std::set<std::string> runs;
  for (unsigned seed = 1; seed <= 20; ++seed) {
    auto run = Describe(*LayOut(seed));
    EXPECT_EQ(run, Describe(*LayOut(seed)));
    runs.insert(run);
  }
  EXPECT_GT(runs.size(), 10u) << "other seeds give other runs";
}

TEST_F(RunTest, LaysOutARunByTheRules) {
  for (unsigned seed = 1; seed <= 8; ++seed) {
    auto world = LayOut(seed);
    ASSERT_EQ(2, world->StageMapCount());
    auto& first = *world->CurrentMap;
    EXPECT_THAT(RoomIds(first), ElementsAre(101, AnyOf(102, 103), 104, 105, 106));
    EXPECT_EQ(first.StartRoom(), first.CurrentRoom);
    EXPECT_TRUE(first.StartRoom()->IsStartRoom);
    EXPECT_TRUE(first.EndRoom()->IsEndRoom);
    EXPECT_TRUE(first.EndRoom()->IsBossRoom());
    auto boss = std::dynamic_pointer_cast<DataStageRoomBattle>(first.EndRoom());
    EXPECT_EQ(7, boss->DeathcallEventMaster->Id);
    EXPECT_EQ(10, boss->MonsterLevel);
    EXPECT_EQ(7, world->GetTotalRoomCount());

    int picked = RoomIds(first)[1];
    EXPECT_FALSE(world->IsLastMap());
    ASSERT_TRUE(world->NextMap());
    // 102 + 103 = 205, so the difference is the room that map 1 passed over.
    EXPECT_THAT(RoomIds(*world->CurrentMap), ElementsAre(205 - picked, 107)) << "the one not seen yet";
    EXPECT_EQ(5, world->GetPreviousStagesRoomCount());
    // A failed step changes nothing: the map index stays 1.
    EXPECT_FALSE(world->NextMap());
    EXPECT_TRUE(world->IsLastMap()) << "still";
    EXPECT_EQ(1, world->CurrentMapIndex);
  }
}

TEST_F(RunTest, RoomsOpenOntoTheirNeighbors) {
  auto world = LayOut(1);
  auto& rooms = world->CurrentMap->Rooms();
  // Up leads to the next room in the sequence and down to the previous one; there are no ways to
  // the sides.
  EXPECT_THAT(rooms[1]->GetNeighborRooms(E_Direction4::Up), ElementsAre(rooms[2]));
  EXPECT_THAT(rooms[1]->GetNeighborRooms(E_Direction4::Down), ElementsAre(rooms[0]));
  EXPECT_THAT(rooms[1]->GetNeighborRooms(E_Direction4::Left), SizeIs(0));
  EXPECT_EQ("StageAssets/Forest/TopWithDoor", rooms[0]->GetStageAssetPath(E_Direction4::Up));
  EXPECT_EQ("StageAssets/Forest/Bottom", rooms[0]->GetStageAssetPath(E_Direction4::Down));
  EXPECT_EQ("StageAssets/Forest/SideLeft", rooms[0]->GetStageAssetPath(E_Direction4::Left));
}

TEST_F(RunTest, TheServerNamesTheRoom) {
  auto world = LayOut(1);
  auto& map = *world->CurrentMap;
  int other = 205 - RoomIds(map)[1];
  auto replaced = map.Rooms()[1];
  // UpdateRoom counts the sequence from 1, the list counts from 0: sequence 2 is Rooms()[1]. The
  // named room also becomes the current one.
  map.UpdateRoom(2, other);
  EXPECT_THAT(RoomIds(map), ElementsAre(101, other, 104, 105, 106));
  EXPECT_EQ(1, map.CurrentRoomIndex());
  EXPECT_EQ(10, map.Master()->Level) << "of this map, though the next one has the room too";
  // The neighbors must be linked to the new object, not to the room it replaced.
  EXPECT_THAT(map.Rooms()[0]->GetNeighborRooms(E_Direction4::Up), ElementsAre(map.CurrentRoom));
  // Changes made through CurrentRoom have to show in the list, so both must hold the same object.
  std::dynamic_pointer_cast<DataStageRoomBattle>(map.CurrentRoom)->SetSoul(77);
  EXPECT_EQ(77, std::dynamic_pointer_cast<DataStageRoomBattle>(map.Rooms()[1])->Soul());

  auto before = map.Rooms();
  EXPECT_THROW(map.UpdateRoom(3, 999), MissingObject);
  EXPECT_EQ(before, map.Rooms());

  // The row comes after the map was laid out, so the map grows from five rooms to six and its end
  // moves from room 106 to 108.
  AddRoom(1, 6, 108, "Boss", "Dragon");
  map.UpdateRoom(6, 108);
  EXPECT_THAT(map.Rooms(), SizeIs(6));
  EXPECT_FALSE(map.Rooms()[4]->IsEndRoom) << "or its doors would stay shut";
  EXPECT_TRUE(map.CurrentRoom->IsEndRoom);
}

TEST_F(RunTest, WhoWaitsInARoomStaysWhenTheServerNamesIt) {
  auto eventOf = [](const DataStageMap& map) {
    return std::dynamic_pointer_cast<DataStageRoomEvent>(map.Rooms()[3])->EventMaster->Id;
  };
  // A new draw would give the same event by chance in 0.7 * 0.7 + 0.3 * 0.3 = 58 % of cases; ten
  // seeds make it unlikely that such luck holds.
  for (unsigned seed = 1; seed <= 10; ++seed) {
    auto world = LayOut(seed);
    auto& map = *world->CurrentMap;
    int shown = eventOf(map);
    map.UpdateRoom(4, 105);
    EXPECT_EQ(shown, eventOf(map)) << "seed " << seed;
  }
}

TEST_F(RunTest, ARelicRoomWithoutAnOfferIsLeftOut) {
  AddRoom(1, 6, 109, "Relic");
  auto world = LayOut(1);
  EXPECT_THAT(RoomIds(*world->CurrentMap), SizeIs(5));
  EXPECT_TRUE(Logged("SelectSkillRelicRoomMaster Room ID not found : 109"));
  // Laying out skips such a room, but when it is named outright there is nothing to put in its
  // place.
  EXPECT_THROW(world->CurrentMap->UpdateRoom(6, 109), MissingObject);
}

TEST_F(RunTest, RoomsRememberTheirGimmicks) {
  auto room = LayOut(1)->CurrentMap->CurrentRoom;
  auto box = std::make_shared<GimmickStateRawData>(GimmickStateRawData{.Position = {3, 4, 0}});
  EXPECT_TRUE(room->IsCreateGimmick({3, 4, 0}));
  // The room keeps the pointer, not a copy, so the change to the box below is seen without saving
  // again.
  room->SaveGimmickState({box});
  EXPECT_TRUE(room->IsCreateGimmick({3, 4, 0}));
  box->IsVisible = false;  // broken after the room was cleared
  EXPECT_FALSE(room->IsCreateGimmick({3, 4, 0}));
  EXPECT_TRUE(room->IsCreateGimmick({3, 4, 1}));
}

TEST_F(RunTest, TowerLevelsDriftFromBattleToBattle) {
  // The three chances add up to 100, and TowerLevelReduce_2 has none, so -3 must not turn up among
  // the drifts.
  AddTower({.Id = 2,
            .BehitReducePoint = 50,
            .TowerLevelUp_1 = 2,
            .TowerLevelUpProb_1 = 50,
            .TowerLevelUp_2 = 1,
            .TowerLevelUpProb_2 = 30,
            .TowerLevelReduce_1 = 1,
            .TowerLevelReduceProb_1 = 20,
            .TowerLevelReduce_2 = 3});
  std::set<int> drifts;
  for (int run = 0; run < 50; ++run) {
    DataStageMap map(2, 0, std::make_shared<std::vector<int>>());
    int level = 10;
    for (auto& room : map.Rooms()) {
      auto& battle = dynamic_cast<DataStageRoomBattle&>(*room);
      EXPECT_EQ(battle.MonsterLevel, EnemiesOf(battle.Waves)[0]->Level);
      drifts.insert(battle.MonsterLevel - level);
      level = battle.MonsterLevel;
    }
    EXPECT_EQ(50, map.PerHitPenaltyPoint());
  }
  // 50 runs of three rooms make 150 draws, so each of the three drifts is all but sure to appear.
  EXPECT_THAT(drifts, ElementsAre(-1, 1, 2));
}

// Who has no hit points can't be killed either, and would hold the room for ever.
TEST_F(RunTest, TowerLevelsDriftNoLowerThanTheFirst) {
  // The one drift with a chance is taken each time: 10 - 6 = 4, then 4 - 6 is held at 1, and so is
  // the third. Levels 4, 1 and 1 have 40, 10 and 10 hit points.
  AddTower({.Id = 2, .TowerLevelReduce_1 = 6, .TowerLevelReduceProb_1 = 1});
  DataStageMap map(2, 0, std::make_shared<std::vector<int>>());
  std::vector<int> hitPoints;
  for (auto& room : map.Rooms())
    hitPoints.push_back(EnemiesOf(dynamic_cast<DataStageRoomBattle&>(*room).Waves)[0]->Hp());
  EXPECT_THAT(hitPoints, ElementsAre(40, 10, 10));
}

TEST_F(RunTest, WavesHandOutTheirEnemiesInBatches) {
  // Monster columns count from 1, places from 0: the enemies stand at 0, 1, 3, 18 and 19. Monster5
  // is unknown and leaves place 4 empty.
  _rows.Add<BattleExtraWaveMaster>({.id = 1,
                                    .Key = "More",
                                    .Index = 8,
                                    .ConditionType = "CountUnder",
                                    .ConditionValue = 2,
                                    .LimitSpawn = 3,
                                    .ReinforceTargets = "2, 5",
                                    .Monster1 = "Bat",
                                    .Monster2 = "Bat",
                                    .Monster4 = "Bat",
                                    .Monster5 = "Nobody",
                                    .Monster19 = "Bat",
                                    .Monster20 = "Dragon"});
  _rows.Add<BattleExtraWaveMaster>({.id = 2, .Key = "More", .ConditionType = "Sometime", .RepeatCount = 150});
  auto room =
      Battle("Gloomrift", GloomriftRoomMaster{.ExtraWaveKey = "More", .Monster1 = "Bat", .Monster3 = "Bat"});
  EXPECT_TRUE(Logged("Monster ID not found : Nobody"));
  EXPECT_TRUE(Logged("Invalid condition type More"));
  // The room's own monsters make the first wave, and each of the two rows adds one.
  ASSERT_THAT(room->Waves, SizeIs(3));

  auto places = [](WaveEntity& wave) {
    std::vector<int> places;
    for (auto& [place, enemy] : wave.GetSpawnTable()) places.push_back(place);
    return places;
  };
  auto& first = *room->Waves[0];
  EXPECT_THAT(places(first), ElementsAre(0, 2));
  EXPECT_EQ(3, first.Enemies[2]->IndexForBattle);
  // The room's own wave comes out in a single batch, so it is done at once.
  EXPECT_TRUE(first.IsDone);

  auto& second = *room->Waves[1];
  EXPECT_EQ(1, second.Index);
  EXPECT_EQ(E_ExtraWaveConditionType::CountUnder, second.ConditionType);
  EXPECT_THAT(second.ReinforceTargetIndexes, ElementsAre(1, 4));
  EXPECT_EQ(15, second.GetSoulDropCount());
  // LimitSpawn lets three out at a time, in order of place.
  EXPECT_THAT(places(second), ElementsAre(0, 1, 3));
  EXPECT_FALSE(second.IsDone);
  // Two are left, so the batch of three is filled up from the start again, with place 0; after
  // that the wave is done.
  EXPECT_THAT(places(second), ElementsAre(18, 19, 0));
  EXPECT_TRUE(second.IsDone);

  EXPECT_TRUE(room->Waves[2]->IsInfiniteWave());
  EXPECT_THAT(places(*room->Waves[2]), SizeIs(0));
  EXPECT_TRUE(room->Waves[2]->IsDone) << "nobody would ever come";
  EXPECT_TRUE(room->IsBossRoom()) << "by the last wave, whatever its type";
}

TEST_F(RunTest, BattleRoomsSpreadSoulsAndDrops) {
  auto room = Battle("Gloomrift",
                     GloomriftRoomMaster{.SoulMin = 10, .SoulMax = 11, .Monster1 = "Bat", .Monster2 = "Bat"});
  // With bounds of 10 and 11 the result is 10 each time, as the upper one is excluded.
  EXPECT_EQ(10, room->Soul());
  room->SetSoul(7);
  room->SetSoulPenaltyRate(0.5f);
  EXPECT_EQ(4, room->Soul());

  auto drops = [&] { return EnemiesOf(room->Waves)[0]->DropCount; };
  room->AdjustEnemyDropCount(6);
  EXPECT_EQ(3, drops());
  room->AdjustEnemyDropCount(5);
  // The count is split between two enemies and rounded down: 5 / 2 = 2, and 3 / 2 = 1 below.
  EXPECT_EQ(2, drops());
  room->AdjustEnemyDropCount(3);
  EXPECT_EQ(1, drops());

  room->ApplyFieldDrops(5);
  EXPECT_EQ(5, EnemiesOf(room->Waves)[0]->FieldDropCount + EnemiesOf(room->Waves)[1]->FieldDropCount);
}

TEST_F(RunTest, EachModePaysItsOwnSoul) {
  auto storehouse = Battle("Storehouse", StorehouseRoomMaster{.Soul = 120});
  EXPECT_EQ(120, storehouse->Soul());
  storehouse->AddSoul = 30;
  EXPECT_EQ(150, storehouse->GetRandomStageSoul());
  _rows.Add<ZedizevRoomMaster>({.Id = 1,
                                .RoomId = 901,
                                .RoomType = "Battle",
                                .SoulMin = 10,
                                .SoulMax = 20,
                                .ClearCondition = "KillCount"});
  RoomMasterZedizev room(ZedizevRoomMaster::Get(1));
  // The row says 20, but this mode takes no souls from it.
  EXPECT_EQ(0, room.SoulMax);
  EXPECT_EQ(E_BattleClearConditionType::KillCount, room.ClearConditionType);
  // Names of room types are matched with their case: "battle" isn't "Battle".
  _rows.Add<ZedizevRoomMaster>({.Id = 2, .RoomType = "battle", .ClearCondition = "Default"});
  EXPECT_THROW(RoomMasterZedizev(ZedizevRoomMaster::Get(2)), FormatError);
}

TEST_F(RunTest, TowerRoomsGivePointsForTimeAndHits) {
  // Up to 60 s pays 1000 points and from 300 s on 200, with a straight line between. 180 s is half
  // way, so 600.
  auto room = Battle(
      "Durirude",
      DurirudeRoomMaster{.GainMinPoint = 200, .MinPointTime = 300, .GainMaxPoint = 1000, .MaxPointTime = 60});
  struct {
    float time;
    int hits, points, maxPoints;
  } cases[] = {
      {60, 0, 1000, 1000}, {180, 0, 600, 600}, {180, 2, 540, 600}, {400, 0, 200, 200}, {60, 30, 0, 1000}};
  for (auto& c : cases) {
    // The 50 per hit is in thousandths of the points: two hits take a tenth, 600 - 60 = 540, and
    // 30 hits would take more than all, so the result stops at 0. MaxPoints leaves the hits out.
    auto point = room->GetBattlePoint(c.time, c.hits, 50);
    EXPECT_EQ(c.points, point.Points) << c.time << " s, " << c.hits << " hits";
    EXPECT_EQ(c.maxPoints, point.MaxPoints);
  }
}

TEST_F(RunTest, InvasionRoomsGoStepByStep) {
  // Numbers its rows by itself, and the steps are played in the order of these calls. Monster2 and
  // Monster20 give a battle two enemies.
  auto add = [&, id = 0](const char* type, int soul, const char* monster) mutable {
    _rows.Add<InvasionRoomMaster>({.Id = ++id,
                                   .RoomID = 300,
                                   .StepType = type,
                                   .RoomType = "Invasion",
                                   .SkillGroupID = 40,
                                   .Soul = soul,
                                   .ClearCondition = "Default",
                                   .Monster2 = monster,
                                   .Monster20 = monster});
  };
  add("Battle", 105, "Bat");
  add("Relic", 0, "");
  add("Battle", 1, "Bat");
  add("Boss", 300, "Dragon");
  AddStage(1, 1, 300, "Invasion", "Invasion", 3);
  DataStageRoomInvasion room(StageMaster::First<&StageMaster::WorldId>(3));
  // 105 + 0 + 1 + 300, the boss included, while the wave steps below count the two battles without
  // it.
  EXPECT_EQ(406, room.TotalSoul());
  EXPECT_EQ(300, room.GetBossSoul());
  EXPECT_EQ(2, room.TotalWaveStepCount());
  // No step is current until GetNextStep has been called once.
  EXPECT_THROW(room.CurrentStep(), std::out_of_range);

  auto step = room.GetNextStep();
  EXPECT_EQ(2, step->TotalEnemyCount);
  EXPECT_EQ(52, step->SoulPerUnit);
  EXPECT_EQ(1, step->Waves[0]->Enemies[1]->DropCount);
  room.GetNextStep();
  EXPECT_EQ(3, room.SelectSkillCount());
  room.GetNextStep();
  EXPECT_FALSE(room.IsLastStep());
  EXPECT_EQ("Dragon", room.GetNextStep()->GetBossData()->Master->Key);
  EXPECT_TRUE(room.IsLastStep());
  // Past the end comes null, and the count of wave steps stays at 2.
  EXPECT_EQ(nullptr, room.GetNextStep());
  EXPECT_EQ(2, room.WaveStepCount());
}

TEST_F(RunTest, APenaltyTellsWhatItCosts) {
  // Attack and AttackSpeed hold what is left of 1000, so the loss is told in percent: (1000 - 700)
  // / 10 = 30. Hp holds the loss itself, 300 / 10 = 30, and TagCooltime is told as it stands.
  for (auto [type, value, told] :
       {std::tuple("Attack", 700, 30), {"AttackSpeed", 900, 10}, {"Hp", 300, 30}, {"TagCooltime", 5, 5}}) {
    auto row = std::make_shared<StagePenaltyMaster>(StagePenaltyMaster{.PenaltyType = type});
    row->ParamMin = row->ParamMax = value;
    EXPECT_EQ(DataStagePenalty(row).ToldStrength(), told) << type;
  }
}

TEST_F(RunTest, PenaltiesEndWithTheirLastRoom) {
  _rows.Add<StagePenaltyMaster>(
      {.id = 1, .Key = "Curse", .PenaltyType = "TagLock", .ProbWeight = 1, .ParamMin = 1, .ParamMax = 3});
  _rows.Add<StagePenaltyMaster>({.id = 2, .Key = "Curse", .PenaltyType = "Hp", .ProbWeight = 5});
  // Without a ProbWeight this row can't be drawn, so the group runs dry after two picks.
  _rows.Add<StagePenaltyMaster>({.id = 3, .Key = "Curse", .PenaltyType = "Hp"});
  DataStagePenaltyGroup group("Curse", 3);
  auto world = LayOut(1);
  auto one = group.Pick(), two = group.Pick();
  // Gets no release count, so clearing rooms doesn't end it.
  Shared<DataStagePenalty> lasting = std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1));
  EXPECT_EQ(nullptr, group.Pick()) << "each once, and none without a weight";
  EXPECT_NE(one->Master, two->Master);
  one->SetReleaseRoomCount(1, E_StageEventType::DeathCall);
  two->SetReleaseRoomCount(2, E_StageEventType::Relic);
  for (auto& penalty : {one, two, lasting}) world->AddStagePenalty(penalty);

  std::vector<DataWorld::Penalties> released;
  // Subscribed before the first room is cleared, as the first release comes with it.
  world->OnReleasePenalty().Subscribe([&](auto& penalties) { released.push_back(penalties); });
  world->StagePenaltyProcessByRoomClear();
  EXPECT_THAT(released, ElementsAre(ElementsAre(one)));
  EXPECT_THAT(world->StagePenalties(), ElementsAre(two, lasting));
  // The first of these two calls ends the penalty of two rooms; the second ends nothing and must
  // not report an empty list.
  world->StagePenaltyProcessByRoomClear();
  world->StagePenaltyProcessByRoomClear();
  EXPECT_THAT(released, ElementsAre(ElementsAre(one), ElementsAre(two)));
  EXPECT_THAT(world->StagePenalties(), ElementsAre(lasting));

  // The countdown is saved too: this one had run out and must come back as ended.
  DataStagePenalty restored(two->GetRawData());
  EXPECT_EQ(two->Master, restored.Master);
  EXPECT_EQ(two->PenaltyType, restored.PenaltyType);
  EXPECT_EQ(two->Value, restored.Value);
  EXPECT_TRUE(restored.IsPenaltyEnd());
}

TEST_F(RunTest, BonusesCountDownAndAreRestored) {
  _rows.Add<StageBonusMaster>(
      {.id = 1, .Key = "Gift", .BonusType = "HeroSkill", .ProbWeight = 1, .ParamMin = 5, .ParamMax = 5});
  auto bonus = DataStageBonusGroup("Gift", 3).Pick();
  bonus->RoomClearProcess();
  EXPECT_FALSE(bonus->IsBonusEnded()) << "without a countdown";
  bonus->SetReleaseRoomCount(2, E_StageEventType::Pome);
  // One of two rooms is used up before saving, so the restored bonus needs just one more.
  bonus->RoomClearProcess();
  DataStageBonus restored(bonus->GetRawData());
  EXPECT_EQ(std::pair(E_StageBonusType::HeroSkill, 5), std::pair(restored.BonusType, restored.Value));
  EXPECT_FALSE(restored.IsBonusEnded());
  restored.RoomClearProcess();
  EXPECT_TRUE(restored.IsBonusEnded());

  _rows.Add<StagePenaltyMaster>({.id = 1, .PenaltyType = "Hp"});
  EXPECT_EQ(8, DataStagePenalty(StagePenaltyMaster::Get(1), 8).CustomValue);
  EXPECT_EQ(8, DataStageBonus(bonus->Master, 8).CustomValue);
}

TEST_F(RunTest, ARelicMayNeedAnother) {
  Relics held{std::make_shared<DataHeroSkill>(HeroSkillMaster::Get("Relic1"))};
  EXPECT_TRUE(DataRelicProbMain::IsRequiredSkillAvailable("Relic3", "", {}));
  EXPECT_TRUE(DataRelicProbMain::IsRequiredSkillAvailable("Relic3", "Relic1", held));
  EXPECT_FALSE(DataRelicProbMain::IsRequiredSkillAvailable("Relic3", "Relic2", held));
}

TEST_F(RunTest, GoldDropsOnlyWhereTheWorldShowsCoins) {
  _rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  _rows.Add<ItemMaster>({.id = 2, .ItemType = "Moonstone"});
  _rows.Add<RewardMaster>({.Id = 1, .GroupKey = 5, .AssetId = 70, .RewardType = "Revenant"});
  _rows.Add<RewardMaster>({.Id = 2, .GroupKey = 5, .AssetId = 2, .RewardType = "Goods"});
  // The rewards looked at are those of group 5, the world's DisplayItemIds. Moonstones are goods
  // as well, so the kind of reward alone doesn't decide.
  EXPECT_FALSE(DataWorld(1).IsGoldDropAvailable);
  _rows.Add<RewardMaster>({.Id = 3, .GroupKey = 5, .AssetId = 1, .RewardType = "Goods"});
  EXPECT_TRUE(DataWorld(1).IsGoldDropAvailable);
}

TEST_F(RunTest, AnUnknownWorldCannotBePlayed) {
  auto world = std::make_shared<DataWorld>(99);
  EXPECT_TRUE(Logged("master is null => world index : 99"));
  auto task = world->InitializeAsync();
  // The constructor just logs the missing row; initializing is what fails, and it does so through
  // the task, not by an exception from the call.
  EXPECT_TRUE(task.Failed());
  task.MarkObserved();
  EXPECT_EQ("", DataWorldInfo(99).Icon());
}

TEST_F(RunTest, StarsAreEarnedAtTheEndOfTheWorld) {
  _rows.Add<WorldClearMissionMaster>(
      {.Id = 1,
       .MissionGroup = 9,
       .MissionList1 = R"({"MissionType":"UntilHitClear","CompleteValue":3})",
       .MissionList2 = R"({"MissionType":"TagSkillUseCount","CompleteValue":2})",
       .MissionList3 = R"({"MissionType":"RemainHPClear","CompleteValue":50})"});
  // The flags say which stars the player already had: the third.
  auto missions = DataWorldClearMission(1, {false, false, true}).Missions;
  ASSERT_THAT(missions, SizeIs(3));
  auto gained = [&] {
    return std::vector<int>{missions[0].GainedStar(), missions[1].GainedStar(), missions[2].GainedStar()};
  };
  EXPECT_THAT(gained(), ElementsAre(0, 0, 0)) << "no battle";
  EXPECT_TRUE(missions[2].CurrentStar());
  EXPECT_FALSE(missions[2].IsNewStar());

  auto world = LayOut(1);
  BattleProgress battle{
      .World = world, .IsRoomClear = true, .TagCount = 2, .PlayerDamageCount = 3, .HpRates = {1, 0}};
  // Captures battle by reference, so the missions see the changes made to it further down.
  CurrentBattleProgress = [&] { return battle; };
  world->CurrentMap->NextRoom(world->CurrentMap->EndRoom());
  // The count of tag skills can be met on the way; the hits and the HP are judged in the last room
  // of the last map.
  EXPECT_THAT(gained(), ElementsAre(0, 1, 0)) << "another map follows";
  world->NextMap();
  EXPECT_THAT(gained(), ElementsAre(0, 1, 0)) << "another room follows";
  world->CurrentMap->NextRoom(world->CurrentMap->EndRoom());
  // Three hits are within the bound of 3, and HP rates of 1 and 0 average 50 %.
  EXPECT_THAT(gained(), ElementsAre(1, 1, 1));
  battle.PlayerDamageCount = 4;
  // 0.9 and 0 average 45 %, below the 50 asked for.
  battle.HpRates = {0.9f, 0};
  EXPECT_THAT(gained(), ElementsAre(0, 1, 0));
  // The global function refers to a local variable, so it must be replaced before the test ends.
  CurrentBattleProgress = [] { return std::nullopt; };
}

TEST_F(RunTest, EachKindOfStarIsEarnedUpToItsBound) {
  auto world = LayOut(1);
  world->NextMap();
  // The end of the last map is reached first, so that IsRoomClear alone is missing for the
  // missions that need the end.
  world->CurrentMap->NextRoom(world->CurrentMap->EndRoom());
  BattleProgress battle{.World = world,
                        .ChargeStartCount = 7,
                        .TagCount = 2,
                        .PlayerDamageCount = 3,
                        .BattleTimeSec = 90,
                        .HpRates = {1, 0.5f}};
  CurrentBattleProgress = [&] { return battle; };
  auto earns = [](const char* type, int target) {
    auto json = fmt::format(R"({{"MissionType":"{}","CompleteValue":{}}})", type, target);
    return WorldClearMission(json, "", false).GainedStar();
  };
  int rooms = world->ClearRoomCount();
  // met and missed lie on either side of the bound. Counts must reach the target, hits and time
  // must not go over it, and HP rates of 1 and 0.5 average 75 %.
  struct {
    const char* type;
    int met, missed;
    bool needsTheEnd;
  } cases[] = {{"RoomClear", rooms, rooms + 1, false}, {"ChargeAttackUseCount", 7, 8, false},
               {"TagSkillUseCount", 2, 3, false},      {"UntilHitClear", 3, 2, true},
               {"RemainHPClear", 75, 76, true},        {"UntilTimeClear", 90, 89, true}};
  for (bool isAtEnd : {false, true}) {
    battle.IsRoomClear = isAtEnd;
    for (auto& each : cases) {
      EXPECT_EQ(earns(each.type, each.met), isAtEnd || !each.needsTheEnd) << each.type;
      EXPECT_FALSE(earns(each.type, each.missed)) << each.type;
    }
    EXPECT_EQ(earns("StageClear", 0), isAtEnd);
    EXPECT_EQ(earns("NoResurrectClear", 0), isAtEnd);
  }
  battle.ReviveCount = 1;
  EXPECT_FALSE(earns("NoResurrectClear", 0));
  CurrentBattleProgress = [] { return std::nullopt; };
}

TEST_F(RunTest, ARoomIsLoadedFromItsSnapshot) {
  auto stage = [](int room) { return StageMaster::First<&StageMaster::RoomId>(room); };
  // Room 104 is a relic room, so the tutorial made from this battle finds its relics, of group 40,
  // through it.
  auto fought = std::make_shared<DataStageRoomBattle>(stage(104));
  fought->SetBaseLevel(33);
  fought->SetSoul(77);
  _rows.Add<InvasionRoomMaster>({.Id = 1,
                                 .RoomID = 300,
                                 .StepType = "Battle",
                                 .RoomType = "Invasion",
                                 .ClearCondition = "Default",
                                 .Monster1 = "Bat"});
  AddStage(1, 1, 300, "Invasion", "Invasion", 300);
  auto invaded = std::make_shared<DataStageRoomInvasion>(stage(300));
  invaded->MonsterLevel = 44;
  auto battle = std::make_shared<DataStageRoomBattle>(stage(101));
  auto invasion = std::make_shared<DataStageRoomInvasion>(stage(300));
  auto lesson = std::make_shared<DataStageRoomTutorial>(fought);
  EXPECT_EQ(lesson->DataStageRoomRelic->SkillGroupId, 40);

  using Room = Shared<DataStageRoomBase>;
  const std::pair<Room, Room> rooms[] = {
      {fought, battle},
      {invaded, invasion},
      {lesson, std::make_shared<DataStageRoomTutorial>(std::make_shared<DataStageRoomBattle>(stage(101)))},
      {lesson->DataStageRoomRelic, std::make_shared<DataStageRoomRelic>(stage(104), 0)},
      {std::make_shared<DataStageRoomEvent>(SpecialRoomConfigMaster::Get(2), stage(105)),
       std::make_shared<DataStageRoomEvent>(nullptr, stage(105))}};
  for (auto& [saved, loaded] : rooms) {
    // Each target has to start out different, or the equality after loading would prove nothing.
    EXPECT_NE(loaded->CreateRawData(), saved->CreateRawData());
    // The second argument picks the death call; for battle it shows up below as row 7.
    loaded->Load(saved->CreateRawData(), 7);
    EXPECT_EQ(loaded->CreateRawData(), saved->CreateRawData());
  }
  EXPECT_EQ(battle->DeathcallEventMaster->Id, 7);
  // By now battle holds room 104, which has no monsters. The snapshot of boss room 106 has to
  // bring in its two, so the waves must be rebuilt from the row.
  battle->Load(DataStageRoomBattle(stage(106)).CreateRawData(), 0);
  EXPECT_THAT(EnemiesOf(battle->Waves), SizeIs(2));
  // The steps are replaced on loading, not added to those already there.
  EXPECT_EQ(invasion->TotalWaveStepCount(), 1);
  EXPECT_THROW(battle->Load(R"({"MasterId": 999})", 0), FormatError);
}

TEST_F(RunTest, ARunIsLoadedFromItsSnapshot) {
  _rows.Add<StagePenaltyMaster>({.id = 5, .Key = "Curse", .PenaltyType = "TagLock"});
  auto world = LayOut(1);
  world->CurrentMap->Rooms()[0]->Enter();
  world->CurrentMap->Rooms()[0]->Complete();
  world->NextMap();
  world->CurrentMap->NextRoom(world->CurrentMap->Rooms()[1]);
  world->AddStagePenalty(std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(5), 3));
  auto saved = FromJson<DataWorldRawData>(ToJson(world->GetRawData()));
  // Other seeds lay out other worlds, so what matches afterwards must come from the snapshot.
  for (unsigned seed = 2; seed <= 9; ++seed) {
    auto again = LayOut(seed);
    again->Load(saved);
    EXPECT_EQ(ToJson(again->GetRawData()), ToJson(saved));
    EXPECT_EQ(again->CurrentMap->CurrentRoomIndex(), 1);
    // The room's seed is restored as well, or draws made from it would differ from those of the
    // saved run.
    EXPECT_EQ(again->CurrentMap->CurrentRoom->RandomSeed(), world->CurrentMap->CurrentRoom->RandomSeed());
    EXPECT_EQ(again->ClearRoomCount(), 1);
    EXPECT_EQ(again->StagePenalties().at(0)->PenaltyType, E_StagePenaltyType::TagLock);
  }
  // Room 999 is in no table; loading stops instead of going on with a different room.
  saved.MapDatas[0].RoomDatas[1] = R"({"RoomId": 999})";
  EXPECT_THROW(LayOut(1)->Load(saved), MissingObject) << "the tables have changed";
}

TEST(RoomTiles, AreNamedByTheirSize) {
  // Reads the two numbers around the x at the end of the name; without such a pair the result is 0
  // by 0.
  EXPECT_EQ(DataStageRoomBase::GetStageTileDimensions("TilemapBaseStage20x30"), std::pair(20, 30));
  EXPECT_EQ(DataStageRoomBase::GetStageTileDimensions("Stage20"), std::pair(0, 0));
  EXPECT_EQ(DataStageRoomBase::GetDimensionString(50, true), "_36_50");
  EXPECT_EQ(DataStageRoomBase::GetDimensionString(11, false), "_11");
}

}  // namespace
}  // namespace Korvane
