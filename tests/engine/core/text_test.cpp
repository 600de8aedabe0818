#include "engine/core/text.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(TextTest, AValueOfACellStaysWhole) {
  auto cell = R"({"Type": "Time", "Time": "12:30", "Name": "Red, White", Count : 5})";
  EXPECT_EQ(FromJson(cell, "Time"), "12:30");
  EXPECT_EQ(FromJson(cell, "Name"), "Red, White");
  EXPECT_EQ(FromJsonToInt(cell, "Count"), 5);
  EXPECT_EQ(FromJsonToInt(cell, "Missing"), 0);
}

// An empty word among those that the configuration takes out of scenes' names made the game hang.
TEST(TextTest, NothingCantBeReplaced) {
  EXPECT_EQ(ReplaceAll("ScLobbyPresenter", "Presenter", ""), "ScLobby");
  EXPECT_THROW(ReplaceAll("ScLobby", "", ""), std::invalid_argument);
}

}  // namespace
}  // namespace engine
