#pragma once

#include "engine/object/component.h"

namespace engine {

// Calls the components' hooks in their phases, and ends what is destroyed.
struct ComponentHooks {
  using Hook = void (Component::*)();
  struct State;

  // What a hook throws is logged and stays there.
  static void Call(Component& component, Hook hook);
  static void Add(Component& component);
  static void Remove(Component& component);
  // For one that has nothing to do for a while: it is passed over in the frame phase until it is woken.
  static void Rest(Component& component);
  static void Wake(Component& component);

  static void DestroyAtFrameEnd(Component& component);
  static void DestroyAtFrameEnd(Keep<Object> object);
  static void DestroyNow(Component& component);
  // Keeps memory until the end of the frame, for code that is still running in it.
  static void Bury(Keep<Living> memory);

  // The last hooks run, its handles read null and its ties end.
  static void Finish(Component& component);

  static void RunStarts();
  static void RunDestruction();

 private:
  static State& Current();
};

}  // namespace engine
