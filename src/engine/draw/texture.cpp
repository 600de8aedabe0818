/*
 * Turns picture files into textures with premultiplied pixels and up to two smaller copies, and
 * decides when that work is done. Decode does it at once, while DecodeLater reads just the size
 * and keeps the file's bytes in Decoding. From there BeginDecoding may hand the bytes to a
 * background task whose future IsDecoded polls, or AwaitPixels decodes or waits on the spot.
 * Either way Decoding::Fill puts the pixels into the texture and its copies, on the thread that
 * asked for them.
 */
#include "engine/draw/texture.h"

#include <SDL_image.h>

#include <atomic>

#include "engine/core/background.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/recently_used.h"
#include "engine/draw/picture_size.h"
#include "engine/draw/texture_memory.h"

namespace engine {
namespace {

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

using PixelList = std::vector<Texture::Pixel>;

// By the kind whose size was read: the library would guess it anew, and might take another.
SDL_Surface* Unpack(std::string_view bytes) {
  static const int known = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);  // by one thread
  // It reads the bytes in place, so they must stay until the picture is unpacked. For an empty
  // file SDL gives no source, and bytes[0] below is not reached.
  std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> source(
      SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), &SDL_RWclose);
  if (!known || !source) return nullptr;
  if (bytes[0] == 'R') return IMG_LoadWEBP_RW(source.get());
  return bytes[0] == '\xFF' ? IMG_LoadJPG_RW(source.get()) : IMG_LoadPNG_RW(source.get());
}

PixelList DecodePixels(std::string_view bytes, int width, int height) {
  Surface file(Unpack(bytes));
  // RGBA32 means red, green, blue, alpha in the order of bytes on every platform, which is the
  // layout of Texture::Pixel.
  Surface surface(file ? SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
  if (!surface) throw std::runtime_error(SDL_GetError());
  // The texture and its copies were already laid out by the size from the head, and the loops
  // below would read past a smaller surface.
  if (surface->w != width || surface->h != height)
    throw std::runtime_error("its size isn't what its head says");
  PixelList pixels;
  pixels.reserve(static_cast<size_t>(width) * static_cast<size_t>(height));
  for (int y = 0; y < height; ++y) {
    // Rows are stepped by pitch, since a surface may pad them beyond four bytes a pixel.
    auto* row =
        reinterpret_cast<const Texture::Pixel*>(static_cast<uint8_t*>(surface->pixels) + y * surface->pitch);
    for (int x = 0; x < width; ++x) {
      auto [red, green, blue, alpha] = row[x];
      pixels.push_back({TimesByte(red, alpha), TimesByte(green, alpha), TimesByte(blue, alpha), alpha});
    }
  }
  return pixels;
}

// Averages blocks of two by two, adding 2 to round to the nearest. An odd last row or column is
// dropped, so 5 x 3 becomes 2 x 1, the same as the integer halves in the constructor. As colours
// are already multiplied by alpha, clear pixels don't tint their neighbours.
PixelList Halved(const PixelList& pixels, int width, int height) {
  PixelList half;
  half.reserve(pixels.size() / 4);
  for (int y = 0; y + 1 < height; y += 2) {
    auto* upper = pixels.data() + static_cast<size_t>(y) * static_cast<size_t>(width);
    auto* lower = upper + width;
    for (int x = 0; x + 1 < width; x += 2) {
      auto& pixel = half.emplace_back();
      for (size_t part = 0; part < 4; ++part)
        pixel[part] = static_cast<uint8_t>(
            (upper[x][part] + upper[x + 1][part] + lower[x][part] + lower[x + 1][part] + 2) / 4);
    }
  }
  return half;
}

// Each task of another thread holds it.
std::shared_ptr<const bool>& Busy() {
  // The object is never freed, so tasks may still hold it while the program ends.
  static auto& busy = *new std::shared_ptr<const bool>(std::make_shared<bool>(true));
  return busy;
}

// To bring a picture to the graphics chip takes milliseconds, so that not all that are there may come in one frame.
bool MayComeNow(size_t pixels) {
  constexpr size_t mostInFrame = 8 << 20;  // pixels
  static int frame = 0;
  static size_t sum = 0;
  if (std::exchange(frame, Time::FrameCount()) != frame) sum = 0;
  // Compares the sum from before this picture, so one larger than the limit can still come as the
  // first of its frame. Two of 2048 x 2048 reach exactly 8388608, and a third has to wait.
  return std::exchange(sum, sum + pixels) < mostInFrame;
}

[[maybe_unused]] const bool textureRegistered = [] {
  for (auto* extension : {".png", ".jpg", ".webp"})
    RegisterAssetDecoder(AssetKind::Texture, extension, [](std::string bytes, const std::string&) {
      return Texture::DecodeLater(std::move(bytes));
    });
  return true;
}();

// Atomic because textures are made on other threads too, such as the packer's next page.
std::atomic<int64_t> textureBytes = 0;
int64_t BytesOf(const PixelList& pixels) {
  return static_cast<int64_t>(pixels.size() * sizeof(Texture::Pixel));
}

}  // namespace

