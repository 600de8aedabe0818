#pragma once

#include "master/shop_masters.h"
#include "userdata/repositories/repository_main.h"

namespace Korvane {

// One level of the season pass, with a free and a paid reward. A row is null where the tables lack it.
struct UserSeasonPassModel : UserSeasonPassEntity {
  UserSeasonPassModel(const UserSeasonPassEntity& entity, int season);

  // The free reward, the paid one, or either of them is not claimed yet. Not of the last level, where
  // RepeatRewardCount tells how many wait.
  bool IsReward() const { return !IsGainReward; }
  bool IsRewardPaid() const { return !IsGainRewardPaid; }
  bool IsAllReward() const { return IsReward() || IsRewardPaid(); }
  void UpdateGainReward(bool isGained) { IsGainReward = isGained; }
  void UpdatePaidGainReward(bool isGained) { IsGainRewardPaid = isGained; }

  Row<SeasonPassMaster> MasterNormal;
  Row<SeasonPassMaster> MasterPaid;
};

struct UserSeasonPassInfoModel : UserSeasonPassInfoEntity {
  explicit UserSeasonPassInfoModel(const UserSeasonPassInfoEntity& entity)
      : UserSeasonPassInfoEntity(entity) {}

  bool IsOpened(int level) const { return CurrentLevel >= level; }
  void UpdateExp(int exp) { GainExp = exp; }
  void UpdateLevel(int level) { CurrentLevel = level; }
  void UpdateOpenSeasonPass(bool isOpen) { IsOpenPaidPass = isOpen; }
};

class UserSeasonPassUseCase {
 public:
  using ModelPtr = std::shared_ptr<UserSeasonPassModel>;

  explicit UserSeasonPassUseCase(UserSeasonPassRepository& repository = RepositoryMain::Instance().SeasonPass)
      : _repository(&repository) {}

  // All levels of the current season.
  std::vector<ModelPtr> GetAll() const;
  int GetMaxLevel() const { return static_cast<int>(GetAll().size()); }
  // A level that isn't stored is unclaimed.
  ModelPtr GetModel(int level) const;
  // Null where the reached level isn't stored.
  ModelPtr GetCurrentModel() const;
  void Set(UserSeasonPassEntity level) { _repository->Set(std::move(level)); }
  void Update(const UserSeasonPassModel& level) { _repository->Set(level); }

  std::shared_ptr<UserSeasonPassInfoModel> GetInfo() const {
    return std::make_shared<UserSeasonPassInfoModel>(*_repository->GetInfo());
  }
  void Set(UserSeasonPassInfoEntity info) { _repository->Set(std::move(info)); }
  void Update(const UserSeasonPassInfoModel& info) { _repository->Set(info); }

 private:
  UserSeasonPassRepository* _repository;
};

}  // namespace Korvane
