#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"

namespace Korvane {

class GimmickCreatorMoveTrap final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorMoveTrap, GimmickCreatorBase)
 public:
  NESTED_ENUM(E_Prefab, GroundTrapFire, Block);

  SETTINGS((E_Prefab, Prefab), (int, Length, 3),    // cells, with its own
           (float, Speed, 100.0f),                  // hundredths of a cell a second
           (float, StartDelay), (float, EndDelay))  // s; the second at both ends
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// A trap or a block that goes to and fro for ever.
class GoGimmickMoveTrap final : public GoGimmickBase {
  COMPONENT(GoGimmickMoveTrap, GoGimmickBase)
 public:
  Task<> InitializeAsync(Ptr<GimmickCreatorMoveTrap> data);

 private:
  static Task<> Move(Ptr<Object> object, glm::vec3 end, float duration, float startDelay, float endDelay);
};

class GimmickCreatorMoveWall final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorMoveWall, GimmickCreatorBase)
  SETTINGS((int, Length, 3), (float, Speed, 100.0f), (float, StartDelayTime, 2.0f),
           (std::vector<E_Direction4>, ActiveEnterPosition))  // for those who come in there
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
  bool IsCreate(E_Direction4 enterDirection) const override {
    return std::ranges::find(ActiveEnterPosition, enterDirection) != ActiveEnterPosition.end();
  }
};

// Slides shut, once.
class GoGimmickMoveWall final : public GoGimmickBase {
  COMPONENT(GoGimmickMoveWall, GoGimmickBase)
 public:
  Task<> MoveAsync(float delay, glm::vec3 targetPos, float duration);
};

}  // namespace Korvane
