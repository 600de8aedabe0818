/*
 * Finds table columns that change nothing. Each sample shot is played once as it is and written
 * down as text, step by step; then the fields of the row are walked by reflection, each is given
 * other values, and the shot is played again. A column counts as working as soon as one value
 * makes one shot's text differ. This rests on a fight that runs exactly alike each time, so the
 * random seed, the clock and the sounds are set before every watch.
 */
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "engine/core/random.h"
#include "engine/reflect/json.h"
#include "skill_fight.h"
#include "support/sound_library.h"

// Whether a column of the missile tables does anything at all: a shot is watched with and without it.
namespace Korvane {
namespace {

struct Shot {
  MissileMaster Missile;
  MissileScriptMaster Script;
};

// A fixture made by hand as a plain object. Googletest doesn't run SetUp or TearDown for it, so
// the fight has to be ready after construction. Use a new one for each watch, as the text it
// collects is never emptied.
class WatchedFight final : public SkillFight {
 public:
  // All that can be seen and heard while a hero shoots at an enemy before a wall, or until it isn't what was
  // seen before.
  std::string Watch(const Shot& shot, const std::string* before = nullptr) {
    // The texts are compared for equality, so chance must fall the same way in every watch.
    Random::Seed(5);
    // Real time would differ between two runs; the loop's own time advances equally in both.
    Time::SetRealClock([] { return Time::Now(Clock::Unscaled); });
    auto sounds = std::make_shared<SoundLibrary>();
    // Long enough to be heard in the notes, which are taken every 0.1 seconds.
    sounds->lengths["Sound/Se/Blip"] = 0.2f;
    SoundManager::Instance().Initialize(sounds);
    battle->WaringGuide = std::make_shared<WarningAttackGuideManager>(battle->PrefabCache);
    battle->MissileManager->InitializeAsync().Forget();
    AddSpark();
    Begin();
    hero->SetInvincibilityMode(true);
    AddPost(Tag::Wall, Layer::Wall, 6);
    // Stands before the wall, so a shot that ignores obstacles still has something ahead to hit.
    AddPost(Tag::Obstacle, Layer::Obstacle, 5);
    auto damage =
        std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &hero->Host(), 0.0f, 500, 1.5f, 1.0f);
    damage->ElementType = E_ElementType::Fire;
    auto volley = [&] {
      hero->MissileShooter()
          ->ShootAsync({.ShootPos = {0, 1, 0.5f},
                        .Direction = {0.1f, 0, 1},
                        .MissileScript = Script(shot.Missile, shot.Script),
                        .DamageParameter = damage->Copy(),
                        .TargetPos = enemy->Position(),
                        .Target = enemy->Host()})
          .Forget();
    };
    volley();
    // A missile from the other side comes towards the hero, against the volley.
    enemy->MissileShooter()
        ->ShootAsync(
            {.ShootPos = {0, 1, 2.5f},
             .Direction = {0, 0, -1},
             .MissileScript = std::make_shared<DataMissileScript>("Bolt"),
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 1, &enemy->Host())})
        .Forget();
    // 1.8 seconds in steps of 0.1. The hero moves, turns and shoots again at 0.3, which shows
    // links to the shooter; the fight is won at 1.2 and he dies at 1.4, which shows what missiles
    // do then.
    for (int i = 0; i < 18; ++i) {
      if (i == 3) hero->Host().SetPosition({0.5f, 0, 0}), hero->Host().LookAt({5, 0, 2}), volley();
      if (i == 12) battle->OnBattleClear.Publish();
      if (i == 14) hero->Status()->InstantKill();
      Loop::Run(0.1);
      Note();
      // Once the notes are no longer a beginning of the earlier text, the two can't become equal,
      // so the rest is spared. The text returned is then cut short and good only for telling that
      // something differs.
      if (before && !before->starts_with(_seen)) break;
    }
    // Sound and clock outlive this object, so both are put back before the next fight.
    SoundManager::Instance().StopAll();
    Time::SetRealClock(nullptr);
    return _seen;
  }

