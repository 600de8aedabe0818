/*
 * Shows groups of levels and lets the player pick among the open ones before a battle or a sweep.
 * LevelReadyView shares the group with its owner, and a new pick passes through ShowLevel, which
 * selects it, has the group remember it and then draws what the group holds. Numbers on the screen
 * start at 1 and levels in the group at 0, so they are converted on the way in and out.
 */
#include "scenes/modes/level_views.h"

#include "api/upward.h"

namespace Korvane {
namespace {

// The level before it, or a stage of the main floors.
void TellWhatOpens(const WorldMaster& level) {
  auto gate = WorldMaster::GetOrDefault(level.OpenWorldId);
  if (!gate) return;
  if (gate->GroupId == level.GroupId) return Ui::Toast("UI_STAGE_NO_ENTER");
  bool isHard = gate->Difficulty == static_cast<int>(E_WorldDifficulty::Hard);
  Ui::Toast(isHard ? "UI_MODE_OPENS_AFTER_HARD" : "TOASTMSG_SUBWORLD_ENTER_CONDITION",
            {gate->identifier, gate->Index});
}

}  // namespace

void WatchStamina(Component& owner, const std::function<void()>& changed) {
  // The subscription is tied to the owner and ends with it.
  if (auto stamina = Api::GetHeaderRecoveryModel()) stamina->OnUpdateRecovery.Subscribe(changed).AddTo(owner);
}

void ShowUsable(UIButton& button, bool isUsable) {
  button.SetButtonType(isUsable ? E_ButtonType::Enable : E_ButtonType::Disable);
}

void BossGroupView::ShowGroup(const LevelGroup& group) {
  auto& first = *group.Masters.front();
  Ui::Look(_openType, group.IsOpen());
  if (auto gate = WorldMaster::GetOrDefault(first.OpenWorldId))
    Ui::Localized(_lockText, "TOASTMSG_ZEDIZEV_ENTER_CONDITION", {gate->GroupId, gate->Index});
  auto boss = MainBossOf(first);
  // Without a boss the picture and the texts stay as they are; the lock has been dealt with above.
  if (!boss) return;
  Ui::Picture(_monsterIcon, {"Atlas_IconMonster", boss->ThumbnailIcon});
  Ui::Localized(_monsterNameText, boss->NameKey);
  Ui::Localized(_monsterDescText, first.DisplayBossDescKey);
}

void LevelReadyView::Initialize(E_Scene scene, const Shared<UserTeamModel>& team,
                                std::shared_ptr<LevelGroup> group) {
  _group = std::move(group);
  InitializePanel(scene, team);
  _multipleBuyView->Initialize(_group->OpenCount, "", false, _group->CurrentSelectLevel + 1);
  ShowLevel(_group->CurrentSelectLevel);
  _multipleBuyView->OnChange().Subscribe([this](int number) { PickLevel(number); }).AddTo(*this);
  auto tell = [this] {
    // The count of open levels is also the index of the first closed one: with three open,
    // Masters[3] is the fourth level.
    auto next = static_cast<size_t>(_group->OpenCount);
    if (_isPickedAgain && next < _group->Masters.size()) TellWhatOpens(*_group->Masters[next]);
  };
  _multipleBuyView->OnPlusPress().Subscribe(tell).AddTo(*this);
  if (auto& highest = _multipleBuyView->_max) highest->Clicks().Subscribe(tell).AddTo(*this);
  WatchStamina(*this, [this] { UpdateInfo(); });
}

void LevelReadyView::PickLevel(int number) {
  // A press that can't go higher reports the same number again. This is noted for `tell`, which so
  // stays silent when the press did move the level, and it relies on the change being reported
  // before the press.
  _isPickedAgain = number == _group->CurrentSelectLevel + 1;
  if (!_isPickedAgain) ShowLevel(number - 1);
}

void LevelReadyView::ShowLevel(int level) {
  _group->Select(level);
  _group->Remember();
  // Read back from the group, as Select may have clamped the level.
  int number = _group->CurrentSelectLevel + 1;
  Ui::Localized(_levelText, "UI_MODE_LEVEL", {number, static_cast<int>(_group->Masters.size())});
  _multipleBuyView->MinButtonType(number > 1);
  _multipleBuyView->PlusButtonType(number < _group->OpenCount);
  _multipleBuyView->PlusButtonRedDot(_group->IsNextLevelNew());
  // Comes before the title and the text, which are taken from World().
  ShowWorld(_group->Selected());
  Ui::Localized(_title, World()->NameKey);
  Ui::Localized(_desc, World()->DescKey);
  UpdateInfo();
}

bool LevelReadyView::RefuseSweep() const {
  if (CanSweep()) return false;
  // CanSweep has failed, so if the stamina is there, the level is taken to be not yet cleared.
  Ui::Toast(HasStamina() ? "TOASTMSG_SWEEP_NOT_CLEAR" : "SYSTEM_ERROR_NETWORK_CODE_23");
  return true;
}

}  // namespace Korvane
