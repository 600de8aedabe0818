/*
 * Lets the player choose a language, a graphics level or a resolution from a list. Each popup
 * gives Offer its values, the current one, a way to name them and what to do on a pick. The
 * language is only remembered and returned, while the other two are written to the options and
 * applied with each tap, then saved once after closing.
 */
#include "popups/settings/option_list_popups.h"

#include "common/settings/performance_controller.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(PopupLanguageList);
REGISTER_COMPONENT(GraphicsListPopup);
REGISTER_COMPONENT(ResolutionListPopup);

namespace {

template <class Option>
std::string SettingNameOf(Option option) {
  std::string name = EnumName(option);
  // The text keys are in capitals, so the enum's name is raised before it is joined to the prefix.
  for (char& letter : name) letter = static_cast<char>(std::toupper(letter));
  return Localize::Get("SYSTEM_SETTING_" + name);
}

}  // namespace

Task<E_Language> PopupLanguageList::ShowAsync(std::vector<E_Language> languages, E_Language currentLanguage) {
  // Set before any tap, so closing without a choice gives back the current language.
  _chosen = currentLanguage;
  Offer(std::move(languages), currentLanguage, &Localize::GetLanguageNameText,
        [this](E_Language language) { _chosen = language; });
  CloseOn(_okButton);
  co_await ShowAndWaitAsync();
  co_return _chosen;
}

Task<> GraphicsListPopup::ShowAsync(std::vector<PerformanceType> performanceTypes) {
  SetTitle(Localize::Get(E_Localize::SYSTEM_SETTING_GRAPHICS));
  Offer(std::move(performanceTypes), PerformanceType(OptionSaveData::Instance().PerformanceTypeIndex),
        &SettingNameOf<PerformanceType>, [](PerformanceType type) {
          // Closing the popup doesn't undo a pick. The enum's number is what gets stored, so
          // renumbering its values would change what saved options mean.
          OptionSaveData::Instance().PerformanceTypeIndex = static_cast<int>(type);
          PerformanceController::UpdatePerformance(type);
        });
  co_await ShowAndWaitAsync();
  OptionSaveData::Instance().Save();
}

Task<> ResolutionListPopup::ShowAsync(std::vector<ResolutionType> resolutionTypes) {
  SetTitle(Localize::Get(E_Localize::SYSTEM_SETTING_RESOLUTION));
  Offer(std::move(resolutionTypes), ResolutionType(OptionSaveData::Instance().ResolutionTypeIndex),
        &SettingNameOf<ResolutionType>, [](ResolutionType type) {
          OptionSaveData::Instance().ResolutionTypeIndex = static_cast<int>(type);
          ScreenResolutionController::UpdateResolution(type);
        });
  CloseOn(_button);
  co_await ShowAndWaitAsync();
  // Waits for the popup to close, so trying several resolutions leads to a single save.
  OptionSaveData::Instance().Save();
}

}  // namespace Korvane
