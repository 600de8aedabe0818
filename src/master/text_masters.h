#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Interface text in all languages.
struct LocalizeMaster : MasterBase<std::string, LocalizeMaster> {
  FIELDS((int, id), (NullableString, Category), (NullableString, Key), (NullableString, Kor),
         (NullableString, Eng), (NullableString, Jpn), (NullableString, Chn))
};

// Line of story dialogue in all languages.
struct DialogueLocalizeMaster : MasterBase<int, DialogueLocalizeMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, Kor), (NullableString, Eng),
         (NullableString, Jpn), (NullableString, Chn))
};

// Background-music track of a music group.
struct BgmMaster : MasterBase<int, BgmMaster> {
  FIELDS((int, id), (NullableString, BgmGroupKey), (NullableString, File), (int, IsLoop), (float, Volume),
         (NullableString, LinkGroupKey))
};

// The playback settings of one named sound.
struct SoundEffectsMaster : MasterBase<std::string, SoundEffectsMaster> {
  FIELDS((int, id), (NullableString, SoundKey), (NullableString, File), (float, Delay /*s*/), (float, Time),
         (int, Loop), (float, Speed), (int, Priority), (NullableString, LinkedSe), (float, FadeIn /*s*/),
         (float, FadeOut /*s*/), (float, Volume))
};

// Voice line of a voice group.
struct CharacterVoiceMaster : MasterBase<int, CharacterVoiceMaster> {
  FIELDS((int, id), (NullableString, GroupKey), (NullableString, SoundKeyExtension),
         (NullableString, TargetCharacter), (int, Priority), (int, Probability /*‰*/),
         (float, CoolTime /*s*/), (int, OncePerRoom), (int, OncePerStage), (int, RemoveAfterPlay))
};

// Timed message of a battle-room message group.
struct IngameMessageConfigMaster : MasterBase<int, IngameMessageConfigMaster> {
  FIELDS((int, id), (NullableString, GroupKey), (NullableString, MessageCondition),
         (int, ConditionValue /*s*/), (NullableString, Duration), (NullableString, MessageKey))
};

// Forbidden word for player names.
struct BanNickNameMaster : MasterBase<int, BanNickNameMaster> {
  FIELDS((int, id), (NullableString, BanNickName))
};

// Page of a help popup.
struct GuideTipMaster : MasterBase<int, GuideTipMaster> {
  FIELDS((int, id), (NullableString, Guide_Locate), (NullableString, Title_Key), (NullableString, Body_Key))
};

// Settings for test accounts.
struct TestAccountSettingDataMaster : MasterBase<int, TestAccountSettingDataMaster> {
  FIELDS((int, Id), (NullableString, RewardType), (NullableString, param1), (NullableString, param2),
         (NullableString, param3), (NullableString, param4))
};

}  // namespace Korvane
