/*
 * Fills the player's badge and opens the profile popup from it. InitializeAsync subscribes to the
 * user model, so that later changes of level and name reach the button, and binds the tap to
 * ShowProfile. That fetches the profile, waits for the popup and then refreshes the red dot.
 */
#include "scenes/lobby/user_info_view.h"

#include "api/user/user_endpoints.h"
#include "common/presenter/taps.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/equipment/data_cosmetic.h"
#include "master/reward_masters.h"
#include "popups/settings/popup_profile.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(UserInfoView);

namespace {

// An id without a master row falls back to the first row of the wanted type; without such a row
// the icon is empty.
Icon CosmeticOf(int id, E_CosmeticType type) {
  auto row = CosmeticMaster::GetOrDefault(id);
  if (!row) row = CosmeticMaster::First<&CosmeticMaster::Type>(EnumName(type));
  return row ? Icon::Of(DataCosmetic(row->Id)) : Icon();
}

}  // namespace

Task<> UserInfoView::InitializeAsync(UserPtr userDataModel,
                                     std::function<void(ProfileChange)> changeShowwindowCharacter) {
  // The subscription serves later changes; the SetName after it shows the present level without
  // waiting for one. The second number of the pair is the level.
  userDataModel->OnUpdateExp
      .Subscribe(
          [this](const std::pair<int, int>& exp) { _profileButton->SetName(std::to_string(exp.second)); })
      .AddTo(*this);
  _profileButton->SetName(std::to_string(userDataModel->Level));
  userDataModel->OnChangeUserName
      .Subscribe([this](const std::string& name) { _profileButton->SetDesc(name); })
      .AddTo(*this);
  _profileButton->SetDesc(userDataModel->UserName());
  UpdateRedDot();
  // Not awaited, so initialization ends without waiting for the frame's image.
  LoadImageAsync(userDataModel->ProfileRevenantIndex, userDataModel->ProfileFrameIndex).Forget();
  // The lambda copies the model pointer and the callback, because it outlives this call.
  OnTap(_profileButton, this, [=, this] { return ShowProfile(userDataModel, changeShowwindowCharacter); });
  return Task<>::FromResult();
}

Task<> UserInfoView::ShowProfile(UserPtr userDataModel,
                                 std::function<void(ProfileChange)> changeShowwindowCharacter) {
  auto profile = co_await Api::User::GetProfile::Request().ConnectAsync();
  if (!profile) co_return;
  // Stored before the popup opens, so the popup can already read it.
  GameDataManager::Instance().IsShowCoupon = profile->EnableCouponButton;
  co_await OpenPopupAsync<PopupProfile>(userDataModel, profile->ProfileImages, changeShowwindowCharacter);
  // What was seen in the popup may have changed the alerts.
  UpdateRedDot();
}

Task<> UserInfoView::LoadImageAsync(int iconIndex, int frameIndex) {
  _profileButton->SetIcon(CosmeticOf(iconIndex, E_CosmeticType::ProfileImage));
  co_await UIExtension::LoadIconAsync(_profileFrame, CosmeticOf(frameIndex, E_CosmeticType::ProfileFrame));
}

void UserInfoView::UpdateRedDot() {
  if (!_profileButton) return;  // the lobby was left meanwhile
  _profileButton->SetRedDot(GameRedDotManager::Instance().Has(
      {E_AlertType::ProfileImage, E_AlertType::ProfileFrame, E_AlertType::ProfileLobbyCharacter}));
}

}  // namespace Korvane
