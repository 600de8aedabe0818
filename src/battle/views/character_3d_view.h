#pragma once

#include "battle/characters/character_animation.h"
#include "battle/views/character_stage.h"
#include "engine/anim/tween_animation.h"

namespace Korvane {

// Shows a hero, a pet or an enemy on the 3D stage of a screen.
class Character3DView final : public CharacterStage {
  COMPONENT(Character3DView, CharacterStage)
  SETTINGS((glm::vec3, _defaultCamPos, 0.0f, -0.6f, 10.0f),  // of the camera while its tween is off
           (Ptr<TweenAnimation>, _camTween), (Ptr<TweenAnimation>, _shadowAnim))
 public:
  // In place of the one before. Ends when it is seen. Only with a touch box can it be turned and tapped, and
  // makes an entrance for `isSwap`.
  Task<> InitializeAsync(Shared<DataCharacter> data, Ptr<Component> touchBox = nullptr, bool isRun = false,
                         bool isSwap = false, bool keepAnimationResources = false);
  void RemoveCharacter();
  // Null while there is none.
  Object* Character() const { return _character.Get(); }

  void LobbyIdle();
  void RunAnimation();
  void LobbySwapAnimation();
  void WeaponAnimation(E_WeaponType weaponType);
  // After the hero took up another one.
  Task<> UpdateWeapon(Shared<DataCharacterHero> data);
  void ActiveCamTween(bool isOn);

 protected:
  void OnActivated() override;
  void OnDestroyed() override { ClearResources(!_keepAnimationResources); }

 private:
  struct Placement {
    glm::vec3 Position, Scale;
    glm::quat Rotation;
  };

  void RemoveBefore();
  void PlaceRootFor(const DataCharacter& data);
  void PrepareHero(const Shared<DataCharacterHero>& hero);
  Task<> PlayEffectAsync(Shared<DataCharacterHero> hero, CharacterAnimation::EffectEvent event);

  Ptr<Object> _before;                  // the model that is seen until the new one is
  std::optional<Placement> _rootPlace;  // as the screen has it, before any character changed it
  bool _isRun = false;
  bool _keepAnimationResources = false;
};

}  // namespace Korvane
