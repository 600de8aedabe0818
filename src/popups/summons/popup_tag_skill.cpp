#include "popups/summons/popup_tag_skill.h"

#include "core/sound/sound_manager.h"
#include "core/util/asset_extension.h"
#include "engine/io/files.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/config.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupTagSkill);

namespace {

// Downloads what holds the asset, if need be. Where that fails, nobody is asked whether to try again: the player may
// have gone on.
Task<bool> FetchQuietlyAsync(std::string assetPath) {
  auto bundles = AssetServices::Bundles;
  co_await bundles->GetAssetBundleListAsync();
  auto name = bundles->GetIncludedAssetBundle(assetPath).BundleName;
  co_return name.empty() || co_await bundles->DownloadAsync(name, {}, nullptr);
}

// A video is downloaded once, and kept as a file beside the bundles. Nothing where it can't be had.
Task<std::optional<std::string>> FetchVideoAsync(std::string assetPath, std::string fileName) {
  try {
    auto file = Files::Join(Config::Instance()->AssetBundlesFullPath(), fileName);
    if (Files::Exists(file)) co_return file;
    if (!co_await FetchQuietlyAsync(assetPath)) co_return std::nullopt;
    if (auto video = co_await AssetServices::Loader->LoadAsync<TextAsset>(assetPath))
      co_return TextAssetExtension::ConvertExtension(*video, fileName);
  } catch (const std::runtime_error& error) {
    LogWarning("video {}: {}", assetPath, error.what());
  }
  co_return std::nullopt;
}

}  // namespace

Task<> PopupTagSkill::ShowAsync(std::string characterName, int index, std::string desc, bool isStarter) {
  Ui::Text(_skillDesc, std::move(desc));
  _videoPlayer->loop = true;
  auto namePart = (isStarter ? "Starter" : "") + characterName;
  co_await PlayAsync(fmt::format("Video/{}/{}TagSkill{}", namePart, characterName, index),
                     fmt::format("{}TagSkill{}.mp4", namePart, index), true);
}

Task<bool> PopupTagSkill::ShowAsyncForSummon(std::string characterName, bool isUserClose) {
  Ui::Hide(_skillDescRoot);
  Ui::Show(_closeButton, isUserClose);
  _outsideButton = nullptr;
  SetDisableBackKey(true);
  _videoPlayer->loop = false;
  return PlayAsync(fmt::format("Video/{0}/{0}Summon", characterName), characterName + "Summon.mp4",
                   isUserClose);
}

Task<bool> PopupTagSkill::PlaySummonVideoAsync(std::string characterName, bool isUserClose) {
  auto popup = co_await CreatePopupAsync<PopupTagSkill>();
  auto removal = popup_opening::RemoveAtEnd(popup.Get());
  co_return co_await popup->ShowAsyncForSummon(std::move(characterName), isUserClose);
}

Task<bool> PopupTagSkill::PlayAsync(std::string assetPath, std::string fileName, bool isAskedFor) {
  auto fetching = FetchVideoAsync(assetPath, fileName);
  if (!isAskedFor) {
    // A slow download goes on while the player does, and the video comes with his next visit.
    constexpr double patience = 2;  // seconds
    auto block = HoldInput();
    co_await NextFrame();  // the move to this scene ends first, and takes its own sign away
    auto sign = HoldLoadingSign();
    auto end = Time::Now(Clock::Unscaled) + patience;
    co_await Until([&] { return fetching.Done() || Time::Now(Clock::Unscaled) > end; });
    if (!fetching.Done() || !fetching.Get()) co_return false;
  }
  Show(true);
  auto closing = WaitInputAsync();
  if (_videoPlayer->screen) _videoPlayer->screen->SetEnabled(false);
  co_await Until([&] { return fetching.Done() || closing.Done(); });
  auto file = closing.Done() ? std::nullopt : fetching.Get();
  if (!file) {
    if (!closing.Done()) Ui::Toast("UI_VIDEO_UNPLAYABLE");
    co_await HideAsync();
    co_return false;
  }
  _videoPlayer->volume = SoundManager::Instance().GetSeVolume();
  _videoPlayer->Play(*file);
  CloseAtEndAsync(*file).Forget();
  co_await closing;
  co_await HideAsync();
  co_return _hasEnded;
}

Task<> PopupTagSkill::CloseAtEndAsync(std::string file) {
  co_await While([this] { return _videoPlayer && _videoPlayer->IsRunning(); });
  auto end = _videoPlayer ? _videoPlayer->GetState() : VideoPlayer::State::Stopped;
  if (end == VideoPlayer::State::Failed) {
    LogWarning("video {}: {}", file, _videoPlayer->Failure());
    Files::Delete(file);  // the next showing fetches it anew
    Ui::Toast("UI_VIDEO_UNPLAYABLE");
  }
  _hasEnded = end == VideoPlayer::State::Ended;
  Close();
}

}  // namespace Korvane
