/*
 * Drives clips, events and animator graphs against a small test component and reads the outcome
 * from its fields and from a list of calls. Clips and graphs are written as JSON and finished
 * before use. Some tests show a clip or call its events directly; the others attach an Animator
 * and step the Loop, since parameters and triggers take effect when a frame runs. Timings are in
 * seconds, and comparisons after several frames allow for the frame steps.
 */
#include "engine/anim/animator.h"

#include "engine/core/color.h"
#include "engine/reflect/json.h"
#include "engine/ui/rectangle.h"
#include "engine_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;

// Stands in for a game component: tracks write the members named in SETTINGS, and events call
// those in OPERATIONS. The parameter of an operation decides what it receives: the text, the
// number, the whole event or nothing.
class Listener : public Component {
  COMPONENT(Listener, Component)
  SETTINGS((float, power), (int, count), (bool, lit), (Color, tint), (glm::vec3, aim))
  OPERATIONS(OnText, OnNumber, OnWhole, OnPlain, OnHide)
 public:
  void OnText(const std::string& text) { heard.push_back("text " + text); }
  void OnNumber(int number) { heard.push_back("number " + std::to_string(number)); }
  void OnWhole(const AnimationEvent& event) {
    heard.push_back(fmt::format("{} {} {} {} {} {}", event.Text, event.Int, event.Float, event.Time,
                                event.StateLength, event.StateSpeed));
  }
  void OnPlain() { heard.emplace_back("plain"); }
  void OnHide() { Host().SetActive(false); }
};
REGISTER_COMPONENT(Listener);

Shared<Clip> MakeClip(std::string_view json) {
  auto clip = std::make_shared<Clip>(FromJson<Clip>(json));
  clip->Finish();
  return clip;
}

Shared<AnimatorGraph> MakeGraph(std::string_view json) {
  auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(json));
  graph->Finish();
  return graph;
}

class AnimatorTest : public EngineTest {
 protected:
  // The test framework constructs the fixture anew for each test, so calls recorded by an earlier
  // one are gone.
  AnimatorTest() { heard.clear(); }
  Animator& Add(Shared<AnimatorGraph> graph) {
    auto& animator = object.Add<Animator>();
    animator.SetGraph(std::move(graph));
    return animator;
  }
  // Must stay above listener, because members are initialised in this order and listener is added
  // to this object.
  Object& object = Object::Create("Figure");
  Listener& listener = object.Add<Listener>();
};

TEST_F(AnimatorTest, ClipMovesSettingsAndPlacesByName) {
  auto& icon = Object::Create("Icon", &object);
  auto clip = MakeClip(R"({"tracks": {
    "power": "0 0, 1 10", "Listener.count": "0 0, 1 10", "lit": "0 0, 0.6 1", "tint.g": "0 1, 1 0",
    "aim.z": "0 0, 1 2", "position.y": "0 0, 1 4", "Icon:scale": "0 1, 1 3", "Icon:active": "0 1, 0.5 0",
    "Icon:angles.x": "0 0, 1 200", "Icon:angles.z": "30"}})");
  EXPECT_EQ(clip->Length, 1);
  object.SetLocalPosition({7, 0, 0});
  BoundClip bound(clip, object);
  bound.Show(0.56f);
  // At 0.56 the number tracks are blended, and count rounds 5.6 to 6. Switches are not: lit waits
  // for its key at 0.6, though a blend would already be at 0.93. Tracks on one part, such as
  // tint.g or position.y, leave the other parts alone.
  EXPECT_FLOAT_EQ(listener.power, 5.6f);
  EXPECT_EQ(listener.count, 6);
  EXPECT_FALSE(listener.lit);
  EXPECT_FLOAT_EQ(listener.tint.g, 0.44f);
  EXPECT_EQ(listener.tint.b, 1);
  EXPECT_FLOAT_EQ(listener.aim.z, 1.12f);
  EXPECT_EQ(object.LocalPosition(), glm::vec3(7, 2.24f, 0));
  EXPECT_FALSE(icon.ActiveSelf());
  EXPECT_NEAR(icon.LocalScale().y, 2.12f, 1e-5f);
  auto turned = FromAngles({112, 0, 30}) * glm::vec3(0, 1, 0);
  EXPECT_NEAR(glm::distance(icon.LocalRotation() * glm::vec3(0, 1, 0), turned), 0, 1e-5f);

  // The second argument is a weight: halfway from the 5.6 already there to 10 is 7.8.
  bound.Show(1, 0.5f);
  EXPECT_FLOAT_EQ(listener.power, 7.8f);
}

