/*
 * Takes the borders from the stage's background when it is switched on, then gives the virtual
 * camera a function that corrects its position. That function places the camera behind its target
 * and clamps it so that the view stays inside the borders, or centres it where the view does not
 * fit.
 */
#include "battle/room/virtual_camera_screen_limit.h"

#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"

namespace Korvane {

REGISTER_COMPONENT(VirtualCameraScreenLimit);

namespace {
constexpr float whiteSpace = 1.5f;  // beside the room
constexpr float leadOfView = 2;     // in the direction that the target faces
}  // namespace

void VirtualCameraScreenLimit::OnActivated() {
  auto& stage = *BattleManager::Instance()->Stage->BackgroundManager;
  _minZ = stage.WorldMin.z - 5 - _zPositionOffset;
  _maxZ = stage.WorldMax.z + 7 + _zPositionOffset;
  _left = stage.WorldMin.x - whiteSpace - _xPositionOffset;
  _right = stage.WorldMax.x + whiteSpace + _xPositionOffset;
  auto& view = GetOrAdd<VirtualCamera>();
  // The function is stored in the view and may outlast this component; then it returns the
  // position unchanged.
  view.limit = [self = Ptr(this), &view](glm::vec3 position) {
    return self && view.follow ? self->GetCameraPosition(*view.follow, view.size) : position;
  };
}

glm::vec3 VirtualCameraScreenLimit::GetCameraPosition(const Object& followTarget,
                                                      float orthographicSize) const {
  auto battle = BattleManager::Instance();
  auto place = followTarget.Position() + BattleCamera::Backwards * BattleCamera::Distance;
  if (!battle || !battle->Camera) return place;
  if (battle->Camera->SideAdjustForTarget) place.x += leadOfView * followTarget.Forward().x;

  // The ground in the middle of the view lies _distanceByAngle ahead of the camera. With borders
  // at -10 and 30, a distance of 8 and a view height of 6, the camera may go from -15, where it
  // shows the ground from -10 on, to 19, where it shows it up to 30.
  float nearest = _minZ - (_distanceByAngle - _viewHeightDistance / 2);
  float farthest = _maxZ - (_distanceByAngle + _viewHeightDistance / 2);
  place.z = nearest < farthest ? std::clamp(place.z, nearest, farthest) : (nearest + farthest) / 2;
  float halfWidth = battle->Camera->Camera()->Aspect() * orthographicSize;
  // With borders at -10 and 10, a half width of 9 passes (18.5 > 18) and x stays within -1 and 1;
  // one of 9.5 does not, and x is 0. Passing also keeps the lower bound of the clamp below the
  // upper.
  bool isWider = _right - _left - whiteSpace > 2 * halfWidth;
  place.x = isWider ? std::clamp(place.x, _left + halfWidth, _right - halfWidth) : (_left + _right) / 2;
  return place;
}

}  // namespace Korvane
