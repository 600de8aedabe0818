/*
 * Checks single tweens, sequences, paths, shakes, easing and curves against hand-computed values.
 * Most tween tests use Count, a linear run from 0 that writes into the fixture's value, and Note,
 * which records callbacks by name so that their order can be compared. Loop::Run moves time on in
 * frames, so values in mid-flight get a tolerance while end values are compared exactly.
 */
#include "engine/anim/tween.h"

#include "engine/anim/path.h"
#include "engine/core/random.h"
#include "engine/ui/rectangle.h"
#include "engine_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class TweenTest : public EngineTest {
 protected:
  Tween Count(float to, float duration) {
    return Tween::Value(object, 0.0f, to, duration, [this](float v) { value = v; }).SetEase(Ease::Linear);
  }
  Object& object = Object::Create("Thing");
  // Lies outside what Count writes, so a setter that never ran can be told from one that wrote the
  // start value 0.
  float value = -1;
  std::vector<std::string> calls;
  std::function<void()> Note(std::string name) {
    return [this, name] { calls.push_back(name); };
  }
};

TEST(EaseTest, StartsAndArrivesExactly) {
  for (auto ease : EnumValues<Ease>()) {
    SCOPED_TRACE(EnumName(ease));
    EXPECT_EQ(ApplyEase(ease, 0), 0);
    EXPECT_EQ(ApplyEase(ease, 1), 1);
    EXPECT_NEAR(ApplyEase(ease, 0.001f), 0, 0.05f);
    EXPECT_NEAR(ApplyEase(ease, 0.999f), 1, 0.05f);
  }
  // By hand: 1 - 0.5 * 0.5 = 0.75 and 0.5 cubed = 0.125. The Back eases go beyond 0 and 1, so
  // callers must not expect a clamped result.
  EXPECT_FLOAT_EQ(ApplyEase(Ease::OutQuad, 0.5f), 0.75f);
  EXPECT_FLOAT_EQ(ApplyEase(Ease::InCubic, 0.5f), 0.125f);
  EXPECT_GT(ApplyEase(Ease::OutBack, 0.7f), 1);
  EXPECT_LT(ApplyEase(Ease::InOutBack, 0.2f), 0);
}

TEST_F(TweenTest, LeavesAfterItsDelayAndArrivesInTime) {
  auto tween = Count(1, 0.5f).SetDelay(0.25f).OnComplete(Note("end"));
  Loop::Run(0.25);
  EXPECT_LE(value, 0.04f);
  Loop::Run(0.25);
  EXPECT_NEAR(value, 0.5f, 0.04f);
  EXPECT_THAT(calls, ElementsAre());
  Loop::Run(0.25);
  EXPECT_EQ(value, 1);
  EXPECT_FALSE(tween.Active());
  EXPECT_THAT(calls, ElementsAre("end"));
}

TEST_F(TweenTest, TakesTheStartValueWhenItBegins) {
  Tween::LocalMove(object, {10, 0, 0}, 1).SetDelay(0.1f).SetEase(Ease::Linear);
  object.SetLocalPosition({8, 0, 0});
  // The start is read when the delay ends, not on creation: half of the way from 8 to 10 is 9,
  // where a start at 0 would have given 5.
  Loop::Run(0.6);
  EXPECT_NEAR(object.LocalPosition().x, 9, 0.05f);
}

TEST_F(TweenTest, NoDurationSetsTheValueAtOnceAndCallsBackLater) {
  auto tween = Count(3, 0).OnComplete(Note("end"));
  EXPECT_EQ(value, 3);
  EXPECT_THAT(calls, ElementsAre());
  value = 7;  // what comes after it counts
  Loop::Frame();
  EXPECT_EQ(value, 7);
  EXPECT_THAT(calls, ElementsAre("end"));

  // With a delay the start value shows first, even without a duration, and the end value waits for
  // the delay.
  Count(3, 0).SetDelay(0.1f);
  EXPECT_EQ(value, 0);
  Loop::Run(0.15);
  EXPECT_EQ(value, 3);
}

// Turns the outcome of waiting into a word. The tween is taken by value because the coroutine can
// outlive the caller's argument.
Task<> Await(Tween tween, std::vector<std::string>* calls) {
  try {
    co_await tween;
    calls->push_back("done");
  } catch (const Cancelled&) {
    calls->push_back("cancelled");
  }
}

