/*
 * Runs the popups that offer relics free of charge or for a penalty, and the one that describes a
 * single relic. The offering popups are filled first, which sets up cards, buttons and the range
 * switch, and shown later; showing starts the popup, lets the speech bubble talk meanwhile and
 * ends with the answer. RelicReaders decides which text the cards start with and whether the
 * switch appears.
 */
#include "battle/popups/relic_choice.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_selection.h"
#include "battle/room/battle_manager.h"
#include "battle/views/relic_offer.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRelicSelect);
REGISTER_COMPONENT(PopupRelicInvasion);
REGISTER_COMPONENT(PopupRelicDeathCall);
REGISTER_COMPONENT(PopupRelicDetail);

// Needs a running battle with a controlled hero. A long-range main hero with a close-range partner
// gives {true, true}; without a partner Differ stays false.
RelicReaders RelicReaders::OfParty() {
  auto& party = *BattleManager::Instance()->PlayerManager;
  bool isLongRange = party.ControlHero()->IsLongRangeWeaponType();
  auto* sub = party.SubHero();
  return {isLongRange, sub && sub->IsLongRangeWeaponType() != isLongRange};
}

void RelicReaders::ShowSwitch(const Ptr<Object>& root, Toggle& rangeSwitch, bool isAnyForAll) const {
  Ui::Show(root, Differ && isAnyForAll);
  // Set silently because the callers have already subscribed to the switch and filled the cards
  // with the main hero's text; a change event here would flip them away from it.
  rangeSwitch.SetSilently(!IsLongRangeMain);
}

// ── Speech ──

void RelicSpeechBubble::Hide(const Ptr<TypewriteText>& text) {
  // The subscription goes first, so that stopping the text can't schedule another hide through it.
  _typed.Dispose();
  if (text) text->StopTypewriting();
  Ui::ShowBlockOf(text, false);
}

// A new call drops the line still waiting to start, even when the new line is null. With a start
// delay of 1 and a delete delay of 3, the bubble appears after 1 and goes 3 after the typing has
// ended. The delays use unscaled time, so they also pass while game time stands still.
void RelicSpeechBubble::Say(const Ptr<TypewriteText>& text, Row<InterfaceDialogueMaster> line) {
  _startDelay.Cancel();
  if (!line || !text) return;
  _startDelay = DelayedCall(
      line->TextStartDelay,
      [this, text, line] {
        // The hide of the previous line may still be pending and would close the bubble in the
        // middle of this one.
        _deleteDelay.Cancel();
        _typed.Dispose();
        // Subscribed before the typing starts, so that a text that ends at once still gets its
        // hide.
        _typed = text->OnComplete().First().Subscribe([this, text, line] {
          _deleteDelay = DelayedCall(line->TextDeleteDelay, [this, text] { Hide(text); }, Clock::Unscaled);
          _deleteDelay.AddTo(*text);
        });
        Ui::ShowBlockOf(text, true);
        text->StartTypewritingAsync(Localize::Get(line->DialogueKey), line->TextSpeed, false).Forget();
      },
      Clock::Unscaled);
  _startDelay.AddTo(*text);
}

// Null means that there is nothing to say, which Say accepts. Only the first line of a group is
// used.
static Row<InterfaceDialogueMaster> ConceptLine(const Row<StageEventScriptMaster>& script) {
  if (!script || script->ConceptTextGroup.empty()) return nullptr;
  return InterfaceDialogueMaster::First<&InterfaceDialogueMaster::GroupKey>(script->ConceptTextGroup);
}

// ── One of a few ──

Task<> RelicChoiceBase::OfferAsync(Relics selectSkills) {
  if (_contentsCanvasGroup) _contentsCanvasGroup->alpha = 0;
  _selectButton->SetButtonType(E_ButtonType::Disable);
  _selectButton->OnClickEvent().Subscribe([this] { Confirm(); }).AddTo(*this);

  auto readers = RelicReaders::OfParty();
  bool isAnyForAll = false;
  // Spare views are hidden: with three views and two skills the third one goes, and the loop below
  // fills indices 0 and 1.
  for (size_t i = 0; i < _relicItems.size(); ++i) Ui::Show(_relicItems[i], i < selectSkills.size());
  for (size_t i = 0; i < std::min(_relicItems.size(), selectSkills.size()); ++i) {
    auto offer = FreeOffer(selectSkills[i]);
    isAnyForAll |= offer.RangeType == E_RelicRangeType::Common;
    auto card = _relicItems[i];
    co_await card->InitializeAsync(offer, readers.IsLongRangeMain);
    card->OnClick().Subscribe([this, card] { Select(card.Get()); }).AddTo(*this);
  }
  _rangeSwitch->Changes()
      .Subscribe([this] { FlipCardsAsync({_relicItems.begin(), _relicItems.end()}).Forget(); })
      .AddTo(*this);
  // Comes last because isAnyForAll is known only after the whole offer has been gone through.
  readers.ShowSwitch(_rangeSwitchRoot, *_rangeSwitch, isAnyForAll);
}

