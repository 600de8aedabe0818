/*
 * Plays music, effects and voices by name. A row of the sound table, where there is one, gives the
 * file and adjusts the options; otherwise the name is the file. Effects and voices go through
 * PlayLinked and PlayOnce on their own channels. Music keeps one current piece and a number raised
 * with each new piece or stop, so that late loads and end reports of older ones drop out. Both
 * ways load through LoadAsync, whose marks tell the other methods what is still on its way.
 * Initialize must come first, as it sets the loader and makes the players.
 */
#include "core/sound/sound_manager.h"

#include "core/sound/sound_names.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "framework/data/assets/asset_services.h"
#include "framework/upward.h"
#include "master/text_masters.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

constexpr double repeatGap = 0.05;  // seconds; many hits in one frame make one sound
constexpr std::string_view mute = "Mute";
const std::string bgmFolder = "Sound/Bgm/";

// The title comes before the tables' download. Once the table is there, the disk is not asked again.
bool HasSoundTable() {
  // The initialiser runs once and registers the reset, so after the cache is cleared the table is
  // looked for again.
  static bool isThere = [] {
    MasterLoader::OnClearCacheAll([] { isThere = false; });
    return false;
  }();
  return isThere = isThere || MasterLoader::Exists("SoundEffectsMaster");
}

Row<SoundEffectsMaster> RowOf(const std::string& name) {
  return HasSoundTable() ? SoundEffectsMaster::GetOrDefault(name) : nullptr;
}

// The result may refer to `name` itself, so it must not outlive the argument.
const std::string& FileOf(const std::string& name) {
  if (auto row = RowOf(name)) return row->File;
  return name;
}

// As its row has the sound, if it has one, and the caller wishes it.
SoundOptions OptionsFor(const Row<SoundEffectsMaster>& row, const SeOptions& wish) {
  SoundOptions sound{
      .volumeScale = wish.volumeScale, .isLoop = wish.isLoop, .delay = wish.delay, .speed = wish.speed};
  if (!row) return sound;
  // Volume and speed multiply, delays add up: a wish of 0.5 with a row volume of 0.8 gives 0.4,
  // and delays of 0.1 and 0.2 give 0.3.
  sound.volumeScale *= row->Volume;
  sound.isLoop |= row->Loop == 1;
  sound.delay += row->Delay;
  sound.speed *= row->Speed;
  sound.priority = row->Priority;
  sound.fadeIn = row->FadeIn;
  sound.fadeOut = row->FadeOut;
  // Loop has two uses: 1 sets isLoop above, and a larger value is a number of plays. So 3 plays
  // three times without isLoop, and 0 plays once.
  sound.playCount = std::max(1, row->Loop);
  sound.time = row->Time;
  return sound;
}

// Players know a clip by the last part of its path.
std::string_view ClipNameOf(std::string_view file) { return file.substr(file.rfind('/') + 1); }

}  // namespace

SoundManager& SoundManager::Instance() {
  static SoundManager instance;
  return instance;
}

void SoundManager::Initialize(std::shared_ptr<IAssetLoader> loader) {
  // The music player is made last, so its presence shows that the set-up was done; a second call
  // changes nothing.
  if (_bgmPlayer) return;
  _loader = std::move(loader);
  auto& object = Object::Create("SoundManager");
  Scenes::KeepAcrossLoads(object);
  _se.player = object.Add<SoundPlayer>();
  _voice.player = object.Add<SoundPlayer>();
  _bgmPlayer = object.Add<BGMPlayer>();
  _currentBgm.clear();
  _currentBgmGroupKey.clear();
  SetAudioMixer().Forget();
}

Task<> SoundManager::SetAudioMixer() {
  auto mixer = co_await _loader->LoadAsync<SoundMixer>("Sound/AudioMixer");
  auto* group = mixer ? mixer->Find("Master") : nullptr;
  if (!group || !_bgmPlayer) co_return;
  for (SoundPlayer* player :
       {_voice.player.Get(), _se.player.Get(), static_cast<SoundPlayer*>(_bgmPlayer.Get())})
    player->AudioMixer = *group;
}

// ── Music ──

