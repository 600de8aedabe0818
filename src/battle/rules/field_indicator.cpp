/*
 * Shows a rented screen element for its object whenever that leaves the inner part of the view.
 * Initialize starts a loading task, and once the prefab is there each step runs Update, which
 * shows or hides the element and turns its arrow. The wait and the steps both hang on the lifetime
 * in _shown, which RemoveIndicator ends. Activate has to follow Initialize, because that switches
 * the indicator off.
 */
#include "battle/rules/field_indicator.h"

#include "battle/hud/battle_ui.h"
#include "battle/hud/floating_element.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/battle_util.h"
#include "common/pools/simple_pool.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas.h"

namespace Korvane {

REGISTER_COMPONENT(FieldIndicator);

FieldIndicator::~FieldIndicator() = default;

void FieldIndicator::Initialize(std::string indicatorPrefabName, float conditionX, float conditionY) {
  RemoveIndicator();
  _shown.Renew();
  _isActivated = false;
  _conditionX = conditionX;
  _conditionY = conditionY;
  CreateIndicator(std::move(indicatorPrefabName)).Forget();
}

Task<> FieldIndicator::CreateIndicator(std::string indicatorPrefabName) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->UI) co_return;
  auto ui = battle->UI;
  auto util = battle->Util;
  auto pool = battle->EffectPool;
  auto original = co_await _shown.Current().Wait(
      battle->PrefabCache->GetOrLoadAsync("Prefabs/UI/" + indicatorPrefabName));
  // The UI may have gone during the load, so it is looked at again.
  if (!original || !ui) co_return;

  _indicator = pool->Rent(original->Original());
  // A rented object may still have the placement of its last use, so all of it is set anew.
  _indicator->SetParent(ui->CanvasRoot(), false);
  _indicator->SetLocalPosition({0, 0, 0});
  _indicator->SetLocalRotation({1, 0, 0, 0});
  _indicator->SetLocalScale(1);
  _indicator->SetSiblingIndex(0);  // behind everything else
  _arrowObject = _indicator->Find("Arrow");
  if (_arrowObject) _radius = std::abs(_arrowObject->LocalPosition().y);
  _floatingElement = std::make_shared<FloatingElementByUICamera>(util->WorldCamera(), util->UICamera(),
                                                                 &Host(), _indicator.Get(), true);
  _floatingElement->KeepWithin(ui->FreeField().Get());
  _floatingElement->Floating();
  // OnDestroyed ends this lifetime too, which keeps a step from calling Update on a destroyed
  // component.
  EveryStep().Subscribe([this] { Update(); }).AddTo(_shown.Current());
}

// Hides at once, but leaves showing to the next Update, which knows whether the object is in view.
// Until the load is done only the flag is kept.
void FieldIndicator::Activate(bool activate) {
  _isActivated = activate;
  if (!activate && _indicator) _indicator->SetActive(false);
}

void FieldIndicator::RemoveIndicator() {
  _shown.End();
  _floatingElement = nullptr;
  auto battle = BattleManager::Instance();
  if (battle && _indicator) battle->EffectPool->Return(*_indicator);
  _indicator = nullptr;
}

void FieldIndicator::Update() {
  auto battle = BattleManager::Instance();
  // While the camera shakes the indicator stays as it was, so the moving view can't make it
  // flicker.
  if (!battle || !_indicator || (battle->Camera && battle->Camera->IsShaking())) return;
  auto* camera = battle->Util->WorldCamera();
  if (!camera) return;
  auto seen = camera->WorldToViewport(Host().Position());
  // With 0.1 for both conditions, the object is in view from 0.1 to 0.9 on either axis.
  bool isInView = seen.x >= _conditionX && seen.x <= 1 - _conditionX && seen.y >= _conditionY &&
                  seen.y <= 1 - _conditionY;
  _indicator->SetActive(_isActivated && !isInView);
  if (_indicator->ActiveSelf() && _arrowObject) PointAtObject();
}

void FieldIndicator::PointAtObject() {
  auto* canvas = Canvas::Of(*_indicator);
  if (!canvas) return;
  auto way = canvas->WorldPointAt(BattleManager::Instance()->Util->WorldToUIPosition(Host().Position())) -
             _indicator->Position();
  way.z = 0;
  // Normalizing a way without length would divide by zero; the arrow stays as it was.
  if (glm::length(way) <= 0.00001f) return;
  way = glm::normalize(way);
  _arrowObject->SetLocalPosition(-way * _radius);
  // This angle, counted counterclockwise, turns +y onto the way to the object: for a way of (1, 0)
  // it is -90 degrees.
  _arrowObject->SetLocalAngles({0, 0, glm::degrees(std::atan2(-way.x, way.y))});
}

}  // namespace Korvane
