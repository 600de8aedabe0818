/*
 * Holds the one renderer that all drawing goes through, made in memory on first use and again
 * whenever Use is given null.
 */
#include "engine/draw/renderer.h"

#include "engine/draw/soft_renderer.h"

namespace engine {
namespace {

std::unique_ptr<Renderer>& InUse() {
  static auto& renderer = *new std::unique_ptr<Renderer>(std::make_unique<SoftRenderer>());
  return renderer;
}

}  // namespace

Renderer& Renderer::Current() { return *InUse(); }
void Renderer::Use(std::unique_ptr<Renderer> renderer) {
  InUse() = renderer ? std::move(renderer) : std::make_unique<SoftRenderer>();
}

}  // namespace engine
