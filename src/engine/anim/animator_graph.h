#pragma once

#include "engine/anim/clip.h"

namespace engine {

ENUM(ParameterKind, Float, Int, Bool, Trigger);

// Written as "bool IsRun", "float Speed 1" or "trigger Attack".
struct AnimatorParameter {
  ParameterKind Kind = ParameterKind::Float;
  std::string Name;
  float Default = 0;

  static bool Parse(std::string_view text, AnimatorParameter& parameter);
  std::string Format() const;
};

// What parameters must be, all at once: "Attack, !IsRun, Speed > 0.5, Weapon = 2". A plain name is a flag or
// a trigger; the transition uses the trigger up.
struct AnimatorConditions {
  enum class Test { Set, Unset, Greater, Less, Equal, Unequal };
  struct Condition {
    std::string Parameter;
    AnimatorConditions::Test Test = AnimatorConditions::Test::Set;
    float Value = 0;
  };
  std::vector<Condition> All;

  static bool Parse(std::string_view text, AnimatorConditions& conditions);
  std::string Format() const;
};

struct AnimatorTransition {
  FIELDS((std::string, To), (AnimatorConditions, When),
         (float, ExitTime, -1.0f),  // share of the state that must have played; without conditions 1
         (float, Duration))         // of the blend
};

struct AnimatorState {
  FIELDS((std::string, Name), (std::string, Clip), (float, Speed, 1.0f),
         (std::string, SpeedParameter),  // multiplies the speed
         (std::vector<AnimatorTransition>, Next))
  int Slot = -1;  // of the clip in its graph
};

struct AnimatorLayer {
  FIELDS((std::string, Name), (float, Weight, 1.0f),
         (std::vector<AnimatorState>, States),    // it begins in the first one
         (std::vector<AnimatorTransition>, Any))  // from any state

  // By its name, with or without the layer's, or by the last part of a dotted one. -1 for none.
  int Find(std::string_view state) const;
};

// The states of an animated object, the clips they play, and how they follow each other. Its file
// (NAME.animator.json) reads
//
//   {
//     "parameters": ["bool IsRun", "trigger Attack"],
//     "clips": {"Idle": {"length": 1, "loop": true}},
//     "layers": [{
//       "states": [
//         {"name": "Idle", "clip": "Idle", "next": [{"to": "Run", "when": "IsRun", "duration": 0.1}]},
//         {"name": "Run", "clip": "Clips/HeroRun", "next": [{"to": "Idle", "when": "!IsRun"}]},
//         {"name": "Attack", "clip": "Clips/HeroAttack", "next": [{"to": "Idle"}]}
//       ],
//       "any": [{"to": "Attack", "when": "Attack"}]
//     }]
//   }
//
// A state's clip is one written here or the path of a file. An override (NAME.override.json) plays other
// clips in the same states: {"graph": "PlayerAnimator/Hero_Cnt", "clips": {"DefaultDamage":
// "Clips/SwordDamage"}}. Copies can be changed in the same way.
struct AnimatorGraph : Asset {
  static constexpr AssetKind Kind = AssetKind::AnimatorGraph;
  using ClipMap = std::map<std::string, Clip>;

  struct Slot {
    std::string Name;           // of the clip first named here
    Shared<engine::Clip> Clip;  // the one that plays
  };

  FIELDS((std::vector<AnimatorParameter>, Parameters), (ClipMap, Clips), (std::vector<AnimatorLayer>, Layers))
  std::vector<Slot> Slots;

  // Finds the clips, after the fields are set.
  void Finish();
  // False where no slot has that name.
  bool Replace(std::string_view slot, Shared<Clip> clip);
  // The first clip of that name that plays somewhere; null where there is none.
  Shared<Clip> FindClip(std::string_view name) const;
  bool HasParameter(std::string_view name) const;

  // ── Plain graphs, for objects without a file ──
  // They know every parameter and every state. Each trigger plays a short state of its name and goes back to
  // "Idle"; what code waits for is described with DescribePlainState.
  static Shared<AnimatorGraph> Plain();
  static Shared<AnimatorGraph> StandIn(const std::string& path);
  bool IsPlain = false;
  int AddPlainState(size_t layer, std::string_view name);
  void AddPlainTrigger(std::string_view name);
};

// How plain graphs play a state:
//
//   DescribePlainState({.Name = "Attack*", .Length = 1, .Events = {{"OnAttackEvent", 0.5f}}});
//
// The first description that fits counts; a star stands for any beginning or end of the name.
struct PlainState {
  std::string Name;
  float Length = 0.3f;
  std::vector<AnimationEvent> Events;
  std::string While;           // a flag that plays it over and over for as long as it is set
  bool Stays = false;          // until the next trigger
  std::string SpeedParameter;  // 1 where code doesn't set it
};
bool DescribePlainState(PlainState state);

}  // namespace engine
