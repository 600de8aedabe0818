#include "battle/hud/stage_event_info_view.h"

#include "battle/characters/go_character_hero.h"
#include "battle/hud/figures.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_choice.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/presenter/taps.h"
#include "engine/anim/tween.h"
#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "ui/kit/parts.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(StageEventInfoView);

void StageEventInfoView::OnCreated() {
  _animation->SetTime(0);
  _animation->Pause();
  _root->alpha = 0;
  for (auto [button, answer] : {std::pair(_yes, true), std::pair(_no, false)})
    OnTap(*button, this, [this, answer] { OnClick.Publish(answer); });
  Host().SetActive(false);
}

Task<> StageEventInfoView::InitializeAsync(Shared<DataCharacterHero> hero, Row<StageEventScriptMaster> master,
                                           std::vector<Shared<DataHeroSkill>> dataList, bool isShowRelicPick,
                                           int price) {
  for (auto& line : {_bonusRoot, _penaltyRoot, _conceptRoot}) Ui::Hide(line);
  Ui::Hide(_relicIconView);
  if (!master) co_return;
  Ui::Localized(_npcText, master->NpcNameKey);
  auto held = UserCharacterUseCase().GetModel(hero->Uid);
  co_await LoadFigureAsync(_characterSpine,
                           held && held->Skin.Master ? held->Skin.Master->Spine : hero->Master->Illust);
  Ui::Localized(_textYes, master->YesKey, {price});
  Ui::Localized(_textNo, master->NoKey);
  Ui::Hide(_relicListRoot);
  bool showsRelics = isShowRelicPick && !dataList.empty();
  Ui::Show(_randomRewardRoot, !showsRelics);
  if (showsRelics) {
    for (auto& relic : dataList) co_await AddRelicAsync(relic);
    Ui::Show(_relicListRoot);
  } else {
    Ui::Localized(_randomRewardTitle, master->RandomRelicNameKey);
    Ui::Localized(_randomRewardDesc, master->RandomRelicDescKey);
  }
  Ui::Localized(_desc, master->MainTextKey);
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
  Ui::Show(_bonusRoot);
  Ui::Text(_bonusText, std::move(text));
}

void StageEventInfoView::SetPenalty(std::string text) {
  Ui::Show(_penaltyRoot);
  Ui::Text(_penaltyText, std::move(text));
}

void StageEventInfoView::SetConcept(std::string text) {
  Ui::Show(_conceptRoot);
  Ui::Text(_conceptText, std::move(text));
}

}  // namespace Korvane
