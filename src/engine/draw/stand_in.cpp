#include "engine/draw/stand_in.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/text.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/text_layout.h"
#include "engine/figures/figure_body.h"

namespace engine {
namespace {

struct Known {
  std::string_view word, sign;
  Color color;
};

constexpr Color gold{1, 0.80f, 0.30f}, silver{0.86f, 0.90f, 1}, red{1, 0.45f, 0.42f}, orange{1, 0.62f, 0.30f},
    blue{0.48f, 0.74f, 1}, green{0.55f, 0.90f, 0.52f}, violet{0.78f, 0.62f, 1}, pale{0.97f, 0.95f, 0.88f},
    wood{0.86f, 0.62f, 0.42f}, yellow{1, 0.90f, 0.42f};

// The first word that the name has counts.
constexpr Known known[] = {
    {"criticaldamage", "Burst", orange},
    {"critical", "Target", red},
    {"attackspeed", "Skip", yellow},
    {"movespeed", "Boot", green},
    {"attack", "Fight", silver},
    {"evasion", "Wing", pale},
    {"element", "Sun", orange},
    {"boss", "Skull", red},
    {"battlepower", "Fight", gold},
    {"coin", "Coin", gold},
    {"gold", "Coin", gold},
    {"moonstone", "Gem", blue},
    {"gem", "Gem", blue},
    {"onyx", "Gem", violet},
    {"stamina", "Bolt", yellow},
    {"energy", "Bolt", yellow},
    {"karma", "Spiral", violet},
    {"ticket", "Ticket", orange},
    {"elixir", "Potion", violet},
    {"potion", "Potion", red},
    {"gacha", "Star", gold},
    {"summon", "Star", violet},
    {"dice", "Dice", pale},
    {"pendant", "Necklace", gold},
    {"piece", "Puzzle", blue},
    {"shard", "Shard", violet},
    {"material", "Shard", green},
    {"scroll", "Scroll", pale},
    {"package", "Gift", red},
    {"gift", "Gift", red},
    {"chest", "Chest", wood},
    {"box", "Chest", wood},
    {"key", "Key", gold},
    {"crown", "Crown", gold},
    {"rank", "Trophy", gold},
    {"trophy", "Trophy", gold},
    {"medal", "Medal", gold},
    {"exp", "Up", green},
    {"membership", "Crown", gold},
    {"pass", "Ticket", gold},
    {"sword", "Sword", silver},
    {"staff", "Staff", violet},
    {"book", "Book", blue},
    {"gun", "Gun", silver},
    {"blunt", "Hammer", silver},
    {"hammer", "Hammer", silver},
    {"bow", "Bow", wood},
    {"shield", "Shield", blue},
    {"armor", "Armor", blue},
    {"hat", "Hat", violet},
    {"necklace", "Necklace", gold},
    {"ring", "Jewel", gold},
    {"boot", "Boot", wood},
    {"weapon", "Sword", silver},
    {"pet", "Paw", wood},
    {"food", "Food", wood},
    {"heal", "Heart", green},
    {"heart", "Heart", red},
    {"hp", "Heart", red},
    {"def", "Shield", blue},
    {"fire", "Flame", orange},
    {"burn", "Flame", orange},
    {"water", "Drop", blue},
    {"ice", "Drop", pale},
    {"freeze", "Drop", pale},
    {"lightning", "Bolt", yellow},
    {"thunder", "Bolt", yellow},
    {"poison", "Skull", green},
    {"dead", "Skull", pale},
    {"wind", "Leaf", green},
    {"neutral", "Circle", pale},
    {"dark", "Moon", violet},
    {"light", "Sun", yellow},
    {"speed", "Wing", pale},
    {"stun", "Spiral", yellow},
    {"slash", "Slash", silver},
    {"arrow", "Arrow", pale},
    {"star", "Star", gold},
    {"grade", "Star", gold},
    {"lock", "Lock", pale},
    {"mail", "Mail", pale},
    {"check", "Check", green},
    {"setting", "Gear", silver},
    {"option", "Gear", silver},
    {"question", "Question", pale},
    {"random", "Question", gold},
    {"notice", "Info", pale},
    {"help", "Info", pale},
    {"event", "Calendar", orange},
    {"attendance", "Calendar", green},
    {"mission", "Scroll", gold},
    {"quest", "Scroll", gold},
    {"shop", "Cart", gold},
    {"storehouse", "Chest", wood},
    {"inven", "Bag", wood},
    {"story", "Book", pale},
    {"map", "Map", pale},
    {"room", "Flag", red},
    {"relic", "Crown", violet},
    {"time", "Clock", pale},
    {"home", "Home", pale},
    {"lobby", "Home", pale},
    {"friend", "Person", pale},
    {"user", "Person", pale},
    {"hand", "Hand", pale},
    {"sound", "Sound", pale},
    {"skip", "Skip", pale},
    {"close", "Cross", pale},
    {"search", "Search", pale},
    {"hit", "Burst", orange},
    {"damage", "Burst", red},
    {"buff", "Up", green},
};
constexpr std::string_view powers[] = {"Flame",  "Drop",   "Bolt",  "Leaf",  "Sun",  "Moon",
                                       "Spiral", "Burst",  "Slash", "Fight", "Wing", "Skull",
                                       "Shield", "Target", "Sword", "Star"};

enum class Motif { Initials, Sign, Face, Creature, Number, Ground, Landscape };

struct Look {
  Motif motif = Motif::Initials;
  std::shared_ptr<Sprite> sign;
  Color signColor, tile;
  const FigureLook* figure = nullptr;
  std::string text;
  float textSize = 0;
  TextLayout layout;  // of the size last drawn
};

bool HasAny(std::string_view text, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](auto word) { return text.find(word) != text.npos; });
}

