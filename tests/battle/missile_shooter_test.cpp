/*
 * Checks how a shooter turns one script row into missiles: how many, at which angles and places,
 * when, and whether at all. Most tests shoot from a script made of a plain ball and look at what
 * flies right after, since a shot without a delay is in the air at once. Those about delays and
 * cooltimes step the loop to just before and just after the moment in question.
 */
#include "battle/room/battle_manager.h"
#include "battle/rules/directions.h"
#include "core/sound/sound_manager.h"
#include "missile_test.h"
#include "support/sound_library.h"

namespace Korvane {
namespace {

struct MissileShooterTest : MissileTest {
  // Where they fly, in whole degrees to the right of straight ahead.
  std::vector<int> Angles() const {
    std::vector<int> angles;
    for (auto& missile : Flying()) {
      // With x before z, straight ahead along z is 0 and the right, along x, is 90.
      auto way = missile->Host().Forward();
      angles.push_back(static_cast<int>(std::lround(glm::degrees(std::atan2(way.x, way.z)))));
    }
    return angles;
  }
};

TEST_F(MissileShooterTest, FansItsMissilesOut) {
  struct Case {
    MissileScriptMaster row;
    std::vector<int> angles;
  };
  // A fan runs from minus half its range to plus half: 60 over 5 missiles gives steps of 60 / 4 =
  // 15. Steps are whole degrees, so 100 over 4 goes by 33 and ends at 49 rather than 50. A full
  // circle is divided by 6 and not by 5, or the first and last would fly the same way.
  for (auto& [row, angles] : std::vector<Case>{
           {{.AngleRange = 60, .MissilePerShot = 5}, {-30, -15, 0, 15, 30}},
           {{.AngleRange = 60, .MissilePerShot = 3, .MissilePerShotInverseAngle = 1}, {30, 0, -30}},
           {{.AngleRange = 100, .MissilePerShot = 4}, {-50, -17, 16, 49}},
           {{.AngleRange = 360, .MissilePerShot = 6}, {180, -120, -60, 0, 60, 120}},
           {{.UseAbsAngle = 1, .AbsAngle = 90, .MissilePerShot = 2}, {90, 90}},
           // Without a character to look at the pattern turns from shot to shot.
           {{.CustomAngle = 30, .ShotCount = 3}, {30, 60, 90}},
       }) {
    Shoot(Script(Ball(), row));
    auto flown = Angles();
    // Half a turn can come out with either sign, and both are the same direction.
    if (!flown.empty() && flown[0] == -180) flown[0] = 180;
    EXPECT_EQ(flown, angles) << row.AngleRange;
    battle->MissileManager->ClearFieldMissile();
  }
}

TEST_F(MissileShooterTest, PlacesThemSideBySide) {
  auto missile = Ball();
  missile.SpawnPosition = "Top";
  Shoot(Script(missile, {.MissilePerShot = 3, .MissilePerWidth = 50}), {0, 0.3f, 0});
  std::vector<float> places;
  for (auto& ball : Flying()) {
    places.push_back(ball->Host().Position().x);
    EXPECT_EQ(ball->Host().Position().y, 1);
  }
  // A width of 50 is half a unit between neighbours, with the row centred on the shooter and the
  // rightmost made first.
  EXPECT_EQ(places, (std::vector<float>{0.5f, 0, -0.5f}));
}

TEST_F(MissileShooterTest, WaitsInTheTimeOfItsSide) {
  SetTimeScale(E_Team::Player, 0.5f);
  auto missile = Ball();
  missile.SpeedStartMin = missile.SpeedStartMax = 0;
  // At half speed the delay of 0.5 ends after 1 second, and the shots come at 1, 1.4 and 1.8. The
  // second script adds its one at 1.1, so there are three by 1.5, and Stop keeps back the one due
  // at 1.8.
  Shoot(Script(missile, {.StartDelay = 0.5f, .ShotCount = 3, .ShotDelay = 0.2f}));
  Loop::Run(0.9);
  EXPECT_EQ(Flying().size(), 0);
  Loop::Run(0.2);
  EXPECT_EQ(Flying().size(), 1);
  // Another script doesn't call off the first, Stop does.
  Shoot(Script(missile));
  Loop::Run(0.4);
  EXPECT_EQ(Flying().size(), 3);
  shooter->Stop();
  Loop::Run(1);
  EXPECT_EQ(Flying().size(), 3);
}

TEST_F(MissileShooterTest, IsSilentOnceItsRoomIsOver) {
  auto sounds = std::make_shared<SoundLibrary>();
  sounds->lengths["Sound/Se/Boom"] = 0.2f;
  // Lets real time go with the frames of the loop, so that the sound's 0.2 seconds pass as the
  // test steps.
  Time::SetRealClock([] { return Time::Now(Clock::Unscaled); });
  SoundManager::Instance().Initialize(sounds);
  shooter = Korvane::MissileShooter::Create(battle->MissileManager, E_Team::Player, nullptr);
  Shoot(Script(Ball(), {.ShotCount = 3, .ShotDelay = 1, .CreateSE = "Boom"}));
  Loop::Run(0.1);
  EXPECT_TRUE(SoundManager::Instance().IsSePlaying("Boom"));
  Loop::Run(0.8);
  // The next battle begins at 0.9, before the second shot is due at 1. At 1.1 its sound would
  // still be playing if the shooter had gone on.
  BattleManager next;
  next.Enter();
  Loop::Run(0.2);
  EXPECT_FALSE(SoundManager::Instance().IsSePlaying("Boom"));
}

TEST_F(MissileShooterTest, KeepsToItsChancesAndCooltimes) {
  auto script = Script(Ball(), {.id = 7, .MissileCooltime = 3000});
  Shoot(script);
  // The cooltime is in thousandths of a second: a shot after 2.9 is refused, one after 3.1 flies.
  Loop::Run(2.9);
  Shoot(script);
  EXPECT_EQ(Flying().size(), 1);
  Loop::Run(0.2);
  Shoot(script);
  EXPECT_EQ(Flying().size(), 2);
  Shoot(Script(Ball(), {.MissileProbability = 0}));
  EXPECT_EQ(Flying().size(), 2);

  // One that is owned by nobody cools down as well.
  auto homeless = Korvane::MissileShooter::Create(battle->MissileManager, E_Team::Player, nullptr);
  std::swap(shooter, homeless);
  Shoot(script);
  Loop::Run(10);
  // Counted anew, because missiles may have ended in those ten seconds.
  auto count = Flying().size();
  Shoot(script);
  EXPECT_EQ(Flying().size(), count + 1);
}

TEST_F(MissileShooterTest, GetsMissilesOfEachKindFromOnePool) {
  Shoot(Ball());
  Ptr first(First().Host());
  battle->MissileManager->ClearFieldMissile();
  EXPECT_FALSE(battle->MissileManager->IsExistMissile());
  EXPECT_FALSE(first->ActiveSelf());
  auto lob = Ball();
  lob.BulletType = "Parabola";
  Shoot(lob);
  // The same object comes back out of the pool, now with the component of the other bullet type.
  EXPECT_EQ(&First().Host(), first.Get());
  EXPECT_EQ(First().GetClass().name, "GoMissileParabola");
}

TEST_F(MissileShooterTest, SlowsASide) {
  // Minus 300 thousandths, so the ball comes 7 far in a second instead of 10.
  battle->MissileManager->SetGlobalSpeedModifier(E_Team::Player, -300);
  Shoot(Ball());
  Loop::Run(1);
  EXPECT_NEAR(First().Host().Position().z, 7, 0.2f);
}

}  // namespace
}  // namespace Korvane
