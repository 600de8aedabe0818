/*
 * Runs the physics step: it brings collider shapes to where their objects are, moves bodies by
 * their velocity, finds the pairs that touch, pushes solids apart along the ground and tells
 * handlers what began, lasts or ended. Switching a collider or body on or off enters it into the
 * one world or takes it out. Pairs stay sorted by the ids of their colliders, so comparing the
 * lists of two steps side by side tells a new contact from an old one. Casts and overlaps follow
 * pending moves first, so they may be asked between steps.
 */
#include "engine/physics/physics_world.h"

#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/physics/bullet_math.h"
#include "engine/physics/physics_space.h"

namespace engine {

REGISTER_COMPONENT(Collider);
REGISTER_COMPONENT(SphereCollider);
REGISTER_COMPONENT(BoxCollider);
REGISTER_COMPONENT(CapsuleCollider);
REGISTER_COMPONENT(RigidBody);

namespace {

// The Bullet shape lives only as long as the call, so `use` must not keep a reference to it.
template <class Use>
void WithBulletShape(const Shape& shape, Use use) {
  if (auto* box = std::get_if<BoxShape>(&shape)) {
    btBoxShape made(ToBullet(box->half));
    made.setMargin(0.002f);  // its corners are rounded by so much
    return use(made);
  }
  auto& round = std::get<RoundShape>(shape);
  if (round.from == round.to) return use(btSphereShape(round.radius));
  // Bullet's capsule takes the distance between the centres of its caps, not its whole height:
  // ends 2 apart with radius 0.5 are 3 high.
  use(btCapsuleShape(round.radius, glm::distance(round.from, round.to)));
}

// Has to match the shapes made by WithBulletShape: Bullet centres them on their origin and stands
// a capsule along y, so a round shape is put at its middle and turned from y to its own line.
btTransform BulletPlaceOf(const Shape& shape) {
  if (auto* box = std::get_if<BoxShape>(&shape))
    return btTransform(ToBullet(box->rotation), ToBullet(box->center));
  auto& round = std::get<RoundShape>(shape);
  auto turn = btQuaternion::getIdentity();
  // A sphere has no direction, and normalizing a zero vector would give NaN.
  if (round.from != round.to)
    turn = shortestArcQuat(btVector3(0, 1, 0), ToBullet(glm::normalize(round.to - round.from)));
  return btTransform(turn, ToBullet((round.from + round.to) * 0.5f));
}

// Whether a sphere on its way may come into the bounds.
bool WayCrosses(glm::vec3 from, float radius, glm::vec3 way, const Bounds& bounds) {
  // The fractions of the way between which the sphere is within the bounds on all axes so far. On
  // x from 0 with radius 1 and a way of 10, bounds of 5 to 6 give 0.4 to 0.7.
  float enter = 0, leave = 1;
  for (int axis = 0; axis < 3; ++axis) {
    // Avoids a division by zero. Skipping an axis can only let more through, and the exact cast
    // comes later.
    if (way[axis] == 0) continue;
    float a = (bounds.min[axis] - radius - from[axis]) / way[axis];
    float b = (bounds.max[axis] + radius - from[axis]) / way[axis];
    // On a way towards negative values the far side gives the smaller fraction, hence the min and
    // max.
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  return enter <= leave;
}

// The flattened normal at length 1. One that is nearly upright has no useful direction along the
// ground, so x is taken: (0, 0.8, -0.6) gives (0, 0, -1), but (0, 0.998, 0.06) gives (1, 0, 0).
glm::vec3 AlongGround(glm::vec3 normal) {
  normal.y = 0;
  float flat = glm::length(normal);
  return flat > 0.1f ? normal / flat : glm::vec3(1, 0, 0);
}

bool LayersMeet(const Collider& a, const Collider& b) {
  return LayersMetBy(a.Host().Layer()) & MaskOf(b.Host().Layer());
}

}  // namespace

// ── Colliders ──

Collider::Collider() : _form(std::make_unique<Form>()) {}
Collider::~Collider() = default;

// The nearest body from its own object upwards, or null. As this climbs the tree, Follow stores
// the result in the form and the step reads it through BodyOf.
RigidBody* Collider::Body() const {
  for (const Object* object = &Host(); object; object = object->Parent())
    if (auto* body = object->GetExact<RigidBody>()) return body;
  return nullptr;
}

Shape SphereCollider::WorldShape() const {
  auto place = Host().ToWorld(center);
  auto scale = glm::abs(Host().Scale());
  // A sphere can't be stretched, so the largest scale counts: radius 0.5 under a scale of (1, -3,
  // 2) becomes 1.5.
  return RoundShape{place, place, radius * std::max({scale.x, scale.y, scale.z})};
}

Shape BoxCollider::WorldShape() const {
  // `size` is the full edge length. Without abs a mirrored object would get negative half sizes.
  return BoxShape{Host().ToWorld(center), glm::abs(size * Host().Scale()) * 0.5f, Host().Rotation()};
}

Shape CapsuleCollider::WorldShape() const {
  auto scale = glm::abs(Host().Scale());
  int along = static_cast<int>(axis);
  // The two axes across the capsule: along y (1) these are z (2) and x (0).
  float thickness = radius * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
  glm::vec3 reach{0};
  // `height` includes the caps. Height 2 and radius 0.5 put the ends 0.5 from the middle; one
  // lower than it is thick becomes a sphere.
  reach[along] = std::max(0.0f, height * scale[along] * 0.5f - thickness);
  reach = Host().Rotation() * reach;
  auto place = Host().ToWorld(center);
  // Flattened to nothing along its axis it gets radius 0, which HasSize reports as no size.
  return RoundShape{place - reach, place + reach, scale[along] > 0 ? thickness : 0};
}

void Collider::OnActivated() { PhysicsWorld::Instance().Add(*this); }
void Collider::OnDeactivated() { PhysicsWorld::Instance().Remove(*this); }

// ── Bodies ──

void RigidBody::OnActivated() {
  PhysicsWorld::Instance().Add(*this);
  Host().WatchMoves();  // the colliders below it belong to it now
}
void RigidBody::OnDeactivated() {
  PhysicsWorld::Instance().Remove(*this);
  Host().WatchMoves();  // or to another one above
}

void RigidBody::SetKinematic(bool kinematic) {
  isKinematic = kinematic;
  // MoveBodies passes over kinematic bodies, so a velocity left here could carry the body off once
  // it is switched back.
  if (kinematic) velocity = glm::vec3(0);
}

// ── The world ──

PhysicsWorld::PhysicsWorld() : _space(std::make_unique<Space>()) {}

PhysicsWorld& PhysicsWorld::Instance() {
  // Made at first use and never destroyed, so colliders that are switched off while the program
  // ends still find it.
  static auto& world = *new PhysicsWorld();
  return world;
}

// The shape as last placed, not as the object stands now. Whoever needs it up to date calls
// FollowMoves first.
const Shape& PhysicsWorld::ShapeOf(const Collider& collider) { return collider._form->shape; }
RigidBody* PhysicsWorld::BodyOf(const Collider& collider) { return collider._form->body.Get(); }
void PhysicsWorld::SetSide(Collider& collider, int side) { collider._form->side = side; }
void PhysicsWorld::MeetOnly(Collider& collider, LayerMask layers) { collider._form->met = layers; }
// Ids order the pairs and also the results of queries. A new one during a contact would make
// Report end that contact and begin another.
void PhysicsWorld::TellLast(Collider& collider) { collider._form->id = ++Collider::Form::lastId; }
// Just a request; PlaceOthers carries it out in the next step.
void PhysicsWorld::LetRest(Collider& collider) { collider._form->mayRest = true; }

// Whether it can touch anything now. One that was destroyed in this frame is still active.
bool PhysicsWorld::Counts(const Collider& collider) {
  return collider.IsActive() && !collider.Host().IsLeaving();
}

void PhysicsWorld::Add(Collider& collider) {
  // Switched off and on between two steps, a collider may touch the same one as before. The
  // changed life lets Report end the old contact and begin a new one.
  ++collider._form->life;
  List(collider);
  collider.Host().WatchMoves();
}

void PhysicsWorld::Remove(Collider& collider) {
  collider._form->mayRest = false;
  // One at rest isn't in `_colliders`. Its number is out of date, so Unlist would take out another
  // collider.
  if (collider._form->rests) return _space->Wake(collider);
  Unlist(collider);
  _space->Leave(collider);
}

void PhysicsWorld::List(Collider& collider) {
  // Its index in `_colliders`, which spares Unlist a search. It has to be kept right whenever an
  // entry changes its place.
  collider._form->number = _colliders.size();
  _colliders.push_back(&collider);
}

void PhysicsWorld::Unlist(Collider& collider) {
  auto number = collider._form->number;
  // The last one fills the gap: taking A out of [A, B, C] leaves [C, B], and C gets number 0. If
  // it is the last itself, this changes nothing before the pop.
  _colliders.back()->_form->number = number;
  _colliders[number] = _colliders.back();
  _colliders.pop_back();
}

// Brings colliders to where their objects are now.
void PhysicsWorld::FollowMoves() {
  // Colliders placed from here on are stamped with this number, so no flags need resetting for the
  // next round.
  ++_space->round;
  auto& moved = _space->moved;
  Object::TakeMoved(moved);
  // With hundreds of them, waiting for the memory of their parts is most of the work.
  auto fetch = [&](size_t i) {
    if (auto* object = i < moved.size() ? moved[i].Get() : nullptr)
      for (auto& component : object->Components()) __builtin_prefetch(component.Get());
  };
  for (size_t i = 0; i < moved.size(); ++i) {
    fetch(i + 3);
    if (moved[i]) Follow(*moved[i]);
  }
}

// `hasNews`: the bodies that its colliders belong to may have changed.
void PhysicsWorld::Follow(Object& object, bool hasNews) {
  if (!object.ActiveInTree()) return;
  // `|=` evaluates its right side even when the parent had news already, so TakeNews is called on
  // each object that is reached.
  hasNews |= object.TakeNews();
  for (auto& component : object.Components()) {
    auto* collider = component->As<Collider>();
    if (!collider || !collider->IsActive()) continue;
    auto& form = *collider->_form;
    if (hasNews) form.body = collider->Body();
    // An object can be reached twice, as one that moved and as a child of another; the stamp
    // spares the second placing.
    if (form.seenInRound != _space->round) Place(*collider);
  }
  // A parent's move carries its children along, and news about bodies concerns them too.
  for (int i = 0; i < object.ChildCount(); ++i)
    if (object.Child(i).IsWatched()) Follow(object.Child(i), hasNews);
}

void PhysicsWorld::Place(Collider& collider) {
  auto& form = *collider._form;
  form.seenInRound = _space->round;
  auto shape = collider.WorldShape();
  // The usual case ends here. One that the space doesn't hold yet has to go on even if its shape
  // equals the stored one.
  if ((form.slot >= 0 || form.rests) && shape == form.shape) return;
  // It moved or changed its size, so it goes back among those that are looked at in each step.
  if (form.rests) {
    _space->Wake(collider);
    List(collider);
  }
  _space->Place(collider, shape);
}

// Those that haven't moved may have changed their size.
void PhysicsWorld::PlaceOthers() {
  // There is no step in the loop head: Unlist puts the last collider at `i`, and that one must be
  // looked at too.
  for (size_t i = 0; i < _colliders.size();) {
    auto& collider = *_colliders[i];
    if (collider._form->seenInRound != _space->round) Place(collider);
    // The request is used up either way. A collider without a slot stays in the list.
    if (!std::exchange(collider._form->mayRest, false) || collider._form->slot < 0) {
      ++i;
      continue;
    }
    Unlist(collider);
    _space->Rest(collider);
  }
}

void PhysicsWorld::Step() {
  if (_colliders.empty() && _bodies.empty() && _space->atRest.candidates.empty()) return;
  // The order matters: shapes first catch up with what code has moved, so that WayOf casts against
  // current ones. After the bodies have moved they catch up again, or pairs would be measured at
  // the old places.
  FollowMoves();
  PlaceOthers();
  MoveBodies();
  FollowMoves();
  FindPairs();
  PushApart();
  // At the default damping of 10, a step of 0.02 seconds leaves 0.8 of the velocity. Without the
  // max a long step would turn the body round.
  for (auto* body : _bodies) body->velocity *= std::max(0.0f, 1 - body->damping * Time::StepLength());
  // Last, since handlers may change bodies and colliders, and the loops above are done by then.
  Report();
}

void PhysicsWorld::MoveBodies() {
  for (auto* body : _bodies) {
    if (body->isKinematic) continue;
    auto way = body->velocity * body->frozen.Free() * Time::StepLength();
    // The cast in WayOf follows moves, so bodies that were moved earlier in this loop are met at
    // their new places.
    if (way != glm::vec3(0)) body->Host().SetPosition(body->Host().Position() + WayOf(*body, way));
  }
}

// A fast body would come out behind a wall: it goes as far as something solid and then along that.
glm::vec3 PhysicsWorld::WayOf(RigidBody& body, glm::vec3 way) {
  float length = glm::length(way);
  // Short ways need no cast: the body ends near where it was, and PushApart takes it out of what
  // it has entered.
  if (length < 0.25f) return way;
  auto* collider = body.Get<Collider>();
  if (!collider || collider->isTrigger || !Counts(*collider)) return way;
  auto bounds = BoundsOf(ShapeOf(*collider));
  float radius = std::min(bounds.Size().x, bounds.Size().z) * 0.5f;
  if (length < radius) return way;
  // The cast sphere has half the radius, so that it doesn't start out touching what the body
  // merely leans on or stands on.
  auto hits = Cast(bounds.Center(), radius * 0.5f, way, false, [&](const Collider& other) {
    return !other.isTrigger && BodyOf(other) != &body && LayersMeet(*collider, other);
  });
  if (hits.empty()) return way;
  // Goes a little into the obstacle, so that FindPairs sees a contact. With radius 0.5, a way of 2
  // and a wall hit head-on at 1, the body goes 1.125; its centre stays 0.125 in front of the wall
  // and is pushed out on the right side.
  auto free = way * std::min(1.0f, (hits[0].distance + radius * 0.25f) / length);
  auto normal = AlongGround(hits[0].normal);
  auto rest = way - free;
  // Takes away the part that leads into or off the obstacle. The slide that remains is cut to one
  // radius, as no cast checks it; 1e-6 guards the division when nothing remains.
  rest -= normal * glm::dot(rest, normal);
  return free + rest * std::min(1.0f, radius / std::max(glm::length(rest), 1e-6f));
}

void PhysicsWorld::FindPairs() {
  // The pairs of the last step are kept for Report, and their old storage is filled anew.
  std::swap(_pairs, _lastPairs);
  _pairs.clear();
  auto& space = *_space;
  space.meetings.clear();
  space.ForEachNearPair([&](Collider* a, Collider* b) { AddIfTouching(a, b); });
  space.SortMeetings();
  // Report walks this list beside the last one, so pairs have to be added by rising ids.
  for (auto& [rank, number] : space.order) {
    auto& [ids, a, b, touch, isSolid] = space.meetings[number];
    _pairs.push_back(
        {{a, b}, {a->_form->id, b->_form->id}, {a->_form->life, b->_form->life}, isSolid, touch});
  }
}

void PhysicsWorld::AddIfTouching(Collider* a, Collider* b) {
  // The lower id goes first, so that a pair has the same ids in each step, whichever way round the
  // space finds it.
  if (a->_form->id > b->_form->id) std::swap(a, b);
  auto *bodyA = BodyOf(*a), *bodyB = BodyOf(*b);
  if (bodyA && bodyA == bodyB) return;
  bool isSolid = !a->isTrigger && !b->isTrigger;
  bool moves = (bodyA && !bodyA->isKinematic) || (bodyB && !bodyB->isKinematic);
  // Two solids that can't be moved have nothing to settle, and leaving early saves the measuring.
  // Triggers are measured even if neither side moves.
  if (isSolid && !moves) return;
  auto touch = MeasureTouch(ShapeOf(*a), ShapeOf(*b));
  if (touch.distance > (isSolid ? Space::Skin : 0)) return;
  // Both ids in one number that sorts by the first, then the second: (3, 7) comes before (4, 1).
  auto idA = static_cast<uint64_t>(a->_form->id), idB = static_cast<uint64_t>(b->_form->id);
  _space->meetings.push_back({idA << 32 | idB, a, b, touch, isSolid});
}

// Also those who only touch: a push may drive one into the other.
void PhysicsWorld::FindSqueezes() {
  auto& pushes = _space->pushes;
  pushes.clear();
  for (auto& pair : _pairs)
    if (pair.isSolid)
      for (auto& collider : pair.colliders) pushes.push_back({BodyOf(*collider)});
  // One entry for each body, found by binary search later. Colliders without a body share the
  // entry of null.
  std::ranges::sort(pushes, {}, &Space::Push::body);
  pushes.erase(std::ranges::unique(pushes, {}, &Space::Push::body).begin(), pushes.end());

  // Gives pointers into `pushes`, so that must not grow or be sorted again until PushApart is
  // done.
  auto pushOf = [&](RigidBody* body) {
    return &*std::ranges::lower_bound(pushes, body, {}, &Space::Push::body);
  };
  // How readily a body gives way: the inverse of its mass, or 0 if it is missing, kinematic or
  // frozen in that direction. Masses 1 and 3 give 1 and 1/3, so the lighter takes 0.75 of the
  // push.
  auto share = [](RigidBody* body, glm::vec3 direction) {
    bool gives = body && !body->isKinematic && glm::length(direction * body->frozen.Free()) > 0.01f;
    return gives ? 1 / std::max(body->mass, 0.001f) : 0;
  };
  _space->squeezes.clear();
  for (auto& pair : _pairs) {
    if (!pair.isSolid) continue;
    auto *a = BodyOf(*pair.colliders[0]), *b = BodyOf(*pair.colliders[1]);
    auto normal = AlongGround(pair.touch.normal);
    std::array shares{share(a, normal), share(b, normal)};
    // Pairs where neither gives way are left out, so PushApart can divide by the sum of the
    // shares.
    if (shares[0] + shares[1] > 0)
      _space->squeezes.push_back({{pushOf(a), pushOf(b)}, shares, normal, -pair.touch.distance});
  }
}

// Along the ground, in a few rounds, as one push may cause the next.
void PhysicsWorld::PushApart() {
  FindSqueezes();
  for (int round = 0; round < 4; ++round)
    for (auto& [pushes, shares, normal, firstDepth] : _space->squeezes) {
      auto& [a, pushA] = *pushes[0];
      auto& [b, pushB] = *pushes[1];
      auto [shareA, shareB] = shares;
      // What is left of the first depth after all pushes so far. The normal points from b to a: at
      // depth 0.4 and equal masses a gets +0.2 and b -0.2, which leaves 0 for the next round.
      float depth = firstDepth - glm::dot(pushA - pushB, normal);
      if (depth <= 0) continue;
      if (shareA > 0) pushA += normal * (depth * shareA / (shareA + shareB)) * a->frozen.Free();
      if (shareB > 0) pushB -= normal * (depth * shareB / (shareA + shareB)) * b->frozen.Free();
      // What can't give way stops the other.
      if (shareB == 0) a->velocity -= normal * std::min(0.0f, glm::dot(a->velocity, normal));
      // Seen along the normal, b runs into a with a positive speed and a into b with a negative
      // one. Just that part is taken, so sliding along goes on.
      if (shareA == 0) b->velocity -= normal * std::max(0.0f, glm::dot(b->velocity, normal));
    }
  // The entry of null has share 0, so its push stays zero and its body isn't read.
  for (auto& [body, push] : _space->pushes)
    if (push != glm::vec3(0)) body->Host().SetPosition(body->Host().Position() + push);
}

// ── Reports ──

// Components of the collider's own object that listen.
template <class... Args, class... Given>
void PhysicsWorld::Tell(const Collider& collider, void (ContactHandler::*call)(Args...), Given&&... given) {
  auto& form = *collider._form;
  for (size_t i = 0;; ++i) {
    form.FindListeners(collider.Host());  // the one before may have changed them
    if (i >= form.listeners.size()) return;
    // A copy, because the handler may cause the list to be built anew while it runs.
    auto [component, handler] = form.listeners[i];
    if (!component->IsActive()) continue;
    Keep<Component> kept(component);
    try {
      (handler->*call)(given...);
    } catch (...) {
      // A handler that throws doesn't keep the others from being told.
      ReportError(std::current_exception(), collider.Host().Name());
    }
  }
}

namespace {

// Missiles hear of a contact first.
std::array<Keep<Collider>, 2> InOrder(Collider& a, Collider& b) {
  // Turned only if the second alone is a missile; otherwise the order of ids stays.
  bool turned = b.Host().Layer() == Layer::Missile && a.Host().Layer() != Layer::Missile;
  return turned ? std::array<Keep<Collider>, 2>{&b, &a} : std::array<Keep<Collider>, 2>{&a, &b};
}

}  // namespace

void PhysicsWorld::Report() {
  // Handlers may load scenes, which step again later, and change any collider.
  auto last = std::exchange(_lastPairs, {});
  auto now = std::exchange(_pairs, {});
  // `old` is the first contact of the last step not dealt with yet, `touching` the number of pairs
  // kept so far.
  size_t old = 0, touching = 0;
  // Both lists rise by ids, so one passed over has no partner in the new list. With (1, 2) and (1,
  // 5) before and just (1, 5) now, (1, 2) is ended on reaching (1, 5).
  auto endUpTo = [&](const std::array<int, 2>& ids) {
    for (; old < last.size() && last[old].ids < ids; ++old) End(last[old]);
  };
  for (auto& pair : now) {
    endUpTo(pair.ids);
    bool isKnown = old < last.size() && last[old].ids == pair.ids;
    // Switched off and on, or turned from solid to trigger or back: the listeners get an exit and
    // then a fresh enter.
    if (isKnown && (last[old].lives != pair.lives || last[old].isSolid != pair.isSolid)) {
      End(last[old]);
      isKnown = false;
      ++old;
    } else if (isKnown) {
      ++old;
    }
    // `old` has moved on already, so the known contact is the one before it.
    if (!Renew(pair, isKnown ? &last[old - 1] : nullptr)) continue;
    // Closes the gaps left by dropped pairs without disturbing the order.
    if (auto& place = now[touching++]; &place != &pair) place = std::move(pair);
  }
  endUpTo({INT_MAX, INT_MAX});
  now.resize(touching);
  _pairs = std::move(now);
  // Clearing keeps the storage, which the next FindPairs swaps in.
  last.clear();
  _lastPairs = std::move(last);
}

// Tells of a contact, unless it is an old one to which nobody listens: that costs no look at its colliders.
// False where it is over before it was told.
bool PhysicsWorld::Renew(Pair& pair, const Pair* old) {
  pair.newHearers = ContactHandler::NewHearers();
  // An old contact that nobody heard is looked at again only if the count of new hearers has
  // changed since.
  pair.isHeard = !old || old->isHeard || old->newHearers != pair.newHearers;
  if (!pair.isHeard) return true;
  auto &a = pair.colliders[0], &b = pair.colliders[1];
  // Handlers told earlier in this report may have destroyed a collider or switched it off, or even
  // on again, which its life shows.
  bool isThere = a && b && Counts(*a) && Counts(*b) && a->_form->life == pair.lives[0] &&
                 b->_form->life == pair.lives[1];
  // One that was switched off meanwhile is left in the next step.
  if (!isThere) return old != nullptr;
  Begin(pair, !old);
  // Asked after the handlers ran, as they may have added listeners or destroyed a collider;
  // HearsStay takes a null one as not listening.
  pair.isHeard = HearsStay(a) || HearsStay(b);
  return true;
}

bool PhysicsWorld::HearsStay(const Ptr<Collider>& collider) {
  if (!collider) return false;
  auto& form = *collider->_form;
  form.FindListeners(collider->Host());
  return std::ranges::any_of(form.listeners, [](auto& listener) { return listener.second->HearsStay(); });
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
  // Goes by what the contact was when it was last told, so the exit matches its enter.
  auto call = pair.isSolid ? &ContactHandler::OnContactExit : &ContactHandler::OnTriggerExit;
  Tell(*sides[0], call, *sides[1]);
  Tell(*sides[1], call, *sides[0]);
}

// ── Queries ──

namespace {

// Where a cast meets one shape, from Bullet's callbacks.
template <class Callback, class Result>
struct FirstHit : Callback {
  btScalar addSingleResult(Result& result, bool) override {
    fraction = result.m_hitFraction;
    normal = FromBullet(result.m_hitNormalLocal);
    // A ray's result has no point of its own; CastAgainst works it out from the distance.
    if constexpr (requires { result.m_hitPointLocal; }) point = FromBullet(result.m_hitPointLocal);
    return fraction;
  }

