#include "engine/draw/sprite.h"

namespace engine {

std::shared_ptr<Sprite> Sprite::StandIn(const std::string& path) {
  auto sprite = std::make_shared<Sprite>();
  sprite->SetPath(path);
  sprite->Missing = path.substr(path.rfind('/') + 1);
  sprite->Size = glm::vec2(128);
  return sprite;
}

std::shared_ptr<Sprite> Atlas::Find(std::string_view name) {
  if (auto found = Sprites.find(name); found != Sprites.end()) return found->second;
  if (!MakesMissing || name.empty()) return nullptr;
  return Sprites[std::string(name)] = Sprite::StandIn(Path() + "/" + std::string(name));
}

}  // namespace engine
