/*
 * Sets up a battle whose map is made of rooms that a test describes as master rows. The rows come
 * first, then Open turns them into a world with its map, and Enter builds one room and runs frames
 * until it stands. AddHero creates heroes through the player manager that the stage manager
 * shares, and the floor is reached through the stage.
 */
#pragma once

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_world.h"
#include "missile_test.h"
#include "stick.h"

namespace Korvane {

// A run through rooms of a test's own, with the game's floors, borders and gimmicks.
class StageTest : public MissileTest {
 protected:
  StageTest() {
    AddAssetSource(files);
    rows.Add<WorldMaster>({.World = World, .WorldType = "Gloomrift", .BackgroundKey = "Grove"});
    rows.Add<StageBattleBackgroundMaster>({.Key = "Grove", .AssetName = "Grove"});
    rows.Add<GimmickDamageTableMaster>({.Key = "Easy", .NormalDamage = 10});
    battle->PlayerManager =
        std::make_shared<Korvane::PlayerManager>(nullptr, Relics(), std::make_shared<Stick>());
    battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
  }
  // The asset source was registered outside this object and has to be taken out again. The stage
  // goes before the player manager that was handed to it.
  ~StageTest() override {
    battle->Stage = nullptr;
    battle->PlayerManager = nullptr;
    RemoveAssetSource(*files);
  }

  // The next one of the map.
  void AddRoom(GloomriftRoomMaster room) {
    // Ids count from 1 but Enter counts from 0, so the room with id 1 is entered as 0. The same
    // RoomId goes into both rows.
    room.Id = room.RoomId = ++_rooms;
    if (room.RoomType.empty()) room.RoomType = "Battle";
    if (room.ClearCondition.empty()) room.ClearCondition = "Default";
    rows.Add<StageMaster>({.Id = _rooms,
                           .StageId = 1,
                           .WorldId = World,
                           .WorldType = "Gloomrift",
                           .RoomId = room.RoomId,
                           .Sequence = _rooms,
                           .RoomType = room.RoomType,
                           .GimmickDamageTable = "Easy"});
    rows.Add(room);
  }

  void Open() {
    battle->DataWorld = std::make_shared<Korvane::DataWorld>(World);
    battle->DataWorld->InitializeAsync().Forget();
    battle->DataMap = battle->DataWorld->CurrentMap;
  }
  // Builds the room with that number, from 0.
  void Enter(size_t number, E_RoomStartPosition from = E_RoomStartPosition::Down) {
    // A world that is already open is kept, and with it what its rooms remember, so a room can be
    // entered again as it was left.
    if (!battle->DataWorld) Open();
    battle->DataMap->CurrentRoom = battle->DataMap->Rooms().at(number);
    auto built = battle->Stage->CreateStageAsync(battle->DataWorld, battle->DataMap->CurrentRoom, from, 0);
    while (!built.Done()) Loop::Frame();
    built.Get();
  }
  // The first is the run's main hero.
  GoCharacterHero& AddHero(glm::vec3 place, int id = HeroId) {
    auto run = std::make_shared<SceneParam>();
    run->DataHero = std::make_shared<DataCharacterHero>(RevenantMaster::Get(id));
    // Later heroes leave the first run in place; their own SceneParam only carries the hero's data
    // to the call below.
    if (!battle->SceneParam()) SetRun(run);
    auto created = battle->PlayerManager->CreateHeroAsync(run->DataHero, place);
    while (!created.Done()) Loop::Frame();
    return *created.Get();
  }
  // A quick missile of the player's, from just below that place.
  void Strike(glm::vec3 place, int damage, E_DamageType type = E_DamageType::Missile) {
    shooter
        ->ShootAsync({.ShootPos = place + glm::vec3(0, 0.5f, -1),
                      .Direction = {0, 0, 1},
                      .MissileScript = Script(Ball()),
                      .DamageParameter = std::make_shared<DamageParameter>(type, damage, &owner)})
        .Forget();
  }
  StageBackgroundManager& Ground() const { return *battle->Stage->BackgroundManager; }

  static constexpr int World = 10011;
  std::shared_ptr<FolderAssetSource> files = std::make_shared<FolderAssetSource>("sandbox/content/Resources");

 private:
  int _rooms = 0;
};

}  // namespace Korvane
