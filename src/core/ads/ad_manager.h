#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/analytics/game_event_logger.h"
#include "engine/core/stream.h"
#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Korvane {

// How it ended: closed before the reward was earned, without an advert, or as it should.
ENUM(E_AdMobRewardType, Closed, Failed, Rewarded);
ENUM(AdFormat, Rewarded, RewardedInterstitial);

// An advert that is loaded and can be shown once.
class Advert {
 public:
  virtual ~Advert() = default;
  virtual bool CanShow() const { return true; }
  virtual AdResponseInfo Info() const { return {}; }
  // Ends when the player has closed it: true if he has earned the reward. Throws where it doesn't open.
  virtual Task<bool> ShowAsync() = 0;

  Subject<> OnOpened;
  Subject<> OnClicked;
};

class AdMob;

// Adverts that the player watches for a reward. A placement tells where in the game one is offered.
class AdManager {
 public:
  static AdManager& Instance();
  // Loads a first one of each format.
  void Initialize(const std::vector<AdFormat>& formats);

  // The reward can be had now. Some memberships spare the player the advert.
  bool IsReady() const;
  // Starts loading one ahead of time, unless one is ready.
  void LoadAsync(const std::string& placement);
  // Only Rewarded earns the reward.
  Task<E_AdMobRewardType> PlayAsync(std::string placement);

  inline static auto LocalResult = E_AdMobRewardType::Rewarded;  // in the absence of adverts
  // Asks the advertising service for an advert; null or an exception where it has none. A phone's shell sets
  // this.
  static std::function<Task<std::shared_ptr<Advert>>(AdFormat format, std::string adUnitId)> LoadAdvert;

 private:
  AdMob* FindReady() const;

  std::vector<std::shared_ptr<AdMob>> _adverts;
};

}  // namespace Korvane
