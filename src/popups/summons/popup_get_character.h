/*
 * Declares the popup that compares a newly gained hero with the one before it. ShowAsync is the
 * entry: it fills the paired power and level labels, awaits ShowHeroAsync for the name, icons,
 * skills and portrait of the new hero, and finishes once the popup has been closed.
 */
#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "popups/summons/portrait_stand.h"
#include "ui/icons/small_icon_views.h"
#include "ui/status/tag_skill_info_view.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

// A hero that the player has just got, beside the one whose place it takes.
class PopupGetCharacter final : public PopupBase {
  COMPONENT(PopupGetCharacter, PopupBase)
  SETTINGS((Ptr<PortraitStand>, _spineParent), (Ptr<RarityIconView>, _rarityIconView), (Ptr<Label>, _name),
           (Ptr<WeaponIconView>, _weaponIconView), (Ptr<TagSkillInfoView>, _tagSkillView),
           (Ptr<TagSkillInfoView>, _tagPassiveView), (Ptr<Label>, _beforeBattlePower),
           (Ptr<Label>, _afterBattlePower), (Ptr<Label>, _beforeMaxLevel), (Ptr<Label>, _afterMaxLevel))
 public:
  Task<> ShowAsync(Shared<UserCharacterModel> beforeModel, Shared<UserCharacterModel> newModel);

 private:
  Task<> ShowHeroAsync(Shared<UserCharacterModel> model);
};

}  // namespace Korvane
