#include "engine/physics/physics_world.h"

#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/physics/bullet_math.h"

namespace engine {

REGISTER_COMPONENT(Collider);
REGISTER_COMPONENT(SphereCollider);
REGISTER_COMPONENT(BoxCollider);
REGISTER_COMPONENT(CapsuleCollider);
REGISTER_COMPONENT(RigidBody);

namespace {

constexpr float skin = 0.01f;  // solids so near still touch

std::unique_ptr<btConvexShape> BulletShapeOf(const Shape& shape) {
  if (auto* box = std::get_if<BoxShape>(&shape)) {
    auto made = std::make_unique<btBoxShape>(ToBullet(box->half));
    made->setMargin(0.002f);  // its corners are rounded by so much
    return made;
  }
  auto& round = std::get<RoundShape>(shape);
  if (round.from == round.to) return std::make_unique<btSphereShape>(round.radius);
  return std::make_unique<btCapsuleShape>(round.radius, glm::distance(round.from, round.to));
}

btTransform BulletPlaceOf(const Shape& shape) {
  if (auto* box = std::get_if<BoxShape>(&shape))
    return btTransform(ToBullet(box->rotation), ToBullet(box->center));
  auto& round = std::get<RoundShape>(shape);
  auto turn = btQuaternion::getIdentity();
  if (round.from != round.to)
    turn = shortestArcQuat(btVector3(0, 1, 0), ToBullet(glm::normalize(round.to - round.from)));
  return btTransform(turn, ToBullet((round.from + round.to) * 0.5f));
}

bool SameSize(const Shape& a, const Shape& b) {
  if (a.index() != b.index()) return false;
  if (auto* box = std::get_if<BoxShape>(&a)) return box->half == std::get<BoxShape>(b).half;
  auto &roundA = std::get<RoundShape>(a), &roundB = std::get<RoundShape>(b);
  return roundA.radius == roundB.radius &&
         std::abs(glm::distance(roundA.from, roundA.to) - glm::distance(roundB.from, roundB.to)) < 1e-5f;
}

glm::vec3 AlongGround(glm::vec3 normal) {
  normal.y = 0;
  float flat = glm::length(normal);
  return flat > 0.1f ? normal / flat : glm::vec3(1, 0, 0);
}

bool LayersMeet(const Collider& a, const Collider& b) {
  return LayersMetBy(a.Host().Layer()) & MaskOf(b.Host().Layer());
}

int lastId = 0;

}  // namespace

struct Collider::Form {
  int id = ++lastId;
  int life = 0;
  Shape shape;  // as last seen
  bool isTrigger = false;
  Ptr<RigidBody> body;
  std::unique_ptr<btConvexShape> bulletShape;
  btCollisionObject bulletObject;
};

struct PhysicsWorld::Space {
  // Fixed solids never meet.
  struct Meetings : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
      auto &first = Of(a), &second = Of(b);
      return first.isTrigger || second.isTrigger || BodyOf(first) || BodyOf(second);
    }
  };
  static Collider& Of(const btBroadphaseProxy* proxy) {
    return *static_cast<Collider*>(static_cast<btCollisionObject*>(proxy->m_clientObject)->getUserPointer());
  }

  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btCollisionWorld world{&dispatcher, &broadphase, &configuration};
  Meetings meetings;

  Space() { broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&meetings); }
};

// ── Colliders ──

Collider::Collider() : _form(std::make_unique<Form>()) {}
Collider::~Collider() = default;

RigidBody* Collider::Body() const { return Host().GetInParents<RigidBody>(true); }

Shape SphereCollider::WorldShape() const {
  auto place = Host().ToWorld(center);
  auto scale = glm::abs(Host().Scale());
  return RoundShape{place, place, radius * std::max({scale.x, scale.y, scale.z})};
}

Shape BoxCollider::WorldShape() const {
  return BoxShape{Host().ToWorld(center), glm::abs(size * Host().Scale()) * 0.5f, Host().Rotation()};
}

Shape CapsuleCollider::WorldShape() const {
  auto scale = glm::abs(Host().Scale());
  int along = static_cast<int>(axis);
  float thickness = radius * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
  glm::vec3 reach{0};
  reach[along] = std::max(0.0f, height * scale[along] * 0.5f - thickness);
  reach = Host().Rotation() * reach;
  auto place = Host().ToWorld(center);
  return RoundShape{place - reach, place + reach, scale[along] > 0 ? thickness : 0};
}

void Collider::OnActivated() { PhysicsWorld::Instance().Add(*this); }
void Collider::OnDeactivated() { PhysicsWorld::Instance().Remove(*this); }

