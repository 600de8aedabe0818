#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/core/loop.h"
#include "framework/framework.h"

namespace Tarsel {

// Loads each name once and keeps the result, also a miss, until the whole cache is cleared.
template <class T>
class Cache : public std::enable_shared_from_this<Cache<T>> {
 public:
  virtual ~Cache() = default;

  // Null for a miss. Those who ask while the name is loading wait for it.
  Task<Shared<T>> GetOrLoadAsync(std::string name) {
    co_await Until([&] { return !_loadings.contains(name); });
    if (auto found = _cache.find(name); found != _cache.end()) {
      if (IsWorthKeeping(found->second.get())) co_return found->second;
      if (found->second) OnClear(*found->second);
      _cache.erase(found);
    }
    _loadings.insert(name);
    auto done = Subscription::FromAction([&] { _loadings.erase(name); });
    ScopedSubscription loading = done;
    auto item = co_await LoadAsync(name);
    _cache[name] = item;
    co_return item;
  }

  void ClearAll() {
    for (auto& [name, item] : _cache)
      if (item) OnClear(*item);
    _cache.clear();
  }

  const std::map<std::string, Shared<T>>& Datas() const { return _cache; }

 protected:
  virtual Task<Shared<T>> LoadAsync(std::string name) = 0;
  // An item that isn't is loaded anew when it is asked for again. `item` is null for a miss.
  virtual bool IsWorthKeeping(const T* item) const { return true; }
  // The cache lets go of it.
  virtual void OnClear(T& item) {}

 private:
  std::set<std::string> _loadings;
  std::map<std::string, Shared<T>> _cache;
};

}  // namespace Tarsel
