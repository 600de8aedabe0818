#pragma once

#include "battle/views/character_3d_view.h"
#include "framework/presentation/widgets/toggle_controller.h"
#include "master/enemy_masters.h"
#include "ui/icons/character_card_view.h"
#include "ui/icons/item_icon_view.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

// What one of a world's stars is given for.
class ScGloomriftReadyStarView final : public Component {
  COMPONENT(ScGloomriftReadyStarView, Component)
  SETTINGS((Ptr<UITypeSetting>, _star),  // missing, gained
           (Ptr<Label>, _desc))
 public:
  void Initialize(const UserWorldInfoModel& world, size_t index);
};

// A group's worlds as tabs, and all about the selected one.
class ScGloomriftReadyView final : public Component {
  COMPONENT(ScGloomriftReadyView, Component)
  SETTINGS((Ptr<Label>, _title), (Ptr<ToggleController>, _stageToggle),
           (std::vector<Ptr<Object>>, _stageToggleLocks, 3), (Ptr<Image>, _bossType), (Ptr<Label>, _bossName),
           (Ptr<Button>, _bossDebuffButton), (std::vector<Ptr<Image>>, _bossDebuffs, 3),
           (Ptr<Character3DView>, _characterView),  // copied for each boss
           (Ptr<Label>, _bossBattlePower), (std::vector<Ptr<ScGloomriftReadyStarView>>, _starViews, 3),
           (Ptr<ItemIconView>, _rewardItemBase),
           (std::vector<Ptr<CharacterCardView>>, _characterCardViews, 2), (Ptr<Button>, _teamEditButton),
           (Ptr<Label>, _teamBattlePower), (Ptr<UIBuyButton>, _startButton))
 public:
  using WorldPtr = std::shared_ptr<UserWorldInfoModel>;

  // With the selected world.
  Subject<WorldPtr> OnClickStart, OnClickDebuff, OnClickTeamEdit;

  // The team may be null.
  void Initialize(const std::shared_ptr<UserTeamModel>& currentTeam, std::vector<WorldPtr> worlds,
                  int selectWorldId);

 private:
  void ShowTeam(const UserTeamModel& team);
  void ChangeTab(int index);
  void ShowDetails();
  void ShowRewards();
  void ShowReward(const std::shared_ptr<DataItem>& item, bool isFirst);
  void ShowPrice();
  Task<> ShowBossAsync(Row<EnemyMaster> boss);

  std::vector<WorldPtr> _worlds;
  size_t _selected = 0;
  std::map<int, Ptr<Character3DView>> _bossViews;
  ScopedSubscription _staminaUpdates;
};

}  // namespace Korvane
