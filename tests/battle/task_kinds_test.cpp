/*
 * Plays behaviour-tree tasks, written as short strings, on an enemy or the hero in a simulated
 * battle, and checks what they leave behind. Play turns the string into JSON for a Sequence under
 * a Timed node, starts it on the acting character and runs frames until Timed writes the global
 * taskOutcome. A row of TaskCases pairs such a string with a preparation, a measure and the
 * expected number, and one parameterised test runs the rows. Behaviour that needs several steps or
 * its own scene is tested separately on the same fixture. The last two tests compare the
 * registered task classes with the content files and with the rows.
 */
#include <ranges>
#include <regex>

#include "arena.h"
#include "battle/ai/tree_node.h"
#include "battle/characters/character_components.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/gimmicks/go_vfx_trail.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/io/files.h"
#include "engine/navigation/navigation_grid.h"
#include "stick.h"
#include "support/sound_library.h"

namespace Korvane {
namespace {

// The result of the latest Play. An empty `succeeded` means that the tasks haven't ended, which is
// different from false, an end in failure; comparing the optional with false therefore also
// demands that they did end.
struct TaskOutcome {
  std::optional<bool> succeeded;
  float seconds = 0;
};
// Global because the Timed node is built from JSON, so the fixture holds no pointer through which
// to ask it. Play empties it before each run.
TaskOutcome taskOutcome;

// Runs its child once, and notes how and when that ends.
struct Timed final : TreeNode {
  // Together with the registration below, this lets the JSON that Play writes name the node by its
  // class and fill in `child`.
  MIXED_RECORD(Timed)
  FIELDS((Shared<TreeNode>, child))
 protected:
  TreeStatus OnExecute() override {
    // Once the outcome is noted the child is left alone, so the scene stays as the tasks left it
    // and a second run can't overwrite the time.
    if (taskOutcome.succeeded) return TreeStatus::Running;
    // Success and failure both count as an end. The time is noted in the same frame in which the
    // child stops running.
    if (auto result = child->Execute(Owner()); result != TreeStatus::Running)
      taskOutcome = {result == TreeStatus::Success, Elapsed()};
    // Running is returned even after the child has ended, so the tree doesn't see its root finish.
    return TreeStatus::Running;
  }
};
REGISTER_MIXED_RECORD(Timed);

// Carries no behaviour: it only makes an effect countable. Tasks that take an EffectName are given
// 'Mark', and Marks() then finds the instances by this type.
class Mark final : public Component {
  COMPONENT(Mark, Component)
};
REGISTER_COMPONENT(Mark);

// The fixture on which the tasks are played. It adds to Arena the choice of who acts, the props
// that some tasks need, and Play itself.
class TaskArena : public Arena {
 public:
  using Arena::Strike;

  // The box becomes a trigger, so bodies can overlap it instead of being stopped by its sides; an
  // enemy can thus stand in it and have something to leave.
  void LayTrap(glm::vec3 place) {
    auto& trap = AddBox(Layer::Trap, place, {1, 1, 1});
    trap.Get<BoxCollider>()->isTrigger = true;
    trap.Add<GoTrapGround>();
  }

  template <class T>
  T Noted(const std::string& name) const {
    // Reads the blackboard of whoever acts, so after LetHeroAct it is the hero's and not the
    // enemy's. The type must be the one that the task wrote under that name.
    return Doer().Board().Get<T>(name);
  }
  // Those above heads, on gimmicks too.
  float Marks() const {
    // Inactive marks don't count. The template made in SetUp is asleep, so it adds nothing, and a
    // warning that has been put away no longer counts either.
    return static_cast<float>(std::ranges::count_if(Object::FindAll<Mark>(),
                                                    [](auto* mark) { return mark->Host().ActiveInTree(); }));
  }
  // From here on Play and Noted use the hero's tree. Player control and his own AI are switched
  // off first, so that nothing but the played tasks steers him. It has to be called before Play,
  // which picks the tree's owner when it starts.
  void LetHeroAct() {
    battle->PlayerManager->ControlOn(false);
    hero->SetAi(nullptr);
    _isHerosTree = true;
  }
  // Rows and tests about buttons or lessons need this before Play, since the battle has no `UI`
  // from this fixture otherwise. The tutorial graph is set here because a row later reads the
  // animator's "TutorialType" from it.
  void AddInterface() {
    ui = Instantiate(*LoadTemplate("Prefabs/UI/BattleUI")).Get<BattleUI>();
    ui->_commonUIAnimator->SetGraph(ui->_animatorControllerTutorial);
    ui->TagButtonView()->InitializeAsync(hero, nullptr).Forget();
    battle->UI = ui;
  }
  // The second counts from this call and not from the start of the tasks. Rows call it in their
  // preparation, directly before Play, so the two nearly coincide. The timer is tied to the hero
  // and ends with him.
  void AfterASecond(std::function<void()> action) {
    Timer(1).Subscribe([action] { action(); }).AddTo(*hero);
  }

  // Counts attacks that have started, whether or not they hit; SetUp subscribes the counter.
  int heroAttacks = 0;
  Ptr<BattleUI> ui;

 protected:
  // Arena's part comes first, because the lines after it use the hero and the assets.
  void SetUp() override {
    Arena::SetUp();
    // Made asleep so that the template itself isn't a visible mark: a row that expects 0 marks
    // after the effect has gone would otherwise find one.
    auto mark = Object::CreateAsleep("Mark");
    mark->Add<Mark>();
    assets.Add("Effect/Mark", std::make_shared<Template>(mark));
    hero->OnNormalAttackStart.Subscribe([this] { ++heroAttacks; }).AddTo(*hero);
  }

  // As the enemy that acts from now on, looking up.
  void AddMillwright(glm::vec3 place) {
    // `enemy` is replaced by the new arrival, so Play and the measures act on it afterwards. A
    // test may call this several times, one body after another.
    auto row = EnemyRow("Millwright");
    row.AI = "Idle";
    row.Attack1 = "One";
    row.DefaultMoveSpeedForAnimation = 200;
    // The row is added only if the table doesn't have it yet, as a test that calls this three
    // times would otherwise add it three times.
    if (!EnemyMaster::GetOrDefault("Millwright")) rows.Add(row);
    enemy = AddEnemy("Millwright", place);
    enemy->StartAI();
    Loop::Run(0.1);
    // Set after the short run, so that any turn made in that tenth of a second is undone and the
    // hammers point in a known direction.
    enemy->Host().SetAngles({0, 0, 0});
  }

