/*
 * Keeps the tree of objects: wakes, shows, moves, finds and ends them, and works out where they
 * stand in the world. The list of the parent, or of the scene for a root, owns an object; Detach
 * and Attach carry it from one to another. Awaken attaches a sleeping tree, wakes its components
 * and activates it, and UpdateActive passes later changes down. Destruction runs the last hooks of
 * a whole tree before its parts die. Only local placement is stored, so world values come from a
 * walk up the parents.
 */
#include "engine/object/object.h"

#include <bit>

#include "engine/core/log.h"
#include "engine/object/component_hooks.h"
#include "engine/ui/rectangle.h"

namespace engine {
namespace {

int lastId = 0;

// Spares flat objects infinities and NaN: (4, 6, 5) by (2, 0, 1) gives (2, 0, 5).
glm::vec3 DivideOrZero(glm::vec3 value, glm::vec3 by) {
  for (int i = 0; i < 3; ++i) value[i] = by[i] == 0 ? 0 : value[i] / by[i];
  return value;
}

// A list as it is now, for a loop during which it may change. All copies share one stack, so none allocates.
template <class T>
class Snapshot {
 public:
  explicit Snapshot(const std::vector<Keep<T>>& list) : _first(Stack().size()), _count(list.size()) {
    Stack().insert(Stack().end(), list.begin(), list.end());
  }
  Snapshot(const Snapshot&) = delete;
  ~Snapshot() {
    // Cuts the stack back to where this one began, so snapshots have to end in the reverse order
    // of their making, as locals do.
    while (Stack().size() > _first) {
      auto last = std::move(Stack().back());  // its end may take further snapshots
      Stack().pop_back();
    }
  }

  template <class Visit>
  void ForEach(Visit visit) const {
    // By index, since a visit may take a snapshot of its own and move the stack's memory. The
    // Keeps on the stack hold members that a visit removes from the list.
    for (size_t i = 0; i < _count; ++i) visit(*Stack()[_first + i]);
  }

 private:
  static std::vector<Keep<T>>& Stack() {
    static auto& stack = *new std::vector<Keep<T>>();
    return stack;
  }
  size_t _first, _count;
};

// Of all that stands above something most is unturned, so this is asked for every place: at once, without the
// signs of zeros.
bool IsUnturned(glm::quat rotation) {
  auto bits = [](float value) { return std::bit_cast<uint32_t>(value); };
  // The shift drops the sign bit, so -0.0, 0x80000000, counts as zero. w need not be read: in a
  // unit quaternion it is then 1 or -1, and both mean no turn.
  return (bits(rotation.x) | bits(rotation.y) | bits(rotation.z)) << 1 == 0;
}

// Code runs on in what has been destroyed, and may still try to build something there.
void RequireAlive(const Object* parent) {
  if (parent && !parent->Alive()) throw MissingObject("The object that was to get a part");
}

}  // namespace

Object::Object(std::string name) : _id(++lastId), _name(std::move(name)) {}
Object::~Object() = default;

Object& Object::Create(std::string name, Object* parent) {
  Keep<Object> object(new Object(std::move(name)));
  // No hook may run below a sleeping parent, so the child joins it asleep and wakes with it.
  if (parent && !parent->_awake) {
    parent->AddAsleep(object);
    return *object;
  }
  return Awaken(std::move(object), parent);
}

Keep<Object> Object::CreateAsleep(std::string name) { return Keep<Object>(new Object(std::move(name))); }

void Object::AddAsleep(Keep<Object> child) {
  child->_parent = *this;
  _children.push_back(std::move(child));
}

Object& Object::Awaken(Keep<Object> tree, Object* parent, LoadedScene* scene,
                       const std::function<void(Object&)>& prepare) {
  RequireAlive(parent);
  // Taken before the Keep moves into the list of siblings, which owns the object from then on.
  auto& object = *tree;
  object.Attach(std::move(tree), parent, scene);
  if (prepare) prepare(object);
  // Called directly because UpdateActive wakes only what is active, and the top may be hidden.
  object.AwakenTree();
  object.UpdateActive();
  return object;
}

void Object::AwakenAll(const std::vector<Keep<Object>>& roots, LoadedScene& scene) {
  for (auto& root : roots) root->Attach(root->Detach(), nullptr, &scene);
  for (auto& root : roots) root->UpdateActive();
}

void Object::AwakenTree() {
  if (_awake) return;
  // Set before the hooks run, so that Add and Create wake new parts at once and a nested call
  // returns above.
  _awake = true;
  // The size is read anew, as OnCreated may add components, and the Keep holds the one that is
  // running.
  for (size_t i = 0; i < _components.size(); ++i) Keep<Component>(_components[i])->Awaken();
  // An OnCreated that moves or shows the object activates it while the later components still sleep.
  if (_activeInTree) Snapshot<Component>(_components).ForEach([](Component& part) { part.UpdateActive(); });
  for (size_t i = 0; i < _children.size(); ++i) {
    Keep<Object> child(_children[i]);
    // Hidden children sleep on until UpdateActive first finds them active.
    if (child->_activeSelf) child->AwakenTree();
  }
}

void Object::SetLayerOfAll(engine::Layer layer) {
  _layer = layer;
  for (auto& child : _children) child->SetLayerOfAll(layer);
}

void Object::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  // In a tree that is still being built only the flag changes, and waking reads it later. A
  // sleeping object below an awake parent or at the top of a scene is woken by its first showing.
  bool isPlaced = _parent ? _parent->_awake : _scene != nullptr;
  if (!_awake && !isPlaced) return;
  UpdateActive();
}

