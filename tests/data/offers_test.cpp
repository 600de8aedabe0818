/*
 * Checks what a run puts on offer: relics drawn by weight, soul and weapon skills, prices, and the
 * events behind special rooms. The tests write their own master rows first and then build the
 * object under test from a key, a group or a room id, often with a seed. What should be offered
 * can therefore be read off the rows above each check.
 */
#include "data/run/data_relic_price_table.h"
#include "data/run/data_stage_event.h"
#include "engine_test.h"
#include "master/config_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::SizeIs;
using testing::UnorderedElementsAre;

std::vector<std::string> Names(const Relics& relics) {
  std::vector<std::string> names;
  for (auto& relic : relics) names.push_back(relic->Master->HeroSkillId);
  return names;
}

class OffersTest : public EngineTest {
 protected:
  void AddRelic(std::string name, int weight, std::string weapons = "") {
    // The skill and its drop rule share this id, as the rule points at its skill by it. An empty
    // weapon list puts no limit on the relic.
    int id = ++_lastId;
    _rows.Add<HeroSkillMaster>(
        {.id = id, .HeroSkillId = name, .SkillType = "Missile", .MaxLevel = 2, .LimitWeaponTypes = weapons});
    _rows.Add<BattleSkillDropRuleMaster>({.Id = id, .SkillGroupID = 1, .HeroSkill = id, .rate = weight});
  }
  // A family of invasion skills, with a level for each hero skill.
  void AddFamily(int skillGroup, int family, std::vector<std::string> skills) {
    _rows.Add<InvasionSkillDropRuleMaster>(
        {.Id = ++_lastId, .SkillGroupID = skillGroup, .InvasionGroupKey = family, .rate = 10});
    for (int level = 1; auto& skill : skills) {
      _rows.Add<InvasionSkillMaster>({.id = ++_lastId, .Group = family, .Lv = level++, .HeroSkillId = skill});
      _rows.Add<HeroSkillMaster>({.id = _lastId, .HeroSkillId = skill});
    }
  }

  MasterRows _rows;
  int _lastId = 0;
};

TEST_F(OffersTest, OfferRelicsThatCanBeTaken) {
  AddRelic("Common", 90);
  AddRelic("Sword", 5, "Sword;Staff");
  AddRelic("Gun", 5, "Gun");
  AddRelic("Never", 0);
  DataRelicProbMain offers(1, 7);
  EXPECT_THAT(Names(offers.Pick({}, 3)), UnorderedElementsAre("Common", "Sword", "Gun"));
  EXPECT_FALSE(Logged("뽑을 수 있는 유물이 없습니다.  RelicProbMainMaster : 1"));
  // Four are wanted and two can be had: Sword is limited to Sword and Staff, and Never has no
  // weight. The short list is still returned, along with the log entry.
  EXPECT_THAT(Names(offers.Pick({}, 4, {"Gun", "Book"})), UnorderedElementsAre("Common", "Gun"));
  EXPECT_TRUE(Logged("뽑을 수 있는 유물이 없습니다.  RelicProbMainMaster : 1"));

  auto held = std::make_shared<DataHeroSkill>("Common");
  EXPECT_THAT(offers.Pick({held}, 3), SizeIs(3)) << "it can still rise";
  // MaxLevel is 2 in AddRelic, so at this level the relic leaves the pool and just two are left to
  // pick.
  held->Level = 2;
  EXPECT_THAT(Names(offers.Pick({held}, 2)), UnorderedElementsAre("Sword", "Gun"));

  EXPECT_THAT(DataRelicProbMain(2, 7).Pick({}, 3), SizeIs(0));
  EXPECT_TRUE(Logged("Probability table not found  : 2"));
}

TEST_F(OffersTest, RepeatForTheSameSeedAndFollowTheWeights) {
  AddRelic("Common", 90);
  AddRelic("Rare", 10);
  int common = 0;
  for (int seed = 1; seed <= 500; ++seed) {
    DataRelicProbMain offers(1, seed);
    auto offer = Names(offers.Pick({}, 1));
    // The first is a copy made after a pick, so a match shows that picking doesn't move the draw
    // on; the second starts afresh from the seed.
    for (auto& again : {offers, DataRelicProbMain(1, seed)}) EXPECT_EQ(offer, Names(again.Pick({}, 1)));
    common += offer[0] == "Common";
  }
  // 90 of 100 in weight makes 450 of 500. The standard deviation is about 6.7, so 35 leaves ample
  // room.
  EXPECT_NEAR(450, common, 35);
}

