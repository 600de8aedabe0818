#pragma once

#include "engine/core/loop.h"
#include "engine/object/object.h"
#include "framework/data/config/server_time.h"

namespace Korvane {

// Counts down to a moment of the server's clock.
class RemainTimer : public Component {
  COMPONENT(RemainTimer, Component)
 public:
  // The time left, at once and then each second; with an hour or more at the start, each whole minute of it, so
  // that its end may be noticed that late. Without a callback the end is noticed within a second. Replaces the
  // running count-down.
  void Set(DateTime remainDateTime, std::function<void(TimeSpan)> callBack = {});
  // The moment has come; again at each tick until the next Set or its end.
  Stream<Unit> OnComplete() const { return _subject; }

  // Of whoever waits for the end; a new one takes the place of the last.
  ScopedSubscription Ending;

 private:
  ScopedSubscription _ticks;
  Subject<Unit> _subject;
};

}  // namespace Korvane
