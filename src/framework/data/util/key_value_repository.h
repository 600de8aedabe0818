#pragma once

#include <memory>
#include <vector>

#include "engine/core/ordered_map.h"
#include "framework/framework.h"

namespace Tarsel {

// Entities by a key of their own.
template <class TKey, class TEntity>
class IKeyValueRepository {
 public:
  virtual ~IKeyValueRepository() = default;
  virtual const OrderedMap<TKey, TEntity>& GetAll() const = 0;
  virtual std::vector<TEntity> GetList() const = 0;
  virtual TKey ToKey(const TEntity& entity) const = 0;
  virtual void Clear() = 0;
  // In place of one with the same key.
  virtual void Add(TEntity entity) = 0;
  virtual TEntity GetOrDefault(const TKey& key, TEntity fallback) const = 0;

  void SetAll(std::vector<TEntity> entities) {
    Clear();
    for (auto& entity : entities) Add(std::move(entity));
  }
};

// Kept in memory. A derived class says what an entity's key is.
template <class TKey, class TEntity>
class KeyValueRepositoryOnMemory : public IKeyValueRepository<TKey, TEntity> {
 public:
  const OrderedMap<TKey, TEntity>& GetAll() const override { return _dictionary; }
  std::vector<TEntity> GetList() const override {
    std::vector<TEntity> list;
    for (auto& entry : _dictionary) list.push_back(entry.second);
    return list;
  }
  void Clear() override { _dictionary.clear(); }
  void Add(TEntity entity) override {
    auto key = this->ToKey(entity);
    _dictionary[key] = std::move(entity);
  }
  TEntity GetOrDefault(const TKey& key, TEntity fallback) const override {
    auto* found = _dictionary.Find(key);
    return found ? *found : std::move(fallback);
  }

 private:
  OrderedMap<TKey, TEntity> _dictionary;
};

}  // namespace Tarsel
