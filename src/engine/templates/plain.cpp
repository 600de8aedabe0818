#include "engine/templates/plain.h"

#include "engine/anim/animator.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/draw/theme.h"
#include "engine/reflect/json.h"
#include "engine/templates/field_names.h"
#include "engine/templates/scene_file.h"
#include "engine/templates/template_file.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/carousel_scroller.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"

namespace engine {
namespace {

constexpr float pageWidth = 1032, windowWidth = 908, partWidth = 960;

// A reference that a component declares, wherever in its settings.
struct Reference {
  std::string name;
  const Type* type;
  void* place;
  bool isListed = false;  // one of several

  const ComponentClass* Target() const { return type->target ? type->target() : nullptr; }
  bool Is(const ComponentClass& other) const { return Target() && Target()->Is(other); }
  bool Says(std::string_view word) const { return ToLower(name).find(word) != std::string::npos; }
};

bool HoldsReferences(const Type& type, int depth = 0) {
  switch (type.kind) {
    case Type::Kind::Reference:
      return true;
    case Type::Kind::List:
      return HoldsReferences(type.element(), depth);
    case Type::Kind::Record:
      return depth < 4 &&
             std::ranges::any_of(
                 type.fields(), [&](auto& field) { return HoldsReferences(field.type(), depth + 1); });
    default:
      return false;
  }
}

void Collect(const std::string& name, const Type& type, void* place, std::vector<Reference>& found,
             bool isListed = false) {
  if (!HoldsReferences(type)) return;
  if (type.kind == Type::Kind::Reference) {
    found.push_back({name, &type, place, isListed});
  } else if (type.kind == Type::Kind::Record) {
    if (type.name == "EventCall") return;
    for (auto& field : type.fields())
      Collect(name.empty() ? std::string(field.name) : name + ObjectNameOf(field.name), field.type(),
              static_cast<char*>(place) + field.offset, found, isListed);
  } else {
    if (SubjectOf(name) == "headeritems") return;  // of a scrolling list; few have any
    // A list that says no length gets enough for what code mostly counts through.
    auto& element = type.element();
    auto* target = element.kind == Type::Kind::Reference && element.target ? element.target() : nullptr;
    bool isSmall = element.kind == Type::Kind::Reference && (!target || target->fields.size() < 6);
    if (type.count(place) == 0) type.resize(place, isSmall ? 6 : 3);
    for (size_t i = 0; i < type.count(place); ++i)
      Collect(name + std::to_string(i + 1), element, type.at(place, i), found, true);
  }
}

// Controls come first, as some labels belong to them.
std::vector<Reference> ReferencesOf(Component& component) {
  std::vector<Reference> found, ordered;
  for (auto& field : component.GetClass().fields)
    Collect(std::string(field.name), field.type(), reinterpret_cast<char*>(&component) + field.offset, found);
  for (bool controls : {true, false})
    std::ranges::copy_if(found, std::back_inserter(ordered),
                         [&](auto& reference) { return reference.Is(Control::Class()) == controls; });
  return ordered;
}

int CountReferences(const ComponentClass& componentClass) {
  return static_cast<int>(std::ranges::count_if(componentClass.fields, [](auto& field) {
    return field.name != "onClick" && HoldsReferences(field.type());
  }));
}

const ComponentClass* FindClass(std::initializer_list<std::string_view> names) {
  for (auto name : names)
    if (auto* found = ComponentClass::Find(name)) return found;
  return nullptr;
}

// Parts of the interface have looks and a layout, others are only put below each other.
bool IsInterface(const ComponentClass& componentClass) {
  auto shown = [&](const ComponentClass* target) {
    return target && (target->Is(Rectangle::Class()) || target->Is(Graphic::Class()) ||
                      target->Is(Control::Class()) || target->Is(ScrollView::Class()) ||
                      target->Is(LayoutGroup::Class()) || target->Is(CanvasGroup::Class()));
  };
  auto refers = [&](auto& self, const Type& type, int depth) -> bool {
    if (type.kind == Type::Kind::Reference) return type.target && shown(type.target());
    if (type.kind == Type::Kind::List) return self(self, type.element(), depth);
    return type.kind == Type::Kind::Record && depth < 4 &&
           std::ranges::any_of(
               type.fields(), [&](auto& field) { return self(self, field.type(), depth + 1); });
  };
  return shown(&componentClass) || std::ranges::any_of(componentClass.fields, [&](auto& field) {
           return refers(refers, field.type(), 0);
         });
}

// Lets a fitting group take its size once and keep it.
void Freeze(Object& object) {
  LayoutGroup::RebuildNow(object);
  if (auto* group = object.Get<LayoutGroup>()) group->fitHeight = false;
}

// Makes an object with a component and all that it refers to. The looks of each kind of part are templates of
// their own, in the folder Plain, named after the component's class.
class PlainMaker {
 public:
  Keep<Object> MakeScene(const std::string& name, const ComponentClass& presenter) {
    auto page = Frame("Plain/Page", name);
    auto* content = page->Find("Content");
    Complete(*page, presenter, {content ? content : page.Get(), nullptr, pageWidth});
    if (content) FillPage(*page, *content);
    return page;
  }

