#pragma once

#include "framework/hook.h"
#include "userdata/repositories/use_case.h"

namespace Korvane {

// The player's own record, to be read and changed. All hold the same model of the account that is signed in,
// so a change reaches everybody at once, and those who subscribed to its kind are told.
class UserDataModel : public UserDataEntity {
 public:
  explicit UserDataModel(UserDataEntity entity) : UserDataEntity(std::move(entity)) {}

  const std::string& UserName() const { return Nickname; }
  DateTime WorldChallengeInitRemainDateTime() const { return WorldChallangeInitRemainDateTime; }

  // The balances and what the lobby tells; the level, the names and the stories stay.
  void Update(const UserDataEntity& entity);
  void Update(const GoodsBagPacket& data);
  void UpdateCoin(int64_t balance) { Change(Gold, balance, OnUpdateGold); }
  void UpdateFreeGem(int64_t balance) { Change(FreeGem, balance, OnUpdateFreeGem); }
  void UpdatePayGem(int64_t balance) { Change(PayGem, balance, OnUpdatePayGem); }
  void UpdateKarma(int64_t balance) { Karma = balance; }
  void UpdateMemoryShard(int64_t balance) { Change(MemoryShard, balance, OnUpdateMemoryShard); }
  void UpdateOblivionShard(int64_t balance) { Change(OblivionShard, balance, OnUpdateOblivionShard); }
  void UpdateCurrency(GoodsType type, int64_t balance);
  // Without bounds. After a call of the server, set its totals instead.
  void AddCoin(int count) { UpdateCoin(Gold + count); }
  void RemoveCoin(int count) { UpdateCoin(Gold - count); }
  void AddFreeGem(int count) { UpdateFreeGem(FreeGem + count); }
  void RemoveFreeGem(int count) { UpdateFreeGem(FreeGem - count); }
  void AddPayGem(int count) { UpdatePayGem(PayGem + count); }
  void RemovePayGem(int count) { UpdatePayGem(PayGem - count); }
  void AddKarma(int count) { UpdateKarma(Karma + count); }
  void RemoveKarma(int count) { UpdateKarma(Karma - count); }
  void AddMemoryShard(int count) { UpdateMemoryShard(MemoryShard + count); }
  void RemoveMemoryShard(int count) { UpdateMemoryShard(MemoryShard - count); }
  void AddOblivionShard(int count) { UpdateOblivionShard(OblivionShard + count); }
  void RemoveOblivionShard(int count) { UpdateOblivionShard(OblivionShard - count); }
  void UpdateExpAndLevel(int exp, int level);
  void SetUserName(std::string name);

  // 0 for what is no currency.
  int64_t GetCurrencyAmount(GoodsType type) const;
  int64_t GetCurrencyAmount(E_ItemType type) const;
  static bool IsCurrency(E_ItemType type);
  // Things for real money, and things that cost nothing, can always be paid.
  bool HasPriceAmount(GoodsType type, int needPrice) const;
  // Kinds that are no currency pay only what costs nothing.
  bool HasPriceAmount(E_ShopPayType payType, int needPrice) const;

  void UpdateNickNameRemainTimeStamp(DateTime time) { NickNameRemainDateTime = time; }
  void UpdateShowWindowHero(int groupKey) { ShowwindowHeroGroupKey = groupKey; }
  void UpdateEmail(std::string email) { Email = std::move(email); }
  void UpdateReviveAdsCount(int count) { ReviveAdsCount = count; }
  void UpdateAdventure(std::shared_ptr<DataAdventure> adventure) { Adventure = std::move(adventure); }
  // When something of the adventure has gathered that can be collected. Only where there is one.
  DateTime AdventureReadyAt() const;
  void UpdateLastCompleteMainStoryId(int id) { LastCompleteMainStoryId = id; }
  void UpdateLastCompleteEventStoryId(int id) { LastCompleteEventStoryId = id; }
  void UpdateProfileImage(int id) { ProfileRevenantIndex = id; }
  void UpdateProfileFrame(int id) { ProfileFrameIndex = id; }
  void UpdateEquipInventorySlotCount(int count) { EquipInventorySlotCount = count; }
  void UpdateRevenantInventorySlotCount(int count) { RevenantInventorySlotCount = count; }
  void AddCharacterSkin(int skinId);

  // By `ProductId`, `id` and `WorldGroupId`.
  void UpdateMembership(std::shared_ptr<DataMembership> membership);
  void UpdateEvents(Shared<DataEvent> event);
  void UpdateWorldChallengeCount(WorldChallengeCountPacket count);
  void UpdateWorldChallengeCount(std::vector<WorldChallengeCountPacket> counts) {
    WorldChallengeCounts = std::move(counts);
  }
  void UpdateWorldChallengeInitRemainDateTime(DateTime time) { WorldChallangeInitRemainDateTime = time; }
  // The first of that type that hasn't ended, or else the first. Null without one.
  Shared<DataEvent> GetEvent(EventType type) const;

  // The heroes that the account has ever held, by their groups, each with the story it has reached.
  void UpdateRevenantCollection(std::vector<RevenantStoryPacket> collection) {
    RevenantCollection = std::move(collection);
  }
  void UpdateRevenantCollection(const RevenantStoryPacket& story);
  void UpdateRevenantCollection(int revenantGroupId, int storyId);
  bool IsExistRevenant(int groupId) const;

  void UpdateFreeGachaRemainTime(FreeGachaTimes times) { FreeGachaRemainTime = std::move(times); }
  // One of these kinds of summons is free now.
  bool IsAvailableFreeGacha(const std::vector<InventoryType>& types) const;

  // These streams publish every store, also of the same value. A new subscriber shows the current one by
  // itself.
  Subject<std::pair<int, int>> OnUpdateExp;  // experience, level
  Subject<int64_t> OnUpdateGold;
  Subject<int64_t> OnUpdateFreeGem;
  Subject<int64_t> OnUpdatePayGem;
  Subject<std::string> OnChangeUserName;
  Subject<int64_t> OnUpdateMemoryShard;
  Subject<int64_t> OnUpdateOblivionShard;

 private:
  static void Change(int64_t& balance, int64_t value, const Subject<int64_t>& changes) {
    balance = value;
    changes.Publish(value);
  }
};

class UserDataUseCase {
 public:
  explicit UserDataUseCase(UserDataRepository& repository = RepositoryMain::Instance().User)
      : _repository(&repository) {}

  // Null before the login; then the same one each time.
  std::shared_ptr<UserDataModel> GetModel() const {
    return std::static_pointer_cast<UserDataModel>(_repository->Get());
  }
  // After changes, for those who follow the whole record.
  void Update(const UserDataModel& model) { _repository->Set(model); }

 private:
  UserDataRepository* _repository;
};

// The model whose changes the screen's header follows: the account's, but in a lesson, which has one of its
// own. The main menu sets this.
inline Hook<std::shared_ptr<UserDataModel>()> GetHeaderUserModel{"GetHeaderUserModel",
                                                                 [] { return UserDataUseCase().GetModel(); }};

}  // namespace Korvane
