#include <gtest/gtest.h>

// The build names the function: that of the program's highest layer.
namespace Korvane {
void CONNECT_HOOKS();
}

namespace {

struct ConnectedHooks : testing::Environment {
  void SetUp() override { Korvane::CONNECT_HOOKS(); }
};
[[maybe_unused]] const auto* connectedHooks = testing::AddGlobalTestEnvironment(new ConnectedHooks());

}  // namespace
