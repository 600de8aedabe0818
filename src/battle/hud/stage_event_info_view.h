#pragma once

#include "battle/views/relic_cards.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "master/battle_masters.h"

namespace Korvane {

class DataCharacterHero;

// Somebody in an event's room speaks to the player and waits for a yes or a no. The hero is safe meanwhile.
class StageEventInfoView : public Component {
  COMPONENT(StageEventInfoView, Component)
  SETTINGS((Ptr<Label>, _npcText), (Ptr<Label>, _desc), (Ptr<Button>, _yes), (Ptr<Button>, _no),
           (Ptr<CanvasGroup>, _root), (Ptr<Object>, _randomRewardRoot), (Ptr<Label>, _randomRewardTitle),
           (Ptr<Label>, _randomRewardDesc), (Ptr<Label>, _textYes), (Ptr<Label>, _textNo),
           (Ptr<AnimationClipPlayer>, _animation), (Ptr<Object>, _characterSpine),  // holds the hero's figure
           (Ptr<Object>, _relicListRoot), (Ptr<Object>, _relicListIconRoot),
           (Ptr<RelicIconViewItem>, _relicIconView), (Ptr<Object>, _bonusRoot), (Ptr<Label>, _bonusText),
           (Ptr<Object>, _penaltyRoot), (Ptr<Label>, _penaltyText), (Ptr<Object>, _conceptRoot),
           (Ptr<Label>, _conceptText))
 public:
  Subject<bool> OnClick;  // true for yes

  // With `isShowRelicPick` it shows the relics, else it only promises some.
  Task<> InitializeAsync(Shared<DataCharacterHero> hero, Row<StageEventScriptMaster> master,
                         std::vector<Shared<DataHeroSkill>> dataList, bool isShowRelicPick, int price);
  void Show() { ShowAsync().Forget(); }
  Task<> ShowAsync();
  Task<> HideAsync();
  void SetBonus(std::string text);
  void SetPenalty(std::string text);
  void SetConcept(std::string text);

 protected:
  void OnCreated() override;

 private:
  Task<> AddRelicAsync(Shared<DataHeroSkill> relic);
};

}  // namespace Korvane
