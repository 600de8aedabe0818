/*
 * Reads lines of names and pictures into recipes and finds the recipe for a name. The first bad
 * line ends the reading with an exception that gives its number, so a sheet is either whole or not
 * there. A search tries the exact names first, then the patterns in the order of their lines.
 */
#include "engine/draw/icon_sheet.h"

#include <fnmatch.h>

#include "engine/core/text.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/text_tags.h"
#include "engine/reflect/value.h"

namespace engine {

IconRecipe IconRecipe::Parse(std::string_view words) {
  IconRecipe recipe;
  auto& pictures = recipe.pictures;
  for (auto& word : Split(words, ' ')) {
    if (word.empty()) continue;
    // Without a "=" the search gives npos, which wraps to 0 when 1 is added, so `value` is then
    // the whole word.
    std::string_view letters = word, value = letters.substr(word.find('=') + 1);
    Color color;
    // The order decides what a word means: one that names a builtin sprite is a picture even if it
    // reads as a colour. A hue or tint goes to the picture last added, so it has to follow its
    // own.
    if (word == "face")
      recipe.isFace = true;
    else if (word.starts_with("landscape=") && Color::Parse(value, color))
      recipe.landscape = color;
    else if (auto hue = Value(value).TryInt(); hue && word.starts_with("hue=") && !pictures.empty())
      pictures.back().hue = static_cast<int>(*hue);
    else if (char32_t letter = TakeLetter(letters); letter > 0x7F)
      pictures.push_back({.emoji = letter});
    else if (auto sign = FindBuiltinSprite(word))
      pictures.push_back({.sign = sign});
    else if (!pictures.empty() && Color::Parse(word, color))
      pictures.back().tint = color;
    else
      throw std::invalid_argument(fmt::format("\"{}\" is no picture, or belongs to none", word));
  }
  return recipe;
}

IconSheet::IconSheet(std::string_view text) {
  int number = 0;
  for (auto& line : Split(text, '\n')) {
    ++number;
    if (Trim(line).empty() || line.starts_with('#')) continue;
    try {
      // Only the first "=" cuts, so "hue=120" stays whole in the right part.
      auto cut = line.find('=');
      if (cut == line.npos) throw std::invalid_argument("no \"NAME = pictures\"");
      std::string name(Trim(line.substr(0, cut)));
      auto recipe = IconRecipe::Parse(Trim(line.substr(cut + 1)));
      if (name.find('*') != name.npos)
        _patterns.emplace_back(name, recipe);
      else if (!_names.emplace(name, recipe).second)
        throw std::invalid_argument(name + " stands twice");
    } catch (const std::logic_error& error) {
      throw std::invalid_argument(fmt::format("line {}: {}", number, error.what()));
    }
  }
}

const IconSheet& IconSheet::Current() {
  static auto& sheet = *new IconSheet([] {
    auto text = LoadAsset<TextAsset>("Icons");
    return text ? text->Bytes : "";
  }());
  return sheet;
}

const IconRecipe* IconSheet::Find(std::string_view name) const {
  if (auto found = _names.find(name); found != _names.end()) return &found->second;
  // fnmatch needs a terminated string, which a view doesn't promise.
  std::string text(name);
  for (auto& [pattern, recipe] : _patterns)
    if (fnmatch(pattern.c_str(), text.c_str(), FNM_PATHNAME) == 0) return &recipe;
  return nullptr;
}

}  // namespace engine