void Object::UpdateActive() {
  bool active = _activeSelf && Alive() && (!_parent || _parent->_activeInTree);
  // Waking comes first, so that components are created before they are activated.
  if (active && !_awake) AwakenTree();
  // A hook run by AwakenTree may have activated this already.
  if (active == _activeInTree) return;
  _activeInTree = active;
  // A hook may turn it round again, or take parts away.
  Snapshot<Component> components(_components);
  // If a hook reverses the state, the nested call has told the parts, and the rest of this round
  // would tell them something outdated.
  components.ForEach([&](Component& component) {
    if (_activeInTree == active) component.UpdateActive();
  });
  Snapshot<Object>(_children).ForEach([&](Object& child) {
    if (_activeInTree == active && child._parent == this) child.UpdateActive();
  });
}

void Object::Destroy() {
  if (_dying || !Alive()) return;
  _dying = true;
  // Only the top is marked and queued. The parts below keep their places in it until FinishHooks
  // reaches them.
  ComponentHooks::DestroyAtFrameEnd(Detach());
}

void Object::DestroyNow() {
  // _dying is not asked, so one that waits for the end of the frame can still be ended now;
  // RunDestruction then finds it no longer alive.
  if (!Alive()) return;
  auto self = Detach();
  _dying = true;
  ComponentHooks::Bury(Keep<Living>(this));
  Finish();
}

void Object::Finish() {
  // Goes through the whole tree before DieAll starts, so the last hooks can still reach the other
  // parts.
  FinishHooks();
  DieAll();
}

void Object::FinishHooks() {
  _dying = true;
  // Deactivates the parts before their last hooks run.
  _activeSelf = false;
  UpdateActive();
  // Copies, since a hook may change the lists.
  auto components = _components;
  for (auto& component : components) component->FinishHooks();
  auto children = _children;
  for (auto& child : children) child->FinishHooks();
}

void Object::DieAll() {
  _destroyed.Publish();
  // The list is emptied first, so hooks that run from here on no longer find these components
  // through the object.
  for (auto& component : std::exchange(_components, {})) {
    ComponentHooks::Finish(*component);
    ComponentHooks::Bury(Keep<Living>(component.Get()));  // one of its hooks may be running
  }
  for (auto& child : std::exchange(_children, {})) child->DieAll();
  Die();
}

// The list that owns this object, or null for one that has neither parent nor scene, such as a
// sleeping top.
std::vector<Keep<Object>>* Object::Siblings() const {
  if (_parent) return &_parent->_children;
  return _scene ? &_scene->_roots : nullptr;
}

Keep<Object> Object::Detach() {
  // Has to come before the erase, as the list may have the last Keep.
  Keep<Object> self(this);
  if (auto* siblings = Siblings()) {
    // The latest ones come and go most.
    auto at =
        std::find_if(siblings->rbegin(), siblings->rend(), [&](auto& other) { return other.Get() == this; });
    // base() is one past the element meant: for b in {a, b, c} it points at c, and prev leads back
    // to b.
    if (at != siblings->rend()) siblings->erase(std::prev(at.base()));
  }
  // _parent stays set, so a destroyed object still has its place in the world, and IsLeaving can
  // look further up.
  _scene = nullptr;
  return self;
}