 private:
  // Pure virtual in testing::Test, so the class couldn't be made without it.
  void TestBody() override {}
  void Note() {
    for (auto& missile : Flying()) {
      auto& object = missile->Host();
      Add(object.Position()), Add(object.Forward()), Add(object.LocalScale());
      _seen += fmt::format("{} {} ", EnumName(missile->MyTeam), object.ActiveInTree());
    }
    for (auto* each : std::initializer_list<GoCharacterBase*>{enemy, hero}) {
      Add(each->Position());
      _seen += fmt::format("{} {} ", each->CurrentHp(), each->IsAiPaused);
    }
    for (auto* warning : Object::FindAll<WarningAttackGuideBase>()) Add(warning->Host().LocalScale());
    // The whole list is written at each step, so a hit shows in every later line too.
    for (auto& damage : damages)
      _seen += fmt::format("{} {} {} ", damage->Damage, EnumName(damage->ElementType),
                           damage->Is(E_DamageType::MeleeMissile));
    _seen += fmt::format("{} {}\n", Sparks(), SoundManager::Instance().IsSePlaying("Blip"));
  }
  // Rounded to two decimals: a change that moves things by less than that passes unseen.
  void Add(glm::vec3 value) { _seen += fmt::format("{:.2f},{:.2f},{:.2f} ", value.x, value.y, value.z); }

  std::string _seen;
};

// The shots the columns are tried on. A column can show only where the others give it something to
// do: a lower limit of size needs a shot that shrinks, a sound on hitting an obstacle one that
// hits it. So each shot starts from the plain ball and adds such conditions.
std::vector<Shot> Shots() {
  MissileMaster ball{.MissileId = "Ball",
                     .Prefab = "Ball",
                     .BulletType = "Linear",
                     .DestroyMissileScript = "Dart",
                     .GuideAngle = 60,
                     .GuideCurveSpeed = 1,
                     .SkillRate = 1000,
                     .SpeedStartMin = 600,
                     .SpeedAccel = 200,
                     .LimitSpeedMin = 100,
                     .LimitSpeedMax = 900,
                     .LifeTime = 0.9f,
                     .Penetration = 3,
                     .Scale = 1000,
                     .ScaleAccel = 300,
                     .ScaleMin = 100,
                     .ScaleMax = 4000,
                     .Rotation = 300,
                     .RotationAccel = 100,
                     .RotationMin = -5000,
                     .RotationMax = 5000,
                     .SpeedStartMax = 600};
  // More than one missile and more than one round, so that the columns for spread, count and delay
  // matter.
  MissileScriptMaster volley{.AngleRange = 30, .MissilePerShot = 2, .ShotCount = 2, .ShotDelay = 0.1f};
  std::vector<Shot> shots{{ball, volley}};
  for (auto* kind : {"Parabola", "DirectTarget", "Lazer"}) {
    auto other = ball;
    other.BulletType = kind;
    if (other.BulletType == "Lazer") other.Prefab = "Missile/EnemyBeam";
    other.WarningTime = other.StartDelayTime = 0.3f;
    other.WarningRange = 2;
    other.DistanceMin = 500;
    other.DistanceMax = 1200;
    shots.push_back({other, volley});
  }
  auto busy = ball;  // turns around its start, shrinks and drops others
  busy.LifeTime = 0.4f;
  // Shrinks from 1000 to its lower limit of 300 in 0.28 seconds, within its life of 0.4.
  busy.ScaleAccel = -2500;
  busy.ScaleMin = 300;
  busy.MoveMissileScript = "Field";
  busy.MoveMissileStartDelay = busy.MoveMissileRepeatTime = 0.1f;
  busy.MoveMissileLimitCount = 2;
  busy.UseRotateAroundByStartPosition = busy.UseCustomPosition = 1;
  busy.CustomPositionX = 0.3f;
  busy.DestroySE = "Blip";
  shots.push_back({busy, {.UseAbsAngle = 1, .MissilePerShot = 2, .ShotCount = 1, .MissilePerWidth = 50}});
  auto pusher = ball;
  pusher.Penetration = 1;
  pusher.PenetrateMissileScript = "Bolt_Trail";
  pusher.PenetrateMissileScriptCount = 1;
  pusher.ForceKnockBack = 50;
  pusher.KnockbackRate = 1000;
  pusher.HitDamageSE = "Blip";
  volley.CreateSE = "Blip";
  shots.push_back({pusher, volley});
  // The shots hold copies, so the pusher keeps its sound, while the next shot is heard through the
  // missile's own column alone.
  volley.CreateSE = "";
  auto loud = ball;
  loud.Penetration = 0;
  loud.HitObstacleSE = "Blip";
  loud.IgnoreObstacle = 1;
  loud.CreateSE = "Blip";
  shots.push_back({loud, volley});
  return shots;
}

