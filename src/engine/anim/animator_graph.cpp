/*
 * Turns files into animator graphs, and reads and writes the short texts for parameters and
 * conditions. The decoder fills a graph from JSON, sets its path and calls Finish, which gathers
 * the clips in Slots and gives states the index of theirs. Because states reach their clips
 * through that index, an override only copies a finished graph and swaps clips in the slots.
 */
#include "engine/anim/animator_graph.h"

#include "engine/anim/key_text.h"
#include "engine/core/log.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

struct OverrideFile {
  using ClipNames = std::map<std::string, std::string>;
  FIELDS((std::string, Graph), (ClipNames, Clips))
};

const bool animatorGraphRegistered =
    RegisterAssetDecoder(AssetKind::AnimatorGraph, ".animator.json",
                         [](std::string_view bytes, const std::string& path) {
                           auto graph = std::make_shared<AnimatorGraph>();
                           ReadJson(bytes, TypeOf<AnimatorGraph>(), graph.get());
                           // The path must be there before Finish, which builds the paths of the
                           // clips from it.
                           graph->SetPath(path);
                           graph->Finish();
                           return graph;
                         }) &&
    RegisterAssetDecoder(AssetKind::AnimatorGraph, ".override.json",
                         [](std::string_view bytes, const std::string& path) -> AssetRef {
                           auto file = FromJson<OverrideFile>(bytes);
                           auto base = LoadAsset<AnimatorGraph>(file.Graph);
                           if (!base) throw FormatError("no graph " + file.Graph);
                           // The copy has its own slots but shares the clips, so replacing one
                           // leaves the base graph as it was.
                           auto graph = std::make_shared<AnimatorGraph>(*base);
                           for (auto& [slot, name] : file.Clips) {
                             auto clip = LoadAsset<Clip>(name);
                             // Looked up in the base, not in the copy, whose slots may already
                             // have been replaced: exchanging clips A and B thus finds both.
                             if (!clip) clip = base->FindClip(name);
                             if (!clip)
                               LogWarning("{}: no clip {}", path, name);
                             else if (!graph->Replace(slot, clip))
                               LogWarning("{}: {} plays no clip {}", path, file.Graph, slot);
                           }
                           return graph;
                         });

std::string_view SymbolOf(AnimatorConditions::Test test) {
  // In the order of the enum, which serves as the index.
  constexpr std::string_view symbols[] = {"", "!", ">", "<", "=", "!="};
  return symbols[static_cast<size_t>(test)];
}

}  // namespace

bool AnimatorParameter::Parse(std::string_view text, AnimatorParameter& parameter) {
  auto keys = SplitKeys(text);
  if (keys.size() != 1 || keys[0].size() < 2 || keys[0].size() > 3) return false;
  auto& words = keys[0];
  for (auto kind : EnumValues<ParameterKind>())
    if (SameInAnyCase(EnumName(kind), words[0])) {
      parameter = {kind, std::string(words[1])};
      if (words.size() < 3) return true;
      // "bool IsRun true" gives a default of 1; other third words must be numbers.
      if (words[2] == "true") parameter.Default = 1;
      return words[2] == "true" || ReadNumber(words[2], parameter.Default);
    }
  return false;
}

std::string AnimatorParameter::Format() const {
  return fmt::format("{} {} {}", EnumName(Kind), Name, Default);
}

bool AnimatorConditions::Parse(std::string_view text, AnimatorConditions& conditions) {
  conditions.All.clear();
  for (auto& words : SplitKeys(text)) {
    auto& condition = conditions.All.emplace_back();
    if (words.size() == 1) {
      condition.Test = words[0].starts_with('!') ? Test::Unset : Test::Set;
      // The comparison counts as 1 or 0, so "!IsRun" loses its first character and "IsRun" none.
      condition.Parameter = words[0].substr(condition.Test == Test::Unset);
      continue;
    }
    if (words.size() != 3 || !ReadNumber(words[2], condition.Value)) return false;
    condition.Parameter = words[0];
    for (auto test : {Test::Greater, Test::Less, Test::Equal, Test::Unequal})
      if (words[1] == SymbolOf(test)) condition.Test = test;
    // Test begins as Set, so if it is still Set here, no symbol matched. On failure, All keeps
    // what was read so far.
    if (condition.Test == Test::Set) return false;
  }
  return true;
}

std::string AnimatorConditions::Format() const {
  std::string text;
  for (auto& condition : All) {
    if (!text.empty()) text += ", ";
    // Relies on Set and Unset coming first in the enum.
    if (condition.Test <= Test::Unset)
      text += fmt::format("{}{}", SymbolOf(condition.Test), condition.Parameter);
    else
      text += fmt::format("{} {} {}", condition.Parameter, SymbolOf(condition.Test), condition.Value);
  }
  return text;
}

// The first match in file order wins. "Run" finds a state named "Move.Run". In a layer called
// "Base", "Base.Run" is tried whole and then again as "Run"; each further try is shorter, so this
// ends.
int AnimatorLayer::Find(std::string_view state) const {
  for (int i = 0; i < static_cast<int>(States.size()); ++i) {
    std::string_view name = States[static_cast<size_t>(i)].Name;
    if (name == state || name.substr(name.rfind('.') + 1) == state) return i;
  }
  if (!Name.empty() && state.size() > Name.size() && state.starts_with(Name) && state[Name.size()] == '.')
    return Find(state.substr(Name.size() + 1));
  return -1;
}

void AnimatorGraph::Finish() {
  for (auto& [name, clip] : Clips) {
    clip.SetPath(Path() + "/" + name);
    clip.Finish();
    Slots.push_back({name, std::make_shared<Clip>(clip)});
  }
  Clips.clear();
  for (auto& layer : Layers)
    for (auto& state : layer.States) {
      if (state.Clip.empty()) continue;
      // States that name the same clip share a slot, and so an animator binds it just once for
      // them.
      auto has = [&](auto& slot) { return slot.Name == state.Clip || slot.Clip->Path() == state.Clip; };
      auto slot = std::find_if(Slots.begin(), Slots.end(), has);
      if (slot == Slots.end()) {
        auto clip = LoadAsset<Clip>(state.Clip);
        if (!clip) {
          LogWarning("{}: no clip {}", Path(), state.Clip);
          // An empty clip takes the place of a missing one, so the state still has a slot whose
          // clip can be asked for its path and name.
          clip = std::make_shared<Clip>();
          clip->SetPath(state.Clip);
        }
        // Inserting may move the slots, so the iterator it returns is the one to use.
        slot = Slots.insert(Slots.end(), {std::string(clip->Name()), clip});
      }
      state.Slot = static_cast<int>(slot - Slots.begin());
    }
}

bool AnimatorGraph::Replace(std::string_view name, Shared<Clip> clip) {
  auto slot = std::find_if(Slots.begin(), Slots.end(), [&](auto& s) { return s.Name == name; });
  if (slot == Slots.end()) return false;
  // The slot keeps its name and index, so states still point to it and it can be replaced again
  // under the same name.
  slot->Clip = std::move(clip);
  return true;
}

Shared<Clip> AnimatorGraph::FindClip(std::string_view name) const {
  for (auto& slot : Slots)
    if (slot.Clip->Name() == name) return slot.Clip;
  return nullptr;
}

bool AnimatorGraph::HasParameter(std::string_view name) const {
  return IsPlain ||
         std::any_of(Parameters.begin(), Parameters.end(), [&](auto& p) { return p.Name == name; });
}

}  // namespace engine
