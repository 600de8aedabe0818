/*
 * Draws the floor select: the carousel of groups, the worlds of the chosen group, its star rewards
 * and the difficulty. A group chosen in the carousel goes through Select, which keeps its world in
 * _worldInfoModel, saves the choice and redraws slots and stars. Stage taps, star claims and
 * difficulty changes are published for the presenter to carry out. Initialize has to run first,
 * since the redraws read _worldInfoModel. CheckOpenWorldEffect shows what a first clear has opened
 * and then reports that it is done.
 */
#include "scenes/gloomrift/sc_gloomrift_main_view.h"

#include "battle/popups/next_run.h"
#include "core/sound/sound_manager.h"
#include "data/rewards/data_reward.h"
#include "engine/core/delay_while_alive.h"
#include "master/enemy_masters.h"
#include "master/mode_masters.h"
#include "popups/gloomrift/floor_name.h"
#include "popups/gloomrift/popup_open_new_gloomrift.h"
#include "scenes/ready/ready_view_base.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(ScGloomriftMainView);

namespace {

// How all slots look, by number.
enum SlotLook { Available, Done, Locked };

// One entry of the JSON list in ClearReward: the stars it takes and the reward group it pays.
struct StarRewardStep {
  FIELDS((int, StackStarPoint), (int, RewardGroupKey))
};

std::vector<StarRewardStep> StarRewardsOf(int rewardGroupId) {
  auto row = GloomriftClearRewardMaster::Get(rewardGroupId);
  // An empty text is caught here and never reaches the parser; the caller then sees a group
  // without star rewards.
  if (!row || row->ClearReward.empty()) return {};
  return FromJson<std::vector<StarRewardStep>>(row->ClearReward);
}

void ShowRewardOf(UIButton& slot, const StarRewardStep& step) {
  // A reward group may have several rows; the slot shows the first.
  auto reward = RewardMaster::First<&RewardMaster::GroupKey>(step.RewardGroupKey);
  if (!reward) return;
  slot.SetIcon(Icon::Of(DataReward(reward)));
  slot.SetCount(static_cast<int64_t>(reward->Count()));
}

std::vector<Shared<UserWorldInfoModel>> AllFloors() {
  return UserWorldInfoUseCase().GetAll(E_WorldType::Gloomrift);
}

void KeepChoice(const UserWorldInfoModel& world) {
  auto& choices = UserGameSaveData::Instance();
  choices.gloomriftSelectWorldId = world.WorldId;
  choices.Save();
}

// The saved difficulty as a number. It counts from 1, so callers subtract 1 to get a look.
int DifficultyNumber() {
  return static_cast<int>(UserGameSaveData::Instance().GetDifficulty(E_WorldType::Gloomrift));
}

}  // namespace

void ScGloomriftMainView::Initialize(const WorldPtr& selected) {
  OnTap(_gloomriftPassButton, this, [this] { OnClickGloomriftPass.Publish(); });
  OnTap(_changeDificultyBtnLeft, this, [this] { ChangeDifficulty(-1); });
  OnTap(_changeDificultyBtnRight, this, [this] { ChangeDifficulty(1); });
  _floorDesc->text = selected->Data.Desc();
  _mainCarousel->Initialize();
  _mainCarousel->Show(AllFloors(), *selected->Master());
  _mainCarousel->OnSelected()
      .Subscribe([this](const CarouselData& group) { Select(group.WorldInfo); })
      .AddTo(*this);
  // The carousel was placed before the subscription, so its world is taken over by hand. Select
  // would also save the first world of the group over the one the player last chose.
  _worldInfoModel = _mainCarousel->SelectedData().WorldInfo;
  UpdateStageInfo();
  RefreshDifficultyUI();
}

void ScGloomriftMainView::RefreshUi(const WorldPtr& selected) {
  _mainCarousel->Show(AllFloors(), *selected->Master());
  // Unlike the first fill, this saves the group's first world as the new choice.
  Select(_mainCarousel->SelectedData().WorldInfo);
  RefreshDifficultyUI();
}

