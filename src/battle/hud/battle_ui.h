#pragma once

#include "battle/hud/battle_buff_icon_view.h"
#include "battle/hud/battle_damage_text_manager.h"
#include "battle/hud/battle_notification_view.h"
#include "battle/hud/gauge_bar_base.h"
#include "battle/hud/get_skill_info_view.h"
#include "data/enums/game_enums.h"
#include "engine/ui/canvas.h"
#include "framework/presentation/popup/popup_base.h"

namespace Korvane {

// The interface of a battle. It lasts as long as the room, and so does what is tied to it.
class BattleUI : public Component {
  COMPONENT(BattleUI, Component)
  SETTINGS((Ptr<engine::Canvas>, _canvas), (Ptr<BattleBuffIconView>, _buffIconView),
           (Ptr<Tarsel::PopupRoot>, _popuproot), (Ptr<Korvane::GetSkillInfoView>, _getSkillInfoView),
           (Ptr<BattleNotificationView>, _deathCallView), (Ptr<Object>, _deathCallIcon))
 public:
  Subject<> OnPause;         // somebody wants to pause
  Subject<> OnSkipTutorial;  // confirmed

  Object* CanvasRoot() const { return _canvas ? &_canvas->Host() : nullptr; }
  BattleBuffIconView* BuffIconView() const { return _buffIconView.Get(); }
  std::shared_ptr<BattleDamageTextManager> DamageTextManager;

  Tarsel::PopupRoot* PopupRoot() const { return _popuproot.Get(); }  // of popups that belong to the battle
  Korvane::GetSkillInfoView* GetSkillInfoView() const { return _getSkillInfoView.Get(); }
  BattleNotificationView* Notification() const { return _deathCallView.Get(); }
  Object* DeathCallIcon() const { return _deathCallIcon.Get(); }

  // Banners; they end when they are gone.
  Task<> ShowWaveInfoAsync(int waveCount, int enemyCount);
  Task<> ShowWaveBossInfoAsync(std::string name, E_ElementType elementType, bool isLastBoss);
  // 2 or 3 for an offer of that much more worth, 0 for none.
  void SetGradeUpRelic(int gradeUp);
  void UpdateInvasionTimer(const std::string& text);
  void UpdateInvasionStepDescription(const std::string& text);
  void UpdateTutorialInfoView(int current, int target);

  // Bars; each goes back when its owner is gone.
  GaugeBarBase* SpawnEnemyHp(GoCharacterBase& character);
  GaugeBarBase* SpawnBossHp(GoCharacterBase& character);
  GaugeBarBase* SpawnHeroHp(GoCharacterBase& character);
  // Of something that can be broken; `head` is where it floats.
  GaugeBarBase* SpawnBoxHp(Object& head, bool isShield);
  void ReturnHpBar(GaugeBarBase& bar);
};

}  // namespace Korvane
