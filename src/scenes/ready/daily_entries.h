#pragma once

#include "data/packets/battle_packets.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// Today's entries of a group of worlds, as the account has them at this moment. A group that the server
// doesn't count has all of them.
class DailyEntries {
 public:
  explicit DailyEntries(int worldGroupId);

  int Left() const { return _count.EnterableCount; }
  static int PerDay();
  // "2 of 3 today".
  std::string Text() const;
  // None is left, and today's advert is still to be watched.
  bool OffersAdvert() const { return Left() == 0 && !_count.IsChargeByAd; }
  // "1/1".
  std::string AdvertText() const;

  // After a sweep, whose reply doesn't tell the count.
  void UseOne();

  static void LoadAdvert();
  // Only an advert that is watched to its end brings entries.
  static Task<> ChargeByAdvertAsync(int worldGroupId, Ptr<ScenePresenterBase> screen);

 private:
  WorldChallengeCountPacket _count;
};

}  // namespace Korvane
