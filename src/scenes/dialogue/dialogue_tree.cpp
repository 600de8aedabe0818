/*
 * Plays a DialogueTree one node at a time: each node's OnExecute returns the index of the next,
 * and an index past the last node ends the dialogue. A controller plays one tree at once.
 * _runNumber tells a waiting run that it has been stopped or replaced, and _nodeEnd wakes it.
 */
#include "scenes/dialogue/dialogue_tree.h"

#include "battle/ai/tree_node.h"
#include "core/analytics/attribution.h"
#include "core/state/tutorials.h"
#include "engine/reflect/json.h"
#include "framework/data/network/error.h"
#include "scenes/tutorial/tutorial_manager.h"

namespace Korvane {

REGISTER_COMPONENT(DialogueTreeController);

namespace {

// The player hears only of the last failure; then the lesson goes to the server with the next one.
Task<> StoreLessonAsync(int tutorialId) {
  // Counted from 0, the tries 0 and 1 fail quietly and the third throws.
  constexpr int quietTries = 2;
  for (int tries = 0;; ++tries) {
    try {
      co_await Tutorials::SetClearedTutorialIdAsync(tutorialId);
      break;
    } catch (const Cancelled&) {
      throw;
    } catch (const CompletedException&) {
      throw;
    } catch (const std::exception&) {
      if (tries == quietTries) throw;
    }
  }
  AppsFlyerEventLogger::EventOccured(TutorialEndAFEvt(tutorialId));
}

}  // namespace

Task<bool> DialogueTreeController::PlayAsync(DialogueTree tree, Ptr<IDialogueActor> actor) {
  // Ends the run before this one, whose PlayAsync then returns false.
  Stop();
  int run = _runNumber;
  for (size_t place = 0; place < tree.Nodes.size();) {
    // Set either by the node when it is done or by Stop, whichever comes first.
    auto end = _nodeEnd = Completion<>();
    auto node = tree.Nodes[place]->OnExecute({this, actor, place});
    node.Then([end] { end.Set(); });
    co_await end.GetTask();
    // Has to come before node.Get(), because after Stop the node may still be at work and have no
    // result.
    if (run != _runNumber) co_return false;
    place = node.Get();
  }
  co_return true;
}

void DialogueTreeController::Stop() {
  // Raised before the waiting run is woken, which compares the number as soon as it goes on.
  ++_runNumber;
  _nodeEnd.Set();
}

Task<size_t> SkipNode::OnExecute(Run run) {
  if (targets.empty()) throw std::runtime_error("Target Node of Jumper node is empty.");
  // The first in written order, not the nearest: at place 5 the targets 3, 9, 7 lead to 9.
  auto target = std::ranges::find_if(targets, [&](size_t place) { return place > run.place; });
  if (target == targets.end()) throw std::runtime_error("Target Node of Jumper node is not found.");
  co_return *target;
}

Task<size_t> UpdateTutorialNode::OnExecute(Run run) {
  // Not awaited, so the dialogue goes on while the lesson is stored.
  StoreLessonAsync(TutorialId).Forget();
  co_return run.place + 1;
}

Task<size_t> MultipleChoiceNode::OnExecute(Run run) {
  if (availableChoices.empty())
    throw std::runtime_error("There are no connections to the Multiple Choice Node!");
  auto& owner = run.controller->GetOrAdd<BehaviourTreeOwner>();
  MultipleChoiceRequest request;
  for (int index = 0; auto& choice : availableChoices) {
    if (choice.condition.IsNull() ||
        FromValue<Shared<TreeNode>>(choice.condition)->Execute(owner) == TreeStatus::Success)
      request.options.emplace_back(choice.statement, index);
    // Counts the choices left out as well: if the second of three isn't offered, the options carry
    // 0 and 2, and the answer still finds its choice.
    ++index;
  }
  if (request.options.empty()) co_return DialogueTree::End;
  int index = co_await run.actor->OnMultipleChoiceRequest(request);
  auto& chosen = availableChoices.at(static_cast<size_t>(index));
  if (saySelection)
    co_await run.actor->OnSubtitlesRequest(
        chosen.statement.BlackboardReplace(run.controller->Get<Blackboard>()));
  co_return chosen.target;
}

Task<size_t> ActionNode::OnExecute(Run run) {
  auto action = FromValue<Shared<TreeNode>>(task);
  Ptr owner = run.controller->GetOrAdd<BehaviourTreeOwner>();
  int number = run.controller->RunNumber();
  auto isStopped = [&] { return !run.controller || run.controller->RunNumber() != number; };
  // Runs the task again and again until it succeeds or fails; either way the dialogue goes on. The
  // test for a stop comes first, so that a stopped run doesn't execute it once more.
  co_await Until([&] { return isStopped() || action->Execute(*owner) != TreeStatus::Running; });
  // The component may have gone during the wait.
  if (owner) action->Reset();
  co_return run.place + 1;
}

Task<size_t> NcTutorialWaitForCustomEvent::OnExecute(Run run) {
  auto* manager = dynamic_cast<TutorialManager*>(run.actor.Get());
  if (!manager) throw std::runtime_error("only a lesson can wait for an event");
  co_await manager->WaitForCustomEventAsync();
  co_return run.place + 1;
}

}  // namespace Korvane
