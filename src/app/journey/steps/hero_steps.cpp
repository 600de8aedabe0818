/*
 * Compares what a hero screen shows with what comes later. One pair of steps keeps the shown stats
 * and checks them against the hero in battle; the other keeps the direction of the model and
 * checks that it has been turned. The remembered values are globals, so the "remember" step has to
 * come before its "expect".
 */
#include "app/journey/step.h"
#include "battle/room/battle_manager.h"
#include "battle/views/character_3d_view.h"
#include "scenes/heroes/sc_character_view.h"

namespace Korvane {
namespace {

// Battle power, attack, health and defence.
using HeroStats = std::array<int, 4>;

HeroStats rememberedStats;
glm::vec3 rememberedFacing;

template <class T>
T& OnlyOnScreen(const Step& step) {
  // Two views of the type fail the step just as none does, since it would be unclear which is
  // meant.
  auto found = Object::FindAll<T>(false);
  if (found.size() != 1) step.Fail(fmt::format("the screen has no {}", T::Class().name));
  return *found.front();
}

glm::vec3 FacingOfModel(const Step& step) {
  auto* model = OnlyOnScreen<Character3DView>(step).Character();
  if (!model) step.Fail("no model is shown");
  // The model's forward axis after its rotation; unturned it is (0, 0, 1).
  return model->Rotation() * glm::vec3(0, 0, 1);
}

void RememberStats(const Step& step) {
  auto& panel = *OnlyOnScreen<ScCharacterView_New>(step)._characterStatusView;
  // The order must match the list in ExpectStatsInBattle, which goes by index.
  rememberedStats = {panel._battlePower->BaseInt, panel._atk->BaseInt, panel._hp->BaseInt,
                     panel._def->BaseInt};
}

void ExpectStatsInBattle(const Step& step) {
  auto battle = BattleManager::Instance();
  if (!battle) step.Fail("there is no battle");
  auto stats = GetCharacterStatusEntities(*battle->HeroMainData());
  using enum E_CharacterStatus;
  for (size_t i = 0; auto stat : {BattlePower, Attack, Hp, Def}) {
    int shown = rememberedStats.at(i++), used = FindStatus(stats, stat)->Value;
    if (shown != used) step.Fail(fmt::format("{} was shown as {} and is {}", EnumName(stat), shown, used));
  }
}

void ExpectTurned(const Step& step) {
  // A distance of 0.1 between the directions is a turn of nearly 6 degrees, so 3 degrees (0.05)
  // still count as the same.
  if (glm::distance(FacingOfModel(step), rememberedFacing) < 0.1f) step.Fail("it faces the same way");
}

[[maybe_unused]] const bool heroSteps = AddSteps({
    {"remember stats", AtOnce(&RememberStats)},
    {"expect same stats", AtOnce(&ExpectStatsInBattle)},
    {"remember model", AtOnce([](const Step& step) { rememberedFacing = FacingOfModel(step); })},
    {"expect model turned", AtOnce(&ExpectTurned)},
});

}  // namespace
}  // namespace Korvane
