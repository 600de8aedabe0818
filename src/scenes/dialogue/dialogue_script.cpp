/*
 * Turns the text of a script into a DialogueTree, one command a line. ScriptReader offers each
 * command to its Read methods in turn until one knows it; they take their words from ScriptWords
 * and add nodes to _tree. Some commands also, or only, set what later lines depend on: the pace,
 * the spotlight, the sides of the figures and the labels. Jumps wait in _jumps until the last line
 * is read, so a skip or an option can name a label further down.
 */
#include "scenes/dialogue/dialogue_script.h"

#include "battle/ai/tree_node.h"
#include "engine/core/text.h"
#include "engine/reflect/json.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {
namespace {

using TextBox = E_DIALOGUE_TARGET_DESCRIPTION;
using Side = E_DIALOGUE_TARGET_DESCRIPTION_DIRECTION;

// The words of one line. Each is taken once.
class ScriptWords {
 public:
  // Several spaces in a row give empty words, which are dropped here so that Take doesn't return
  // them.
  explicit ScriptWords(std::string_view line) : _words(Split(line, ' ')) { std::erase(_words, ""); }

  bool IsEmpty() const { return _words.empty(); }
  std::string Take() {
    if (_words.empty()) throw FormatError("a word is missing");
    auto word = _words.front();
    _words.erase(_words.begin());
    return word;
  }
  // Finds the word wherever it stands in the line, so flags such as "now" have no fixed place.
  bool TakeIf(std::string_view word) { return std::erase(_words, word) > 0; }
  float TakeNumber() { return FromJson<float>(Take()); }
  glm::vec2 TakePair() {
    // Taken in a statement of its own to make plain that x is the first word and y the second.
    float x = TakeNumber();
    return {x, TakeNumber()};
  }
  // A word that is a member's name or its end, in any case: "left" for Spine_Left.
  template <class Enum>
  Enum TakeMember(Enum fallback = {}) {
    // Tries the words from the left and takes the first that fits, so a free word, such as a name,
    // has to be taken before this is called. The underscore before both sides lets only whole
    // parts match: "_spine_left" ends with "_left", but "eft" fits nothing. A misspelt word throws
    // nothing here; it stays behind and ReadLine rejects it.
    for (auto word = _words.begin(); word != _words.end(); ++word) {
      for (auto member : EnumValues<Enum>()) {
        if (!ToLower("_" + std::string(EnumName(member))).ends_with("_" + ToLower(*word))) continue;
        _words.erase(word);
        return member;
      }
    }
    return fallback;
  }
  // The rest: "NcTutorialBlocker Enable=false".
  Value TakeTask() {
    Value task;
    task.Set("class", Take());
    while (!IsEmpty()) {
      auto parts = Split(Take(), '=');
      if (parts.size() != 2) throw FormatError("a task's setting reads name=value");
      // A value that starts with a capital is kept as a string, the rest is read as JSON:
      // Enable=false gives a boolean, Count=3 a number. Since the line was split at spaces, no
      // value can hold one.
      bool isName = std::isupper(static_cast<unsigned char>(parts[1][0]));
      task.Set(parts[0], isName ? Value(parts[1]) : ParseJson(parts[1]));
    }
    // The node built here is thrown away. The tree keeps the plain value, from which a new node is
    // built at each execution; building one now makes a bad task fail on reading and not in the
    // middle of a dialogue.
    FromValue<Shared<TreeNode>>(task);  // throws for an unknown one
    return task;
  }

 private:
  std::vector<std::string> _words;
};

// Reads a single script: Read moves the tree out at its end, and labels, sides and pace would
// carry over into a second one.
class ScriptReader {
 public:
  explicit ScriptReader(std::string name) { _tree.Name = std::move(name); }

  DialogueTree Read(std::string_view text) {
    for (auto& raw : Split(text, '\n')) {
      // Counted before lines are passed over, as blank lines and comments have their numbers too.
      // The keys of the spoken lines are made from this count.
      ++_lineNumber;
      auto line = Trim(raw);
      if (line.empty() || line.starts_with('#') || line.starts_with('>')) continue;
      try {
        ReadLine(line);
      } catch (const FormatError& error) {
        throw FormatError(fmt::format("{}, line {}: {}", _tree.Name, _lineNumber, error.what()));
      }
    }
    // Only now are all labels known. Targets are filled in the order in which they were written,
    // which SkipNode relies on for its choice.
    for (auto& [label, setTarget] : _jumps) {
      if (!_labels.contains(label)) throw FormatError(fmt::format("{} has no label {}", _tree.Name, label));
      setTarget(_labels[label]);
    }
    return std::move(_tree);
  }

