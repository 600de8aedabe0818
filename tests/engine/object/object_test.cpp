/*
 * Runs real frames against small object trees and checks which component hooks fire, in what
 * order, and what is left once something is hidden, destroyed or unloaded. Witness writes each
 * hook it gets into the shared `calls` log, and the fixture hands that log out and empties it, so
 * an expectation sees just what happened since the previous one. Its coroutines show what happens
 * to running code when their host goes away. Later tests cover lookups by name and path, turning,
 * reparenting and rectangle layout.
 */
#include "engine/object/object.h"

#include "engine/ui/rectangle.h"
#include "engine_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> calls;

class Witness : public Component {
  COMPONENT(Witness, Component)
  SETTINGS((int, number, 7), (Ptr<Object>, target))
  OPERATIONS(SetNumber)
 public:
  void SetNumber(int value) { number = value; }
  // The count goes up after the wait, so starting the routine adds nothing and each later frame
  // adds one. It never returns by itself, and `steps` must outlive it.
  Routine Count(int* steps) {
    while (true) {
      co_await NextFrame();
      ++*steps;
    }
  }
  // Count never finishes, so the guard's destructor can run only when this coroutine's own frame
  // is destroyed. That makes `guarded` proof that stopping the outer routine also unwinds its
  // locals.
  Routine Outer(int* steps, bool* guarded) {
    struct Guard {
      bool* flag;
      ~Guard() { *flag = true; }
    } guard{guarded};
    co_await Count(steps);
  }
  // Goes on using the component after its host was destroyed: the name must still be readable 0.1
  // seconds later, while Alive() already tells that it is gone.
  Task<std::string> CloseAsync() {
    Host().DestroyNow();
    co_await Delay(0.1);
    co_return Host().Name() + (Alive() ? " alive" : " gone");
  }
  std::function<void()> onFrame;

 protected:
  // The host's name comes first, so one log shows the order between objects as well as between
  // hooks.
  void Say(std::string what) { calls.push_back(Host().Name() + " " + what); }
  void OnCreated() override { Say("created"); }
  void OnActivated() override { Say("activated"); }
  void OnStarted() override { Say("started"); }
  void OnFrame() override {
    if (onFrame) onFrame();
  }
  void OnDeactivated() override { Say("deactivated"); }
  void OnDestroyed() override { Say("destroyed"); }
};
REGISTER_COMPONENT(Witness);

// Moves its host to another scene from inside OnCreated, in the middle of the waking of that host.
class Lasting : public Component {
  COMPONENT(Lasting, Component)
  void OnCreated() override { Scenes::KeepAcrossLoads(Host()); }
};
REGISTER_COMPONENT(Lasting);

class ObjectTest : public EngineTest {
 protected:
  ObjectTest() { calls.clear(); }
  static std::vector<std::string> Calls() { return std::exchange(calls, {}); }
};

TEST_F(ObjectTest, HooksRunInOrderAndHiddenPartsOfACopyWait) {
  auto tree = Object::CreateAsleep("top");
  tree->Add<Witness>();
  for (std::string name : {"shown", "hidden"}) {
    auto child = Object::CreateAsleep(name);
    child->Add<Witness>();
    if (name == "hidden") child->SetActive(false);
    tree->AddAsleep(child);
  }
  // The root is hidden before it wakes, yet it and "shown" are created at once. Only "hidden", a
  // child switched off by itself, has to wait for its own activation.
  tree->SetActive(false);
  auto& top = Object::Awaken(tree, nullptr);
  EXPECT_THAT(Calls(), ElementsAre("top created", "shown created"));
  top.SetActive(true);
  EXPECT_THAT(Calls(), ElementsAre("top activated", "shown activated"));
  Loop::Frame();
  EXPECT_THAT(Calls(), ElementsAre("top started", "shown started"));
  // Creation and activation happen within this call, but the start waits for the next frame, which
  // is why "hidden started" heads the last list.
  top.Find("hidden")->SetActive(true);
  EXPECT_THAT(Calls(), ElementsAre("hidden created", "hidden activated"));
  Ptr<Object> handle = top;
  // Destroy is put off to the frame: until then the handle holds, though searches no longer find
  // the object. The frame then deactivates the whole tree before it destroys the first part of it.
  top.Destroy();
  EXPECT_TRUE(handle);
  EXPECT_EQ(Object::FindAnywhere("top"), nullptr);
  Loop::Frame();
  EXPECT_FALSE(handle);
  EXPECT_THAT(Calls(),
              ElementsAre("hidden started", "top deactivated", "shown deactivated", "hidden deactivated",
                          "top destroyed", "shown destroyed", "hidden destroyed"));
}

