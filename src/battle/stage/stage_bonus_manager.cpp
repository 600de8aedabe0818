/*
 * Gives the heroes of a party the effects of stage bonuses and takes them back. Generate picks a
 * handler by the bonus's type; the handler works on each hero, and _bonuses keeps it so that
 * Release can undo it. Initialize only applies the effects, while Apply and Release also keep the
 * world data in step.
 */
#include "battle/stage/stage_bonus_manager.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "data/skills/data_damage_reduce.h"
#include "data/skills/data_hero_skill.h"

namespace Korvane {

// How one kind of bonus works.
class StageBonusApplyHandler {
 public:
  virtual ~StageBonusApplyHandler() = default;
  // Subclasses override the version for one hero, which hides this one, so it is called through
  // the base class. Empty places in the party are skipped.
  void Apply(PlayerManager& players) {
    for (auto& hero : players.Heroes())
      if (hero) Apply(*hero);
  }
  void Release(PlayerManager& players) {
    for (auto& hero : players.Heroes())
      if (hero) Release(*hero);
  }
  Shared<DataStageBonus> Data;

 protected:
  virtual void Apply(GoCharacterHero& hero) = 0;
  virtual void Release(GoCharacterHero& hero) = 0;
};

namespace {

class StageBonusDamageReduce final : public StageBonusApplyHandler {
 public:
  explicit StageBonusDamageReduce(std::string_view key) {
    // Each reduction becomes one shared object, so Release hands the heroes the very ones that
    // Apply gave.
    for (auto& reduce : DataDamageReduceGroup(key).Datas)
      _reduces.push_back(std::make_shared<DataDamageReduce>(reduce));
  }
  void Apply(GoCharacterHero& hero) override {
    for (auto& reduce : _reduces) hero.AddStageBonusDamageReduce(reduce);
  }
  void Release(GoCharacterHero& hero) override {
    for (auto& reduce : _reduces) hero.RemoveStageBonusDamageReduce(reduce);
  }

 private:
  std::vector<Shared<DataDamageReduce>> _reduces;
};

class StageBonusHeroSkill final : public StageBonusApplyHandler {
 public:
  // One skill object serves all heroes, for adding and for removing.
  explicit StageBonusHeroSkill(std::string_view skillId)
      : _dataHeroSkill(std::make_shared<DataHeroSkill>(skillId)) {}
  void Apply(GoCharacterHero& hero) override { hero.HeroSkillManager->AddSkillByRelic(_dataHeroSkill); }
  void Release(GoCharacterHero& hero) override { hero.HeroSkillManager->RemoveSkillByRelic(_dataHeroSkill); }

 private:
  Shared<DataHeroSkill> _dataHeroSkill;
};

std::unique_ptr<StageBonusApplyHandler> Generate(const DataStageBonus& bonus) {
  std::string_view param = bonus.Master->ParamString;
  if (bonus.BonusType == E_StageBonusType::DamageReduce)
    return std::make_unique<StageBonusDamageReduce>(param);
  if (bonus.BonusType == E_StageBonusType::HeroSkill) return std::make_unique<StageBonusHeroSkill>(param);
  // Other kinds have no handler, and ApplyOnly then does nothing.
  return nullptr;
}

}  // namespace

StageBonusManager::StageBonusManager(std::shared_ptr<PlayerManager> player) : Player(std::move(player)) {}
StageBonusManager::~StageBonusManager() = default;

void StageBonusManager::Initialize(const DataWorld::Bonuses& bonuses) {
  for (auto& bonus : bonuses) {
    LogTrace("Bonus => {}", EnumName(bonus->BonusType));
    // Not Apply, which would also add the bonuses to the world data.
    ApplyOnly(bonus);
  }
}

void StageBonusManager::ApplyOnly(Shared<DataStageBonus> bonus) {
  if (auto handler = Generate(*bonus)) _bonuses.Apply(std::move(handler), std::move(bonus), *Player);
}

void StageBonusManager::Apply(Shared<DataStageBonus> bonus) {
  if (!bonus) return;
  // Passed as a copy, since the bonus is still needed for the world data.
  ApplyOnly(bonus);
  BattleManager::Instance()->DataWorld->AddStageBonus(bonus);
}

void StageBonusManager::Release(const Shared<DataStageBonus>& bonus) {
  LogTrace(">> Releasing bonus : {}", bonus->Master->Key);
  // The world data drops the bonus only if it was found among the applied ones; otherwise it stays
  // as it was.
  if (_bonuses.Release(bonus, *Player))
    BattleManager::Instance()->DataWorld->RemoveStageBonus(bonus);
  else
    LogError("Bonus not found : {}", bonus->Master->Key);
}

}  // namespace Korvane
