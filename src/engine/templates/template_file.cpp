/*
 * Turns the parsed JSON of a template or scene into a tree of sleeping objects.
 * TemplateReader::Read first builds the tree, with Build for the long form and BuildShort for
 * lines, which may be mixed; on the way layout words and settings are queued. The queues are
 * worked off once the tree stands, so a reference may name an object written further down. If
 * there was any short form, toggles are then grouped, the binder does its work and the tree is
 * laid out. Guarded logs a FormatError and lets the reading go on behind it.
 */
#include "engine/templates/template_file.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/reflect/json.h"
#include "engine/templates/binding.h"
#include "engine/templates/layout_line.h"
#include "engine/templates/layout_words.h"
#include "engine/templates/plain.h"
#include "engine/ui/box_layout.h"
#include "engine/ui/canvas.h"
#include "engine/ui/toggle.h"

namespace engine {
namespace {

// In short form: a line, or a list that begins with one.
bool IsShort(const Value& node) { return !node.IsObject(); }

std::string LineOf(const Value& node) {
  return node.AsList().empty() ? node.AsString() : node.AsList().front().AsString();
}

// Each $ becomes the number, but not within a node that is repeated itself.
Value Numbered(const Value& value, int number, bool isTop = true) {
  auto line = LineOf(value);
  auto star = line.find('*');
  // A star counts as a repeat when a digit follows. At the very end of the line the string's
  // closing zero follows, which is no digit, so "Star*" is left to mean all the stars.
  bool repeats =
      value.Has("repeat") || (star != line.npos && std::isdigit(static_cast<unsigned char>(line[star + 1])));
  // An inner repeat keeps its $ untouched and gets its own numbers when its turn comes.
  if (repeats && !isTop) return value;
  if (value.IsString()) return ReplaceAll(line, "$", std::to_string(number));
  auto copy = value.IsList() ? Value(Value::List()) : value.IsObject() ? Value(Value::Members()) : value;
  // The first string of a list is the line of the node itself and counts as top. Otherwise the
  // star in a repeated line would make it look like an inner repeat, and its $ would stay.
  for (auto& each : value.AsList())
    copy.Append(Numbered(each, number, &each == &value.AsList().front() && each.IsString()));
  for (auto& [name, each] : value.AsMembers()) copy.Append(name, Numbered(each, number, false));
  return copy;
}

// Toggles belong to the group on their parent, whose first one is on.
void JoinToggleGroups(const Object& top) {
  for (auto* group : top.GetAllInChildren<ToggleGroup>(true)) {
    Toggle* first = nullptr;
    // Where none need be on, the group starts out satisfied and no toggle is switched on below.
    bool isAnyOn = group->allowNone;
    for (auto& child : TemplateSlots::Of(group->Host(), &TemplateSlots::into).Children()) {
      auto* toggle = child->Get<Toggle>();
      // A toggle that already has a group stays there, and its state says nothing about this one.
      if (!toggle || toggle->group) continue;
      toggle->group = group;
      isAnyOn |= toggle->isOn;
      // Hidden toggles join as well, but are passed over as the one to switch on.
      if (!first && child->ActiveSelf()) first = toggle;
    }
    if (first && !isAnyOn) first->isOn = true;
  }
}

// Gives everything its size on this screen, as code may ask for it before the first frame.
void LayOutForScreen(Object& top) {
  // On a screen of 1200 x 2400 with a design of 600 x 1000 the ratios are 2 and 2.4. The smaller
  // is the scale, so the room is 600 x 1200: the design fits whole and the longer side gains.
  auto ratio = Screen::Size() / Canvas::designSize;
  float scale = std::min(ratio.x, ratio.y);
  // A screen without a size gives a scale of 0, and dividing by it is avoided by taking the design
  // size.
  auto room = scale > 0 ? Screen::Size() / scale : Canvas::designSize;
  for (auto* canvas : top.GetAllInChildren<Canvas>(true)) {
    auto* rectangle = canvas->Host().Rectangle().Get();
    auto* parent = canvas->Host().Parent();
    // Only a canvas right below an object without a rectangle takes the room; one inside another
    // rectangle gets its size from there.
    if (rectangle && parent && !parent->Rectangle() && canvas->space != CanvasSpace::World)
      rectangle->sizeDelta = room;
  }
  auto* rectangle = top.Rectangle().Get();
  // A stretched top takes its size from a parent it doesn't have yet, so the share between its
  // anchors is lent for the layout. With anchors 0 and 1 across a room 600 wide that is 600; with
  // equal anchors it is 0. It is taken back afterwards, or the size would count twice below a real
  // parent.
  auto lent = rectangle ? room * (rectangle->anchorMax - rectangle->anchorMin) : glm::vec2(0);
  if (rectangle) rectangle->sizeDelta += lent;
  LayoutGroup::RebuildNow(top);
  if (rectangle) rectangle->sizeDelta -= lent;
}

// Builds the tree first, then reads the settings: these may refer to any object of it.
class TemplateReader {
 public:
  explicit TemplateReader(const std::string& path) : _path(path) {}

