#pragma once

#include "battle/stage/stage_initializer_base.h"

namespace Korvane {

class StageEventBase;

// A room with an event in place of a fight. Its doors open when the event is over.
class StageInitializerEvent final : public StageInitializerBase {
 public:
  E_RoomType RoomType() const override { return E_RoomType::Special; }
  // Begins the event and doesn't wait for it.
  Task<> CreateAsync(Penalties penalties) override;
  Task<> StartAsync() override { return Task<>::FromResult(); }

 private:
  Task<> Run(Shared<StageEventBase> stageEvent);
  void Finish();
};

}  // namespace Korvane
