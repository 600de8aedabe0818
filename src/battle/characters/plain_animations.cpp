#include "engine/anim/animator_graph.h"

// What bodies without art do, and when in it they shoot. Heroes hear OnAnimationEvent (0 an attack, 1 a
// charge attack, 2 a tag skill), everyone else OnAnimationAttackEvent.
namespace Korvane {
namespace {

using engine::DescribePlainState;

std::vector<engine::AnimationEvent> Attack(float time, int kind) {
  return {{.Function = "OnAnimationEvent", .Time = time, .Int = kind},
          {.Function = "OnAnimationAttackEvent", .Time = time}};
}

// Of several flags the first one here counts: who walks off doesn't strike any more.
[[maybe_unused]] const bool described =
    // One cycle of a tag skill that goes on; the event with index 1 closes it.
    DescribePlainState({.Name = "TagSpecial",
                        .Length = 0.8f,
                        .Events = {{.Function = "OnAnimationEvent", .Time = 0.4f, .Int = 2},
                                   {.Function = "OnAnimationEvent", .Time = 0.7f, .Int = 2, .Float = 1}},
                        .While = "TagSpecialPhase"}) &&
    DescribePlainState({.Name = "Run", .Length = 0.6f, .While = "IsRun"}) &&
    DescribePlainState({.Name = "AttackLoop",
                        .Length = 0.6f,
                        .Events = Attack(0.3f, 0),
                        .While = "AttackLoop",
                        .SpeedParameter = "AttackSpeed"}) &&
    DescribePlainState({.Name = "ChargeAttack",
                        .Length = 0.5f,
                        .Events = {{.Function = "OnAnimationChargeMoveEvent", .Time = 0.02f},
                                   {.Function = "OnAnimationEvent", .Time = 0.2f, .Int = 1}},
                        .SpeedParameter = "ChargeAttackSpeed"}) &&
    DescribePlainState({.Name = "TagSkill", .Length = 0.6f, .Events = Attack(0.4f, 2)}) &&
    DescribePlainState({.Name = "*_Tag_Ready", .Length = 0.3f}) &&
    DescribePlainState({.Name = "*_Tag*", .Length = 0.2f}) &&
    DescribePlainState(
        {.Name = "*Attack*", .Length = 0.6f, .Events = Attack(0.3f, 0), .SpeedParameter = "AttackSpeed"}) &&
    DescribePlainState({.Name = "Special*", .Length = 1, .Events = Attack(0.5f, 0)}) &&
    DescribePlainState(
        {.Name = "Summon", .Length = 1, .Events = {{.Function = "OnSummonEvent", .Time = 0.5f}}}) &&
    DescribePlainState({.Name = "Damage", .Length = 0.3f, .SpeedParameter = "DamageSpeed"}) &&
    DescribePlainState({.Name = "Dead", .Length = 0.7f, .Stays = true}) &&
    DescribePlainState({.Name = "Jump", .Length = 0.5f}) &&
    DescribePlainState({.Name = "Win", .Length = 1.5f}) && DescribePlainState({.Name = "Get", .Length = 1}) &&
    DescribePlainState({.Name = "HangOn", .Length = 1});

}  // namespace
}  // namespace Korvane
