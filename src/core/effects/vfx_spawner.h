#pragma once

#include "engine/assets/asset_link.h"
#include "engine/templates/template.h"
#include "framework/framework.h"

namespace Korvane {

// Scatters copies of effects around itself, and takes them away after a while.
class VfxSpawner : public Component {
  COMPONENT(VfxSpawner, Component)
  SETTINGS((std::vector<AssetLink<Template>>, _templates),  // each time one of them
           (int, _spawnCount, 1), (float, _spawnStartDelay, 2.0f), (float, _spawnBetweenDelay, 0.1f),
           (float, _rangeX, 1.0f), (float, _rangeY, 1.0f), (float, _rangeZ, 1.0f),
           (float, _deactivationDelay, 2.0f),        // after the last one
           (bool, _destroyTemplatesAfterUse, true),  // else they stay, hidden
           (bool, _spawnOnce, true))
 protected:
  void OnActivated() override;

 private:
  Task<> SpawnLoop();
  Task<> SpawnRound(Shared<Template> effect);
  void HideAll();

  std::vector<Ptr<Object>> _templatePool;  // the copies
  bool _isRunning = false;
};

}  // namespace Korvane
