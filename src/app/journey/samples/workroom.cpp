/*
 * Registers samples of the fusion and conversion scenes and of the popups that propose fusions or
 * show their results. The proposals are worked out from the user's own heroes and equipment, while
 * the single results start from default models of fixed ids. Nothing is fused for them: the
 * outcome comes from a preview.
 */
#include "app/journey/samples/samples.h"
#include "popups/workroom/popup_combine_auto.h"
#include "popups/workroom/popup_combine_results.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {
namespace {

// Proposed anew at each call, so the popup shows what the use case lists at that moment.
HeroFusionBatch SampleHeroSets() { return HeroFusion::Propose(UserCharacterUseCase().GetAll(), 10); }
EquipFusionBatch SampleEquipSets() { return EquipFusion::Propose(UserEquipUseCase().GetAll(), 10); }

// The hero after the fusion is computed from the very model shown as the one before it, so the two
// belong together. For another example it is enough to change the id.
template <class Popup>
Task<> ShowFusedHero(int heroId) {
  auto before = Existing(UserCharacterUseCase().GetDefaultModel(heroId));
  return ShowSample<Popup>(before, Existing(HeroFusion::Preview(*before)));
}

// The counterpart for equipment, with the second model again derived from the first.
template <class Popup>
Task<> ShowFusedPiece(int equipId) {
  auto before = UserEquipUseCase().GetDefaultModel(equipId, 1);
  return ShowSample<Popup>(before, Existing(EquipFusion::Preview(*before)));
}

// With nullptr the scenes open without a chosen piece; the "target" sample passes one.
[[maybe_unused]] const bool workroomSamples = AddSamples({
    {"ScEquipCombine", [] { SceneMove::ToFusion(nullptr); }},
    {"ScConversion", [] { SceneMove::ToConversion(nullptr); }},
    {"ScConversion target", [] { SceneMove::ToConversion(SampleEquip()); }},
    {"PopupCombineAuto", [] { return ShowSample<PopupCombineAuto>(SampleHeroSets()); }},
    {"PopupCombineAuto_Equip", [] { return ShowSample<PopupCombineAuto_Equip>(SampleEquipSets()); }},
    {"PopupCombineResult", [] { return ShowSample<PopupCombineResult>(FusionHeroes{SampleHero()}); }},
    {"PopupCombineResult_Equip",
     [] { return ShowSample<PopupCombineResult_Equip>(HeldEquips{SampleEquip()}); }},
    {"PopupCombineResultOneRarity", [] { return ShowFusedHero<PopupCombineResultOneRarity>(100122); }},
    {"PopupCombineResultOne_Grade", [] { return ShowFusedHero<PopupCombineResultOne_Grade>(100221); }},
    {"PopupCombineResultOneRarity_Equip",
     [] { return ShowFusedPiece<PopupCombineResultOneRarity_Equip>(200123); }},
    {"PopupCombineResultOne_Grade_Equip",
     [] { return ShowFusedPiece<PopupCombineResultOne_Grade_Equip>(200121); }},
});

}  // namespace
}  // namespace Korvane