int64_t TextureBytesInUse() { return textureBytes; }

// Boxes that don't meet give one whose right or bottom lies before its left or top, which Empty()
// reports.
PixelBox PixelBox::Within(const PixelBox& other) const {
  return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
          std::min(bottom, other.bottom)};
}

PixelBox PixelBox::Around(const PixelBox& other) const {
  // Without this an empty box would pull the result to its own corner: {} and {10, 10, 20, 20}
  // would give a box from 0, 0.
  if (Empty()) return other;
  if (other.Empty()) return *this;
  return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
          std::max(bottom, other.bottom)};
}

Texture::Texture(int width, int height, std::vector<Pixel> pixels)
    : _width(std::max(1, width)), _height(std::max(1, height)), _pixels(std::move(pixels)) {
  // Pads with clear pixels or cuts, so that there are exactly width times height of them, as Row
  // relies on.
  _pixels.resize(static_cast<size_t>(_width) * static_cast<size_t>(_height), Pixel{});
  _changed = Bounds();
  textureBytes += BytesOf(_pixels);
}
Texture::~Texture() { textureBytes -= BytesOf(_pixels); }

Color Texture::At(int x, int y) const {
  auto pixel = Row(y)[x];
  // Also keeps the divisions below from dividing by zero. A stored 64 with alpha 128 comes out as
  // 0.5.
  if (pixel[3] == 0) return Color::clear;
  auto alpha = static_cast<float>(pixel[3]);
  return {pixel[0] / alpha, pixel[1] / alpha, pixel[2] / alpha, alpha / 255};
}

// ── One that was a file ──

struct Texture::Decoding {
  // The bytes move out of here when decoding begins, and get() empties the future. With both spent
  // there is nothing left to wait for, which is how AwaitPixels knows that it is done.
  std::string file;                            // until somebody needs it
  std::future<std::vector<PixelList>> pixels;  // while they come beside the frames
  int nextUse = 0;                             // the frame

  static std::shared_ptr<Texture> Prepare(std::string_view bytes) {
    auto size = PictureSize::Of(bytes);
    return std::shared_ptr<Texture>(
        new Texture(static_cast<int>(size.width), static_cast<int>(size.height), nullptr));
  }
  // Touches no texture, only its arguments, so it can run on another thread. The largest level
  // comes first, each next one made from the one before.
  static std::vector<PixelList> Decode(std::string_view bytes, int width, int height, int copies) {
    std::vector<PixelList> levels{DecodePixels(bytes, width, height)};
    for (; copies > 0; --copies, width /= 2, height /= 2)
      levels.push_back(Halved(levels.back(), width, height));
    return levels;
  }
  static int CopiesOf(const Texture& texture) { return texture._half ? 1 + CopiesOf(*texture._half) : 0; }
  // Without pixels it is clear.
  static void Fill(const Texture& texture, std::vector<PixelList> levels) {
    // After a failure there are no levels; the missing ones become empty lists, which are then
    // filled up with clear pixels.
    levels.resize(static_cast<size_t>(CopiesOf(texture)) + 1);
    auto* each = &texture;
    for (auto& pixels : levels) {
      each->_pixels = std::move(pixels);
      each->_pixels.resize(static_cast<size_t>(each->_width) * static_cast<size_t>(each->_height));
      textureBytes += BytesOf(each->_pixels);
      each->MarkChanged(each->Bounds());
      each = each->_half.get();
    }
  }
};

// Only the whole owns a Decoding, and its copies reach it through _whole. That pointer can't
// dangle, as the whole owns the chain of copies.
Texture::Texture(int width, int height, const Texture* whole)
    : _width(width), _height(height), _whole(whole ? whole : this) {
  if (!whole) _decoding = std::make_unique<Decoding>();
  // Smaller ones would show a sprite's neighbours at its edges.
  bool isLast = width < _whole->_width / 2 || std::min(width, height) < 64;
  // A picture of 1024 x 512 gets copies of 512 x 256 and 256 x 128 and stops there, below half the
  // whole's width. One of 100 x 100 gets only 50 x 50.
  if (!isLast) _half.reset(new Texture(width / 2, height / 2, _whole));
}

std::shared_ptr<Texture> Texture::Decode(std::string_view bytes) {
  auto texture = Decoding::Prepare(bytes);
  Decoding::Fill(*texture,
                 Decoding::Decode(bytes, texture->_width, texture->_height, Decoding::CopiesOf(*texture)));
  return texture;
}

std::shared_ptr<Texture> Texture::DecodeLater(std::string bytes) {
  auto texture = Decoding::Prepare(bytes);
  texture->_decoding->file = std::move(bytes);
  return texture;
}

