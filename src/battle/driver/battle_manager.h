#pragma once

#include <glm/vec3.hpp>

#include "data/enums/common_enums.h"
#include "data/enums/server_enums.h"
#include "engine/core/stream.h"
#include "engine/object/object.h"

namespace engine {
class ObjectPool;
}

namespace Korvane {

class AutoBattleManager;
class BattleCamera;
class BattleEventCollector;
class BattleLogManager;
class BattlePrefabCache;
class BattleTimeScaleController;
class BattleUI;
class BattleUtil;
class CharacterHpLinkManager;
class DataCharacterHero;
class DataStageMap;
class DataWorld;
class EnemyManager;
class FieldDropManager;
class GoCharacterHero;
class IHeroController;
class LoadingRoom;
class MissileManager;
class MissileSkillCooltimeManager;
class NcWaitSyncManager;
class OverlapAttackManager;
class PetManager;
class PlayerManager;
class PopupBattleResult;
class SimplePool;
class StageManager;
class TimelineController;
class TutorialManager;
class WarningAttackGuideManager;
struct DropInfo;
struct SceneParam;
struct SelectSkillBoardPacket;

// Drives the battle of one room, and is how all that fights there finds everything else:
//
//   BattleManager::Instance()->EnemyManager->GetClosestEnemy(position);
//
// Each room has one of its own. Streams are published by the driver alone.
class BattleManager : public std::enable_shared_from_this<BattleManager> {
 public:
  BattleManager();
  ~BattleManager();
  BattleManager(const BattleManager&) = delete;

  // Null between battles.
  static BattleManager* Instance() { return _instance; }
  static bool IsExist() { return _instance != nullptr; }
  // Shots begin so far above the ground.
  static constexpr glm::vec3 DefaultShootPosUp{0, 1, 0};

  // Makes this the running one.
  void Enter() { _instance = this; }
  // At the end of its scene.
  void Clear();

  // ── What happens ──
  Subject<> OnBattleStart;
  Subject<> OnBattleClear;  // the room is cleared
  Subject<> OnGameOver;     // the battle is lost
  Subject<> OnContinue;     // the player goes on after a defeat
  Subject<> OnGameClear;    // the last map of the world is cleared
  Subject<> OnPause;
  Subject<> OnResume;
  Subject<> OnGameStart;  // the player has control
  Subject<> OnGameEnd;    // the run ends
  Subject<> OnCreateHeros;
  Subject<> OnSaveRelicShop;
  Subject<> OnRelicBuy;
  Subject<int> OnRelicBuyPoint;                                    // points spent
  Subject<int> OnUpdateSoul;                                       // the total
  Subject<int> OnGetSoul;                                          // how much came
  Subject<int> OnLevelUp;                                          // soul levels gained at once
  Subject<int> OnUpdatePoint;                                      // the total
  Subject<float> OnUpdateTimer;                                    // seconds of the run, each frame
  Subject<Ptr<GoCharacterHero>> OnSwapCharacter;                   // who comes into play
  Subject<std::shared_ptr<Korvane::SceneParam>> OnNextStage;       // to the next room or map
  Subject<std::shared_ptr<Korvane::SceneParam>> OnNextStageClear;  // a map or the world is cleared
  Subject<> OnNoDamageClear;  // a battle room, without damage to the party
  Subject<> OnDamageClear;    // any other room

  // ── Services of the room ──
  std::shared_ptr<Korvane::MissileManager> MissileManager;
  std::shared_ptr<Korvane::EnemyManager> EnemyManager;
  std::shared_ptr<Korvane::PlayerManager> PlayerManager;
  std::shared_ptr<Korvane::PetManager> PetManager;
  std::shared_ptr<FieldDropManager> FieldDrop;
  std::shared_ptr<StageManager> Stage;
  Ptr<Korvane::TimelineController> TimelineController;
  Ptr<BattleCamera> Camera;
  std::shared_ptr<BattleUtil> Util;
  Ptr<BattleUI> UI;  // what lasts as long as the room is tied to it
  std::shared_ptr<BattlePrefabCache> PrefabCache;
  Ptr<Object> WorldRoot;  // of all that stands in the room
  std::shared_ptr<WarningAttackGuideManager> WaringGuide;
  std::shared_ptr<IHeroController> Controller;
  std::shared_ptr<SimplePool> EffectPool;
  std::shared_ptr<ObjectPool> LightFogPool;  // null without fog
  std::shared_ptr<Korvane::DataWorld> DataWorld;
  std::shared_ptr<DataStageMap> DataMap;  // with the current room
  std::shared_ptr<BattleEventCollector> EventCollector;
  std::shared_ptr<BattleTimeScaleController> TimeScale;
  std::shared_ptr<Korvane::OverlapAttackManager> OverlapAttackManager;
  std::shared_ptr<NcWaitSyncManager> WaitSyncForAI;
  std::shared_ptr<CharacterHpLinkManager> HpLinkManager;
  std::shared_ptr<Korvane::MissileSkillCooltimeManager> MissileSkillCooltimeManager;
  std::shared_ptr<BattleLogManager> BattleLog;
  std::shared_ptr<AutoBattleManager> AutoBattleMgr;
  Ptr<Object> Mono;  // its routines end with the room

