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

// A video is downloaded once, and kept as a file beside the bundles. Nothing where it can't be had.
Task<std::optional<std::string>> FetchVideoAsync(std::string assetPath, std::string fileName) {
  auto block = HoldInput();
  try {
    auto file = Files::Join(Config::Instance()->AssetBundlesFullPath(), fileName);
    if (Files::Exists(file)) co_return file;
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
  return PlayAsync(fmt::format("Video/{}/{}TagSkill{}", namePart, characterName, index),
                   fmt::format("{}TagSkill{}.mp4", namePart, index));
}

Task<> PopupTagSkill::ShowAsyncForSummon(std::string characterName, bool isUserClose) {
  Ui::Hide(_skillDescRoot);
  Ui::Show(_closeButton, isUserClose);
  _outsideButton = nullptr;
  SetDisableBackKey(true);
  _videoPlayer->loop = false;
  return PlayAsync(fmt::format("Video/{0}/{0}Summon", characterName), characterName + "Summon.mp4");
}

Task<> PopupTagSkill::PlaySummonVideoAsync(std::string characterName, bool isUserClose) {
  auto popup = co_await CreatePopupAsync<PopupTagSkill>();
  auto removal = popup_opening::RemoveAtEnd(popup.Get());
  co_await popup->ShowAsyncForSummon(std::move(characterName), isUserClose);
}

Task<> PopupTagSkill::PlayAsync(std::string assetPath, std::string fileName) {
  auto file = co_await FetchVideoAsync(assetPath, fileName);
  if (!file) co_return Ui::Toast("UI_VIDEO_UNPLAYABLE");
  Show(true);
  _videoPlayer->volume = SoundManager::Instance().GetSeVolume();
  _videoPlayer->Play(*file);
  CloseAtEndAsync(*file).Forget();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> PopupTagSkill::CloseAtEndAsync(std::string file) {
  co_await While([this] { return _videoPlayer && _videoPlayer->IsRunning(); });
  if (_videoPlayer && _videoPlayer->GetState() == VideoPlayer::State::Failed) {
    LogWarning("video {}: {}", file, _videoPlayer->Failure());
    Files::Delete(file);  // the next showing fetches it anew
    Ui::Toast("UI_VIDEO_UNPLAYABLE");
  }
  Close();
}

}  // namespace Korvane
