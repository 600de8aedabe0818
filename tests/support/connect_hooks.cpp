#include <gtest/gtest.h>

// The build names the function: that of the program's highest layer.
namespace Korvane {
void CONNECT_HOOKS();
}

namespace {

// Before each test, as the one before may have set some itself.
struct ConnectedHooks : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { Korvane::CONNECT_HOOKS(); }
};
[[maybe_unused]] const bool isListening =
    (testing::UnitTest::GetInstance()->listeners().Append(new ConnectedHooks()), true);

}  // namespace
