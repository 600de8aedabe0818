#pragma once

#include "common/sound/sound_extension.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

// Keeps each choice made on a filter panel in a member of the list, and has the list shown anew.
template <class List, class Choice, class Member>
void FollowChoice(const Stream<Choice>& choices, List* list, Member& member, void (List::*show)()) {
  choices
      .Subscribe([list, &member, show](const Choice& choice) {
        SoundExtension::Play(E_Se::Touch);
        member = static_cast<Member>(choice);
        (list->*show)();
      })
      .AddTo(*list);
}

// The order's toggle is on for ascending.
inline Stream<bool> DescendingOf(const ObjFilterBase& filter) {
  return filter.OnClickSortOrder().Map([](bool isOn) { return !isOn; });
}

}  // namespace Korvane
