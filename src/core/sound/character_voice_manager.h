#pragma once

#include <map>

#include "engine/core/loop.h"
#include "master/text_masters.h"

namespace Korvane {

// A hero's spoken line.
struct CharacterVoice {
  CharacterVoice(const CharacterVoiceMaster& row, std::string characterName, std::string soundKey = {});
  std::string PlayName() const { return CharacterName + "/" + SoundKey; }

  std::string CharacterName;
  std::string GroupKey;
  std::string SoundKey;
  int Priority;  // the larger one is heard
  float CoolTime;
  bool IsOncePerRoom;
  bool IsOncePerStage;
  bool RemoveAfterPlay;
};
using CharacterVoiceRef = std::shared_ptr<const CharacterVoice>;

// What was said in a run, handed on from stage to stage.
struct CharacterVoiceIgnoreData {
  using Spoken = std::vector<std::pair<std::string, std::string>>;  // group and hero
  std::vector<std::string> IgnoreList;                              // play names of lines that are used up
  Spoken OncePerStageList;
  std::map<std::string, float> TimedIgnoreDictionary;  // seconds until a group may be heard again
};

// What the voices need to know of a battle.
struct VoiceParty {
  std::function<std::string()> ControlHero, SubHero;  // their names; empty for none
  std::function<float()> DeltaTime;                   // of the heroes' battle clock
};

// Decides who says what, and whether at all, and has the sound manager play it.
class CharacterVoiceManager {
 public:
  static CharacterVoiceManager& Instance();

  // For each room of a battle. Without data a new run begins.
  void InitializeForBattle(VoiceParty party, std::shared_ptr<CharacterVoiceIgnoreData> ignoreData,
                           bool isStageStart);
  // The waiting times stand still until the next room.
  void CleanUp();
  const std::shared_ptr<CharacterVoiceIgnoreData>& IgnoreData() const { return _ignoreData; }

  // A line of the party, or of one hero, if the group's rules allow it now.
  Task<> PlayAsync(std::string groupKey, std::string characterName = {});
  // A hero's line of that group, whatever its rules. Null for an unknown group.
  Task<CharacterVoiceRef> PlaySingleAsync(std::string groupKey, std::string characterName,
                                          std::string soundKey = {});
  Task<> PlaySelectedVoiceAsync(CharacterVoiceRef selectedVoice);
  void StopVoice(const CharacterVoice& voice);
  Task<> StopAllAsync();

 private:
  std::vector<CharacterVoiceRef> Candidates(const Rows<CharacterVoiceMaster>& rows,
                                            const std::string& characterName) const;
  void NoteSpoken(const CharacterVoice& voice);
  void CountDown();

  VoiceParty _party;
  std::shared_ptr<CharacterVoiceIgnoreData> _ignoreData = std::make_shared<CharacterVoiceIgnoreData>();
  CharacterVoiceIgnoreData::Spoken _oncePerRoomList;
  std::vector<CharacterVoiceRef> _currentPlayList;
  ScopedSubscription _countdown;
};

}  // namespace Korvane
