#pragma once

#include "api/gacha/gacha_use_cases.h"
#include "scenes/summons/summon_product.h"

namespace Korvane {

using SummonResult = Api::Gacha::Buy::Result;

// One summon, from the tap on its button to the server's answer: the advert, the room for what comes, and
// the question before gems are spent, which a lesson leaves out. A player who is short is offered more of
// what it costs instead, and taps again. Nothing where no summon took place.
Task<std::optional<SummonResult>> PlayGacha(SummonOrder order, std::shared_ptr<UserDataModel> account,
                                            bool isTutorial = false);

}  // namespace Korvane
