/*
 * Chooses a hero's line, checks it against what was said before and has the sound manager play it.
 * PlayAsync filters by waiting time, probability and the lists of spoken lines; PlaySingleAsync
 * skips these. Both end in PlaySelectedVoiceAsync, which needs the line to be in the voice bundle
 * and lets a hero say one line at a time. What was said is noted for the room here, and for the
 * stage and the run in the ignore data. InitializeForBattle supplies the party and starts the
 * countdown of waiting times; CleanUp ends both.
 */
#include "core/sound/character_voice_manager.h"

#include "core/sound/sound_manager.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "framework/data/assets/asset_services.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

constexpr int everyTime = 1000;  // a probability

// Whether the player has that hero's voice, and this line in it.
Task<bool> HasLine(CharacterVoiceRef voice) {
  if (!AssetServices::Bundles) co_return false;
  auto bundles = co_await AssetServices::Bundles->GetAssetBundleListAsync();
  if (!bundles) co_return false;
  auto language = EnumName(OptionSaveData::Instance().VoiceLanguage());
  // The bundle is named in lower case after language and hero, while the line inside is sought by
  // its full asset path. A missing bundle and a missing line both give false.
  auto* bundle = bundles->Find(ToLower(fmt::format("sound_voice_{}_{}", language, voice->CharacterName)));
  auto line = fmt::format("Assets/AssetBundles/{}{}", SoundManager::GetVoicePath(), voice->PlayName());
  co_return bundle&& std::ranges::find(bundle->Assets, line, &AssetPathOf) != bundle->Assets.end();
}

bool Contains(const CharacterVoiceIgnoreData::Spoken& spoken, const std::string& group,
              const std::string& hero) {
  return std::ranges::find(spoken, std::pair(group, hero)) != spoken.end();
}

}  // namespace

// SoundKey is built from the member CharacterName, which is declared before it and thus already
// set; the parameter has been moved from by then. Hero "Ann" with the extension "Win" gets the key
// "Ann_Win" and the play name "Ann/Ann_Win".
CharacterVoice::CharacterVoice(const CharacterVoiceMaster& row, std::string characterName,
                               std::string soundKey)
    : CharacterName(std::move(characterName)),
      GroupKey(row.GroupKey),
      SoundKey(soundKey.empty() ? CharacterName + "_" + row.SoundKeyExtension : std::move(soundKey)),
      Priority(row.Priority),
      CoolTime(row.CoolTime),
      IsOncePerRoom(row.OncePerRoom > 0),
      IsOncePerStage(row.OncePerStage > 0),
      RemoveAfterPlay(row.RemoveAfterPlay > 0) {}

CharacterVoiceManager& CharacterVoiceManager::Instance() {
  static CharacterVoiceManager instance;
  return instance;
}

void CharacterVoiceManager::InitializeForBattle(VoiceParty party,
                                                std::shared_ptr<CharacterVoiceIgnoreData> ignoreData,
                                                bool isStageStart) {
  _party = std::move(party);
  // The caller's object is used itself, not a copy, so what is noted in this room reaches whoever
  // holds it.
  _ignoreData = ignoreData ? std::move(ignoreData) : std::make_shared<CharacterVoiceIgnoreData>();
  if (isStageStart) _ignoreData->OncePerStageList.clear();
  _oncePerRoomList.clear();
  _countdown = EveryFrame().Subscribe([this] { CountDown(); });
}

void CharacterVoiceManager::CleanUp() {
  // Must come before the party is emptied: CountDown calls DeltaTime, and calling an empty
  // std::function throws.
  _countdown.Dispose();
  _party = {};
}

void CharacterVoiceManager::CountDown() {
  auto& waiting = _ignoreData->TimedIgnoreDictionary;
  float passed = _party.DeltaTime();
  // With 0.02 seconds left and frames of 0.016, the first frame leaves 0.004 and the second goes
  // below zero, so the group is erased then.
  for (auto& [group, seconds] : waiting) seconds -= passed;
  std::erase_if(waiting, [](auto& group) { return group.second <= 0; });
}

