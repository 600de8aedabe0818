/*
 * Runs a TimelinePlayer through the frame loop and looks at what its tracks do to the stage
 * object: signals heard, positions set and effects added as children. Make reads a timeline from
 * JSON, binds the name "Stage" and counts starts and stops; a test then calls Play, runs the loop
 * in small steps and checks the result. Clips and prefabs are put in from code between Make and
 * Play. The last test checks the weight of a clip alone, without a player.
 */
#include "engine/timeline/tracks.h"

#include "engine/anim/animator.h"
#include "engine/reflect/json.h"
#include "engine/templates/template.h"
#include "engine_test.h"

namespace engine {
namespace {

using testing::ElementsAre;

class TestReceiver : public Component, public SignalReceiver {
  COMPONENT(TestReceiver, Component)
 public:
  std::vector<std::string> heard;
  void OnSignal(const TimelineSignal& signal) override { heard.push_back(signal.Signal); }
};
REGISTER_COMPONENT(TestReceiver);

class TimelineTest : public EngineTest {
 protected:
  // The handlers count in members of this fixture, so the player stops while those still exist.
  ~TimelineTest() override { player.Stop(); }
  // The track names in the JSON must match the name bound here. A second call in one test would
  // subscribe again and count each start and stop twice.
  TimelinePlayer& Make(std::string_view json) {
    auto timeline = std::make_shared<Timeline>();
    ReadJson(json, TypeOf<Timeline>(), timeline.get());
    player.timeline = timeline;
    player.Bind("Stage", &stage);
    player.Started().Subscribe([this] { ++started; }).AddTo(player);
    player.Stopped().Subscribe([this] { ++stopped; }).AddTo(player);
    return player;
  }
  // The order of these members matters: the receiver is added to the stage, which has to be there
  // first.
  Object& stage = Object::Create("stage");
  TestReceiver& receiver = stage.Add<TestReceiver>();
  TimelinePlayer& player = Object::Create("player").Add<TimelinePlayer>();
  int started = 0, stopped = 0;
};

TEST_F(TimelineTest, SignalsComeInTimeAndOnceForEachPlay) {
  Make(R"({"duration": 1, "tracks": [{"class": "SignalTrack", "name": "Stage", "markers": [
    {"time": 0, "signal": "begin"}, {"time": 0.5, "signal": "half"}, {"time": 1, "signal": "end"}]}]})");
  player.Play();
  Loop::Run(0.45, 0.05);
  EXPECT_THAT(receiver.heard, ElementsAre("begin"));
  player.Pause();
  // While paused, a whole second passes without a signal, and the next Play goes on from about
  // 0.45 instead of repeating "begin".
  Loop::Run(1);
  player.Play();
  Loop::Run(1, 0.05);
  EXPECT_THAT(receiver.heard, ElementsAre("begin", "half", "end"));
  EXPECT_FALSE(player.Playing());
  EXPECT_EQ(player.Time(), 1);
  EXPECT_EQ(stopped, 1);
  player.speed = 2;
  player.Play();
  // At double speed 0.56 seconds cover more than the whole duration of 1, so all three signals
  // come again and make six.
  Loop::Run(0.56, 0.05);
  EXPECT_EQ(receiver.heard.size(), 6u);
  player.SetTime(0.9);
  player.Play();
  Loop::Run(0.2, 0.05);
  EXPECT_EQ(receiver.heard.size(), 7u) << "nothing before the moment it was set to";
  // Play was called four times, and going on after the pause counts as a start too.
  EXPECT_EQ(started, 4);
}

