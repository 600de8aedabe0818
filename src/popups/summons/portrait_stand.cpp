/*
 * Shows the figure of the hero asked for last: each show clears the stand first, and a load that
 * ends after a newer show or Clear destroys its figure.
 */
#include "popups/summons/portrait_stand.h"

namespace Korvane {

REGISTER_COMPONENT(PortraitStand);

Task<> PortraitStand::ShowAsync(std::string figureName, E_Scene scene) {
  Clear();
  int wish = _wish;
  auto figure = co_await SpineExtension::LoadSpineAsync(Host(), figureName);
  if (!figure) co_return;
  if (wish != _wish) co_return figure->Host().Destroy();
  _spineView = figure;
  co_await figure->InitializeAsync(figureName, true, true, nullptr, scene);
}

void PortraitStand::Clear() {
  ++_wish;
  if (auto figure = std::exchange(_spineView, nullptr)) figure->Host().Destroy();
}

}  // namespace Korvane