  // "NcOnce; NcIgnoreStun IgnoreStun=true": these tasks, one after the other.
  void Play(std::string_view tasks) {
    std::string children;
    for (auto& task : Split(tasks, ';')) {
      // The first word is the class, the others are fields. The splitting is plain: a value can't
      // contain a space, a semicolon or a second equals sign. That is why nested children are
      // written without blanks, as in children=[{'class':'Wait'}].
      auto words = Split(Trim(task), ' ');
      children += fmt::format(R"({}{{"class": "{}")", children.empty() ? "" : ",", words[0]);
      // Values go into the JSON as they are, with single quotes made double. "NcPlaySe
      // SeName='Roar' PlayCount=2" becomes {"class": "NcPlaySe", "SeName": "Roar", "PlayCount":
      // 2}; numbers, booleans and lists need no quotes.
      for (auto& word : words | std::views::drop(1))
        children +=
            fmt::format(R"(, "{}": {})", Split(word, '=')[0], ReplaceAll(Split(word, '=')[1], "'", "\""));
      children += "}";
    }
    auto tree = std::make_shared<BehaviourTree>();
    // The Sequence runs the tasks in order and stops at the first that fails, so the outcome is a
    // success only if all of them succeed. Timed sits above it and sees the whole as one child.
    tree->Root =
        ParseJson(R"({"class": "Timed", "child": {"class": "Sequence", "children": [)" + children + "]}}");
    // Emptied before the tree starts. With the outcome of an earlier Play still there, Timed would
    // never run its child and the loop below would end at once.
    taskOutcome = {};
    Doer().StartBehaviour(tree);
    // Stops in the frame in which the tasks end, so measures see the scene at that moment; rows
    // whose effect comes later add a "Wait". Tasks that never end cost 600 frames and leave the
    // outcome empty, which callers must check.
    for (int frame = 0; frame < 600 && !taskOutcome.succeeded; ++frame) Watch();
  }
  // How many are left soon after the enemy has died in the midst of these tasks.
  size_t WarningsAfterDeath(std::string_view tasks) {
    // The timers below write to these locals by reference, so they have to fire while Play is
    // still running. The tasks must therefore last longer than 1.2 seconds, or be cut off by the
    // death so that Play uses up its frames.
    size_t shown = 0, left = 0;
    auto count = [] { return Object::FindAll<WarningAttackGuideBase>().size(); };
    AfterASecond([&] {
      // Counted just before the blow. The check for exactly 1 at the end gives the result its
      // meaning: with no warning shown at all, 0 left would prove nothing.
      shown = count();
      enemy->ForceDamage(5000, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
    });
    // A fifth of a second after the death. The tasks given here would keep their warning for about
    // 3 seconds, so one that is gone by now went with the enemy.
    Timer(1.2).Subscribe([&] { left = count(); }).AddTo(*hero);
    Play(tasks);
    EXPECT_EQ(shown, 1u);
    return left;
  }

 private:
  // Looks at `enemy` anew on each call, so a test that puts another character there makes Play
  // drive that one.
  BehaviourTreeOwner& Doer() const { return *(_isHerosTree ? hero->TreeOwner() : enemy->TreeOwner()); }

  bool _isHerosTree = false;
};

// One row of the table. `measure` and `prepare` are plain function pointers, so their lambdas
// can't capture anything and reach the scene through the TaskArena they are given.
struct TaskCase {
  const char* tasks;
  float (*measure)(TaskArena&);
  // Truth values are compared as numbers too: true is 1 and false is 0.
  float expected;
  // The default suits counts and truth values. Fields are filled by position, so a row that gives
  // a preparation has to write a tolerance before it; there 0 demands an exact match.
  float tolerance = 0.01f;
  void (*prepare)(TaskArena&) = [](TaskArena&) {};
};
// GoogleTest finds this by its name and argument types and prints the task string for a failing
// row, instead of the bytes of the struct.
void PrintTo(const TaskCase& line, std::ostream* out) { *out << line.tasks; }

// Wraps an expression into a measure. A comma outside parentheses would split the macro's
// argument, hence the doubled parentheses in the row that first hits the enemy and then reads its
// health.
#define OF(expression) []([[maybe_unused]] TaskArena& a) { return static_cast<float>(expression); }
constexpr auto TaskSeconds = OF(taskOutcome.seconds);
// Dereferences the optional, so it may be called only after the check that the tasks have ended;
// the parameterised test makes that check before it measures.
constexpr auto TaskHolds = OF(*taskOutcome.succeeded);
// Wraps statements into a preparation. They may be separated by semicolons; commas must stand
// inside parentheses, as in OF.
#define GIVEN(statements) [](TaskArena& a) { statements; }
constexpr auto AsHero = GIVEN(a.LetHeroAct());
constexpr auto WithInterface = GIVEN(a.AddInterface());
// The position is read when the timer fires, so the strike lands where the enemy is by then and
// not where it started.
constexpr auto StruckAfterASecond = GIVEN(a.AfterASecond([&a] { a.Strike(a.enemy->Position(), 10); }));
constexpr auto StunnedAfterASecond = GIVEN(a.AfterASecond([&a] { a.Afflict(*a.enemy, "Stun"); }));
constexpr auto SnaredAfterASecond = GIVEN(a.AfterASecond([&a] { a.Afflict(*a.enemy, "Snare"); }));
// Pausing and resuming at one instant takes no time by itself. Rows use it to show that a jump
// keeps its duration and its landing place when its logic is interrupted midway.
constexpr auto HaltedAfterASecond =
    GIVEN(a.AfterASecond([&a] { a.enemy->PauseLogic(), a.enemy->ResumeLogic(); }));
constexpr auto DragAfterASecond = [](TaskArena& a) {
  // The controller is replaced during preparation, before the tasks start, so that a task waiting
  // for the stick listens to the same object that publishes a second later.
  a.battle->Controller = std::make_shared<Stick>();
  a.AfterASecond([&a] { a.battle->Controller->OnInput.Publish({.Power = 1}); });
};
constexpr auto WithSound = [](TaskArena&) {
  auto library = std::make_shared<SoundLibrary>();
  // The clip lasts 1, and the rows count on it. With PlayCount=2 and InBetweenDelay=2 the second
  // roar runs from about 2 to 3, so it is heard at 2.5; a looped one is still heard at 5.
  library->lengths["Sound/Se/Roar"] = 1;
  // Ties the real clock to the simulated unscaled time. Sounds would otherwise be measured against
  // the seconds the test takes to run, which have nothing to do with the frames it simulates.
  Time::SetRealClock([] { return Time::Now(Clock::Unscaled); });
  SoundManager::Instance().Initialize(library);
};
constexpr auto IsRoaring = OF(SoundManager::Instance().IsSePlaying("Roar"));

// Right is +x and up is +z. The hero starts to the right of the enemy, so facing him is a yaw of
// 90. Some measures join two facts: with mostWarnings * 10 + Shots(), 33 means three warnings and
// three shots, and seconds minus success gives 1 only for a failure after one second. A Selector
// of a condition and a Wait lasts a second only if the condition fails, so one row can show both
// of its answers.
const TaskCase TaskCases[] = {
    // Along paths
    {"NcRunToTargetByPath StopByDistance=2", OF(a.ToHero()), 2, 0.5f},
    {"NcRunToTargetByPath StopTime=0.5 SpeedRate=2", OF(a.Right()), 2, 0.3f},
    {"NcMoveToClosestEnemy TargetTime=1 MoveSpeed=0.5", OF(a.Right()), 1, 0.2f},
    {"NcMoveToTargetTransform target='target' StopByDistance=3", OF(a.ToHero()), 3, 0.5f},
    {"NcMoveByCoordinate Coordinate=[0.5,0.8]", OF(a.Up()), 3.7f, 0.8f},
    {"NcMoveToClosestAttackTarget StopByDistanceOffset=2", OF(a.ToHero()), 2, 0.5f, AsHero},
    {"NcMoveToClesestAttackTargetWithCharge StopByDistanceOffset=2",
     OF(a.hasCharged && !a.hero->StatusHero->IsCharging() && a.ToHero() < 2.5f), true, 0, AsHero},
    {"NcMoveToEffectiveRange target='target' StopByDistanceOffsetMin=7.5 StopByDistanceOffsetMax=7.5",
     OF(a.ToHero()), 2.5f, 0.5f},
    {"NcMoveToEffectiveRange target='target'", OF(a.Moved()), 0},
    {"Wait Time=3; NcMoveToClosestFieldDrop TargetType='Gold'", OF(a.Up()), 4, 1.5f,
     GIVEN(a.battle->FieldDrop->DropGold(a.middle + glm::vec3(0, 0, 4));
           a.battle->FieldDrop->DropHeal(a.middle - glm::vec3(0, 0, 2)))},
    // Straight
    {"NcMoveDirection Direction=[0,0,-1] TargetDistance=3", OF(a.Up()), -3, 0.2f},
    {"NcMoveDirection Direction=[0,0,1] StopType='Distance' TargetDistance=9 StopTime=1", TaskSeconds, 1,
     0.05f},
    {"NcMoveToTargetDirecton StopByDistance=1.5", OF(a.ToHero()), 1.5f, 0.1f},
    {"NcMoveToPosition Position=[0.5,0,-2.5] SpeedRate=2 DistanceThreshold=1", TaskSeconds, 1.5f, 0.2f},
    {"NcMoveToPosition Position=[0.5,0,-2.5] SpeedRate=0", OF(a.Up()), 4, 0.4f},
    {"NcMoveToPosition Position=[0.5,0,-2.5] SpeedRate=2", OF(a.Up()), 2, 0.1f, SnaredAfterASecond},
    {"NcRunForward RunDistance=300", OF(a.Up()), 3, 0.3f},
    {"NcRunForward SpeedRate=1", TaskHolds, false, 0, StruckAfterASecond},
    {"NcRunForward SpeedRate=1", OF(a.Up()), 2, 0.4f, StruckAfterASecond},
    {"NcRunForward SpeedRate=1 CheckStopTime=2 IsStopByDamage=false", OF(a.Up()), 4, 0.4f,
     StruckAfterASecond},
    {"NcRunForward IsBackward=true LookAtDirection=false SpeedRate=1 CheckStopTime=1", OF(a.Up()), -2, 0.2f},
    {"NcRunForward SpeedRate=4 CheckStopTime=1.2", OF(std::abs(a.Yaw())), 180, 10},
    {"NcWalkAround IsDirection4=true", OF(a.Up()), 0, 0.05f},
    {"NcWalkAround IsDirection4=true SpeedRateMax=0.5", OF(a.Moved()), 1, 0.1f},
    // Wandering
    {"NcWalkAroundPath RestTime=1 LifeTime=0.5", TaskSeconds, 1.5f, 0.15f},
    {"NcRunawayFromTarget StopByDistance=6", OF(a.ToHero()), 6, 0.2f},
    {"NcRunawayFromTarget StopByDistance=20", OF(a.ToHero()), 11.4f, 0.2f},  // into the corner
    {"NcRunBackward RunTarget='target' RunDistance=1.5", OF(a.ToHero()), 5.3f, 0.3f},
    {"NcEvadeMissile", TaskHolds, false},
    {"NcEvadeMissile TargetMissileTeam='Player' checkRaycastAngle=10", OF(a.Up()), 3, 0.6f,
     GIVEN(a.HangMissile(a.middle + glm::vec3(0, 0.2f, -1.5f)))},
    {"NcLeaveTrap", OF(a.Moved()), 0},
    {"NcLeaveTrap", OF(a.Moved()), 1.2f, 0.2f, GIVEN(a.LayTrap(a.middle))},
    {"NcLeaveTrap", OF(a.Right()), 0.23f, 0.05f,  // from its edge
     GIVEN(a.enemy->Host().SetPosition(a.middle + glm::vec3(0.05f, 0, 0.25f));
           a.LayTrap(a.middle - glm::vec3(0.8f, 0, 0)))},
    // Jumps and teleports
    {"NcJumpTarget DistanceMin=0.5 DistanceMax=0.5", OF(a.Right()), 2, 0.4f},
    {"NcJumpTarget DistanceMin=0.5 DistanceMax=0.5", TaskSeconds, 1, 0.1f},
    {"NcJumpTarget DistanceMin=0.5 DistanceMax=0.5 TimeMin=1.5", TaskSeconds, 1.5f, 0.1f, HaltedAfterASecond},
    {"NcJumpTarget WarningPrefabName='Common/Ingame/WarningAttackLanding' TimeMin=1.2", OF(a.Right()), 4,
     0.7f, HaltedAfterASecond},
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
    {"NcAttackLoopCombo Time=4 RepeatTime=0.5", OF(a.Shots()), 2, 0, StunnedAfterASecond},
    {"NcAttackBBTarget target='nobody'", TaskHolds, true},
    {"NcSetAttackTarget attackTarget='attack_target'; NcAttackBBTarget target='attack_target'",
     OF(a.heroAttacks), 1, 0,
     GIVEN(a.LetHeroAct(); a.enemy->Host().SetPosition(a.hero->Position() - glm::vec3(1.5f, 0, 0)))},
    {"NcTutorialChargeMove; Wait Time=1.5; NcHeroAttackClosestTarget",
     OF(a.battle->PlayerManager->ChargeAttackCount()), 1, 0, AsHero},
    {"NcHeroAttackClosestTarget", TaskHolds, false, 0,
     GIVEN(a.LetHeroAct(); a.battle->EnemyManager->ForceRemoveAll())},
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
    {"NcGimmickActivate; Wait", OF(a.Shots()), 4},
    {"NcGimmickActivate GroupId=2 MissileIndexes=[1]; Wait", OF(a.Shots()), 3},
    {"NcGimmickActivate; Wait Time=0.3; NcGimmickActivate Enable=false; Wait", OF(a.Shots()), 2},
    // What it withstands
    {"NcIgnoreDamage IgnoreDotDamage=false", OF(a.enemy->IgnoreHitDamage && !a.enemy->IgnoreDotDamage), true},
    {"NcIgnoreDamage; NcIgnoreDamageByTime", OF(a.enemy->IgnoreHitDamage), false},
    {"NcIgnoreTargetingByTime Time=2", TaskSeconds, 2, 0.05f,
     GIVEN(a.AfterASecond([&a] { EXPECT_FALSE(a.enemy->CanBeTargeted()); }))},
    {"NcIgnoreFreeze IgnoreFreeze=true", OF(a.enemy->IgnoreFreeze), true},
    {"NcIgnorePulling IgnorePulling=true", OF(a.enemy->IgnorePulling), true},
    {"NcIgnoreStun IgnoreStun=true", OF(a.enemy->IgnoreStun), true},
    {"NcIgnoreStopByDamage IgnoreStopByDamage=true", OF(a.enemy->IsStopByDamage()), false},
    {"NcPassEnemy", OF(a.enemy->Host().Layer() == Layer::EnemyFixed), true},
    {"NcPassEnemy; NcPassEnemy Enable=false", OF(a.enemy->Host().Layer() == Layer::Enemy), true},
    {"NcIgnoreTargeting", OF(a.enemy->CanBeTargeted()), false},
    {"NcIgnoreDeath IgnoreDeath=true",
     OF((a.Hit(*a.enemy, 5000), a.enemy->CurrentHp() == 0 && !a.enemy->IsDie())), true},
    {"NcRemoveTimeEffect SkillId='Slow'", OF(a.enemy->MoveSpeed()), 2, 0, GIVEN(a.Afflict(*a.enemy, "Slow"))},
    {"NcRemoveTimeEffect SkillId='Stun'", OF(a.enemy->MoveSpeed()), 1, 0, GIVEN(a.Afflict(*a.enemy, "Slow"))},
    // Aiming and facing
    {"NcSetAttackTarget attackTarget='it' TargetTeam='Player'",
     OF(a.Noted<Ptr<Object>>("it") == &a.hero->Host()), true},
    {"NcSetDestination destination='there'", OF(a.Noted<glm::vec3>("there").z), -6.5f, 0.1f},
    {"NcSetPlaceToReachBB target='portal'", OF(a.Noted<Ptr<Object>>("portal") == &a.enemy->Host()), true, 0,
     GIVEN(a.LetHeroAct(); a.hero->SetInvincibilityMode(false);
           a.battle->Stage->PlacesToReach.emplace_back(&a.enemy->Host()))},
    {"NcSetDoorBB targetDoor='door'", OF(bool(a.Noted<Ptr<Object>>("door"))), true},
    {"NcLookAtClosestEnemy TargetTime=1 RotationSpeed=1", OF(a.Yaw()), 58, 2},
    {"NcLookAtTarget TargetTime=0 InvertDirection=true", OF(a.Yaw()), -90, 1},
    {"NcRotateAround", OF(a.Yaw()), 101, 2},
    {"NcRotateToAngle TargetAngle=120", OF(a.Yaw()), 117, 3},
    {"NcDirectionLock Enable=true LockAngleOffset=30; NcRotateToAngle TargetAngle=90 SpeedRate=0",
     OF(a.Yaw()), 30, 1},
    {"NcDirectionLock Enable=true Direction='Left'; NcLookAtClosestEnemy", OF(a.Yaw()), -90, 1},
    {"NcRandomDirection", OF(std::fmod(std::abs(a.Yaw()), 90.0f)), 45, 1},
    {"NcSetClosestEnemy target='it'", OF(a.Noted<Ptr<Object>>("it") == &a.enemy->Host()), true, 0, AsHero},
    {"NcSetTarget Target='Enemy'; NcCheckDistanceTarget Target='CurrentTarget' distance=0 checkType='Equal'",
     TaskHolds, true},
    {"NcOnce", TaskHolds, true},
    {"Sequence dynamic=true children=[{'class':'NcOnce'},{'class':'Wait'}]", TaskHolds, false},
    // Animations and barriers
    {"NcSpecialAnimation Index=2", TaskSeconds, 1, 0.15f},
    {"NcPlayAnimationWithDefaultName AnimationClipName='Win' StartDelay=0.5 EndDelay=1", TaskSeconds, 1.5f,
     0.1f},
    {"NcRegistWaitSync; NcWaitSync; NcWaitSync", TaskSeconds, 0, 0.1f},
    {"NcPlaySe SeName='Roar'; Wait Time=0.3", IsRoaring, true, 0, WithSound},
    {"NcPlaySe SeName='Roar'; Wait Time=0.3; NcPlaySe SeName='Roar'; Wait Time=0.3", IsRoaring, false, 0,
     WithSound},
    {"NcPlaySe SeName='Roar' PlayCount=2 InBetweenDelay=2; Wait Time=2.5", IsRoaring, true, 0, WithSound},
    {"NcPlaySe SeName='Roar' IsLoop=true; Wait Time=5", IsRoaring, true, 0, WithSound},
    // Warnings
    {"NcWarningLine AngleRange=360 LineCount=8", OF(a.mostWarnings), 8},
    {"NcWarningLine LineCount=0 WarningTime=2", TaskSeconds, 2, 0.1f},
    {"NcWarningLineShoot SkillIndex=2", OF(a.mostWarnings * 10 + a.Shots()), 33},
    {"NcWarningFanShape FanAngle=60", OF(a.mostWarnings), 1},
    {"NcWarningGround IsShowMoveAnimation=true", TaskSeconds, 1.5f, 0.1f},
    {"NcWarningGroundLineFill", OF(a.mostWarnings), 1},
    {"NcWarningTrail", TaskSeconds, 2, 0.1f},
    {"NcWarningTrail", OF(a.mostWarnings), 1},
    {"NcWarningHead EffectName='Mark'; Wait Time=0.9", OF(a.Marks()), 1},
    {"NcWarningHead EffectName='Mark'; Wait Time=1.1", OF(a.Marks()), 0},
    {"NcLookAtTarget TargetTime=0; NcWarningHead EffectName='Monster/PawDust'; Wait Time=0.2",
     OF(glm::degrees(a.enemy->Host().GetInChildren<GoVfxTrail>()->Get<ParticleSystem>()->heading)), 90, 1},
    {"NcWarningLineGimmick LineCount=3", OF(a.mostWarnings), 6},
    {"NcWarningFanShapeGimmick GroupId=2", OF(a.mostWarnings), 1},
    {"NcWarningHeadGimmick EffectName='Mark'; Wait Time=0.5", OF(a.Marks()), 2},
    // Conditions
    {"NcCheckDistanceClosestEnemy Distance=4.5", TaskHolds, true},
    {"NcCheckDistanceTarget distance=3.5", TaskHolds, false},
    {"NcCheckEnemyCount Count=2 checkType='Equal'; "
     "Selector children=[{'class':'NcCheckEnemyCount','Count':2},{'class':'Wait'}]",
     TaskSeconds, 1, 0.1f},
    {"NcCheckHp HpPercent=96 checkType='Equal'", TaskHolds, true},
    {"NcCheckHp HpPercent=100", TaskHolds, false},
    {"NcCheckLocation WorldIndex=10011 StageIndex=1", TaskHolds, true},
    {"NcCheckLocation StageBattleGroupId=2", TaskHolds, false},
    {"NcCheckRaycastHit target='target' layerMask=['Obstacle']", TaskHolds, false},
    {"NcCheckAttackTarget target='target'; "
     "Selector children=[{'class':'NcCheckAttackTarget','target':'nobody'},{'class':'Wait'}]",
     TaskSeconds, 1, 0.1f},
    {"NcCheckCcStatus", TaskHolds, false},
    {"NcIsExistTarget", TaskHolds, true},
    {"NcIsDamaged", TaskHolds, false},
    {"NcIsWallInFront", TaskHolds, false},
    {"NcDirectionLock Enable=true Direction='Left'; NcIsWallInFront CheckDistance=8", TaskHolds, true},
    {"Selector children=[{'class':'NcCheckEvadeMissile'},{'class':'Wait'}]; "
     "NcShootWithoutMotion; Wait Time=0.2; NcCheckEvadeMissile; Wait",
     TaskSeconds, 2.2f, 0.1f},
    {"NcCanMoveToDoor", TaskHolds, false},
    {"NcTimeOut timeout=1 child={'class':'Wait','Time':5}", OF(taskOutcome.seconds - *taskOutcome.succeeded),
     1, 0.05f},
    {"NcCanMoveToDoor checkIsSystemInvisibilityOn=false", TaskHolds, true, 0,
     GIVEN(a.LetHeroAct(); a.battle->IsRoomClear = true)},
    {"NcCanAttack", TaskHolds, true},
    {"NcCheckTargetInEffectiveRange attackTarget='target'", TaskHolds, true},
    {"NcCheckTargetInEffectiveRange attackTarget='target' checkType='Greater'", TaskHolds, false},
    {"NcCheckRaycastHit target='target' layerMask=['Player']", TaskHolds, true},
    {"NcCheckCcStatus CcType='Snare'", TaskHolds, true, 0, GIVEN(a.Afflict(*a.enemy, "Snare"))},
    {"NcIsDamaged", TaskHolds, true, 0, GIVEN(a.Hit(*a.enemy, 10))},
    {"Selector dynamic=true children=[{'class':'NcCheckTagButtonEvent'},{'class':'Wait','Time':3}]",
     TaskSeconds, 1, 0.1f,
     GIVEN(a.AddInterface(); a.AfterASecond([&a] { a.ui->TagButtonView()->OnClick.Publish(a.hero); }))},
    {"NcProbabilityWithRepeatOffsetSelector childWeights=[0,1] "
     "children=[{'class':'Wait'},{'class':'Wait','Time':2}]",
     TaskSeconds, 2, 0.1f, [](TaskArena&) { Random::Seed(1); }},
    {"Repertoire children=[{'class':'Wait'}]", TaskSeconds, 1, 0.1f},
    // Lessons
    {"NcTutorialAnimatorParameters TutorialType=2", OF(a.ui->_commonUIAnimator->GetInt("TutorialType")), 2, 0,
     WithInterface},
    {"NcTutorialBlocker", OF(a.ui->_tutorialBlocker->ActiveSelf()), true, 0, WithInterface},
    {"NcTutorialInfoInitialize TitleKey='Dodge'",
     OF(a.ui->_tutorialTitle->text == "Dodge" && a.Noted<Ptr<Object>>("enemy") == &a.enemy->Host()), true, 0,
     WithInterface},
    {"NcTutorialChargeMove; Wait Time=1.5", OF(a.hero->StatusHero->IsChargeSkillReady()), true},
    {"NcTutorialChargeMove; NcTutorialChargeAttack",
     OF(!a.hero->StatusHero->IsCharging() && a.hero->Animation()->Animator()->GetInt("ChargeCount") == 1),
     true},
    {"NcWaitForTagSkill", TaskSeconds, 1, 0.1f,
     GIVEN(a.AfterASecond([&a] { a.hero->OnTagSkill.Publish(); }))},
    {"NcWaitForStick", TaskSeconds, 1, 0.1f, DragAfterASecond},
    // Events
    {"NcEventStartBattle", TaskHolds, true},
    {"NcEventLockTagButton", OF(a.ui->TagButtonView()->IsLocked), true, 0, WithInterface},
    {"NcEventLockTagButton; NcEventLockTagButton lockTagButton=false", OF(a.ui->TagButtonView()->IsLocked),
     false, 0, WithInterface},
    {"NcEventPlayerControl enableControl=false", OF(a.hero->Collider->Enabled()), false},
    {"NcEventPlayerControl enableControl=false; NcEventPlayerControl", OF(a.hero->Collider->Enabled()), true},
    {"NcEventEnemyInvincible", OF(a.other->IsInvincibility()), true},
    {"NcEventLockChargeAttack", OF(BattleManager::Instance()->PlayerManager->DisableCharge), true},
    {"NcEventTimeScale targetTeam='Enemy' timeScale=0.5", OF(BattleTime::GetTimeScale(E_Team::Enemy)), 0.5f},
    {"NcEventTimeScale timeScale=0.5; NcEventTimeScale; Wait", TaskSeconds, 1, 0.1f},
};
#undef OF
#undef GIVEN

// Takes the parameter interface separately, because its base is the TaskArena fixture and not
// testing::Test directly.
class TaskKindTest : public TaskArena, public testing::WithParamInterface<TaskCase> {};

// The preparation runs before Play, since it may choose the actor, replace the controller or start
// timers that count towards the tasks.
TEST_P(TaskKindTest, DoesWhatItsNameSays) {
  GetParam().prepare(*this);
  Play(GetParam().tasks);
  // Ends the test here if the tasks are still running; the measures below may read the outcome,
  // which would be empty.
  ASSERT_TRUE(taskOutcome.succeeded) << "it never ends";
  EXPECT_NEAR(GetParam().measure(*this), GetParam().expected, GetParam().tolerance);
  ExpectCleanBodies("Actor");
}
INSTANTIATE_TEST_SUITE_P(Each, TaskKindTest, testing::ValuesIn(TaskCases));

TEST_F(TaskArena, WhoGivesUpWaitingHasNotComeToTheBarrier) {
  auto& barriers = *battle->WaitSyncForAI;
  // Registered by hand, so the barrier has two members once the enemy's own task has registered as
  // well. The test plays the part of the second one.
  barriers.Register("MonsterKey");  // the other one
  // The enemy comes to the barrier alone and gives up after a second. Its arrival has to be taken
  // back at that point.
  Play("NcRegistWaitSync; NcTimeOut timeout=1 child={'class':'NcWaitSync'}");
  ASSERT_EQ(taskOutcome.succeeded, false);
  // Now the second member arrives. Had the enemy's abandoned wait still counted, the gathering
  // would be complete here with nobody else present.
  int gathering = barriers.Wait("MonsterKey");
  EXPECT_FALSE(barriers.IsSyncComplete("MonsterKey", gathering));
  // This time both are there, so the enemy passes at once.
  Play("NcWaitSync");
  EXPECT_EQ(taskOutcome.succeeded, true);

  // The second member was counted in the completed gathering but never went on. Its leaving must
  // not count as an arrival in the next one, so the enemy waits alone again and times out.
  barriers.Leave("MonsterKey", gathering);  // stopped before it could follow
  Play("NcTimeOut timeout=1 child={'class':'NcWaitSync'}");
  EXPECT_EQ(taskOutcome.succeeded, false) << "the next gathering begins with nobody";
}

// The others go on without him, but only to the next barrier.
TEST_F(TaskArena, WhoIsHeldAtABarrierKeepsItsCompany) {
  // Gives a member the same course with its own delay before the first barrier. IgnoreStun serves
  // as a flag that the second barrier has been passed, and the long Wait at the end keeps the tree
  // from finishing during the test.
  auto follow = [](GoCharacterEnemy& member, float delay) {
    auto tree = std::make_shared<BehaviourTree>();
    tree->Root = ParseJson(fmt::format(R"({{"class": "Sequence", "children": [
        {{"class": "NcRegistWaitSync"}}, {{"class": "Wait", "Time": {}}}, {{"class": "NcWaitSync"}},
        {{"class": "Wait", "Time": 0.2}}, {{"class": "NcWaitSync"}},
        {{"class": "NcIgnoreStun", "IgnoreStun": true}}, {{"class": "Wait", "Time": 99}}]}})",
                                       delay));
    member.StartAI();
    member.TreeOwner()->StartBehaviour(tree);
  };
  // `other` reaches the first barrier at 0.1 and is paused there at 0.3. `enemy` arrives at 0.5,
  // passes because `other` has come already, and is at the second barrier by 0.7.
  follow(*other, 0.1f);
  follow(*enemy, 0.5f);
  Loop::Run(0.3);
  other->PauseLogic();
  Loop::Run(1);
  // At 1.3 the enemy has been at the second barrier for about 0.6 and still waits, because the
  // paused one remains a member.
  EXPECT_FALSE(enemy->IgnoreStun);
  // Resumed, `other` leaves the first barrier, waits its 0.2 and reaches the second, which lets
  // both go on well within the next second.
  other->ResumeLogic();
  Loop::Run(1);
  EXPECT_TRUE(enemy->IgnoreStun);
  EXPECT_TRUE(other->IgnoreStun);
}

