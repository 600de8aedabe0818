/*
 * Keeps the lifetime of a room's battle, answers questions about its state and accounts for points
 * and soul. A room is left in one of two ways: ClearResources frees all that fought here, while
 * CleanUpForSceneMove lets the party go on to the next room. Both set _hasLeft, which Clear reads
 * so as not to free what now belongs elsewhere, and both stop the counting before bodies vanish.
 * Changes of points and soul are stored first and published afterwards.
 */
#include "battle/room/battle_manager.h"

#include "api/battle/battle_report.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/battle_log_manager.h"
#include "battle/driver/scene_param.h"
#include "battle/hud/battle_ui.h"
#include "battle/input/hero_controller.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/popups/room_popups.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/pools/simple_pool.h"
#include "common/presenter/scene_presenter_base.h"
#include "core/app.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_world.h"
#include "engine/templates/object_pool.h"
#include "framework/data/network/base_request.h"
#include "framework/data/util/mathf_ext.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/waiting_popup.h"
#include "userdata/seasons/user_durirude_model.h"
#include "userdata/seasons/user_season_model.h"

namespace Korvane {

// Defined here because the header only declares the element types of its vectors, and creating or
// destroying those needs the full types.
BattleManager::BattleManager() = default;
BattleManager::~BattleManager() {
  // The next room may already have taken this place, and must keep it.
  if (_instance == this) _instance = nullptr;
  _life.End();
}

// Ends the life of the room before, and with it what waits on that life. The comparison keeps a
// room that enters twice from ending its own.
void BattleManager::Enter() {
  if (_instance && _instance != this) _instance->_life.End();
  _instance = this;
}

// Works at any stage of setup, so services are checked before use. The life ends last, after
// everything has been emptied.
void BattleManager::Clear() {
  if (!_hasLeft) ClearResources();  // an error has led to another scene
  SoundManager::Instance().StopSe();
  // Removes only a cover that is hidden. One on screen stays, as the room being loaded takes it
  // away.
  if (_loadingRoom && !_loadingRoom->Host().ActiveSelf()) App::Popup->RemovePopup(*_loadingRoom);
  if (LightFogPool) LightFogPool->Clear();  // those that hung on a body stay where all bodies are kept
  if (PrefabCache) PrefabCache->ClearAll();
  if (Stage && Stage->BackgroundManager) Stage->BackgroundManager->ClearAll();
  if (_instance == this) _instance = nullptr;
  _life.End();
}

// ClearResources sets _hasLeft, so the later Clear doesn't free everything a second time.
void BattleManager::Abandon() {
  _gaveUp = true;
  ClearResources();
  _life.End();  // the next scene may take long to come
}

// Either may still be null if setup has failed early. What has been logged so far stays readable,
// as only the subscriptions go.
void BattleManager::StopCounting() {
  if (EventCollector) EventCollector->Stop();
  if (BattleLog) BattleLog->Stop();
}

void BattleManager::ClearResources() {
  // Set before anything is freed, so that a wait in WaitInBattle that ends from here on is
  // cancelled instead of going on without its heroes.
  _hasLeft = true;
  _timeoutDispose.Clear();
  StopCounting();
  if (Controller) Controller->Stop();
  BattleAssetManager::Instance().Clear();
  if (PlayerManager) PlayerManager->ClearAll();
  if (EnemyManager) EnemyManager->ClearAll();
  if (PetManager) PetManager->ClearAll();
  CharacterVoiceManager::Instance().CleanUp();
  if (FieldDrop) FieldDrop->CleanUp();
  if (_loadingRoom) App::Popup->RemovePopup(*_loadingRoom);
}

void BattleManager::CleanUpForSceneMove() {
  _hasLeft = true;  // its bodies go on, and must not be cleared away with this room
  StopCounting();
  // Collected before the enemies are sent away, while the list still tells which prefabs are in
  // use.
  std::vector<std::string> current;
  for (auto& enemy : EnemyManager->SpawnedEnemies())
    if (enemy && enemy->DataEnemy()) current.push_back(enemy->DataEnemy()->GetPrefabPath());
  // unique drops only neighbours that are equal, so the names are sorted first: A, B, A becomes A,
  // A, B and then A, B.
  std::ranges::sort(current);
  current.erase(std::ranges::unique(current).begin(), current.end());
  EnemyManager->ForceDisappearAll();
  // Nothing that hangs on them goes along.
  EffectPool->ReturnAll();
  // Lights still in use hang on bodies that go along to the next room, so they are destroyed here
  // instead of being returned.
  if (LightFogPool)
    for (auto& light : LightFogPool->InUse()) light->Destroy();
  PlayerManager->CleanUpForSceneMove();
  Stage->BackgroundManager->CleanUpForSceneMove();
  auto& assets = BattleAssetManager::Instance();
  assets.ReturnFieldDrops();
  assets.ClearUnusedCharacters(current, Stage->GetRemainingUniqueEnemyNames());
}

void BattleManager::CloseSceneBackKey() {
  if (UI && !IsTutorial()) UI->OnPause.Publish();
}

ITutorialManager* BattleManager::Tutorial() const {
  return IsTutorial() && _presenter ? _presenter->TutorialManager() : nullptr;
}

void BattleManager::ForceRemoveTutorialComponents() {
  if (auto* tutorial = Tutorial()) tutorial->CleanUp();
}

// ── What the room is ──

const BattleManager::Room& BattleManager::CurrentRoom() const { return DataMap->CurrentRoom; }

// Null without a map and in any room that isn't a battle room, so callers check the result before
// they ask for soul or a clear condition.
Shared<DataStageRoomBattle> BattleManager::BattleRoom() const {
  return DataMap ? std::dynamic_pointer_cast<DataStageRoomBattle>(DataMap->CurrentRoom) : nullptr;
}

auto BattleManager::ControlHero() const -> HeroPtr { return PlayerManager->ControlHero(); }
auto BattleManager::SubHero() const -> HeroPtr { return PlayerManager->SubHero(); }

Shared<DataCharacterHero> BattleManager::HeroMainData() const { return _sceneParam->DataHero; }

// Without a controller only blocked input and the waiting popup count.
bool BattleManager::IsSteered() const {
  return (!Controller || Controller->IsOn()) && !InputBlockController::IsBlocking() && !WaitingPopup();
}

// Adds the time in which a reply from the server is still awaited.
bool BattleManager::IsInterrupted() const { return !IsSteered() || BaseRequest::IsAwaitingReply(); }

// Before the stage exists the room counts as unfinished.
bool BattleManager::IsBattleMode() const { return !Stage || !Stage->IsBattleComplete(); }
// False for every type while no world is set, which lets the questions built on it be asked early.
bool BattleManager::IsWorld(E_WorldType type) const { return DataWorld && DataWorld->WorldType == type; }
bool BattleManager::IsTutorial() const { return IsWorld(E_WorldType::Tutorial); }
bool BattleManager::IsChargeLesson() const {
  return IsTutorial() && DataMap && DataMap->CurrentRoom->StagePrefab() == "Stage_Tutorial_003";
}
bool BattleManager::IsInvasion() const { return IsWorld(E_WorldType::Invasion); }
bool BattleManager::IsBattleExperience() const { return IsWorld(E_WorldType::BattleExperience); }

bool BattleManager::IsSoulAvailable() const {
  return (IsWorld(E_WorldType::Gloomrift) || IsTutorial()) && CurrentRoom()->Master->SoulMax > 0;
}
bool BattleManager::IsWorldClearMissionAvailable() const { return DataWorld->Master->ClearMissionGroup > 0; }
bool BattleManager::IsClearConditionAvailable() const {
  auto room = BattleRoom();
  return room && room->ClearConditionType != E_BattleClearConditionType::Default;
}

bool BattleManager::IsRunWon() const {
  auto& room = *CurrentRoom();  // there may be nobody to fight, but somebody to visit
  // After a map is cleared the world moves on while DataMap stays. In a world of three maps,
  // clearing the second makes the third current, so IsLastMap is already true beside the portal;
  // this comparison keeps that from counting as a win.
  bool isBesidePortal = DataMap != DataWorld->CurrentMap;  // which already is the one behind it
  return IsRoomClear && room.IsComplete && room.IsEndRoom && DataWorld->IsLastMap() && !isBesidePortal;
}

// none_of is true for an empty field, so the count is checked too: a room whose enemies haven't
// come yet isn't beaten.
bool BattleManager::AreEnemiesBeaten() const {
  // An enemy that hands its damage over is judged by the linked HP, and no longer stands once that
  // rate is 0, even if it isn't dying itself.
  auto stands = [this](const Ptr<GoCharacterEnemy>& enemy) {
    return enemy && !enemy->IsInDieProcess() &&
           !(enemy->Status()->HandsDamageOver() && HpLinkManager->HpRateOf(*enemy) <= 0);
  };
  return EnemyManager && EnemyManager->FieldEnemyCount() > 0 &&
         std::ranges::none_of(EnemyManager->FieldEnemies(), stands);
}

// A move to the next room sets _hasLeft without ending the life here, so the delay alone wouldn't
// stop the caller. The exception skips the rest of its steps.
Task<> BattleManager::WaitInBattle(float seconds) {
  co_await Life().Delay(seconds);
  if (_hasLeft) throw Cancelled();
}

// A snapshot of this room, which must be taken before the map's current room changes and before
// the heroes are cleared away. The hero in control is required, the partner isn't.
Api::Battle::BattleReport BattleManager::GetReport() const {
  auto describe = [](const GoCharacterHero& hero) {
    auto hp = hero.Status()->GetHpInfo();
    return BattleRevenantPacket{.RevenantIdx = hero.DataHero->Uid,
                                .RevenantId = hero.DataHero->Master->id,
                                .HP = hp.Hp,
                                .MaxHP = hp.MaxHp};
  };
  Api::Battle::BattleReport report{.Main = describe(*ControlHero()),
                                   .WorldId = DataWorld->WorldId,
                                   .Room = CurrentRoom(),
                                   .BattleTime = EventCollector->BattleClearTime(),
                                   .DamageCount = PlayerManager->DamageCount,
                                   .EnemyKillCount = EventCollector->CurrentRoomEnemyKillCount,
                                   .BossKillCount = EventCollector->CurrentRoomBossKillCount,
                                   .Point = _point,
                                   .ResultSoul = _resultSoul};
  if (SubHero()) report.Sub = describe(*SubHero());
  if (IsWorldClearMissionAvailable()) report.ClearMission = _sceneParam->DataWorldClearMission;
  return report;
}

// ── Points ──

void BattleManager::SetPoint(int point) {
  // Stored first, so that a listener who asks for Point() gets the new total.
  _point = point;
  OnUpdatePoint.Publish(point);
}

// The total stops at 0, but the full price is published: spending 50 with 30 left gives a total of
// 0 and an OnRelicBuyPoint of 50.
void BattleManager::DecrementPoint(int points) {
  SetPoint(std::max(0, _point - points));
  OnRelicBuyPoint.Publish(points);
}

void BattleManager::ProcessBonusBattlePoint() {
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  // Without a season the model of number 1 is asked for; if there is none, the points stay as they
  // are.
  auto tower = UserDurirudeUseCase().GetModel(season ? season->Num : 1);
  if (!tower) return;
  int percent = tower->GetBonusPointPercent(DataWorld->WorldId, ControlHero()->DataHero.get(),
                                            SubHero() ? SubHero()->DataHero.get() : nullptr);
  // Multiplied in 64 bits, since 50 percent of 50,000,000 passes through 2,500,000,000, more than
  // an int holds. The fraction is cut off: 15 percent of 110 adds 16.
  SetPoint(_point + static_cast<int>(int64_t{percent} * _point / 100));
}

std::vector<SelectSkillBoardPacket> BattleManager::GetSkillBoards(BattleSkillGetCauseType causeType) const {
  // Filters a copy, so the boards for other causes stay on offer.
  auto boards = SelectableSkillBoards;
  std::erase_if(boards, [&](auto& board) { return board.CauseType != causeType; });
  if (boards.empty()) LogTrace("No relic skill pool available in packet response.");
  return boards;
}

bool BattleManager::IsDeathCallOffered() const {
  return std::ranges::any_of(SelectableSkillBoards, [](auto& board) {
    return board.CauseType == BattleSkillGetCauseType::DeathCall;
  });
}

// ── Soul ──

void BattleManager::AddSoul(int soul) {
  // Levels follow from the total, so the gain is the difference around the addition. Rising from
  // level 2 to 4 publishes a single OnLevelUp with 2, after the listeners of the soul have the new
  // total.
  int before = GetCurrentLevel();
  _soul += soul;
  int gained = GetCurrentLevel() - before;
  OnGetSoul.Publish(soul);
  OnUpdateSoul.Publish(_soul);
  if (gained > 0) OnLevelUp.Publish(gained);
}

// Adds up the bonuses of the skills first and rounds once. Param1 is in thousandths: a single
// skill with 250 turns a room's 100 soul into 125. Only the skills of the hero in control count,
// not the partner's.
int BattleManager::GetModifiedStageSoul() const {
  auto room = BattleRoom();
  if (!room) return 0;
  float bonus = 0;
  if (auto hero = ControlHero())
    for (auto& skill : hero->HeroSkillManager->Skills())
      if (skill->SkillType == E_HeroSkillType::ExtraSoul)
        bonus += static_cast<float>(skill->Master->Param1) * 0.001f;
  return room->Soul() + MathfExt::RoundUpToInt(bonus * static_cast<float>(room->Soul()));
}

float BattleManager::ResultSoulRate() const {
  auto room = BattleRoom();
  // A room without soul gives 0 instead of a division by zero. With 60 of 80 soul the rate is
  // 0.75, which needs the casts, as whole numbers would give 0.
  return room && room->Soul() != 0 ? static_cast<float>(_resultSoul) / static_cast<float>(room->Soul()) : 0;
}

}  // namespace Korvane
