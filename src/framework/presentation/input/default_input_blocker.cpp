/*
 * Keeps the touch area in step with the input blocks: it takes over the current state once, then
 * follows each block and release.
 */
#include "framework/presentation/input/default_input_blocker.h"

#include "framework/presentation/input/input_block_controller.h"

namespace Tarsel {

REGISTER_COMPONENT(DefaultInputBlocker);

void DefaultInputBlocker::OnCreated() {
  if (InputBlockController::IsBlocking())
    Block();
  else
    Release();
  InputBlockController::OnBlock().Subscribe([this] { Block(); }).AddTo(*this);
  InputBlockController::OnRelease().Subscribe([this] { Release(); }).AddTo(*this);
}

}  // namespace Tarsel
