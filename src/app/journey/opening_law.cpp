/*
 * While a scene loads, looks after every frame for texts on the canvases of scenes other than the
 * current and the kept one.
 */
#include "app/journey/opening_law.h"

#include "app/journey/screen_reader.h"
#include "engine/core/loop.h"
#include "engine/object/scenes.h"
#include "engine/ui/canvas.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {

// _watching is declared last, so it is destroyed first, while the listener and the set still
// exist.
OpeningLaw::OpeningLaw(std::function<void(std::string_view)> onBreach)
    : _onBreach(std::move(onBreach)), _watching(EveryLateFrame().Subscribe([this] { Watch(); })) {}

void OpeningLaw::Watch() {
  auto* current = SceneManager::CurrentScene();
  if (!current || !SceneManager::IsLoading()) return;
  for (auto* canvas : Canvas::InDrawingOrder()) {
    auto* scene = canvas->Host().Scene();
    if (!scene || scene == current->sceneObject().Scene() || scene == &Scenes::Kept()) continue;
    auto texts = TextsIn(canvas->Host());
    // A scene without texts isn't inserted, so its first text is still reported later.
    if (!texts.empty() && _breaches.insert(scene->Name()).second)
      _onBreach(fmt::format("{} is seen before it opens, with \"{}\"", scene->Name(), texts.front()));
  }
}

}  // namespace Korvane
