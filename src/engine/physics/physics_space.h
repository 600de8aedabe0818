#pragma once

#include "engine/physics/physics_world.h"

namespace engine {

// What the world knows of a collider.
struct Collider::Form {
  static inline int lastId = 0;
  int id = ++lastId;
  int life = 0;
  int side = 0;
  LayerMask met = allLayers;  // of those that its layer meets
  Shape shape;                // as last seen
  int seenInRound = 0;        // of following moves
  int slot = -1;              // in the space; none while it is off, at rest or has no size
  size_t number = 0;          // among the world's colliders
  bool mayRest = false, rests = false;
  Ptr<RigidBody> body;
  std::vector<std::pair<Component*, ContactHandler*>> listeners;  // of the components of its object
  size_t componentCount = 0;                                      // when they were looked for
  Ptr<Component> lastComponent;

  // Components are only added at the end, so their count and the last one show every change.
  void FindListeners(const Object& host) {
    auto& components = host.Components();
    auto* last = components.empty() ? nullptr : components.back().Get();
    if (components.size() == componentCount && lastComponent == last) return;
    componentCount = components.size();
    lastComponent = last;
    listeners.clear();
    for (auto& component : components)
      if (auto* handler = component->As<ContactHandler>()) listeners.emplace_back(component.Get(), handler);
  }
};

inline bool BoundsOverlap(const Bounds& a, const Bounds& b) {
  // Without branches: most of those asked about lie far apart, in no foreseeable direction.
  return static_cast<int>(a.min.x <= b.max.x) & (b.min.x <= a.max.x) & (a.min.z <= b.max.z) &
         (b.min.z <= a.max.z) & (a.min.y <= b.max.y) & (b.min.y <= a.max.y);
}

// Where the colliders are. Nearly all of them move in every step, so a plain list is cheaper than a tree.
struct PhysicsWorld::Space {
  static constexpr float Skin = 0.01f;  // solids so near still touch

  struct Entry {
    Bounds bounds;
    Collider* collider;
  };
  struct Candidate {
    Bounds bounds;
    LayerMask layer, meets;
    bool isFixedSolid;
    int side;
    Collider* collider;

    bool MayMeet(const Candidate& other) const {
      return (meets & other.layer) && (other.meets & layer) && !(isFixedSolid && other.isFixedSolid);
    }
  };
  // A candidate's, close together, as the search reads them over and over.
  struct Width {
    float front, left = 0, right = 0;
  };
  struct Side {
    int number = 0;
    std::vector<Candidate> candidates{};
    std::vector<Width> widths{};

    void Sort() {
      std::ranges::sort(candidates, {}, [](auto& candidate) { return candidate.bounds.min.z; });
      widths.clear();
      for (auto& candidate : candidates)
        widths.push_back({candidate.bounds.min.z, candidate.bounds.min.x, candidate.bounds.max.x});
      widths.push_back({.front = std::numeric_limits<float>::quiet_NaN()});  // ends every search
    }

    // Visits each of its candidates with those near it that begin behind its front. Of two that begin at the same
    // place, the one of the lower side finds the other.
    template <class Visit>
    void Search(const Side& others, std::vector<size_t>& near, Visit visit) const {
      near.resize(std::max(near.size(), others.widths.size()));
      size_t first = 0;
      for (size_t a = 0; a < candidates.size(); ++a) {
        auto& own = candidates[a];
        auto [front, left, right] = widths[a];
        if (&others == this)
          first = a + 1;
        else
          while (others.widths[first].front < front ||
                 (others.widths[first].front == front && number > others.number))
            ++first;
        // Without a branch, as nobody can foresee which are near.
        size_t count = 0;
        for (size_t b = first; others.widths[b].front <= own.bounds.max.z; ++b) {
          near[count] = b;
          count += static_cast<size_t>(left <= others.widths[b].right) & (others.widths[b].left <= right);
        }
        for (auto i : std::span(near).first(count))
          if (auto& other = others.candidates[i];
              own.MayMeet(other) && BoundsOverlap(own.bounds, other.bounds))
            visit(own.collider, other.collider);
      }
    }
  };
  // Those that keep their places, sorted by their fronts. They don't meet each other, nor walls.
  struct AtRest {
    std::vector<Candidate> candidates{};
    float deepest = 0;
    LayerMask met = 0;  // by any of them

