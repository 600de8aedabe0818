/*
 * Fills the reference fields of components with the objects that their names or classes point to.
 * Add queues components, and BindAll goes through them from the innermost host outwards, gathers
 * the objects around each with Collect and hands unset fields to BindOne or BindList. The notes of
 * NoteCopy let Collect mark parts that belong to another template, so they must be there before.
 * What BindOne gives away is noted in _claims, which makes outer components prefer other objects.
 * FindNearest and FindNumbered search with the same marks.
 */
#include "engine/templates/binding.h"

#include "engine/core/text.h"
#include "engine/draw/theme.h"
#include "engine/templates/field_names.h"
#include "engine/templates/layout_line.h"
#include "engine/ui/button.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

std::string WithoutEnding(std::string text, std::initializer_list<std::string_view> endings) {
  // The first ending that fits is the only one taken off, so a longer one must stand before its
  // own tail: "recttransform" before "transform".
  for (auto ending : endings)
    if (text.ends_with(ending)) return text.substr(0, text.size() - ending.size());
  return text;
}

// "_contentRectTransform", "ContentView" → "content".
std::string GistOf(std::string_view name) {
  return WithoutEnding(SubjectOf(name), {"recttransform", "transform", "rect"});
}

// What one of a list may be called: "_starViews" → "starViews", "starView".
std::vector<std::string> SingularsOf(std::string_view field) {
  auto name = WithoutEnding(ObjectNameOf(field), {"List", "Array"});
  std::vector names{ObjectNameOf(field), name, WithoutEnding(name, {"s"}), WithoutEnding(name, {"es"})};
  if (name.ends_with("ies")) names.push_back(WithoutEnding(name, {"ies"}) + "y");
  return names;
}

// "Star3" → "Star".
std::string StemOf(const Object& object) {
  return object.Name().substr(0, object.Name().find_last_not_of("0123456789") + 1);
}

int DepthOf(const Object& object) { return object.Parent() ? 1 + DepthOf(*object.Parent()) : 0; }

const Type* ReferenceIn(const Type& type) {
  auto& single = type.kind == Type::Kind::List ? type.element() : type;
  return single.kind == Type::Kind::Reference ? &single : nullptr;
}

const ComponentClass* TargetOf(const Type* reference) {
  return reference && reference->target ? reference->target() : nullptr;
}

bool IsOptional(const ComponentClass& componentClass, const Field& field) {
  return std::ranges::any_of(Theme::Current().Optional, [&](auto& name) {
    // An entry that names a component class frees the fields of that class; any other is taken as
    // a field name and counts in every class.
    auto* lenient = ComponentClass::Find(name);
    if (!lenient) return name == field.name;
    return componentClass.Is(*lenient) &&
           std::ranges::find(lenient->fields, field.name, &Field::name) != lenient->fields.end();
  });
}

}  // namespace

// One field on its way to being bound. For a list, reference is the type of an element, while
// field.type() is still the list's own.
struct Binder::Setting {
  Component& component;
  const Field& field;
  const Type& reference;
  std::string gist = GistOf(field.name);

  void* Place() const { return reinterpret_cast<char*>(&component) + field.offset; }
  bool IsList() const { return field.type().kind == Type::Kind::List; }
  bool IsSet() const {
    if (!IsList()) return reference.referredLiving(Place());
    return field.type().count(Place()) > 0 && reference.referredLiving(field.type().at(Place(), 0));
  }
  // Whether the object has what the setting refers to.
  bool Takes(Object& object) const {
    if (auto* target = TargetOf(&reference)) return object.Get(*target);
    // Any object, or one with an interface: only the reference itself can tell.
    auto& type = field.type();
    auto count = IsList() ? type.count(Place()) : 0;
    if (IsList() && count == 0) type.resize(Place(), 1);
    auto* trial = IsList() ? type.at(Place(), 0) : Place();
    // The trial uses the field's real place and leaves null there, so Takes is only for settings
    // that aren't set; BindAll skips the others first.
    reference.refer(trial, &object);
    bool takes = reference.referredLiving(trial);
    reference.refer(trial, nullptr);
    if (IsList()) type.resize(Place(), count);
    return takes;
  }
  // Whether its class alone tells what is meant: it is no common one, and no other setting refers to it.
  bool IsToldByClass() const {
    auto* target = TargetOf(&reference);
    if (!target || !target->base || target == &Rectangle::Class() || target->Is(Graphic::Class()))
      return false;
    if (target == &Button::Class() && !IsList()) return false;
    return std::ranges::count_if(component.GetClass().fields, [&](auto& other) {
             return TargetOf(ReferenceIn(other.type())) == target;
           }) == 1;
  }
};

