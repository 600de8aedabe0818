/*
 * Registers the ready and selection scenes of the game modes, with the popup that announces a new
 * one. Scenes that show a group of levels get the mode's first group or the one last opened.
 */
#include "app/journey/samples/samples.h"
#include "popups/modes/popup_battle_contents_open.h"
#include "scenes/modes/level_groups.h"

namespace Korvane {
namespace {

template <class Group>
std::shared_ptr<Group> SampleGroup(WorldType mode) {
  // Wraps the first level group of the mode in the type its scene expects; at(0) throws if the
  // mode has none.
  return std::make_shared<Group>(LevelGroup::AllOf(mode).at(0));
}

[[maybe_unused]] const bool modeSamples = AddSamples({
    {"ScAbadonReady", [] { SceneMove::ToAbadonReady(SampleGroup<ZedizevData>(WorldType::Zedizev)); }},
    {"ScMaterialReady",
     [] { SceneMove::ToMaterialReady(MaterialData::LastOpened(), MaterialData::ResetTime()); }},
    {"ScSweepClear",
     [] { SceneMove::ToSweepClear(E_Scene::ScMaterialReady, MaterialData::LastOpened()->Selected()); }},
    {"ScTowerSelect", [] { SceneMove::ToTowerSelect(); }},
    {"ScEventInvasionMain", [] { SceneMove::ToEventInvasionMain(); }},
    {"ScEventInvasionReady",
     [] { SceneMove::ToEventInvasionReady(SampleGroup<InvasionData>(WorldType::Invasion)); }},
    {"PopupBattleContentsOpen", [] { return ShowSample<PopupBattleContentsOpen>(E_WorldType::Durirude); }},
});

}  // namespace
}  // namespace Korvane