// ── Bodies ──

void RigidBody::OnActivated() {
  PhysicsWorld::Instance().Add(*this);
  Host().WatchMoves();  // the colliders below it belong to it now
}
void RigidBody::OnDeactivated() { PhysicsWorld::Instance().Remove(*this); }

void RigidBody::SetKinematic(bool kinematic) {
  isKinematic = kinematic;
  if (kinematic) velocity = glm::vec3(0);
}

// ── The world ──

PhysicsWorld::PhysicsWorld() : _space(std::make_unique<Space>()) {}

PhysicsWorld& PhysicsWorld::Instance() {
  static auto& world = *new PhysicsWorld();
  return world;
}

const Shape& PhysicsWorld::ShapeOf(const Collider& collider) { return collider._form->shape; }
RigidBody* PhysicsWorld::BodyOf(const Collider& collider) { return collider._form->body.Get(); }

// Whether it can touch anything now. One that was destroyed in this frame is still active.
bool PhysicsWorld::Counts(const Collider& collider) {
  return collider.IsActive() && !collider.Host().IsLeaving();
}

void PhysicsWorld::Add(Collider& collider) {
  ++collider._form->life;
  _colliders.push_back(&collider);
  collider.Host().WatchMoves();
}

void PhysicsWorld::Remove(Collider& collider) {
  std::erase(_colliders, &collider);
  Leave(collider);
}

void PhysicsWorld::Leave(Collider& collider) {
  auto& object = collider._form->bulletObject;
  if (object.getBroadphaseHandle()) _space->world.removeCollisionObject(&object);
}

void PhysicsWorld::Place(Collider& collider, const Shape& shape) {
  auto& form = *collider._form;
  auto& object = form.bulletObject;
  bool isResized = !form.bulletShape || !SameSize(shape, form.shape);
  if (form.isTrigger != collider.isTrigger) Leave(collider);
  form.isTrigger = collider.isTrigger;
  form.shape = shape;
  if (!HasSize(shape)) return Leave(collider);
  if (isResized) {
    form.bulletShape = BulletShapeOf(shape);
    object.setCollisionShape(form.bulletShape.get());
  }
  object.setUserPointer(&collider);
  object.setWorldTransform(BulletPlaceOf(shape));
  if (object.getBroadphaseHandle())
    _space->world.updateSingleAabb(&object);
  else
    _space->world.addCollisionObject(&object, btBroadphaseProxy::AllFilter, btBroadphaseProxy::AllFilter);
}

// Brings colliders to where their objects are now.
void PhysicsWorld::FollowMoves() {
  auto follow = [this](auto& self, Object& object) -> void {
    for (auto& component : object.Components()) {
      if (!component->GetClass().Is(Collider::Class()) || !component->IsActive()) continue;
      auto& collider = static_cast<Collider&>(*component);
      // Whom it meets depends on its body, as on being a trigger.
      auto* body = collider.Body();
      if (collider._form->body != body) Leave(collider);
      collider._form->body = body;
      Place(collider, collider.WorldShape());
    }
    for (int i = 0; i < object.ChildCount(); ++i)
      if (object.Child(i).IsWatched()) self(self, object.Child(i));
  };
  for (auto& object : Object::TakeMoved())
    if (object) follow(follow, *object);
}

void PhysicsWorld::Step() {
  if (_colliders.empty() && _bodies.empty()) return;
  FollowMoves();
  for (auto* collider : _colliders)
    if (auto shape = collider->WorldShape();
        shape != collider->_form->shape || collider->isTrigger != collider->_form->isTrigger)
      Place(*collider, shape);
  MoveBodies();
  FollowMoves();
  FindPairs();
  PushApart();
  for (auto* body : _bodies) body->velocity *= std::max(0.0f, 1 - body->damping * Time::StepLength());
  Report();
}

void PhysicsWorld::MoveBodies() {
  for (auto* body : _bodies) {
    if (body->isKinematic) continue;
    auto way = body->velocity * body->frozen.Free() * Time::StepLength();
    if (way != glm::vec3(0)) body->Host().SetPosition(body->Host().Position() + WayOf(*body, way));
  }
}

