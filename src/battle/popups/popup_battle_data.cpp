/*
 * Fills a popup with the state of the current run: one tab with the heroes and figures, one with
 * the skills collected. ShowAsync holds input while FillAsync reads the party from BattleManager
 * and awaits both tabs in turn, then shows the popup and waits. Invasion runs list their own skill
 * entries; other modes list relics merged by OnePerRelic.
 */
#include "battle/popups/popup_battle_data.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "data/run/data_stage_room_invasion.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(PopupCharacterCard);
REGISTER_COMPONENT(PopupBattleResultSkill);
REGISTER_COMPONENT(PopupBattleResultRecord);
REGISTER_COMPONENT(PopupBattleData);

Task<> PopupCharacterCard::InitializeAsync(Shared<DataCharacterHero> hero) {
  co_await UIExtension::LoadIconAsync(_icon, Icon::PortraitOf(*hero->Master));
  co_await _weaponIconView->InitializeAsync(*hero);
  _starIconView->Initialize(hero->Master->Grade);
  Ui::Text(_characterName, hero->Name());
  Ui::Text(_characterLevel, hero->Level);
}

// ── Skills ──

static void ShowWhereThereIs(const Ptr<Label>& label, std::string text) {
  Ui::Show(label, !text.empty());
  Ui::Text(label, std::move(text));
}

void PopupBattleResultSkill::ShowTexts(const DataHeroSkill& skill) {
  Ui::Text(_relicName, skill.Name());
  ShowWhereThereIs(_relicDesc, skill.Desc());
  ShowWhereThereIs(_relicDesc2, skill.Desc2());
}

Task<> PopupBattleResultSkill::InitializeAsync(Shared<DataHeroSkill> heroSkill) {
  co_await _relicItem->InitializeAsync(heroSkill);
  // Grades count from 1 and looks from 0, so grade 3 takes look 2.
  Ui::Look(_relicType, heroSkill->Master->Grade - 1);
  Ui::Text(_relicLevel, heroSkill->Level);
  ShowTexts(*heroSkill);
}

Task<> PopupBattleResultSkill::InitializeAsync(InvasionSkillData invasionSkill) {
  co_await _relicItem->InitializeAsync(invasionSkill);
  Ui::Show(_relicStep);
  // A LevelUp entry of level 3 takes look 2; the other types take look 0 whatever their level.
  Ui::Look(_relicStep, invasionSkill.Type == E_InvasionSkillType::LevelUp ? invasionSkill.Level - 1 : 0);
  auto row = HeroSkillMaster::Get(invasionSkill.HeroSkillId);
  if (!row) co_return;
  Ui::Hide(_relicLevel);
  ShowTexts(DataHeroSkill(row));
}

// ── Figures ──

Task<> PopupBattleResultRecord::InitializeAsync(Shared<DataCharacterHero> main, Shared<DataCharacterHero> sub,
                                                BattleRecord record) {
  co_await _mainCharacter->InitializeAsync(std::move(main));
  Ui::Show(_subCharacter, sub != nullptr);
  // A run without a second hero hides that card and loads nothing for it.
  if (sub) co_await _subCharacter->InitializeAsync(std::move(sub));

  auto battle = BattleManager::Instance();
  auto type = record.WorldType;
  bool isInvasion = type == E_WorldType::Invasion;
  Ui::Text(_playTime, record.PlayTime);
  Ui::Text(_hitCount, record.HitCount);
  Ui::Show(_soulLevelTrans, type == E_WorldType::Gloomrift || isInvasion);
  Ui::Text(_soulLevel, record.SoulLevel);
  Ui::Text(_killEnemyCount, record.EnemyCount);
  // A goal without progress, such as to survive, leaves the row to the kills.
  auto target = type == E_WorldType::Storehouse ? battle->GetTargetInfo() : BattleManager::TargetInfo();
  if (!target.Progress.empty()) {
    Ui::Text(_killEnemyTitle, target.Title);
    Ui::Text(_killEnemyCount, target.Progress);
  }
  Ui::Show(_waveInfoTrans, isInvasion);
  // The cast gives null when the current room is of another kind; the wave text is then left as it
  // is.
  if (auto* room =
          isInvasion ? dynamic_cast<DataStageRoomInvasion*>(battle->DataMap->CurrentRoom.get()) : nullptr)
    Ui::Text(_waveInfo, fmt::format("{}/{}", room->WaveStepCount(), room->TotalWaveStepCount()));
  bool isTower = type == E_WorldType::Durirude;
  Ui::Show(_pointInfo, isTower);
  if (isTower && _pointInfo) _pointInfo->Initialize();
}

// ── The popup ──

// One of each relic, at the level that all its copies make.
static Relics OnePerRelic(const Relics& skills) {
  Relics relics;
  std::map<std::string, int> copies;
  // The first copy found stands for the relic, so the order of first appearance is kept.
  for (auto& skill : skills)
    if (++copies[skill->Master->HeroSkillId] == 1) relics.push_back(skill);
  // Copies raise only a relic whose first copy is at level 1; another level is shown as it stands.
  for (auto& relic : relics)
    if (relic->Level == 1) {
      relic = relic->Copy();  // what the run has stays as it is
      // Three copies at level 1 give level 3, or 2 where MaxLevel is 2. The inner max keeps the
      // result at 1 even for a MaxLevel of 0.
      relic->Level = std::min(copies[relic->Master->HeroSkillId], std::max(1, relic->Master->MaxLevel));
    }
  return relics;
}

Task<> PopupBattleData::FillAsync(BattleRecord record) {
  auto& party = *BattleManager::Instance()->PlayerManager;
  auto* sub = party.SubHero();
  // Read now, because record is moved into the tab before the type is needed again.
  auto type = record.WorldType;
  co_await _recordTab->InitializeAsync(party.ControlHero()->DataHero, sub ? sub->DataHero : nullptr,
                                       std::move(record));
  if (type != E_WorldType::Invasion) {
    co_await _skillTab->InitializeAsync(OnePerRelic(party.SelectSkills()));
    co_return;
  }
  auto skills = party.InvasionSkills();
  // Puts the LevelUp entries last and keeps the order within both parts.
  std::ranges::stable_partition(skills,
                                [](auto& skill) { return skill.Type != E_InvasionSkillType::LevelUp; });
  co_await _skillTab->InitializeAsync(std::move(skills));
}

Task<> PopupBattleData::ShowAsync(BattleRecord record) {
  auto block = HoldInput();
  co_await FillAsync(std::move(record));
  // Released before the wait, or input would stay held until the popup closes.
  block.Release();
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
