/*
 * Shows a hero's figure and the values it can reach at best, with further popups for details.
 * FillAsync loads everything before ShowAsync waits. Two sets of data are in play: the figure and
 * the present level come from the player's model, the status view and its popups from the
 * strongest form of the same hero group.
 */
#include "popups/heroes/popup_revenant_info.h"

#include "popups/heroes/popup_skill_info.h"
#include "ui/figures/character_spine_view.h"
#include "ui/kit/popup_kit.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRevenantInfo);
REGISTER_COMPONENT(PopupStatusDetail);

namespace {

// At its highest level, with nothing but its plain weapon.
Shared<DataCharacterHero> StrongestFormOf(int heroGroup) {
  Row<RevenantMaster> best;
  // Pairs compare the highest level first and the grade only on a tie: level 60 with grade 5 beats
  // level 50 with grade 6. On a full tie the earlier row stays.
  for (auto& form : RevenantMaster::Where<&RevenantMaster::GroupKey>(heroGroup))
    if (!best || std::pair(form->MaxLevel, form->Grade) > std::pair(best->MaxLevel, best->Grade)) best = form;
  // The group must have at least one row, since the chosen form is read here.
  return std::make_shared<DataCharacterHero>(best, EquipList(), nullptr, best->MaxLevel);
}

}  // namespace

Task<> PopupRevenantInfo::ShowAsync(Shared<UserCharacterModel> characterModel) {
  co_await FillAsync(characterModel);
  co_await ShowAndWaitAsync();
}

Task<> PopupRevenantInfo::FillAsync(Shared<UserCharacterModel> characterModel) {
  // The hold is local to this method and so does not last into the wait in ShowAsync.
  auto block = HoldInput();
  std::string figureName = characterModel->Skin.Master->Spine;
  auto figure = co_await SpineExtension::LoadSpineAsync(_spineRoot, figureName);
  co_await figure->InitializeAsync(figureName, true, true, nullptr, E_Scene::ScCharacterInfo);

  // The line with the present level and battle power is visible only for a hero that the player
  // owns.
  Ui::Show(_present, UserCharacterUseCase().Has(characterModel->Uid));
  Ui::Localized(_present, "UI_HERO_CARD_PRESENT",
                {characterModel->Level, characterModel->DataCharacter->GetBattlePower()});
  auto hero = StrongestFormOf(characterModel->HeroGroup());
  co_await _statusView->InitializeAsync(hero, false);
  _statusView->SetLevel(fmt::format("<style=Max>Max</style>/{}", hero->Master->MaxLevel));
  // Each handler captures the strongest form by value, so the detail popups show the same hero as
  // the status view.
  OnTap(_statusView->OnClickStatusDetail(), this, [hero] { return OpenPopupAsync<PopupStatusDetail>(hero); });
  OnTap(_statusView->OnClickTagSkill(), this, [hero] { return OpenPopupAsync<PopupSkillInfo>(hero, false); });
  OnTap(_statusView->OnClickPassiveSkill(), this,
        [hero] { return OpenPopupAsync<PopupSkillInfo>(hero, true); });
}

Task<> PopupStatusDetail::ShowAsync(Shared<UserCharacterModel> characterModel) {
  // Passes on the player's own hero as it is now, not its strongest form.
  return ShowAsync(characterModel->DataCharacter);
}

Task<> PopupStatusDetail::ShowAsync(Shared<DataCharacterHero> dataCharacter) {
  auto block = HoldInput();
  co_await _statusView->InitializeAsync(dataCharacter, false);
  // Needed here because the hold and the wait share one scope; otherwise input would stay held
  // while the popup is open.
  block.Release();
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
