#pragma once

#include "data/characters/data_character_hero.h"
#include "engine/anim/tween_animation.h"
#include "framework/framework.h"

namespace Korvane {

class CharacterAnimation;
class CharacterWeaponAttacher;

// Shows a hero, a pet or an enemy on the 3D stage of a screen. Where it has a touch box the player turns the
// character there by dragging, and a tap makes it do something.
class Character3DView final : public Component {
  COMPONENT(Character3DView, Component)
  SETTINGS((Ptr<Object>, _characterRoot),
           (glm::vec3, _defaultCamPos, 0.0f, -0.6f, 10.0f),  // of the camera while its tween is off
           (Ptr<TweenAnimation>, _camTween), (Ptr<TweenAnimation>, _shadowAnim),
           (float, _draggingRotSpeed, 1.0f))  // of each movement, from 0 to 1
 public:
  // In place of the one before. Ends when it is seen. With `isSwap` it makes an entrance.
  Task<> InitializeAsync(std::shared_ptr<DataCharacter> data, Ptr<Component> touchBox = nullptr,
                         bool isRun = false, bool isSwap = false);
  void RemoveCharacter();
  // Null while there is none.
  Object* Character() const { return _character.Get(); }

  bool IsDraggable = true;
  bool IsDragging() const { return _isDragging; }

  void LobbyIdle();
  void RunAnimation();
  void LobbySwapAnimation();
  void RunSpecialAnimation();
  void WeaponAnimation(E_WeaponType weaponType);
  // After the hero took up another one.
  Task<> UpdateWeapon(std::shared_ptr<DataCharacterHero> data);
  void ActiveCamTween(bool isOn);

 protected:
  void OnActivated() override;
  void OnFrame() override;

 private:
  Task<> PrepareHeroAsync(std::shared_ptr<DataCharacterHero> data);
  void AddAnimation(Object& body);
  void ListenTo(Component& touchBox);
  void Turn(float degrees);

  Ptr<Object> _character;
  Ptr<CharacterAnimation> _animation;
  Ptr<CharacterWeaponAttacher> _weapon;
  std::optional<glm::vec3> _rootPlace;  // before an enemy's height moved it
  Subscriptions _touches;
  bool _isRun = false;
  bool _isDragging = false;
  float _lastDrag = 0;  // the finger's last movement to the right
  float _spin = 0;      // degrees a second, after it was let go
};

}  // namespace Korvane