  Keep<Object> MakeTemplate(const std::string& name, const ComponentClass& componentClass, bool isInterface) {
    _isInterface = isInterface;
    if (!isInterface) {
      auto top = Object::CreateAsleep(name);
      Complete(*top, componentClass, {top.Get(), nullptr, 0});
      return top;
    }
    auto coversScreen = std::ranges::any_of(componentClass.fields,
                                            [](auto& field) { return SubjectOf(field.name) == "outside"; });
    if (coversScreen) {
      auto window = Frame("Plain/Window", name);
      auto* content = window->Find("Content");
      Complete(*window, componentClass,
               {content ? content : window.Get(), window->Find("Buttons"), windowWidth});
      return window;
    }
    auto part = MakePart(name, &componentClass, partWidth);
    Freeze(*part);
    return part;
  }

 private:
  // Where a component's parts go.
  struct Place {
    Object* content;
    Object* buttons;  // those at the end; null: with the others
    float width;
  };

  // Lists take the room that is left.
  void FillPage(Object& page, Object& content) {
    LayoutGroup::RebuildNow(page);
    float room = content.Parent()->Rectangle()->Height() - content.Rectangle()->Height();
    for (auto* list : _lists) {
      auto& rectangle = *list->Rectangle();
      rectangle.SetHeight(rectangle.Height() + std::max(0.0f, room) / static_cast<float>(_lists.size()));
    }
  }

  // A copy of a frame's template; a bare object where the application has none.
  Keep<Object> Frame(const std::string& path, const std::string& name) {
    auto& frame = _frames[path];
    if (!frame) frame = LoadAsset<Template>(path);
    auto copy = frame ? CopyAsleep(frame->Original()) : Object::CreateAsleep(name);
    copy->SetName(name);
    if (_isInterface) copy->GetOrAdd<Rectangle>();
    return copy;
  }

  // One with the class's own looks, or those of the nearest class it derives from. Null for none.
  Keep<Object> Widget(const ComponentClass& componentClass, const std::string& name) {
    auto& widget = _widgets[&componentClass];
    for (auto* base = &componentClass; base && !widget; base = base->base) {
      auto file = LoadAsset<TextAsset>("Plain/" + std::string(base->name) + ".template");
      if (!file) continue;
      auto looks = ParseJson(file->Bytes);
      Value description = looks.IsList() ? looks : Value();
      for (auto& [member, value] : looks.AsMembers())
        description.Append(member == base->name ? std::string(componentClass.name) : member, value);
      widget = std::make_shared<Template>(ReadTemplate(description, "Plain/" + std::string(base->name)));
      // A short layout serves only its own class.
      if (!widget->Original().Get(componentClass)) widget = nullptr;
    }
    if (!widget) return {};
    auto copy = CopyAsleep(widget->Original());
    copy->SetName(name);
    return copy;
  }

  // ── Parts ──

