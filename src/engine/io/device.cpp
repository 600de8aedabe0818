#include "engine/io/device.h"

#include "engine/io/files.h"

namespace engine {
namespace {

std::string clipboard;
bool hapticsOn = true;

std::string RandomId() {
  std::random_device random;
  std::string id;
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", random());
  return id;
}

// A random text that is the same for as long as this file is kept.
std::string KeptId(const std::string& name) {
  auto file = Files::PersistentFolder() + "/" + name;
  auto id = Files::Read(file);
  if (!id || id->empty()) {
    id = RandomId();
    Files::Write(file, *id);
  }
  return *id;
}

// With the caller's own action, or a line in the log.
template <class... Args>
void Do(const std::function<void(Args...)>& action, std::string_view what,
        std::type_identity_t<Args>... args) {
  LogTrace("{}", what);
  if (action) action(args...);
}

}  // namespace

std::string Device::Id() { return KeptId("device_id"); }
std::string Device::Secret() { return KeptId("device_secret"); }

Property<Reachability>& Device::Reachable() {
  static Property<Reachability> reachable(Reachability::Verified);
  return reachable;
}
Subject<bool>& Device::Pauses() {
  static Subject<bool> pauses;
  return pauses;
}
Subject<>& Device::Quits() {
  static Subject<> quits;
  return quits;
}
Subject<>& Device::LowMemory() {
  static Subject<> lowMemory;
  return lowMemory;
}

void Device::SetClipboard(std::string text) {
  clipboard = std::move(text);
  if (auto& action = TheActions().setClipboard) action(clipboard);
}
const std::string& Device::Clipboard() { return clipboard; }

void Device::OpenAddress(const std::string& address) {
  if (!address.starts_with("https://") && !address.starts_with("http://") &&
      !address.starts_with("mailto:")) {
    LogError("not a web or mail address: {}", address);
    return;
  }
  Do(TheActions().openAddress, "open " + address, address);
}

void Device::SetHaptics(bool on) { hapticsOn = on; }
void Device::Vibrate(Haptic preset) {
  if (hapticsOn) Do(TheActions().vibrate, "vibrate " + EnumName(preset), preset);
}
void Device::Vibrate(float amplitude, float frequency, float seconds) {
  if (hapticsOn)
    Do(TheActions().vibrateConstantly, fmt::format("vibrate for {} s", seconds), amplitude, frequency,
       seconds);
}

Device::Actions& Device::TheActions() {
  static Actions actions;
  return actions;
}

}  // namespace engine
