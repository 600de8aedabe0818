#pragma once

#include "data/enums/game_enums.h"
#include "userdata/device/held_save_data.h"

namespace Korvane {

ENUM(LinkingType, GOOGLEPLAY, GAMECENTER, GOOGLE, FACEBOOK, NAVER, TWITTER, LINE, APPLE, OAUTH,
     THIRDPARTYSDK);
// A sign-in provider that the account is linked to.
struct NLinkingInfo {
  FIELDS((LinkingType, provider))
};

struct CharacterGrowth {
  FIELDS((int, ShopId), (int64_t, CloseDateTick))
};

// The player's settings on this device. Change Instance(), then save it.
struct OptionSaveData : HeldSaveData<OptionSaveData> {
  static constexpr std::string_view SaveName = "Korvane.UserData.Option.OptionSaveData";
  static constexpr int Version = 0;
  static constexpr E_Language DefaulLanguage = E_Language::Eng;
  static constexpr E_VoiceLanguage DefaulVoiceLanguage = E_VoiceLanguage::Jpn;

  FIELDS((int, CurrentVersion, 0), (float, MusicVolume, 0.8f), (float, SeVolume, 1.0f),
         (float, VoiceVolume, 1.0f), (int, LanguageIndex, -1),
         (int, VoiceLanguageIndex, -1),  // -1: not chosen
         (int, ResolutionTypeIndex, 2), (int, PerformanceTypeIndex, 1), (bool, IsVibration, true),
         (bool, IsDoubleTab, false),  // a double tap in battle calls the partner
         (bool, IsCameraShakeTab, true), (std::vector<NLinkingInfo>, LoginTypeList),
         (std::vector<int>, LocalPushList), (bool, AllowTouchStop, false), (float, TouchSensitivity, 0.1f),
         (bool, IsAutoBattle, false), (std::vector<CharacterGrowth>, CharacterGrowthDontShowDay))

  // Brings a record up to the version `Ver` from the one before.
  struct Resolver {
    int Ver;
    std::function<OptionSaveData(OptionSaveData)> Execute;
  };

  static OptionSaveData& Instance();
  // Through the steps that it hasn't taken yet, the oldest first, and saved. No older form needs one so far.
  static OptionSaveData VersionResolve(OptionSaveData data, std::vector<Resolver> resolvers = {});

  E_Language Language() const { return LanguageIndex == -1 ? DefaulLanguage : E_Language(LanguageIndex); }
  E_VoiceLanguage VoiceLanguage() const {
    return VoiceLanguageIndex == -1 ? DefaulVoiceLanguage : E_VoiceLanguage(VoiceLanguageIndex);
  }
};

}  // namespace Korvane
