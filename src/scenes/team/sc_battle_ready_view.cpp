/*
 * Shows the saved team with its figures and the world's enemies, and holds the choice that is made
 * on the edit panel. A change to a place goes through Choose, which keeps card, name, level,
 * stored hero and the marks in the list in step. CharacterSelected, CharacterSelect and
 * ResetTeamSet only decide what goes into which place. Nothing here saves the choice: it is read
 * through MainChoice and SubChoice.
 */
#include "scenes/team/sc_battle_ready_view.h"

#include "battle/popups/next_run.h"
#include "master/enemy_masters.h"
#include "master/hero_masters.h"
#include "popups/gloomrift/floor_name.h"

namespace Korvane {

REGISTER_COMPONENT(ScBattleReadyView_New);

namespace {

// 0 stands for an empty place, so the comparisons below rely on no hero having that Uid.
int64_t UidOf(const Shared<UserCharacterModel>& hero) { return hero ? hero->Uid : 0; }

}  // namespace

Task<> ScBattleReadyView_New::InitializeAsync(UserTeamModel team, E_Scene sceneType, Row<WorldMaster> world,
                                              std::vector<HeroPtr> heroes) {
  Ui::Text(_title,
           sceneType == E_Scene::ScGloomriftReady ? FloorNameOf(*world) : Localize::Get(world->NameKey));
  Ui::Text(_teamBattlePower, team.GetTotalBattlePower());
  Ui::Price(_btn_Start, NextRun::TicketOf(*world), world->NeedTicketCount);
  ShowEnemies(*world);
  // Comes before ResetTeamSet, whose calls of Choose mark the team in this list.
  _characterListView->Initialize(std::move(heroes), UidOf(team.Main()), UidOf(team.Sub()));
  ResetTeamSet(team);
  // Both are asked for at once, or the partner of a team that was changed meanwhile would come in last.
  std::vector figures{SetCharacterView(_mainCharacterView, team.Main(), false),
                      SetCharacterView(_subCharacterView, team.Sub(), true)};
  co_await WhenAll(figures);
}

// The bosses first, with a mark. The table lists both kinds the other way round.
void ScBattleReadyView_New::ShowEnemies(const WorldMaster& world) {
  struct Foe {
    Row<EnemyMaster> Master;
    bool IsBoss;
  };
  std::vector<Foe> foes;
  // Bosses "a;b" and monsters "c;d" give b, a, d, c. A key without a master is skipped.
  for (bool isBoss : {true, false})
    for (auto& key : Split(isBoss ? world.DisplayBoss : world.DisplayMonster, ';') | std::views::reverse)
      if (auto master = EnemyMaster::GetOrDefault(key)) foes.push_back({master, isBoss});
  Ui::FillCopies(_enemy, foes, [](UIButton& icon, const Foe& foe) {
    icon.SetIcon("Atlas_IconMonster", foe.Master->ThumbnailIcon);
    icon.SetEtc(foe.IsBoss);
  });
}

Task<> ScBattleReadyView_New::SetCharacterView(Ptr<UICharacterSpineDialogueView> figure, HeroPtr hero,
                                               bool isStartIdle) {
  // Without a hero or a skin for his group the figure is hidden and nothing loads.
  auto skin = hero ? HeroSkinMaster::First<&HeroSkinMaster::HeroGroupKey>(hero->HeroGroup()) : nullptr;
  figure->Host().SetActive(skin != nullptr);
  if (!skin) co_return;
  // Only the look follows the worn skin; the lines he speaks come from the group's first skin.
  auto worn = hero->Skin.Master ? hero->Skin.Master : skin;
  co_await figure->InitializeAsync(worn->Spine, isStartIdle, true, Split(skin->LobbySceneDialogue, ';'),
                                   hero->DataCharacter->Master->Name);
}

// ── The choice ──

void ScBattleReadyView_New::Choose(bool isMain, HeroPtr hero) {
  auto& card = isMain ? _mainCardView : _subCardView;
  card->Host().SetActive(hero != nullptr);
  if (hero) card->Initialize(hero);
  Ui::Text(isMain ? _mainName : _subName, hero ? hero->DataCharacter->Name() : "");
  Ui::Text(isMain ? _mainLevel : _subLevel, hero ? fmt::format("Lv. {}", hero->Level) : "");
  (isMain ? _mainCharacter : _subCharacter) = std::move(hero);
  // Has to follow the assignment above, since it reads both places anew.
  _characterListView->MarkTeam(UidOf(_mainCharacter), UidOf(_subCharacter));
}

// With A and B chosen, a tap on A empties the main place, and a tap on C then fills it. With both
// places taken, a third hero changes neither.
void ScBattleReadyView_New::CharacterSelected(const HeroPtr& hero) {
  _btn_Detail->SetButtonType(E_ButtonType::Enable);
  for (auto& card : {_mainCardView, _subCardView}) card->SetSelect(true, true);
  if (UidOf(_mainCharacter) == hero->Uid)
    Choose(true, nullptr);
  else if (UidOf(_subCharacter) == hero->Uid)
    Choose(false, nullptr);
  else if (!_mainCharacter)
    Choose(true, hero);
  else if (!_subCharacter)
    Choose(false, hero);
}

void ScBattleReadyView_New::CharacterSelect(bool isMain, const HeroPtr& hero) {
  // Without this a hero could stand in both places. With A main and B sub, choosing B as main
  // leaves the sub place empty and A out of the team.
  if (UidOf(isMain ? _subCharacter : _mainCharacter) == hero->Uid) Choose(!isMain, nullptr);
  Choose(isMain, hero);
}

void ScBattleReadyView_New::ResetTeamSet(const UserTeamModel& team) {
  Choose(true, team.Main());
  Choose(false, team.Sub());
}

void ScBattleReadyView_New::PressTeamEdit() {
  _isTeamEdit = !_isTeamEdit;
  _btn_Detail->SetButtonType(E_ButtonType::Disable);
  if (!_isTeamEdit)
    for (auto& card : {_mainCardView, _subCardView}) card->SetSelect(false, true);
  // One trigger serves both directions, so the flag and the animator stay in step only if each
  // press changes both.
  _Animator->SetTrigger("TeamEdit");
  if (App::MainMenu) App::MainMenu->ShowHeaderMenu(!_isTeamEdit);
}

}  // namespace Korvane
