/*
 * Writes a running countdown into a label and splits configured strings into pictures. The
 * countdown lives in a RemainTimer on the label itself, so a second call for the same label uses
 * the same timer. When the time is up, the timer goes first and the caller's onComplete runs after
 * it.
 */
#include "ui/extension/text_extension.h"

#include "common/localization/localize.h"
#include "common/localization/remaining_time.h"
#include "engine/core/text.h"
#include "ui/extension/ui_extension.h"
#include "ui/utility/remain_timer.h"

namespace Korvane {

void TextExtension::SetRemainTimer(Label& text, DateTime remainDateTime, std::string key, std::string textKey,
                                   std::function<void()> onComplete) {
  auto& timer = text.GetOrAdd<RemainTimer>();
  // Subscribed ahead of Set, so that an end raised within Set would be heard as well.
  timer.Ending = timer.OnComplete().First().Subscribe([timer = Ptr(timer), onComplete] {
    if (timer) timer->Destroy();
    if (onComplete) onComplete();
  });
  timer.Set(remainDateTime, [label = Ptr(text), key, textKey](TimeSpan left) {
    auto shown = ToRemainingTimeString(left);
    if (!textKey.empty()) shown = Localize::Get(textKey, {shown});
    if (!key.empty()) shown = std::string(Trim(Localize::Get(key))) + " " + shown;
    if (label) label->text = shown;
  });
}

std::vector<Icon> StringExtension::ToAtlasAndImages(std::string_view text, char separator) {
  auto parts = Split(text, separator);
  std::vector<Icon> icons;
  // Three parts give one icon: at i = 2 the test 3 < 3 fails.
  for (size_t i = 0; i + 1 < parts.size(); i += 2) icons.push_back({parts[i], parts[i + 1]});
  return icons;
}

Icon StringExtension::ToAtlasAndImage(std::string_view text, char separator) {
  auto icons = ToAtlasAndImages(text, separator);
  return icons.empty() ? Icon() : icons[0];
}

}  // namespace Korvane
