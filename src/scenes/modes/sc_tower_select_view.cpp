/*
 * Turns the tower model into what the screen shows: the season's countdown, the two standings in
 * the carousel and a list of floors. Initialize works out which floors are open and hands each to
 * a TowerListViewItem, whose button publishes the floor through OnClickBattle. ScrollToNextFloor
 * relies on the same order of floors that Initialize listed.
 */
#include "scenes/modes/sc_tower_select_view.h"

#include "master/hero_masters.h"
#include "popups/rankings/ranking_tiers.h"
#include "scenes/modes/level_views.h"

namespace Korvane {

REGISTER_COMPONENT(TowerListViewItem);
REGISTER_COMPONENT(TowerRankingCarouselCell);
REGISTER_COMPONENT(TowerRankingCarousel);
REGISTER_COMPONENT(ScTowerSelectView);

namespace {

std::vector<Icon> HeroIconsOf(const std::string& groupKeys) {
  std::vector<Icon> icons;
  auto heroes = RevenantMaster::GetList();
  for (auto& key : Split(groupKeys, ';')) {
    // A key is compared as text with GroupKey, and the first hero of the group lends the icon. A
    // key that no hero has is skipped, so there can be fewer icons than keys.
    auto hero = std::ranges::find(heroes, key, [](auto& row) { return std::to_string(row->GroupKey); });
    if (hero != heroes.end()) icons.push_back(Icon::Of(**hero));
  }
  return icons;
}

std::vector<Icon> WeaponIconsOf(const std::string& typeNames) {
  std::vector<Icon> icons;
  for (auto& name : Split(typeNames, ';'))
    if (!name.empty()) icons.push_back(Icon::EquipType(name));
  return icons;
}

}  // namespace

void TowerListViewItem::UpdateData(const TowerListViewData& floor) {
  auto& area = floor.AreaInfo;
  // Locked is tested first and wins over cleared: a closed floor is 2 even if its area is marked
  // clear. The numbers follow the order given at _state.
  Ui::Look(_state, !floor.IsPrevClear ? 2 : area.IsClear ? 1 : 0);
  ShowUsable(*_challengeButton, floor.IsPrevClear);
  auto world = WorldMaster::Get(area.WorldId);
  Ui::Text(_nameText, world ? Localize::Get(world->NameKey) : "");
  Ui::Text(_bestPoint, area.BestPoint);
  auto seconds = area.BestClearTime;
  // 3725 seconds become 01:02:05: one hour, 62 % 60 = 2 minutes and 5 seconds.
  Ui::Text(_bestTime, fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60));
  // An area without master data is shown with default rules, so the advice is still written over
  // whatever the row held before.
  ShowAdvice(area.Master ? *area.Master : DurirudeMaster());
}

void TowerListViewItem::ShowAdvice(const DurirudeMaster& rules) {
  auto showIcon = [](Image& slot, const Icon& icon) { Ui::Picture(slot, icon); };
  Ui::Rewards(_rewards, RewardMasterExtension::ToRewardBases(rules.RewardGroup));
  Ui::FillSlots(_heroIcons, HeroIconsOf(rules.RecommandCharacter), showIcon);
  Ui::FillSlots(_weaponIcons, WeaponIconsOf(rules.RecommandWeapon), showIcon);
  Ui::Localized(_heroBonus, "UI_WORLD_DURIRUDE_TXT_BONUS_CHARACTER_INFO", {rules.CharacterBonus / 10});
  Ui::Localized(_weaponBonus, "UI_WORLD_DURIRUDE_TXT_BONUS_WEAPON_INFO", {rules.WeaponBonus / 10});
}

void TowerRankingCarouselCell::UpdateContent(const UserDurirudeRankMyInfo& standing) {
  Ui::Localized(_boardText, "UI_WORLD_DURIRUDE_TXT_" + ToUpper(EnumName(standing.RankingType)));
  Ui::Text(_pointText, standing.Point);
  // No points means no rank, whatever MyRank says. The tier is left out too, by the return below.
  Ui::Text(_rankText, RankText(standing.Point == 0 ? 0 : standing.MyRank));
  if (standing.Point == 0) return Ui::Localized(_groupText, "UI_WORLD_DURIRUDE_TXT_NONE_BATTLE_RECORD");
  auto tier = TierOf(standing);
  // A tier that isn't a share tier leaves the group text empty.
  Ui::Text(_groupText, IsShareTier(tier) ? TierText(tier) : "");
}

// While last season's rewards wait, no standing counts as this season's.
void TowerRankingCarousel::Show(const UserDurirudeModel& tower) {
  // One board with waiting rewards is enough to blank both standings. A blank one carries nothing
  // but its board's type.
  bool hasRewards =
      std::ranges::any_of(tower.PrevRankMyInfos, [](auto& last) { return !last.RewardData.empty(); });
  std::vector<UserDurirudeRankMyInfo> standings;
  for (auto type : {E_RankingType::PointStack, E_RankingType::Record})
    standings.push_back(hasRewards ? UserDurirudeRankMyInfo{.RankingType = type}
                                   : StandingAmong(tower.RankMyInfos, type));
  Initialize();
  UpdateData(std::move(standings), 0, true);
}

void ScTowerSelectView::Initialize(const UserDurirudeModel& tower, DateTime seasonEnd) {
  Ui::Countdown(_seasonText, seasonEnd,
                {.LeadKey = "DURIRUDE_SEASON_REMAINTIME_TXT",
                 .EndedKey = "UI_DURIRUDE_TXT_CALCULATE",
                 .Units = {.Minute = false, .Second = false}});
  _carousel->Show(tower);
  std::vector<TowerListViewData> floors;
  // The first floor is open, and a later one is open when the floor before it is cleared. With
  // cleared, cleared, uncleared, uncleared, the first three are open and the fourth is locked.
  // This depends on AreaInfos being in floor order.
  for (auto& area : tower.AreaInfos)
    floors.push_back({floors.empty() || floors.back().AreaInfo.IsClear, area});
  auto fill = [this](TowerListViewItem& row, const TowerListViewData& floor) {
    row.UpdateData(floor);
    // The handler keeps its own copy of the floor, since a tap comes long after this call has
    // ended.
    OnTap(row._challengeButton, this, [this, floor] { OnClickBattle.Publish(floor); });
  };
  _listView->Show<TowerListViewItem>(std::move(floors), fill);
}

void ScTowerSelectView::ScrollToNextFloor(const UserDurirudeModel& tower) {
  // The number of cleared floors serves as the index of the next one: three cleared give index 3,
  // the fourth row. That holds as long as floors are cleared in order, without gaps.
  auto cleared = std::ranges::count(tower.AreaInfos, true, &UserDurirudeAreaInfo::IsClear);
  _listView->ScrollTo(static_cast<int>(cleared), {.Mode = ScrollSnapMode::TopLeft, .SnapDuration = 0.25f});
}

}  // namespace Korvane
