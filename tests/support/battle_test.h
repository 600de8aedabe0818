#pragma once

#include "battle/characters/go_character_enemy.h"
#include "battle/driver/scene_param.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/stage/enemy_manager.h"
#include "data/characters/data_character_enemy.h"
#include "data/characters/data_character_hero.h"
#include "engine/navigation/navigation_grid.h"
#include "engine/templates/plain.h"
#include "engine_test.h"
#include "framework/data/assets/asset_services.h"
#include "support/master_rows.h"

namespace Korvane {

// What a test adds, then files, and plain templates for everything else.
class TestAssets final : public AssetSource {
 public:
  using AssetSource::Load;
  AssetRef Load(const std::string& path, AssetKind kind) override {
    if (auto found = _added.find(path); found != _added.end()) return found->second;
    auto file = LoadAsset(path, kind);
    return file ? file : PlainTemplates().Load(path, kind);
  }
  void Add(const std::string& path, AssetRef asset) {
    asset->SetPath(path);
    _added[path] = std::move(asset);
  }

 private:
  std::map<std::string, AssetRef> _added;
};

// A battle that has begun on open ground, with one hero and one enemy in the tables. What a test adds to the
// rows must be there before somebody is made of them.
class BattleTest : public EngineTest {
 protected:
  BattleTest() {
    BattleTime::ClearTimeScale();
    auto hero = HeroRow(HeroId, 1);
    hero.StartTagCooltimeMin = 5;
    rows.Add(hero);
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    rows.Add<EquipMaster>({.id = Sword, .Rarity = "SR", .EquipType = "Weapon", .ChargeSpeedMin = 100});
    rows.Add<EquipWeaponMaster>({.id = Sword,
                                 .WeaponType = "Sword",
                                 .AnimationType = "Common",
                                 .BaseSkill1 = "Slash",
                                 .ChargeSkillGroupKey = "Charge"});
    rows.Add<EquipWeaponChargeMaster>(
        {.id = 1, .ChargeSkillGroupKey = "Charge", .ChargeTime = 1, .MissileId = "Slash"});
    rows.Add<MissileScriptMaster>({.id = 1, .Key = "Slash", .MissileId = "Blade"});
    rows.Add<MissileMaster>({.MissileId = "Blade"});
    rows.Add<EnemyMaster>(EnemyRow("Slime"));

    battle->Enter();
    battle->IsGameStarted = true;
    battle->Util = std::make_shared<BattleUtil>(nullptr, nullptr);
    battle->HpLinkManager = std::make_shared<CharacterHpLinkManager>();
    battle->EnemyManager = std::make_shared<Korvane::EnemyManager>(nullptr);
    battle->TimeScale = std::make_shared<BattleTimeScaleController>();
    AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(assets);
    battle->PrefabCache = std::make_shared<BattlePrefabCache>();
    battle->EffectPool = std::make_shared<SimplePool>("EffectPool");
  }
  ~BattleTest() override {
    battle->Clear();
    BattleAssetManager::Destroy();
    BattleTime::ClearTimeScale();
    Time::SetRealClock(nullptr);
    AssetServices::Loader = nullptr;
  }

  // A hero of 1000 hit points and 100 attack, to be changed as a test needs it.
  static RevenantMaster HeroRow(int id, int group) {
    return {.id = id,
            .GroupKey = group,
            .Rarity = "SSR",
            .WeaponType = "Sword",
            .ElementType = "Fire",
            .MaxLevel = 2,
            .Prefab = "Arin",
            .TagSkill = "Dash",
            .HpMin = 1000,
            .AttackMin = 100,
            .AttackSpeedMin = 100,
            .TagCooltimeMin = 20,
            .MoveSpeedMin = 400};
  }
  // An enemy of 1000 hit points and 100 attack, to be changed as a test needs it.
  static EnemyMaster EnemyRow(std::string key) {
    return {.Key = key,
            .Prefab = key,
            .Scale = 1,
            .ElementType = "Neutral",
            .MoveType = "Walk",
            .Grade = "Normal",
            .HpMin = 1000,
            .HpMax = 1000,
            .AttackMin = 100,
            .AttackMax = 100,
            .AttackSpeedMin = 100,
            .AttackSpeedMax = 100,
            .MoveSpeedMin = 200,
            .MoveSpeedMax = 200,
            .RotationSpeed = 20};
  }
  static Shared<DataCharacterEnemy> EnemyData(std::string_view key = "Slime") {
    return std::make_shared<DataCharacterEnemy>(EnemyMaster::Get(key), 1);
  }
  static Shared<DataCharacterHero> HeroData() {
    return std::make_shared<DataCharacterHero>(RevenantMaster::Get(HeroId));
  }

  // One that has come and doesn't act yet.
  GoCharacterEnemy& AddEnemy(std::string_view key = "Slime", glm::vec3 position = {0, 0, 0}) {
    auto created = battle->EnemyManager->CreateEnemy(EnemyData(key), position);
    while (!created.Done()) Loop::Frame();
    return *created.Get();
  }

  // Ground of so many cells around the middle of the world, for all graphs.
  void AddGrids(glm::ivec2 cells = {40, 40}) {
    for (auto graph : EnumValues<E_PathGraphType>()) {
      auto object = Object::CreateAsleep("Paths");
      auto& grid = object->Add<NavigationGrid>();
      grid.graph = EnumName(graph);
      grid.cells = cells;
      grid.diagonals = graph != E_PathGraphType::Four;
      grid.obstacles = {Layer::Obstacle, Layer::Wall, Layer::Unwalkable};
      Object::Awaken(object, nullptr);
    }
    NavigationGrid::ScanAll();
  }
  // A solid box on the ground.
  static Object& AddBox(Layer layer, glm::vec3 position, glm::vec3 size) {
    auto& box = Object::Create("Box");
    box.SetPosition(position);
    box.SetLayer(layer);
    auto& collider = box.Add<BoxCollider>();
    collider.center = {0, size.y / 2, 0};
    collider.size = size;
    return box;
  }
  static void SetTimeScale(E_Team team, float scale) { BattleTime::SetTimeScale(team, scale); }
  Task<> CreateHeroes() { return battle->CreateHeroesAsync(); }
  void WatchRunEffects() { battle->WatchRunEffects(); }
  // What the room pays if it is lost now.
  int SoulOfDefeat() {
    battle->CreditDefeat();
    return battle->ResultSoul();
  }
  // As by its last enemy.
  void CompleteRoom() { battle->CompleteRoomAsync().Forget(); }
  void Pause() { battle->PauseAsync().Forget(); }
  void OpenPortal() { battle->CreatePortalAsync().Forget(); }
  void EndTagInvincibility() { battle->EndTagInvincibility(nullptr, nullptr).Forget(); }
  void SetRun(std::shared_ptr<SceneParam> run) { battle->_sceneParam = std::move(run); }

  enum Id { HeroId = 1, Sword = 100000 };
  MasterRows rows;
  TestAssets assets;
  std::shared_ptr<BattleManager> battle = std::make_shared<BattleManager>();
};

}  // namespace Korvane