 private:
  void ReadLine(std::string_view line) {
    ScriptWords words(line);
    auto command = words.Take();
    // A label adds no node; it notes the index that the next one will get. After three nodes
    // "again:" stands for 3, the fourth node. A label after the last node gives the size of the
    // list, where playing ends.
    if (command.ends_with(':'))
      _labels[command.substr(0, command.size() - 1)] = _tree.Nodes.size();
    else if (!ReadText(command, words) && !ReadFigure(command, words) && !ReadStaging(command, words) &&
             !ReadSound(command, words) && !ReadFlow(command, words) && !ReadLesson(command, words))
      throw FormatError("there is no command " + command);
    // Catches what the command had no use for, misspelt member names among them.
    if (!words.IsEmpty()) throw FormatError(words.Take() + " means nothing here");
  }

  template <class Kind>
  void Add(Kind statement) {
    _tree.Nodes.push_back(std::make_shared<StatementNode<Kind>>(std::move(statement)));
  }
  // The reference holds while the list grows, since the node itself lies on the heap and only the
  // pointer to it moves. ReadFlow counts on this for its jumps.
  template <class Node>
  Node& AddNode() {
    return static_cast<Node&>(*_tree.Nodes.emplace_back(std::make_shared<Node>()));
  }

  // Its words are in the table of lines, under the script's name and the number of this line.
  TutorialDialogueStatement Line(TextBox box) const {
    TutorialDialogueStatement line;
    line.DialogueKey = fmt::format("{}_{}", _tree.Name, _lineNumber);
    line.DialogueTargetDescription = box;
    line.AutoPlayTime = _pace;
    line.TutorialNaviId = _spotlight;
    return line;
  }
  TutorialDialogueStatement LineOf(const std::string& speaker) {
    auto line = Line(TextBox::Desc_Main);
    // A speaker with an underscore is itself a key for the name and gets no portrait. Any other
    // but the player is a hero: "mira" gives HERO_MIRA_NAME and the portrait "mira".
    bool isPlayer = speaker == "player", isKey = speaker.find('_') != speaker.npos;
    line.RevenantNameKey = isPlayer ? "[name]" : isKey ? speaker : "HERO_" + ToUpper(speaker) + "_NAME";
    line.PortraitCharacterName = isPlayer || isKey ? "" : speaker;
    // The side on which the figure last entered; one that hasn't entered gets the enum's zero
    // value.
    line.DescriptionDirection = isPlayer ? Side::Right : _sides[speaker];
    return line;
  }
  void Hide(TextBox box) {
    auto line = Line(box);
    line.DialogueKey.clear();
    line.DialogueSayType = E_DIALOGUE_SAY_TYPE::Dialogue_Hide;
    Add(line);
  }

  bool ReadText(const std::string& command, ScriptWords& words) {
    static const std::map<std::string, TextBox> boxes{{"aside", TextBox::Desc_Sub},
                                                      {"place", TextBox::Desc_Sub_Location},
                                                      {"caption", TextBox::Desc_Center},
                                                      {"narrate", TextBox::Desc_Narration}};
    if (command == "say") {
      auto line = LineOf(words.Take());
      // A side named in the line holds for this line alone; _sides isn't changed.
      line.DescriptionDirection = words.TakeMember(line.DescriptionDirection);
      Add(line);
    } else if (boxes.contains(command)) {
      Add(Line(boxes.at(command)));
    } else if (command == "hush") {
      Hide(words.TakeMember<TextBox>());
    } else if (command == "pace") {
      // Holds for the lines below until the next "pace"; those above have already copied the old
      // value.
      _pace = words.TakeNumber();
    } else {
      return false;
    }
    return true;
  }