void ScGloomriftMainView::Select(const WorldPtr& world) {
  _worldInfoModel = world;
  KeepChoice(*world);
  _floorDesc->text = world->Data.Desc();
  UpdateStageInfo();
}

// ── The worlds of the group ──

void ScGloomriftMainView::UpdateStageInfo() {
  auto floors = UserWorldInfoUseCase().GetModels(E_WorldType::Gloomrift, _worldInfoModel->Master()->GroupId);
  // One without a boss ends the list.
  floors.erase(std::ranges::find_if(floors, [](auto& floor) { return floor->Master()->DisplayBoss.empty(); }),
               floors.end());
  int allStars = 0;
  Ui::GrowSlots(_stageInfos, floors.size());
  Ui::FillSlots(_stageInfos, floors, [&](UIButton& slot, const WorldPtr& model) {
    auto& floor = *model;
    int stars = 0;  // one bit each
    for (bool star : floor.GainStars) {
      // Stars won, missed and won give 1, then 2, then 5, so the slot gets 5 while allStars grows
      // by 2.
      stars = stars * 2 + star;
      allStars += star;
    }
    if (auto boss = MainBossOf(*floor.Master())) slot.SetIcon("Atlas_IconMonster", boss->ThumbnailIcon);
    // A cleared world is Done whatever its predecessor says; only an uncleared one depends on it.
    slot.SetButtonType(static_cast<int>(floor.IsClear ? Done : floor.IsPreviousClear ? Available : Locked));
    slot.SetName(std::to_string(floor.Master()->Index));
    slot.SetEtc(stars);
    slot.SetLock(false);  // the mark of a world that has just opened
    if (auto* look = slot.Get<UITypeSetting>()) look->Active(DifficultyNumber() - 1);
    OnTap(slot, this, [this, model] {
      // The model is shared with the handler and asked at the tap. A locked world is not saved as
      // the choice and goes out as 0.
      if (model->IsPreviousClear) KeepChoice(*model);  // he comes back to its floor
      OnClickStage.Publish(model->IsPreviousClear ? model->WorldId : 0);
    });
  });
  ShowStars(allStars);
}

void ScGloomriftMainView::ShowStars(int stars) {
  auto& master = *_worldInfoModel->Master();
  auto steps = StarRewardsOf(master.RewardGroupId);
  // The last step's points are taken as the goal, so the steps have to come in rising order.
  int goal = steps.empty() ? 0 : steps.back().StackStarPoint;
  _starCount->text =
      FormatText(stars < goal ? "{0}<size=80%><color=#C7C9CD>/{1}</color></size>"
                              : "<color=#FFDA00>{0}</color><size=80%><color=#C7C9CD>/{1}</color></size>",
                 {stars, goal});
  // 18 of 30 stars fill 0.6 of the slider; without steps the goal is 0 and the division is
  // skipped.
  _starSlider->SetSilently(goal > 0 ? static_cast<float>(stars) / static_cast<float>(goal) : 0);

  int claimed = UserWorldInfoUseCase().GetModel(_worldInfoModel->WorldId)->GainStarRewardStep();
  Ui::GrowSlots(_starRewards, steps.size());
  Ui::FillSlots(_starRewards, steps, [&](UIButton& slot, const StarRewardStep& step, int index) {
    ShowRewardOf(slot, step);
    bool isReached = stars >= step.StackStarPoint;
    // Claimed steps are counted, not listed, so they are the first ones. With two claimed, slots 0
    // and 1 are Done, and slot 2 is Available once its stars are reached.
    slot.SetButtonType(static_cast<int>(index < claimed ? Done : isReached ? Available : Locked));
    bool isOffered = isReached && index >= claimed;
    slot.SetRedDot(isOffered);
    // Slots are filled again after a claim, so a slot that is no longer offered must lose its
    // earlier tap handler.
    if (!isOffered) return IgnoreTaps(slot.Button());
    // The reward is built now and held by value, as step and index are gone when the tap comes.
    OnTap(slot, this, [this, reward = StarReward{master.GroupId, static_cast<uint8_t>(index)}] {
      OnClickStarReward.Publish(reward);
    });
  });
}

