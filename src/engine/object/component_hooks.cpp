/*
 * Runs the components' hooks from stations on the loop and ends what has been destroyed. Add
 * enters an activated component in the lists of the hooks its class has and queues its start;
 * Remove finds it again through the index kept in _hookSlots. Destruction has two steps: requests
 * are queued during the frame, then RunDestruction finishes them and afterwards lets go of the
 * buried memory. It all shares one State, whose constructor registers the stations.
 */
#include "engine/object/component_hooks.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/object/object.h"

namespace engine {
namespace {

// Active components that have one of the frame hooks, in order of activation.
class HookList {
 public:
  HookList(size_t slot, ComponentHooks::Hook hook) : slot(slot), _hook(hook) {}

  // The caller has to store the returned index in the component's slot: Remove takes nothing else,
  // and Run rewrites it when entries shift.
  int Add(Component& component) {
    _members.push_back(&component);
    return static_cast<int>(_members.size()) - 1;
  }
  // Blanks the entry instead of erasing it, so a hook may remove members, even its own, while Run
  // is looping: the other indexes stay valid until the gaps are closed.
  void Remove(int index) {
    _members[static_cast<size_t>(index)] = nullptr;
    _gaps = true;
  }
  template <class SetIndex>
  void Run(SetIndex setIndex) {
    // Components that join meanwhile have their turn in the next round.
    for (size_t i = 0, count = _members.size(); i < count; ++i) {
      // Read by index, since a hook may add members and move the vector's memory. The entry
      // fetched ahead may be null, which a prefetch tolerates.
      if (i + lookAhead < count) __builtin_prefetch(_members[i + lookAhead]);
      if (_members[i]) ComponentHooks::Call(*_members[i], _hook);
    }
    if (!std::exchange(_gaps, false)) return;
    // Entries before the first gap keep their index. From {A, null, B, C} firstGap is 1, the list
    // becomes {A, B, C}, and B and C are told 1 and 2.
    auto firstGap = static_cast<size_t>(std::ranges::find(_members, nullptr) - _members.begin());
    std::erase(_members, nullptr);
    for (size_t i = firstGap; i < _members.size(); ++i) setIndex(*_members[i], static_cast<int>(i));
  }

  const size_t slot;

 private:
  static constexpr size_t lookAhead = 4;  // members, whose memory is fetched while the earlier ones run

  ComponentHooks::Hook _hook;
  std::vector<Component*> _members;
  bool _gaps = false;
};

}  // namespace

struct ComponentHooks::State {
  // The slot numbers are positions in _hookSlots; Add, Rest and Wake use the same 0, 1 and 2
  // directly.
  HookList step{0, &Component::OnStep};
  HookList frame{1, &Component::OnFrame};
  HookList lateFrame{2, &Component::OnLateFrame};
  // Not kept alive by the queue: one that is destroyed before its start reads null and is passed
  // over.
  std::vector<Ptr<Component>> starting;
  std::vector<Keep<Object>> dyingObjects;
  std::vector<Keep<Component>> dyingComponents;
  std::vector<Keep<Living>> buried;

