#pragma once

#include "popups/rankings/ranking_tiers.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// How last season ended in one ranking.
class DurirudeResultView final : public Component {
  COMPONENT(DurirudeResultView, Component)
  SETTINGS((Ptr<Label>, _point), (Ptr<Label>, _rank), (Ptr<Label>, _group),  // hidden with its parent
           (std::vector<Ptr<RewardIconView>>, _rewards))
 public:
  void Initialize(const UserDurirudeRankMyInfo& result, const std::vector<Reward>& rewards);
};

// Last season's results, whose rewards the player has got already.
class PopupDurirudeReward final : public PopupBase {
  COMPONENT(PopupDurirudeReward, PopupBase)
  SETTINGS((Ptr<DurirudeResultView>, _accum), (Ptr<DurirudeResultView>, _record))
 public:
  Task<> ShowAsync(Shared<UserDurirudeModel> model, std::vector<Reward> cumulativeRewards,
                   std::vector<Reward> bestRewards);
};

// A rise in one ranking.
class DurirudeRiseView final : public Component {
  COMPONENT(DurirudeRiseView, Component)
  SETTINGS((Ptr<Label>, _rank), (Ptr<Label>, _rankUp), (Ptr<Label>, _point), (Ptr<Label>, _pointUp))
 public:
  // Hidden where the player hasn't risen.
  void Initialize(const UserDurirudeRankMyInfo& before, const UserDurirudeModel& current);
};

class PopupDurirudeRankUpdate final : public PopupBase {
  COMPONENT(PopupDurirudeRankUpdate, PopupBase)
  SETTINGS((Ptr<DurirudeRiseView>, _accum), (Ptr<DurirudeRiseView>, _record))
 public:
  Task<> ShowAsync(Shared<UserDurirudeModel> prev, Shared<UserDurirudeModel> current);
};

}  // namespace Korvane
