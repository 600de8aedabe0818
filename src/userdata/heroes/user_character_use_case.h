#pragma once

#include "userdata/heroes/user_character_model.h"

namespace Korvane {

class UserCharacterUseCase {
 public:
  using ModelPtr = Shared<UserCharacterModel>;

  explicit UserCharacterUseCase(RepositoryMain& account = RepositoryMain::Instance())
      : _repository(&account.Character), _equips(account.Equip), _teams(&account.Team) {}

  // Heroes that can't be made, because the tables lack them, are left out or null, with an error.
  std::vector<ModelPtr> GetAll() const;
  ModelPtr GetModel(int64_t uid) const;
  // Of all copies held the one that is trained best, or else a preview, of the group's first form.
  ModelPtr GetModelWithHeroId(int heroId) const;
  ModelPtr GetModelWithGroupKey(int groupKey) const;
  // Previews of a hero that isn't held: one with an id of its own, and one with none.
  ModelPtr GetDefaultModel(int heroId) const;
  ModelPtr GetDefaultModel(int heroId, int level) const;
  // A held hero as it would be one grade up; null at the highest.
  ModelPtr GetNextGradeModel(int64_t uid) const;
  // A held hero as it would be with another id, with all that it wears; null where it isn't held.
  ModelPtr GetModelAs(int64_t uid, int heroId) const;

  void Set(UserCharacterEntity entity) { _repository->Set(std::move(entity)); }
  // Changes the model at hand, and in the same way what is stored: others may have changed that since.
  template <class Change>
  void Update(UserCharacterModel& hero, const Change& change) {
    change(hero);
    auto stored = GetModel(hero.Uid);
    if (!stored) return;
    change(*stored);
    Set(stored->ToEntity());
  }
  // Stores what the server tells of a hero, new or known.
  void Update(const RevenantPacket& packet);
  void Remove(const UserCharacterModel& model) { _repository->Remove(model.Uid); }
  bool Has(int64_t uid) const { return _repository->Get(uid) != nullptr; }

  // What the heroes wear, slot by slot, with 0 for empty ones.
  std::vector<int64_t> GetEquippedList() const;
  // What each hero wears, by its id in the tables.
  std::vector<std::pair<int, std::vector<int64_t>>> GetEquippedListWithHeroId() const;
  // Who wears this piece; null for nobody.
  ModelPtr GetEquippedCharacter(int64_t equipUid) const;

  // Some hero has all that its next evolution takes, among those who are neither locked nor in a team.
  bool CanFusion() const;
  // The heroes, each once, that are of a kind which evolutions take: that of one hero, or any, among those
  // held or those given.
  std::vector<ModelPtr> GetTargetFusionableList(const UserCharacterModel& target) const;
  std::vector<ModelPtr> GetTargetFusionableList() const { return GetTargetFusionableList(GetAll()); }
  static std::vector<ModelPtr> GetTargetFusionableList(const std::vector<ModelPtr>& heroes);

 private:
  ModelPtr MakeModel(const UserCharacterEntity& entity, LentSkills lentSkills) const;
  ModelPtr BestTrained(int UserCharacterEntity::* key, int value) const;
  // By which the heroes help everyone. One of them may count as what it is to become.
  LentSkills SkillsForAll(int64_t changedUid = 0, const Row<RevenantMaster>& changed = nullptr) const;

  UserCharacterRepository* _repository;
  UserEquipUseCase _equips;
  UserTeamRepository* _teams;
};

}  // namespace Korvane