TEST_F(ObjectTest, AComponentMayDestroyItselfAndItsNeighboursInItsFrame) {
  auto& first = Object::Create("first").Add<Witness>();
  auto& second = Object::Create("second").Add<Witness>();
  int secondFrames = 0;
  second.onFrame = [&] { ++secondFrames; };
  // `first` has its turn before `second`, so destroying `second` here must keep it from getting
  // this frame at all.
  first.onFrame = [&] {
    second.Host().DestroyNow();
    first.Host().DestroyNow();
    first.number = 8;  // the memory lasts until the frame's end
  };
  Loop::Frame();
  EXPECT_EQ(secondFrames, 0);
}

TEST_F(ObjectTest, CodeRunsOnInADestroyedComponent) {
  auto task = Object::Create("popup").Add<Witness>().CloseAsync();
  // Runs longer than the 0.1 second delay in CloseAsync, so the task has its result when it is
  // asked.
  Loop::Run(0.2);
  EXPECT_EQ(task.Get(), "popup gone");
}

TEST_F(ObjectTest, WhatIsGoneGetsNoParts) {
  // Keep holds on to the object past its destruction, so the calls below get a pointer to
  // something destroyed but still in memory.
  Keep<Object> gone(&Object::Create("lamp"));
  gone->DestroyNow();
  EXPECT_THROW(Object::Create("flame", gone.Get()), MissingObject);
  auto& flame = Object::Create("flame");
  EXPECT_THROW(flame.SetParent(gone.Get()), MissingObject);
  // The failed SetParent left the flame findable, and the failed Create left no other "flame" to
  // be found in its place.
  EXPECT_EQ(Object::FindAnywhere("flame"), &flame);
}

TEST_F(ObjectTest, RoutinesStopWhenHiddenAndTakeNestedOnesAlong) {
  auto& witness = Object::Create("lamp").Add<Witness>();
  int steps = 0;
  bool guarded = false;
  auto routine = witness.Start(witness.Outer(&steps, &guarded));
  Loop::Frame();
  Loop::Frame();
  EXPECT_EQ(steps, 2);
  // Hiding destroys the outer routine and the nested one within the call, with no frame needed.
  // Showing the host again doesn't revive them, so `steps` stays at 2.
  witness.Host().SetActive(false);
  EXPECT_TRUE(guarded);
  EXPECT_FALSE(routine.Running());
  witness.Host().SetActive(true);
  Loop::Frame();
  EXPECT_EQ(steps, 2);
  witness.Host().SetActive(false);
  // Starting on a hidden host gives back a routine that isn't running, and the log says why.
  EXPECT_FALSE(witness.Start(witness.Count(&steps)).Running());
  EXPECT_TRUE(Logged("hidden"));
}

TEST_F(ObjectTest, AHundredScenesLeaveNothingBehind) {
  // Taken before the loop, as the counts needn't be zero when the test begins; only growth would
  // be a leak.
  int living = Living::Count(), waiting = detail::CoroutineBase::running;
  for (int i = 0; i < 100; ++i) {
    auto& scene = Scenes::Create("Battle");
    Scenes::SetActive(scene);
    auto& witness = Object::Create("hero").Add<Witness>();
    int steps = 0;
    // `steps` belongs to this turn of the loop, so the routine must not take another step once the
    // scene is unloaded.
    witness.Start(witness.Count(&steps)).Forget();
    // The subscription is tied to the witness and its function refers back to the witness. If that
    // handle owned it, the circle would keep both alive and show in the final count.
    EveryFrame().Subscribe([held = Ptr<Witness>(witness)] { held->number++; }).AddTo(witness);
    witness.CloseAsync().Forget();
    Loop::Frame();
    Scenes::Unload(scene);
  }
  // Lets the last CloseAsync tasks get past their delay; until then they still count as running.
  Loop::Run(0.2);
  EXPECT_EQ(Living::Count(), living);
  EXPECT_EQ(detail::CoroutineBase::running, waiting);
  EXPECT_THAT(LogLines(), IsEmpty());
}

TEST_F(ObjectTest, SearchesAndPaths) {
  auto& root = Object::Create("root");
  auto& a = Object::Create("a", &root);
  auto& deep = Object::Create("icon", &Object::Create("box", &a));
  auto& near = Object::Create("icon", &root);
  deep.Add<Witness>();
  // The deeper icon was made first and lies under the first child, yet the nearer one wins. A path
  // may begin below the root's own children: "box" is a child of `a`.
  EXPECT_EQ(root.Find("icon"), &near);
  EXPECT_EQ(root.Find("box/icon"), &deep);
  EXPECT_EQ(root.GetInChildren<Witness>(), deep.Get<Witness>());
  a.SetActive(false);
  EXPECT_EQ(root.GetInChildren<Witness>(), nullptr);
  EXPECT_EQ(root.GetInChildren<Witness>(true), deep.Get<Witness>());
}

