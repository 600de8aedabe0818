#include <ranges>
#include <regex>

#include "battle/ai/nc_wait_sync_manager.h"
#include "battle/ai/tree_node.h"
#include "battle/characters/character_components.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/shield_hp.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "engine/io/files.h"
#include "stage_test.h"

namespace Korvane {
namespace {

struct TaskOutcome {
  std::optional<bool> succeeded;
  float seconds = 0;
};
TaskOutcome taskOutcome;

// Runs its child once, and notes how and when that ends.
struct Timed final : TreeNode {
  MIXED_RECORD(Timed)
  FIELDS((std::shared_ptr<TreeNode>, child))
 protected:
  TreeStatus OnExecute() override {
    if (taskOutcome.succeeded) return TreeStatus::Running;
    if (auto result = child->Execute(Owner()); result != TreeStatus::Running)
      taskOutcome = {result == TreeStatus::Success, Elapsed()};
    return TreeStatus::Running;
  }
};
REGISTER_MIXED_RECORD(Timed);

// An empty room of thirteen cells by thirteen. In its middle an enemy that walks 2 units a second faces up;
// the hero stands 4 units to its right, and another enemy 3 to its left.
class TaskArena : public StageTest {
 public:
  float Right() const { return enemy->Position().x - middle.x; }
  float Up() const { return enemy->Position().z - middle.z; }
  float Moved() const { return std::hypot(Right(), Up()); }
  float ToHero() const { return glm::distance(enemy->Position(), hero->Position()); }
  float Yaw() const { return std::remainder(enemy->Host().Angles().y, 360.0f); }
  float Others() const { return static_cast<float>(battle->EnemyManager->FieldEnemies().size()) - 1; }
  float Shots() const { return static_cast<float>(_shots.size()); }
  template <class T>
  T Noted(const std::string& name) const {
    return enemy->TreeOwner()->Board().Get<T>(name);
  }

  Ptr<GoCharacterEnemy> enemy, other;
  Ptr<GoCharacterHero> hero;
  const glm::vec3 middle{0.5f, 0, -6.5f};
  float mostWarnings = 0, highest = 0;

 protected:
  void SetUp() override {
    AddRows();
    auto grid = std::make_shared<TextAsset>();
    for (int row = 0; row < 13; ++row) grid->Bytes += "1,1,1,1,1,1,1,1,1,1,1,1,1\n";
    assets.Add("Tile/Arena", grid);
    battle->EnemyManager = std::make_shared<Korvane::EnemyManager>(battle->MissileManager);
    battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
    battle->WaringGuide = std::make_shared<WarningAttackGuideManager>(battle->PrefabCache);
    battle->WaitSyncForAI = std::make_shared<NcWaitSyncManager>();
    for (int i = 0; i < 2; ++i) AddRoom({.StagePrefab = "Arena"});
    Enter(0);
    auto run = std::make_shared<SceneParam>();
    run->DataHero = HeroData();
    SetRun(run);
    auto created = battle->PlayerManager->CreateHeroAsync(run->DataHero, middle + glm::vec3(4, 0, 0));
    while (!created.Done()) Loop::Frame();
    hero = created.Get().Get();
    hero->SetInvincibilityMode(true);
    enemy = AddEnemy("Actor", middle);
    other = AddEnemy("Slime", middle - glm::vec3(3, 0, 0));
    enemy->StartAI();
    Loop::Run(0.1);
    enemy->SetAiTarget(hero.Get());
    enemy->Host().SetAngles({0, 0, 0});
  }

  // "NcOnce; NcIgnoreStun IgnoreStun=true": these tasks, one after the other.
  void Play(std::string_view tasks) {
    std::string children;
    for (auto& task : Split(tasks, ';')) {
      auto words = Split(Trim(task), ' ');
      children += fmt::format(R"({}{{"class": "{}")", children.empty() ? "" : ",", words[0]);
      for (auto& word : words | std::views::drop(1))
        children +=
            fmt::format(R"(, "{}": {})", Split(word, '=')[0], ReplaceAll(Split(word, '=')[1], "'", "\""));
      children += "}";
    }
    auto tree = std::make_shared<BehaviourTree>();
    tree->Root =
        ParseJson(R"({"class": "Timed", "child": {"class": "Sequence", "children": [)" + children + "]}}");
    taskOutcome = {};
    enemy->TreeOwner()->StartBehaviour(tree);
    for (int frame = 0; frame < 600 && !taskOutcome.succeeded; ++frame) Watch();
  }

