/*
 * Adds the team's two cards, and its power beside what the stage asks, to the result page, and
 * lets the page outlive the battle. _isLeftUp holds which hero is in front, for the cards, the
 * background and the level-up button. Keep hides the page and blocks its closing; ReShowAsync
 * brings it back with fresh handlers and the team as it is by then. From there LeadAwayAsync runs
 * the choices that may end the page, while LevelUpAsync and EditTeam hide it and bring up a
 * screen.
 */
#include "battle/popups/popup_battle_result_world_clear_mission.h"

#include "battle/driver/scene_param.h"
#include "battle/popups/next_run.h"
#include "battle/room/battle_manager.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/sound/sound_manager.h"
#include "framework/presentation/scene/scene_manager.h"
#include "framework/upward.h"
#include "ui/kit/parts.h"
#include "userdata/heroes/user_character_model.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleResultWorldClearMission);

// ── With the battle ──

Task<> PopupBattleResultWorldClearMission::ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill,
                                                     Reward reward, bool isPractice, bool, bool isTutorial) {
  for (size_t i = 0; i < _characterCardViews.size(); ++i)
    _characterCardViews[i]
        ->OnClickCharacter()
        .Subscribe([this, isLeft = i == 0] {
          ChangeBackground(isLeft);
          isLeft ? ChangeLeftSpine() : ChangeRightSpine();
        })
        .AddTo(*this);
  // Not awaited here, so the cards are filled while the page still opens. The base has to run up
  // to its first wait at the call, since SetCharacterCardView needs the _dataWorld and
  // _isClearGame that it sets.
  auto shown = Super::ShowAsync(isClear, playBattleTimeSec, enemyKill, std::move(reward), isPractice, false,
                                isTutorial);
  SetCharacterCardView();
  if (!isClear) Tutorial_Start();
  return shown;
}

Task<> PopupBattleResultWorldClearMission::SetAnimationAsync(bool isClear) {
  // Copied into the page, so the last known missions remain when there is no battle to ask.
  if (auto battle = BattleManager::Instance())
    if (auto& missions = battle->SceneParam()->DataWorldClearMission)
      _worldClearMissions = missions->Missions;
  ShowStars(_worldClearMissions, {_starObjects, _missionDescTexts, _missionTypeSettings});
  return Super::SetAnimationAsync(isClear);
}

Stream<int64_t> PopupBattleResultWorldClearMission::SceneMoveToCharacter() const {
  return ClicksOf(_lvUpButton)
      .Filter([this](Unit) { return FrontHero() != nullptr; })
      .Map([this](Unit) -> int64_t { return FrontHero()->Uid; });
}

// ── The team ──

void PopupBattleResultWorldClearMission::SetCharacterCardView() {
  // Read anew on each call, so a team edited while the page was hidden shows up. Without one both
  // cards are hidden and the power is 0.
  _model = UserTeamUseCase().GetModel(NextRun::TypeOf(*_dataWorld->Master));
  for (size_t i = 0; i < _characterCardViews.size(); ++i) {
    auto hero = !_model ? nullptr : i == 0 ? _model->Main() : _model->Sub();
    Ui::Show(_characterCardViews[i], hero != nullptr);
    if (hero) _characterCardViews[i]->Initialize(hero);
  }
  int power = _model ? _model->GetTotalBattlePower() : 0;
  Ui::Text(_teamBattlePower, power);
  ShowAskedBattlePower(power);
  SetCharacterCardSelect();
}

// By the stage that is most likely to come now.
void PopupBattleResultWorldClearMission::ShowAskedBattlePower(int teamPower) {
  // After the last floor, or after a defeat, the power asked is that of this stage. Meeting it
  // exactly is enough.
  auto next = _isClearGame ? NextFloor() : nullptr;
  int asked = (next ? next : World())->WorldBattlePower;
  if (!_askedBattlePower) return;
  _askedBattlePower->Active(teamPower >= asked);
  Ui::Localized(_askedBattlePower->Get<Label>(), next ? "HUD_NEXT_STAGE_POWER" : "HUD_THIS_STAGE_POWER",
                {asked});
}

void PopupBattleResultWorldClearMission::SetCharacterCardSelect() {
  for (size_t i = 0; i < _characterCardViews.size(); ++i)
    _characterCardViews[i]->SetSelect_PopupResult((i == 0) == _isLeftUp);
}

Shared<UserCharacterModel> PopupBattleResultWorldClearMission::FrontHero() const {
  if (!_model) return nullptr;
  return _isLeftUp ? _model->Main() : _model->Sub();
}

