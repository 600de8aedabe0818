/*
 * Takes an object through the states of its graph. On each turn Advance goes through the layers in
 * order: running states move on and call their clips' events, a due transition is taken, and the
 * result is posed through clips bound to the object. Events and poses can run code that comes back
 * into this class, so whatever resets the states raises _changes, and the steps compare it before
 * they go on. _layers matches the layers of _graph and _bound its slots, so both are renewed when
 * the graph changes.
 */
#include "engine/anim/animator.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {

REGISTER_COMPONENT(Animator);

// ── Graph and parameters ──

void Animator::OnCreated() { Graph(); }

// Works on first use, so a query made before OnCreated also finds its layers.
const AnimatorGraph& Animator::Graph() {
  if (!_graph) SetGraph(graph.Shared());
  return *_graph;
}

void Animator::SetGraph(Shared<AnimatorGraph> newGraph) {
  auto old = std::move(_graph);
  // A plain graph that is passed in gets copied, because AddPlainState and AddPlainTrigger later
  // extend it in place. Other graphs are shared as they are.
  if (!newGraph)
    _graph = AnimatorGraph::Plain();
  else
    _graph = newGraph->IsPlain ? std::make_shared<AnimatorGraph>(*newGraph) : newGraph;
  graph = newGraph;
  // Bound clips are kept by slot number, and the same number may mean another clip in the new
  // graph.
  _bound.clear();
  ++_changes;

  // Layers are matched by index, states by name: a run in state 3, "Run", goes on at the same
  // moment in the new graph even if "Run" is now state 1. A blend in progress is dropped, as only
  // the current run is carried over. Without a match the layer begins in state 0.
  auto oldLayers = std::exchange(_layers, std::vector<Layer>(_graph->Layers.size()));
  for (size_t i = 0; i < _layers.size(); ++i) {
    auto& current = _layers[i].current;
    current.state = 0;
    if (!old || i >= oldLayers.size()) continue;
    auto& before = oldLayers[i].current;
    auto& states = old->Layers[i].States;
    // A state of -1 becomes a huge number in the cast, so this also covers a layer that had no
    // state.
    if (static_cast<size_t>(before.state) >= states.size()) continue;
    int same = _graph->Layers[i].Find(states[static_cast<size_t>(before.state)].Name);
    if (same < 0) continue;
    current = before;
    current.state = same;
  }
}

// A value set by code comes before the declared default, and an unknown name gives 0. Defaults of
// triggers are passed over: a nonzero one would keep the Set test in IsDue true for good.
float Animator::GetFloat(std::string_view name) const {
  if (auto found = _values.find(name); found != _values.end()) return found->second;
  if (_graph)
    for (auto& parameter : _graph->Parameters)
      if (parameter.Name == name && parameter.Kind != ParameterKind::Trigger) return parameter.Default;
  return 0;
}

void Animator::SetFloat(std::string_view name, float value) {
  auto found = _values.find(name);
  if (found != _values.end())
    found->second = value;
  else
    _values.emplace(name, value);
}

void Animator::SetTrigger(const std::string& name) {
  if (!IsActive()) return;
  if (_graph->IsPlain) _graph->AddPlainTrigger(name);
  _triggers.insert(name);
}

void Animator::ResetTrigger(const std::string& name) { _triggers.erase(name); }

// ── States ──

namespace {

// FNV-1a over the parts in turn, so {"Base", ".", "Run"} hashes like "Base.Run" without building
// that string. Reading the bytes as unsigned keeps those above 127 from being sign-extended.
int HashOfJoined(std::initializer_list<std::string_view> parts) {
  uint32_t hash = 2166136261u;
  for (auto part : parts)
    for (unsigned char c : part) hash = (hash ^ c) * 16777619u;
  return static_cast<int>(hash);
}

}  // namespace

int Animator::Hash(std::string_view name) { return HashOfJoined({name}); }

Animator::Layer* Animator::FindLayer(int index) {
  Graph();
  return index >= 0 && index < static_cast<int>(_layers.size()) ? &_layers[static_cast<size_t>(index)]
                                                                : nullptr;
}

