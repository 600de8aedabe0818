#include "stage_test.h"

#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_gimmick_boxes.h"
#include "battle/gimmicks/go_gimmick_fan.h"
#include "battle/gimmicks/go_gimmick_foot_traps.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/gimmicks/warning_attack_guides.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_penalty_manager.h"

namespace Korvane {
namespace {

// A room of eleven cells by eleven with one gimmick of a test's own in its middle, at (0, 0, -5.5).
class GimmickTest : public StageTest {
 protected:
  // `set` fills in the creator's settings.
  template <class T>
  GoGimmickBase& Build(std::function<void(T&)> set = {}) {
    auto creator = Object::CreateAsleep("Gimmick");
    auto& settings = creator->Add<T>();
    if (set) set(settings);
    assets.Add("Gimmick/Tested", std::make_shared<Template>(creator));
    std::string table =
        "Ground_01,1,,,,TilemapBaseGround,Tile/Ground/\nTested,2,,,,Gimmick,Gimmick/\n"
        "door,1024,,,,CommonMarker,\n";
    std::string grid;
    for (int row = 0; row < 11; ++row)
      grid += row == 5 ? "1,1,1,1,1,2,1,1,1,1,1\n" : "1,1,1,1,1,1,1,1,1,1,1\n";
    AddText("Tile/TileData", table);
    AddText("Tile/Tested", grid);
    for (int i = 0; i < 2; ++i) AddRoom({.StagePrefab = "Tested"});
    Enter(0);
    battle->OnGameStart.Publish();
    return *Ground().Gimmicks().at(0);
  }
  void AddText(const std::string& path, std::string bytes) {
    auto text = std::make_shared<TextAsset>();
    text->Bytes = std::move(bytes);
    assets.Add(path, text);
  }
  static Object& AddFoot(glm::vec3 place) {
    auto& foot = AddBox(Layer::Player, place, {0.4f, 1, 0.4f});
    foot.SetTag(Tag::Player);
    foot.Add<RigidBody>().isKinematic = true;
    return foot;
  }

