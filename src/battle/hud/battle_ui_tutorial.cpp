/*
 * Adapts the battle interface to the tutorial: its own animator graph, the texts of the current
 * lesson and a button to skip it. SetTutorialUI needs a running battle with its party, for it
 * follows the controlled hero and listens to battle events that show or hide the button. A tap on
 * it leads through a question to OnSkipTutorial.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/floating_element.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/localization/localize.h"
#include "common/presenter/taps.h"
#include "core/app.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"

// The battle's interface while the player learns.
namespace Korvane {

void BattleUI::SetTutorialUI() {
  // The graph is exchanged before "SceneIn" is set, so the trigger reaches the tutorial's graph.
  if (_animatorControllerTutorial) _commonUIAnimator->SetGraph(_animatorControllerTutorial);
  _commonUIAnimator->SetTrigger("SceneIn");

  auto battle = BattleManager::Instance();
  auto& party = *battle->PlayerManager;
  // The follower stops when it is destroyed, so the member has to hold on to it.
  _chargeMaskFollow = FloatingElementByUICamera::Over(&party.ControlHero()->Host(), *_chargeMask);
  OnTap(_tutorialSkipButton, this, &BattleUI::AskSkipTutorial);

  // A hero's tag skill brings the button; a stage change, a swap or the end of the game takes it
  // away.
  auto hide = [this] { HideTutorialSkipButton(); };
  battle->Stage->OnEnterExit.Subscribe(hide).AddTo(*this);
  battle->OnGameEnd.Subscribe(hide).AddTo(*this);
  battle->OnSwapCharacter.Subscribe(hide).AddTo(*this);
  for (auto* hero : {party.ControlHero(), party.SubHero()})
    if (hero) hero->OnTagSkill.Subscribe([this] { ShowTutorialSkipButton(); }).AddTo(*this);
}

Task<> BattleUI::AskSkipTutorial() {
  bool isSure = co_await Ui::AskAsync({.title = Localize::Get("UI_SHOP_TXT_0074"),
                                       .desc = Localize::Get("UI_TUTORIAL_POPUP_SKIP_DESC"),
                                       .yes = Localize::Get("SYSTEM_POPUP_CONFIRM"),
                                       .no = Localize::Get("UI_SHOP_TXT_0077")});
  // The interface can go away while the question is open, so members are touched only after this
  // check.
  if (!isSure || !Alive()) co_return;
  HideTutorialSkipButton();
  OnSkipTutorial.Publish();
}

void BattleUI::ShowTutorialSkipButton() { Ui::Show(_tutorialSkipButton); }
void BattleUI::HideTutorialSkipButton() { Ui::Hide(_tutorialSkipButton); }

void BattleUI::InitializeTutorialInfoView(std::string titleKey, std::string descriptionKey,
                                          std::string goalDescriptionKey, bool ShowCount) {
  Ui::Localized(_tutorialTitle, titleKey);
  Ui::Localized(_tutorialDesc, descriptionKey);
  // Title and description are joined without a separator; any space between them has to come from
  // the localized texts.
  Ui::Text(_tutorialGoalTitle, Localize::Get(titleKey) + Localize::Get(descriptionKey));
  Ui::Localized(_tutorialGoalDesc, goalDescriptionKey);
  Ui::Show(_tutorialGoalCount, ShowCount);
}

void BattleUI::UpdateTutorialInfoView(int currentCount, int maxCount) {
  Ui::Text(_tutorialGoalCount, fmt::format("{}/{}", currentCount, maxCount));
}

void BattleUI::SetAnimatorTutorialType(int tutorialType) {
  _commonUIAnimator->SetInt("TutorialType", tutorialType);
}
void BattleUI::SetAnimatorTutorialEvent() { _commonUIAnimator->SetTrigger("Event"); }
void BattleUI::SetTutorialBlocker(bool enable) { Ui::Show(_tutorialBlocker, enable); }

}  // namespace Korvane
