#include "framework/presentation/input/input_block_controller.h"

namespace Tarsel {

InputBlock InputBlockController::BlockWithUsing() {
  ++_count;
  InputBlock block(_round);
  _onBlock.Publish();
  return block;
}

void InputBlockController::ForceRelease() {
  _count = 0;
  ++_round;
  _onRelease.Publish();
}

void InputBlock::Release() {
  auto round = std::exchange(_round, 0);
  if (round == 0 || round != InputBlockController::_round) return;
  if (--InputBlockController::_count == 0) InputBlockController::_onRelease.Publish();
}

}  // namespace Tarsel