TEST_F(AnimatorTest, UnknownTracksAreNamedAndTheOthersPlay) {
  // There is no child called Missing, and tint needs a channel, so each of the two logs a line
  // while power still plays.
  BoundClip(MakeClip(R"({"tracks": {"Missing:alpha": "1", "tint": "1", "power": "3"}})"), object).Show(0);
  EXPECT_EQ(listener.power, 3);
  EXPECT_EQ(LogLines().size(), 2u);
}

TEST_F(AnimatorTest, EventsCallOperationsAsTimePasses) {
  auto clip = MakeClip(R"({"length": 1, "loop": true, "events": [
    {"time": 0.5, "function": "OnNumber", "int": 3}, {"time": 0, "function": "OnText", "text": "a"},
    {"time": 0.9, "function": "OnWhole", "text": "b", "int": 1, "float": 2.5}, {"time": 0.95, "function": "Nobody"}]})");
  CallEvents(object, *clip, 0, 0.5, true, 2);
  EXPECT_THAT(heard, ElementsAre("text a", "number 3"));
  heard.clear();
  // The end of a span counts and its start does not, so the event at 0.5 isn't called twice; the
  // true flag in the call before let the start count too. The span up to 2.1 passes 0.9, 1, 1.5,
  // 1.9 and 2 in the looped clip, and the event for Nobody is passed over.
  CallEvents(object, *clip, 0.5, 2.1, false, 2);
  EXPECT_THAT(heard, ElementsAre("b 1 2.5 0.9 1 2", "text a", "number 3", "b 1 2.5 0.9 1 2", "text a"));
}

// Conditions separated by commas must all hold, and a number after a parameter is its starting
// value, so Weapon = 2 holds from the outset. Hit has no condition on its way to Idle and leaves
// when its clip ends. It can also be entered from itself, as an any transition.
constexpr std::string_view fighter = R"({
  "parameters": ["bool IsRun", "float Pace 1", "int Weapon 2", "trigger Hit"],
  "clips": {"Idle": {"length": 1, "loop": true, "tracks": {"power": "0"}},
            "Run": {"length": 1, "loop": true, "tracks": {"power": "0 1, 1 2"}},
            "Hit": {"length": 0.5, "tracks": {"power": "0 5, 0.5 6"}, "events": [{"time": 0, "function": "OnPlain"}]}},
  "layers": [{"name": "Base",
    "states": [{"name": "Idle", "clip": "Idle", "next": [{"to": "Run", "when": "IsRun, Weapon = 2", "duration": 0.2}]},
               {"name": "Run", "clip": "Run", "speedParameter": "Pace", "next": [{"to": "Idle", "when": "!IsRun"}]},
               {"name": "Hit", "clip": "Hit", "next": [{"to": "Idle"}]}],
    "any": [{"to": "Hit", "when": "Hit"}]}]})";

TEST_F(AnimatorTest, FollowsItsGraph) {
  auto& animator = Add(MakeGraph(fighter));
  Loop::Frame();
  EXPECT_TRUE(animator.IsInState("Idle"));
  EXPECT_EQ(animator.GetInt("Weapon"), 2);

  animator.SetBool("IsRun", true);
  Loop::Frame();
  EXPECT_TRUE(animator.InTransition());
  EXPECT_EQ(animator.NextState().NameHash, Animator::Hash("Run"));
  Loop::Run(0.1);
  EXPECT_GT(listener.power, 0.3f);
  EXPECT_LT(listener.power, 0.8f);
  Loop::Run(0.15);
  EXPECT_FALSE(animator.InTransition());
  EXPECT_EQ(animator.CurrentState().FullNameHash, Animator::Hash("Base.Run"));
  animator.SetFloat("Pace", 3);
  Loop::Run(1);
  // About 0.25 seconds at pace 1 and then one second at pace 3 make 3.25 rounds; the normalized
  // time keeps counting past 1 in a loop.
  EXPECT_NEAR(animator.CurrentState().NormalizedTime, 3.25f, 0.06f);

  animator.SetTrigger("Hit");
  EXPECT_TRUE(animator.IsInState("Run"));  // it acts in the animator phase
  Loop::Frame();
  EXPECT_TRUE(animator.IsInState("Hit"));
  EXPECT_EQ(listener.power, 5);
  Loop::Frame();
  EXPECT_THAT(heard, ElementsAre("plain"));
  animator.SetTrigger("Hit");  // starts it again
  Loop::Frame();
  EXPECT_EQ(animator.CurrentState().NormalizedTime, 0);
  Loop::Run(0.52);
  EXPECT_FALSE(animator.IsInState("Hit"));
}

