/*
 * Turns stored teams, which are lists of uids, into teams of hero models and back. The lookups end
 * in ModelOf, which fetches each member anew, while IsInTeam reads the stored uids directly.
 * Position matters throughout: index 0 is Main and index 1 is Sub.
 */
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

std::vector<int64_t> UserTeamModel::MemberUids() const {
  std::vector<int64_t> uids;
  // A missing member becomes 0 and keeps its place, or Sub would move up to Main when the team is
  // stored.
  for (auto& member : Members) uids.push_back(member ? member->Uid : 0);
  return uids;
}

int UserTeamModel::GetTotalBattlePower() const {
  int power = 0;
  // Members after the second add nothing to the power.
  for (auto& member : {Main(), Sub()}) {
    if (member) power += member->DataCharacter->GetBattlePower();
  }
  return power;
}

std::vector<UserTeamUseCase::ModelPtr> UserTeamUseCase::GetAll() const {
  std::vector<ModelPtr> models;
  for (auto& team : _repository->GetAll()) models.push_back(ModelOf(*team));
  return models;
}

UserTeamUseCase::ModelPtr UserTeamUseCase::GetModel() const {
  auto& teams = _repository->GetAll();
  return teams.empty() ? nullptr : ModelOf(*teams.front());
}

UserTeamUseCase::ModelPtr UserTeamUseCase::GetModel(int64_t id) const {
  auto entity = _repository->Get(id);
  return entity ? ModelOf(*entity) : nullptr;
}

UserTeamUseCase::ModelPtr UserTeamUseCase::GetModel(WorldType mode) const {
  auto& teams = _repository->GetAll();
  auto team = std::ranges::find(teams, mode, [](auto& entity) { return entity->TeamType; });
  return team == teams.end() ? nullptr : ModelOf(**team);
}

bool UserTeamUseCase::IsInTeam(int64_t heroUid) const {
  return std::ranges::any_of(_repository->GetAll(), [&](auto& team) {
    return std::ranges::find(team->Members, heroUid) != team->Members.end();
  });
}

UserTeamModel UserTeamUseCase::Strongest() const {
  auto heroes = _heroes.GetAll();
  std::erase(heroes, nullptr);
  std::ranges::stable_sort(heroes, std::greater(),
                           [](auto& hero) { return hero->DataCharacter->GetBattlePower(); });
  UserTeamModel team;
  // Goes from strong to weak. With powers of 900 and 850 in one group and 700 in another, 900
  // becomes Main, 850 is passed over and 700 becomes Sub.
  for (auto& hero : heroes)
    if (team.IsEmpty() || (!team.Sub() && hero->HeroGroup() != team.Main()->HeroGroup()))
      team.Members.push_back(hero);
  return team;
}

UserTeamUseCase::ModelPtr UserTeamUseCase::ModelOf(const UserTeamEntity& entity) const {
  auto model = std::make_shared<UserTeamModel>();
  model->Id = entity.Id;
  model->TeamType = entity.TeamType;
  for (auto uid : entity.Members) model->Members.push_back(_heroes.GetModel(uid));
  return model;
}

}  // namespace Korvane
