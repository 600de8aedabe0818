/*
 * Plays named animations on numbered tracks and draws a figure in the pose that track 0 asks for.
 * Each track is a queue whose first entry plays: OnFrame advances it, removes it at the end of a
 * turn if another waits, and signals the entries that ended. Draw looks at track 0 alone, so the
 * other tracks keep time and complete without changing the picture.
 */
#include "engine/figures/skeleton_graphic.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/loop.h"

namespace engine {

REGISTER_COMPONENT(SkeletonGraphic);

// Never zero, which matters because OnFrame and Draw divide by the duration.
float SkeletonGraphic::DurationOf(std::string_view animation) {
  return ActNamed(animation) == FigureAct::Stand ? 2.4f : 1.2f;
}

// Clearing does not signal Completed for the entries that are dropped.
SkeletonGraphic::Entry& SkeletonGraphic::SetAnimation(int track, const std::string& name, bool loop) {
  _tracks[track].clear();
  return AddAnimation(track, name, loop);
}

SkeletonGraphic::Entry& SkeletonGraphic::AddAnimation(int track, const std::string& name, bool loop) {
  auto entry = MakeRecycled<Entry>();
  entry->Animation = name;
  entry->Loop = loop;
  entry->Duration = DurationOf(name);
  return *_tracks[track].emplace_back(std::move(entry));
}

const SkeletonGraphic::Entry* SkeletonGraphic::Current(int track) const {
  auto found = _tracks.find(track);
  return found == _tracks.end() || found->second.empty() ? nullptr : found->second.front().get();
}

void SkeletonGraphic::Initialize() {
  ClearTracks();
  if (!startingAnimation.empty()) SetAnimation(0, startingAnimation, startingLoop);
}

// Animations set before this call are kept; the starting one is used only if there are no tracks
// yet.
void SkeletonGraphic::OnCreated() {
  Super::OnCreated();
  if (_tracks.empty()) Initialize();
}

void SkeletonGraphic::OnFrame() {
  float seconds = Time::Delta(unscaledTime ? Clock::Unscaled : Clock::Scaled) * timeScale;
  // Completed is signalled after the walk, since a subscriber that sets an animation changes the
  // very containers being walked.
  RecycledVector<std::shared_ptr<Entry>> ended;
  for (auto& [number, entries] : _tracks) {
    if (entries.empty()) continue;
    // A shared copy, which keeps the entry alive when it is erased below.
    auto entry = entries.front();
    float before = entry->Time;
    entry->Time += seconds;
    // True only in the frame that crosses the end, as from 1.19 to 1.21 of 1.2 seconds, so a
    // finished entry that stays on the track doesn't complete again.
    bool ends = before < entry->Duration && entry->Time >= entry->Duration;
    if (ends && !entry->Loop) ended.push_back(entry);
    // What waits begins at the end of a turn.
    if (entries.size() > 1 && entry->Time >= entry->Duration)
      entries.erase(entries.begin());
    else if (entry->Loop)
      entry->Time = std::fmod(entry->Time, entry->Duration);
  }
  for (auto& entry : ended) entry->Completed.Set();  // may set other animations
}

void SkeletonGraphic::Draw(Painter& painter) {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle || color.a <= 0) return;
  FigurePose pose;
  pose.time = static_cast<float>(std::fmod(Time::Now(), 1000));  // whole turns of all that sways
  if (auto* body = Current(0)) {
    auto act = ActNamed(body->Animation);
    // The share of the turn that has passed: 0.6 of 1.2 seconds gives 0.5. A finished entry that
    // stays goes on counting past 1.
    PoseFor(act, body->Time / body->Duration, pose);
    if (act == FigureAct::Run) pose.pace = 1, pose.step = body->Time * 2;
  }
  static auto& solids = *new Solids();
  solids.Clear();
  AddFigure(solids, FigureLook::Of(skeleton), pose);

  Solids::Look look{.tint = color, .rimWidth = 0.02f};
  if (material)
    look.coat = material->Get("_FillColor", Color::white).WithAlpha(material->Get("_FillPhase", 0.0f));
  // The figure stands on the lower edge.
  auto box = rectangle->LocalBox();
  Painter::PlaceKeeper keeper(painter);
  auto place = glm::translate(glm::mat4(1), {box.Center().x, box.min.y, 0});
  // One unit becomes 1/1.95 of the box's height, about 513 for a height of 1000.
  place = glm::scale(place, glm::vec3(box.Size().y / 1.95f));
  place = glm::rotate(place, glm::radians(-8.0f), {1, 0, 0});
  painter.Move(glm::rotate(place, glm::radians(168.0f), {0, 1, 0}));
  solids.Draw(painter, look);
}

}  // namespace engine
