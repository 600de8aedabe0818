#pragma once

#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

// The heroes that the player takes into one mode. A member is null where the account doesn't hold it any
// more.
struct UserTeamModel {
  using Member = Shared<UserCharacterModel>;

  Member Main() const { return !Members.empty() ? Members[0] : nullptr; }
  Member Sub() const { return Members.size() > 1 ? Members[1] : nullptr; }
  bool IsEmpty() const { return Members.empty(); }
  std::vector<int64_t> MemberUids() const;
  int GetTotalBattlePower() const;
  UserTeamEntity ToEntity() const { return {.Id = Id, .TeamType = TeamType, .Members = MemberUids()}; }

  int64_t Id = 0;
  WorldType TeamType{};
  std::vector<Member> Members;
};

class UserTeamUseCase {
 public:
  using ModelPtr = Shared<UserTeamModel>;

  explicit UserTeamUseCase(RepositoryMain& account = RepositoryMain::Instance())
      : _repository(&account.Team), _heroes(account) {}

  std::vector<ModelPtr> GetAll() const;
  // The first team; null before there is one.
  ModelPtr GetModel() const;
  ModelPtr GetModel(int64_t id) const;
  ModelPtr GetModel(WorldType mode) const;
  bool IsInTeam(int64_t heroUid) const;
  // Of the heroes held, the strongest one and the strongest of another group.
  UserTeamModel Strongest() const;
  void Update(const UserTeamModel& model) { _repository->Set(model.ToEntity()); }

 private:
  ModelPtr ModelOf(const UserTeamEntity& entity) const;

  UserTeamRepository* _repository;
  UserCharacterUseCase _heroes;
};

}  // namespace Korvane
