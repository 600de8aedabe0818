/*
 * Gives a character name a look, either from a sheet or made up from a hash of the name, so that
 * no look has to be drawn or listed beforehand. FigureLook::Of searches its cache by the full
 * path, then cuts the path down to the character's own name, tries the sheet with that and
 * otherwise makes a look up. The sheet is read once, at the first call, and stays in memory with
 * the cache until the program ends.
 */
#include "engine/figures/figure_look.h"

#include "engine/assets/asset.h"
#include "engine/core/text.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

using Looks = std::map<std::string, FigureLook, std::less<>>;

// Names of a picture and of a model differ in what stands around the character's own.
std::string OwnName(std::string_view path) {
  auto name = path.substr(path.rfind('/') + 1);
  // Each prefix is tried once, in this order and in this case: "Icon_Pc_Luna" loses both and
  // becomes "luna", but "Pc_Icon_Luna" keeps its "Icon_".
  for (std::string_view prefix : {"Icon_", "Ico_", "Img_", "Portrait_", "SD_", "Pc_", "PC_", "Hero_",
                                  "Illust_", "Spine_", "Piece_", "Mon_"})
    if (name.starts_with(prefix)) name.remove_prefix(prefix.size());
  name = name.substr(0, name.find("_SD_"));  // and a number: another picture of the same
  return ToLower(std::string(name));
}

// What the path says of the character's kind, as a word to make its look up from.
std::string KindIn(std::string_view path) {
  auto lower = ToLower(std::string(path));
  auto has = [&](std::string_view word) { return lower.find(word) != lower.npos; };
  // Monster wins over pet. MakeUp searches for these words: "mon_" makes a monster there, and
  // "pet_" hits "pet" in the table of kinds.
  return has("monster") || has("mon_") ? "mon_" : has("/pet/") ? "pet_" : "";
}

// Keys go through OwnName just as the names asked for do, or the two would not meet. Without the
// asset the map is empty and looks are made up.
Looks OwnSheet() {
  Looks looks;
  if (auto sheet = LoadAsset<TextAsset>("FigureLooks"))
    for (auto& [name, look] :
         FigureLook::ReadSheet(sheet->Bytes, [](auto& mistake) { LogError("FigureLooks: {}", mistake); }))
      looks[OwnName(name)] = look;
  return looks;
}

struct Word {
  std::string_view word;
  FigureKind kind;
};
// The last match wins, so order matters: "pet_slime" is first a Slime, then a Beast by "pet".
constexpr Word kinds[] = {
    {"slime", FigureKind::Slime},     {"jelly", FigureKind::Slime},     {"ghost", FigureKind::Ghost},
    {"spirit", FigureKind::Ghost},    {"wraith", FigureKind::Ghost},    {"soul", FigureKind::Ghost},
    {"golem", FigureKind::Golem},     {"giant", FigureKind::Golem},     {"ogre", FigureKind::Golem},
    {"robot", FigureKind::Golem},     {"bat", FigureKind::Bat},         {"bird", FigureKind::Bat},
    {"fly", FigureKind::Bat},         {"dragon", FigureKind::Bat},      {"mushroom", FigureKind::Mushroom},
    {"plant", FigureKind::Mushroom},  {"flower", FigureKind::Mushroom}, {"tree", FigureKind::Mushroom},
    {"eye", FigureKind::Eye},         {"spider", FigureKind::Eye},      {"wolf", FigureKind::Beast},
    {"dog", FigureKind::Beast},       {"cat", FigureKind::Beast},       {"bear", FigureKind::Beast},
    {"boar", FigureKind::Beast},      {"rat", FigureKind::Beast},       {"pet", FigureKind::Beast},
    {"pomeranian", FigureKind::Beast}};

constexpr std::string_view skins[] = {"#FFE0C4", "#FFD3B0", "#F2BE96", "#D89A6E", "#A8704C"};
constexpr std::string_view hairs[] = {"#3B2F3F", "#5A3A28", "#8C5A34", "#C98A3C", "#F2CE6B", "#F4F0EA",
                                      "#D8553C", "#F08FB0", "#7C5BC0", "#4C7FD0", "#49B0A0", "#9AA4B8"};

Color Read(std::string_view text) {
  Color color;
  Color::Parse(text, color);
  return color;
}

