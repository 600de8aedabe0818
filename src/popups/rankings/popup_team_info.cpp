/*
 * Shows the two heroes of a team on tabs, either in detail with their equipment or, for the
 * player's own team, in brief. Both popups fill their views while input is held and show
 * themselves only afterwards. The detailed one needs both heroes, while the player's own team may
 * lack the second.
 */
#include "popups/rankings/popup_team_info.h"

#include "data/equipment/data_equip_weapon.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

REGISTER_COMPONENT(TeamStatusView);
REGISTER_COMPONENT(PopupTeamStatusDetail);
REGISTER_COMPONENT(TeamMemberView);
REGISTER_COMPONENT(PopupTeamInfo);

Task<> TeamStatusView::InitializeAsync(Shared<UserCharacterModel> hero) {
  co_await _statusView->InitializeAsync(hero->DataCharacter, false);
  auto worn = hero->Equips();
  // Empty slots and pieces without data go first, so the empty sign and the number of panels
  // depend only on what can be shown.
  std::erase_if(worn, [](auto& piece) { return !piece || !piece->DataEquip; });
  Ui::Show(_empty, worn.empty());
  // Hidden until one of the pieces proves to be a weapon with a private description.
  Ui::Hide(_privateWeaponSkill);
  auto panels = Ui::FillCopies(_abilityGroupView, worn, [this](AbilityGroupView&, auto& piece) {
    auto weapon = piece->GetDataWeapon();
    if (!weapon || !weapon->WeaponMaster || weapon->WeaponMaster->PrivateDescKey.empty()) return;
    Ui::Show(_privateWeaponSkill);
    Ui::Localized(_privateWeaponSkillText, weapon->WeaponMaster->PrivateDescKey);
  });
  // The callback above can't await, so the panels are loaded here, one after another, each with
  // the piece of the same index.
  for (size_t i = 0; i < panels.size(); ++i) co_await panels[i]->InitializeAsync(worn[i]);
}

Task<> PopupTeamStatusDetail::ShowAsync(Shared<UserCharacterModel> main, Shared<UserCharacterModel> sub) {
  auto block = HoldInput();
  co_await _main->InitializeAsync(main);
  co_await _sub->InitializeAsync(sub);
  Ui::Tabs(_tabs, 0, [this](int tab) { Ui::ShowOnly(std::vector{_main, _sub}, tab); });
  // Input has to be released before the wait, which lasts until the player closes the popup.
  block.Release();
  co_await ShowAndWaitAsync();
}

Task<> TeamMemberView::InitializeAsync(Shared<UserCharacterModel> hero) {
  Ui::Show(this, hero != nullptr);
  if (!hero) co_return;
  co_await _status->InitializeAsync(hero->DataCharacter, false);
  Ui::Picture(_image, {"Atlas_SceneCharacter", "Icon_" + hero->DataCharacter->Prefab});
}

Task<> PopupTeamInfo::ShowAsync() {
  auto team = UserTeamUseCase().GetModel(WorldType::Gloomrift);
  if (!team || !team->Main()) co_return;
  auto block = HoldInput();
  co_await _main->InitializeAsync(team->Main());
  co_await _sub->InitializeAsync(team->Sub());
  // Without a second hero his view hides itself, and the toggle goes too. It is number 1 because
  // _sub stands second in the list below.
  if (!team->Sub()) _tabs->HideToggle(1);
  Ui::Tabs(_tabs, 0, [this](int tab) { Ui::ShowOnly(std::vector{_main, _sub}, tab); });
  block.Release();
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