const AnimatorState* Animator::StateOf(size_t layer, const StateRun& run) const {
  auto& states = _graph->Layers[layer].States;
  return run.state >= 0 && static_cast<size_t>(run.state) < states.size()
             ? &states[static_cast<size_t>(run.state)]
             : nullptr;
}

AnimatorStateInfo Animator::InfoOf(size_t layer, const StateRun& run) const {
  auto* state = StateOf(layer, run);
  // The empty info has NameHash 0, by which InTransition tells that there is no next state.
  if (!state) return {};
  std::string_view name = state->Name;
  auto clip = ClipOf(*state);
  auto length = LengthOf(*state);
  // "Move.Run" hashes as "Run". Without a dot rfind gives npos, and npos + 1 is 0, so the whole
  // name is taken.
  return {.NameHash = Hash(name.substr(name.rfind('.') + 1)),
          .FullNameHash = HashOfJoined({_graph->Layers[layer].Name, ".", name}),
          .Length = static_cast<float>(length),
          .Speed = SpeedOf(*state),
          .NormalizedTime = static_cast<float>(run.played / length),
          .Loops = clip && clip->Loop};
}

AnimatorStateInfo Animator::CurrentState(int index) {
  auto* layer = FindLayer(index);
  return layer ? InfoOf(static_cast<size_t>(index), layer->current) : AnimatorStateInfo();
}

AnimatorStateInfo Animator::NextState(int index) {
  auto* layer = FindLayer(index);
  return layer ? InfoOf(static_cast<size_t>(index), layer->next) : AnimatorStateInfo();
}

Shared<Clip> Animator::CurrentClip(int index) {
  auto* layer = FindLayer(index);
  auto* state = layer ? StateOf(static_cast<size_t>(index), layer->current) : nullptr;
  return state ? ClipOf(*state) : nullptr;
}

bool Animator::HasState(std::string_view state, int index) {
  return FindLayer(index) && _graph->Layers[static_cast<size_t>(index)].Find(state) >= 0;
}

bool Animator::IsInState(std::string_view state, int index) {
  auto* layer = FindLayer(index);
  if (!layer) return false;
  int found = _graph->Layers[static_cast<size_t>(index)].Find(state);
  if (found >= 0 && found == layer->current.state) return true;
  if (!_graph->IsPlain || index > 0) return false;
  // The name is remembered because later calls may find the state in the graph; _awaited then
  // still says to trigger it, on each call until the layer is there. A state that was known from
  // the start is not triggered by asking.
  if (found < 0) _awaited.emplace(state);
  if (_awaited.contains(state)) SetTrigger(std::string(state));
  return false;
}

void Animator::Play(std::string_view name, int index, float normalizedTime) {
  auto* layer = FindLayer(index);
  if (!layer) return;
  auto& states = _graph->Layers[static_cast<size_t>(index)];
  int state = name.empty() ? layer->current.state : states.Find(name);
  if (state < 0 && _graph->IsPlain) state = _graph->AddPlainState(static_cast<size_t>(index), name);
  if (state < 0) {
    LogWarning("{}: {} has no state {}", Host().Name(), _graph->Path(), name);
    return;
  }
  // Play may be called from an event inside AdvanceLayer. The raised count tells it that its run
  // has been replaced.
  ++_changes;
  *layer = Layer();
  // Since placed makes Move skip one step, the next frame shows exactly the moment asked for: 0.5
  // of a 2-second clip is 1 second played.
  layer->current = {.state = state, .placed = true};
  layer->current.played = normalizedTime * LengthOf(states.States[static_cast<size_t>(state)]);
}

void Animator::Rebind() {
  _bound.clear();
  _values.clear();
  Restart();
}

// Parameter values stay; only Rebind clears them as well.
void Animator::Restart() {
  ++_changes;
  _triggers.clear();
  for (auto& layer : _layers) {
    layer = Layer();
    layer.current.state = 0;
  }
}

// ── Playing ──

void Animator::OnActivated() { JoinAnimation(); }

void Animator::OnDeactivated() {
  LeaveAnimation();
  Restart();
}

void Animator::Animate() {
  if (update == AnimatorUpdate::Normal) Advance(Time::Delta());
  // After a long stall, say of 2 seconds, the animation moves on by 0.1 at most.
  if (update == AnimatorUpdate::Unscaled) Advance(std::min(0.1f, Time::UnscaledDelta()));
}

