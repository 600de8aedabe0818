#pragma once

#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

// A map that keeps its entries in the order in which they came, as the files of tables and lists do.
template <class Key, class Value>
class OrderedMap {
 public:
  using key_type = Key;
  using mapped_type = Value;
  using value_type = std::pair<Key, Value>;  // leave the key as it is

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (auto& [key, value] : entries) (*this)[key] = value;
  }

  auto begin() { return _entries.begin(); }
  auto end() { return _entries.end(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }
  size_t size() const { return _entries.size(); }
  bool empty() const { return _entries.empty(); }
  void clear() {
    _entries.clear();
    _places.clear();
  }

  bool contains(const Key& key) const { return _places.contains(key); }
  // Null where there is none.
  const Value* Find(const Key& key) const {
    auto found = _places.find(key);
    return found == _places.end() ? nullptr : &_entries[found->second].second;
  }
  Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

  Value& operator[](const Key& key) {
    auto [place, added] = _places.try_emplace(key, _entries.size());
    if (added) _entries.emplace_back(key, Value());
    return _entries[place->second].second;
  }
  // Looks at every later entry.
  bool erase(const Key& key) {
    auto found = _places.find(key);
    if (found == _places.end()) return false;
    _entries.erase(_entries.begin() + static_cast<ptrdiff_t>(found->second));
    for (size_t i = found->second; i < _entries.size(); ++i) _places[_entries[i].first] = i;
    _places.erase(key);
    return true;
  }

  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a._entries == b._entries; }

 private:
  std::vector<value_type> _entries;
  std::unordered_map<Key, size_t> _places;
};

}  // namespace engine