// A fast body would come out behind a wall: it goes as far as something solid and then along that.
glm::vec3 PhysicsWorld::WayOf(RigidBody& body, glm::vec3 way) {
  float length = glm::length(way);
  if (length < 0.25f) return way;
  auto* collider = body.Get<Collider>();
  if (!collider || collider->isTrigger || !Counts(*collider)) return way;
  auto bounds = BoundsOf(ShapeOf(*collider));
  float radius = std::min(bounds.Size().x, bounds.Size().z) * 0.5f;
  if (length < radius) return way;
  auto hits = Cast(bounds.Center(), radius * 0.5f, way, false, [&](const Collider& other) {
    return !other.isTrigger && BodyOf(other) != &body && LayersMeet(*collider, other);
  });
  if (hits.empty()) return way;
  auto free = way * std::min(1.0f, (hits[0].distance + radius * 0.25f) / length);
  auto normal = AlongGround(hits[0].normal);
  auto rest = way - free;
  rest -= normal * glm::dot(rest, normal);
  return free + rest * std::min(1.0f, radius / std::max(glm::length(rest), 1e-6f));
}

void PhysicsWorld::FindPairs() {
  _space->broadphase.calculateOverlappingPairs(&_space->dispatcher);
  std::swap(_pairs, _lastPairs);
  _pairs.clear();
  auto& candidates = _space->broadphase.getOverlappingPairCache()->getOverlappingPairArray();
  for (int i = 0; i < candidates.size(); ++i) {
    auto *a = &Space::Of(candidates[i].m_pProxy0), *b = &Space::Of(candidates[i].m_pProxy1);
    if (a->_form->id > b->_form->id) std::swap(a, b);
    auto *bodyA = BodyOf(*a), *bodyB = BodyOf(*b);
    if ((bodyA && bodyA == bodyB) || !LayersMeet(*a, *b) || !Counts(*a) || !Counts(*b)) continue;
    bool isSolid = !a->isTrigger && !b->isTrigger;
    bool moves = (bodyA && !bodyA->isKinematic) || (bodyB && !bodyB->isKinematic);
    if (isSolid && !moves) continue;
    auto touch = MeasureTouch(ShapeOf(*a), ShapeOf(*b));
    if (touch.distance > (isSolid ? skin : 0)) continue;
    _pairs.push_back(
        {{a, b}, {a->_form->id, b->_form->id}, {a->_form->life, b->_form->life}, isSolid, touch});
  }
  std::ranges::sort(_pairs, {}, &Pair::ids);
}

// Along the ground, in a few rounds, as one push may cause the next.
void PhysicsWorld::PushApart() {
  std::unordered_map<RigidBody*, glm::vec3> pushes;
  auto share = [](RigidBody* body, glm::vec3 direction) {
    bool gives = body && !body->isKinematic && glm::length(direction * body->frozen.Free()) > 0.01f;
    return gives ? 1 / std::max(body->mass, 0.001f) : 0;
  };
  for (int round = 0; round < 4; ++round)
    for (auto& pair : _pairs) {
      if (!pair.isSolid || pair.touch.distance >= 0) continue;
      auto *a = BodyOf(*pair.colliders[0]), *b = BodyOf(*pair.colliders[1]);
      auto normal = AlongGround(pair.touch.normal);
      float shareA = share(a, normal), shareB = share(b, normal);
      if (shareA + shareB == 0) continue;
      auto &pushA = pushes[a], &pushB = pushes[b];
      float depth =
          -pair.touch.distance - glm::dot((a ? pushA : glm::vec3(0)) - (b ? pushB : glm::vec3(0)), normal);
      if (depth <= 0) continue;
      if (shareA > 0) pushA += normal * (depth * shareA / (shareA + shareB)) * a->frozen.Free();
      if (shareB > 0) pushB -= normal * (depth * shareB / (shareA + shareB)) * b->frozen.Free();
      // What can't give way stops the other.
      if (shareB == 0) a->velocity -= normal * std::min(0.0f, glm::dot(a->velocity, normal));
      if (shareA == 0) b->velocity -= normal * std::max(0.0f, glm::dot(b->velocity, normal));
    }
  for (auto& [body, push] : pushes)
    if (body && push != glm::vec3(0)) body->Host().SetPosition(body->Host().Position() + push);
}

// ── Reports ──

namespace {

// Components of the collider's own object that listen. Most classes don't, which is remembered.
template <class... Args, class... Given>
void Tell(const Collider& collider, void (ContactHandler::*call)(Args...), Given&&... given) {
  static auto& deaf = *new std::unordered_set<const ComponentClass*>();
  auto& components = collider.Host().Components();
  for (size_t i = 0; i < components.size(); ++i) {
    Keep<Component> component = components[i];
    if (!component->IsActive() || deaf.contains(&component->GetClass())) continue;
    auto* handler = dynamic_cast<ContactHandler*>(component.Get());
    if (!handler) {
      deaf.insert(&component->GetClass());
      continue;
    }
    try {
      (handler->*call)(given...);
    } catch (...) {
      ReportError(std::current_exception(), collider.Host().Name());
    }
  }
}

// Missiles hear of a contact first.
std::array<Keep<Collider>, 2> InOrder(Collider& a, Collider& b) {
  bool turned = b.Host().Layer() == Layer::Missile && a.Host().Layer() != Layer::Missile;
  return turned ? std::array<Keep<Collider>, 2>{&b, &a} : std::array<Keep<Collider>, 2>{&a, &b};
}

}  // namespace

