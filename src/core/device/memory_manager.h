#pragma once

namespace Korvane {

// Gives memory back when the system runs low.
struct MemoryManager {
  static void Initialize();
  static void OnLowMemory();
};

}  // namespace Korvane
