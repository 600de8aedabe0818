/*
 * Builds on the missile fixture and fills the battle with what a party needs: enemies, a stick,
 * the players, pets, time scales, drops and a stage. Tests call AddHero for one hero or two, then
 * act through party, which is the same object as the battle's PlayerManager. Relic makes skills to
 * give them.
 */
#pragma once

#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_apply_handler.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_manager.h"
#include "missile_test.h"
#include "stick.h"

namespace Korvane {

// A battle with a party of one, or of two.
class PartyTest : public MissileTest {
 protected:
  PartyTest() {
    auto partner = HeroRow(PartnerId, 2);
    partner.ElementType = "Water";
    partner.Prefab = "Bea";
    rows.Add(partner);
    // The missile manager comes from the base constructor, which has already run. The stage is
    // made last because it takes both the party and the enemies.
    battle->EnemyManager = std::make_shared<Korvane::EnemyManager>(battle->MissileManager);
    battle->Controller = std::make_shared<Stick>();
    party = std::make_shared<PlayerManager>(battle->MissileManager, PlayerManager::HeroSkills{},
                                            battle->Controller);
    battle->PlayerManager = party;
    battle->PetManager = std::make_shared<PetManager>(battle->MissileManager);
    battle->TimeScale = std::make_shared<BattleTimeScaleController>();
    battle->FieldDrop = std::make_shared<FieldDropManager>();
    battle->FieldDrop->InitializeAsync(0).Get();
    battle->Stage = std::make_shared<StageManager>(party, battle->EnemyManager);
  }
  ~PartyTest() override {
    // The party is cleared while the battle still has its other managers, and only then are they
    // let go. The missile manager goes later, in the base destructor.
    party->ClearAll();
    party = nullptr;
    battle->PlayerManager = nullptr;
    battle->Stage = nullptr;
    battle->TimeScale = nullptr;
  }

  GoCharacterHero& AddHero(int id = HeroId) {
    auto data = std::make_shared<DataCharacterHero>(RevenantMaster::Get(id));
    // The main hero's data also becomes that of the run, before he is created. A partner leaves
    // the run as it is, so the main hero is added first.
    if (id == HeroId) {
      auto run = std::make_shared<SceneParam>();
      run->DataHero = data;
      SetRun(run);
    }
    auto created = party->CreateHeroAsync(data, {0, 0, 0});
    // Gives the loop up to 600 frames to finish loading.
    for (int i = 0; i < 600 && !created.Done(); ++i) Loop::Frame();
    return *created.Get();
  }

  // Fills in a copy of the row. Without an id, a SkillType of SummonPet gives RelicSummonPet, so
  // two relics of one type share an id unless the test names them.
  static Shared<DataHeroSkill> Relic(HeroSkillMaster row) {
    if (row.HeroSkillId.empty()) row.HeroSkillId = "Relic" + row.SkillType;
    if (row.MaxLevel == 0) row.MaxLevel = 5;
    return std::make_shared<DataHeroSkill>(std::make_shared<HeroSkillMaster>(row));
  }

  static constexpr int PartnerId = 2;
  std::shared_ptr<PlayerManager> party;
};

}  // namespace Korvane