void Object::Attach(Keep<Object> self, Object* parent, LoadedScene* scene, int index) {
  _parent = parent;
  _scene = parent ? nullptr : scene ? scene : &Scenes::Active();
  auto& siblings = *Siblings();
  // The default INT32_MAX becomes the end and a negative index the front; with three siblings, 7
  // becomes 3.
  auto at = std::min(static_cast<size_t>(std::max(0, index)), siblings.size());
  siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(at), std::move(self));
  if (!_isWatched) return;
  // What stands above a watched object must be watched too, as its moves carry the object along.
  // The climb ends at the first one already marked.
  for (; parent && !parent->_isWatched; parent = parent->Parent()) parent->_isWatched = true;
  _hasNews = true;
  NoteMove();
}

void Object::SetParent(Object* parent, bool keepWorldPlacement) {
  // Going below itself would close a loop in the tree, so that is ignored, as is moving something
  // destroyed.
  if (_dying || !Alive() || (parent && parent->IsWithin(*this))) return;
  RequireAlive(parent);
  // Asked before Detach clears it: without a parent the object becomes a root of the scene it was
  // in.
  auto* scene = Scene();
  if (!keepWorldPlacement) {
    Attach(Detach(), parent, scene);
  } else {
    // Read under the old parent; the setters below turn these into local values under the new one.
    auto position = Position();
    auto rotation = Rotation();
    auto scale = Scale();
    Attach(Detach(), parent, scene);
    SetPosition(position);
    SetRotation(rotation);
    // A world scale of 6 below a parent of 2 becomes 3 locally, and 0 along an axis where the
    // parent has 0.
    SetLocalScale(parent ? DivideOrZero(scale, parent->Scale()) : scale);
  }
  // The new place may be hidden where the old one was shown, or the reverse.
  UpdateActive();
}

std::vector<Ptr<Object>> Object::Children() const { return {_children.begin(), _children.end()}; }

int Object::SiblingIndex() const {
  auto* siblings = Siblings();
  if (!siblings) return 0;
  for (size_t i = 0; i < siblings->size(); ++i)
    if ((*siblings)[i].Get() == this) return static_cast<int>(i);
  return 0;
}

void Object::SetSiblingIndex(int index) {
  // A destroyed object still has its parent, so without the test of _dying it would get back into
  // the list.
  if (_dying || !Siblings()) return;
  auto* parent = Parent();
  auto* scene = _scene;
  // The index counts the others only: a in {a, b, c} with index 2 leaves {b, c} and lands behind
  // c.
  Attach(Detach(), parent, scene, index);
}

bool Object::IsLeaving() const {
  // Destroy marks only the top of what goes, so the parts below it have to look up.
  for (auto* object = this; object; object = object->Parent())
    if (object->_dying) return true;
  return !Alive();
}

bool Object::IsWithin(const Object& other) const {
  for (auto* object = this; object; object = object->Parent())
    if (object == &other) return true;
  return false;
}

Object& Object::Root() {
  auto* object = this;
  while (auto* parent = object->Parent()) object = parent;
  return *object;
}

Object* Object::Find(std::string_view path) const {
  auto slash = path.find('/');
  auto name = path.substr(0, slash);
  // Goes on with Find for the rest of the path, so in "a/b" the b may lie deeper than directly
  // below a. If nothing is found there, the next child named a is tried.
  auto descend = [&](const Object& found) -> Object* {
    return slash == path.npos ? const_cast<Object*>(&found) : found.Find(path.substr(slash + 1));
  };
  for (auto& child : _children)
    if (child->_name == name)
      if (auto* found = descend(*child)) return found;
  // The whole path is tried again lower down, so its first name may stand at any depth.
  for (auto& child : _children)
    if (auto* found = child->Find(path)) return found;
  return nullptr;
}

Object* Object::FindAnywhere(std::string_view name) {
  Object* found = nullptr;
  auto search = [&](const LoadedScene& scene) {
    // Walk is told to skip hidden objects, and with them goes what lies below. The first match
    // ends the walk and keeps further roots from being searched.
    for (auto& root : scene._roots)
      if (!found)
        root->Walk(false, [&](const Object& object) {
          if (object._name == name) found = const_cast<Object*>(&object);
          return found != nullptr;
        });
  };
  for (int i = 0; i < Scenes::Count(); ++i) search(Scenes::At(i));
  search(Scenes::Kept());
  return found;
}

