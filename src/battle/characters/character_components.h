#pragma once

#include "battle/characters/character_animation.h"
#include "engine/anim/tween.h"
#include "engine/draw/visual.h"

namespace Korvane {

class GoCharacterBase;

// Adds one thing to how a character looks: it lies on the character's object or below.
class CharacterComponentBase : public Component {
  COMPONENT(CharacterComponentBase, Component)
 public:
  // At each initialisation of the character. What its body showed in an earlier life is gone afterwards.
  virtual void Initialize(GoCharacterBase& character);

 protected:
  Ptr<GoCharacterBase> _character;
};

// Bodies beside the main one that do what it does.
class CharacterAnimationGroupComponent final : public Component {
  COMPONENT(CharacterAnimationGroupComponent, Component)
  SETTINGS((std::vector<Ptr<CharacterAnimation>>, Animations))
};

// Shows one of several objects; clips say which.
class AnimationGameObjectChanger final : public CharacterComponentBase {
  COMPONENT(AnimationGameObjectChanger, CharacterComponentBase)
  SETTINGS((std::vector<Ptr<Object>>, _entities))
  OPERATIONS(OnGameObjectChange, Reset)
 public:
  void Initialize(GoCharacterBase& character) override;
  void OnGameObjectChange(int index);
  void Reset() { OnGameObjectChange(0); }

 private:
  int _currentIndex = 0;
};

// Puts one of several materials on parts of the body; clips say which.
class AnimationMaterialChanger final : public CharacterComponentBase {
 public:
  struct Entity {
    FIELDS((Ptr<WorldVisual>, Renderer), (std::vector<AssetLink<Material>>, Materials),
           (int, TargetMaterialIndex))  // of the renderer's own materials
  };

 private:
  COMPONENT(AnimationMaterialChanger, CharacterComponentBase)
  SETTINGS((std::vector<Entity>, _entities))
  OPERATIONS(OnMaterialChange)
 public:
  void Initialize(GoCharacterBase& character) override;
  void OnMaterialChange(int index);

 private:
  int _currentIndex = 0;
};

// Shows an effect while the character runs fast.
class CharacterComponentBronzeGearRunFx final : public CharacterComponentBase {
  COMPONENT(CharacterComponentBronzeGearRunFx, CharacterComponentBase)
  SETTINGS((Ptr<Object>, _fx))
 public:
  void Initialize(GoCharacterBase& character) override;

 protected:
  void OnCreated() override;
  void OnFrame() override;
};

// Effects that clips switch on and off.
class CharacterComponentEyeFx final : public CharacterComponentBase {
  COMPONENT(CharacterComponentEyeFx, CharacterComponentBase)
  SETTINGS((std::vector<Ptr<Object>>, _effects))
  OPERATIONS(Show, Hide)
 public:
  void Initialize(GoCharacterBase& character) override;
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }

 protected:
  void OnCreated() override { Hide(); }

 private:
  void SetShown(bool shown);
};

// A plane on the ground below the character. It doesn't turn with it.
class CharacterComponentGroundPlane final : public CharacterComponentBase {
  COMPONENT(CharacterComponentGroundPlane, CharacterComponentBase)
  SETTINGS((Ptr<WorldVisual>, _renderer))
 public:
  void Initialize(GoCharacterBase& character) override;
  void SetAlpha(float alpha);

 protected:
  void OnLateFrame() override;

 private:
  void Fade(bool on);

  Subscription _visibility;
  Tween _tw;
};

// Numbered objects on the body that behaviour trees show for a while.
class CharacterComponentObjectActivator final : public CharacterComponentBase {
  COMPONENT(CharacterComponentObjectActivator, CharacterComponentBase)
  SETTINGS((std::vector<Ptr<Object>>, _objects))
 public:
  void Initialize(GoCharacterBase& character) override;
  // Hides all, and forgets what was to come.
  void Clear();
  void Set(int index, bool active);
  void SetActive(int index, bool active, float delayTime);
  void SetActiveWithAutoDeactivate(int index, float time, float delayTime);
  // Of its first scale.
  void ApplyScaleMultiplier(int index, float scaleMultiplier);
  // Null, with an error, for an index that is too high.
  Object* GetObjectAtIndex(int index) const;

 protected:
  void OnCreated() override { Clear(); }

 private:
  Routine SetLater(int index, bool active, float delayTime);
  Routine ShowFor(int index, float time, float delayTime);

  std::vector<glm::vec3> _originalLocalScales;  // by index
};

}  // namespace Korvane
