/*
 * Fills the icons, shop cards and info panel that present relics. Each waits for its icons first
 * and sets texts and frames afterwards. The cards share ShowRelic, which picks the description for
 * short or long range, and Flip, which plays the turn; an event inside that animation swaps the
 * text. A shop card may also follow a running total of points and greys itself out when the player
 * can't afford it.
 */
#include "battle/views/relic_cards.h"

#include "battle/room/battle_manager.h"
#include "common/sound/sound_extension.h"
#include "core/util/animator_extension.h"
#include "engine/anim/animator_graph.h"

namespace Korvane {

REGISTER_COMPONENT(RelicIconViewItem);
REGISTER_COMPONENT(RelicShopViewItem);
REGISTER_COMPONENT(RelicShopInvasionViewItem);
REGISTER_COMPONENT(RelicShopSelectInfoView);

namespace {

constexpr const char* turnState = "UI_RelicRullet_Change";
// Registers the state when the program starts; the constant exists just to make that call. The
// event lies at 0.15 of 0.3 seconds, so the text changes halfway through the turn.
[[maybe_unused]] const bool described = DescribePlainState(
    {.Name = turnState, .Length = 0.3f, .Events = {{.Function = "OnEventTrigger", .Time = 0.15f}}});

}  // namespace

// ── Icons ──

Task<> RelicIconViewItem::InitializeAsync(Shared<DataHeroSkill> data) {
  // An icon is filled once and ignores later calls. The data is set before the wait, so a second
  // call during the loading is turned away as well.
  if (Data) co_return;
  Data = data;
  co_await UIExtension::LoadIconAsync(_icon, Icon::Of(*data));
  // Grades count from 1 and looks from 0, so grade 3 takes look 2.
  Ui::Look(_grade, data->Master->Grade - 1);
  if (_button) _button->SetName(data->Name());
  Host().SetActive(true);
}

Task<> RelicIconViewItem::InitializeAsync(Korvane::InvasionSkillData data) {
  if (Data) co_return;
  InvasionSkillData = data;
  co_await UIExtension::LoadIconAsync(_icon, {"Atlas_IconSkill", data.Master->InvasionSkillIcon});
  Ui::Look(_step, data.Level - 1);
  Ui::Show(_step);
  Host().SetActive(true);
}

// ── Cards ──

Stream<Unit> RelicCardBase::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch);
}

void RelicCardBase::ShowRelic(Shared<DataHeroSkill> relic, E_RelicRangeType rangeType,
                              bool isLongRangeMainHero) {
  _relic = std::move(relic);
  // A common relic has a face for each range and starts with that of the main hero. The others
  // have one face, fixed by their own range type.
  _canTurn = rangeType == E_RelicRangeType::Common;
  _isLongRangeFace = _canTurn ? isLongRangeMainHero : rangeType == E_RelicRangeType::Long_Range;
  Unselect();
  Ui::Text(_name, _relic->Name());
  Ui::Text(_desc, DescFor(*_relic, _isLongRangeFace));
  // A card that is used again for a relic with one face must stop listening, or the event would
  // swap its text.
  if (!_eventBridge || !_canTurn) {
    _flipCardDisposable.Dispose();
    return;
  }
  _flipCardDisposable = _eventBridge->OnEvent().Subscribe([this] {
    _isLongRangeFace = !_isLongRangeFace;
    Ui::Text(_desc, DescFor(*_relic, _isLongRangeFace));
  });
}

Task<> RelicCardBase::Flip(int layerIndex, bool ignoreTimeScale) {
  // For a relic with one face this ends at once. The text isn't touched here; that is left to the
  // event of the animation.
  if (_animator && _canTurn)
    co_await AnimatorExtension::PlayAnimation(_animator, "Change", turnState, layerIndex, ignoreTimeScale);
}

Task<> RelicShopViewItem::InitializeAsync(DataRelicShopItem data, bool isLongRangeMainHero) {
  Data = data;
  co_await UIExtension::LoadIconAsync(_icon, Icon::Of(*data.HeroSkill));
  ShowRelic(data.HeroSkill, data.RangeType, isLongRangeMainHero);
  Ui::Text(_point, data.Point);
  Ui::Look(_battleType, data.IsDurirude ? 1 : 0);
  SetEnable(true);
  // Dropped before the check below, so a card that is filled again doesn't go on following the
  // total of its former item.
  _disposable.Dispose();
  if (!data.IsDurirude || !data.TotalPoint) co_return;
  _disposable = data.TotalPoint->Subscribe([this](int total) {
    // With a price of 30 and a total of 80 the player needs 110 points, or the card is disabled. A
    // selected card keeps its look whatever the total.
    if (!IsSelected()) SetEnable(Data.Point + total <= BattleManager::Instance()->Point());
  });
}

void RelicShopViewItem::SetEnable(bool isEnable) {
  _isEnabled = isEnable;
  // The disabled look takes the place of the grade's, so the grade can't be seen until the card is
  // enabled again.
  Ui::Look(_grade, isEnable ? Data.HeroSkill->Master->Grade : static_cast<int>(E_ButtonType::DISABLE));
}

void RelicShopViewItem::SetMotionImage(int grade) {
  // Grade 2 takes the second sprite and grade 3 the third. For other grades, or a list that is too
  // short, the image stays as it was.
  auto index = static_cast<size_t>(grade - 1);
  if (_motionImage && (grade == 2 || grade == 3) && index < _motionSprites.size())
    _motionImage->sprite = _motionSprites[index];
}

Task<> RelicShopInvasionViewItem::InitializeAsync(DataRelicShopInvasionItem data, bool isLongRangeMainHero) {
  Data = data;
  co_await UIExtension::LoadIconAsync(_groupIcon,
                                      {"Atlas_IconSkill", data.InvasionSkill.Master->InvasionSkillIcon});
  co_await UIExtension::LoadIconAsync(_skillIcon, Icon::Of(*data.HeroSkill));
  ShowRelic(data.HeroSkill, data.RangeType, isLongRangeMainHero);
  SetStep(data.InvasionSkill);
}

// ── One relic ──

void RelicShopSelectInfoView::Initialize() { GetOrAdd<CanvasGroup>().alpha = 0; }

Task<> RelicShopSelectInfoView::ShowInfoAsync(Shared<DataHeroSkill> skill) {
  co_await UIExtension::LoadIconAsync(_icon, Icon::Of(*skill));
  Ui::Text(_title, skill->Name());
  Ui::Text(_desc, skill->Desc());
  if (_gradeFrame && !_frameSprites.empty()) {
    // Grades beyond the frames take the nearest one: with four frames, grade 6 gets the last, and
    // grade 0 the first.
    int last = static_cast<int>(_frameSprites.size()) - 1;
    _gradeFrame->sprite = _frameSprites[static_cast<size_t>(std::clamp(skill->Master->Grade - 1, 0, last))];
  }
  Ui::Show(_root);
  auto* group = Get<CanvasGroup>();
  // Fades in just from full transparency, which Initialize sets. A panel that can already be seen
  // changes its content without a new fade.
  if (!group || group->alpha > 0) co_return;
  Tween::KillAll(*group);
  Tween::To(*group, &CanvasGroup::alpha, 1, 0.2f);
}

}  // namespace Korvane