// "Icon_Skill_Luna_02" → "SL" and "2".
std::pair<std::string, std::string> InitialsOf(std::string_view name) {
  std::string initials, number;
  char previous = '_';
  for (auto prefix : {"Icon_", "Ico_", "ImgTxt_", "Img_", "Image_", "UI_"})
    if (name.starts_with(prefix)) name.remove_prefix(std::string_view(prefix).size());
  for (char letter : name) {
    bool starts = previous == '_' || (letter >= 'A' && letter <= 'Z' && previous >= 'a');
    if (letter >= '0' && letter <= '9')
      number += letter;
    else if (starts && letter != '_' && initials.size() < 3)
      initials += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    previous = letter;
  }
  number.erase(0, std::min(number.find_first_not_of('0'), number.size()));
  if (number.size() > 3) number.erase(0, number.size() - 3);
  return {initials, number};
}

// Whether a word of the name begins with it: "MoveSpeed" has "speed", "Whatever" has no "hat".
bool HasWord(std::string_view name, std::string_view lowerWord) {
  auto lower = ToLower(std::string(name));
  for (auto at = lower.find(lowerWord); at != lower.npos; at = lower.find(lowerWord, at + 1))
    if (at == 0 || name[at] != lower[at] || !std::isalpha(static_cast<unsigned char>(name[at - 1])))
      return true;
  return false;
}

void ChooseSign(Look& look, std::string_view name, const std::string& path, uint32_t chance) {
  for (auto& each : known)
    if (!look.sign && HasWord(name, each.word)) {
      look.sign = FindBuiltinSprite(each.sign);
      look.signColor = each.color;
    }
  if (!look.sign && HasAny(path, {"skill", "buff", "ability", "relic"})) {
    look.sign = FindBuiltinSprite(powers[chance % std::size(powers)]);
    look.signColor = ColorOfHue(static_cast<float>(chance / 16 % 12) / 12, 0.4f, 1);
  }
  if (look.sign) look.motif = Motif::Sign;
}

Look MakeLook(const Sprite& sprite) {
  Look look;
  auto path = ToLower(sprite.Path()), name = ToLower(sprite.Missing);
  auto chance = NumberOfName(name);
  auto [initials, number] = InitialsOf(sprite.Missing);
  float hue = static_cast<float>(chance % 24) / 24;
  look.tile = ColorOfHue(hue, 0.42f, 0.60f);
  if (HasAny(name, {"innum", "_num"}) && sprite.Missing.find_first_of("0123456789") != std::string::npos) {
    look.motif = Motif::Number;
    look.text = number.empty() ? "0" : number;
  } else if (HasAny(path, {"iconmonster", "monster/"})) {
    look.motif = Motif::Creature;
  } else if (!HasAny(path, {"icon_random", "skill"}) &&
             HasAny(path, {"portrait", "iconequipped", "avatar", "iconpiece", "characterimage",
                           "profileimage", "hero"})) {
    look.motif = Motif::Face;
  } else if (HasAny(path, {"/tile/", "_tile", "tile_", "ground"})) {
    look.motif = Motif::Ground;
    look.tile = HasAny(name, {"water", "river"}) ? Color{0.36f, 0.62f, 0.82f}
                                                 : ColorOfHue(0.25f + hue * 0.1f, 0.3f, 0.66f);
  } else if (HasAny(name, {"background", "bg", "banner", "world", "loading", "contents"})) {
    look.motif = Motif::Landscape;
  } else {
    ChooseSign(look, sprite.Missing, path, chance);
    if (look.sign) look.tile = ColorOfHue(hue, 0.34f, 0.42f);
    look.text = look.sign ? number : initials + number;
  }
  if (look.motif == Motif::Face || look.motif == Motif::Creature) {
    look.figure = &FigureLook::Of(sprite.Path());
    look.tile = Lerp(look.figure->Accent, {0.3f, 0.32f, 0.44f}, 0.55f);
  }
  return look;
}

Look& LookOf(const Sprite& sprite) {
  static auto& looks = *new std::unordered_map<std::string, Look>();
  auto [found, isNew] = looks.try_emplace(sprite.Path());
  if (isNew) found->second = MakeLook(sprite);
  return found->second;
}

