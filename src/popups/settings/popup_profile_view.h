#pragma once

#include "api/common/alert_type.h"
#include "data/packets/account_packets.h"
#include "popups/settings/profile_change.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// Pictures, frames or heroes to choose from.
struct PopupProfileData {
  struct Entry {
    int Id;
    Icon Picture;
    std::string LocationKey;  // of how it is obtained; empty for a hero
  };
  std::vector<Entry> All;
  std::vector<int> HasIds;
  int UseId = 0;
  E_AlertType Alert{};  // marks those that are new
};

class PopupProfileListView final : public Component {
  COMPONENT(PopupProfileListView, Component)
  SETTINGS((Ptr<UIButton>, _buttonBase),  // copied for each, with three looks: held, in use, not held
           (Ptr<Label>, _openCondition))
 public:
  Subject<int> OnClick;  // a new pick

  // Entries that the player holds come first.
  void Initialize(PopupProfileData data);
  // The id of the picked entry; before any pick, of the one in use.
  int Picked() const { return _pickedId != 0 ? _pickedId : _data.UseId; }
  bool IsChanged() const { return Picked() != _data.UseId; }
  bool HasNew() const;
  // The pick is in use from now on.
  void UpdateData();

 private:
  bool IsHeld(int id) const { return std::ranges::count(_data.HasIds, id) > 0; }
  void Pick(const PopupProfileData::Entry& entry);
  void ShowMarks();

  PopupProfileData _data;
  std::vector<Ptr<UIButton>> _buttons;
  int _pickedId = 0;
};

// The profile page: who the player is, and how he appears.
class PopupProfileView final : public Component {
  COMPONENT(PopupProfileView, Component)
  SETTINGS((Ptr<Image>, _characterIcon), (Ptr<Image>, _frameIcon), (Ptr<Label>, _rank),
           (Ptr<Label>, _percentText), (Ptr<Slider>, _exp), (Ptr<UIButton>, _username), (Ptr<UIButton>, _uid),
           (Ptr<PopupProfileListView>, _characterListView), (Ptr<PopupProfileListView>, _frameListView),
           (Ptr<PopupProfileListView>, _showwindowCharListView), (Ptr<Button>, _apply),
           (Ptr<ToggleController>, _toggleController))
 public:
  // `showNew` is told, now and after each pick, whether anything is still marked as new.
  void Initialize(std::shared_ptr<UserDataModel> userDataModel, const ProfileImagePacket& profileImage,
                  std::function<void(ProfileChange)> changeShowWindowCharacter,
                  std::function<void(bool)> showNew);

 private:
  std::vector<Ptr<PopupProfileListView>> Lists() const {
    return {_characterListView, _frameListView, _showwindowCharListView};
  }
  void ShowPlayer();
  void ShowIcon();
  void ShowRedDots();
  Task<> ApplyAsync();
  Task<> ChangeNameAsync();

  std::shared_ptr<UserDataModel> _user;
  std::function<void(ProfileChange)> _tellChange;
  std::function<void(bool)> _showNew;
};

}  // namespace Korvane