void PhysicsWorld::Report() {
  // Handlers may load scenes, which step again later, and change any collider.
  auto last = std::exchange(_lastPairs, {});
  auto now = std::exchange(_pairs, {});
  std::vector<Pair> touching;
  touching.reserve(now.size());
  size_t old = 0;
  auto endUpTo = [&](const std::array<int, 2>& ids) {
    for (; old < last.size() && last[old].ids < ids; ++old) End(last[old]);
  };
  for (auto& pair : now) {
    endUpTo(pair.ids);
    bool isKnown = old < last.size() && last[old].ids == pair.ids;
    if (isKnown && (last[old].lives != pair.lives || last[old].isSolid != pair.isSolid)) {
      End(last[old]);
      isKnown = false;
      ++old;
    } else if (isKnown) {
      ++old;
    }
    auto &a = pair.colliders[0], &b = pair.colliders[1];
    bool isThere = a && b && Counts(*a) && Counts(*b) && a->_form->life == pair.lives[0] &&
                   b->_form->life == pair.lives[1];
    if (isThere) Begin(pair, !isKnown);
    // One that was switched off meanwhile is left in the next step.
    if (isThere || isKnown) touching.push_back(pair);
  }
  endUpTo({INT_MAX, INT_MAX});
  _pairs = std::move(touching);
}

void PhysicsWorld::Begin(Pair& pair, bool isNew) {
  auto sides = InOrder(*pair.colliders[0], *pair.colliders[1]);
  for (int i : {0, 1}) {
    auto &own = *sides[static_cast<size_t>(i)], &other = *sides[static_cast<size_t>(1 - i)];
    if (pair.isSolid) {
      Contact contact{other, pair.touch.point,
                      &own == pair.colliders[0].Get() ? pair.touch.normal : -pair.touch.normal};
      Tell(own, isNew ? &ContactHandler::OnContactEnter : &ContactHandler::OnContactStay, contact);
    } else {
      Tell(own, isNew ? &ContactHandler::OnTriggerEnter : &ContactHandler::OnTriggerStay, other);
    }
  }
}

// Nobody is told of what was destroyed.
void PhysicsWorld::End(const Pair& pair) {
  auto &a = pair.colliders[0], &b = pair.colliders[1];
  if (!a || !b || a->Host().IsLeaving() || b->Host().IsLeaving()) return;
  auto sides = InOrder(*a, *b);
  auto call = pair.isSolid ? &ContactHandler::OnContactExit : &ContactHandler::OnTriggerExit;
  Tell(*sides[0], call, *sides[1]);
  Tell(*sides[1], call, *sides[0]);
}

// ── Queries ──

namespace {

// What a cast meets, from Bullet's callbacks.
template <class Callback, class Result>
class Hits : public Callback {
 public:
  Hits(bool all, float length, const PhysicsWorld::Filter& isMet)
      : _all(all), _length(length), _isMet(isMet) {}

  bool needsCollision(btBroadphaseProxy* proxy) const override {
    return _isMet(Of(static_cast<btCollisionObject*>(proxy->m_clientObject)));
  }
  btScalar addSingleResult(Result& result, bool) override {
    float fraction = result.m_hitFraction;
    if (fraction <= 0) return this->m_closestHitFraction;  // it starts in there
    if (!_all) found.clear();
    if constexpr (std::is_same_v<Callback, btCollisionWorld::RayResultCallback>)
      found.push_back(
          {&Of(result.m_collisionObject), {}, FromBullet(result.m_hitNormalLocal), fraction * _length});
    else
      found.push_back({&Of(result.m_hitCollisionObject), FromBullet(result.m_hitPointLocal),
                       FromBullet(result.m_hitNormalLocal), fraction * _length});
    if (!_all) this->m_closestHitFraction = fraction;
    return this->m_closestHitFraction;
  }

  std::vector<RayHit> found;

 private:
  static Collider& Of(const btCollisionObject* object) {
    return *static_cast<Collider*>(object->getUserPointer());
  }
  bool _all;
  float _length;
  const PhysicsWorld::Filter& _isMet;
};

}  // namespace

