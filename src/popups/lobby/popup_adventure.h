#pragma once

#include "common/navigation/game_popups.h"
#include "data/config/global_config.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// What the adventure gathers in some minutes, with the floors that are cleared.
struct AdventureYield {
  static AdventureYield Of(int minutes);

  std::vector<DataItem> Items;      // each kind once
  float GoldRate = 0, ExpRate = 0;  // in ten minutes
};

// The rewards that gather while the player is away.
class PopupAdventure final : public PopupBase, public IPopupAdventure {
  COMPONENT(PopupAdventure, PopupBase)
  SETTINGS((Ptr<Label>, _bestClearFloor), (Ptr<Image>, _character), (Ptr<Label>, _time),
           (Ptr<Label>, _rewardGold), (Ptr<Label>, _rewardExp), (Ptr<ItemIconView>, _itemIconBase),
           (Ptr<Object>, _empty), (Ptr<UIButton>, _quickRewardButton), (Ptr<UIButton>, _rewardButton),
           (Ptr<Button>, _infoButton))
 public:
  Task<bool> ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                       std::shared_ptr<UserRecoveryModel> recoveryModel) override;

 private:
  TimeSpan Elapsed() const;
  bool CanCollect() const { return _user->AdventureReadyAt() <= ServerTime::NowDateTime(); }
  void Tick();
  void RenewQuickCounts();
  void ShowYield(int minutes);

  Task<> CollectAsync();
  Task<> CollectQuicklyAsync();
  Task<> RestartAsync();
  Task<> PresentAsync(int levelBefore, std::vector<Reward> rewards);

  std::shared_ptr<UserDataModel> _user;
  std::shared_ptr<UserRecoveryModel> _stamina;
  AdventureConfig _config;
  std::optional<int> _shownMinutes;
  bool isRewarded = false;
};

// Some hours' rewards at once, for an advert or for stamina. Its opener carries the choice out.
class PopupAdventureQuick final : public PopupBase {
  COMPONENT(PopupAdventureQuick, PopupBase)
  SETTINGS((Ptr<ItemIconView>, _itemIconBase), (Ptr<UIButton>, _freeButton),
           (Ptr<UIBuyButton>, _staminaButton))
 public:
  enum class Choice { None = Dismissed, Advert = 1, Stamina };
  Task<Choice> ShowAsync(int remainAd, int remainStamina, QuicklyPickup quicklyPickup);

 private:
  void Choose(Choice choice, int remaining);
};

}  // namespace Korvane
