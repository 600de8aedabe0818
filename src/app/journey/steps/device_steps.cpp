/*
 * Lets a journey check and set what lies on the device's side of the game. The expectations wait
 * until a volume, the vibration, the clipboard or a playing sound is as the step says. The two
 * settings change the surroundings instead: whether the disk counts as full, and how account
 * linking ends.
 */
#include "app/journey/step.h"
#include "core/account/account_link.h"
#include "core/sound/sound_manager.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "engine/io/full_disk.h"

namespace Korvane {
namespace {

bool DoesVibrate() {
  bool hasVibrated = false;
  // The action is swapped for one that just notes the call, so a real Device::Vibrate shows
  // whether a haptic gets through. It has to be put back before the return, as the lambda refers
  // to a local variable.
  auto usual = std::exchange(Device::TheActions().vibrate, [&](Haptic) { hasVibrated = true; });
  Device::Vibrate(Haptic::Selection);
  Device::TheActions().vibrate = usual;
  return hasVibrated;
}

double DeviceValueOf(const std::string& name) {
  auto& sound = SoundManager::Instance();
  if (name == "music") return sound.GetBgmVolume();
  if (name == "effects") return sound.GetSeVolume();
  if (name == "voices") return sound.GetVoiceVolume();
  if (name == "vibration") return DoesVibrate() ? 1 : 0;
  // Reached by the one name left in the step's form, "frames".
  return Time::FrameRate();
}

Task<> ExpectDevice(Step step) {
  constexpr double tolerance = 0.02;  // a finger doesn't hit a slider's value exactly
  // Expecting 0.5 accepts 0.49 but not 0.53.
  co_await step.WaitFor(
      [step] { return std::abs(DeviceValueOf(step.Word(2)) - step.Number(3)) < tolerance; });
}

void ChooseLinking(const Step& step) {
  // Replaces the linking function itself, so later calls end as chosen, whatever their arguments.
  ChangeAccountLink = [succeeds = step.Word(1) == "succeeds"](LinkingType, bool) {
    return Task<bool>::FromResult(succeeds);
  };
}

Task<> ExpectClipboard(Step step) {
  co_await step.WaitFor([text = step.Word(2)] { return Device::Clipboard() == text; });
}

Task<> ExpectVoice(Step step) {
  co_await step.WaitFor([line = step.Word(2)] { return SoundManager::Instance().IsVoicePlaying(line); });
}

Task<> ExpectTune(Step step) {
  co_await step.WaitFor([piece = step.Word(2)] { return SoundManager::Instance().IsBgmPlaying(piece); });
}

[[maybe_unused]] const bool deviceSteps = AddSteps({
    {"expect device music|effects|voices|vibration|frames NUMBER", &ExpectDevice},
    {"expect voice LINE", &ExpectVoice},
    {"expect tune PIECE", &ExpectTune},
    {"expect clipboard TEXT", &ExpectClipboard},
    {.form = "disk full|free",
     .play = AtOnce([](auto& step) { SetDiskFull(step.Word(1) == "full"); }),
     .isSetting = true},
    {.form = "linking succeeds|fails", .play = AtOnce(&ChooseLinking), .isSetting = true},
});

}  // namespace
}  // namespace Korvane
