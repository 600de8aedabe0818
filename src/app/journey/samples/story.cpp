/*
 * Registers samples of the dialogue scene and of the nickname popups. Two of the dialogues come
 * from the first rows of the story tables, so those tables must not be empty.
 */
#include "app/journey/samples/samples.h"
#include "master/story_masters.h"
#include "popups/nickname/popup_nickname.h"

namespace Korvane {
namespace {

// The dialogue lambdas return nothing, while the popup ones hand back a task.
[[maybe_unused]] const bool storySamples = AddSamples({
    {"ScDialogue", [] { SceneMove::ToDialogue("Prologue_1"); }},
    {"ScDialogue event", [] { SceneMove::ToDialogue(EventStoryMaster::GetList().front()->Dialogue); }},
    {"ScDialogue hero", [] { SceneMove::ToDialogue(RevenantStoryMaster::GetList().front()->DialogueIntro); }},
    {"PopupCreateNickName", [] { return ShowSample<PopupCreateNickName>(); }},
    {"PopupChangeNickName", [] { return ShowSample<PopupChangeNickName>(SampleUser()); }},
});

}  // namespace
}  // namespace Korvane