void Texture::BeginDecoding() const {
  // The bytes are moved into the task below, so further calls do nothing.
  if (_decoding->file.empty()) return;
  std::promise<std::vector<PixelList>> pixels;
  _decoding->pixels = pixels.get_future();
  // It is busy until the pixels can be had.
  Background::Do([busy = Busy(), pixels = std::move(pixels), file = std::exchange(_decoding->file, {}),
                  wanted = weak_from_this(), width = _width, height = _height,
                  copies = Decoding::CopiesOf(*this)]() mutable {
    // The task holds the texture only weakly and has its own copies of the sizes: if the texture
    // is gone by now, decoding is skipped. An exception travels through the future to AwaitPixels,
    // which logs it.
    try {
      pixels.set_value(wanted.expired() ? std::vector<PixelList>()
                                        : Decoding::Decode(file, width, height, copies));
    } catch (...) {
      pixels.set_exception(std::current_exception());
    }
  });
}

// The one holder left is Busy() itself. Pixels may still lie in their futures, until someone asks
// for them.
bool Texture::AreAllThere() { return Busy().use_count() == 1; }

RecentlyUsed& Texture::Kept() {
  static auto& kept = *new RecentlyUsed(256 << 20);
  return kept;
}

void Texture::AwaitPixels() const {
  // Row and Pixels come through here on each call, so the finished case leaves first.
  if (_decoding->file.empty() && !_decoding->pixels.valid()) return;
  auto file = std::exchange(_decoding->file, {});
  std::vector<PixelList> levels;
  try {
    // If the bytes are still here no task was begun, and this thread decodes them; else get()
    // blocks until the task is done. A failure is logged once and not tried again, as neither
    // source is left.
    levels = file.empty() ? _decoding->pixels.get()
                          : Decoding::Decode(file, _width, _height, Decoding::CopiesOf(*this));
  } catch (const std::exception& error) {
    LogError("can't read {}: {}", Path(), error.what());
  }
  Decoding::Fill(*this, std::move(levels));
}

bool Texture::IsDecoded() const {
  constexpr int framesBetweenUses = 60;
  auto count = static_cast<size_t>(_width) * static_cast<size_t>(_height);
  Expect();
  // Expect has just begun the work if nobody had. The order of the tests matters: a picture still
  // being decoded must not count towards the frame's sum in MayComeNow.
  if (comeBesideFrames && _decoding->pixels.valid())
    if (_decoding->pixels.wait_for(std::chrono::seconds(0)) == std::future_status::timeout ||
        !MayComeNow(count))
      return false;
  AwaitPixels();
  // Reports a use at most once in 60 frames, however often the texture is drawn; nextUse starts at
  // 0, so the first use counts at once.
  if (Time::FrameCount() >= _decoding->nextUse) {
    _decoding->nextUse = Time::FrameCount() + framesBetweenUses;
    // The smaller copies take a quarter and a sixteenth, and the chip's copy as much as the whole.
    // For 1024 x 1024 with a ChipCopy that makes 2424832 pixels, or 9699328 bytes.
    auto copies = count / 4 + count / 16 + (ChipCopy ? count : 0);
    Kept().Use(shared_from_this(), (count + copies) * sizeof(Pixel));
  }
  return true;
}

std::string Texture::EncodePng() const {
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, _width, _height, 32, SDL_PIXELFORMAT_RGBA32));
  if (!surface) throw std::runtime_error(SDL_GetError());
  for (int y = 0; y < _height; ++y) {
    auto* to = static_cast<uint8_t*>(surface->pixels) + y * surface->pitch;
    for (int x = 0; x < _width; ++x, to += 4) {
      auto pixel = Row(y)[x];
      // PNG stores colours not multiplied by alpha, so that is undone, rounding to the nearest: 64
      // with alpha 128 becomes (16320 + 64) / 128 = 128. The limit of 255 is for a colour larger
      // than its alpha, which would overflow the byte.
      int alpha = pixel[3];
      for (int part = 0; part < 3; ++part)
        to[part] = static_cast<uint8_t>(alpha ? std::min(255, (pixel[part] * 255 + alpha / 2) / alpha) : 0);
      to[3] = pixel[3];
    }
  }
  std::string bytes;
  // A target for SDL that appends to the string. It can't seek or tell its size and says so with
  // -1. It lives on the stack, hence the 0 on saving, which tells the library not to close it.
  SDL_RWops target{};
  target.hidden.unknown.data1 = &bytes;
  target.size = [](SDL_RWops*) -> Sint64 { return -1; };
  target.seek = [](SDL_RWops*, Sint64, int) -> Sint64 { return -1; };
  target.read = [](SDL_RWops*, void*, size_t, size_t) -> size_t { return 0; };
  target.write = [](SDL_RWops* self, const void* data, size_t size, size_t count) -> size_t {
    static_cast<std::string*>(self->hidden.unknown.data1)
        ->append(static_cast<const char*>(data), size * count);
    return count;
  };
  target.close = [](SDL_RWops*) { return 0; };
  if (IMG_SavePNG_RW(surface.get(), &target, 0) != 0) throw std::runtime_error(SDL_GetError());
  return bytes;
}

}  // namespace engine