TEST_F(TweenTest, WhoAwaitsItHearsOfItsEnd) {
  auto finished = Count(1, 0.1f).OnComplete(Note("end"));
  Await(finished, &calls).Forget();
  Loop::Run(0.2);
  // The tween's own callback runs before those who await it go on.
  EXPECT_THAT(calls, ElementsAre("end", "done"));
  calls.clear();

  // Awaiting a finished or an empty tween goes straight on, without a frame in between.
  Await(finished, &calls).Forget();
  Await(Tween(), &calls).Forget();
  EXPECT_THAT(calls, ElementsAre("done", "done"));
  calls.clear();

  auto killed = Count(1, 0.1f).OnComplete(Note("end"));
  Await(killed, &calls).Forget();
  // Killing resumes the waiting coroutine at once with Cancelled and skips OnComplete; awaiting it
  // afterwards gives the same.
  killed.Kill();
  Await(killed, &calls).Forget();
  EXPECT_THAT(calls, ElementsAre("cancelled", "cancelled"));
  calls.clear();

  auto completed = Count(9, 1).OnComplete(Note("end"));
  Await(completed, &calls).Forget();
  // Complete sets the end value, calls back and resumes the waiting coroutine within the call,
  // with no frame run.
  completed.Complete();
  EXPECT_EQ(value, 9);
  EXPECT_THAT(calls, ElementsAre("end", "done"));
  calls.clear();

  auto orphan = Count(1, 10).OnComplete(Note("end"));
  Await(orphan, &calls).Forget();
  // The tween ends with its target: the setter must not write over the 0 below, and OnComplete
  // stays silent. This case comes last because the fixture's object is gone afterwards.
  object.DestroyNow();
  value = 0;
  Loop::Run(0.1);
  EXPECT_EQ(value, 0);
  EXPECT_THAT(calls, ElementsAre("cancelled"));
}

TEST_F(TweenTest, RepeatsRestartingOrBackAndForth) {
  Count(1, 0.1f).SetLoops(3).OnLoopEnd(Note("loop")).OnComplete(Note("end"));
  // 0.15 is the middle of the second pass, and 0.35 in total is past the third. The last pass
  // reports its loop end too, before the completion.
  Loop::Run(0.15);
  EXPECT_NEAR(value, 0.5f, 0.1f);
  Loop::Run(0.2);
  EXPECT_EQ(value, 1);
  EXPECT_THAT(calls, ElementsAre("loop", "loop", "loop", "end"));

  auto endless = Count(1, 0.1f).SetLoops(-1, LoopMode::BackAndForth);
  // 10.1 seconds are 101 passes; odd ones run up, so it is near 1 here and near 0 one pass later.
  Loop::Run(10.1);
  EXPECT_TRUE(endless.Active());
  EXPECT_GT(value, 0.7f);
  Loop::Run(0.1);
  EXPECT_LT(value, 0.3f);
  endless.Kill();
}

TEST_F(TweenTest, FollowsItsClock) {
  Time::SetScale(0);
  auto scaled = Count(1, 0.1f);
  Loop::Run(0.2);
  EXPECT_EQ(value, 0);
  // Killed so that only the unscaled tween can write the value from here on.
  scaled.Kill();
  Count(1, 0.1f).SetClock(Clock::Unscaled);
  Loop::Run(0.2);
  EXPECT_EQ(value, 1);
}

TEST_F(TweenTest, KillsAllOfATarget) {
  auto& other = Object::Create("Other");
  Tween::LocalMove(object, {1, 0, 0}, 0.1f);
  Tween::LocalMove(other, {1, 0, 0}, 0.1f);
  auto& rectangle = Object::Create("Panel").Add<Rectangle>();
  Tween::AnchoredMove(rectangle, {50, 0}, 0.1f);
  Tween::KillAll(object);
  // With true the tweens jump to their end before they go, hence 50 without a frame; without it
  // the object stays where it was.
  Tween::KillAll(rectangle.Host(), true);
  EXPECT_EQ(rectangle.anchoredPosition.x, 50);
  Loop::Run(0.2);
  EXPECT_EQ(object.LocalPosition().x, 0);
  EXPECT_EQ(other.LocalPosition().x, 1);
}

TEST_F(TweenTest, PlaysAgainWhenReusable) {
  auto tween = Count(1, 0.1f).SetReusable();
  Loop::Run(0.2);
  // A reusable tween is no longer active after its end, but its handle can still play it from
  // there in either direction.
  tween.PlayBackwards();
  Loop::Run(0.05);
  EXPECT_NEAR(value, 0.5f, 0.2f);
  Loop::Run(0.1);
  EXPECT_EQ(value, 0);
  EXPECT_FALSE(tween.Active());
  tween.PlayForwards();
  Loop::Run(0.2);
  EXPECT_EQ(value, 1);
  tween.Restart();
  // Restart writes the start value at once, before the next frame.
  EXPECT_EQ(value, 0);
}

TEST_F(TweenTest, AFailingSetterEndsOnlyItsOwnTween) {
  // Going through an empty Ptr throws in the setter. The tween would last a second, so a single
  // log line shows that it ended at its first failure.
  Tween::Value(object, 0.0f, 1.0f, 1, [](float) { Ptr<Object>()->Name(); });
  Count(1, 0.1f);
  Loop::Run(0.2);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(LogLines().size(), 1u);
}