  const glm::vec3 middle{0, 0, -5.5f};
};

TEST_F(GimmickTest, ChestsOpenAndLeaveTheNextShotWhole) {
  battle->FieldDrop = std::make_shared<FieldDropManager>();
  battle->FieldDrop->InitializeAsync(0).Forget();
  Ptr chest = Build<GimmickCreatorRandomBox>([](auto& settings) { settings.Hp = 1; });
  Shoot(Script(Ball()), middle + glm::vec3(0, 0.5f, -3));
  Loop::Run(1);
  EXPECT_FALSE(chest);
  AddFoot(middle + glm::vec3(0, 0, -2));
  Shoot(Script(Ball()), middle + glm::vec3(0, 0.5f, -3));
  Loop::Run(0.3);
  EXPECT_EQ(Flying().size(), 1u) << "it passes its own side";
}

TEST_F(GimmickTest, BoxesBreakUnderMissilesAndLeaveWhatTheyHold) {
  battle->FieldDrop = std::make_shared<FieldDropManager>();
  battle->FieldDrop->InitializeAsync(0).Forget();
  Ptr box = Build<GimmickCreatorFragileBox>([](auto& settings) {
    settings.Hp = 2;
    settings.DestroyEventType = GimmickCreatorFragileBox::E_DestroyEventType::HealObject;
  });
  auto shoot = [&] {
    Shoot(Script(Ball()), middle + glm::vec3(0, 0.5f, -3), middle + glm::vec3(0, 0.5f, 0));
    Loop::Run(1);
  };
  shoot();
  ASSERT_TRUE(box);
  EXPECT_TRUE(box->GetRawData()->IsVisible);
  shoot();
  EXPECT_FALSE(box);
  EXPECT_FALSE(Ground().GimmickStates().at(0)->IsVisible);
  EXPECT_EQ(battle->FieldDrop->FieldDropCount(), 1);
  battle->FieldDrop->CleanUp();
}

TEST_F(GimmickTest, WindBlowsThoseOfItsSide) {
  Build<GimmickCreatorFan>([](auto& settings) {
    settings.Direction = E_Direction4::Right;
    settings.ApplyTeam = E_Team::Enemy;
    settings.Speed = 30;
  });
  auto& inside = AddEnemy("Slime", middle + glm::vec3(2, 0, 0));
  auto& outside = AddEnemy("Slime", middle + glm::vec3(2, 0, 3));
  Loop::Run(0.5);
  EXPECT_GT(inside.Position().x, 2.5f);
  EXPECT_NEAR(outside.Position().x, 2, 0.01f);
}

TEST_F(GimmickTest, SpikesStrikeAWhileAfterTheStep) {
  auto& trap = Build<GimmickCreatorTriggerFootTrap>([](auto& settings) {
    settings.WarningTime = 0.5f;
    settings.ActiveTime = 1;
  });
  auto* spikes = trap.Host().GetInChildren<GoTrapGround>(true);
  auto& foot = AddFoot(middle);
  std::string seen;
  for (int i = 0; i < 8; ++i) {
    Loop::Run(0.25);
    seen += spikes->Host().ActiveSelf() ? '^' : '_';
    if (i == 3) foot.Destroy();
  }
  EXPECT_EQ(seen, "__^^^^__");
}

// ── Penalties ──

TEST_F(GimmickTest, PenaltiesStayWithTheirHeroUntilTheyEnd) {
  rows.Add<StagePenaltyMaster>(
      {.id = 1, .Key = "Bruise", .PenaltyType = "RoomEnterDamage", .ParamMin = 101, .ParamMax = 101});
  rows.Add<StagePenaltyMaster>({.id = 2, .Key = "Apart", .PenaltyType = "TagLock"});
  rows.Add<StagePenaltyMaster>(
      {.id = 3, .Key = "Weak", .PenaltyType = "Attack", .ParamMin = 500, .ParamMax = 500, .ApplyCount = 1});
  AddRoom({.StagePrefab = "Stage_Shop_01"});
  Open();
  auto& players = *battle->PlayerManager;
  auto friendOfHers = *RevenantMaster::Get(HeroId);
  friendOfHers.id = 2;
  rows.Add(friendOfHers);
  for (int id : {1, 2}) {
    auto data = std::make_shared<DataCharacterHero>(RevenantMaster::Get(id));
    auto hero = players.CreateHeroAsync(data, {0, 0, 0});
    while (!hero.Done()) Loop::Frame();
    hero.Get();
  }
  auto strength = [&] {
    std::vector<int> attacks;
    for (auto& hero : players.Heroes()) attacks.push_back(hero->Status()->Atk());
    std::ranges::sort(attacks);
    return attacks;
  };
  auto penalty = [](const char* key) {
    return std::make_shared<DataStagePenalty>(StagePenaltyMaster::First<&StagePenaltyMaster::Key>(key));
  };
  auto& penalties = *battle->Stage->PenaltyManager;
  auto weak = penalty("Weak"), apart = penalty("Apart");
  auto full = strength();
  penalties.Apply(weak);
  EXPECT_THAT(strength(), testing::ElementsAre(full[0] / 2, full[1]));
  penalties.Apply(apart);
  EXPECT_TRUE(players.IsTagLocked());
  EXPECT_EQ(battle->DataWorld->StagePenalties().size(), 2);
  penalties.Release(weak);
  penalties.ReleaseByName("Apart");
  EXPECT_EQ(strength(), full);
  EXPECT_FALSE(players.IsTagLocked());
  EXPECT_TRUE(battle->DataWorld->StagePenalties().empty());

  penalties.Initialize({penalty("Bruise")});
  battle->OnGameStart.Publish();
  for (auto& hero : players.Heroes()) EXPECT_EQ(hero->Status()->Hp(), hero->Status()->MaxHp() - 101);
}

// ── Warnings ──

TEST_F(GimmickTest, LinesBounceOffWalls) {
  AddBox(Layer::Wall, {0, 0, 5.5f}, {20, 2, 1});
  AddBox(Layer::Wall, {5.5f, 0, 0}, {1, 2, 20});
  auto path = [](int bounces) {
    return WarningAttackGuideBase::GetPathByRaycast({0, 0, 1}, glm::normalize(glm::vec3(1, 0, 1)),
                                                    MaskOf(Layer::Wall), bounces);
  };
  EXPECT_EQ(path(0).size(), 2);
  auto bounced = path(1);
  ASSERT_EQ(bounced.size(), 3);
  EXPECT_NEAR(bounced[1].x, 4, 0.01f);
  EXPECT_NEAR(bounced[1].z, 5, 0.01f);
  EXPECT_NEAR(bounced[2].x, 5, 0.01f);
  EXPECT_NEAR(bounced[2].z, 4, 0.01f);
}

}  // namespace
}  // namespace Korvane
