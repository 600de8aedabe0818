/*
 * Keeps a record of a run so that it can be taken up after it was broken off. The event handler
 * holds the record in `_cache` and answers each battle event with the save that fits it; the use
 * case fills the record from the SceneParam or from the running room, and writes it. A save
 * changes only its own fields, and the others keep what earlier saves put there, so the order of
 * saves matters. LoadSceneParamAsync goes the other way and builds a SceneParam from the record.
 */
#include "battle/driver/battle_break.h"

#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "framework/data/network/base_request.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(BattleBreakEventHandler);

namespace {

// Each save asks this first; runs in other types of world leave the record unwritten.
bool IsKept(const SceneParam& run) { return run.DataWorld->WorldType == E_WorldType::Gloomrift; }

std::vector<DataHeroSkillRawData> RawOf(const std::vector<Shared<DataHeroSkill>>& skills) {
  std::vector<DataHeroSkillRawData> raw;
  for (auto& skill : skills) raw.push_back(skill->GetRawData());
  return raw;
}

HeroStatusRawData StatusOf(const GoCharacterHero& hero) {
  return {.Uid = hero.DataHero->Uid, .RemainHp = hero.CurrentHp()};
}

// Takes the hit points from the heroes in the room, not from their data. Without a second hero,
// HeroSub stays as it was.
void NoteHeroes(BattleBreakSaveData& record, const PlayerManager& players) {
  record.HeroMain = StatusOf(*players.ControlHero());
  if (auto* sub = players.SubHero()) record.HeroSub = StatusOf(*sub);
}

// Stands apart from NoteRun because SaveForFight needs the charges without the rest.
void NoteCharges(BattleBreakSaveData& record, const SceneParam& run) {
  record.ReviveCount = run.DataHero->ReviveCount;
  record.AutoTagCount = run.DataHero->AutoTagCount;
}

// With all that this brings.
bool IsWon(const BattleManager& room) { return room.IsRoomClear && !room.SceneParam()->IsClearUnpaid; }

// What it takes to find the place again.
void NoteRun(BattleBreakSaveData& record, const SceneParam& run) {
  // Loading compares this with the account of that moment and refuses the record if they differ.
  record.Account = BaseRequest::GetCommonRequest().Uuid;
  record.WorldData = run.DataWorld->GetRawData();
  record.IsPractice = run.IsPractice;
  record.RoomLayouts = run.RoomLayoutPackets;
  NoteCharges(record, run);
  // Any earlier pick is void from here on. Whoever wants to keep one must set it after this call,
  // as SavePick does.
  record.Pick = {};
  record.IsClearUncounted = run.IsClearUncounted;
}

// How far the run has come before this room. No relics are on offer.
void NoteProgress(BattleBreakSaveData& record, const SceneParam& run) {
  record.BattleEventData = run.BattleEventCollector->GetRawData();
  record.BattleLogData = run.BattleLog->LogData;
  record.StartPosition = static_cast<int>(run.RoomStartPosition);
  record.PickUpItems = run.PickItems;
  record.ContinueCount = run.ContinueCount;
  record.MaxSoul = run.DataWorld->GetMaxSoul();
  record.RelicShopSkillIds.clear();
}

// Gives null if the user has no such hero. For the main hero that ends the loading; for the second
// one it means a party of one.
Shared<DataCharacterHero> HeroOf(const BattleBreakSaveData& record, const HeroStatusRawData& status) {
  auto model = UserCharacterUseCase().GetModel(status.Uid);
  if (!model) return nullptr;
  auto hero = model->DataCharacter;
  // Whoever is unhurt has also what relics and the partner add.
  if (status.RemainHp != hero->Hp()) hero->SetRemainHpForNextStage(status.RemainHp);
  hero->ReviveCount = record.ReviveCount;
  hero->AutoTagCount = record.AutoTagCount;
  return hero;
}

// An update may have taken penalties and bonuses out of the game.
template <class Master, class Raw>
void DropWithdrawn(std::vector<Raw>& effects) {
  std::erase_if(effects, [](auto& effect) { return !Master::GetOrDefault(effect.MasterId); });
}

}  // namespace