void SoundManager::ProcessBgmGroupKey(const std::string& groupKey, bool isLink) {
  if (groupKey == mute) return StopBgm();
  auto rows = BgmMaster::Where<&BgmMaster::BgmGroupKey>(groupKey);
  // A group that still plays goes on without a new draw. A link has to pass here, as it continues
  // the current group.
  if (rows.empty() || (!isLink && _currentBgmGroupKey == groupKey && IsBgmPlaying(_currentBgm))) return;
  auto picked = rows[static_cast<size_t>(Random::Sound(static_cast<int>(rows.size())))];

  // The group already plays: this piece, or one that another has led to.
  bool plays = IsBgmPlaying(picked->File);
  if (!picked->LinkGroupKey.empty())
    for (auto& row : rows)
      if (!row->LinkGroupKey.empty())
        for (auto& follower : BgmMaster::Where<&BgmMaster::BgmGroupKey>(row->LinkGroupKey))
          plays |= IsBgmPlaying(follower->File);
  // Copied now, because StopBgm and PlayBGM below overwrite _currentBgmGroupKey. If group "Field"
  // leads on to "FieldLoop", the current group stays "Field".
  auto group = isLink ? _currentBgmGroupKey : groupKey;  // a linked piece belongs to the one before
  if (!plays) {
    if (!isLink) StopBgm();
    std::function<void()> follow;
    if (!picked->LinkGroupKey.empty())
      follow = [this, link = picked->LinkGroupKey] { ProcessBgmGroupKey(link, true); };
    PlayBGM(picked->File, picked->IsLoop == 1, picked->Volume, std::move(follow), isLink);
  }
  _currentBgmGroupKey = group;
}

void SoundManager::PlayBGM(const std::string& name, bool isLoop, float volume,
                           std::function<void()> onComplete, bool isLink) {
  auto row = RowOf(name);
  auto file = row ? row->File : name;
  if (!_bgmPlayer || (_currentBgm == file && IsBgmPlaying(file))) return;
  _currentBgm = file;
  _currentBgmGroupKey.clear();
  // Raised before the two tasks below take note of it, so both belong to this piece and those of
  // earlier pieces find their number outdated.
  ++_bgmNumber;
  SoundOptions options{
      .volumeScale = row ? row->Volume : volume, .isLoop = isLoop, .speed = row ? row->Speed : 1};
  StartBgm(file, options, isLink).Forget();
  if (onComplete) ReportBgmEnd(file, std::move(onComplete)).Forget();
}

Task<> SoundManager::StartBgm(std::string file, SoundOptions options, bool isLink) {
  int number = _bgmNumber;
  auto clip = co_await LoadAsync(bgmFolder + file);
  // If piece 4 is asked for while piece 3 loads, 3 no longer equals 4 and the late clip isn't
  // played.
  bool isWanted = number == _bgmNumber && _currentBgm == file;
  if (!clip || !_bgmPlayer || !isWanted) co_return;
  _bgmPlayer->IsFirstBgm = !isLink;
  co_await _bgmPlayer->Play(clip, options);
}

// Only while no other piece was asked for, and no silence.
Task<> SoundManager::ReportBgmEnd(std::string file, std::function<void()> onComplete) {
  int number = _bgmNumber;
  // Waits for a frame before it first asks whether the piece plays.
  do co_await NextFrame();
  while (number == _bgmNumber && IsBgmPlaying(file));
  if (number == _bgmNumber) onComplete();
}

void SoundManager::StopBgm() {
  _currentBgmGroupKey = mute;
  _currentBgm.clear();
  // Keeps a piece that still loads from starting after the stop, and its onComplete from running.
  ++_bgmNumber;
  if (_bgmPlayer) _bgmPlayer->Stop();
}

bool SoundManager::IsBgmPlaying(const std::string& name) const {
  // One that still loads takes the place of what is heard.
  if (_loading.contains(bgmFolder + _currentBgm)) return name == _currentBgm;
  return _bgmPlayer && _bgmPlayer->IsPlaying(ClipNameOf(name));
}

void SoundManager::SetBgmVolume(float volume) {
  // A fade still under way would overwrite this volume with its next step.
  _bgmFade.Kill();
  SetVolume(_bgmPlayer, volume);
}

void SoundManager::SetBgmVolumeFade(float volume, float fadeTime) {
  _bgmFade.Kill();
  if (!_bgmPlayer) return;
  // Starts from the present volume, so a fade that replaces another goes on without a jump.
  _bgmFade = Tween::Value(*_bgmPlayer, GetBgmVolume(), volume, fadeTime,
                          [this](float value) { SetVolume(_bgmPlayer, value); });
}

// ── Effects and voices ──

void SoundManager::Play(Channel& channel, const std::string& name, const SeOptions& options) {
  PlayLinked(&channel, name, options).Forget();
}

