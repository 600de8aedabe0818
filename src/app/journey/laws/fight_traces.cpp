#include "app/journey/laws/fight_traces.h"

#include "app/journey/screen_reader.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/go_character_pet.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/go_portal.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/hud/battle_level_up_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_gauge_bars.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/input/touch_control_view.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/time_effects/time_effect_manager.h"
#include "engine/core/loop.h"
#include "engine/templates/object_pool.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"

namespace Korvane {
namespace {

bool IsShown(const Visual& visual) {
  auto* graphic = dynamic_cast<const Graphic*>(&visual);
  if (graphic && (graphic->color.a <= 0 || dynamic_cast<const TouchArea*>(graphic))) return false;
  return CanvasGroup::On(visual.Host()).alpha > 0;
}

std::vector<const Object*> SeenIn(const BattleManager& battle) {
  std::vector<const Object*> seen;
  for (auto* visual : WorldVisual::Active())
    if (!visual->IsBlank() && !visual->IsInCanvas()) seen.push_back(&visual->Host());
  battle.UI->Host().ForEachInChildren<Visual>(false, [&](Visual& visual) {
    if (IsShown(visual)) seen.push_back(&visual.Host());
  });
  return seen;
}

template <class... Owners>
bool IsPartOf(const Object& object) {
  return (object.GetInParents<Owners>() || ...);
}

bool IsBelow(const Object& object, std::initializer_list<std::string_view> names) {
  for (auto* above = &object; above; above = above->Parent())
    if (std::ranges::find(names, above->Name()) != names.end()) return true;
  return false;
}

// What is seen of a state that still holds its character.
bool ShowsState(const Object& object) {
  auto* character = object.GetInParents<GoCharacterBase>();
  if (!character || !character->TimeEffect()) return false;
  return std::ranges::any_of(character->TimeEffect()->CurrentEffects(), [&](auto& effect) {
    return effect->Data->Master->AttachEffect.ends_with("/" + object.Name());
  });
}

// What may come in a fight, and stay or go by itself: fighters where no door leads on, with the mark below one,
// companions, the room's own things, shots that fly on, the bars of what has been hit, buffs and penalties that
// last, a flag that a tag skill has planted and what it gives, and what the player touches.
bool MayStay(const Object& object, const BattleManager& battle) {
  auto* pooled = object.GetInParents<PooledObject>();
  if (pooled && pooled->Host().Get<GoCharacterBase>()) return true;  // himself, and no effect on him
  auto* levels = object.GetInParents<BattleLevelUpView>();
  if (levels && levels->IsCounting()) return true;  // each level takes its time
  auto penalty = battle.UI->DeathCallIcon();
  return (penalty && object.IsWithin(*penalty)) || ShowsState(object) ||
         IsBelow(object, {"ControlMark", "LightFog", "FieldObject", "Army_Flag", "RallyAura"}) ||
         IsPartOf<GoCharacterPet, GoAutoRotation, GoDoor, GoPortal, GoDropItem, GoGimmickBase, GoMissileBase,
                  GoTargeting, GaugeBarBase, GaugeBarDash, ChargeSkillBar, BattleBuffIconView,
                  HeroTagButtonsView, TouchControlView, Tarsel::PopupRoot>(object);
}

}  // namespace

void FightTraces::Remember(const BattleManager& battle) {
  _before.clear();
  _since.clear();
  for (auto* object : SeenIn(battle)) _before.insert(object->Id());
}

std::string FightTraces::Find(const BattleManager& battle) {
  constexpr int interval = 15;  // frames from one look to the next, until there is something to watch
  if (_since.empty() && ++_frames % interval != 0) return {};
  constexpr double patience = 4;  // seconds
  std::map<Trace, std::string> traces;
  for (auto* object : SeenIn(battle)) {
    if (_before.contains(object->Id()) || MayStay(*object, battle)) continue;
    auto* pooled = object->GetInParents<PooledObject>();
    traces.emplace(Trace(object->Id(), pooled ? pooled->Use() : 0), PathOf(*object));
  }
  if (auto pause = battle.UI->Pause(); pause && !IsShown(*pause->Host().GetInChildren<Visual>(true)))
    traces.emplace(Trace(), "a hidden interface");
  for (auto team : {E_Team::Player, E_Team::Enemy})
    if (BattleTime::GetTimeScale(team) != 1) traces.emplace(Trace(0, 1), "time that doesn't run as usual");

  std::erase_if(_since, [&](auto& known) { return !traces.contains(known.first); });
  std::string stale;
  for (auto& [trace, name] : traces)
    if (Time::Now() - _since.try_emplace(trace, Time::Now()).first->second >= patience)
      stale += (stale.empty() ? "" : ", ") + name;
  return stale;
}

}  // namespace Korvane
