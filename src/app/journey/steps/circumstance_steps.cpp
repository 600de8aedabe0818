/*
 * Adds the steps that arrange the conditions a journey runs under, such as language, connection,
 * window, adverts and payments, besides two that wait. Most of them write one value straight into
 * a shared manager or option. Those made by Setting carry the isSetting mark.
 */
#include "app/journey/journey.h"
#include "app/journey/window_shape.h"
#include "common/localization/localize.h"
#include "core/ads/ad_manager.h"
#include "core/device/internet_watch.h"
#include "core/store/iap_manager.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/io/device.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

// Unscaled, so the wait lasts as long when game time is slowed or stopped.
Task<> Wait(Step step) { co_await Delay(step.Number(1), Clock::Unscaled); }

Task<> ChooseLanguage(Step step) {
  co_await step.WaitFor([] { return SystemLocalization::Current != nullptr; });
  auto& options = OptionSaveData::Instance();
  // The parse result is used unchecked, so a word added to the form must also be a name in
  // E_Language. The choice is saved before the texts are loaded.
  options.LanguageIndex = static_cast<int>(*TryParseEnum<E_Language>(step.Word(1)));
  options.Save();
  SystemLocalization::Current->Load();
}

StepForm Setting(std::string_view form, std::function<void(const Step&)> action) {
  return {.form = form, .play = AtOnce(std::move(action)), .isSetting = true};
}

// Initialising this constant is what registers the forms; nothing needs to read it.
[[maybe_unused]] const bool circumstanceSteps = AddSteps({
    {"wait NUMBER", &Wait},
    {"settle", &SettleAsync, 30},
    {"language Eng|Jpn|Kor", &ChooseLanguage},
    {"internet lost|back", AtOnce([](auto& step) {
       Device::Reachable().Set(step.Word(1) == "lost" ? Reachability::Offline : Reachability::Verified);
     })},
    Setting("internet watched", [](auto&) { InternetWatch::Start(); }),
    Setting("offline", [](auto&) {}),      // ./play reads it
    Setting("seed NUMBER", [](auto&) {}),  // and this
    Setting("window SHAPE", [](auto& step) { Screen::SetSize(SizeOfShape(step.Word(1))); }),
    Setting("allow TEXT", [](auto& step) { step.journey->Allow(step.Word(1)); }),
    Setting("adverts Rewarded|Closed|Failed",
            [](auto& step) { AdManager::LocalResult = *TryParseEnum<E_AdMobRewardType>(step.Word(1)); }),
    Setting("payments succeed|fail",
            [](auto& step) { IAPManager::IsPaymentRefused = step.Word(1) == "fail"; }),
});

}  // namespace
}  // namespace Korvane