// ── Difficulty ──

void ScGloomriftMainView::ChangeDifficulty(int step) {
  // The choice is a ring: a step down to None goes on to Hard, a step up to Max goes on to Normal.
  auto next = static_cast<E_WorldDifficulty>(DifficultyNumber() + step);
  if (next <= E_WorldDifficulty::None)
    next = E_WorldDifficulty::Hard;
  else if (next >= E_WorldDifficulty::Max)
    next = E_WorldDifficulty::Normal;
  // Nothing changes here yet. The presenter may refuse a difficulty without floors; otherwise it
  // saves it and calls RefreshUi.
  OnDifficultyChanged.Publish(next);
}

void ScGloomriftMainView::RefreshDifficultyUI() {
  if (_worldDifficultyTypeSettings.empty()) return;
  int difficulty = DifficultyNumber();
  for (auto& look : _worldDifficultyTypeSettings) look->Active(difficulty - 1);
  _worldInfoModel->UpdateDifficulty(static_cast<E_WorldDifficulty>(difficulty));
}

// ── What a clear has opened ──

Task<> ScGloomriftMainView::CheckOpenWorldEffect() {
  int cleared = GameDataManager::Instance().FirstClearWorldId;
  if (cleared > 0) co_await ShowOpenedBy(cleared);
  // Published even if nothing was opened, so whatever waits for it runs on each entry.
  OnFinishOpenStageEffect.Publish();
  // Cleared last, so that the same clear is not shown again on the next entry.
  GameDataManager::Instance().FirstClearWorldId = 0;
}

Task<> ScGloomriftMainView::ShowOpenedBy(int clearedWorldId) {
  auto isOnShow = [](const Row<WorldMaster>& world) {
    return world && world->WorldType == EnumName(E_WorldType::Gloomrift) &&
           world->Difficulty == DifficultyNumber();
  };
  auto cleared = WorldMaster::GetOrDefault(clearedWorldId);
  // A clear in another mode, or on a difficulty other than the one on show, has no slot here to
  // mark.
  if (!isOnShow(cleared)) co_return;
  UserWorldInfoUseCase worlds;
  // Index counts from 1 and slots from 0: the world with Index 3 sits in slot 2, so slot 3 is its
  // successor's.
  auto slot = static_cast<size_t>(cleared->Index);  // of the next world
  if (NextRun::NextLevel(*cleared)) {
    // The lock's place in these slots says that the world has opened.
    if (slot < _stageInfos.size()) _stageInfos[slot]->SetLock(true);
  } else if (auto next = NextRun::NextGroup(*cleared); isOnShow(next)) {
    // Reached only when the group has no further level; the next group must be on show as well.
    co_await ShowNewGroup(worlds.GetModel(cleared->World), worlds.GetModel(next->World));
  }
}

// Both worlds are taken by value, so they stay alive across the awaits.
Task<> ScGloomriftMainView::ShowNewGroup(WorldPtr cleared, WorldPtr next) {
  KeepChoice(*next);  // the player sets out for it next time; here the cleared one may have rewards to claim
  // Input is held while the icon loads and the animation plays, so an early tap cannot close the
  // panel.
  auto block = HoldInput();
  co_await UIExtension::LoadIconAsync(_newNextIcon, Icon::Of(next->Data));
  _newNextName->text = FloorNameOf(*next->Master());
  _newNextObj->SetActive(true);
  SoundManager::Instance().PlaySe("SE_UI_NextStageOpen");
  if (auto* animation = _newNextObj->Get<AnimationClipPlayer>())
    co_await DelayWhileAlive(animation->Length());
  // Must come before the wait for the close button, whose tap could not arrive otherwise.
  block.Release();
  co_await ButtonClickEventHelper::OnClickWithSoundAsync(_newNextCloseButton, E_Se::Touch);
  _newNextObj->SetActive(false);
  // The second popup follows only if the new floor adds relics.
  if (!next->Data.AddRelics().empty())
    co_await OpenPopupAsync<PopupOpenNewGloomrift>(cleared->Data, next->Data);
}

}  // namespace Korvane
