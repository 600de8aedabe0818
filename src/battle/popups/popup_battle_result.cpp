/*
 * Fills the result page of a finished run from the battle, the reward and the stored account, then
 * plays it. ShowAsync first keeps the world and the outcome in fields, since the title, the
 * buttons, the advice and the portraits read them; then it shows the page, awaits the opening
 * animation and, if asked, lets the experience bar climb. Both pages take this path and differ
 * through IsFirstPage and their SetAnimationAsync. The advice and the portraits can be made again
 * later from the account's team, without the battle.
 */
#include "battle/popups/popup_battle_result.h"

#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "battle/hud/figures.h"
#include "battle/party/player_manager.h"
#include "battle/popups/next_run.h"
#include "battle/popups/popup_battle_data.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/navigation/open_popup.h"
#include "common/presenter/taps.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "core/state/tutorials.h"
#include "core/util/animator_extension.h"
#include "data/rewards/reward_extension.h"
#include "data/run/world_clear_mission.h"
#include "engine/core/delay_while_alive.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/story_masters.h"
#include "ui/kit/parts.h"
#include "ui/kit/prices.h"
#include "ui/popups/popup_battle_rank_up.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/seasons/user_durirude_model.h"
#include "userdata/seasons/user_season_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleResultDurirudeView);
REGISTER_COMPONENT(PopupBattleResult);
REGISTER_COMPONENT(PopupBattleResult_01);

// ── The tower's points ──

DurirudeBonus DurirudeBonus::OfBattle() {
  auto battle = BattleManager::Instance();
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  auto tower = UserDurirudeUseCase().GetModel(season ? season->Num : 1);
  if (!tower) return {};
  auto *main = battle->PlayerManager->ControlHero(), *sub = battle->PlayerManager->SubHero();
  auto *mainData = main->DataHero.get(), *subData = sub ? sub->DataHero.get() : nullptr;
  int world = battle->DataWorld->WorldId;
  return {tower->GetCharacterBonusPointPercent(world, mainData, subData),
          tower->GetWeaponBonusPointPercent(world, mainData, subData)};
}

std::vector<std::string> DurirudeBonus::Texts() const {
  std::vector<std::string> texts;
  if (Character > 0) texts.push_back(Localize::Get("UI_BATTLE_RESULT_CHARACTER_BONUS", {Character}));
  if (Weapon > 0) texts.push_back(Localize::Get("UI_BATTLE_RESULT_WEAPON_BONUS", {Weapon}));
  return texts;
}

void PopupBattleResultDurirudeView::Initialize() {
  auto battle = BattleManager::Instance();
  auto& counts = *battle->EventCollector;
  // Point() is what remains after both deductions, so they are added back for the opening figure:
  // with 900 left, 200 spent on relics and 100 lost to hits, this line shows 1200 and _totalPoint
  // shows 900.
  Ui::Text(_point, battle->Point() + counts.RelicBuyPoint + counts.HitPenaltyPoint);
  Ui::Text(_buySkillPoint, counts.RelicBuyPoint);
  Ui::Text(_hitPenaltyPoint, counts.HitPenaltyPoint);
  Ui::Text(_totalPoint, battle->Point());
  auto texts = DurirudeBonus::OfBattle().Texts();
  Ui::Show(_bonusPlusObj, texts.size() == 2);
  if (texts.empty()) texts.push_back(Localize::Get("UI_BATTLE_RESULT_TXT_POINT_MESSAGE"));
  Ui::FillSlots(_bonusPoint, texts, [](Label& line, const std::string& text) { line.text = text; });
}

// ── Showing ──

// The reward of a run that paid nothing names no level; the page shows the account's.
static void TakeRankOfAccount(PopupBattleResult::Reward& reward) {
  auto user = UserDataUseCase().GetModel();
  reward.Level = user ? user->Level : 1;
  // Exp and PrevExp are made equal, so the bar has no distance to climb. Without an account it is
  // level 1 with an empty bar.
  reward.Exp = reward.PrevExp = user ? user->Exp : 0;
}

