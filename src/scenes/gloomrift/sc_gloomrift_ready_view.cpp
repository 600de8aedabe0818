#include "scenes/gloomrift/sc_gloomrift_ready_view.h"

#include "common/navigation/game_popups.h"
#include "common/sound/sound_extension.h"
#include "core/main_menu/main_menu_manager.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "popups/gloomrift/floor_name.h"
#include "userdata/account/user_recovery_model.h"

namespace Korvane {

REGISTER_COMPONENT(ScGloomriftReadyStarView);
REGISTER_COMPONENT(ScGloomriftReadyView);

void ScGloomriftReadyStarView::Initialize(const UserWorldInfoModel& world, size_t index) {
  _star->Active(index < world.GainStars.size() && world.GainStars[index] ? 1 : 0);
  auto stars = WorldClearMissionMaster::First<&WorldClearMissionMaster::MissionGroup>(
      world.Master()->ClearMissionGroup);
  if (!stars) return;
  _desc->text = Localize::Get(index == 0   ? stars->MissionListText1
                              : index == 1 ? stars->MissionListText2
                                           : stars->MissionListText3);
}

void ScGloomriftReadyView::Initialize(const std::shared_ptr<UserTeamModel>& currentTeam,
                                      std::vector<WorldPtr> worlds, int selectWorldId) {
  _worlds = std::move(worlds);
  auto selected = std::ranges::find(_worlds, selectWorldId, [](auto& world) { return world->WorldId; });
  _selected = selected == _worlds.end() ? 0 : static_cast<size_t>(selected - _worlds.begin());
  _title->text = FloorNameOf(*_worlds.at(_selected)->Master());

  _stageToggle->ToggleWithoutNotify(static_cast<int>(_selected));
  _stageToggle->ChangeToggle.Subscribe([this](int index) { ChangeTab(index); }).AddTo(*this);
  for (int i = static_cast<int>(_worlds.size()); i < _stageToggle->Count(); ++i) _stageToggle->HideToggle(i);
  for (size_t i = 0; i < std::min(_worlds.size(), _stageToggleLocks.size()); ++i)
    _stageToggleLocks[i]->SetActive(!_worlds[i]->IsPreviousClear);

  ShowTeam(currentTeam ? *currentTeam : UserTeamModel());
  auto bind = [this](Button& button, Subject<WorldPtr>& clicks) {
    ButtonClickEventHelper::OnClickEvent(button, E_Se::Touch)
        .Subscribe([this, &clicks] { clicks.Publish(_worlds[_selected]); })
        .AddTo(*this);
  };
  bind(*_startButton->Button(), OnClickStart);
  bind(*_bossDebuffButton, OnClickDebuff);
  bind(*_teamEditButton, OnClickTeamEdit);
  _characterView->Host().SetActive(false);
  _rewardItemBase->Host().SetActive(false);
  ShowDetails();
}

void ScGloomriftReadyView::ShowTeam(const UserTeamModel& team) {
  for (size_t i = 0; i < _characterCardViews.size(); ++i) {
    auto hero = i == 0 ? team.Main() : team.Sub();
    _characterCardViews[i]->Host().SetActive(hero != nullptr);
    if (hero) _characterCardViews[i]->Initialize(hero);
  }
  _teamBattlePower->text = std::to_string(team.GetTotalBattlePower());
}

void ScGloomriftReadyView::ChangeTab(int index) {
  auto place = static_cast<size_t>(index);
  if (place == _selected || place >= _worlds.size()) return;
  if (!_worlds[place]->IsPreviousClear) {
    _stageToggle->ToggleWithoutNotify(static_cast<int>(_selected));
    App::Popup->ShowToastMessage("UI_STAGE_NO_ENTER");
    return;
  }
  _selected = place;
  ShowDetails();
}

void ScGloomriftReadyView::ShowDetails() {
  auto& world = *_worlds[_selected];
  auto& master = *world.Master();
  auto debuffs = Split(master.WarningDebuffIcon, ';');
  std::erase(debuffs, "");
  for (size_t i = 0; i < _bossDebuffs.size(); ++i) {
    _bossDebuffs[i]->Host().SetActive(i < debuffs.size());
    if (i < debuffs.size()) UIExtension::LoadIcon(_bossDebuffs[i].Get(), Icon::Buff(debuffs[i]));
  }
  _bossBattlePower->text = std::to_string(master.WorldBattlePower);
  for (size_t i = 0; i < _starViews.size(); ++i) _starViews[i]->Initialize(world, i);
  ShowRewards();
  ShowPrice();
  auto boss = EnemyMaster::Get(master.DisplayBoss);
  if (!boss) return;
  UIExtension::LoadIcon(_bossType.Get(), Icon::Common("Ico_Chinfo_Type_" + boss->ElementType));
  _bossName->text = Localize::Get(boss->NameKey);
  ShowBossAsync(boss).Forget();
}

// ── Rewards ──

void ScGloomriftReadyView::ShowRewards() {
  for (auto& old : _rewardItemBase->Host().Parent()->Children())
    if (old != &_rewardItemBase->Host()) old->Destroy();
  auto& world = *_worlds[_selected];
  if (world.DisplayFirstRewardItem) ShowReward(world.DisplayFirstRewardItem, true);
  for (auto& item : world.DisplayItems) ShowReward(item, false);
}

void ScGloomriftReadyView::ShowReward(const std::shared_ptr<DataItem>& item, bool isFirst) {
  auto& view = Instantiate(*_rewardItemBase, _rewardItemBase->Host().Parent());
  view.Host().SetActive(true);
  if (isFirst) {
    view.Initialize(*item, 0);
    view.SetFirstReward(1);
    view.SetComplete(_worlds[_selected]->IsClear);
  } else {
    view.Initialize(*item);
  }
  view.OnClick().Subscribe([item] { OpenPopupAsync<IPopupItemInfo>(*item).Forget(); }).AddTo(view);
}

// ── The price ──

void ScGloomriftReadyView::ShowPrice() {
  int price = _worlds[_selected]->Master()->NeedTicketCount;
  _startButton->Initialize(E_ItemType::Elixir, price);
  auto stamina = App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr;
  if (!stamina) return;
  auto showLack = [this, price, stamina = stamina.get()] {
    _startButton->SetLack(stamina->GetPointByTimeElapsed() < price);
  };
  showLack();
  _staminaUpdates = stamina->OnUpdateRecovery.Subscribe(showLack).AddTo(*this);
}

// ── The boss ──

// Each is loaded once and hidden while another is looked at.
Task<> ScGloomriftReadyView::ShowBossAsync(Row<EnemyMaster> boss) {
  for (auto& [id, other] : _bossViews) other->Host().SetActive(id == boss->id);
  if (_bossViews.contains(boss->id)) co_return;
  auto& view = Instantiate(*_characterView, _characterView->Host().Parent());
  _bossViews[boss->id] = &view;
  view.Host().SetActive(true);
  co_await view.InitializeAsync(std::make_shared<DataCharacterEnemy>(boss, 1));
}

}  // namespace Korvane
