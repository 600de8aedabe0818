#pragma once

#include <map>
#include <set>

#include "engine/anim/tween.h"
#include "framework/data/assets/asset_loader.h"
#include "framework/presentation/sound/bgm_player.h"

namespace Korvane {

struct SeOptions {
  float volumeScale = 1;
  bool isLoop = false;
  float delay = 0;  // seconds
  float speed = 1;
  std::function<void()> onComplete;
  bool decidesBattle = false;  // so it is heard although the battle is decided
};

// All of the game's sound: music by groups of the music table, effects and voices by keys of the effect table
// or by the names of their files. A sound without a file is noted in the log, and the game goes on.
class SoundManager {
 public:
  static SoundManager& Instance();
  // Before this, and where there is no sound system, every request is ignored.
  void Initialize(std::shared_ptr<IAssetLoader> loader);

  // Whether a battle is there whose end is decided. Its sounds are over then. The battle sets this.
  std::function<bool()> IsBattleDecided = [] { return false; };

  // ── Music ──
  // One of the group's pieces by chance, and what it is linked to when it ends. "Mute" for silence. A linked
  // piece follows without a fade.
  void ProcessBgmGroupKey(const std::string& groupKey, bool isLink);
  void PlayBGM(const std::string& name, bool isLoop = true, float volume = 1,
               std::function<void()> onComplete = {}, bool isLink = false);
  void StopBgm();
  bool IsBgmPlaying(const std::string& name) const;  // or about to
  void SetBgmVolumeFade(float volume, float fadeTime);

  // ── Effects and voices ──
  void PlaySe(const std::string& name, const SeOptions& options = {}) { Play(_se, name, options); }
  void PlayVoice(const std::string& name, const SeOptions& options = {}) { Play(_voice, name, options); }
  bool IsSePlaying(const std::string& name) const { return IsPlaying(_se, name); }
  bool IsSeLoadingOrPlaying(const std::string& name) const {
    return IsLoading(_se, name) || IsSePlaying(name);
  }
  bool IsVoicePlaying(const std::string& name) const {
    return IsLoading(_voice, name) || IsPlaying(_voice, name);
  }
  static bool IsLoop(const std::string& key);
  // 0 for one that no source holds.
  float GetSELength(const std::string& name) const;
  void StopSe();
  void StopVoice();
  // Once it has loaded, if it is about to start.
  void StopSe(const std::string& name) { StopAsync(&_se, name).Forget(); }
  void StopVoice(const std::string& name) { StopAsync(&_voice, name).Forget(); }
  // Waits first until nothing is about to start.
  Task<> StopSeAsync();
  void StopAll();
  std::vector<SoundSource*> GetSeAudioSources() const { return SourcesOf(_se.player); }
  std::vector<SoundSource*> GetVoiceAudioSources() const { return SourcesOf(_voice.player); }
  std::vector<SoundSource*> GetBgmAudioSources() const { return SourcesOf(_bgmPlayer); }

  // ── Volumes, from 0 to 1 ──
  void SetBgmVolume(float volume);
  void SetSeVolume(float volume) { SetVolume(_se.player, volume); }
  void SetVoiceVolume(float volume) { SetVolume(_voice.player, volume); }
  float GetBgmVolume() const { return _bgmPlayer ? _bgmPlayer->Volume() : 0; }
  float GetSeVolume() const { return _se.player ? _se.player->Volume() : 0; }
  float GetVoiceVolume() const { return _voice.player ? _voice.player->Volume() : 0; }

  // The folder of the chosen voice language.
  static std::string GetVoicePath();

 private:
  struct Channel {
    std::string (*folder)();
    Ptr<SoundPlayer> player;
    std::map<std::string, double> accepted;  // when, by name
  };
  Task<> SetAudioMixer();
  void Play(Channel& channel, const std::string& name, const SeOptions& options);
  Task<> PlayLinked(Channel* channel, std::string name, SeOptions options);
  Task<> PlayOnce(Channel* channel, std::string file, SoundOptions options);
  Task<> StartBgm(std::string file, SoundOptions options, bool isLink);
  Task<std::shared_ptr<SoundClip>> LoadAsync(std::string path);
  Task<> StopAsync(Channel* channel, std::string name);
  Task<> ReportBgmEnd(std::string file, std::function<void()> onComplete);
  bool IsLoading(const Channel& channel, const std::string& name) const;
  bool IsPlaying(const Channel& channel, const std::string& name) const;
  static std::vector<SoundSource*> SourcesOf(const Ptr<SoundPlayer>& player);
  static void SetVolume(const Ptr<SoundPlayer>& player, float volume) {
    if (player) player->SetVolume(volume);
  }

  std::shared_ptr<IAssetLoader> _loader;
  Ptr<BGMPlayer> _bgmPlayer;
  Channel _se{.folder = [] { return std::string("Sound/Se/"); }};
  Channel _voice{.folder = &GetVoicePath};
  std::string _currentBgm;          // the file asked for last
  std::string _currentBgmGroupKey;  // "Mute" after a stop, empty for a piece of no group
  int _bgmNumber = 0;               // tells whether a newer piece, or silence, was asked for
  Tween _bgmFade;
  std::multiset<std::string> _loading;  // paths
  // Paths that turned out to have no sound of their own, and in which version of the downloads.
  std::set<std::pair<std::string, uint32_t>> _standIns;
};

}  // namespace Korvane
