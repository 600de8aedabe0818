#pragma once

#include "data/enums/game_enums.h"
#include "engine/core/stream.h"
#include "userdata/repositories/repository.h"

namespace Korvane {

// The player's own record. It stays the same object, a UserDataModel, which everybody shares: so no older
// copy is ever stored over a change.
class UserDataRepository {
 public:
  // Null until the login.
  std::shared_ptr<UserDataEntity> Get() const { return _entity; }
  void Set(const UserDataEntity& entity);

  template <class List>
  void DescribeFields(List& fields) {
    fields.Add("Entity", _entity);
  }

  Subject<UserDataEntity> OnUpdate;

 private:
  std::shared_ptr<UserDataEntity> _entity;
};

using UserCharacterRepository =
    Repository<UserCharacterEntity, &UserCharacterEntity::Uid, StoreOrder::ToTheEnd>;
using UserEquipRepository = Repository<UserEquipEntity, &UserEquipEntity::Uid, StoreOrder::ToTheEnd>;
using UserItemRepository = Repository<UserItemEntity, &UserItemEntity::ItemId>;
using UserTeamRepository = Repository<UserTeamEntity, &UserTeamEntity::Id>;
using UserDailyTicketRepository = Repository<UserDailyTicketEntity, &UserDailyTicketEntity::TicketId>;
using KarmaRepository = Repository<KarmaEntity, &KarmaEntity::ProductId>;
using GachaRepository = Repository<GachaEntity, &GachaEntity::ProductId>;
using UserStoryRepository = Repository<UserStoryEntity, &UserStoryEntity::StoryId>;
using UserSeasonRepository = Repository<UserSeasonEntity, &UserSeasonEntity::Type>;

class UserRecoveryRepository : public Repository<UserRecoveryEntity, &UserRecoveryEntity::RecoveryType> {
 public:
  using Repository::Set;
  // Replaces all. A second entity of one type is skipped, with an error.
  void Set(std::vector<UserRecoveryEntity> entities);
};

class MissionRepository : public Repository<MissionEntity, &MissionEntity::MissionId> {
 public:
  using Repository::Get;
  using Repository::Set;
  // How many steps of a track of cumulative rewards were claimed.
  uint8_t Get(E_MissionRepeatType track) const {
    auto step = _clearStackRewards.find(track);
    return step == _clearStackRewards.end() ? 0 : step->second;
  }
  void Set(E_MissionRepeatType track, uint8_t step) { _clearStackRewards[track] = step; }

  template <class List>
  void DescribeFields(List& fields) {
    Repository::DescribeFields(fields);
    fields.Add("ClearStackRewards", _clearStackRewards);
  }

 private:
  std::map<E_MissionRepeatType, uint8_t> _clearStackRewards;
};

class UserWorldInfoRepository : public Repository<UserWorldInfoEntity, &UserWorldInfoEntity::WorldId> {
 public:
  using Repository::Set;
  // Adds or replaces these; the others stay.
  void Set(std::vector<UserWorldInfoEntity> entities) {
    for (auto& entity : entities) Set(std::move(entity));
  }
};

inline int ProductIdOf(const ShopEntity& entity) { return entity.Product ? entity.Product->ProductId : 0; }

class ShopRepository : public Repository<ShopEntity, &ProductIdOf> {
 public:
  using Repository::GetAll;
  using Repository::Remove;
  std::vector<Item> GetAll(ShopMenuType menu) const {
    std::vector<Item> products;
    std::ranges::copy_if(GetAll(), std::back_inserter(products),
                         [&](auto& item) { return item->TabMenuType == menu; });
    return products;
  }
  // An entity without a product is ignored. One that was null in a reply has no id.
  void Update(ShopEntity entity) {
    if (ProductIdOf(entity) != 0) Set(std::move(entity));
  }
  void Remove(ShopMenuType menu) {
    for (auto& item : GetAll(menu)) Remove(ProductIdOf(*item));
  }
};

class UserSeasonPassRepository : public Repository<UserSeasonPassEntity, &UserSeasonPassEntity::Level> {
 public:
  using Repository::Set;
  // Never null.
  std::shared_ptr<UserSeasonPassInfoEntity> GetInfo() const { return _info; }
  Item GetLast() const { return GetAll().empty() ? nullptr : GetAll().back(); }
  void Set(UserSeasonPassInfoEntity info) {
    _info = std::make_shared<UserSeasonPassInfoEntity>(std::move(info));
  }

  template <class List>
  void DescribeFields(List& fields) {
    Repository::DescribeFields(fields);
    fields.Add("Info", _info);
  }

 private:
  std::shared_ptr<UserSeasonPassInfoEntity> _info = std::make_shared<UserSeasonPassInfoEntity>();
};

class UserDurirudeRepository {
 public:
  // Null until the tower's lobby was entered on this day.
  std::shared_ptr<UserDurirudeEntity> Get() const { return _entity; }
  void Set(UserDurirudeEntity entity) { _entity = std::make_shared<UserDurirudeEntity>(std::move(entity)); }

  template <class List>
  void DescribeFields(List& fields) {
    fields.Add("Entity", _entity);
  }

 private:
  std::shared_ptr<UserDurirudeEntity> _entity;
};

// The account as the server last told it, in memory only. Screens and replies reach it through the use cases:
//
//   UserItemUseCase items;  // of the account that is signed in
//   auto model = items.GetModel(itemId);
//   model->Count = 3;
//   items.Update(*model);
struct RepositoryMain {
  FIELDS((UserDataRepository, User), (UserCharacterRepository, Character), (UserEquipRepository, Equip),
         (UserItemRepository, Item), (UserTeamRepository, Team), (UserRecoveryRepository, Recovery),
         (MissionRepository, Mission), (UserWorldInfoRepository, WorldInfo),
         (UserDailyTicketRepository, DailyTicket), (KarmaRepository, Karma), (ShopRepository, Shop),
         (GachaRepository, Gacha), (UserSeasonPassRepository, SeasonPass), (UserStoryRepository, UserStory),
         (UserDurirudeRepository, Durirude), (UserItemRepository, Profile), (UserSeasonRepository, Season))

  // Of the account that is signed in. It is the same object all the time, so use cases may be kept.
  static RepositoryMain& Instance();
  // Forgets that account.
  static void Reset();
};

}  // namespace Korvane
