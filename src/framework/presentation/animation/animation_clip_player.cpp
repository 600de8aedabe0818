/*
 * Plays animation clips on an object through clip graphs that are built on first use. Play rewinds
 * a node and starts it forwards, and the async methods then wait until the node has reached its
 * end, or its start when it runs backwards. In the first two players Play and PlayBackAsync raise
 * a shared play number, by which a waiting backward run sees that a newer run has taken over. The
 * players with several clips choose one by the nodes' weights and keep its index, which is -1
 * until a clip is chosen.
 */
#include "framework/presentation/animation/animation_clip_player.h"

#include "engine/core/loop.h"

namespace Tarsel {

REGISTER_COMPONENT(AnimationClipPlayerBase);
REGISTER_COMPONENT(AnimationClipPlayer);
REGISTER_COMPONENT(MultipleAnimationClipPlayer);
REGISTER_COMPONENT(AnimationClipsPlayer);

namespace {

// One at least, so that a player without clips plays nothing and ends at once.
std::vector<Shared<Clip>> ClipsOf(const std::vector<AssetLink<Clip>>& links) {
  std::vector<Shared<Clip>> clips(links.begin(), links.end());
  if (clips.empty()) clips.emplace_back();
  return clips;
}

// With 3 clips, 5 becomes 2 and -1 becomes 0. With none the result is 0 as well, the empty clip
// that ClipsOf puts in.
int Within(int index, const std::vector<AssetLink<Clip>>& clips) {
  return std::max(0, std::min(index, static_cast<int>(clips.size()) - 1));
}

}  // namespace

void AnimationClipPlayerBase::PlayFromStart(ClipNode& node) {
  // A backward run can leave the speed negative, and HasPlayed would then be true at once.
  if (node.speed <= 0) node.speed = 1;
  node.SetTime(0);
  node.Play();
}

// ── One clip ──

ClipNode& AnimationClipPlayer::Node() {
  if (!_graph) _graph.emplace(Host(), std::vector{_animationClip.Shared()});
  return (*_graph)[0];
}

void AnimationClipPlayer::OnStarted() {
  if (_playAutomatically) Play();
}

void AnimationClipPlayer::Play() {
  ++_playNumber;
  PlayFromStart(Node());
  _graph->Pose();
}

void AnimationClipPlayer::Stop() {
  Node().SetTime(0);
  Pause();
}

Task<> AnimationClipPlayer::PlayAsync() {
  Play();
  co_await Until([this] { return HasPlayed(Node()); });
}

Task<> AnimationClipPlayer::PlayBackAsync() {
  // Taken before the wait and compared after it: a different number means that another Play or
  // PlayBackAsync has begun.
  int number = ++_playNumber;
  // Negative whatever the sign was, since a backward run that was overtaken doesn't turn it back.
  Node().speed = -std::abs(Node().speed);
  SetNormalizedTime(1);
  Node().Play();
  co_await Until([this, number] { return number != _playNumber || HasPlayedBack(Node()); });
  // The node belongs to the newer run now, so pausing it or turning its speed would disturb that
  // run.
  if (number != _playNumber) co_return;
  Pause();
  Node().speed = -Node().speed;
}

void AnimationClipPlayer::SetNormalizedTime(float time) {
  Node().SetTime(std::clamp(time, 0.0f, 1.0f) * Node().Length());
}

// ── Several clips ──

ClipGraph& MultipleAnimationClipPlayer::Graph() {
  if (!_graph) _graph.emplace(Host(), ClipsOf(_animationClips));
  return *_graph;
}

ClipNode& MultipleAnimationClipPlayer::Current() { return Graph()[static_cast<size_t>(_currentIndex)]; }

void MultipleAnimationClipPlayer::SetClipIndex(int index) {
  _currentIndex = Within(index, _animationClips);
  // At least one round, because the graph has one empty clip even where the list has none.
  for (size_t i = 0; i < std::max<size_t>(1, _animationClips.size()); ++i) {
    auto& node = Graph()[i];
    node.weight = static_cast<int>(i) == _currentIndex ? 1 : 0;
    node.SetTime(0);
    node.Pause();
  }
}

int MultipleAnimationClipPlayer::GetClipIndexByName(std::string_view clipName) const {
  for (size_t i = 0; i < _animationClips.size(); ++i)
    if (_animationClips[i] && _animationClips[i]->Name() == clipName) return static_cast<int>(i);
  return 0;
}

void MultipleAnimationClipPlayer::Play() {
  // SetClipIndex also gives the first clip its weight, and Current needs an index that isn't
  // negative.
  if (_currentIndex < 0) SetClipIndex(0);
  ++_playNumber;
  PlayFromStart(Current());
  _graph->Pose();
}

void MultipleAnimationClipPlayer::Play(int index) {
  SetClipIndex(index);
  Play();
}

Task<> MultipleAnimationClipPlayer::PlayAsync() {
  Play();
  co_await Until([this] { return HasPlayed(Current()); });
}

Task<> MultipleAnimationClipPlayer::PlayAsync(int index) {
  // This is no coroutine itself, so the clip is chosen during the call and the task is that of the
  // other overload.
  SetClipIndex(index);
  return PlayAsync();
}

Task<> MultipleAnimationClipPlayer::PlayAsync(std::string clipName) {
  return PlayAsync(GetClipIndexByName(clipName));
}

Task<> MultipleAnimationClipPlayer::PlayBackAsync() {
  int number = ++_playNumber;
  Current().speed = -Graph().speed;
  SetNormalizedTime(1);
  // Has to follow SetNormalizedTime, which pauses the clip.
  Current().Play();
  co_await Until([this, number] { return number != _playNumber || HasPlayedBack(Current()); });
  if (number == _playNumber) Current().Pause();
}

Task<> MultipleAnimationClipPlayer::PlayBackAsync(int index) {
  SetClipIndex(index);
  return PlayBackAsync();
}

void MultipleAnimationClipPlayer::Stop() {
  if (_currentIndex < 0) return;
  Current().SetTime(0);
  Current().Pause();
}

void MultipleAnimationClipPlayer::SetNormalizedTime(int index, float time) {
  // SetClipIndex rewinds all clips, so it runs only for another clip or while there is no graph
  // whose weights are set.
  if (!_graph || index != _currentIndex) SetClipIndex(index);
  Current().SetTime(Current().Length() * time);
  Current().Pause();
}

void MultipleAnimationClipPlayer::SetAllNormalizedTime(float time) {
  // Counts down so that the first clip is the chosen one at the end.
  for (int i = static_cast<int>(_animationClips.size()) - 1; i >= 0; --i) SetNormalizedTime(i, time);
}

// ── One after the other ──

ClipNode& AnimationClipsPlayer::Node(int index) {
  if (!_graph) {
    _graph.emplace(Host(), ClipsOf(_animationClips));
    // The graph exists by now, so these inner calls of Node go straight to the return. PlayAsync
    // gives the weight back to the clip it plays.
    for (int i = 0; i < std::max(1, ClipCount()); ++i) Node(i).weight = 0;
  }
  return (*_graph)[static_cast<size_t>(index)];
}

Task<> AnimationClipsPlayer::PlayAsync(int index) {
  // The old clip is put out before the new one is set up, so playing the same index again still
  // ends with weight 1.
  if (_currentIndex >= 0) {
    Node(_currentIndex).Pause();
    Node(_currentIndex).weight = 0;
  }
  _currentIndex = Within(index, _animationClips);
  auto& node = Node(_currentIndex);
  node.weight = 1;
  node.SetTime(0);
  node.Play();
  co_await Until([this] { return GetNormalizedTime(_currentIndex) >= 1; });
}

void AnimationClipsPlayer::Stop() {
  Node(_currentIndex).Pause();
  Node(_currentIndex).SetTime(0);
}

}  // namespace Tarsel