TEST_F(TaskArena, TheTowersOfATagDrillRestAfterItsFirstTag) {
  AddInterface();
  auto drill = std::make_shared<BehaviourTree>();
  // Plays the tree from the game's content and not a copy, so a change to that file can fail this
  // test. The path is relative: the tests must run from the folder that holds `sandbox`.
  drill->Root = ParseJson(*Files::Read("sandbox/content/Resources/BehaviourTree/Gimmick/TagDrill.tree.json"));
  enemy->TreeOwner()->StartBehaviour(drill);
  for (auto& tower : Ground().Gimmicks())
    if (tower->GroupId == 1) tower->Activate();
  // Shots() keeps growing, so the shots of a period are the difference between its two ends.
  auto shotsIn = [this](double seconds) {
    float before = Shots();
    WatchFor(seconds);
    return Shots() - before;
  };
  EXPECT_GT(shotsIn(2), 0);
  hero->OnTagSkill.Publish();
  // Leaves the tree a moment to notice the tag before the silence is measured.
  WatchFor(0.2);
  // No shot for 5 seconds, then at least one in the following 3: the rest must end between about
  // 5.2 and 8.2 seconds after the tag.
  EXPECT_EQ(shotsIn(5), 0);
  EXPECT_GT(shotsIn(3), 0);
}

