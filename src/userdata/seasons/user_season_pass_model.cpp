/*
 * Joins the stored claims of the season pass with the table rows of its season. The season and the
 * reached level come from the repository's info, so that has to be stored before levels are asked
 * for. GetAll walks the table and GetCurrentModel takes the reached level; both build their models
 * through GetModel.
 */
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {
namespace {

Row<SeasonPassMaster> FindRow(int season, int level, SeasonPassRewardType type) {
  auto row = SeasonPassMaster::First<&SeasonPassMaster::Season, &SeasonPassMaster::Level,
                                     &SeasonPassMaster::SeasonPassRewardType>(season, level, EnumName(type));
  if (!row)
    LogWarning("Season pass {} master not found for level : {}",
               type == SeasonPassRewardType::Paid ? "paid" : "normal", level);
  return row;
}

}  // namespace

UserSeasonPassModel::UserSeasonPassModel(const UserSeasonPassEntity& entity, int season)
    : UserSeasonPassEntity(entity),
      MasterNormal(FindRow(season, Level, SeasonPassRewardType::Free)),
      MasterPaid(FindRow(season, Level, SeasonPassRewardType::Paid)) {}

std::vector<UserSeasonPassUseCase::ModelPtr> UserSeasonPassUseCase::GetAll() const {
  std::vector<ModelPtr> levels;
  for (auto& row :
       SeasonPassMaster::Where<&SeasonPassMaster::Season>(_repository->GetInfo()->SeasonPassNumber)) {
    // Free and paid rewards have rows of their own, so taking only the paid ones keeps a level
    // from being listed twice.
    if (row->SeasonPassRewardType == EnumName(SeasonPassRewardType::Paid))
      levels.push_back(GetModel(row->Level));
  }
  return levels;
}

UserSeasonPassUseCase::ModelPtr UserSeasonPassUseCase::GetModel(int level) const {
  auto entity = _repository->Get(level);
  return std::make_shared<UserSeasonPassModel>(entity ? *entity : UserSeasonPassEntity{.Level = level},
                                               _repository->GetInfo()->SeasonPassNumber);
}

UserSeasonPassUseCase::ModelPtr UserSeasonPassUseCase::GetCurrentModel() const {
  int level = _repository->GetInfo()->CurrentLevel;
  // GetModel makes up an unclaimed level where none is stored, so the repository is asked first.
  return _repository->Get(level) ? GetModel(level) : nullptr;
}

}  // namespace Korvane
