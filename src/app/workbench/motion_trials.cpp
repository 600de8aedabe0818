/*
 * Two trials of motion: one eases angles, a colour and a position a little each frame, with the
 * velocities kept in members between frames; the other rebinds a timeline's tracks once, on start.
 */
#include "app/workbench/motion_trials.h"

#include "engine/core/smooth_damp.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"

namespace Korvane {

REGISTER_COMPONENT(SmoothTest);
REGISTER_COMPONENT(TestTimeLine);

void SmoothTest::OnFrame() {
  float delta = Time::Delta();
  auto angles = Host().Angles(), wanted = target->Angles();
  for (int axis = 0; axis < 3; ++axis)
    angles[axis] = SmoothDamp(std::remainder(angles[axis], 360.0f), std::remainder(wanted[axis], 360.0f),
                              allRotateVelocity[axis], rotateSpeed * delta, delta, maxSpeed);
  Host().SetAngles(angles);
  if (auto* camera = Camera::Main())
    camera->background = Color::FromVector(SmoothDamp(camera->background.AsVector(), backColor.AsVector(),
                                                      colorVelocity, colorSpeed * delta, delta));
  target->SetPosition({SmoothDamp<float>(target->Position().x, 2, moveVelocity, 0.05f, delta), 0, 0});
  // After the easing above, so that the reset has the last word in this frame.
  if (Input::Pressed(Key::Q)) target->SetPosition(glm::vec3(0));
}

void TestTimeLine::OnStarted() {
  for (auto& track : timeline->Tracks()) {
    LogError("{}", track->Name);
    LogError("{}", track->GetMixedClass().name == "AnimationTrack" ? "True" : "False");
    // Logged before the Bind below gives the track its new object.
    if (auto* bound = timeline->Bound(track->Name)) LogError("{} : Object", bound->Name());
    timeline->Bind(track->Name, &bindAnimator->Host());
  }
}

}  // namespace Korvane
