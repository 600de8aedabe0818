#include "battle/popups/popup_relic_shop_invasion.h"

#include "battle/driver/battle_manager.h"
#include "battle/hud/relic_offer.h"
#include "battle/party/player_manager.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "data/run/data_relic_prob_main.h"
#include "engine/core/loop.h"
#include "framework/presentation/input/input_block_controller.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRelicShopInvasion);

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

Task<> PopupRelicShopInvasion::InitializeAsync(std::shared_ptr<DataStageRoomInvasion> dataStage,
                                               int skillGroupId) {
  SetDisableBackKey(true);
  MakeOffer(*dataStage, skillGroupId);
  _readers = RelicReaders::OfParty();
  _limitBuyCount = dataStage->SelectSkillLimit();
  ShowSelection();
  for (size_t i = 0; i < CardCount(); ++i) {
    auto card = _relicItems[i];
    co_await card->InitializeAsync(_relics[i], _readers.IsLongRangeMain);
    card->OnClick().Subscribe([this, card] { OnTap(*card); }).AddTo(*this);
  }
  co_await ShowOwnedAsync();
  AddCloseTask(_completionSource.GetTask(), 0);
  _obtainButton->OnClickEvent().Subscribe([this] { Obtain(); }).AddTo(*this);
  _rangeSwitch->Changes().Subscribe([this] { FlipAsync().Forget(); }).AddTo(*this);
  _readers.ShowSwitch(*_rangeSwitchRoot, *_rangeSwitch, std::ranges::any_of(_relics, [](auto& item) {
    return item.RangeType == E_RelicRangeType::Common;
  }));
}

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
  SoundExtension::Play(E_Se::Relic_Shuffle);
  Show(true);
  battle->SaveRelicShopData();
  co_await Delay(0.5, Clock::Unscaled);
  for (size_t i = 0; i < std::min(_cardAnimators.size(), _relics.size()); ++i) {
    _cardAnimators[i]->ResetTrigger("Select");
    _cardAnimators[i]->SetTrigger("Select");
    co_await Delay(0.25, Clock::Unscaled);
  }
  InputBlockController::ForceRelease();
  co_await WaitInputAsync();
  co_await HideAsync();
  battle->ResetRelicShopData();
  battle->SaveRelicShopData();
  co_return _selectedRelics;
}

void PopupRelicShopInvasion::OnTap(RelicShopInvasionViewItem& card) {
  auto chosen = std::ranges::find(_selectedRelics, card.Data);
  if (chosen != _selectedRelics.end()) {
    card.Unselect();
    _selectedRelics.erase(chosen);
  } else {
    if (static_cast<int>(_selectedRelics.size()) >= _limitBuyCount && !_selectedRelics.empty()) {
      for (auto& other : _relicItems)
        if (other->Data == _selectedRelics.front()) other->Unselect();
      _selectedRelics.erase(_selectedRelics.begin());
    }
    _selectedRelics.push_back(card.Data);
    card.Select();
  }
  ShowSelection();
}

void PopupRelicShopInvasion::ShowSelection() {
  int count = static_cast<int>(_selectedRelics.size());
  _obtainLimitCount->text = Localize::Get("POPUP_RELICSTORE_CHOICE_LIMIT_COUNT", {count, _limitBuyCount});
  _obtainButton->SetButtonType(count > 0 && count >= _limitBuyCount ? E_ButtonType::Enable
                                                                    : E_ButtonType::Disable);
}

void PopupRelicShopInvasion::Obtain() {
  if (_selectedRelics.empty())
    App::Popup->ShowToastMessage("TOASTMSG_SELECT_RELIC");
  else if (static_cast<int>(_selectedRelics.size()) < _limitBuyCount)
    App::Popup->ShowToastMessage("TOASTMSG_RELICSTORE_CHOICE_LIMIT_COUNT");
  else
    _completionSource.Set();
}

Task<> PopupRelicShopInvasion::FlipAsync() {
  SoundExtension::Play(E_Se::Touch);
  auto block = InputBlockController::BlockWithUsing();
  std::vector<Task<>> flips;
  for (size_t i = 0; i < CardCount(); ++i) flips.push_back(_relicItems[i]->Flip(1, true));
  co_await WhenAll(flips);
}

}  // namespace Korvane
