#pragma once

#include "ui/kit/popup_kit.h"
#include "ui/status/ability_view.h"
#include "ui/status/character_status_view.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

// A hero's stats and all that he wears.
class TeamStatusView final : public Component {
  COMPONENT(TeamStatusView, Component)
  SETTINGS((Ptr<CharacterStatusView>, _statusView),
           (Ptr<AbilityGroupView>, _abilityGroupView),  // copied for each
           (Ptr<Object>, _privateWeaponSkill), (Ptr<Label>, _privateWeaponSkillText), (Ptr<Object>, _empty))
 public:
  Task<> InitializeAsync(Shared<UserCharacterModel> hero);
};

// Any player's two heroes in detail.
class PopupTeamStatusDetail final : public PopupBase {
  COMPONENT(PopupTeamStatusDetail, PopupBase)
  SETTINGS((Ptr<TeamStatusView>, _main), (Ptr<TeamStatusView>, _sub), (Ptr<ToggleController>, _tabs))
 public:
  Task<> ShowAsync(Shared<UserCharacterModel> main, Shared<UserCharacterModel> sub);
};

class TeamMemberView final : public Component {
  COMPONENT(TeamMemberView, Component)
  SETTINGS((Ptr<CharacterStatusView>, _status), (Ptr<Image>, _image))
 public:
  // Hidden without a hero.
  Task<> InitializeAsync(Shared<UserCharacterModel> hero);
};

// The player's own team for the floors.
class PopupTeamInfo final : public PopupBase {
  COMPONENT(PopupTeamInfo, PopupBase)
  SETTINGS((Ptr<TeamMemberView>, _main), (Ptr<TeamMemberView>, _sub), (Ptr<ToggleController>, _tabs))
 public:
  Task<> ShowAsync();
};

}  // namespace Korvane
