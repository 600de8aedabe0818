#include "engine/figures/skeleton_graphic.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/loop.h"
#include "engine/figures/figure_body.h"

namespace engine {

REGISTER_COMPONENT(SkeletonGraphic);

namespace {

// How a plain figure plays an animation.
struct PlainMove {
  std::string_view name;  // or its beginning
  float duration;
  void (*pose)(FigurePose&, float wave);  // from 0 to 1 and back
};
constexpr PlainMove plainMoves[] = {
    {"Idle_1", 2.2f, [](FigurePose&, float) {}},
    {"Idle_2", 2.4f, [](FigurePose& pose, float wave) { pose.cheer = 0.35f * wave; }},
    {"Change", 1.2f, [](FigurePose& pose, float wave) { pose.swing = 2 * wave - 1; }},
    {"Story_2", 2.0f, [](FigurePose& pose, float wave) { pose.hurt = 0.6f * wave; }},
    {"Face_", 1.0f, [](FigurePose&, float) {}},
    {"", 1.4f, [](FigurePose& pose, float wave) { pose.cheer = wave; }},
};

const PlainMove& PlainMoveOf(std::string_view animation) {
  return *std::ranges::find_if(plainMoves, [&](auto& move) { return animation.starts_with(move.name); });
}

constexpr glm::vec2 figureSize{1.3f, 1.95f};  // with room for its hair and hands

FigureLook Toned(FigureLook look, ImageTone tone) {
  for (auto* color : {&look.Skin, &look.Hair, &look.Outfit, &look.Accent, &look.Eyes})
    *color = Toned(*color, tone);
  return look;
}

}  // namespace

std::shared_ptr<Clip> SkeletonGraphic::FindClip(std::string_view animation) const {
  for (auto& clip : animations)
    if (clip && clip->Name() == animation) return clip;
  return nullptr;
}

void SkeletonGraphic::SetAnimation(int track, std::string animation, bool loop,
                                   std::function<void()> onComplete) {
  auto& playing = _tracks[track] = {std::move(animation), loop, 0, std::move(onComplete), {}};
  if (auto clip = FindClip(playing.animation)) playing.clip.emplace(clip, Host());
}

const std::string& SkeletonGraphic::AnimationOn(int track) const {
  static const std::string none;
  auto found = _tracks.find(track);
  return found == _tracks.end() ? none : found->second.animation;
}

float SkeletonGraphic::DurationOf(std::string_view animation) const {
  if (auto clip = FindClip(animation)) return clip->Length;
  return animations.empty() ? PlainMoveOf(animation).duration : 0;
}

void SkeletonGraphic::OnLateFrame() {
  std::vector<std::function<void()>> completed;
  for (auto& [index, track] : _tracks) {
    float duration = DurationOf(track.animation);
    track.time += Time::Delta() * timeScale;
    if (track.loop && duration > 0) track.time = std::fmod(track.time, duration);
    if (!track.loop && track.time >= duration) {
      track.time = duration;
      if (auto call = std::exchange(track.onComplete, nullptr)) completed.push_back(std::move(call));
    }
    if (track.clip) track.clip->Show(track.time);
  }
  for (auto& call : completed) call();
}

void SkeletonGraphic::Draw(Painter& painter) {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle || !animations.empty() || color.a <= 0) return;
  FigurePose pose{.time = static_cast<float>(Time::Now())};
  if (auto body = _tracks.find(0); body != _tracks.end()) {
    auto& move = PlainMoveOf(body->second.animation);
    move.pose(pose, std::sin(body->second.time / move.duration * glm::pi<float>()));
  }
  static auto& solids = *new Solids();
  solids.Clear();
  auto figure = FigureLook::Of(look.empty() ? Host().Name() : look);
  AddFigure(solids, Toned(figure, material ? material->Tone : ImageTone::None), pose);

  auto box = rectangle->LocalBox();
  float size = std::min(box.Size().x / figureSize.x, box.Size().y / figureSize.y);
  auto place = glm::translate(glm::mat4(1), {box.Center().x, box.min.y, 0});
  place = glm::scale(place, glm::vec3(size));
  place = glm::rotate(place, -0.02f, {1, 0, 0});  // from above, so that the body covers the legs
  // It looks along z, away from who looks at the interface.
  solids.Transform(glm::rotate(place, glm::pi<float>(), {0, 1, 0}));
  Solids::Look drawn{.tint = color, .rimWidth = 0.02f * size};
  if (material)
    drawn.coat = material->Get("_FillColor", Color::white).WithAlpha(material->Get("_FillPhase", 0.0f));
  solids.Draw(painter, drawn);
}

}  // namespace engine
