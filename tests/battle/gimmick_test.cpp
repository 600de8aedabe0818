/*
 * Builds rooms around a gimmick and checks what it does over simulated time. Build stores a
 * creator as a template, writes a tile table and a grid that refer to it, enters the room and
 * publishes the game's start. The test then adds heroes, enemies or plain feet, lets the loop run
 * and looks at places, health, shots in flight or colliders. GimmickKindTest does so from a table
 * of cases, with a look every half second. Further tests bring clips and animators, read the
 * content's own tiles and rooms, or cover penalties, target marks and warning lines.
 */
#include "stage_test.h"

#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/go_bronze_gear_parts.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_gimmick_black_hole.h"
#include "battle/gimmicks/go_gimmick_boxes.h"
#include "battle/gimmicks/go_gimmick_fan.h"
#include "battle/gimmicks/go_gimmick_foot_traps.h"
#include "battle/gimmicks/go_gimmick_moving.h"
#include "battle/gimmicks/go_gimmick_pads.h"
#include "battle/gimmicks/go_gimmick_shooters.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "engine/core/text.h"
#include "engine/draw/particle_system.h"
#include "engine/io/files.h"
#include "engine/templates/template_file.h"
#include "support/slow_loader.h"

namespace Korvane {
namespace {

// A room of eleven cells by eleven with one gimmick of a test's own in its middle, at (0, 0, -5.5).
class GimmickTest : public StageTest {
 protected:
  // `set` fills in the creator's settings.
  template <class T>
  GoGimmickBase& Build(std::function<void(T&)> set = {}) {
    // The settings are filled in before the creator becomes a template, because the gimmick is
    // built from that template as the room is entered.
    auto creator = Object::CreateAsleep("Gimmick");
    auto& settings = creator->Add<T>();
    if (set) set(settings);
    return Build(creator);
  }
  GoGimmickBase& Build(Keep<Object> creator) {
    // The path is put together from the table: the row "Tested" has the number 2 and the folder
    // "Gimmick/", and the grid has its one 2 in the sixth column of the sixth row, which is the
    // middle.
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
    // Only the game's start is published here. A gimmick that waits for OnBattleStart stands still
    // until the test publishes that too.
    battle->OnGameStart.Publish();
    return *Ground().Gimmicks().at(0);
  }
  void AddText(const std::string& path, std::string bytes) {
    auto text = std::make_shared<TextAsset>();
    text->Bytes = std::move(bytes);
    assets.Add(path, text);
  }
  // As a file has it, with single quotes.
  static Keep<Object> Described(const std::string& text) {
    // Every single quote becomes a double one, so the text cannot hold an apostrophe of its own.
    return ReadTemplate(ParseJson(ReplaceAll(text, "'", "\"")), "Gimmick");
  }
  // A player of a clip of one second, in which its object rises from 0 to 1.
  static AnimationClipPlayer& AddRising(Object& object, std::vector<AnimationEvent> events = {}) {
    // The height of the object tells how far the clip has played: y is 0.4 after 0.4 seconds and
    // stays between 0 and 1. Tracks and events have to be in place before Finish.
    auto clip = std::make_shared<Clip>();
    clip->Tracks["position.y"] = Curve::Linear(0, 0, 1, 1);
    clip->Events = std::move(events);
    clip->Finish();
    auto& player = object.Add<AnimationClipPlayer>();
    player._animationClip = clip;
    return player;
  }
  // The foot trap of that name is a plate with the looks of T.
  template <class T>
  T& AddPlate(const std::string& name) {
    // The component is added after the plate went into the template, and callers go on to fill in
    // its fields. This works because the template holds this same object, and it has to be done
    // before Build makes the room.
    auto plate =
        Described("{'layer': 'Trap', 'BoxCollider': {'isTrigger': true}, 'CollisionEventHandler': {}}");
    assets.Add("Prefabs/FootTrap/" + name, std::make_shared<Template>(plate));
    return plate->template Add<T>();
  }
  // The script "Dart" flies 0.01 units a second, "Bolt" 10.
  void AddScripts() {
    auto quick = Ball();
    quick.MissileId = "Quick";
    rows.Add(quick);
    rows.Add<MissileScriptMaster>(
        {.id = 3, .Key = "Bolt", .MissileId = "Quick", .MissilePerShot = 1, .ShotCount = 1});
    // At this speed a shot is still in the air many seconds later, so counting the missiles in
    // flight tells how many were fired. It ignores obstacles, so that none of them ends its flight
    // early.
    auto slow = Ball();
    slow.SpeedStartMin = slow.SpeedStartMax = 1;
    slow.IgnoreObstacle = 1;
    rows.Add(slow);
    rows.Add<MissileScriptMaster>(
        {.id = 2, .Key = "Dart", .MissileId = "Ball", .MissilePerShot = 1, .ShotCount = 1});
  }
  // A foot sets off what looks for the player's layer and tag but has no health or control of its
  // own. Being kinematic, it stays where it is put.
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
  // A Ptr turns false once its object is destroyed, which is how these tests see that a gimmick is
  // gone.
  Ptr chest = Build<GimmickCreatorRandomBox>([](auto& settings) { settings.Hp = 1; });
  Shoot(Script(Ball()), middle + glm::vec3(0, 0.5f, -3));
  Loop::Run(1);
  EXPECT_FALSE(chest);
  AddFoot(middle + glm::vec3(0, 0, -2));
  // The foot now stands between the shooter and the place of the opened chest. The shot must fly
  // past both, as neither the foot nor anything left of the chest may stop it.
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
  battle->MissileManager->InitializeAsync().Forget();
  // With 9 penetrations and a box that runs ahead, one wave could touch its target more than once.
  // It may still take only 1 of the 2 hit points, so the first leaves the box standing and the
  // second breaks it.
  auto wave = Ball();  // flies through, and the box that looks ahead of it follows
  wave.ObstacleForwardOnly = wave.IgnoreObstacle = 1;
  wave.Penetration = 9;
  auto shoot = [&] {
    Shoot(Script(wave), middle + glm::vec3(0, 0.5f, -3), middle + glm::vec3(0, 0.5f, 0));
    Loop::Run(1);
  };
  shoot();
  ASSERT_TRUE(box);
  EXPECT_TRUE(box->GetRawData()->IsVisible);
  shoot();
  EXPECT_FALSE(box);
  // The room's own record has to change along with the object, since the record is kept apart from
  // it.
  EXPECT_FALSE(Ground().GimmickStates().at(0)->IsVisible);
  EXPECT_EQ(battle->FieldDrop->FieldDropCount(), 1);
  battle->FieldDrop->CleanUp();
}

TEST_F(GimmickTest, IronBoxesBreakOnlyUnderTagSkillsAndChargeAttacks) {
  Ptr box = Build<GimmickCreatorFragileBox>([](auto& settings) {
    settings.Prefab = GimmickCreatorFragileBox::E_Prefab::Oak_2;
    settings.DestroyType = GimmickCreatorFragileBox::E_DestroyType::Shield;
    settings.Hp = 2;
  });
  // Fires one shot of the given type and tells whether the box still stands. From 2 hit points,
  // three normal shots take nothing, the tag skill takes one and the charge attack the last.
  auto survives = [&](DataMissile::E_AttackType type) {
    auto script = Script(Ball());
    script->SetAttackType(type);
    Shoot(script, middle + glm::vec3(0, 0.5f, -3));
    Loop::Run(1);
    return bool(box);
  };
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(survives(DataMissile::E_AttackType::Normal));
  EXPECT_TRUE(survives(DataMissile::E_AttackType::TagSkill));
  EXPECT_FALSE(survives(DataMissile::E_AttackType::ChargeSkill));
}

TEST_F(GimmickTest, WhatCirclesAroundSomebodyIsBesideHimAtOnce) {
  auto &hero = Object::Create("Hero"), &burr = Object::Create("Burr");
  hero.SetPosition({5, 0, 5});
  // No frame runs between this call and the check. The burr starts at the origin, about 7.1 units
  // from the hero, so Initialize itself must have put it beside him.
  Object::Create("Orbit").Add<GoAutoRotation>().Initialize(&hero, {burr}, {});
  EXPECT_LT(glm::distance(burr.Position(), hero.Position()), 2);
}

TEST_F(GimmickTest, WindBlowsThoseOfItsSide) {
  Build<GimmickCreatorFan>([](auto& settings) {
    settings.Direction = E_Direction4::Right;
    settings.ApplyTeam = E_Team::Enemy;
    settings.Speed = 30;
  });
  // All three tell something different: the first is in the wind and of its side, the second is of
  // its side but 3 units off the lane, and the hero is in the lane but of the other side.
  auto& inside = AddEnemy("Slime", middle + glm::vec3(2, 0, 0));
  auto& outside = AddEnemy("Slime", middle + glm::vec3(2, 0, 3));
  auto& hero = AddHero(middle + glm::vec3(4, 0, 0));
  Loop::Run(0.5);
  EXPECT_GT(inside.Position().x, 2.5f);
  EXPECT_NEAR(outside.Position().x, 2, 0.01f);
  EXPECT_NEAR(hero.Position().x, 4, 0.01f);
}

TEST_F(GimmickTest, SpikesStrikeAWhileAfterTheStep) {
  // The strike lasts from shortly after 0.5 to shortly after 1.5 seconds. Looks every 0.25 seconds
  // therefore see it at 0.75, 1, 1.25 and 1.5. The foot goes at 1 second, so no second warning
  // follows.
  auto& trap = Build<GimmickCreatorTriggerFootTrap>([](auto& settings) {
    settings.WarningTime = 0.5f;
    settings.ActiveTime = 1;
  });
  // The spikes are switched off until they strike, and the argument makes the search include such
  // objects.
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

TEST_F(GimmickTest, NoSpikesStrikeBehindAResult) {
  auto& trap = Build<GimmickCreatorTriggerFootTrap>([](auto& settings) { settings.WarningTime = 0.5f; });
  AddFoot(middle);
  Loop::Run(0.25);
  // This falls in the middle of the warning. The look comes at 0.75 seconds, when the spikes would
  // have been up since 0.5.
  battle->OnGameEnd.Publish();
  Loop::Run(0.5);
  EXPECT_FALSE(trap.Host().GetInChildren<GoTrapGround>(true)->Host().ActiveSelf());
}

// ── Each kind ──

// A gimmick, somebody near it, and what is seen every half second from the first quarter of a second on.
struct GimmickCase {
  enum class Guest { Nobody, Foot, Enemy, Hero };
  enum class Seen { Shots, Traps, TrapPlace, OwnPlace, GuestPlace, GuestSpeed, GuestHp };
  // The part of the creator's class name after "GimmickCreator".
  const char* kind;
  // The inside of a JSON object with single quotes and without its braces, which the test puts
  // around it.
  const char* settings;
  Guest guest;
  float guestAt;  // units to the right; so are all places
  Seen seen;
  // One value for each look; their number also decides how long the case runs. The value with
  // index 2 belongs to 0.25 + 2 * 0.5 = 1.25 seconds.
  std::vector<float> expected;
  const char* children = "[]";
  size_t offAfter = 0;  // looks, after which it is switched off; 0 for never
};
// GoogleTest finds this function by the type of its argument and uses it to name a failing case by
// kind and settings, where it would otherwise print raw bytes.
void PrintTo(const GimmickCase& line, std::ostream* out) { *out << line.kind << " " << line.settings; }

class GimmickKindTest : public GimmickTest, public testing::WithParamInterface<GimmickCase> {
 protected:
  // A foot is no character and leaves _guest empty. A case that looks at the guest's place, speed
  // or health therefore needs an enemy or a hero.
  void AddGuest() {
    using enum GimmickCase::Guest;
    auto place = middle + glm::vec3(GetParam().guestAt, 0, 0);
    if (GetParam().guest == Foot) AddFoot(place);
    if (GetParam().guest == Enemy) _guest = AddEnemy("Slime", place);
    if (GetParam().guest == Hero) _guest = AddHero(place);
  }

  // Reduces what the case watches to one number. Places are x alone, which equals the distance
  // from the gimmick's first place, as the middle of the room has x = 0.
  float Look(GoGimmickBase& gimmick) const {
    using enum GimmickCase::Seen;
    auto traps = gimmick.Host().GetAllInChildren<GoTrapGround>();
    switch (GetParam().seen) {
      case Shots:
        return static_cast<float>(Flying().size());
      case Traps:
        return static_cast<float>(
            std::ranges::count_if(traps, [](auto* trap) { return trap->_collider->Enabled(); }));
      case TrapPlace:
        // Needs at least one trap below the gimmick and follows the first of them.
        return traps.at(0)->Host().Position().x;
      case OwnPlace:
        return gimmick.Position().x;
      case GuestPlace:
        return _guest->Position().x;
      case GuestSpeed:
        return _guest->MoveSpeed();
      case GuestHp:
        return static_cast<float>(_guest->CurrentHp());
    }
    return 0;
  }

 private:
  Ptr<GoCharacterBase> _guest;
};

TEST_P(GimmickKindTest, KeepsItsTimes) {
  AddScripts();
  // The 500 halves a speed of 2 to 1. The effect lasts just 0.5 seconds, so a guest who still has
  // speed 1 at 1.25 seconds shows that the tile renews it, and that renewing does not halve it
  // once more.
  rows.Add<TimeEffectMaster>({.SkillId = "MoveSpeedDownSlowTile",
                              .SkillCategory = "Harmful",
                              .SkillType = "MoveSpeed",
                              .SkillTypeParam = "Down",
                              .OverlapType = "IdOverwrite",
                              .Prob = 1000,
                              .Apply = "Percent",
                              .SkillValue = 500,
                              .Time = 0.5f});
  auto& line = GetParam();
  // Doubled braces come out as single ones, so a fan becomes {"GimmickCreatorFan": {...},
  // "children": []}, still with the single quotes of the case inside. Described turns those into
  // double ones.
  auto text = fmt::format(R"({{"GimmickCreator{}": {{{}}}, "children": {}}})", line.kind, line.settings,
                          line.children);
  auto& gimmick = Build(Described(text));
  battle->OnBattleStart.Publish();
  AddGuest();
  std::vector<float> seen;
  while (seen.size() < line.expected.size()) {
    // The first look comes at a quarter of a second, so the later ones fall between the half
    // seconds at which most delays end. A change that comes a frame late does not upset them.
    Loop::Run(seen.empty() ? 0.25 : 0.5);
    seen.push_back(Look(gimmick));
    // The look is taken before the gimmick is switched off, so the next value is the first one
    // that shows the effect. An offAfter of 0 matches no size here.
    if (seen.size() == line.offAfter) gimmick.DeActivate();
  }
  // Counts of shots and traps must be exact, as a miss would be at least 1 off. Places may be off
  // by up to a quarter of a unit.
  EXPECT_THAT(seen, testing::Pointwise(testing::FloatNear(0.25f), line.expected));
}

// Expected values follow from the settings. A tower with a StartDelay of 0.5 and a ShotDelay of 1
// fires at 0.5, 1.5 and 2.5 seconds, so the looks from 0.25 to 2.75 count 0, 1, 1, 2, 2, 3. A
// trigger trap that warns for 1 second and strikes for 0.5 is up from 1 to 1.5 and, under a foot
// that stays, from 2.5 to 3, which gives 0, 0, 1, 0, 0, 1.
std::vector<GimmickCase> GimmickCases() {
  using enum GimmickCase::Guest;
  using enum GimmickCase::Seen;
  // The MoveTrap waits until 0.5, does 2 units at 2 a second until 1.5, waits until 2 and is home
  // at 3. In the cases that are switched off, traps vanish by the next look, while a missile
  // already in the air flies on and keeps its count of 1.
  return {
      {"BlackHole",
       "'Prefab': '', 'ApplyTeam': 'Enemy', 'Speed': 20",
       Enemy,
       3,
       GuestPlace,
       {2.5f, 1.5f, 0.5f, 0}},
      {"BlackHole", "'Prefab': '', 'ApplyTeam': 'Player'", Enemy, 3, GuestPlace, {3, 3}},
      {"Fan",
       "'Direction': 'Right', 'ApplyTeam': 'Enemy', 'Speed': 20",
       Enemy,
       3,
       GuestPlace,
       {3.25f, 3.75f, 4.25f}},
      {"FootTrapAutoTimer",
       "'WarningTime': 1, 'ActiveTime': 1.1, 'DeActiveTime': 0.5",
       Nobody,
       0,
       Traps,
       {0, 0, 1, 0, 0, 0, 1}},
      {"TriggerFootTrap", "'WarningTime': 1, 'ActiveTime': 0.5", Foot, 0, Traps, {0, 0, 1, 0, 0, 1}},
      {"Jump", "'TargetPos': [3, -6, 0]", Enemy, 0, GuestPlace, {0.75f, 2.25f, 3, 3}},
      {"Teleport", "'TargetPos': [-4, -6, 0]", Hero, 0, GuestPlace, {-4, -4, -4}},
      {"Teleport", "'TargetPos': [-4, -6, 0]", Enemy, 0, GuestPlace, {0}},
      {"SlowTile", "'ApplyTeam': 'Enemy'", Enemy, 0, GuestSpeed, {1, 1, 1}},
      {"SlowTile", "'ApplyTeam': 'Player'", Enemy, 0, GuestSpeed, {2}},
      {"MoveTrap",
       "'Direction': 'Right', 'Speed': 200, 'StartDelay': 0.5, 'EndDelay': 0.5",
       Nobody,
       0,
       TrapPlace,
       {0, 0.5f, 1.5f, 2, 1.5f, 0.5f, 0}},
      {"MoveWall",
       "'Direction': 'Left', 'StartDelayTime': 0.5, 'ActiveEnterPosition': ['Down']",
       Nobody,
       0,
       OwnPlace,
       {0, -0.25f, -0.75f, -1.25f, -1.75f, -2, -2}},
      {"MissileTower",
       "'MissileInfos': [{'MissileScriptId': 'Dart', 'StartDelay': 0.5, 'ShotDelay': 1}]",
       Nobody,
       0,
       Shots,
       {0, 1, 1, 2, 2, 3}},
      {"MissileTower",
       "'StartActivate': false, 'MissileInfos': [{'MissileScriptId': 'Dart'}]",
       Nobody,
       0,
       Shots,
       {0, 0}},
      {"MissileTower",
       "'Direction': 'Right', 'MissileInfos': [{'MissileScriptId': 'Bolt', 'StartDelay': 0.5}]",
       Hero,
       5,
       GuestHp,
       {1000, 1000, 990}},
      {"SpawnMissileByTime",
       "'TargetPlayer': true, 'SpawnMissiles': [{'MissileScriptName': 'Bolt', 'SpawnDelay': 0.5}]",
       Hero,
       -5,
       GuestHp,
       {1000, 1000, 990}},
      {"MissileTowerTrigger",
       "'MissileInfos': [{'MissileScriptId': 'Dart', 'StartDelay': 0.5}]",
       Foot,
       3,
       Shots,
       {0, 1, 1, 1},
       "[{'layer': 'Trap', 'SphereCollider': {'radius': 4, 'isTrigger': true}, 'CollisionEventHandler': "
       "{}}]"},
      {"MissileTowerTrigger",
       "'MissileInfos': [{'MissileScriptId': 'Dart'}]",
       Foot,
       3,
       Shots,
       {0, 0},
       "[{'layer': 'Trap', 'SphereCollider': {'radius': 1, 'isTrigger': true}, 'CollisionEventHandler': "
       "{}}]"},
      {"SpawnMissileByTime",
       "'SpawnMissiles': [{'MissileScriptName': 'Dart', 'StartDelay': 0.5, 'SpawnDelay': 0.5, 'RepeatCount': "
       "3}]",
       Nobody,
       0,
       Shots,
       {0, 0, 1, 2, 3, 3}},
      {"SpawnTrapByTime", "'StartDelayTime': 0.5, 'SpawnDelay': 0.5", Nobody, 0, Traps, {0, 0, 3, 6, 9, 9}},
      // Switched off on their way
      {"FootTrapAutoTimer",
       "'WarningTime': 0.5, 'ActiveTime': 2",
       Nobody,
       0,
       Traps,
       {0, 1, 0, 0, 0, 0, 0, 0, 0},
       "[]",
       2},
      {"TriggerFootTrap", "'WarningTime': 1", Foot, 0, Traps, {0, 0, 0, 0, 0}, "[]", 1},
      {"TriggerFootTrap", "'WarningTime': 0.5, 'ActiveTime': 2", Foot, 0, Traps, {0, 1, 0, 0, 0}, "[]", 2},
      {"SpawnTrapByTime",
       "'StartDelayTime': 0.5, 'SpawnDelay': 0.5",
       Nobody,
       0,
       Traps,
       {0, 0, 3, 0, 0},
       "[]",
       3},
      {"SpawnMissileByTime",
       "'SpawnMissiles': [{'MissileScriptName': 'Dart', 'SpawnDelay': 0.5, 'Loop': true}]",
       Nobody,
       0,
       Shots,
       {0, 1, 1, 1},
       "[]",
       2},
  };
}
// The cases are numbered by their place in the list, so a new one in the middle shifts the names
// of those behind it.
INSTANTIATE_TEST_SUITE_P(Each, GimmickKindTest, testing::ValuesIn(GimmickCases()));

// ── With clips and animators ──

TEST_F(GimmickTest, SpikesWithAnAnimatorGoThroughItsStates) {
  auto& look = AddPlate<GoGimmickTriggerFootTrap3D>("FootTrapTriggerBase");
  look._collider = look.Get<CollisionEventHandler>();
  look._animator = look.Host().Add<Animator>();
  auto& animator = *Build<GimmickCreatorTriggerFootTrap>().Get<Animator>();
  auto& foot = AddFoot(middle);
  Loop::Run(0.1);
  // The foot leaves while the trap is still warning. The strike has to come all the same, and
  // after it the trap has to rest.
  foot.Destroy();
  // Each state is checked before its seconds run: Ready at 0.1, Attack at 2.1 and Normal at 3.1
  // seconds.
  for (auto [state, seconds] : {std::pair("Ready", 2.0), {"Attack", 1.0}, {"Normal", 0.0}}) {
    EXPECT_EQ(animator.CurrentState().NameHash, Animator::Hash(state)) << state;
    Loop::Run(seconds);
  }
}

TEST_F(GimmickTest, SpikesWithAClipWarnAgainUnderAFootThatStays) {
  auto& look = AddPlate<GoGimmickTriggerFootTrapAnimation>("FootTrapTriggerBase");
  look._collider = look.Get<CollisionEventHandler>();
  look._animation = AddRising(Object::Create("Spikes", &look.Host()));
  auto& spikes = *Build<GimmickCreatorTriggerFootTrap>().Host().Find("Spikes");
  auto& foot = AddFoot(middle);
  std::vector<float> heights;
  // The looks come at 0.5, 1.5 and so on to 6.5 seconds. The clip holds at 0.4 while it warns,
  // from 0 to 2 and from 3 to 5, and is at 1 during the strikes at 2.5 and 5.5. The foot goes at
  // 3.5, within the second warning, so that strike still comes and the spikes are down at 6.5.
  for (int second = 0; second < 7; ++second) {
    Loop::Run(second == 0 ? 0.5 : 1);
    heights.push_back(spikes.LocalPosition().y);
    if (second == 3) foot.Destroy();
  }
  EXPECT_THAT(heights,
              testing::Pointwise(testing::FloatNear(0.01f), {0.4f, 0.4f, 1.0f, 0.4f, 0.4f, 1.0f, 0.0f}));
}

TEST_F(GimmickTest, TimedSpikesWithAClipSinkWhenSwitchedOff) {
  auto& look = AddPlate<GoGimmickFootTrapAutoTimer>("FootTrapAutoBase");
  look._animation = AddRising(Object::Create("Spikes", &look.Host()));
  auto& trap = Build<GimmickCreatorFootTrapAutoTimer>([](auto& settings) { settings.ActiveTime = 2; });
  // The waits add up: the first look is at 0.5 seconds, during the warning, and the second at 1.7,
  // with the spikes fully out. Only 0.1 seconds after the switch they must be back at 0.
  auto heightAfter = [&](double seconds) {
    Loop::Run(seconds);
    return trap.Host().Find("Spikes")->LocalPosition().y;
  };
  EXPECT_NEAR(heightAfter(0.5), 0.4f, 0.01f);
  EXPECT_NEAR(heightAfter(1.2), 1, 0.01f);
  trap.DeActivate();
  EXPECT_EQ(heightAfter(0.1), 0);
}

TEST_F(GimmickTest, AnAnimatedTowerShootsAtTheMomentOfItsAttack) {
  AddScripts();
  assets.Add("MissileTower/Statue",
             std::make_shared<Template>(Described("{'Animator': {}, 'CharacterAnimation': {}, "
                                                  "'GoGimmickMissileTower': {'_characterAnimation': '/'}}")));
  // The trigger leads from any state to Attack1, which goes back to Idle when its clip is over.
  // The clip calls OnAttackEvent half a second in.
  auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(R"({
    "Parameters": ["trigger Attack1"],
    "Clips": {"Rest": {"Length": 1}, "Spit": {"Length": 1, "Events": [{"Time": 0.5, "Function": "OnAttackEvent"}]}},
    "Layers": [{"States": [{"Name": "Idle", "Clip": "Rest"}, {"Name": "Attack1", "Clip": "Spit", "Next": [{"To": "Idle"}]}],
                "Any": [{"To": "Attack1", "When": "Attack1"}]}]})"));
  graph->Finish();
  auto& tower = Build<GimmickCreatorMissileTower>([](auto& settings) {
    settings.Prefab = "Statue";
    settings.MissileInfos = {{.MissileScriptId = "Dart", .StartDelay = 0.5f}};
  });
  tower.Get<Animator>()->SetGraph(graph);
  // The start delay ends at 0.5 seconds and the clip's event comes half a second later, at about
  // 1. At 0.9 the attack is under way but nothing may fly yet.
  Loop::Run(0.9);
  EXPECT_TRUE(Flying().empty());
  Loop::Run(2);
  EXPECT_EQ(Flying().size(), 1u);
}

TEST_F(GimmickTest, AChestsClipShowsItsEffectAndTakesItAlong) {
  battle->FieldDrop = std::make_shared<FieldDropManager>();
  battle->FieldDrop->InitializeAsync(0).Forget();
  auto chest = Described("{'layer': 'Obstacle', 'BoxCollider': {}, 'GoGimmickRandomBox': {}}");
  auto& lid = Object::Create("Lid", &Object::Create("Model", &*chest));
  auto& look = *chest->Get<GoGimmickRandomBox>();
  // The event at half the clip asks for the effect by name, and the effect's own duration of 5
  // seconds is longer than the clip.
  look._boxAnimation =
      AddRising(lid, {{.Function = "OnAnimationEffectEvent", .Time = 0.5f, .Text = "Glitter", .Float = 1}});
  look._characterAnimation = lid.Add<CharacterAnimation>();
  look._player = AddRising(Object::Create("Dust", &*chest));
  assets.Add("Prefabs/GoGimmickRandomBox", std::make_shared<Template>(chest));
  assets.Add("Effect/Glitter", std::make_shared<Template>(Described("{'ParticleSystem': {'duration': 5}}")));
  Ptr box = static_cast<GoGimmickRandomBox&>(Build<GimmickCreatorRandomBox>());

  // The box cannot be hit from here on, and showing it has to bring that back. The clip takes a
  // second, so the collider is still off at 0.6 seconds and on at 1.2.
  box->CollisionHandler()->Deactivate();
  box->ShowAnimationAsync().Forget();
  for (bool canBeHit : {false, true}) {
    Loop::Run(0.6);
    EXPECT_EQ(box->Get<Collider>()->Enabled(), canBeHit);
  }
  box->OpenAsync(GoGimmickRandomBox::E_RewardType::Heal, 10).Forget();
  Loop::Run(0.8);
  EXPECT_TRUE(box->Host().GetInChildren<ParticleSystem>());
  // Long enough for the box to go away with its effect. The log is searched afterwards because a
  // task that goes on after that and reaches for a destroyed object would show up only there.
  Loop::Run(6);
  EXPECT_FALSE(box);
  EXPECT_FALSE(Logged("exception") || Logged("MissingObject")) << testing::PrintToString(LogLines());
}

TEST_F(GimmickTest, AGateThatClosesLetsNobodyThrough) {
  Build<GimmickCreatorInvisibleBox>();
  auto& door = *Ground().Doors.at(0);
  int entries = 0;
  // The callback writes to a local variable, so the subscription must end with this scope; the
  // scoped one sees to that.
  ScopedSubscription watch = door.OnEnter.Subscribe([&] { ++entries; });
  EXPECT_FALSE(battle->IsAnyGateOpened());
  Ground().GateOpen();
  AddFoot(door.Host().Position());
  Loop::Run(0.2);
  EXPECT_TRUE(battle->IsAnyGateOpened());
  // Reads the count and sets it back to 0 in one step. The foot stays in the doorway, so an entry
  // counted after the gate has closed would be seen below.
  EXPECT_GT(std::exchange(entries, 0), 0);
  Ground().GateClose();
  Loop::Run(0.2);
  EXPECT_FALSE(battle->IsAnyGateOpened());
  EXPECT_EQ(entries, 0);
}

TEST_F(GimmickTest, AHeroWhoIsTaggedOutWhileTeleportedStaysHidden) {
  Build<GimmickCreatorTeleport>([](auto& settings) { settings.TargetPos = {-4, -6, 0}; });
  auto& hero = AddHero(middle);
  Loop::Run(0.5);
  // At this moment the teleport itself has the hero hidden. Its end must not show him again, since
  // he has been tagged out in the meantime.
  hero.SetInvisible();
  Loop::Run(1);
  EXPECT_FALSE(hero.CharacterRoot->ActiveSelf());
}

TEST_F(GimmickTest, AHeroWhoDiesWhileTeleportedIsSeenButNotControlled) {
  Build<GimmickCreatorTeleport>([](auto& settings) { settings.TargetPos = {-4, -6, 0}; });
  auto& hero = AddHero(middle);
  int controls = 0;
  hero.OnControlOn.Subscribe([&] { ++controls; });
  Loop::Run(0.5);
  EXPECT_FALSE(hero.CharacterRoot->ActiveSelf());
  // Far more than the hero's health, so he dies halfway through the teleport. Its end still has to
  // show his body but must not give control back.
  hero.ForceDamage(100000, {E_DamageType::DotDamage_Poison}, false, E_ElementType::Neutral);
  Loop::Run(1);
  EXPECT_TRUE(hero.CharacterRoot->ActiveSelf());
  EXPECT_EQ(controls, 0);
}

// Once in the lane, out of it and in again, before the first shot.
TEST_F(GimmickTest, ATowerShootsOnceAtWhoWaversAtTheEdgeOfItsLane) {
  AddScripts();
  Build(
      Described("{'GimmickCreatorMissileTowerTrigger': {'Cooltime': 2, 'MissileInfos':"
                " [{'MissileScriptId': 'Dart', 'StartDelay': 0.5}]}, 'children': [{'layer': 'Trap',"
                " 'SphereCollider': {'radius': 1, 'isTrigger': true}, 'CollisionEventHandler': {}}]}"));
  auto& foot = AddFoot(middle);
  // The trigger has a radius of 1, so 0 is inside and 4 outside. The two entries, at about 0 and
  // 0.2 seconds, could each start a shot of their own, at 0.5 and 0.7; the look at 1.3 must find
  // just one.
  for (float x : {0, 4, 0}) {
    foot.SetPosition(middle + glm::vec3(x, 0, 0));
    Loop::Run(0.1);
  }
  Loop::Run(1);
  EXPECT_EQ(Flying().size(), 1u);
}

TEST_F(GimmickTest, APartThatIsThrownWhileTheEnemiesStandStillFliesLater) {
  auto& boss = AddEnemy("Slime");
  auto& gear = Object::Create("Gear");
  gear.Add<SphereCollider>().isTrigger = true;
  auto& part = gear.Add<GoBronzeGearParts>();
  part._collisionEventHandler = gear.Add<CollisionEventHandler>();
  // The returned number is the key by which this same time scale is taken away again. While it is
  // 0 the part may not move, but its flight has to be kept and not lost.
  int stop = battle->TimeScale->SetTimeScale(E_Team::Enemy, 0);
  part.Initialize({4, 0, 0}, boss, 100);
  Loop::Run(0.5);
  battle->TimeScale->RemoveTimeScale(stop);
  Loop::Run(1);
  EXPECT_NEAR(gear.Position().x, 4, 0.3f);
}

TEST_F(GimmickTest, WhereATeleportLeadsTheHeroFightsByHimself) {
  Build<GimmickCreatorTeleport>([](auto& settings) { settings.TargetPos = {-4, -6, 0}; });
  auto& hero = AddHero(middle);
  int strikes = 0;
  hero.OnNormalAttackEnd.Subscribe([&] { ++strikes; });
  Loop::Run(0.5);
  // Keeps the slime from ending the test by killing him. Auto battle is off as well, so the
  // strikes counted have to come from the hero's own normal attack.
  hero.SetInvincibilityMode(true);
  AddEnemy("Slime", hero.Position() + glm::vec3(1, 0, 0));
  hero.SetAutoBattle(false);
  Loop::Run(3);
  EXPECT_GE(strikes, 2);
}

TEST_F(GimmickTest, AnInvisibleBoxIsInTheWay) {
  Build<GimmickCreatorInvisibleBox>();
  auto& walker = AddEnemy("Slime", middle - glm::vec3(2, 0, 0));
  walker.Move({1, 0, 0});
  Loop::Run(2);
  // At speed 2 the slime would get from -2 to 2 in these two seconds. The box ends at about -0.5,
  // and the slime's own size holds it a little before that.
  EXPECT_NEAR(walker.Position().x, -1, 0.4f);
}

TEST_F(GimmickTest, ABombCountsDownUnderItsWarningsAndLeavesAMonster) {
  battle->WaringGuide = std::make_shared<WarningAttackGuideManager>(battle->PrefabCache);
  AddScripts();
  Ptr box = Build<GimmickCreatorFragileBox>([](auto& settings) {
    using enum DestroyWarning::E_Kind;
    settings.Hp = 1;
    settings.DestroyMissileScriptId = "Dart";
    settings.DestroyDelay = 1.5f;
    settings.DestroyWarnings = {{.Kind = GroundBig}, {.Kind = GuideLine}, {.Kind = FanShape}};
    settings.DestroyEventType = GimmickCreatorFragileBox::E_DestroyEventType::Monster;
    settings.DestroyEventValue = "Slime";
  });
  // Gathers the open warnings, whether the box stands and the number of monsters, so that one
  // comparison covers all of them at the same moment.
  auto seen = [&] {
    return std::tuple(Object::FindAll<WarningAttackGuideBase>().size(), bool(box),
                      battle->EnemyManager->FieldEnemyCount());
  };
  Strike(middle, 1);
  Loop::Run(0.9);
  EXPECT_EQ(seen(), std::tuple(3, true, 0));
  EXPECT_TRUE(Flying().empty());
  int shots = 0;
  // Looks at every frame between 0.9 and 2.1 seconds, as the missile might come and go between two
  // single looks. The sum counts frames with something in the air, not missiles.
  for (double end = Time::Now() + 1.2; Time::Now() < end; Loop::Frame()) shots += !Flying().empty();
  EXPECT_GT(shots, 0);
  EXPECT_EQ(seen(), std::tuple(0, false, 1));
}

TEST_F(GimmickTest, ABoxThatBreaksAfterTheFightHidesNoMonster) {
  Ptr box = Build<GimmickCreatorFragileBox>([](auto& settings) {
    settings.Hp = 1;
    settings.DestroyEventType = GimmickCreatorFragileBox::E_DestroyEventType::Monster;
    settings.DestroyEventValue = "Slime";
  });
  battle->Stage->Start();
  Loop::Run(0.5);
  // Without a finished fight the check for monsters below would say nothing, so the test stops
  // here if the stage is not complete.
  ASSERT_TRUE(battle->Stage->IsComplete());
  Strike(middle, 1);
  Loop::Run(1);
  EXPECT_FALSE(box);
  EXPECT_EQ(battle->EnemyManager->FieldEnemyCount(), 0);
}

TEST_F(GimmickTest, FireHurtsAgainEachSecondAndKillsEnemies) {
  Build<GimmickCreatorSpawnTrapByTime>([](auto& settings) {
    settings.StartDelayTime = 0;
    settings.SpawnDelay = 0.1f;
  });
  auto& hero = AddHero(middle);
  auto& enemy = AddEnemy("Slime", middle + glm::vec3(1, 0, 2));
  int killed = 0;
  enemy.OnDieBefore.Subscribe([&] { ++killed; }).AddTo(enemy.Life());
  battle->OnBattleStart.Publish();
  Loop::Run(2.6);
  // In 2.6 seconds the fire burns the hero three times for 10 each, although new traps keep coming
  // every 0.1 seconds at first. Overlapping fires must not add up.
  EXPECT_EQ(hero.CurrentHp(), 1000 - 3 * 10);
  EXPECT_EQ(killed, 1);
}

TEST_F(GimmickTest, TheDoorOpensWithTheLastFootprint) {
  // The gimmick's own cell is a print too, which makes two of them here. In a position y counts
  // cells upwards, so -6 is the row whose middle lies at z = -5.5.
  Build<GimmickCreatorEventFootPrint>([](auto& settings) { settings.Positions = {{3, -6, 0}}; });
  auto isOpenAfterStep = [this](float right) {
    AddFoot(middle + glm::vec3(right, 0, 0));
    Loop::Run(2);
    return Ground().Doors.at(0)->IsOpen();
  };
  // Opening the gate is not enough while prints are left: the door stays shut after the first step
  // and opens after the second.
  Ground().GateOpen();
  EXPECT_FALSE(isOpenAfterStep(0));
  EXPECT_TRUE(isOpenAfterStep(3));
}

TEST_F(GimmickTest, AutoBattleGoesOverTheFootprintsOfAWonRoom) {
  // The prints lie at x of 0, 3 and -3, the last two rows further down. The open door at the end
  // proves that the hero has gone over all of them by himself.
  Build<GimmickCreatorEventFootPrint>([](auto& settings) { settings.Positions = {{3, -6, 0}, {-3, -8, 0}}; });
  auto& hero = AddHero(middle + glm::vec3(0, 0, 3));
  hero.SetAi(nullptr);
  hero.SetAutoBattle(true);
  battle->IsRoomClear = true;
  Ground().GateOpen();
  EXPECT_FALSE(Ground().Doors.at(0)->IsOpen());
  Loop::Run(10);
  EXPECT_TRUE(Ground().Doors.at(0)->IsOpen());
}

TEST(GimmickKinds, EachStandsInARoom) {
  const std::string resources = "sandbox/content/Resources/";
  std::set<std::string> cells;
  // Gathers every cell number that occurs in a stage. Line ends are turned into commas first, so
  // that a single split gives all the cells.
  for (auto& file : Files::List(resources + "Tile", false))
    if (file.starts_with("Stage_"))
      for (auto& cell : Split(ReplaceAll(*Files::Read(resources + "Tile/" + file), "\n", ","), ','))
        cells.emplace(cell);
  std::string placed;
  auto tiles = Files::Read(resources + "Tile/TileData.csv").value();
  for (auto& line : Split(tiles, '\n')) {
    auto fields = Split(line, ',');
    // In a row the first field is the name, the second the number in the grids and the sixth the
    // type. Shorter rows are skipped before that field is read.
    if (fields.size() > 5 && fields[5] == "Gimmick" && cells.contains(fields[1]))
      placed += Files::Read(fmt::format("{}Gimmick/{}.template.json", resources, fields[0])).value();
  }
  // Goes over the registered classes, so a new kind of gimmick fails here until a stage holds one.
  // The quotes around the name matter: without them GimmickCreatorMissileTowerTrigger would also
  // count as GimmickCreatorMissileTower.
  for (auto* kind : ComponentClass::All())
    if (kind->name.starts_with("GimmickCreator") && kind->name != "GimmickCreatorBase")
      EXPECT_NE(placed.find(fmt::format("\"{}\"", kind->name)), placed.npos) << kind->name;
}

// Those that shoot, blow or burn to one side have cells to do it over.
TEST(GimmickKinds, EachActsIntoItsRoom) {
  const std::string resources = "sandbox/content/Resources/";
  std::map<std::string, glm::ivec3> ways;  // by the number of its cells
  auto tiles = Files::Read(resources + "Tile/TileData.csv").value();
  for (auto& line : Split(tiles, '\n')) {
    auto fields = Split(line, ',');
    if (fields.size() < 6 || fields[5] != "Gimmick") continue;
    // The direction is found as plain text, so the files must have exactly one space after the
    // colon. If a template held several, the first found in the order of the loop would stay, as
    // emplace does not overwrite.
    auto text = Files::Read(fmt::format("{}Gimmick/{}.template.json", resources, fields[0])).value();
    for (auto way : {E_Direction4::Up, E_Direction4::Down, E_Direction4::Left, E_Direction4::Right})
      if (text.find(fmt::format("\"Direction\": \"{}\"", EnumName(way))) != text.npos)
        ways.emplace(fields[1], ConvertWorld2DVectorInt(way));
  }
  // Keeps the test from passing empty: if the search stopped matching, the loop below would have
  // nothing to check.
  ASSERT_GT(ways.size(), 9);
  for (auto& file : Files::List(resources + "Tile", false)) {
    if (!file.starts_with("Stage_")) continue;
    std::map<std::pair<int, int>, std::string> cells;  // by row and column
    int row = 0;
    for (auto& line : Split(*Files::Read(resources + "Tile/" + file), '\n')) {
      int column = 0;
      for (auto& cell : Split(line, ',')) cells[{row, column++}] = cell;
      ++row;
    }
    // The cell three steps along the gimmick's direction has to exist, whatever it holds. Rows
    // count downwards and y upwards, hence the minus. In a grid of eleven columns a gimmick that
    // faces right may stand in column 7, as 10 is the last, but not in column 8.
    for (auto& [place, cell] : cells)
      if (auto way = ways.find(std::string(cell)); way != ways.end())
        EXPECT_TRUE(cells.contains({place.first - 3 * way->second.y, place.second + 3 * way->second.x}))
            << file << " row " << place.first << " column " << place.second;
  }
}

// ── Penalties ──

TEST_F(GimmickTest, PenaltiesStayWithTheirHeroUntilTheyEnd) {
  // Equal limits leave the roll a single outcome, so the test can expect exactly 101.
  rows.Add<StagePenaltyMaster>(
      {.id = 1, .Key = "Bruise", .PenaltyType = "RoomEnterDamage", .ParamMin = 101, .ParamMax = 101});
  rows.Add<StagePenaltyMaster>({.id = 2, .Key = "Apart", .PenaltyType = "TagLock"});
  rows.Add<StagePenaltyMaster>(
      {.id = 3, .Key = "Weak", .PenaltyType = "Attack", .ParamMin = 500, .ParamMax = 500, .ApplyCount = 1});
  AddRoom({.StagePrefab = "Stage_Shop_01"});
  Open();
  auto& players = *battle->PlayerManager;
  // A copy of the first hero's row under another id, which gives two different heroes with equal
  // values.
  auto friendOfHers = *RevenantMaster::Get(HeroId);
  friendOfHers.id = 2;
  rows.Add(friendOfHers);
  for (int id : {1, 2}) AddHero({0, 0, 0}, id);
  auto strength = [&] {
    std::vector<int> attacks;
    for (auto& hero : players.Heroes()) attacks.push_back(hero->Status()->Atk());
    // Sorted, because the test does not say which hero is hit. With an ApplyCount of 1 and a value
    // of 500, one attack is halved and stands first.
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
  // One penalty is let go by its object and the other by its key. Both ways have to undo the
  // effect and take it off the world's list.
  penalties.Release(weak);
  penalties.ReleaseByName("Apart");
  EXPECT_EQ(strength(), full);
  EXPECT_FALSE(players.IsTagLocked());
  EXPECT_TRUE(battle->DataWorld->StagePenalties().empty());

  // Initialize alone takes no health; the penalty for entering a room strikes when the game's
  // start is published.
  penalties.Initialize({penalty("Bruise")});
  battle->OnGameStart.Publish();
  for (auto& hero : players.Heroes()) EXPECT_EQ(hero->Status()->Hp(), hero->Status()->MaxHp() - 101);
}

TEST_F(GimmickTest, TwoCopiesOfOneHeroPayARelicsPriceOnce) {
  rows.Add<StagePenaltyMaster>({.id = 1, .Key = "Apart", .PenaltyType = "TagLock"});
  AddRoom({.StagePrefab = "Stage_Shop_01"});
  Open();
  for (int copy = 0; copy < 2; ++copy) AddHero({0, 0, 0});
  HeroSkillMaster ring{.HeroSkillId = "Ring", .SkillType = "Status", .PenaltyKey = "Apart", .MaxLevel = 1};
  auto relic = std::make_shared<DataHeroSkill>(std::make_shared<HeroSkillMaster>(ring));
  // The relic reaches both copies of the hero and its price is tied to it, so paying per hero
  // would leave two penalties in the list.
  battle->PlayerManager->AddHeroSkill(relic, true);
  EXPECT_EQ(battle->DataWorld->StagePenalties().size(), 1);
}

// ── Marks and warnings ──

TEST_F(GimmickTest, ATargetsMarkClosesInAnewUnlessItWasLetGoForAMoment) {
  auto& mark = Object::Create("Mark").Add<GoTargeting>();
  auto& ring = Object::Create("Ring", &mark.Host());
  mark._animation = &AddRising(ring);
  auto& enemy = AddEnemy();
  // How far the ring is as the mark comes back after so many seconds.
  auto backAfter = [&](double seconds) {
    // The first second lets the clip run to its end, so the ring stands at 1 when the mark is
    // hidden. After a gap of 0.03 seconds it must still be there, while after 0.5 the clip starts
    // anew and one frame leaves it near 0.
    mark.Targeting(&enemy);
    Loop::Run(1);
    mark.Hide();
    Loop::Run(seconds);
    mark.Targeting(&enemy);
    Loop::Frame();
    return ring.LocalPosition().y;
  };
  EXPECT_EQ(backAfter(0.03), 1);
  EXPECT_LT(backAfter(0.5), 0.5f);
}

TEST_F(GimmickTest, WhatStillLoadsAsTheBattleIsBrokenOffIsNotBuilt) {
  // Has to be in place before the black hole is asked for, so that its prefab is still loading
  // when the battle is abandoned.
  AssetServices::Loader = std::make_shared<SlowLoader>("Prefabs/GoGimmickBlackHole");
  auto made = AddEnemy().GetOrAdd<GimmickCreatorBlackHole>().CreateBlackHole();
  battle->Abandon();
  // Gives the slow load time to finish, so that a hole built late would be found.
  Loop::Run(1.5);
  EXPECT_TRUE(made.WasCancelled());
  EXPECT_TRUE(Object::FindAll<GoGimmickBlackHole>().empty());
}

TEST_F(GimmickTest, LinesBounceOffWalls) {
  // The walls are 1 thick, so their near faces lie at z = 5 and x = 5. From (0, 0, 1) the diagonal
  // meets the first at (4, 0, 5), turns back in z and meets the second at (5, 0, 4).
  AddBox(Layer::Wall, {0, 0, 5.5f}, {20, 2, 1});
  AddBox(Layer::Wall, {5.5f, 0, 0}, {1, 2, 20});
  auto path = [](int bounces) {
    return WarningAttackGuideBase::GetPathByRaycast({0, 0, 1}, glm::normalize(glm::vec3(1, 0, 1)),
                                                    MaskOf(Layer::Wall), bounces);
  };
  // The start is a point of the path as well: no bounce gives the start and the first hit, and one
  // bounce adds a third point.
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
