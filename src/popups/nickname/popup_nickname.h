#pragma once

#include "engine/ui/input_field.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// Takes a name, checks it and sends it to the server.
class PopupNickNameBase : public PopupBase {
  COMPONENT_BASE(PopupNickNameBase, PopupBase)
  SETTINGS((Ptr<Label>, _count), (Ptr<InputField>, _inputField), (Ptr<Label>, _messageText),
           (Ptr<UIButton>, _changeButton))
 protected:
  virtual Task<> SendAsync(std::string name) = 0;

  void Prepare(std::string currentName);
  // The name that the server has taken, which closes the popup; empty for one that is refused here.
  Task<std::string> SubmitAsync(std::string typed);
  // Shows the popup. Gives the accepted name, or an empty one when the popup is dismissed.
  Task<std::string> AskAsync();

 private:
  void ShowLength(const std::string& name);
  void Refuse(std::string_view key);
  void AwaitTyping();  // without a tap on the field

  std::string _currentName, _acceptedName;
};

// The first name of an account.
class PopupCreateNickName final : public PopupNickNameBase {
  COMPONENT(PopupCreateNickName, PopupNickNameBase)
 public:
  Task<std::string> ShowAsync();
  // Submits `nick` as if it was typed and confirmed. Gives the accepted name; empty for any failure.
  Task<std::string> NickChange(std::string nick);

 private:
  Task<> SendAsync(std::string name) override;
  Task<> ConfirmAsync();
};

// Another name, for gems and not too often.
class PopupChangeNickName final : public PopupNickNameBase {
  COMPONENT(PopupChangeNickName, PopupNickNameBase)
 public:
  Task<std::string> ShowAsync(std::shared_ptr<UserDataModel> userDataModel);

 private:
  Task<> SendAsync(std::string name) override;
  Task<> ConfirmAsync();
  Task<> LockUntilAllowedAsync();
  bool IsTooEarly() const { return _user->NickNameRemainDateTime > ServerTime::NowDateTime(); }

  std::shared_ptr<UserDataModel> _user;
  int _cost = 0;
};

}  // namespace Korvane
