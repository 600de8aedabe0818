/*
 * Downloads in two stages, masters and then bundles, on one gauge, and hands over to FirstScene.
 * FinishSceneInLoadAsync starts the work the first time and leads to the title when it comes
 * again. _isContinue carries the player's consent from the first stage to the second, so he is
 * asked once for both. A stage that returns false just stops the work, while an exception makes
 * DownloadOrLeaveAsync open the way to the title.
 */
#include "scenes/start/sc_download_presenter.h"

#include "common/errors/network_error_handler.h"
#include "common/localization/localize.h"
#include "core/analytics/attribution.h"
#include "core/app.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "framework/data/assets/asset_bundle_batch_downloader.h"
#include "framework/data/assets/asset_services.h"
#include "master/master_updater.h"
#include "scenes/start/first_scene.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

REGISTER_SCENE(ScDownloadPresenter);

Task<> ScDownloadPresenter::InitializeAsync(uint32_t masterVersion, uint32_t resourceVersion) {
  _resourceVer = resourceVersion;
  _gauge->Initialize(0, 1, 0);
  _per->Host().SetActive(false);
  _desc->Host().SetActive(false);
  return Task<>::FromResult();
}

Task<> ScDownloadPresenter::FinishSceneInLoadAsync() {
  co_await ScenePresenterBase::FinishSceneInLoadAsync();
  // It comes again where the game couldn't be entered, and this scene has no button to try that again.
  if (std::exchange(_hasBegun, true))
    LeaveAsync().Forget();
  else
    DownloadOrLeaveAsync().Forget();  // asks the player, while the move that opened this scene is over
}

Task<> ScDownloadPresenter::DownloadOrLeaveAsync() {
  auto download = DownloadAsync();
  // Waiting for Done, not for the task itself, keeps a failure from being thrown before LeaveAsync
  // is started. The captured reference is good because this coroutine owns the task.
  co_await Until([&] { return download.Done(); });
  if (download.Failed()) LeaveAsync().Forget();
  // Comes last, so that a failure passed on here can't stop the way out.
  download.Get();
}

// Once the player has heard why, which may lead to the title by itself.
Task<> ScDownloadPresenter::LeaveAsync() {
  co_await PopupExtension::DialogsClosedAsync();
  // The scene may have gone, or begun to leave, while the dialogs were open; a second move would
  // then be wrong.
  if (Alive() && !IsLeaving()) SceneMove::ToTitle();
}

// A download fails only when the player gives up, and that answer itself leads to the title.
Task<> ScDownloadPresenter::DownloadAsync() {
  _text->text = Localize::Get("UI_DOWNLOAD_TXT_MASTER");
  if (!co_await DownloadMastersAsync()) co_return;
  // Set here too because the masters may have been up to date, with no progress reported.
  _gauge->SetValue(masterProgressWeight);

  auto bundles = AssetServices::Bundles;
  if (!co_await bundles->UpdateResourceListAsync(_resourceVer)) co_return;
  if (auto files = bundles->NeedUpdateFiles(); !files.empty()) {
    // Consent given for the masters covers the bundles, as that popup names the sum of both sizes.
    if (!_isContinue && !co_await ShowDownloadResourcePopup(bundles->GetDownloadSize())) co_return;
    // Tables come only in bundles whose names say so. Without one, those of the list stay.
    auto hasTables = [](auto& file) { return ToLower(file.first).find("master") != std::string::npos; };
    // Done before the download, so that an interrupted one leaves the tables missing and they are
    // copied afterwards. The name is lowered first, so "Master" and "master" both match.
    if (std::ranges::any_of(files, hasTables)) FirstScene::ForgetAssetbundleMaster();
    if (!co_await DownloadBundlesAsync(files)) co_return;
    AppsFlyerEventLogger::EventOccured(DLBCompletedAFEvt());
  } else {
    LogInfo("updated.");
    _gauge->SetValue(1);
    co_await Delay(0.5, Clock::Unscaled);
  }
  // No stored user gives an empty name, which FirstScene takes as a new account.
  auto user = UserDataUseCase().GetModel();
  co_await FirstScene::MoveAsync(user ? user->UserName() : "", _prologueFileName);
}

Task<bool> ScDownloadPresenter::DownloadMastersAsync() {
  auto updater = App::MasterUpdater;
  // Returns without asking, so _isContinue stays false and the bundles ask for themselves.
  if (updater->NeedUpdateFiles().empty()) co_return true;
  if (!co_await ShowDownloadResourcePopup(AssetServices::Bundles->GetDownloadSize() +
                                          updater->GetDownloadSize()))
    co_return false;
  updater->OnProgress()
      .Subscribe([this](float rate) { _gauge->SetValue(masterProgressWeight * rate); })
      .AddTo(*this);
  co_return co_await updater->DownloadAsync();
}

Task<bool> ScDownloadPresenter::DownloadBundlesAsync(std::vector<std::pair<std::string, int>> files) {
  auto downloader = std::make_shared<AssetBundleBatchDownloader>(AssetServices::Bundles, 4);
  _per->Host().SetActive(true);
  _desc->Host().SetActive(true);
  _text->text = Localize::Get("UI_DOWNLOAD_TXT_RESOURCE");
  // Set before ShowTips, whose loop tests it at once and would end.
  _isDownloading = true;
  ShowTips().Forget();
  downloader->OnCompleteSize()
      .Subscribe([this](std::pair<float, float> size) {
        // A total of 0 counts as finished and avoids the division. For 30 of 120 the rate is 0.25:
        // the label shows 25.000% and the gauge 0.1 + 0.25 * 0.9 = 0.325.
        float rate = size.second > 0 ? size.first / size.second : 1;
        _per->text = FormatText("{0:N3}%", {rate * 100});
        _gauge->SetValue(masterProgressWeight + rate * (1 - masterProgressWeight));
      })
      .AddTo(*this);
  bool complete = co_await downloader->BatchDownloadAsync(files);
  _isDownloading = false;
  if (complete) _text->text = Localize::Get("UI_DOWNLOAD_TXT_COMPLETE");
  co_return complete;
}

Task<> ScDownloadPresenter::ShowTips() {
  // Tested between tips, so the loop may outlast the download by up to five seconds. Alive comes
  // after each delay, before the label is touched again.
  while (_isDownloading && Alive()) {
    _desc->text = Localize::Get(fmt::format("UI_TITLESCENE_DOWNLOADING_TXT_{}", Random::Range(1, 5)));
    co_await Delay(5, Clock::Unscaled);
  }
}

Task<bool> ScDownloadPresenter::ShowDownloadResourcePopup(double downloadSize) {
  // Up to the next hundredth.
  auto size = TextArgument(downloadSize + 0.005).Format("F2");
  _isContinue =
      co_await App::Popup->ShowYesNoAsync({.title = Localize::Get("SYSTEM_POPUP_TITLE_NOTICE"),
                                           .desc = Localize::Get("SYSTEM_NOTI_DOWNLOAD_RESOURCE", {size})});
  if (!_isContinue) {
    _gauge->SetValue(1);
    // Declining already leads to the title here, so callers only have to stop on false.
    SceneMove::ToTitle();
  }
  co_return _isContinue;
}

}  // namespace Korvane
