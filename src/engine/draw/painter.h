#pragma once

#include <glm/mat4x4.hpp>

#include "engine/draw/font.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite_effects.h"
#include "engine/ui/rectangle.h"

namespace engine {

class TextLayout;
struct LetterLook;

// Draws in an object's own coordinates, y upwards, and gathers what can be drawn at once.
class Painter {
  struct Flat {  // a local point to pixels
    glm::vec2 origin{0}, x{1, 0}, y{0, 1};
    glm::vec2 operator()(glm::vec2 p) const { return origin + x * p.x + y * p.y; }
  };

 public:
  // Onto a texture, or the window's whole area. `view` brings world points to its pixels, y downwards.
  Painter(Texture* target, glm::vec2 size, const glm::mat4& view, Renderer* renderer = &Renderer::Current());
  // Without edges, for pictures that are kept.
  Painter(Renderer& recorder, const glm::mat4& view);
  ~Painter();
  Painter(const Painter&) = delete;
  // The view of places on a screen of that size, which count from its lower left.
  static glm::mat4 ScreenView(glm::vec2 size);

  // ── For those who draw ──
  void Fill(Box box, Color color);
  // Stretched over the box; in nine parts if `sliced`.
  void Draw(const Sprite& sprite, Box box, Color color, bool sliced = false, float borderScale = 1);
  // Only a part of the sprite, by fractions from its lower left, stretched over the box.
  void DrawPart(const Sprite& sprite, Box part, Box box, Color color);
  void DrawTexture(const Texture& texture, Box part, Box box, Color color);
  // A flat shape, fanned out from its first corner; `places` are fractions of the sprite.
  void DrawFan(const Sprite& sprite, std::span<const glm::vec2> corners, std::span<const glm::vec2> places,
               Color color);

  struct TextLook {
    Color color;
    float outline = 0;
    Color outlineColor = Color::black;
    glm::vec2 shadow{0};
    Color shadowColor = Color::black;
    int visible = -1;                       // so many letters; all
    std::span<const LetterLook> letters{};  // those beyond its end look as usual
  };
  // Its box's upper left corner stands at `corner`.
  void DrawText(const TextLayout& text, glm::vec2 corner, const TextLook& look);

  // ── For bodies in space ──
  // Pixels from the upper left, and the distance from the viewer.
  glm::vec3 ToView(glm::vec3 localPoint) const { return _toPixels * glm::vec4(localPoint, 1); }
  float PixelsOfUnit() const;
  // A shape with round ends, lit from above, and a round flat one; both in pixels.
  void DrawLimb(glm::vec2 from, float fromRadius, glm::vec2 to, float toRadius, Color color);
  void DrawPatch(glm::vec2 center, glm::vec2 halfWidth, glm::vec2 halfHeight, Color color);
  // A sprite whose right and upper edges lie so far from its middle, in pixels.
  void DrawTurned(const Sprite& sprite, glm::vec2 center, glm::vec2 toRight, glm::vec2 toTop, Color color);
  // A convex shape of one colour, in pixels.
  void FillShape(std::span<const glm::vec2> corners, Color color);
  // A band through points, in pixels; the sprite is stretched along it from left to right.
  struct BandPoint {
    glm::vec2 upper, lower;
    Color color;
    float along = 0;  // from 0 to 1
  };
  void DrawBand(const Sprite& sprite, std::span<const BandPoint> points);

  // Quads that were drawn before, with their corners one after the other, so many pixels further on.
  void Repeat(const Texture& texture, std::span<const Vertex> quads, glm::vec2 shift);

  // ── For those who walk over objects ──
  // The coordinates that the following calls are in.
  void SetPlace(const glm::mat4& toWorld);
  // A place within the present one.
  void Move(const glm::mat4& toPlace);
  // Brings them back when it goes.
  class PlaceKeeper {
   public:
    explicit PlaceKeeper(Painter& painter)
        : _painter(painter), _toPixels(painter._toPixels), _place(painter._place) {}
    ~PlaceKeeper() { _painter._toPixels = _toPixels, _painter._place = _place; }
    PlaceKeeper(const PlaceKeeper&) = delete;

   private:
    Painter& _painter;
    glm::mat4 _toPixels;
    Flat _place;
  };
  void SetAlpha(float alpha) { _alpha = alpha; }
  PixelBox Clip() const { return _clip; }
  void SetClip(PixelBox clip) { _clip = clip.Within(_bounds); }
  // The pixels that a box covers.
  PixelBox PixelsOf(Box box) const;
  // Pixels of a unit when nothing is enlarged; text is sharpest at that size.
  void SetRestingScale(float pixels) { _restingScale = pixels; }

  // ── Effects on what is drawn next ──
  void SetTone(ImageTone tone, float strength = 1) { _tone = tone, _toneStrength = strength; }
  // Adds light to what is there, as flames do.
  void SetOnlyAdds(bool adds) { _onlyAdds = adds; }
  // Draws only the shapes of things, in one colour, larger by `grown` and moved by `offset`.
  struct Shape {
    Color color;
    float grown = 0;
    bool soft = false;
    glm::vec2 offset{0};
  };
  void SetShape(const Shape* shape) { _shape = shape; }
  // Tints by the place in a box: its lower left, upper left, upper right and lower right corner.
  void SetGradient(Box box, const std::array<Color, 4>& corners);
  void ClearGradient() { _gradient.reset(); }

  // What is drawn between them shows only where the mask, drawn last, is opaque:
  //   BeginMasked(); … BeginMask(); … EndMasked();
  void BeginMasked();
  void BeginMask();
  void EndMasked();

  void Flush();

 private:
  class Batch;

  Painter(Texture* target, PixelBox bounds, const glm::mat4& view, Renderer& renderer);
  static const Sprite& BallFor(float radius);
  Texture::Pixel ColorOf(Color color) const;
  Texture::Pixel GradientAt(glm::vec2 pixel, Texture::Pixel color) const;
  void DrawSliced(const Sprite& sprite, Box box, Texture::Pixel color, float borderScale);
  void Use(const Texture& texture);
  void BeginBatch(const Texture& texture);
  // Corners in pixels from the upper left clockwise; the part in the texture's pixels.
  void Quad(const Texture& texture, const std::array<glm::vec2, 4>& corners, glm::vec2 from, glm::vec2 to,
            Texture::Pixel color);
  void QuadOf(const Texture& texture, Box box, glm::vec2 from, glm::vec2 to, Texture::Pixel color);
  void DrawLetters(const TextLayout& text, glm::vec2 corner, const TextLook& look, float outline,
                   const Color* color);
  bool Upright() const { return _place.x.y == 0 && _place.y.x == 0 && _place.x.x > 0 && _place.y.y < 0; }

  Renderer& _renderer;
  Texture* _target;
  PixelBox _bounds, _clip;
  glm::mat4 _view, _toPixels;
  Flat _place;
  float _alpha = 1;
  float _restingScale = 1;

  ImageTone _tone = ImageTone::None;
  float _toneStrength = 1;
  bool _onlyAdds = false;
  const Shape* _shape = nullptr;
  struct Gradient {
    glm::mat3 fromPixels;  // to fractions of the box
    std::array<Color, 4> corners;
  };
  std::optional<Gradient> _gradient;

  const Texture* _texture = nullptr;
  PixelBox _batchClip;
  Blend _blend = Blend::Over, _batchBlend = Blend::Over;
  Batch& _batch;

  struct Layer {
    std::shared_ptr<Texture> texture;
    Texture* below;
    PixelBox clip;
  };
  std::vector<Layer> _layers;
};

}  // namespace engine
