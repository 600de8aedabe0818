/*
 * Compares what the client holds of a run with what the server holds, at the first moment of a
 * room when both should agree. LookAsync can be called over and over: it returns at once until a
 * fight is on in a room that it has not seen. Then it asks for the account, brings both sides into
 * the form of RunKnowledge and compares them as JSON.
 */
#include "app/journey/steps/run_check.h"

#include "app/journey/steps/sandbox_commands.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "data/packets/battle_packets.h"
#include "data/run/data_world.h"
#include "data/skills/data_hero_skill.h"
#include "engine/core/ordered_map.h"
#include "engine/io/http_lockstep.h"
#include "engine/reflect/json.h"
#include "framework/data/network/lost_replies.h"

namespace Korvane {
namespace {

struct ServerRun {
  FIELDS((bool, IsFought), (int, Soul), (int, FoundSoul), (int, Points), (int, ContinuesLeft),
         (int, RerollsLeft), (std::vector<BattleSkillPacket>, Skills))
};
struct ServerAnswer {
  struct HoldsRun {
    FIELDS((std::shared_ptr<ServerRun>, Run))
  };
  FIELDS((HoldsRun, Account), (bool, IsClientBehind))
};

using RelicLevels = OrderedMap<int, int>;  // by the relic's id
struct RunKnowledge {
  FIELDS((int, Soul), (int, Points), (int, ContinuesLeft), (int, Revivals), (int, RerollsLeft),
         (RelicLevels, Relics))
};

bool HasFightJustBegun(const BattleManager& battle) {
  return battle.IsGameStarted && battle.IsBattleMode() && !battle.IsInTransition && !battle.IsGameOver &&
         !battle.HasLeft() && !battle.IsOfflineMode() && !battle.IsInvasion() && !IsHttpBusy();
}

}  // namespace

Task<> RunCheck::LookAsync(Step step) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->WorldRoot || battle->WorldRoot->Id() == _room || !HasFightJustBegun(*battle))
    co_return;
  // Noted before the question is sent, so that a call during the wait for the reply doesn't ask a
  // second time.
  _room = battle->WorldRoot->Id();
  auto reply = co_await TryCommandAsync(step, {"account"});
  if (!reply) co_return;
  auto answer = FromJson<ServerAnswer>(*reply);
  if (answer.IsClientBehind || LostReplies::Any()) co_return;
  if (!answer.Account.Run) step.Fail("the server knows of no run");
  auto& run = *answer.Account.Run;
  if (run.IsFought) co_return;  // the game was closed before it had credited this fight, which begins anew

  RunKnowledge here{.Points = battle->Point(),
                    .ContinuesLeft = battle->SceneParam()->ContinueCount,
                    .Revivals = battle->EventCollector->ReviveCount,
                    .RerollsLeft = battle->RelicShopRefreshCount};
  // The server's answer has no count of revivals, so it is derived: with 3 continues in the master
  // row and 1 left, the client must have counted 2.
  RunKnowledge there{.Points = run.Points,
                     .ContinuesLeft = run.ContinuesLeft,
                     .Revivals = battle->DataWorld->Master->ContinueCount - run.ContinuesLeft,
                     .RerollsLeft = run.RerollsLeft};
  // In other worlds Soul stays 0 on both sides and can't differ. Here the server has it in two
  // parts: 100 and 20 found must be 120 in the battle.
  if (battle->DataWorld->WorldType == E_WorldType::Gloomrift) {
    here.Soul = battle->Soul();
    there.Soul = run.Soul + run.FoundSoul;
  }
  // Levels are summed by id, so it makes no difference whether a side lists a relic once at level
  // 3 or as 1 and 2.
  for (auto& relic : battle->PlayerManager->SelectSkills()) here.Relics[relic->Master->id] += relic->Level;
  for (auto& relic : run.Skills) there.Relics[relic.SkillId] += relic.Level;
  if (ToJson(here) != ToJson(there))
    step.Fail(fmt::format("the run is {}\nand on the server {}", ToJson(here), ToJson(there)));
}

}  // namespace Korvane
