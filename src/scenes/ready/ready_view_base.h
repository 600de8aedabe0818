#pragma once

#include "battle/views/character_3d_view.h"
#include "master/enemy_masters.h"
#include "scenes/scene_kit.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

// Whom a world is pictured by, the first of its bosses. Null for a world without one.
Row<EnemyMaster> MainBossOf(const WorldMaster& world);

// What the ready screens of all modes show: a world's boss, penalties and rewards, the team, and the price of
// the start. A mode's view derives it and adds how the world is chosen.
class ReadyViewBase : public Component {
  COMPONENT_BASE(ReadyViewBase, Component)
  SETTINGS((Ptr<Label>, _title), (Ptr<Image>, _bossType), (Ptr<Label>, _bossName),
           (Ptr<Button>, _bossDebuffButton), (std::vector<Ptr<Image>>, _bossDebuffs, 3),
           (Ptr<Character3DView>, _characterView),                                // copied for each boss
           (Ptr<Label>, _bossBattlePower), (Ptr<ItemIconView>, _rewardItemBase),  // copied for each reward
           (std::vector<Ptr<CharacterCardView>>, _characterCardViews, 2), (Ptr<Button>, _teamEditButton),
           (Ptr<Label>, _teamBattlePower), (Ptr<UIBuyButton>, _startButton))
 public:
  // Once. The team may be null. Binds the buttons of the penalties and of the team setup, which hears that it
  // was opened from `scene`; the start button is the presenter's.
  void InitializePanel(E_Scene scene, const Shared<UserTeamModel>& team);
  // For each world that is chosen. The title is the mode's own matter.
  void ShowWorld(Row<WorldMaster> world);
  const Row<WorldMaster>& World() const { return _world; }

 private:
  void ShowRewards();
  void ShowBoss(const Row<EnemyMaster>& boss);
  Task<> ShowFigureAsync(Row<EnemyMaster> boss);

  Row<WorldMaster> _world;
  std::map<int, Ptr<Character3DView>> _bossViews;
};

}  // namespace Korvane
