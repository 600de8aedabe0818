/*
 * Steps the heroes' scale and the camera size while a button is held. Setting reads the starting
 * values from the battle and binds both groups of buttons; a press starts Repeat, which calls the
 * given step method until the release. The buttons share one _pressed routine, so a new press ends
 * the one before it.
 */
#include "battle/hud/ingame_value.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "engine/core/loop.h"
#include "framework/presentation/widgets/pointer_streams.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(IngameValue);

void IngameValue::Setting() {
  auto battle = BattleManager::Instance();
  // A nonzero Test_CameraSize, as press_CameraDistance leaves it, wins over the battle's own size.
  _camera_Distance =
      BattleManager::Test_CameraSize != 0 ? BattleManager::Test_CameraSize : battle->CameraSize;
  Ui::Text(text_Camera, fmt::format("{:.1f}", _camera_Distance));
  _mainCharacter = battle->PlayerManager->ControlHero();
  _subCharacter = battle->PlayerManager->SubHero();
  _heroSize = _mainCharacter->Scale;
  Ui::Text(text_Character, fmt::format("{}", _heroSize));
  Bind(TestButton_Character, &IngameValue::press_CharacterSize);
  Bind(TestButton_Camera, &IngameValue::press_CameraDistance);
}

void IngameValue::Bind(const std::vector<TestButton>& buttons, Step step) {
  for (auto& [button, isAdd] : buttons) {
    auto& pointer = button->GetOrAdd<EventTriggerHandler>();
    pointer.OnEventDown()
        .Subscribe([this, step, isAdd] {
          _pressed.Stop();
          _pressed = Start(Repeat(step, isAdd));
        })
        .AddTo(*this);
    pointer.OnEventUp().Subscribe([this] { _pressed.Stop(); }).AddTo(*this);
  }
}

// Steps at once, then after firstDelay, then at every repeatDelay. With 0.3 and 0.1 seconds, a
// hold of 0.55 steps at about 0, 0.3, 0.4 and 0.5.
Routine IngameValue::Repeat(Step step, bool isAdd) {
  (this->*step)(isAdd);
  co_await Delay(firstDelay);
  while (true) {
    (this->*step)(isAdd);
    co_await Delay(repeatDelay);
  }
}

void IngameValue::press_CharacterSize(bool isAdd) {
  if (!_mainCharacter || !_subCharacter) {
    LogError("The battle has not both heroes");
    return;
  }
  // Rounding to hundredths keeps float errors from adding up over many steps.
  _heroSize = std::nearbyint((_heroSize + (isAdd ? 0.05f : -0.05f)) * 100) / 100;
  for (auto& hero : {_mainCharacter, _subCharacter}) {
    hero->CharacterRoot->SetLocalScale(_heroSize);
    hero->Scale = _heroSize;
  }
  Ui::Text(text_Character, fmt::format("{:.2f}", _heroSize));
}

void IngameValue::press_CameraDistance(bool isAdd) {
  auto& camera = BattleManager::Instance()->Camera;
  if (!camera) {
    LogError("The battle has no camera");
    return;
  }
  // The check comes before the step: 1.5 goes down to 1 and stays there, while 1.2 still goes to
  // 0.7. Growing has no limit.
  if (isAdd)
    _camera_Distance += 0.5f;
  else if (_camera_Distance > 1)
    _camera_Distance -= 0.5f;
  camera->SetMainOrthoSize(_camera_Distance, 0);
  BattleManager::Test_CameraSize = _camera_Distance;
  Ui::Text(text_Camera, fmt::format("{:.1f}", _camera_Distance));
}

}  // namespace Korvane
