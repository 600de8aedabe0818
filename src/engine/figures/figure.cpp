/*
 * Turns movement and animation into a pose, and the pose into a drawing. In each late frame the
 * animator's clip sets the act first, because the movement step needs to know whether it runs;
 * then the object is leaned towards the viewer and the hand and head objects are placed by the
 * finished pose. Draw only reads that pose.
 */
#include "engine/figures/figure.h"

#include "engine/anim/animator.h"
#include "engine/core/loop.h"
#include "engine/figures/prop.h"

namespace engine {

REGISTER_COMPONENT(Figure);

// Figures don't all breathe at once.
void Figure::OnCreated() { _pose.time = static_cast<float>(Host().Id() % 17); }

void Figure::FollowMovement() {
  auto position = Host().Position();
  float way = _lastPosition ? glm::length((position - *_lastPosition) * glm::vec3(1, 0, 1)) : 0;
  _lastPosition = position;
  float time = Time::Delta();
  _pose.time += time;
  // Also keeps the division by time below from dividing by zero.
  if (time <= 0 || way > 3) return;  // it was put somewhere else
  bool runs = _act == FigureAct::Run;
  // Two units a second are full pace, one is half.
  float pace = runs ? 1 : std::min(1.0f, way / time / 2);
  // Closes a fifth of the gap in a frame of 1/60 s; the limit of 1 prevents overshooting after a
  // long frame.
  _pose.pace += (pace - _pose.pace) * std::min(1.0f, time * 12);
  _pose.step += runs ? time * 2 : way * 0.55f;
}

void Figure::FollowAnimator() {
  if (!_animator) _animator = Host().GetInParents<Animator>();
  if (!_animator) return;
  auto clip = _animator->CurrentClip();
  if (clip != _clip.lock()) {
    _clip = clip;
    _act = clip ? ActNamed(clip->Name()) : FigureAct::Stand;
  }
  PoseFor(_act, _animator->CurrentState().NormalizedTime, _pose);
}

void Figure::OnLateFrame() {
  FollowAnimator();
  FollowMovement();
  auto upright = Host().Parent() ? Host().Parent()->Rotation() : glm::quat(1, 0, 0, 0);
  // Built from the parent's rotation, not its own, or the lean would add up frame by frame.
  Host().SetRotation(LeanBack(Host().Layer()) * upright);
  auto& own = FigureLook::Of(look);
  _pose.armed = hand && hand->GetInChildren<Prop>();
  if (hand) hand->SetLocalPosition(HandOf(own, _pose));
  if (head) head->SetLocalPosition({0, 1.8f, 0});
}

void Figure::Draw(Painter& painter) {
  static auto& solids = *new Solids();
  solids.Clear();
  // A copy, since the hat may be taken off it below.
  auto own = FigureLook::Of(look);
  if (IsHat(own.Head) && head && head->GetInChildren<Prop>()) own.Head = Headwear::None;  // one is enough
  AddFigure(solids, own, _pose);
  // Only half of a tint's colour shows, so that somebody who is hit can still be recognised.
  auto tint = Tint();
  auto drawn = Solids::Look{
      .tint = Lerp(tint, Color::white, 0.5f).WithAlpha(tint.a), .rimWidth = 0.042f, .coat = Coat()};
  if (HasProperties()) {
    drawn.rim = Property("_Outline_Color", drawn.rim);
    drawn.rimWidth *= Property("_Outline_Width", 3.0f) / 3;
  }
  solids.Draw(painter, drawn);
}

Bounds Figure::LocalBounds() const { return {{-0.45f, 0, -0.35f}, {0.45f, 1.8f, 0.35f}}; }

}  // namespace engine