// In the fight that was lost, so that it wasn't power that the player lacked.
static bool WasStrongEnough(const WorldMaster& world) {
  auto battle = BattleManager::Instance();
  if (battle->IsTimeOut) return false;
  if (battle->IsOfflineMode()) return true;  // with heroes who are lent
  auto team = UserTeamUseCase().GetModel(NextRun::TypeOf(world));
  int asked = world.WorldBattlePower;
  // The power of one can hide a partner who is of no help.
  auto isOfHelp = [asked](const UserTeamModel::Member& hero) {
    // Each hero has to bring at least a third of what is asked: for 3000 that is 1000, so a team
    // of 3200 whose partner has 300 doesn't count as strong. An empty place fails as well.
    return hero && 3 * hero->DataCharacter->GetBattlePower() >= asked;
  };
  return team && asked > 0 && team->GetTotalBattlePower() >= asked && isOfHelp(team->Main()) &&
         isOfHelp(team->Sub());
}

Task<> PopupBattleResult::ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill, Reward reward,
                                    bool isPractice, bool playRankUp, bool isTutorial) {
  auto battle = BattleManager::Instance();
  _dataWorld = battle->DataWorld;
  _worldType = _dataWorld->WorldType;
  _isClearGame = isClear;
  _isTutorial = isTutorial;
  if (!isClear) SoundManager::Instance().StopSe();  // a clear has done so before its fanfare
  SetDisableBackKey(true);

  Ui::Look(_isClear, isClear);
  const auto& world = *_dataWorld->Master;
  // Has to come before SetButtons, which reads the _enableCount that is set here.
  if (_worldType == E_WorldType::Zedizev) CountZedizevEntry(world);
  ShowTitle(world);
  if (_worldType == E_WorldType::Gloomrift) ShowGloomriftButtons();
  auto playTime = Localize::Get("UI_BATTLE_RESULT_TXT_RECORDED_PLAYTIME",
                                {playBattleTimeSec / 60, playBattleTimeSec % 60});
  int soulLevel = battle->GetCurrentLevel();
  Ui::Text(_textPlayTime, playTime);
  Ui::Text(_soulLevelText, soulLevel);
  BattleRecord record{playTime, soulLevel, battle->EventCollector->PlayerDamageCount, enemyKill, _worldType};
  OnTap(_dataBtn, this, [record] { return OpenPopupAsync<PopupBattleData>(record); });
  if (reward.Level == 0) TakeRankOfAccount(reward);
  // Before a climb the bar stands where it was before the run: at level 12 after 2 level-ups it
  // starts at level 10 with PrevExp, and RankUp takes it from there.
  if (playRankUp)
    ShowRank(std::max(1, reward.Level - reward.LevelUpCount), reward.PrevExp);
  else
    ShowRank(reward.Level, reward.Exp);

  // Kept in a field because it is judged from the battle, while ShowAdvice can be called again
  // when the battle is over.
  _wasStrongEnough = !isClear && WasStrongEnough(world);
  if (!isClear) ShowAdvice();
  if (!IsFirstPage() && isClear) {
    co_await ShowPortraitsAsync();
    // The page may have been destroyed during the wait, and the lines below touch its members.
    if (!Alive()) throw Cancelled();
    SetSpineAnimationAndDialog(true, true);
  }
  SetButtons();
  SoundExtension::Play(E_Se::Ingame_Popup_Appear);
  SetItems(reward, isPractice);
  Show(true);
  // Subscribed before the opening animation, so that a tap during it already shortens the climb
  // that follows.
  if (playRankUp) OnClickNext().Merge(OnClickRestart()).Subscribe([this] { HurryRankUp(); }).AddTo(*this);
  co_await SetAnimationAsync(isClear);
  if (!Alive()) throw Cancelled();
  if (playRankUp) co_await RankUp(std::move(reward));
}

Task<> PopupBattleResult::ResultTask() {
  co_await WaitInputAsync();
  co_await HideAsync();
}