TEST_F(TimelineTest, ItPosesObjectsAndPutsEffectsThere) {
  auto& timeline = *Make(R"({"duration": 2, "tracks": [
    {"class": "AnimationTrack", "name": "Stage", "clips": [{"start": 0.5, "duration": 1}]},
    {"class": "ControlTrack", "name": "Stage", "clips": [{"start": 1, "duration": 0.5}]}]})")
                        .timeline;
  auto clip = std::make_shared<Clip>();
  clip->Tracks["position.x"] = Curve::Linear(0, 0, 1, 10);
  clip->Finish();
  // Put in before Play, since the player works on its own copy of the tracks.
  static_cast<AnimationTrack&>(*timeline.Tracks[0]).Clips[0].Animation = clip;
  static_cast<ControlTrack&>(*timeline.Tracks[1]).Clips[0].Prefab =
      std::make_shared<Template>(Object::CreateAsleep("effect"));
  player.Play();
  Loop::Run(0.95, 0.05);
  // The clip starts at 0.5, so near 0.95 it has run for about 0.45 and x is around 4.5. One step
  // moves x by 0.5, which the tolerance allows for.
  EXPECT_NEAR(stage.LocalPosition().x, 4, 0.6f);
  EXPECT_EQ(stage.ChildCount(), 0);
  Loop::Run(0.3, 0.05);
  // The effect is there from 1 to 1.5: present at about 1.25, gone at about 1.75. The pose stays
  // at its last value, x 10, after its clip has ended.
  EXPECT_EQ(stage.ChildCount(), 1);
  Loop::Run(0.5, 0.05);
  EXPECT_EQ(stage.ChildCount(), 0);
  EXPECT_NEAR(stage.LocalPosition().x, 10, 0.01f);
  // Jumping back into the effect's span makes it again, and Stop takes it away before the span is
  // over.
  player.SetTime(1.2);
  Loop::Frame(0.05);
  EXPECT_EQ(stage.ChildCount(), 1);
  player.Stop();
  EXPECT_EQ(stage.ChildCount(), 0);
}

TEST_F(TimelineTest, AClipThatBlendsOutDoesntComeBackAtItsEnd) {
  auto& timeline = *Make(R"({"duration": 2, "tracks": [
    {"class": "AnimationTrack", "name": "Stage", "clips": [{"duration": 1, "blendOut": 0.5}]}]})")
                        .timeline;
  auto clip = std::make_shared<Clip>(FromJson<Clip>(
      R"({"length": 1, "tracks": {
        "position.x": "0 20, 1 10", "position.y": "0 0, 1 5", "Trail:active": "0 1, 1 0"}})"));
  static_cast<AnimationTrack&>(*timeline.Tracks[0]).Clips[0].Animation = clip;
  auto& trail = Object::Create("Trail", &stage);
  auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(
      R"({"clips": {"Idle": {"length": 1, "loop": true, "tracks": {"position.x": "0 0, 1 1"}}},
          "layers": [{"states": [{"name": "Idle", "clip": "Idle"}]}]})"));
  graph->Finish();
  stage.Add<Animator>().SetGraph(graph);
  player.Host().SetActive(false);  // it has its turn after the animator
  player.Host().SetActive(true);
  player.Play();
  while (player.Playing() && player.Time() < 1) Loop::Frame(0.05);
  // The animator keeps x between 0 and 1, while the clip ends at 10. A higher x here would mean
  // that the faded clip had put its last pose back at full weight.
  EXPECT_LE(stage.LocalPosition().x, 1);
  EXPECT_EQ(stage.LocalPosition().y, 5) << "which the animator doesn't move";
  EXPECT_FALSE(trail.ActiveSelf());
}

TEST_F(TimelineTest, APlayersChangesStayItsOwn) {
  Make(
      R"({"duration": 1, "tracks": [{"class": "SignalTrack", "name": "Stage", "markers": [{"signal": "a"}]}]})");
  // Changes the player's copy alone; the shared timeline keeps "a", as checked below.
  static_cast<SignalTrack&>(*player.Tracks()[0]).Markers[0].Signal = "b";
  player.Play();
  Loop::Frame();
  EXPECT_THAT(receiver.heard, ElementsAre("b"));
  EXPECT_EQ(static_cast<SignalTrack&>(*player.timeline->Tracks[0]).Markers[0].Signal, "a");
  player.Stop();
  // Takes the tracks from the timeline anew, so the change to "b" is lost and "a" is heard.
  player.Rebuild();
  player.Play();
  Loop::Frame();
  EXPECT_THAT(receiver.heard, ElementsAre("b", "a"));
}

TEST(TimelineClip, BlendsInAndOut) {
  TimelineClip clip;
  clip.Start = 1;
  clip.Duration = 2;
  clip.BlendIn = 1;
  clip.BlendOut = 0.5f;
  // The clip lasts from 1 to 3. At 1.5 it is half through its blend in of 1, at 2.75 half through
  // its blend out of 0.5, and at 3.0 it no longer counts.
  for (auto [time, weight] : {std::pair(0.9, 0.0f), {1.5, 0.5f}, {2.2, 1.0f}, {2.75, 0.5f}, {3.0, 0.0f}})
    EXPECT_FLOAT_EQ(clip.WeightAt(time), weight) << time;
}

}  // namespace
}  // namespace engine
