/*
 * Decodes scene files with the template reader and loads scenes: a file is found or a plain one
 * made, its objects are copied asleep, and the copies are awakened together in a new scene.
 */
#include "engine/templates/scene_file.h"

#include "engine/core/loop.h"
#include "engine/reflect/json.h"
#include "engine/templates/plain.h"
#include "engine/templates/template_file.h"

namespace engine {
namespace {

AssetRef DecodeScene(std::string_view bytes, const std::string& path) {
  auto file = ParseJson(bytes);
  Value top;
  top.Set("name", path.substr(path.rfind('/') + 1));
  // A list is one object in short form, so it becomes the single child of the top.
  top.Set("children", file.IsList() ? Value(Value::List{file}) : file["objects"]);
  return std::make_shared<SceneFile>(ReadTemplate(top, path));
}

[[maybe_unused]] const bool sceneFileRegistered =
    RegisterAssetDecoder(AssetKind::Scene, ".scene.json", &DecodeScene);

std::shared_ptr<SceneFile> FindScene(const std::string& nameOrPath) {
  // A file wins under either path; the plain scene is the last resort.
  if (auto file = LoadAsset<SceneFile>(nameOrPath)) return file;
  if (auto file = LoadAsset<SceneFile>("Scenes/" + nameOrPath)) return file;
  return PlainTemplates().Load<SceneFile>(nameOrPath);
}

}  // namespace

Task<LoadedScene*> LoadScene(std::string nameOrPath) {
  co_await NextFrame();
  // Looked up before Scenes::Create, so that an unknown name throws without leaving an empty scene
  // behind.
  auto file = FindScene(nameOrPath);
  if (!file) throw std::runtime_error(fmt::format("there is no scene {}", nameOrPath));
  auto& scene = Scenes::Create(std::string(file->Name()));
  auto objects = CopyAsleep(file->Objects());
  std::vector<Keep<Object>> roots;
  for (int i = 0; i < objects->ChildCount(); ++i) roots.emplace_back(&objects->Child(i));
  // A scene that follows one of its kind, as rooms do, finds the file read already.
  if (!roots.empty()) Subscription::FromAction([file] {}).AddTo(*roots.front());
  Object::AwakenAll(roots, scene);
  co_return &scene;
}

}  // namespace engine