TEST_F(TaskArena, ARevivalDoesntWakeTheStunned) {
  Afflict(*enemy, "Stun");
  // Resumes the AIs of all enemies at once. The stun is a reason of its own to stay paused, so
  // only the end of that effect may wake this one.
  battle->EnemyManager->ResumeAIs();
  EXPECT_TRUE(enemy->TreeOwner()->IsPaused());
  enemy->TimeEffect()->Clear();
  EXPECT_FALSE(enemy->TreeOwner()->IsPaused());
}

TEST_F(TaskArena, WhoIsStunnedAsItsRushBeginsRushesAfterwards) {
  Ptr animation = enemy->Animation();
  // Tells the run that there is a dash clip, so it has to wait for OnDash before it moves. Nothing
  // plays such a clip here; the subscription below takes its place.
  animation->IsExistDash = true;
  // Its clip takes off after a while.
  EveryFrame()
      .Subscribe([animation, played = 0.0f]() mutable {
        // Adds up the time during which "Dash" is set and starts from zero when it is cleared. A
        // take-off thus needs more than 0.3 seconds without a break.
        played = animation->Animator()->GetBool("Dash") ? played + Time::Delta() : 0;
        if (played > 0.3f) animation->OnDash.Publish();
      })
      .AddTo(*hero);
  // The stun comes at 0.2, before the take-off at 0.3, and is lifted at 1 second. The run then has
  // to ask for its dash again, or it would wait for good for a clip that was cut off.
  Timer(0.2).Subscribe([this] { Afflict(*enemy, "Stun"); }).AddTo(*hero);
  AfterASecond([this] { enemy->TimeEffect()->Clear(); });
  Play("NcRunToTargetByPath StopByDistance=2");
  EXPECT_EQ(taskOutcome.succeeded, true);
  EXPECT_NEAR(ToHero(), 2, 0.5f);
}