void Binder::NoteCopy(const Object& top) {
  for (auto* part : top.GetAllInChildren<Rectangle>(true)) {
    // The top gets no note here: to those outside, only its parts are foreign, not the copy
    // itself.
    if (&part->Host() == &top) continue;
    // Templates within the template keep their parts to themselves.
    auto* owner = part->Host().Parent();
    while (owner != &top && !owner->Get<TemplateSlots>()) owner = owner->Parent();
    _copiedWith[&part->Host()] = owner;
  }
}

void Binder::Add(Component& component, bool needsAll) {
  auto known = std::ranges::find(_waiting, &component, &Waiting::component);
  if (known == _waiting.end()) _waiting.push_back({&component, needsAll});
}

std::vector<std::string> Binder::BindAll() {
  // The innermost first: what a row takes is not meant by the screen around it.
  std::ranges::stable_sort(_waiting, std::greater(),
                           [](auto& each) { return DepthOf(each.component->Host()); });
  std::vector<std::string> missing;
  for (auto& [component, needsAll] : _waiting) {
    Candidates candidates;
    for (auto& field : component->GetClass().fields) {
      auto* reference = ReferenceIn(field.type());
      if (!reference || _given.contains({component, field.name})) continue;
      Setting setting{*component, field, *reference};
      if (setting.IsSet()) continue;
      auto& host = component->Host();
      // The screen of a scene also finds the scene's other objects.
      bool isInScene = host.Parent() && !host.Parent()->Parent() && !host.Parent()->Rectangle();
      // Gathered for the first field that needs it and shared by the component's others; the start
      // itself is always in it, so empty means not gathered yet.
      if (candidates.empty()) Collect(isInScene ? *host.Parent() : host, host, 0, false, candidates);
      bool isBound = setting.IsList() ? BindList(setting, candidates) : BindOne(setting, candidates);
      if (!isBound && needsAll && !IsOptional(component->GetClass(), field))
        missing.push_back(fmt::format("{}.{}", component->GetClass().name, field.name));
    }
  }
  return missing;
}

void Binder::Collect(Object& object, const Object& host, int depth, bool isHidden, Candidates& found) const {
  auto copied = _copiedWith.find(&object);
  // Hiding passes down to all children, but the host's own state doesn't count: a hidden widget
  // still has shown parts.
  if (&object != &host && !object.ActiveSelf()) isHidden = true;
  // Foreign is what was copied with an owner that the host isn't within, so a screen can tell the
  // parts of a row that was copied into it from its own.
  found.push_back({&object, depth, copied != _copiedWith.end() && !host.IsWithin(*copied->second), isHidden});
  for (int i = 0; i < object.ChildCount(); ++i) Collect(object.Child(i), host, depth + 1, isHidden, found);
}

Object* Binder::FindNearest(Object& from, std::string_view path) const {
  // Climbs until something fits, so the closest surroundings win. At each step the least deep
  // object of that name comes first, then what Find gives for the path, then the ancestor itself.
  for (auto* at = &from; at; at = at->Parent()) {
    Candidates candidates;
    Collect(*at, from, 0, false, candidates);
    std::erase_if(candidates, [&](auto& each) {
      return each.isForeign || each.object == at || each.object->Name() != path;
    });
    if (!candidates.empty()) return std::ranges::min(candidates, {}, &Candidate::depth).object;
    if (auto* found = at->Find(path)) return found;
    if (at->Name() == path) return at;
  }
  return nullptr;
}

std::vector<Object*> Binder::FindNumbered(Object& from, std::string_view stem) const {
  Candidates candidates;
  Collect(from, from, 0, false, candidates);
  std::erase_if(candidates, [&](auto& each) { return StemOf(*each.object) != stem; });
  bool hasOwn = !std::ranges::all_of(candidates, &Candidate::isForeign);
  std::vector<Object*> found;
  for (auto& candidate : candidates)
    if (!hasOwn || !candidate.isForeign) found.push_back(candidate.object);
  return found;
}

int Binder::ClaimOn(const Object& object, const Setting& setting) const {
  // 2 where another host holds the object for the same gist, 1 for another gist, 0 for none.
  // Claims by the setting's own host don't count, so two of its fields may share an object.
  int claim = 0;
  auto& host = setting.component.Host();
  for (auto [at, end] = _claims.equal_range(&object); at != end; ++at)
    if (auto& [by, gist] = at->second; by != &host && by != &object)
      claim = std::max(claim, gist == setting.gist ? 2 : 1);
  return claim;
}

