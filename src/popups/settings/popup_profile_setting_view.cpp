/*
 * Binds the controls of the settings page to fields of the saved options. Each control first takes
 * its value from the options without a notification, then passes later changes to
 * PopupProfileSettingModel::Set, which stores the field, applies sound and vibration, and saves.
 * Languages are chosen in a list popup instead; a new text language also reloads the texts and
 * leaves for the lobby, while a new voice language only renews the names shown.
 */
#include "popups/settings/popup_profile_setting_view.h"

#include "core/device/vibration_manager.h"
#include "core/sound/sound_manager.h"
#include "popups/settings/option_list_popups.h"
#include "ui/kit/messages.h"
#include "ui/localization/localized_texts.h"

namespace Korvane {

REGISTER_COMPONENT(PopupProfileSettingView);

namespace {

using SettingModel = PopupProfileSettingModel;

// The languages of voices have the numbers of those of texts.
E_Language SpokenLanguage() { return static_cast<E_Language>(SettingModel::Options().VoiceLanguage()); }

// What outlives the scenes, such as the menu bar, would keep the old ones until it is shown again.
void TranslateWhatStays() {
  for (auto* text : Object::FindAll<TextMeshLocalization>()) text->Translate();
}

}  // namespace

// Runs after each Set, whichever option it was, so all three volumes and the vibration are applied
// again even when only a language changed. An option that another manager must hear of has to be
// passed on here.
void PopupProfileSettingModel::SaveOptions() {
  auto& options = OptionSaveData::Instance();
  auto& sound = SoundManager::Instance();
  sound.SetBgmVolume(options.MusicVolume);
  sound.SetSeVolume(options.SeVolume);
  sound.SetVoiceVolume(options.VoiceVolume);
  VibrationManager::Set(options.IsVibration);
  options.Save();
}

void PopupProfileSettingView::Initialize() {
  BindVolume(*_sliderBGM, &OptionSaveData::MusicVolume);
  BindVolume(*_sliderSE, &OptionSaveData::SeVolume);
  BindVolume(*_sliderVoice, &OptionSaveData::VoiceVolume);
  BindSwitch(*_vibrationTab, &OptionSaveData::IsVibration);
  BindSwitch(*_doubleTabTab, &OptionSaveData::IsDoubleTab);
  BindSwitch(*_cameraShakeTab, &OptionSaveData::IsCameraShakeTab);
  _performanceTab->ToggleWithoutNotify(SettingModel::Options().PerformanceTypeIndex);
  _performanceTab->ChangeToggle
      .Subscribe([](int tab) { SettingModel::Set(&OptionSaveData::PerformanceTypeIndex, tab); })
      .AddTo(*this);
  ShowLanguages();
  OnTap(_language, this, &PopupProfileSettingView::ChangeLanguageAsync);
  OnTap(_voiceLanguage, this, &PopupProfileSettingView::ChangeVoiceLanguageAsync);
}

void PopupProfileSettingView::BindVolume(Slider& slider, float OptionSaveData::* volume) {
  // Set silently, so that opening the page doesn't save the value that was just read.
  slider.SetSilently(SettingModel::Options().*volume);
  slider.Changes().Subscribe([volume](float value) { SettingModel::Set(volume, value); }).AddTo(*this);
}

void PopupProfileSettingView::BindSwitch(ToggleController& tabs, bool OptionSaveData::* option) {
  // Tab 0 means on and tab 1 off: true selects tab 0, and a move to tab 1 stores false.
  tabs.ToggleWithoutNotify(SettingModel::Options().*option ? 0 : 1);
  tabs.ChangeToggle.Subscribe([option](int tab) { SettingModel::Set(option, tab == 0); }).AddTo(*this);
}

void PopupProfileSettingView::ShowLanguages() {
  _language->SetName(Localize::GetLanguageNameText(SettingModel::Options().Language()));
  _voiceLanguage->SetName(Localize::GetLanguageNameText(SpokenLanguage()));
}

Task<> PopupProfileSettingView::ChangeLanguageAsync() {
  std::vector offered{E_Language::Eng, E_Language::Jpn, E_Language::Kor};
  auto current = SettingModel::Options().Language();
  auto chosen = co_await OpenPopupAsync<PopupLanguageList>(offered, current);
  if (chosen == current) co_return;
  PopupManager::Texts question{.title = Localize::Get("SYSTEM_POPUP_LANGUAGE_CHAGE_TITLE"),
                               .desc = Localize::Get("SYSTEM_POPUP_LANGUAGE_CHAGE_DESC")};
  if (!co_await Ui::AskAsync(question)) co_return;
  // The order matters: the choice is stored before the texts are loaded, and they are loaded
  // before the lasting labels are translated. The scene changes last.
  SettingModel::Set(&OptionSaveData::LanguageIndex, static_cast<int>(chosen));
  SystemLocalization::Current->Load();
  TranslateWhatStays();
  SceneMove::ToLobby();
}

Task<> PopupProfileSettingView::ChangeVoiceLanguageAsync() {
  std::vector offered{E_Language::Jpn, E_Language::Kor};
  auto chosen = co_await OpenPopupAsync<PopupLanguageList>(offered, SpokenLanguage());
  // Compared with the options as they are after the wait. Unlike the text language, this asks for
  // no confirmation and reloads nothing.
  if (chosen == SpokenLanguage()) co_return;
  SettingModel::Set(&OptionSaveData::VoiceLanguageIndex, static_cast<int>(chosen));
  // The page may have gone while the list was open; the choice is saved all the same.
  if (_language) ShowLanguages();
}

}  // namespace Korvane