  bool ReadFigure(const std::string& command, ScriptWords& words) {
    using enum E_DIALOGUE_ACTOR_TYPE;
    static const std::map<std::string, E_DIALOGUE_ACTOR_TYPE> types{{"enter", Character_Show},
                                                                    {"leave", Character_Hide},
                                                                    {"act", Character_Animation},
                                                                    {"face", Character_Face_Animation}};
    if (!types.contains(command)) return false;
    ActorStatement actor;
    actor.DialogueActorType = types.at(command);
    // Taken first, or a name that is also the end of a member would be used up as a place or an
    // animation.
    auto name = command == "enter" ? words.Take() : "";
    actor.DialogueTargetSpine = words.TakeMember<E_DIALOGUE_TARGET_SPINE>();
    actor.IsImmediate = words.TakeIf("now");
    actor.Animation = words.TakeMember(actor.Animation);
    actor.FaceAnimation = words.TakeMember(actor.FaceAnimation);
    if (!name.empty()) {
      actor.ActorName = "Spine_" + name;
      // Anything but the right spine counts as left, the middle included. LineOf reads this for
      // the lines the figure speaks later.
      _sides[name] =
          actor.DialogueTargetSpine == E_DIALOGUE_TARGET_SPINE::Spine_Right ? Side::Right : Side::Left;
    }
    Add(actor);
    return true;
  }

  bool ReadStaging(const std::string& command, ScriptWords& words) {
    using enum E_DIALOGUE_COMMON_TYPE;
    if (command == "darken" || command == "brighten") return ReadFade(command == "darken", words);
    CommonStatement change;
    if (command == "scene" || command == "picture") {
      change.DialogueCommonType = Common_Image;
      if (command == "picture") change.DialogueTargetImage = E_DIALOGUE_TARGET_IMAGE::Center_Image;
      change.TargetImage = words.Take();
      // The second word is the atlas whatever it looks like, so a duration for an image can only
      // come third.
      if (!words.IsEmpty()) change.TargetAtlas = words.Take();
    } else if (command == "tint") {
      change.DialogueCommonType = Common_Color;
      change.DialogueTargetColor = words.TakeMember<E_DIALOGUE_TARGET_COLOR>();
      if (!Color::Parse(words.Take(), change.TargetColor)) throw FormatError("that is no colour");
    } else if (command == "move") {
      change.DialogueCommonType = Common_Move;
      change.DialogueTargetMove = words.TakeMember<E_DIALOGUE_TARGET_MOVE>();
      change.TargetPosition = words.TakePair();
    } else if (command == "scale") {
      change.DialogueCommonType = Common_Scale;
      change.DialogueTargetScale = words.TakeMember<E_DIALOGUE_TARGET_SCALE>();
      change.TargetScale = words.TakePair();
    } else if (command == "shake") {
      change.DialogueCommonType = words.TakeIf("big") ? Common_Shake_Big : Common_Shake_Small;
      change.DialogueTargetShake = words.TakeMember<E_DIALOGUE_TARGET_SHAKE>();
    } else {
      return false;
    }
    // What is left after the command's own words is the duration: with the target taken out, "move
    // 100 0 0.5" goes to (100, 0) with a Duration of 0.5.
    if (!words.IsEmpty()) change.Duration = words.TakeNumber();
    Add(change);
    return true;
  }

  bool ReadFade(bool darkens, ScriptWords& words) {
    using enum E_DIALOGUE_EFFECT_TYPE;
    EffectStatement fade;
    // Showing the dim layer is what darkens, so FadeIn belongs to "darken" and FadeOut to
    // "brighten".
    if (words.TakeIf("now"))
      fade.DialogueEffectType = darkens ? Etc_Dim_Show : Etc_Dim_Hide;
    else
      fade.DialogueEffectType = darkens ? Etc_Dim_FadeIn : Etc_Dim_FadeOut;
    fade.DialogueTargetEffect = words.TakeMember(E_DIALOGUE_TARGET_EFFECT::Middle);
    Add(fade);
    return true;
  }

  bool ReadSound(const std::string& command, ScriptWords& words) {
    static const std::map<std::string, E_SOUND> types{
        {"music", E_SOUND::BGM}, {"sound", E_SOUND::Effect}, {"voice", E_SOUND::Voice}};
    if (!types.contains(command)) return false;
    Add(Statement{.audioName = words.Take(), .SoundType = types.at(command)});
    return true;
  }