  Keep<Object> Read(const Value& description) {
    UnknownWords mistakes([&](auto& word) { Complain("{}", word); });
    auto top = IsShort(description) ? BuildShort(description, nullptr) : Build(description);
    for (auto& [object, reader, value] : _lateWords)
      Guarded(object->Name(),
              [&] { reader(*object, value, [&](auto path) { return _binder.FindNearest(*object, path); }); });
    // The loop runs over the queue itself, so ReadSetting must not add to it.
    for (auto& pending : _settings) ReadSetting(*top, pending);
    // A description wholly in long form is done here: its toggles, bindings and sizes stay as
    // written.
    if (!_hasShortForm) return top;
    JoinToggleGroups(*top);
    for (auto& setting : _binder.BindAll()) Complain("nothing is there for {}", setting);
    LayOutForScreen(*top);
    return top;
  }

 private:
  struct PendingSetting {
    // Not owned: the tree being built holds the component, and nothing in the reader removes one.
    Component* component;
    std::string name;
    Value value;
    bool isShort;  // names are looked for from the component outwards
  };

  template <class... Args>
  void Complain(fmt::format_string<Args...> format, Args&&... args) {
    LogError("{}: {}", _path, fmt::format(format, std::forward<Args>(args)...));
  }

  // Catches FormatError alone; other exceptions end the whole reading.
  void Guarded(std::string_view subject, const std::function<void()>& action) {
    try {
      action();
    } catch (const FormatError& error) {
      Complain("{}: {}", subject, error.what());
    }
  }

  // A copy of the template; a bare object without one.
  Keep<Object> Start(const std::string& path, const std::string& name) {
    // The name is for a bare object. A copy keeps the name of its template until the caller sets
    // another.
    if (path.empty()) return Object::CreateAsleep(name);
    auto& part = _templates[path];
    if (!part) part = LoadTemplate(path);
    // The complaint doesn't stop anything: a bare object takes the place of the missing template,
    // so its settings and children still have somewhere to go.
    if (!part) Complain("no template {}", path);
    auto object = part ? CopyAsleep(part->Original()) : Object::CreateAsleep(name);
    _binder.NoteCopy(*object);
    return object;
  }

  // ── Long form ──

  Keep<Object> Build(const Value& node) {
    auto object = Start(node["template"].AsString(), node["name"].AsString("Object"));
    Apply(node, *object);
    return object;
  }

  // Members are applied in the order they are written. The settings of components are merely
  // queued here, while properties such as position take effect at once.
  void Apply(const Value& node, Object& object) {
    for (auto& [name, value] : node.AsMembers()) {
      if (auto* componentClass = ClassNamed(name))
        AddComponents(object, *componentClass, value, false);
      else if (!ApplyProperty(object, name, value))
        Complain("{} has an unknown {}", object.Name(), name);
    }
  }

  static const ComponentClass* ClassNamed(std::string_view name) {
    // The capital letter tells a class from a property. A capitalised name without a class gives
    // null and is then tried as a property.
    return std::isupper(static_cast<unsigned char>(name[0])) ? ComponentClass::Find(name) : nullptr;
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
      // Noted before any child is added, so that children written here are matched with those of
      // the template and not with each other.
      auto given = object.Children();
      for (auto& node : value.AsList()) AddChild(object, node, given);
    } else if (auto reader = FindLayoutWord(name)) {
      // The address is kept until the tree stands; the object lives on in the tree.
      _lateWords.emplace_back(&object, reader, value);
    } else {
      // These are known but need nothing done here: "template" was used by Build and "repeat" by
      // AddChild. On a child that came with the template, "template" has no effect.
      return name == "template" || name == "comment" || name == "repeat";
    }
    return true;
  }

