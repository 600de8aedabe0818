#pragma once

#include "engine/anim/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "framework/framework.h"

namespace Korvane {

// Picks how many to buy: with a slider, with buttons for none and the most, and with plus and minus, which
// run on while they are held.
class MultipleBuyView : public Component {
  COMPONENT(MultipleBuyView, Component)
  SETTINGS((Ptr<Label>, _desc), (Ptr<Button>, _min), (Ptr<Button>, _minus), (Ptr<Button>, _plus),
           (Ptr<Button>, _max), (Ptr<Label>, _count), (float, _interval, 0.07f),  // seconds a step
           (Ptr<Slider>, _slider), (int, _least))                                 // that can be picked
 public:
  // Begins with the most if `setMax`, else with `currentBuyCount`; never with more than the most.
  void Initialize(int maxBuyCount, const std::string& desc, bool setMax, int currentBuyCount = 0);
  // Every count it shows.
  Stream<int> OnChange() const { return _subjectChange; }
  Stream<Unit> OnPlusPress() const { return _plusPress; }
  int Count() const { return _buyCount; }

  // The looks of plus and minus: a red dot, and whether they can be used.
  void PlusButtonRedDot(bool isRedDot);
  void MinButtonRedDot(bool isRedDot);
  void PlusButtonType(bool type);
  void MinButtonType(bool type);

 protected:
  void OnDestroyed() override { _disposable.Close(); }

 private:
  void Show(int count);
  void ShowOnClick(const Ptr<Button>& button, int count);
  void RunWhileHeld(const Ptr<Button>& button, int end, int step);

  int _buyCount = 0;
  int _maxBuyCount = 0;
  Tween _run;
  Subscriptions _disposable;  // of the present set-up
  Subject<int> _subjectChange;
  Subject<Unit> _plusPress;
};

}  // namespace Korvane