  Keep<Object> MakePart(const std::string& field, const ComponentClass* target, float width) {
    auto name = ObjectNameOf(field);
    if (target) target = &MadeFor(*target);
    ++_count;
    if (!_isInterface) {
      auto part = Object::CreateAsleep(name);
      if (target) Complete(*part, *target, {part.Get(), nullptr, 0});
      return part;
    }
    if (!target || target == &Rectangle::Class()) return MakeMark(field, name, width);
    if (auto widget = Widget(*target, name)) {
      Describe(*widget, field, width);
      return widget;
    }
    int references = CountReferences(*target);
    if (references == 0) {
      auto part = Object::CreateAsleep(name);
      part->Add<Rectangle>().sizeDelta = target->Is(Graphic::Class()) ? glm::vec2(120) : glm::vec2(0);
      AddTo(*part, *target);
      return part;
    }
    float gap = Theme::Current().Spacing;
    bool scrolls = std::ranges::any_of(target->fields, [](auto& field) {
      return field.type().target && field.type().target() && field.type().target()->Is(ScrollView::Class());
    });
    float own = scrolls || references > 5 || width < 400 ? width
                : references > 2                         ? (width - gap) / 2
                                                         : (width - 2 * gap) / 3;
    auto part = Frame(IsCard(*target) ? "Plain/Card" : "Plain/Group", name);
    part->Rectangle()->SetWidth(own);
    auto* layout = part->Get<LayoutGroup>();
    Complete(*part, *target,
             {part.Get(), nullptr, own - (layout ? static_cast<float>(layout->padding.Horizontal()) : 0)});
    return part;
  }

  // An object that code shows and hides, or that holds what comes later.
  Keep<Object> MakeMark(const std::string& field, const std::string& name, float width) {
    static constexpr std::string_view holders[] = {"root",   "container", "contents", "parent", "holder",
                                                   "layout", "area",      "group",    "place",  "pivot"};
    auto lower = ToLower(field);
    if (std::ranges::any_of(holders, [&](auto word) { return lower.find(word) != lower.npos; })) {
      auto holder = Object::CreateAsleep(name);
      holder->Add<Rectangle>().sizeDelta = {width, 0};
      auto& layout = holder->Add<FlowLayoutGroup>();
      layout.fitHeight = true;
      layout.align = {0.5f, 1};
      layout.spacing = glm::vec2(Theme::Current().Spacing);
      return holder;
    }
    auto mark = Frame("Plain/Mark", name);
    Describe(*mark, field, width);
    return mark;
  }

  // "_icon" says less than the class it belongs to.
  std::string PictureNameOf(const std::string& field) const {
    auto subject = SubjectOf(field);
    if (!_open.empty() && (subject.empty() || subject == "icon"))
      return std::string(_open.back()->GetClass().name);
    return field.substr(0, field.find_last_not_of("0123456789") + 1);
  }

  // Texts and pictures that tell what a part is for.
  void Describe(Object& part, const std::string& field, float width) {
    if (auto* label = part.GetInChildren<Label>()) label->text = ReadableNameOf(field);
    if (auto* image = part.Get<Image>(); image && !image->sprite && part.ChildCount() == 0)
      image->sprite = Sprite::StandIn(PictureNameOf(field));
    auto& rectangle = *part.Rectangle();
    auto lower = ToLower(field);
    if (part.Get<Label>()) {
      bool isLong =
          std::ranges::any_of(std::initializer_list<std::string_view>{"desc", "message", "msg", "content"},
                              [&](auto word) { return lower.find(word) != lower.npos; });
      rectangle.SetWidth(isLong || width < 600 ? width : (width - Theme::Current().Spacing) / 2);
    }
    if (rectangle.Width() > width || part.Get<ScrollView>()) rectangle.SetWidth(width);
  }

  static bool IsCard(const ComponentClass& componentClass) {
    return std::ranges::any_of(componentClass.fields,
                               [](auto& field) { return IsOwnButton(field.name, field.type()); });
  }
  static bool IsOwnButton(std::string_view name, const Type& type) {
    return SubjectOf(name).empty() && type.target && type.target() && type.target()->Is(Button::Class());
  }

