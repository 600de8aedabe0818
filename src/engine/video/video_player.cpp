/*
 * Plays a film by passing decoded pictures from a worker thread to the game through a short queue
 * under one mutex. The worker opens the file, writes the facts, then pushes frames and sleeps
 * while the queue is full. On the game's side OnFrame advances the clock, waits for the first
 * frame, then shows what is due and looks for a failure or the end. Play and End swap the feed, so
 * a running player has one.
 */
#include "engine/video/video_player.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/background.h"
#include "engine/core/loop.h"
#include "engine/video/video_file.h"

namespace engine {

REGISTER_COMPONENT(VideoPlayer);

namespace {

// Bounds the memory for decoded pictures: four in the queue, and one more in the worker's hands
// while it waits for room.
constexpr size_t framesAhead = 4;
constexpr double longestPreparation = 10;  // seconds
// So long a frame of the game waits for the decoder.
constexpr std::chrono::seconds patienceInLockstep(10);
constexpr std::chrono::milliseconds patience(4);
bool isLockstep = false;

}  // namespace

// Decodes a file on its own thread, a few frames ahead of whoever takes them.
class VideoFeed {
 public:
  struct Facts {
    double length;
    std::shared_ptr<SoundData> sound;
  };

  VideoFeed(std::string path, bool loop) : _worker([this, path, loop] { Work(path, loop); }) {}
  ~VideoFeed() {
    // Wakes a worker that sleeps on a full queue; without this the join would never return.
    Change([&] { _isAbandoned = true; });
    _worker.join();
  }

  // Null until the first frame is there.
  const Facts* Prepared() {
    auto lock = AwaitFrame();
    return _frames.empty() ? nullptr : &_facts;
  }
  // The last of those that are due at this moment.
  std::optional<VideoFrame> TakeFrame(double time) {
    auto lock = AwaitFrame();
    std::optional<VideoFrame> due;
    // Late frames are dropped: with frames at 0.00, 0.04 and 0.08 and a time of 0.05, the first
    // two leave the queue and the one of 0.04 is returned.
    while (!_frames.empty() && _frames.front().time <= time) {
      due = std::move(_frames.front());
      _frames.pop_front();
      _changed.notify_all();
      // The next frame may be due as well, so in lockstep an emptied queue is waited for before
      // the loop looks again.
      if (isLockstep) Await(lock);
    }
    return due;
  }
  bool IsOverAt(double time) {
    std::lock_guard lock(_mutex);
    // The failure is looked at again, as the worker may have set it after OnFrame asked. The
    // length keeps the last picture up for its full time.
    return _isDone && !_failure && _frames.empty() && time >= _facts.length;
  }
  std::optional<std::string> Failure() {
    std::lock_guard lock(_mutex);
    return _failure;
  }

 private:
  template <class Action>
  void Change(Action action) {
    std::lock_guard lock(_mutex);
    action();
    _changed.notify_all();
  }
  std::unique_lock<std::mutex> AwaitFrame() {
    std::unique_lock lock(_mutex);
    Await(lock);
    return lock;
  }
  void Await(std::unique_lock<std::mutex>& lock) {
    auto isReady = [&] { return !_frames.empty() || _isDone; };
    if (isLockstep)
      _changed.wait_for(lock, patienceInLockstep, isReady);
    else
      _changed.wait_for(lock, patience, isReady);
  }

  void Work(const std::string& path, bool loop) {
    try {
      VideoFile file(path);
      Change([&] { _facts = {file.Length(), file.Sound()}; });
      // Each round's frames are shifted by the rounds before it, since the player's clock runs on:
      // in a looped film of 5 seconds, the frame at 0.04 is due at 5.04 the second time.
      for (double start = 0; DecodeRound(file, start) && loop; start += file.Length()) file.Rewind();
    } catch (const std::exception& error) {
      Change([&] { _failure = error.what(); });
    }
    Change([&] { _isDone = true; });
  }
  // False where nobody wants the frames any more.
  bool DecodeRound(VideoFile& file, double start) {
    auto frame = file.NextFrame();
    if (!frame) throw std::runtime_error("it has no pictures");
    for (; frame; frame = file.NextFrame()) {
      frame->time += start;
      std::unique_lock lock(_mutex);
      _changed.wait(lock, [&] { return _frames.size() < framesAhead || _isAbandoned; });
      if (_isAbandoned) return false;
      _frames.push_back(std::move(*frame));
      _changed.notify_all();
    }
    return true;
  }

  std::mutex _mutex;
  std::condition_variable _changed;
  Facts _facts{};  // written once, before the first frame
  std::deque<VideoFrame> _frames;
  std::optional<std::string> _failure;
  bool _isDone = false, _isAbandoned = false;
  std::thread _worker;  // starts when all of the above is there
};

void SetVideoLockstep(bool isInStep) { isLockstep = isInStep; }

void VideoPlayer::Play(const std::string& path) {
  End(State::Preparing);
  _failure.clear();
  HideScreen();
  _feed = std::make_shared<VideoFeed>(path, loop);
}

void VideoPlayer::HideScreen() {
  if (screen) screen->SetEnabled(false);
}

// The feed goes to a background task because its destructor joins the worker, which would hold up
// the game.
void VideoPlayer::End(State state) {
  // Its thread may be in the middle of a picture.
  if (_feed) Background::Do([feed = std::exchange(_feed, nullptr)] {});
  if (_speaker) _speaker->Stop();
  _state = state;
  _time = 0;
}

void VideoPlayer::OnFrame() {
  if (!IsRunning()) return;
  _time += Time::UnscaledDelta();
  if (_state == State::Preparing) AwaitStart();
  if (_state == State::Playing) ShowDueFrame();

  auto failure = _feed->Failure();
  if (_state == State::Preparing && _time > longestPreparation) failure = "it takes too long to prepare";
  if (failure) {
    _failure = *failure;
    End(State::Failed);
  } else if (_feed->IsOverAt(_time)) {
    End(State::Ended);
  }
}

void VideoPlayer::AwaitStart() {
  auto* facts = _feed->Prepared();
  if (!facts) return;
  _state = State::Playing;
  _time = 0;
  // The next film may have another size, so ShowDueFrame must make a new texture rather than copy
  // into the old one.
  _texture = nullptr;
  if (!facts->sound) return;
  _speaker = &GetOrAdd<SoundSource>();
  _speaker->clip = std::make_shared<SoundClip>(static_cast<float>(facts->length), facts->sound);
  _speaker->volume = volume;
  _speaker->loop = loop;
  _speaker->Play();
}

void VideoPlayer::ShowDueFrame() {
  auto frame = _feed->TakeFrame(_time);
  if (!frame) return;
  if (_texture) {
    std::ranges::copy(frame->pixels, _texture->Row(0));
    _texture->MarkChanged(_texture->Bounds());
  } else {
    _texture = std::make_shared<Texture>(frame->width, frame->height, std::move(frame->pixels));
  }
  if (!screen) return;
  screen->texture = _texture;
  screen->SetEnabled(true);
}

}  // namespace engine
