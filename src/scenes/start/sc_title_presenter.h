#pragma once

#include "core/account/sign_in.h"
#include "framework/data/network/error.h"
#include "scenes/scene_kit.h"
#include "scenes/start/sc_title_view.h"

namespace Korvane {

// The title: signs the player in, looks for newer files, and opens the first scene of the game.
class ScTitlePresenter : public ScenePresenter<E_Scene::ScTitle> {
  COMPONENT(ScTitlePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScTitleView>, _view), (std::string, _prologueFileName))
 public:
  Task<> InitializeAsync() override;
  Task<> FinishOpenAsync() override;

 protected:
  void OnStarted() override;

 private:
  static constexpr int guestLogin = 9;

  Task<> StartGameAsync();
  static Task<std::optional<NUserInfo>> SignInAsync();
  Task<> LoginAsync(NUserInfo userInfo);
  Task<> FileDownload(std::string nickName);

  std::optional<CommonResponse> _loginCommonResponse;  // once the account is known
};

}  // namespace Korvane
