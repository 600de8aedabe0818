#pragma once

#include "engine/anim/animator.h"
#include "scenes/summons/summon_haul.h"
#include "scenes/summons/summon_product.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// Stages a summon: an opening, its results one by one, all of them in a list, and last the offer to summon
// again. Taps and the events of its animations move it on.
class SummonResultView : public Component {
  COMPONENT_BASE(SummonResultView, Component)
  SETTINGS((Ptr<Animator>, _animator), (Ptr<UIAnimationEventBridge>, _eventBridge),
           (Ptr<Animator>, _spineAnimator),           // of the figure that summons
           (Ptr<UITypeSetting>, _rarityTypeSetting),  // by the rarity's number
           (Ptr<Button>, _nextBtn),                   // the whole screen
           (Ptr<Button>, _skip), (Ptr<Button>, _exitBtn), (Ptr<UIBuyButton>, _buyOneBtn),
           (Ptr<UIBuyButton>, _buyTenBtn), (Ptr<Object>, _tapHint), (Ptr<Label>, _memoryShardText),
           (Ptr<Label>, _oblivionShardText),                                          // of the result on show
           (Ptr<Label>, _lastMemoryShardText), (Ptr<Label>, _lastOblivionShardText),  // of all
           (Ptr<Object>, _specialObj), (Ptr<Object>, _lastSpecialObj))  // shown with memory shards
 public:
  Subject<SummonOrder> OnClickBuy;
  Subject<Unit> OnSummonResult;  // the offer to summon again has been shown

  // The music is lowered for as long as the view lives.
  void Initialize(ProductPtr product, std::shared_ptr<UserDataModel> account);
  // From the opening on. A single summon may give more than one thing, and ten less than ten.
  void Stage(const std::vector<Reward>& rewards, std::vector<int> pickupIds, bool isSingle);
  void SetBuyButton();

 protected:
  enum class Step {
    Waiting,  // for the first tap
    Pulling,  // the player opens it by hand
    Busy,     // taps do nothing
    Showing,  // a result, which a tap cuts short
    Between,  // a result has been shown, and there are more
    AllShown,
    Listing,
    Finished
  };

  virtual void Prepare() = 0;
  // The next result, the first with the opening before it.
  virtual void NextButton() = 0;
  virtual void OnStagingEvent(const std::string& name) = 0;
  virtual void EndOpening() {}

  void GoTo(Step step);
  Step CurrentStep() const { return _curState; }
  bool HasMore() const { return _index < _haul.Results().size(); }
  // The next result, with its share of the shards and the colour of its rarity shown.
  Reward TakeResult();
  // One of several sounds, for rarity 1, 2 …; the last is for all higher ones.
  static void PlayByRarity(int rarity, std::initializer_list<const char*> sounds);

  SummonHaul _haul;
  size_t _index = 0;  // of the next result

 private:
  GachaPlayCount Count() const { return _isSingle ? GachaPlayCount::play1 : GachaPlayCount::play10; }
  void OnScreenTap();
  void OnEvent(const std::string& name);
  void SkipAll();
  void SetLastResultEnd();
  void LightBuyButton(bool isLit);

  Step _curState = Step::Waiting;
  ProductPtr _gachaModel;
  std::shared_ptr<UserDataModel> _userDataModel;
  GachaEnableType _nextType{};
  bool _isSingle = false;
};

}  // namespace Korvane
