#pragma once

#include "data/enums/game_enums.h"
#include "userdata/device/held_record.h"

namespace Korvane {

ENUM(LinkingType, GOOGLEPLAY, GAMECENTER, GOOGLE, FACEBOOK, NAVER, TWITTER, LINE, APPLE, OAUTH,
     THIRDPARTYSDK);
// A sign-in provider that the account is linked to.
struct NLinkingInfo {
  FIELDS((LinkingType, provider))
};

// The player's settings on this device. Whoever changes them calls Save().
struct OptionSaveData : SaveData<OptionSaveData> {
  static constexpr std::string_view SaveName = "Korvane.UserData.Option.OptionSaveData";
  static constexpr int Version = 0;

  FIELDS((int, CurrentVersion), (float, MusicVolume, 0.8f), (float, SeVolume, 1.0f),
         (float, VoiceVolume, 1.0f), (int, LanguageIndex, -1), (int, VoiceLanguageIndex, -1),
         (int, ResolutionTypeIndex, 2), (int, PerformanceTypeIndex, 1), (bool, IsVibration, true),
         (bool, IsDoubleTab),             // a double tap in battle swaps the heroes
         (bool, IsCameraShakeTab, true),  // the battle's camera shakes
         (std::vector<NLinkingInfo>, LoginTypeList), (bool, IsAutoBattle))

  static OptionSaveData& Instance();

  // E_Language and E_VoiceLanguage; English with Japanese voices until the player has chosen.
  int Language() const { return LanguageIndex == -1 ? static_cast<int>(E_Language::Eng) : LanguageIndex; }
  int VoiceLanguage() const {
    return VoiceLanguageIndex == -1 ? static_cast<int>(E_VoiceLanguage::Jpn) : VoiceLanguageIndex;
  }
};

}  // namespace Korvane
