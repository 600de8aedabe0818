#pragma once

#include "engine/anim/animated.h"
#include "engine/anim/animator_graph.h"
#include "engine/assets/asset_link.h"
#include "engine/object/object.h"

namespace engine {

ENUM(AnimatorUpdate, Normal, Physics, Unscaled);

// What one state of an animator does now.
struct AnimatorStateInfo {
  int NameHash = 0;      // Animator::Hash of its name; 0 for no state
  int FullNameHash = 0;  // the same with the layer's name
  float Length = 0;      // seconds, at speed 1
  float Speed = 1;
  float NormalizedTime = 0;  // 1 at the end; grows on from there
  bool Loops = false;
};

// Plays the states of a graph on its object. Code sets parameters and triggers; the graph says what follows.
//
//   animator->SetTrigger("Attack");
//   co_await Until([&] { return animator->IsInState("Attack"); });
//
// Triggers act in the animator phase, not earlier. While it is hidden they are dropped, and when shown again
// it starts anew; other parameters keep their values. Without a graph, or where its file is missing, it has a
// plain one (animator_graph.h).
class Animator : public Component, private Animated {
  COMPONENT(Animator, Component)
  SETTINGS((AssetLink<AnimatorGraph>, graph), (AnimatorUpdate, update), (float, speed, 1.0f))  // 0 freezes
  OPERATIONS(SetTrigger, ResetTrigger, Rebind)
 public:
  // Also for a graph of its own, made from a copy. States of the same name go on.
  void SetGraph(Shared<AnimatorGraph> newGraph);
  const AnimatorGraph& Graph();

  // ── Parameters; flags and triggers may share a name ──
  float GetFloat(std::string_view name) const;
  int GetInt(std::string_view name) const { return static_cast<int>(GetFloat(name)); }
  bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
  void SetFloat(std::string_view name, float value);
  void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
  void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
  // Stays set until a transition uses it.
  void SetTrigger(const std::string& name);
  void ResetTrigger(const std::string& name);
  // Set, and neither used by a transition nor reset since.
  bool IsTriggerPending(const std::string& name) const { return _triggers.contains(name); }

  // ── States ──
  static int Hash(std::string_view name);
  AnimatorStateInfo CurrentState(int layer = 0);
  // Of a transition in progress.
  AnimatorStateInfo NextState(int layer = 0);
  bool InTransition(int layer = 0) { return NextState(layer).NameHash != 0; }
  // For code that waits for a state: a plain graph then goes there by itself if no trigger leads to it.
  bool IsInState(std::string_view state, int layer = 0);
  bool HasState(std::string_view state, int layer = 0);
  // Null for none.
  Shared<Clip> CurrentClip(int layer = 0);
  // At once, from a share of its length; an empty name is the present state. Events passed over are not
  // called.
  void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
  // By so many seconds at its speed; 0 lets triggers and Play take effect now.
  void Advance(float seconds);
  // Shows what it is moving over what others have set since its turn. At rest it moves nothing.
  void PoseAgain();
  // Everything as at first: states, parameters, and the objects that its clips move.
  void Rebind();

 protected:
  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  struct StateRun {
    int state = -1;
    double played = 0;    // seconds at speed 1
    bool atStart = true;  // events at the very first moment are due
    bool placed = false;  // by code, for this frame
  };
  struct Layer {
    StateRun current, next;
    float blendTime = 0;  // of the transition, so far and in all
    float blendLength = 0;
    std::optional<float> shown;  // the moment of the present state that need not be posed again
  };

  void Animate() override;
  void AnimateStep() override;
  void Restart();
  void AdvanceLayer(size_t index, double seconds);
  void Move(size_t layer, StateRun& run, double seconds);
  void FollowTransitions(size_t index);
  bool IsDue(const AnimatorTransition& transition, const AnimatorState& from, const StateRun& run) const;
  bool IsTriggered(const AnimatorTransition& transition) const;
  void Pose(size_t index);
  void Show(const AnimatorState& state, const StateRun& run, float weight);
  float SpeedOf(const AnimatorState& state) const;
  Shared<Clip> ClipOf(const AnimatorState& state) const;
  double LengthOf(const AnimatorState& state) const;
  AnimatorStateInfo InfoOf(size_t layer, const StateRun& run) const;
  const AnimatorState* StateOf(size_t layer, const StateRun& run) const;
  // Null for a layer that the graph doesn't have.
  Layer* FindLayer(int index);

  Shared<AnimatorGraph> _graph;
  std::vector<Layer> _layers;
  std::vector<std::shared_ptr<const BoundClip>> _bound;  // by slot
  std::map<std::string, float, std::less<>> _values;
  std::set<std::string, std::less<>> _triggers;
  std::set<std::string, std::less<>> _awaited;  // states of a plain graph that only waiting code knows
  int _changes = 0;                             // tells whether an event changed the states
};

}  // namespace engine
