#pragma once

#include "battle/views/relic_offer.h"
#include "engine/anim/animator.h"
#include "engine/ui/canvas_group.h"
#include "framework/presentation/widgets/button_of.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "ui/buttons/ui_button.h"
#include "ui/kit/parts.h"

namespace Korvane {

// A small icon of a relic or of a skill of the invasion event. It shows the first relic that it was given for
// its whole life.
class RelicIconViewItem : public Component {
  COMPONENT(RelicIconViewItem, Component)
  SETTINGS((Ptr<UIButton>, _button), (Ptr<Image>, _icon), (Ptr<UITypeSetting>, _grade),
           (Ptr<UITypeSetting>, _step))  // by level
 public:
  Shared<DataHeroSkill> Data;
  Korvane::InvasionSkillData InvasionSkillData;

  Stream<Unit> OnClick() const { return ClicksOf(ButtonOf(_button)); }
  Task<> InitializeAsync(Shared<DataHeroSkill> data);
  Task<> InitializeAsync(Korvane::InvasionSkillData data);
};

// What the cards of offers have in common. One for everybody can be turned: the other side tells what the
// relic does for heroes of the other range.
class RelicCardBase : public Component {
  COMPONENT_BASE(RelicCardBase, Component)
  SETTINGS((Ptr<Button>, _button), (Ptr<Object>, _selectRoot), (Ptr<Label>, _name), (Ptr<Label>, _desc),
           (Ptr<Animator>, _animator),                   // turns it at the trigger "Change"
           (Ptr<UIAnimationEventBridge>, _eventBridge))  // any event of that: it is edge on now
 public:
  Stream<Unit> OnClick() const;
  bool IsSelected() const { return _isSelected; }
  void Select() { Ui::Show(_selectRoot, _isSelected = true); }
  void Unselect() { Ui::Show(_selectRoot, _isSelected = false); }
  // Ends when it has turned; at once for one that can't.
  Task<> Flip(int layerIndex, bool ignoreTimeScale = false);

 protected:
  void ShowRelic(Shared<DataHeroSkill> relic, E_RelicRangeType rangeType, bool isLongRangeMainHero);

 private:
  Shared<DataHeroSkill> _relic;
  bool _isSelected = false;
  bool _canTurn = false;
  bool _isLongRangeFace = false;
  ScopedSubscription _flipCardDisposable;
};

class RelicShopViewItem : public RelicCardBase {
 public:
  NESTED_ENUM(E_ButtonType, DISABLE);
  COMPONENT(RelicShopViewItem, RelicCardBase)
  SETTINGS((Ptr<UITypeSetting>, _battleType),  // free, or with a price
           (Ptr<UITypeSetting>, _grade),       // one that can't be bought, then by grade
           (Ptr<Image>, _icon), (Ptr<Label>, _point), (Ptr<Image>, _motionImage),
           (std::vector<AssetLink<Sprite>>, _motionSprites))  // of the shuffle, by grade
 public:
  DataRelicShopItem Data;

  Task<> InitializeAsync(DataRelicShopItem data, bool isLongRangeMainHero);
  void SetEnable(bool isEnable);
  bool IsDisable() const { return !_isEnabled; }
  // The offer was raised to that grade.
  void SetMotionImage(int grade);

 private:
  bool _isEnabled = true;
  ScopedSubscription _disposable;  // of the points
};

class RelicShopInvasionViewItem : public RelicCardBase {
  COMPONENT(RelicShopInvasionViewItem, RelicCardBase)
  SETTINGS((Ptr<UITypeSetting>, _step), (Ptr<Image>, _groupIcon), (Ptr<Image>, _skillIcon))
 public:
  DataRelicShopInvasionItem Data;
  Task<> InitializeAsync(DataRelicShopInvasionItem data, bool isLongRangeMainHero);
  void SetStep(const InvasionSkillData& data) { Ui::Look(_step, data.Level - 1); }
};

// Tells about one relic.
class RelicShopSelectInfoView : public Component {
  COMPONENT(RelicShopSelectInfoView, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _title), (Ptr<Label>, _desc),
           (std::vector<AssetLink<Sprite>>, _frameSprites),  // by grade
           (Ptr<Image>, _gradeFrame), (Ptr<Object>, _root))
 public:
  void Initialize();
  Task<> ShowInfoAsync(Shared<DataHeroSkill> skill);
};

}  // namespace Korvane
