/*
 * Runs a figure's animation tracks through the frame loop, to see that one track goes from entry
 * to entry in turn while another plays beside it, and that the end of an entry is told once.
 */
#include "engine/figures/skeleton_graphic.h"

#include "engine_test.h"

namespace engine {
namespace {

class SkeletonGraphicTest : public EngineTest {};

TEST_F(SkeletonGraphicTest, TracksPlaySideBySideAndInTurn) {
  auto& figure = Object::Create("Figure").Add<SkeletonGraphic>();
  std::string told;
  auto tell = [&](SkeletonGraphic::Entry& entry, const char* word) {
    entry.Completed.Subscribe([&told, word](Unit) { told += word; }).AddTo(figure);
  };
  float length = SkeletonGraphic::DurationOf("Change");
  tell(figure.SetAnimation(0, "Change", false), "change ");
  tell(figure.AddAnimation(0, "Idle_1", true), "idle ");
  figure.SetAnimation(1, "Smile", true);
  // Stops 0.05 s before the end, where nothing is told yet; the 0.1 s that follow lead past it.
  Loop::Run(length - 0.05);
  EXPECT_EQ(told, "");
  EXPECT_EQ(figure.Current(0)->Animation, "Change");
  Loop::Run(0.1);
  EXPECT_EQ(told, "change ");
  EXPECT_EQ(figure.Current(0)->Animation, "Idle_1");
  Loop::Run(10);
  // Idle_1 loops, so ten seconds of it complete nothing.
  EXPECT_EQ(told, "change ");
  EXPECT_EQ(figure.Current(1)->Animation, "Smile");

  // Whoever hears of the end may go on with the next.
  figure.SetAnimation(0, "Attack", false)
      .Completed.Subscribe([&](Unit) { figure.SetAnimation(0, "Idle_2", true); })
      .AddTo(figure);
  Loop::Run(2);
  EXPECT_EQ(figure.Current(0)->Animation, "Idle_2");
}

}  // namespace
}  // namespace engine
