#pragma once

#include "battle/driver/battle_event_collector.h"
#include "battle/driver/battle_log_manager.h"
#include "data/packets/battle_packets.h"
#include "data/run/run_raw_data.h"
#include "data/skills/data_hero_skill.h"
#include "framework/data/save/save_data.h"

namespace Korvane {

struct HeroStatusRawData {
  FIELDS((int64_t, Uid), (int, RemainHp))
};

// A run of the main mode, as it stood at its last step. It goes when the run has a result.
struct BattleBreakSaveData : SaveData<BattleBreakSaveData> {
  static constexpr std::string_view SaveName = "Korvane.Battle.BattleBreakSaveData";
  FIELDS((DataWorldRawData, WorldData), (std::vector<DataHeroSkillRawData>, SelectSkills),
         (HeroStatusRawData, HeroMain), (HeroStatusRawData, HeroSub), (std::vector<DropInfo>, PickUpItems),
         (int, Soul), (int, BaseSoul), (int, MaxSoul), (int, Point),
         (BattleEventCollectorRawData, BattleEventData), (int, StartPosition), (int, ContinueCount),
         (int, RelicShopRefreshCount), (std::vector<std::string>, RelicShopSkillIds), (int, RelicShopCount),
         (Korvane::BattleLogData, BattleLogData),

         (int64_t, Account),                      // whose run it is
         (bool, IsPractice), (int, ReviveCount),  // charges that relics have left
         (int, AutoTagCount), (float, SubTagCooltime), (std::vector<RoomLayoutPacket>, RoomLayouts),
         (RelicPick, Pick),  // to which the server has not answered yet
         (bool, IsClearUncounted), (int, RoomDamageCount), (bool, IsRoomEntered))
};

// Writes, reads and deletes that record. Runs of other modes leave none.
struct BattleBreakUseCase {
  // As a run begins.
  static void Create(const SceneParam& run);
  static void Save(BattleBreakSaveData& record, const SceneParam& run, bool isNew);
  static void SaveForClear(BattleBreakSaveData& record, const BattleManager& manager);
  // A fight that isn't won yet may begin anew, and counts for nothing: only what has befallen the heroes stays.
  static void SaveForFight(BattleBreakSaveData& record, const BattleManager& manager);
  static void SaveForRelic(BattleBreakSaveData& record, const BattleManager& manager);
  static void SavePick(BattleBreakSaveData& record, const BattleManager& manager, const RelicPick& pick);
  static void SaveCharacter(BattleBreakSaveData& record, const BattleManager& manager);
  // Puts back the record as it was once stored. An empty text changes nothing.
  static void SaveForRevive(std::string storedText) {
    BattleBreakSaveData::SaveFromBackUp(std::move(storedText));
  }
  static bool IsExistSaveData() { return BattleBreakSaveData::IsExist(); }
  // It waits until its player signs in again, or another run takes its place.
  static bool IsOfAnotherAccount();
  static BattleBreakSaveData Load() { return BattleBreakSaveData::Load(); }
  // Leaves another account's alone.
  static void Delete() {
    if (!IsOfAnotherAccount()) BattleBreakSaveData::Delete();
  }
  // The run that was broken off; null where there is none that can be had, or only another account's.
  static Task<std::shared_ptr<SceneParam>> LoadSceneParamAsync();
};

// Keeps the record up to date while a room is played.
class BattleBreakEventHandler final : public Component {
  COMPONENT(BattleBreakEventHandler, Component)
 public:
  void Initialize(BattleBreakSaveData saveData, BattleManager& manager);

 private:
  void NoteEntry(const BattleManager& room);
  void Note(const BattleManager& room);
  Task<> NoteSoon(LifePtr<BattleManager> room);

  BattleBreakSaveData _cache;
  LifetimeSource _run;  // whose record is deleted at its end
};

}  // namespace Korvane
