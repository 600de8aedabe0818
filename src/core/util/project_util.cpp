#include "core/util/project_util.h"

#include "engine/core/text.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {

std::string ProjectUtil::CheckString(std::string_view text) {
  return ReplaceAll(ReplaceAll(std::string(text), "//", "/"), "\\n", "\n");
}

std::string ProjectUtil::CurrentSceneName() {
  auto* scene = SceneManager::CurrentScene();
  return scene ? SceneManager::ToSceneName(scene->GetClass().name) : "";
}

ScopedSubscription ProjectUtil::ShowLoading() {
  if (!PopupManager::Current()) return {};
  PopupManager::Current()->ShowLoading(true);
  return Subscription::FromAction([] {
    if (auto* popups = PopupManager::Current()) popups->ShowLoading(false);
  });
}

}  // namespace Korvane
