#include <gmock/gmock.h>

#include "framework/data/util/file_path_util.h"
#include "framework/data/util/level_table.h"
#include "framework/data/util/math_utility.h"
#include "framework/data/util/mathf_ext.h"
#include "framework/data/util/parabola_sampler.h"
#include "framework/data/util/weighted_choice.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(MathfExt, RoundsInThreeWays) {
  // For halves, away goes to the neighbour farther from zero and even to the even one; truncated
  // drops the fraction.
  struct Case {
    float value;
    int away, even, truncated;
  };
  // Adding a half and cutting would fail on some of these: as floats, 0.49999997 + 0.5 gives 1 and
  // 8388609 + 0.5 gives 8388610.
  for (auto [value, away, even, truncated] : {Case{0.5f, 1, 0, 0},
                                              {1.5f, 2, 2, 1},
                                              {2.5f, 3, 2, 2},
                                              {-0.5f, -1, 0, 0},
                                              {-2.5f, -3, -2, -2},
                                              {2.4999998f, 2, 2, 2},
                                              {0.49999997f, 0, 0, 0},
                                              {-2.9f, -3, -3, -2},
                                              {8388609.0f, 8388609, 8388609, 8388609}}) {
    EXPECT_EQ(MathfExt::RoundUpToInt(value), away) << value;
    EXPECT_EQ(MathfExt::RoundToEvenInt(value), even) << value;
    EXPECT_EQ(MathfExt::TruncateToInt(value), truncated) << value;
  }
  // Too large for an int, so the result stops at the largest one.
  EXPECT_EQ(MathfExt::RoundUpToInt(1e20f), std::numeric_limits<int>::max());
}

