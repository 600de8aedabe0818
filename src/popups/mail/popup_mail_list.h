#pragma once

#include "popups/mail/mail_list_popup_use_case.h"
#include "ui/icons/reward_items_view.h"

namespace Korvane {

class MailListViewItem final : public Component {
  COMPONENT(MailListViewItem, Component)
  SETTINGS((Ptr<RewardItemsView>, _rewardItemsView), (Ptr<UIButton>, _button))  // the whole row
 public:
  void UpdateData(const MailModel& mail);
};

class MailListView final : public ScrollList {
  COMPONENT(MailListView, ScrollList)
 public:
  Subject<Shared<MailModel>> OnClick;
  void Initialize(std::vector<MailModel> models);
  // Takes a mail's row out of the list; the server keeps the mail.
  void RemoveMailItem(int64_t mailId);

 private:
  void ShowRows();

  std::vector<MailModel> _mails;
};

class PopupMailList final : public PopupBase {
  COMPONENT(PopupMailList, PopupBase)
  SETTINGS((Ptr<MailListView>, _mailListView), (Ptr<UIButton>, _getAllButton),
           (Ptr<UIButton>, _deleteAllButton), (Ptr<Image>, _topBg),
           (std::vector<Ptr<Image>>, _mainBgs),  // boxes for mail
           (std::vector<Ptr<Image>>, _decoBgs), (Ptr<Image>, _shadowBg))
 public:
  Task<> ShowAsync(std::vector<MailModel> mails);

 private:
  void ShowOrnaments();
  void ShowMails(std::vector<MailModel> mails);
  Task<> RefreshAsync();
  Task<> OpenAsync(Shared<MailModel> mail);
  Task<> CollectAsync(MailListPopupUseCase::MailIds ids);
  void NoteCollected(const MailListPopupUseCase::MailIds& ids,
                     const MailListPopupUseCase::MailIds& failedIds);
  Task<> ReceiveAllAsync();
  Task<> DeleteReadAsync();

  std::vector<MailModel> _mails;
};

// A notice with its text and what is attached.
class PopupMailDetail final : public PopupBase {
  COMPONENT(PopupMailDetail, PopupBase)
  SETTINGS((Ptr<UIButton>, _getButton), (Ptr<Label>, _contentText), (Ptr<RewardItemsView>, _rewardRoot),
           (Ptr<UIButton>, _delete))
 public:
  // Whether the mail was collected or deleted; null where nothing was tried.
  Task<std::optional<bool>> ShowAsync(MailModel mail);

 private:
  void ShowWaiting(bool isWaiting);
  Task<> ReceiveAsync();
  Task<> DeleteAsync();

  MailListPopupUseCase::MailIds _mailIds;  // only that of the mail shown
  bool _isWaiting = false;                 // the mail has something to collect
  std::optional<bool> _isCollected;
};

}  // namespace Korvane
