#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace Korvane {

class PlayerManager;

// What lies on the heroes of this room: a handler for each bonus, or for each penalty, of the run.
template <class Handler, class Data>
class AppliedHandlers {
 public:
  void Apply(std::unique_ptr<Handler> handler, std::shared_ptr<Data> data, PlayerManager& players) {
    handler->Data = std::move(data);
    _handlers.push_back(std::move(handler));
    _handlers.back()->Apply(players);
  }

  // False where nothing lies on them for it.
  bool Release(const std::shared_ptr<Data>& data, PlayerManager& players) {
    auto found = std::ranges::find(_handlers, data, [](auto& handler) { return handler->Data; });
    if (found == _handlers.end()) return false;
    auto handler = std::move(*found);
    _handlers.erase(found);
    handler->Release(players);
    return true;
  }

  auto begin() const { return _handlers.begin(); }
  auto end() const { return _handlers.end(); }

 private:
  std::vector<std::unique_ptr<Handler>> _handlers;
};

}  // namespace Korvane
