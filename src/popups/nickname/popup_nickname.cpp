/*
 * Asks for a nickname, checks it here and sends it to the server. Both popups take the same path:
 * ShowAsync calls Prepare, wires the button and waits in AskAsync, while a confirmation runs
 * SubmitAsync, which reaches the server through the popup's own SendAsync. The result travels in
 * _acceptedName, which SubmitAsync sets and AskAsync returns after closing. Prepare has to come
 * first, as it sets the name that typed ones are compared with.
 */
#include "popups/nickname/popup_nickname.h"

#include "api/user/user_use_cases.h"
#include "core/analytics/attribution.h"
#include "data/enums/error_code.h"
#include "engine/ui/event_system.h"
#include "framework/data/network/base_request.h"
#include "popups/nickname/nickname_rules.h"

namespace Korvane {

REGISTER_COMPONENT(PopupCreateNickName);
REGISTER_COMPONENT(PopupChangeNickName);

void PopupNickNameBase::Prepare(std::string currentName) {
  _currentName = std::move(currentName);
  _inputField->SetSilently(_currentName);
  for (auto names : {_inputField->Changes(), _inputField->Drafts()})
    names.Subscribe([this](const std::string& name) { ShowLength(name); }).AddTo(*this);
  Ui::Text(_count, fmt::format("{}/{}", NicknameRules::LengthOf(_currentName), NicknameRules::Longest));
  Ui::Hide(_messageText);
  _changeButton->SetButtonType(E_ButtonType::Disable);
}

Task<std::string> PopupNickNameBase::AskAsync() {
  // The task is taken first and awaited last, so the field is selected before the wait and not
  // after the popup has closed.
  auto closed = ShowAndWaitAsync();
  AwaitTyping();
  co_await closed;
  co_return _acceptedName;
}

void PopupNickNameBase::AwaitTyping() { engine::EventSystem::Select(&_inputField->Host()); }

void PopupNickNameBase::ShowLength(const std::string& name) {
  int length = NicknameRules::LengthOf(name);
  // Only the lower limit counts for the button. A new name of length 11 leaves it enabled under a
  // red 11/10, and SubmitAsync then refuses it with a toast.
  bool isNew = length >= NicknameRules::Shortest && name != _currentName;
  _changeButton->SetButtonType(isNew ? E_ButtonType::Enable : E_ButtonType::Disable);
  Ui::Text(_count, FormatText(NicknameRules::HasGoodLength(name) ? "{0}/10" : "<color=#FF0000>{0}</color>/10",
                              {length}));
}

void PopupNickNameBase::Refuse(std::string_view key) {
  SoundExtension::Play(E_Se::Cancel);
  Ui::Show(_messageText);
  Ui::Localized(_messageText, key);
}

Task<std::string> PopupNickNameBase::SubmitAsync(std::string typed) {
  constexpr auto taken = "UI_USERNAMECHANGE_TXT_USERNAME_OVERLAP_MESSAGE";
  // Cleaning comes first, so that the length, the comparison and the banned words are checked on
  // exactly what would be sent.
  auto name = NicknameRules::Cleaned(typed, GlobalConfigMaster::GetString("RegularExpression", ""));
  _inputField->SetSilently(name);
  ShowLength(name);
  if (!NicknameRules::HasGoodLength(name)) {
    Ui::Toast("TOASTMSG_TEAMNAME_CHANGE_RULE");
  } else if (name == _currentName) {
    Ui::Toast(taken);
  } else if (NicknameRules::HasBannedWord(name)) {
    Refuse("UI_USERNAMECHANGE_TXT_USERNAME_IMPOSSIBLE_MESSAGE");
    _inputField->Set(_currentName);
  } else {
    // Only the server knows which names are in use, so its answer is handled here, registered
    // before the request goes out. The popup may be gone by then, hence the check of `self`.
    BaseRequest::AddErrorHandler(static_cast<uint32_t>(ErrorCode::ERROR_ALREADY_EXIST_NICKNAME),
                                 [self = Ptr(this)](const Error&) {
                                   if (!self) return;
                                   self->Refuse(taken);
                                   self->AwaitTyping();
                                 });
    Ui::Hide(_messageText);
    co_await SendAsync(name);
    // Reached only when SendAsync didn't throw. The name has to be stored before Close, since
    // AskAsync reads it once the popup has closed.
    _acceptedName = name;
    Close(Confirmed);
    co_return name;
  }
  // Names refused here end up with the popup still open and the field selected for another try.
  AwaitTyping();
  co_return "";
}

// ── The first name ──

Task<std::string> PopupCreateNickName::ShowAsync() {
  Prepare("");
  OnTap(_changeButton, this, &PopupCreateNickName::ConfirmAsync);
  // Submitting from the field clicks the button, so that both ways of confirming run the same
  // handler.
  _inputField->Submits().Subscribe([this] { _changeButton->Need<Button>().Click(); }).AddTo(*this);
  _outsideButton = _closeButton = nullptr;
  return AskAsync();
}

Task<> PopupCreateNickName::SendAsync(std::string name) {
  return Api::User::SetNickName::UseCase::ConnectAsync(std::move(name));
}

Task<> PopupCreateNickName::ConfirmAsync() {
  auto name = co_await SubmitAsync(_inputField->text);
  // An empty name means a refusal and isn't logged. NickChange calls SubmitAsync directly, so
  // names from there don't raise this event.
  if (!name.empty()) AppsFlyerEventLogger::EventOccured(NickCreatedAFEvt(name));
}

Task<std::string> PopupCreateNickName::NickChange(std::string nick) {
  try {
    // The co_await has to stay inside the try, or a failed request would throw at the caller
    // instead of giving an empty name.
    co_return co_await SubmitAsync(std::move(nick));
  } catch (const std::exception&) {
    co_return "";
  }
}

// ── Another name ──

Task<std::string> PopupChangeNickName::ShowAsync(std::shared_ptr<UserDataModel> userDataModel) {
  using Config = std::map<std::string, int>;
  _user = userDataModel ? userDataModel : UserDataUseCase().GetModel();
  // Without the config, or without its "Cost" entry, the map yields 0.
  _cost = GlobalConfigMaster::GetDataAtJson<Config>("NickNameChangeConfig").value_or(Config())["Cost"];
  Ui::Price(_changeButton->Get<UIBuyButton>(), GoodsType::Moonstone, _cost);
  Prepare(NicknameRules::Trimmed(_user->UserName()));
  OnTap(_changeButton, this, &PopupChangeNickName::ConfirmAsync);
  // Has to follow Prepare, which hides the message that the countdown needs. The lock runs beside
  // the popup, so the field opens by itself when the time has passed.
  if (IsTooEarly()) LockUntilAllowedAsync().Forget();
  return AskAsync();
}

Task<> PopupChangeNickName::LockUntilAllowedAsync() {
  _inputField->interactable = false;
  Ui::Show(_messageText);
  Ui::Countdown(_messageText, _user->NickNameRemainDateTime);
  co_await While([this] { return IsTooEarly(); });
  _inputField->interactable = true;
  Ui::Hide(_messageText);
}

Task<> PopupChangeNickName::SendAsync(std::string name) {
  return Api::User::ChangeNickName::UserCase::ConnectAsync(std::move(name), _user);
}

Task<> PopupChangeNickName::ConfirmAsync() {
  if (!_user->HasPriceAmount(GoodsType::Moonstone, _cost)) co_return Ui::Toast("SYSTEM_POPUP_NOT_ENOUGH_GEM");
  // The lock covers only the field, not the button, so the date is checked again here.
  if (IsTooEarly()) co_return Ui::Toast("SYSTEM_ERROR_NETWORK_CODE_43");
  co_await SubmitAsync(_inputField->text);
}

}  // namespace Korvane