void Animator::AnimateStep() {
  if (update == AnimatorUpdate::Physics) Advance(Time::Delta());
}

void Animator::Advance(float seconds) {
  // Both conditions are read anew for each layer, since an event in one may hide the object or set
  // another graph.
  for (size_t i = 0; i < _layers.size() && IsActive(); ++i)
    AdvanceLayer(i, static_cast<double>(seconds) * speed);
}

void Animator::AdvanceLayer(size_t index, double seconds) {
  int changes = _changes;
  // A called event may hide the object, or change the states.
  Move(index, _layers[index].current, seconds);
  // The states were replaced during the events, so this step must not go on with them.
  if (_changes != changes) return;
  if (_layers[index].next.state >= 0) {
    Move(index, _layers[index].next, seconds);
    if (_changes != changes) return;
    auto& layer = _layers[index];
    layer.blendTime += static_cast<float>(seconds);
    // With a blend of 0.1 and steps of 0.04, the third step brings 0.12 and ends it. The next run
    // then becomes the current one with the time it has already played, and shown is cleared
    // because it belonged to the old state.
    if (layer.blendTime >= layer.blendLength) {
      layer.current = std::exchange(layer.next, {});
      layer.shown.reset();
    }
  }
  // No transition is looked for during a blend, so triggers set meanwhile wait until it ends.
  if (_layers[index].next.state < 0) FollowTransitions(index);
  Pose(index);
}

void Animator::PoseAgain() {
  for (size_t i = 0; i < _layers.size() && IsActive(); ++i) {
    auto state = CurrentState(static_cast<int>(i));
    // A clip that has run out is at rest, and what others have set stays.
    if (!state.Loops && state.NormalizedTime >= 1) continue;
    _layers[i].shown.reset();
    Pose(i);
  }
}

void Animator::Move(size_t layer, StateRun& run, double seconds) {
  auto* state = StateOf(layer, run);
  // The order matters: placed is only used up by a step with time in it, so Advance(0) right after
  // Play leaves it set.
  if (!state || seconds <= 0 || std::exchange(run.placed, false)) return;
  float stateSpeed = SpeedOf(*state);
  auto clip = ClipOf(*state);
  double from = run.played;
  // The run is brought up to date before the events are called. Their code may read the state or
  // replace the layers, after which the reference to the run may no longer hold, so nothing
  // touches it afterwards.
  double to = run.played += seconds * stateSpeed;
  bool atStart = std::exchange(run.atStart, false);
  if (clip) CallEvents(Host(), *clip, from, to, atStart, stateSpeed);
}

void Animator::FollowTransitions(size_t index) {
  auto& layer = _layers[index];
  auto& states = _graph->Layers[index];
  auto* from = StateOf(index, layer.current);
  if (!from) return;
  const AnimatorTransition* taken = nullptr;
  // Transitions from any state come before the state's own, and in each list the first due one
  // wins.
  for (auto& transition : states.Any) {
    if (!IsDue(transition, *from, layer.current)) continue;
    // Only a trigger starts the present state again; a flag would do so in every frame.
    bool same = states.Find(transition.To) == layer.current.state;
    if (same && !IsTriggered(transition)) continue;
    taken = &transition;
    break;
  }
  for (size_t i = 0; i < from->Next.size() && !taken; ++i)
    if (IsDue(from->Next[i], *from, layer.current)) taken = &from->Next[i];
  if (!taken) return;

  // Triggers are used up before the target is looked up, so a missing target costs them too.
  for (auto& condition : taken->When.All)
    if (condition.Test == AnimatorConditions::Test::Set) _triggers.erase(condition.Parameter);
  StateRun next{.state = states.Find(taken->To)};
  if (next.state < 0) {
    LogWarning("{}: no state {}", _graph->Path(), taken->To);
    return;
  }
  // What a clip has shown or moved doesn't stay half-way where another state cuts it off.
  auto clip = ClipOf(*from);
  if (clip && !clip->Loop && taken->Duration <= 0 && next.state != layer.current.state &&
      layer.current.played < clip->Length) {
    int changes = _changes;
    Show(*from, {.played = clip->Length}, states.Weight);
    // Code run by the pose may have replaced the graph and layers that taken and layer point into.
    if (_changes != changes) return;
  }
  // A duration of 0 replaces the current run at once. Otherwise the new run goes beside it as next
  // until AdvanceLayer ends the blend.
  layer.shown.reset();
  layer.blendTime = 0;
  layer.blendLength = taken->Duration;
  (taken->Duration > 0 ? layer.next : layer.current) = next;
}

