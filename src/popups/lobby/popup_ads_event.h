#pragma once

#include "data/packets/shop_packets.h"
#include "framework/presentation/carousel/carousel.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

struct AdsEventListViewData {
  BannerInfo Info;
};

class AdsEventListViewContext : public CarouselContext<AdsEventListViewData> {
 public:
  Subject<AdsEventListViewData> SubjectClickLeft, SubjectClickRight;
};

// A banner, the time until its event ends, and two buttons.
class PopupAdsEventListViewItem final : public CarouselCell<AdsEventListViewData, AdsEventListViewContext> {
  COMPONENT(PopupAdsEventListViewItem, CarouselCell)
  SETTINGS((Ptr<Image>, _bg), (Ptr<Button>, _left), (Ptr<Button>, _right), (Ptr<Label>, _period))
 public:
  void UpdateContent(const AdsEventListViewData& data) override;
  // Where a banner's picture is kept on the device.
  static std::string PicturePath(const BannerInfo& banner);

 private:
  Task<> ShowPictureAsync(std::string path);
  std::string _picture;  // its path
};

class PopupAdsEventListView final
    : public Carousel<AdsEventListViewData, PopupAdsEventListViewItem, AdsEventListViewContext> {
  COMPONENT(PopupAdsEventListView, Carousel)
 public:
  // Makes a page for each banner that the device has stored. Called once for a popup.
  void Initialize();
  Stream<AdsEventListViewData> OnClickLeft() const { return Context().SubjectClickLeft; }
  Stream<AdsEventListViewData> OnClickRight() const { return Context().SubjectClickRight; }
  Stream<int> OnClickScrollPage() const { return _onSelected; }
};

class PopupAdsEvent final : public PopupBase {
  COMPONENT(PopupAdsEvent, PopupBase)
  SETTINGS((Ptr<PopupAdsEventListView>, _listView))
 public:
  Task<int> ShowAsync();
};

}  // namespace Korvane
