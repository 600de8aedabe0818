/*
 * Answers what the event badges ask about the account, from the repositories, GameDataManager and
 * the saved game data. The object keeps nothing of its own and looks things up at each call, so
 * its answers follow the current state. The constant at the end installs it in EventBadgeState
 * during static initialization, without a call from elsewhere.
 */
#include "userdata/state/event_badges.h"

#include "data/missions/event_badge_state.h"
#include "userdata/account/user_data_model.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

class AccountBadgeState final : public IEventBadgeState {
 public:
  std::vector<std::shared_ptr<ShopProductPacket>> ShopProducts(ShopMenuType menu) const override {
    std::vector<std::shared_ptr<ShopProductPacket>> products;
    // Sold out products stay in the list; only an ended sale takes one out.
    for (auto& item : ShopUseCase().GetAll(menu))
      if (!item->IsOver()) products.push_back(item->Product);
    return products;
  }
  bool IsMissionComplete(int eventMissionId) const override {
    // An id that isn't held, or that belongs to another type of mission, counts as not complete.
    auto mission = RepositoryMain::Instance().Mission.Get(eventMissionId);
    return mission && mission->MissionType == MissionType::Event &&
           mission->State == MissionStateType::Complete;
  }
  bool HasItemBadge(std::string_view key) const override { return Korvane::HasItemBadge(key); }
  std::shared_ptr<BingoGamePacket> BingoGame() const override {
    return GameDataManager::Instance().BingoGameData;
  }
  std::shared_ptr<MarbleGamePacket> MarbleGame() const override {
    return GameDataManager::Instance().MarbleGameData;
  }
  std::pair<DateTime, int> SpinEvent() const override {
    auto& spin = UserGameSaveData::Instance().SpinEvent;
    return {spin.Item1, spin.Item2};
  }
  int LastCompleteEventStoryId() const override {
    auto account = GetHeaderUserModel();
    return account ? account->LastCompleteEventStoryId : 0;
  }
  bool IsStoryOpen(std::string_view openType, int openValue) const override {
    auto account = GetHeaderUserModel();
    // A value below 1 sets no condition, so the story is open even without an account.
    if (openValue < 1) return true;
    if (openType == EnumName(MainStoryOpenType::AccountLevel)) return account && account->Level >= openValue;
    // An open type other than the two named here leaves the story open.
    return openType != EnumName(MainStoryOpenType::WorldClear) || UserWorldInfoUseCase().IsClear(openValue);
  }
};

const bool isSet = (EventBadgeState = std::make_unique<AccountBadgeState>(), true);

}  // namespace
}  // namespace Korvane
