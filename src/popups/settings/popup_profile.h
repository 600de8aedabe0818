#pragma once

#include "popups/settings/popup_profile_service_view.h"
#include "popups/settings/popup_profile_setting_view.h"
#include "popups/settings/popup_profile_view.h"

namespace Korvane {

// The player's profile, settings and account.
class PopupProfile final : public PopupBase {
  COMPONENT(PopupProfile, PopupBase)
  SETTINGS((Ptr<PopupProfileView>, _profile), (Ptr<PopupProfileSettingView>, _setting),
           (Ptr<PopupProfileServiceView>, _service), (Ptr<ToggleController>, _toggleController))
 public:
  // The callback hears of what was saved.
  Task<> ShowAsync(std::shared_ptr<UserDataModel> userDataModel, ProfileImagePacket profileImage,
                   std::function<void(ProfileChange)> changeShowwindowCharacter);
};

}  // namespace Korvane
