/*
 * Carries out one step of a timeline, from `from` to `to`, on the object bound to a track's name.
 * Animation tracks pose it, control tracks keep template copies alive while their clips last, and
 * signal tracks notify its receivers. Bound clips and copies stay in the track between steps.
 */
#include "engine/timeline/tracks.h"

#include "engine/anim/animator.h"

namespace engine {

void AnimationTrack::Process(TimelinePlayer& player, double from, double to) {
  auto* object = player.Bound(Name);
  if (!object) return;
  for (auto& part : Clips) {
    auto& clip = part.Animation.Shared();
    // A step that passes the end still counts, so the last pose is shown: a clip from 2 to 5 runs
    // in the step 4.9 to 5.1.
    if (!clip || to < part.Start || from >= part.End()) continue;
    auto bound = _bound.find({clip.get(), object->Id()});
    if (bound == _bound.end())
      bound = _bound.emplace(std::pair(clip.get(), object->Id()), BoundClip(clip, *object)).first;
    bool atStart = from < part.Start;
    double before = std::max(0.0, from - part.Start) * part.Speed;
    double now = std::min<double>(part.Duration, to - part.Start) * part.Speed;
    bool isOver = to >= part.End();
    bound->second.Show(static_cast<float>(clip->TimeAt(now)), isOver ? 1 : part.WeightAt(to));
    // Only what an animator is moving has something to go back to.
    auto* animator = isOver && part.BlendOut > 0 ? object->GetInParents<Animator>() : nullptr;
    if (animator) animator->PoseAgain();
    CallEvents(*object, *clip, before, now, atStart, part.Speed);
  }
}

void ControlTrack::Process(TimelinePlayer& player, double from, double to) {
  for (size_t i = 0; i < Clips.size(); ++i) {
    auto& part = Clips[i];
    bool isOn = to >= part.Start && to < part.End();
    auto copy = _copies.find(i);
    if (isOn && copy == _copies.end() && part.Prefab)
      _copies.emplace(i, Instantiate(*part.Prefab, player.Bound(Name)));
    if (isOn || copy == _copies.end()) continue;
    if (copy->second) copy->second->Destroy();
    _copies.erase(copy);
  }
}

void ControlTrack::Stop(TimelinePlayer&) {
  // The map is empty before the first copy is destroyed.
  for (auto& [clip, copy] : std::exchange(_copies, {}))
    if (copy) copy->Destroy();
}

void SignalTrack::Process(TimelinePlayer& player, double from, double to) {
  for (auto marker : Markers) {
    auto* object = player.Bound(Name);
    // Leaving out `from` and taking in `to` lets a marker on the border of two steps sound once.
    if (!object || marker.Time <= from || marker.Time > to) continue;
    for (auto* receiver : object->GetAll<SignalReceiver>()) receiver->OnSignal(marker);
  }
}

}  // namespace engine
