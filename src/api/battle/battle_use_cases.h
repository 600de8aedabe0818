#pragma once

#include "api/battle/battle_endpoints.h"
#include "api/battle/battle_report.h"

// Results are nothing where the request's ErrorHandler took the error.
namespace Api::Battle {

namespace Ready {
struct UseCase {
  // Pays for the entry; returns the kinds of rooms that the run will have.
  static Task<std::optional<std::vector<RoomLayoutPacket>>> ConnectAsync(int worldId, bool isPractice);
};
}  // namespace Ready

namespace Start {
struct UseCase {
  static Request RequestOf(const RunState& run);
  // Puts the server's room into the run and returns the skills on offer in it.
  static Task<std::optional<std::vector<SelectSkillBoardPacket>>> ConnectAsync(std::shared_ptr<RunState> run);
};
}  // namespace Start

namespace End {
struct Result {
  std::vector<SelectSkillBoardPacket> SkillBoards;
  int Point = 0;  // of the run
};
struct UseCase {
  // A room's enemies are dead.
  static Task<std::optional<Result>> ConnectAsync(BattleReport report, bool leavesInputFree = false);
};
}  // namespace End

namespace ClearRoom {
struct Result {
  std::shared_ptr<Reward> Rewards;  // empty unless the world is cleared
  int BonusPoint = 0;               // for the run
};
struct UseCase {
  // The player leaves a room, perhaps the last one.
  static Task<std::optional<Result>> ConnectAsync(BattleReport report);
};
}  // namespace ClearRoom

namespace DefeatToBattle {
struct UseCase {
  static Task<std::shared_ptr<ClearRoom::Reward>> ConnectAsync(BattleReport report);
};
}  // namespace DefeatToBattle

namespace Continue {
struct UseCase {
  // For gems or an advert.
  static Task<std::shared_ptr<Response>> ConnectAsync(E_PayType payType, AccountPtr account);
};
}  // namespace Continue

namespace BattleExperienceClearWorld {
struct UseCase {
  // Events may share a world, so it takes the event's row. Null also where there is none, with an error.
  static Task<std::shared_ptr<ClearRoom::Reward>> ConnectAsync(int eventId);
};
}  // namespace BattleExperienceClearWorld

namespace PickSkill {
struct Result {
  std::vector<Shared<DataHeroSkill>> Skills;  // all that the run has now
  int Point = 0;
};
struct UseCase {
  static Task<std::optional<Result>> ConnectAsync(int boardKey, std::vector<int> selectedSkillIds);
};
}  // namespace PickSkill

namespace RerollSkill {
struct Result {
  std::shared_ptr<SelectSkillBoardPacket> SkillBoard;  // may be null
  int RemainCount = 0;
};
struct UseCase {
  static Task<std::optional<Result>> ConnectAsync(int boardKey);
};
}  // namespace RerollSkill

}  // namespace Api::Battle
