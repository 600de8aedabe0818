#include "framework/presentation/input/input_lift.h"

#include <gtest/gtest.h>

#include "framework/presentation/input/input_block_controller.h"

namespace Tarsel {
namespace {

// Who deals cards holds it until one is taken, and frees it by force for that.
TEST(InputLiftTest, WhatFreesTheInputDuringAQuestionKeepsItFree) {
  for (bool isFreed : {false, true}) {
    auto block = InputBlockController::BlockWithUsing();
    auto holdAgain = LiftInputBlocks();
    if (isFreed) InputBlockController::ForceRelease();
    holdAgain();
    EXPECT_EQ(InputBlockController::IsBlocking(), !isFreed);
  }
  EXPECT_FALSE(InputBlockController::IsBlocking());
}

}  // namespace
}  // namespace Tarsel
