#pragma once

#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/list/list_item_view.h"

namespace Tarsel {

// How a row appears: after a common delay, and later the farther it is from the top.
struct ListShowDelay {
  float start;    // seconds
  float perItem;  // from one row to the next
  int items;      // from the top
};

// Shows a part of the row when its turn has come.
Task<> ShowTweenObject(Ptr<Object> tweenObject, ListShowDelay delay);
// Plays a copy of a clip player over the whole row: what is in the row moves below its first child and back.
Task<> PlayShowClip(Ptr<ListItemView> item, Ptr<AnimationClipPlayer> original, ListShowDelay delay);

// A row that appears with an animation whenever its list is filled, one row after the other.
template <class TData, class TContext = Unit>
class ListItemViewAnimation : public ListItemViewBase<TData, TContext> {
  COMPONENT_BASE(ListItemViewAnimation, ListItemViewBase<TData, TContext>)
  SETTINGS((Ptr<Object>, _tweenObject),  // hidden in the template; shown when its turn comes
           (Ptr<AnimationClipPlayer>, _animationTemplate),  // without that: a clip for the whole row
           (float, _delayTimeByItemIndex, 0.1f), (float, _startDelayTime))
 public:
  bool IsActiveAndStartAnimation() const override { return _tweenObject && _tweenObject->ActiveSelf(); }
  void OnUpdated(int firstListItemID) override { _firstListItemID = firstListItemID; }
  void OnPlayAnimation() override {
    ListShowDelay delay{_startDelayTime, _delayTimeByItemIndex, this->ID - _firstListItemID};
    if (_tweenObject)
      ShowTweenObject(_tweenObject, delay).Forget();
    else if (_animationTemplate)
      PlayShowClip(this, _animationTemplate, delay).Forget();
  }

 private:
  int _firstListItemID = 0;
};

}  // namespace Tarsel
