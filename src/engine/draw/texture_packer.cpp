#include "engine/draw/texture_packer.h"

#include <future>

namespace engine {
namespace {

// The first page is made while the game starts. Later ones may be needed in any frame, and clearing one would
// be seen as a hitch: another thread makes each ahead of time. With sides of powers of two the pixels of a column
// would push each other out of the processor's cache.
constexpr int firstPageSize = 2032, laterPageSize = 496;

std::shared_ptr<Texture> TakeBlankPage() {
  static auto& next = *new std::future<std::shared_ptr<Texture>>();
  auto page = next.valid() ? next.get() : std::make_shared<Texture>(firstPageSize, firstPageSize);
  next =
      std::async(std::launch::async, [] { return std::make_shared<Texture>(laterPageSize, laterPageSize); });
  return page;
}

// Pictures of similar height stand side by side on shelves.
struct Shelf {
  int top, height;
  int used = 0;
};

struct Page {
  explicit Page(std::shared_ptr<Texture> blank) : size(blank->Width()), texture(std::move(blank)) {}

  int size;
  std::shared_ptr<Texture> texture;
  std::vector<Shelf> shelves;
  int used = 0;

  Shelf* Find(int width, int height) {
    if (width > size) return nullptr;
    Shelf* best = nullptr;
    for (auto& shelf : shelves)
      if (shelf.height >= height && shelf.height <= height + height / 4 + 4 && shelf.used + width <= size)
        if (!best || shelf.height < best->height) best = &shelf;
    if (best || used + height > size) return best;
    shelves.push_back({used, height});
    used += height;
    return &shelves.back();
  }
};

}  // namespace

TexturePacker::Place TexturePacker::Add(int width, int height) {
  static auto& pages = *new std::vector<Page>();  // outlives every renderer
  while (true) {
    for (auto& page : pages)
      if (auto* shelf = page.Find(width + 2, height + 2)) {
        int left = shelf->used + 1, top = shelf->top + 1;
        shelf->used += width + 2;
        return {page.texture, {left, top, left + width, top + height}};
      }
    int size = pages.empty() ? firstPageSize : laterPageSize;
    if (std::max(width, height) + 2 > size)
      return {std::make_shared<Texture>(width + 2, height + 2), {1, 1, width + 1, height + 1}};
    pages.emplace_back(TakeBlankPage());
  }
}

}  // namespace engine
