#pragma once

#include <functional>

#include "data/enums/common_enums.h"
#include "data/run/run_raw_data.h"
#include "engine/core/lifetime.h"
#include "framework/framework.h"

namespace Korvane {
class BattleManager;
}

// A run can't go on past a call that has failed, since the server keeps step with it. So the player is asked
// whether to send it again; the server knows a call that it has answered before, and acts only once.
//
//   auto call = [=] { return Api::Battle::End::UseCase::ConnectAsync(report); };
//   auto reply = co_await RunCalls::InsistAsync(call);
//
// A call has failed when it throws or gives an empty result. If the player has been called out of the battle
// meanwhile, he is asked nothing, and it ends by Cancelled. So do InsistAsync, and InsistOnAsync without a
// way out, after a success.
namespace Korvane::RunCalls {

using Attempt = std::function<Task<bool>()>;

// False where the player declines another try, by the button with that text.
Task<bool> RepeatAsync(Attempt attempt, std::string declineKey);
// Without another try the run is left, for that scene or for the one that it was entered from. The player can
// take it up later; in the modes where he can't, he has to log in anew if a reply was lost.
Task<> InsistOnAsync(Attempt attempt, E_Scene wayOut);
Task<> InsistOnAsync(Attempt attempt);

// The player is still in that room, and hasn't given the run up.
bool IsFoughtIn(const LifePtr<BattleManager>& room);

// The fight, if there is one, stands still until the player has closed what the game has just told him.
Task<> HoldWhileToldAsync();

template <class Result>
Task<bool> KeepResultAsync(Task<Result> call, Result* result) {
  *result = co_await call;
  co_return static_cast<bool>(*result);
}

// Never empty.
template <class Call>
auto InsistAsync(Call call) -> decltype(call()) {
  typename decltype(call())::Result result;
  co_await InsistOnAsync([&] { return KeepResultAsync(call(), &result); });
  co_return result;
}

// Takes relics of one of the server's offers, or declines them. Gives the run's points; nothing where no server
// has a say.
Task<std::optional<int>> PickRelicsAsync(RelicPick pick);

}  // namespace Korvane::RunCalls