  void Run(HookList& list) {
    list.Run([&](Component& component, int index) { component._hookSlots[list.slot] = index; });
  }
  State() {
    Loop::AddStation(Phase::Step, [this] {
      // Ahead of the step list, so that what is waiting gets OnStarted before its first OnStep.
      RunStarts();
      Run(step);
    });
    Loop::AddStation(Phase::Start, RunStarts);
    Loop::AddStation(Phase::Update, [this] { Run(frame); });
    Loop::AddStation(Phase::Late, [this] { Run(lateFrame); });
    Loop::AddStation(Phase::Destruction, RunDestruction);
  }
};

ComponentHooks::State& ComponentHooks::Current() {
  // Never deleted, because the stations hold its address.
  static auto* state = new State();
  return *state;
}

void ComponentHooks::Call(Component& component, Hook hook) {
  try {
    (component.*hook)();
  } catch (...) {
    ReportError(std::current_exception(), component.GetClass().name);
  }
}

void ComponentHooks::Add(Component& component) {
  auto& state = Current();
  auto& componentClass = component.GetClass();
  if (componentClass.onStep) component._hookSlots[0] = state.step.Add(component);
  if (componentClass.onFrame) component._hookSlots[1] = state.frame.Add(component);
  if (componentClass.onLateFrame) component._hookSlots[2] = state.lateFrame.Add(component);
  // A start happens once. _started stops a second one after reactivation, _waitsForStart a second
  // entry when it is hidden and shown before its turn.
  if (component._started || component._waitsForStart) return;
  component._waitsForStart = true;
  state.starting.emplace_back(component);
}

void ComponentHooks::Remove(Component& component) {
  auto& state = Current();
  for (auto* list : {&state.step, &state.frame, &state.lateFrame}) {
    auto& index = component._hookSlots[list->slot];
    // With -1 left in the slot, a second Remove, or one after Rest, does nothing.
    if (index >= 0) list->Remove(std::exchange(index, -1));
  }
}

void ComponentHooks::Rest(Component& component) {
  auto& index = component._hookSlots[1];
  if (index >= 0) Current().frame.Remove(std::exchange(index, -1));
}

void ComponentHooks::Wake(Component& component) {
  auto& index = component._hookSlots[1];
  // The index test prevents a second entry, which would run the hook twice a frame.
  if (component._active && index < 0) index = Current().frame.Add(component);
}

void ComponentHooks::RunStarts() {
  auto& starting = Current().starting;
  // The size is read anew each time: what an OnStarted queues is started in this same pass.
  for (size_t i = 0; i < starting.size(); ++i) {
    Keep<Component> component(starting[i].Get());
    if (!component) continue;
    // Cleared before the checks, so that one hidden by now can be queued again by a later Add.
    component->_waitsForStart = false;
    if (!component->_active || component->_started) continue;
    component->_started = true;
    Call(*component, &Component::OnStarted);
  }
  starting.clear();
}

void ComponentHooks::Finish(Component& component) {
  component.FinishHooks();
  // Takes a share in the host's memory before dying, so that the host is not freed while the
  // component's own memory is still held.
  component._hostMemory = Keep<Living>(component._host);
  component.Die();
}

void ComponentHooks::DestroyAtFrameEnd(Component& component) {
  auto& state = Current();
  // A repeated request must not queue it twice.
  for (auto& dying : state.dyingComponents)
    if (dying.Get() == &component) return;
  // The queue takes hold before the host's list lets go, which may have had the last Keep.
  state.dyingComponents.emplace_back(&component);
  component._hostMemory = Keep<Living>(component._host);
  std::erase_if(component._host->_components, [&](auto& other) { return other.Get() == &component; });
}

void ComponentHooks::DestroyNow(Component& component) {
  // Must come first: the erase may drop the last other Keep, and Finish still works on the
  // component.
  Bury(Keep<Living>(&component));
  std::erase_if(component._host->_components, [&](auto& other) { return other.Get() == &component; });
  Finish(component);
}

void ComponentHooks::DestroyAtFrameEnd(Keep<Object> object) {
  Current().dyingObjects.push_back(std::move(object));
}

void ComponentHooks::Bury(Keep<Living> memory) { Current().buried.push_back(std::move(memory)); }

void ComponentHooks::RunDestruction() {
  auto& state = Current();
  // The last hooks may destroy more, so this goes on until both queues stay empty.
  while (!state.dyingComponents.empty() || !state.dyingObjects.empty()) {
    // Taken out of the state first, since Finish may add to the queue during the loop. Alive()
    // passes over what DestroyNow has ended meanwhile.
    for (auto& component : std::exchange(state.dyingComponents, {}))
      if (component->Alive()) Finish(*component);
    for (auto& object : std::exchange(state.dyingObjects, {}))
      if (object->Alive()) object->Finish();
  }
  // What goes now may bury more.
  while (!state.buried.empty()) std::exchange(state.buried, {}).clear();
}

}  // namespace engine
