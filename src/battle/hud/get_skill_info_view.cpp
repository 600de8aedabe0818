/*
 * Shows gained skills one at a time from a queue. ShowAsync adds to the queue and starts a single
 * run of ShowAllAsync, which later callers join.
 */
#include "battle/hud/get_skill_info_view.h"

#include "battle/hud/battle_notification_view.h"
#include "common/sound/sound_extension.h"
#include "data/skills/data_hero_skill.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(GetSkillInfoView);

Task<> GetSkillInfoView::ShowAsync(Skill skill) {
  if (skill) Add(std::move(skill));
  // Whoever comes while they are being shown waits for the same end.
  if (!_showing || _showing.Done()) _showing = ShowAllAsync();
  auto showing = _showing;
  co_await showing;
}

Task<> GetSkillInfoView::ShowAllAsync() {
  while (!_queue.empty()) {
    auto skill = _queue.front();
    _queue.pop_front();
    // Instant heals are dropped without a popup.
    if (skill->SkillType == E_HeroSkillType::InstantHeal) continue;
    Host().SetActive(true);
    // Grades count from 1, looks from 0.
    Ui::Look(_typeSetting, skill->Master->Grade - 1);
    Ui::Text(_title, skill->Name());
    co_await UIExtension::LoadIconAsync(_icon, Icon::Of(*skill));
    SoundExtension::Play(E_Se::Ingame_Popup_Appear);
    co_await AppearForAMoment(_tween, _waiting);
    // The view may be gone after the wait, and the queue with it.
    if (!Alive()) co_return;
  }
}

}  // namespace Korvane
