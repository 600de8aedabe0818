#include "battle/hud/stage_event_info_view.h"

#include "battle/characters/go_character_hero.h"
#include "battle/hud/figures.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_choice.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "engine/anim/tween.h"
#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(StageEventInfoView);

void StageEventInfoView::OnCreated() {
  _animation->SetTime(0);
  _animation->Pause();
  _root->alpha = 0;
  for (auto [button, answer] : {std::pair(_yes, true), std::pair(_no, false)})
    ButtonClickEventHelper::OnClickEvent(*button, E_Se::Touch)
        .Subscribe([this, answer] { OnClick.Publish(answer); })
        .AddTo(*this);
  Host().SetActive(false);
}

Task<> StageEventInfoView::InitializeAsync(Shared<DataCharacterHero> hero, Row<StageEventScriptMaster> master,
                                           std::vector<Shared<DataHeroSkill>> dataList, bool isShowRelicPick,
                                           int price) {
  for (auto& line : {_bonusRoot, _penaltyRoot, _conceptRoot}) line->SetActive(false);
  _relicIconView->Host().SetActive(false);
  if (!master) co_return;
  _npcText->text = Localize::Get(master->NpcNameKey);
  auto held = UserCharacterUseCase().GetModel(hero->Uid);
  co_await LoadFigureAsync(_characterSpine,
                           held && held->Skin.Master ? held->Skin.Master->Spine : hero->Master->Illust);
  _textYes->text = Localize::Get(master->YesKey, {price});
  _textNo->text = Localize::Get(master->NoKey);
  _relicListRoot->SetActive(false);
  bool showsRelics = isShowRelicPick && !dataList.empty();
  _randomRewardRoot->SetActive(!showsRelics);
  if (showsRelics) {
    for (auto& relic : dataList) co_await AddRelicAsync(relic);
    _relicListRoot->SetActive(true);
  } else {
    _randomRewardTitle->text = Localize::Get(master->RandomRelicNameKey);
    _randomRewardDesc->text = Localize::Get(master->RandomRelicDescKey);
  }
  _desc->text = Localize::Get(master->MainTextKey);
  if (!master->ConceptTextGroup.empty()) SetConcept(Localize::Get(master->ConceptTextGroup));
}

Task<> StageEventInfoView::AddRelicAsync(Shared<DataHeroSkill> relic) {
  auto& icon = Instantiate(*_relicIconView, _relicListIconRoot.Get());
  icon.Host().SetActive(true);
  icon.OnClick().Subscribe([relic] { PopupRelicDetail::OpenAsync(relic).Forget(); }).AddTo(icon);
  return icon.InitializeAsync(std::move(relic));
}

Task<> StageEventInfoView::ShowAsync() {
  co_await While([this] { return _animation->IsPlaying(); });
  auto battle = BattleManager::Instance();
  battle->Controller->Stop();
  Host().SetActive(true);
  Tween::KillAll(*_root);
  _root->alpha = 0;
  Tween::To(*_root, &CanvasGroup::alpha, 1, 0.2f);
  co_await _animation->PlayAsync();
}

Task<> StageEventInfoView::HideAsync() {
  BattleManager::Instance()->Controller->Start();
  Tween::KillAll(*_root);
  Tween::To(*_root, &CanvasGroup::alpha, 0, 0.2f).OnComplete([this] { Host().SetActive(false); });
  co_await _animation->PlayBackAsync();
}

void StageEventInfoView::SetBonus(std::string text) {
  _bonusRoot->SetActive(true);
  _bonusText->text = std::move(text);
}

void StageEventInfoView::SetPenalty(std::string text) {
  _penaltyRoot->SetActive(true);
  _penaltyText->text = std::move(text);
}

void StageEventInfoView::SetConcept(std::string text) {
  _conceptRoot->SetActive(true);
  _conceptText->text = std::move(text);
}

}  // namespace Korvane