TEST_F(AnimatorTest, AClipThatIsCutOffLeavesNothingHalfShown) {
  auto& animator = Add(MakeGraph(R"({
    "parameters": ["trigger Hint", "trigger Shade"],
    "clips": {"Hint": {"length": 1, "tracks": {"lit": "0 1, 0.9 0", "power": "0 0, 0.5 1, 1 0"}},
              "Shade": {"length": 1, "tracks": {"count": "0 3"}}},
    "layers": [{"states": [{"name": "Idle"}, {"name": "Hint", "clip": "Hint"}, {"name": "Shade", "clip": "Shade"}],
                "any": [{"to": "Hint", "when": "Hint"}, {"to": "Shade", "when": "Shade"}]}]})"));
  animator.SetTrigger("Hint");
  Loop::Run(0.5);
  EXPECT_TRUE(listener.lit);
  // Cuts Hint off in the middle, with lit on and power near its peak. Shade has no track for
  // either, so it can't reset them itself, yet both must be at the values where Hint would have
  // ended.
  animator.SetTrigger("Shade");
  Loop::Run(0.1);
  EXPECT_EQ(listener.count, 3);
  EXPECT_FALSE(listener.lit);
  EXPECT_EQ(listener.power, 0);
}

TEST_F(AnimatorTest, HidingStartsItAnewAndDropsTriggers) {
  auto& animator = Add(MakeGraph(fighter));
  animator.SetBool("IsRun", true);
  Loop::Run(0.5);
  animator.SetTrigger("Hit");
  object.SetActive(false);
  animator.SetTrigger("Hit");
  // IsRun outlives the hiding, so without this the restarted graph would go from Idle to Run. The
  // empty list shows that the triggers set before and during the hiding are both lost.
  animator.SetInt("Weapon", 3);
  object.SetActive(true);
  Loop::Run(0.5);
  EXPECT_TRUE(animator.IsInState("Idle"));
  EXPECT_TRUE(animator.GetBool("IsRun"));
  EXPECT_THAT(heard, IsEmpty());
}

TEST_F(AnimatorTest, AClipMayHideItsOwnObject) {
  auto& animator = Add(MakeGraph(R"({"clips": {"Show": {"tracks": {"active": "0 1, 0.2 0"}}},
    "layers": [{"states": [{"name": "Show", "clip": "Show"}]}]})"));
  Loop::Run(0.3);
  EXPECT_FALSE(object.ActiveSelf());
  // The clip has to restart from 0 here, or its last key would hide the object again at once.
  // After 0.1 of its 0.2 seconds it is about half done.
  object.SetActive(true);
  Loop::Run(0.1);
  EXPECT_TRUE(object.ActiveSelf());
  EXPECT_LT(animator.CurrentState().NormalizedTime, 0.7f);
  Loop::Run(0.2);
  EXPECT_FALSE(object.ActiveSelf());
}

TEST_F(AnimatorTest, PlaysAStateAtAnyMoment) {
  auto& animator = Add(MakeGraph(fighter));
  for (int i = 0; i < 3; ++i) {
    // Half of the 0.5 second clip is 0.25, where power is 5.5. The frame after Play shows exactly
    // that moment, and the event at 0 is not called, as it lies before the start.
    animator.Play("Hit", 0, 0.5f);
    Loop::Frame();
    EXPECT_EQ(listener.power, 5.5f);
  }
  EXPECT_THAT(heard, IsEmpty());
  animator.SetBool("IsRun", true);
  animator.Play("Run");
  // Advancing by 0 shows the new state at once, without waiting for a frame. IsRun was set so that
  // Run isn't left for Idle.
  animator.Advance(0);
  EXPECT_EQ(listener.power, 1);
  animator.speed = 0;
  Loop::Run(0.5);
  EXPECT_EQ(listener.power, 1);
  animator.Play("Nowhere");
  EXPECT_TRUE(animator.IsInState("Run"));
  EXPECT_TRUE(Logged("no state Nowhere"));
}