// A sound, and those that its row and theirs name to follow it.
Task<> SoundManager::PlayLinked(Channel* channel, std::string name, SeOptions options) {
  std::set<std::string> played;
  while (true) {
    auto effect = TryParseEnum<E_Se>(name);
    bool isOfBattle = effect && *effect < E_Se::BATTLE_SOUND_EFFECT_MAX;
    // Once the battle is decided its effects are left out, but onComplete still runs so that
    // whoever waits for it can go on.
    if (isOfBattle && !options.decidesBattle && IsBattleDecided()) {
      if (options.onComplete) options.onComplete();
      co_return;
    }
    auto row = RowOf(name);
    auto& file = FileOf(name);  // of `row`, or `name` itself
    auto sound = OptionsFor(row, options);
    double now = Time::SinceStart();
    // Keeps the time already noted for this file. Names that share a file count as one sound.
    auto [last, isFirst] = channel->accepted.try_emplace(file, now);
    // Last accepted at 10.00, a call at 10.03 is a repeat without delay, since 0.03 is below 0.05;
    // with a delay of 0.1 it makes 0.13 and is played.
    bool isRepeat = !isFirst && now - last->second + sound.delay < repeatGap;
    // Repeats don't move the time on. Otherwise a steady stream of hits would silence itself after
    // the first.
    if (!isRepeat) last->second = now;
    auto playing = isRepeat ? Task<>::FromResult() : PlayOnce(channel, file, sound);
    // The names noted end a ring: A leads to B, and B's link back to A is not followed.
    if (row && !row->LinkedSe.empty() && row->LinkedSe != name && !played.contains(row->LinkedSe)) {
      played.insert(name);
      name = row->LinkedSe;
      // The caller's delay is spent once. A wish of 0.5 holds back the first sound and this wait,
      // and the followers then have just the delay of their own rows.
      co_await Delay(std::exchange(options.delay, 0));
      continue;
    }
    if (!options.onComplete) co_return;
    // Reached by the last sound of the chain, so onComplete waits for that one alone. Even a
    // repeat waits until the file is no longer heard.
    co_await playing;
    do co_await NextFrame();
    while (IsLoading(*channel, file) || IsPlaying(*channel, file));
    options.onComplete();
    co_return;
  }
}

Task<> SoundManager::PlayOnce(Channel* channel, std::string file, SoundOptions options) {
  auto path = channel->folder() + file;
  // A file that is already loading isn't asked for twice; the earlier request will play it.
  if (!channel->player || _loading.contains(path)) co_return;
  auto clip = co_await LoadAsync(path);
  if (clip && channel->player) co_await channel->player->Play(clip, options);
}

// Null, with a line in the log, where there is none.
Task<std::shared_ptr<SoundClip>> SoundManager::LoadAsync(std::string path) {
  auto version = AssetServices::Bundles ? AssetServices::Bundles->GetVersion() : 0;
  if (_standIns.contains({path, version})) co_return SoundClip::StandIn(path);
  auto mark = _loading.insert(path);
  // Removes exactly this load's mark on every way out, by return or by exception. A mark left
  // behind would keep StopSeAsync waiting.
  ScopedSubscription marked(Subscription::FromAction([this, mark] { _loading.erase(mark); }));
  std::shared_ptr<SoundClip> clip;
  try {
    clip = co_await _loader->LoadAsync<SoundClip>(path);
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    LogError("{}: {}", path, error.what());
  }
  if (!clip && (clip = SoundClip::StandIn(path))) {
    LogTrace("stands in: {}", path);
    // Before the first download its file may still come.
    auto bundles = AssetServices::Bundles;
    if (!bundles || co_await bundles->GetAssetBundleListAsync()) _standIns.emplace(path, version);
  }
  if (!clip) LogWarning("Check! Sound not found : {}", path);
  co_return clip;
}

bool SoundManager::IsLoading(const Channel& channel, const std::string& name) const {
  // The check for an empty set spares the table lookup when nothing loads.
  return !_loading.empty() && _loading.contains(channel.folder() + FileOf(name));
}

bool SoundManager::IsPlaying(const Channel& channel, const std::string& name) const {
  return channel.player && channel.player->IsPlaying(ClipNameOf(FileOf(name)));
}

bool SoundManager::IsLoop(const std::string& key) {
  auto row = RowOf(key);
  return row && row->Loop == 1;
}

float SoundManager::GetSELength(const std::string& name) const {
  return _se.player ? _se.player->GetClipLength(ClipNameOf(FileOf(name))) : 0;
}

void SoundManager::StopSe() {
  if (_se.player) _se.player->Stop();
}

void SoundManager::StopVoice() {
  if (_voice.player) _voice.player->Stop();
}

Task<> SoundManager::StopAsync(Channel* channel, std::string name) {
  // Stopping a sound that still loads would have no effect, and it would be heard afterwards.
  co_await While([=, this] { return IsLoading(*channel, name); });
  if (channel->player) channel->player->Stop(ClipNameOf(FileOf(name)));
}

Task<> SoundManager::StopSeAsync() {
  // The marks are shared, so this waits for music and voices too.
  co_await While([this] { return !_loading.empty(); });
  StopSe();
}

void SoundManager::StopAll() {
  StopBgm();
  StopSe();
  StopVoice();
}

std::vector<SoundSource*> SoundManager::SourcesOf(const Ptr<SoundPlayer>& player) {
  return player ? player->GetAudioSources() : std::vector<SoundSource*>();
}

std::string SoundManager::GetVoicePath() {
  // The language is read at each call, so a change of the option holds from the next line on.
  return "Sound/Voice/" + ToLower(std::string(EnumName(OptionSaveData::Instance().VoiceLanguage()))) + "/";
}

}  // namespace Korvane
