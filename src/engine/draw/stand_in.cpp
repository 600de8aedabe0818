/*
 * Draws something recognisable in a sprite's box. DrawStandIn is the way in: LookOf hands it the
 * look kept for the sprite's path, made by MakeLook on first use from an emoji name, the icon
 * sheet or, failing both, words in the path and name. The look's motif then picks how to draw.
 * Looks stay for the whole run and also carry what drawing leaves behind: a number's layout and
 * the size last logged.
 */
#include "engine/draw/stand_in.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/emoji.h"
#include "engine/draw/icon_sheet.h"
#include "engine/draw/text_layout.h"
#include "engine/figures/figure_body.h"

namespace engine {
namespace {

enum class Motif { Pictures, Figure, Number, Ground, Landscape };

struct Look {
  Motif motif = Motif::Pictures;
  std::vector<IconRecipe::Picture> pictures;
  Color color;
  const FigureLook* figure = nullptr;
  std::string number;
  float numberSize = 0;
  TextLayout layout;  // of the size last drawn
  float toldSize = 0;
};

bool HasAny(std::string_view text, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](auto word) { return text.find(word) != text.npos; });
}

Look FigureOf(const Sprite& sprite) {
  auto& figure = FigureLook::Of(sprite.Path());
  return {
      .motif = Motif::Figure, .color = Lerp(figure.Accent, {0.3f, 0.32f, 0.44f}, 0.55f), .figure = &figure};
}

// A landscape replaces the whole look, figure included, so it wins over a face. Pictures are added
// last to survive that.
Look FollowRecipe(const Sprite& sprite, const IconRecipe& recipe) {
  Look look = recipe.isFace ? FigureOf(sprite) : Look();
  if (recipe.landscape) look = {.motif = Motif::Landscape, .color = *recipe.landscape};
  look.pictures = recipe.pictures;
  return look;
}

Look GuessFromPath(const Sprite& sprite) {
  auto path = ToLower(sprite.Path()), name = ToLower(sprite.Missing);
  auto chance = NumberOfName(name);
  float hue = static_cast<float>(chance % 24) / 24;
  if (auto digit = name.find_first_of("0123456789"); digit != name.npos && HasAny(name, {"innum", "_num"}))
    return {.motif = Motif::Number, .number = std::to_string(std::atoi(name.c_str() + digit))};
  if (HasAny(path, {"iconmonster", "monster/"})) return FigureOf(sprite);
  if (!HasAny(path, {"skill"}) && HasAny(path, {"portrait", "iconequipped", "avatar", "iconpiece",
                                                "characterimage", "profileimage", "hero"}))
    return FigureOf(sprite);
  if (HasAny(path, {"/tile/", "_tile", "tile_", "ground"})) {
    bool isWater = HasAny(name, {"water", "river"});
    return {.motif = Motif::Ground,
            .color = isWater ? Color{0.36f, 0.62f, 0.82f} : ColorOfHue(0.25f + hue * 0.1f, 0.3f, 0.66f)};
  }
  if (HasAny(name, {"background", "bg", "banner", "world", "loading", "contents"}))
    return {.motif = Motif::Landscape, .color = ColorOfHue(hue, 0.42f, 0.60f)};
  // The remainder by 24 chose the hue and the quotient chooses the sign, so the two vary apart: a
  // chance of 100 gives hue 4/24 and 100 / 24 % 8 = 4, the Sun.
  constexpr std::string_view signs[] = {"Flame", "Drop", "Bolt", "Leaf", "Sun", "Moon", "Spiral", "Star"};
  return {.pictures = {{.sign = FindBuiltinSprite(signs[chance / 24 % std::size(signs)]),
                        .tint = ColorOfHue(hue, 0.5f, 1)}}};
}

