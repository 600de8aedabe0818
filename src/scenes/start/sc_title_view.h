/*
 * Declares the title's view, which hands out taps on its start and CS buttons as streams, passing
 * E_Se::Touch along, and leaves what follows a tap to whoever subscribes.
 */
#pragma once

#include "common/sound/sound_extension.h"
#include "engine/ui/label.h"

namespace Korvane {

// The title's texts and buttons.
class ScTitleView : public Component {
  COMPONENT(ScTitleView, Component)
  SETTINGS((Ptr<Label>, _textVersion), (Ptr<Label>, _textUuid10), (Ptr<Button>, _startButton),
           (Ptr<Button>, _csButton), (Ptr<Button>, _debugStartButton))
 public:
  Stream<Unit> OnClickStart() const {
    return ButtonClickEventHelper::OnClickEvent(*_startButton, E_Se::Touch);
  }
  Stream<Unit> OnClickCS() const { return ButtonClickEventHelper::OnClickEvent(*_csButton, E_Se::Touch); }
  void Initialize(const std::string& versionText);
};

}  // namespace Korvane
