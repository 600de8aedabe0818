#pragma once

#include "common/presenter/scene_presenter_base.h"

namespace Korvane {

// The very first scene: shows a plain ground, makes the services, and goes on to the title.
class ScEntryPresenter : public ScenePresenterBase {
  COMPONENT(ScEntryPresenter, ScenePresenterBase)
 public:
  Task<> InitializeAsync() override;

 protected:
  E_Scene _scene() const override { return E_Scene::ScEntry; }
  void OnCreated() override {}  // nobody opens it, so it is seen at once
  void OnStarted() override { InitializeAsync().Forget(); }
};

// Copies the master tables that come with the application to where the client reads them, except those that
// are there already or come in bundles.
Task<> InitialMasterCopyFromStreamingAssetAsync();

}  // namespace Korvane