// An emoji name is itself the recipe. In the sheet, a line for the path goes before one for the
// name.
Look MakeLook(const Sprite& sprite) {
  if (IsEmojiName(sprite.Missing)) return FollowRecipe(sprite, IconRecipe::Parse(sprite.Missing));
  auto& sheet = IconSheet::Current();
  auto* recipe = sheet.Find(sprite.Path());
  if (!recipe) recipe = sheet.Find(sprite.Missing);
  return recipe ? FollowRecipe(sprite, *recipe) : GuessFromPath(sprite);
}

// Inserting into an unordered_map leaves references to its elements valid, so a caller can hold
// and change its look while others are added.
Look& LookOf(const Sprite& sprite) {
  static auto& looks = *new std::unordered_map<std::string, Look>();
  auto [found, isNew] = looks.try_emplace(sprite.Path());
  if (isNew) found->second = MakeLook(sprite);
  return found->second;
}

void DrawNumber(Painter& painter, Look& look, Box box, float size, float alpha) {
  if (size != look.numberSize) {
    look.numberSize = size;
    look.layout.Build(look.number,
                      {.bold = true,
                       .size = size,
                       .align = TextAlign::Center,
                       .verticalAlign = TextVerticalAlign::Middle,
                       .wrap = false,
                       .tags = false},
                      box.Size());
  }
  // Letters are placed from the box's upper left corner with y upwards, hence min.x with max.y.
  painter.DrawText(
      look.layout, {box.min.x, box.max.y},
      {.color = {1, 1, 1, alpha}, .outline = size * 0.08f, .outlineColor = {0.1f, 0.1f, 0.18f, 0.6f}});
}

// A sign goes before an emoji. The emoji is asked for by the pixels it will cover; if none is
// found, nothing is drawn.
void DrawPicture(Painter& painter, const IconRecipe::Picture& picture, glm::vec2 middle, float side,
                 Color color) {
  auto* sprite = picture.sign ? picture.sign.get()
                              : FindEmoji(picture.emoji, side * painter.PixelsOfUnit(), picture.hue);
  if (sprite) painter.Draw(*sprite, {middle - side / 2, middle + side / 2}, picture.tint * color);
}

// At the upper right of a square: counts and levels are written below.
void DrawBadge(Painter& painter, const IconRecipe::Picture& badge, glm::vec2 middle, float side,
               Color color) {
  // The badge spans 0.27 - 0.23 = 0.04 to 0.27 + 0.23 = 0.5 of the side from the middle, so it
  // ends right at the square's corner.
  DrawPicture(painter, badge, middle + side * 0.27f, side * 0.46f, color);
}

