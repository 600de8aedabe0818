#include "framework/presentation/input/input_block_controller.h"

#include <map>

#include "framework/presentation/input/input_lift.h"

namespace Tarsel {
namespace {

// The blocks that a forced release has ended.
struct FreedBlocks {
  int count = 0;     // of those whose owners haven't let go yet
  InputBlock again;  // stands for them once they count anew
};

// By round. Never destroyed: others of the program's statics may hold blocks.
std::map<int, FreedBlocks>& FreedRounds() {
  static auto* rounds = new std::map<int, FreedBlocks>();
  return *rounds;
}
int lastFreedRound = 0;
int lastEndedRound = 0;  // freed for good, not just for a question

void LetGoOfFreed(int round) {
  auto freed = FreedRounds().find(round);
  if (freed == FreedRounds().end() || --freed->second.count > 0) return;
  auto ended = FreedRounds().extract(freed);  // what stands for it may belong to such a round, too
}

}  // namespace

InputBlock InputBlockController::BlockWithUsing() {
  ++_count;
  InputBlock block(_round);
  _onBlock.Publish();
  return block;
}

void InputBlockController::ForceRelease() {
  if (_count > 0) FreedRounds()[_round].count = _count;
  _count = 0;
  lastFreedRound = lastEndedRound = _round++;
  _onRelease.Publish();
}

void InputBlock::Release() {
  auto round = std::exchange(_round, 0);
  if (round == 0) return;
  if (round != InputBlockController::_round) return LetGoOfFreed(round);
  if (--InputBlockController::_count == 0) InputBlockController::_onRelease.Publish();
}

std::function<void()> LiftInputBlocks() {
  int ended = lastEndedRound;
  InputBlockController::ForceRelease();
  lastEndedRound = ended;
  return [round = lastFreedRound] {
    if (lastEndedRound > round) return;  // somebody may be waiting for the player's tap by now
    auto freed = FreedRounds().find(round);
    if (freed != FreedRounds().end()) freed->second.again = InputBlockController::BlockWithUsing();
  };
}

}  // namespace Tarsel
