/*
 * Shows animated hero figures and lets them speak lines from the dialogue table. The view runs an
 * idle sequence from OnFrame until Play starts something else, and SetAnimation leads back to it.
 * The dialogue view filters lines by group, type and hour, draws one by its rate, and Say hands it
 * to animation, voice and typed text. The timers of a text are gathered in _line, so clearing that
 * drops what was still to come. Initialize greets at once, so _spineView has to be set before it.
 */
#include "ui/figures/character_spine_view.h"

#include "common/localization/localize.h"
#include "common/tables/character_spine_meta.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/server_time.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(UICharacterSpineView);
REGISTER_COMPONENT(UICharacterSpineDialogueView);
REGISTER_COMPONENT(UICharacterStaticSpineDialogueView);

namespace {

// OnFrame steps through indexes 0, 1, 2, 0, so Idle_1 gets two turns for each one of Idle_2.
const std::string idleSequence[] = {"Idle_1", "Idle_1", "Idle_2"};

using Lines = std::vector<Row<InterfaceDialogueMaster>>;

bool IsTimeFor(const InterfaceDialogueMaster& line) {
  int hour = ServerTime::NowDateTime().Hour();
  // The end hour is left out, and an end of 0 means midnight: 18 to 0 is read as 18 <= hour < 24,
  // which fits 23 but not 17.
  return line.SetTimeFrom <= hour && hour < (line.SetTimeTo == 0 ? 24 : line.SetTimeTo);
}

Lines LinesOf(const std::vector<std::string>& groups, E_InterfaceDialogueType type) {
  Lines lines;
  for (auto& line : InterfaceDialogueMaster::GetList()) {
    if (line->Type == static_cast<int>(type) && std::ranges::find(groups, line->GroupKey) != groups.end() &&
        IsTimeFor(*line))
      lines.push_back(line);
  }
  return lines;
}

Lines Repeated(Lines lines, E_InterfaceDialogueRepeatType repeat) {
  std::erase_if(lines, [&](auto& line) { return line->RepeatType != static_cast<int>(repeat); });
  return lines;
}

// By chance, as often as their rates say; null where none has any.
Row<InterfaceDialogueMaster> Pick(const Lines& lines) {
  int sum = 0;
  for (auto& line : lines) sum += line->Rate;
  // With rates 30 and 70, a draw of 45 falls to 15 at the first line and to -55 at the second,
  // which is taken. A draw of 29 falls to -1 at once and takes the first.
  int place = Random::Range(0, sum);
  for (auto& line : lines) {
    place -= line->Rate;
    if (place < 0) return line;
  }
  return nullptr;
}

}  // namespace

Task<> UICharacterSpineView::InitializeAsync(std::string resource, bool haveSkin, bool startIdle,
                                             Ptr<CanvasGroup> canvasGroup, E_Scene scene) {
  if (!_spine) {
    _spine = Host().GetInChildren<SkeletonGraphic>(true);
  }
  _parentCanvasGroup = canvasGroup;
  if (canvasGroup && _spine) _spine->SetAlpha(0);
  // Done before the first await, so the figure can already move while its place and material load.
  Initialize(startIdle);
  SpineName = resource;

  auto places =
      co_await AssetServices::Loader->LoadAsync<CharacterSpineMeta>(CharacterSpineMeta::DefaultPath);
  // A figure without an entry for this scene keeps the place and scale it has.
  if (auto* place = places ? places->Find(scene, resource) : nullptr) {
    if (Host().Rectangle()) Host().Rectangle()->anchoredPosition = place->localPos;
    Host().SetLocalScale({place->localScale, 1});
  }
  std::string material = haveSkin ? "SkeletonGraphicDefault" : "SkeletonGraphicDefaultGrayscale";
  auto loaded = co_await AssetServices::Loader->LoadAsync<Material>("Spine/Character/" + material);
  if (_spine) _spine->material = loaded;
}

void UICharacterSpineView::Initialize(bool startIdle) {
  if (!_spine) return;
  _spine->Initialize();
  if (startIdle) Idle();
}

void UICharacterSpineView::Idle() {
  if (!_spine) return;
  _isIdle = true;
  _idleIndex = 0;
  BeginIdle();
}