// Head and shoulders of a person, the whole of a creature.
void DrawFigure(Painter& painter, const Look& look, Box box, Color color) {
  bool isPerson = look.figure->Kind == FigureKind::Person;
  auto size = box.Size();
  // The box's smaller side spans 1.22 units of a person about height 1.19, so 0.58 to 1.80, and 2
  // units of a creature about 0.82, so -0.18 to 1.82.
  float scale = std::min(size.x, size.y) / (isPerson ? 1.22f : 2.0f), middle = isPerson ? 1.19f : 0.82f;
  auto clip = painter.Clip();
  // Cuts off what lies beyond the box, such as a person's lower body, and stays within the clip
  // set before.
  painter.SetClip(clip.Within(painter.PixelsOf(box)));
  Painter::PlaceKeeper keeper(painter);
  // The steps reach the figure in reverse: it is turned by 162 degrees, tipped by 10, lowered
  // until the chosen height is at the origin, scaled, then moved to the box's middle.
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
  static auto& fade = *new Shared<Sprite>(FindBuiltinSprite("Gradient"));
  static auto& disc = *new Shared<Sprite>(FindBuiltinSprite("Circle"));
  auto clip = painter.Clip();
  painter.SetClip(clip.Within(painter.PixelsOf(box)));
  auto size = box.Size();
  auto at = [&](float x, float y) { return box.min + size * glm::vec2(x, y); };
  painter.Fill(box, Lerp(look.color, {0.45f, 0.66f, 0.92f}, 0.6f) * color);
  painter.Draw(*fade, box, Color{1, 0.93f, 0.80f, 0.7f} * color);
  auto sun = glm::vec2(std::min(size.x, size.y) * 0.09f);
  painter.Draw(*disc, {at(0.72f, 0.74f) - sun, at(0.72f, 0.74f) + sun}, Color{1, 0.97f, 0.82f} * color);
  float distance = 0;
  // x and y give a hill's top and z half its width, as shares of the box. Its disc is 0.84 of the
  // box high, so the clip has to cut its lower part. The haze in its colour falls from 50% to 25%
  // to none as hills come nearer.
  for (glm::vec3 hill :
       {glm::vec3(0.2f, 0.38f, 0.6f), glm::vec3(0.85f, 0.3f, 0.7f), glm::vec3(0.4f, 0.16f, 0.9f)}) {
    auto half = size * glm::vec2(hill.z, 0.42f);
    auto middle = at(hill.x, hill.y) - glm::vec2(0, half.y);
    painter.Draw(*disc, {middle - half, middle + half},
                 Lerp(Lerp(look.color, {0.55f, 0.72f, 0.80f}, 0.5f), look.color, distance) * color);
    distance += 0.5f;
  }
  // The first picture stands large in the middle, the others to its right and left.
  constexpr glm::vec3 places[] = {{0.5f, 0.44f, 0.56f}, {0.8f, 0.3f, 0.34f}, {0.2f, 0.32f, 0.38f}};
  // Counts down so that the first picture is painted last, over its neighbours. More than three
  // are left out.
  for (size_t i = std::min(look.pictures.size(), std::size(places)); i-- > 0;) {
    float side = std::min(size.x * 0.8f, size.y) * places[i].z;
    DrawPicture(painter, look.pictures[i], at(places[i].x, places[i].y), side, color);
  }
  painter.SetClip(clip);
}

}  // namespace

void DrawStandIn(Painter& painter, const Sprite& sprite, Box box, Color color) {
  auto& look = LookOf(sprite);
  auto size = box.Size();
  float smaller = std::min(size.x, size.y);
  if (smaller <= 0) return;
  // Logs again once it is drawn over a quarter larger than at the last log: after 100, 120 stays
  // silent and 126 is logged.
  if (smaller > look.toldSize * 1.25f && !IsEmojiName(sprite.Missing)) {
    look.toldSize = smaller;
    auto pixels = size * painter.PixelsOfUnit();
    LogTrace("stands in: {} {:.0f}x{:.0f}", sprite.Path(), pixels.x, pixels.y);
  }
  switch (look.motif) {
    case Motif::Landscape:
      return DrawLandscape(painter, look, box, color);
    case Motif::Ground:
      return painter.Fill(box, look.color * color);
    case Motif::Number:
      return DrawNumber(painter, look, box, smaller * 0.9f, color.a);
    case Motif::Figure: {
      static auto& tile = *new Shared<Sprite>(FindBuiltinSprite("Tile"));
      float bevel = std::clamp(smaller / 150, 0.02f, 1.2f);
      painter.Draw(*tile, box, look.color * color, true, bevel);
      DrawFigure(painter, look, {box.min + 5 * bevel, box.max - 5 * bevel}, color);
      if (!look.pictures.empty()) DrawBadge(painter, look.pictures[0], box.Center(), smaller, color);
      return;
    }
    case Motif::Pictures:
      // A lone picture fills 94% of the square. With more, the first shrinks to 86% and moves to
      // the lower left, the second becomes its badge, and the rest aren't shown.
      if (look.pictures.size() == 1)
        DrawPicture(painter, look.pictures[0], box.Center(), smaller * 0.94f, color);
      if (look.pictures.size() > 1) {
        DrawPicture(painter, look.pictures[0], box.Center() - smaller * 0.05f, smaller * 0.86f, color);
        DrawBadge(painter, look.pictures[1], box.Center(), smaller, color);
      }
  }
}

}  // namespace engine