  void Watch() {
    Loop::Frame();
    for (auto& missile : Flying()) _shots.insert(missile.Get());
    mostWarnings =
        std::max(mostWarnings, static_cast<float>(Object::FindAll<WarningAttackGuideBase>().size()));
    if (enemy) highest = std::max(highest, enemy->Position().y);
  }

 private:
  void AddRows() {
    auto actor = EnemyRow("Actor");
    actor.AI = "Idle";
    actor.Attack1 = "One";
    actor.Attack2 = "Three";
    actor.SummonKey1 = "Pair";
    actor.SpecialSkill1 = "Shell";
    rows.Add(actor);
    auto idle = std::make_shared<BehaviourTree>();
    assets.Add("BehaviourTree/Idle", idle);
    auto ball = Ball();
    ball.SpeedStartMin = ball.SpeedStartMax = 10;  // none is gone before all are counted
    rows.Add(ball);
    rows.Add<MissileScriptMaster>(
        {.id = 2, .Key = "One", .MissileId = "Ball", .MissilePerShot = 1, .ShotCount = 1});
    rows.Add<MissileScriptMaster>({.id = 3,
                                   .Key = "Three",
                                   .MissileId = "Ball",
                                   .AngleRange = 60,
                                   .MissilePerShot = 3,
                                   .ShotCount = 1});
    rows.Add<EnemySummonMaster>({.Key = "Pair", .Monster1 = "Spawn", .Monster2 = "Spawn"});
    auto spawn = EnemyRow("Spawn");
    spawn.AI = "Idle";
    rows.Add(spawn);
    rows.Add<EnemySpecialSkillMaster>({.Key = "Shell", .SkillType = "Shield", .Param1 = 301, .Param3 = 100});
    rows.Add<EnemySpecialSkillMaster>(
        {.Key = "ChainCharacterForAI", .SkillType = "ChainCharacter", .Param1 = 500});
  }

