/*
 * Declares the rows for story episodes, interface lines, tutorials and the stage directions of
 * dialogues. The order of play is data and not row position: episodes and tutorial steps carry a
 * Group and an Order. Interface lines and stage directions are gathered by a text GroupKey
 * instead.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Episode of the main story.
struct MainStoryMaster : MasterBase<int, MainStoryMaster> {
  // OpenType decides what OpenValue means. With "WorldClear" it is the id of a world, which is how
  // PopupOpenNewGloomrift finds out whether clearing a world opens a story.
  FIELDS((int, Id), (int, Group), (NullableString, ChapterName), (NullableString, BgImage), (int, Order),
         (NullableString, EpisodeName), (int, OpenStoryId), (NullableString, OpenType), (int, OpenValue),
         (NullableString, Dialogue), (int, Reward))
};

// Episode of the event story.
struct EventStoryMaster : MasterBase<int, EventStoryMaster> {
  // Has the columns of MainStoryMaster plus OpenStartDate, which is an int here, unlike the text
  // dates of the shop tables.
  FIELDS((int, Id), (int, Group), (NullableString, ChapterName), (NullableString, BgImage), (int, Order),
         (NullableString, EpisodeName), (int, OpenStoryId), (NullableString, OpenType), (int, OpenValue),
         (int, OpenStartDate), (NullableString, Dialogue), (int, Reward))
};

struct InterfaceDialogueMaster : MasterBase<int, InterfaceDialogueMaster> {
  // Both delays are whole seconds, so half a second cannot be set; only TextSpeed takes fractions.
  FIELDS((int, id), (NullableString, GroupKey), (int, Type), (int, RepeatType), (int, TextStartDelay /*s*/),
         (float, TextSpeed), (int, TextDeleteDelay /*s*/), (NullableString, TitleKey),
         (NullableString, DialogueKey), (NullableString, VoiceGroupKey), (NullableString, SpineAnimation),
         (NullableString, BaseSpineAnimation), (int, Rate), (int, SetTimeFrom), (int, SetTimeTo))
};

struct TutorialMaster : MasterBase<int, TutorialMaster> {
  // IsOptional is an int and not a bool, so its type does not limit it to two values.
  FIELDS((int, Id), (int, Group), (int, Order), (NullableString, SceneName), (int, IsOptional),
         (int, WorldClearCheck), (NullableString, Dialogue), (int, Level))
};

// Stage direction of a dialogue event.
struct DialogueEventMaster : MasterBase<int, DialogueEventMaster> {
  FIELDS((int, id), (NullableString, GroupKey), (NullableString, Action), (int, StartDelay),
         (NullableString, Target), (NullableString, SpawnPoint), (NullableString, LookDirection),
         (NullableString, Animation), (int, ForceAnimation), (NullableString, MovePoint), (int, MoveSpeed),
         (NullableString, NextScript), (NullableString, Effect), (NullableString, InstantDialogue),
         (NullableString, InstantEvent))
};

}  // namespace Korvane
