#pragma once

#include "battle/rules/team_manager.h"
#include "engine/core/task.h"

namespace Korvane {

class DataCharacterPet;
class GoCharacterHero;
class GoCharacterPet;
class MissileManager;

// The pets of a room: those that the heroes bring, and those that skills summon, but no free ones.
class PetManager final : public ITeamManager, public std::enable_shared_from_this<PetManager> {
 public:
  explicit PetManager(std::shared_ptr<MissileManager> missileManager);
  ~PetManager();

  const std::vector<Ptr<GoCharacterPet>>& Pets() const { return _pets; }
  const std::vector<Ptr<GoCharacterBase>>& Characters() const override { return _characters; }
  GoCharacterBase* GetClosestCharacter(glm::vec3 position) const override;

  // Null, with an error, where its model can't be had.
  Task<Ptr<GoCharacterPet>> CreatePetAsync(Shared<DataCharacterPet> data, glm::vec3 pos);
  // One that fights for the hero in play at once; relics do nothing for it. Null without a model.
  static Task<Ptr<GoCharacterPet>> CreateFreePetAsync(Shared<DataCharacterPet> data, glm::vec3 pos);
  // It goes with whoever comes into play, and is back after a fall.
  static void KeepWithParty(const Ptr<GoCharacterPet>& pet);
  void RemovePet(GoCharacterPet* pet);

  // ‰ of their own attack that all pets have in addition.
  int PetBonusAttackRate = 0;
  void ApplyPetAttackBonus(GoCharacterHero& controlHero, int attackRate);
  // Gives all pets what the hero's skills do for them, anew.
  void RefreshPetBonus(GoCharacterHero& controlHero);
  void ApplyPetAttackBlocker(GoCharacterHero& controlHero);

  void ShowPets();
  void HidePets();
  void PausePetAIs();
  void ResumePetAIs();
  // They begin to fight after so many seconds.
  void Start(GoCharacterHero& masterHero, float attackDelay);
  void SetMaster(GoCharacterHero& masterHero);
  void ClearAll();

 private:
  void ApplyAttackBonus(GoCharacterPet& pet) const;
  Task<> StartPet(Ptr<GoCharacterPet> pet, float delay);
  void ForEach(const std::function<void(GoCharacterPet&)>& action) const;

  std::shared_ptr<MissileManager> _missileManager;
  std::vector<Ptr<GoCharacterPet>> _pets;
  std::vector<Ptr<GoCharacterBase>> _characters;  // the same
};

}  // namespace Korvane
