/*
 * Keeps the register of component classes and drives each component through its life. Classes are
 * announced as functions and described only when a lookup by name or a full listing drains that
 * list. SetEnabled and FinishHooks change a flag and leave it to UpdateActive to work out whether
 * the component is active and to call the hooks when that changes.
 */
#include "engine/object/component.h"

#include "engine/core/log.h"
#include "engine/object/component_hooks.h"
#include "engine/object/object.h"

namespace engine {
namespace {

// A static inside a function, so it exists as soon as the first source file announces a class,
// whatever order their initialisers run in.
std::vector<const ComponentClass& (*)()>& Announced() {
  static std::vector<const ComponentClass& (*)()> classes;
  return classes;
}

std::unordered_map<std::string_view, const ComponentClass*>& ByName() {
  static std::unordered_map<std::string_view, const ComponentClass*> classes;
  return classes;
}

// Classes are described when first asked for, since their settings may refer to each other.
void DescribeAnnounced() {
  while (!Announced().empty()) {
    // Taken off the list before the call, so that a lookup made while describing goes on with the
    // rest and doesn't enter the same function again.
    auto* getClass = Announced().back();
    Announced().pop_back();
    getClass();
  }
}

}  // namespace

const ComponentClass& Component::Class() {
  static const auto& componentClass = *[] {
    auto* made = new ComponentClass{.name = "Component"};
    made->lineage = {made};
    return made;
  }();
  return componentClass;
}

const ComponentClass& detail::AddClass(std::string_view name, const ComponentClass* base, ClassMaker maker,
                                       bool onFrame, bool onLateFrame, bool onStep) {
  auto* added = new ComponentClass{.name = name,
                                   .base = base,
                                   .create = maker.create,
                                   .fields = maker.fields(),
                                   .operations = maker.operations(),
                                   .children = maker.children(),
                                   .onFrame = onFrame,
                                   .onLateFrame = onLateFrame,
                                   .onStep = onStep,
                                   .lineage = base->lineage};
  // The lineage is the base's plus this class, so a class two steps below Component has three
  // entries, and Is needs to compare just one of them.
  added->lineage.push_back(added);
  // On a duplicate the first class keeps the name; the second still works through its own Class(),
  // but Find and All don't reach it.
  if (!ByName().emplace(name, added).second) LogError("two component classes are named {}", name);
  return *added;
}

bool detail::AnnounceClass(const ComponentClass& (*getClass)()) {
  Announced().push_back(getClass);
  return true;
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
  DescribeAnnounced();
  auto at = ByName().find(name);
  return at == ByName().end() ? nullptr : at->second;
}

std::vector<const ComponentClass*> ComponentClass::All() {
  DescribeAnnounced();
  std::vector<const ComponentClass*> all;
  for (auto& [name, componentClass] : ByName()) all.push_back(componentClass);
  std::sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->name < b->name; });
  return all;
}

const Operation* ComponentClass::FindOperation(std::string_view operation) const {
  // The last one wins: a derived class may declare it anew.
  for (auto at = operations.rbegin(); at != operations.rend(); ++at)
    if (at->name == operation) return &*at;
  return nullptr;
}

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
  _enabled = enabled;
  UpdateActive();
}

void Component::Destroy() {
  if (_finished || !_host) return;
  ComponentHooks::DestroyAtFrameEnd(*this);
}

void Component::DestroyNow() {
  if (_finished || !_host) return;
  ComponentHooks::DestroyNow(*this);
}

Routine Component::Start(Routine routine) {
  if (!_active) {
    LogWarning("{} on {} is hidden and can't start a routine", GetClass().name,
               _host ? _host->Name() : "nothing");
    routine.Stop();
    return routine;
  }
  // Ended routines are swept out here, at the next start, not when they end.
  std::erase_if(_routines, [](const Routine& old) { return !old.Running(); });
  // Kept before it begins, so that StopRoutines reaches it even if its first steps deactivate this
  // component.
  _routines.push_back(routine);
  routine._run->Begin();
  return routine;
}

void Component::StopRoutines() {
  // The list is emptied first, so that whatever stopping sets off can't change the one being
  // walked.
  auto routines = std::exchange(_routines, {});
  for (auto& routine : routines) routine.Stop();
}

bool Component::CallOperation(std::string_view name, const Value& value) {
  auto* operation = GetClass().FindOperation(name);
  if (!operation) return false;
  operation->call(*this, value);
  return true;
}

void Component::Awaken() {
  if (_awake || _finished) return;
  _awake = true;
  ComponentHooks::Call(*this, &Component::OnCreated);
}

void Component::UpdateActive() {
  // The host is asked last, so it isn't touched before Awaken or after the finish.
  bool active = _enabled && _awake && !_finished && _host->ActiveInTree();
  if (active == _active) return;
  _active = active;
  if (active) {
    ComponentHooks::Add(*this);
    ComponentHooks::Call(*this, &Component::OnActivated);
  } else {
    // By now IsActive is false and the routines are stopped, so OnDeactivated can't start new
    // ones.
    ComponentHooks::Remove(*this);
    StopRoutines();
    ComponentHooks::Call(*this, &Component::OnDeactivated);
  }
}

void Component::FinishHooks() {
  if (_finished) return;
  // Set before UpdateActive, which then sees an inactive component: OnDeactivated comes before
  // OnDestroyed, and one that never awoke gets neither.
  _finished = true;
  UpdateActive();
  if (_awake) ComponentHooks::Call(*this, &Component::OnDestroyed);
}

}  // namespace engine
