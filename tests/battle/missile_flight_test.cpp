/*
 * Flies missiles of many kinds over a small stage and checks where each goes, what stops it and
 * when it ends. A test changes a ready-made missile row, shoots it with the helpers of its base
 * fixture, steps the game loop by a known time and then looks at what is still in the air. Where
 * the end of a flight matters, the test takes a Ptr to the missile or its object before the loop
 * runs and reads the last position from it afterwards. The shots share one missile manager, so
 * tests that shoot in rounds either clear the field or let the missile end between them.
 */
#include "battle/missiles/go_collision_attacker.h"
#include "battle/missiles/go_missile_laser.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "missile_test.h"

namespace Korvane {
namespace {

// The bounds for missiles reach 10 further out on x and z than those of the world, so a missile
// can leave the room for a while before it is out of bounds. The stage is taken off again in this
// destructor, which runs before that of the base.
struct MissileFlightTest : MissileTest {
  MissileFlightTest() {
    battle->Stage = std::make_shared<StageManager>();
    battle->Stage->BackgroundManager->WorldBound = {{-20, -1, -20}, {20, 100, 20}};
    battle->Stage->BackgroundManager->WorldBoundForMissile = {{-30, -1, -30}, {30, 100, 30}};
  }
  ~MissileFlightTest() override { battle->Stage = nullptr; }
  // Seconds until none flies any more.
  double TimeInTheAir() {
    // Counts in frames of 0.02 seconds, so results are exact only to a frame. The limit of 10
    // keeps a missile that never lands from hanging the test; the caller then sees about 10 and
    // fails on its number.
    double time = 0;
    while (battle->MissileManager->IsExistMissile() && time < 10) Loop::Frame(0.02), time += 0.02;
    return time;
  }
};

TEST_F(MissileFlightTest, EndsWithItsLifeAndMakesAnother) {
  rows.Add<MissileScriptMaster>(
      {.id = 9, .Key = "Splinter", .MissileId = "Ball", .MissilePerShot = 1, .ShotCount = 1});
  rows.Add<MissileMaster>(Ball());
  auto missile = Ball();
  missile.LifeTime = 0.5f;
  missile.DestroyMissileScript = "Splinter";
  SetTimeScale(E_Team::Player, 0.5f);
  Shoot(missile);
  // At half speed a life of 0.5 lasts a whole second: after 0.9 the first missile still flies,
  // after 1.2 the one it made has taken its place, with an inherit count of 1.
  Loop::Run(0.9);
  EXPECT_EQ(First().InheritCount(), 0);
  Loop::Run(0.3);
  EXPECT_EQ(First().InheritCount(), 1);
  battle->MissileManager->ClearFieldMissile();
  // A neutral missile is not slowed with the player's side, so 0.6 seconds are enough to outlast
  // the same life of 0.5.
  Shoot(Script(missile, {.IsTeamNeutral = 1}));
  Loop::Run(0.6);
  EXPECT_EQ(First().InheritCount(), 1);
  EXPECT_EQ(First().MyTeam, E_Team::Neutral);
  battle->MissileManager->ClearFieldMissile();
  Shoot(missile);
  // Ended by force like this, the missile makes no other one, although its row names a script for
  // its end.
  First().ForceDestroy(true);
  EXPECT_TRUE(Flying().empty());
}

TEST_F(MissileFlightTest, OneMissileShowsWhoseItIsEachTime) {
  auto& camera = Object::Create("Camera").Add<Camera>();
  camera.Host().SetAngles({90, 0, 0});
  auto missile = Ball();
  missile.Prefab = "Missile/Spit";
  // Enemy comes twice, with Player in between, so that a look left over from the side before would
  // show up in either direction.
  for (auto team : {E_Team::Enemy, E_Team::Player, E_Team::Enemy}) {
    shooter = Korvane::MissileShooter::Create(battle->MissileManager, team, &owner);
    Shoot(missile);
    Loop::Run(0.1);
    // The camera looks straight down from 10 above, a little beside the middle of the missile, so
    // the pixel at the centre of the picture lies on it.
    camera.Host().SetPosition(First().Host().Position() + glm::vec3(0.15f, 10, 0));
    auto picture = Screen::Capture();
    auto seen = picture->At(picture->Width() / 2, picture->Height() / 2);
    EXPECT_GT(seen.r, 0.5f);
    // Red is strong for both sides; it is the green that tells them apart, and it must be low for
    // the enemy's missile and not for the player's.
    EXPECT_EQ(seen.g < 0.3f, team == E_Team::Enemy);
    battle->MissileManager->ClearFieldMissile();
  }
}

TEST_F(MissileFlightTest, EndsAtTheRightTouch) {
  struct Case {
    const char* what;
    int penetration, ignoreWalls;
    std::vector<Tag> posts;
    int endsAt;  // counted from 1; 0 for at none
  };
  // A penetration of 1 lets the missile through one enemy, so "passes one" ends at the second post
  // and never gets to the third. Walls ignore that number: with 5 to spare it still ends at a
  // wall, unless IgnoreWalls is set, and even then an obstacle stops it.
  for (auto& [what, penetration, ignoreWalls, posts, endsAt] : std::vector<Case>{
           {"first", 0, 0, {Tag::Enemy, Tag::Enemy}, 1},
           {"passes one", 1, 0, {Tag::Enemy, Tag::Enemy, Tag::Enemy}, 2},
           {"own side", 0, 0, {Tag::Player, Tag::Enemy}, 2},
           {"wall", 5, 0, {Tag::Enemy, Tag::Wall}, 2},
           {"through walls", 5, 1, {Tag::Wall, Tag::Obstacle}, 2},
           {"through all", 5, 1, {Tag::Wall, Tag::Enemy}, 0},
       }) {
    std::vector<Ptr<Object>> objects;
    for (auto tag : posts) {
      auto layer = tag == Tag::Wall ? Layer::Wall : tag == Tag::Enemy ? Layer::Enemy : Layer::Obstacle;
      // The size is read before the post is added, so the posts stand at 3, 6, 9 and so on, in the
      // order of the list.
      objects.emplace_back(AddPost(tag, layer, 3.0f * static_cast<float>(objects.size() + 1)));
    }
    auto missile = Ball();
    missile.Penetration = penetration;
    missile.IgnoreWalls = ignoreWalls;
    Shoot(missile);
    // Taken while it flies, because its position is read below when it may have ended already.
    Ptr ball(First());
    Loop::Run(1.5);
    EXPECT_EQ(Flying().size(), endsAt == 0 ? 1 : 0) << what;
    // A missile that ended stays at the post that stopped it, 3 for the first and 6 for the
    // second. One that met nothing to stop it has come 15 far in 1.5 seconds.
    EXPECT_NEAR(ball->Host().Position().z, endsAt == 0 ? 15 : 3 * endsAt, 1) << what;
    battle->MissileManager->ClearFieldMissile();
    for (auto& object : objects) object->Destroy();
    // Lets a frame pass after the posts are destroyed, before the next case puts its own in the
    // same places.
    Loop::Frame();
  }
}

TEST_F(MissileFlightTest, MissesNobodyAtAnySpeed) {
  // With a depth of 0.1 the post fits between two positions of so fast a missile, so looking only
  // at where it stands in each frame would miss it. The log line expected below shows that its
  // position was adjusted on the way.
  AddPost(Tag::Enemy, Layer::Enemy, 5.3f).Get<BoxCollider>()->size.z = 0.1f;
  auto missile = Ball();
  missile.SpeedStartMin = missile.SpeedStartMax = 8000;
  Shoot(missile);
  Loop::Run(0.2);
  EXPECT_TRUE(Flying().empty());
  EXPECT_TRUE(Logged(">> adjust position for frame drop"));
}

// Its bounds are wider than the body: where they begin nothing is touched yet.
TEST_F(MissileFlightTest, StrikesARoundBodyAtAnySpeed) {
  auto& body = Object::Create("Body");
  body.SetLayer(Layer::Enemy);
  body.SetTag(Tag::Enemy);
  auto& capsule = body.Add<CapsuleCollider>();
  capsule.radius = 1;
  capsule.height = 4;
  auto missile = Ball();
  missile.SpeedStartMin = missile.SpeedStartMax = 4000;
  // The first shot flies 0.9 beside the axis and meets the round side at about z = -0.44, while
  // the bounds begin at -1. The second comes in over a corner of the bounds, at (-1, -1), and
  // meets the body at about (-0.71, -0.71).
  for (auto [place, angle] : {std::pair(glm::vec3(0.9f, 1, -4), 0), {{-3, 1, -3}, 45}}) {
    Shoot(Script(missile, {.UseAbsAngle = 1, .AbsAngle = angle}), place);
    Loop::Run(0.5);
    EXPECT_TRUE(Flying().empty()) << angle;
    battle->MissileManager->ClearFieldMissile();
  }
}

TEST_F(MissileFlightTest, DoesNotFollowTheNextOneInItsShootersBody) {
  auto orb = Ball();
  orb.SpeedStartMin = orb.SpeedStartMax = 0;
  orb.LinkParentMove = 1;
  auto& shooting = AddEnemy();
  shooter
      ->ShootAsync({.ShootPos = {0, 1, 1},
                    .MissileScript = Script(orb),
                    .DamageParameter =
                        std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &shooting.Host())})
      .Forget();
  // The orb has no speed of its own, so its way from x = 0 to 1 comes from its link to the shooter
  // alone.
  shooting.Host().SetPosition({1, 0, 0});
  Loop::Run(0.1);
  EXPECT_NEAR(First().Host().Position().x, 1, 0.01f);
  shooting.Status()->InstantKill();
  Loop::Run(2);
  // This has to be the very object of the dead shooter, or the test would prove nothing. It now
  // stands at x = 9, and an orb still linked to it would go there instead of staying at 1.
  ASSERT_EQ(&AddEnemy("Slime", {9, 0, 0}), &shooting);
  Loop::Run(0.1);
  EXPECT_NEAR(First().Host().Position().x, 1, 0.01f);
}

TEST_F(MissileFlightTest, FallsOnItsPlace) {
  auto missile = Ball();
  missile.BulletType = "DirectTarget";
  missile.SpawnPosition = "Bottom";
  missile.SpeedStartMin = missile.SpeedStartMax = 1500;
  Shoot(Script(missile), {0, 1, 0}, glm::vec3(3, 0, 4));
  Ptr ball(First().Host());
  EXPECT_NEAR(TimeInTheAir(), 1.41, 0.05);
  EXPECT_NEAR(glm::distance(ball->Position(), {3, 0, 4}), 0, 0.3f);

  // Somewhere around it, but in the room.
  missile.SpeedStartMin = missile.SpeedStartMax = 0;
  missile.UseAbsDistance = 1;
  missile.DistanceMin = 300;
  missile.DistanceMax = 500;
  // The place is drawn anew each time, hence twenty tries. Distances of 300 to 500 are 3 to 5
  // units, which is 4 give or take 1, and 5 to the right of x = 17 would be 22, beyond the bound
  // at 20.
  for (int i = 0; i < 20; ++i) {
    Shoot(Script(missile), {0, 1, 0}, glm::vec3(17, 0, 0));
    // Earlier missiles are not cleared away, so the newest is the last in the list.
    auto place = Flying().back()->Host().Position();
    EXPECT_LE(place.x, 20);
    EXPECT_NEAR(glm::distance(place, {17, 0, 0}), 4, 1.001f);
  }
}

TEST_F(MissileFlightTest, StrikesWhereItWasShotIfThereIsNoTarget) {
  auto strike = Ball();
  strike.BulletType = "DirectTarget";
  strike.SpeedStartMin = strike.SpeedStartMax = 0;
  strike.LifeTime = 0.1f;
  for (float x : {5.0f, -5.0f}) {  // the second one has the body of the first
    Shoot(Script(strike), {x, 1, 0});
    EXPECT_EQ(First().Host().Position().x, x);
    // Outlasts the life of 0.1, so that the body is free for the second strike.
    Loop::Run(0.3);
  }
}

TEST_F(MissileFlightTest, LandsOneBesideTheOther) {
  auto missile = Ball();
  missile.BulletType = "Parabola";
  missile.UseAbsDistance = missile.DistanceDivision = 1;
  missile.DistanceMin = 200;
  missile.DistanceMax = 600;
  Shoot(Script(missile, {.MissilePerShot = 3}));
  std::vector<Ptr<Object>> balls;
  for (auto& ball : Flying()) balls.emplace_back(ball->Host());
  Loop::Run(0.1);
  EXPECT_GT(balls[2]->Position().y, 1.5f);
  EXPECT_LT(TimeInTheAir(), 1);
  // DistanceDivision spreads the three evenly over 200 to 600, so they land at 2, 4 and 6 in the
  // order they were made.
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(balls[static_cast<size_t>(i)]->Position().z, 2 * (i + 1), 0.2f);
}

TEST_F(MissileFlightTest, LeavesTheGroundHoweverSlowlyTimeGoes) {
  auto missile = Ball();
  missile.BulletType = "Parabola";
  missile.DistanceMin = missile.DistanceMax = 1000;
  // Time stands still for the side at first, and the ball starts at height 0. It must not count as
  // landed while it cannot rise yet.
  SetTimeScale(E_Team::Player, 0);
  Shoot(Script(missile), {0, 0, 0}, glm::vec3(0, 0, 6));
  Loop::Run(0.1);
  ASSERT_EQ(Flying().size(), 1);
  Ptr ball(First().Host());
  SetTimeScale(E_Team::Player, 0.1f);
  // At a tenth of the speed a flight of 0.6 seconds takes 6, and still ends at its target.
  EXPECT_NEAR(TimeInTheAir(), 6, 0.2);
  EXPECT_NEAR(ball->Position().z, 6, 0.2f);
}

TEST_F(MissileFlightTest, ReachesAsFarAsABeamCan) {
  auto beam = Object::CreateAsleep("Beam");
  beam->SetLayer(Layer::Missile);
  beam->SetTag(Tag::Missile);
  auto& laser = beam->Add<GoMissileLaserAlt>();
  auto box = Object::CreateAsleep("Box");
  box->Add<GoCollisionAttacker>();
  auto& capsule = box->Add<CapsuleCollider>();
  capsule.axis = Axis::Z;
  capsule.isTrigger = true;
  beam->AddAsleep(box);

  AddPost(Tag::Enemy, Layer::Enemy, 5);
  AddPost(Tag::Enemy, Layer::Enemy, 8);
  AddPost(Tag::Obstacle, Layer::Obstacle, 11);
  AddPost(Tag::Wall, Layer::Wall, 15);
  using Kind = GoMissileLaserBase::PenetrationType;
  struct Case {
    Kind kind;
    int penetration;
    float length;
  };
  int number = 0;
  // The posts at 5, 8, 11 and 15 are met 0.25 before their middle. Without penetration the beam
  // ends at the first enemy, 4.75; with 1 at the second, 7.75; with 9 it gets as far as the wall,
  // 14.75. EnemyOnly passes both enemies and ends at the obstacle, 10.75, and All ends at the
  // wall.
  for (auto [kind, penetration, length] : {Case{Kind::Default, 0, 4.75f},
                                           {Kind::Default, 1, 7.75f},
                                           {Kind::Default, 9, 14.75f},
                                           {Kind::EnemyOnly, 0, 10.75f},
                                           {Kind::All, 0, 14.75f}}) {
    // Set before the copy below, since the missile is made from that copy and not from this
    // object. Each case also gets a path of its own.
    laser._penetrationType = kind;
    auto path = "Beam" + std::to_string(number++);
    assets.Add("Effect/" + path, std::make_shared<Template>(CopyAsleep(*beam)));
    auto missile = Ball();
    missile.Prefab = path;
    missile.BulletType = "Lazer";
    missile.Penetration = penetration;
    Shoot(missile);
    Loop::Run(0.1);
    EXPECT_NEAR(First().GetHitBoxPosition().z, length, 0.01f) << number;
    battle->MissileManager->ClearFieldMissile();
  }
}

}  // namespace
}  // namespace Korvane
