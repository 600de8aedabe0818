/*
 * Plays one dialogue script: its folder is found through the story masters, the tree is loaded,
 * and the tree controller runs it with this view as its actor. Statements arrive at
 * OnSubtitlesRequest, which passes each to the Stage overload for its type, while choices arrive
 * at OnMultipleChoiceRequest. Taps and the auto play toggle share _subjectNext, which moves the
 * text on. The script's end and the skip button both publish its name on _subjectSkip, from which
 * the presenter goes on.
 */
#include "scenes/story/sc_dialogue_view.h"

#include "api/user/login_use_case.h"
#include "popups/nickname/popup_nickname.h"
#include "scenes/dialogue/dialogue_script.h"
#include "scenes/dialogue/staging.h"
#include "scenes/scene_kit.h"

namespace Korvane {

REGISTER_COMPONENT(ScDialogueView);

namespace {

// The enum's value is the index, so the parts must be listed in the enum's order; at() throws for
// a place that has none.
template <class Part, class Enum>
Part& PartAt(std::vector<Part>& parts, Enum place) {
  return parts.at(static_cast<size_t>(place));
}

// Scripts lie in a folder for each chapter or hero.
std::optional<int> GroupOfScript(const std::string& name) {
  auto has = [](std::string_view text, std::string_view part) { return text.find(part) != text.npos; };
  // A prologue part needs no row of its own: a name with "Prologue" in it takes the Group of the
  // first main story whose script has it too, even if an exact match stands further down.
  for (auto& row : MainStoryMaster::GetList())
    if (row->Dialogue == name || (has(name, "Prologue") && has(row->Dialogue, "Prologue"))) return row->Group;
  for (auto& row : EventStoryMaster::GetList())
    if (row->Dialogue == name) return row->Group;
  for (auto& row : RevenantStoryMaster::GetList())
    if (row->DialogueIntro == name) return row->CharKey;
  return std::nullopt;
}

// That part of the prologue asks for the name.
bool MustBeWatched(const std::string& name) {
  auto prologues = PrologueNames();
  // With the names "A;B;C" this is B; with fewer than two names the fixed one stands in.
  return name == (prologues.size() > 1 ? prologues[1] : "Prologue_2_1");
}

}  // namespace

std::vector<std::string> PrologueNames() {
  return Split(GlobalConfigMaster::GetString("PrologueNames", ""), ';');
}

Task<> ScDialogueView::InitializeAsync(std::string dialogueName) {
  BindButtons();
  return StartDialogue(std::move(dialogueName));
}

void ScDialogueView::BindButtons() {
  // Switching auto play on also acts as one tap: a line still being typed is shown whole, a
  // finished one ends.
  _autoPlay->Changes()
      .Subscribe([this](bool isOn) {
        _isAutoPlay = isOn;
        if (isOn) _subjectNext.Publish({});
      })
      .AddTo(*this);
  OnTap(_nextPlay, this, [this] { _subjectNext.Publish({}); });
  OnTap(_skipPlay, this, &ScDialogueView::Skip);
  Ui::Picture(_skipImage, {"Atlas_IncludeBuild", "Icon_Skip"});
}

void ScDialogueView::SetDimmed(bool isShow) { Ui::Show(_dimmed, isShow); }

Task<> ScDialogueView::StartDialogue(std::string dialogueName) {
  auto group = GroupOfScript(dialogueName);
  // The presenter catches this runtime_error and leaves the scene, or goes on with the prologue
  // for a new player.
  if (!group) throw std::runtime_error(dialogueName + " is the script of no story");
  auto tree = co_await LoadDialogueScriptAsync(
      fmt::format("Prefabs/UI/Dialogue/Scripts/{}/{}", *group, dialogueName));
  _dialogueName = dialogueName;
  Ui::Show(_autoPlay, !MustBeWatched(dialogueName));
  Ui::Show(_skipPlay, !MustBeWatched(dialogueName));
  PlayAsync(std::move(tree)).Forget();
}

Task<> ScDialogueView::PlayAsync(DialogueTree tree) {
  auto wayOut = Finally([this] { Ui::Show(_skipPlay); });  // also of a script that fails
  if (!co_await _treeController->PlayAsync(std::move(tree), this)) co_return;
  co_await Delay(1);
  // During the delay the view may be destroyed or the skip button tapped. Skip has then published
  // the name already, and a second time would end the story twice.
  if (Alive() && !_isSkip) _subjectSkip.Publish(_dialogueName);
}

void ScDialogueView::Skip() {
  _isSkip = true;
  _treeController->Stop();
  // Comes last, since the listener may destroy this stage: in the prologue, EndAsync leads to
  // SetView, which does so before the next part.
  _subjectSkip.Publish(_dialogueName);
}

Task<> ScDialogueView::OnSubtitlesRequest(AnyStatement statement) {
  SetDimmed(false);
  Staging::PlaySound(statement);
  return std::visit([this](auto& any) { return Stage(any); }, statement);
}

// ── Lines ──

Task<> ScDialogueView::Stage(SayStatement line) {
  using enum E_DIALOGUE_TARGET_DESCRIPTION;
  auto box = line.DialogueTargetDescription;
  bool isOpen = _openBox == box;
  // A main box that is already open isn't tweened again, so lines spoken in a row don't replay its
  // opening. The other boxes are tweened for each line.
  if (line.IsHiding() || box != Desc_Main || !isOpen)
    Staging::CreateTween(line.TweenId(), PartAt(_dialogueRoots, box)).Forget();
  if (line.IsHiding()) {
    if (isOpen) _openBox.reset();
    co_return;
  }
  if (box == Desc_Main) ShowSpeaker(line);
  if (box == Desc_Main || box == Desc_Narration) {
    // With Desc_Main open and a Desc_Narration line coming, a copy of the line turned into
    // Dialogue_Hide closes the main box and resets _openBox before narration takes it.
    if (_openBox && !isOpen) {
      auto other = line;
      other.DialogueTargetDescription = *_openBox;
      other.DialogueSayType = E_DIALOGUE_SAY_TYPE::Dialogue_Hide;
      co_await Stage(other);
    }
    _openBox = box;
    co_return co_await ReadAsync(box == Desc_Main ? _mainText : _narrationText, line);
  }
  // These boxes only get their text: no tap is awaited and _openBox stays as it is, so they can
  // stand beside speech or narration.
  Ui::Text(box == Desc_Sub            ? _subText
           : box == Desc_Sub_Location ? _subLocationText
                                      : _centerText,
           DialogueLocalize::Get(line.DialogueKey));
}

void ScDialogueView::ShowSpeaker(const SayStatement& line) {
  for (int side = 0; auto& name : _dialogueNames) {
    // Direction 0 picks the first name and 1 the second; a line with an empty RevenantNameKey
    // hides both.
    bool isSpeaker = side++ == static_cast<int>(line.DescriptionDirection) && !line.RevenantNameKey.empty();
    Ui::ShowBlockOf(name, isSpeaker);
    if (isSpeaker) Ui::Text(name, line.SpeakerName());
  }
}

// The first tap shows the whole line, the second ends it.
Task<> ScDialogueView::ReadAsync(Ptr<TypewriteText> text, SayStatement line) {
  bool isRead = false;
  ScopedSubscription taps = _subjectNext.Subscribe([&] { isRead = !text->CompleteTypewriting(); });
  text->StartTypewritingAsync(DialogueLocalize::Get(line.DialogueKey), 1, false).Forget();
  co_await While([&] { return text->IsTypewriting(); });
  Ui::Show(_typewriteEnd);
  co_await WaitForPlayerAsync([&] { return isRead; }, line.AutoPlayTime);
  Ui::Hide(_typewriteEnd);
}

Task<> ScDialogueView::WaitForPlayerAsync(std::function<bool()> hasActed, float autoPlayTime) {
  float waited = 0;
  // Time adds up only while auto play is on. With an autoPlayTime of 2 and checks 0.5 apart, the
  // fourth ends the wait; switching auto play off holds the count and doesn't clear it.
  co_await Until([&] { return hasActed() || (_isAutoPlay && (waited += Time::Delta()) >= autoPlayTime); });
}

Task<int> ScDialogueView::OnMultipleChoiceRequest(MultipleChoiceRequest request) {
  Staging::ChoiceButtons choice(_dialogueChoices, request);
  // The last option's AutoPlayTime counts for the whole choice, so the request needs at least one
  // option.
  co_await WaitForPlayerAsync([&] { return choice.IsAnswered(); }, request.options.back().first.AutoPlayTime);
  co_return choice.Answer();
}

// ── Figures ──

Task<> ScDialogueView::Stage(ActorStatement actor) {
  using enum E_DIALOGUE_ACTOR_TYPE;
  auto type = actor.DialogueActorType;
  if (type == Character_Show) co_await CreateActor(actor);
  if (type != Character_Hide) {
    if (!_currentActor) co_return LogError("Actor가 없습니다. Character_Show부터 해야 합니다.");
    if (type != Character_Face_Animation) _currentActor->SetAnimation(EnumName(actor.Animation), true);
    _currentActor->AddAnimation(1, EnumName(actor.FaceAnimation), true);
  }
  if (type == Character_Show || type == Character_Hide)
    co_await Staging::CreateTween(actor.TweenId(), PartAt(_actorRoots, actor.DialogueTargetSpine));
}

Task<> ScDialogueView::CreateActor(ActorStatement actor) {
  auto& figures = _actorList.at(static_cast<size_t>(actor.DialogueTargetSpine));
  // Figures are kept by place: an actor who returns to the same place is taken from the list,
  // while one who appears at another is loaded anew there.
  auto known = std::ranges::find_if(figures, [&](auto& each) { return each->SpineName == actor.ActorName; });
  auto figure = known == figures.end() ? nullptr : *known;
  if (!figure) {
    figure = co_await SpineExtension::LoadSpineAsync(PartAt(_actorRoots, actor.DialogueTargetSpine),
                                                     actor.ActorName);
    figures.push_back(figure);
  }
  for (auto& each : figures) Ui::Show(each, each.Get() == figure.Get());
  _currentActor = figure;
  co_await figure->InitializeAsync(actor.ActorName, true, false, nullptr, E_Scene::Invalid);
  // The view may have been destroyed during the loading; throwing keeps the calling Stage from
  // going on with its members.
  if (!Alive()) throw Cancelled();
}

// ── The stage ──

Task<> ScDialogueView::Stage(EffectStatement effect) {
  using enum E_DIALOGUE_EFFECT_TYPE;
  auto type = effect.DialogueEffectType;
  auto layer = PartAt(_effectRoots, effect.DialogueTargetEffect);
  if (type == Etc_Dim_FadeIn || type == Etc_Dim_FadeOut) return Staging::CreateTween(EnumName(type), layer);
  layer->Need<CanvasGroup>().alpha = type == Etc_Dim_Show ? 1 : 0;
  return Task<>::FromResult();
}

Task<> ScDialogueView::Stage(CommonStatement change) {
  // The targets' enums differ by case but all index _commonRoots, so their values must agree on
  // the parts. Each prepare function copies change, as it may run after this call has returned.
  auto play = [&](auto target, std::function<void(TweenAnimation&)> prepare) {
    return Staging::CreateTween(EnumName(change.DialogueCommonType), PartAt(_commonRoots, target),
                                change.Duration, std::move(prepare));
  };
  switch (change.DialogueCommonType) {
    case E_DIALOGUE_COMMON_TYPE::Common_Color:
      return play(change.DialogueTargetColor, [this, change](auto& tween) {
        tween.endColor = change.TargetColor;
        if (change.DialogueTargetColor == E_DIALOGUE_TARGET_COLOR::Spine)
          tween.target = _currentActor->Spine()->Host();
      });
    case E_DIALOGUE_COMMON_TYPE::Common_Move:
      return play(change.DialogueTargetMove,
                  [change](auto& tween) { tween.endValue = {change.TargetPosition, 0}; });
    case E_DIALOGUE_COMMON_TYPE::Common_Scale:
      return play(change.DialogueTargetScale,
                  [change](auto& tween) { tween.endValue = {change.TargetScale, 1}; });
    case E_DIALOGUE_COMMON_TYPE::Common_Shake_Small:
    case E_DIALOGUE_COMMON_TYPE::Common_Shake_Big:
      return play(change.DialogueTargetShake, [change](auto& tween) { tween.vibrato = change.Vibrato; });
    case E_DIALOGUE_COMMON_TYPE::Common_Image:
      break;
  }
  return ShowImageAsync(change);
}

Task<> ScDialogueView::ShowImageAsync(CommonStatement change) {
  auto root = PartAt(_commonRoots, change.DialogueTargetImage);
  Ui::Show(root);
  Ptr image = root->Get<Image>();
  if (!image) co_return;
  image->SetEnabled(true);
  if (change.TargetAtlas.empty()) co_return co_await UIExtension::LoadSpriteAsync(image, change.TargetImage);
  auto sign = HoldLoadingSign();
  co_await UIExtension::LoadIconAsync(image, {change.TargetAtlas, change.TargetImage});
}

// ── A new player ──

Task<> ScDialogueView::NameAndLogInAsync() {
  if (UserDataUseCase().GetModel()) co_return;
  // Nobody plays without a name: the back key only brings the question again.
  while ((co_await OpenPopupAsync<PopupCreateNickName>()).empty()) {
  }
  // Only a login that gives true leads out. After a failed or false one the next tap tries again,
  // without asking for the name a second time.
  while (true) {
    auto login = LoginUseCase::LoginAsync();
    co_await Until([&] { return login.Done(); });
    if (!login.Failed() && login.Get()) co_return;
    login = {};  // which tells the player of its failure; his next tap tries again
    Ui::Show(_typewriteEnd);
    co_await NextOf(_subjectNext);
  }
}

}  // namespace Korvane
