#pragma once

#include "data/characters/data_character_hero.h"
#include "framework/framework.h"

namespace Korvane {

class CharacterAnimation;
class CharacterHatAttacher;
class CharacterWeaponAttacher;

// Base of the views that show a hero, a pet or an enemy outside a battle. The player turns the character by
// dragging, and a tap makes it do something.
class CharacterStage : public Component {
  COMPONENT_BASE(CharacterStage, Component)
  SETTINGS((Ptr<Object>, _characterRoot),
           (float, _draggingRotSpeed, 1.0f))  // degrees for each pixel of a drag, from 0 to 1
 public:
  bool IsDraggable = true;
  bool IsDragging() const { return _isDragging; }
  void RunSpecialAnimation();

  // Hides what a character needs only in battle.
  static void DeactivateNonCharacterChildren(Object& model);

 protected:
  // Makes the model, hidden and with weapon and hat. False where the view or the model went meanwhile, or another
  // was asked for.
  Task<bool> CreateCharacter(Shared<DataCharacter> data);
  void DestroyCharacter();
  void ClearResources(bool clearAnimationResources);

  void ListenTo(Component& touchBox);
  // The finger has left, after a last movement of so many pixels to the right; 0 for a tap.
  virtual void OnReleased(float lastDrag) {}
  void OnFrame() override;

  Ptr<Object> _character;
  Ptr<CharacterAnimation> _animation;
  Ptr<CharacterWeaponAttacher> _weapon;  // null but for a hero
  Ptr<CharacterHatAttacher> _hat;        // null but for a hero

 private:
  Task<> DressAsync(Shared<DataCharacterHero> hero);
  void AddAnimation(Object& body);
  void Release();
  void Turn(float degrees);

  int _wish = 0;  // counts the characters that were asked for or sent away
  Subscriptions _touches;
  bool _isDragging = false;
  float _lastDrag = 0;  // the finger's last movement to the right, in pixels
  float _spin = 0;      // degrees a frame, after the character was let go
};

}  // namespace Korvane