void PopupBattleResult::ShowTitle(const WorldMaster& world) {
  auto name = Localize::Get(world.NameKey);
  int background = 1;
  if (_worldType == E_WorldType::Gloomrift) {
    background = 0;
    name = Localize::Get("UI_WORLD_MAIN_SELECT_TXT_FLOOR_NUMBER", {world.identifier}) + " " + name;
  } else if (_worldType == E_WorldType::Durirude) {
    background = 2;
    name = Localize::Get("UI_DURIRUDE_TXT_SCENETITLE") + " " + name;
  } else {
    if (_worldType == E_WorldType::BattleExperience) background = 4;
    name += " " + Localize::Get(world.SubDescKey);
  }
  Ui::Text(_title, name);
  Ui::Look(_bg, background);
  Ui::Show(_soulRoot, _worldType == E_WorldType::Gloomrift);
}

// A cleared dungeon takes one of today's entries, on the first page.
void PopupBattleResult::CountZedizevEntry(const WorldMaster& world) {
  _enableCount = 0;
  auto user = UserDataUseCase().GetModel();
  if (!user) return;
  for (auto count : user->WorldChallengeCounts) {
    if (count.WorldGroupId != world.GroupId) continue;
    // Both pages come through here, so the first alone takes the entry: 3 left become 2 there, and
    // the second page reads 2 again. A count of 0 stays 0.
    if (_isClearGame && IsFirstPage() && count.EnterableCount > 0) --count.EnterableCount;
    _enableCount = count.EnterableCount;
    // The loop works on a copy, so the change has to be written back before the account is stored
    // and the red dots are updated from it.
    user->UpdateWorldChallengeCount(count);
    UserDataUseCase().Update(*user);
    GameRedDotManager::Instance().UpdateBattleContents(*user);
    return;
  }
}

void PopupBattleResult::ShowGloomriftButtons() {
  int neededWorld = GlobalConfigMaster::GetInt("NextStageButtonOn", 0);
  // A setting of 0 closes nothing. With 10, a last cleared floor of 9 disables the button and one
  // of 10 leaves it open.
  bool isNextClosed = neededWorld >= 1 && GameDataManager::Instance().LastClearGloomriftWorldId < neededWorld;
  if (isNextClosed && !IsFirstPage() && _nextButton) _nextButton->SetButtonType(E_ButtonType::Disable);
  if (!Tutorials::IsMandatoryTutorialComplete()) Ui::Hide(_restartButton);
}

// The team as it is stored, whoever was tagged in at last. Heroes on trial are in none.
void PopupBattleResult::ChooseHeroes() {
  _heroes = {};
  auto battle = BattleManager::Instance();
  if (battle && battle->IsOfflineMode()) {
    for (size_t i = 0; auto& hero : battle->PlayerManager->Heroes()) _heroes.at(i++) = hero->DataHero->Master;
  } else if (auto team = UserTeamUseCase().GetModel(NextRun::TypeOf(*World()))) {
    if (team->Main()) _heroes[0] = team->Main()->DataCharacter->Master;
    if (team->Sub()) _heroes[1] = team->Sub()->DataCharacter->Master;
  }
}

Task<> PopupBattleResult::ShowPortraitsAsync() {
  ChooseHeroes();
  std::array roots{_leftMainSpineRoot, _leftSubSpineRoot, _rightMainSpineRoot, _rightSubSpineRoot};
  for (size_t i = 0; i < roots.size(); ++i) {
    // The roots go main, sub, main, sub, so the remainder picks the hero: roots 0 and 2 get the
    // main one, 1 and 3 the partner.
    auto hero = _heroes[i % 2];
    Ui::Show(roots[i], hero != nullptr);
    _spineViews[i] = nullptr;
    if (hero) _spineViews[i] = co_await LoadFigureAsync(roots[i], hero->Illust);
  }
}

void PopupBattleResult::SetSpineAnimationAndDialog(bool isLeft, bool isInitialSet) {
  auto& hero = _heroes[isLeft ? 0 : 1];
  if (_isClearGame && hero) SpeakLine(*hero, isLeft, isInitialSet);
}

