/*
 * Spawns warning shapes for attacks and marks over heads, as tasks of a behaviour tree. The base
 * task goes through its parent objects in turn, waits for the shapes of each, keeps them in one
 * list and hides them when the run ends. Its time starts once the last shape is there. Derived
 * tasks supply the shapes, a group of gimmicks as parents, or another ending. Head marks work
 * differently: their task ends at once, and a timer, the next stage or a release takes the marks
 * back to the pool.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/pools/simple_pool.h"
#include "data/skills/data_missile_script.h"
#include "engine/anim/tween.h"

// Shows the player where an attack will hit.
namespace Korvane {
namespace {

using Warning = Ptr<WarningAttackGuideBase>;

// Walls mean two layers here. With no flag set the mask is 0.
LayerMask MaskFor(bool walls, bool obstacles, bool unwalkable) {
  return (walls ? MaskOf(Layer::Wall, Layer::WallBottom) : 0) | (obstacles ? MaskOf(Layer::Obstacle) : 0) |
         (unwalkable ? MaskOf(Layer::Unwalkable) : 0);
}

// The angles of `count` lines over a range of degrees.
std::vector<float> Spread(int range, int count) {
  // A range below 360 is divided so that both ends get a line: 90 degrees and 3 lines give -45, 0
  // and 45. A full circle divides by the count, or the first and last would coincide: 360 and 4
  // give -180, -90, 0 and 90. Steps are whole degrees, so 100 and 4 give steps of 33, from -50 to
  // 49.
  int step = range > 0 && count > 1 ? range / (range < 360 ? count - 1 : count) : 0;
  std::vector<float> angles;
  for (int i = 0; i < count; ++i)
    angles.push_back(static_cast<float>(i * step) - static_cast<float>(range) / 2);
  return angles;
}

// Warnings that go when the task ends, also by the death of who attacks. Those of gimmicks come at each
// gimmick of a group.
struct WarningTask : ActionTask {
  FIELDS((float, WarningTime, 1.0f), (bool, IsSuperArmor))

 protected:
  // Those around one object.
  virtual Task<> ShowAsync(Ptr<Object> parent) = 0;
  // Null entries are skipped. With an empty list nothing is shown, but OnShown still comes.
  virtual std::vector<Ptr<Object>> Parents() { return {Owner().Host()}; }

  void OnStarted() override {
    if (Enemy() && IsSuperArmor) Enemy()->IsSuperArmor = true;
    // Ending the task leads to OnStopped, which hides the warnings. Tied to the run, the
    // subscription goes with it.
    if (Character()) Character()->OnDieBefore.Subscribe([this](auto&) { End(); }).AddTo(ThisRun());
    ShowAllAsync().Forget();
  }
  void OnStopped() override {
    // An end comes through here as well as a stop, so both take back the armour given at the
    // start.
    if (Enemy() && IsSuperArmor) Enemy()->IsSuperArmor = false;
    HideAll();
  }
  void HideAll() {
    // The list is emptied first, so a second call finds nothing, as when NcWarningLineShoot has
    // hidden its lines before the shot and then ends.
    for (auto& warning : std::exchange(_warnings, {}))
      if (warning) warning->Hide();
  }
  // Keeps it until the end; one that came too late goes at once. Null for none.
  WarningAttackGuideBase* Add(const Warning& warning) {
    if (!warning) return nullptr;
    // The task may have stopped while the spawn was awaited. OnStopped has then been through the
    // list already, and nobody would hide this one.
    if (!IsRunning()) {
      warning->Hide();
      return nullptr;
    }
    _warnings.push_back(warning);
    return warning.Get();
  }
  // All of them are there.
  virtual void OnShown() { EndIn(WarningTime); }
  void EndIn(float seconds) {
    // Tied to the run, so a timer left by a stopped run can't end the next one.
    Timer(seconds).Subscribe([this] { End(); }).AddTo(ThisRun());
  }
  // Adds to the local position, so it counts in the parent's space if SetParent came before.
  static void Offset(WarningAttackGuideBase& warning, glm::vec3 offset) {
    warning.Host().SetLocalPosition(warning.Host().LocalPosition() + offset);
  }

 private:
  Task<> ShowAllAsync() {
    // Taken before the first wait, so that every wait hangs on the run that began it and not on a
    // later one.
    auto run = ThisRun();
    auto parents = Parents();
    try {
      for (auto& parent : parents)
        if (parent) co_await run.Wait(ShowAsync(parent));
    } catch (const MissingObject& error) {
      // The catch is outside the loop: parents after the failed one get no warning, but OnShown
      // still follows, and with it the task's usual ending.
      LogError("A warning can't be shown: {}", error.what());  // the attack comes without it
    }
    OnShown();
  }

  std::vector<Warning> _warnings;
};

std::vector<Ptr<Object>> GimmicksOf(bool useSelf, int groupId, Object& self) {
  // If self is no gimmick, useSelf changes nothing and the group is taken.
  if (useSelf && self.Get<GoGimmickBase>()) return {self};
  std::vector<Ptr<Object>> gimmicks;
  for (auto& gimmick : BattleManager::Instance()->Stage->BackgroundManager->Gimmicks())
    if (gimmick && gimmick->GroupId == groupId) gimmicks.push_back(gimmick->Host());
  return gimmicks;
}

WarningAttackGuideManager& Guides() { return *BattleManager::Instance()->WaringGuide; }

// ── Lines ──

struct NcWarningLine : WarningTask {
  MIXED_RECORD(NcWarningLine)
  FIELDS_AFTER(WarningTask, (float, LineWidth, 0.2f), (float, LimitDistance),
               (glm::vec2, PositionOffset, 0.0f), (float, AngleOffset), (int, ReflectCount),
               (int, AngleRange), (int, LineCount, 1), (bool, CheckObstacle, true), (bool, CheckUnwalkable),
               (bool, MoveWithParent))
 protected:
  Task<> ShowAsync(Ptr<Object> parent) override {
    // One switch covers walls and obstacles here, while NcWarningLineShoot always includes walls.
    auto mask = MaskFor(CheckObstacle, CheckObstacle, CheckUnwalkable);
    // An AngleRange of 60 with 3 lines and an AngleOffset of 10 gives -20, 10 and 40 degrees.
    for (float angle : Spread(AngleRange, LineCount)) {
      auto* line = Add(co_await Guides().SpawnLine(parent, LineWidth, mask, ReflectCount, AngleOffset + angle,
                                                   LimitDistance));
      // PositionOffset counts only for lines that move with their parent. The parent is checked
      // again because it may have gone during the spawn.
      if (!line || !MoveWithParent || !parent) continue;
      line->Host().SetParent(parent.Get());
      Offset(*line, {PositionOffset.x, 0, PositionOffset.y});
    }
  }
};
REGISTER_MIXED_RECORD(NcWarningLine);

// Differs only in its parents: the base draws its whole set of lines for each gimmick.
struct NcWarningLineGimmick final : NcWarningLine {
  MIXED_RECORD(NcWarningLineGimmick)
  FIELDS_AFTER(NcWarningLine, (bool, UseSelf), (int, GroupId, 1))
 protected:
  std::vector<Ptr<Object>> Parents() override { return GimmicksOf(UseSelf, GroupId, Owner().Host()); }
};
REGISTER_MIXED_RECORD(NcWarningLineGimmick);

// Shows the way of a skill's missiles, and then shoots them.
struct NcWarningLineShoot final : WarningTask {
  MIXED_RECORD(NcWarningLineShoot)
  FIELDS_AFTER(WarningTask, (std::string, AttackTrigger, "Attack1"), (int, SkillIndex, 1),
               (float, LineWidth, 0.2f), (float, LimitDistance), (bool, CheckObstacle, true),
               (bool, CheckUnwalkable))
  NcWarningLineShoot() { IsSuperArmor = true; }

 protected:
  void OnStarted() override {
    // Reset before the base begins to show: OnShown turns the counting on, and a reset after that
    // would turn it off again.
    _isCounting = false;
    _curTime = 0;
    WarningTask::OnStarted();
  }
  Task<> ShowAsync(Ptr<Object> parent) override {
    auto skill = Character()->GetSkill(SkillIndex);
    auto mask = MaskFor(true, CheckObstacle, CheckUnwalkable);
    for (auto& entry : skill->Scripts) {
      // Stays 0 without a Reflect skill; with several, the last one decides.
      int bounces = 0;
      for (auto& own : entry.DataMissile->SelfMissileSkills)
        if (own->SkillType == E_MissileSkillType::Reflect) bounces = own->SkillValue;
      auto& row = *entry.ScriptMaster;
      // One line for each missile of a shot, all turned by the row's CustomAngle.
      for (float angle : Spread(row.AngleRange, row.MissilePerShot))
        Add(co_await Guides().SpawnLine(parent, LineWidth, mask, bounces,
                                        angle + static_cast<float>(row.CustomAngle), LimitDistance));
    }
  }
  // Sets no timer, unlike the base: the count in OnTick leads to the attack, and the end of the
  // attack ends the task.
  void OnShown() override { _isCounting = true; }
  void OnTick() override {
    if (!_isCounting || Character()->IsDie()) return;
    // Counts in the time of its side. The shot comes in the first tick that takes the sum beyond
    // WarningTime.
    if ((_curTime += TeamDelta()) <= WarningTime) return;
    // Off before the attack, or later ticks would start it again while it lasts.
    _isCounting = false;
    HideAll();
    Character()->SetAttackSkill(SkillIndex);
    EndAfter(Character()->AttackAsync(AttackTrigger, nullptr));
  }

 private:
  bool _isCounting = false;
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcWarningLineShoot);

// ── Areas ──

struct NcWarningFanShape : WarningTask {
  MIXED_RECORD(NcWarningFanShape)
  FIELDS_AFTER(WarningTask, (float, Size, 1.0f), (glm::vec3, PositionOffset, 0.0f), (float, FanAngle),
               (float, Angle), (bool, AimForward), (bool, MoveWithParent))
 protected:
  Task<> ShowAsync(Ptr<Object> parent) override {
    auto* fan = Add(co_await Guides().SpawnFanShape(parent, Size, FanAngle, Angle));
    // A fan that aims hangs on the owner, even if it was spawned for another parent.
    if (fan)
      Attach(*fan, AimForward ? Ptr(Owner().Host()) : parent, MoveWithParent, AimForward, PositionOffset);
  }

 public:
  // Shared with the ground warnings. Aiming also attaches, even without `moves`, since zero local
  // angles mean the parent's own heading. The offset comes last, because it is meant in the space
  // of the new parent.
  static void Attach(WarningAttackGuideBase& warning, const Ptr<Object>& parent, bool moves, bool aims,
                     glm::vec3 offset) {
    if (moves || aims) warning.Host().SetParent(parent.Get());
    if (aims) warning.Host().SetLocalAngles({0, 0, 0});
    Offset(warning, offset);
  }
};
REGISTER_MIXED_RECORD(NcWarningFanShape);

struct NcWarningFanShapeGimmick final : NcWarningFanShape {
  MIXED_RECORD(NcWarningFanShapeGimmick)
  FIELDS_AFTER(NcWarningFanShape, (bool, UseSelf), (int, GroupId, 1))
 protected:
  std::vector<Ptr<Object>> Parents() override { return GimmicksOf(UseSelf, GroupId, Owner().Host()); }
};
REGISTER_MIXED_RECORD(NcWarningFanShapeGimmick);

struct NcWarningGround final : WarningTask {
  NESTED_ENUM(E_TargetType, Self, LastLookTarget, Coordinate);
  MIXED_RECORD(NcWarningGround)
  FIELDS_AFTER(WarningTask, (std::string, GroundPrefabName, "Common/Ingame/WarningAttackGroundBig"),
               (float, Size, 1.0f), (E_TargetType, TargetType), (glm::vec3, TargetCoordinate, 0.0f),
               (glm::vec3, PositionOffset, 0.0f), (glm::vec3, RotationOffset, 0.0f), (bool, MoveWithParent),
               (bool, AimForward), (bool, IsShowMoveAnimation), (float, MoveAnimationTime, 0.5f),
               (float, FillTime))
 protected:
  Task<> ShowAsync(Ptr<Object> parent) override {
    // The place comes from the agent or the fixed coordinate; `parent` serves only for attaching.
    auto place = TargetType == E_TargetType::Self             ? Agent()->Position()
                 : TargetType == E_TargetType::LastLookTarget ? Agent()->LastLookTargetPosition
                                                              : TargetCoordinate;
    // Kept as a Ptr, because the loop below must notice after each frame whether the ground is
    // still there.
    Warning ground = Add(co_await Guides().SpawnGround(GroundPrefabName, place, Size, FillTime, ThisRun()));
    if (!ground) co_return;
    NcWarningFanShape::Attach(*ground, parent, MoveWithParent, AimForward, PositionOffset);
    ground->Host().SetLocalAngles(ground->Host().LocalAngles() + RotationOffset);
    if (!IsShowMoveAnimation) co_return;
    auto goal = ground->Host().Position(), start = Agent()->Position();
    // ShowAllAsync waits for this loop, so WarningTime starts after the move: by default 0.5 s of
    // moving, then 1 s. A MoveAnimationTime of 0 skips the loop, and with it the division.
    for (float passed = 0; ground && passed < MoveAnimationTime; passed += Time::Delta()) {
      // Fast at first, then slow: at half the time the share is 1 - 2^-5, about 0.97. Even at the
      // full time it would be 1 - 2^-10, just short of 1, so the goal itself is set after the
      // loop.
      float share = 1 - std::exp2(-10 * passed / MoveAnimationTime);
      ground->Host().SetPosition(start + (goal - start) * share);
      co_await NextFrame();
    }
    if (ground) ground->Host().SetPosition(goal);
  }
};
REGISTER_MIXED_RECORD(NcWarningGround);

struct NcWarningGroundLineFill final : WarningTask {
  MIXED_RECORD(NcWarningGroundLineFill)
  FIELDS_AFTER(WarningTask, (std::string, GroundPrefabName, "Common/Ingame/WarningAttackGroundLineFill"),
               (float, FillTime, 1.0f), (float, WidthScale, 1.0f), (float, HeightScale, 1.0f),
               (glm::vec3, PositionOffset, 0.0f), (float, Angle), (bool, AimForward), (bool, MoveWithParent),
               (bool, IsVerticalFill, true), (bool, CheckObstacle), (bool, CheckUnwalkable))
 protected:
  static constexpr float tilesPerOneLength = 3.5f;

  Task<> ShowAsync(Ptr<Object> parent) override {
    auto* strip = Add(co_await Guides().SpawnGroundLineFill(GroundPrefabName, parent->Position(), WidthScale,
                                                            HeightScale, FillTime, IsVerticalFill, Angle));
    if (!strip) co_return;
    // Must come before the ray, which starts from the strip's final place and heading.
    NcWarningFanShape::Attach(*strip, parent, MoveWithParent, AimForward, PositionOffset);
    // The prefab is a parameter and may carry another kind of guide, which then keeps its length.
    auto* fill = dynamic_cast<WarningAttackGuideLineFill*>(strip);
    if (!fill || !(CheckObstacle || CheckUnwalkable)) co_return;
    auto from = strip->Host().Position();
    auto path = WarningAttackGuideBase::GetPathByRaycast(from, strip->Host().Forward(),
                                                         MaskFor(false, CheckObstacle, CheckUnwalkable), 0);
    if (path.size() < 2) co_return;
    float distance = glm::distance(from, glm::vec3(path[1].x, 0, path[1].z));
    // A hit 7 units away gives a scale of 7 / 3.5 = 2. From 150 on, HeightScale stays as it was
    // given.
    if (distance < 150) fill->SetHeightScale(distance / tilesPerOneLength);
  }
};
REGISTER_MIXED_RECORD(NcWarningGroundLineFill);

struct NcWarningTrail final : WarningTask {
  MIXED_RECORD(NcWarningTrail)
  FIELDS_AFTER(WarningTask, (float, WaitTime, 1.0f), (bool, CheckObstacle, true))
 protected:
  Task<> ShowAsync(Ptr<Object> parent) override {
    // As wide as the collider's bounds along x, or 1 without a collider.
    float width = Agent()->Collider ? Agent()->Collider->WorldBounds().Size().x : 1;
    Add(co_await Guides().SpawnTrail(parent, WarningTime, width,
                                     MaskFor(true, CheckObstacle, CheckObstacle)));
  }
  // By default 1 + 1 = 2 s from when the trail is there.
  void OnShown() override { EndIn(WarningTime + WaitTime); }
};
REGISTER_MIXED_RECORD(NcWarningTrail);

// ── Marks on heads ── they stay for a while after the task.

struct NcWarningHead : ActionTask {
  MIXED_RECORD(NcWarningHead)
  FIELDS((std::string, EffectName, "Common/Mon/vfx_mon_charge_ready_01_loop"), (float, WarningTime, 1.0f),
         (float, Size, 1.0f), (E_CharacterPosition, Position, E_CharacterPosition::Center))
 protected:
  void OnStarted() override {
    // Clears what an earlier run left. It has to come first, as it would also drop the
    // subscriptions made below.
    Release();
    auto character = Character();
    MarkAsync(Position == E_CharacterPosition::Top ? character->HeadTransformForUI() : &character->Host(),
              character->GetPosition(Position))
        .Forget();
    // Not tied to ThisRun, because End closes the run right away and the marks must outlast it.
    character->OnDieBefore.Subscribe([this](auto&) { Release(); }).AddTo(_disposable);
    End();
  }
  Task<> MarkAsync(Ptr<Object> parent, glm::vec3 place) {
    auto battle = BattleManager::Instance();
    // For several gimmicks, calls may come here before the first mark has loaded, and each sets
    // its own timer. The first Release clears them all. The time runs from the request, so 0.3 s
    // of loading leaves 0.7 s of a WarningTime of 1.
    if (_marks.empty()) {
      battle->OnNextStage.Subscribe([this](auto&) { Release(); }).AddTo(_disposable);
      Timer(WarningTime).Subscribe([this](int) { Release(); }).AddTo(_disposable);
    }
    auto original =
        co_await _showing.Current().Wait(battle->PrefabCache->GetOrLoadAsync("Effect/" + EffectName));
    // The parent is checked after loading, as it may have gone meanwhile.
    auto* mark = original && parent ? battle->EffectPool->Rent(original->Original()) : nullptr;
    if (!mark) co_return;
    mark->SetActive(false);  // until it is in its place
    mark->SetLocalScale(Size);
    mark->SetParent(parent.Get());
    if (Position == E_CharacterPosition::Top) {
      mark->SetLocalPosition({0, 1.5f, 0});
      mark->SetLocalRotation({1, 0, 0, 0});  // not as its last wearer turned it
    } else {
      // In world space, so the parent set above doesn't shift it.
      mark->SetPosition(place);
    }
    mark->SetActive(true);
    _marks.push_back(mark);
  }
  void Release() {
    _disposable.Clear();
    _showing.Renew();
    // The pool belongs to the battle, so marks are handed back only while that exists.
    for (auto& mark : std::exchange(_marks, {}))
      if (mark && BattleManager::IsExist()) BattleManager::Instance()->EffectPool->Return(*mark);
  }

 private:
  std::vector<Ptr<Object>> _marks;
  Subscriptions _disposable;
  LifetimeSource _showing;  // a mark that is still loading doesn't come after its end
};
REGISTER_MIXED_RECORD(NcWarningHead);

struct NcWarningHeadGimmick final : NcWarningHead {
  MIXED_RECORD(NcWarningHeadGimmick)
  FIELDS_AFTER(NcWarningHead, (bool, UseSelf), (int, GroupId, 1))
  NcWarningHeadGimmick() { Position = E_CharacterPosition::Top; }

 protected:
  void OnStarted() override {
    // Replaces the base's start, which needs a character and watches for its death. These marks go
    // with the timer, the next stage or the next start.
    Release();
    for (auto& object : GimmicksOf(UseSelf, GroupId, Owner().Host())) {
      // Not null, as GimmicksOf returns only objects that carry a gimmick.
      auto* gimmick = object->Get<GoGimmickBase>();
      MarkAsync(Position == E_CharacterPosition::Top ? gimmick->HeadTransformForUI() : object.Get(),
                gimmick->GetPosition(Position))
          .Forget();
    }
    End();
  }
};
REGISTER_MIXED_RECORD(NcWarningHeadGimmick);

}  // namespace
}  // namespace Korvane
