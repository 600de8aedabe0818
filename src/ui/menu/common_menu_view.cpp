/*
 * Runs the menu bar: which button is current or locked, where a click leads, and which buttons
 * carry a mark for news. InitializeAsync binds the buttons for a scene, and a click on an unlocked
 * one goes through MoveTo, which resets the scene data and refreshes the marks before it changes
 * the scene. OnFrame watches for answered requests and for the time of the next free summon, and
 * then renews badges, locks and marks. Locks are worked out from the account and the cleared world
 * each time, so buttons and marks follow the same rule.
 */
#include "ui/menu/common_menu_view.h"

#include "common/navigation/scene_move.h"
#include "common/sound/sound_extension.h"
#include "core/analytics/attribution.h"
#include "core/app.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/util/animator_extension.h"
#include "framework/data/config/server_time.h"
#include "framework/data/network/lost_replies.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/config_masters.h"
#include "ui/kit/parts.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(CommonMenuButtonViewItem);
REGISTER_COMPONENT(CommonMenuView);

namespace {

// What a destination opens with.
struct NavBarLock {
  FIELDS((int, AccountLevel), (int, WorldID))
};

// A scene without a key here, such as the shop, is never locked.
const char* LockKeyOf(E_Scene scene) {
  switch (scene) {
    case E_Scene::ScGloomriftMain:
      return "NavBarWorld";
    case E_Scene::ScCharacter:
      return "NavBarBattleReady";
    case E_Scene::ScInventory:
      return "NavBarWorkRoom";
    case E_Scene::ScBattleContents:
      return "NavBarButtonContents";
    case E_Scene::ScGacha:
      return "NavBarGacha";
    default:
      return nullptr;
  }
}

bool IsLockedNow(E_Scene scene) {
  auto* key = LockKeyOf(scene);
  auto lock = key ? GlobalConfigMaster::GetDataAtJson<NavBarLock>(key) : std::nullopt;
  auto account = UserDataUseCase().GetModel();
  // Both conditions must be met: with a lock of level 10 and world 3, a player of level 12 who has
  // cleared world 2 is still kept out. Without a lock entry or an account the scene counts as
  // open.
  return lock && account &&
         (account->Level < lock->AccountLevel ||
          GameDataManager::Instance().LastClearGloomriftWorldId < lock->WorldID);
}

bool IsCurrentScene(E_Scene scene) {
  auto* current = SceneManager::CurrentScene();
  return current && current->sceneObject().Name() == EnumName(scene);
}

// The events' own shops have marks of their own.
bool HasShopGift() {
  using enum ShopMenuType;
  return std::ranges::any_of(std::array{Recommend, Standard, Support, Mileage, TopUp}, [](auto tab) {
    return GameRedDotManager::Instance().Has(E_AlertType::Shop, EnumName(tab));
  });
}

// The next one that is still to come.
std::optional<DateTime> NextFreeSummon(const UserDataModel& account) {
  std::optional<DateTime> next;
  // At 12:00, times of 11:00, 15:00 and 13:00 give 13:00; the one that has passed is left out.
  for (auto& [kind, time] : account.FreeGachaRemainTime)
    if (time > ServerTime::NowDateTime() && (!next || time < *next)) next = time;
  return next;
}

}  // namespace

void CommonMenuButtonViewItem::Initialize(E_Scene currentScene) {
  _isCurrent =
      currentScene == _scene || std::ranges::find(_activeScenes, currentScene) != _activeScenes.end();
  if (_isCurrent && _animator) _animator->SetInt("Menu", _animatorCtrl);
  UpdateLock();
}

void CommonMenuButtonViewItem::UpdateLock() {
  _isLocked = IsLockedNow(_scene);
  // A lock outranks the current scene: 2 is locked, 1 current, 0 neither.
  if (_activeUIType) _activeUIType->Active(_isLocked ? 2 : _isCurrent ? 1 : 0);
}

Stream<Unit> CommonMenuButtonViewItem::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_deactiveBtn, E_Se::Touch);
}

Stream<Unit> CommonMenuButtonViewItem::OnClickActive() const {
  return _activeBtn ? ButtonClickEventHelper::OnClickEvent(*_activeBtn, E_Se::Touch) : Stream<Unit>();
}

