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
  bool IsOn() const override { return _isOn; }
  void Direction4Only(bool on) override;

 private:
  Parts _parts;
  bool _isOn = false;
  Subscriptions _listening;
};

}  // namespace Korvane
