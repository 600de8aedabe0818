#include "engine/templates/template_file.h"

#include "engine/core/log.h"
#include "engine/reflect/json.h"
#include "engine/templates/plain.h"

namespace engine {
namespace {

const Field* FindSetting(const ComponentClass& componentClass, std::string_view name) {
  // The last one wins: a derived class may declare it anew.
  for (auto at = componentClass.fields.rbegin(); at != componentClass.fields.rend(); ++at)
    if (SameInAnyCase(at->name, name) ||
        (at->name.starts_with('_') && SameInAnyCase(at->name.substr(1), name)))
      return &*at;
  return nullptr;
}

// Builds the tree first, then reads the settings: these may refer to any object of it.
class TemplateReader {
 public:
  explicit TemplateReader(const std::string& path) : _path(path) {}

  Keep<Object> Read(const Value& description) {
    auto top = Build(description);
    for (auto& [component, settings] : _settings) ReadSettings(*top, *component, *settings);
    return top;
  }

 private:
  template <class... Args>
  void Complain(fmt::format_string<Args...> format, Args&&... args) {
    LogError("{}: {}", _path, fmt::format(format, std::forward<Args>(args)...));
  }

  Keep<Object> Build(const Value& node) {
    Keep<Object> object;
    if (node.Has("template")) {
      auto path = node["template"].AsString();
      if (auto part = LoadTemplate(path)) object = CopyAsleep(part->Original());
      if (!object) Complain("no template {}", path);
    }
    if (!object) object = Object::CreateAsleep(node["name"].AsString("Object"));
    Apply(node, *object);
    return object;
  }

  void Apply(const Value& node, Object& object) {
    for (auto& [name, value] : node.AsMembers()) {
      if (auto* componentClass =
              std::isupper(static_cast<unsigned char>(name[0])) ? ComponentClass::Find(name) : nullptr)
        AddComponents(object, *componentClass, value);
      else if (!ApplyProperty(object, name, value))
        Complain("{} has an unknown {}", object.Name(), name);
    }
  }

  bool ApplyProperty(Object& object, std::string_view name, const Value& value) {
    if (name == "name") {
      object.SetName(value.AsString());
    } else if (name == "active") {
      object.SetActive(value.AsBool());
    } else if (name == "layer") {
      object.SetLayer(ParseEnum<Layer>(value.AsString()));
    } else if (name == "tag") {
      object.SetTag(ParseEnum<Tag>(value.AsString()));
    } else if (name == "position") {
      object.SetLocalPosition(FromValue<glm::vec3>(value));
    } else if (name == "angles") {
      object.SetLocalAngles(FromValue<glm::vec3>(value));
    } else if (name == "scale") {
      object.SetLocalScale(value.IsNumber() ? glm::vec3(static_cast<float>(value.AsDouble()))
                                            : FromValue<glm::vec3>(value));
    } else if (name == "children") {
      AddChildren(object, value, object.Children());
    } else {
      return name == "template" || name == "comment";
    }
    return true;
  }

  // A child named like one that came with the template changes it.
  void AddChildren(Object& object, const Value& nodes, std::vector<Ptr<Object>> given) {
    for (auto& node : nodes.AsList()) {
      auto same = std::find_if(given.begin(), given.end(), [&](auto& child) {
        return node.Has("name") && child->Name() == node["name"].AsString();
      });
      if (same == given.end()) {
        object.AddAsleep(Build(node));
      } else {
        Apply(node, **same);
        given.erase(same);
      }
    }
  }

  void AddComponents(Object& object, const ComponentClass& componentClass, const Value& settings) {
    if (!componentClass.create) return Complain("{} can't be made", componentClass.name);
    auto given = std::vector<Component*>();
    for (auto& component : object.Components())
      if (&component->GetClass() == &componentClass) given.push_back(component.Get());
    auto one = [&](const Value& each, size_t index) {
      _settings.emplace_back(index < given.size() ? given[index] : &object.Add(componentClass), &each);
    };
    if (!settings.IsList()) return one(settings, 0);
    for (size_t i = 0; i < settings.AsList().size(); ++i) one(settings.AsList()[i], i);
  }

  void ReadSettings(Object& top, Component& component, const Value& settings) {
    ReferenceScope references([&](const std::string& path) {
      auto* found = path.empty() ? nullptr : FindReferred(top, component.Host(), path);
      if (!found && !path.empty()) Complain("{} finds no object {}", component.GetClass().name, path);
      return found;
    });
    for (auto& [name, value] : settings.AsMembers()) {
      auto* field = FindSetting(component.GetClass(), name);
      if (field) {
        try {
          ReadValue(value, field->type(), reinterpret_cast<char*>(&component) + field->offset);
        } catch (const FormatError& error) {
          Complain("{}.{}: {}", component.GetClass().name, name, error.what());
        }
      } else if (name == "enabled") {
        component.SetEnabled(value.AsBool());
      } else {
        Complain("{} has no setting {}", component.GetClass().name, name);
      }
    }
  }

  static Object* FindReferred(Object& top, Object& own, std::string_view path) {
    if (path == "/") return &top;
    if (!path.starts_with('.')) return top.Name() == path ? &top : top.Find(path);
    auto* from = &own;
    while (from && path.starts_with('.')) {
      auto slash = path.find('/');
      if (path.substr(0, slash) == "..") from = from->Parent();
      path = slash == path.npos ? "" : path.substr(slash + 1);
    }
    return from && !path.empty() ? from->Find(path) : from;
  }

  const std::string& _path;
  std::vector<std::pair<Component*, const Value*>> _settings;
};

AssetRef DecodeTemplate(std::string_view bytes, const std::string& path) {
  return std::make_shared<Template>(ReadTemplate(ParseJson(bytes), path));
}

[[maybe_unused]] const bool templateFileRegistered =
    RegisterAssetDecoder(AssetKind::Template, ".template.json", &DecodeTemplate);

}  // namespace

Keep<Object> ReadTemplate(const Value& description, const std::string& path) {
  return TemplateReader(path).Read(description);
}

}  // namespace engine