  // A child named like one that came with the template changes it.
  void AddChild(Object& object, const Value& node, std::vector<Ptr<Object>>& given) {
    // The guard is here, so a faulty line costs this child and its siblings still follow.
    if (IsShort(node)) return Guarded(LineOf(node), [&] { AddShortChild(object, node); });
    auto& into = TemplateSlots::Of(object, &TemplateSlots::into);
    for (int number = 1; number <= node["repeat"].AsInt(); ++number) {
      // Built from the numbered copy, then named by the number: "Star" with a repeat of 3 gives
      // Star1, Star2 and Star3.
      auto child = Build(Numbered(node, number));
      child->SetName(node["name"].AsString() + std::to_string(number));
      into.AddAsleep(std::move(child));
    }
    // A repeat of 0 makes no child, not a single one.
    if (node.Has("repeat")) return;
    auto same = std::ranges::find_if(
        given, [&](auto& child) { return node.Has("name") && child->Name() == node["name"].AsString(); });
    if (same == given.end()) return into.AddAsleep(Build(node));
    Apply(node, **same);
    // Each child of the template can be changed once; a second entry of the same name makes a new
    // child.
    given.erase(same);
  }

  void AddComponents(Object& object, const ComponentClass& componentClass, const Value& settings,
                     bool isShort) {
    if (!componentClass.create) return Complain("{} can't be made", componentClass.name);
    if (&componentClass == &Rectangle::Class() && settings == Value("fill"))
      return object.GetOrAdd<Rectangle>().Stretch();
    auto given = std::vector<Component*>();
    // Components of exactly this class count, not derived ones, and the list is taken before
    // anything is added. With one Image there and settings for two, the first entry changes it and
    // the second adds another.
    for (auto& component : object.Components())
      if (&component->GetClass() == &componentClass) given.push_back(component.Get());
    auto one = [&](const Value& each, size_t index) {
      auto& component = index < given.size() ? *given[index] : object.Add(componentClass);
      // The second argument is true just for new components; AddNamedComponent follows the same
      // rule, so one that came with a template is not held to having all its parts.
      if (isShort) _binder.Add(component, index >= given.size());
      for (auto& [name, value] : each.AsMembers()) _settings.push_back({&component, name, value, isShort});
    };
    if (!settings.IsList()) return one(settings, 0);
    for (size_t i = 0; i < settings.AsList().size(); ++i) one(settings.AsList()[i], i);
  }

  // ── Short form ──

  void AddShortChild(Object& parent, const Value& node) {
    LayoutLine line(LineOf(node));
    if (line.changesPart) {
      // Searched below the parent, so the part may lie deeper. That is why its own parent, not
      // this one, is passed on for the placement.
      auto* part = parent.Find(line.name);
      if (!part)
        throw FormatError(
            fmt::format("{} has no such part; a new object begins with its kind", parent.Name()));
      _binder.NoteNamed(*part);
      return ApplyShort(node, line, *part, part->Parent());
    }
    auto& into = TemplateSlots::Of(parent, &TemplateSlots::into);
    // Here 0 means that the line has no repeat, and one object is made under its own name.
    if (line.repeat == 0) BuildShort(node, &into);
    for (int number = 1; number <= line.repeat; ++number)
      BuildShort(Numbered(node, number), &into)->SetName(line.name + std::to_string(number));
  }

  // Makes one object from a line and what follows it. The top also gets the component class of its
  // own name, if there is one. In a scene whose path ends with the name, an object directly below
  // the top gets NAMEPresenter and NAMEView too: ScLobby gets ScLobbyPresenter before ScLobbyView,
  // since each is put in front of the last. A word "+NAME?" on the line stands in for the added
  // one and so keeps its question mark.
  Keep<Object> BuildShort(const Value& node, Object* parent) {
    _hasShortForm = true;
    LayoutLine line(LineOf(node));
    auto object = Start(line.templatePath, "Part");
    if (!line.name.empty()) object->SetName(line.name);
    if (line.templatePath.empty()) {
      object->Add<Rectangle>();
      object->Add<BoxItem>();
    } else {
      object->GetOrAdd<TemplateSlots>();  // marks where a template begins
    }
    // The parent shares the object from here on; the one returned lets the caller rename it.
    if (parent) parent->AddAsleep(Keep<Object>(object));
    // The top is named after its class; that of a scene after its presenter and view.
    if (!parent || (!parent->Parent() && _path.ends_with(line.name) && !parent->Rectangle()))
      for (auto* ending : {"View", "Presenter", ""})
        if (auto name = line.name + ending;
            !line.name.empty() && (parent || !*ending) && ComponentClass::Find(name))
          if (std::ranges::find(line.words, "+" + name + "?") == line.words.end())
            line.words.insert(line.words.begin(), "+" + name);
    ApplyShort(node, line, *object, parent);
    return object;
  }