void PopupBattleResult::SpeakLine(const RevenantMaster& hero, bool isLeft, bool withVoice) {
  // A missing skin, group or line ends the call before the bubble and the figures are touched, so
  // what was there before remains.
  auto skin = HeroSkinMaster::First<&HeroSkinMaster::HeroGroupKey>(hero.GroupKey);
  if (!skin) return;
  // The groups are parted by semicolons: "a;b;c" gives three. One is drawn at random on each call,
  // so another tap may bring another line.
  auto groups = Split(skin->ResultSceneDialogue, ';');
  if (groups.empty()) return;
  auto& group = groups[static_cast<size_t>(Random::Range(0, static_cast<int>(groups.size())))];
  auto line = InterfaceDialogueMaster::First<&InterfaceDialogueMaster::GroupKey>(group);
  if (!line) return;
  Ui::Localized(_textDialog, line->DialogueKey);
  Ui::ShowBlockOf(_textDialog, true);  // its bubble is hidden until there is something to say
  size_t main = isLeft ? 0 : 2;
  auto play = [](const Ptr<UICharacterSpineView>& figure, const std::string& animation) {
    if (figure && !animation.empty()) figure->SetAnimation(animation, false);
  };
  play(_spineViews[main], line->SpineAnimation);
  play(_spineViews[main + 1], line->BaseSpineAnimation);
  if (withVoice) CharacterVoiceManager::Instance().PlaySingleAsync(line->VoiceGroupKey, hero.Name).Forget();
}

void PopupBattleResult::ShowAdvice() {
  constexpr float noticeably = 1.2f;
  // The first case that fits wins: strong enough, then a clearly stronger team at hand, then
  // tickets for a summon, and at last the general advice.
  if (_wasStrongEnough) return Ui::Localized(_adviceText, "HUD_DEFEAT_ADVICE_STRONG");
  UserTeamUseCase teams;
  auto team = teams.GetModel(NextRun::TypeOf(*World()));
  auto power = [](const UserTeamModel& it) { return static_cast<float>(it.GetTotalBattlePower()); };
  // The strongest team has to be ahead by more than a fifth: against 1000, one of 1150 isn't
  // mentioned and one of 1300 is. Without a stored team the tickets decide.
  if (team && power(teams.Strongest()) > noticeably * power(*team))
    return Ui::Localized(_adviceText, "HUD_DEFEAT_ADVICE_TEAM", {Localize::Get("TEAM_AUTO")});
  auto tickets = Ui::Held(E_ItemType::RevenantSummon) + Ui::Held(E_ItemType::RevenantSummonSpecial);
  Ui::Localized(_adviceText, tickets > 0 ? "HUD_DEFEAT_ADVICE_SUMMON" : "HUD_DEFEAT_ADVICE", {tickets});
}

void PopupBattleResult::SetItems(const Reward& reward, bool isPractice) {
  bool isDurirude = _worldType == E_WorldType::Durirude;
  Ui::Show(_resultDurirude, isDurirude);
  Ui::Show(_rewardItemPrefab, !isDurirude);
  if (isDurirude && _resultDurirude) _resultDurirude->Initialize();
  if (!isDurirude && _rewardItemPrefab)
    _rewardItemPrefab->Initialize(RewardExtension::SummedUp(reward.Rewards), reward.FirstClearItem, true,
                                  isPractice);
}

Task<> PopupBattleResult::SetAnimationAsync(bool isClear) {
  if (!_animator) co_return;
  // Set before SceneIn is sent, so that the animator already knows the outcome when the opening
  // starts.
  _animator->SetBool("Clear", isClear);
  co_await AnimatorExtension::PlayAnimation(_animator, "SceneIn",
                                            isClear ? "UI_BattleResult_Clear" : "UI_BattleResult_Fail");
}