  bool ReadFlow(const std::string& command, ScriptWords& words) {
    if (command == "choose") {
      AddNode<MultipleChoiceNode>().saySelection = words.TakeIf("aloud");
    } else if (command == "option") {
      ReadOption(words);
    } else if (command == "skip") {
      auto& skip = AddNode<SkipNode>();
      bool leadsOn = false;
      do {
        auto label = words.Take();
        // A label already seen stands at or before this skip, one not yet seen comes after it.
        // "end" is in _labels from the start and needs its own test. At least one target must lie
        // ahead, or SkipNode would find none when it is played.
        leadsOn |= label == "end" || !_labels.contains(label);
        _jumps.emplace_back(label, [&skip](size_t place) { skip.targets.push_back(place); });
      } while (!words.IsEmpty());
      if (!leadsOn) throw FormatError("a skip leads only forwards");
    } else if (command == "nickname") {
      Add(NickNameStatement());
    } else if (command == "do") {
      AddNode<ActionNode>().task = words.TakeTask();
    } else {
      return false;
    }
    return true;
  }

  void ReadOption(ScriptWords& words) {
    // Labels and options add no nodes, so several options can follow one "choose"; any command
    // that adds a node in between ends the list.
    auto* node = _tree.Nodes.empty() ? nullptr : dynamic_cast<MultipleChoiceNode*>(_tree.Nodes.back().get());
    if (!node) throw FormatError("an option follows \"choose\"");
    // The index is taken before the choice is added, so it is that of the new one. The jump keeps
    // the index and not a reference, as the list of choices may move when it grows.
    _jumps.emplace_back(words.Take(), [node, index = node->availableChoices.size()](size_t place) {
      node->availableChoices[index].target = place;
    });
    // The condition is the rest of the line after "if", written like the task of "do". Without it
    // the value stays null and the choice is offered each time.
    node->availableChoices.push_back({LineOf("player"), words.TakeIf("if") ? words.TakeTask() : Value()});
  }

  void Focus(E_FOCUS_TYPE type, bool showsPress = false) {
    FocusStatement focus;
    focus.FocusType = type;
    focus.TutorialNaviId = _spotlight;
    focus.ShowPress = showsPress;
    Add(focus);
    // Reset after the statement is added, so that the hiding one still names the spot it leaves.
    // Later lines then carry the common id again.
    if (type == E_FOCUS_TYPE::Focus_Hide) _spotlight = TutorialDialogueStatement::CommonNaviId;
  }

  bool ReadLesson(const std::string& command, ScriptWords& words) {
    using enum E_FOCUS_TYPE;
    if (command == "spot") {
      _spotlight = words.Take();
      Focus(Focus_Show);
    } else if (command == "unspot") {
      Focus(Focus_Hide);
    } else if (command == "point" || command == "press") {
      // Without a word the spot of an earlier "spot" or "point" is used again.
      if (!words.IsEmpty()) _spotlight = words.Take();
      Hide(TextBox::Desc_Main);
      Focus(Focus_Show, true);
      // "point" leaves the spot lit until a later command hides it, while "press" goes on to wait
      // and then hides it itself.
      if (command == "point") return true;
      Focus(Focus_Wait);
      Focus(Focus_Hide);
    } else if (command == "await") {
      AddNode<NcTutorialWaitForCustomEvent>();
    } else if (command == "learnt") {
      AddNode<UpdateTutorialNode>().TutorialId = FromJson<int>(words.Take());
    } else {
      return false;
    }
    return true;
  }

  DialogueTree _tree;
  int _lineNumber = 0;
  // Starts from the default of AutoPlayStatement, so a script without "pace" keeps the usual one.
  float _pace = AutoPlayStatement().AutoPlayTime;
  std::string _spotlight = TutorialDialogueStatement::CommonNaviId;
  std::map<std::string, Side> _sides;  // where each figure has entered
  std::map<std::string, size_t> _labels{{"end", DialogueTree::End}};
  std::vector<std::pair<std::string, std::function<void(size_t)>>> _jumps;  // by their labels
};

}  // namespace

DialogueTree ReadDialogueScript(std::string name, std::string_view text) {
  return ScriptReader(std::move(name)).Read(text);
}

Task<DialogueTree> LoadDialogueScriptAsync(std::string path) {
  auto script = co_await AssetServices::Loader->LoadAsync<TextAsset>(path);
  if (!script) throw std::runtime_error("there is no script " + path);
  co_return ReadDialogueScript(std::string(script->Name()), script->Bytes);
}

}  // namespace Korvane
