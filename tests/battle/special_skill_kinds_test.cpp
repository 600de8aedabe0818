/*
 * Checks the special skills of enemies by a table: a row gives the skill, what is done to its
 * bearer, the seconds that pass, what is then measured and the number expected. The fixture's
 * Begin puts the skill in the tables and then the bearer on the field; its short helpers are the
 * vocabulary of the rows. So one skill can be tried left alone, forced, stopped or with its bearer
 * killed. After each row the bodies are checked for leftovers, and the last test makes sure that
 * each kind of skill has a row.
 */
#include "arena.h"
#include "battle/gimmicks/go_bronze_gear_parts.h"
#include "battle/gimmicks/go_drop_item.h"

namespace Korvane {
namespace {

// The bearer of the skill stands 3 units above the middle, with 1000 hit points and 100 attack.
class SpecialArena : public Arena {
 public:
  GoCharacterEnemy& AddBearer(glm::vec3 offset) {
    auto& added = AddEnemy("Bearer", middle + offset);
    added.StartAI();
    Watch();
    return added;
  }
  void Force() { bearer->ForceActivateSpecialSkill(0, true); }
  void Stop() { bearer->ForceDeactivateSpecialSkill(0); }
  void Kill() { Hit(*bearer, 5000); }
  // From now on the hero can be hurt.
  void Expose(glm::vec3 place) {
    hero->SetInvincibilityMode(false);
    hero->Host().SetPosition(place);
  }
  // As tag skills and chains of missiles do.
  void HurtDirectly() {
    // The 500 come without a missile and with a null attacker, so a phase in which nothing may
    // hurt the bearer has to stop them too.
    bearer->DamageByManual(std::make_shared<DamageParameter>(E_DamageType::TagSkill, 500, nullptr));
  }
  // Slows the enemies for a moment.
  void Tag() {
    // The number returned is needed to take back this very slowness. Taking it back in a phase in
    // which the bearer is held must not set him going.
    int slowness = battle->TimeScale->SetTimeScale(E_Team::Enemy, 0.1f);
    WatchFor(0.1);
    battle->TimeScale->RemoveTimeScale(slowness);
  }
  // A clip of half a second begins.
  void PlayClip() {
    auto tree = std::make_shared<BehaviourTree>();
    tree->Root = ParseJson(
        R"({"class": "NcPlayAnimationWithDefaultName", "AnimationClipName": "Win", "EndDelay": 0.5})");
    bearer->TreeOwner()->StartBehaviour(tree);
    // Returns 0.1 seconds into the clip, so its end falls into whatever the case starts next.
    WatchFor(0.1);
  }
  static void StopTime() { SetTimeScale(E_Team::Enemy, 0); }
  static void GoOn() { SetTimeScale(E_Team::Enemy, 1); }
  float FromGear() const {
    return glm::distance(Object::FindAll<GoBronzeGearParts>().at(0)->Host().Position(), bearer->Position());
  }
  void StepOnAGear() {
    WatchFor(1);
    Expose(Object::FindAll<GoBronzeGearParts>().at(0)->Host().Position());
  }
  void WalkOntoGold() {
    auto* gold = battle->FieldDrop->DropGold(middle - glm::vec3(0, 0, 4));
    WatchFor(3);
    bearer->Host().SetPosition(gold->Host().Position() * glm::vec3(1, 0, 1));
  }

  // For a hero who stands right before it.
  bool IsAutoTarget() const {
    // So near that distance can't be the reason when the hero is given another target or none. As
    // the call moves the hero, it belongs at the end of a case.
    hero->Host().SetPosition(bearer->Position() + glm::vec3(0, 0, 0.5f));
    return BattleUtil::GetTargetForAI(E_TargetForAI::Enemy, hero.Get(), true) == bearer.Get();
  }

  Ptr<GoCharacterEnemy> bearer;

