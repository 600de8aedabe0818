#pragma once

#include "data/characters/data_character_hero.h"
#include "master/mode_masters.h"
#include "userdata/repositories/repository_main.h"

namespace Korvane {

// The player's place in one of the tower's rankings.
struct UserDurirudeRankMyInfo {
  E_RankingType RankingType{};
  int64_t TopRankingPer = 0;
  int64_t MyRank = 0;  // 1 for the best, 0 for none yet
  int64_t Point = 0;
};

// One world of the tower. Its row is that of the season, or null.
struct UserDurirudeAreaInfo {
  int WorldId = 0;
  bool IsClear = false;
  int BestPoint = 0;
  int64_t BestClearTime = 0;
  Row<DurirudeMaster> Master;
};

// The tower in one season.
class UserDurirudeModel {
 public:
  UserDurirudeModel(const UserDurirudeEntity& entity, int season);
  // Every world is listed among the cleared ones, whether it is cleared or not.
  UserDurirudeEntity ToEntity() const;

  // Null for a ranking without the player, or a world outside the season.
  const UserDurirudeRankMyInfo* GetMyRank(E_RankingType type) const;
  const UserDurirudeAreaInfo* GetAreaInfo(int worldId) const;

  // The player stands higher now, that is at a smaller number.
  bool IsRankUp(const UserDurirudeRankMyInfo& before) const;
  bool IsRankUp(const std::vector<UserDurirudeRankMyInfo>& before) const;

  // Points that the world adds, in whole percent, for heroes and weapons that it recommends. A team without
  // a partner earns none.
  int GetCharacterBonusPointPercent(int worldId, const DataCharacterHero* main,
                                    const DataCharacterHero* sub) const;
  int GetWeaponBonusPointPercent(int worldId, const DataCharacterHero* main,
                                 const DataCharacterHero* sub) const;
  int GetBonusPointPercent(int worldId, const DataCharacterHero* main, const DataCharacterHero* sub) const {
    return GetCharacterBonusPointPercent(worldId, main, sub) + GetWeaponBonusPointPercent(worldId, main, sub);
  }

  std::vector<UserDurirudeRankMyInfo> RankMyInfos;
  std::vector<MyPrevDurirudeRankingPacket> PrevRankMyInfos;
  std::vector<UserDurirudeAreaInfo> AreaInfos;  // the cleared worlds, then the others of the season
};

class UserDurirudeUseCase {
 public:
  explicit UserDurirudeUseCase(UserDurirudeRepository& repository = RepositoryMain::Instance().Durirude)
      : _repository(&repository) {}

  // Null until the tower's lobby was entered on this day.
  Shared<UserDurirudeModel> GetModel(int season) const {
    auto entity = _repository->Get();
    return entity ? std::make_shared<UserDurirudeModel>(*entity, season) : nullptr;
  }
  void Set(UserDurirudeEntity entity) { _repository->Set(std::move(entity)); }
  void Update(const UserDurirudeModel& model) { Set(model.ToEntity()); }

 private:
  UserDurirudeRepository* _repository;
};

}  // namespace Korvane