Task<> CommonMenuView::InitializeAsync(E_Scene scene) {
  if (Ignores(scene)) co_return;
  // The bar is bound anew for each scene. Without this the earlier subscriptions would stay, and
  // one click would move several times.
  _clicks.Clear();
  for (auto& button : _buttons) {
    button->Initialize(scene);
    // The lock is asked for at the click, not when binding, as OnFrame can change it in between.
    // All buttons are then set for the target, so the bar already shows it before the scene
    // changes.
    button->OnClick()
        .Filter([button](Unit) { return !button->IsLocked(); })
        .Subscribe([this, target = button->MoveScene()] {
          for (auto& other : _buttons) other->Initialize(target);
          MoveTo(target);
        })
        .AddTo(_clicks);
    // From a scene that belongs to it back to its own.
    button->OnClickActive()
        .Filter([button](Unit) { return !button->IsLocked() && !IsCurrentScene(button->MoveScene()); })
        .Subscribe([this, target = button->MoveScene()] {
          MoveTo(target);
          AppsFlyerEventLogger::EventOccured(MenuClickedAFEvt(target));
        })
        .AddTo(_clicks);
  }
  ShowNewMaker();
}

void CommonMenuView::MoveTo(E_Scene scene) {
  GameDataManager::Instance().ResetDataForSceneMove();
  ShowNewMaker();
  SceneMove::Move(scene);
}

// The bar follows all that the player does, in whatever scene or popup. A free summon comes by itself.
void CommonMenuView::OnFrame() {
  // The present value is stored in the same step, so a reply sets off one refresh and not one in
  // each frame.
  bool hasChanged = std::exchange(_seenReplies, LostReplies::Answered()) != LostReplies::Answered();
  // ShowNewMaker then looks for the next time strictly after now. A time equal to now is due here
  // and no longer to come there, so it is neither missed nor found again.
  bool hasFreeSummon = _nextFreeSummon && *_nextFreeSummon <= ServerTime::NowDateTime();
  if (!hasChanged && !hasFreeSummon) return;
  // The badges come first, because ShowNewMaker reads them.
  if (auto account = UserDataUseCase().GetModel()) GameRedDotManager::Instance().Update(*account);
  for (auto& button : _buttons) button->UpdateLock();
  ShowNewMaker();
}

void CommonMenuView::ShowNewMaker() {
  // Without a main menu or its account the summon button has no mark, and no free summon is waited
  // for.
  auto account = App::MainMenu ? App::MainMenu->GetHeaderUserModel() : nullptr;
  auto& badges = GameRedDotManager::Instance();
  auto mark = [](auto& marker, E_Scene scene, bool hasNews) {
    // News behind a lock stays hidden until the scene opens; OnFrame brings the mark then.
    Ui::Show(marker, hasNews && !IsLockedNow(scene));
  };
  mark(_shopNewMarker, E_Scene::ScShop, HasShopGift());
  mark(_summonNewMarker, E_Scene::ScGacha,
       account && account->IsAvailableFreeGacha({InventoryType::Revenant, InventoryType::Equipment}));
  // Set on each refresh, so the time that OnFrame waits for always belongs to the latest account
  // data.
  _nextFreeSummon = account ? NextFreeSummon(*account) : std::nullopt;
  mark(_revenantNewMarker, E_Scene::ScRevenentList, badges.Has({E_AlertType::CharacterStory}));
  mark(_battleContentsNewMarker, E_Scene::ScBattleContents, badges.Has({E_AlertType::BattleContents}));
  UserEquipUseCase equips;
  mark(_inventoryNewMarker, E_Scene::ScInventory,
       equips.IsEmptySubSkillSlotInEquipped() || UserCharacterUseCase().CanFusion() || equips.CanFusion());
}

// False tells the caller that the bar doesn't serve this scene and nothing was started.
bool CommonMenuView::PlayCommonSimpleMenu(E_Scene scene) {
  if (Ignores(scene)) return false;
  InitializeAsync(scene).Forget();
  PlayAnimation("Appear");
  if (_animator) _animator->SetInt("Menu", 0);
  return true;
}

void CommonMenuView::PlayAnimation(std::string triggerName) {
  if (!_animator || (triggerName != "Appear" && triggerName != "Disappear")) return;
  // Both flags are written each time, so that they are never on together.
  _animator->SetBool("Appear", triggerName == "Appear");
  _animator->SetBool("Disappear", triggerName == "Disappear");
}

// Unlike the overload above, it passes on any trigger and gives a task to wait for.
Task<> CommonMenuView::PlayAnimation(std::string triggerName, std::string stateName) {
  return AnimatorExtension::PlayAnimation(_animator, std::move(triggerName), std::move(stateName));
}

Task<> CommonMenuView::WaitAnimation(std::string stateName, int layerIndex) {
  return AnimatorExtension::WaitAnimation(_animator, std::move(stateName), layerIndex);
}

void CommonMenuView::RestartAnimation() {
  if (_animator) _animator->Rebind();
}

}  // namespace Korvane
