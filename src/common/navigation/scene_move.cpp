#include "common/navigation/scene_move.h"

#include <map>

#include "core/app.h"
#include "core/session/session.h"
#include "framework/upward.h"

namespace Korvane {
namespace {

// What the presenter is told once its scene has loaded.
template <class... Args>
SceneManager::Initializer With(Args... args) {
  return [args = std::make_tuple(std::move(args)...)](ISceneBase& scene) -> Task<> {
    auto* opened = dynamic_cast<OpenedWith<Args...>*>(&scene);
    if (!opened) return Task<>::FromResult();  // one that isn't interested
    return std::apply([&](auto... values) { return opened->InitializeAsync(std::move(values)...); }, args);
  };
}

Task<> Load(E_Scene scene, SceneManager::Initializer initializer = {}, SceneManager::Initializer forBack = {},
            bool dontStack = false) {
  return SceneManager::LoadSceneAsync({.presenter = EnumName(scene) + "Presenter",
                                       .initializer = std::move(initializer),
                                       .initializerForBack = std::move(forBack),
                                       .inGameDontStack = dontStack});
}

[[maybe_unused]] const bool registered = [] {
  MoveToLobby = [] { SceneMove::ToLobby(); };
  Session::MoveToTitle = &SceneMove::ToTitle;
  return true;
}();

}  // namespace

void SceneMove::ToTitle() { Load(E_Scene::ScTitle).Forget(); }
void SceneMove::ToLobby() { Load(E_Scene::ScLobby).Forget(); }
void SceneMove::ToLobby(Rewards rewards) { Load(E_Scene::ScLobby, With(std::move(rewards))).Forget(); }

Task<> SceneMove::LobbyWithFadeInAsync() {
  co_await App::ScreenFader->FadeIn();
  co_await Load(E_Scene::ScLobby);
  co_await App::ScreenFader->FadeOut();
}

Task<> SceneMove::ToGloomriftMain_Async(int selectWorldId) {
  return Load(E_Scene::ScGloomriftMain, With(selectWorldId));
}

void SceneMove::ToGloomriftReady(int selectWorldId) {
  Load(E_Scene::ScGloomriftReady, With(selectWorldId)).Forget();
}
void SceneMove::ToCharacter(int64_t heroId, bool DontStack) {
  Load(E_Scene::ScCharacter, With(heroId), {}, DontStack).Forget();
}
void SceneMove::ToCharacterInfo(int heroId) { Load(E_Scene::ScCharacterInfo, With(heroId)).Forget(); }
void SceneMove::ToCharacterInfo(int heroId, Rewards rewards) {
  Load(E_Scene::ScCharacterInfo, With(heroId, std::move(rewards)), With(heroId)).Forget();
}
void SceneMove::ToCharacterInfoUIOff(int heroId) {
  Load(E_Scene::ScCharacterInfoUIOff, With(heroId)).Forget();
}
void SceneMove::ToEquipList() { Load(E_Scene::ScEquipList).Forget(); }
void SceneMove::ToFusion(std::shared_ptr<UserEquipModel> equip) {
  Load(E_Scene::ScEquipCombine, With(std::move(equip))).Forget();
}
void SceneMove::ToConversion(std::shared_ptr<UserEquipModel> targetEquip) {
  Load(E_Scene::ScConversion, With(std::move(targetEquip))).Forget();
}
void SceneMove::ToDownload(uint32_t masterVersion, uint32_t resourceVersion) {
  Load(E_Scene::ScDownload, With(masterVersion, resourceVersion)).Forget();
}
void SceneMove::ToShop() { Load(E_Scene::ScShop).Forget(); }
void SceneMove::ToInventory() { Load(E_Scene::ScInventory).Forget(); }
void SceneMove::ToSeasonPass() { Load(E_Scene::ScSeasonPass).Forget(); }

void SceneMove::ToBattleReady(E_Scene sceneType, Row<WorldMaster> worldMaster,
                              std::shared_ptr<UserCharacterModel> EquipModel, E_EquipSlot equipSlot,
                              bool DontStack) {
  auto forBack = With(sceneType, worldMaster, std::shared_ptr<UserCharacterModel>(), equipSlot);
  Load(E_Scene::ScBattleReady, With(sceneType, worldMaster, std::move(EquipModel), equipSlot), forBack,
       DontStack)
      .Forget();
}

void SceneMove::ToBattleContents() { Load(E_Scene::ScBattleContents).Forget(); }
void SceneMove::ToRevenentList() { Load(E_Scene::ScRevenentList).Forget(); }
void SceneMove::ToRevenentCollection() { Load(E_Scene::ScRevenentCollection).Forget(); }
void SceneMove::ToCharacterCombine() { Load(E_Scene::ScCharacterCombine).Forget(); }
void SceneMove::ToGacha() { Load(E_Scene::ScGacha).Forget(); }
void SceneMove::ToDialogue(std::string dialogue) {
  Load(E_Scene::ScDialogue, With(std::move(dialogue))).Forget();
}

void SceneMove::ToSummonsCharacter(Rewards rewardBases, std::shared_ptr<UserDataModel> userDataModel,
                                   std::vector<int> pickupIDs, std::shared_ptr<GachaModel> gachaModel,
                                   bool bPickup, GachaEnableType enableType) {
  Load(E_Scene::ScSummonsCharacter, With(std::move(rewardBases), std::move(userDataModel),
                                         std::move(pickupIDs), std::move(gachaModel), bPickup, enableType))
      .Forget();
}

void SceneMove::ToSummonsEquipment(Rewards rewardBases, std::vector<int> pickupIDs,
                                   std::shared_ptr<GachaModel> gachaModel, bool bPickup,
                                   GachaEnableType enableType) {
  Load(E_Scene::ScSummonsEquipment,
       With(std::move(rewardBases), std::move(pickupIDs), std::move(gachaModel), bPickup, enableType))
      .Forget();
}

void SceneMove::ToSweepClear(E_Scene sceneType, Row<WorldMaster> worldMaster) {
  Load(E_Scene::ScSweepClear, With(sceneType, std::move(worldMaster))).Forget();
}
void SceneMove::ToAbadonReady(std::shared_ptr<ZedizevData> selectWorld) {
  Load(E_Scene::ScAbadonReady, With(std::move(selectWorld))).Forget();
}
void SceneMove::ToEventInvasionReady(std::shared_ptr<InvasionData> selectWorld) {
  Load(E_Scene::ScEventInvasionReady, With(std::move(selectWorld))).Forget();
}
void SceneMove::ToMaterialReady(std::shared_ptr<MaterialData> selectWorld, DateTime resetTime) {
  Load(E_Scene::ScMaterialReady, With(std::move(selectWorld), resetTime)).Forget();
}
void SceneMove::ToEventRevenantRegularMain(std::shared_ptr<DataEvent> dataEvent) {
  Load(E_Scene::ScEventRevenantRegular, With(std::move(dataEvent))).Forget();
}
void SceneMove::ToEvent() { Load(E_Scene::ScEventContents).Forget(); }
void SceneMove::ToEvent(Rewards rewards) {
  Load(E_Scene::ScEventContents, With(std::move(rewards))).Forget();
}
void SceneMove::ToSpinEvent() { Load(E_Scene::ScEventSpin).Forget(); }
void SceneMove::ToBingoEvent() { Load(E_Scene::ScEventBingo).Forget(); }
void SceneMove::ToPickupEvent() { Load(E_Scene::ScEventPickup).Forget(); }
void SceneMove::ToCombineEvent(std::shared_ptr<DataEvent> dataEvent) {
  Load(E_Scene::ScEventCombine, With(std::move(dataEvent))).Forget();
}
void SceneMove::ToMarbleEvent() { Load(E_Scene::ScEventMarble).Forget(); }
void SceneMove::ToCollectEvent() { Load(E_Scene::ScEventCollect).Forget(); }

void SceneMove::Move(E_Scene scene) {
  constexpr int firstWorld = 10011;
  static const std::map<E_Scene, void (*)()> moves = {
      {E_Scene::ScLobby, [] { ToLobby(); }},
      {E_Scene::ScGloomriftMain, [] { ToGloomriftMain(0); }},
      {E_Scene::ScCharacter, [] { ToCharacter(0, false); }},
      {E_Scene::ScTitle, &ToTitle},
      {E_Scene::ScEquipList, &ToEquipList},
      {E_Scene::ScShop, &ToShop},
      {E_Scene::ScTowerSelect, &ToTowerSelect},
      {E_Scene::ScInventory, &ToInventory},
      {E_Scene::ScConversion, [] { ToConversion(nullptr); }},
      {E_Scene::ScSeasonPass, &ToSeasonPass},
      {E_Scene::ScBattleContents, &ToBattleContents},
      {E_Scene::ScRevenentList, &ToRevenentList},
      {E_Scene::ScBattleReady,
       [] {
         auto world = WorldMaster::Get(firstWorld);
         ToBattleReady(E_Scene::ScGloomriftReady, world, nullptr, E_EquipSlot::Invalid, false);
       }},
      {E_Scene::ScGacha, &ToGacha},
      {E_Scene::ScRevenentCollection, &ToRevenentCollection},
      {E_Scene::ScCharacterCombine, &ToCharacterCombine},
      {E_Scene::ScEquipCombine, [] { ToFusion(nullptr); }},
      {E_Scene::ScAbadonMain, &ToAbadonMain},
      {E_Scene::ScMaterialMain, &ToMaterialMain},
      {E_Scene::ScEventContents, [] { ToEvent(); }},
      {E_Scene::ScEventSpin, &ToSpinEvent},
      {E_Scene::ScEventBingo, &ToBingoEvent},
  };
  if (auto move = moves.find(scene); move != moves.end()) move->second();
}

}  // namespace Korvane
