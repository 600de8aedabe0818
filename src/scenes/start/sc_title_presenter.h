#pragma once

#include "common/presenter/scene_presenter_base.h"
#include "core/account/sign_in.h"
#include "framework/data/network/error.h"
#include "framework/presentation/input/input_block_controller.h"
#include "scenes/start/sc_title_view.h"

namespace Korvane {

// The title: signs the player in, looks for newer files, and opens the first scene of the game.
class ScTitlePresenter : public ScenePresenterBase {
  COMPONENT(ScTitlePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScTitleView>, _view), (std::string, _prologueFileName))
 public:
  Task<> InitializeAsync() override;
  Task<> FinishOpenAsync() override;

 protected:
  E_Scene _scene() const override { return E_Scene::ScTitle; }
  void OnStarted() override;

 private:
  static constexpr int guestLogin = 9;

  void StartGame();
  Task<> StartGameAsync();
  Task<> LoginAsync(NUserInfo userInfo);
  Task<> FileDownload(std::string nickName);

  std::optional<CommonResponse> _loginCommonResponse;  // once the account is known
  bool _isStarting = false;
};

}  // namespace Korvane