TEST_F(TaskArena, AHitThatHaltsAnEnemyLeavesItsPace) {
  auto blade = Ball();
  // Far shorter than the 0.3 seconds watched after each shot, so the halt is over when the speed
  // is read and what remains is the pace that was restored.
  blade.HitStopTime = 0.05f;
  auto& animator = *enemy->Animation()->Animator();
  // Fires from 1 below the enemy upwards into it. The damage is only 1, so the enemy survives all
  // three shots.
  auto speedAfterAHit = [&] {
    shooter
        ->ShootAsync({.ShootPos = enemy->Position() + glm::vec3(0, 0.5f, -1),
                      .Direction = {0, 0, 1},
                      .MissileScript = Script(blade),
                      .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 1, &owner)})
        .Forget();
    WatchFor(0.3);
    return animator.speed;
  };
  // The pace to return to depends on the moment: 1 as usual, 0.1 while time is slowed and 0 while
  // frozen. Putting back a fixed 1 would pass only the first check.
  EXPECT_EQ(speedAfterAHit(), 1);
  for (auto team : {E_Team::Enemy, E_Team::Neutral}) battle->TimeScale->SetTimeScale(team, 0.1f);
  EXPECT_EQ(speedAfterAHit(), 0.1f) << "slow, as in a tag";
  enemy->SetFreeze(true, false);
  EXPECT_EQ(speedAfterAHit(), 0) << "frozen";
}

