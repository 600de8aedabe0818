#pragma once

#include "data/packets/lobby_packets.h"
#include "engine/ui/image.h"
#include "framework/presentation/carousel/carousel.h"

namespace Korvane {

// An event's banner. Its clip shows it at its place.
class ScLobbyEventCarouselCell : public CarouselCell<BannerPacket> {
  COMPONENT(ScLobbyEventCarouselCell, CarouselCell<BannerPacket>)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation), (Ptr<Image>, _icon), (Ptr<Button>, _button),
           (Ptr<Object>, _loading))  // until the picture is there
 public:
  void SetupContext(std::shared_ptr<CarouselContext<BannerPacket>> context) override;
  void UpdateContent(const BannerPacket& data) override { ShowAsync(data.BannerImage).Forget(); }
  void UpdatePosition(float position) override { Scrub(_animation, position); }

 private:
  Task<> ShowAsync(std::string picture);

  std::string _picture;  // the last one asked for
};

// The banners of the running events. It turns by itself while nobody touches it.
class ScLobbyEventCarousel : public Carousel<BannerPacket, ScLobbyEventCarouselCell> {
  using CarouselOfBanners = Carousel<BannerPacket, ScLobbyEventCarouselCell>;
  COMPONENT(ScLobbyEventCarousel, CarouselOfBanners)
 public:
  // `time` is how long each of them stands, in seconds.
  Task<> InitializeAsync(std::vector<BannerPacket> packets, int time);

 private:
  void AutoSlide(int time);
  void Open(const BannerPacket& banner);
  // A scene with its tab and the tab's own tab, or a popup.
  static void InternalMove(const std::vector<std::string>& link);

  ScopedSubscription _slide;
  bool _isWired = false;
};

}  // namespace Korvane
