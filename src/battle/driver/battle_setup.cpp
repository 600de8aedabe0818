/*
 * Builds the battle of one room from the run's SceneParam. InitializeAsync leads: it takes over
 * the run's state, creates the services, loads shared parts, then makes input, party, stage,
 * heroes and camera, and at last subscribes to what can end the room. The order follows what each
 * step needs: the party takes the controller, the heroes stand at places given by the stage's
 * background, and camera and tag buttons take the heroes. The subscriptions to the stage, the
 * drops and the run are tied to the UI and end with it. The fight itself begins later, when
 * OnGameStart is published.
 */
#include "battle/ai/nc_wait_sync_manager.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/go_character_pet.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/battle_log_manager.h"
#include "battle/driver/battle_reports.h"
#include "battle/driver/scene_param.h"
#include "battle/driver/timeline_controller.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/input/combined_controller.h"
#include "battle/input/keyboard_controller.h"
#include "battle/input/touch_control_view.h"
#include "battle/input/touch_controller.h"
#include "battle/missiles/missile_manager.h"
#include "battle/missiles/missile_skill_cooltime_manager.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/popups/room_popups.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/overlap_attack_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_bonus_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "common/pools/simple_pool.h"
#include "common/presenter/scene_presenter_base.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_stage_room_tutorial.h"
#include "data/run/data_world.h"
#include "framework/data/assets/asset_services.h"
#include "master/config_masters.h"
#include "ui/buttons/ui_btn_utility.h"
#include "ui/kit/parts.h"