TEST(SeedRandom, RepeatsExactly) {
  // As the server's own generator gives them.
  SeedRandom seeded(0);
  for (int expected : {726243, 817325, 768022, 558161, 206033, 558884})
    EXPECT_EQ(seeded.Range(0, 1000000), expected);
  // The smallest int has no positive counterpart, which matters to a generator that takes the
  // absolute value of its seed.
  SeedRandom random(std::numeric_limits<int>::min());
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_THROW(random.Range(5, 4), std::out_of_range);
  // The distance between these bounds doesn't fit in an int, so the draw has to compute it in a
  // wider type.
  for (int i = 0; i < 1000; ++i)
    random.Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

// The float Range ignores its bounds, so value has to lie within what the caller asks for.
struct FixedRandom : IRandom {
  explicit FixedRandom(float v) : value(v) {}
  void Reset(int) override {}
  int Range(int min, int) override { return min; }
  float Range(float, float) override { return value; }
  float value;
};

TEST(WeightedChoice, DrawsByWeight) {
  auto random = std::make_shared<FixedRandom>(0.0f);
  WeightedChoice<char> choice(random);
  choice.Add('A', 1);
  choice.Add('B', 3);
  choice.Add('C', 0);
  // The number is scaled by the sum of 4: 0.25 becomes 1, just past A's share. 1.0 lands on the
  // very end and must give B, not C, whose weight is 0.
  for (auto [value, item] : {std::pair(0.0f, 'A'), {0.25f, 'B'}, {0.9999f, 'B'}, {1.0f, 'B'}}) {
    random->value = value;
    EXPECT_EQ(choice.Choice().first, item) << value;
  }
  // A second A is refused, and the sum must not have grown by its weight.
  EXPECT_THROW(choice.Add('A', 5), std::invalid_argument);
  EXPECT_EQ(choice.Sum(), 4);
  // With value still 1.0 the first call removes B and the second A. C remains with weight 0, so
  // there is nothing left to draw.
  choice.RemoveChoice();
  choice.RemoveChoice();
  EXPECT_EQ(choice.Count(), 1);
  EXPECT_THROW(choice.Choice(), std::out_of_range);
}

TEST(WeightedChoice, AnItemAddedAfterRemovalsTakesTheLatestFreePlace) {
  WeightedChoice<int> choice;
  for (int i = 1; i <= 4; ++i) choice.Add(i, i);
  choice.Remove(1);
  choice.Remove(3);
  for (int i : {7, 8, 9}) choice.Add(i, 1);
  // Removing leaves a gap instead of moving the others. The gap of 3 is the latest, so 7 goes
  // there, 8 takes the place of 1, and 9 is appended.
  EXPECT_THAT(choice.Data(), ElementsAre(Pair(8, 1), Pair(2, 2), Pair(7, 1), Pair(4, 4), Pair(9, 1)));
}

TEST(Bisect, FindsBothEndsOfEqualValues) {
  std::vector list = {1, 2, 2, 3};
  EXPECT_EQ(Bisect::BisectRight(list, 2), 3);
  EXPECT_EQ(Bisect::BisectLeft(list, 2), 1);
  // The search starts at index 5, past the end of the list, and returns that start unchanged.
  EXPECT_EQ(Bisect::BisectLeft(list, 2, 5), 5);
  EXPECT_THROW(Bisect::BisectLeft(list, 2, -1), std::invalid_argument);
}

TEST(ParabolaSampler, LandsOnItsTarget) {
  ParabolaSampler arc({1, 2, 3}, {4, 0, 7}, 9.8f, 0.5f);
  auto near = [](glm::vec3 a, glm::vec3 b) { return glm::length(a - b) < 0.001f; };
  EXPECT_TRUE(near(arc.SampleByProgress(0), {1, 2, 3}));
  EXPECT_TRUE(near(arc.SampleByProgress(1), {4, 0, 7}));
  // The straight line is at height 1 here, and the arc adds 9.8 * 0.5 * 0.5 / 8, about 0.306.
  EXPECT_GT(arc.SampleByProgress(0.5f).y, 1.3f);
  // On the ground it is 3 by 4, so 5 units in 0.5 seconds.
  EXPECT_FLOAT_EQ(arc.ForwardSpeed(), 10);
  // Sample adds its argument to the time already passed: two quarters make up the whole flight,
  // and a further 0.1 goes on below the target.
  arc.Sample(0.25f);
  EXPECT_TRUE(near(arc.Sample(0.25f), {4, 0, 7}));
  EXPECT_LT(arc.Sample(0.1f).y, 0);
  EXPECT_GT(arc.SampleTargetPosition().y, 0);
  EXPECT_TRUE(near(ParabolaSampler({1, 2, 3}, {1, 5, 3}, 0, 1).SampleByProgress(0.5f), {1, 3.5f, 3}));
}

TEST(MathUtility, WrapsAndSplits) {
  // The result takes the sign of the length, so 3 in -5 gives -2; a length of 0 returns the number
  // itself instead of dividing by it.
  for (auto [t, length, result] : {std::tuple(-1, 5, 4), {7, 5, 2}, {3, -5, -2}, {3, -1, 0}, {3, 0, 3}})
    EXPECT_EQ(MathUtility::Repeat(t, length), result) << t << " " << length;
  EXPECT_THAT(MathUtility::SplitDigits(907), ElementsAre(9, 0, 7));
  // Zero gives no digits, not a single 0.
  EXPECT_THAT(MathUtility::SplitDigits(0), ElementsAre());
}

TEST(FilePathUtil, KnowsOnlySlashes) {
  // Backslashes and yen signs are treated as slashes, doubled ones count once, and one at the end
  // doesn't begin another name.
  for (auto [path, folder] : {std::pair("a\\b\\c.png", "a/b"), {"a¥¥b¥", "a"}, {"c.png", ""}})
    EXPECT_EQ(FilePathUtil::GetDirectoryName(path), folder);
}

TEST(LevelTable, TurnsExperienceIntoALevel) {
  LevelTable table({{1, 0}, {2, 100}, {3, 300}});
  EXPECT_THAT(table.Calculate(0), Pair(1u, 0.0f));
  EXPECT_THAT(table.Calculate(100), Pair(2u, 0.0f));
  // 150 is 50 of the 200 points between levels 2 and 3, hence 0.25. The last level has no next one
  // and reports 1.
  EXPECT_THAT(table.Calculate(150), Pair(2u, 0.25f));
  EXPECT_THAT(table.Calculate(300), Pair(3u, 1.0f));
}

}  // namespace
}  // namespace Tarsel
