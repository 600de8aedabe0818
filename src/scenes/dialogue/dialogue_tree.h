#pragma once

#include <vector>

#include "engine/core/task.h"
#include "engine/object/object.h"
#include "engine/reflect/value.h"
#include "scenes/dialogue/statements.h"

namespace Korvane {

class DialogueTreeController;

struct MultipleChoiceRequest {
  std::vector<std::pair<SayStatement, int>> options;  // each with its index
};

// The view that plays a script. The script goes on when these end.
class IDialogueActor {
 public:
  virtual ~IDialogueActor() = default;
  virtual Task<> OnSubtitlesRequest(AnyStatement statement) = 0;
  // The index of the chosen option.
  virtual Task<int> OnMultipleChoiceRequest(MultipleChoiceRequest request) = 0;
};

struct DialogueNode : std::enable_shared_from_this<DialogueNode> {
  struct Run {
    Ptr<DialogueTreeController> controller;
    Ptr<IDialogueActor> actor;
    size_t place;  // of this node in its tree
  };
  virtual ~DialogueNode() = default;
  // The place where the script goes on; one beyond its nodes ends it.
  virtual Task<size_t> OnExecute(Run run) = 0;
};

// A story or a lesson. docs/scripts.md tells how one is written.
struct DialogueTree {
  static constexpr size_t End = SIZE_MAX;
  std::string Name;
  std::vector<std::shared_ptr<DialogueNode>> Nodes;
};

// Plays one tree at a time.
class DialogueTreeController final : public Component {
  COMPONENT(DialogueTreeController, Component)
 public:
  // False when it was stopped on its way.
  Task<bool> PlayAsync(DialogueTree tree, Ptr<IDialogueActor> actor);
  void Stop();
  // Changes when a tree starts or is stopped.
  int RunNumber() const { return _runNumber; }

 protected:
  void OnDestroyed() override { Stop(); }

 private:
  int _runNumber = 0;
  Completion<> _nodeEnd;
};

// ── Nodes ──

template <class Kind>
struct StatementNode final : DialogueNode {
  explicit StatementNode(Kind statement) : Statement(std::move(statement)) {}
  Task<size_t> OnExecute(Run run) override {
    co_await run.actor->OnSubtitlesRequest(Statement);
    co_return run.place + 1;
  }
  Kind Statement;
};
using SayNode = StatementNode<SayStatement>;
using ActorNode = StatementNode<ActorStatement>;
using AudioNode = StatementNode<Statement>;
using CommonNode = StatementNode<CommonStatement>;
using EffectNode = StatementNode<EffectStatement>;
using NickNameNode = StatementNode<NickNameStatement>;
using SayTutorial = StatementNode<TutorialDialogueStatement>;
using FocusTutorial = StatementNode<FocusStatement>;

// Jumps to the first of its targets that lies ahead.
struct SkipNode final : DialogueNode {
  Task<size_t> OnExecute(Run run) override;
  std::vector<size_t> targets;
};

// The lesson counts as learnt. The script doesn't wait for the server.
struct UpdateTutorialNode final : DialogueNode {
  Task<size_t> OnExecute(Run run) override;
  int TutorialId = 0;
};

struct MultipleChoiceNode final : DialogueNode {
  struct Choice {
    SayStatement statement;
    Value condition;  // a condition of behaviour trees, or null
    size_t target = DialogueTree::End;
  };
  Task<size_t> OnExecute(Run run) override;
  bool saySelection = false;  // the chosen option is spoken too
  std::vector<Choice> availableChoices;
};

// Runs a task of behaviour trees to its end.
struct ActionNode final : DialogueNode {
  Task<size_t> OnExecute(Run run) override;
  Value task;
};

// Waits until the scene tells its tutorial manager that something has happened.
struct NcTutorialWaitForCustomEvent final : DialogueNode {
  Task<size_t> OnExecute(Run run) override;
};

}  // namespace Korvane