  // ── Components ──

  static Component& AddTo(Object& object, const ComponentClass& wanted) {
    return object.GetOrAdd(MadeFor(wanted));
  }

  // The class itself, or one that stands in for an abstract one.
  static const ComponentClass& MadeFor(const ComponentClass& wanted) {
    if (wanted.create) return wanted;
    if (wanted.Is(LayoutGroup::Class())) return VerticalLayoutGroup::Class();
    for (auto* candidate : ComponentClass::All())
      if (candidate->create && candidate->Is(wanted)) return *candidate;
    return wanted;
  }

  // Adds the component, the parts it refers to and the children it finds by name.
  void Complete(Object& object, const ComponentClass& componentClass, Place place) {
    auto& component = AddTo(object, componentClass);
    _open.push_back(&component);
    auto references = ReferencesOf(component);
    auto* list = FindList(references, place);
    std::map<std::string, Object*> controls;
    std::vector<Object*> made;
    for (auto& reference : references) {
      // How rows appear is up to a file.
      if (reference.Says("tweenobject") || reference.Says("animationtemplate")) continue;
      auto* part = FindGiven(reference, object, list, controls);
      if (!part) {
        part = Put(reference, component, object, list, place);
        if (part && reference.Is(Control::Class())) {
          controls.emplace(SubjectOf(reference.name), part);
          made.push_back(part);
        }
      }
      reference.type->refer(reference.place, part);
    }
    if (!place.buttons)
      for (auto* control : made)
        if (control->Parent() == place.content) control->SetAsLastSibling();
    for (auto& child : componentClass.children) AddNamed(object, child, place);
    _open.pop_back();
  }

  // The scroll view that a component's list is in.
  Object* FindList(const std::vector<Reference>& references, Place place) {
    for (auto& reference : references) {
      if (!reference.Is(ScrollView::Class()) || !_isInterface) continue;
      auto view = MakePart(reference.name, reference.Target(), place.width);
      auto* list = view.Get();
      _lists.push_back(list);
      place.content->AddAsleep(std::move(view));
      return list;
    }
    return nullptr;
  }

  // What is there already for a reference; null for none.
  Object* FindGiven(const Reference& reference, Object& own, Object* list,
                    const std::map<std::string, Object*>& controls) {
    auto* target = reference.Target();
    if (!_isInterface) return target && own.Get(*target) ? &own : nullptr;
    if (list) {
      if (reference.Is(ScrollView::Class())) return list;
      bool isPlace = !target || target == &Rectangle::Class() || target->Is(LayoutGroup::Class());
      if (isPlace && reference.Says("viewport")) return list->Find("Viewport");
      if (isPlace && reference.Says("content") && !reference.Says("empty")) return ContentOf(*list, target);
    }
    if (!target) return nullptr;
    // What moves, fades or covers a component is on its own object.
    static constexpr std::string_view itself[] = {"recttransform", "rect", "rectangle", "transform"};
    bool isOwnPlace = std::ranges::find(itself, SubjectOf(reference.name)) != std::end(itself);
    if (target == &Rectangle::Class() && isOwnPlace) return &own;
    if (target->Is(Canvas::Class())) {
      AddTo(own.Root(), *target);
      return &own.Root();
    }
    if (target->Is(Animator::Class()) || target->Is(CanvasGroup::Class()) ||
        target->Is(CarouselScroller::Class())) {
      if (own.Get(*target)) return nullptr;
      AddTo(own, *target);
      return &own;
    }
    if (IsOwnButton(reference.name, *reference.type) && _open.size() > 1) {
      AddTo(own, *target);
      return &own;
    }
    if (target->Is(Label::Class()))
      if (auto control = controls.find(SubjectOf(reference.name)); control != controls.end())
        if (auto* label = control->second->GetInChildren<Label>()) {
          label->Host().SetName(ObjectNameOf(reference.name));
          return &label->Host();
        }
    if (target->Is(Label::Class()) && SubjectOf(reference.name) == "title" && _open.size() == 1)
      if (auto* title = own.Find("Title")) {
        title->Get<Label>()->text = ReadableNameOf(own.Name());
        title->SetName(ObjectNameOf(reference.name));
        return title;
      }
    // A view that knows what it is part of.
    for (auto* outer : _open)
      if (target->base && outer->GetClass().Is(*target) && target->name != "Component") return &outer->Host();
    return nullptr;
  }

