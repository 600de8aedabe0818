/*
 * Measures five pairs, each a feature of the engine and a hand-written counterpart: tasks,
 * listeners, components, templates and physics. Setup stands before the timed loops and isn't
 * counted. The benchmarks that need objects create a scene first and clear all scenes at their
 * end, or their objects would take part in the frames of the next one.
 */
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/core/stream.h"
#include "engine/object/object.h"
#include "engine/physics/physics.h"
#include "engine/reflect/json.h"
#include "engine/templates/template.h"
#include "engine/templates/template_file.h"

// What the engine's foundations cost, each beside the plain C++ that does as much.

namespace engine {
namespace {

// ── Starting and finishing a task ──

int Add(int a, int b) { return a + b; }
// Awaits nothing, so Get can take the result without a frame in between; what is timed is making,
// finishing and dropping the task.
Task<int> AddAsync(int a, int b) { co_return a + b; }

void PlainCall(benchmark::State& state) {
  auto* call = &Add;
  // Hides from the compiler which function the pointer holds; otherwise it could inline the call
  // and put 3 in its place.
  benchmark::DoNotOptimize(call);
  for (auto _ : state) benchmark::DoNotOptimize(call(1, 2));
}
BENCHMARK(PlainCall);

void TaskCall(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(AddAsync(1, 2).Get());
}
BENCHMARK(TaskCall);

// ── Telling 100 listeners ──

void CallFunctions(benchmark::State& state) {
  int64_t sum = 0;
  // A hundred copies of one function, all adding to the same sum by reference.
  std::vector<std::function<void(const int&)>> listeners(100, [&](const int& value) { sum += value; });
  for (auto _ : state)
    for (auto& listener : listeners) listener(1);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(CallFunctions);

void PublishToSubscribers(benchmark::State& state) {
  int64_t sum = 0;
  // Declared after the sum, so that it is destroyed first and its listeners never outlive what
  // they refer to.
  Subject<int> subject;
  for (int i = 0; i < 100; ++i) subject.Subscribe([&](const int& value) { sum += value; });
  for (auto _ : state) subject.Publish(1);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(PublishToSubscribers);

// ── A frame with 2,000 live components ──

struct Spinner {
  virtual ~Spinner() = default;
  virtual void Turn() { angle += 0.1f; }
  float angle = 0;
};

// Adds the same 0.1 as Spinner::Turn, so that the two benchmarks differ in how the work is reached
// and not in the work. InstantiateTemplate names this class in a string, which a new name must
// reach too.
class Wheel : public Component {
  COMPONENT(Wheel, Component)
 protected:
  void OnFrame() override { _angle += 0.1f; }

 private:
  float _angle = 0;
};
REGISTER_COMPONENT(Wheel);

void CallVirtually(benchmark::State& state) {
  std::vector<std::unique_ptr<Spinner>> spinners;
  for (int i = 0; i < 2000; ++i) spinners.push_back(std::make_unique<Spinner>());
  for (auto _ : state)
    for (auto& spinner : spinners) spinner->Turn();
  benchmark::DoNotOptimize(spinners.front()->angle);
}
BENCHMARK(CallVirtually)->Unit(benchmark::kMicrosecond);

void FrameOfComponents(benchmark::State& state) {
  Scenes::Create("Bench");
  for (int i = 0; i < 2000; ++i) Object::Create("Wheel").Add<Wheel>();
  // What the new components cost only in their first frame stays out of the measurement.
  Loop::Frame();
  for (auto _ : state) Loop::Frame();
  Scenes::Clear();
}
BENCHMARK(FrameOfComponents)->Unit(benchmark::kMicrosecond);

// ── A copy of a template with 200 objects ──

struct Node {
  std::string name;
  glm::vec3 position{0}, scale{1};
  glm::quat rotation{1, 0, 0, 0};
  std::unique_ptr<Spinner> part = std::make_unique<Spinner>();
  std::vector<std::unique_ptr<Node>> children;

  // Copies the name and, by recursion, the children. Placement and part start from their defaults,
  // which is also how CopyPlainTree leaves them in the original.
  std::unique_ptr<Node> Copy() const {
    auto copy = std::make_unique<Node>();
    copy->name = name;
    for (auto& child : children) copy->children.push_back(child->Copy());
    return copy;
  }
};

void CopyPlainTree(benchmark::State& state) {
  Node top;
  // 20 branches with 9 leaves each make 20 + 180 = 200 nodes below the top.
  for (int i = 0; i < 20; ++i) {
    auto branch = std::make_unique<Node>();
    for (int j = 0; j < 9; ++j) branch->children.push_back(std::make_unique<Node>());
    top.children.push_back(std::move(branch));
  }
  // The copy is freed within the round, so its destruction counts, as DestroyNow does in
  // InstantiateTemplate.
  for (auto _ : state) benchmark::DoNotOptimize(top.Copy());
}
BENCHMARK(CopyPlainTree)->Unit(benchmark::kMicrosecond);

void InstantiateTemplate(benchmark::State& state) {
  Scenes::Create("Bench");
  // Filled from the leaf upwards, because each list is made from a value that must be finished by
  // then. The counts match CopyPlainTree.
  Value leaf, branch, top;
  leaf.Set("name", "Leaf");
  leaf.Set("Wheel", Value(Value::Members()));
  branch.Set("name", "Branch");
  branch.Set("Wheel", Value(Value::Members()));
  branch.Set("children", Value::List(9, leaf));
  top.Set("name", "Top");
  top.Set("children", Value::List(20, branch));
  {
    // The block ends the template's life before the scenes are cleared.
    Template original(ReadTemplate(top, "bench"));
    for (auto _ : state) Instantiate(original).DestroyNow();
  }
  Scenes::Clear();
}
BENCHMARK(InstantiateTemplate)->Unit(benchmark::kMicrosecond);

// ── A physics step of a full battle: 50 enemies, 300 missiles, 200 walls ──

float Somewhere() {
  static std::mt19937 random(1);
  return std::uniform_real_distribution<float>(-12, 12)(random);
}

void DistancesOfAllPairs(benchmark::State& state) {
  // As many as PhysicsStep has colliders: 50 + 300 + 200. Starting b after a visits each pair
  // once, 550 × 549 / 2 = 150,975 in all. The 0.6 equals the radii of an enemy and a missile
  // there, 0.4 + 0.2.
  std::vector<glm::vec3> places(550);
  for (auto& place : places) place = {Somewhere(), 0, Somewhere()};
  for (auto _ : state) {
    int touching = 0;
    for (size_t a = 0; a < places.size(); ++a)
      for (size_t b = a + 1; b < places.size(); ++b) touching += glm::distance(places[a], places[b]) < 0.6f;
    benchmark::DoNotOptimize(touching);
  }
}
BENCHMARK(DistancesOfAllPairs)->Unit(benchmark::kMicrosecond);

void PhysicsStep(benchmark::State& state) {
  Scenes::Create("Bench");
  // Returns the collider's object, so that the caller can add a body to it; the walls get none.
  auto add = [](Layer layer, auto& collider) -> Object& {
    collider.Host().SetLayer(layer);
    collider.Host().SetPosition({Somewhere(), 0, Somewhere()});
    return collider.Host();
  };
  std::vector<RigidBody*> bodies;
  for (int i = 0; i < 50; ++i) {
    auto& enemy = Object::Create("Enemy").Add<CapsuleCollider>();
    enemy.radius = 0.4f;
    bodies.push_back(&add(Layer::Enemy, enemy).Add<RigidBody>());
  }
  for (int i = 0; i < 300; ++i) {
    auto& missile = Object::Create("Missile").Add<SphereCollider>();
    missile.radius = 0.2f;
    missile.isTrigger = true;
    bodies.push_back(&add(Layer::Missile, missile).Add<RigidBody>());
  }
  for (int i = 0; i < 200; ++i) add(Layer::Wall, Object::Create("Wall").Add<BoxCollider>());
  for (auto _ : state) {
    for (size_t i = 0; i < bodies.size(); ++i) {
      // Neighbours in the list head one radian apart, and each direction turns by one radian per
      // unit of time. The speed stays 3, so an unhindered body circles instead of leaving the
      // crowd.
      float turn = static_cast<float>(i) + static_cast<float>(Time::Now());
      bodies[i]->velocity = {3 * std::sin(turn), 0, 3 * std::cos(turn)};
    }
    // A frame exactly one step long, so that each round stands for one physics step.
    Loop::Frame(Time::StepLength());
  }
  Scenes::Clear();
}
BENCHMARK(PhysicsStep)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
