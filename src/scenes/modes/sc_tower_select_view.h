/*
 * Declares the parts of the tower screen: a list row for a floor, a carousel of the player's
 * standings, and the view that owns both. Data flows down from the view's Initialize, and a tap on
 * a floor comes back up as a TowerListViewData through OnClickBattle.
 */
#pragma once

#include "framework/presentation/carousel/carousel.h"
#include "scenes/scene_kit.h"
#include "userdata/seasons/user_durirude_model.h"

namespace Korvane {

// A floor together with whether it may be entered. The flag comes from the floor below, so it is
// worked out while the list is built and can't be read from AreaInfo alone.
struct TowerListViewData {
  bool IsPrevClear = false;  // the floor is open
  UserDurirudeAreaInfo AreaInfo;
};

// A floor of the tower.
class TowerListViewItem final : public Component {
  COMPONENT(TowerListViewItem, Component)
  SETTINGS((Ptr<UITypeSetting>, _state),  // open, cleared, locked
           (Ptr<Label>, _nameText), (std::vector<Ptr<RewardIconView>>, _rewards, 3), (Ptr<Label>, _bestPoint),
           (Ptr<Label>, _bestTime), (std::vector<Ptr<Image>>, _heroIcons, 3), (Ptr<Label>, _heroBonus),
           (std::vector<Ptr<Image>>, _weaponIcons, 3), (Ptr<Label>, _weaponBonus),
           (Ptr<UIButton>, _challengeButton))
 public:
  // Overwrites the whole row, locked or not.
  void UpdateData(const TowerListViewData& floor);

 private:
  void ShowAdvice(const DurirudeMaster& rules);
};

// Where the player stands in one ranking.
class TowerRankingCarouselCell final : public CarouselCell<UserDurirudeRankMyInfo> {
  COMPONENT(TowerRankingCarouselCell, CarouselCell<UserDurirudeRankMyInfo>)
  SETTINGS((Ptr<Label>, _boardText), (Ptr<Label>, _groupText), (Ptr<Label>, _rankText),
           (Ptr<Label>, _pointText))
 public:
  void UpdateContent(const UserDurirudeRankMyInfo& standing) override;
};

class TowerRankingCarousel final : public Carousel<UserDurirudeRankMyInfo, TowerRankingCarouselCell> {
  using Base = Carousel<UserDurirudeRankMyInfo, TowerRankingCarouselCell>;
  // Base is needed because the comma between the template arguments would split them into two
  // macro arguments.
  COMPONENT(TowerRankingCarousel, Base)
 public:
  // Builds one page for PointStack and one for Record, in that order.
  void Show(const UserDurirudeModel& tower);
};

class ScTowerSelectView final : public Component {
  COMPONENT(ScTowerSelectView, Component)
  SETTINGS((Ptr<UIButton>, _helpButton), (Ptr<UIButton>, _rankingButton), (Ptr<UIButton>, _rewardListButton),
           (Ptr<Label>, _seasonText), (Ptr<TowerRankingCarousel>, _carousel), (Ptr<ScrollList>, _listView))
 public:
  // Once.
  void Initialize(const UserDurirudeModel& tower, DateTime seasonEnd);
  // To the first that isn't cleared, once the list has been laid out.
  void ScrollToNextFloor(const UserDurirudeModel& tower);

  // Carries the floor as it was when its row was filled. Whoever listens has to check IsPrevClear.
  Subject<TowerListViewData> OnClickBattle;
};

}  // namespace Korvane