std::vector<CharacterVoiceRef> CharacterVoiceManager::Candidates(const Rows<CharacterVoiceMaster>& rows,
                                                                 const std::string& characterName) const {
  std::vector<CharacterVoiceRef> candidates;
  for (auto& row : rows) {
    // The room and stage lists bar a hero from the whole group, whereas IgnoreList bars a single
    // line of that hero.
    auto add = [&](const std::string& hero) {
      if (hero.empty() || Contains(_oncePerRoomList, row->GroupKey, hero) ||
          Contains(_ignoreData->OncePerStageList, row->GroupKey, hero))
        return;
      auto voice = std::make_shared<CharacterVoice>(*row, hero);
      auto& used = _ignoreData->IgnoreList;
      if (std::ranges::find(used, voice->PlayName()) == used.end()) candidates.push_back(std::move(voice));
    };
    // A named hero is tried for each row, whatever its TargetCharacter says.
    if (!characterName.empty()) {
      add(characterName);
      continue;
    }
    auto& target = row->TargetCharacter;
    // "PlayerAll" matches here and below, so one row can give two candidates.
    if (_party.ControlHero && (target == "PlayerControl" || target == "PlayerAll")) add(_party.ControlHero());
    if (_party.SubHero && (target == "PlayerPartner" || target == "PlayerAll")) add(_party.SubHero());
  }
  return candidates;
}

Task<> CharacterVoiceManager::PlayAsync(std::string groupKey, std::string characterName) {
  if (_ignoreData->TimedIgnoreDictionary.contains(groupKey)) co_return;
  auto rows = CharacterVoiceMaster::Where<&CharacterVoiceMaster::GroupKey>(groupKey);
  if (rows.empty()) {
    LogError("CharacterVoiceManager PlayAsync invalid groupKey : {}", groupKey);
    co_return;
  }
  // The first row's probability stands for the whole group. The draw runs from 0 to 999, so 250
  // lets a quarter of the calls through and 1000 lets them all through.
  if (Random::Sound(everyTime) >= rows.front()->Probability) co_return;
  auto candidates = Candidates(rows, characterName);
  if (candidates.empty()) {
    LogError("Character Voice playCandidate count zero");
    co_return;
  }
  co_await PlaySelectedVoiceAsync(
      candidates[static_cast<size_t>(Random::Sound(static_cast<int>(candidates.size())))]);
}

// Takes the group's first row. The voice is returned even if PlaySelectedVoiceAsync decided not to
// play it.
Task<CharacterVoiceRef> CharacterVoiceManager::PlaySingleAsync(std::string groupKey,
                                                               std::string characterName,
                                                               std::string soundKey) {
  auto row = CharacterVoiceMaster::First<&CharacterVoiceMaster::GroupKey>(groupKey);
  if (!row) {
    LogError("PlaySingleAsync groupKey {} not available.", groupKey);
    co_return nullptr;
  }
  auto voice = std::make_shared<const CharacterVoice>(*row, std::move(characterName), std::move(soundKey));
  co_await PlaySelectedVoiceAsync(voice);
  co_return voice;
}

Task<> CharacterVoiceManager::PlaySelectedVoiceAsync(CharacterVoiceRef voice) {
  if (!co_await HasLine(voice)) co_return;
  auto spoken = std::ranges::find(_currentPlayList, voice->CharacterName,
                                  [](auto& other) { return other->CharacterName; });
  if (spoken != _currentPlayList.end()) {
    // An equal priority interrupts: 5 replaces 5, but 5 is dropped while 6 is heard.
    if ((*spoken)->Priority > voice->Priority) co_return;
    StopVoice(**spoken);
    _currentPlayList.erase(spoken);
  }
  // Listed before it is played, so that onComplete finds it however soon it runs.
  _currentPlayList.push_back(voice);
  SoundManager::Instance().PlayVoice(voice->PlayName(),
                                     {.onComplete = [this, voice] { std::erase(_currentPlayList, voice); }});
  NoteSpoken(*voice);
}

// The waiting time is kept by group and so silences it for every hero, while the once-only lists
// hold group and hero together. Lines from PlaySingleAsync are noted as well.
void CharacterVoiceManager::NoteSpoken(const CharacterVoice& voice) {
  if (voice.CoolTime > 0) _ignoreData->TimedIgnoreDictionary[voice.GroupKey] = voice.CoolTime;
  if (voice.IsOncePerRoom) _oncePerRoomList.emplace_back(voice.GroupKey, voice.CharacterName);
  if (voice.IsOncePerStage) _ignoreData->OncePerStageList.emplace_back(voice.GroupKey, voice.CharacterName);
  if (voice.RemoveAfterPlay) _ignoreData->IgnoreList.push_back(voice.PlayName());
}

void CharacterVoiceManager::StopVoice(const CharacterVoice& voice) {
  SoundManager::Instance().StopVoice(voice.PlayName());
}

Task<> CharacterVoiceManager::StopAllAsync() {
  // Walks a copy, because onComplete erases from the list itself.
  for (auto& voice : std::vector(_currentPlayList)) StopVoice(*voice);
  SoundManager::Instance().StopVoice();
  co_return;
}

}  // namespace Korvane
