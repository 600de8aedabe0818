/*
 * Turns a plain call into a load of the scene, with the arguments its presenter expects. Most
 * moves build a SceneRequest and Start it, which gives way when the player is already leaving for
 * another scene. The title and the lobby without rewards go past that check through LoadTitleAsync
 * and LoadLobbyAsync, each with a flag that folds repeated calls into one move. Move and
 * BackFromBattleAsync choose a destination by its enum value, and PresenterOf ties that value to
 * the presenter's class.
 */
#include "common/navigation/scene_move.h"

#include <map>

#include "common/presenter/scopes.h"
#include "core/util/project_util.h"
#include "engine/core/loop.h"

namespace Korvane {
namespace {

constexpr int firstWorld = 10011;

// Without a word to its presenter, for the scenes whose arguments are a matter of choice.
Task<> LoadUntoldAsync(E_Scene scene, bool isShowLoading = true) {
  return SceneManager::LoadSceneAsync({.presenter = PresenterOf(scene), .isShowLoading = isShowLoading});
}

bool IsInBattle() { return ProjectUtil::CurrentSceneName() == "ScBattle"; }
bool IsInTitle() { return ProjectUtil::CurrentSceneName() == "ScTitle"; }

// One move serves all who ask for it while it lasts: after the change of a day each request does, also those
// of the scene that is being left. A battle that was given up for this move is no place to stay; one that was
// still loading has been paid for, and the player stays there. From the title only a login leads on.
Task<> LoadLobbyAsync() {
  static bool isUnderWay = false;
  // A second caller gets a finished task at once; it doesn't wait for the move that is under way.
  if (isUnderWay) co_return;
  // Has to be a named local: it lives as long as the coroutine, so the flag also goes on the early
  // return below and when Get throws.
  auto flag = HoldFlag(isUnderWay);
  // Read before the wait, since afterwards a battle that was given up looks the same as one that
  // has just loaded. Asked for in a battle, this is true and the move goes on; asked for while a
  // battle loads from another scene, it is false, and once that battle is there the check below
  // ends the move.
  bool leavesBattle = IsInBattle();
  co_await While(&SceneManager::IsLoading);
  if (IsInTitle() || (!leavesBattle && IsInBattle())) co_return;
  auto move = LoadUntoldAsync(E_Scene::ScLobby);
  // Waits for the end without taking the result, so that a failure can be looked at before it is
  // thrown.
  co_await Until([&] { return move.Done(); });
  // The battle was given up, so if the lobby fails to load and the player still stands in it, the
  // title is the way out. This has to come before Get, which passes the failure on and ends the
  // coroutine.
  if (move.Failed() && IsInBattle()) SceneMove::ToTitle();
  move.Get();
}

// Several calls may fail at once, and each leads to the title.
Task<> LoadTitleAsync() {
  // A flag of its own, not the lobby's: LoadLobbyAsync calls ToTitle while it still holds its
  // flag, and a shared one would swallow that call.
  static bool isUnderWay = false;
  if (isUnderWay) co_return;
  auto flag = HoldFlag(isUnderWay);
  co_await LoadUntoldAsync(E_Scene::ScTitle);
}

// Built anew for each call, so the world's row is looked up at the time of the move. No hero and
// no slot are chosen beforehand.
SceneRequest<E_Scene::ScBattleReady> FirstWorldTeam() {
  return SceneRequest<E_Scene::ScBattleReady>(E_Scene::ScGloomriftReady, WorldMaster::Get(firstWorld),
                                              nullptr, E_EquipSlot::Invalid);
}

}  // namespace

// The enumerator and the presenter's class have to keep matching names. ComesBackTo compares this
// text with the class name of the present scene, and a request hands it to the scene manager, so
// renaming one of the two alone breaks the link without a compiler error.
std::string PresenterOf(E_Scene scene) { return EnumName(scene) + "Presenter"; }

bool ComesBackTo(E_Scene scene) {
  auto way = SceneManager::WayBack();
  auto* left = SceneManager::CurrentScene();  // a move from a screen to itself begins it anew
  // With ScLobbyPresenter last on the way back and the shop as the present scene, the lobby is
  // come back to; with the lobby itself as the present scene it is not. No present scene counts as
  // coming back. The test for an empty way has to stay first, because back() needs an entry.
  return !way.empty() && way.back().presenter == PresenterOf(scene) &&
         (!left || left->GetClass().name != PresenterOf(scene));
}

void SceneMove::ToTitle() { LoadTitleAsync().Forget(); }
void SceneMove::ToLobby() { LoadLobbyAsync().Forget(); }
// Unlike the call without rewards, this one neither waits for a load under way nor shares a move:
// during a change of scene it is dropped together with its rewards.
void SceneMove::ToLobby(Rewards rewards) { SceneRequest<E_Scene::ScLobby>(std::move(rewards)).Start(); }

Task<> SceneMove::LobbyWithFadeInAsync() {
  // The cover has to be up before the load begins and is lifted only after the load has ended, so
  // the change happens behind it.
  auto cover = co_await Cover::PlainAsync();
  co_await LoadUntoldAsync(E_Scene::ScLobby);
  co_await cover.LiftAsync();
}

Task<> SceneMove::ToGloomriftMain_Async(int selectWorldId) {
  return SceneRequest<E_Scene::ScGloomriftMain>(selectWorldId).LoadAsync();
}

void SceneMove::ToGloomriftReady(int selectWorldId) {
  // The chosen world is told only once; a return to the screen gives it 0 instead of the same
  // choice again.
  SceneRequest<E_Scene::ScGloomriftReady>(selectWorldId).OnTheWayBack(0).Start();
}
void SceneMove::ToCharacter(int64_t heroId, bool DontStack) {
  SceneRequest<E_Scene::ScCharacter>(heroId).Unstacked(DontStack).Start();
}
void SceneMove::ToCharacterInfo(int heroId) {
  // Names its own argument list in place of the one in SceneArguments. The compiler therefore
  // doesn't hold the presenter to it: one that doesn't derive OpenedWith<int> fails with a
  // logic_error when it is told.
  SceneRequest<E_Scene::ScCharacterInfo, OpenedWith<int>>(heroId).Start();
}
// A story may pay nothing, so the way from one is told apart by the form of the call.
void SceneMove::ToCharacterInfo(int heroId, Rewards rewards) {
  // The way back uses the same OpenedWith<int> as the call above, so the presenter has to derive
  // both forms.
  SceneRequest<E_Scene::ScCharacterInfo>(heroId, std::move(rewards)).OnTheWayBackOnly(heroId).Start();
}
void SceneMove::ToCharacterInfoUIOff(int heroId) {
  SceneRequest<E_Scene::ScCharacterInfoUIOff>(heroId).Start();
}
void SceneMove::ToEquipList() { SceneRequest<E_Scene::ScEquipList>().Start(); }
void SceneMove::ToFusion(Shared<UserEquipModel> equip) {
  SceneRequest<E_Scene::ScEquipCombine>(std::move(equip)).Start();
}
void SceneMove::ToConversion(Shared<UserEquipModel> targetEquip) {
  SceneRequest<E_Scene::ScConversion>(std::move(targetEquip)).Start();
}
void SceneMove::ToDownload(uint32_t masterVersion, uint32_t resourceVersion) {
  // Both versions have the same type, so the compiler wouldn't notice them swapped: first the
  // tables, then the bundles.
  SceneRequest<E_Scene::ScDownload>(masterVersion, resourceVersion).Start();
}
void SceneMove::ToShop() { SceneRequest<E_Scene::ScShop>().Start(); }
void SceneMove::ToInventory() { SceneRequest<E_Scene::ScInventory>().Start(); }
void SceneMove::ToSeasonPass() { SceneRequest<E_Scene::ScSeasonPass>().Start(); }

void SceneMove::ToBattleReady(E_Scene sceneType, Row<WorldMaster> worldMaster,
                              Shared<UserCharacterModel> EquipModel, E_EquipSlot equipSlot, bool DontStack) {
  // Only the hero may be moved from here. The world is needed again in the next line for the way
  // back, where the team screen opens with the same world and slot but without a hero.
  SceneRequest<E_Scene::ScBattleReady>(sceneType, worldMaster, std::move(EquipModel), equipSlot)
      .OnTheWayBack(sceneType, worldMaster, nullptr, equipSlot)
      .Unstacked(DontStack)
      .Start();
}

void SceneMove::ToBattleContents() { SceneRequest<E_Scene::ScBattleContents>().Start(); }
void SceneMove::ToRevenentList() { SceneRequest<E_Scene::ScRevenentList>().Start(); }
void SceneMove::ToRevenentCollection() { SceneRequest<E_Scene::ScRevenentCollection>().Start(); }
void SceneMove::ToCharacterCombine() { SceneRequest<E_Scene::ScCharacterCombine>().Start(); }
void SceneMove::ToGacha() { SceneRequest<E_Scene::ScGacha>().Start(); }
void SceneMove::ToDialogue(std::string dialogue) {
  SceneRequest<E_Scene::ScDialogue>(std::move(dialogue)).Start();
}

void SceneMove::ToSummonsCharacter(Rewards rewardBases, std::shared_ptr<UserDataModel> userDataModel,
                                   std::vector<int> pickupIDs, Shared<GachaModel> gachaModel, bool bPickup,
                                   GachaEnableType enableType, int count) {
  SceneRequest<E_Scene::ScSummonsCharacter>(std::move(rewardBases), std::move(userDataModel),
                                            std::move(pickupIDs), std::move(gachaModel), bPickup, enableType,
                                            count)
      .Start();
}

void SceneMove::ToSummonsEquipment(Rewards rewardBases, std::vector<int> pickupIDs,
                                   Shared<GachaModel> gachaModel, bool bPickup, GachaEnableType enableType,
                                   int count) {
  SceneRequest<E_Scene::ScSummonsEquipment>(std::move(rewardBases), std::move(pickupIDs),
                                            std::move(gachaModel), bPickup, enableType, count)
      .Start();
}

void SceneMove::ToSweepClear(E_Scene sceneType, Row<WorldMaster> worldMaster) {
  SceneRequest<E_Scene::ScSweepClear>(sceneType, std::move(worldMaster)).Start();
}
void SceneMove::ToAbadonReady(Shared<ZedizevData> selectWorld) {
  SceneRequest<E_Scene::ScAbadonReady>(std::move(selectWorld)).Start();
}
void SceneMove::ToEventInvasionReady(Shared<InvasionData> selectWorld) {
  SceneRequest<E_Scene::ScEventInvasionReady>(std::move(selectWorld)).Start();
}
void SceneMove::ToMaterialReady(Shared<MaterialData> selectWorld, DateTime resetTime) {
  SceneRequest<E_Scene::ScMaterialReady>(std::move(selectWorld), resetTime).Start();
}
void SceneMove::ToEventRevenantRegularMain(Shared<DataEvent> dataEvent) {
  SceneRequest<E_Scene::ScEventRevenantRegular>(std::move(dataEvent)).Start();
}
// With an empty argument list the request gets no initializer, so the presenter isn't told
// anything. The listed form would need a list of rewards, which stands for the way from a story.
void SceneMove::ToEvent() { SceneRequest<E_Scene::ScEventContents, OpenedWith<>>().Start(); }
// On the way back even an empty list would open the story's episodes again.
void SceneMove::ToEvent(Rewards rewards) {
  // Called without arguments this still sets an initializer for the way back, one that does
  // nothing. Without it the scene would be told the same rewards again.
  SceneRequest<E_Scene::ScEventContents>(std::move(rewards)).OnTheWayBackOnly().Start();
}
void SceneMove::ToSpinEvent() { SceneRequest<E_Scene::ScEventSpin>().Start(); }
void SceneMove::ToBingoEvent() { SceneRequest<E_Scene::ScEventBingo>().Start(); }
void SceneMove::ToPickupEvent() { SceneRequest<E_Scene::ScEventPickup>().Start(); }
void SceneMove::ToCombineEvent(Shared<DataEvent> dataEvent) {
  SceneRequest<E_Scene::ScEventCombine>(std::move(dataEvent)).Start();
}
void SceneMove::ToMarbleEvent() { SceneRequest<E_Scene::ScEventMarble>().Start(); }
void SceneMove::ToCollectEvent() { SceneRequest<E_Scene::ScEventCollect>().Start(); }

Task<> SceneMove::BackFromBattleAsync(E_Scene scene, int64_t heroUid) {
  // Generic because each request is a type of its own. It loads directly instead of using Start,
  // so the caller can wait for the end.
  auto load = [](auto request) { return request.WithoutLoadingSign().LoadAsync(); };
  switch (scene) {
    case E_Scene::ScGloomriftMain:
      return load(SceneRequest<E_Scene::ScGloomriftMain>(0));
    case E_Scene::ScCharacter:
      return load(SceneRequest<E_Scene::ScCharacter>(heroUid));
    case E_Scene::ScBattleReady:
      return load(FirstWorldTeam());
    case E_Scene::ScTowerSelect:
      // Goes straight to the scene, without the gate and the server requests of ToTowerSelect; the
      // same holds for the invasion below.
      return load(SceneRequest<E_Scene::ScTowerSelect>());
    case E_Scene::ScEventInvasionMain:
      return load(SceneRequest<E_Scene::ScEventInvasionMain>());
    case E_Scene::ScRevenentList:
      return load(SceneRequest<E_Scene::ScRevenentList>());
    case E_Scene::ScGacha:
      return load(SceneRequest<E_Scene::ScGacha>());
    default:
      // Scenes without a case end here, ScShop for one. This doesn't pass through LoadLobbyAsync,
      // so neither its flag nor its checks apply.
      return LoadUntoldAsync(E_Scene::ScLobby, false);
  }
}

void SceneMove::Move(E_Scene scene) {
  // Built once, at the first call. Lambdas fill in what a move needs: hero 0 for the hero screen,
  // no equipment for fusion and conversion. The tower, Abadon and material entries lead through
  // their gates, so a locked mode still answers with its toast.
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
      {E_Scene::ScBattleReady, [] { FirstWorldTeam().Start(); }},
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
  // A scene that isn't listed, such as ScEventPickup, is passed over silently; a new one needs an
  // entry above to be reached this way.
  if (auto move = moves.find(scene); move != moves.end()) move->second();
}

}  // namespace Korvane