bool Animator::IsDue(const AnimatorTransition& transition, const AnimatorState& from,
                     const StateRun& run) const {
  auto& conditions = transition.When.All;
  // Without conditions and exit time, the state must play to its end; with conditions alone there
  // is no wait. An exit time of 0.5 in a 2-second clip holds the transition back until 1 second is
  // played.
  float exit = transition.ExitTime < 0 && conditions.empty() ? 1 : transition.ExitTime;
  if (exit >= 0 && run.played < exit * LengthOf(from)) return false;
  return std::all_of(conditions.begin(), conditions.end(), [&](auto& condition) {
    using Test = AnimatorConditions::Test;
    float value = GetFloat(condition.Parameter);
    switch (condition.Test) {
      case Test::Set:
        return value != 0 || _triggers.contains(condition.Parameter);
      case Test::Unset:
        return value == 0;
      case Test::Greater:
        return value > condition.Value;
      case Test::Less:
        return value < condition.Value;
      case Test::Equal:
        return value == condition.Value;
      case Test::Unequal:
        return value != condition.Value;
    }
    return false;
  });
}

bool Animator::IsTriggered(const AnimatorTransition& transition) const {
  auto& conditions = transition.When.All;
  return std::any_of(conditions.begin(), conditions.end(), [&](auto& condition) {
    return condition.Test == AnimatorConditions::Test::Set && _triggers.contains(condition.Parameter);
  });
}

void Animator::Pose(size_t index) {
  auto& layer = _layers[index];
  auto graphNow = _graph;  // showing may run code that changes it
  auto& states = graphNow->Layers[index];
  auto* current = StateOf(index, layer.current);
  if (!current) return;
  auto* next = StateOf(index, layer.next);
  auto clip = ClipOf(*current);
  float time = clip ? clip->TimeAt(layer.current.played) : 0;
  // A clip that has ended stays at the same moment, so it is posed once and then leaves the object
  // to others. During a blend the weight changes, so posing goes on.
  if (!next && layer.shown == time) return;
  layer.shown = time;
  int changes = _changes;
  // The current state is laid down first and the next one mixed over it: 0.05 into a blend of 0.2,
  // at a quarter of the layer's weight. The division holds because next is only filled for
  // durations above 0.
  Show(*current, layer.current, states.Weight);
  if (next && _changes == changes)
    Show(*next, layer.next, states.Weight * layer.blendTime / layer.blendLength);
}

void Animator::Show(const AnimatorState& state, const StateRun& run, float weight) {
  auto clip = ClipOf(state);
  if (!clip || clip->Tracks.empty()) return;
  auto slot = static_cast<size_t>(state.Slot);
  if (_bound.size() <= slot) _bound.resize(slot + 1);
  // Binding waits until the clip is first shown, and the rest angles are taken at that moment.
  if (!_bound[slot]) _bound[slot] = std::make_shared<BoundClip>(clip, Host());
  auto bound = _bound[slot];  // showing may run code that rebinds
  bound->Show(clip->TimeAt(run.played), weight);
}

// A speed parameter with neither a value nor a default reads as 0 and stops the state.
float Animator::SpeedOf(const AnimatorState& state) const {
  return state.SpeedParameter.empty() ? state.Speed : state.Speed * GetFloat(state.SpeedParameter);
}

Shared<Clip> Animator::ClipOf(const AnimatorState& state) const {
  return state.Slot < 0 ? nullptr : _graph->Slots[static_cast<size_t>(state.Slot)].Clip;
}

// Never 0, since InfoOf divides by it. A state without a clip counts as 1 second long, after which
// a transition without conditions leaves it.
double Animator::LengthOf(const AnimatorState& state) const {
  auto clip = ClipOf(state);
  return clip ? std::max(0.01f, clip->Length) : 1;
}

}  // namespace engine