LoadedScene* Object::Scene() const {
  auto* object = this;
  while (auto* parent = object->Parent()) object = parent;
  return object->_scene;
}

Component& Object::Add(const ComponentClass& componentClass) {
  if (!componentClass.create) throw std::logic_error(fmt::format("{} is abstract", componentClass.name));
  Keep<Component> component(componentClass.create());
  // Class and host are set and the component is listed before Awaken, so its first hook can
  // already use them and find it through Get.
  component->_class = &componentClass;
  component->_host = this;
  _components.push_back(component);
  if (componentClass.Is(Rectangle::Class())) _rectangle = static_cast<engine::Rectangle*>(component.Get());
  // On a sleeping object the component waits for AwakenTree.
  if (_awake) {
    component->Awaken();
    component->UpdateActive();
  }
  return *component;
}

Component* Object::Get(const ComponentClass& componentClass) const {
  for (auto& component : _components)
    if (component->_class->Is(componentClass)) return component.Get();
  return nullptr;
}

Component& Object::GetOrAdd(const ComponentClass& componentClass) {
  if (auto* found = Get(componentClass)) return *found;
  return Add(componentClass);
}

// ── Placement ──

glm::vec3 Object::PositionOfRectangle() const { return {_rectangle->LocalPosition(), _position.z}; }

void Object::WatchMoves() {
  for (auto* object = this; object && !object->_isWatched; object = object->Parent())
    object->_isWatched = true;
  // Counts as moved at once, so that a new watcher learns the present place without waiting for a
  // move.
  _hasNews = true;
  NoteMove();
}

namespace {
std::vector<Ptr<Object>>& MovedObjects() {
  static auto& moved = *new std::vector<Ptr<Object>>();
  return moved;
}
}  // namespace

// _hasMoved keeps an object from being listed again until TakeMoved has handed it out.
void Object::ListMove() {
  _hasMoved = true;
  MovedObjects().emplace_back(this);
}

void Object::TakeMoved(std::vector<Ptr<Object>>& moved) {
  moved.clear();
  // The caller's cleared vector becomes the new list, so the memory of both is used again.
  moved.swap(MovedObjects());
  for (auto& object : moved)
    if (object) object->_hasMoved = false;
}

void Object::SetLocalPosition(glm::vec3 position) {
  NoteMove();
  _position = position;
  // An interface element's x and y are read from its rectangle, and only z from _position.
  if (auto* rectangle = _rectangle.Get()) rectangle->SetLocalPosition(glm::vec2(position));
}

glm::vec3 Object::Position() const {
  auto* parent = Parent();
  return parent ? parent->ToWorld(LocalPosition()) : LocalPosition();
}

