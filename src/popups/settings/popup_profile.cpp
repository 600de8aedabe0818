/*
 * Fills the three pages of the popup, puts them under one row of tabs, waits until the popup is
 * done, and then hands the edited user data to the use case if that holds a model.
 */
#include "popups/settings/popup_profile.h"

namespace Korvane {

REGISTER_COMPONENT(PopupProfile);

Task<> PopupProfile::ShowAsync(std::shared_ptr<UserDataModel> userDataModel, ProfileImagePacket profileImage,
                               std::function<void(ProfileChange)> changeShowwindowCharacter) {
  _profile->Initialize(userDataModel, profileImage, std::move(changeShowwindowCharacter),
                       [this](bool hasNew) { _toggleController->SetRedDot(0, hasNew); });
  _setting->Initialize();
  _service->Initialize();
  // The order here is that of the tabs, so the profile page is tab 0, the one whose red dot is set
  // above.
  std::vector<Ptr<Object>> pages{&_profile->Host(), &_setting->Host(), &_service->Host()};
  Ui::Tabs(_toggleController, 0, [pages](int tab) { Ui::ShowOnly(pages, tab); });
  co_await ShowAndWaitAsync();
  if (UserDataUseCase().GetModel()) UserDataUseCase().Update(*userDataModel);
}

}  // namespace Korvane