  void ApplyShort(const Value& node, const LayoutLine& line, Object& object, const Object* parent) {
    // Components come first, wherever they stand in the line, because the other words may be
    // settings of theirs.
    for (auto& word : line.words)
      if (word.starts_with('+')) AddNamedComponent(object, word.substr(1));
    Placement placement;
    for (auto& word : line.words)
      if (!word.starts_with('+')) Guarded(object.Name(), [&] { ApplyWord(object, word, placement); });
    // Words that place the object are gathered first and take effect together, so their order in
    // the line doesn't matter to this step.
    placement.Apply(object, parent);
    // Stays empty: a named entry makes a new child here, and parts of a template are changed by a
    // line of their own.
    std::vector<Ptr<Object>> none;
    for (size_t i = 1; i < node.AsList().size(); ++i) {
      auto& entry = node.AsList()[i];
      // An object with neither a name nor a template is no child but more members for this one.
      if (IsShort(entry) || entry.Has("name") || entry.Has("template"))
        AddChild(object, entry, none);
      else
        for (auto& [name, value] : entry.AsMembers())
          Guarded(object.Name(), [&] { ApplyMember(object, name, value); });
    }
  }

  // With a question mark, it may go without some of its parts.
  void AddNamedComponent(Object& object, std::string name) {
    // The mark must go before the class is looked up, as it is no part of the name.
    bool needsAll = !name.ends_with('?');
    if (!needsAll) name.pop_back();
    auto* componentClass = ComponentClass::Find(name);
    if (!componentClass || !componentClass->create)
      return Complain("{}: there is no class {}", object.Name(), name);
    auto* given = object.Get(*componentClass);
    // Slots are given to the object without the binder.
    if (componentClass == &TemplateSlots::Class())
      object.GetOrAdd(*componentClass);
    else
      _binder.Add(given ? *given : object.Add(*componentClass), needsAll && !given);
  }

  void ApplyWord(Object& object, const std::string& word, Placement& placement) {
    if (word.starts_with('@')) return ApplyMember(object, "key", word.substr(1));
    // A quoted word is one piece of text, so an equals sign within it doesn't split it.
    auto equals = word.starts_with('\'') ? word.npos : word.find('=');
    auto name = word.substr(0, equals);
    auto value = equals == word.npos ? "" : ReplaceAll(word.substr(equals + 1), "'", "");
    // Words of placement and style win over a setting of the same name. What is left must have a
    // value, or it is a mistake.
    if (placement.Read(name, value) || ApplyStyleWord(object, name, value)) return;
    if (equals == word.npos) throw FormatError(fmt::format("{} is no word of the theme", word));
    if (FindLayoutWord(name)) return ApplyMember(object, name, value);
    // "position=0,10,0" becomes the list [0,10,0], while "scale=2" stays a number and scales all
    // three axes.
    if (name == "scale" || name == "angles" || name == "position")
      return ApplyMember(object, name, ParseJson(value.find(',') == value.npos ? value : "[" + value + "]"));
    auto [component, field] = FindSettingAround(object, name);
    Set(*component, *field, ValueOfWord(value, *component, *field));
  }

  void ApplyMember(Object& object, const std::string& name, const Value& value) {
    // A class comes before a property and a property before a setting, so a field called "name"
    // can't be reached this way; it has to be written inside the member of its class.
    if (auto* componentClass = ClassNamed(name)) return AddComponents(object, *componentClass, value, true);
    if (ApplyProperty(object, name, value)) return;
    auto [component, field] = FindSettingAround(object, name);
    Set(*component, *field, value);
  }

  // What refers to objects waits for the whole tree.
  void Set(Component& component, const Field& field, Value value) {
    // Other kinds are written at once, during the building. A number given both by a word and in
    // the member of a class therefore ends as the latter says, since that one is read from the
    // queue later.
    auto kind = field.type().kind;
    if (kind == Type::Kind::Reference || kind == Type::Kind::List || kind == Type::Kind::Record)
      _settings.push_back({&component, std::string(field.name), std::move(value), true});
    else
      ReadValue(value, field.type(), reinterpret_cast<char*>(&component) + field.offset);
  }

  // ── Settings ──

