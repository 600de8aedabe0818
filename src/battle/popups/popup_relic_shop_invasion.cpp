/*
 * Draws invasion skills as cards and returns the ones the player takes. InitializeAsync makes the
 * offer, sets the limit and loads the cards and the icons of the owned skills; ShowAsync then
 * reveals the cards and waits for the obtain button. If nothing could be drawn, the popup isn't
 * shown and an empty choice comes back. BattleManager holds the offered ids while the player
 * chooses.
 */
#include "battle/popups/popup_relic_shop_invasion.h"

#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/views/relic_offer.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "data/run/data_relic_prob_main.h"
#include "engine/core/delay_while_alive.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRelicShopInvasion);

// Clears the stored ids and draws anew on every call. _relics is only added to, so this belongs
// once in the life of a popup.
void PopupRelicShopInvasion::MakeOffer(const DataStageRoomInvasion& dataStage, int skillGroupId) {
  auto battle = BattleManager::Instance();
  battle->RelicShopSkillIds.clear();
  for (auto& skill : DataRelicProbMain::PickSoulSkill(battle->PlayerManager->InvasionSkills(),
                                                      dataStage.SelectSkillCount(), skillGroupId)) {
    auto relic = std::make_shared<DataHeroSkill>(skill.HeroSkillId);
    _relics.push_back({relic, skill, RangeTypeOf(*relic)});
    battle->RelicShopSkillIds.push_back(skill.HeroSkillId);
  }
}

Task<> PopupRelicShopInvasion::InitializeAsync(Shared<DataStageRoomInvasion> dataStage, int skillGroupId) {
  SetDisableBackKey(true);
  MakeOffer(*dataStage, skillGroupId);
  _readers = RelicReaders::OfParty();
  // Follows MakeOffer, since CardCount depends on _relics.
  _selection.SetLimit(dataStage->SelectSkillLimit(), CardCount());
  _selection.Show(_obtainLimitCount, *_obtainButton);
  for (size_t i = 0; i < CardCount(); ++i) {
    auto card = _relicItems[i];
    co_await card->InitializeAsync(_relics[i], _readers.IsLongRangeMain);
    card->OnClick().Subscribe([this, card] { Choose(*card); }).AddTo(*this);
  }
  co_await ShowOwnedAsync();
  AddCloseTask(_completionSource.GetTask(), 0);
  _obtainButton->OnClickEvent()
      .Subscribe([this] {
        if (_selection.Confirm()) _completionSource.Set();
      })
      .AddTo(*this);
  _rangeSwitch->Changes()
      .Subscribe([this] { FlipCardsAsync({_relicItems.begin(), _relicItems.end()}).Forget(); })
      .AddTo(*this);
  bool isAnyForAll =
      std::ranges::any_of(_relics, [](auto& item) { return item.RangeType == E_RelicRangeType::Common; });
  _readers.ShowSwitch(_rangeSwitchRoot, *_rangeSwitch, isAnyForAll);
}

// Two counters run through one list: a LevelUp, another type and a LevelUp land in soul 0, weapon
// 0 and soul 1. Skills beyond the last icon are skipped.
Task<> PopupRelicShopInvasion::ShowOwnedAsync() {
  size_t souls = 0, weapons = 0;
  for (auto skill : BattleManager::Instance()->PlayerManager->InvasionSkills()) {
    bool isSoul = skill.Type == E_InvasionSkillType::LevelUp;
    auto& icons = isSoul ? _soulSkillList : _weaponSkillList;
    size_t index = isSoul ? souls++ : weapons++;
    if (index < icons.size()) co_await icons[index]->InitializeAsync(skill);
  }
}

Task<std::vector<DataRelicShopInvasionItem>> PopupRelicShopInvasion::ShowAsync() {
  auto battle = BattleManager::Instance();
  // With every skill at its top there is nothing to choose.
  if (CardCount() > 0) {
    SoundExtension::Play(E_Se::Relic_Shuffle);
    Show(true);
    battle->SaveRelicShopData();
    auto block = HoldInput();  // what is taken now would be dropped by a later tap
    co_await RevealCardsAsync();
    // Frees the input that block still holds, or the obtain button couldn't be tapped.
    InputBlockController::ForceRelease();
    co_await WaitInputAsync();
  }
  auto chosen = _selection.Items<RelicShopInvasionViewItem>();
  App::Popup->ShowLoading(false);
  co_await HideAsync();
  battle->ResetRelicShopData();
  battle->SaveRelicShopData();
  co_return chosen;
}

Task<> PopupRelicShopInvasion::RevealCardsAsync() {
  co_await DelayWhileAlive(0.5, Clock::Unscaled);
  for (size_t i = 0; i < std::min(_cardAnimators.size(), _relics.size()); ++i) {
    // Drops a "Select" that may still be pending, so that the card starts from a fresh one.
    _cardAnimators[i]->ResetTrigger("Select");
    _cardAnimators[i]->SetTrigger("Select");
    co_await DelayWhileAlive(0.25, Clock::Unscaled);
  }
}

void PopupRelicShopInvasion::Choose(RelicCardBase& card) {
  _selection.Toggle(card);
  _selection.Show(_obtainLimitCount, *_obtainButton);
}

}  // namespace Korvane
