/*
 * Carries out what a script's statements ask for: their sounds, their tweens and the buttons of a
 * choice. PlaySound sends a name to the sound manager by its type. CreateTween restarts the tweens
 * with an id and ends when the first of them should be over. ChoiceButtons ties buttons and taps
 * to its own lifetime, so its owner reads Answer before letting it go.
 */
#include "scenes/dialogue/staging.h"

#include "core/sound/sound_manager.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/ui/event_system.h"
#include "ui/kit/parts.h"

namespace Korvane::Staging {

void PlaySound(const AnyStatement& statement) {
  // Copies only the Statement part, which each alternative of the variant has as itself or its
  // base, so one lambda serves them all.
  auto [name, type] = std::visit([](const Statement& any) { return any; }, statement);
  if (name.empty()) return;
  auto& sound = SoundManager::Instance();
  if (type == E_SOUND::BGM) sound.PlayBGM(name);
  if (type == E_SOUND::Effect) sound.PlaySe(name);
  if (type != E_SOUND::Voice) return;
  sound.StopVoice();
  // The folder is the name up to its first underscore: "abc_012" is played as "abc/abc_012". A
  // name without one is its own folder, since substr then takes all of it.
  sound.PlayVoice(name.substr(0, name.find('_')) + "/" + name);
}

Task<> CreateTween(std::string tweenId, Ptr<Object> target, float duration,
                   std::function<void(TweenAnimation&)> prepare) {
  auto tweens = TweenAnimation::FindAll(*target, tweenId);
  if (tweens.empty())
    co_return LogError("Tween is null!! tweenId : {}, target : {}", tweenId, target->Name());
  auto& first = *tweens.front();
  for (auto* other : target->GetAll<TweenAnimation>())
    if (other->kind == first.kind) other->Rebuild();  // a box may be hidden while it still comes in
  if (prepare) prepare(first);
  bool isTimed = duration > 0.01f;
  for (auto* tween : tweens) {
    float own = tween->duration;
    if (isTimed) tween->duration = duration;
    tween->Rebuild();
    tween->Restart();
    // With no delay, a duration of 0.02 is completed at once, while 0.05 plays normally.
    if (isTimed && tween->delay + duration < 0.03f) tween->Complete();  // a frame between would be seen
    // Put back so that a later call without a duration finds the tween's own length again.
    tween->duration = own;
  }
  // The first tween's own duration is already restored here, so a timed call must count with its
  // argument: a delay of 0.2 and a duration of 0.5 wait 0.7 seconds.
  co_await Delay(first.delay + (isTimed ? duration : first.duration));
  co_await NextFrame();  // tweens take their last step after tasks
}

// The request needs at least one option, because the first one's index becomes the default answer.
ChoiceButtons::ChoiceButtons(std::vector<Ptr<UIButton>> buttons, const MultipleChoiceRequest& request)
    : _buttons(std::move(buttons)), _first(request.options.front().second) {
  for (auto& option : request.options) {
    int index = option.second;
    if (index >= std::ssize(_buttons)) break;
    // The option's index picks the button, not its position in the list: options 0 and 2 fill the
    // first and third buttons.
    auto& button = _buttons[static_cast<size_t>(index)];
    Ui::Show(button);
    button->SetName(DialogueLocalize::Get(option.first.DialogueKey));
    // The first tap wins, as value_or keeps an earlier choice. The handler holds `this`, so the
    // object mustn't be copied or outlived by its subscriptions.
    button->OnClickEvent().Subscribe([this, index] { _chosen = _chosen.value_or(index); }).AddTo(_taps);
  }
}

ChoiceButtons::~ChoiceButtons() {
  _taps.Clear();
  Ui::ShowOnly(_buttons, -1);
  for (auto& button : _buttons)
    if (button) EventSystem::Renew(button->Host());  // the next choice may follow at once
}

}  // namespace Korvane::Staging
