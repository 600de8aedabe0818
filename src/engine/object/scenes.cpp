/*
 * Holds the loaded scenes, which of them is active, and apart from them a scene for kept objects.
 * That one is made on first use, isn't counted by Count, and stands in as Active while no other is
 * active.
 */
#include "engine/object/scenes.h"

#include "engine/core/loop.h"
#include "engine/object/component_hooks.h"

namespace engine {
namespace {

struct SceneList {
  std::vector<std::unique_ptr<LoadedScene>> scenes;
  std::unique_ptr<LoadedScene> kept;
  LoadedScene* active = nullptr;
};

SceneList& List() {
  // Never deleted, so it can still be used while other statics are destroyed at exit.
  static auto* list = new SceneList();
  return *list;
}

}  // namespace

LoadedScene& Scenes::Create(std::string name) {
  auto& list = List();
  list.scenes.emplace_back(new LoadedScene(std::move(name)));
  auto& scene = *list.scenes.back();
  if (!list.active) list.active = &scene;
  return scene;
}

int Scenes::Count() { return static_cast<int>(List().scenes.size()); }
LoadedScene& Scenes::At(int index) { return *List().scenes.at(static_cast<size_t>(index)); }

LoadedScene& Scenes::Active() { return List().active ? *List().active : Kept(); }
void Scenes::SetActive(LoadedScene& scene) { List().active = &scene; }

LoadedScene& Scenes::Kept() {
  auto& kept = List().kept;
  if (!kept) kept.reset(new LoadedScene("Kept"));
  return *kept;
}

void Scenes::KeepAcrossLoads(Object& object) {
  if (object.Scene() == &Kept()) return;
  if (object.Parent()) object.SetParent(nullptr);
  object.Attach(object.Detach(), nullptr, &Kept());
}

void Scenes::Unload(LoadedScene& scene) {
  while (!scene._roots.empty()) {
    // A copy, as detaching changes `_roots`; the outer loop takes up roots added meanwhile.
    auto roots = scene._roots;
    for (auto& root : roots) root->FinishHooks();
    for (auto& root : roots) {
      auto keep = root->Detach();
      ComponentHooks::Bury(Keep<Living>(root.Get()));
      root->DieAll();
    }
  }
  auto& list = List();
  if (list.active == &scene) list.active = nullptr;
  std::erase_if(list.scenes, [&](auto& other) { return other.get() == &scene; });
  // The last one left takes over: of A, B and C with B active, unloading B makes C active.
  if (!list.active && !list.scenes.empty()) list.active = list.scenes.back().get();
}

void Scenes::Clear() {
  while (Count() > 0) Unload(At(Count() - 1));
  if (List().kept) Unload(*List().kept);
  ComponentHooks::RunDestruction();
  Loop::CancelWaits();
  // Once more, for what the cancelled waits may have left to destroy.
  ComponentHooks::RunDestruction();
}

}  // namespace engine
