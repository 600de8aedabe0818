#pragma once

#include "popups/rankings/ranking_tiers.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// ── Who stands where ──

class PopupDurirudeRankingListViewItem final : public Component {
  COMPONENT(PopupDurirudeRankingListViewItem, Component)
  SETTINGS((Ptr<UITypeSetting>, _rankTypeSetting),  // the first three places, and all others
           (Ptr<Label>, _rank), (Ptr<Label>, _nickName), (Ptr<Label>, _point), (Ptr<Image>, _mainCharacter),
           (Ptr<Image>, _subCharacter), (Ptr<Button>, _click))
 public:
  // Places are counted from 0. A tap shows the player's team.
  void UpdateData(const UserDurirudeRankingPacket& player, int place);
};

// One board, with the player's own line.
class PopupDurirudeRankingListView final : public Component {
  COMPONENT(PopupDurirudeRankingListView, Component)
  SETTINGS((Ptr<ScrollList>, _list), (Ptr<Label>, _rank), (Ptr<Label>, _point), (Ptr<Label>, _prevSeasonRank))
 public:
  // Shows those players who are on the board of the standing's type. `recvRank` is last season's, or 0.
  void Initialize(std::vector<UserDurirudeRankingPacket> rankInfo, const UserDurirudeRankMyInfo& rankMyInfo,
                  int64_t recvRank);
};

class PopupDurirudeRanking final : public PopupBase {
  COMPONENT(PopupDurirudeRanking, PopupBase)
  SETTINGS((Ptr<PopupDurirudeRankingListView>, _accumulativeList),
           (Ptr<PopupDurirudeRankingListView>, _bestList), (Ptr<ToggleController>, _tabs),
           (Ptr<Button>, _rewardList))
 public:
  Task<> ShowAsync(std::vector<UserDurirudeRankingPacket> rankInfos,
                   std::vector<UserDurirudeRankMyInfo> rankMyInfos,
                   std::vector<MyPrevDurirudeRankingPacket> prevRanks);
};

// ── What the places pay ──

class PopupDurirudeRankingRewardListViewItem final : public Component {
  COMPONENT(PopupDurirudeRankingRewardListViewItem, Component)
  SETTINGS((Ptr<Object>, _outline),  // on the player's own tier
           (Ptr<Label>, _rank), (std::vector<Ptr<RewardIconView>>, _rewards))
 public:
  void UpdateData(const RankingTier& tier, bool isOwn);
};

class PopupDurirudeRankingRewardListView final : public ScrollList {
  COMPONENT(PopupDurirudeRankingRewardListView, ScrollList)
 public:
  void Initialize(const UserDurirudeRankMyInfo& standing);
};

class PopupDurirudeRankingRewardList final : public PopupBase {
  COMPONENT(PopupDurirudeRankingRewardList, PopupBase)
  SETTINGS((Ptr<PopupDurirudeRankingRewardListView>, _accumList),
           (Ptr<PopupDurirudeRankingRewardListView>, _recordList), (Ptr<ToggleController>, _tabs))
 public:
  Task<> ShowAsync(std::vector<UserDurirudeRankMyInfo> rankMyInfos);
};

}  // namespace Korvane