void DrawWords(Painter& painter, Look& look, Box box, float size, TextAlign align, TextVerticalAlign vertical,
               float alpha) {
  if (look.text.empty()) return;
  if (size != look.textSize) {
    look.textSize = size;
    look.layout.Build(
        look.text,
        {.bold = true, .size = size, .align = align, .verticalAlign = vertical, .wrap = false, .tags = false},
        box.Size());
  }
  painter.DrawText(
      look.layout, {box.min.x, box.max.y},
      {.color = {1, 1, 1, alpha}, .outline = size * 0.08f, .outlineColor = {0.1f, 0.1f, 0.18f, 0.6f}});
}

// Head and shoulders of a person, the whole of a creature.
void DrawFigure(Painter& painter, const Look& look, Box box, Color color) {
  bool isPerson = look.figure->Kind == FigureKind::Person;
  auto size = box.Size();
  float scale = std::min(size.x, size.y) / (isPerson ? 1.22f : 2.0f), middle = isPerson ? 1.19f : 0.82f;
  auto clip = painter.Clip();
  painter.SetClip(clip.Within(painter.PixelsOf(box)));
  Painter::PlaceKeeper keeper(painter);
  auto place = glm::translate(glm::mat4(1), {box.Center(), 0});
  place = glm::scale(place, glm::vec3(scale));
  place = glm::translate(place, {0, -middle, 0});
  place = glm::rotate(place, glm::radians(-10.0f), {1, 0, 0});
  painter.Move(glm::rotate(place, glm::radians(162.0f), {0, 1, 0}));
  static auto& solids = *new Solids();
  solids.Clear();
  AddFigure(solids, *look.figure, {});
  solids.Draw(painter, {.tint = color, .rimWidth = 0.022f});
  painter.SetClip(clip);
}

void DrawLandscape(Painter& painter, const Look& look, Box box, Color color) {
  static auto& fade = *new std::shared_ptr<Sprite>(FindBuiltinSprite("Gradient"));
  static auto& disc = *new std::shared_ptr<Sprite>(FindBuiltinSprite("Circle"));
  auto clip = painter.Clip();
  painter.SetClip(clip.Within(painter.PixelsOf(box)));
  auto size = box.Size();
  auto at = [&](float x, float y) { return box.min + size * glm::vec2(x, y); };
  painter.Fill(box, Lerp(look.tile, {0.45f, 0.66f, 0.92f}, 0.6f) * color);
  painter.Draw(*fade, box, Color{1, 0.93f, 0.80f, 0.7f} * color);
  auto sun = glm::vec2(std::min(size.x, size.y) * 0.09f);
  painter.Draw(*disc, {at(0.72f, 0.74f) - sun, at(0.72f, 0.74f) + sun}, Color{1, 0.97f, 0.82f} * color);
  float distance = 0;
  for (glm::vec3 hill :
       {glm::vec3(0.2f, 0.38f, 0.6f), glm::vec3(0.85f, 0.3f, 0.7f), glm::vec3(0.4f, 0.16f, 0.9f)}) {
    auto half = size * glm::vec2(hill.z, 0.42f);
    auto middle = at(hill.x, hill.y) - glm::vec2(0, half.y);
    painter.Draw(*disc, {middle - half, middle + half},
                 Lerp(Lerp(look.tile, {0.55f, 0.72f, 0.80f}, 0.5f), look.tile, distance) * color);
    distance += 0.5f;
  }
  painter.SetClip(clip);
}

}  // namespace

void DrawStandIn(Painter& painter, const Sprite& sprite, Box box, Color color) {
  auto& look = LookOf(sprite);
  auto size = box.Size();
  float smaller = std::min(size.x, size.y);
  if (smaller <= 0) return;
  if (look.motif == Motif::Landscape) return DrawLandscape(painter, look, box, color);
  if (look.motif == Motif::Ground) return painter.Fill(box, look.tile * color);
  if (look.motif == Motif::Number)
    return DrawWords(painter, look, box, smaller * 0.9f, TextAlign::Center, TextVerticalAlign::Middle,
                     color.a);

  static auto& tile = *new std::shared_ptr<Sprite>(FindBuiltinSprite("Tile"));
  float bevel = std::clamp(smaller / 150, 0.02f, 1.2f);
  painter.Draw(*tile, box, look.tile * color, true, bevel);
  if (look.figure) {
    auto edge = glm::vec2(5 * bevel);
    return DrawFigure(painter, look, {box.min + edge, box.max - edge}, color);
  }
  if (look.sign) {
    auto half = glm::vec2(smaller * 0.37f);
    painter.Draw(*look.sign, {box.Center() - half, box.Center() + half}, look.signColor * color);
    auto edge = glm::vec2(smaller * 0.08f, smaller * 0.03f);
    return DrawWords(painter, look, {box.min + edge, box.max - edge}, smaller * 0.24f, TextAlign::Right,
                     TextVerticalAlign::Bottom, color.a);
  }
  float letters = std::min(
      {smaller * 0.5f, size.x * 1.2f / static_cast<float>(std::max<size_t>(1, look.text.size())), 160.0f});
  DrawWords(painter, look, box, letters, TextAlign::Center, TextVerticalAlign::Middle, 0.95f * color.a);
}

}  // namespace engine
