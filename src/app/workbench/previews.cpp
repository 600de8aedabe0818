/*
 * Two previews in which a dropdown's index picks an entry and a button plays it. A cut-in is
 * instantiated from its templates, awaited through the virtual Show and then destroyed, while
 * Spawn turns further clicks away. A summon gives a clip to one animator and a state to another,
 * and either may be missing without holding up the other.
 */
#include "app/workbench/previews.h"

#include "engine/core/text.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(CutinPreview);
REGISTER_COMPONENT(CutinPreview_Caption);
REGISTER_COMPONENT(SummonPreview);

namespace {

void SetOptions(Dropdown& selector, std::vector<std::string> options) {
  selector.options = std::move(options);
  selector.Refresh();
}

void ShowAll(const std::vector<Ptr<Object>>& objects, bool isShown) {
  for (auto& object : objects)
    if (object) object->SetActive(isShown);
}

}  // namespace

// ── Cut-ins ──

void CutinPreview::OnStarted() {
  std::vector<std::string> names;
  // An entry without a template keeps its row, with an empty name, so that the dropdown's index is
  // also the index in cutinList.
  for (auto& cutin : cutinList) names.emplace_back(cutin.mainTemplate ? cutin.mainTemplate->Name() : "");
  SetOptions(*selector, std::move(names));
  Play->Clicks().Subscribe([this] { PlayCutin().Forget(); }).AddTo(*this);
}

Task<> CutinPreview::PlayCutin() {
  if (Spawn) co_return;
  auto& data = cutinList.at(static_cast<size_t>(selector->value));
  Ptr<Object> cutin = Instantiate(*data.mainTemplate), effect;
  if (data.fxTemplate) effect = Instantiate(*data.fxTemplate);
  Spawn = true;
  // Cleans up on leaving the coroutine, also when Show throws; otherwise Spawn would stay true and
  // block later clicks. It is declared after the pointers that it captures by reference, so it
  // runs while they still exist.
  ScopedSubscription end = Subscription::FromAction([&] {
    for (auto& copy : {cutin, effect})
      if (copy) copy->Destroy();
    Spawn = false;
  });
  co_await Show(&data, cutin);
}

Task<> CutinPreview::Show(const CutinData*, Ptr<Object> cutin) {
  return cutin->Get<AnimationClipPlayerBase>()->PlayAsync();
}

// Waits for the caption's clip and not for the cut-in's, so the caption's length decides when
// PlayCutin destroys the copies.
Task<> CutinPreview_Caption::Show(const CutinData* data, Ptr<Object>) {
  auto& group = data->Attribute == fxAttribute::Water  ? AttributeWater
                : data->Attribute == fxAttribute::Fire ? AttributeFire
                                                       : AttributeLightning;
  CaptionRoot->SetActive(true);
  ShowAll(group, true);
  co_await CaptionRoot->Get<AnimationClipPlayerBase>()->PlayAsync();
  ShowAll(group, false);
  CaptionRoot->SetActive(false);
}

// ── Summons ──

void SummonPreview::OnStarted() {
  if (!selector) return LogError("Dropdown 연결 안됨");
  if (!targetAnimator) targetAnimator = Get<Animator>();
  std::vector<std::string> ranks;
  for (auto& summon : summonList) ranks.push_back(EnumName(summon.rank));
  SetOptions(*selector, std::move(ranks));
  Play->Clicks().Subscribe([this] { PlaySelected(); }).AddTo(*this);
}

void SummonPreview::PlaySelected() {
  if (summonList.empty()) return LogWarning("summonList 비어있음");
  auto index = static_cast<size_t>(selector->value);
  // A negative value becomes a huge size_t, so this one test covers both ends of the range.
  if (index >= summonList.size()) return LogWarning("선택 index 범위 오류");
  PlayMainClip(summonList[index].clip);
  PlaySpineState(summonList[index].spineStateName);
}

void SummonPreview::PlayMainClip(const Shared<Clip>& clip) {
  if (!targetAnimator) return LogWarning("targetAnimator 없음");
  if (!clip) return LogWarning("재생할 AnimationClip 없음");
  // Destroys the graph of the clip before, if there is one, and builds the new one in its place.
  _graph.emplace(targetAnimator->Host(), std::vector{clip});
  (*_graph)[0].Play();
  LogInfo("메인 애니 재생: {}", clip->Name());
}

void SummonPreview::PlaySpineState(const std::string& stateName) {
  if (!spineAnimator) return LogWarning("spineAnimator 없음");
  if (Trim(stateName).empty()) return LogWarning("stateName 비어있음");
  // The state is looked up under "Move.": "Idle" is played as "Move.Idle".
  auto state = "Move." + stateName;
  spineAnimator->Rebind();
  spineAnimator->Play(state, 1);
  spineAnimator->Advance(0);
  LogInfo("Spine Play: {}", state);
}

}  // namespace Korvane
