#include "battle/missiles/missile_shooter.h"

namespace Korvane {

#define NOT_YET                              \
  {                                          \
    throw std::logic_error("not built yet"); \
  }

MissileShooter::MissileShooter(std::shared_ptr<MissileManager> manager, E_Team myTeam, Object* parent)
    : _manager(std::move(manager)), _myTeam(myTeam), _parent(parent) {}
MissileShooter::~MissileShooter() = default;

std::shared_ptr<MissileShooter> MissileShooter::Create(std::shared_ptr<MissileManager> manager, E_Team myTeam,
                                                       Object* parent) {
  return std::shared_ptr<MissileShooter>(new MissileShooter(std::move(manager), myTeam, parent));
}

Task<> MissileShooter::ShootAsync(Shot) NOT_YET Task<Ptr<GoMissileBase>> MissileShooter::ShootOneAsync(
    OneShot) NOT_YET Task<Ptr<GoMissileBase>> MissileShooter::ShootOneAsyncWithDelay(int, OneShot) NOT_YET
    void MissileShooter::Stop() {}
void MissileShooter::SetParentCharacter(GoCharacterBase*) NOT_YET

}  // namespace Korvane
