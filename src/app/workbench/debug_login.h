#pragma once

#include "engine/core/task.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

struct DebugEquip {
  FIELDS((int, EquipId), (int, Level, 1), (std::vector<int>, SubSkills))  // ids of options
};

// A hero as a developer wants to try it.
struct DebugHero {
  FIELDS((int, HeroId), (int, Level, 1), (int, AscensionLevel),  // an account's heroes have none
         (std::vector<DebugEquip>, Equips))
};

struct DummyLoginUseCase {
  // Without a server: the account holds these two and what they wear, and they are its team of the main mode.
  static Task<> LoginWithDebugDataAsync(DebugHero main, DebugHero partner);
};

}  // namespace Korvane