TEST_F(TaskArena, ABlowStopsItsHeroThoughHisBladeIsInUseAgain) {
  // The master data is read-only to the game, so the test casts the const away to change it.
  const_cast<EquipWeaponMaster&>(*hero->DataHero->DataEquipWeapon->WeaponMaster).Param2 =
      100;  // strikes twice
  auto blade = Ball();
  blade.HitStopTime = 0.5f;
  auto arm = MissileShooter::Create(battle->MissileManager, E_Team::Player, &hero->Host());
  arm->SetParentCharacter(hero.Get());
  arm->ShootAsync(
         {.ShootPos = enemy->Position() + glm::vec3(0, 0.5f, -1),
          .Direction = {0, 0, 1},
          .MissileScript = Script(blade),
          .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &hero->Host())})
      .Forget();
  // Runs only until the first loss of health from 1000, so the second strike is still to come when
  // the blade is taken away. After 60 frames without a hit the check below fails.
  for (int frame = 0; frame < 60 && enemy->Status()->Hp() == 1000; ++frame) Loop::Frame();
  ASSERT_LT(enemy->Status()->Hp(), 1000);
  Ptr used(First());
  // Sends the missile back so that the next shot can take it up again.
  used->ForceDestroy(true);
  Shoot(Ball());
  // Makes sure that the situation is real: the new shot must have received the very same object,
  // or the test would show nothing about reuse.
  ASSERT_EQ(&First(), used.Get());
  Loop::Frame();
  // The halt of 0.5 seconds belongs to the hero and has to last although the missile that caused
  // it now serves another shot.
  EXPECT_EQ(hero->Animation()->Animator()->speed, 0);
}

