#include "battle/driver/run_calls.h"

#include "api/battle/battle_use_cases.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/next_run.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time_scale_controller.h"
#include "common/errors/network_error_handler.h"
#include "common/localization/localize.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "engine/core/loop.h"
#include "framework/data/network/base_request.h"
#include "framework/data/network/lost_replies.h"
#include "framework/presentation/input/input_lift.h"
#include "framework/presentation/scene/scene_manager.h"
#include "ui/kit/messages.h"

namespace Korvane::RunCalls {
namespace {

// What the player is told; nothing if it has succeeded.
Task<std::string> FailureAsync(Attempt attempt) {
  std::string text = "UI_BATTLE_CALL_FAILED";
  try {
    if (co_await attempt()) text.clear();
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    LogWarning("A call of the run has failed: {}", error.what());
    if (dynamic_cast<const MissingObject*>(&error)) text = "UI_BATTLE_DATA_MISSING";
  }
  co_return text;
}

// Nobody fights or walks through a door meanwhile, nor while another question still stands.
ScopedSubscription HoldBattle() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->TimeScale) return {};
  static int number = 0;
  auto key = fmt::format("Question{}", ++number);
  battle->TimeScale->SetGlobalTimeScale(key, 0);
  return Finally([time = battle->TimeScale, key] { time->RestoreGlobalTimeScale(key); });
}

// The server's own word on the error comes first, and may send the player to the title or the lobby. A hero who
// was in a door has only come to the next room.
Task<> HearErrorOutAsync() {
  Ptr<ISceneBase> scene = SceneManager::CurrentScene();
  auto room = BattleManager::Instance();
  bool wasInRoom = IsFoughtIn(room);
  co_await PopupExtension::DialogsClosedAsync();
  if (scene && !SceneManager::IsLoading()) co_return;
  bool hasGoneOn = wasInRoom && (!room || (room->HasLeft() && !room->GaveUp()));
  if (auto battle = BattleManager::Instance(); battle && !hasGoneOn) battle->Abandon();
  throw Cancelled();
}

// A run that can't be taken up later may have been won, and paid, by the call whose reply is lacking.
Task<> LeaveForTitleAsync() {
  auto pause = HoldBattle();
  co_await NetworkErrorHandler::LogInAnewAsync();
  if (auto battle = BattleManager::Instance()) battle->Abandon();
}

// Another call that failed may lead the player out of the battle meanwhile. Or he has gone on to the next
// room, which a late repetition would report in place of the old one.
Task<bool> SucceedsInBattleAsync(Attempt attempt) {
  auto room = BattleManager::Instance();
  bool wasInRoom = IsFoughtIn(room);
  auto failure = co_await FailureAsync(std::move(attempt));
  if (wasInRoom && !IsFoughtIn(room)) throw Cancelled();
  co_return failure.empty();
}

}  // namespace

bool IsFoughtIn(const LifePtr<BattleManager>& room) { return room && !room->HasLeft() && !room->GaveUp(); }

Task<> HoldWhileToldAsync() {
  auto pause = HoldBattle();
  // Relics that are being dealt hold the input until the battle's time goes on. A call lets go by itself.
  bool isStuck = BattleManager::IsExist() && !BaseRequest::IsConnecting();
  auto holdAgain = isStuck ? LiftInputBlocks() : nullptr;
  co_await PopupExtension::DialogsClosedAsync();
  if (holdAgain) holdAgain();
}

Task<bool> RepeatAsync(Attempt attempt, std::string declineKey) {
  auto room = BattleManager::Instance();
  bool wasInRoom = IsFoughtIn(room);
  while (true) {
    auto failure = co_await FailureAsync(attempt);
    if (failure.empty()) co_return true;
    if (wasInRoom && !IsFoughtIn(room)) throw Cancelled();  // nothing of the battle is asked elsewhere
    auto pause = HoldBattle();
    co_await HearErrorOutAsync();
    bool again = co_await Ui::AskAsync({.desc = Localize::Get(failure),
                                        .yes = Localize::Get(E_Localize::SYSTEM_POPUP_RETRY),
                                        .no = Localize::Get(declineKey),
                                        .isFinal = true});
    if (!again) co_return false;
  }
}

Task<> InsistOnAsync(Attempt attempt, E_Scene wayOut) {
  if (co_await RepeatAsync(std::move(attempt), "UI_BATTLE_CALL_FAILED_LEAVE")) co_return;
  auto battle = BattleManager::Instance();
  if (battle) battle->SetGaveUp();
  // During a trial the record is of another run, and it may be another player's.
  bool isKept = BattleBreakUseCase::IsExistSaveData() && !BattleBreakUseCase::IsOfAnotherAccount() &&
                !(battle && battle->IsOfflineMode());
  if (LostReplies::Any() && !isKept)
    co_await LeaveForTitleAsync();
  else
    EndBattleAsync(wayOut, 0).Forget();
  throw Cancelled();
}

Task<> InsistOnAsync(Attempt attempt) {
  return InsistOnAsync([attempt] { return SucceedsInBattleAsync(attempt); },
                       BattleManager::Instance()->SceneParam()->ReturnScene);
}

Task<std::optional<int>> PickRelicsAsync(RelicPick pick) {
  if (BattleManager::Instance()->IsOfflineMode()) co_return std::nullopt;
  BattleManager::Instance()->NoteRelicPick(pick);
  auto reply = co_await InsistAsync(
      [=] { return Api::Battle::PickSkill::UseCase::ConnectAsync(pick.BoardKey, pick.SkillIds); });
  co_return reply->Point;
}

}  // namespace Korvane::RunCalls