// Starts from an empty record, so nothing of an earlier run gets into this one.
void BattleBreakUseCase::Create(const SceneParam& run) {
  BattleBreakSaveData record;
  Save(record, run, true);
}

void BattleBreakUseCase::Save(BattleBreakSaveData& record, const SceneParam& run, bool isNew) {
  if (!IsKept(run)) return;
  // A new run begins with full hit points, a later room with what remains: a hero with 120 of 200
  // is written as 200 for a new run and as 120 otherwise.
  auto status = [&](const DataCharacterHero& hero) {
    return HeroStatusRawData{.Uid = hero.Uid, .RemainHp = isNew ? hero.Hp() : hero.RemainHp};
  };
  NoteRun(record, run);
  NoteProgress(record, run);
  record.HeroMain = status(*run.DataHero);
  if (run.DataHeroSub) record.HeroSub = status(*run.DataHeroSub);
  record.SelectSkills = RawOf(run.SelectedHeroSkills);
  record.Soul = run.Soul;
  record.BaseSoul = run.BaseSoul;
  record.Point = run.Point;
  record.RelicShopRefreshCount = run.RelicShopRefreshCount;
  record.RelicShopCount = run.RelicShopCount;
  record.SubTagCooltime = run.SubTagCooltime;
  // The record now stands before the door of the next room. NoteEntry sets this once the game
  // there has started.
  record.IsRoomEntered = false;
  record.Save();
}

// Saves a won room with its gains. Relics, soul, points and shop counts come from the manager,
// because the SceneParam still has them as they were before the room.
void BattleBreakUseCase::SaveForClear(BattleBreakSaveData& record, const BattleManager& manager) {
  auto& run = *manager.SceneParam();
  if (!IsKept(run)) return;
  NoteRun(record, run);
  NoteProgress(record, run);
  record.SelectSkills = RawOf(manager.PlayerManager->SelectSkills());
  auto& picked = manager.PickItems();
  // NoteProgress has just reset the list to the run's own items, so repeated saves don't add the
  // room's items twice: 3 from the run and 2 from the room make 5 each time.
  record.PickUpItems.insert(record.PickUpItems.end(), picked.begin(), picked.end());
  record.Soul = manager.Soul();
  record.BaseSoul = manager.BaseSoul;
  record.Point = manager.Point();
  record.RelicShopRefreshCount = manager.RelicShopRefreshCount;
  record.RelicShopCount = manager.RelicShopCount();
  record.SubTagCooltime = manager.PassedTagCooltime();
  record.RoomDamageCount = manager.PlayerManager->DamageCount;
  SaveCharacter(record, manager);
}

// Saves a fight that isn't won. What it has cost goes into the record: charges, continues,
// revivals and hit points. Soul, points and picked items stay as they were noted before, so that
// no gains of an unfinished room are kept.
void BattleBreakUseCase::SaveForFight(BattleBreakSaveData& record, const BattleManager& manager) {
  auto& run = *manager.SceneParam();
  if (!IsKept(run)) return;
  NoteCharges(record, run);
  record.ContinueCount = run.ContinueCount;
  record.BattleEventData.ReviveCount = run.BattleEventCollector->ReviveCount;
  // The clear has counted down the rooms that penalties last.
  if (!manager.IsRoomClear) record.WorldData.Penalties = run.DataWorld->GetRawData().Penalties;
  // Relics are only appended: with 4 in the record and 6 held, those at index 4 and 5 are added.
  // This relies on new relics going to the end of the list; entries already noted aren't
  // refreshed.
  auto& relics = manager.PlayerManager->SelectSkills();
  for (size_t held = record.SelectSkills.size(); held < relics.size(); ++held)
    record.SelectSkills.push_back(relics[held]->GetRawData());
  SaveCharacter(record, manager);
}

// Touches only the shop's fields, so what the record says of the heroes and the room stays as last
// noted.
void BattleBreakUseCase::SaveForRelic(BattleBreakSaveData& record, const BattleManager& manager) {
  if (!IsKept(*manager.SceneParam())) return;
  record.RelicShopRefreshCount = manager.RelicShopRefreshCount;
  record.RelicShopSkillIds = manager.RelicShopSkillIds;
  record.RelicShopCount = manager.RelicShopCount();
  record.Save();
}

