#pragma once

#include <glm/vec3.hpp>

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "data/enums/server_enums.h"
#include "data/run/run_raw_data.h"
#include "engine/core/lifetime.h"
#include "engine/core/stream.h"
#include "engine/object/object.h"
#include "framework/data/assets/row.h"

namespace engine {
class ObjectPool;
}
namespace Api::Battle {
struct BattleReport;
namespace ClearRoom {
struct Reward;
}
}  // namespace Api::Battle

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
class DataStageRoomBase;
class DataStageRoomBattle;
class DataWorld;
class EnemyManager;
class FieldDropManager;
class GoCharacterBase;
class GoCharacterHero;
class GoPortal;
class IHeroController;
class ITutorialManager;
class LoadingRoom;
class MissileManager;
class MissileSkillCooltimeManager;
class NcWaitSyncManager;
class OverlapAttackManager;
class PetManager;
class PlayerManager;
class ScenePresenterBase;
class SimplePool;
class StageManager;
class TimelineController;
class TouchController;
class WarningAttackGuideManager;
struct SceneParam;
struct SelectSkillBoardPacket;
struct WorldMaster;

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

  // Null between battles. One that is kept reads as null once its room is over.
  static LifePtr<BattleManager> Instance() { return _instance; }
  static bool IsExist() { return _instance != nullptr; }
  // Of this room: until it is cleared away, or the next one is entered.
  Lifetime Life() { return _life.Current(); }
  // Shots begin so far above the ground.
  static constexpr glm::vec3 DefaultShootPosUp{0, 1, 0};

  // Makes this the running one.
  void Enter();
  // At the end of its scene.
  void Clear();

  // ── For the scene, in this order ──
  struct Scene {
    std::shared_ptr<BattleUtil> Util;
    Ptr<BattleUI> UI;
    Ptr<BattleCamera> Camera;
    Ptr<ScenePresenterBase> Presenter;  // null in tests
  };
  // Builds the room.
  Task<> InitializeAsync(std::shared_ptr<Korvane::SceneParam> sceneParam, Scene scene);
  // Plays what opens it, and begins.
  Task<> StartAsync();
  // The relics that the room offers, or what it still owes where the game was closed after its fight.
  Task<> LastProcessAsync();

  void CloseSceneBackKey();
  // Before the next room: gives back what it can use. Before another map, and at the end: everything.
  void CleanUpForSceneMove();
  void ClearResources();
  // The player is taken elsewhere in the middle of the run.
  void Abandon();
  void ForceRemoveTutorialComponents();

  // ── What happens ──
  Subject<> OnBattleStart;
  Subject<> OnBattleClear;  // the room is cleared
  Subject<> OnGameOver;     // the battle is lost
  Subject<> OnContinue;     // the player goes on after a defeat
  Subject<> OnGameClear;    // the last map of the world is cleared
  Subject<> OnPause;
  Subject<> OnResume;
  Subject<> OnGameStart;  // the player has control
  Subject<> OnGameEnd;    // the run has a result, or the tutorial is over
  Subject<> OnCreateHeros;
  Subject<> OnSaveRelicShop;
  Subject<> OnRelicBuy;
  Subject<RelicPick> OnPickRelics;
  Subject<int> OnRelicBuyPoint;                                    // points spent
  Subject<int> OnUpdateSoul;                                       // the total
  Subject<int> OnGetSoul;                                          // how much came
  Subject<int> OnLevelUp;                                          // soul levels gained at once
  Subject<int> OnUpdatePoint;                                      // the total
  Subject<float> OnUpdateTimer;                                    // seconds of the run's rooms with a clock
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
  Shared<ObjectPool> LightFogPool;  // null without its template
  Shared<Korvane::DataWorld> DataWorld;
  Shared<DataStageMap> DataMap;  // with the current room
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
  float RoomTimer = 0;  // seconds in this room, if it has a clock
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
  Shared<DataCharacterHero> HeroMainData() const;
  // Neither is the player's input blocked, nor does a popup wait for him.
  bool IsSteered() const;
  // The player can't see to his heroes: he doesn't steer them, or the server has yet to confirm what they have
  // done. Until that is over nothing hurts them, and the room's clocks and all who fight stand still. Only
  // "Continue?" counts down, since it is what he has to see to.
  bool IsInterrupted() const;
  // Who is left of the enemies has no hit points any more, and only has to come down: from a leap, or after the one
  // with whom he shared them. Until then nothing hurts the heroes, and the room's clocks stand still.
  bool AreEnemiesBeaten() const;
  bool PauseTimer() const { return _pauseTimers || IsInterrupted() || AreEnemiesBeaten(); }
  bool GaveUp() const { return _gaveUp; }
  void SetGaveUp() { _gaveUp = true; }

  // What the server wants to know at the end of a room.
  Api::Battle::BattleReport GetReport() const;
  struct TargetInfo {
    std::string Title;
    float RemainTime = 0;
    std::string Progress;  // empty for none
  };
  // The room's goal.
  TargetInfo GetTargetInfo() const;

  // ── Soul levels ──
  int GetSoulLevel(int soul) const;
  int GetCurrentLevel() const { return GetSoulLevel(_soul); }
  int GetMaxLevel() const;
  // From 0 to 1 within the level that this soul reaches, and more beyond the last one.
  float GetCurrentExpRate(int soul) const;
  // By that gain, which the total includes.
  int GetLevelUpCount(int soul, int gained) const { return GetSoulLevel(soul) - GetSoulLevel(soul - gained); }
  // What the room pays, with the hero's relics.
  int GetModifiedStageSoul() const;
  float ResultSoulRate() const;
  // The tower's bonus for recommended heroes.
  void ProcessBonusBattlePoint();

  // ── Offers of relics ──
  // Each begins with this: a hero stands in play, and neither a tag nor a pause would be covered.
  Task<> AwaitStandingHero();
  // Before the server is asked for relics of one of its boards: the answer may never come.
  void NoteRelicPick(RelicPick pick) { OnPickRelics.Publish(std::move(pick)); }
  void SaveRelicShopData() { OnSaveRelicShop.Publish(); }
  void ResetRelicShopSkillIds();
  void ResetRelicShopData();

  // ── Tagging ──
  float PassedTagCooltime() const;  // of whoever would come into play
  bool IsPlayerNotAvailableForSwap() const;
  // The heroes change places. Whoever comes in plays the tag skill.
  Task<> SwapCharacterAsync(bool allowTagSkill);
  // At their moments of the tag's timeline.
  void StartTagSkill();
  void ChangeCharacter();
  void HidePartnerCharacter();
  void ProcessRadiusKnockBack(float radius, float power, const std::string& shootDownMissileName);

  // Each hero carries a light through the fog.
  void AttachFogToPlayers();

  // The room is not finished yet.
  bool IsBattleMode() const;
  bool HasLeft() const { return _hasLeft; }
  bool IsAnyGateOpened() const;
  bool IsTutorial() const;
  // The tutorial's room in which only charge attacks hurt the enemies.
  bool IsChargeLesson() const;
  bool IsInvasion() const;
  bool IsBattleExperience() const;  // a hero on trial
  // No server has a say.
  bool IsOfflineMode() const { return IsTutorial() || IsBattleExperience(); }
  bool IsSoulAvailable() const;
  bool IsWorldClearMissionAvailable() const;
  // The room has another goal than to kill everybody.
  bool IsClearConditionAvailable() const;
  // The last room is cleared. Whoever falls now has won all the same.
  bool IsRunWon() const;

  int RelicShopRefreshCount = 0;  // that are left

  // For developers; 0 for the room's own.
  inline static float Test_CameraSize = 0;

 private:
  friend class BattleTest;

  using HeroPtr = Ptr<GoCharacterHero>;
  using RewardPtr = std::shared_ptr<Api::Battle::ClearRoom::Reward>;
  using Room = Shared<DataStageRoomBase>;

  bool IsWorld(E_WorldType type) const;
  const Room& CurrentRoom() const;
  Shared<DataStageRoomBattle> BattleRoom() const;  // null in other rooms
  ITutorialManager* Tutorial() const;              // that tells its story; null in other worlds
  // Null once the party is gone.
  HeroPtr ControlHero() const;
  HeroPtr SubHero() const;
  // Throws Cancelled when the player has left the battle meanwhile.
  Task<> WaitInBattle(float seconds);

  // ── Building the room ──
  void TakeRunState();
  void CreateServices();
  Task<> LoadParts();
  Task<> PreloadMapAsync();
  void CreateInput();
  void CreatePartyAndStage();
  void PrepareLesson();
  Task<> CreateHeroesAsync();
  Task<> CreatePetsOf(HeroPtr hero);
  void LookIntoRoom();
  void RestoreTagCooltime();
  Task<> SetUpCamera();
  void SetUpTags();
  void ArmRoom();
  void ArmFight();
  void ArmInvasion();
  void WatchRoom(E_BattleClearConditionType condition);
  void WatchRunEffects();
  void PlayMusic();

  // ── Starting it ──
  void SettleBrokenOffRun();
  Task<> ArriveByPortal();
  void GreetRoom();
  Task<> PlayBanners();
  Task<> ProcessBossAppearSequence();
  void StartMessages();
  Task<> StartParty();
  void HoldFight(bool isHeld);
  void StartRoomTimer(bool isTimed);
  void StepRoomTimer(bool isTimed);
  Task<> TimeoutProcessAsync();
  void ResumeAfterTimeout();

  // ── What the player does ──
  Task<> PauseAsync();
  Task<> GiveUpAsync();
  Task<> SkipTutorialAsync();
  bool IsTagReady() const;
  void OnTagButton(const HeroPtr& hero);
  void OnDoubleTap();
  Task<Ptr<Object>> BringInAsync(HeroPtr outgoing, HeroPtr incoming);
  Task<> PlayTagSkillAsync(HeroPtr incoming);
  void ResumeAutoBattle();
  Task<> OnHeroDeath(Ptr<GoCharacterBase> character);
  Task<bool> TryRevive();
  Task<bool> TryAutoTag();
  Task<> ProcessDyingTimeout();
  void ReleaseDyingTimeout();
  Task<> EndTagInvincibility(HeroPtr hero, Ptr<Object> shield);

  // ── The end of the room ──
  Task<> CompleteRoomAsync();
  Task<> BattleClearProcess();
  void StopGimmicks();
  int EarnedSoul() const;
  Task<> ReportRoomAsync();
  bool IsDeathCallOffered() const;
  Task<> OfferDeathCall();
  Task<> CollectDrops();
  int CreditSoul();
  void ScoreRoom();
  void CountRoom();
  Task<> OfferRelics(bool isLevelViewShown, int levelUpCount);
  Task<> OpenWayAsync();
  Task<> GameOverAsync();
  Task<> DefeatAsync();
  void CreditDefeat();
  Task<> ReviveAsync(bool isSkillRevive, float reviveHpRate);
  Task<> ClearIfReserved();
  Task<> GameClearAsync();

  Task<> ShowResult(bool isClear, RewardPtr reward);
  void StopCounting();

  // ── On to the next room or map ──
  void OnEnterExit(E_Direction4 exit);
  Task<> NextRoomAsync(E_Direction4 exit);
  Task<> ChooseRoom(E_Direction4 exit);
  Task<> ReportLeavingAsync(Api::Battle::BattleReport report);
  void SetSceneParamForNextStage(E_RoomStartPosition startPosition);
  Task<> MapClearProcessAsync();
  Task<> CreatePortalAsync();
  Task<> EnterPortal(Ptr<GoPortal> portal);
  Task<> NextMapAsync();
  void LeaveBattle();

  inline static BattleManager* _instance = nullptr;
  LifetimeSource _life;

  int _soul = 0;
  int _resultSoul = 0;
  int _point = 0;
  float _timer = 0;
  int _relicShopCount = 0;
  std::vector<DropInfo> _pickItems;
  std::shared_ptr<Korvane::SceneParam> _sceneParam;
  Ptr<ScenePresenterBase> _presenter;
  Ptr<LoadingRoom> _loadingRoom;
  Subscriptions _timeoutDispose;       // the room's clocks
  std::vector<int> _dyingKeys;         // requests to the time while a hero dies
  std::vector<int> _heldKeys;          // the same while a fight is interrupted
  bool _reserveStageComplete = false;  // the room was completed by dying heroes
  bool _pauseTimers = false;
  bool _isPaused = false;
  bool _isSwapping = false;
  bool _hasResult = false;
  bool _gaveUp = false;
  bool _hasLeft = false;  // for another scene
};

}  // namespace Korvane
