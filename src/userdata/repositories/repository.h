#pragma once

#include <functional>
#include <unordered_map>

#include "data/entities/user_entities.h"

namespace Korvane {

// Where a stored thing goes that is stored again.
enum class StoreOrder { InPlace, ToTheEnd };

// One kind of things that the account holds, found by a key that doesn't change. `KeyOf` is a member or a
// function of the entity.
//
//   if (auto item = repository.Get(itemId)) item->Count = 3;  // changes what is stored
//   repository.Set({.Count = 3, .ItemId = itemId});           // replaces it
template <class E, auto KeyOf, StoreOrder Order = StoreOrder::InPlace>
class Repository {
 public:
  using Entity = E;
  using Key = std::decay_t<std::invoke_result_t<decltype(KeyOf), const E&>>;
  using Item = std::shared_ptr<Entity>;

  // As it stands: it changes with the next Set or Remove.
  const std::vector<Item>& GetAll() const { return _items; }
  // Null for what isn't held.
  Item Get(Key key) const {
    auto found = _byKey.find(key);
    return found == _byKey.end() ? nullptr : found->second;
  }

  void Set(Entity entity) {
    auto item = std::make_shared<Entity>(std::move(entity));
    auto key = std::invoke(KeyOf, *item);
    auto& stored = _byKey[key];
    if (Order == StoreOrder::ToTheEnd && stored) Erase(key);
    if (Order == StoreOrder::InPlace && stored)
      *std::ranges::find_if(_items, HasKey(key)) = item;
    else
      _items.push_back(item);
    stored = std::move(item);
  }
  // Replaces all.
  void Set(std::vector<Entity> entities) {
    _items.clear();
    _byKey.clear();
    for (auto& entity : entities) {
      _items.push_back(std::make_shared<Entity>(std::move(entity)));
      _byKey.try_emplace(std::invoke(KeyOf, *_items.back()), _items.back());
    }
  }
  void Remove(Key key) {
    if (_byKey.erase(key) > 0) Erase(key);
  }

  // As for a record, so that whole accounts can be written down and compared.
  template <class List>
  void DescribeFields(List& fields) {
    fields.Add("Items", _byKey);
  }

 private:
  static auto HasKey(Key key) {
    return [key](const Item& item) { return std::invoke(KeyOf, *item) == key; };
  }
  void Erase(Key key) { std::erase_if(_items, HasKey(key)); }

  std::vector<Item> _items;
  std::unordered_map<Key, Item> _byKey;
};

}  // namespace Korvane
