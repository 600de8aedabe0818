#pragma once

#include "ui/kit/popup_kit.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

// The player's options. Each change is saved, and volumes and vibration take effect at once.
struct PopupProfileSettingModel {
  static const OptionSaveData& Options() { return OptionSaveData::Instance(); }

  template <class T>
  static void Set(T OptionSaveData::* option, T value) {
    OptionSaveData::Instance().*option = std::move(value);
    SaveOptions();
  }
  static void SaveOptions();
};

// The settings page. The three kinds of notifications that its layout offers have nothing behind them yet.
class PopupProfileSettingView final : public Component {
  COMPONENT(PopupProfileSettingView, Component)
  SETTINGS((Ptr<UIButton>, _language), (Ptr<UIButton>, _voiceLanguage), (Ptr<Slider>, _sliderBGM),
           (Ptr<Slider>, _sliderSE), (Ptr<Slider>, _sliderVoice),
           (Ptr<ToggleController>, _vibrationTab),  // two tabs, on and off; so have the next two
           (Ptr<ToggleController>, _doubleTabTab), (Ptr<ToggleController>, _cameraShakeTab),
           (Ptr<ToggleController>, _performanceTab))
 public:
  // Called once for a popup.
  void Initialize();

 private:
  void BindVolume(Slider& slider, float OptionSaveData::* volume);
  void BindSwitch(ToggleController& tabs, bool OptionSaveData::* option);
  void ShowLanguages();
  Task<> ChangeLanguageAsync();
  Task<> ChangeVoiceLanguageAsync();
};

}  // namespace Korvane
