/*
 * Checks three kinds of data objects against small master tables: missions and the list they
 * belong to, events and their red dots, and items made from reward and ticket packets. An event
 * doesn't hold the player's progress but asks the global EventBadgeState for it, so the event test
 * installs a FakeBadgeState whose fields decide the answers. With the clock set to 1 June 2030, a
 * red dot then depends on the type of the event, on that state and on whether the event is over.
 */
#include <gmock/gmock.h>

#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_item.h"
#include "data/missions/data_event.h"
#include "data/missions/data_mission.h"
#include "data/missions/event_badge_state.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/story_masters.h"
#include "master/world_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

TEST(Missions, StandInTheListOfTheirKind) {
  MasterRows rows;
  rows.Add<MissionCompleteConditionMaster>(
      {.Id = 8, .ConditionTypeValue = R"({"World": 1100, "CompleteValue": 5})"});
  rows.Add<MissionMaster>(
      {.id = 1, .RepeatType = "Weekly", .MissionCompleteConditionId = 8, .MoveToTarget = "ScShop"});
  rows.Add<MissionMaster>({.id = 2, .RepeatType = "Hourly", .MoveToTarget = "PopupMissionCommon"});
  rows.Add<AchievementMaster>({.id = 1, .RepeatType = "None", .Order = 4});
  rows.Add<EventMissionMaster>({.id = 1, .MissionGroupID = 6, .Index = 9});
  rows.Add<GuideMissionMaster>({.id = 1, .Order = 3});

  struct Case {
    MissionType type;
    int id, list, goal;
    E_Scene scene;
    std::string popup;
  };
  // MoveToTarget names either a scene or a popup, and the other answer stays Invalid or empty. The
  // goal of 5 is the CompleteValue in the JSON of condition 8. Guide 404 has no row and still gets
  // the list of its kind.
  const Case cases[] = {
      {MissionType::Mission, 1, 1, 5, E_Scene::ScShop, ""},
      {MissionType::Mission, 2, 0, 0, E_Scene::Invalid, "PopupMissionCommon"},
      {MissionType::Achievement, 1, 2, 0, E_Scene::Invalid, ""},
      {MissionType::Guide, 1, 3, 0, E_Scene::Invalid, ""},
      {MissionType::Event, 1, 9, 0, E_Scene::Invalid, ""},
      {MissionType::Guide, 404, 3, 0, E_Scene::Invalid, ""},
  };
  for (auto& [type, id, list, goal, scene, popup] : cases) {
    SCOPED_TRACE(EnumName(type));
    auto mission = DataMission::Create(type, id);
    EXPECT_EQ(list, mission->GetTargetId());
    EXPECT_EQ(goal, mission->GetTargetValue());
    EXPECT_EQ(scene, mission->MoveToTarget());
    EXPECT_EQ(popup, mission->PopupToTarget());
  }
  EXPECT_EQ(3, DataMission::Create(MissionType::Guide, 1)->Order);
  // The row has Order 4, but an achievement doesn't take it over.
  EXPECT_EQ(0, DataMission::Create(MissionType::Achievement, 1)->Order);
  // A type that stands for no kind of mission gives null, unlike an unknown id.
  EXPECT_EQ(nullptr, DataMission::Create(MissionType(), 1));
}

struct FakeBadgeState : IEventBadgeState {
  std::vector<std::shared_ptr<ShopProductPacket>> ShopProducts(ShopMenuType menu) const override {
    auto product = std::make_shared<ShopProductPacket>();
    // The comparison becomes 1 or 0: there is a product in every menu, but its limit is 1 only in
    // the menu that shop names.
    product->MaxBuyCount = menu == shop;
    return {product};
  }
  bool IsMissionComplete(int id) const override { return id == mission; }
  bool HasItemBadge(std::string_view key) const override { return key == item; }
  std::shared_ptr<BingoGamePacket> BingoGame() const override { return bingo; }
  std::shared_ptr<MarbleGamePacket> MarbleGame() const override { return marble; }
  std::pair<DateTime, int> SpinEvent() const override { return spin; }
  int LastCompleteEventStoryId() const override { return story; }
  bool IsStoryOpen(std::string_view, int level) const override { return level <= 3; }

  ShopMenuType shop{};
  int mission = 0;
  std::string item;
  std::shared_ptr<BingoGamePacket> bingo;
  std::shared_ptr<MarbleGamePacket> marble;
  std::pair<DateTime, int> spin;
  int story = 5;
};

