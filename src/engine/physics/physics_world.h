#pragma once

#include <array>

#include "engine/physics/physics.h"
#include "engine/physics/touch.h"

namespace engine {

// All active colliders and bodies, moved and brought together in each physics step.
class PhysicsWorld {
 public:
  static PhysicsWorld& Instance();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(RigidBody& body) { _bodies.push_back(&body); }
  void Remove(RigidBody& body) { std::erase(_bodies, &body); }

  void Step();

  // Of a solid sphere on its way, or a ray for radius 0. `isMet` says which colliders count.
  using Filter = std::function<bool(const Collider&)>;
  std::vector<RayHit> Cast(glm::vec3 from, float radius, glm::vec3 way, bool all, const Filter& isMet);
  std::vector<Collider*> Overlap(const RoundShape& sphere, const Filter& isMet);
  static const Shape& ShapeOf(const Collider& collider);
  static RigidBody* BodyOf(const Collider& collider);
  // Colliders of one side never meet, whatever their layers. 0 is no side.
  static void SetSide(Collider& collider, int side);
  // Of all that its layer meets, it meets only these layers.
  static void MeetOnly(Collider& collider, LayerMask layers);
  // For one that is off: of contacts with the same collider that begin together, its own is told after those
  // of all others so far.
  static void TellLast(Collider& collider);
  // It keeps its size, its layer and whom it meets from now on. So it costs no step anything until it moves or is
  // switched off. Meanwhile it touches only what may move: no walls, and nothing else at rest.
  static void LetRest(Collider& collider);

 private:
  // Two colliders that touch, the earlier one first. A collider's `life` changes each time it is switched on.
  struct Pair {
    std::array<Ptr<Collider>, 2> colliders;
    std::array<int, 2> ids{}, lives{};
    bool isSolid = false;
    ShapeTouch touch;
    bool isHeard = true;  // somebody listens while it lasts
    int newHearers = -1;  // there had been as many when that was found out
  };
  struct Space;

  PhysicsWorld();
  void List(Collider& collider);
  void Unlist(Collider& collider);
  void FollowMoves();
  void Follow(Object& object, bool hasNews = false);
  void Place(Collider& collider);
  void PlaceOthers();
  void MoveBodies();
  glm::vec3 WayOf(RigidBody& body, glm::vec3 way);
  void FindPairs();
  void AddIfTouching(Collider* a, Collider* b);
  void FindSqueezes();
  void PushApart();
  void Report();
  bool Renew(Pair& pair, const Pair* old);
  void Begin(Pair& pair, bool isNew);
  static void End(const Pair& pair);
  template <class... Args, class... Given>
  static void Tell(const Collider& collider, void (ContactHandler::*call)(Args...), Given&&... given);
  static bool Counts(const Collider& collider);
  static bool HearsStay(const Ptr<Collider>& collider);

  std::unique_ptr<Space> _space;
  std::vector<Collider*> _colliders;  // but those at rest
  std::vector<RigidBody*> _bodies;
  std::vector<Pair> _pairs, _lastPairs;  // sorted
};

}  // namespace engine