void PopupBattleResultWorldClearMission::ChangeBackground(bool isLeftUp) {
  // A tap on the card already in front changes nothing here, but its handler still lets the hero
  // say another line.
  if (isLeftUp == _isLeftUp) return;
  PlaySoundEffect("SE_UI_Result_CharacterTouch");
  _isLeftUp = isLeftUp;
  if (_animator) _animator->SetTrigger(isLeftUp ? "Left" : "Right");
  SetCharacterCardSelect();
}

// ── Without the battle ──

static Task<> ReturnToFloorsAsync(int worldId) {
  SceneManager::BattleExit();
  co_await SceneMove::ToGloomriftMain_Async(worldId);
}

void PopupBattleResultWorldClearMission::Keep(E_Scene returnScene) {
  _returnScene = returnScene;
  isBlockClose = true;
  SceneManager::BattleResultTeamEdit(*this);
  Ui::Hide(_dataBtn);  // the battle held the record
  // Switching the host off releases the back key through OnDeactivated; ReShowAsync takes it
  // again.
  Host().SetActive(false);
  // Not tied to the page, which an earlier subscriber destroys.
  OnClickClose().Subscribe([world = World()->World] { ReturnToFloorsAsync(world).Forget(); });
}

// Out of sight it leaves the back key to the screen.
void PopupBattleResultWorldClearMission::OnDeactivated() { SetDisableBackKey(false); }

Task<> PopupBattleResultWorldClearMission::ReShowAsync() {
  // The page can come back many times; without this each return would add handlers, and one tap
  // would start several choices.
  _handlers.Clear();
  auto on = [this](const Stream<Unit>& clicks, std::function<Task<>()> choice) {
    clicks.Subscribe([this, choice] { LeadAwayAsync(choice).Forget(); }).AddTo(_handlers);
  };
  on(OnClickRestart(), [this] { return NextRun::StartAsync(World(), this, _returnScene); });
  on(OnClickNext(), [this] { return NextRun::GoOnAsync(this, _returnScene); });
  on(OnClickShop(), [] { return EndBattleAsync(E_Scene::ScGacha, 0); });
  on(OnClickMate(), [] { return EndBattleAsync(E_Scene::ScRevenentList, 0); });
  SceneMoveToCharacter().Subscribe([this](int64_t uid) { LevelUpAsync(uid).Forget(); }).AddTo(_handlers);
  OnClickTeamEdit().Subscribe([this] { EditTeam(); }).AddTo(_handlers);
  Host().SetActive(true);
  SoundManager::Instance().StopSe();
  SetDisableBackKey(true);
  SetCharacterCardView();
  if (!_isClearGame) co_return ShowAdvice();
  co_await ShowPortraitsAsync();
  SetSpineAnimationAndDialog(_isLeftUp, true);
}

// The move that it brings about takes the page along. Without one the page is kept as before.
Task<> PopupBattleResultWorldClearMission::LeadAwayAsync(std::function<Task<>()> choice) {
  // A second tap while a choice is still running is dropped.
  if (std::exchange(_isChoosing, true)) co_return;
  isBlockClose = false;
  // Runs however the choice ends, so a failed one doesn't leave the buttons dead or the page free
  // to close.
  auto end = Finally([this] {
    _isChoosing = false;
    isBlockClose = true;
    if (!Alive() && !SceneManager::PopupResult()) SceneManager::BattleExit();
  });
  co_await choice();
}

// The hero's screen and the team's take each other's place on the way back: who visits the shop from one of them
// comes back to that one.
Task<> PopupBattleResultWorldClearMission::LevelUpAsync(int64_t uid) {
  _handlers.Clear();
  Host().SetActive(false);
  if (!App::MainMenu || App::MainMenu->Scene != E_Scene::ScCharacter) {
    SceneManager::RemoveStackToScene(PresenterOf(E_Scene::ScBattleReady));
    co_return SceneMove::ToCharacter(uid, false);
  }
  // It stands on its list, whichever hero was looked after last.
  auto* screen = dynamic_cast<OpenedWith<int64_t>*>(SceneManager::CurrentScene());
  if (screen) co_await screen->InitializeAsync(uid);
}

void PopupBattleResultWorldClearMission::EditTeam() {
  _handlers.Clear();
  Host().SetActive(false);
  // The team's screen already stands behind the page, so hiding the page is enough.
  if (App::MainMenu && App::MainMenu->Scene == E_Scene::ScBattleReady) return;
  SceneManager::RemoveStackToScene(PresenterOf(E_Scene::ScCharacter));
  SceneMove::ToBattleReady(E_Scene::ScGloomriftReady, World(), nullptr, E_EquipSlot::Invalid, false);
}

}  // namespace Korvane
