#pragma once

#include "popups/settings/profile_change.h"
#include "ui/buttons/ui_button.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

// The player's badge: his picture in its frame, his level and his name. It opens his profile.
class UserInfoView : public Component {
  COMPONENT(UserInfoView, Component)
  SETTINGS((Ptr<UIButton>, _profileButton), (Ptr<Image>, _profileFrame))
 public:
  using UserPtr = std::shared_ptr<UserDataModel>;

  // The profile calls that when the lobby's hero or the picture has changed.
  Task<> InitializeAsync(UserPtr userDataModel, std::function<void(ProfileChange)> changeShowwindowCharacter);
  // Those that don't exist become the first ones.
  Task<> LoadImageAsync(int iconIndex, int frameIndex);
  void UpdateRedDot();

 private:
  Task<> ShowProfile(UserPtr userDataModel, std::function<void(ProfileChange)> changeShowwindowCharacter);
};

}  // namespace Korvane
