/*
 * Runs a lesson: loads its script and widgets, then lets the tree controller play it with this
 * component as the actor. The controller's requests arrive in OnSubtitlesRequest and
 * OnMultipleChoiceRequest, which move the speech box, spotlights and option buttons and end when
 * the script may go on. Taps on the speech box travel through _subjectNext, to which both lines
 * and choices listen. Waits that go through WaitInScriptAsync compare the controller's run number,
 * so that a stopped script doesn't continue. The widgets have to be loaded before a statement is
 * staged.
 */
#include "scenes/tutorial/tutorial_manager.h"

#include "battle/hud/battle_ui.h"
#include "battle/room/battle_manager.h"
#include "engine/ui/event_system.h"
#include "framework/data/assets/asset_services.h"
#include "scenes/dialogue/dialogue_script.h"
#include "scenes/dialogue/staging.h"
#include "scenes/scene_kit.h"

namespace Korvane {

REGISTER_COMPONENT(TutorialNavi);
REGISTER_COMPONENT(TutorialManager);

namespace {

// Walks upwards from the element and strikes off names from the end, passing over objects that the
// path doesn't name. For "Bar/Shop", a Shop in a Row in a Bar strikes off Shop, skips Row, strikes
// off Bar and so matches. The list is a copy because it is used up.
bool IsAtPath(const Object& element, std::vector<std::string> names) {
  if (names.empty() || element.Name() != names.back()) return false;
  for (auto* above = &element; above && !names.empty(); above = above->Parent())
    if (above->Name() == names.back()) names.pop_back();
  return names.empty();
}

}  // namespace

Rectangle* TutorialNavi::Find(const std::string& path) {
  auto names = Split(path, '/');
  auto found = Object::FindAll<Rectangle>();
  std::erase_if(found, [&](auto* each) { return !IsAtPath(each->Host(), names); });
  // By their middles: a card that pops up grows, so its edges move.
  auto first = std::ranges::min_element(found, {}, [](auto* each) {
    auto middle = ScreenBoxOf(*each).Center();
    // Higher comes first, then further left. Rounding keeps a row together: middles at 700.2 and
    // 699.8 both count as 700, so x decides between them.
    return std::pair(-std::round(middle.y), middle.x);
  });
  return first == found.end() ? nullptr : *first;
}

TutorialManager* TutorialManager::Of(const ScenePresenterBase& scene) {
  return dynamic_cast<TutorialManager*>(scene.TutorialManager());
}

void TutorialManager::OnCreated() {
  if (auto* scene = Host().Root().GetInChildren<ScenePresenterBase>(true)) scene->_tutorialManager = this;
}

Task<> TutorialManager::InitializeAsync(std::string dialogueName) {
  _treeController->Stop();
  // Taken after Stop, so that it changes only if this lesson is itself stopped.
  int run = _treeController->RunNumber();
  _isDialogueRunning = true;
  bool hasFinished = false;
  // Runs on every way out, exceptions included. A lesson that was stopped, failed or never began
  // to play leaves no widgets behind.
  auto end = Finally([&] {
    _isDialogueRunning = false;
    if (!hasFinished && Alive()) CleanUp();
  });
  Ui::Show(_guard);
  co_await LoadWidgetsAsync();
  auto tree = co_await LoadDialogueScriptAsync("Prefabs/UI/Tutorial/Scripts/" + dialogueName);
  // The component may have been destroyed or the lesson stopped during the loading; the tree must
  // not start then.
  if (!Alive() || run != _treeController->RunNumber()) co_return;
  Ui::Hide(_guard);
  hasFinished = co_await _treeController->PlayAsync(std::move(tree), this);
  // Only hidden, so that the next lesson finds the box and LoadWidgetsAsync has nothing to do.
  if (_tutorialDialogue) _tutorialDialogue->Hide();
}

Task<> TutorialManager::LoadWidgetsAsync() {
  if (_tutorialDialogue) co_return;
  auto box = co_await AssetServices::Loader->LoadAsync<Template>("Prefabs/UI/Tutorial/TutorialDialogue");
  _focusObjectAsset =
      co_await AssetServices::Loader->LoadAsync<Template>("Prefabs/UI/Tutorial/TutorialFocus");
  // Ends InitializeAsync as well, whose clean-up then takes the guard away.
  if (!box || !_focusObjectAsset) throw std::runtime_error("the lessons' speech box or spotlight is missing");
  if (!Alive()) co_return;
  _tutorialDialogue = Instantiate(*box, _dialogueRoots.at(0).Get()).Get<TutorialDialogue>();
  OnTap(_tutorialDialogue->NextButton(), this, [this] { _subjectNext.Publish({}); });
}

void TutorialManager::CleanUp() {
  _treeController->Stop();
  Ui::Hide(_guard);
  // The list is emptied before anything is destroyed, so no destroyed spotlight can be found in
  // it.
  for (auto& [id, spotlight] : std::exchange(_activatedFocusList, {}))
    if (spotlight) spotlight->Host().Destroy();
  if (auto box = std::exchange(_tutorialDialogue, nullptr)) box->Host().Destroy();
}

bool TutorialManager::IsWaitingForPlayer() const {
  // An entry can be null: staging a focus creates one even if its target is never found.
  auto isWaiting = [](auto& entry) { return entry.second && entry.second->IsWaiting(); };
  return _isDialogueRunning && ((_tutorialDialogue && _tutorialDialogue->IsWaiting()) ||
                                std::ranges::any_of(_activatedFocusList, isWaiting) ||
                                _dialogueChoices.front()->Host().ActiveSelf());
}

// The flag keeps the event until a wait takes it, while the stream reaches only those who listen
// now. Two triggers before a wait count as one.
void TutorialManager::TriggerCustomEvent() {
  _hasCustomEvent = true;
  _subjectCustomEvent.Publish({});
}

Task<> TutorialManager::WaitForCustomEventAsync() {
  return WaitInScriptAsync([this] { return std::exchange(_hasCustomEvent, false); });
}

Task<> TutorialManager::WaitInScriptAsync(std::function<bool()> isOver) {
  int run = _treeController->RunNumber();
  // The run number is compared first, so isOver isn't asked for a stopped script, and a custom
  // event isn't used up by it.
  co_await Until([&] { return run != _treeController->RunNumber() || isOver(); });
  if (run != _treeController->RunNumber()) throw Cancelled();
}

const TutorialNavi::TutorialList* TutorialManager::GetNaviInfo(const std::string& naviId) const {
  auto& entries = _tutorialNavi->tutorialList;
  auto found = std::ranges::find(entries, naviId, &TutorialNavi::TutorialList::_tutorialID);
  return found == entries.end() ? nullptr : &*found;
}

// Each kind of statement picks its own Stage; those without one fall to Stage(Statement), which
// ends at once. Stage takes its statement by value because the task outlives this call.
Task<> TutorialManager::OnSubtitlesRequest(AnyStatement statement) {
  Staging::PlaySound(statement);
  return std::visit([this](auto& any) { return Stage(any); }, statement);
}

Task<> TutorialManager::Stage(SayStatement line) { return Stage(TutorialDialogueStatement{std::move(line)}); }

Task<> TutorialManager::Stage(TutorialDialogueStatement line) {
  using enum E_DIALOGUE_TARGET_DESCRIPTION;
  auto box = line.DialogueTargetDescription;
  // Places other than the main box are animated alongside the script: nobody waits for the tween,
  // and no tap is needed.
  if (auto place = static_cast<size_t>(box); box != Desc_Main && place < _dialogueRoots.size())
    Staging::CreateTween(line.TweenId(), _dialogueRoots[place]).Forget();
  if (line.IsHiding()) co_return _tutorialDialogue->Hide();
  if (box == Desc_Sub) Ui::Text(_subText, DialogueLocalize::Get(line.DialogueKey));
  if (box == Desc_Sub_Location) Ui::Text(_subLocationText, DialogueLocalize::Get(line.DialogueKey));
  if (box != Desc_Main) co_return;

  auto* navi = GetNaviInfo(line.TutorialNaviId);
  auto anchor = navi ? navi->_anchor : Anchored::middle;
  // The anchor is 1 for top, 0.5 for middle and 0 for down. With top and a _dialogueBoxY of -200,
  // the box's middle lies 200 below the upper edge. Without an entry it stands in the middle.
  _tutorialDialogue->Place(anchor == Anchored::top    ? 1
                           : anchor == Anchored::down ? 0
                                                      : 0.5f,
                           navi ? navi->_dialogueBoxY : 0);
  // A statement without a text only moves the box, and the script goes on at once.
  if (line.DialogueKey.empty()) co_return;
  if (auto battle = BattleManager::Instance()) battle->UI->ShowTutorialSkipButton();
  co_await _tutorialDialogue->ShowAsync(line, _subjectNext);
}

Task<> TutorialManager::Stage(FocusStatement focus) {
  auto* navi = GetNaviInfo(focus.TutorialNaviId);
  if (!navi) co_return LogError("tutorialList has no entry {}", focus.TutorialNaviId);
  // A copy and not a reference, since CleanUp may empty the list during the wait below.
  auto spotlight = _activatedFocusList[focus.TutorialNaviId];
  if (!spotlight && focus.FocusType == E_FOCUS_TYPE::Focus_Show) {
    auto target = co_await FindTargetAsync(navi->_rect);
    if (!target) co_return LogWarning("the lesson finds no {}", navi->_rect);
    auto* pressed = TutorialNavi::Find(navi->_targetButton);
    spotlight = Instantiate(*_focusObjectAsset, &Host()).Get<TutorialFocus>();
    spotlight->Host().SetSiblingIndex(0);
    spotlight->Initialize(target, pressed ? pressed->Get<Button>() : nullptr);
    _activatedFocusList[focus.TutorialNaviId] = spotlight;
  }
  // Waiting for or hiding a spotlight that was never shown does nothing, so a missing target
  // doesn't hold up the script.
  if (!spotlight) co_return;
  switch (focus.FocusType) {
    case E_FOCUS_TYPE::Focus_Show:
      // For a spotlight that is already there, showing it again only switches the hand.
      co_return focus.ShowPress ? spotlight->ShowPress() : spotlight->HidePress();
    case E_FOCUS_TYPE::Focus_Wait:
      co_return co_await spotlight->WaitForPressAsync();
    case E_FOCUS_TYPE::Focus_Hide:
      _activatedFocusList.erase(focus.TutorialNaviId);
      spotlight->Host().Destroy();
  }
}

// What the last press has set off may still be under way. Null for an element that doesn't come.
Task<Ptr<Rectangle>> TutorialManager::FindTargetAsync(std::string path) {
  constexpr float calmSeconds = 0.25f, patience = 2;
  Ptr<Rectangle> target;
  float calm = 0;
  auto guard = Finally([this] { Ui::Hide(_guard); });
  // Time counts only while no popup covers the target and input isn't blocked; otherwise it starts
  // again from 0. With a target 0.25 seconds are enough, without one the search gives up after 2.
  co_await WaitInScriptAsync([&] {
    if (!target || !target->Host().ActiveInTree()) target = TutorialNavi::Find(path);
    bool isCovered = target && IsUnderPopup(*target, Host());
    // The guard gives way while a popup covers the target, or the player could not close it.
    Ui::Show(_guard, !isCovered);
    if (isCovered) _tutorialDialogue->Hide();
    calm = isCovered || InputBlockController::IsBlocking() ? 0 : calm + Time::UnscaledDelta();
    return calm >= (target ? calmSeconds : patience);
  });
  // Looked up once more, since the first match may have changed while the screen settled.
  co_return TutorialNavi::Find(path);
}

// A tap on the speech box takes the first option.
Task<int> TutorialManager::OnMultipleChoiceRequest(MultipleChoiceRequest request) {
  Staging::ChoiceButtons choice(_dialogueChoices, request);
  bool isPassed = false;
  EventSystem::Renew(_tutorialDialogue->Host());  // a double tap that ended the line before is no answer
  // Declared after the flag, so that the subscription ends before the flag it writes to.
  ScopedSubscription taps = _subjectNext.Subscribe([&] { isPassed = true; });
  co_await WaitInScriptAsync([&] { return isPassed || choice.IsAnswered(); });
  co_return choice.Answer();
}

}  // namespace Korvane