// Needs _spine, which the callers check. The animation loops, so it doesn't stop if the next frame
// comes late; _idleTime alone decides when the next one follows.
void UICharacterSpineView::BeginIdle() {
  _idleTime = 0;
  _spine->SetAnimation(0, idleSequence[_idleIndex], true);
}

void UICharacterSpineView::OnFrame() {
  if (!_isIdle || !_spine) return;
  _idleTime += Time::Delta();
  if (_idleTime < SkeletonGraphic::DurationOf(idleSequence[_idleIndex])) return;
  _idleIndex = (_idleIndex + 1) % std::size(idleSequence);
  BeginIdle();
}

void UICharacterSpineView::SetAnimation(std::string name, bool isLoop, std::function<void()> onComplete) {
  auto end = [this, onComplete] {
    Idle();
    if (onComplete) onComplete();
  };
  // Play also returns false without a spine, so a caller who waits for the end is released then
  // too.
  if (!Play(0, name, isLoop, end) && onComplete) onComplete();
}

void UICharacterSpineView::SetAnimationThen(std::string name, std::string idle, bool isLoop,
                                            std::function<void()> onComplete) {
  // Unlike in SetAnimation, _isIdle stays false, so OnFrame leaves the figure alone until Idle is
  // called.
  auto end = [this, idle, onComplete] {
    _spine->SetAnimation(0, idle, false);
    if (onComplete) onComplete();
  };
  if (!Play(0, name, isLoop, end) && onComplete) onComplete();
}

void UICharacterSpineView::AddAnimation(int trackIndex, std::string name, bool isLoop,
                                        std::function<void()> onComplete) {
  // Play calls onEnd unchecked, so an empty onComplete has to be wrapped.
  auto end = [onComplete] {
    if (onComplete) onComplete();
  };
  if (!Play(trackIndex, name, isLoop, end)) end();
}

bool UICharacterSpineView::Play(int track, const std::string& name, bool isLoop,
                                std::function<void()> onEnd) {
  if (!_spine) return false;
  auto* current = _spine->Current(track);
  if (current && current->Animation == name) return false;
  // Otherwise OnFrame would replace the new animation at its next idle change.
  _isIdle = false;
  auto& entry = _spine->SetAnimation(track, name, isLoop);
  // A loop gets no subscription, so its onEnd isn't called. The subscription is tied to this view
  // because the callbacks use it.
  if (!isLoop) entry.Completed.Subscribe([onEnd](Unit) { onEnd(); }).AddTo(*this);
  return true;
}

void UICharacterSpineView::SetColor(Color color) {
  if (_spine) _spine->color = color;
}

void UICharacterSpineView::SetDialogueHide() {
  Host().SetActive(false);
  // A tint from the dialogue would otherwise still be there when the figure is shown again.
  SetColor(Color::white);
}

Task<Ptr<UICharacterSpineView>> SpineExtension::LoadSpineAsync(Ptr<Object> parent, std::string name) {
  auto figure = co_await AssetServices::Loader->LoadAsync<Template>("Spine/Character/Prefab/" + name);
  if (!figure) throw std::runtime_error("there is no figure " + name);
  if (!parent) throw Cancelled();  // its screen is gone
  co_return Instantiate(*figure, parent.Get()).Get<UICharacterSpineView>();
}

Task<> UICharacterSpineDialogueView::InitializeAsync(std::string spine, bool isStartIdle, bool isActive,
                                                     std::vector<std::string> dialogues,
                                                     std::string characterName) {
  // Each call takes a number. If B is asked for while A loads, A holds 1 and _wish is 2, so A's
  // copy is destroyed below and B's stays.
  int wish = ++_wish;
  if (auto old = std::exchange(_spineView, nullptr)) old->Host().Destroy();
  auto figure = co_await SpineExtension::LoadSpineAsync(_spineParent, spine);
  if (wish != _wish) {  // another hero was asked for meanwhile
    if (figure) figure->Host().Destroy();
    co_return;
  }
  _spineView = figure;
  // isActive arrives as haveSkin, so false makes the figure grey.
  if (_spineView)
    co_await _spineView->InitializeAsync(spine, isActive, isStartIdle, nullptr, E_Scene::ScLobby);
  // Stored ahead of Initialize, whose greeting already needs the name for its voice.
  _characterName = std::move(characterName);
  Initialize(std::move(dialogues));
}

