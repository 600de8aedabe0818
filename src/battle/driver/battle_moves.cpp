/*
 * Takes the party out of a finished room, through a door to the next room or through a portal to
 * the next map. Either way the report on the room is taken first, the state of the run is then
 * written into _sceneParam, and the next scene is loaded with it. A door hands the party over by
 * CleanUpForSceneMove, while a portal frees everything with ClearResources. The portal's steps
 * begin in MapClearProcessAsync, which also ends the tutorial and hands a won world to
 * GameClearAsync.
 */
#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_scene.h"
#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_portal.h"
#include "battle/hud/battle_select_room_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/input/hero_controller.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/popups/next_run.h"
#include "battle/popups/room_popups.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/a_star_path_move_helper.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "core/analytics/analytics.h"
#include "core/app.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "data/run/data_world.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/scene/scene_manager.h"

// On to the next room or the next map.
namespace Korvane {

// Copies the run's state into the object the next scene receives. HP and soul go over as plain
// numbers, so call it once nothing in this room can change them any more. The partner's entry
// becomes null in a party of one.
void BattleManager::SetSceneParamForNextStage(E_RoomStartPosition startPosition) {
  auto& run = *_sceneParam;
  auto hero = ControlHero(), partner = SubHero();
  run.DataHero = hero->DataHero;
  run.DataHero->SetRemainHpForNextStage(hero->CurrentHp());
  run.DataHeroSub = partner ? partner->DataHero : nullptr;
  if (partner) run.DataHeroSub->SetRemainHpForNextStage(partner->CurrentHp());
  run.SelectedHeroSkills = PlayerManager->SelectSkills();
  run.Soul = _soul;
  run.BaseSoul = BaseSoul;
  run.Point = _point;
  run.Timer = _timer;
  run.RelicShopRefreshCount = RelicShopRefreshCount;
  // What this room's shop offered is dropped, while the count of refreshes above goes on.
  run.RelicShopSkillIds.clear();
  run.RelicShopCount = 0;
  run.RoomStartPosition = startPosition;
  // Appended to what earlier rooms gave, then emptied here, so that a second call doesn't add the
  // same items again.
  run.PickItems.insert(run.PickItems.end(), _pickItems.begin(), _pickItems.end());
  _pickItems.clear();
  run.PreviousCameraSize = CameraSize;
  run.CharacterVoiceIgnoreData = CharacterVoiceManager::Instance().IgnoreData();
  run.TimeEffectTransferData = hero->TimeEffect()->GetTransferData();
  run.SubTagCooltime = PassedTagCooltime();
  // The same object goes on from room to room, so these marks are set back for the next one.
  run.IsTakenUp = run.IsRoomEntered = run.IsRoomFought = false;
}

// ── Through a door ──

bool BattleManager::IsAnyGateOpened() const {
  return std::ranges::any_of(Stage->BackgroundManager->Doors,
                             [](auto& door) { return door && door->IsOpen(); });
}

// A door may report the hero more than once; the first entry sets IsInTransition and later ones
// return here.
void BattleManager::OnEnterExit(E_Direction4 exit) {
  if (IsInTransition || _hasLeft || ControlHero()->IsDie()) return;
  // Nothing has been changed at this point, so the player can go on in this room.
  if (CurrentRoom()->GetNeighborRooms(exit).empty())
    return LogError("No room lies behind the door {}", EnumName(exit));
  SoundManager::Instance().StopSe();
  // Set before the task starts, so that no second one can begin while the first waits.
  IsInTransition = true;
  NextRoomAsync(exit).Forget();
}

// The order matters: the report is taken before ChooseRoom, which makes the next room the current
// one, and is sent only once the screen is covered.
Task<> BattleManager::NextRoomAsync(E_Direction4 exit) {
  MissileManager->ClearFieldMissile();
  Controller->Stop();
  ControlHero()->ProtectUntilNextRoom();
  auto report = GetReport();
  co_await ChooseRoom(exit);

  // The next room takes the cover away; if none comes, it must not stay.
  auto uncover = Finally([cover = _loadingRoom] {
    if (cover) App::Popup->RemovePopup(*cover);
  });
  {
    // Input is held just while the cover comes up, and is free again before the report is sent.
    auto block = HoldInput();
    if (!IsOfflineMode()) UI->SceneOutAnimation();
    if (_loadingRoom) co_await _loadingRoom->ShowAsync();
  }
  Life().Check();  // the player may have been called away
  co_await ReportLeavingAsync(report);
  // Indexed by the exit, so the entries must keep the order of E_Direction4. Each gives the side
  // on which the hero arrives: an exit with the value 0 leads in from Down, one with the value 2
  // from Right.
  constexpr E_RoomStartPosition opposite[] = {E_RoomStartPosition::Down, E_RoomStartPosition::Up,
                                              E_RoomStartPosition::Right, E_RoomStartPosition::Left};
  // Only now: what lay about still comes to the hero in the door, and heals him.
  SetSceneParamForNextStage(opposite[static_cast<size_t>(exit)]);
  OnNextStage.Publish(_sceneParam);
  auto templates = PrefabCache->Datas();  // so that the next room needn't read them again
  CleanUpForSceneMove();
  auto next = co_await IBattleScene::LoadAsync(_sceneParam, _loadingRoom, false);
  next->StartGame().Forget();
}

// Needs at least one room behind the exit, as front() has no meaning on an empty list; OnEnterExit
// has checked that. The player is asked only if there are several.
Task<> BattleManager::ChooseRoom(E_Direction4 exit) {
  auto rooms = CurrentRoom()->GetNeighborRooms(exit);
  auto next = rooms.front();
  if (rooms.size() > 1) {
    auto original = co_await PrefabCache->NeedAsync("Prefabs/UI/BattleSelectRoomView");
    Ptr view = Instantiate(*original, UI->CanvasRoot()).Get<BattleSelectRoomView>();
    next = co_await view->InitializeAsync(rooms);
  }
  // From here on CurrentRoom() is the room ahead, while the one being left is still on screen.
  DataMap->NextRoom(next);
}

// The report is taken by value, as the caller's steps and the attempts to send it stretch over
// several waits. The lambda holds a copy of its own for each attempt.
Task<> BattleManager::ReportLeavingAsync(Api::Battle::BattleReport report) {
  if (IsOfflineMode()) co_return;
  co_await RunCalls::InsistAsync([report] { return Api::Battle::ClearRoom::UseCase::ConnectAsync(report); });
}

// ── Through a portal ──

Task<> BattleManager::MapClearProcessAsync() {
  co_await AwaitStandingHero();
  // The room may have been left during the wait, and then its heroes are no longer to be touched.
  if (_hasLeft) co_return;
  auto& hero = *ControlHero();
  hero.Stop();
  hero.ControlOff();
  hero.LookAtDirect(hero.Position() + glm::vec3(0, 0, -1));
  PetManager->ShowPets();
  PetManager->PausePetAIs();
  SoundManager::Instance().StopSe();
  // Read before NextMap below moves the world on, after which the answer would be about another
  // map.
  bool isLast = DataWorld->IsLastMap();
  if (!isLast) {
    SoundManager::Instance().StopBgm();
    SoundExtension::Play(E_Se::Fanfare);
  } else if (!IsTutorial()) {
    // The loop starts from the callback at the end of the intro.
    SoundExtension::Play(E_Bgm::Bgm_Boss_Clear_intro, false,
                         [] { SoundExtension::Play(E_Bgm::Bgm_Boss_Clear_loop, true, {}, true); });
  }
  if (IsWorld(E_WorldType::Gloomrift))
    CharacterVoiceManager::Instance().PlayAsync(isLast ? "Defeat_LastBoss" : "Defeat_MidBoss").Forget();
  // The tutorial has no portal and no result from the server, so it ends here.
  if (IsTutorial()) {
    LeaveBattle();
    OnGameEnd.Publish();
    AppsFlyerEventLogger::EventOccured(BattleTutorialEndAFEvt());
    co_return;
  }
  PlayerManager->ControlOn(false);
  // Moves the world on to its next map; without one the world is won, and no portal is made.
  if (!DataWorld->NextMap()) co_return GameClearAsync().Forget();
  co_await CreatePortalAsync();
  // Comes after the portal has been added to the places to reach.
  ResumeAutoBattle();
}

Task<> BattleManager::CreatePortalAsync() {
  SoundExtension::Play(E_Se::Portal_Boss_Clear);
  auto original = co_await PrefabCache->NeedAsync("Prefabs/GoPortal");
  auto place = Stage->BackgroundManager->GetAbsoluteCenterPosition();
  // If the centre is blocked, the portal opens where the hero stands, a place he can surely reach.
  if (!BattleUtil::IsPositionAvailable(place, 0.1f)) place = ControlHero()->Position();
  Ptr<GoPortal> portal = InstantiateAt(*original, place).Get<GoPortal>();
  Stage->PlacesToReach.emplace_back(&portal->Host());
  // Only the first entry counts, so the way to the next map can't start twice. The subscription
  // ends with the UI, which lasts as long as the room.
  portal->OnEnter.AsStream()
      .First()
      .Subscribe([this, portal](auto&) { EnterPortal(portal).Forget(); })
      .AddTo(*UI);
}

Task<> BattleManager::EnterPortal(Ptr<GoPortal> portal) {
  co_await AwaitStandingHero();  // he may have died in the air
  // Asked for after the wait, as the other hero may have come into play meanwhile.
  HeroPtr hero = ControlHero();
  hero->ControlOff();
  hero->ProtectUntilNextRoom();
  IsInTransition = true;
  Camera->FocusOn();
  AStarPathMoveHelper path(*hero, 0.05f, true, E_PathGraphType::Large);
  // Keeps the hero's own height, so that he walks level to the portal.
  path.SetTargetPosition({portal->Host().Position().x, hero->Position().y, portal->Host().Position().z});
  // Waits a frame after every pass, also while the path isn't ready. If no path is found the loop
  // ends too, and the hero leaves from where he stands instead of being stuck.
  for (bool arrived = false; !arrived && !path.IsError(); co_await Life().NextFrame()) {
    if (!path.IsReady()) continue;
    arrived = path.Update(1);
    if (!arrived) hero->Move(path.Direction());
  }
  hero->Stop();
  hero->LookAtDirect(hero->Position() + glm::vec3(0, 0, 1));
  portal->ActivateEndEffect();
  SoundExtension::Stop(E_Se::Chain_Boss_Clear);
  SoundExtension::Play(E_Se::Move_Portal);
  // If the room is left during either wait, the exception keeps NextMapAsync from running.
  co_await WaitInBattle(0.9f);
  hero->SetInvisible();
  co_await WaitInBattle(0.5f);
  co_await NextMapAsync();
}

// The report and the run's state both read the heroes, so they come before ClearResources. The
// party arrives in the centre, as no door leads into a new map.
Task<> BattleManager::NextMapAsync() {
  MissileManager->ClearFieldMissile();
  auto report = GetReport();
  report.ClearMission = nullptr;  // its stars are the floor's, which isn't won yet
  SetSceneParamForNextStage(E_RoomStartPosition::Center);
  OnNextStage.Publish(_sceneParam);
  OnNextStageClear.Publish(_sceneParam);
  // Before the screen is dark, so that the player sees what a failure asks of him.
  co_await ReportLeavingAsync(report);
  auto templates = PrefabCache->Datas();  // so that the next room needn't read them again
  // Here no body goes along, unlike at a door; the next map builds its party from _sceneParam.
  ClearResources();
  // If no map comes, it must not stay.
  auto cover = co_await Cover::PlainAsync();
  if (Life().IsOver() || SceneManager::IsLoading()) co_return;  // the player has been called away
  auto next = co_await IBattleScene::LoadAsync(_sceneParam, nullptr, true);
  cover.LiftAsync().Forget();
  next->StartGame().Forget();
}

// Sets the mark first, so that doors no longer react and pending waits in WaitInBattle are
// cancelled while the battle ends.
void BattleManager::LeaveBattle() {
  _hasLeft = true;
  EndBattleAsync(_sceneParam->ReturnScene, 0).Forget();
}

}  // namespace Korvane