  static Object* ContentOf(Object& list, const ComponentClass* target) {
    auto* content = list.Find("Content");
    if (content && target && target->Is(LayoutGroup::Class())) {
      auto& layout = static_cast<LayoutGroup&>(AddTo(*content, *target));
      layout.fitHeight = true;
    }
    return content;
  }

  // Makes the part and puts it where it belongs.
  Object* Put(const Reference& reference, Component& component, Object& own, Object* list, Place place) {
    if (_open.size() > 6 || _count > 1500) return nullptr;
    auto* target = reference.Target();
    auto subject = SubjectOf(reference.name);
    if (_isInterface && target && target->Is(Button::Class()) && _open.size() == 1) {
      if (subject == "outside") return PutOutside(own, *target, reference.name);
      if (subject == "close" && place.buttons) {
        auto* body = place.buttons->Parent();
        auto button = Frame("Plain/CloseButton", ObjectNameOf(reference.name));
        AddTo(*button, *target);
        return Add(*body, std::move(button));
      }
    }
    bool isRow = reference.Says("item") || reference.Says("cell") || reference.Says("template");
    if (list && isRow && !reference.Is(Control::Class()))
      return PutRow(reference, component, *list, place.width);
    auto part = MakePart(reference.name, target, place.width);
    bool isButton = target && target->Is(Button::Class()) && place.buttons;
    auto& parent = isButton ? *place.buttons : *place.content;
    if (reference.Is(Image::Class()) && (subject.ends_with("bg") || subject.ends_with("background")))
      MakeBackground(*part);
    return Add(parent, std::move(part));
  }

  static Object* Add(Object& parent, Keep<Object> part) {
    auto* added = part.Get();
    parent.AddAsleep(std::move(part));
    return added;
  }

  // Everything around a window, which closes it.
  Object* PutOutside(Object& own, const ComponentClass& target, const std::string& field) {
    auto* shade = own.Find("Shade");
    if (!shade) return Add(own, MakePart(field, &target, windowWidth));
    shade->SetName(ObjectNameOf(field));
    AddTo(*shade, target);
    return shade;
  }

  static void MakeBackground(Object& part) {
    part.Rectangle()->Stretch();
    part.Add<LayoutElement>().ignored = true;
    part.Get<Image>()->sprite = LoadAsset<Sprite>("Round");
    Color::Parse("group", part.Get<Image>()->color);
  }

  // What a list makes its rows of, as large as they will be.
  Object* PutRow(const Reference& reference, Component& component, Object& list, float width) {
    auto* target = reference.Target();
    auto name = ObjectNameOf(reference.name);
    if (!target || target == &Rectangle::Class())
      for (auto& child : component.GetClass().children)
        if (child.path == name && child.target) target = child.target();
    auto* content = list.Find("Content");
    auto* viewport = list.Find("Viewport");
    if (!content || !viewport) return Add(list, MakePart(reference.name, target, width));
    float room = viewport->Rectangle()->Width();
    if (room <= 0) room = width;
    for (auto& field : component.GetClass().fields)
      if (field.name == "_spacing" && field.type().kind == Type::Kind::List)
        ReadValue(Value(Value::List(2, Theme::Current().Spacing / 2)), field.type(),
                  reinterpret_cast<char*>(&component) + field.offset);
    auto row = MakePart(reference.name, target, room);
    auto& rectangle = *row->Rectangle();
    Freeze(*row);
    rectangle.anchorMin = rectangle.anchorMax = {0, 1};
    rectangle.anchoredPosition = rectangle.sizeDelta * glm::vec2(0.5f, -0.5f);
    content->Rectangle()->anchorMin = content->Rectangle()->anchorMax = {0.5f, 1};
    content->Rectangle()->sizeDelta = {room, rectangle.sizeDelta.y};
    return Add(*content, std::move(row));
  }