void UICharacterSpineDialogueView::Initialize(std::vector<std::string> dialogues) {
  // Dropped even where the new groups have no answers, or a touch would still bring the old ones.
  _clickCharacter.Dispose();
  // The hour is checked here once; later touches draw from this same list.
  auto answers = LinesOf(dialogues, E_InterfaceDialogueType::Touch);
  if (_touch && !answers.empty())
    _clickCharacter = _touch->Clicks().Subscribe([this, answers] { Say(Pick(answers)); }).AddTo(*this);
  Greet(dialogues);
}

void UICharacterSpineDialogueView::Greet(const std::vector<std::string>& dialogues) {
  auto greetings = LinesOf(dialogues, E_InterfaceDialogueType::Greeting);
  auto& used = GameDataManager::Instance().UsedGreetings;
  auto first = Repeated(greetings, E_InterfaceDialogueRepeatType::OnceInRunGame);
  // Counted by group, not by line: once one line of a group was said, its other lines of this
  // repeat type drop out too. The list is GameDataManager's, so that holds across views.
  std::erase_if(first, [&](auto& line) { return std::ranges::find(used, line->GroupKey) != used.end(); });
  if (!first.empty()) {
    auto line = Pick(first);
    Say(line);
    if (line) used.push_back(line->GroupKey);
    return;
  }
  // IsBeingSaid looks at this view as well, and its own last line mustn't bar itself.
  _said = nullptr;
  _line.Clear();  // the last hero's may be still to come
  auto always = Repeated(greetings, E_InterfaceDialogueRepeatType::Forever);
  // A single line is kept even if another view says it, so the hero isn't silent. Of several, all
  // may drop out, and then the text is hidden.
  if (always.size() > 1) std::erase_if(always, IsBeingSaid);
  if (!always.empty())
    Say(Pick(always));
  else if (_typewriteTextRoot)
    _typewriteTextRoot->SetActive(false);
}

// Two heroes who stand side by side don't greet with the same words.
bool UICharacterSpineDialogueView::IsBeingSaid(const Line& line) {
  auto speakers = Object::FindAll<UICharacterSpineDialogueView>();
  // _said outlasts the shown text, so a view's last line still counts here.
  return std::ranges::any_of(speakers, [&](auto* speaker) { return speaker->_said == line; });
}

void UICharacterSpineDialogueView::Say(const Line& line) {
  _said = line;
  if (!line) return;
  if (_spineView) _spineView->SetAnimation(line->SpineAnimation, false);
  if (!line->VoiceGroupKey.empty()) {
    SoundManager::Instance().StopVoice();
    CharacterVoiceManager::Instance().PlaySingleAsync(line->VoiceGroupKey, _characterName).Forget();
  }
  if (_typewriteTextRoot && _typewriteText) ShowText(line);
}

void UICharacterSpineDialogueView::ShowText(const Line& line) {
  // The last line's timer would otherwise hide the new text too early.
  _line.Clear();
  _typewriteText->StopTypewriting();
  auto hide = [this] {
    _typewriteTextRoot->SetActive(false);
    // Also ends the subscription to OnComplete, which would otherwise wait on after the text is
    // gone.
    _line.Clear();
  };
  auto show = [this, line, hide] {
    _typewriteTextRoot->SetActive(true);
    // Subscribed before the typing starts, so that even an immediate end is heard. The order is
    // TextStartDelay, typing, TextDeleteDelay, hide.
    _typewriteText->OnComplete()
        .Subscribe([this, line, hide] { Timer(line->TextDeleteDelay).Subscribe(hide).AddTo(_line); })
        .AddTo(_line);
    std::string text(Trim(Localize::Get(line->DialogueKey)));
    _typewriteText->StartTypewritingAsync(text, line->TextSpeed, true).Forget();
  };
  Timer(line->TextStartDelay).Subscribe(show).AddTo(_line);
}

void UICharacterStaticSpineDialogueView::Initialize(std::vector<std::string> dialogues) {
  // The base class greets at once and animates _spineView, so the figure has to be in place first.
  _spineView = _staticSpineView;
  UICharacterSpineDialogueView::Initialize(std::move(dialogues));
}

}  // namespace Korvane
