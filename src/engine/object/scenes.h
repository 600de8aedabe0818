#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"

namespace engine {

// A scene in memory: a list of root objects.
class LoadedScene {
 public:
  const std::string& Name() const { return _name; }
  std::vector<Ptr<Object>> Roots() const { return {_roots.begin(), _roots.end()}; }

 private:
  friend class Scenes;
  friend class Object;
  explicit LoadedScene(std::string name) : _name(std::move(name)) {}
  std::string _name;
  std::vector<Keep<Object>> _roots;
};

// The scenes in memory, in order of loading.
class Scenes {
 public:
  static LoadedScene& Create(std::string name);
  static int Count();
  static LoadedScene& At(int index);
  // New objects without a parent go there.
  static LoadedScene& Active();
  static void SetActive(LoadedScene& scene);
  // Destroys its objects; every hook has run when this returns.
  static void Unload(LoadedScene& scene);

  // Keeps an object, and all that is or comes below it, when its scene is unloaded.
  static void KeepAcrossLoads(Object& object);
  static LoadedScene& Kept();

  // Destroys everything, also what is kept.
  static void Clear();
};

template <class T>
std::vector<T*> Object::FindAll(bool hidden) {
  std::vector<T*> found;
  auto search = [&](LoadedScene& scene) {
    for (auto& root : scene.Roots())
      for (auto* match : root->template GetAllInChildren<T>(hidden)) found.push_back(match);
  };
  for (int i = 0; i < Scenes::Count(); ++i) search(Scenes::At(i));
  search(Scenes::Kept());
  return found;
}

}  // namespace engine
