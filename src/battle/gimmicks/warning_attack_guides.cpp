/*
 * Works out and draws the marks that show where an attack will hit. Lines and trails get their
 * points from GetPathByRaycast and are renewed in OnStep when the shooter turns. The shapes on the
 * ground are sized through the scale of a root object, and those that fill do so by a tween on a
 * child scale. Renderers and roots come from the settings and may be unset, so they are tested
 * before use.
 */
#include "battle/gimmicks/warning_attack_guides.h"

#include "battle/rules/directions.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"

namespace Korvane {

REGISTER_COMPONENT(WarningAttackGuideBase);
REGISTER_COMPONENT(WarningAttackGuideLine);
REGISTER_COMPONENT(WarningAttackGuideTrail);
REGISTER_COMPONENT(WarningAttackGuideArc);
REGISTER_COMPONENT(GroundFan);
REGISTER_COMPONENT(WarningAttackGuideGround);
REGISTER_COMPONENT(WarningAttackGuideGroundFill);
REGISTER_COMPONENT(WarningAttackGuideLineFill);

namespace {

// Each point of a path gets this y, so the path stays level whatever the height of the shooter or
// of the hit.
constexpr float groundHeight = 0.5f;

// Compares the squared distance, which saves a root: 1e-10 means less than 0.00001 apart.
bool IsSame(glm::vec3 a, glm::vec3 b) {
  auto way = a - b;
  return glm::dot(way, way) < 1e-10f;
}

}  // namespace

// Gives at least two points. The first is `pos` at ground height, and each hit adds one.
std::vector<glm::vec3> WarningAttackGuideBase::GetPathByRaycast(glm::vec3 pos, glm::vec3 direction,
                                                                LayerMask layerMask, int reflectCount,
                                                                engine::Tag stopCastByTag) {
  std::vector<glm::vec3> path{{pos.x, groundHeight, pos.z}};
  auto way = direction;
  // A `reflectCount` of 2 allows three casts and so up to four points. A cast that misses ends the
  // path at the last hit.
  for (int i = 0; i <= reflectCount; ++i) {
    // A little off the wall that it leaves.
    auto from = i == 0 ? path.back() : path.back() + way * 0.001f;
    auto hit = Physics::RayCast(from, way, 1000, layerMask, Physics::Triggers::Met);
    if (!hit) break;
    path.emplace_back(hit.point.x, groundHeight, hit.point.z);
    // The hit that carries the tag is already in the path and becomes its last point.
    if (stopCastByTag != engine::Tag::None && hit.collider->Host().Tag() == stopCastByTag) break;
    way = glm::reflect(way, hit.normal);
  }
  if (path.size() == 1) path.push_back(path[0] + direction * 200.0f);
  return path;
}

// ── Lines ──

void WarningAttackGuideLine::Initialize(Object& shooter, float size, LayerMask layerMask, int reflectCount,
                                        float customAngle, float limitDistance) {
  _aim = {shooter, layerMask, reflectCount, customAngle, limitDistance};
  _lastForward = {};
  if (_lineRenderer) _lineRenderer->width = size;
  for (auto& line : _subLineRenderers)
    if (line) line->width = size;
  Draw();
}

// Casting is left out while the shooter's forward stays the same; its position is read anew with
// each redraw.
void WarningAttackGuideLine::OnStep() {
  if (_aim.Shooter && !IsSame(_aim.Shooter->Forward(), _lastForward)) Draw();
}

void WarningAttackGuideLine::Draw() {
  _lastForward = _aim.Shooter->Forward();
  auto path = GetPathByRaycast(_aim.Shooter->Position(), Turned(_lastForward, _aim.CustomAngle), _aim.Layers,
                               _aim.ReflectCount);
  // Two points mean a single stretch. If it is 12 long and the limit is 8, the end moves back to 8
  // from the start; a path with a bounce keeps its length.
  if (path.size() == 2 && _aim.LimitDistance > 0 && glm::distance(path[0], path[1]) >= _aim.LimitDistance)
    path[1] = path[0] + UnitOf(path[1] - path[0]) * _aim.LimitDistance;
  auto draw = [&](const Ptr<LineRenderer>& line) {
    if (!line) return;
    line->inWorld = true;
    line->points = path;
  };
  draw(_lineRenderer);
  for (auto& line : _subLineRenderers) draw(line);
}

void WarningAttackGuideTrail::Initialize(Object& shooter, float moveTime, float size, LayerMask layerMask) {
  _shooter = shooter;
  _moveTime = _remaining = moveTime;
  _layers = layerMask;
  // Zero differs from any real forward, so the first OnStep starts a run without waiting for a
  // turn.
  _lastForward = {};
  if (_trailRenderer) _trailRenderer->width = _trailRenderer->endWidth = size;
}

void WarningAttackGuideTrail::OnStep() {
  // The time is taken off before the turn is tested, so it runs down while the shooter keeps still
  // too. Once `_moveTime` is used up, turning starts no new run.
  if (!_shooter || (_remaining -= Time::Delta()) <= 0 || IsSame(_shooter->Forward(), _lastForward)) return;
  _lastForward = _shooter->Forward();
  auto path = GetPathByRaycast(_shooter->Position(), _lastForward, _layers, 0);
  Host().SetPosition(path[0]);
  // Cleared after the jump back to the start, so the jump leaves no streak. The old tween has to
  // end before the new one, or both would move the object.
  if (_trailRenderer) _trailRenderer->Clear();
  _tweener.Kill();
  _tweener = Tween::Path(Host(), path, _moveTime, PathKind::Straight);
}

// ── On the ground ──

void GroundFan::Draw(Painter& painter) {
  // Looked up once and never destroyed, so it does not depend on the order of clean-up at exit.
  static auto& white = *new Shared<Sprite>(FindBuiltinSprite("White"));
  constexpr int parts = 24;
  float angle = glm::radians(Property("_Angle", 90.0f));
  std::array<glm::vec2, parts + 2> corners{}, places{};
  for (int i = 0; i <= parts; ++i) {
    // The fan spreads evenly to both sides of the y axis. At 90 degrees `i` = 0 gives -45, 12
    // gives 0, which is the corner (0, 1), and 24 gives 45. Corner 0 stays at the centre, so 24
    // slices need 26 corners.
    float turn = angle * (static_cast<float>(i) / parts - 0.5f);
    corners[static_cast<size_t>(i) + 1] = {std::sin(turn), std::cos(turn)};
  }
  places.fill({0.5f, 0.5f});
  painter.DrawFan(*white, corners, places, Property("_Color", Color::red));
}

void WarningAttackGuideArc::Initialize(float fanAngle, float customAngle) {
  if (_rootTransform) _rootTransform->SetLocalAngles({0, customAngle, 0});
  auto* fan = _fanTransform ? _fanTransform->Get<WorldVisual>() : nullptr;
  if (!fan) return;
  fan->overrides.Set("_Color", _color);
  fan->overrides.Set("_Angle", fanAngle);
}

Task<> WarningAttackGuideGroundFill::InitializeAsync(float scale, float fillTime) {
  if (_commonRoot) _commonRoot->SetLocalScale(scale);
  // Without a circle to fill there is nothing to wait for, and the task is already done.
  if (!_fillCircleRoot) return Task<>::FromResult();
  _fillCircleRoot->SetLocalScale(0);
  return Tween::Scale(*_fillCircleRoot, 1, fillTime).GetTask();
}

void WarningAttackGuideLineFill::Initialize(float widthScale, float heightScale, float fillTime,
                                            bool isVerticalFill, float customAngle) {
  if (_commonRoot) {
    _commonRoot->SetLocalScale({widthScale, 1, heightScale});
    _commonRoot->SetLocalAngles({0, customAngle, 0});
  }
  if (!_fillLineRoot) return;
  // The tween brings all three axes to 1, so only those that begin at 0 grow: x when vertical, y
  // and z otherwise.
  _fillLineRoot->SetLocalScale(isVerticalFill ? glm::vec3(0, 1, 1) : glm::vec3(1, 0, 0));
  Tween::Scale(*_fillLineRoot, 1, fillTime).Forget();
}

void WarningAttackGuideLineFill::SetHeightScale(float heightScale) {
  // The width set by Initialize is read back and kept.
  if (_commonRoot) _commonRoot->SetLocalScale({_commonRoot->LocalScale().x, 1, heightScale});
}

}  // namespace Korvane
