/*
 * Shows the mailbox and lets the player collect or delete mails, singly or together. A tap on a
 * row is published by the list view and handled by PopupMailList, which opens a detail popup for a
 * GMS mail and collects any other at once. After a collection the local copies are marked first
 * and the list is then fetched again, so the screen is right even if the fetch fails.
 * PopupMailDetail reports back through its result whether its opener has to do the same.
 */
#include "popups/mail/popup_mail_list.h"

namespace Korvane {

REGISTER_COMPONENT(MailListViewItem);
REGISTER_COMPONENT(MailListView);
REGISTER_COMPONENT(PopupMailList);
REGISTER_COMPONENT(PopupMailDetail);

namespace {

// The title of a System or IAP mail is a key to be localized; others carry their text as it is. An
// IAP title is also put into a product phrase, except for the membership's daily mail, which is
// recognised by its key and not by the translated text.
std::string TitleOf(const MailModel& mail) {
  if (mail.Type == MailType::System) return Localize::Get(mail.Title);
  if (mail.Type != MailType::IAP) return mail.Title;
  auto title = Localize::Get(mail.Title);
  bool isMembership = mail.Title == GlobalConfigMaster::GetString("MembershipDailyRewardMailTitle", "");
  return isMembership ? title : Localize::Get("SHOP_PRODUCT_MAIL_TITLE", {title});
}

// Empty once the mail has expired.
std::string TimeLeftOf(const MailModel& mail) {
  // Mails with more than 3650 days left, about ten years, get a fixed text in place of a
  // countdown.
  constexpr int daysOfForever = 3650;
  auto left = mail.ExpireTime - ServerTime::NowDateTime();
  if (left <= TimeSpan()) return "";
  if (left.TotalDays() > daysOfForever) return Localize::Get("UI_MAIL_TIME_LIMITED");
  return ToRemainingTimeString(left, {.Second = false}, 1) + " " + Localize::Get("UI_COMMON_REMAINING");
}

// A mail without attachments is never emptied, so deleting the read mails leaves it alone.
bool IsEmptied(const MailModel& mail) { return !mail.RewardItems.empty() && mail.IsCollected(); }

template <class Condition>
MailListPopupUseCase::MailIds IdsOfMails(const std::vector<MailModel>& mails, Condition isMeant) {
  MailListPopupUseCase::MailIds ids;
  for (auto& mail : mails)
    if (isMeant(mail)) ids.push_back(mail.MailId);
  return ids;
}

E_ButtonType UsableIf(bool isUsable) { return isUsable ? E_ButtonType::Enable : E_ButtonType::Disable; }

}  // namespace

// ── The list ──

void MailListViewItem::UpdateData(const MailModel& mail) {
  bool isReceived = IsShownAsReceived(mail);
  _button->SetDesc(TitleOf(mail));
  _button->SetName(
      Localize::Get(mail.Type == MailType::GMS ? "UI_MAIL_DETAIL_VIEW" : "UI_MAIL_RECEIVE_BUTTON"));
  // The types are numbered from 1 and the button's variants from 0, so type 1 selects variant 0.
  _button->SetEtc(static_cast<int>(mail.Type) - 1);
  _button->SetRedDot(!mail.RewardItems.empty() && !isReceived);
  // A GMS mail stays usable after collection, since a tap opens its text.
  _button->SetButtonType(UsableIf(mail.Type == MailType::GMS || !isReceived));
  _button->SetTimeLimit(TimeLeftOf(mail));
  _rewardItemsView->Initialize(mail.RewardItems, nullptr, true, false);
  _rewardItemsView->SetGainReward(isReceived);
}

void MailListView::Initialize(std::vector<MailModel> models) {
  _mails = std::move(models);
  ShowRows();
}

void MailListView::RemoveMailItem(int64_t mailId) {
  std::erase_if(_mails, [&](auto& mail) { return mail.MailId == mailId; });
  ShowRows();
}

void MailListView::ShowRows() {
  Show<MailListViewItem>(_mails, [this](MailListViewItem& row, const MailModel& mail) {
    row.UpdateData(mail);
    // Each row's handler holds its own copy of the mail, so a tap publishes what the row showed
    // even if _mails has changed since.
    OnTap(row._button, this, [this, shown = std::make_shared<MailModel>(mail)] { OnClick.Publish(shown); });
  });
}

Task<> PopupMailList::ShowAsync(std::vector<MailModel> mails) {
  ShowOrnaments();
  ShowMails(std::move(mails));
  OnTap(_mailListView->OnClick, this, &PopupMailList::OpenAsync);
  OnTap(_getAllButton, this, &PopupMailList::ReceiveAllAsync);
  OnTap(_deleteAllButton, this, &PopupMailList::DeleteReadAsync);
  co_await ShowAndWaitAsync();
}

void PopupMailList::ShowOrnaments() {
  auto sprite = [](const char* name) { return Icon{"Atlas_PopupLobby", name}; };
  Ui::Picture(_topBg, sprite("Img_Mail_TopBg"));
  for (auto& box : _mainBgs) Ui::Picture(box, sprite("Frm_Mail_Box"));
  for (auto& hand : _decoBgs) Ui::Picture(hand, sprite("Img_Mail_DecoHand"));
  Ui::Picture(_shadowBg, sprite("Img_Mail_DecoShadow"));
}

// Replaces the popup's list, hands a copy to the view and sets both bulk buttons to match. Changes
// to _mails reach the screen only through here.
void PopupMailList::ShowMails(std::vector<MailModel> mails) {
  _mails = std::move(mails);
  _mailListView->Initialize(_mails);
  _getAllButton->SetButtonType(UsableIf(std::ranges::any_of(_mails, &MailModel::HasUncollected)));
  _deleteAllButton->SetButtonType(UsableIf(std::ranges::any_of(_mails, IsEmptied)));
}

Task<> PopupMailList::RefreshAsync() {
  auto mails = co_await MailListPopupUseCase::GetMailListAsync();
  // A failed request leaves the old list in place. The view is tested because the popup may have
  // closed meanwhile.
  if (mails && _mailListView) ShowMails(std::move(*mails));
}

Task<> PopupMailList::OpenAsync(Shared<MailModel> mail) {
  if (mail->Type == MailType::GMS) {
    // Nothing means that the mail is unchanged and no refresh is needed. False means that the
    // server refused it, so the list is only read anew; true also marks it here first.
    auto isCollected = co_await OpenPopupAsync<PopupMailDetail>(*mail);
    if (!isCollected) co_return;
    if (*isCollected) NoteCollected({mail->MailId}, {});
    co_await RefreshAsync();
  } else {
    co_await CollectAsync({mail->MailId});
  }
}

// The list is read anew afterwards, but that call may be lost.
Task<> PopupMailList::CollectAsync(MailListPopupUseCase::MailIds ids) {
  auto failedIds = co_await MailListPopupUseCase::ShowGetRewardPopupAsync(ids);
  // When the whole request failed nothing is marked, but the list is still refreshed below.
  if (failedIds) NoteCollected(ids, *failedIds);
  co_await RefreshAsync();
}

void PopupMailList::NoteCollected(const MailListPopupUseCase::MailIds& ids,
                                  const MailListPopupUseCase::MailIds& failedIds) {
  if (!_mailListView) return;
  // A mail is marked if it was asked for and didn't fail: 1 > 0. One that failed gives 1 > 1 and
  // one not asked for 0 > 0, so both stay as they are.
  for (auto& mail : _mails)
    if (std::ranges::count(ids, mail.MailId) > std::ranges::count(failedIds, mail.MailId))
      mail.RewardedTime = ServerTime::NowDateTime();
  // The argument is a copy, so ShowMails can move it into the same field.
  ShowMails(_mails);
}

Task<> PopupMailList::ReceiveAllAsync() {
  if (std::ranges::none_of(_mails, &MailModel::HasUncollected))
    co_return Ui::Toast("TOASTMSG_MAIL_HAVE_NO_MAIL");
  // The server would report those collected before, and those it keeps no more, as failures.
  auto ids =
      IdsOfMails(_mails, [](const MailModel& mail) { return !mail.IsCollected() && !mail.HasExpired(); });
  co_await CollectAsync(std::move(ids));
}

Task<> PopupMailList::DeleteReadAsync() {
  auto ids = IdsOfMails(_mails, IsEmptied);
  if (ids.empty()) co_return Ui::Toast("TOASTMSG_MAIL_DELETE_NO_MAIL");
  // A player who declines the question leaves the list as it is, without a request.
  if (co_await MailListPopupUseCase::DeleteAsync(ids, "POPUP_MAIL_BODY_DELETEREAD")) co_await RefreshAsync();
}

// ── A notice ──

Task<std::optional<bool>> PopupMailDetail::ShowAsync(MailModel mail) {
  _mailIds = {mail.MailId};
  SetTitle(mail.Title);
  Ui::Text(_contentText, mail.Content);
  Ui::Show(_rewardRoot, !mail.RewardItems.empty());
  _rewardRoot->Initialize(mail.RewardItems, nullptr, true, false);
  // Uses the same test as the list's rows, so both agree on whether the reward is still to come.
  ShowWaiting(!mail.RewardItems.empty() && !IsShownAsReceived(mail));
  OnTap(_getButton, this, &PopupMailDetail::ReceiveAsync);
  OnTap(_delete, this, &PopupMailDetail::DeleteAsync);
  co_await ShowAndWaitAsync();
  // Stays empty if the player only read the notice or the request failed.
  co_return _isCollected;
}

// Switches between a reward to collect and a mail that can be deleted. _isWaiting is kept because
// DeleteAsync tests it.
void PopupMailDetail::ShowWaiting(bool isWaiting) {
  _isWaiting = isWaiting;
  _rewardRoot->SetGainReward(!isWaiting);
  Ui::Show(_getButton, isWaiting);
  _delete->SetButtonType(UsableIf(!isWaiting));
}

Task<> PopupMailDetail::ReceiveAsync() {
  auto failedIds = co_await MailListPopupUseCase::ShowGetRewardPopupAsync(_mailIds);
  // After a failed request the mail still waits and can be tried again. The view may have gone
  // while the rewards were shown.
  if (!failedIds || !_rewardRoot) co_return;
  _isCollected = failedIds->empty();  // a refusal says that the list is out of date
  if (*_isCollected) ShowWaiting(false);
}

Task<> PopupMailDetail::DeleteAsync() {
  // Keeps a mail from being deleted with its reward still attached.
  if (_isWaiting) co_return Ui::Toast("UI_MAIL_DELETE_CAUTION");
  if (!co_await MailListPopupUseCase::DeleteAsync(_mailIds, "UI_MAIL_DELETE_NOTICE")) co_return;
  // Makes the opener mark the mail and fetch the list, from which it should now be missing.
  _isCollected = true;
  Close(Confirmed);
}

}  // namespace Korvane
