#pragma once

#include "battle/hud/relic_lists.h"
#include "battle/popups/popup_battle_result.h"

namespace Korvane {

class PopupCharacterCard : public Component {
  COMPONENT(PopupCharacterCard, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<GradeStarIconView>, _starIconView),
           (Ptr<WeaponIconView>, _weaponIconView), (Ptr<Label>, _characterName),
           (Ptr<Label>, _characterLevel))
 public:
  Task<> InitializeAsync(Shared<DataCharacterHero> hero);
};

// A relic, or a skill of the invasion event, with all that there is to say of it.
class PopupBattleResultSkill : public Component {
  COMPONENT(PopupBattleResultSkill, Component)
  SETTINGS((Ptr<UITypeSetting>, _relicType),  // by grade
           (Ptr<RelicIconViewItem>, _relicItem), (Ptr<Label>, _relicName), (Ptr<Label>, _relicLevel),
           (Ptr<Label>, _relicDesc), (Ptr<Label>, _relicDesc2), (Ptr<UITypeSetting>, _relicStep))
 public:
  RelicIconViewItem* RelicItem() const { return _relicItem.Get(); }
  Task<> InitializeAsync(Shared<DataHeroSkill> heroSkill);
  Task<> InitializeAsync(InvasionSkillData invasionSkill);

 private:
  void ShowTexts(const DataHeroSkill& skill);
};

// A run in figures.
struct BattleRecord {
  std::string PlayTime;  // as it is shown
  int SoulLevel = 0;
  int HitCount = 0;  // hits taken
  int EnemyCount = 0;
  E_WorldType WorldType{};
};

class PopupBattleResultRecord : public Component {
  COMPONENT(PopupBattleResultRecord, Component)
  SETTINGS((Ptr<PopupCharacterCard>, _mainCharacter), (Ptr<PopupCharacterCard>, _subCharacter),
           (Ptr<Object>, _soulLevelTrans), (Ptr<Object>, _waveInfoTrans), (Ptr<Label>, _playTime),
           (Ptr<Label>, _soulLevel), (Ptr<Label>, _killEnemyTitle), (Ptr<Label>, _killEnemyCount),
           (Ptr<Label>, _hitCount), (Ptr<Label>, _waveInfo), (Ptr<PopupBattleResultDurirudeView>, _pointInfo))
 public:
  // The partner may be null.
  Task<> InitializeAsync(Shared<DataCharacterHero> main, Shared<DataCharacterHero> sub, BattleRecord record);
};

// The record of the run that is just over, and what the player gained in it.
class PopupBattleData final : public PopupBase {
  COMPONENT(PopupBattleData, PopupBase)
  SETTINGS((Ptr<PopupBattleResultRecord>, _recordTab), (Ptr<BattleResultRelicListView>, _skillTab))
 public:
  Task<> ShowAsync(BattleRecord record);

 private:
  Task<> FillAsync(BattleRecord record);
};

}  // namespace Korvane
