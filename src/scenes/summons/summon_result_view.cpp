/*
 * Runs the stages of a summon's result as a state machine. Stage resets it; taps and animation
 * events then move it on, and GoTo sets the step along with the buttons that belong to it.
 * Subclasses play the single results through NextButton and OnStagingEvent, and draw them from the
 * haul with TakeResult. Each way ends in SetLastResultEnd, which offers the next summon at a fresh
 * price.
 */
#include "scenes/summons/summon_result_view.h"

#include "core/sound/sound_manager.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas_group.h"
#include "scenes/scene_kit.h"
#include "scenes/summons/gacha_payment.h"

namespace Korvane {
namespace {

// The label's parent holds it and its icon.
void ShowShardCount(const Ptr<Label>& label, int count) {
  Ui::Text(label, count);
  Ui::ShowBlockOf(label, count != 0);
}

}  // namespace

void SummonResultView::Initialize(ProductPtr product, std::shared_ptr<UserDataModel> account) {
  _gachaModel = std::move(product);
  _userDataModel = std::move(account);
  // Read before it is lowered, since the subscription below brings back this very value: 0.8 falls
  // to 0.2 and returns to 0.8.
  float volume = SoundManager::Instance().GetBgmVolume();
  SoundManager::Instance().SetBgmVolume(volume * 0.25f);
  Subscription::FromAction([volume] { SoundManager::Instance().SetBgmVolume(volume); }).AddTo(*this);

  _userDataModel->OnUpdateFreeGem.Subscribe([this] { SetBuyButton(); }).AddTo(*this);
  _eventBridge->OnEvent().Subscribe([this](const std::string& name) { OnEvent(name); }).AddTo(*this);
  _nextBtn->Clicks().Subscribe([this] { OnScreenTap(); }).AddTo(*this);
  OnTap(_skip, this, &SummonResultView::SkipAll);
  // Kind and count are read at the tap, not here, so the order carries the price that was worked
  // out last.
  for (auto& button : {_buyOneBtn, _buyTenBtn})
    OnTap(button, this, [this] { OnClickBuy.Publish({_gachaModel, _nextType, Count()}); });
}

void SummonResultView::Stage(const std::vector<Reward>& rewards, std::vector<int> pickupIds, bool isSingle) {
  // The mode, the haul and the index come before GoTo, which reads the first two to choose what it
  // shows.
  _isSingle = isSingle;
  _haul = SummonHaul(_gachaModel->InventoryType, rewards, std::move(pickupIds));
  _index = 0;
  GoTo(Step::Waiting);
  Ui::Look(_rarityTypeSetting, 0);
  for (auto& animator : {_animator, _spineAnimator}) {
    animator->Rebind();
    animator->SetTrigger("SceneIn");
  }
  Prepare();
  // Without results no tap would lead on, as OnScreenTap asks for more of them.
  if (!HasMore()) SkipAll();
}

void SummonResultView::GoTo(Step step) {
  _curState = step;
  bool isFinished = step == Step::Finished;
  Ui::Show(_tapHint, step == Step::Between || step == Step::AllShown);
  // The comparison relies on the order of Step: everything before Listing can be skipped.
  Ui::Show(_skip, !_isSingle && step < Step::Listing);
  Ui::Show(_exitBtn, isFinished);
  Ui::Show(_buyOneBtn, isFinished && _isSingle);
  Ui::Show(_buyTenBtn, isFinished && !_isSingle);
  Ui::Show(_lastSpecialObj, isFinished && _haul.Shards().Memory != 0);
}

Reward SummonResultView::TakeResult() {
  // Throws when nothing is left, so HasMore has to be asked first.
  auto result = _haul.Results().at(_index++);
  auto share = _haul.ShareOf(result);
  ShowShardCount(_oblivionShardText, share.Oblivion);
  ShowShardCount(_memoryShardText, share.Memory);
  Ui::Show(_specialObj, share.Memory != 0);
  Ui::Look(_rarityTypeSetting, SummonHaul::RarityOf(result));
  return result;
}

void SummonResultView::PlayByRarity(int rarity, std::initializer_list<const char*> sounds) {
  // With three sounds, rarities 0 and 1 play the first and 5 the third. The list must not be
  // empty, or the clamp has no valid range.
  SoundManager::Instance().PlaySe(sounds.begin()[std::clamp<int>(rarity, 1, sounds.size()) - 1]);
}

void SummonResultView::OnScreenTap() {
  if (_curState == Step::AllShown) return SkipAll();
  bool goesOn = _curState == Step::Waiting || _curState == Step::Showing || _curState == Step::Between;
  // During the last result a tap does nothing; OnceResultEnd has to bring AllShown first.
  if (goesOn && HasMore()) NextButton();
}

void SummonResultView::OnEvent(const std::string& name) {
  // Has to stand before the check below, which would drop it: it arrives while the list is on
  // show.
  if (name == "LastShowEnd") return SetLastResultEnd();
  if (_curState >= Step::Listing) return;  // of an animation that was skipped
  if (name == "OnceResultEnd")
    GoTo(HasMore() ? Step::Between : Step::AllShown);
  else
    OnStagingEvent(name);
}

void SummonResultView::SkipAll() {
  EndOpening();
  // A single summon has no list and goes straight to the offer.
  if (_isSingle) return SetLastResultEnd();
  GoTo(Step::Listing);
  auto shards = _haul.Shards();
  SoundManager::Instance().PlaySe(shards.Memory != 0 ? "Gacha_GetList_01" : "Gacha_GetList");
  ShowShardCount(_lastOblivionShardText, shards.Oblivion);
  ShowShardCount(_lastMemoryShardText, shards.Memory);
  Ui::Look(_rarityTypeSetting, _haul.TopRarity());
  _animator->SetBool("ShowOnce", false);
  _animator->SetTrigger("Result");
}

void SummonResultView::SetLastResultEnd() {
  // The step comes first, because SetBuyButton does nothing before Finished.
  GoTo(Step::Finished);
  SetBuyButton();
  // Whoever taps his way through the results doesn't mean the price that comes up under his finger.
  LightBuyButton(false);
  Timer(0.8, Clock::Unscaled).Subscribe([this] { LightBuyButton(true); }).AddTo(*this);
}

void SummonResultView::LightBuyButton(bool isLit) {
  auto& group = (_isSingle ? _buyOneBtn : _buyTenBtn)->Host().GetOrAdd<CanvasGroup>();
  group.interactable = isLit;
  group.alpha = isLit ? 1 : 0.5f;
}

// Also runs whenever the free gems change, so the price follows the account, and OnSummonResult
// can be published several times for one summon.
void SummonResultView::SetBuyButton() {
  if (_curState != Step::Finished) return;
  auto price = SummonPrice::Of(*_gachaModel, Count(), *_userDataModel);
  _nextType = price.Kind;
  ShowSummonPrice(_isSingle ? *_buyOneBtn : *_buyTenBtn, price);
  OnSummonResult.Publish();
}

}  // namespace Korvane
