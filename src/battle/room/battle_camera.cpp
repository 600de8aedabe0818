/*
 * Keeps the battle's orthographic views on their target and fits them to the screen. Initialize
 * stores the sizes and distance; Follow then subscribes Step, which moves the main root and the
 * focus view each late frame to the place that Solve finds within the room's limits. Sizes are
 * stored for 9 : 16 and multiplied by ResultRate when applied, so FitScreen can apply them again
 * when the aspect changes. The other views are switched by activating their objects, while shakes
 * and effects work on children of what moves.
 */
#include "battle/room/battle_camera.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/battle_util.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/pools/simple_pool.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(BattleCamera);

namespace {

constexpr float defaultRate = 0.5625f;  // 9 : 16
// 70 degrees down is 20 from the vertical, the slant of Backwards. Change both together, or the
// views no longer look at the point they were placed for.
constexpr glm::vec3 viewAngles{70, 0, 0};
constexpr float slantCos = BattleCamera::Backwards.y, slantSin = -BattleCamera::Backwards.z;  // of 20 degrees

}  // namespace

// At a rate of 0.45 this gives 1.25: a size of 11 becomes 13.75, and half the width stays 13.75 *
// 0.45 = 6.19, as on 9 : 16. Wider screens keep 1.
float BattleCamera::ResultRate() const { return std::max(1.0f, defaultRate / _screenRate); }

void BattleCamera::Initialize(float cameraSize, float cameraDistance, float focusOrthoSize,
                              bool onlyDistance) {
  if (!onlyDistance) _mainCameraRoot->SetPosition({0, cameraDistance, 0});
  _cameraDistance = cameraDistance;
  _baseCameraSize = _cameraSize = cameraSize;
  _defaultFocusOrthoSize = _focusOrthoSize = focusOrthoSize;
  _mainCameraRoot->SetAngles(viewAngles);
  _camera->behindSubject = BattleUtil::LayerMaskEnemy;
  for (auto* view : {&_focus, &_event, &_bossAppear, &_boundOff}) (*view)->Host().SetAngles(viewAngles);
  // Comes last, since it applies the sizes stored above and divides by the base size.
  FitScreen();
}

void BattleCamera::FitScreen() {
  _screenRate = _camera->Aspect();
  // Effects that fill a screen of 9 : 16 fill this one too.
  if (auto* frame = _effectRoot ? _effectRoot->Parent() : nullptr; frame && frame != &_camera->Host())
    frame->SetLocalScale({std::max(1.0f, _screenRate / defaultRate), ResultRate(), 1});
  SetFocusOrthoSize(_focusOrthoSize);
  // A zoom under way would go on to the size for the old shape.
  Tween::KillAll(*_main);
  if (_effectCamera) Tween::KillAll(*_effectCamera);
  SetMainOrthoSize(_cameraSize, 0);
}

void BattleCamera::SetFocusOrthoSize(float size) {
  _focusOrthoSize = size;
  _focus->size = ResultRate() * size;
}

// The stored size stays free of the screen's rate, so that FitScreen doesn't multiply it twice.
void BattleCamera::SetMainOrthoSize(float cameraSize, float blendTime) {
  if (cameraSize == 0) cameraSize = _baseCameraSize;  // of a room that has none of its own
  _cameraSize = cameraSize;
  float size = ResultRate() * cameraSize;
  float effectScale = cameraSize / _baseCameraSize;
  Tween::To(*_main, &VirtualCamera::size, size, blendTime).Forget();
  if (_effectCamera) Tween::To(*_effectCamera, &engine::Camera::size, size, blendTime).Forget();
  if (_effectRoot) Tween::Scale(*_effectRoot, effectScale, blendTime).Forget();
  // Half the width takes its final value at once, even while the view's own size is still
  // blending.
  _cameraWidthSize = size * _screenRate;
  for (auto* view : {&_event, &_bossAppear, &_boundOff}) (*view)->size = size;
}

// ── Following ──

void BattleCamera::Follow(Object& target, bool isStart, float speed) {
  _followTarget = target;
  auto& stage = *BattleManager::Instance()->Stage->BackgroundManager;
  _limits = {stage.WorldMin.z - 4, stage.WorldMax.z + 7, stage.WorldMin.x - 1.5f, stage.WorldMax.x + 1.5f};
  if (isStart) _mainCameraRoot->SetPosition(Solve(target.Position(), _main->size, 0));
  // Without this, an earlier target's subscription would go on and Step would run twice a frame.
  _following.Dispose();
  _following = EveryLateFrame().Subscribe([this, speed](Unit) { Step(speed); });
  _following.AddTo(*this);
}

void BattleCamera::Step(float speed) {
  if (_camera->Aspect() != _screenRate) FitScreen();
  // However near a boss stands, the player sees whom he steers.
  auto battle = BattleManager::Instance();
  auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
  _camera->subject = hero ? &hero->Host() : nullptr;
  if (!_followTarget) return;
  // Unscaled, so slow motion doesn't hold the camera back. At speed 50 and 60 frames a second it
  // covers 0.83 of the remaining way; the clamp stops it from overshooting in frames longer than
  // 0.02 seconds.
  float part = std::clamp(Time::UnscaledDelta() * speed, 0.0f, 1.0f);
  auto target = _followTarget->Position();
  auto place = Solve(target, _main->size, 0);
  _mainCameraRoot->SetPosition(glm::mix(_mainCameraRoot->Position(), place, part));
  auto focus = _isFocusApart ? Solve(target, _focus->size, 0.5f) : place;
  // Solve may have held x at the room's edge; the focus stays level with its target all the same.
  focus.x = target.x;
  _focus->Host().SetPosition(glm::mix(_focus->Host().Position(), focus, part));
}