TEST_F(TaskArena, AClipThatEndsInATagLeavesAnEnemySlow) {
  // The slowed time is there before the clip starts, so a clip that puts the animator back to 1 at
  // its end would be caught by the exact comparison with 0.1.
  for (auto team : {E_Team::Enemy, E_Team::Neutral}) battle->TimeScale->SetTimeScale(team, 0.1f);
  Play("NcPlayAnimationWithDefaultName AnimationClipName='Win' EndDelay=0.5");
  ASSERT_TRUE(taskOutcome.succeeded);
  EXPECT_EQ(enemy->Animation()->Animator()->speed, 0.1f);
}

TEST_F(TaskArena, WhoComesInATagIsAsSlowAsTheOthers) {
  for (auto team : {E_Team::Enemy, E_Team::Neutral}) battle->TimeScale->SetTimeScale(team, 0.1f);
  // No frame runs in between: the pace has to be right as soon as the enemy is added, since the
  // change of scale happened before it was there to hear of it.
  EXPECT_EQ(AddEnemy().Animation()->Animator()->speed, 0.1f);
}

TEST_F(TaskArena, AClipThatEndsInATagLeavesAGimmickItsPace) {
  auto row = EnemyRow("Statue");
  // Only the type in the row makes this one a gimmick. Its clip ends under the same slowed time as
  // in the test for an ordinary enemy, but here the pace must be 1.
  row.MonType1 = "Gimmick";
  row.AI = "Idle";
  rows.Add(row);
  enemy = AddEnemy("Statue");
  for (auto team : {E_Team::Enemy, E_Team::Neutral}) battle->TimeScale->SetTimeScale(team, 0.1f);
  Play("NcPlayAnimationWithDefaultName AnimationClipName='Win' EndDelay=0.5");
  ASSERT_TRUE(taskOutcome.succeeded);
  EXPECT_EQ(enemy->Animation()->Animator()->speed, 1) << "the tag's end doesn't reach it";
}

TEST_F(TaskArena, WhoSlowedAnEarlierRoomLeavesThisOneItsPace) {
  Play("NcEventTimeScale targetTeam='Enemy' timeScale=0.5");
  // A fresh controller, as a new room has. It knows nothing of the 0.5 set on the old one, and 0.1
  // is then set by someone else.
  battle->TimeScale = std::make_shared<BattleTimeScaleController>();
  battle->TimeScale->SetTimeScale(E_Team::Enemy, 0.1f);
  // Without a timeScale the task takes back a slowing made earlier. That one belonged to the old
  // controller, so nothing may be taken back here and 0.1 has to stay.
  Play("NcEventTimeScale targetTeam='Enemy'");
  EXPECT_FLOAT_EQ(BattleTime::GetTimeScale(E_Team::Enemy), 0.1f);
}

// The filling takes 3 seconds and the death comes at 1, so the ground can't have finished by
// itself when it is counted at 1.2.
TEST_F(TaskArena, AGroundThatStillFillsGoesWithWhoDies) {
  EXPECT_EQ(WarningsAfterDeath(
                "NcWarningGround FillTime=3 GroundPrefabName='Common/Ingame/WarningAttackGroundFill'"),
            0);
}

TEST_F(TaskArena, ALandingPlaceThatStillFillsGoesWithWhoDies) {
  EXPECT_EQ(WarningsAfterDeath(
                "NcJumpTarget TimeMin=3 TimeMax=3 WarningPrefabName='Common/Ingame/WarningAttackLanding'"),
            0);
}

// Here the jump shows its default warning, not one that fills up; it has to go with the jumper as
// well.
TEST_F(TaskArena, ALandingPlaceGoesWithWhoIsKilledInTheAir) {
  EXPECT_EQ(WarningsAfterDeath("NcJumpTarget TimeMin=3 TimeMax=3"), 0);
}

TEST_F(TaskArena, TheGroundBelowABossFadesWithIt) {
  // Created under the character's root, which HideSetting switches off. That it is still active
  // right after the change of phase means it no longer hangs below that root by then.
  auto& ground = Object::Create("Ground", enemy->CharacterRoot.Get());
  auto& plane = ground.Add<CharacterComponentGroundPlane>();
  // Set before Initialize, in place of the reference that a prefab would bring along.
  plane._renderer = ground.Add<SpriteRenderer>();
  plane.Initialize(*enemy);
  // Facing the hero turns the boss to a yaw of 90. The plane must still point along +z afterwards,
  // with a forward z of 1.
  Play("NcLookAtTarget TargetTime=0; NcChangePhase PhaseIndex=2 HideSetting=true");
  EXPECT_TRUE(ground.ActiveInTree());
  EXPECT_NEAR(ground.Forward().z, 1, 0.01f) << "it doesn't turn along";
  // Switched off only after the fade; the check just above found it active when the phase had
  // barely changed.
  Loop::Run(0.3);
  EXPECT_FALSE(ground.ActiveInTree());
  Play("NcChangePhase; Wait Time=0.3");
  EXPECT_TRUE(ground.ActiveInTree());
  // Back at 0 after 0.3 seconds, so the fade that hid the plane has been undone along with its
  // being switched on.
  EXPECT_EQ(plane._renderer->overrides.Get<float>("_Tweak_transparency"), 0);
}

