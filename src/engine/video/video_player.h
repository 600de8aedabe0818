#pragma once

#include "engine/sound/sound_source.h"
#include "engine/ui/raw_image.h"

namespace engine {

class VideoFeed;

// Where time is counted in frames, each frame of the game waits for the pictures that are due in it.
void SetVideoLockstep(bool isInStep);

// Plays an .mp4 file with its sound, by the unscaled clock. It is decoded on a thread of its own, and stops
// when its object is hidden.
//
//   player->Play(path);
//   co_await While([&] { return player->IsRunning(); });
class VideoPlayer : public Component {
  COMPONENT(VideoPlayer, Component)
  SETTINGS((Ptr<RawImage>, screen),  // draws nothing until the first picture is there
           (bool, loop), (float, volume, 1.0f))
 public:
  enum class State { Stopped, Preparing, Playing, Ended, Failed };

  // In place of what it plays.
  void Play(const std::string& path);
  void Stop() { End(State::Stopped); }
  State GetState() const { return _state; }
  bool IsRunning() const { return _state == State::Preparing || _state == State::Playing; }
  // Why it has failed: a file that is missing, cut off or damaged, or takes too long to prepare.
  const std::string& Failure() const { return _failure; }

 protected:
  void OnCreated() override { HideScreen(); }
  void OnFrame() override;
  void OnDeactivated() override { Stop(); }

 private:
  void HideScreen();
  void AwaitStart();
  void ShowDueFrame();
  void End(State state);

  std::shared_ptr<VideoFeed> _feed;
  std::shared_ptr<Texture> _texture;
  Ptr<SoundSource> _speaker;
  State _state = State::Stopped;
  double _time = 0;  // seconds in the present state
  std::string _failure;
};

}  // namespace engine
