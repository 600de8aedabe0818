/*
 * Draws a sprite, or a plain fill without one, into the object's rectangle. Covering comes first
 * and leaves the type aside; otherwise the box may shrink to the sprite's proportions before the
 * type picks the way. Parts of the sprite are given as shares from 0 to 1, beside the places they
 * take in the box.
 */
#include "engine/ui/image.h"

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(Image);

glm::vec2 Image::PreferredSize() const { return sprite ? sprite->NaturalSize() : glm::vec2(0); }

void Image::SetNativeSize() {
  auto* rectangle = Host().Rectangle().Get();
  if (!sprite || !rectangle) return;
  rectangle->anchorMax = rectangle->anchorMin;
  rectangle->SetSize(sprite->NaturalSize());
}

void Image::Draw(Painter& painter) {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle || color.a <= 0) return;
  auto box = rectangle->LocalBox();
  bool hasShape = sprite && sprite->Size.x > 0 && sprite->Size.y > 0;
  if (hasShape && coversPlace) {
    // The largest part of the sprite with the box's proportions: of 200 by 100 in a square box,
    // 100 by 100.
    auto part = Box{{0, 0}, sprite->Size}.Fit(box.Size());
    return painter.DrawPart(*sprite, {part.min / sprite->Size, part.max / sprite->Size}, box, color);
  }
  if (hasShape && preserveAspect) box = box.Fit(sprite->Size);
  if (type == ImageType::Filled)
    DrawFilled(painter, box);
  else if (!sprite)
    painter.Fill(box, color);
  else if (type == ImageType::Tiled)
    DrawTiled(painter, box);
  else
    painter.Draw(*sprite, box, color, type == ImageType::Sliced, borderScale);
}

void Image::DrawTiled(Painter& painter, Box box) const {
  auto tile = sprite->Size * borderScale;
  // The loops step by the tile, so a size of 0 would never end.
  if (tile.x < 1 || tile.y < 1) return;
  for (float y = box.min.y; y < box.max.y; y += tile.y)
    for (float x = box.min.x; x < box.max.x; x += tile.x) {
      // The last tile is cut at the box. Tiles of 40 in a width of 100 leave 20, which shows half
      // the sprite.
      auto end = glm::min({x + tile.x, y + tile.y}, box.max);
      painter.DrawPart(*sprite, {{0, 0}, (end - glm::vec2(x, y)) / tile}, {{x, y}, end}, color);
    }
}

void Image::DrawFilled(Painter& painter, Box box) const {
  float amount = std::clamp(fillAmount, 0.0f, 1.0f);
  if (amount <= 0) return;
  auto shape = sprite.Shared();
  if (!shape) shape = FindBuiltinSprite("White");
  if (fillMethod == FillMethod::Radial360) return DrawPie(painter, *shape, box, amount);
  // In shares of the box: 0.3 from the end gives 0.7 to 1, so 140 to 200 in a box 200 wide.
  Box part{{0, 0}, {1, 1}};
  int axis = fillMethod == FillMethod::Horizontal ? 0 : 1;
  if (fillFromEnd)
    part.min[axis] = 1 - amount;
  else
    part.max[axis] = amount;
  Box filled{box.min + box.Size() * part.min, box.min + box.Size() * part.max};
  if (!shape->HasBorder() && shape->Missing.empty()) return painter.DrawPart(*shape, part, filled, color);
  // The whole shape, cut off where the filling ends.
  auto clip = painter.Clip();
  auto cut = filled;
  // Only the edge where the filling ends cuts; the other sides get 100 units of slack.
  cut.min -= glm::vec2(part.min[axis] > 0 && axis == 0 ? 0 : 100, part.min[axis] > 0 && axis == 1 ? 0 : 100);
  cut.max += glm::vec2(part.max[axis] < 1 && axis == 0 ? 0 : 100, part.max[axis] < 1 && axis == 1 ? 0 : 100);
  painter.SetClip(clip.Within(painter.PixelsOf(cut)));
  painter.Draw(*shape, box, color, true, borderScale);
  painter.SetClip(clip);
}

// Clockwise from the top.
void Image::DrawPie(Painter& painter, const engine::Sprite& shape, Box box, float amount) const {
  RecycledVector<glm::vec2> places{{0.5f, 0.5f}};
  auto edgeAt = [&](float turn) {
    float angle = turn * glm::two_pi<float>() * (fillFromEnd ? -1.0f : 1.0f);
    glm::vec2 direction{std::sin(angle), std::cos(angle)};
    // Dividing by the larger part pushes the point from the circle out to the square: an eighth of
    // a turn lands on the corner (1, 1).
    places.push_back(0.5f + direction * 0.5f / std::max(std::abs(direction.x), std::abs(direction.y)));
  };
  edgeAt(0);
  // Corners lie at odd eighths of a turn. Half a pie has points at 0, 0.125, 0.375 and 0.5;
  // without the corners its edge would cut across.
  for (float corner = 0.125f; corner < amount; corner += 0.25f) edgeAt(corner);
  edgeAt(amount);
  RecycledVector<glm::vec2> corners;
  for (auto place : places) corners.push_back(box.min + place * box.Size());
  painter.DrawFan(shape, corners, places, color);
}

}  // namespace engine
