/*
 * Clears the root, loads the named figure below it and initializes it before returning it; a
 * failed load returns null.
 */
#include "battle/hud/figures.h"

namespace Korvane {

Task<Ptr<UICharacterSpineView>> LoadFigureAsync(Ptr<Object> root, std::string name) {
  if (!root) co_return nullptr;
  for (auto& old : root->Children()) old->Destroy();
  auto figure = co_await SpineExtension::LoadSpineAsync(root, name);
  if (figure) co_await figure->InitializeAsync(name, true, true, nullptr, E_Scene::Invalid);
  co_return figure;
}

}  // namespace Korvane
