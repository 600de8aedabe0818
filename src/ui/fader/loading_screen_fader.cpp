/*
 * Runs a loading screen that outlives scene changes. InitializeAsync hides it, draws a tip and a
 * picture, and starts typing the tip once the picture has loaded. FadeIn and FadeOut then switch
 * it by way of Show, which keeps alpha, touch blocking and the pause of the typing in step.
 */
#include "ui/fader/loading_screen_fader.h"

#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/object/scenes.h"
#include "framework/data/config/config.h"
#include "framework/upward.h"
#include "master/config_masters.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {

REGISTER_COMPONENT(LoadingScreenFader);

namespace {

// One of the values in a configuration's list.
std::string OneOf(std::string_view key, const char* fallback) {
  auto values = Split(GlobalConfigMaster::GetString(key, fallback), ';');
  // Relies on Range leaving out its upper end, or the index could pass the last value.
  return values.empty() ? "" : values[static_cast<size_t>(Random::Range(0, static_cast<int>(values.size())))];
}

}  // namespace

void LoadingScreenFader::OnCreated() { Scenes::KeepAcrossLoads(Host()); }

Task<> LoadingScreenFader::InitializeAsync() {
  FadeOutImmediate();
  auto tip = LocalizeText(OneOf("LoadingTipTextKey", "TIP_TEXT_01"));
  _tip->text = tip;
  bool hasDownloads = Files::Exists(Config::Instance()->AssetBundlesFullPath() + "spriteatlas");
  Icon picture{hasDownloads ? "Atlas_SD" : "Atlas_IncludeBuild", OneOf("LoadingImage", "Icon_Maid_SD_001")};
  co_await UIExtension::LoadIconAsync(_character, picture);
  if (_typewriteText) _typewriteText->StartTypewritingAsync(tip, 1, false).Forget();
}

void LoadingScreenFader::Show(float alpha) {
  // A fade that still runs would go on writing its alpha over the new one.
  Tween::KillAll(*_rootCanvas);
  _rootCanvas->alpha = alpha;
  _rootCanvas->blocksRaycasts = alpha > 0;
  if (_typewriteText) _typewriteText->IsPause = alpha == 0;
}

Task<> LoadingScreenFader::FadeIn(std::optional<float>) {
  Show(1);
  return Task<>::FromResult();
}

Task<> LoadingScreenFader::FadeOut(std::optional<float>) {
  co_await Tween::To(*_rootCanvas, &CanvasGroup::alpha, 0, 0.5f);
  // The tween changes alpha alone, so the fading screen blocks touches until this call.
  Show(0);
}

}  // namespace Korvane
