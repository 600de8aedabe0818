/*
 * Animates a label in one of two ways, chosen once at the start: it blends the colour of the whole
 * text, or runs passes over its letters. A pass fixes an order, gives each letter its resting look
 * and starts one routine a letter, which writes that letter's look frame by frame. The routines
 * report back through _finished, on which the pass waits before it ends or loops, and from which
 * Progress reads.
 */
#include "ui/text/text_animator.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/loop.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_COMPONENT(TextAnimator);

void TextAnimator::OnStarted() {
  if (!animatorData.textmesh) animatorData.textmesh = Get<Label>();
  if (animatorData.textmesh) Start(animatorData.colorInfo.use ? ChangingColor() : Proceeding()).Forget();
}

Routine TextAnimator::ChangingColor() {
  auto& info = animatorData.colorInfo;
  // Blends from the colour the label has now, not from that of the start, so the shares build on
  // each other: 0.5 in two frames running leaves it three quarters of the way. A duration of 0
  // changes nothing.
  for (float elapsed = 0; elapsed < info.duration;) {
    elapsed += Time::Delta();
    auto now = animatorData.textmesh->color.AsVector();
    float share = info.curve.At(elapsed / info.duration);
    animatorData.textmesh->color = Color::FromVector(now + (info.color.AsVector() - now) * share);
    co_await NextFrame();
  }
}

float TextAnimator::GetDuration() const {
  auto& data = animatorData;
  float longest = data.charColorInfo.use ? data.charColorInfo.duration : 0;
  for (auto* info : {&data.scaleInfo, &data.positionInfo, &data.rotationInfo})
    if (info->use) longest = std::max(longest, info->duration);
  return longest;
}

float TextAnimator::Progress() const {
  if (_letterCount == 0) return 0;
  auto letters = static_cast<float>(_letterCount);
  // The pauses between letters are not counted in the time. Ten letters of 0.5 seconds in sequence
  // make 5 seconds; after 2 of them with five letters finished, the result is 0.5 and not 0.4.
  float duration = GetDuration() * (animatorData.sequence ? letters : 1);
  float timeShare = duration > 0 ? static_cast<float>(Time::Now() - _passStart) / duration : 1;
  return std::min(std::max(timeShare, static_cast<float>(_finished) / letters), 1.0f);
}

std::vector<size_t> TextAnimator::Order() const {
  std::vector<size_t> order(animatorData.textmesh->Letters().size());
  for (size_t i = 0; i < order.size(); ++i) order[i] = i;
  if (animatorData.shuffle)
    for (size_t n = order.size(); n > 1; --n)
      std::swap(order[static_cast<size_t>(Random::Range(0, static_cast<int>(n)))], order[n - 1]);
  return order;
}

Routine TextAnimator::Proceeding() {
  auto& data = animatorData;
  co_await Delay(2);
  do {
    auto text = data.textmesh;
    auto order = Order();
    LetterLook resting;
    // Axes of no length fold a letter to nothing until its first look replaces them.
    if (data.useMaxVisibleCharacter) resting.x = resting.y = {0, 0};
    text->letterLooks.assign(order.size(), resting);
    _finished = 0;
    _letterCount = static_cast<int>(order.size());
    _passStart = Time::Now();
    for (auto index : order) {
      if (index >= text->Letters().size() || text->Letters()[index].code == U' ') {
        // Blanks, and letters lost because the text became shorter meanwhile, count as finished,
        // or the wait below would never end.
        ++_finished;
        continue;
      }
      if (data.sequence)
        co_await CharacterProceeding(index);
      else
        Start(CharacterProceeding(index)).Forget();
      co_await Delay(data.characterDelay);
    }
    co_await Until([&] { return _finished >= _letterCount; });
    co_await Delay(data.waitingTimeAfterLooping);
    // Gives up a frame in each pass, even if the text is empty and no waiting time is set.
    co_await NextFrame();
  } while (data.isLooping);
}

Routine TextAnimator::CharacterProceeding(size_t index) {
  float duration = GetDuration(), elapsed = 0;
  // Runs at least once, so with a duration of 0 the letter gets its final look at once. The last
  // look may lie past the end: 0.5 seconds in frames of 0.2 gives looks at 0.2, 0.4 and 0.6.
  do {
    elapsed += Time::Delta();
    auto& looks = animatorData.textmesh->letterLooks;
    if (index < looks.size()) looks[index] = LookAfter(elapsed);
    if (duration > 0) co_await NextFrame();
  } while (elapsed < duration);
  ++_finished;
}

LetterLook TextAnimator::LookAfter(float elapsed) const {
  auto& data = animatorData;
  LetterLook look;
  auto turn =
      glm::mat3_cast(FromAngles(data.rotationInfo.use ? data.rotationInfo.At(elapsed) : glm::vec3(0)));
  auto scale = data.scaleInfo.use ? data.scaleInfo.At(elapsed) : glm::vec3(1);
  // Dropping the depth of the turned axes makes a letter narrower as it turns away: 60 degrees
  // about the vertical axis leaves half its width.
  look.x = glm::vec2(turn[0]) * scale.x;
  look.y = glm::vec2(turn[1]) * scale.y;
  if (data.positionInfo.use) look.offset = data.positionInfo.At(elapsed);
  auto& color = data.charColorInfo;
  if (color.use) look.color = color.gradient.At(color.duration > 0 ? elapsed / color.duration : 1);
  return look;
}

}  // namespace Korvane