TEST_F(ObjectTest, OperationsAndSettingsAreKnownByName) {
  auto* witnessClass = ComponentClass::Find("Witness");
  ASSERT_TRUE(witnessClass);
  // The two are `number` and `target` from SETTINGS; a plain member such as `onFrame` isn't
  // counted.
  EXPECT_EQ(witnessClass->fields.size(), 2u);
  auto& component = Object::Create("x").Add(*witnessClass);
  EXPECT_TRUE(component.CallOperation("SetNumber", Value(12)));
  EXPECT_FALSE(component.CallOperation("Nothing"));
  EXPECT_EQ(static_cast<Witness&>(component).number, 12);
}

void ExpectNear(glm::vec3 a, glm::vec3 b) {
  EXPECT_LT(glm::distance(a, b), 1e-3f) << a.x << " " << a.y << " " << a.z;
}

TEST_F(ObjectTest, TurningFollowsTheGamesAxes) {
  auto& object = Object::Create("hero");
  // Unturned, an object looks along +z. A quarter turn about y brings that to +x, and a positive x
  // angle tips the view downwards.
  object.SetAngles({0, 90, 0});
  ExpectNear(object.Forward(), {1, 0, 0});
  object.SetAngles({30, 0, 0});
  EXPECT_LT(object.Forward().y, 0);
  object.SetAngles({10, 200, 30});
  ExpectNear(object.Angles(), {10, 200, 30});
  object.SetAngles({0, 0, 0});
  // The target is 90 degrees away, but the limit of 30 ends the turn there.
  object.TurnTowards({1, 0, 0}, glm::radians(30.0f));
  ExpectNear(object.Angles(), {0, 30, 0});
}

TEST_F(ObjectTest, PlacementSurvivesReparentingAndZeroScale) {
  auto& parent = Object::Create("parent");
  parent.SetPosition({1, 2, 3});
  parent.SetAngles({0, 90, 0});
  parent.SetLocalScale(2);
  auto& child = Object::Create("child");
  child.SetPosition({5, 5, 5});
  // Reparenting keeps the place in the world: under a parent turned by 90 degrees and scaled by 2,
  // the child must get a local turn and a local scale of 0.5 to look unchanged.
  child.SetParent(&parent);
  ExpectNear(child.Position(), {5, 5, 5});
  ExpectNear(child.Forward(), {0, 0, 1});
  ExpectNear(child.Scale(), {1, 1, 1});
  child.SetParent(nullptr);
  ExpectNear(child.Position(), {5, 5, 5});
  // With scale 0 there is no inverse to divide by, so ToLocal gives zero instead of infinities,
  // and the direction still comes from the rotation.
  parent.SetLocalScale(0);
  ExpectNear(parent.ToLocal({4, 4, 4}), {0, 0, 0});
  ExpectNear(parent.Forward(), {1, 0, 0});
}

TEST_F(ObjectTest, RectanglesHangOnTheirParentsCorners) {
  auto& canvas = Object::Create("canvas").Add<Rectangle>();
  canvas.SetSize({1000, 2000});
  canvas.pivot = {0, 0};
  auto& bar = Object::Create("bar", &canvas.Host()).Add<Rectangle>();
  // The anchors span the canvas's top edge, so the width is 1000 - 100 = 900 and the height 0 +
  // 80. With the pivot at the top middle, (500, 2000), the lower left corner is at (500 - 450,
  // 2000 - 80) = (50, 1920).
  bar.anchorMin = {0, 1};
  bar.anchorMax = {1, 1};
  bar.pivot = {0.5f, 1};
  bar.sizeDelta = {-100, 80};
  EXPECT_EQ(bar.Size(), glm::vec2(900, 80));
  ExpectNear(bar.WorldCorners()[0], {50, 1920, 0});
  bar.Host().SetPosition({500, 1000, 0});
  ExpectNear(bar.WorldCorners()[2], {950, 1000, 0});
  // Offsets count from the anchors, so setting both replaces the position given above: the bar
  // reaches from 1900 to 2000 over the full width.
  bar.SetOffsetMin({0, -100});
  bar.SetOffsetMax({0, 0});
  EXPECT_EQ(bar.Size(), glm::vec2(1000, 100));
  ExpectNear(bar.WorldCorners()[0], {0, 1900, 0});
}

TEST_F(ObjectTest, WhatKeepsItselfAcrossLoadsWhenCreatedWakesWhole) {
  // Once as a root and once below a parent, which the object has to leave when it moves to the
  // kept scene. Witness must still get each of its hooks exactly once, although the move falls
  // into the waking.
  for (auto* parent : {static_cast<Object*>(nullptr), &Object::Create("parent")}) {
    auto tree = Object::CreateAsleep("kept");
    tree->Add<Lasting>();
    tree->Add<Witness>();
    auto& kept = Object::Awaken(tree, parent);
    EXPECT_EQ(kept.Scene(), &Scenes::Kept());
    EXPECT_THAT(Calls(), ElementsAre("kept created", "kept activated"));
  }
}

}  // namespace
}  // namespace engine
