/*
 * Moves each clip's time once a frame, calls the events passed on the way, then blends all clips
 * onto the object. An event may destroy the object, so it is checked again before each use.
 */
#include "engine/anim/clip_graph.h"

#include "engine/core/loop.h"

namespace engine {

void ClipNode::SetTime(float seconds) {
  _time = seconds;
  _atStart = seconds <= 0;
  _placed = true;
}

void ClipNode::Advance(Object& object, double seconds) {
  if (!_playing) return;
  // A moment set by code is shown for one frame as it is: time stands still, and the emptied
  // _shown makes Pose write again.
  if (std::exchange(_placed, false)) return _shown.reset();  // over what was set since it was played
  double from = _time;
  _time += seconds * speed;
  // Backwards no events are called, and those due at the start stay due.
  if (_time <= from) return;
  bool atStart = std::exchange(_atStart, false);
  if (_clip && object.ActiveInTree()) CallEvents(object, *_clip, from, _time, atStart, speed);
}

ClipGraph::ClipGraph(Object& object, const std::vector<Shared<Clip>>& clips) : _object(object) {
  for (auto& clip : clips) _nodes.emplace_back(clip);
  JoinAnimation();
}

void ClipGraph::Animate() {
  for (auto& node : _nodes)
    if (_object) node.Advance(*_object, static_cast<double>(Time::Delta()) * speed);
  if (_object) Pose();
}

void ClipGraph::Pose() {
  bool changed = false;
  for (auto& node : _nodes) {
    std::pair now(node._clip ? node._clip->TimeAt(node._time) : 0, node.weight);
    changed |= node._shown != now;
    node._shown = now;
  }
  if (!changed) return;
  // Each has its share of all that came before it, which makes an average in the end.
  float sum = 0;
  for (auto& node : _nodes) {
    if (node.weight <= 0 || !node._clip) continue;
    sum += node.weight;
    if (!node._bound) node._bound.emplace(node._clip, *_object);
    // Weights 1, 1 and 2 give shares 1, 1/2 and 2/4, which leaves 1/4, 1/4 and 1/2 in the end.
    node._bound->Show(node._shown->first, node.weight / sum);
  }
}

}  // namespace engine
