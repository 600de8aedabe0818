#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/floating_element.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "ui/kit/messages.h"

// The battle's interface while the player learns.
namespace Korvane {

void BattleUI::SetTutorialUI() {
  if (_animatorControllerTutorial) _commonUIAnimator->SetGraph(_animatorControllerTutorial);
  _commonUIAnimator->SetTrigger("SceneIn");

  auto battle = BattleManager::Instance();
  auto& party = *battle->PlayerManager;
  _chargeMaskFollow = FloatingElementByUICamera::Over(&party.ControlHero()->Host(), *_chargeMask);
  ButtonClickEventHelper::OnClickEvent(*_tutorialSkipButton, E_Se::Touch)
      .Subscribe([this] { AskSkipTutorial().Forget(); })
      .AddTo(*this);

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
  if (!isSure || !Alive()) co_return;
  HideTutorialSkipButton();
  OnSkipTutorial.Publish();
}

void BattleUI::ShowTutorialSkipButton() { _tutorialSkipButton->Host().SetActive(true); }
void BattleUI::HideTutorialSkipButton() { _tutorialSkipButton->Host().SetActive(false); }

void BattleUI::InitializeTutorialInfoView(std::string titleKey, std::string descriptionKey,
                                          std::string goalDescriptionKey, bool ShowCount) {
  _tutorialTitle->text = Localize::Get(titleKey);
  _tutorialDesc->text = Localize::Get(descriptionKey);
  _tutorialGoalTitle->text = _tutorialTitle->text + _tutorialDesc->text;
  _tutorialGoalDesc->text = Localize::Get(goalDescriptionKey);
  _tutorialGoalCount->Host().SetActive(ShowCount);
}

void BattleUI::UpdateTutorialInfoView(int currentCount, int maxCount) {
  if (_tutorialGoalCount && _tutorialGoalCount->Host().ActiveSelf())
    _tutorialGoalCount->text = fmt::format("{}/{}", currentCount, maxCount);
}

void BattleUI::SetAnimatorTutorialType(int tutorialType) {
  _commonUIAnimator->SetInt("TutorialType", tutorialType);
}
void BattleUI::SetAnimatorTutorialEvent() { _commonUIAnimator->SetTrigger("Event"); }
void BattleUI::SetTutorialBlocker(bool enable) { _tutorialBlocker->SetActive(enable); }

}  // namespace Korvane