TEST_F(AnimatorTest, OtherClipsCanTakeTheirPlaces) {
  auto& animator = Add(MakeGraph(fighter));
  animator.SetBool("IsRun", true);
  Loop::Run(0.5);
  // Replaces the clip in a copy, so the graph in use is left as it was. The animator stays in Run
  // when it gets the new graph.
  auto armed = std::make_shared<AnimatorGraph>(animator.Graph());
  EXPECT_FALSE(armed->Replace("Jump", nullptr));
  EXPECT_TRUE(armed->Replace("Run", MakeClip(R"({"length": 1, "tracks": {"power": "40"}})")));
  animator.SetGraph(armed);
  Loop::Frame();
  EXPECT_TRUE(animator.IsInState("Run"));
  EXPECT_EQ(listener.power, 40);
}

TEST_F(AnimatorTest, PlainGraphProvidesWhatCodeWaitsFor) {
  // Static, so the descriptions are registered once even if the test is repeated in one process.
  // An Animator without a graph of its own uses them, and the star lets Strike2 match.
  [[maybe_unused]] static const bool described =
      DescribePlainState({.Name = "Strike*", .Length = 1, .Events = {{"OnNumber", 0.5f, "", 7}}}) &&
      DescribePlainState({.Name = "Fallen", .Stays = true}) &&
      DescribePlainState({.Name = "Walk", .While = "IsWalk"});
  auto& animator = object.Add<Animator>();
  Loop::Frame();
  EXPECT_TRUE(animator.IsInState("Idle"));

  animator.SetTrigger("Strike2");
  Loop::Run(0.4);
  EXPECT_TRUE(animator.IsInState("Strike2"));
  EXPECT_THAT(heard, IsEmpty());
  Loop::Run(0.8);
  EXPECT_THAT(heard, ElementsAre("number 7"));
  EXPECT_TRUE(animator.IsInState("Idle"));

  animator.SetBool("IsWalk", true);
  Loop::Frame();
  EXPECT_TRUE(animator.IsInState("Walk"));
  animator.SetBool("IsWalk", false);
  animator.SetTrigger("Fallen");
  Loop::Run(3);
  EXPECT_TRUE(animator.IsInState("Fallen"));

  // A state that no trigger is named after, twice.
  for (int i = 0; i < 2; ++i) {
    // Only the question about Scene_Gone names that state, and it must be reached within five
    // frames of the trigger. The second round shows that it can be left and reached again.
    animator.SetTrigger("Leave");
    bool reached = false;
    for (int frame = 0; frame < 5 && !reached; ++frame) {
      Loop::Frame();
      reached = animator.IsInState("Scene_Gone");
    }
    EXPECT_TRUE(reached);
    Loop::Run(1);
  }
}

TEST(AnimatorGraphTest, WritesWhatItReads) {
  for (std::string text : {"Attack, !IsRun, Speed > 0.5, Weapon != 2", ""}) {
    AnimatorConditions conditions;
    EXPECT_TRUE(AnimatorConditions::Parse(text, conditions));
    EXPECT_EQ(conditions.Format(), text);
  }
  AnimatorConditions conditions;
  EXPECT_FALSE(AnimatorConditions::Parse("Speed ~ 3", conditions));
  AnimatorParameter parameter;
  EXPECT_FALSE(AnimatorParameter::Parse("number Speed", parameter));
  Curve curve;
  EXPECT_FALSE(Curve::Parse("0 0, 1 1 Sideways", curve));
  // Parsing replaces what the failed attempt may have left in the curve, and Format evens out the
  // spacing, here after the first comma.
  EXPECT_TRUE(Curve::Parse("0 1,0.5 2 OutBack, 1 -3", curve));
  EXPECT_EQ(curve.Format(), "0 1, 0.5 2 OutBack, 1 -3");
}

}  // namespace
}  // namespace engine
