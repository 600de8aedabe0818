/*
 * Shows a carousel with a page for each saved banner, giving its picture and the time left. Pages
 * publish taps on their arrows through the shared Context. Pictures load in the background, and
 * `_picture` names the one wanted now, so a late load for another is dropped.
 */
#include "popups/lobby/popup_ads_event.h"

#include "common/image/cloud_storage_downloader.h"
#include "engine/io/files.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(PopupAdsEventListViewItem);
REGISTER_COMPONENT(PopupAdsEventListView);
REGISTER_COMPONENT(PopupAdsEvent);

namespace {

std::string BannerPeriodOf(TimeSpan left) {
  if (left.Days() >= 1) return Localize::Get("UI_SHOP_TXT_BUY_REMAIN_DATE", {left.Days(), left.Hours()});
  // 90 and a half minutes become 91, shown as 1 and 31. A banner that is over shows 0 and 0.
  int minutes = left > TimeSpan() ? static_cast<int>(left.TotalMinutes()) + 1 : 0;  // a begun one counts
  return Localize::Get("UI_SHOP_TXT_BUY_REMAIN_TIME", {minutes / 60, minutes % 60});
}

}  // namespace

std::string PopupAdsEventListViewItem::PicturePath(const BannerInfo& banner) {
  return Files::PersistentFolder() + "/Assets/Banner/" +
         banner.Path.substr(banner.Path.find_last_of("/\\") + 1);
}

void PopupAdsEventListViewItem::UpdateContent(const AdsEventListViewData& data) {
  ShowPictureAsync(PicturePath(data.Info)).Forget();
  constexpr int64_t midnight = 1'000'000;  // the six digits of a time, for which yyyyMMdd has no room
  // The product is the date followed by six zeros, the very start of that day. Its fourteen digits
  // need 64 bits.
  auto left = ToDateTime(data.Info.EndDate * midnight) - ServerTime::NowDateTime();
  Ui::Text(_period, Localize::Get("UI_SHOP_TXT_BUY_REMAIN") + " : " + BannerPeriodOf(left));
  OnTap(_left, this, [this, data] { Context->SubjectClickLeft.Publish(data); });
  OnTap(_right, this, [this, data] { Context->SubjectClickRight.Publish(data); });
}

Task<> PopupAdsEventListViewItem::ShowPictureAsync(std::string path) {
  if (path == _picture) co_return;
  // Set before the wait, so that a newer call can be told from this one afterwards.
  _picture = path;
  _bg->SetEnabled(false);
  if (!Files::Exists(path)) co_return;
  auto sprite = co_await CloudStorageDownloader::LoadTextureSpriteAsync(path);
  // During the load the view may have gone or been given another banner.
  if (!_bg || path != _picture) co_return;
  _bg->sprite = sprite;
  _bg->SetEnabled(true);
}

void PopupAdsEventListView::Initialize() {
  CarouselBase::Initialize();
  std::vector<AdsEventListViewData> pages;
  for (auto& banner : UserGameSaveData::Instance().BannerInfos) pages.push_back({banner});
  UpdateData(std::move(pages), 0, true);
}

Task<int> PopupAdsEvent::ShowAsync() {
  auto closed = ShowAndWaitAsync();
  // Must come before the await below, which lasts until the popup is closed.
  _listView->Initialize();
  co_return co_await closed;
}

}  // namespace Korvane
