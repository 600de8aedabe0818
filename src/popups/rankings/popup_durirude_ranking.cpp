/*
 * Shows the season's two boards, by total and by best record, and leads on to rivals' teams and to
 * the rewards. Both boards get the full list of players and keep those of their own standing's
 * type. A tap on a row fetches that player's team from the server, while the reward popup works
 * from the standings that are already here and outlines the tier that TierOf finds.
 */
#include "popups/rankings/popup_durirude_ranking.h"

#include "api/durirude/durirude_use_cases.h"
#include "popups/rankings/popup_team_info.h"

namespace Korvane {

REGISTER_COMPONENT(PopupDurirudeRankingListViewItem);
REGISTER_COMPONENT(PopupDurirudeRankingListView);
REGISTER_COMPONENT(PopupDurirudeRanking);
REGISTER_COMPONENT(PopupDurirudeRankingRewardListViewItem);
REGISTER_COMPONENT(PopupDurirudeRankingRewardListView);
REGISTER_COMPONENT(PopupDurirudeRankingRewardList);

namespace {

// Builds a hero from the ranking's data. Gives null when the master data has no such hero, which
// keeps the team popup closed.
Shared<UserCharacterModel> RivalHeroOf(const Api::Model::Durirude::DurirudeHero& hero) {
  auto row = RevenantMaster::GetOrDefault(hero.HeroId);
  if (!row) return nullptr;
  std::vector<Shared<UserEquipModel>> equips;
  for (auto& piece : hero.DurirudeEquips)
    equips.push_back(UserEquipUseCase().GetDefaultModel(piece.EquipId, piece.Level, piece.SubSkills));
  // The skin is the first one of the hero's group; it isn't read from the rival's data.
  UserCharacterEntity entity{.RevenantId = hero.HeroId,
                             .GroupKey = row->GroupKey,
                             .Level = hero.Level,
                             .SkinId = FirstSkinOf(row->GroupKey)};
  return std::make_shared<UserCharacterModel>(entity, std::move(equips), nullptr);
}

Task<> ShowRivalTeamAsync(int64_t playerId) {
  auto team = co_await Api::Durirude::RankUserInfo::UseCase::ConnectAsync(playerId);
  // Both heroes are required, here and after the conversion, because the detail popup reads each
  // of them without a null check.
  if (!team.Main || !team.Sub) co_return;
  auto main = RivalHeroOf(*team.Main), sub = RivalHeroOf(*team.Sub);
  if (main && sub) co_await OpenPopupAsync<PopupTeamStatusDetail>(main, sub);
}

void ShowRivalPortrait(const Ptr<Image>& image, int heroId) {
  auto hero = RevenantMaster::GetOrDefault(heroId);
  // Visibility is set both ways, so a row that is filled again recovers from an earlier hero
  // without data.
  Ui::Show(image, hero != nullptr);
  if (hero) Ui::Picture(image, Icon::PortraitOf(*hero));
}

}  // namespace

// ── Who stands where ──

void PopupDurirudeRankingListViewItem::UpdateData(const UserDurirudeRankingPacket& player, int place) {
  constexpr int medals = 3;
  // Places 0 to 2 have looks of their own and the rest share look 3: place 7 gets look 3 and shows
  // rank 8.
  Ui::Look(_rankTypeSetting, std::min(place, medals));
  Ui::Text(_rank, place + 1);
  Ui::Text(_nickName, player.Nickname);
  Ui::Text(_point, FormatText("{0:N0}", {player.Score}));
  ShowRivalPortrait(_mainCharacter, player.MainRevenantId);
  ShowRivalPortrait(_subCharacter, player.SubRevenantId);
  // Keeps only the id, since `player` is a reference that need not live until the tap.
  OnTap(_click, this, [id = player.AccountIdx] { return ShowRivalTeamAsync(id); });
}

void PopupDurirudeRankingListView::Initialize(std::vector<UserDurirudeRankingPacket> rankInfo,
                                              const UserDurirudeRankMyInfo& rankMyInfo, int64_t recvRank) {
  using Item = PopupDurirudeRankingListViewItem;
  // Works on this board's own copy, so the other one still gets the full list. Places are counted
  // after the filtering, so the players of one type have to arrive in the order of their ranks.
  std::erase_if(rankInfo, [&](auto& player) {
    return static_cast<E_RankingType>(player.RankingType) != rankMyInfo.RankingType;
  });
  _list->Show<Item>(std::move(rankInfo), [](Item& row, const UserDurirudeRankingPacket& player, int place) {
    row.UpdateData(player, place);
  });
  auto points = fmt::format("{}pt", rankMyInfo.Point);
  // Only a share is added, as a tier of single ranks would say little beside the rank itself.
  // IsShareTier is false for null, which keeps TierText from reading a missing tier.
  if (auto tier = TierOf(rankMyInfo); IsShareTier(tier)) points += " (" + TierText(tier) + ")";
  Ui::Text(_point, points);
  // Without points the rank reads "-", whatever MyRank holds.
  Ui::Text(_rank, RankText(rankMyInfo.Point != 0 ? rankMyInfo.MyRank : 0));
  Ui::Text(_prevSeasonRank, RankText(recvRank));
}

Task<> PopupDurirudeRanking::ShowAsync(std::vector<UserDurirudeRankingPacket> rankInfos,
                                       std::vector<UserDurirudeRankMyInfo> rankMyInfos,
                                       std::vector<MyPrevDurirudeRankingPacket> prevRanks) {
  for (auto [list, type] :
       {std::pair(_accumulativeList, E_RankingType::PointStack), std::pair(_bestList, E_RankingType::Record)})
    list->Initialize(rankInfos, StandingAmong(rankMyInfos, type), StandingAmong(prevRanks, type).MyRank);
  // The tab's number is an index into this vector, so its order has to match that of the toggles.
  Ui::Tabs(_tabs, 0, [this](int tab) { Ui::ShowOnly(std::vector{_accumulativeList, _bestList}, tab); });
  OnTap(_rewardList, this,
        [rankMyInfos] { return OpenPopupAsync<PopupDurirudeRankingRewardList>(rankMyInfos); });
  co_await ShowAndWaitAsync();
}

// ── What the places pay ──

void PopupDurirudeRankingRewardListViewItem::UpdateData(const RankingTier& tier, bool isOwn) {
  Ui::Show(_outline, isOwn);
  Ui::Text(_rank, TierText(tier));
  Ui::Rewards(_rewards, RewardMasterExtension::ToRewardBases(tier->RankingReward));
}

void PopupDurirudeRankingRewardListView::Initialize(const UserDurirudeRankMyInfo& standing) {
  using Item = PopupDurirudeRankingRewardListViewItem;
  // The player's tier is looked up once, before the rows are filled. It is null when he has no
  // rank or no tier covers him, and then no row is outlined.
  Show<Item>(TiersOf(standing.RankingType), [own = TierOf(standing)](Item& row, const RankingTier& tier) {
    row.UpdateData(tier, tier == own);
  });
}

Task<> PopupDurirudeRankingRewardList::ShowAsync(std::vector<UserDurirudeRankMyInfo> rankMyInfos) {
  // A ranking without a standing still lists its tiers, since StandingAmong fills in the type.
  _accumList->Initialize(StandingAmong(rankMyInfos, E_RankingType::PointStack));
  _recordList->Initialize(StandingAmong(rankMyInfos, E_RankingType::Record));
  Ui::Tabs(_tabs, 0, [this](int tab) { Ui::ShowOnly(std::vector{_accumList, _recordList}, tab); });
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