TEST(Events, ShowARedDotWhileThereIsSomethingToGet) {
  MasterRows rows;
  rows.Add<EventMissionMaster>({.id = 1, .MissionGroupID = 10});
  rows.Add<EventMissionMaster>({.id = 2, .MissionGroupID = 20});
  rows.Add<EventMissionMaster>({.id = 3, .MissionGroupID = 30});
  rows.Add<BingoMaster>({.Id = 1, .MissionGroupID = 10});
  rows.Add<EventMaster>({.Id = 1, .EventType = "EventRevenantGacha", .EventTargetID = 10});  // an earlier one
  rows.Add<WorldMaster>({.World = 1, .GroupId = 9, .WorldType = "Invasion"});
  rows.Add<WorldMaster>({.World = 2, .GroupId = 4, .WorldType = "Invasion"});
  rows.Add<EventBattleContentsMaster>({.Id = 1, .WorldGroupId = 9, .MissionGroupID = 10});
  rows.Add<EventBattleContentsMaster>({.Id = 2, .WorldGroupId = 4, .MissionGroupID = 30});
  // Rows 2 and 20 share world group 4 but not their missions, so the cases can tell a lookup by
  // the event's target, 20, from one by world group.
  rows.Add<EventBattleContentsMaster>(
      {.Id = 20, .WorldGroupId = 4, .MissionGroupID = 20});  // the next invasion
  rows.Add<EventStoryMaster>({.Id = 5, .OpenStoryId = 0});
  rows.Add<EventStoryMaster>({.Id = 6, .OpenStoryId = 5, .OpenValue = 3});
  rows.Add<EventStoryMaster>({.Id = 7, .OpenStoryId = 6, .OpenValue = 4});
  ServerTime::SetNow(DateTime::Of(2030, 6, 1).Ticks);
  auto tomorrow = DateTime::Of(2030, 6, 2);
  // One line is complete and reward 3 has been taken. The semicolons at the end of one list and
  // the start of the other must not count as rewards.
  auto bingo = std::make_shared<BingoGamePacket>(
      BingoGamePacket{.BingoId = 1, .LinesBingo = 1, .LineRewards = "3;4;", .LineRewardsReceived = ";3"});
  // Copied before the second line is added: here nothing is left to collect, while bingo, with two
  // lines, still has reward 4 waiting.
  auto rewarded = std::make_shared<BingoGamePacket>(*bingo);
  bingo->LinesBingo = 2;
  // The digits are a date, 31 May 2030, the day before the clock set above.
  auto lastDay = std::make_shared<MarbleGamePacket>(MarbleGamePacket{.EndTime = 20300531000000});

  using State = FakeBadgeState;
  struct Case {
    EventType type;
    std::function<void(State&)> prepare;
    bool expected;
    bool afterItsEnd = false;
  };
  auto nothing = [](State&) {};
  // After the end a bingo item, an uncollected bingo line and an unread story keep their dot,
  // while shop products and missions lose it. With story 5 done, row 6 opens at 3; with 6 done,
  // row 7 needs 4, more than the fake allows. A spin time of tomorrow holds the dot back even with
  // a ticket and a count.
  const Case cases[] = {
      {EventType::Bingo, nothing, false},
      {EventType::Bingo, [](State& s) { s.shop = ShopMenuType::Bingo; }, true},
      {EventType::Bingo, [](State& s) { s.shop = ShopMenuType::Marble; }, false},
      {EventType::Bingo, [](State& s) { s.item = "LuckyPendant"; }, true, true},
      {EventType::Bingo, [&](State& s) { s.bingo = bingo; }, true, true},
      {EventType::Bingo, [&](State& s) { s.bingo = rewarded; }, false},
      {EventType::Bingo, [&](State& s) { s.bingo = rewarded, s.mission = 1; }, true},
      {EventType::Marble, [](State& s) { s.item = "MarbleDice"; }, true},
      {EventType::Marble, [&](State& s) { s.item = "MarbleDice", s.marble = lastDay; }, false},
      {EventType::Marble, [&](State& s) { s.shop = ShopMenuType::Marble, s.marble = lastDay; }, true},
      {EventType::Spin, [](State& s) { s.spin.second = 1; }, true},
      {EventType::Spin, [&](State& s) { s.item = "SpinTicket", s.spin = {tomorrow, 1}; }, false},
      {EventType::EventStory, nothing, true, true},
      {EventType::EventStory, [](State& s) { s.story = 6; }, false},
      {EventType::EventStory, [](State& s) { s.story = 0; }, true, true},
      {EventType::EventRevenantGacha, [](State& s) { s.mission = 2; }, true},
      {EventType::EventRevenantGacha, [](State& s) { s.mission = 1; }, false},
      {EventType::EventRevenantCombine, [](State& s) { s.mission = 2; }, true},
      {EventType::EventBattleContents, [](State& s) { s.mission = 2; }, true},
      {EventType::EventBattleContents, [](State& s) { s.mission = 3; }, false},
      {EventType::EventBattleContents, [](State& s) { s.shop = ShopMenuType::EventBattleContents; }, true},
      {EventType::SeasonPass, [](State& s) { s.mission = 1; }, false},
  };
  for (auto& [type, prepare, expected, afterItsEnd] : cases) {
    // A new state for each case, so that no field set by one reaches the next.
    auto state = std::make_unique<State>();
    prepare(*state);
    EventBadgeState = std::move(state);
    DataEvent event;
    event.EventType = type;
    event.EventTargetId = 20;
    // EndDate comes in two forms, as date digits here and as ticks below, and IsRedDot has to read
    // both.
    event.EndDate = 20300602000000;
    EXPECT_EQ(expected, event.IsRedDot()) << EnumName(type) << " " << &type - &cases[0].type;
    event.EndDate = DateTime::Of(2030, 5, 1).Ticks;
    EXPECT_EQ(afterItsEnd, event.IsRedDot()) << EnumName(type) << " after its end";
  }

  auto state = std::make_unique<State>();
  state->mission = 3;
  state->story = 8;
  EventBadgeState = std::move(state);
  DataEvent invasion, story;
  invasion.EventType = EventType::EventBattleContents;
  // The first one is row 2, of world group 4, and not row 1, of group 9: mission 3 belongs to
  // mission group 30. The EndDate left at its default doesn't count as over.
  EXPECT_TRUE(invasion.IsRedDot()) << "without a row of its own it has the first one's missions";
  // 4 is above 3, the highest level at which the fake calls a story open.
  rows.Add<GlobalConfigMaster>({.Key = "InvasionOpenWorldKey", .ValueInt = 4});
  EXPECT_FALSE(invasion.IsRedDot()) << "the player can't get there yet";
  story.EventType = EventType::EventStory;
  // Story 8 has no row, and 5 to 7 all lie before it, so nothing is left to read until row 9 is
  // added.
  EXPECT_FALSE(story.IsRedDot());
  rows.Add<EventStoryMaster>({.Id = 9});
  EXPECT_TRUE(story.IsRedDot()) << "a story that has taken the place of an older one has not been read";
  // The state is global, so the fake would otherwise outlive this test.
  EventBadgeState = nullptr;
}

