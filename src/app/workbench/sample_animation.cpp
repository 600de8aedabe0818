/*
 * Turns keys into animator parameters, once a frame. Run deals with the arrows and Act with the
 * other moves, and then the object's behaviour is started or stopped if it has one.
 */
#include "app/workbench/sample_animation.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/behaviour_tree_owner.h"
#include "engine/input/input.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

REGISTER_COMPONENT(SampleAnimation);

void SampleAnimation::OnFrame() {
  Run();
  Act();
  auto* behaviour = Get<BehaviourTreeOwner>();
  if (behaviour && Input::Held(Key::S)) behaviour->StartBehaviour();
  if (behaviour && Input::Held(Key::P)) behaviour->StopBehaviour();
}

void SampleAnimation::Run() {
  const std::pair<Key, glm::vec3> ways[] = {
      {Key::Up, {0, 0, 1}}, {Key::Left, {-1, 0, 0}}, {Key::Right, {1, 0, 0}}, {Key::Down, {0, 0, -1}}};
  // Without a character the run animation still plays, but nothing moves.
  auto* runner = character ? character->Get<GoCharacterBase>() : nullptr;
  bool isRunning = false;
  for (auto [key, direction] : ways) {
    if (!Input::Held(key)) continue;
    isRunning = true;
    // Two held arrows make two calls in the same frame, one for each direction.
    if (runner) runner->Move(direction);
  }
  // Written in every frame, so letting go of the last arrow ends the run.
  animator->SetBool("IsRun", isRunning);
}

void SampleAnimation::Act() {
  constexpr float jumpImpulse = 10;
  if (Input::Pressed(Key::A)) animator->SetTrigger("Attack1");
  if (Input::Pressed(Key::S)) animator->SetTrigger("Attack2");
  if (!Input::Released(Key::Space))
    animator->SetBool("IsJump", false);
  else if (auto* body = Get<RigidBody>())
    body->AddVelocity({0, 0, jumpImpulse});
  // True only in the frame in which D is let go, whereas IsDead stays set once F has set it.
  animator->SetBool("IsDamage", Input::Released(Key::D));
  if (Input::Released(Key::F)) animator->SetBool("IsDead", true);
}

}  // namespace Korvane
