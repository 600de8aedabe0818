/*
 * Registers the hero screens, all but the mount alignment opened for the first hero of the
 * player's account; without a hero SampleHero throws and the step fails.
 */
#include "app/journey/samples/samples.h"
#include "popups/heroes/popup_equip_mount_align.h"
#include "popups/heroes/popup_revenant_reset.h"
#include "scenes/heroes/sc_equip_list_presenter.h"

namespace Korvane {
namespace {

// SampleHero() stands inside the lambdas because this table is filled at program start, before any
// login. The moves that return nothing are wrapped by Sample into a finished task.
[[maybe_unused]] const bool heroSamples = AddSamples({
    {"ScCharacter", [] { SceneMove::ToCharacter(SampleHero()->Uid, false); }},
    {"ScCharacterInfo", [] { SceneMove::ToCharacterInfo(SampleHero()->HeroGroup()); }},
    {"ScCharacterInfo story", [] { SceneMove::ToCharacterInfo(SampleHero()->HeroGroup(), SampleRewards()); }},
    {"ScCharacterInfoUIOff", [] { SceneMove::ToCharacterInfoUIOff(SampleHero()->HeroGroup()); }},
    {"ScEquipList weapon", [] { return ScEquipListPresenter::OpenAsync(SampleHero(), E_EquipSlot::Weapon); }},
    {"ScEquipList ring",
     [] { return ScEquipListPresenter::OpenAsync(SampleHero(), E_EquipSlot::RingRight); }},
    {"PopupRevenantReset", [] { return ShowSample<PopupRevenantReset>(SampleHero()); }},
    {"PopupEquipMountAlign", [] { return ShowSample<PopupEquipMountAlign>(false, true); }},
});

}  // namespace
}  // namespace Korvane
