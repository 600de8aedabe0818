#pragma once

#include <map>

#include "engine/core/task.h"
#include "framework/presentation/popup/popup_base.h"

namespace Korvane {

// A player who only wants to get on. Each call is one try, and the next call tries something else: whoever
// calls looks at the screen in between.
class Answers {
 public:
  enum class Aim { Home, Victory, Battle };  // the last one is where he left off
  explicit Answers(Aim aim) : _aim(aim) {}

  // Takes a relic, turns a result page, agrees to a download, closes what can be closed.
  Task<> AnswerAsync(Ptr<PopupBase> popup);
  // By the back key; where that does nothing, by whatever can be tapped.
  Task<> LeaveSceneAsync();

 private:
  Task<> AnswerQuestionAsync(Ptr<PopupBase> question);
  Task<> TakeRelicAsync(Ptr<PopupBase> offer, Ptr<Component> confirmButton, size_t tries);
  Task<> CloseAsync(Ptr<PopupBase> popup, size_t tries);
  Task<> TapAnythingAsync(size_t tries);

  Aim _aim;
  std::map<int, size_t> _tries;          // by the id of a popup's or scene's object
  std::map<std::string, int> _declined;  // how often each question got a no
};

}  // namespace Korvane