  // ── State ──
  bool IsRoomClear = false;  // cleared, or nothing to clear
  bool IsInTransition = false;
  bool IsGameStarted = false;
  bool IsGameOver = false;
  bool IsTimeOut = false;
  bool IsPlayingTagSkillAnimation = false;
  bool IsInTagTransition = false;
  float CameraSize = 0;
  float RoomTimer = 0;  // seconds in this room
  int BaseSoul = 0;
  std::vector<std::string> RelicShopSkillIds;  // offered and not yet chosen from
  std::vector<SelectSkillBoardPacket> SelectableSkillBoards;

  int Soul() const { return _soul; }
  void AddSoul(int soul);
  int ResultSoul() const { return _resultSoul; }
  int Point() const { return _point; }
  void SetPoint(int point);
  void DecrementPoint(int points);  // spends them
  float Timer() const { return _timer; }
  int RelicShopCount() const { return _relicShopCount; }
  void IncreaseRelicBuyCount() { OnRelicBuy.Publish(); }
  // What the server offers for that cause.
  std::vector<SelectSkillBoardPacket> GetSkillBoards(BattleSkillGetCauseType causeType) const;
  const std::vector<DropInfo>& PickItems() const { return _pickItems; }
  const std::shared_ptr<Korvane::SceneParam>& SceneParam() const { return _sceneParam; }
  std::shared_ptr<DataCharacterHero> HeroMainData() const;
  bool PauseTimer() const { return _pauseTimers; }
  bool IsPaused() const { return _isPaused; }
  bool GaveUp() const { return _gaveUp; }
  void SetGaveUp() { _gaveUp = true; }

  // The heroes change places, as by a tag.
  Task<> SwapCharacterAsync(bool allowTagSkill);
  // Each hero carries a light through the fog.
  void AttachFogToPlayers();

  // The room is not finished yet.
  bool IsBattleMode() const;
  bool IsTutorial() const;
  bool IsInvasion() const;
  bool IsBattleExperience() const;  // a hero on trial
  // No server has a say.
  bool IsOfflineMode() const { return IsTutorial() || IsBattleExperience(); }
  bool IsSoulAvailable() const;
  bool IsWorldClearMissionAvailable() const;

  // How far the room's goal is; without texts where it has none.
  struct TargetInfo {
    std::string Title;
    float RemainTime = 0;  // seconds
    std::string Progress;
  };
  TargetInfo GetTargetInfo() const;

  // ── Soul levels ──
  int GetSoulLevel(int soul) const;
  int GetCurrentLevel() const { return GetSoulLevel(_soul); }
  int GetMaxLevel() const;
  // The way from the level that this soul reaches to the next one, from 0 to 1.
  float GetCurrentExpRate(int soul) const;

  // ── The relic shop's state, which outlives the room ──
  int RelicShopRefreshCount = 0;
  void SaveRelicShopData() { OnSaveRelicShop.Publish(); }
  void ResetRelicShopSkillIds();  // and saves
  void ResetRelicShopData();
  // The lesson in progress, if there is one.
  void ForceRemoveTutorialComponents();

  // For developers; 0 for the room's own.
  inline static float Test_CameraSize = 0;

 private:
  friend class BattleTest;

  bool IsWorld(E_WorldType type) const;

  inline static BattleManager* _instance = nullptr;

  int _soul = 0;
  int _resultSoul = 0;
  int _point = 0;
  float _timer = 0;
  int _relicShopCount = 0;
  std::vector<DropInfo> _pickItems;
  std::shared_ptr<Korvane::SceneParam> _sceneParam;
  bool _pauseTimers = false;
  bool _isPaused = false;
  bool _gaveUp = false;
};

}  // namespace Korvane
