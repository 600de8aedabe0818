/*
 * Lets a timeline change the speed at which it plays. While the timeline runs, its tracks find the
 * controller on the object bound to their name and write its speed; the controller hands that
 * value to the player when it starts and again in each frame. One track blends fixed speeds by
 * clip weight, the other eases the speed down and up according to its clips' conditions. Both set
 * it back to 1 when they stop.
 */
#include "ui/timeline/timeline_speed.h"

#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(TimelineSpeedController);
REGISTER_COMPONENT(SlowMotionCondition);
REGISTER_COMPONENT(SlowMotionEvent_Example);

namespace {

TimelineSpeedController* ControllerOf(const TimelineTrack& track, const TimelinePlayer& player) {
  auto* object = player.Bound(track.Name);
  return object ? object->Get<TimelineSpeedController>() : nullptr;
}

void SpeedUp(float& speed) {
  // Closes three times the frame's seconds of the gap to 1: at 0.02 seconds, 0.4 becomes 0.436.
  // The clamp keeps a long frame from overshooting, and the last thousandth is skipped, as the
  // approach alone would hardly arrive.
  speed = speed < 0.999f ? speed + (1 - speed) * std::clamp(Time::Delta() * 3, 0.0f, 1.0f) : 1;
}

void SlowDown(float& speed, const SlowMotionTrack::Clip& clip) {
  float least = clip.minTimelineSpeed;
  // Eases in the same way towards the clip's minimum; a speed already below it is lifted to it.
  speed = speed > least + 0.001f
              ? speed + (least - speed) * std::clamp(clip.lerpSpeed * Time::Delta(), 0.0f, 1.0f)
              : least;
}

bool Holds(const SlowMotionTrack::Clip& clip, const TimelinePlayer& player) {
  auto* object = player.Bound(clip.event_Method);
  auto* condition = object ? object->Get<SlowMotionCondition>() : nullptr;
  // An unbound name or an object without a condition counts as not holding, so such a clip goes on
  // slowing.
  return condition && condition->CheckCheckEventCondition();
}

}  // namespace

void TimelineSpeedController::OnCreated() {
  if (!director) director = Get<TimelinePlayer>();
  if (director) director->Started().Subscribe([this] { SetSpeed(); }).AddTo(*this);
}

void TimelineSpeedController::OnFrame() {
  if (director && !director->Playing()) speed = 1;  // a pause ends any slow motion
  SetSpeed();
}

void TimelineSpeedTrack::Process(TimelinePlayer& player, double, double to) {
  auto* controller = ControllerOf(*this, player);
  if (!controller) return;
  float speed = 0, weights = 0;
  for (auto& clip : Clips) {
    float weight = clip.WeightAt(to);
    speed += weight * clip.timeSpeed;
    weights += weight;
  }
  // What the weights leave free counts at normal speed: a clip of 0.5 at weight 0.4 gives 0.2 +
  // 0.6 = 0.8.
  controller->speed = speed + (1 - weights);
}

void TimelineSpeedTrack::Stop(TimelinePlayer& player) {
  if (auto* controller = ControllerOf(*this, player)) controller->speed = 1;
}

void SlowMotionTrack::Process(TimelinePlayer& player, double, double to) {
  auto* controller = ControllerOf(*this, player);
  if (!controller) return;
  bool anyActive = false;
  for (auto& clip : Clips) {
    // The weight only decides whether a clip is active; it does not soften the slowing.
    if (clip.WeightAt(to) <= 0) continue;
    anyActive = true;
    bool holds = clip.action != SlowMotionAction::Marker && Holds(clip, player);
    if (clip.action == SlowMotionAction::SlowDownAndJumpToMarker && holds)
      JumpTo(player, clip.markerToJumpTo);
    // A marker clip lets the speed recover without asking any condition. A jumping clip still
    // slows in the frame in which it jumps.
    bool recovers = clip.action == SlowMotionAction::Marker ||
                    (clip.action == SlowMotionAction::ContinuousSlowing && holds);
    if (recovers)
      SpeedUp(controller->speed);
    else
      SlowDown(controller->speed, clip);
  }
  if (!anyActive) SpeedUp(controller->speed);
}

// The first of that label.
void SlowMotionTrack::JumpTo(TimelinePlayer& player, const std::string& marker) const {
  // Without a marker of that label the time stays as it is.
  for (auto& clip : Clips)
    if (clip.action == SlowMotionAction::Marker && clip.markerLabel == marker)
      return player.SetTime(clip.Start);
}

void SlowMotionTrack::Stop(TimelinePlayer& player) {
  if (auto* controller = ControllerOf(*this, player)) controller->speed = 1;
}

}  // namespace Korvane