TEST_F(TweenTest, SequencePlaysItsPartsInOrder) {
  float second = -1;
  // The plan: "start" at 0, the count until 0.1, a pause until 0.2, then "half" and the two joined
  // tweens, of which the longer ends at 0.4.
  auto sequence = Sequence(object)
                      .AppendCall(Note("start"))
                      .Append(Count(1, 0.1f))
                      .AppendDelay(0.1f)
                      .AppendCall(Note("half"))
                      .Append(Tween::Value(object, 5.0f, 6.0f, 0.1f, [&](float v) { second = v; }))
                      .Join(Count(3, 0.2f).OnComplete(Note("last")));
  Loop::Run(0.15);
  EXPECT_EQ(value, 1);
  // A part's setter isn't called before its turn, so this still has its first value.
  EXPECT_EQ(second, -1);
  EXPECT_THAT(calls, ElementsAre("start"));
  Await(sequence, &calls).Forget();
  Loop::Run(0.3);
  EXPECT_EQ(value, 3);
  EXPECT_EQ(second, 6);
  EXPECT_THAT(calls, ElementsAre("start", "half", "last", "done"));
}

TEST_F(TweenTest, SequenceRepeats) {
  Sequence().Append(Count(1, 0.1f)).AppendCall(Note("call")).SetLoops(2);
  // One pass lasts 0.1, so this is the middle of the second; the call at the end of each pass is
  // heard twice in total.
  Loop::Run(0.15);
  EXPECT_NEAR(value, 0.5f, 0.2f);
  Loop::Run(0.1);
  EXPECT_THAT(calls, ElementsAre("call", "call"));
  EXPECT_EQ(value, 1);
}

TEST_F(TweenTest, PathIsTravelledEvenlyThroughItsPoints) {
  object.SetPosition({0, 0, 0});
  // The object's own place is the start, which makes the way 1 + 3 = 4 long. Half of it is 2,
  // which is z 1 on the second leg, where it also faces along z.
  Tween::Path(object, {{1, 0, 0}, {1, 0, 3}}, 1, PathKind::Straight, false, true).SetEase(Ease::Linear);
  Loop::Run(0.5);
  EXPECT_NEAR(object.Position().z, 1, 0.15f);
  EXPECT_NEAR(object.Forward().z, 1, 1e-4f);

  // Closed, so the end meets the start; with four equal sides the second point lies at a quarter
  // of the length.
  Path curve({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}}, PathKind::CatmullRom, true);
  EXPECT_NEAR(glm::distance(curve.At(0), curve.At(1)), 0, 1e-4f);
  EXPECT_NEAR(glm::distance(curve.At(0.25f), {1, 0, 0}), 0, 0.02f);
  // Points that coincide make a path of no length, which must still give a place.
  EXPECT_EQ(Path({{2, 0, 0}, {2, 0, 0}}, PathKind::CatmullRom, false).At(0.5f), glm::vec3(2, 0, 0));
}

TEST_F(TweenTest, ShakeComesBack) {
  // Fixes the offsets so that the lower bound on the farthest one can't fail by chance.
  Random::Seed(1);
  object.SetLocalPosition({1, 2, 3});
  Tween::Shake(object, 0.3f, {0.5f, 0, 0.5f}, {.vibrato = 50});
  float farthest = 0;
  for (int i = 0; i < 15; ++i) {
    Loop::Frame();
    auto offset = object.LocalPosition() - glm::vec3(1, 2, 3);
    EXPECT_EQ(offset.y, 0);
    EXPECT_LE(std::abs(offset.x), 0.5f);
    farthest = std::max(farthest, std::abs(offset.x));
  }
  EXPECT_GT(farthest, 0.1f);
  Loop::Run(0.1);
  EXPECT_EQ(object.LocalPosition(), glm::vec3(1, 2, 3));
}

TEST(CurveTest, MovesBetweenItsKeys) {
  // A key's ease shapes the way towards it: at 1.5 the result is 3 + 4 * 0.25 = 4, not the linear
  // 5. Two keys at the same time make a jump, and the later one counts there. Outside the keys the
  // nearest value holds.
  Curve curve{{{0, 1}, {1, 3}, {2, 7, Ease::InQuad}, {2, 0}, {3, 0}}};
  EXPECT_EQ(curve.At(-1), 1);
  EXPECT_EQ(curve.At(0.5f), 2);
  EXPECT_EQ(curve.At(1.5f), 4);
  EXPECT_EQ(curve.At(2), 0);
  EXPECT_EQ(curve.At(9), 0);
  EXPECT_EQ(Curve().At(1), 0);
}

}  // namespace
}  // namespace engine
