#pragma once

#include <map>
#include <set>

#include "engine/object/object.h"

namespace engine {

// Points the settings of a short layout's components at the objects that are meant: by name (_okButton finds
// "OkButton" or "Ok", _stars finds "Star1", "Star2" …), failing that by class.
class Binder {
 public:
  // What came with a template is found only by the components on that template's top. Lists that may stay
  // empty take it where there is nothing else.
  void NoteCopy(const Object& top);
  // A part of a template that the layout names is found like the layout's own objects.
  void NoteNamed(const Object& part) { _copiedWith.erase(&part); }
  // Without `needsAll`, what is not found is left empty in silence.
  void Add(Component& component, bool needsAll);
  // The layout says itself what this setting is.
  void NoteGiven(const Component& component, const Field& field) { _given.emplace(&component, field.name); }

  // By name or path: below `from`, then below each of its parents. The layout's own objects go before the
  // parts of templates. Null for none.
  Object* FindNearest(Object& from, std::string_view path) const;
  // Those below `from` that are called so, with or without a number; parts of templates only failing others.
  std::vector<Object*> FindNumbered(Object& from, std::string_view stem) const;

  // The settings that found nothing although they are needed, as "Class.setting".
  std::vector<std::string> BindAll();

 private:
  struct Candidate {
    Object* object;
    int depth;
    bool isForeign;  // inside the template of another object
    bool isHidden;   // itself, or something between it and the component
  };
  using Candidates = std::vector<Candidate>;
  struct Setting;

  void Collect(Object& object, const Object& host, int depth, bool isHidden, Candidates& found) const;
  bool BindOne(const Setting& setting, const Candidates& candidates);
  bool BindList(const Setting& setting, const Candidates& candidates);
  Object* FindByName(const Setting& setting, const Candidates& candidates) const;
  static std::vector<Object*> FindByClass(const Setting& setting, const Candidates& candidates);
  // 0: no component further down refers to it; 1: one does; 2: by a setting of the same name.
  int ClaimOn(const Object& object, const Setting& setting) const;

  struct Waiting {
    Component* component;
    bool needsAll;
  };
  std::vector<Waiting> _waiting;
  std::map<const Object*, const Object*> _copiedWith;
  std::set<std::pair<const Component*, std::string_view>> _given;
  std::multimap<const Object*, std::pair<const Object*, std::string>> _claims;  // by whom, as what
};

}  // namespace engine
