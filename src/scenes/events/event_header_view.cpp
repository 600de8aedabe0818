/*
 * Fills the head of an event's screen with its texts, countdown, picture and optional buttons.
 * InitializeAsync and ShowExchangeTime write to the same time label, and both publish OnEnded when
 * their time runs out. ShowItem stores the id on which the item's count and the refusal rest, so
 * it must come before UpdateItemCount, ItemCount and RefuseWithoutItem.
 */
#include "scenes/events/event_header_view.h"

#include "common/image/cloud_storage_downloader.h"
#include "popups/help/popup_help.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(EventHeaderView);

Task<> ShowEventPictureAsync(Ptr<Image> image, std::string fileName) {
  if (fileName.empty()) co_return;
  auto picture = co_await CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("Banner", fileName);
  // The screen may have closed during the download, so the image is checked again after the wait.
  if (!image || !picture) co_return;
  image->sprite = picture;
  // Set only together with the sprite, so a failed download leaves the old look whole.
  image->color = Color::white;
}

Task<> EventHeaderView::InitializeAsync(Shared<DataEvent> event, std::optional<DateTime> end) {
  Ui::Localized(_titleText, event->EventNameKey);
  Ui::Localized(_descText, event->EventDescKey);
  // A given `end` takes precedence over the event's own date. If the result is NoEnd, the block
  // with the time is hidden.
  auto lastMoment = end.value_or(ToDateTime(event->EndDate));
  Ui::ShowBlockOf(_remainTimeText, lastMoment != NoEnd);
  // In the last hour to the second, since it can still be played.
  Ui::Countdown(_remainTimeText, lastMoment,
                {.Key = "UI_EVENT_TIMER_NUMBER",
                 .LeadKey = "UI_EVENT_TIMER_DESC",
                 .EndedKey = "UI_EVENT_TIMER_CLOSE",
                 .OnEnd = [this] { OnEnded.Publish(); }});
  // This method is no coroutine: the texts and the countdown are set during the call itself, and
  // the returned task covers only the picture.
  return ShowEventPictureAsync(_bg, event->BgImage);
}

void EventHeaderView::ShowExchangeTime(DateTime end) {
  Ui::ShowBlockOf(_remainTimeText, end != NoEnd);
  Ui::Countdown(_remainTimeText, end,
                {.LeadKey = "UI_EVENT_TIMER_EXCHANGE", .EndedKey = "UI_EVENT_TIMER_CLOSE", .OnEnd = [this] {
                   OnEnded.Publish();
                 }});
}

void EventHeaderView::ShowClosed() {
  Ui::Localized(_titleText, "UI_EVENT_CLOSE_DESC");
  // The title lies outside the body, so the message stays visible.
  Ui::Hide(_body);
}

void EventHeaderView::ShowHelp(E_GuideType guide) {
  Ui::Show(_infoButton);
  OnTap(_infoButton, this, [guide] { return OpenPopupAsync<PopupHelpCommon>(guide); });
}

void EventHeaderView::ShowItem(int itemId) {
  // Must be set before UpdateItemCount below, which looks the count up by it.
  _itemId = itemId;
  Ui::Show(_currencyButton);
  // The 1 only serves to build an item for its icon, as for its details and name elsewhere; the
  // number held comes from UpdateItemCount.
  _currencyButton->SetIcon(Icon::Of(DataItem(itemId, 1)));
  OnTap(_currencyButton, this, [itemId] { return Ui::ShowDetailAsync(DataItem(itemId, 1)); });
  UpdateItemCount();
}

void EventHeaderView::UpdateItemCount() { _currencyButton->SetCount(ItemCount()); }

int EventHeaderView::ItemCount() const {
  auto held = UserItemUseCase().GetModel(_itemId);
  // An item for which the account has no model counts as 0, so RefuseWithoutItem refuses it too.
  return held ? held->Count : 0;
}

bool EventHeaderView::RefuseWithoutItem(std::string key) const {
  if (ItemCount() > 0) return false;
  Ui::Toast(std::move(key), {DataItem(_itemId, 1).Name()});
  return true;
}

}  // namespace Korvane