  void ReadSetting(Object& top, const PendingSetting& pending) {
    auto& component = *pending.component;
    auto className = component.GetClass().name;
    auto* field = FindSetting(component.GetClass(), pending.name);
    // Applies where the class has no field "enabled" of its own; such a field would come first.
    if (!field && pending.name == "enabled") return component.SetEnabled(pending.value.AsBool());
    if (!field) return Complain("{} has no setting {}", className, pending.name);
    // Noted even if the value turns out to be unreadable, and before BindAll runs.
    _binder.NoteGiven(component, *field);
    auto* place = reinterpret_cast<char*>(&component) + field->offset;
    // A star at the end of the text fills a whole list: "Star*" with Star1 to Star3 below the
    // component gives three entries.
    if (auto text = pending.value.AsString(); field->type().kind == Type::Kind::List && text.ends_with('*')) {
      text.pop_back();
      if (!ReferToAll(component.Host(), text, *field, place))
        Complain("{} finds no object {}", className, text);
      return;
    }
    ReferenceScope references([&](const std::string& path) -> Object* {
      // An empty path leaves the reference null without a complaint.
      if (path.empty()) return nullptr;
      // In short form "Body/Buy" is looked for from the component outwards, but "/", "./Buy" and
      // "../Buy" mean the same as in long form.
      bool isNear = pending.isShort && path != "/" && !path.starts_with('.');
      auto* found =
          isNear ? _binder.FindNearest(component.Host(), path) : FindReferred(top, component.Host(), path);
      if (!found) Complain("{} finds no object {}", className, path);
      return pending.isShort && found ? HolderOfTarget(*found, *field) : found;
    });
    Guarded(fmt::format("{}.{}", className, pending.name),
            [&] { ReadValue(pending.value, field->type(), place); });
  }

  // The object, or its text, that has the component to which the setting refers.
  Object* HolderOfTarget(Object& object, const Field& field) {
    // For a list it is the element that refers to something, so its target is checked.
    auto& type = field.type().kind == Type::Kind::List ? field.type().element() : field.type();
    auto* target = type.kind == Type::Kind::Reference && type.target ? type.target() : nullptr;
    // If the object itself lacks the component, its caption slot is tried: a setting for a label
    // may name the button around it. Failing both, the reference becomes null.
    if (!target || object.Get(*target)) return &object;
    auto& caption = TemplateSlots::Of(object, &TemplateSlots::caption);
    if (caption.Get(*target)) return &caption;
    Complain("{} has no {} for {}", object.Name(), target->name, field.name);
    return nullptr;
  }

  // "Star*" is every object below that is called Star, with or without a number.
  bool ReferToAll(Object& object, std::string_view stem, const Field& field, void* place) {
    auto& list = field.type();
    if (list.element().kind != Type::Kind::Reference) return false;
    auto parts = _binder.FindNumbered(object, stem);
    list.resize(place, parts.size());
    // The count is asked again after resizing, so no more places are filled than the list has.
    for (size_t i = 0; i < std::min(parts.size(), list.count(place)); ++i)
      list.element().refer(list.at(place, i), HolderOfTarget(*parts[i], field));
    // Finding nothing still empties the list; false makes the caller complain.
    return !parts.empty();
  }

  // Finds by the rules of the long form. For "../Icon" the first step goes to the parent and
  // "Icon" is then found below it; ".." alone is the parent. Steps that lead above the top end in
  // null.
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

  // A reference, so the path must outlive the reader; ReadTemplate keeps it for the length of the
  // call.
  const std::string& _path;
  // A template used several times in a description is loaded once and stays in memory until the
  // reading is over.
  std::map<std::string, Shared<Template>> _templates;
  std::vector<PendingSetting> _settings;
  std::vector<std::tuple<Object*, LayoutWordReader, Value>> _lateWords;
  Binder _binder;
  bool _hasShortForm = false;
};

AssetRef DecodeTemplate(std::string_view bytes, const std::string& path) {
  return std::make_shared<Template>(ReadTemplate(ParseJson(bytes), path));
}

// The variable exists for its initialiser, which registers the decoder at start-up.
[[maybe_unused]] const bool templateFileRegistered =
    RegisterAssetDecoder(AssetKind::Template, ".template.json", &DecodeTemplate);

}  // namespace

// A new reader for each description, since its queues and binder belong to a single tree.
Keep<Object> ReadTemplate(const Value& description, const std::string& path) {
  return TemplateReader(path).Read(description);
}

}  // namespace engine
