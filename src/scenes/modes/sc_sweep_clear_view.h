#pragma once

#include "scenes/modes/sweep_roster.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// One of the conditions, as a hero without a face.
class ScSweepClearRecipeCard final : public Component {
  COMPONENT(ScSweepClearRecipeCard, Component)
  SETTINGS((Ptr<CharacterCardView>, _card), (Ptr<Label>, _needText))
 public:
  void SetRecipeCard(const SweepCondition& condition);
};

class ScSweepClearInventoryViewItem final : public Component {
  COMPONENT(ScSweepClearInventoryViewItem, Component)
  SETTINGS((Ptr<CharacterCardView>, _characterCardView), (Ptr<Object>, _characterCoolTimeObj),
           (Ptr<Label>, _characterCoolTimeText))
 public:
  void UpdateData(const SweepRoster::Candidate& candidate, bool isChosen);
};

// Lets the player choose two heroes for a sweep. The start and the advert are the presenter's.
class ScSweepClearView final : public Component {
  COMPONENT(ScSweepClearView, Component)
  SETTINGS((std::vector<Ptr<CharacterCardView>>, _mainCard, 2),
           (std::vector<Ptr<ScSweepClearRecipeCard>>, _recipeCard, 2), (Ptr<ScrollList>, _inventoryView),
           (Ptr<UIBuyButton>, _startButton), (Ptr<UIButton>, _startAdButton), (Ptr<Label>, _adCountText),
           (Ptr<UIButton>, _autoSettingButton), (Ptr<ItemIconView>, _tempItemIconView),
           (Ptr<Label>, _descText), (Ptr<Label>, _sweepTimeText), (Ptr<Label>, _entriesText))
 public:
  // Once. `countsEntries` is for worlds whose sweep takes one of today's entries.
  void Initialize(Row<WorldMaster> world, Row<SweepMaster> rules, bool countsEntries);
  // Frees both places and lists the heroes as they are now.
  void Reset();
  const SweepRoster& Roster() const { return _roster; }
  bool HasEntry() const;

 private:
  void ShowHeroes(bool fromFirst);
  void WaitForRested();
  void Toggle(const SweepRoster::Hero& hero);
  void ShowChoice();
  void UpdateButtons();

  Row<WorldMaster> _world;
  Row<SweepMaster> _rules;
  bool _countsEntries = false;
  SweepRoster _roster;
};

}  // namespace Korvane