TEST(Items, StandForEverythingThatIsCounted) {
  MasterRows rows;
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin", .NameKey = "COIN", .LocationKey = "SHOP;MAIL"});
  rows.Add<ItemMaster>({.id = 4, .ItemType = "Elixir", .SpriteAtlas = "Atlas_Drinks"});

  DataItem coins(GoodsRewardPacket{.GoodsType = GoodsType::Coin, .Value = 50});
  // The packet carries a type and no id; the id comes from the row whose ItemType has the same
  // name.
  EXPECT_EQ(1, coins.ItemId);
  EXPECT_EQ(50, coins.Count);
  EXPECT_EQ(E_ItemType::Coin, coins.ItemType);
  EXPECT_EQ("SHOP MAIL", coins.Location());
  // The coin's row names no atlas, so it gets the common one, while the elixir below has its own.
  EXPECT_EQ("Atlas_IconBasics", coins.SpriteAtlas());
  EXPECT_EQ("Atlas_Drinks",
            DataItem(AdmissionTicketPacket{.Type = AdmissionTicketType::Elixir}).SpriteAtlas());
  EXPECT_EQ(4, AdmissionTicketPacket{.Type = AdmissionTicketType::Elixir}.GetItemId());
  // No row has this type, hence 0.
  EXPECT_EQ(0, AdmissionTicketPacket{.Type = AdmissionTicketType::Invasion}.GetItemId());

  DataItem unknown(77, 3);
  // Without a row for 77 the given count of 3 is dropped too.
  EXPECT_EQ(0, unknown.Count);
  EXPECT_EQ("", unknown.Name());
  EXPECT_EQ("", DataCosmetic(5).Icon());
}

}  // namespace
}  // namespace Korvane
