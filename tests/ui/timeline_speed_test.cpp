/*
 * Checks the timeline tracks that change the speed of their own player. Play reads a timeline from
 * JSON, binds it to one object that holds player, controller and condition, and starts it; the
 * tests then compare the controller's speed with the player's time.
 */
#include "ui/timeline/timeline_speed.h"

#include "engine/core/loop.h"
#include "engine/reflect/json.h"
#include "engine_test.h"

namespace Korvane {
namespace {

class TimelineSpeedTest : public EngineTest {
 protected:
  void Play(std::string_view tracks) {
    auto timeline = std::make_shared<Timeline>();
    ReadJson(fmt::format(R"({{"duration": 10, "tracks": [{}]}})", tracks), TypeOf<Timeline>(),
             timeline.get());
    player.timeline = timeline;
    // The first name is that of the tracks, the second the one a clip gives as its event_Method.
    // Both lead to the same object.
    player.Bind("Speed", &host);
    player.Bind("Condition", &host);
    Loop::Frame();
    player.Play();
  }
  Object& host = Object::Create("timeline");
  TimelinePlayer& player = host.Add<TimelinePlayer>();
  TimelineSpeedController& controller = host.Add<TimelineSpeedController>();
  SlowMotionEvent_Example& condition = host.Add<SlowMotionEvent_Example>();
};

TEST_F(TimelineSpeedTest, ClipsBlendTheirSpeeds) {
  Play(R"({"class": "TimelineSpeedTrack", "name": "Speed", "clips": [
    {"start": 1, "duration": 2, "blendIn": 1, "timeSpeed": 3}]})");
  Loop::Run(0.5, 0.05);
  EXPECT_EQ(controller.speed, 1);
  player.SetTime(1.25);
  Loop::Frame(0.05);
  // A quarter of the blend has passed at 1.25, so the speed is 1 + (3 - 1) * 0.25 = 1.5. The next
  // 0.1 seconds then move the time by 0.15 to 1.4.
  EXPECT_FLOAT_EQ(controller.speed, 1.5f);
  Loop::Frame(0.1);
  EXPECT_NEAR(player.Time(), 1.4, 1e-5) << "it runs at that speed";
  player.Stop();
  EXPECT_EQ(controller.speed, 1);
}

TEST_F(TimelineSpeedTest, ItSlowsDownUntilTheConditionHoldsAndGoesOnAtTheMarker) {
  Play(R"({"class": "SlowMotionTrack", "name": "Speed", "clips": [
    {"start": 0, "duration": 1, "action": "SlowDownAndJumpToMarker", "markerToJumpTo": "hit", "lerpSpeed": 20,
     "event_Method": "Condition"},
    {"start": 5, "duration": 0.1, "action": "Marker", "markerLabel": "hit"}]})");
  Loop::Run(3, 0.05);
  EXPECT_FLOAT_EQ(controller.speed, 0.1f);
  // At a tenth of the speed three seconds add only about 0.3, so the first clip isn't left before
  // the condition holds.
  EXPECT_LT(player.Time(), 0.6);
  condition.checkTemp = true;
  Loop::Frame(0.05);
  EXPECT_EQ(player.Time(), 5);
  Loop::Run(3, 0.05);
  EXPECT_EQ(controller.speed, 1);
}

}  // namespace
}  // namespace Korvane
