#include <set>

#include "app/journey/laws/law.h"
#include "app/journey/screen_reader.h"
#include "engine/object/scenes.h"
#include "engine/ui/canvas.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {
namespace {

// Nothing of a scene is seen before it opens, however long it takes to fill.
class OpeningLaw final : public Law {
  void Watch() override {
    auto* current = SceneManager::CurrentScene();
    if (!current || !SceneManager::IsLoading()) return;
    for (auto* canvas : Canvas::InDrawingOrder()) {
      auto* scene = canvas->Host().Scene();
      if (!scene || scene == current->sceneObject().Scene() || scene == &Scenes::Kept()) continue;
      auto texts = TextsIn(canvas->Host());
      if (!texts.empty() && _broken.insert(scene->Name()).second)
        Report(fmt::format("{} is seen before it opens, with \"{}\"", scene->Name(), texts.front()));
    }
  }

  std::set<std::string> _broken;  // by those scenes
};

[[maybe_unused]] const bool openingLaw = AddLaw<OpeningLaw>();

}  // namespace
}  // namespace Korvane
