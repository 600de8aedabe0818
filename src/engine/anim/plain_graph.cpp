/*
 * Builds clips and animator graphs from descriptions of states instead of from files.
 * DescribePlainState gathers the descriptions in one list, and clips and states look themselves up
 * there by name. Plain lays out two layers with Idle and the states that follow flags, and
 * AddPlainTrigger puts triggers ahead of those. Values are copied when a clip or state is made, so
 * its description has to be in the list by then.
 */
#include "engine/anim/animator_graph.h"

namespace engine {
namespace {

// Made at first use, so it is ready even for calls made while globals are being initialised.
std::vector<PlainState>& Descriptions() {
  static std::vector<PlainState> descriptions;
  return descriptions;
}

// A star leaves its side open: "*Show" fits OnShow, "Show*" fits ShowStar, and "*Show*" fits both.
bool Fits(std::string_view name, std::string_view pattern) {
  bool openStart = pattern.starts_with('*'), openEnd = pattern.ends_with('*');
  // A lone star counts as both start and end. The length then wraps round to a huge one, substr
  // cuts it to nothing, and the empty pattern fits every name.
  pattern = pattern.substr(openStart, pattern.size() - openStart - openEnd);
  if (openStart && openEnd) return name.find(pattern) != name.npos;
  if (openStart) return name.ends_with(pattern);
  return openEnd ? name.starts_with(pattern) : name == pattern;
}

// The first fit counts, so special names must be described before wide patterns. An unknown name
// gets the defaults.
PlainState DescriptionOf(std::string_view name) {
  for (auto& state : Descriptions())
    if (Fits(name, state.Name)) return state;
  return {};
}

AnimatorTransition Go(std::string to, std::string_view when = {}) {
  AnimatorTransition transition{std::move(to)};
  AnimatorConditions::Parse(when, transition.When);
  return transition;
}

}  // namespace

Shared<Clip> Clip::StandIn(const std::string& path) {
  auto clip = std::make_shared<Clip>();
  clip->SetPath(path);
  auto description = DescriptionOf(clip->Name());
  clip->Length = description.Length;
  clip->Events = description.Events;
  clip->Finish();
  return clip;
}

bool DescribePlainState(PlainState state) {
  Descriptions().push_back(std::move(state));
  return true;
}

Shared<AnimatorGraph> AnimatorGraph::Plain() {
  auto graph = std::make_shared<AnimatorGraph>();
  graph->IsPlain = true;
  graph->Layers.resize(2);
  for (size_t layer = 0; layer < graph->Layers.size(); ++layer) {
    graph->AddPlainState(layer, "Idle");
    // AddPlainState may have given Idle a way to itself, which has no use here.
    graph->Layers[layer].States[0].Next.clear();
    graph->Slots.back().Clip->Loop = true;
  }
  std::string earlierFlags;  // of several that are set the first one described counts
  for (auto& state : Descriptions()) {
    if (!state.SpeedParameter.empty())
      graph->Parameters.push_back({ParameterKind::Float, state.SpeedParameter, 1});
    if (state.While.empty()) continue;
    auto index = static_cast<size_t>(graph->AddPlainState(0, state.Name));
    graph->Slots.back().Clip->Loop = true;
    // Replaces the way back that AddPlainState may have given, so that the state holds until its
    // flag goes off.
    graph->Layers[0].States[index].Next = {Go("Idle", "!" + state.While)};
    graph->Layers[0].Any.push_back(Go(state.Name, state.While + earlierFlags));
    // Described as Down and then Hover, the second flag's condition reads "Hover, !Down", so two
    // flags never ask for different states at once.
    earlierFlags += ", !" + state.While;
  }
  return graph;
}

Shared<AnimatorGraph> AnimatorGraph::StandIn(const std::string& path) {
  auto graph = Plain();
  graph->SetPath(path);
  return graph;
}

int AnimatorGraph::AddPlainState(size_t layer, std::string_view name) {
  auto description = DescriptionOf(name);
  AnimatorState state{.Name = std::string(name),
                      .Clip = std::string(name),
                      .Speed = 1,
                      .SpeedParameter = description.SpeedParameter};
  if (!description.Stays) state.Next.push_back(Go("Idle"));
  // Taken before the push, so it is the index of the slot added next. Callers reach the new clip
  // through Slots.back().
  state.Slot = static_cast<int>(Slots.size());
  Slots.push_back({std::string(name), Clip::StandIn(state.Clip)});
  Layers[layer].States.push_back(std::move(state));
  return static_cast<int>(Layers[layer].States.size()) - 1;
}

void AnimatorGraph::AddPlainTrigger(std::string_view name) {
  auto& any = Layers[0].Any;
  // A second call for the same name changes nothing. Reading All[0] relies on a transition to this
  // state having a condition.
  if (std::any_of(any.begin(), any.end(),
                  [&](auto& t) { return t.To == name && t.When.All[0].Parameter == name; }))
    return;
  // A state that is already there under this name is used again.
  if (Layers[0].Find(name) < 0) AddPlainState(0, name);
  // Ahead of the flags.
  any.insert(any.begin(), Go(std::string(name), name));
}

}  // namespace engine