// Those that no shot here can show.
constexpr std::string_view unseen[] = {"id",
                                       "Key",
                                       "Desc",
                                       "MissileId",  // names
                                       "UseSpeedAccel",
                                       "UseScaleAnimation",
                                       "UseRotationAnimation",
                                       "MissileDestroyType",  // nothing reads them
                                       "MissileProperty1",
                                       "MissileProperty2",  // its skills
                                       "IgnoreChildSpawn",
                                       "IgnorePenetration",
                                       "IgnoreReflection",  // for the skills of others
                                       "IgnoreMissileBlocker",
                                       "IsAreaOfEffect",
                                       "FixEffectDirection",  // no blocker, no stagger, no art
                                       "CameraShakeTime",
                                       "HitCameraShakeTime",
                                       "HitCameraShakePower",
                                       "CreateCameraEffect",
                                       "DestroyCameraEffect"};

// The pointer to member chooses which of a shot's two rows is searched, so one function serves
// both tables.
template <class Row>
std::vector<std::string> ColumnsWithoutEffect(Row Shot::* row) {
  auto shots = Shots();
  std::vector<std::string> plain;
  // The unchanged shots are watched first, once each, as the measure for all changes below.
  for (auto& shot : shots) plain.push_back(WatchedFight().Watch(shot));
  auto changes = [&](const Field& field, const Value& value) {
    for (size_t i = 0; i < shots.size(); ++i) {
      // Copied anew, so one column differs at a time and no change carries over to the next.
      auto shot = shots[i];
      // Writes the value into the row at the field's offset, converted to the field's type, so a
      // new column is covered without being named here.
      ReadValue(value, field.type(), reinterpret_cast<char*>(&(shot.*row)) + field.offset);
      if (WatchedFight().Watch(shot, &plain[i]) != plain[i]) return true;
    }
    return false;
  };
  std::vector<std::string> idle;
  for (auto& field : TypeOf<Row>().fields()) {
    if (std::ranges::find(unseen, field.name) != std::end(unseen)) continue;
    // Several values, as one may be what the shot has already or may not matter. The ball speeds
    // up from 600 to 780 in its 0.9 seconds, so an upper limit of 700 shows, where one above 780
    // wouldn't.
    std::vector<Value> values{700, 1, 40, 0};
    if (field.type().kind == Type::Kind::NullableString)
      values = {"Field", "Blip", "Water", "Bottom", "Spark"};
    if (field.type().kind == Type::Kind::Float) values = {0.4, 2, 0};
    // Stops at the first value that shows, so a column that works costs few fights and an idle one
    // costs every value on every shot.
    if (std::ranges::none_of(values, [&](auto& value) { return changes(field, value); }))
      idle.emplace_back(field.name);
  }
  return idle;
}

TEST(EveryMissileColumn, ChangesSomeShot) {
  // Compares the list itself, so a failure names the idle columns.
  EXPECT_THAT(ColumnsWithoutEffect(&Shot::Missile), testing::IsEmpty());
  EXPECT_THAT(ColumnsWithoutEffect(&Shot::Script), testing::IsEmpty());
}

}  // namespace
}  // namespace Korvane
