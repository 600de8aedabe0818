/*
 * Runs the account page and the separate customer service popup, which share the binding of their
 * service buttons. The login types in the saved options are the one source for which providers are
 * linked: each link button reads its look from them. A change of link is confirmed by the player,
 * then carried out, and only after it succeeds are the options and the button brought up to date.
 */
#include "popups/settings/popup_profile_service_view.h"

#include "core/account/account_link.h"
#include "engine/io/device.h"
#include "popups/settings/popup_profile_setting_view.h"
#include "userdata/device/user_account.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(PopupProfileServiceLoginLink);
REGISTER_COMPONENT(PopupProfileServiceView);
REGISTER_COMPONENT(PopupService);

namespace {

void SayUnavailable() { Ui::Toast("TOASTMSG_SETTING_UNAVAILABLE"); }

Task<> AskForUnavailableAsync(std::string questionKey) {
  if (co_await Ui::AskAsync(questionKey)) SayUnavailable();
}

void BindServices(Component* owner, const std::vector<Ptr<Button>>& pages, const Ptr<Button>& withdraw) {
  for (auto& page : pages) OnTap(page, owner, [] { SayUnavailable(); });
  OnTap(withdraw, owner, [] { return AskForUnavailableAsync("SYSTEM_POPUP_ACCOUNT_WITHDRAWAL_NOTICE"); });
}

void OpenCouponPage(const std::string& memberId) {
  std::string address = GlobalConfigMaster::GetString("CouponURLLIVE", "");
  if (address.empty()) return SayUnavailable();
  // Percent-encodes the id so that no character of it can change the meaning of the address: "a b"
  // is added as "a%20b".
  for (char letter : memberId) {
    // isalnum is undefined for negative values, which a plain char may hold for bytes above 127.
    auto byte = static_cast<unsigned char>(letter);
    bool isPlain = std::isalnum(byte) != 0 || std::string_view("-._~").find(letter) != std::string_view::npos;
    address += isPlain ? std::string(1, letter) : fmt::format("%{:02X}", byte);
  }
  Device::OpenAddress(address);
}

}  // namespace

void PopupProfileServiceLoginLink::Initialize() {
  _linkButton->SetSelect(IsLinked());
  OnTap(_linkButton, this, [this] { return OpenPopup(!IsLinked()); });
}

bool PopupProfileServiceLoginLink::IsLinked() const {
  return std::ranges::count(OptionSaveData::Instance().LoginTypeList, _linkType, &NLinkingInfo::provider) > 0;
}

Task<> PopupProfileServiceLoginLink::OpenPopup(bool bLinking) {
  // A copy is edited, so the saved list stays as it was when the player declines or the change is
  // refused.
  auto links = OptionSaveData::Instance().LoginTypeList;
  if (!bLinking && links.size() < 2) co_return Ui::Toast("TOASTMSG_ACOOUNT_LINK_DELECT_FAIL");
  auto* question = bLinking ? "SYSTEM_SETTING_POPUP_ACCOUNT_LINKAGE" : "SYSTEM_SETTING_POPUP_ACCOUNT_UNLINK";
  if (!co_await Ui::AskAsync(question)) co_return;
  // Kept in a local so that it lasts until the coroutine ends, on every way out.
  auto block = HoldInput();
  if (!co_await ChangeAccountLink(_linkType, bLinking)) co_return Ui::Toast("TOASTMSG_ACCOUNT_LINK_REFUSED");

  // Removing the provider first keeps it from being listed twice when linking, and is the whole
  // change when unlinking.
  std::erase_if(links, [this](auto& link) { return link.provider == _linkType; });
  if (bLinking) links.push_back({_linkType});
  PopupProfileSettingModel::Set(&OptionSaveData::LoginTypeList, links);
  Ui::Toast(bLinking ? "TOASTMSG_ACOOUNT_LINK_CREATE_COMPLETE" : "TOASTMSG_ACOOUNT_LINK_DELECT_COMPLETE");
  // The popup may have gone during the waits. The new list is saved in either case, and only the
  // look of the button is skipped.
  if (_linkButton) _linkButton->SetSelect(bLinking);
}

void PopupProfileServiceView::Initialize() {
  auto memberId = UserAccount::Load().GamePotMemberId;
  Ui::Text(_memberId, memberId);
  OnTap(_memberIdCopy, this, [memberId] {
    Device::SetClipboard(memberId);
    Ui::Toast("TOASTMSG_SETTING_CID_COPY");
  });
  Ui::Show(_couponRoot, GameDataManager::Instance().IsShowCoupon);
  OnTap(_coupon, this, [memberId] { OpenCouponPage(memberId); });
  for (auto& link : _loginLinks) link->Initialize();
  OnTap(_logout, this, [] { return AskForUnavailableAsync("SYSTEM_SETTING_POPUP_ACCOUNT_LOGOUT"); });
  BindServices(this, _servicePages, _withdraw);
}

Task<> PopupService::ShowAsync() {
  BindServices(this, _servicePages, _withdraw);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
