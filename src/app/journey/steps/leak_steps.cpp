/*
 * Registers the steps that find leaks by comparing two measurements of the game's objects,
 * coroutines and heap. One step stores a footprint in a file-wide variable, another measures anew
 * and fails on growth, so remembering has to come before expecting. Between them the tour step can
 * open the scenes round after round, to give a leak the chance to add up.
 */
#include <malloc.h>

#include "app/journey/screen_reader.h"
#include "app/journey/step.h"
#include "common/navigation/scene_move.h"
#include "core/analytics/outside_services.h"
#include "engine/core/living.h"

// AddressSanitizer keeps a heap of its own.
extern "C" __attribute__((weak)) size_t __sanitizer_get_current_allocated_bytes();

namespace Korvane {
namespace {

int64_t HeapInUse() {
  // A weak symbol that nothing defines has a null address, so this asks whether the sanitizer's
  // runtime is linked in.
  if (__sanitizer_get_current_allocated_bytes)
    return static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
  auto heap = mallinfo2();
  // Blocks that malloc maps on their own are missing from uordblks and counted in hblkhd, so the
  // sum needs both.
  return static_cast<int64_t>(heap.uordblks + heap.hblkhd);
}

// In all scenes, shown or not.
std::map<std::string_view, int> ComponentsByClass() {
  std::map<std::string_view, int> counts;
  for (auto* component : Object::FindAll<Component>(true)) ++counts[component->GetClass().name];
  return counts;
}

struct Footprint {
  // The initializers do the measuring, so an empty pair of braces is a full measurement. They run
  // in this order: the heap is read before the map of components is built and takes memory itself.
  int objects = Living::Count();
  int coroutines = engine::detail::CoroutineBase::running;
  int64_t kilobytes = HeapInUse() / 1024;
  std::map<std::string_view, int> components = ComponentsByClass();

  std::string Describe() const {
    return fmt::format("{} objects, {} coroutines, {} kB", objects, coroutines, kilobytes);
  }
};

std::optional<Footprint> rememberedFootprint;

// The last thousand events for analytics are kept, which takes long to level off.
Footprint Measure() {
  OutsideServices::Forget();
  return {};
}

void RememberFootprint(const Step&) {
  fmt::print("footprint: {}\n", rememberedFootprint.emplace(Measure()).Describe());
}

void ExpectSameFootprint(const Step& step) {
  if (!rememberedFootprint) step.Fail("no footprint is remembered");
  Footprint now = Measure(), &before = *rememberedFootprint;
  fmt::print("footprint: {}\n", now.Describe());
  // A class that the remembered map lacks is added there with 0, so its whole count is printed as
  // more.
  for (auto [name, count] : now.components)
    if (int more = count - before.components[name]; more > 0) fmt::print("  {} more of {}\n", more, name);
  // A sound player keeps as many sources as have ever sounded at once, which chance may raise a little.
  int sources = std::clamp(now.components["SoundSource"] - before.components["SoundSource"], 0, 2);
  // With 1000 objects before and two more sound sources, 1002 objects pass and 1003 fail.
  // Coroutines get no allowance, and the step's number is how many kB the heap may grow.
  if (now.objects > before.objects + sources || now.coroutines > before.coroutines ||
      now.kilobytes > before.kilobytes + step.Integer(3))
    step.Fail(fmt::format("it has grown from {} to {}", before.Describe(), now.Describe()));
}

Task<> TourScenes(Step step) {
  using enum E_Scene;
  for (int round = 0; round < step.Integer(1); ++round) {
    for (auto scene : EnumValues<E_Scene>()) {
      bool isBeforeLogin = scene == ScEntry || scene == ScTitle || scene == ScDownload;
      // Scenes from before the login are left out, and so are those whose presenter has no
      // component class.
      if (isBeforeLogin || !ComponentClass::Find(PresenterOf(scene))) continue;
      co_await PlayLineAsync(step, "open " + EnumName(scene));
      if (scene == ScBattle) co_await PlayLineAsync(step, "finish battle");
      if (WaitingPopup()) co_await PlayLineAsync(step, "home");
    }
    co_await PlayLineAsync(step, "login");
  }
}

[[maybe_unused]] const bool leakSteps = AddSteps({
    {"tour NUMBER", &TourScenes},
    {"remember footprint", AtOnce(&RememberFootprint)},
    {"expect same footprint NUMBER", AtOnce(&ExpectSameFootprint)},
});

}  // namespace
}  // namespace Korvane
