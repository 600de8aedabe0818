#include "engine/draw/texture_packer.h"

namespace engine {
namespace {

constexpr int pageSize = 2048;

// Pictures of similar height stand side by side on shelves.
struct Shelf {
  int top, height;
  int used = 0;
};

struct Page {
  std::shared_ptr<Texture> texture = std::make_shared<Texture>(pageSize, pageSize);
  std::vector<Shelf> shelves;
  int used = 0;

  Shelf* Find(int width, int height) {
    Shelf* best = nullptr;
    for (auto& shelf : shelves)
      if (shelf.height >= height && shelf.height <= height + height / 4 + 4 && shelf.used + width <= pageSize)
        if (!best || shelf.height < best->height) best = &shelf;
    if (best || used + height > pageSize) return best;
    shelves.push_back({used, height});
    used += height;
    return &shelves.back();
  }
};

}  // namespace

TexturePacker::Place TexturePacker::Add(int width, int height) {
  static auto& pages = *new std::vector<Page>();  // outlives every renderer
  if (width + 2 > pageSize || height + 2 > pageSize)
    return {std::make_shared<Texture>(width, height), {0, 0, width, height}};
  while (true) {
    for (auto& page : pages)
      if (auto* shelf = page.Find(width + 2, height + 2)) {
        int left = shelf->used + 1, top = shelf->top + 1;
        shelf->used += width + 2;
        return {page.texture, {left, top, left + width, top + height}};
      }
    pages.emplace_back();
  }
}

}  // namespace engine
