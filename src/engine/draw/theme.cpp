/*
 * Loads the theme from the text asset "Theme" when it is first asked for, and again once the
 * shipped folder has changed. It also lets colours be looked up by name, through the hook set in
 * Color::parseName.
 */
#include "engine/draw/theme.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

void Read(std::string_view text, Theme& theme) {
  UnknownWords mistakes([](auto& word) { LogError("Theme: {}", word); });
  auto file = ParseJson(text);
  // The styles may name the colours.
  ReadValue(file["colors"], TypeOf<Theme::ColorMap>(), &theme.Colors);
  ReadValue(file, TypeOf<Theme>(), &theme);
}

bool FindColor(std::string_view name, Color& color) {
  auto& colors = Theme::Current().Colors;
  auto found = colors.find(name);
  if (found != colors.end()) color = found->second;
  return found != colors.end();
}
[[maybe_unused]] const bool named = (Color::parseName = &FindColor) != nullptr;

}  // namespace

const Theme& Theme::Current() {
  static auto& theme = *new Theme();
  static auto& folder = *new std::string("none yet");
  if (folder == Files::ShippedFolder()) return theme;
  // Set before reading, because a colour's name in the file can lead through FindColor back here,
  // and must then find the theme being filled instead of loading it again.
  folder = Files::ShippedFolder();
  theme = Theme();
  if (auto file = LoadAsset<TextAsset>("Theme")) {
    try {
      Read(file->Bytes, theme);
    } catch (const std::exception& error) {
      LogError("Theme: {}", error.what());
    }
  }
  return theme;
}

}  // namespace engine