// Where a view of that size stands; it stops at the edges of the room.
glm::vec3 BattleCamera::Solve(glm::vec3 target, float size, float depth) const {
  auto place = target + Backwards * _cameraDistance + glm::vec3(0, 0, depth);
  float shown = size * 2 / slantCos;  // of the ground, from near to far
  // Distances in z from the camera to the nearest and farthest ground shown. With size 11 and
  // distance 50, shown is 23.4, near 5.4 and far 28.8.
  float near = _cameraDistance * slantSin - shown / 2, far = near + shown;
  // The clamp needs its lower bound below its upper one, which holds only while the room is deeper
  // than the view. A smaller room is centred instead, and likewise for x.
  if (_limits.MaxZ - _limits.MinZ > shown)
    place.z = std::clamp(place.z, _limits.MinZ - near, _limits.MaxZ - far);
  else
    place.z = (_limits.MinZ - near + _limits.MaxZ - far) / 2;
  float widthSize =
      _cameraWidthSize - std::max(0.0f, (_screenRate - defaultRate) * 5);  // wide screens show more
  if (_limits.Right - _limits.Left > 2 * widthSize)
    place.x = std::clamp(place.x, _limits.Left + widthSize, _limits.Right - widthSize);
  else
    place.x = (_limits.Left + _limits.Right) / 2;
  return place;
}

// Slides the point along the line of sight: from height 2 down to 0, z grows by 2 * 0.364 = 0.73.
glm::vec3 BattleCamera::GetFakePositionByHeight(glm::vec3 pos, float targetHeight) {
  return {pos.x, targetHeight, pos.z + (pos.y - targetHeight) * slantSin / slantCos};
}

// ── Other views ──

void BattleCamera::FocusOff() {
  _focus->Host().SetActive(false);
  _isFocusApart = false;
  SetFocusOrthoSize(_defaultFocusOrthoSize);
}

void BattleCamera::FocusOnWithOrthoSize(float orthoSize) {
  // Makes Step place the focus by its own size; otherwise it shares the main view's depth.
  _isFocusApart = true;
  SetFocusOrthoSize(orthoSize);
  FocusOn();
}

void BattleCamera::FocusOffWithBlendTime(float blendTime) {
  FocusOff();
  auto* blender = _camera->Get<CameraBlender>();
  if (!blender) return;
  float usual = std::exchange(blender->blendTime, blendTime);
  // The blender sees the change in this frame.
  Timer(std::max(blendTime, 0.05f), Clock::Unscaled)
      .Subscribe([blender, usual](int) { blender->blendTime = usual; })
      .AddTo(*blender);
}

void BattleCamera::FocusOffQuick() {
  auto* blender = _camera->Get<CameraBlender>();
  // A fifth of the usual time, so 0.5 seconds become 0.1.
  FocusOffWithBlendTime(blender ? blender->blendTime / 5 : 0);
}

void BattleCamera::SetBlendTime(float blendTime) {
  if (auto* blender = _camera->Get<CameraBlender>()) blender->blendTime = blendTime;
}

void BattleCamera::BossAppearCameraOn(Object& target) {
  auto& point = Object::Create("BossCameraTarget", &Host());
  point.SetPosition({0, target.Position().y, target.Position().z});
  _bossAppear->follow = point;
  _bossAppear->followOffset = Backwards * _cameraDistance;
  _bossAppear->Host().SetActive(true);
}

void BattleCamera::EventCameraOn(Object&) {
  _event->Host().SetPosition(_mainCameraRoot->Position());
  _event->Host().SetActive(true);
}

void BattleCamera::BoundOffCameraOn() {
  if (_followTarget) _boundOff->Host().SetPosition(_followTarget->Position() + Backwards * _cameraDistance);
  _boundOff->Host().SetActive(true);
}

// ── Effects ──

void BattleCamera::Shake(float time, float power) {
  // A running shake with more time left wins over a shorter new one.
  if (!OptionSaveData::Instance().IsCameraShakeTab || _remainShakeTime > time) return;
  _shake.Kill();
  // A shake cut off midway leaves an offset, which the next would start from. The root above is
  // left to Step.
  _main->Host().SetLocalPosition({0, 0, 0});
  _remainShakeTime = time;
  _shake = Tween::Shake(_main->Host(), time, glm::vec3(power), {.vibrato = 50});
  _shake.OnUpdate([this] { _remainShakeTime -= Time::Delta(); });
  _shake.OnComplete([this] {
    _main->Host().SetLocalPosition({0, 0, 0});
    _remainShakeTime = 0;
  });
}

Task<Ptr<Object>> BattleCamera::CameraEffectAsync(std::string effect, bool isSpecificReturnTime) {
  // Held across the load, so the battle and its pool still exist when it returns.
  auto battle = BattleManager::Instance()->shared_from_this();
  auto original = co_await battle->PrefabCache->GetOrLoadAsync("Effect/" + effect);
  auto* copy = original && _effectRoot ? battle->EffectPool->Rent(original->Original()) : nullptr;
  if (!copy) co_return nullptr;
  copy->SetParent(_effectRoot.Get());
  // A rented copy may still have the place, angles and scale of its last use.
  copy->SetLocalPosition({0, 0, 0});
  copy->SetLocalAngles({0, 0, 0});
  copy->SetLocalScale(1);
  if (!isSpecificReturnTime) battle->EffectPool->ReturnDelay(*copy, 3);
  copy->SetActive(true);
  co_return copy;
}

void BattleCamera::SetPostLut(bool enable) {
  // Counts requests: after two on and one off the colours stay.
  _lutCount += enable ? 1 : -1;
  _camera->filter = _lutCount > 0 ? Color(0.35f, 0.4f, 0.75f, 0.35f) : Color(0, 0, 0, 0);
}

}  // namespace Korvane