void PopupBattleResult::ShowStars(const std::vector<WorldClearMission>& missions, const StarParts& parts) {
  auto& [stars, texts, looks] = parts;
  if (!looks.empty()) Ui::ShowBlockOf(looks.front(), !missions.empty());  // their panel
  Ui::FillSlots(stars, missions, [](Object& star, auto& mission) { Ui::Show(star, mission.CurrentStar()); });
  Ui::FillSlots(texts, missions, [](Label& line, auto& mission) { line.text = mission.MissionText(); });
  Ui::FillSlots(looks, missions,
                [](UITypeSetting& look, auto& mission) { look.Active(mission.CurrentStar() ? 1 : 0); });
  // Goes by the stars, not the missions, so that flags from before are switched off: with two
  // missions and three stars, Star3 and StarOn3 become false. The opening reads these flags, so
  // callers show the stars first.
  for (size_t i = 0; _animator && i < stars.size(); ++i) {
    bool isThere = i < missions.size();
    auto number = std::to_string(i + 1);
    _animator->SetBool("Star" + number, isThere && missions[i].IsNewStar());
    _animator->SetBool("StarOn" + number, isThere && missions[i].BaseStar);
  }
}

// For work on the animation: Control and a digit make a star new, Shift and a digit make it held; 4 takes
// them all back. Shift and Return play it.
void PopupBattleResult::OnFrame() {
#ifndef NDEBUG
  constexpr Key digits[] = {Key::Digit1, Key::Digit2, Key::Digit3};
  bool makesNew = Input::Held(Key::Control);
  if (!makesNew && !Input::Held(Key::Shift)) return;
  for (size_t i = 0; i < std::size(digits); ++i) {
    auto number = std::to_string(i + 1);
    if (Input::Released(Key::Digit4)) _animator->SetBool((makesNew ? "Star" : "StarOn") + number, false);
    if (!Input::Released(digits[i])) continue;
    if (makesNew) _animator->SetBool("Star" + number, true);
    // Control and 2 set Star2 and clear StarOn2, as a new star wasn't held before; Shift and 2 set
    // StarOn2 and leave Star2 alone.
    _animator->SetBool("StarOn" + number, !makesNew);
  }
  // Named with its class to pass by the overrides, which would call ShowStars and write the
  // missions' flags over those set by hand.
  if (!makesNew && Input::Released(Key::Return)) PopupBattleResult::SetAnimationAsync(true).Forget();
#endif
}

void PopupBattleResult::Tutorial_Start() {
  if (_isTutorial) Ui::Show(_tutorialFocus);
}

// ── Buttons ──

namespace {

std::shared_ptr<UserRecoveryModel> TicketsFor(const WorldMaster& world) {
  bool isInvasion = NextRun::TicketOf(world) == E_ItemType::Invasion;
  return UserRecoveryUseCase().GetModel(isInvasion ? AdmissionTicketType::Invasion
                                                   : AdmissionTicketType::Elixir);
}
bool IsAffordable(const WorldMaster& world) {
  auto tickets = TicketsFor(world);
  // Having exactly the price is enough, and an account without a ticket model can't afford
  // anything.
  return tickets && tickets->GetPointByTimeElapsed() >= world.NeedTicketCount;
}

// A level may open with a floor of the main mode.
bool IsNextLevelOpen(const WorldMaster& world) {
  auto next = NextRun::NextLevel(world);
  // An OpenWorldId of 0 asks for no floor. After the last level the answer is false, so
  // SetLevelButtons may dereference the next level once this was true.
  return next && (next->OpenWorldId == 0 || UserWorldInfoUseCase().IsClear(next->OpenWorldId));
}

}  // namespace

void PopupBattleResult::SetButtons() {
  const auto& world = *_dataWorld->Master;
  Ui::Price(_restartButton, NextRun::TicketOf(world), world.NeedTicketCount);
  if (_worldType != E_WorldType::Gloomrift)
    SetLevelButtons(world);
  else if (!IsFirstPage())
    SetGloomriftButtons(world);
}

void PopupBattleResult::OfferNext(const WorldMaster& priced, const std::string& captionKey) {
  if (!_nextButton) return;
  Ui::Show(_nextButton);
  Ui::Price(_nextButton, NextRun::TicketOf(priced), priced.NeedTicketCount);
  _nextButton->SetName(Localize::Get(captionKey));
}

