#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "framework/data/util/mathf_ext.h"
#include "framework/data/util/seed_random.h"

namespace Tarsel {

// Where to insert into a list that is sorted from `low` on.
struct Bisect {
  // Behind equal values.
  template <class T>
  static int BisectRight(const std::vector<T>& list, const T& item, int low = 0) {
    return Find(list, low, [&](const T& value) { return item < value; });
  }
  // Before equal values.
  template <class T>
  static int BisectLeft(const std::vector<T>& list, const T& item, int low = 0) {
    return Find(list, low, [&](const T& value) { return !(value < item); });
  }

 private:
  template <class T, class F>
  static int Find(const std::vector<T>& list, int low, F isBehind) {
    if (low < 0) throw std::invalid_argument(fmt::format("low must upper than zero : {}", low));
    for (int high = static_cast<int>(list.size()); low < high;) {
      int middle = low + (high - low) / 2;
      if (isBehind(list[static_cast<size_t>(middle)]))
        high = middle;
      else
        low = middle + 1;
    }
    return low;
  }
};

// Draws items by their weights. The picks repeat exactly for the same seed, weights and order of adding.
//
//   WeightedChoice<int> choice(std::make_shared<SeedRandom>(seed));
//   choice.Add(levelChange, rate);
//   auto [change, weight] = choice.Choice();
template <class T>
class WeightedChoice {
 public:
  using Item = std::pair<T, int>;

  explicit WeightedChoice(std::shared_ptr<IRandom> random = std::make_shared<SeedRandom>())
      : _random(std::move(random)) {}

  // In the order in which they count for a draw.
  std::vector<Item> Data() const {
    std::vector<Item> items;
    for (auto& slot : _slots)
      if (slot) items.push_back(*slot);
    return items;
  }
  int Count() const { return static_cast<int>(_slots.size() - _free.size()); }
  bool Contains(const T& item) const {
    return std::ranges::any_of(_slots, [&](auto& slot) { return slot && slot->first == item; });
  }

  void Add(T item, int weight) {
    if (Find(item)) throw std::invalid_argument("the item is there already");
    // A removed item's place is taken first, the latest before the others: the order decides the picks.
    if (_free.empty()) {
      _slots.emplace_back(Item(std::move(item), weight));
    } else {
      _slots[_free.back()].emplace(std::move(item), weight);
      _free.pop_back();
    }
  }
  void UpdateWeight(const T& item, int weight) {
    if (auto* slot = Find(item)) (*slot)->second = weight;
  }
  void Remove(const T& item) {
    if (auto* slot = Find(item)) Free(slot);
  }

  int Sum() const {
    int64_t sum = 0;
    for (auto& slot : _slots) sum += slot ? slot->second : 0;
    if (sum != static_cast<int>(sum)) throw std::overflow_error("the weights are too large");
    return static_cast<int>(sum);
  }

  // Throws std::out_of_range where no item has a weight.
  Item Choice() { return *Draw(); }
  // Draws without putting back.
  Item RemoveChoice() {
    auto& slot = Draw();
    Item item = *slot;
    Free(&slot);
    return item;
  }

 private:
  using Slot = std::optional<Item>;

  Slot* Find(const T& item) {
    for (auto& slot : _slots)
      if (slot && slot->first == item) return &slot;
    return nullptr;
  }
  void Free(Slot* slot) {
    slot->reset();
    _free.push_back(static_cast<size_t>(slot - _slots.data()));
  }

  Slot& Draw() {
    std::vector<int> sums;
    uint32_t sum = 0;
    size_t last = _slots.size();
    for (size_t i = 0; i < _slots.size(); ++i) {
      if (_slots[i] && _slots[i]->second > 0) last = i;
      sum += static_cast<uint32_t>(_slots[i] ? _slots[i]->second : 0);
      sums.push_back(static_cast<int>(sum));
    }
    if (last == _slots.size()) throw std::out_of_range("nothing to choose from");
    int x = MathfExt::TruncateToInt(_random->Range(0.0f, 1.0f) * static_cast<float>(static_cast<int>(sum)));
    // The product can reach the sum itself, very rarely.
    return _slots[std::min(static_cast<size_t>(Bisect::BisectRight(sums, x)), last)];
  }

  std::shared_ptr<IRandom> _random;
  std::vector<Slot> _slots;
  std::vector<size_t> _free;
};

}  // namespace Tarsel
