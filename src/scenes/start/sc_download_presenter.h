#pragma once

#include "engine/ui/label.h"
#include "framework/presentation/widgets/ease_value_view.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// Fetches newer master tables and asset bundles after asking, and goes on to the first scene of the game.
class ScDownloadPresenter : public ScenePresenter<E_Scene::ScDownload> {
  COMPONENT(ScDownloadPresenter, ScenePresenterBase)
  SETTINGS((Ptr<Label>, _text), (Ptr<Label>, _per), (Ptr<Label>, _desc), (Ptr<Gauge>, _gauge),
           (std::string, _prologueFileName))
 public:
  Task<> InitializeAsync(uint32_t masterVersion, uint32_t resourceVersion) override;
  Task<> FinishSceneInLoadAsync() override;

 protected:
  // The title's menus and music go on.
  E_Scene _scene() const override { return E_Scene::ScTitle; }

 private:
  // False when the player declined, which leads back to the title.
  Task<bool> ShowDownloadResourcePopup(double downloadSize);
  Task<> DownloadOrLeaveAsync();
  Task<> LeaveAsync();
  Task<> DownloadAsync();
  Task<bool> DownloadMastersAsync();
  Task<bool> DownloadBundlesAsync(std::vector<std::pair<std::string, int>> files);
  Task<> ShowTips();

  static constexpr float masterProgressWeight = 0.1f;
  uint32_t _resourceVer = 0;
  bool _hasBegun = false;
  bool _isContinue = false;  // the player has agreed
  bool _isDownloading = false;
};

}  // namespace Korvane
