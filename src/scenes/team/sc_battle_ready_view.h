#pragma once

#include "data/enums/common_enums.h"
#include "engine/anim/animator.h"
#include "master/world_masters.h"
#include "scenes/scene_kit.h"
#include "scenes/team/battle_ready_character_list_view.h"
#include "ui/figures/character_spine_view.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

// The team with its heroes' figures, and a panel on which another one is put together: the choice, which
// counts only when it is saved.
class ScBattleReadyView_New final : public Component {
  COMPONENT(ScBattleReadyView_New, Component)
  SETTINGS((Ptr<UIButton>, _btn_TeamEdit), (Ptr<UIButton>, _btn_TeamAuto), (Ptr<UIButton>, _btn_Detail),
           (Ptr<UIButton>, _btn_PresetSave), (Ptr<UIButton>, _btn_Swap), (Ptr<UIBuyButton>, _btn_Start),
           (Ptr<Animator>, _Animator),  // opens or closes the panel at the trigger "TeamEdit"
           (Ptr<Label>, _title), (Ptr<Label>, _teamBattlePower),
           (Ptr<UIButton>, _enemy),  // copied for each that waits in the world
           (Ptr<BattleReadyCharacterListView>, _characterListView),
           (Ptr<UICharacterSpineDialogueView>, _mainCharacterView),
           (Ptr<UICharacterSpineDialogueView>, _subCharacterView), (Ptr<Label>, _mainName),
           (Ptr<Label>, _subName), (Ptr<Label>, _mainLevel), (Ptr<Label>, _subLevel),
           (Ptr<CharacterCardView>, _mainCardView), (Ptr<CharacterCardView>, _subCardView))
 public:
  using HeroPtr = Shared<UserCharacterModel>;

  Task<> InitializeAsync(UserTeamModel team, E_Scene sceneType, Row<WorldMaster> world,
                         std::vector<HeroPtr> heroes);

  bool IsTeamEdit() const { return _isTeamEdit; }
  void PressTeamEdit();

  const HeroPtr& MainChoice() const { return _mainCharacter; }
  const HeroPtr& SubChoice() const { return _subCharacter; }
  // Takes a hero into the first free place, or out of his own.
  void CharacterSelected(const HeroPtr& hero);
  void CharacterSelect(bool isMain, const HeroPtr& hero);
  void ResetTeamSet(const UserTeamModel& team);

 private:
  Task<> SetCharacterView(Ptr<UICharacterSpineDialogueView> figure, HeroPtr hero, bool isStartIdle);
  void ShowEnemies(const WorldMaster& world);
  // Null empties the place.
  void Choose(bool isMain, HeroPtr hero);

  HeroPtr _mainCharacter, _subCharacter;
  bool _isTeamEdit = false;
};

}  // namespace Korvane
