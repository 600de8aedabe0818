#pragma once

#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Tarsel {

// One hold on the player's input. Gives it back once: when released, or when it goes out of scope.
class InputBlock {
 public:
  InputBlock() = default;
  InputBlock(InputBlock&& other) noexcept : _round(std::exchange(other._round, 0)) {}
  InputBlock& operator=(InputBlock&& other) noexcept {
    std::swap(_round, other._round);
    return *this;
  }
  ~InputBlock() { Release(); }
  void Release();

 private:
  friend class InputBlockController;
  explicit InputBlock(int round) : _round(round) {}
  int _round = 0;  // 0 holds nothing
};

// While anybody holds a block, every touch is swallowed:
//
//   auto block = InputBlockController::BlockWithUsing();
class InputBlockController {
 public:
  static bool IsBlocking() { return _count > 0; }
  // Each time someone takes a block; and when the last is given back.
  static Stream<Unit> OnBlock() { return _onBlock; }
  static Stream<Unit> OnRelease() { return _onRelease; }

  [[nodiscard]] static InputBlock BlockWithUsing();
  // Frees the input whoever holds it. Blocks taken before that release nothing any more, so they can't free
  // what others block later.
  static void ForceRelease();

 private:
  friend class InputBlock;
  inline static Subject<Unit> _onBlock, _onRelease;
  inline static int _count = 0;
  inline static int _round = 1;  // grows with every forced release
};

}  // namespace Tarsel