void Object::SetPosition(glm::vec3 position) {
  auto* parent = Parent();
  SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

glm::quat Object::Rotation() const {
  auto rotation = _rotation;
  // A parent's turn acts after those below it and so stands on the left.
  for (auto* parent = Parent(); parent; parent = parent->Parent()) rotation = parent->_rotation * rotation;
  return rotation;
}

void Object::SetRotation(glm::quat rotation) {
  auto* parent = Parent();
  // World is parent times local, so local is the inverse of the parent times world.
  SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}

glm::vec3 Object::Scale() const {
  auto scale = _scale;
  for (auto* parent = Parent(); parent; parent = parent->Parent()) scale *= parent->_scale;
  return scale;
}

glm::vec3 Object::LocalAngles() const { return ToAngles(_rotation); }
void Object::SetLocalAngles(glm::vec3 degrees) { SetLocalRotation(FromAngles(degrees)); }
glm::vec3 Object::Angles() const { return ToAngles(Rotation()); }
void Object::SetAngles(glm::vec3 degrees) { SetRotation(FromAngles(degrees)); }

namespace {

// Looks along `direction` with its head up; a vertical one keeps yaw 0.
glm::quat Looking(glm::vec3 direction) {
  // For (1, 0, 0) flat is 1, yaw 90 degrees and pitch 0. For (0, 1, 0) flat is 0, yaw stays 0 and
  // pitch is -90, straight up.
  float flat = std::sqrt(direction.x * direction.x + direction.z * direction.z);
  float yaw = flat > 1e-6f ? std::atan2(direction.x, direction.z) : 0;
  float pitch = -std::atan2(direction.y, flat);
  return glm::angleAxis(yaw, glm::vec3(0, 1, 0)) * glm::angleAxis(pitch, glm::vec3(1, 0, 0));
}

}  // namespace

void Object::LookAt(glm::vec3 point) {
  auto direction = point - Position();
  // Closer than a millionth there is no direction to take, and the rotation stays as it is.
  if (glm::dot(direction, direction) > 1e-12f) SetRotation(Looking(direction));
}

void Object::TurnTowards(glm::vec3 direction, float maxRadians) {
  if (glm::dot(direction, direction) < 1e-12f) return;
  auto from = Rotation();
  auto to = Looking(direction);
  // A quaternion and its negative are the same turn; the sign that matches `from` gives the
  // shorter way.
  if (glm::dot(from, to) < 0) to = -to;
  // Rounding can carry the product just past 1, where acos gives NaN.
  float angle = 2 * std::acos(std::clamp(glm::dot(from, to), -1.0f, 1.0f));
  // With 90 degrees to go and 30 allowed, it turns a third of the way.
  SetRotation(angle <= maxRadians ? to : glm::slerp(from, to, maxRadians / angle));
}

glm::vec3 Object::ToWorld(glm::vec3 point) const {
  for (auto* object = this; object; object = object->Parent()) {
    // Scale, turn and shift, level by level: x = 1 in an unturned object of scale 2 at x = 5 comes
    // to 7.
    point *= object->_scale;
    point = object->LocalPosition() + (IsUnturned(object->_rotation) ? point : object->_rotation * point);
  }
  return point;
}

glm::vec3 Object::ToLocal(glm::vec3 point) const {
  // Undoes ToWorld from the root down: the parents' part goes first, then shift, turn and scale,
  // so 7 becomes 2 and then 1.
  if (auto* parent = Parent()) point = parent->ToLocal(point);
  return DivideOrZero(glm::inverse(_rotation) * (point - LocalPosition()), _scale);
}

glm::mat4 Object::LocalMatrix() const {
  auto matrix = IsUnturned(_rotation) ? glm::mat4(1) : glm::mat4_cast(_rotation);
  // Scaling the columns of the rotation makes the scale act before the turn, as in ToWorld.
  for (int axis = 0; axis < 3; ++axis) matrix[axis] *= _scale[axis];
  matrix[3] = glm::vec4(LocalPosition(), 1);
  return matrix;
}

glm::mat4 Object::WorldMatrix() const {
  auto matrix = LocalMatrix();
  for (auto* parent = Parent(); parent; parent = parent->Parent()) {
    // A parent that only shifts needs no full product: adding its position to the last column
    // gives the same matrix.
    if (IsUnturned(parent->_rotation) && parent->_scale == glm::vec3(1))
      matrix[3] += glm::vec4(parent->LocalPosition(), 0);
    else
      matrix = parent->LocalMatrix() * matrix;
  }
  return matrix;
}

glm::quat FromAngles(glm::vec3 degrees) {
  auto radians = glm::radians(degrees);
  // The rightmost factor acts first.
  return glm::angleAxis(radians.y, glm::vec3(0, 1, 0)) * glm::angleAxis(radians.x, glm::vec3(1, 0, 0)) *
         glm::angleAxis(radians.z, glm::vec3(0, 0, 1));
}

glm::vec3 ToAngles(glm::quat rotation) {
  auto m = glm::mat3_cast(rotation);  // m[column][row]
  glm::vec3 radians;
  // In the matrix FromAngles builds, m[2][1] is minus the sine of x. The clamp keeps rounding from
  // giving asin a value beyond 1.
  radians.x = std::asin(std::clamp(-m[2][1], -1.0f, 1.0f));
  if (std::abs(m[2][1]) < 0.99999f) {
    radians.y = std::atan2(m[2][0], m[2][2]);
    radians.z = std::atan2(m[0][1], m[1][1]);
  } else {
    // Looking straight up or down, y and z turn about the same line and cannot be told apart, so y
    // gets the whole turn and z is 0.
    radians.y = std::atan2(-m[0][2], m[0][0]);
    radians.z = 0;
  }
  auto degrees = glm::degrees(radians);
  // Negative angles come back from the other side: -30 reads as 330.
  for (int i = 0; i < 3; ++i)
    if (degrees[i] < 0) degrees[i] += 360;
  return degrees;
}

}  // namespace engine
