#pragma once

#include "master/shop_masters.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

// A product with the tab of the shop that it stands in.
struct ShopModel : ShopEntity {
  explicit ShopModel(ShopEntity entity) : ShopEntity(std::move(entity)) {}
  // It can't be bought any more. Only with the account's model is a membership known to be held.
  bool IsBought(const UserDataModel* account) const;
  // Its sale has ended.
  bool IsOver() const;
  // One that the player hasn't seen yet, and could buy.
  bool IsNewOffer(const UserDataModel* account) const { return IsNew && !IsOver() && !IsBought(account); }
};

class ShopUseCase : public UseCase<ShopModel, &RepositoryMain::Shop> {
 public:
  using UseCase::GetAll;
  using UseCase::GetModel;
  using UseCase::Remove;
  using UseCase::UseCase;

  std::vector<ModelPtr> GetAll(ShopMenuType menu) const { return ModelsOf(_repository->GetAll(menu)); }
  int GetCount(ShopMenuType menu) const { return static_cast<int>(_repository->GetAll(menu).size()); }
  // What can still be bought there. A server may also list what is sold out or over.
  std::vector<ModelPtr> GetOffers(ShopMenuType menu) const;
  bool HasOffer(ShopMenuType menu) const { return !GetOffers(menu).empty(); }
  // The first offer there, or else one that is sold out, or over; or null.
  ModelPtr GetModel(ShopMenuType menu) const;
  // One without a product is ignored.
  void Update(ShopEntity entity) { _repository->Update(std::move(entity)); }
  void Update(std::vector<ShopEntity> entities) {
    for (auto& entity : entities) Update(std::move(entity));
  }
  void Remove(ShopMenuType menu) { _repository->Remove(menu); }
  // So many were bought. Without it, a shop that can't be read again would go on offering them.
  void CountPurchase(int productId, int count);
};

// A product of the karma shop; its row is null where the tables lack it.
struct KarmaModel : KarmaEntity {
  explicit KarmaModel(const KarmaEntity& entity)
      : KarmaEntity(entity), Master(ShopKarmaMaster::GetOrDefault(ProductId)) {}
  void UpdateCount(int count) { BoughtCount = count; }

  Row<ShopKarmaMaster> Master;
};
using KarmaUseCase = UseCase<KarmaModel, &RepositoryMain::Karma>;

// A summon banner. What it costs is what the summons take of their item.
struct GachaModel : GachaEntity {
  explicit GachaModel(GachaEntity entity) : GachaEntity(std::move(entity)) {
    ItemID = RequiredItemID;
    ItemPrice1 = Price1 = RequiredAmount1;
    ItemPrice10 = Price10 = RequiredAmount10;
  }
};
using GachaUseCase = UseCase<GachaModel, &RepositoryMain::Gacha>;

}  // namespace Korvane
