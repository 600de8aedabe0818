#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/subscription.h"
#include "engine/object/object.h"

namespace Korvane {

// Watches a journey: what a balance gains or loses between two quiet moments is what the player was told, as a
// reward or as a price, and a reward he was told once. Nobody reports to it: it reads the popups that name a gain
// and the button that is pressed, as he does.
class PurseLaw {
 public:
  explicit PurseLaw(std::function<void(std::string_view)> onBreach);

  // Somebody else has changed the account, or shows what isn't so: until the next login nothing is compared.
  static void Distrust();

  // A number on the screen. One that is written as 12K can stand for a little more.
  struct Amount {
    int64_t least = 0, most = 0;
    auto operator<=>(const Amount&) const = default;
  };
  // By the thing whose picture stands beside them.
  using Amounts = std::map<std::string, std::vector<Amount>>;

 private:
  // By what a balance may have changed, after all that was told of it.
  struct Told {
    std::vector<Amount> changes{{}};
    std::map<std::string, int> words;  // and how often
  };
  struct Page {
    std::string name;
    Amounts gains;
    bool isCertain = true;  // others may repeat what was told, or will be
  };

  void Watch();
  void ReadPrices();
  void ReadGains();
  void ReadSummon();
  void Compare();
  // That the balance of a thing has changed by one of these, or perhaps hasn't.
  void Tell(const std::string& thing, const std::vector<Amount>& choice, bool isCertain,
            std::string_view where);

  std::function<void(std::string_view)> _onBreach;
  int _restingFrames = 0;
  std::optional<std::map<std::string, int64_t>> _balances;  // at the last quiet moment
  std::map<std::string, Told> _told;                        // since then
  std::map<int, Page> _pages;                               // that are open, by their objects' ids
  bool _isAtSummon = false;
  Amounts _prices, _summoned;  // as they were read last
  ScopedSubscription _watching;
  ScopedSubscription _pauses;  // who is called away isn't told what he has just got
};

}  // namespace Korvane
