#include "engine/templates/plain.h"

namespace engine {
namespace {

class PlainTemplateSource final : public AssetSource {
 public:
  AssetRef Load(const std::string& path, AssetKind kind) override { return nullptr; }
};

}  // namespace

AssetSource& PlainTemplates() {
  static PlainTemplateSource source;
  return source;
}

std::shared_ptr<Template> Template::StandIn(const std::string& path) {
  return PlainTemplates().Load<Template>(path);
}

std::shared_ptr<Template> LoadTemplate(const std::string& path) {
  if (auto found = LoadAsset<Template>(path)) return found;
  return Template::StandIn(path);
}

}  // namespace engine