TEST_F(TaskArena, DeathWaitsForTheTimer) {
  Play("NcIgnoreDeathTimer Time=3");
  // Far more damage than the enemy has health, so without the timer it would die at once. It must
  // live through 2.8 seconds and be dead at 3.2, on either side of the 3 given.
  enemy->ForceDamage(5000, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
  Loop::Run(2.8);
  EXPECT_FALSE(enemy->IsDie());
  Loop::Run(0.4);
  EXPECT_TRUE(enemy->IsDie());
}

TEST_F(TaskArena, AnEnemyRemovesItselfAfterItsDelay) {
  Play("NcForceDestroy DieAnimationDelay=1 PlayDieAnimation=false");
  // Looks at 0.8 and at 1.2 seconds, on either side of the delay of 1; the number of enemies falls
  // by one in between.
  Loop::Run(0.8);
  EXPECT_EQ(Others(), 1);
  Loop::Run(0.4);
  EXPECT_EQ(Others(), 0);
}

TEST_F(TaskArena, ABrokenShieldRecoversItsShareRoundedUp) {
  Play("NcSpecialSkill; Wait");
  enemy->ShieldHp->ForceBreak();
  Play("NcRecoveryShield RecoveryRate=0.5");
  // The special skill gives a shield of 301, as its row in the table checks. Half of that is
  // 150.5, and rounding up makes it 151.
  EXPECT_EQ(enemy->ShieldHp->Current(), 151);
}

TEST_F(TaskArena, ABodyObjectIsShownForItsTime) {
  auto& horn = Object::Create("Horn", &enemy->Host());
  auto& objects = enemy->Host().Add<CharacterComponentObjectActivator>();
  objects._objects = {horn};
  // Hides the listed objects, so the horn starts switched off and its first appearance is the
  // task's doing.
  objects.Clear();
  Play("NcActiveBodyObject StartDelay=0.5 AutoDeactiveTime=2");
  std::string seen;
  // Samples at 0.4, 0.8 and so on up to 2.8. Shown from 0.5 until 2.5, the horn is missing in the
  // first and the last sample and there in the five between.
  for (int i = 0; i < 7; ++i) {
    Loop::Run(0.4);
    seen += horn.ActiveSelf() ? '^' : '_';
  }
  EXPECT_EQ(seen, "_^^^^^_");
}

// Each hit halts a hero for a moment.
TEST_F(TaskArena, InAutoBattleAHeroFightsOnThroughHalts) {
  int attacks = 0;
  hero->OnNormalAttackEnd.Subscribe([&] { ++attacks; });
  hero->SetAi(nullptr);
  battle->PlayerManager->ControlOn(false);
  hero->SetAutoBattle(true);
  // Eight seconds in all, with a halt every half second. A hero who began his attack anew after
  // each halt might never finish one, so what is counted is ends and not starts.
  for (int i = 0; i < 16; ++i) {
    WatchFor(0.5);
    hero->PauseLogic();
    hero->ResumeLogic();
  }
  EXPECT_GE(attacks, 2);
}

// The hammers are hidden when the boss is set up, and touch only in the moment of their strike.
TEST_F(TaskArena, TheMillwrightsHammersHurt) {
  // Puts the boss 0.55 to the right of the hero and 1.2 below him. As it looks up, the hero is in
  // front of it and a little to its left, within reach of a hammer.
  AddMillwright(hero->Position() - glm::vec3(-0.55f, 0, 1.2f));
  // Otherwise his health couldn't fall and the last check would fail whatever the hammers do.
  hero->SetInvincibilityMode(false);
  int before = hero->Status()->Hp();
  // A quarter of a second in, the hammers are out but haven't struck, so his health must be
  // unchanged; the blow has to fall within the next 0.4 seconds.
  Play("NcActiveBodyObject; Wait Time=0.25");
  EXPECT_EQ(hero->Status()->Hp(), before);
  Loop::Run(0.4);
  EXPECT_LT(hero->Status()->Hp(), before);
}

// What it shows is for itself alone, not for the next one with its body.
TEST_F(TaskArena, TheMillwrightShowsItsPartsWhenItNeedsThem) {
  // Lists the visible parts in a fixed order, each followed by a space, so one string comparison
  // covers those that are shown and those that aren't. A part below a hidden parent counts as
  // hidden.
  auto shown = [this] {
    std::string names;
    for (auto* part : {"LeftHammer", "Steam", "Wake", "Puddle"})
      if (enemy->Host().Find(part)->ActiveInTree()) names += fmt::format("{} ", part);
    return names;
  };
  AddMillwright(middle);
  EXPECT_EQ(shown(), "Puddle ");
  Play(
      "NcActiveBodyObject; NcActiveBodyObject BodyObjectIndex=3; NcRunToTargetByPath SpeedRate=2 "
      "StopTime=0.5");
  EXPECT_EQ(shown(), "LeftHammer Steam Wake Puddle ");
  // Death puts away the hammer and the steam at once, while the wake and the puddle stay for the
  // moment.
  enemy->Status()->InstantKill();
  Loop::Run(0.1);
  EXPECT_EQ(shown(), "Wake Puddle ");
  // Gives the dead one time to go, so that the next can receive its body and would show any part
  // left switched on.
  Loop::Run(5);
  AddMillwright(middle);
  EXPECT_EQ(shown(), "Puddle ");

  // Now the body is given back in the opposite state, with everything hidden. The next one has to
  // show its puddle again.
  Play("NcActiveBodyObject; NcChangePhase PhaseIndex=2 HideSetting=true; Wait Time=0.5");
  EXPECT_EQ(shown(), "");
  battle->EnemyManager->ForceDisappear(*enemy);
  AddMillwright(middle);
  EXPECT_EQ(shown(), "Puddle ");
}

// Who stands still behind one can't be beaten by a hero who waits for him.
TEST_F(TaskArena, EnemiesThatComeNearGoRoundABlock) {
  // Stands across the straight way from the middle to the hero and is 5 long in z, so walking
  // directly towards him ends at the block.
  AddBox(Layer::Obstacle, middle + glm::vec3(2, 0, 0), {1, 1, 5});
  // Must come after the block is placed; the paths would otherwise lead through it.
  NavigationGrid::ScanAll();
  for (std::string name : {"Shellback", "MeleeChase", "Fuse"}) {
    auto tree = std::make_shared<BehaviourTree>();
    tree->Root = ParseJson(*Files::Read("sandbox/content/Resources/BehaviourTree/" + name + ".tree.json"));
    // Each tree starts from the same place, because the one before has brought the enemy close to
    // the hero already.
    enemy->Host().SetPosition(middle);
    enemy->TreeOwner()->StartBehaviour(tree);
    // Leaves early on arrival; after 900 frames the distance is checked in any case, and the
    // failure names the tree.
    for (int frame = 0; frame < 900 && ToHero() > 2.6f; ++frame) Watch();
    EXPECT_LE(ToHero(), 2.6f) << name;
    // Stops this tree before the enemy is put back for the next one.
    enemy->TreeOwner()->StopBehaviour();
  }
}

// Joins the matching files of a folder into one text to be searched. An unreadable file makes
// value() throw, so the test fails instead of quietly missing its names.
std::string TextOfFiles(const std::string& folder, std::string_view ending) {
  std::string text;
  for (auto& file : Files::List(folder, true))
    if (file.ends_with(ending)) text += Files::Read(folder + "/" + file).value();
  return text;
}

// The classes of task that `text` doesn't name.
std::set<std::string> TasksNotIn(const std::string& text) {
  // The sources are the list of tasks: each class is registered by a macro with its name in plain
  // text, so a new one is found here without being entered anywhere.
  auto code = TextOfFiles("src/battle/ai", ".cpp");
  std::set<std::string> missing;
  std::regex registered(R"(REGISTER_MIXED_RECORD\((\w+)\))");
  // The name must be followed by a quote, a blank, a semicolon or a line end. Without that,
  // "NcShootForwardCombo" would also count as a mention of "NcShootForward".
  for (std::sregex_iterator kind(code.begin(), code.end(), registered), end; kind != end; ++kind)
    if (std::ranges::none_of(std::string_view("\"' ;\n"),
                             [&](char sign) { return text.find(kind->str(1) + sign) != text.npos; }))
      missing.insert(kind->str(1));
  return missing;
}

TEST(TaskKinds, EachIsInATreeOrALesson) {
  auto content = TextOfFiles("sandbox/content/Resources/BehaviourTree", ".json") +
                 TextOfFiles("sandbox/content/Resources/Prefabs/UI/Tutorial", ".txt");
  // The set is sorted, so the matcher can name its contents in order. The test fails both when a
  // new task is used nowhere and when the one listed here comes into use, in which case the entry
  // has to go.
  EXPECT_THAT(TasksNotIn(content), testing::ElementsAre("NcSetDestination"))
      << "no task reads the place that it notes";
}

TEST(TaskKinds, EachHasACase) {
  std::string lines;
  // The line break after each row also ends the name of a task that stands last without fields,
  // such as "NcLeaveTrap"; otherwise it wouldn't be found.
  for (auto& line : TaskCases) lines += fmt::format("{}\n", line.tasks);
  // A newly registered task fails here until it gets a row in TaskCases, or a test of its own and
  // an entry in this list, in alphabetical order.
  EXPECT_THAT(TasksNotIn(lines), testing::ElementsAre("NcActiveBodyObject", "NcForceDestroy",
                                                      "NcIgnoreDeathTimer", "NcRecoveryShield"))
      << "these have tests of their own";
}

}  // namespace
}  // namespace Korvane
