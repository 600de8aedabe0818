#pragma once

#include "data/enums/game_enums.h"
#include "engine/anim/tween.h"
#include "engine/draw/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rectangle.h"
#include "framework/framework.h"
#include "ui/kit/parts.h"

// Overlays for the way from one room or map to the next, which outlive the scene and belong to whoever made
// them. The battle shows none of them: LoadingRoom covers its rooms, and a plain cover its maps.
namespace Korvane {

class BattleCamera;
class BattleUI;
class CharacterAnimation;
class DataWorld;
class GoCharacterHero;

class IBattleSceneMoveAnimation {
 public:
  // In the room that is left.
  virtual void Initialize(E_Direction4 exit, GoCharacterHero& hero, BattleCamera& battleCamera,
                          const DataWorld& dataWorld) = 0;
  // In the next one, where the hero stands at that position.
  virtual Task<> HideAsync(glm::vec3 position, Ptr<Camera> targetCamera, Ptr<BattleUI> ui) = 0;
  virtual Object& Overlay() = 0;

 protected:
  ~IBattleSceneMoveAnimation() = default;
};

// The hero's figure runs on from the door, and to his place in the next room.
class BattleSceneMoveAnimation final : public Component, public IBattleSceneMoveAnimation {
  COMPONENT(BattleSceneMoveAnimation, Component)
  SETTINGS((Ptr<Object>, _characterRoot), (Ptr<Camera>, _camera), (Ptr<CanvasGroup>, _group))
 public:
  // It keeps the figure; the hero is no character of the battle any more.
  void Initialize(E_Direction4 exit, GoCharacterHero& hero, BattleCamera& battleCamera,
                  const DataWorld& dataWorld) override;
  Task<> HideAsync(glm::vec3 position, Ptr<Camera> targetCamera, Ptr<BattleUI> ui) override;
  Object& Overlay() override { return Host(); }

 protected:
  void OnCreated() override;

 private:
  void TakeFigure(GoCharacterHero& hero, E_Direction4 exit);

  Ptr<CharacterAnimation> _characterAnimation;
  ScopedSubscription _dispose;  // keeps it running
  Tween _twMove;
  float _cameraSize = 0;
};

// One map of the world on the way to the next.
class BattleSceneMoveAnimationMapClearItem : public Component {
  COMPONENT(BattleSceneMoveAnimationMapClearItem, Component)
  SETTINGS((Ptr<Object>, _active), (Ptr<Object>, _clear), (std::vector<Ptr<Label>>, _stageNumber, 2))
 public:
  void Initialize(int stageNumber, bool isClear);
  void Active() { Ui::Show(_active); }  // the player comes here
};

// The maps of the world, the first lowest, with the coming one lit. It goes at a tap.
class BattleSceneMoveAnimationMapClear final : public Component, public IBattleSceneMoveAnimation {
  COMPONENT(BattleSceneMoveAnimationMapClear, Component)
  SETTINGS((Ptr<CanvasGroup>, _canvasRoot), (Ptr<Rectangle>, _root),
           (Ptr<BattleSceneMoveAnimationMapClearItem>, _prefab),
           (Ptr<BattleSceneMoveAnimationMapClearItem>, _prefabBoss), (Ptr<Button>, _touch))
 public:
  void Initialize(E_Direction4 exit, GoCharacterHero& hero, BattleCamera& battleCamera,
                  const DataWorld& dataWorld) override;
  Task<> PlayAsync();
  Task<> HideAsync(glm::vec3 position, Ptr<Camera> targetCamera, Ptr<BattleUI> ui) override;
  Object& Overlay() override { return Host(); }

 protected:
  void OnCreated() override;

 private:
  Ptr<BattleSceneMoveAnimationMapClearItem> _targetStage;
};

}  // namespace Korvane
