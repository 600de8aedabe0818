#pragma once

#include "engine/core/task.h"
#include "engine/object/scenes.h"
#include "engine/templates/template.h"

namespace engine {

// The objects a scene begins with. Its file (NAME.scene.json) reads {"objects": [ … ]}, with each of them
// written as in a template; references reach all of them. A single object in short form may stand alone.
class SceneFile final : public Asset {
 public:
  static constexpr AssetKind Kind = AssetKind::Scene;
  explicit SceneFile(Keep<Object> objects) : _objects(std::move(objects)) {}

  // The scene's objects are the children of this one.
  const Object& Objects() const { return *_objects; }

 private:
  Keep<Object> _objects;
};

// Loads a scene beside those in memory, by its path or the name of a file in Scenes/. Where there is no file,
// a plain scene is made for the presenter of that name ("ScLobbyPresenter" for "ScLobby"). It takes at least
// a frame; at the end the scene is the last in order and its components are created. Throws when there is no
// such scene.
Task<LoadedScene*> LoadScene(std::string nameOrPath);

}  // namespace engine