FigureLook MakeUp(const std::string& name) {
  auto number = NumberOfName(name);
  auto pick = [&](auto& list) {
    // Wraps at 32 bits. The upper half is used because the low bits of such a sequence repeat
    // quickly. Each pick moves the sequence on, so adding or moving one changes the later picks
    // for existing names.
    number = number * 1664525 + 1013904223;
    return list[(number >> 16) % std::size(list)];
  };
  constexpr int twelve[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
  constexpr bool either[] = {false, true};

  FigureLook look;
  bool isMonster =
      name.find("mon") != name.npos || name.find("enemy") != name.npos || name.find("boss") != name.npos;
  if (isMonster) look.Kind = static_cast<FigureKind>(1 + pick(twelve));  // never a person
  for (auto& [word, kind] : kinds)
    if (name.find(word) != name.npos) look.Kind = kind;
  float hue = static_cast<float>(pick(twelve)) / 12;
  look.Outfit = ColorOfHue(hue, 0.55f, 0.84f);
  look.Accent = ColorOfHue(hue + (pick(either) ? 0.42f : 0.12f), 0.45f, 0.98f);
  look.Skin = Read(pick(skins));
  look.Hair = Read(pick(hairs));
  // Gives 0 to 4, Short to Bun; the later styles come only from the sheet.
  look.HairStyle = static_cast<HairStyle>(pick(twelve) % 5);
  look.Eyes = ColorOfHue(static_cast<float>(pick(twelve)) / 12, 0.5f, 0.34f);
  look.Skirt = pick(either);
  look.Fierce = isMonster;
  if (isMonster) look.Eyes = {1, 0.9f, 0.3f};
  if (isMonster && pick(either)) look.Head = Headwear::Horns;
  // Creatures get a paler shade of their outfit's hue instead of a human skin.
  if (look.Kind != FigureKind::Person) look.Skin = ColorOfHue(hue, 0.42f, 0.92f);
  return look;
}

}  // namespace

// FNV-1a, then shifts that bring high bits down to the low ones. Any change here gives made-up
// characters new looks.
uint32_t NumberOfName(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (unsigned char letter : name) hash = (hash ^ letter) * 16777619u;
  hash ^= hash >> 15;
  hash *= 2246822519u;
  return hash ^ (hash >> 13);
}

Color ColorOfHue(float hue, float strength, float light) {
  // One channel, a clamped wave along the hue. At hue 0, strength 0.55 and light 0.84, red is 0.84
  // and the others 0.84 * 0.45 = 0.378. Hues above 1 wrap, but negative ones don't, as fmod keeps
  // the sign.
  auto part = [&](float shift) {
    float wave = std::abs(std::fmod(hue + shift, 1.0f) * 6 - 3) - 1;
    return light * (1 - strength + strength * std::clamp(wave, 0.0f, 1.0f));
  };
  return {part(0), part(2 / 3.0f), part(1 / 3.0f)};
}

std::map<std::string, FigureLook> FigureLook::ReadSheet(
    std::string_view json, const std::function<void(const std::string&)>& complain) {
  std::map<std::string, FigureLook> looks;
  std::string owner;
  auto tell = [&](const std::string& mistake) { complain(owner + ": " + mistake); };
  UnknownWords words(tell);
  try {
    for (auto& [name, entry] : ParseJson(json).AsMembers()) {
      owner = name;
      // A bad entry costs only itself; the outer catch takes what fails for the sheet as a whole,
      // where there is no owner to name.
      try {
        looks.emplace(name, FromValue<FigureLook>(entry));
      } catch (const FormatError& error) {
        tell(error.what());
      }
    }
  } catch (const FormatError& error) {
    complain(error.what());
  }
  return looks;
}

const FigureLook& FigureLook::Of(std::string_view name) {
  static const auto& sheet = *new Looks(OwnSheet());
  // Map nodes don't move, so references handed out earlier stay valid as more names are added.
  static auto& asked = *new Looks();
  if (auto known = asked.find(name); known != asked.end()) return known->second;
  auto own = OwnName(name);
  auto listed = sheet.find(own);
  return asked[std::string(name)] = listed != sheet.end() ? listed->second : MakeUp(KindIn(name) + own);
}

}  // namespace engine
