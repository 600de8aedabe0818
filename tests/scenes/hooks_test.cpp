#include <gmock/gmock.h>

#include "framework/hook.h"

TEST(HooksTest, AllAreSetButThoseOfWhatIsStillToBeBuilt) {
  const std::string_view unbuilt[] = {"StartTutorialBattle"};
  EXPECT_THAT(Tarsel::HookBase::Unset(), testing::IsSubsetOf(unbuilt));
}