  std::set<GoMissileBase*> _shots;
};

struct TaskCase {
  const char* tasks;
  float (*measure)(TaskArena&);
  float expected;
  float tolerance = 0.01f;
};
void PrintTo(const TaskCase& line, std::ostream* out) { *out << line.tasks; }

#define OF(expression) []([[maybe_unused]] TaskArena& a) { return static_cast<float>(expression); }
constexpr auto TaskSeconds = OF(taskOutcome.seconds);
constexpr auto TaskHolds = OF(*taskOutcome.succeeded);

const TaskCase TaskCases[] = {
    // Along paths
    {"NcRunToTargetByPath StopByDistance=2", OF(a.ToHero()), 2, 0.5f},
    {"NcRunToTargetByPath StopTime=0.5 SpeedRate=2", OF(a.Right()), 2, 0.3f},
    {"NcMoveToClosestEnemy TargetTime=1 MoveSpeed=0.5", OF(a.Right()), 1, 0.2f},
    {"NcMoveToTargetTransform target='target' StopByDistance=3", OF(a.ToHero()), 3, 0.5f},
    {"NcMoveByCoordinate Coordinate=[0.5,0.8]", OF(a.Up()), 3.7f, 0.8f},
    // Straight
    {"NcMoveDirection Direction=[0,0,-1] TargetDistance=3", OF(a.Up()), -3, 0.2f},
    {"NcMoveDirection Direction=[0,0,1] StopType='Distance' TargetDistance=9 StopTime=1", TaskSeconds, 1,
     0.05f},
    {"NcMoveToTargetDirecton StopByDistance=1.5", OF(a.ToHero()), 1.5f, 0.1f},
    {"NcMoveToPosition Position=[0.5,0,-2.5] SpeedRate=2 DistanceThreshold=1", TaskSeconds, 1.5f, 0.2f},
    {"NcMoveToPosition Position=[0.5,0,-2.5] SpeedRate=0", OF(a.Up()), 4, 0.4f},
    {"NcRunForward RunDistance=300", OF(a.Up()), 3, 0.3f},
    {"NcRunForward IsBackward=true LookAtDirection=false SpeedRate=1 CheckStopTime=1", OF(a.Up()), -2, 0.2f},
    {"NcRunForward SpeedRate=4 CheckStopTime=1.2", OF(std::abs(a.Yaw())), 180, 10},
    {"NcWalkAround IsDirection4=true", OF(a.Up()), 0, 0.05f},
    // Wandering
    {"NcWalkAroundPath RestTime=1 LifeTime=0.5", TaskSeconds, 1.5f, 0.15f},
    {"NcRunawayFromTarget StopByDistance=6", OF(a.ToHero()), 6, 0.2f},
    {"NcRunBackward RunTarget='target' RunDistance=1.5", OF(a.ToHero()), 5.3f, 0.3f},
    {"NcEvadeMissile", TaskHolds, false},
    // Jumps and teleports
    {"NcJumpTarget DistanceMin=0.5 DistanceMax=0.5", OF(a.Right()), 2, 0.4f},
    {"NcJumpTarget DistanceMin=0.5 DistanceMax=0.5", TaskSeconds, 1, 0.1f},
    {"NcJumpForward DistanceMin=3 DistanceMax=3", OF(a.Up()), 3, 0.4f},
    {"NcJumpForward", OF(a.mostWarnings), 1},
    {"NcJumpAround IsDirection4Only=true DistanceMin=2 DistanceMax=2", OF(a.Moved()), 2, 0.4f},
    {"NcJumpToCoordinate Coordinate=[0.5,0.2]", OF(a.Up()), -3.7f, 0.8f},
    {"NcJumpVertical Time=1", OF(a.highest), 2.5f, 0.1f},
    {"NcDirectMoveAround SearchArea=3000", OF(a.Moved()), 2.6f, 0.7f},
    {"NcDirectMoveTarget SearchArea=1000", OF(a.ToHero()), 0.8f, 0.7f},
    {"NcDirectMoveByCoordinate Coordinate=[0.5,0.8]", OF(a.Up()), 3.7f, 0.8f},
    // Attacks
    {"NcShootClosestEnemy SkillIndex=2", OF(a.Shots()), 3},
    {"NcShootTarget", OF(a.Yaw()), 90, 1},
    {"NcShootForward", OF(a.Shots() + a.Yaw()), 1},
    {"NcShootForwardCombo AttackCount=3 AttackDelay=0.5", OF(a.Shots()), 3},
    {"NcShootWithoutMotion LifeTime=1.9 ShotDelay=0.5", OF(a.Shots()), 4},
    {"NcAttackLoop Time=1.2", TaskSeconds, 1.2f, 0.25f},
    {"NcAttackLoopCombo Time=2 RepeatTime=0.5", OF(a.Shots()), 4},
    {"NcAttackBBTarget target='nobody'", TaskHolds, true},
    // Summons
    {"NcSummon; Wait", OF(a.Others()), 3},
    {"NcSummonWithoutMotion LimitSummonCount=2; Wait; NcSummonWithoutMotion LimitSummonCount=2; Wait",
     OF(a.Others()), 3},
    {"NcSummonByCoordinate Positions=[[0.2,0.2]]; Wait", OF(a.Others()), 2},
    // What bosses do
    {"NcChangePhase PhaseIndex=2 HideSetting=true", OF(a.enemy->CharacterRoot->ActiveSelf()), false},
    {"NcChangePhase PhaseIndex=2 HideSetting=true; NcChangePhase", OF(a.enemy->CharacterRoot->ActiveSelf()),
     true},
    {"NcSpecialSkill; Wait", OF(a.enemy->ShieldHp->Current()), 301},
    {"NcSpecialSkill; Wait; NcDisableSpecialSkill", OF(a.enemy->ShieldHp->IsActive()), false},
    {"NcChainCharacter Enable=true; Wait", OF(a.other->IsChained()), true},
    {"NcChainCharacter Enable=true; Wait; NcChainCharacter", OF(a.other->IsChained()), false},
    {"NcBalrogHook LifeTime=1 PullSpeed=20", OF(a.ToHero()), 3, 0.2f},
    {"NcBalrogHook LifeTime=1", OF(a.Shots()), 0},
    // What it withstands
    {"NcIgnoreDamage IgnoreDotDamage=false", OF(a.enemy->IgnoreHitDamage && !a.enemy->IgnoreDotDamage), true},
    {"NcIgnoreDamage; NcIgnoreDamageByTime", OF(a.enemy->IgnoreHitDamage), false},
    {"NcIgnoreTargetingByTime Time=2", TaskSeconds, 2, 0.05f},
    {"NcIgnoreFreeze IgnoreFreeze=true", OF(a.enemy->IgnoreFreeze), true},
    {"NcIgnorePulling IgnorePulling=true", OF(a.enemy->IgnorePulling), true},
    {"NcIgnoreStun IgnoreStun=true", OF(a.enemy->IgnoreStun), true},
    {"NcIgnoreStopByDamage IgnoreStopByDamage=true", OF(a.enemy->IsStopByDamage()), false},
    {"NcPassEnemy", OF(a.enemy->Host().Layer() == Layer::EnemyFixed), true},
    {"NcPassEnemy; NcPassEnemy Enable=false", OF(a.enemy->Host().Layer() == Layer::Enemy), true},
    // Aiming and facing
    {"NcSetAttackTarget attackTarget='it' TargetTeam='Player'",
     OF(a.Noted<Ptr<Object>>("it") == &a.hero->Host()), true},
    {"NcSetDestination destination='there'", OF(a.Noted<glm::vec3>("there").z), -6.5f, 0.1f},
    {"NcSetDoorBB targetDoor='door'", OF(bool(a.Noted<Ptr<Object>>("door"))), true},
    {"NcLookAtClosestEnemy TargetTime=1 RotationSpeed=1", OF(a.Yaw()), 58, 2},
    {"NcLookAtTarget TargetTime=0 InvertDirection=true", OF(a.Yaw()), -90, 1},
    {"NcRotateAround", OF(a.Yaw()), 101, 2},
    {"NcRotateToAngle TargetAngle=120", OF(a.Yaw()), 117, 3},
    {"NcDirectionLock Enable=true LockAngleOffset=30; NcRotateToAngle TargetAngle=90 SpeedRate=0",
     OF(a.Yaw()), 30, 1},
    {"NcDirectionLock Enable=true Direction='Left'; NcLookAtClosestEnemy", OF(a.Yaw()), -90, 1},
    {"NcRandomDirection", OF(std::fmod(std::abs(a.Yaw()), 90.0f)), 45, 1},
    // Animations and barriers
    {"NcSpecialAnimation Index=2", TaskSeconds, 1, 0.15f},
    {"NcPlayAnimationWithDefaultName AnimationClipName='Win' StartDelay=0.5 EndDelay=1", TaskSeconds, 1.5f,
     0.1f},
    {"NcRegistWaitSync; NcWaitSync; NcWaitSync", TaskSeconds, 0, 0.1f},
    // Warnings
    {"NcWarningLine AngleRange=360 LineCount=8", OF(a.mostWarnings), 8},
    {"NcWarningLine LineCount=0 WarningTime=2", TaskSeconds, 2, 0.1f},
    {"NcWarningLineShoot SkillIndex=2", OF(a.mostWarnings * 10 + a.Shots()), 33},
    {"NcWarningFanShape FanAngle=60", OF(a.mostWarnings), 1},
    {"NcWarningGround IsShowMoveAnimation=true", TaskSeconds, 1.5f, 0.1f},
    {"NcWarningGroundLineFill", OF(a.mostWarnings), 1},
    {"NcWarningTrail", TaskSeconds, 2, 0.1f},
    {"NcWarningHead", TaskSeconds, 0},
    // Conditions
    {"NcCheckDistanceClosestEnemy Distance=4.5", TaskHolds, true},
    {"NcCheckDistanceTarget distance=3.5", TaskHolds, false},
    {"NcCheckEnemyCount Count=2 checkType='Equal'", TaskHolds, true},
    {"NcCheckHp HpPercent=96 checkType='Equal'", TaskHolds, true},
    {"NcCheckHp HpPercent=100", TaskHolds, false},
    {"NcCheckLocation WorldIndex=10011 StageIndex=1", TaskHolds, true},
    {"NcCheckLocation StageBattleGroupId=2", TaskHolds, false},
    {"NcCheckRaycastHit target='target' layerMask=['Obstacle']", TaskHolds, false},
    {"NcCheckAttackTarget target='target'", TaskHolds, true},
    {"NcCheckCcStatus", TaskHolds, false},
    {"NcIsExistTarget", TaskHolds, true},
    {"NcIsDamaged", TaskHolds, false},
    {"NcIsWallInFront", TaskHolds, false},
    {"NcDirectionLock Enable=true Direction='Left'; NcIsWallInFront CheckDistance=8", TaskHolds, true},
    {"NcShootWithoutMotion; Wait Time=0.2; NcCheckEvadeMissile", TaskHolds, true},
    {"NcCanMoveToDoor", TaskHolds, false},
    {"NcTimeOut timeout=1 child={'class':'Wait','Time':5}", OF(taskOutcome.seconds + *taskOutcome.succeeded),
     1, 0.05f},
    // Events
    {"NcEventEnemyInvincible", OF(a.other->IsInvincibility()), true},
    {"NcEventLockChargeAttack", OF(BattleManager::Instance()->PlayerManager->DisableCharge), true},
    {"NcEventTimeScale targetTeam='Enemy' timeScale=0.5", OF(BattleTime::GetTimeScale(E_Team::Enemy)), 0.5f},
    {"NcEventTimeScale timeScale=0.5; NcEventTimeScale; Wait", TaskSeconds, 1, 0.1f},
};
#undef OF

class TaskKindTest : public TaskArena, public testing::WithParamInterface<TaskCase> {};

TEST_P(TaskKindTest, DoesWhatItsNameSays) {
  Play(GetParam().tasks);
  ASSERT_TRUE(taskOutcome.succeeded) << "it never ends";
  EXPECT_NEAR(GetParam().measure(*this), GetParam().expected, GetParam().tolerance);
}
INSTANTIATE_TEST_SUITE_P(Each, TaskKindTest, testing::ValuesIn(TaskCases));

TEST_F(TaskArena, DeathWaitsForTheTimer) {
  Play("NcIgnoreDeathTimer Time=3");
  enemy->ForceDamage(5000, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
  Loop::Run(2.8);
  EXPECT_FALSE(enemy->IsDie());
  Loop::Run(0.4);
  EXPECT_TRUE(enemy->IsDie());
}

TEST_F(TaskArena, AnEnemyRemovesItselfAfterItsDelay) {
  Play("NcForceDestroy DieAnimationDelay=1 PlayDieAnimation=false");
  Loop::Run(0.8);
  EXPECT_EQ(Others(), 1);
  Loop::Run(0.4);
  EXPECT_EQ(Others(), 0);
}

TEST_F(TaskArena, ABrokenShieldRecoversItsShareRoundedUp) {
  Play("NcSpecialSkill; Wait");
  enemy->ShieldHp->ForceBreak();
  Play("NcRecoveryShield RecoveryRate=0.5");
  EXPECT_EQ(enemy->ShieldHp->Current(), 151);
}

TEST_F(TaskArena, ABodyObjectIsShownForItsTime) {
  auto& horn = Object::Create("Horn", &enemy->Host());
  auto& objects = enemy->Host().Add<CharacterComponentObjectActivator>();
  objects._objects = {horn};
  objects.Clear();
  Play("NcActiveBodyObject StartDelay=0.5 AutoDeactiveTime=2");
  std::string seen;
  for (int i = 0; i < 7; ++i) {
    Loop::Run(0.4);
    seen += horn.ActiveSelf() ? '^' : '_';
  }
  EXPECT_EQ(seen, "_^^^^^_");
}

// ── Special skills ──

struct SpecialCase {
  EnemySpecialSkillMaster row;
  int damage;     // to its bearer, who has 1000 hit points
  float seconds;  // that pass then
  float (*measure)(TaskArena&);
  float expected;
};
void PrintTo(const SpecialCase& line, std::ostream* out) { *out << std::string(line.row.SkillType); }

#define OF(expression) []([[maybe_unused]] TaskArena& a) { return static_cast<float>(expression); }
const SpecialCase SpecialCases[] = {
    {{.SkillType = "DestroyClone", .TargetId = "Spawn", .Param1 = 3}, 5000, 2, OF(a.Others()), 4},
    {{.SkillType = "DestroyRandomClone", .TargetId = "Actor,Spawn", .Param1 = 2, .Param3 = 1},
     5000,
     2,
     OF(std::string_view(
            BattleManager::Instance()->EnemyManager->FieldEnemies().back()->DataEnemy()->Master->Key) ==
        "Spawn"),
     true},
    {{.SkillType = "TimeClone", .TargetId = "Spawn", .TimeValue = 1, .Param1 = 2}, 0, 4, OF(a.Others()), 4},
    {{.SkillType = "DestroyMissile", .TargetId = "Three", .TimeValue = 0.3f}, 5000, 1, OF(a.Shots()), 3},
    {{.SkillType = "DestroyExplosion", .TargetId = "Three", .TimeValue = 1.5f}, 5000, 1.2f, OF(a.Shots()), 0},
    {{.SkillType = "DestroyExplosion", .TargetId = "Three", .TimeValue = 1.5f}, 5000, 2, OF(a.Shots()), 3},
    {{.SkillType = "RepeatMissile", .TargetId = "One", .TimeValue = 1, .Param1 = 1},
     0,
     2.5f,
     OF(a.Shots()),
     3},
    {{.SkillType = "TagSkillLock"}, 0, 1, OF(BattleManager::Instance()->PlayerManager->IsTagLocked()), true},
    {{.SkillType = "TagSkillLock"},
     5000,
     3,
     OF(BattleManager::Instance()->PlayerManager->IsTagLocked()),
     false},
    {{.SkillType = "ChainCharacter", .Param1 = 500}, 0, 2, OF(a.enemy->IsChained()), true},
};
#undef OF

class SpecialSkillTest : public TaskArena, public testing::WithParamInterface<SpecialCase> {};

TEST_P(SpecialSkillTest, ActsByItself) {
  auto& line = GetParam();
  auto skill = line.row;
  skill.Key = "Special";
  rows.Add(skill);
  auto row = EnemyRow("Bearer");
  row.AI = "Idle";
  row.Attack1 = "One";
  row.SpecialSkill1 = "Special";
  rows.Add(row);
  auto& bearer = AddEnemy("Bearer", middle + glm::vec3(0, 0, 3));
  bearer.StartAI();
  Watch();
  if (line.damage > 0)
    bearer.ForceDamage(line.damage, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
  for (double end = Time::Now() + line.seconds; Time::Now() < end;) Watch();
  EXPECT_EQ(line.measure(*this), line.expected);
}
INSTANTIATE_TEST_SUITE_P(Each, SpecialSkillTest, testing::ValuesIn(SpecialCases));

// The hammers are hidden when the boss is set up, and touch only in the moment of their strike.
TEST_F(TaskArena, TheMillwrightsHammersHurt) {
  auto row = EnemyRow("Millwright");
  row.AI = "Idle";
  row.Attack1 = "One";
  rows.Add(row);
  enemy = AddEnemy("Millwright", hero->Position() - glm::vec3(-0.55f, 0, 1.2f));
  enemy->StartAI();
  Loop::Run(0.1);
  enemy->Host().SetAngles({0, 0, 0});
  hero->SetInvincibilityMode(false);
  int before = hero->Status()->Hp();
  Play("NcActiveBodyObject; Wait Time=0.25");
  EXPECT_EQ(hero->Status()->Hp(), before);
  Loop::Run(0.4);
  EXPECT_LT(hero->Status()->Hp(), before);
}

std::string TextOfFiles(const std::string& folder, std::string_view ending) {
  std::string text;
  for (auto& file : Files::List(folder, true))
    if (file.ends_with(ending)) text += Files::Read(folder + "/" + file).value();
  return text;
}

TEST(TaskKinds, EachIsInATreeOrALesson) {
  auto code = TextOfFiles("src/battle/ai", ".cpp");
  auto content = TextOfFiles("sandbox/content/Resources/BehaviourTree", ".json") +
                 TextOfFiles("sandbox/content/Resources/Prefabs/UI/Tutorial", ".txt");
  std::set<std::string> unused;
  std::regex registered(R"(REGISTER_MIXED_RECORD\((\w+)\))");
  for (std::sregex_iterator kind(code.begin(), code.end(), registered), end; kind != end; ++kind) {
    auto isFollowedBy = [&](const char* sign) { return content.find(kind->str(1) + sign) != content.npos; };
    if (!isFollowedBy("\"") && !isFollowedBy(" ") && !isFollowedBy("\n")) unused.insert(kind->str(1));
  }
  EXPECT_THAT(unused, testing::ElementsAre("NcSetDestination")) << "no task reads the place that it notes";
}

}  // namespace
}  // namespace Korvane