void BattleBreakUseCase::SavePick(BattleBreakSaveData& record, const BattleManager& manager,
                                  const RelicPick& pick) {
  if (!IsKept(*manager.SceneParam())) return;
  // This empties Pick on its way through NoteRun and already writes the record. The pick therefore
  // has to follow it, with a second write.
  SaveForClear(record, manager);
  record.Pick = pick;
  record.Save();
}

void BattleBreakUseCase::SaveCharacter(BattleBreakSaveData& record, const BattleManager& manager) {
  // Asked again here, since the pause handler calls this directly and not through another save.
  if (!IsKept(*manager.SceneParam())) return;
  NoteHeroes(record, *manager.PlayerManager);
  record.Save();
}

bool BattleBreakUseCase::IsOfAnotherAccount() {
  try {
    // The order matters: Load is tried only if there is a record, and it may throw on one that
    // can't be read.
    return IsExistSaveData() && Load().Account != BaseRequest::GetCommonRequest().Uuid;
  } catch (const std::exception&) {
    return false;  // nobody can have it
  }
}

// Gives null when there is no record, when it belongs to another account, when the main hero is
// missing or when anything throws, so a caller never gets a half-filled run.
Task<std::shared_ptr<SceneParam>> BattleBreakUseCase::LoadSceneParamAsync() {
  if (!IsExistSaveData()) co_return nullptr;
  try {
    auto record = Load();
    if (record.Account != BaseRequest::GetCommonRequest().Uuid) co_return nullptr;
    // Has to come before the world and the pick are taken over from the record, or the withdrawn
    // effects would go along.
    DropWithdrawn<StagePenaltyMaster>(record.WorldData.Penalties);
    DropWithdrawn<StageBonusMaster>(record.WorldData.Bonuses);
    DropWithdrawn<StagePenaltyMaster>(record.Pick.Penalties);
    auto run = std::make_shared<SceneParam>();
    // The world has to be entered first, for the next line loads the recorded state into its
    // DataWorld.
    co_await run->EnterWorldAsync(record.WorldData.WorldIndex);
    run->DataWorld->Load(record.WorldData);
    run->DataHero = HeroOf(record, record.HeroMain);
    if (!run->DataHero) co_return nullptr;
    run->DataHeroSub = HeroOf(record, record.HeroSub);
    run->IsPractice = record.IsPractice;
    run->RoomLayoutPackets = record.RoomLayouts;
    run->Pick = record.Pick;
    // The relics on offer are sifted like the effects above; the remaining ids keep their order.
    std::erase_if(run->Pick.SkillIds,
                  [](int id) { return !HeroSkillMaster::First<&HeroSkillMaster::id>(id); });
    run->IsTakenUp = true;
    run->RoomStartPosition = static_cast<E_RoomStartPosition>(record.StartPosition);
    run->Soul = record.Soul;
    run->BaseSoul = record.BaseSoul;
    run->Point = record.Point;
    run->BattleEventCollector = std::make_shared<BattleEventCollector>(record.BattleEventData);
    run->PickItems = record.PickUpItems;
    for (auto& skill : record.SelectSkills) {
      if (!HeroSkillMaster::Get(skill.Key)) continue;  // an update has taken this relic out of the game
      run->SelectedHeroSkills.push_back(std::make_shared<DataHeroSkill>(skill));
    }
    run->ContinueCount = record.ContinueCount;
    run->BattleLog = std::make_shared<BattleLogManager>(record.BattleLogData);
    run->RelicShopRefreshCount = record.RelicShopRefreshCount;
    run->RelicShopCount = record.RelicShopCount;
    run->RelicShopSkillIds = record.RelicShopSkillIds;
    run->SubTagCooltime = record.SubTagCooltime;
    run->IsClearUncounted = record.IsClearUncounted;
    run->RoomDamageCount = record.RoomDamageCount;
    run->IsRoomEntered = record.IsRoomEntered;
    co_return run;
  } catch (const std::exception& error) {
    LogError("The broken-off battle can't be had: {}", error.what());
    co_return nullptr;
  }
}