  float fraction = 0;  // of the way; 0 where it misses, or starts in there
  glm::vec3 point{0}, normal{0};
};

RayHit CastAgainst(Collider& collider, glm::vec3 from, float radius, glm::vec3 way) {
  auto place = [](glm::vec3 at) { return btTransform(btQuaternion::getIdentity(), ToBullet(at)); };
  auto& shape = PhysicsWorld::ShapeOf(collider);
  float length = glm::length(way);
  RayHit found;
  WithBulletShape(shape, [&](const btConvexShape& target) {
    if (radius > 0) {
      btSphereShape sphere(radius);
      FirstHit<btCollisionWorld::ConvexResultCallback, btCollisionWorld::LocalConvexResult> hit;
      btCollisionWorld::objectQuerySingle(&sphere, place(from), place(from + way), nullptr, &target,
                                          BulletPlaceOf(shape), hit, 0);
      if (hit.fraction > 0) found = {collider, hit.point, hit.normal, hit.fraction * length};
    } else {
      FirstHit<btCollisionWorld::RayResultCallback, btCollisionWorld::LocalRayResult> hit;
      btCollisionWorld::rayTestSingle(place(from), place(from + way), nullptr, &target, BulletPlaceOf(shape),
                                      hit);
      float distance = hit.fraction * length;
      if (hit.fraction > 0) found = {collider, from + way * (distance / length), hit.normal, distance};
    }
  });
  return found;
}

}  // namespace

std::vector<RayHit> PhysicsWorld::Cast(glm::vec3 from, float radius, glm::vec3 way, bool all,
                                       const Filter& isMet) {
  // Objects that code has moved since the last step are met where they are now.
  FollowMoves();
  if (glm::length(way) <= 0) return {};
  RoundShape start{from, from, radius};
  auto swept = BoundsOf(RoundShape{from, from + way, radius});
  std::vector<RayHit> found;
  _space->ForEachWithin(swept, [&](const Bounds& bounds, Collider& collider) {
    // The cheap tests come first, before shapes are measured and cast against.
    if (!WayCrosses(from, radius, way, bounds) || !isMet(collider) || !Counts(collider)) return;
    // What the sphere touches at its start is no hit.
    if (MeasureTouch(start, ShapeOf(collider)).distance <= 0) return;
    if (auto hit = CastAgainst(collider, from, radius, way)) found.push_back(std::move(hit));
  });
  std::ranges::sort(found, [](auto& a, auto& b) {
    // Equal distances are settled by id, so the result doesn't depend on the order in which the
    // space is searched.
    return std::pair(a.distance, a.collider->_form->id) < std::pair(b.distance, b.collider->_form->id);
  });
  if (!all && found.size() > 1) found.resize(1);
  return found;
}

std::vector<Collider*> PhysicsWorld::Overlap(const RoundShape& sphere, const Filter& isMet) {
  FollowMoves();
  auto around = BoundsOf(sphere);
  std::vector<Collider*> found;
  _space->ForEachWithin(around, [&](const Bounds&, Collider& collider) {
    if (isMet(collider) && Counts(collider) && MeasureTouch(sphere, ShapeOf(collider)).distance <= 0)
      found.push_back(&collider);
  });
  std::ranges::sort(found, {}, [](auto* collider) { return collider->_form->id; });
  return found;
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
  // `direction` needs no length of 1: (0, 0, 2) with distance 5 gives a way of (0, 0, 5). The
  // limit also makes an infinite distance usable.
  auto way = direction * (std::min(distance, 1000.0f) / length);
  return PhysicsWorld::Instance().Cast(from, radius, way, all, isMet);
}

RayHit First(std::vector<RayHit> hits) { return hits.empty() ? RayHit() : std::move(hits.front()); }

// Initialized as the program loads, which enters the step into the loop; the value itself isn't
// needed.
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
std::vector<Collider*> Physics::OverlapSphere(glm::vec3 center, float radius, LayerMask layers,
                                              Triggers triggers) {
  return PhysicsWorld::Instance().Overlap({center, center, radius}, Among(layers, triggers));
}

}  // namespace engine
