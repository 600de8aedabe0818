#include "battle/missiles/missile_manager.h"

namespace Korvane {

#define NOT_YET                              \
  {                                          \
    throw std::logic_error("not built yet"); \
  }

MissileManager::MissileManager(std::shared_ptr<BattlePrefabCache> prefabCache)
    : _prefabCache(std::move(prefabCache)) {}
MissileManager::~MissileManager() = default;
Task<> MissileManager::InitializeAsync() NOT_YET Task<> MissileManager::PreloadAsync(
    std::vector<DataMissileScript::DataEntity>)
    NOT_YET Task<Ptr<GoMissileBase>> MissileManager::GetAsync(E_Team, std::shared_ptr<DataMissile>,
                                                              std::shared_ptr<DamageParameter>,
                                                              std::shared_ptr<MissileShooter>,
                                                              std::optional<glm::vec3>, int) NOT_YET
    void MissileManager::OnDestroyMissileEvent(GoMissileBase&) NOT_YET
    void MissileManager::ClearFieldMissile() NOT_YET
    void MissileManager::ClearFieldMissileByTeam(E_Team) NOT_YET void MissileManager::Clear() NOT_YET
    void MissileManager::SetGlobalSpeedModifier(E_Team team, int speedModifierRate) {
  _speedModifiers[static_cast<size_t>(team)] = speedModifierRate;
}

}  // namespace Korvane