  // A child that code finds by its name or path.
  void AddNamed(Object& object, const NamedChild& child, Place place) {
    auto* at = object.Find(child.path);
    if (!at) {
      at = &object;
      for (auto& name : Split(child.path, '/')) {
        auto* next = at->Find(name);
        auto& parent = at == &object ? *place.content : *at;
        bool isLast = child.path.ends_with(name);
        auto* target = isLast && child.target ? child.target() : nullptr;
        at = next ? next : Add(parent, MakePart(isLast ? name : name + "Root", target, place.width));
        at->SetName(name);
      }
    }
    if (child.target && !at->Get(*child.target())) Complete(*at, *child.target(), {at, nullptr, place.width});
  }

  bool _isInterface = true;
  int _count = 0;
  std::vector<Component*> _open;  // being made, the outermost first
  std::vector<Object*> _lists;
  std::map<std::string, Shared<Template>> _frames;
  std::map<const ComponentClass*, Shared<Template>> _widgets;
};

std::map<std::string, PlainFolderMaker>& FolderMakers() {
  static std::map<std::string, PlainFolderMaker> makers;
  return makers;
}

Shared<Template> MakeOfFolder(const std::string& path) {
  PlainFolderMaker maker = nullptr;
  size_t longest = 0;
  for (auto& [folder, itsMaker] : FolderMakers())
    if (path.starts_with(folder) && folder.size() > longest) {
      longest = folder.size();
      maker = itsMaker;
    }
  auto made = maker ? maker(path) : Keep<Object>();
  if (!made) return nullptr;
  LogTrace("stands in: {}", path);
  return std::make_shared<Template>(std::move(made));
}

class PlainTemplateSource final : public AssetSource {
 public:
  AssetRef Load(const std::string& path, AssetKind kind) override {
    if (kind != AssetKind::Template && kind != AssetKind::Scene && kind != AssetKind::Atlas) return nullptr;
    auto& known = _made[{kind, path}];
    if (auto made = known.lock()) return made;
    auto made = Make(path, kind);
    if (made) made->SetPath(path);
    known = made;
    return made;
  }

 private:
  static AssetRef Make(const std::string& path, AssetKind kind) {
    auto name = path.substr(path.rfind('/') + 1);
    if (kind == AssetKind::Atlas) {
      auto atlas = std::make_shared<Atlas>();
      atlas->StandsIn = true;
      return atlas;
    }
    if (kind == AssetKind::Scene) {
      auto* presenter = FindClass({name + "Presenter", name});
      if (!presenter) return nullptr;
      auto objects = Object::CreateAsleep(name);
      objects->AddAsleep(PlainMaker().MakeScene(name, *presenter));
      LayoutGroup::RebuildNow(*objects);
      return std::make_shared<SceneFile>(std::move(objects));
    }
    auto* componentClass = ComponentClass::Find(name);
    if (!componentClass || !componentClass->create) return MakeOfFolder(path);
    bool isInterface = path.find("UI") != path.npos || IsInterface(*componentClass);
    return std::make_shared<Template>(PlainMaker().MakeTemplate(name, *componentClass, isInterface));
  }

  std::map<std::pair<AssetKind, std::string>, std::weak_ptr<Asset>> _made;
};

}  // namespace

bool RegisterPlainFolder(std::string folder, PlainFolderMaker maker) {
  FolderMakers()[std::move(folder)] = maker;
  return true;
}

AssetSource& PlainTemplates() {
  static PlainTemplateSource source;
  return source;
}

Shared<Template> Template::StandIn(const std::string& path) { return PlainTemplates().Load<Template>(path); }

Shared<Template> LoadTemplate(const std::string& path) {
  if (auto found = LoadAsset<Template>(path)) return found;
  return Template::StandIn(path);
}

}  // namespace engine