    void Add(Candidate candidate) {
      met |= candidate.meets;
      deepest = std::max(deepest, candidate.bounds.Size().z);
      candidates.insert(std::ranges::upper_bound(candidates, candidate.bounds.min.z, {}, &FrontOf),
                        candidate);
    }
    void Remove(const Collider& collider, float front) {
      auto same = std::ranges::equal_range(candidates, front, {}, &FrontOf);
      candidates.erase(std::ranges::find(same, &collider, &Candidate::collider));
    }
    template <class Visit>
    void ForEachWithin(const Bounds& around, Visit visit) const {
      auto at = std::ranges::lower_bound(candidates, around.min.z - deepest, {}, &FrontOf);
      for (; at != candidates.end() && at->bounds.min.z <= around.max.z; ++at)
        if (BoundsOverlap(around, at->bounds)) visit(*at);
    }
    template <class Visit>
    void Search(const Side& side, Visit visit) const {
      if (candidates.empty()) return;
      for (auto& own : side.candidates)
        if (!own.isFixedSolid && (own.layer & met))
          ForEachWithin(own.bounds, [&](const Candidate& other) {
            bool isSameSide = side.number != 0 && side.number == other.side;
            if (own.MayMeet(other) && !isSameSide && Counts(*other.collider))
              visit(own.collider, other.collider);
          });
    }
    static float FrontOf(const Candidate& candidate) { return candidate.bounds.min.z; }
  };
  // Two colliders that touch, the earlier one first.
  struct Meeting {
    uint64_t rank;  // their ids
    Collider *first, *second;
    ShapeTouch touch;
    bool isSolid;
  };
  struct Push {
    RigidBody* body;
    glm::vec3 way{0};
  };
  // Two solids that are inside each other, or may be pushed there.
  struct Squeeze {
    std::array<Push*, 2> pushes;
    std::array<float, 2> shares;  // in which they give way
    glm::vec3 normal;
    float depth;  // less than 0 between those who are apart
  };

  void Place(Collider& collider, const Shape& shape) {
    auto& form = *collider._form;
    form.shape = shape;
    if (!HasSize(shape)) return Leave(collider);
    if (form.slot < 0) {
      form.slot = static_cast<int>(entries.size());
      entries.push_back({{}, &collider});
    }
    entries[static_cast<size_t>(form.slot)].bounds = RoomOf(shape);
  }

  static Bounds RoomOf(const Shape& shape) {
    auto bounds = BoundsOf(shape);
    return {bounds.min - 2 * Skin, bounds.max + 2 * Skin};
  }

  void Rest(Collider& collider) {
    Leave(collider);
    collider._form->rests = true;
    atRest.Add(CandidateOf(collider, RoomOf(collider._form->shape)));
  }

  void Wake(Collider& collider) {
    collider._form->rests = false;
    atRest.Remove(collider, RoomOf(collider._form->shape).min.z);
  }

  static Candidate CandidateOf(Collider& collider, const Bounds& bounds) {
    auto layer = collider.Host().Layer();
    return {bounds,
            MaskOf(layer),
            LayersMetBy(layer) & collider._form->met,
            !collider.isTrigger && !BodyOf(collider),
            collider._form->side,
            &collider};
  }

  void Leave(Collider& collider) {
    int slot = collider._form->slot;
    if (slot < 0) return;
    entries.back().collider->_form->slot = slot;
    entries[static_cast<size_t>(slot)] = entries.back();
    entries.pop_back();
    collider._form->slot = -1;
  }

  // Sweeps along z, in which rooms are longest. Those of one side never meet, be they drops that lie about by
  // the thousand, so each side is only searched against the others.
  template <class Visit>
  void ForEachNearPair(Visit visit) {
    for (auto& side : sides) side.candidates.clear();
    for (auto& [bounds, collider] : entries) {
      if (Counts(*collider)) SideOf(*collider).candidates.push_back(CandidateOf(*collider, bounds));
    }
    for (auto& side : sides) side.Sort();
    for (auto& side : sides)
      for (auto& others : sides)
        if (side.number == 0 || &side != &others) side.Search(others, near, visit);
    for (auto& side : sides) atRest.Search(side, visit);
  }

  Side& SideOf(const Collider& collider) {
    int number = collider._form->side;
    for (auto& side : sides)
      if (side.number == number) return side;
    return sides.emplace_back(Side{.number = number});
  }

  // By their ranks, byte after byte, which is much quicker than to compare thousands of them.
  void SortMeetings() {
    order.clear();
    for (auto& meeting : meetings) order.emplace_back(meeting.rank, static_cast<uint32_t>(order.size()));
    otherOrder.resize(order.size());
    for (int shift = 0; shift < 64; shift += 8) {
      auto byteOf = [shift](auto& entry) { return entry.first >> shift & 255; };
      std::array<uint32_t, 256> places{};
      for (auto& entry : order) ++places[byteOf(entry)];
      if (std::ranges::count(places, 0u) >= 255) continue;  // it is the same in all of them
      std::exclusive_scan(places.begin(), places.end(), places.begin(), 0u);
      for (auto& entry : order) otherOrder[places[byteOf(entry)]++] = entry;
      order.swap(otherOrder);
    }
  }

  template <class Visit>
  void ForEachWithin(const Bounds& around, Visit visit) const {
    for (auto& [bounds, collider] : entries)
      if (BoundsOverlap(around, bounds)) visit(bounds, *collider);
    atRest.ForEachWithin(around, [&](auto& candidate) { visit(candidate.bounds, *candidate.collider); });
  }

  std::vector<Entry> entries;
  AtRest atRest;
  int round = 0;
  // Kept from step to step for their memory.
  std::vector<Ptr<Object>> moved;
  std::vector<Side> sides;
  std::vector<size_t> near;  // numbers of candidates
  std::vector<Meeting> meetings;
  std::vector<std::pair<uint64_t, uint32_t>> order, otherOrder;  // ranks and numbers of meetings
  std::vector<Push> pushes;
  std::vector<Squeeze> squeezes;
};

}  // namespace engine
