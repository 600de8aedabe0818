#pragma once

#include "battle/input/hero_controller.h"

namespace Korvane {

// Several controllers as one: the player may take whichever is at hand.
class CombinedController final : public IHeroController {
 public:
  using Parts = std::vector<std::shared_ptr<IHeroController>>;

  explicit CombinedController(Parts parts);

  void Start() override;
  void Stop() override;
  void Direction4Only(bool on) override;

 private:
  Parts _parts;
  Subscriptions _listening;
};

}  // namespace Korvane