bool PopupBattleResult::IsCleared(const WorldMaster& world) const {
  // An earlier clear counts too, so a defeat in a world that was once cleared still leaves the way
  // on open.
  return _isClearGame || UserWorldInfoUseCase().IsClear(world.World);
}

Row<WorldMaster> PopupBattleResult::NextFloor() const {
  const auto& world = *World();
  if (!IsCleared(world)) return nullptr;
  // The next group is asked for only when there is no next level. Null hides the button in
  // SetGloomriftButtons.
  auto next = NextRun::NextLevel(world);
  return next ? next : NextRun::NextGroup(world);
}

// The next stage is too hard for who hasn't been taught yet how heroes are found and trained.
void PopupBattleResult::SetGloomriftButtons(const WorldMaster& world) {
  if (auto next = Tutorials::IsMandatoryTutorialComplete() ? NextFloor() : nullptr)
    OfferNext(*next, "UI_BATTLE_RESULT_BTN_NEXT_RESULT");
  else
    Ui::Hide(_nextButton);
}

// Modes with levels of one world: once this one is cleared, the next one is offered with its price. In the
// tower the button then stays as it is.
void PopupBattleResult::SetLevelButtons(const WorldMaster& world) {
  auto& choices = UserGameSaveData::Instance();
  // These defaults serve the modes without a branch below: no ticket or entry stands in the way,
  // but the next level isn't offered with a price.
  bool isOpen = false, isAllowed = true;
  if (_worldType == E_WorldType::Zedizev) {
    isOpen = choices.GetAbadonData(fmt::format("{}_CurrentSelectLevel", world.GroupId)) <
             choices.GetAbadonData(fmt::format("{}_OpenCount", world.GroupId));
    isAllowed = _enableCount > 0;
  } else if (_worldType == E_WorldType::Storehouse) {
    auto material = static_cast<MaterialType>(choices.PrevMaterialsType);
    // The stored number may match no material; its name is then empty, and gold is looked up
    // instead.
    if (EnumInfoOf<MaterialType>().NameOf(choices.PrevMaterialsType).empty()) material = MaterialType::Gold;
    isOpen = choices.GetMaterialsData(material) < choices.PrevMaterialsOpenCount;
    isAllowed = IsAffordable(world);
  } else if (_worldType == E_WorldType::Invasion) {
    isOpen = true;
    isAllowed = IsAffordable(world);
  }
  // The first page's button only turns the page.
  if (!IsFirstPage()) {
    // Each of these alone hides the button: not cleared, nothing left to enter with, or no next
    // level open. If none holds but isOpen is false, the button keeps its state.
    if (!IsCleared(world) || !isAllowed || !IsNextLevelOpen(world))
      Ui::Hide(_nextButton);
    else if (isOpen)
      OfferNext(*NextRun::NextLevel(world), "UI_ZEDIZEV_NEXT_LEVEL");
  }
  // _enableCount is filled for Zedizev alone and is 0 elsewhere, so apart from Zedizev and
  // Storehouse the restart is hidden here.
  bool canRestart = _worldType == E_WorldType::Storehouse ? IsAffordable(world) : _enableCount > 0;
  Ui::Show(_restartButton, canRestart);
}

bool PopupBattleResult::IsNextButtonDisabled() const {
  return _nextButton && _nextButton->GetButtonType() == E_ButtonType::Disable;
}

void PopupBattleResult::UpdateRestartInfo() {
  // Before ShowAsync has run there is no world to price. Entries aren't counted again, so repeated
  // calls take none.
  if (_dataWorld) SetButtons();
}

// ── The account's progress ──

namespace {

float ExpRate(int exp, const Row<UserLevelTableMaster>& level) {
  // 30 of 120 gives 0.25. A level without a row or with nothing to gain gives 0 rather than a
  // division by zero.
  return level && level->GainExp > 0 ? static_cast<float>(exp) / static_cast<float>(level->GainExp) : 0;
}

int MaxUserLevel() {
  int max = 1;
  for (auto& row : UserLevelTableMaster::GetList()) max = std::max(max, row->Level);
  return max;
}

}  // namespace

