#pragma once

#include "battle/popups/next_run.h"
#include "engine/anim/animator.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/popup/popup_base.h"
#include "master/world_masters.h"
#include "ui/buttons/ui_button.h"

// Small popups around the rooms of a battle.
namespace Korvane {

class UserDataModel;

// Covers the way from one room to the next. It outlives the scene: PopupManager::CreateLoadingRoomAsync makes
// it.
class LoadingRoom final : public PopupBase {
  COMPONENT(LoadingRoom, PopupBase)
 public:
  PopupLayer LayerRoot() const override { return PopupLayer::Custom; }
  Task<> ShowAsync();
  Task<> HideAsync() override;
};

// For a world that was cleared before: practice is free.
class PopupGloomriftRetry final : public PopupBase {
  COMPONENT(PopupGloomriftRetry, PopupBase)
  SETTINGS((Ptr<Button>, _yes), (Ptr<UIBuyButton>, _no))
 public:
  Task<NextRun::Answer> ShowAsync(Row<WorldMaster> worldMaster);
};

// Sells gems during a battle. True after a purchase.
class PopupBattleShop final : public PopupBase {
  COMPONENT(PopupBattleShop, PopupBase)
  SETTINGS((Ptr<Object>, _shopItemBase), (Ptr<Label>, _haveGem))
 public:
  Task<bool> ShowAsync(std::shared_ptr<UserDataModel> userModel);
};

// Goes when its animation is over.
class PopupCountdown final : public PopupBase {
  COMPONENT(PopupCountdown, PopupBase)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation))
 public:
  Task<> ShowAsync();
};

}  // namespace Korvane
