/*
 * Turns the stored tower record into a model with the season's table rows and back, and answers
 * questions about ranks and bonus points. The constructor gathers cleared and uncleared worlds in
 * one list, which GetAreaInfo searches. The bonus methods take a world's recommendations from
 * there and leave the sum to BonusPercent. IsRankUp compares ranks taken earlier with those of
 * this model.
 */
#include "userdata/seasons/user_durirude_model.h"

#include "engine/core/text.h"

namespace Korvane {
namespace {

Row<DurirudeMaster> FindRow(int worldId, int season) {
  return DurirudeMaster::First<&DurirudeMaster::World, &DurirudeMaster::Season>(worldId, season);
}

// In whole percent, for each time that one of the two is named.
int BonusPercent(const std::string& recommended, int bonus, const std::string& main, const std::string& sub) {
  // The bonus counts tenths of a percent. With a bonus of 55 and both names recommended once, the
  // sum is 110 and the result 11; dividing each share by itself would give 5 + 5 = 10. An entry
  // that equals both names counts twice.
  int sum = 0;
  for (auto& name : Split(recommended, ';')) sum += bonus * ((name == main) + (name == sub));
  return sum / 10;
}

template <class List, class Value, class Key>
auto Find(const List& list, Value value, Key key) {
  // The result points into the list itself, so it holds only as long as the list lives and isn't
  // changed.
  auto found = std::ranges::find(list, value, key);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

UserDurirudeModel::UserDurirudeModel(const UserDurirudeEntity& entity, int season)
    : PrevRankMyInfos(entity.PrevRankMyInfos) {
  for (auto& area : entity.AreaInfos)
    AreaInfos.push_back(
        {area.WorldId, true, area.BestScore, area.BestPlayTime, FindRow(area.WorldId, season)});
  for (int worldId : entity.InSeasonWorldIds) {
    // Worlds added above are skipped: with 1 and 2 cleared and 1, 2 and 3 in season, only 3 is
    // added, as not cleared.
    if (!GetAreaInfo(worldId)) AreaInfos.push_back({.WorldId = worldId, .Master = FindRow(worldId, season)});
  }
  for (auto& rank : entity.RankMyInfos)
    RankMyInfos.push_back(
        {static_cast<E_RankingType>(rank.RankingType), rank.TopRankingPer, rank.Rank, rank.Score});
}

UserDurirudeEntity UserDurirudeModel::ToEntity() const {
  UserDurirudeEntity entity{.PrevRankMyInfos = PrevRankMyInfos};
  for (auto& area : AreaInfos) {
    entity.AreaInfos.push_back(
        {.BestScore = area.BestPoint, .BestPlayTime = area.BestClearTime, .WorldId = area.WorldId});
    entity.InSeasonWorldIds.push_back(area.WorldId);
  }
  for (auto& rank : RankMyInfos)
    entity.RankMyInfos.push_back({.RankingType = static_cast<DurirudeRankingType>(rank.RankingType),
                                  .TopRankingPer = rank.TopRankingPer,
                                  .Rank = rank.MyRank,
                                  .Score = rank.Point});
  return entity;
}

const UserDurirudeRankMyInfo* UserDurirudeModel::GetMyRank(E_RankingType type) const {
  return Find(RankMyInfos, type, &UserDurirudeRankMyInfo::RankingType);
}

const UserDurirudeAreaInfo* UserDurirudeModel::GetAreaInfo(int worldId) const {
  return Find(AreaInfos, worldId, &UserDurirudeAreaInfo::WorldId);
}

bool UserDurirudeModel::IsRankUp(const UserDurirudeRankMyInfo& before) const {
  auto* now = GetMyRank(before.RankingType);
  // Rank 0 is no place at all, so it must not pass for the smallest number. Going from 0 to 50 is
  // a rise, from 3 to 0 is not.
  if (!now || now->MyRank == 0) return false;
  return before.MyRank == 0 || now->MyRank < before.MyRank;
}

bool UserDurirudeModel::IsRankUp(const std::vector<UserDurirudeRankMyInfo>& before) const {
  return std::ranges::any_of(before, [&](auto& rank) { return IsRankUp(rank); });
}

int UserDurirudeModel::GetCharacterBonusPointPercent(int worldId, const DataCharacterHero* main,
                                                     const DataCharacterHero* sub) const {
  auto* area = GetAreaInfo(worldId);
  if (!area || !area->Master || !main || !sub) return 0;
  // Heroes are matched by group key, written as text because the recommended list is split into
  // strings.
  return BonusPercent(area->Master->RecommandCharacter, area->Master->CharacterBonus,
                      std::to_string(main->Master->GroupKey), std::to_string(sub->Master->GroupKey));
}

int UserDurirudeModel::GetWeaponBonusPointPercent(int worldId, const DataCharacterHero* main,
                                                  const DataCharacterHero* sub) const {
  auto* area = GetAreaInfo(worldId);
  if (!area || !area->Master || !main || !sub) return 0;
  // Weapons are matched by the name of their type, so two heroes with the same recommended type
  // earn the bonus twice.
  return BonusPercent(area->Master->RecommandWeapon, area->Master->WeaponBonus, EnumName(main->WeaponType),
                      EnumName(sub->WeaponType));
}

}  // namespace Korvane
