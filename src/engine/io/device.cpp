/*
 * Connects the game with the device it runs on. It keeps two random texts in files, offers
 * subjects for events of the system, and passes requests such as opening an address or vibrating
 * to the functions in TheActions. If such a function is empty the request has no effect beyond a
 * trace in the log, or the stored text in the clipboard's case.
 */
#include "engine/io/device.h"

#include "engine/io/files.h"

namespace engine {
namespace {

std::string clipboard;
bool hapticsOn = true;

// Four numbers of eight hex digits each make the 32 characters that IsWhole expects. The padding
// matters: 0x2a has to become 0000002a.
std::string RandomId() {
  std::random_device random;
  std::string id;
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", random());
  return id;
}

bool IsWhole(const std::string& id) {
  return id.size() == 32 && id.find_first_not_of("0123456789abcdef") == id.npos;
}

// While the disk is full play goes on, and the next call tries again.
void Keep(const std::string& file, const std::string& id) try {
  // Reading first avoids a write on each call, as KeptId comes through here every time.
  if (Files::Read(file) != id) Files::Write(file, id);
} catch (const FileError&) {
}

// A random text that is the same for as long as one of its two files is whole.
std::string KeptId(const std::string& name) {
  auto file = Files::PersistentFolder() + "/" + name, copy = file + ".copy";
  auto id = Files::Read(file).value_or("");
  // If the copy has nothing either, a damaged text is kept rather than replaced.
  if (!IsWhole(id)) id = Files::Read(copy).value_or(id);
  // Unlike in Keep, a failed write reaches the caller here: an id that was never stored would be a
  // different one next time.
  if (id.empty()) Files::Write(file, id = RandomId());
  Keep(file, id);
  Keep(copy, id);
  return id;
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

// Created on first use, so that static initialisers elsewhere can subscribe in whatever order they
// run. The same goes for the subjects below.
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
// Gives back what SetClipboard stored last, not what other programs have copied.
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
