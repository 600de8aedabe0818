#include "app/journey/samples/samples.h"
#include "popups/heroes/popup_equip_mount_align.h"
#include "scenes/heroes/sc_equip_list_presenter.h"

namespace Korvane {
namespace {

Task<> OpenSampleSlot(E_EquipSlot slot) {
  auto fill = [slot](ISceneBase& scene) {
    return dynamic_cast<ScEquipListPresenter&>(scene).InitializeEquipListAsync(SampleHero(), nullptr, slot,
                                                                               nullptr);
  };
  return SceneManager::LoadSceneAsync({.presenter = PresenterOf(E_Scene::ScEquipList), .initializer = fill});
}

[[maybe_unused]] const bool heroSamples = AddSamples({
    {"ScCharacter", [] { SceneMove::ToCharacter(SampleHero()->Uid, false); }},
    {"ScCharacterInfo", [] { SceneMove::ToCharacterInfo(SampleHero()->HeroGroup()); }},
    {"ScCharacterInfo story", [] { SceneMove::ToCharacterInfo(SampleHero()->HeroGroup(), SampleRewards()); }},
    {"ScCharacterInfoUIOff", [] { SceneMove::ToCharacterInfoUIOff(SampleHero()->HeroGroup()); }},
    {"ScEquipList weapon", [] { return OpenSampleSlot(E_EquipSlot::Weapon); }},
    {"ScEquipList ring", [] { return OpenSampleSlot(E_EquipSlot::RingRight); }},
    {"PopupEquipMountAlign", [] { return ShowSample<PopupEquipMountAlign>(false, true); }},
});

}  // namespace
}  // namespace Korvane
