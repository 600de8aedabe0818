/*
 * Moves a time along a Timeline and hands its own copies of the tracks the stretch passed in each
 * frame. A change of time from outside sets _jumped, which makes the next Animate show that moment
 * without moving on. _running says that tracks were processed since they were last stopped, so
 * StopTracks stops them once.
 */
#include "engine/timeline/timeline_player.h"

#include "engine/core/loop.h"
#include "engine/templates/template.h"

namespace engine {

REGISTER_COMPONENT(TimelinePlayer);

void TimelinePlayer::OnActivated() {
  JoinAnimation();
  if (playsWhenShown) {
    _time = 0;
    Play();
  }
}

void TimelinePlayer::OnDeactivated() {
  LeaveAnimation();
  Stop();
}

void TimelinePlayer::Rebuild() {
  StopTracks();
  _tracks.clear();
  _built = true;
  if (timeline) CopyValue(TypeOf<TimelineTracks>(), &timeline->Tracks, &_tracks);
}

const TimelineTracks& TimelinePlayer::Tracks() {
  if (!_built) Rebuild();
  return _tracks;
}

void TimelinePlayer::Play() {
  if (_playing || !timeline) return;
  if (_time >= Duration()) _time = 0;
  _jumped = _jumped || _time == 0;
  _playing = true;
  _started.Publish();
}

void TimelinePlayer::Stop() {
  bool wasPlaying = std::exchange(_playing, false);
  _time = 0;
  _jumped = true;
  StopTracks();
  if (wasPlaying) _stopped.Publish();
}

void TimelinePlayer::StopTracks() {
  if (!std::exchange(_running, false)) return;
  // Goes over a copy of the list, as a track may cause a Rebuild, which clears _tracks.
  for (auto& track : TimelineTracks(_tracks))
    if (track) track->Stop(*this);
}

void TimelinePlayer::SetTime(double time) {
  _time = std::clamp(time, 0.0, Duration());
  _jumped = true;
}

Object* TimelinePlayer::Bound(std::string_view track) const {
  for (auto& binding : bindings)
    if (binding.Track == track) return binding.Target.Get();
  return nullptr;
}

void TimelinePlayer::Bind(const std::string& track, Object* target) {
  for (auto& binding : bindings)
    if (binding.Track == track) {
      binding.Target = target;
      return;
    }
  bindings.push_back({track, target});
}

void TimelinePlayer::Animate() {
  if (!_playing) return;
  // Its first frame shows the moment it begins with.
  bool jumped = std::exchange(_jumped, false);
  // From a jump to 0, the stretch begins just below 0, so what lies at 0 itself is passed too.
  double from = jumped ? std::nextafter(_time, -1.0) : _time;
  if (!jumped) _time = std::min(Duration(), _time + static_cast<double>(Time::Delta()) * speed);
  Process(from, _time);
  // A track may have stopped the player or moved its time; then this is not the end.
  if (!_playing || _jumped || _time < Duration()) return;
  _playing = false;
  StopTracks();
  _stopped.Publish();
}

void TimelinePlayer::Process(double from, double to) {
  Tracks();
  _running = true;
  for (auto& track : TimelineTracks(_tracks)) {
    // A track that stops the player clears _running, and those after it are skipped.
    if (!track || !_running) continue;
    try {
      track->Process(*this, from, to);
    } catch (...) {
      ReportError(std::current_exception(), track->Name);
    }
  }
}

}  // namespace engine