void RelicChoiceBase::Confirm() {
  // An empty skill means that no card was tapped yet; the popup then stays open.
  if (_selectedRelic.HeroSkill)
    Close(Confirmed);
  else
    App::Popup->ShowToastMessage("TOASTMSG_SELECT_RELIC");
}

void RelicChoiceBase::Select(RelicShopViewItem* card) {
  if (!card) {
    LogError("RelicShopViewItem not available");
    return;
  }
  // Tapping the chosen card again keeps it, unlike in RelicSelection::Toggle, which gives it back.
  if (card->IsSelected()) return;
  _selectedRelic = card->Data;
  for (auto& other : _relicItems) other->Unselect();
  card->Select();
  _selectButton->SetButtonType(E_ButtonType::Enable);
}

Task<DataRelicShopItem> RelicChoiceBase::ChooseAsync() {
  SetDisableBackKey(true);
  // Started here but awaited only after the fade has begun; awaiting it at once would hold the
  // fade back until the popup closes.
  auto closed = ShowAndWaitAsync();
  if (_contentsCanvasGroup)
    Tween::To(*_contentsCanvasGroup, &CanvasGroup::alpha, 1, 0.2f).SetClock(Clock::Unscaled);
  co_await closed;
  co_return _selectedRelic;
}

Task<> PopupRelicSelect::InitializeAsync(Row<StageEventScriptMaster> scriptMaster, Relics selectSkills) {
  SetBackKeyLock(false);  // it waits unseen until the dog is caught; meanwhile the key pauses the battle
  _bubble.Hide(_typewriteText);
  if (scriptMaster) {
    Ui::Localized(_name, scriptMaster->NpcNameKey);
    Ui::Localized(_desc, scriptMaster->MainTextKey);
  }
  return OfferAsync(std::move(selectSkills));
}

Task<DataRelicShopItem> PopupRelicSelect::ShowAsync(Row<StageEventScriptMaster> scriptMaster) {
  // The popup starts before the line is scheduled, and its task is returned without waiting, so
  // the speech runs while the player chooses.
  auto choice = ChooseAsync();
  _bubble.Say(_typewriteText, ConceptLine(scriptMaster));
  return choice;
}

// ── One for a penalty ──

Task<> PopupRelicDeathCall::InitializeAsync(Row<StageEventScriptMaster> scriptMaster,
                                            Shared<DataHeroSkill> selectSkill, std::string penalty) {
  SetDisableBackKey(true);
  _bubble.Hide(_typewriteText);
  if (scriptMaster) {
    Ui::Localized(_name, scriptMaster->NpcNameKey);
    Ui::Localized(_desc, scriptMaster->MainTextKey);
  }
  Ui::Text(_penalty, std::move(penalty));
  CloseOn(_yesButton, Confirmed);

  auto readers = RelicReaders::OfParty();
  auto offer = FreeOffer(std::move(selectSkill));
  // Has to be read before the offer is moved into the card.
  bool isForAll = offer.RangeType == E_RelicRangeType::Common;
  co_await _relicItem->InitializeAsync(std::move(offer), readers.IsLongRangeMain);
  _rangeSwitch->Changes().Subscribe([this] { FlipCardsAsync({_relicItem}).Forget(); }).AddTo(*this);
  readers.ShowSwitch(_rangeSwitchRoot, *_rangeSwitch, isForAll);
}

Task<int> PopupRelicDeathCall::ShowAsync(Row<StageEventScriptMaster> scriptMaster) {
  SoundExtension::Play(E_Se::Event_Deathcall_Ring);
  auto answer = ShowAndWaitAsync();
  _bubble.Say(_typewriteText, ConceptLine(scriptMaster));
  return answer;
}

// ── One relic ──

Task<> PopupRelicDetail::ShowAsync(Shared<DataHeroSkill> heroSkill) {
  SetTitle(heroSkill->Name());
  auto battle = BattleManager::Instance();
  auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
  // Without a battle or a controlled hero the long-range text is used.
  Ui::Text(_desc, DescFor(*heroSkill, !hero || hero->IsLongRangeWeaponType()));
  co_await _iconViewItem->InitializeAsync(heroSkill);
  co_await ShowAndWaitAsync();
}

Task<> PopupRelicDetail::OpenAsync(Shared<DataHeroSkill> heroSkill) {
  return OpenPopupAsync<PopupRelicDetail>(std::move(heroSkill));
}

}  // namespace Korvane
