/*
 * Declares the two views that fill in SummonResultView's steps: Prepare sets up a haul, NextButton
 * moves it on, and OnStagingEvent answers events named in the animations. The hero view also works
 * on each frame, to let the door follow the slider.
 */
#pragma once

#include "engine/ui/slider.h"
#include "scenes/summons/summon_hero_cards.h"
#include "scenes/summons/summon_result_view.h"
#include "ui/icons/equip_icon_view.h"

namespace Korvane {

// The player pulls a door open, and heroes step out of it.
class ScSummonsCharacterView final : public SummonResultView {
  COMPONENT(ScSummonsCharacterView, SummonResultView)
  SETTINGS((Ptr<Slider>, _aniSlider), (std::vector<Ptr<ScSummonsCharacterItemInfo>>, _resultCharacters),
           (Ptr<ScSummonsCharacterOnceInfo>, _onceResultCharacter))
 protected:
  void OnFrame() override;
  // The door's sounds loop and would otherwise go on after the view.
  void OnDestroyed() override { EndOpening(); }

 private:
  void Prepare() override;
  void NextButton() override;
  void OnStagingEvent(const std::string& name) override;
  void EndOpening() override;
  void OnChangeAnimationValue(float pulled);
  Task<> LoadCharacter();
};

// A tap brings the hammer down, and equipment leaps from the anvil.
class ScSummonsEquipmentView final : public SummonResultView {
  COMPONENT(ScSummonsEquipmentView, SummonResultView)
  SETTINGS((Ptr<Animator>, _weaponAnimator), (std::vector<Ptr<EquipIconView>>, _resultEquips),
           (Ptr<EquipIconView>, _onceResultEquip), (Ptr<Label>, _onceResultName),
           (Ptr<Object>, _effectNormalObj), (Ptr<Object>, _effectSpecialObj))
 private:
  void Prepare() override;
  void NextButton() override;
  void OnStagingEvent(const std::string& name) override;
  void Open();

  // Kept from NextButton for the event PlayOpenSound, which carries only its name.
  int _shownRarity = 0;
};

}  // namespace Korvane