Object* Binder::FindByName(const Setting& setting, const Candidates& candidates) const {
  Object* best = nullptr;
  std::tuple<int, bool, int> bestRank;
  auto exactName = ObjectNameOf(setting.field.name);
  for (auto& candidate : candidates) {
    if (candidate.isForeign) continue;
    auto* object = candidate.object;
    bool isExact = SameInAnyCase(object->Name(), exactName);
    if (!isExact && (setting.gist.empty() || GistOf(object->Name()) != setting.gist)) continue;
    // _yesText is the text on the button "Yes".
    if (!setting.Takes(*object)) object = &TemplateSlots::Of(*object, &TemplateSlots::caption);
    // The lower rank wins: unclaimed first, then an exact name, then the least depth, so (0,
    // exact, 3) beats (0, gist only, 1), and that beats (1, exact, 0). On a tie the first found
    // stays, and a claim of 2 rules the object out.
    std::tuple rank{ClaimOn(*object, setting), !isExact, candidate.depth};
    if (!setting.Takes(*object) || std::get<0>(rank) == 2 || (best && rank >= bestRank)) continue;
    best = object;
    bestRank = rank;
  }
  return best;
}

std::vector<Object*> Binder::FindByClass(const Setting& setting, const Candidates& candidates) {
  std::vector<Object*> found;
  for (auto& candidate : candidates)
    if (!candidate.isForeign && setting.Takes(*candidate.object)) found.push_back(candidate.object);
  return found;
}

bool Binder::BindOne(const Setting& setting, const Candidates& candidates) {
  auto& host = setting.component.Host();
  auto* found = FindByName(setting, candidates);
  // With no match by name, the host itself is taken if the name tells no part or the class alone
  // tells what is meant.
  if (!found && (setting.gist.empty() || setting.IsToldByClass()) && setting.Takes(host)) found = &host;
  // Several of the class would leave it open which is meant, so only a lone one is taken.
  if (!found && setting.IsToldByClass())
    if (auto all = FindByClass(setting, candidates); all.size() == 1) found = all[0];
  if (!found) return false;
  setting.reference.refer(setting.Place(), found);
  // For the outer hosts that come later: with the same gist they pass this object over, with
  // another they take it only after unclaimed ones.
  _claims.emplace(found, std::pair(&host, setting.gist));
  return true;
}

// Tries the names, then the class, then, for optional settings, the names among foreign parts. The
// first try that finds anything fills the whole list, in the order of the tree.
bool Binder::BindList(const Setting& setting, const Candidates& candidates) {
  std::set<std::string> names, gists;
  for (auto& name : SingularsOf(setting.field.name)) {
    names.insert(ToLower(name));
    if (auto gist = GistOf(name); !gist.empty()) gists.insert(gist);
  }
  auto findAll = [&](auto isMeant) {
    std::vector<Object*> found;
    for (auto& candidate : candidates) {
      if (candidate.object != &setting.component.Host() && isMeant(candidate, StemOf(*candidate.object)) &&
          setting.Takes(*candidate.object))
        found.push_back(candidate.object);
    }
    return found;
  };
  auto isNamed = [&](const Candidate& candidate, const std::string& stem) {
    // "Stars" holds the stars and is none itself, but "Stars1" has a number and may be one.
    bool isContainer = stem == candidate.object->Name() && (stem.ends_with('s') || stem.ends_with("List"));
    return !isContainer && (names.contains(ToLower(stem)) || gists.contains(GistOf(stem)));
  };
  auto found = findAll([&](auto& each, auto stem) { return !each.isForeign && isNamed(each, stem); });
  bool isOptional = IsOptional(setting.component.GetClass(), setting.field);
  // A widget takes its parts from the shown children, such as the red dot of each tab.
  if (found.empty() && setting.IsToldByClass())
    found = findAll([&](auto& each, auto) { return !each.isForeign && !(isOptional && each.isHidden); });
  if (found.empty() && isOptional)
    found = findAll([&](auto& each, auto stem) {
      return each.isForeign && each.object->Parent()->ActiveSelf() && isNamed(each, stem);
    });
  if (found.empty()) return false;
  auto& list = setting.field.type();
  list.resize(setting.Place(), found.size());
  // The count is read back, as the list may have fewer places than were found.
  for (size_t i = 0; i < std::min(found.size(), list.count(setting.Place())); ++i)
    setting.reference.refer(list.at(setting.Place(), i), found[i]);
  return true;
}

}  // namespace engine
