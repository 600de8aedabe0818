#pragma once

#include "data/packets/lobby_packets.h"
#include "data/packets/reward_packets.h"
#include "data/rewards/reward_base.h"
#include "framework/data/util/date_time.h"

namespace Korvane {

// What one screen leaves for another, and what replies tell that no repository keeps. In memory only.
struct GameDataManager {
  static GameDataManager& Instance() {
    static GameDataManager instance;
    return instance;
  }
  // At the title, and when the account is forgotten.
  void Initialize();

  // The number that a developer has stored as "ForceClearTutorialId", or 0. Tutorials below it count as
  // cleared, and the server isn't asked.
  static int DebugTutorialId();

  // The shop opens where more of it is sold.
  void SetLackForMoonstone();
  void SetLackForGold();
  void ResetDataForSceneMove() { IsReturnInventoryScene = false; }

  // Null for a book that the account doesn't have.
  AttendancePacket* FindAttendance(int id);

  // What the server has told.
  FIELDS((int, LastClearGloomriftWorldId), (std::vector<AttendancePacket>, AttendanceData),
         (std::vector<int>, TutorialIds),                 // those cleared
         (std::vector<int>, UnsentTutorialIds),           // of these, what the server hasn't heard of
         (bool, IsGuideMission), (int, MailRewardCount),  // mails with something to collect
         (int64_t, LastMailIdx), (std::shared_ptr<BingoGamePacket>, BingoGameData),
         (std::shared_ptr<MarbleGamePacket>, MarbleGameData))

  // What the account has got or been told of, and the player has still to see: in the lobby,
  std::vector<RewardPacket> AttendanceReward;
  std::optional<std::vector<Reward>> StoryReward;  // with the stories, also where it is nothing
  std::set<int> OffersToAnnounce;                  // by product
  // and in the tower, of floors cleared since his last visit and of last season.
  std::vector<Reward> TowerFloorReward, TowerPointReward, TowerRecordReward;

  // What the game is just doing.
  std::vector<std::string> UsedGreetings;  // of the lobby's hero
  int ShopSceneClickProductId = 0;
  bool IsReturnInventoryScene = false;
  int FirstClearWorldId = 0;  // by the last battle
  InventoryType GachaTabType{};
  int GachaCharacterTabIndex = 0, GachaEquipTabIndex = 0;  // the summons that were last turned to
  bool IsRegister = false;                                 // the account was made since the title
  bool IsTodayFirstLogin = false;
  bool IsShowCoupon = false;
  bool EnableTouchEffect = true;
  int SceneTabClickIndex = 0;  // where the shop opens
  int SceneSubTabClickIndex = 0;
  DateTime ShopInfoTime;                   // when the lobby last began a new day
  std::map<ShopMenuType, int> HeldEvents;  // by menu, the event whose shop and board are held
  std::vector<int> CollectionGroups;       // of heroes, as their collection showed them last
};

}  // namespace Korvane