 protected:
  void Begin(EnemySpecialSkillMaster skill) {
    // The key is fixed because the bearer's row names Special as its first skill. Both rows must
    // be in the tables before he is added, and so must the Ember that circles him in one case.
    skill.Key = "Special";
    rows.Add(skill);
    auto row = EnemyRow("Bearer");
    row.AI = "Idle";
    row.Attack1 = "One";
    row.SpecialSkill1 = "Special";
    rows.Add(row);
    auto ember = Object::CreateAsleep("Ember");
    ember->SetLayer(Layer::Missile);
    ember->Add<SphereCollider>().isTrigger = true;
    assets.Add("Effect/Ember", std::make_shared<Template>(ember));
    bearer = AddBearer({0, 0, 3});
  }
};

struct SpecialCase {
  EnemySpecialSkillMaster Row;
  void (*act)(SpecialArena&);
  float seconds;  // that pass then
  float (*measure)(SpecialArena&);
  float expected;
};
void PrintTo(const SpecialCase& line, std::ostream* out) { *out << std::string(line.Row.SkillType); }

// A lambda without captures, so it can stand as a plain function pointer; a comma outside
// parentheses would split the argument. The idle act has no statement, hence maybe_unused.
#define AFTER(statements) []([[maybe_unused]] SpecialArena& a) { statements; }
#define OF(expression) [](SpecialArena& a) { return static_cast<float>(expression); }
std::vector<SpecialCase> SpecialCases() {
  using Row = EnemySpecialSkillMaster;
  auto idle = AFTER();
  auto death = AFTER(a.Kill());
  // Three have been spawned before the skill does anything: two of the arena and the bearer.
  auto newcomers = OF(a.battle->EnemyManager->SpawnedEnemies().size() - 3);
  auto shots = OF(a.Shots());
  auto hp = OF(a.bearer->CurrentHp());
  auto canBeHit = OF(a.bearer->IsCollisionActive());
  auto isTagLocked = OF(a.battle->PlayerManager->IsTagLocked());
  auto drops = OF(a.battle->FieldDrop->FieldDropCount());
  auto isAutoTarget = OF(a.IsAutoTarget());
  auto pace = OF(a.bearer->Animation()->Animator()->speed);
  auto isHeld = OF(a.bearer->TreeOwner()->IsPaused());
  // A shield that is no longer active counts as 0.
  auto shield = OF(a.bearer->ShieldHp->IsActive() ? a.bearer->ShieldHp->Current() : 0);
  // Three clones come at his death. Forcing the skill first must not double them, and stopping it
  // leaves none.
  Row split{.SkillType = "DestroyClone", .TargetId = "Spawn", .Param1 = 3};
  // A clone each second up to 2, so 4 seconds bring no third.
  Row doubles{.SkillType = "TimeClone", .TargetId = "Spawn", .TimeValue = 1, .Param1 = 2};
  // The shots come half a second after the death: none at 0.1, three at 1.
  Row lastShot{.SkillType = "DestroyMissile", .TargetId = "Three", .TimeValue = 0.5f};
  Row bomb{.SkillType = "DestroyExplosion", .TargetId = "Three", .TimeValue = 1.5f};
  // The first shot falls in the first half second and the next ones a second apart, so 2.5 seconds
  // hold 3. Forced after 0.5 seconds, it has shot only twice in the same time.
  Row sprinkler{.SkillType = "RepeatMissile", .TargetId = "One", .TimeValue = 1, .Param1 = 1};
  // One answer a second: of three hits the second comes too soon and the third, a second later, is
  // answered, which makes 2.
  Row retort{.SkillType = "CounterAttack", .TargetId = "One", .TimeValue = 1, .Param1 = 1000};
  // He is out of reach at 1.35 seconds and back at 1.9. Stopped while he is away he must come
  // back, but if he is destroyed while away he must stay out of reach, as is asked 0.4 seconds
  // later.
  Row ghost{.SkillType = "DisappearByTime", .Param1 = 500, .Param2 = 1000};
  // 500 thousandths of his 100 attack make 50, so the hero falls from 1000 to 950.
  Row chain{.SkillType = "ChainCharacter", .Param1 = 500};
  // A hit of 240 stays below the 250 that sets it off; 300 passes it and leaves 700. While it
  // lasts even 500 at once change nothing. Left alone, the bearer ends with 50 more, 750; a gear
  // that the hero steps on costs him 100 instead, 600.
  Row gear{
      .SkillType = "BronzeGear", .TimeValue = 1, .Param1 = 250, .Param2 = 1, .Param3 = 100, .Param4 = 50};
  // It starts at 700 hit points: 290 damage leaves 710 and no core comes, 300 brings it. For 2
  // seconds he can't be hurt himself, but half of what the core suffers is his, so 100 on the core
  // bring him to 650.
  Row core{.SkillType = "Balrog",
           .TargetId = "Spawn",
           .TimeValue = 2,
           .Param1 = 700,
           .Param2 = 200,
           .Param3 = 500};
  // Not there until forced; then the 301 points stand at 1.8 seconds and are gone at 2.2.
  Row shell{.SkillType = "Shield", .TimeValue = 2, .Param1 = 301};
  return {
      {split, death, 2, newcomers, 3},
      {split, AFTER(a.Force(); a.Kill()), 2, newcomers, 3},
      {split, AFTER(a.Stop(); a.Kill()), 2, newcomers, 0},
      {{.SkillType = "DestroyRandomClone", .TargetId = "Actor,Spawn", .Param1 = 2, .Param3 = 1},
       death,
       2,
       OF(std::string_view(a.battle->EnemyManager->FieldEnemies().back()->DataEnemy()->Master->Key) ==
          "Spawn"),
       true},
      {doubles, idle, 4, newcomers, 2},
      {doubles, AFTER(a.Force()), 4, newcomers, 1},
      {doubles, AFTER(a.Stop()), 4, newcomers, 0},
      {lastShot, death, 0.1f, shots, 0},
      {lastShot, death, 1, shots, 3},
      {lastShot, AFTER(a.Stop(); a.Kill()), 1, shots, 0},
      {lastShot, AFTER(a.Force(); a.Kill()), 1, shots, 3},
      {bomb, death, 1, shots, 0},
      {bomb, death, 2, shots, 3},
      {bomb, AFTER(a.Force()), 2, shots, 3},
      {sprinkler, idle, 2.5f, shots, 3},
      {sprinkler, AFTER(a.WatchFor(0.5); a.Stop()), 2, shots, 1},
      {sprinkler, AFTER(a.WatchFor(0.5); a.Force()), 2, shots, 2},
      {retort, AFTER(a.Hit(*a.bearer, 1); a.Hit(*a.bearer, 1); a.WatchFor(1); a.Hit(*a.bearer, 1)), 0.1f,
       shots, 2},
      {retort, AFTER(a.Stop(); a.Hit(*a.bearer, 1)), 0.1f, shots, 0},
      {retort, AFTER(a.Stop(); a.Force(); a.Force(); a.Hit(*a.bearer, 1)), 0.1f, shots, 1},
      {ghost, idle, 1.35f, canBeHit, false},
      {ghost, idle, 1.9f, canBeHit, true},
      {ghost, AFTER(a.Stop(); a.WatchFor(0.7); a.Force()), 1.35f, canBeHit, false},
      {ghost, AFTER(a.WatchFor(1.35); a.Stop()), 1.6f, canBeHit, true},
      {ghost, AFTER(a.WatchFor(1.45); a.bearer->ForceDestroy(true, true)), 0.4f, canBeHit, false},
      {{.SkillType = "TagSkillLock"}, idle, 1, isTagLocked, true},
      {{.SkillType = "TagSkillLock"}, AFTER(a.Stop()), 0.1f, isTagLocked, false},
      {{.SkillType = "CCIgnore"},
       AFTER(a.Stop(); a.Force(); a.Afflict(*a.bearer, "Stun")),
       0.1f,
       OF(a.bearer->IsCantControlState()),
       false},
      {{.SkillType = "TagSkillLock"}, AFTER(a.Force(); a.Kill()), 3, isTagLocked, false},
      {{.SkillType = "CCIgnore"},
       AFTER(a.Afflict(*a.bearer, "Stun")),
       0.1f,
       OF(a.bearer->IsCantControlState()),
       false},
      {{.SkillType = "CCIgnore"},
       AFTER(a.Stop(); a.Afflict(*a.bearer, "Stun")),
       0.1f,
       OF(a.bearer->IsCantControlState()),
       true},
      {chain, idle, 2, OF(a.enemy->IsChained() && !a.other->IsChained()), true},
      {chain, AFTER(a.Expose(a.middle + glm::vec3(0, 0, 1.5f))), 2, OF(a.hero->CurrentHp()), 950},
      // It hurts nobody once its bearer falls, though he has hit points left.
      {chain,
       AFTER(a.WatchFor(2); a.bearer->ForceDestroy(true, true); a.Expose(a.middle + glm::vec3(0, 0, 1.5f))),
       0.5f, OF(a.hero->CurrentHp()), 1000},
      // The partner's body is used again at once.
      {chain,
       AFTER(a.WatchFor(2); a.battle->EnemyManager->ForceDisappear(*a.enemy); a.AddEnemy("Actor", a.middle)),
       0.1f, OF(a.bearer->IsChained()), false},
      {{.SkillType = "HpLink", .TargetId = "Twins"},
       AFTER(a.AddBearer({-3, 0, 3}); a.Kill()),
       3,
       OF(a.Others()),
       1},
      {{.SkillType = "RotationAround", .TargetId = "Ember", .Param1 = 400, .Param2 = 4, .TargetId2 = "Slow"},
       AFTER(a.Expose(a.bearer->Position() + glm::vec3(2.1f, 0, -2.1f))),
       1.2f,
       OF(a.hero->TimeEffect()->CurrentEffects().size()),
       1},
      {gear, AFTER(a.Hit(*a.bearer, 240)), 0.5f, OF(a.bearer->IsCantControlState()), false},
      {gear, AFTER(a.hero->ControlOff(); a.Hit(*a.bearer, 300); a.Hit(*a.bearer, 100)), 5, hp, 750},
      {gear, AFTER(a.hero->ControlOff(); a.Hit(*a.bearer, 300); a.HurtDirectly()), 0, hp, 700},
      {gear,
       AFTER(a.hero->Host().SetPosition(a.middle + glm::vec3(5, 0, -5)); a.Hit(*a.bearer, 300);
             a.StepOnAGear()),
       4, hp, 600},
      // Thrown while the enemies' time stands, it flies on with it.
      {gear, AFTER(a.StopTime(); a.Hit(*a.bearer, 300); a.GoOn()), 1, OF(a.FromGear() > 2), true},
      {core, AFTER(a.Hit(*a.bearer, 290)), 1, newcomers, 0},
      {core, AFTER(a.Force()), 1, newcomers, 1},
      // Auto battle leaves the boss alone meanwhile, however near he is.
      {core, AFTER(a.Force()), 1, isAutoTarget, false},
      {core, AFTER(a.Force()), 3, isAutoTarget, true},
      // A stun that ends in the phase doesn't set it going, nor does the phase's end while it is stunned.
      {core, AFTER(a.Force(); a.Afflict(*a.bearer, "Stun"); a.bearer->TimeEffect()->Clear()), 1, isHeld,
       true},
      {core, AFTER(a.Force(); a.Afflict(*a.bearer, "Stun"); a.bearer->TimeEffect()->Clear()), 3, isHeld,
       false},
      {core, AFTER(a.Force(); a.Afflict(*a.bearer, "Stun")), 3, isHeld, true},
      {core, AFTER(a.Force(); a.Afflict(*a.bearer, "Stun")), 6, isHeld, false},
      // Nor does a tag move it.
      {core, AFTER(a.Force(); a.Tag()), 1, pace, 0},
      {core, AFTER(a.Force(); a.Tag()), 3, pace, 1},
      // Nor a clip that ends in it.
      {core, AFTER(a.PlayClip(); a.Force()), 1, pace, 0},
      {core, AFTER(a.PlayClip(); a.Force()), 3, pace, 1},
      {core,
       AFTER(a.Hit(*a.bearer, 300); a.WatchFor(1); a.HurtDirectly();
             a.battle->EnemyManager->FieldEnemies().back()->Status()->Damaged(100)),
       0, hp, 650},
      // Its core can kill it.
      {core,
       AFTER(a.Force(); a.WatchFor(1);
             a.battle->EnemyManager->FieldEnemies().back()->Status()->Damaged(5000)),
       3, OF(a.Others()), 1},
      {{.SkillType = "CollectFieldDrop", .TargetId = "Gold"}, AFTER(a.WalkOntoGold()), 0.2f, drops, 0},
      {{.SkillType = "CollectFieldDrop", .TargetId = "Soul"}, AFTER(a.WalkOntoGold()), 0.2f, drops, 1},
      {shell, idle, 1, shield, 0},
      {shell, AFTER(a.Force()), 1.8f, shield, 301},
      {shell, AFTER(a.Force()), 2.2f, shield, 0},
      {{.SkillType = "ShieldByHpRate", .Param1 = 250}, AFTER(a.Force()), 1, shield, 250},
  };
}
#undef AFTER
#undef OF

class SpecialSkillTest : public SpecialArena, public testing::WithParamInterface<SpecialCase> {};

TEST_P(SpecialSkillTest, DoesWhatItsRowSays) {
  auto& line = GetParam();
  Begin(line.Row);
  line.act(*this);
  WatchFor(line.seconds);
  EXPECT_EQ(line.measure(*this), line.expected);
  // Whatever the skill did to the body must be gone when the body is used again, so each row
  // checks this as well.
  ExpectCleanBodies("Bearer");
}
INSTANTIATE_TEST_SUITE_P(Each, SpecialSkillTest, testing::ValuesIn(SpecialCases()));

TEST_F(SpecialArena, ACoreIsGoneWithItsBattle) {
  Begin({.SkillType = "Balrog", .TargetId = "Spawn", .TimeValue = 2, .Param1 = 700, .Param3 = 500});
  Force();
  // One second is half of the phase, so the core is still out when the battle is cleared away.
  WatchFor(1);
  battle->ClearResources();
  Loop::Frame();
  EXPECT_FALSE(Logged("invalid return"));
}

TEST(SpecialSkillKinds, EachHasACase) {
  // A new value in the enum fails here until the table has a row for it; the kinds are matched by
  // name.
  auto cases = SpecialCases();
  for (auto kind : EnumValues<E_EnemySpecialSkill>())
    EXPECT_TRUE(std::ranges::any_of(cases, [&](auto& each) { return each.Row.SkillType == EnumName(kind); }))
        << EnumName(kind);
}

}  // namespace
}  // namespace Korvane
