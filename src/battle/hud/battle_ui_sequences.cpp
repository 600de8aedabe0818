/*
 * Plays the set pieces of the battle interface: the start of a room, the titles of waves and the
 * cut-in of a hero. The start sequences set parameters on the shared _commonUIAnimator and then
 * wait a fixed number of seconds, so those numbers belong to the animations they wait for. A boss
 * start fills its view, plays the timeline and ends in the common start sequence. A cut-in loads a
 * template by the hero's name, subscribes to its animation events and only then plays it;
 * MakeCutIn, registered for the same folder, builds such a template in code.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/stage_info_views.h"
#include "battle/hud/start_banners.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/world_clear_mission.h"
#include "engine/core/delay_while_alive.h"
#include "engine/figures/skeleton_graphic.h"
#include "engine/templates/plain.h"
#include "engine/timeline/timeline_player.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/upward.h"
#include "ui/kit/parts.h"

// What opens a room, and what interrupts it.
namespace Korvane {

// The waits add up, because type 5 matches two of the conditions: 1.95 + 2.35 = 4.3 seconds. Types
// 1 and 2 wait 3.5, type 4 waits 1.95, type 3 waits 2.35, and another value doesn't wait here at
// all.
Task<> BattleUI::ProcessStartSequenceAsync(int startType) {
  // Set before the trigger, so that a transition fired by "Next" already reads the new type.
  _commonUIAnimator->SetInt("StartType", startType);
  _commonUIAnimator->SetTrigger("Next");
  if (startType == 1 || startType == 2) co_await DelayWhileAlive(3.5);
  if (startType == 4 || startType == 5) co_await DelayWhileAlive(1.95);
  if (startType == 3 || startType == 5) co_await DelayWhileAlive(2.35);
  InputBlockController::ForceRelease();
}

Task<> BattleUI::PlayBossRoomStartEffect(std::string name, E_ElementType elementType, bool isLastBoss,
                                         bool showToastGoal, float posZ) {
  InitializeBossRoomStartView(std::move(name), elementType, isLastBoss);
  co_await ProcessStartBossSequence(posZ);
  // The interface may have gone during the timeline. Throwing, instead of returning, keeps an
  // awaiting caller from going on as if the start had been shown.
  if (!Alive()) throw Cancelled();
  // With the goal toast the wait is 4.3 seconds, without it 1.95.
  co_await ProcessStartSequenceAsync(showToastGoal ? 5 : 4);
}

void BattleUI::InitializeBossRoomStartView(std::string name, E_ElementType elementType, bool isLastBoss) {
  _battleBossRoomStartView->Initialize(std::move(name), elementType, isLastBoss);
}

Task<> BattleUI::ProcessStartBossSequence(float posZ) {
  // The timeline is optional: without a director there is no wait, and input is released at once.
  if (_playableDirector) {
    auto& place = _playableDirector->Host();
    auto position = place.Position();
    // Only the depth changes, and before Play, so the timeline starts at the right place.
    place.SetPosition({position.x, position.y, posZ});
    _playableDirector->Play();
    co_await DelayWhileAlive(_playableDirector->Duration());
  }
  InputBlockController::ForceRelease();
}

Task<> BattleUI::ShowWaveInfoAsync(int waveCount, int enemyCount) {
  return _battleWaveTitleView->ShowWaveTitleAsync(waveCount, enemyCount);
}

Task<> BattleUI::ShowWaveBossInfoAsync(std::string name, E_ElementType elementType, bool isLastBoss) {
  return _battleWaveTitleView->ShowWaveBossTitleAsync(std::move(name), elementType, isLastBoss);
}

Task<> BattleUI::PlayWorldClearMissionStartEffect(Row<WorldMaster> master,
                                                  std::shared_ptr<DataWorldClearMission> data,
                                                  bool isWorldClearMissionAvailable) {
  // The view gets a bare pointer; this coroutine's own shared_ptr keeps the data alive until the
  // wait is over.
  _battleWorldClearMissionView->Initialize(*master, data.get(), isWorldClearMissionAvailable);
  _commonUIAnimator->SetBool("StarCount", true);
  co_await DelayWhileAlive(1.95);
}

Task<> BattleUI::PlayBattleExperienceStartEffect(Row<WorldMaster> master) {
  _commonUIAnimator->SetBool("PlayTest", true);
  co_await _battleExperienceStartViewView->ShowAsync(std::move(master));
  // Start type 1 adds its 3.5 seconds after the view has finished.
  co_await ProcessStartSequenceAsync(1);
}

// ── The room's goal ──

void BattleUI::UpdateConditionTitle(const DataStageRoomBattle& room, BattleManager& battleManager) {
  auto target = battleManager.GetTargetInfo();
  // An empty title leaves the condition that was shown before.
  if (!target.Title.empty()) SetCondition(target.RemainTime, target.Title + " " + target.Progress);
  // A room whose Timeout is 0 has no limit to warn of. With one, each call below ten seconds sets
  // the trigger: 9.9 does, 10 doesn't.
  if (room.Master->Timeout > 0 && target.RemainTime < 10) TriggerTimeLimitAnimation();
}

void BattleUI::SetCondition(float time, std::string text) {
  if (_stageSubWorldView) _stageSubWorldView->Set(time, std::move(text));
}

void BattleUI::TriggerTimeLimitAnimation() { _commonUIAnimator->SetTrigger("Limit"); }
void BattleUI::ShowDungeonInfoPanel() { _commonUIAnimator->SetTrigger("ShowDungeonInfoPanel"); }

// ── Cut-ins ──

namespace {

// Heroes without art of their own: the figure slides in and strikes a pose.
Keep<Object> MakeCutIn(const std::string& path) {
  // Keeps what follows the last slash: "Effect/Common/Cutin/Spine_Main_X" becomes "Spine_Main_X".
  // Without a slash rfind gives npos, npos + 1 wraps to 0, and the whole path stays.
  std::string_view name = path;
  name.remove_prefix(name.rfind('/') + 1);
  constexpr std::string_view hero = "Spine_Main_";
  // Other names in the folder, such as the effects that ShowCutInEffect asks for, get nothing from
  // here.
  if (!name.starts_with(hero)) return {};
  auto top = Object::CreateAsleep(std::string(name));
  top->Add<Rectangle>().SetSize({900, 1200});
  auto clip = std::make_shared<Clip>();
  clip->Length = 1.2f;
  // The figure comes in from -900 within 0.25 seconds, drifts to 20 until second 1 and leaves to
  // 1300 at 1.2, which is also the clip's length. The track finds its object by the name "Figure",
  // so the child below must keep that name.
  Curve::Parse("0 -900, 0.25 0 OutCubic, 1 20, 1.2 1300 InCubic", clip->Tracks["Figure:position.x"]);
  clip->Events = {{.Function = "OnAnimationCustomEvent", .Time = 0.2f}};
  clip->Finish();
  top->Add<AnimationClipPlayer>()._animationClip = clip;
  auto& figure = Object::Create("Figure", top.Get()).Add<SkeletonGraphic>();
  figure.GetOrAdd<Rectangle>().SetSize({900, 1200});
  // What follows the prefix names the skeleton: "Spine_Main_X" uses "X".
  figure.skeleton = std::string(name.substr(hero.size()));
  figure.raycastTarget = false;
  return top;
}

// The constant exists for its initializer, which registers the builder during static
// initialization.
[[maybe_unused]] const bool registered = RegisterPlainFolder("Effect/Common/Cutin/", &MakeCutIn);

// Tries the hero's own effect, then the one of the element, then the default, and stops at the
// first that loads. If none does, nothing is shown.
Task<> ShowCutInEffect(Ptr<Object> root, Row<RevenantMaster> hero) {
  for (std::string_view kind :
       {std::string_view(hero->Name), std::string_view(hero->ElementType), std::string_view("Default")}) {
    // Asked again in each round, since the root can disappear while an effect loads.
    if (!root) co_return;
    auto name = fmt::format("Common/Cutin/Cutin_{}_effect", kind);
    auto effect = co_await BattleUtil::CreateEffectAsync(name, {0, 0, 0}, 2, root);
    if (!effect) continue;
    effect->SetLocalPosition({0, 0, 0});
    effect->SetLocalScale(1);
    effect->SetLocalRotation({1, 0, 0, 0});
    co_return;
  }
}

}  // namespace

void BattleUI::ShowCutInControlCharacter() {
  ShowCutIn(BattleManager::Instance()->PlayerManager->ControlHero()->DataHero).Forget();
}

Task<> BattleUI::ShowCutIn(Shared<DataCharacterHero> hero) {
  auto row = hero->Master;
  auto original =
      co_await AssetServices::Loader->LoadAsync<Template>("Effect/Common/Cutin/Spine_Main_" + row->Name);
  // Either the template is missing or the interface went away during the load.
  if (!original || !_cutinSpineEffectRoot) co_return;
  Ptr<Object> cutIn = Instantiate(*original, _cutinSpineEffectRoot.Get());
  // Removes the cut-in however this coroutine ends, including the early return below. The check
  // covers a cut-in that was already destroyed together with its parent.
  ScopedSubscription end = Subscription::FromAction([cutIn] {
    if (cutIn) cutIn->Destroy();
  });
  Ptr<AnimationClipPlayerBase> player = cutIn->Get<AnimationClipPlayerBase>();
  Ptr<SkeletonGraphic> figure = cutIn->GetInChildren<SkeletonGraphic>(true);
  if (!player || !figure) {
    LogError("ShowCutIn initialization failed");
    co_return;
  }
  // Stays hidden until the clip's custom event shows it and starts its pose, so it isn't seen
  // waiting.
  figure->Host().SetActive(false);
  _commonUIAnimator->SetTrigger("CutIn");
  // The subscriptions come before Play, so that an event at the very start of the clip isn't
  // missed.
  player->OnCustomEvent()
      .Subscribe([figure] {
        figure->Host().SetActive(true);
        figure->SetAnimation(0, "Change", false);
      })
      .AddTo(*cutIn);
  player->OnEffectEvent()
      .Subscribe([root = _cutinSpineEffectRoot, row] { ShowCutInEffect(root, row).Forget(); })
      .AddTo(*cutIn);
  player->OnPlaySEEvent()
      .Subscribe([](const AnimationEvent& event) { PlaySoundEffect(event.Text); })
      .AddTo(*cutIn);
  player->Play();

  Ui::Show(_captionRoot);
  Ui::Localized(_captionText, hero->TagSkill->Master->NameKey);
  std::pair<E_ElementType, const std::vector<Ptr<Object>>&> captions[] = {
      {E_ElementType::Fire, _caption_Fire},
      {E_ElementType::Water, _caption_Water},
      {E_ElementType::Lightning, _caption_Lightning}};
  // The parts of the other elements are hidden as well, because the caption is reused from one
  // cut-in to the next.
  for (auto& [element, parts] : captions)
    for (auto& part : parts) Ui::Show(part, element == hero->ElementType);
  // This wait decides how long the cut-in lives: as long as the caption's animation or, without
  // one, as long as its own clip.
  if (auto* caption = _captionRoot ? _captionRoot->Get<AnimationClipPlayerBase>() : nullptr)
    co_await caption->PlayAsync();
  else
    co_await DelayWhileAlive(player->Length());
  // Clears a trigger that no transition has taken, which would otherwise start the animation
  // later.
  _commonUIAnimator->ResetTrigger("CutIn");
  Ui::Hide(_captionRoot);
}

}  // namespace Korvane