TEST_F(OffersTest, SoulSkillsRiseToTheirHighestLevel) {
  for (int family = 1; family <= 6; ++family) {
    auto name = [&](int level) { return fmt::format("Soul{}_{}", family, level); };
    AddFamily(5, family, {name(1), name(2), name(3), name(4)});
  }
  std::vector<InvasionSkillData> held;
  auto offered = [&] {
    std::map<int, int> levels;
    for (auto& skill : DataRelicProbMain::PickSoulSkill(held, 10, 5)) levels[skill.Group] = skill.Level;
    return levels;
  };
  EXPECT_EQ((std::map<int, int>{{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {6, 1}}), offered());
  held = {{.Group = 1, .Level = 4}, {.Group = 2, .Level = 1}};
  // Family 1 is at its highest level, 4, and drops out; family 2 rises from 1 to 2; the others
  // start at 1.
  EXPECT_EQ((std::map<int, int>{{2, 2}, {3, 1}, {4, 1}, {5, 1}, {6, 1}}), offered());
  for (int family = 3; family <= 5; ++family) held.push_back({.Group = family, .Level = 3});
  EXPECT_EQ((std::map<int, int>{{2, 2}, {3, 4}, {4, 4}, {5, 4}}), offered()) << "no sixth one";
}

TEST_F(OffersTest, WeaponSkillsComeFromEachFamily) {
  AddFamily(6, 109, {"Slash", "Stab", "Parry"});
  AddFamily(6, 110, {"Potion"});
  auto pick = [](std::vector<InvasionSkillData> held, int count) {
    std::vector<std::string> skills;
    // The plus brings the type into the comparison, so a healing skill can't pass for a plain one.
    for (auto& skill : DataRelicProbMain::PickWeaponSkill(held, count, 6, {"Sword"}))
      skills.push_back(skill.HeroSkillId + (skill.Type == E_InvasionSkillType::HPRecovery ? "+" : ""));
    return skills;
  };
  std::vector<InvasionSkillData> held{{.Group = 109, .HeroSkillId = "Slash"},
                                      {.Group = 109, .HeroSkillId = "Stab"}};
  // Slash and Stab are held, so family 109 has just Parry left and the second place goes to 110.
  // The order is checked because the first family is served first.
  EXPECT_THAT(pick(held, 2), ElementsAre("Parry", "Potion+"));
  EXPECT_THAT(pick({}, 3), UnorderedElementsAre("Slash", "Stab", "Parry")) << "all from the first";
}

TEST_F(OffersTest, RelicsHaveTheirPrice) {
  _rows.Add<GlobalConfigMaster>(
      {.Key = "Prices", .ValueString = R"([{"Grade":"2","Price":7},{"Grade":"3","Price":5}])"});
  DataRelicPriceTable prices("Prices");
  EXPECT_EQ(7, prices.GetPrice(2, 1).Point);
  EXPECT_EQ(4, prices.GetPrice(2, 0.5f).Point) << "3.5 goes to the even neighbour";
  // 2.5 goes down to 2; rounding halves up would give 3.
  EXPECT_EQ(2, prices.GetPrice(3, 0.5f).Point);
  EXPECT_EQ(7, prices.GetPrice(9, 1).Point) << "as the first";
  EXPECT_GT(DataRelicPriceTable("Nothing").GetPrice(1, 1).Point, 0) << "never for free";
}

TEST_F(OffersTest, SpecialRoomsDrawTheirEvents) {
  _rows.Add<SpecialRoomConfigMaster>({.Id = 1, .RoomId = 1, .SpecialType = "Pome", .Rate = 70});
  _rows.Add<SpecialRoomConfigMaster>({.Id = 2, .RoomId = 1, .SpecialType = "DeathCall", .Rate = 30});
  DataStageEvent events(1, 5), same(1, 5);
  int first = 0;
  for (int i = 0; i < 500; ++i) {
    auto event = events.Pick();
    // Unlike the relic pick, a call here moves the draw on. Two objects with one seed stay in step
    // as long as they are called equally often.
    EXPECT_EQ(event, same.Pick());
    first += event->Id == 1;
  }
  EXPECT_NEAR(350, first, 40);
  EXPECT_EQ(1, DataStageEvent(9, 0).Pick()->Id) << "the first row stands in";
  EXPECT_TRUE(Logged("SpecialRoomConfigMaster is empty => 9"));
}

TEST_F(OffersTest, EventsOfferWhatTheirGroupsHold) {
  AddRelic("Heal", 1);
  _rows.Add<PomeranianMaster>({.Id = 1, .RelicChangeSkillGroupID = 1});
  DataStageEventPomeranian companion(PomeranianMaster::Get(1), 3);
  // The one group that is set, RelicChangeSkillGroupID, feeds PickHeal; the group behind Pick is
  // left unset, so nothing comes.
  EXPECT_THAT(companion.Pick({}, {}, 3), SizeIs(0));
  EXPECT_THAT(Names(companion.PickHeal({}, {}, 1)), ElementsAre("Heal"));

  _rows.Add<DeathCallMaster>({.Id = 1, .PenaltyId = "Nothing", .SkillGroupID = 1});
  DataStageEventDeathCall deathCall(DeathCallMaster::Get(1), 3);
  EXPECT_THAT(Names(deathCall.Pick({}, {}, 1)), ElementsAre("Heal"));
  EXPECT_EQ(nullptr, deathCall.PenaltyGroup.Pick());
}

}  // namespace
}  // namespace Korvane