// Binds each subscription to the current life of `_run`. The handlers hold the room as a plain
// pointer, so that life must not outlast the manager.
void BattleBreakEventHandler::Initialize(BattleBreakSaveData saveData, BattleManager& manager) {
  _cache = std::move(saveData);
  auto* room = &manager;
  auto& players = *manager.PlayerManager;
  using Break = BattleBreakUseCase;
  auto run = _run.Current();
  auto noteSoon = [=, this](auto&) { NoteSoon(room).Forget(); };
  manager.OnGameEnd.Subscribe([this] { _run.End(); }).AddTo(run);
  manager.OnGameStart.Subscribe([=, this] { NoteEntry(*room); }).AddTo(run);
  for (auto* step : {&manager.OnBattleClear, &manager.OnNoDamageClear, &manager.OnDamageClear,
                     &manager.OnContinue, &players.OnCharges})
    step->Subscribe(noteSoon).AddTo(run);
  // Who rises in a fight is noted with what that costs, a little later.
  players.OnRevive
      .Subscribe([=, this](auto&) {
        if (!room->PauseTimer()) NoteSoon(room).Forget();
      })
      .AddTo(run);
  // Shop and pick are saved at once and not a frame later, as the event itself brings all that is
  // to be noted.
  manager.OnSaveRelicShop.Subscribe([=, this] { Break::SaveForRelic(_cache, *room); }).AddTo(run);
  manager.OnPickRelics.Subscribe([=, this](auto& pick) { Break::SavePick(_cache, *room, pick); }).AddTo(run);
  players.OnAddHeroSkill.Subscribe(noteSoon).AddTo(run);
  // What lies about still heals the heroes after the clear, and relics count it.
  manager.FieldDrop->OnGetHeal
      .Subscribe([=, this](auto&) {
        if (IsWon(*room)) NoteSoon(room).Forget();
      })
      .AddTo(run);
  // From here the record describes the room to come, with the heroes' remaining hit points instead
  // of full ones.
  manager.OnNextStage.Subscribe([this](auto& next) { Break::Save(_cache, *next, false); }).AddTo(run);
  // As things stand: either hero may have fallen, and the room may have brought relics by then.
  players.OnGameOverTiming.Subscribe([=, this](auto&) { Note(*room); }).AddTo(run);
  // The system may end a paused app without further notice, so the hit points are written now.
  // Resuming writes nothing, nor does a pause after the room was left.
  Device::Pauses()
      .Subscribe([=, this](bool isPaused) {
        if (isPaused && room->IsBattleMode() && !room->HasLeft()) Break::SaveCharacter(_cache, *room);
      })
      .AddTo(run);
}

// What the door has done to the party is written with whatever is noted next in the room.
void BattleBreakEventHandler::NoteEntry(const BattleManager& room) {
  NoteRun(_cache, *room.SceneParam());
  NoteHeroes(_cache, *room.PlayerManager);
  // Taken from the room, since NoteRun doesn't cover the soul.
  _cache.Soul = room.Soul();
  _cache.IsRoomEntered = true;
}

// Both saves have the same signature, so one call serves either. A cleared room whose clear is
// still unpaid counts as a fight here, and its gains stay out of the record.
void BattleBreakEventHandler::Note(const BattleManager& room) {
  (IsWon(room) ? &BattleBreakUseCase::SaveForClear : &BattleBreakUseCase::SaveForFight)(_cache, room);
}

// With what comes within the same frame: the penalty that a relic may cost, or what others count of a clear or a
// revival.
Task<> BattleBreakEventHandler::NoteSoon(LifePtr<BattleManager> room) {
  // Several events in one frame each wait here and then save the same final state, which costs
  // extra writes but loses nothing.
  co_await _run.Current().NextFrame();
  // The room may have been destroyed or left during that frame. The LifePtr tells the first,
  // HasLeft the second.
  if (room && !room->HasLeft()) Note(*room);
}

}  // namespace Korvane
