#pragma once

#include "common/navigation/scene_request.h"

namespace Korvane {

// The way from any screen to any other. A move runs on by itself.
struct SceneMove {
  using Rewards = std::vector<std::shared_ptr<RewardBase>>;

  static void ToTitle();
  static void ToLobby();
  static void ToLobby(Rewards rewards);
  // Behind the plain cover.
  static Task<> LobbyWithFadeInAsync();
  static void ToGloomriftMain(int selectWorldId) { ToGloomriftMain_Async(selectWorldId).Forget(); }
  static Task<> ToGloomriftMain_Async(int selectWorldId);
  static void ToGloomriftReady(int selectWorldId);
  static void ToCharacter(int64_t heroId, bool DontStack);
  static void ToCharacterInfo(int heroId);
  static void ToCharacterInfo(int heroId, Rewards rewards);  // shown once, not on the way back
  static void ToCharacterInfoUIOff(int heroId);
  static void ToEquipList();
  static void ToFusion(Shared<UserEquipModel> equip);
  static void ToConversion(Shared<UserEquipModel> targetEquip);
  static void ToDownload(uint32_t masterVersion, uint32_t resourceVersion);
  static void ToShop();
  static void ToInventory();
  static void ToSeasonPass();
  static void ToBattleReady(E_Scene sceneType, Row<WorldMaster> worldMaster,
                            Shared<UserCharacterModel> EquipModel, E_EquipSlot equipSlot, bool DontStack);
  static void ToBattleContents();
  static void ToRevenentList();
  static void ToRevenentCollection();
  static void ToCharacterCombine();
  static void ToGacha();
  static void ToDialogue(std::string dialogue);
  static void ToSummonsCharacter(Rewards rewardBases, std::shared_ptr<UserDataModel> userDataModel,
                                 std::vector<int> pickupIDs, Shared<GachaModel> gachaModel, bool bPickup,
                                 GachaEnableType enableType, int count);
  static void ToSummonsEquipment(Rewards rewardBases, std::vector<int> pickupIDs,
                                 Shared<GachaModel> gachaModel, bool bPickup, GachaEnableType enableType,
                                 int count);
  static void ToSweepClear(E_Scene sceneType, Row<WorldMaster> worldMaster);
  static void ToAbadonReady(Shared<ZedizevData> selectWorld);
  static void ToEventInvasionReady(Shared<InvasionData> selectWorld);
  static void ToMaterialReady(Shared<MaterialData> selectWorld, DateTime resetTime);
  static void ToEventRevenantRegularMain(Shared<DataEvent> dataEvent);
  static void ToEvent();
  static void ToEvent(Rewards rewards);
  static void ToSpinEvent();
  static void ToBingoEvent();
  static void ToPickupEvent();
  static void ToCombineEvent(Shared<DataEvent> dataEvent);
  static void ToMarbleEvent();
  static void ToCollectEvent();

  // Modes that open with the player's progress. While one is closed, a toast says what is missing.
  static void ToTowerSelect();
  static void ToAbadonMain();
  static void ToEventInvasionMain();
  static void ToMaterialMain();

  // Out of a battle, behind its cover. The hero is that of the hero screen. The lobby stands for the scenes
  // that no battle leads back to.
  static Task<> BackFromBattleAsync(E_Scene scene, int64_t heroUid);

  // To the scene with its usual arguments; nothing for one that needs more.
  static void Move(E_Scene scene);
};

}  // namespace Korvane
