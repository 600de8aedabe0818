#pragma once

#include "userdata/repositories/repository_main.h"

namespace Korvane {

// Reads and writes one of the account's repositories by models: copies that know more than what is stored,
// and that change without changing it until they are given back.
//
//   KarmaUseCase karma;
//   auto product = karma.GetModel(productId);
//   product->BoughtCount = 2;
//   karma.Update(*product);
template <class Model, auto Place>
class UseCase {
 public:
  using Repository = std::decay_t<decltype(std::declval<RepositoryMain&>().*Place)>;
  using ModelPtr = Shared<Model>;

  explicit UseCase(Repository& repository = RepositoryMain::Instance().*Place) : _repository(&repository) {}

  // Null for what isn't held.
  ModelPtr GetModel(Repository::Key key) const { return ModelOf(_repository->Get(key)); }
  std::vector<ModelPtr> GetAll() const { return ModelsOf(_repository->GetAll()); }
  void Set(Repository::Entity entity) { _repository->Set(std::move(entity)); }
  void Set(std::vector<typename Repository::Entity> entities) { _repository->Set(std::move(entities)); }
  void Update(const Model& model) {
    if constexpr (requires { model.ToEntity(); })
      _repository->Set(model.ToEntity());
    else
      _repository->Set(model);
  }
  void Remove(Repository::Key key) { _repository->Remove(key); }

 protected:
  static ModelPtr ModelOf(const Repository::Item& entity) {
    return entity ? std::make_shared<Model>(*entity) : nullptr;
  }
  static std::vector<ModelPtr> ModelsOf(const std::vector<typename Repository::Item>& entities) {
    std::vector<ModelPtr> models;
    for (auto& entity : entities) models.push_back(ModelOf(entity));
    return models;
  }

  Repository* _repository;
};

}  // namespace Korvane