// How a room's battle is built.
namespace Korvane {

namespace {

// The shade's price is still being paid.
bool IsDeathCallOpen(const DataWorld& run) {
  // ArmRoom shows the icon by this test and WatchRunEffects hides it by the same one, so the two
  // can't disagree.
  return std::ranges::any_of(run.StagePenalties(), [](auto& penalty) {
    return penalty->PenaltyCountEventType == E_StageEventType::DeathCall && !penalty->IsPenaltyEnd();
  });
}

}  // namespace

// Must be through before StartAsync, which relies on the stage, the heroes and the subscriptions
// made here.
Task<> BattleManager::InitializeAsync(std::shared_ptr<Korvane::SceneParam> sceneParam, Scene scene) {
  _sceneParam = sceneParam;
  Util = scene.Util;
  UI = scene.UI;
  Camera = scene.Camera;
  _presenter = scene.Presenter;
  Enter();
  // Stays set until StartAsync has the stage and the party running.
  IsInTransition = true;
  TakeRunState();
  CreateServices();
  co_await LoadParts();
  // Once for each map, in its first room. A run taken up again may begin in a later room with
  // nothing loaded yet, so it loads as well.
  if (DataMap->OpenRoomCount() == 0 || _sceneParam->IsTakenUp) co_await PreloadMapAsync();
  co_await UI->InitializeAsync(*this);
  OverlapAttackManager->InitializeAsync(PrefabCache).Forget();
  // Comes before the party, because PlayerManager is given the Controller.
  CreateInput();
  CreatePartyAndStage();
  PrepareLesson();

  auto room = CurrentRoom();
  FieldDrop->InitializeAsync(room->Master->HealItemDropProb).Forget();
  // ArmRoom shuts the gate only for a room that isn't clear yet. One that is fought but not
  // finished must be shut too, until LastProcessAsync has dealt with the relics and opens it.
  if (sceneParam->IsRoomFought) Stage->BackgroundManager->SetCustomGateOpen("BattleManager", false);
  co_await Stage->CreateStageAsync(DataWorld, room, sceneParam->RoomStartPosition,
                                   sceneParam->FieldDropCount);
  if (IsClearConditionAvailable()) UI->UpdateConditionTitle(*BattleRoom(), *this);
  auto isBoss = [](auto& enemy) { return enemy && enemy->IsBoss(); };
  // The common UI stays away for the boss's entrance, and ProcessBossAppearSequence brings it
  // back. In the Storehouse there is no entrance, so nothing may be hidden there.
  if (std::ranges::any_of(EnemyManager->FieldEnemies(), isBoss) && !IsWorld(E_WorldType::Storehouse))
    UI->ToggleCommonUI(false, 0).Forget();
  WorldRoot = Stage->WorldRoot();

  // After the stage, since the heroes' places are read from its background.
  co_await CreateHeroesAsync();
  RestoreTagCooltime();
  // Gathers the scripts of all heroes' weapons for one preload, which runs on in the background
  // while the setup continues.
  std::vector<DataMissileScript::DataEntity> missiles;
  for (auto& hero : PlayerManager->Heroes())
    for (auto& script : hero->DataHero->WeaponBaseMissileScripts())
      if (script) missiles.insert(missiles.end(), script->Scripts.begin(), script->Scripts.end());
  MissileManager->PreloadAsync(std::move(missiles)).Forget();
  co_await SetUpCamera();
  SetUpTags();

  Stage->PenaltyManager->Initialize(DataWorld->StagePenalties());
  Stage->BonusManager->Initialize(DataWorld->StageBonuses());
  // The other half of HoldHp in CreateHeroesAsync. Skills, pets, penalties and bonuses are applied
  // in between, so health is settled when all of them are in force.
  for (auto& hero : PlayerManager->Heroes()) hero->StatusHero->SettleHp();
  // After the penalties, because the soul rate of the fight is read from PenaltyManager.
  ArmRoom();
  WatchRunEffects();
  // Listeners made above have heard no change yet and get the starting value this way.
  OnUpdateSoul.Publish(_soul);
  co_await Stage->PostProcessAsync();
  PlayMusic();
  if (room->IsStartRoom && DataMap->MapIndex >= 1) {  // the hero will come through a portal
    // StartAsync makes the hero visible again in ArriveByPortal, under the same condition. Change
    // both together.
    ControlHero()->Host().SetLocalScale(0);
    ControlHero()->HideHpBar(true);
    PetManager->HidePets();
  }
  if (IsWorld(E_WorldType::Storehouse)) FieldDrop->MoveToPlayer();
  AutoBattleMgr->Initialize();
}

// Has to run before anything asks for the current room. DataMap is read from DataWorld, so it
// follows it.
void BattleManager::TakeRunState() {
  _soul = _sceneParam->Soul;
  BaseSoul = _sceneParam->BaseSoul;
  SetPoint(_sceneParam->Point);
  _timer = _sceneParam->Timer;
  DataWorld = _sceneParam->DataWorld;
  DataMap = DataWorld->CurrentMap;
  RelicShopRefreshCount = _sceneParam->RelicShopRefreshCount;
  _relicShopCount = _sceneParam->RelicShopCount;
  RelicShopSkillIds = _sceneParam->RelicShopSkillIds;
  SelectableSkillBoards = _sceneParam->SelectableSkillBoards;
  // Shared with the run and not copied, so what they have counted goes on from room to room.
  EventCollector = _sceneParam->BattleEventCollector;
  BattleLog = _sceneParam->BattleLog;
}

// Later services are given earlier ones: the cache goes to MissileManager, and that to
// EnemyManager. The UI must be set by now, as its host carries the cache.
void BattleManager::CreateServices() {
  PrefabCache = BattlePrefabCache::Create(UI->Host());
  HpLinkManager = std::make_shared<CharacterHpLinkManager>();
  MissileManager = std::make_shared<Korvane::MissileManager>(PrefabCache);
  EnemyManager = std::make_shared<Korvane::EnemyManager>(MissileManager);
  WaringGuide = std::make_shared<WarningAttackGuideManager>(PrefabCache);
  FieldDrop = std::make_shared<FieldDropManager>();
  EffectPool = std::make_shared<SimplePool>("EffectPool");
  OverlapAttackManager = std::make_shared<Korvane::OverlapAttackManager>();
  WaitSyncForAI = std::make_shared<NcWaitSyncManager>();
  MissileSkillCooltimeManager = std::make_shared<Korvane::MissileSkillCooltimeManager>();
  MissileSkillCooltimeManager->Initialize(UI->Host());
  Mono = Object::Create("BattleMono");
  TimeScale = std::make_shared<BattleTimeScaleController>();
  // Clears the time scales when the object goes, so that a slowed or halted time doesn't reach
  // beyond the battle. The lambda keeps TimeScale alive for that.
  Mono->Destroyed().Subscribe([timeScale = TimeScale](Unit) { timeScale->Clear(); });
  AutoBattleMgr = std::make_shared<AutoBattleManager>();
}

// Loads what isn't tied to a particular room. A missing timeline or fog leaves its member empty,
// and setup goes on without it.
Task<> BattleManager::LoadParts() {
  auto timelines = co_await AssetServices::Loader->LoadAsync<Template>("Timelines/TimelineController");
  if (timelines) TimelineController = Instantiate(*timelines).Get<Korvane::TimelineController>();
  _loadingRoom = dynamic_cast<LoadingRoom*>(co_await App::Popup->CreateLoadingRoomAsync());
  if (_loadingRoom) _loadingRoom->SetBackKeyLock(false);
  co_await MissileManager->InitializeAsync();
  // Without the fog there is no pool, and AttachFogToPlayers then does nothing.
  if (auto fog = co_await PrefabCache->GetOrLoadAsync("Prefabs/Fog/LightFog"))
    LightFogPool = ObjectPool::Create(fog->Original(), &UI->Host());
  // Reading it at a level up would be felt as a hitch.
  PrefabCache->GetOrLoadAsync("Prefabs/UI/Popup/PopupRelicShop").Forget();
}

// Every enemy of the map is made ready as often as one wave needs it.
Task<> BattleManager::PreloadMapAsync() {
  // Waves follow one another, so their numbers aren't added up: 3 of a kind in one wave and 5 in
  // another make 5 ready, not 8.
  BattleAssetManager::PathCounts enemies;
  for (auto& room : DataMap->Rooms()) {
    auto* fight = dynamic_cast<DataStageRoomBattle*>(room.get());
    if (!fight) continue;
    for (auto& wave : fight->Waves) {
      // Counted afresh for each wave; null enemies are left out.
      std::map<std::string, int> counts;
      for (auto& enemy : wave->Enemies)
        if (enemy) ++counts[enemy->GetPrefabPath()];
      // Merges the wave into the map's list, where each path stands once with its highest count.
      for (auto& [path, count] : counts) {
        auto known = std::ranges::find(enemies, path, &std::pair<std::string, int>::first);
        if (known == enemies.end())
          enemies.emplace_back(path, count);
        else
          known->second = std::max(known->second, count);
      }
    }
  }
  auto& assets = BattleAssetManager::Instance();
  co_await assets.PreloadCharactersAsync(std::move(enemies));
  for (auto& room : DataMap->Rooms()) co_await assets.PreloadRoomResourceAsync(room);
  auto &main = _sceneParam->DataHero, &sub = _sceneParam->DataHeroSub;
  // Each hero's abilities take the other into account, so both are updated. Without a partner the
  // main hero is given null.
  main->UpdatePartyAbilities(sub.get());
  if (sub) sub->UpdatePartyAbilities(main.get());
}

// Touch and keyboard are joined in one Controller, so the party needn't know where a command comes
// from.
void BattleManager::CreateInput() {
  constexpr float stickRadius = 200;
  auto controller =
      std::make_shared<TouchController>(glm::vec2(1080, 1920), stickRadius, std::make_shared<InputTouch>());
  controller->SetDependencyUI(UI->TouchEventHandlers());
  Controller = std::make_shared<CombinedController>(
      CombinedController::Parts{controller, std::make_shared<KeyboardController>()});
  // The view gets the same radius as the controller, or the stick shown wouldn't match the one
  // that is read.
  if (UI->TouchView()) UI->TouchView()->Initialize(stickRadius, *controller);
  Controller->Start();
  UI->OnPause.Subscribe([this](Unit) { PauseAsync().Forget(); }).AddTo(*UI);
}

// Needs the Controller from CreateInput and the managers from CreateServices. Stage comes last
// since it is given the party.
void BattleManager::CreatePartyAndStage() {
  PlayerManager =
      std::make_shared<Korvane::PlayerManager>(MissileManager, _sceneParam->SelectedHeroSkills, Controller);
  PetManager = std::make_shared<Korvane::PetManager>(MissileManager);
  Stage = std::make_shared<StageManager>(PlayerManager, EnemyManager);
}

// The tutorial tells its story first, and is played by hand.
void BattleManager::PrepareLesson() {
  // Both the room's master and a present tutorial are needed; otherwise the UI is left as it is.
  auto* lesson = dynamic_cast<const RoomMasterTutorial*>(CurrentRoom()->Master.get());
  if (!lesson || !Tutorial()) return;
  // The blocker is raised only if there is a story to tell. StartAsync lowers it after that story,
  // and without one nothing would.
  UI->SetTutorialBlocker(!lesson->EventScriptBefore.empty());
  Ui::Hide(UI->BtnAuto());
}

// ── Heroes ──

Task<> BattleManager::CreateHeroesAsync() {
  auto& ground = *Stage->BackgroundManager;
  auto room = CurrentRoom();
  glm::vec3 main = ground.StartPositionMain, sub = ground.StartPositionSub;
  bool isLastRoom = room->IsEndRoom && (IsWorld(E_WorldType::Gloomrift) || IsWorld(E_WorldType::Durirude));
  // The last room of these two worlds, and a start room with a fight and no start position of its
  // own, begin at the lower side. The partner is put 1 beside the main hero: from (0, -8, 0) he
  // stands at (1, -8, 0).
  if (isLastRoom || (room->IsStartRoom && !ground.IsCustomStartPosition && BattleRoom())) {
    main = ground.GetStartPosition(E_RoomStartPosition::Down);
    sub = main + glm::vec3(1, 0, 0);
  }
  HeroPtr hero = co_await PlayerManager->CreateHeroAsync(_sceneParam->DataHero, main);
  HeroPtr partner;
  if (_sceneParam->DataHeroSub)
    partner = co_await PlayerManager->CreateHeroAsync(_sceneParam->DataHeroSub,
                                                      BattleUtil::GetNearestPosition(sub));
  OnCreateHeros.Publish();
  if (IsTutorial()) {
    UI->SetTutorialUI();
    UI->OnSkipTutorial.Subscribe([this](Unit) { SkipTutorialAsync().Forget(); }).AddTo(*UI);
  }
  // Reported in the first room of a map only, or each room would tell the same skills again.
  if (DataMap->OpenRoomCount() == 0)
    for (auto& each : PlayerManager->Heroes()) BattleReports::TellStatusSkills(*each->DataHero);
  if (auto fight = BattleRoom()) fight->AdjustEnemyDropCount(GetModifiedStageSoul());

  // A missing partner gives an empty name instead of a null access.
  auto nameOf = [](HeroPtr speaker) { return speaker ? std::string(speaker->DataHero->Master->Name) : ""; };
  // The names are looked up at each call, so after a tag the voice is that of the hero now in
  // control. The manager is a singleton that outlives the battle, so the lambdas hold
  // PlayerManager and not this.
  CharacterVoiceManager::Instance().InitializeForBattle(
      {.ControlHero = [players = PlayerManager, nameOf] { return nameOf(players->ControlHero()); },
       .SubHero = [players = PlayerManager, nameOf] { return nameOf(players->SubHero()); },
       .DeltaTime = [] { return BattleTime::GetDeltaTime(E_Team::Player); }},
      _sceneParam->CharacterVoiceIgnoreData, room->IsStartRoom);

  // Each is given the other; a hero alone is given null.
  hero->SetAi(partner.Get());
  if (partner) partner->SetAi(hero.Get());
  LookIntoRoom();
  // Holds health before the first skill is applied to either hero; InitializeAsync settles it at
  // the end.
  for (auto& each : PlayerManager->Heroes()) each->StatusHero->HoldHp();
  for (auto& each : PlayerManager->Heroes())
    each->HeroSkillManager->Initialize(_sceneParam->SelectedHeroSkills);
  // After his skills: some effects enhance one, and no skill may go by a speed that he has for a moment.
  hero->TimeEffect()->ApplyTransferData(_sceneParam->TimeEffectTransferData, false);
  if (DataMap->IsFogEnable()) AttachFogToPlayers();
  // Pets stand beside their hero, so he has to be in place first.
  co_await CreatePetsOf(hero);
  if (partner) co_await CreatePetsOf(partner);
  PetManager->RefreshPetBonus(*hero);
  if (!partner) co_return;
  // Comes last, when the handlers by which his pets are hidden are in place.
  partner->ControlOff();
  partner->SetInvisible();
}

// Whoever enters from the left looks right, and the other way round. For other sides and in end
// rooms the heroes keep the direction they have.
void BattleManager::LookIntoRoom() {
  auto side = _sceneParam->RoomStartPosition;
  if (CurrentRoom()->IsEndRoom || (side != E_RoomStartPosition::Left && side != E_RoomStartPosition::Right))
    return;
  glm::vec3 direction(side == E_RoomStartPosition::Left ? 1 : -1, 0, 0);
  for (auto& hero : PlayerManager->Heroes()) hero->LookAtDirect(hero->Position() + direction);
}

Task<> BattleManager::CreatePetsOf(HeroPtr hero) {
  auto& pets = hero->DataHero->Pets;
  for (size_t i = 0; i < pets.size(); ++i) {
    // The first pet stands 1 to the side, the second 2, and so on, so they don't overlap.
    glm::vec3 beside(static_cast<float>(i) + 1, 0, 0);
    auto pet = co_await PetManager->CreatePetAsync(pets[i], hero->Position() + beside);
    // One pet that can't be made ends the row; those after it aren't created either.
    if (!pet) co_return;
    hero->OnControlOn
        .Subscribe([hero, pet, beside](Unit) {
          // The subscription lasts as long as the UI, and the pet may be gone by then.
          if (!pet) return;
          pet->Show();
          // The hero may stand somewhere else by now, perhaps close to a wall, so the place is
          // searched anew from where he is.
          auto place = BattleUtil::GetNearestPositionWithCheckSphere(hero->Position() + beside, 0.1f);
          Tween::Move(pet->Host(), place, 0.2f).Forget();
        })
        .AddTo(*UI);
    hero->OnControlOff
        .Subscribe([pet](Unit) {
          if (pet) pet->Hide();
        })
        .AddTo(*UI);
  }
}

// The partner gets a light as well, so that it is there when he steps in.
void BattleManager::AttachFogToPlayers() {
  if (!LightFogPool) return;
  for (auto& hero : PlayerManager->Heroes()) {
    auto& light = LightFogPool->Rent();
    light.SetParent(hero->CharacterRoot.Get(), false);
    // A rented object may still carry the placement of its last use, so position, angles and scale
    // are all set. The scale is the radius of the map's fog.
    light.SetLocalPosition({0, 0, 0});
    light.SetLocalAngles({0, 0, 0});
    light.SetLocalScale(DataMap->FogRadius());
    light.SetActive(true);
  }
}

void BattleManager::RestoreTagCooltime() {
  auto& status = *PlayerManager->TagPartner()->StatusHero;
  // A new map starts the cooldown over. Within a map the rest from the last room goes on, and a
  // rest of 0 needs no setting.
  if (CurrentRoom()->IsStartRoom)
    status.TagCooltimeInitialize();
  else if (_sceneParam->SubTagCooltime > 0)
    status.SetTagCooltime(_sceneParam->SubTagCooltime);
}

void BattleManager::SetUpTags() {
  if (auto tags = UI->TagButtonView()) {
    // A lock that is already in force sends no event to the subscription below, so it is asked for
    // once.
    if (PlayerManager->IsTagLocked()) tags->Lock();
    tags->InitializeAsync(ControlHero(), SubHero()).Forget();
    tags->OnClick.Subscribe([this](const HeroPtr& hero) { OnTagButton(hero); }).AddTo(*UI);
    PlayerManager->OnTagSkillLock
        .Subscribe([tags](bool isLocked) { isLocked ? tags->Lock() : tags->Unlock(); })
        .AddTo(*UI);
  }
  // Subscribed outside the block above, since double taps and deaths count even without tag
  // buttons.
  Controller->OnDoubleTouch.Subscribe([this](Unit) { OnDoubleTap(); }).AddTo(*UI);
  PlayerManager->OnGameOverTiming.Subscribe([this](auto& character) { OnHeroDeath(character).Forget(); })
      .AddTo(*UI);
}

// ── View and sound ──

Task<> BattleManager::SetUpCamera() {
  Camera->Follow(ControlHero()->Host(), true);
  // The last value that applies wins: the default, then the fight, the tutorial and the invasion,
  // and above them Test_CameraSize if it isn't 0. With 0 in the end the camera's size isn't
  // touched.
  CameraSize = _sceneParam->DefaultCameraSize;
  if (auto fight = BattleRoom()) CameraSize = fight->CameraSize;
  if (auto* tutorial = dynamic_cast<DataStageRoomTutorial*>(CurrentRoom().get()))
    CameraSize = tutorial->DataBattle->CameraSize;
  if (auto* invasion = dynamic_cast<DataStageRoomInvasion*>(CurrentRoom().get()))
    CameraSize = invasion->CameraSize;
  if (Test_CameraSize != 0) CameraSize = Test_CameraSize;
  if (CameraSize == 0) co_return;
  Camera->SetMainOrthoSize(CameraSize, 0);
  // Say the last room had 8 and this one has 10. The main size is 10 already, but the focus holds
  // 8 until StartAsync lets go of it. A previous size of 0 falls back to the default.
  float previous = _sceneParam->PreviousCameraSize;
  if (CurrentRoom()->IsStartRoom || CameraSize == previous) co_return;
  // The room opens at the zoom of the last one.
  Camera->FocusOnWithOrthoSize(previous > 0 ? previous : _sceneParam->DefaultCameraSize);
  Camera->ForceSetFocusPosition(ControlHero()->Position());
  co_await NextFrame();
}

// An end room plays the boss's music even if the world has a group of its own. A world without one
// gets the common combat track.
void BattleManager::PlayMusic() {
  auto group = std::string(DataWorld->Master->BgmGroupKey);
  if (CurrentRoom()->IsEndRoom)
    SoundManager::Instance().ProcessBgmGroupKey("BGM_Boss", false);
  else if (group.empty())
    SoundExtension::Play(E_Bgm::Bgm_Combat_1);
  else
    SoundManager::Instance().ProcessBgmGroupKey(group, false);
}

// ── What the room waits for ──

void BattleManager::ArmRoom() {
  auto room = CurrentRoom();
  // Rooms without a fight stay clear from the start; only a battle room may reset this below.
  IsRoomClear = true;
  if (auto fight = BattleRoom()) fight->SetSoulPenaltyRate(Stage->PenaltyManager->SoulRate());
  if (IsDeathCallOpen(*DataWorld) && room->RoomType != E_RoomType::Tutorial) Ui::Show(UI->DeathCallIcon());
  // Leaving by the back key is barred as long as the lesson's room is open.
  if (room->RoomType == E_RoomType::Tutorial && _presenter) _presenter->SetBackKeyLock(true);
  if (!room->IsBattleRoom()) {
    // A map may end with whoever waits there. What is over before the start ends it by then.
    if (room->IsEndRoom)
      Stage->OnStageComplete()
          .First()
          .Subscribe([this](auto) {
            if (IsGameStarted) MapClearProcessAsync().Forget();
          })
          .AddTo(*UI);
    return;
  }
  // A battle room that was opened before needs no second fight. It returns with its gate untouched
  // and nothing waiting for a clear.
  IsRoomClear = room->IsOpened;
  if (IsRoomClear) return;
  Stage->BackgroundManager->SetCustomGateOpen("BattleManager", false);
  // The enemies are given their target before the start; it is the main hero, as the partner is
  // still hidden.
  for (auto& enemy : EnemyManager->FieldEnemies()) enemy->SetAiTarget(ControlHero().Get());
  if (room->RoomType == E_RoomType::Invasion)
    ArmInvasion();
  else
    ArmFight();
}

// What a normal fight listens to. Items are gathered in _pickItems, and soul makes just a sound
// here, since its worth is credited at the clear by CreditSoul.
void BattleManager::ArmFight() {
  UI->InitializeLevelUpView(*this);
  FieldDrop->OnGetItem
      .Subscribe([this](const DropInfo& item) {
        SoundExtension::Play(E_Se::Get_Equipment);
        _pickItems.push_back(item);
      })
      .AddTo(*UI);
  FieldDrop->OnGetSoul.Subscribe([](auto&) { SoundExtension::Play(E_Se::SE_Get_Soul); }).AddTo(*UI);
  int dropCount = 0;
  for (auto& wave : BattleRoom()->Waves) dropCount += wave->GetSoulDropCount();
  // The remainder goes into the log alone: a soul of 100 over 7 drops leaves 2. Without drops the
  // whole soul is the remainder, which also avoids dividing by 0.
  int stageSoul = GetModifiedStageSoul();
  LogTrace("DropCount : {} StageSoul: {}", dropCount, stageSoul);
  // Where soul counts towards levels the handler does nothing. Elsewhere the room's soul is put
  // into BaseSoul.
  FieldDrop->OnDropGetComplete
      .Subscribe([this, room = BattleRoom(),
                  rest = dropCount > 0 ? stageSoul % dropCount : stageSoul](auto&) mutable {
        // The last soul may be picked up in the door, when the run has moved on.
        if (BattleRoom() != room || IsSoulAvailable()) return;
        LogTrace("SoulCount : 0 RemainSoul: {}", std::exchange(rest, 0));
        BaseSoul += room->Soul();
      })
      .AddTo(*UI);
  WatchRoom(BattleRoom()->ClearConditionType);
}

// An invasion credits soul at each pickup and not at the clear, so levels can be gained while it
// is fought.
void BattleManager::ArmInvasion() {
  UI->InitializeInvasionLevelUpView(*this);
  UI->ShowInvasionLevelUpViewAsync().Forget();
  auto room = std::dynamic_pointer_cast<DataStageRoomInvasion>(CurrentRoom());
  FieldDrop->OnGetSoul
      .Subscribe([this, room](const Ptr<GoDropItem>& drop) {
        SoundExtension::Play(E_Se::SE_Get_Soul);
        if (room->IsComplete) return;  // there is no step any more, and no level to gain
        // A drop with a value of its own pays that; a value of 0 stands for none and pays the unit
        // of the current step.
        int soul = drop->CustomValue() != 0 ? drop->CustomValue() : room->CurrentStep()->SoulPerUnit;
        // Added before the view is updated, because both its numbers are worked out from the new
        // total.
        AddSoul(soul);
        UI->ShowInvasionExpProgress(GetCurrentExpRate(_soul), GetLevelUpCount(_soul, soul));
      })
      .AddTo(*UI);
  WatchRoom(E_BattleClearConditionType::Default);
}

// Common to fights and invasions: healing, the clear, and the timer that begins with the game.
void BattleManager::WatchRoom(E_BattleClearConditionType condition) {
  FieldDrop->OnGetHeal
      .Subscribe([this](auto&) {
        SoundExtension::Play(E_Se::Get_Healing);
        // A setting of 100 gives a rate of 0.1. Both heroes are healed, whoever picks it up.
        float rate = static_cast<float>(GlobalConfigMaster::GetInt(E_GlobalConfig::HealKit, 100)) * 0.001f;
        for (auto& hero : PlayerManager->Heroes()) hero->HealByRate(rate, true);
      })
      .AddTo(*UI);
  // First lets one completion through, so the clear can't run twice.
  Stage->OnStageComplete().First().Subscribe([this](auto) { CompleteRoomAsync().Forget(); }).AddTo(*UI);
  OnGameStart.AsStream()
      .First()
      .Subscribe([this, condition](Unit) {
        // The room may have been cleared between setup and start; then there is nothing left to
        // time.
        if (IsRoomClear) return;
        auto& master = *CurrentRoom()->Master;
        // Also true without a time limit: a TargetCount of 3 with a Timeout of 0 needs the timer
        // to keep the title current.
        bool isTimed = master.Timeout >= 1 || master.TargetCount >= 1 ||
                       condition != E_BattleClearConditionType::Default || IsInvasion();
        // Durirude counts the time in each fight, but with isTimed false neither the title nor a
        // limit is looked at.
        if (isTimed || IsWorld(E_WorldType::Durirude)) StartRoomTimer(isTimed);
        OnBattleStart.Publish();
      })
      .AddTo(*UI);
}

// Penalties and bonuses belong to the run and may end while a room is played; their effects on
// this stage are then taken back.
void BattleManager::WatchRunEffects() {
  DataWorld->OnReleasePenalty()
      .Subscribe([this](const DataWorld::Penalties& penalties) {
        for (auto& penalty : penalties) Stage->PenaltyManager->Release(penalty);
        // Tested after the release, since another death call may still be open and keeps the icon.
        if (!IsDeathCallOpen(*DataWorld)) Ui::Hide(UI->DeathCallIcon());
      })
      .AddTo(*UI);
  DataWorld->OnReleaseBonus
      .Subscribe([this](DataWorld::Bonuses bonuses) {  // a copy, since the run's own list shrinks
        for (auto& bonus : bonuses) Stage->BonusManager->Release(bonus);
      })
      .AddTo(*UI);
  Stage->OnEnterExit.Subscribe([this](E_Direction4 exit) { OnEnterExit(exit); }).AddTo(*UI);
}

}  // namespace Korvane
