#include <numeric>

#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "engine/core/random.h"

namespace Korvane {
namespace {

// Runs one child by chance, or none. The more often the same one succeeds in a row, the likelier the others
// become.
struct NcProbabilityWithRepeatOffsetSelector final : TreeNode {
  MIXED_RECORD(NcProbabilityWithRepeatOffsetSelector)
  FIELDS((TreeNodes, children), (std::vector<BoardNumber>, childWeights),  // 1 for those without
         (BoardNumber, failChance), (BoardNumber, repeatOffset))

 protected:
  TreeStatus OnExecute() override {
    if (Status() != TreeStatus::Running) Draw();
    float share = _failWeight / _total;
    if (_dice >= share) {
      for (size_t i = 0; i < children.size(); ++i) {
        if (_weights[i] <= 0) continue;
        share += _weights[i] / _total;
        if (_dice > share) continue;
        auto result = children[i]->Execute(Owner());
        if (result == TreeStatus::Failure) {
          _total -= std::exchange(_weights[i], 0.0f);
          return TreeStatus::Running;
        }
        if (result == TreeStatus::Success) NoteSuccess(static_cast<int>(i));
        if (result != TreeStatus::Optional) return result;
      }
    }
    _selected = -1;
    _offset = 0;
    return TreeStatus::Failure;
  }
  void OnReset() override {
    for (auto& child : children) child->Reset();
  }

 private:
  void Draw() {
    _dice = Random::Value();
    _total = _failWeight = failChance.Get(Board());
    _weights.assign(children.size(), 0);
    for (size_t i = 0; i < children.size(); ++i) {
      float weight = i < childWeights.size() ? childWeights[i].Get(Board()) : 1;
      if (weight == 0) continue;
      _weights[i] = static_cast<int>(i) == _selected ? weight : weight + _offset;
      _total += _weights[i];
    }
  }
  void NoteSuccess(int index) {
    bool goesOn = _selected == -1 || _selected == index;
    _selected = goesOn ? index : -1;
    _offset = goesOn ? _offset + repeatOffset.Get(Board()) : 0;
  }

  std::vector<float> _weights;  // 0 for those that have failed
  float _failWeight = 0, _total = 0, _dice = 0;
  int _selected = -1;  // who succeeds in a row
  float _offset = 0;
};
REGISTER_MIXED_RECORD(NcProbabilityWithRepeatOffsetSelector);

// Runs one child by chance: those that it has never run come before all others, and the same one twice in a row only
// if no other will.
struct Repertoire final : TreeNode {
  MIXED_RECORD(Repertoire)
  FIELDS((TreeNodes, children))

 protected:
  TreeStatus OnExecute() override {
    if (Status() != TreeStatus::Running) Draw();
    for (; !_order.empty(); _order.pop_back()) {
      size_t index = _order.back();
      auto result = children[index]->Execute(Owner());
      if (result == TreeStatus::Failure || result == TreeStatus::Optional) continue;
      _isKnown[index] = true;
      _last = index;
      return result;
    }
    return TreeStatus::Failure;
  }
  void OnReset() override {
    for (auto& child : children) child->Reset();
  }

 private:
  void Draw() {
    if (std::exchange(_usedIn, Life()).IsOver()) _isKnown.assign(children.size(), false);
    std::vector<float> ranks(children.size());
    for (size_t i = 0; i < ranks.size(); ++i)
      ranks[i] = Random::Value() + (!_isKnown[i] ? 2.0f : i != _last ? 1.0f : 0.0f);
    _order.resize(children.size());
    std::iota(_order.begin(), _order.end(), 0);
    std::ranges::sort(_order, {}, [&ranks](size_t index) { return ranks[index]; });
  }

  std::vector<size_t> _order;  // the next one stands last
  std::vector<bool> _isKnown;
  size_t _last = 0;
  Lifetime _usedIn;
};
REGISTER_MIXED_RECORD(Repertoire);

// Gives its child up after a while, but lets attacks end first. These waits add up, to 5 seconds at most.
struct NcTimeOut final : TreeNode {
  MIXED_RECORD(NcTimeOut)
  FIELDS((Shared<TreeNode>, child), (BoardNumber, timeout, 1.0f))

 protected:
  TreeStatus OnExecute() override {
    if (!child) return TreeStatus::Optional;
    _ran = Status() == TreeStatus::Running ? _ran + TeamDelta() : 0;
    auto result = child->Execute(Owner());
    if (result != TreeStatus::Running || _ran < timeout.Get(Board()) || !Character()) return result;
    constexpr float longestWait = 5;
    if (!Character()->Animation()->IsLocomotionAnimation() && (_waited += TeamDelta()) < longestWait)
      return TreeStatus::Running;
    _waited = 0;
    child->Reset();
    return TreeStatus::Failure;
  }
  void OnReset() override {
    if (child) child->Reset();
  }

 private:
  float _ran = 0, _waited = 0;
};
REGISTER_MIXED_RECORD(NcTimeOut);

}  // namespace
}  // namespace Korvane
