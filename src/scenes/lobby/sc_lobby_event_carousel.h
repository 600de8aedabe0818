#pragma once

#include "data/packets/lobby_packets.h"
#include "engine/ui/image.h"
#include "framework/presentation/carousel/carousel.h"

namespace Korvane {

// The cells take turns with the banners, so they share the pictures.
class BannerContext : public CarouselContext<BannerPacket> {
 public:
  std::unordered_map<std::string, Shared<Sprite>> Pictures;
};

// An event's banner. Its clip shows it at its place.
class ScLobbyEventCarouselCell : public CarouselCell<BannerPacket, BannerContext> {
  using BannerCell = CarouselCell<BannerPacket, BannerContext>;
  COMPONENT(ScLobbyEventCarouselCell, BannerCell)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation), (Ptr<Image>, _icon), (Ptr<Button>, _button),
           (Ptr<Object>, _loading))  // until the picture is there
 public:
  void SetupContext(std::shared_ptr<BannerContext> context) override;
  void UpdateContent(const BannerPacket& data) override;
  void UpdatePosition(float position) override { Scrub(_animation, position); }

 private:
  Task<> LoadAsync(std::string picture);
  void Show(Shared<Sprite> sprite);

  std::string _picture;  // the last one asked for
};

// The banners of the running events. It turns by itself while nobody touches it.
class ScLobbyEventCarousel : public Carousel<BannerPacket, ScLobbyEventCarouselCell, BannerContext> {
  using CarouselOfBanners = Carousel<BannerPacket, ScLobbyEventCarouselCell, BannerContext>;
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
