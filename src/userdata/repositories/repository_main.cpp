/*
 * Holds the one account store, and the writes that need more than a plain replacement.
 */
#include "userdata/repositories/repository_main.h"

#include "engine/core/log.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

RepositoryMain& RepositoryMain::Instance() {
  static RepositoryMain instance;
  return instance;
}

void UserDataRepository::Set(const UserDataEntity& entity) {
  // Overwriting the object in place lets those who hold the pointer see the new values.
  if (_entity)
    *_entity = entity;
  else
    _entity = std::make_shared<UserDataModel>(entity);
  OnUpdate.Publish(*_entity);
}

void RepositoryMain::Reset() { Instance() = RepositoryMain(); }

void UserRecoveryRepository::Set(std::vector<UserRecoveryEntity> entities) {
  // Emptied first, so that Get below finds only duplicates within the new list.
  Repository::Set(std::vector<UserRecoveryEntity>());
  for (auto& entity : entities) {
    if (Get(entity.RecoveryType))
      LogError("invalid recovery Key : {}", EnumName(entity.RecoveryType));
    else
      Set(std::move(entity));
  }
}

}  // namespace Korvane
