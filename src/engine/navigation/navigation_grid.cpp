/*
 * Lays a grid of square cells over the x-z plane, closes those where a body would touch an
 * obstacle, and finds ways between the others with an A* search. Scan lays the cells out anew and
 * so wipes earlier tags: TagArea has to follow it. FindPath answers at once, while RequestPath
 * queues its question for AnswerRequests, which works through the queue each frame until its
 * budget is spent. All grids share one set of search notes, so searches must not overlap or run on
 * several threads. SmoothPath works on the finished points alone.
 */
#include "engine/navigation/navigation_grid.h"

#include <deque>

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/loop.h"
#include "engine/physics/physics.h"

namespace engine {

REGISTER_COMPONENT(NavigationGrid);

namespace {

// Whole numbers, so that equal ways compare as exactly equal; 1414 is 1000 times the root of 2.
constexpr int straight = 1000, diagonal = 1414;  // what a step costs
constexpr int cellsPerFrame = 10000;
// The four straight steps must stay first: Search tells the diagonal ones by their index, 4 and
// up.
constexpr glm::ivec2 steps[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

std::vector<NavigationGrid*> active;

// What searches leave behind, used again by the next one.
struct Notes {
  // Valid only while its number is that of the current search. This spares clearing all notes
  // before each search; Of resets a stale one when it is first touched.
  struct Note {
    int search = 0;  // that wrote this
    int cost = 0;
    int from = -1;
    bool done = false;
  };
  std::vector<Note> notes;
  int search = 0;
  int looked = 0;  // cells, since the frame began

  void Begin(size_t cells) {
    if (notes.size() < cells) notes.resize(cells);
    // Starts at 1, so notes fresh from resize, with 0, count as stale.
    ++search;
  }
  Note& Of(int cell) {
    auto& note = notes[static_cast<size_t>(cell)];
    if (note.search != search) note = {search, std::numeric_limits<int>::max(), -1, false};
    return note;
  }
} notes;

struct Request {
  Ptr<NavigationGrid> grid;
  glm::vec3 from, to;
  std::function<void(std::vector<glm::vec3>)> found;
  Subscription subscription;
};
std::deque<Request> requests;

void AnswerRequests() {
  notes.looked = 0;
  // The budget is checked between requests, not within one: a long search runs to its end, and the
  // rest waits for the next frame.
  while (!requests.empty() && notes.looked < cellsPerFrame) {
    // Taken out of the queue before the call, since found may request another path and so change
    // the queue.
    auto request = std::move(requests.front());
    requests.pop_front();
    if (!request.subscription.Active()) continue;
    request.subscription.Dispose();
    // A request whose grid is gone is still answered, with an empty path.
    request.found(request.grid ? request.grid->FindPath(request.from, request.to) : std::vector<glm::vec3>());
  }
}
// A cancel drops the waiting requests without calling found.
[[maybe_unused]] const bool answers = Loop::AddStation(Phase::Tasks, &AnswerRequests) && Loop::AddCancel([] {
                                        requests.clear();
                                        return false;
                                      });

bool IsInside(std::span<const glm::vec3> polygon, glm::vec3 point) {
  bool inside = false;
  // Counts the edges crossed on the way towards greater x; an odd number means inside. In a square
  // from 0 to 4, the point x 1, z 2 crosses only the edge at x 4. Needs at least one corner, since
  // size() - 1 would wrap around; TagArea sees to that.
  for (size_t i = 0, last = polygon.size() - 1; i < polygon.size(); last = i++) {
    auto &a = polygon[i], &b = polygon[last];
    // The first test leaves out edges level in z, which would divide by zero.
    if ((a.z > point.z) != (b.z > point.z) && point.x < (b.x - a.x) * (point.z - a.z) / (b.z - a.z) + a.x)
      inside = !inside;
  }
  return inside;
}

// Whether somebody who stands there would be inside the shape. Bodies are as wide at the hip as at the feet.
bool IsInTheWay(const Shape& shape, const Bounds& bounds, glm::vec3 feet, float clearance) {
  constexpr float hip = 1;
  constexpr float roundedEdges = 0.035f;  // a little more than the exact test takes off a box's corner
  // Most cells lie well outside or deep inside, which is far cheaper to tell than with the whole body.
  auto gap = feet - glm::clamp(feet, bounds.min, bounds.max);
  // With a clearance of 0.5, feet 0.6 beside the bounds are out of it, as 0.6 > 0.535.
  if (glm::length(glm::vec2(gap.x, gap.z)) > clearance + roundedEdges) return false;
  // The height between feet and hip that is nearest to the shape's middle: with feet at 0 and a
  // middle at 3, it is 1.
  glm::vec3 nearest(feet.x, std::clamp(bounds.Center().y, feet.y, feet.y + hip), feet.z);
  // A ball at that height sunk deeper than the margin settles it. Otherwise the whole body, a
  // capsule from feet to hip, decides.
  return MeasureTouch(RoundShape{nearest, nearest, clearance}, shape).distance < -roundedEdges ||
         MeasureTouch(RoundShape{feet, feet + glm::vec3(0, hip, 0), clearance}, shape).distance < 0;
}

}  // namespace

// ── Cells ──

const std::vector<NavigationGrid*>& NavigationGrid::Active() { return active; }

NavigationGrid* NavigationGrid::Find(std::string_view graph) {
  for (auto* grid : active)
    if (grid->graph == graph) return grid;
  return nullptr;
}

void NavigationGrid::ScanAll() {
  for (auto* grid : active) grid->Scan();
}

void NavigationGrid::OnActivated() {
  active.push_back(this);
  // A grid that is activated again keeps its cells with what Scan and TagArea wrote.
  if (_cells.empty()) LayOut();
}

void NavigationGrid::OnDeactivated() { std::erase(active, this); }

void NavigationGrid::LayOut() {
  // Kept apart from `cells`, which may be changed later: indices must fit the cells as they were
  // laid out.
  _size = cells;
  // The grid is centred on its host. With 4 by 2 cells of size 1 around the origin, the corner is
  // at x -2, z -1 and the first cell's middle at x -1.5, z -0.5.
  _corner = Host().Position() - glm::vec3(cells.x, 0, cells.y) * cellSize * 0.5f;
  _cells.clear();
  _cells.reserve(static_cast<size_t>(_size.x) * static_cast<size_t>(_size.y));
  // Row by row along x; Search relies on this order when it turns an index back into a place.
  for (int z = 0; z < _size.y; ++z)
    for (int x = 0; x < _size.x; ++x)
      _cells.push_back({_corner + (glm::vec3(x, 0, z) + glm::vec3(0.5f, 0, 0.5f)) * cellSize});
}

void NavigationGrid::Scan() {
  LayOut();
  LayerMask mask = 0;
  for (auto layer : obstacles) mask |= MaskOf(layer);
  glm::vec3 extent = glm::vec3(_size.x, 0, _size.y) * cellSize;
  // The radius is the whole diagonal, twice what reaches the corners, so colliders above, below
  // and beside the grid come along; the loops below sort them out.
  auto inWay =
      Physics::OverlapSphere(_corner + extent * 0.5f, glm::length(extent), mask, Physics::Triggers::Met);
  for (auto* collider : inWay) {
    auto shape = collider->WorldShape();
    auto bounds = BoundsOf(shape);
    // Widened by the clearance, as a body can touch from a neighbouring cell. For a collider
    // beside the grid low exceeds high, as in 12 to 9, and the loops do nothing.
    auto low = glm::max(PlaceOf(bounds.min - glm::vec3(clearance)), glm::ivec2(0));
    auto high = glm::min(PlaceOf(bounds.max + glm::vec3(clearance)), _size - 1);
    for (int z = low.y; z <= high.y; ++z) {
      for (int x = low.x; x <= high.x; ++x) {
        auto& cell = _cells[static_cast<size_t>(IndexOf({x, z}))];
        // Cells are only ever closed here, so the order of the colliders doesn't matter.
        if (cell.walkable && IsInTheWay(shape, bounds, cell.position, clearance)) cell.walkable = false;
      }
    }
  }
}

// Tags the cells whose middle lies in the polygon, whatever its height. The tag is stored in one
// byte, so it has to be from 0 to 255.
void NavigationGrid::TagArea(std::span<const glm::vec3> polygon, int tag) {
  if (polygon.size() < 3) return;
  Bounds bounds{polygon[0], polygon[0]};
  for (auto corner : polygon) bounds = {glm::min(bounds.min, corner), glm::max(bounds.max, corner)};
  auto low = glm::max(PlaceOf(bounds.min), glm::ivec2(0)), high = glm::min(PlaceOf(bounds.max), _size - 1);
  for (int z = low.y; z <= high.y; ++z)
    for (int x = low.x; x <= high.x; ++x)
      if (auto& cell = _cells[static_cast<size_t>(IndexOf({x, z}))]; IsInside(polygon, cell.position))
        cell.tag = static_cast<uint8_t>(tag);
}

glm::ivec2 NavigationGrid::PlaceOf(glm::vec3 position) const {
  auto place = (position - _corner) / cellSize;
  // Rounded down, not towards zero: -0.5 becomes -1 and stays outside instead of falling into cell
  // 0. The place's y is the z of the world.
  return {static_cast<int>(std::floor(place.x)), static_cast<int>(std::floor(place.z))};
}

bool NavigationGrid::Contains(glm::ivec2 place) const {
  return place.x >= 0 && place.y >= 0 && place.x < _size.x && place.y < _size.y;
}

const NavigationGrid::Cell* NavigationGrid::CellAt(glm::vec3 position) const {
  auto place = PlaceOf(position);
  return Contains(place) ? &_cells[static_cast<size_t>(IndexOf(place))] : nullptr;
}

glm::vec3 NavigationGrid::ClosestPoint(const Cell& cell, glm::vec3 position) const {
  glm::vec3 half(cellSize * 0.5f, 0, cellSize * 0.5f);
  // The half size has no height, so the result takes the cell's own.
  return glm::clamp(position, cell.position - half, cell.position + half);
}

template <class Accept>
const NavigationGrid::Cell* NavigationGrid::NearestIf(glm::vec3 position, Accept accept) const {
  if (_cells.empty()) return nullptr;
  // A position off the grid starts from the border cell next to it.
  auto middle = glm::clamp(PlaceOf(position), glm::ivec2(0), _size - 1);
  const Cell* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  auto look = [&](int x, int z) {
    if (!Contains({x, z})) return;
    auto& cell = _cells[static_cast<size_t>(IndexOf({x, z}))];
    if (!accept(cell)) return;
    float distance =
        glm::distance(glm::vec2(position.x, position.z), glm::vec2(cell.position.x, cell.position.z));
    if (distance >= least) return;
    least = distance;
    nearest = &cell;
  };
  // Squares around the middle, until a farther one can't hold anything nearer.
  glm::vec2 off(position.x - _cells[static_cast<size_t>(IndexOf(middle))].position.x,
                position.z - _cells[static_cast<size_t>(IndexOf(middle))].position.z);
  for (int ring = 0; ring < std::max(_size.x, _size.y); ++ring) {
    // No middle on this ring is nearer than ring * cellSize less the position's offset in its
    // cell. With size 1, offset 0.3 and a find at 1.2, ring 1 is searched (0.7), ring 2 no more
    // (1.7).
    if (nearest && static_cast<float>(ring) * cellSize - glm::length(off) > least) break;
    if (ring == 0) look(middle.x, middle.y);
    // Each line walks one side and leaves its last corner to the next, so no cell comes twice:
    // ring 1 has 8.
    for (int i = -ring; i < ring; ++i) {
      look(middle.x + i, middle.y - ring);
      look(middle.x + ring, middle.y + i);
      look(middle.x - i, middle.y + ring);
      look(middle.x - ring, middle.y - i);
    }
  }
  return nearest;
}

const NavigationGrid::Cell* NavigationGrid::Nearest(glm::vec3 position) const {
  return NearestIf(position, [](const Cell&) { return true; });
}

const NavigationGrid::Cell* NavigationGrid::NearestWalkable(glm::vec3 position, int tag) const {
  // A negative tag accepts any.
  return NearestIf(position,
                   [tag](const Cell& cell) { return cell.walkable && (tag < 0 || cell.tag == tag); });
}

// ── Ways ──

// The cells from the goal back to the start; none where it can't be reached.
std::vector<int> NavigationGrid::Search(int start, int goal) const {
  notes.Begin(_cells.size());
  auto placeOf = [this](int cell) { return glm::ivec2(cell % _size.x, cell / _size.x); };
  auto goalPlace = placeOf(goal);
  // A little more than it is: of equal ways the one that is nearer to its end is looked at first.
  auto left = [&](glm::ivec2 place) {
    auto way = glm::abs(goalPlace - place);
    int both = diagonals ? std::min(way.x, way.y) : 0;
    // As many diagonal steps as fit, the rest straight: 3 by 1 cells cost 1414 + 2000 = 3414, and
    // 6 more below. That surplus means a way may turn out slightly longer than the shortest.
    int cost = diagonal * both + straight * (way.x + way.y - 2 * both);
    return cost + cost / 500;
  };

  using Open = std::pair<int, int>;  // what the way through a cell costs at least, and the cell
  // Static to keep its memory between searches. With std::greater the heap's front is the cheapest
  // entry.
  static std::vector<Open> open;
  open.clear();
  auto push = [&](int cost, int cell) {
    open.emplace_back(cost, cell);
    std::push_heap(open.begin(), open.end(), std::greater<>());
  };
  notes.Of(start).cost = 0;
  push(left(placeOf(start)), start);

  while (!open.empty()) {
    std::pop_heap(open.begin(), open.end(), std::greater<>());
    int cell = open.back().second;
    open.pop_back();
    auto& note = notes.Of(cell);
    // A cell is pushed again for each cheaper way found to it; the first entry to come out counts,
    // later ones are skipped.
    if (std::exchange(note.done, true)) continue;
    ++notes.looked;
    if (cell == goal) break;
    auto place = placeOf(cell);
    for (int i = 0; i < (diagonals ? 8 : 4); ++i) {
      auto next = place + steps[i];
      if (!IsFree(next)) continue;
      // Nobody squeezes through between two corners.
      if (i >= 4 && (!IsFree({next.x, place.y}) || !IsFree({place.x, next.y}))) continue;
      int cost = note.cost + (i < 4 ? straight : diagonal);
      // Both references stay valid, as the notes grow only in Begin.
      auto& there = notes.Of(IndexOf(next));
      if (cost >= there.cost) continue;
      there.cost = cost;
      there.from = cell;
      push(cost + left(next), IndexOf(next));
    }
  }

  std::vector<int> path;
  if (notes.Of(goal).cost != std::numeric_limits<int>::max())
    for (int cell = goal; cell >= 0; cell = notes.Of(cell).from) path.push_back(cell);
  return path;
}

std::vector<glm::vec3> NavigationGrid::FindPath(glm::vec3 from, glm::vec3 to) const {
  // Ends that are blocked or off the grid move to the nearest walkable cell. If no way joins the
  // two cells, the path is empty, not partial.
  auto* start = NearestWalkable(from);
  auto* goal = NearestWalkable(to);
  if (!start || !goal) return {};
  auto cells = Search(static_cast<int>(start - _cells.data()), static_cast<int>(goal - _cells.data()));
  std::vector<glm::vec3> path;
  path.reserve(cells.size());
  // Search runs from the goal back, so this turns the order round.
  for (size_t i = cells.size(); i-- > 0;) path.push_back(_cells[static_cast<size_t>(cells[i])].position);
  // With diagonals the ends move from the cells' middles to the points nearest to what was asked.
  // Without them they stay, so that the way keeps to right angles.
  if (diagonals && path.size() > 1) {
    path.front() = ClosestPoint(*start, from);
    path.back() = ClosestPoint(*goal, to);
  }
  return path;
}

Subscription NavigationGrid::RequestPath(glm::vec3 from, glm::vec3 to,
                                         std::function<void(std::vector<glm::vec3>)> found) {
  auto subscription = Subscription::FromAction([] {});
  // The queue holds the subscription as well: if it is no longer active when its turn comes, found
  // isn't called.
  requests.push_back({this, from, to, std::move(found), subscription});
  return subscription;
}

std::vector<glm::vec3> SmoothPath(const std::vector<glm::vec3>& path, float maxSegmentLength) {
  if (path.size() < 2) return path;
  std::vector<glm::vec3> smooth;
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    // maxSegmentLength must be above 0. A stretch of 2.5 with a limit of 1 gives 3 pieces; two
    // equal points still give 1, so the division below holds.
    int pieces =
        std::max(1, static_cast<int>(std::ceil(glm::distance(path[i], path[i + 1]) / maxSegmentLength)));
    // Leaves out the stretch's end, which the next one adds as its start; the very last point
    // follows after the loop.
    for (int j = 0; j < pieces; ++j)
      smooth.push_back(glm::mix(path[i], path[i + 1], static_cast<float>(j) / static_cast<float>(pieces)));
  }
  smooth.push_back(path.back());
  for (int round = 0; round < 2; ++round) {
    // Holds the previous point as it was before this round, so each point is drawn between two
    // unchanged neighbours. For 0, 0, 4 the middle moves halfway towards 2, to 1. The first and
    // last points never move.
    auto before = smooth.front();
    for (size_t i = 1; i + 1 < smooth.size(); ++i) {
      auto between = (before + smooth[i + 1]) * 0.5f;
      before = smooth[i];
      smooth[i] = glm::mix(smooth[i], between, 0.5f);
    }
  }
  return smooth;
}

}  // namespace engine