void PopupBattleResult::ShowRank(int level, int exp) {
  auto row = UserLevelTableMaster::Get(level);
  Ui::Text(_rankText, level);
  Ui::Text(_needExpText, row ? row->GainExp : 0);
  if (_expGauge) _expGauge->SetImmediateValue(ExpRate(exp, row));
  if (_expText) _expText->SetImmediateValue(static_cast<float>(exp));
}

Task<> PopupBattleResult::RankUp(Reward reward) {
  int maxLevel = MaxUserLevel();
  reward.Level = std::min(reward.Level, maxLevel);
  // Level 12 after 2 level-ups gives 10: the bar fills at 10 and at 11, then runs to the remaining
  // Exp at 12.
  int previousLevel = std::max(1, reward.Level - reward.LevelUpCount), level = previousLevel;
  ShowRank(level, reward.PrevExp);
  if (reward.ExpAdd > 0) SoundExtension::Play(E_Se::Gauge_Up);

  for (int i = 0; i < reward.LevelUpCount && level < maxLevel; ++i) {
    auto row = UserLevelTableMaster::Get(level);
    co_await UpdateGaugeAsync(row ? row->GainExp : 0, 1);
    // At the highest level the bar stays full under its caption: it isn't emptied, and the
    // remainder after the loop is left out.
    if (++level >= maxLevel) {
      Ui::Localized(_rankText, "UI_BATTLE_RESULT_TXT_RANK_MAX");
    } else {
      Ui::Text(_rankText, level);
      co_await DelayWhileAlive(0.15);
      ShowRank(level, 0);
    }
  }
  // What remains on the level reached: with Exp at 30 of 120 the bar moves to 0.25.
  if (level < maxLevel)
    co_await UpdateGaugeAsync(reward.Exp, ExpRate(reward.Exp, UserLevelTableMaster::Get(reward.Level)));
  if (level == previousLevel) co_return;
  co_await PopupBattleRankUp::CelebrateAsync(previousLevel, level, reward.RankUpItems);
}

// Whoever has tapped on needn't watch the bar.
void PopupBattleResult::HurryRankUp() {
  // UpdateGaugeAsync reads this at each step, so the steps still to come are short as well;
  // Complete ends the one that is running.
  _gaugeSeconds = 0.01f;
  if (_expText) _expText->Complete();
  if (_expGauge) _expGauge->Complete();  // last, as the page may end with it
}

Task<> PopupBattleResult::UpdateGaugeAsync(int exp, float rate) {
  if (_expText) {
    _expText->SetEaseDuration(_gaugeSeconds);
    _expText->SetValue(static_cast<float>(exp));
  }
  // The bar alone sets the pace: the number runs beside it for the same time but isn't awaited,
  // and without a bar the step is over at once.
  if (!_expGauge) co_return;
  _expGauge->SetEaseDuration(_gaugeSeconds);
  _expGauge->SetValue(rate);
  co_await _expGauge->OnComplete().Next();
}

// ── The first page ──

Task<> PopupBattleResult_01::ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill, Reward reward,
                                       bool isPractice, bool, bool isTutorial) {
  // The caller's playRankUp is ignored, as this page runs the climb each time.
  return Super::ShowAsync(isClear, playBattleTimeSec, enemyKill, std::move(reward), isPractice, true,
                          isTutorial);
}

Task<> PopupBattleResult_01::SetAnimationAsync(bool isClear) {
  auto& missions = BattleManager::Instance()->SceneParam()->DataWorldClearMission;
  // Has to come before the base plays the opening, which reads the flags set here. A world without
  // missions gives an empty list, which hides the panel.
  ShowStars(missions ? missions->Missions : std::vector<WorldClearMission>(),
            {_starObjects, _missionDescTexts, _missionTypeSettings});
  co_await Super::SetAnimationAsync(isClear);
  Tutorial_Start();
}

void PopupBattleResult_01::TutorialOff() { Ui::Hide(_tutorialFocus); }

}  // namespace Korvane