std::vector<RayHit> PhysicsWorld::Cast(glm::vec3 from, float radius, glm::vec3 way, bool all,
                                       const Filter& isMet) {
  FollowMoves();
  float length = glm::length(way);
  if (length <= 0) return {};
  RoundShape start{from, from, radius};
  Filter isMetOnTheWay = [&](const Collider& collider) {
    return isMet(collider) && Counts(collider) && MeasureTouch(start, ShapeOf(collider)).distance > 0;
  };
  std::vector<RayHit> found;
  auto to = from + way;
  if (radius > 0) {
    btSphereShape sphere(radius);
    Hits<btCollisionWorld::ConvexResultCallback, btCollisionWorld::LocalConvexResult> hits(all, length,
                                                                                           isMetOnTheWay);
    auto place = [](glm::vec3 at) { return btTransform(btQuaternion::getIdentity(), ToBullet(at)); };
    _space->world.convexSweepTest(&sphere, place(from), place(to), hits);
    found = std::move(hits.found);
  } else {
    Hits<btCollisionWorld::RayResultCallback, btCollisionWorld::LocalRayResult> hits(all, length,
                                                                                     isMetOnTheWay);
    _space->world.rayTest(ToBullet(from), ToBullet(to), hits);
    found = std::move(hits.found);
    for (auto& hit : found) hit.point = from + way * (hit.distance / length);
  }
  std::ranges::sort(found, [](auto& a, auto& b) {
    return std::pair(a.distance, a.collider->_form->id) < std::pair(b.distance, b.collider->_form->id);
  });
  return found;
}

std::vector<Collider*> PhysicsWorld::Overlap(const RoundShape& sphere, const Filter& isMet) {
  FollowMoves();
  struct Near : btBroadphaseAabbCallback {
    std::vector<Collider*> found;
    bool process(const btBroadphaseProxy* proxy) override {
      found.push_back(&Space::Of(proxy));
      return true;
    }
  } near;
  auto bounds = BoundsOf(sphere);
  _space->broadphase.aabbTest(ToBullet(bounds.min), ToBullet(bounds.max), near);
  std::erase_if(near.found, [&](auto* collider) {
    return !isMet(*collider) || !Counts(*collider) || MeasureTouch(sphere, ShapeOf(*collider)).distance > 0;
  });
  std::ranges::sort(near.found, {}, [](auto* collider) { return collider->_form->id; });
  return std::move(near.found);
}

namespace {

PhysicsWorld::Filter Among(LayerMask layers, Physics::Triggers triggers) {
  return [=](const Collider& collider) {
    return (layers & MaskOf(collider.Host().Layer())) &&
           (triggers == Physics::Triggers::Met || !collider.isTrigger);
  };
}

std::vector<RayHit> Cast(glm::vec3 from, float radius, glm::vec3 direction, float distance, bool all,
                         const PhysicsWorld::Filter& isMet) {
  float length = glm::length(direction);
  if (length < 1e-6f) return {};
  auto way = direction * (std::min(distance, 1000.0f) / length);
  return PhysicsWorld::Instance().Cast(from, radius, way, all, isMet);
}

RayHit First(std::vector<RayHit> hits) { return hits.empty() ? RayHit() : std::move(hits.front()); }

[[maybe_unused]] const bool station =
    Loop::AddStation(Phase::Contacts, [] { PhysicsWorld::Instance().Step(); });

}  // namespace

RayHit Physics::RayCast(glm::vec3 from, glm::vec3 direction, float distance, LayerMask layers,
                        Triggers triggers) {
  return First(Cast(from, 0, direction, distance, false, Among(layers, triggers)));
}
std::vector<RayHit> Physics::RayCastAll(glm::vec3 from, glm::vec3 direction, float distance, LayerMask layers,
                                        Triggers triggers) {
  return Cast(from, 0, direction, distance, true, Among(layers, triggers));
}
RayHit Physics::SphereCast(glm::vec3 from, float radius, glm::vec3 direction, float distance,
                           LayerMask layers, Triggers triggers) {
  return First(Cast(from, radius, direction, distance, false, Among(layers, triggers)));
}
std::vector<RayHit> Physics::SphereCastAll(glm::vec3 from, float radius, glm::vec3 direction, float distance,
                                           LayerMask layers, Triggers triggers) {
  return Cast(from, radius, direction, distance, true, Among(layers, triggers));
}
std::vector<Collider*> Physics::OverlapSphere(glm::vec3 center, float radius, LayerMask layers,
                                              Triggers triggers) {
  return PhysicsWorld::Instance().Overlap({center, center, radius}, Among(layers, triggers));
}

}  // namespace engine
