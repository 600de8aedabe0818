#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

namespace engine {

// Holds on to what was used last, up to so many bytes in all, so that it needn't be made anew soon after.
// What somebody else holds as well lives on without it.
//
//   kept.Use(atlas, bytes);  // each time that somebody asks for it
class RecentlyUsed {
 public:
  explicit RecentlyUsed(size_t limit) : _limit(limit) {}

  // A thing that is larger than the limit isn't held.
  void Use(std::shared_ptr<const void> thing, size_t bytes) {
    Forget(std::ranges::find(_things, thing, &Thing::held));
    if (bytes > _limit) return;
    _things.push_back({std::move(thing), bytes});
    _bytes += bytes;
    while (_bytes > _limit) Forget(_things.begin());
  }
  void SetLimit(size_t bytes) {
    _limit = bytes;
    while (_bytes > _limit) Forget(_things.begin());
  }
  void Clear() {
    while (!_things.empty()) Forget(_things.begin());
  }

 private:
  struct Thing {
    std::shared_ptr<const void> held;
    size_t bytes;
  };
  void Forget(std::vector<Thing>::iterator thing) {
    if (thing == _things.end()) return;
    _bytes -= thing->bytes;
    auto last = std::move(thing->held);  // goes when it is no longer listed
    _things.erase(thing);
  }

  size_t _limit, _bytes = 0;
  std::vector<Thing> _things;  // the latest last
};

}  // namespace engine
