#pragma once

#include "battle/popups/relic_popups.h"
#include "battle/views/relic_cards.h"
#include "engine/core/loop.h"
#include "engine/ui/toggle.h"
#include "framework/presentation/popup/popup_base.h"
#include "master/story_masters.h"
#include "ui/text/typewrite_text.h"

// What the popups that offer relics have in common.
namespace Korvane {

// Who reads the offers: heroes who fight from afar and others read different texts.
struct RelicReaders {
  static RelicReaders OfParty();
  // With which the player reads relics that are for all as his other hero does. On means close range.
  void ShowSwitch(const Ptr<Object>& root, Toggle& rangeSwitch, bool isAnyForAll) const;
  bool IsLongRangeMain = false;
  bool Differ = false;  // the partner reads the other text
};

// Speaks lines in a bubble, the parent of its text, that comes and goes by itself.
class RelicSpeechBubble {
 public:
  void Say(const Ptr<TypewriteText>& text, Row<InterfaceDialogueMaster> line);
  void Hide(const Ptr<TypewriteText>& text);

 private:
  DelayedCall _startDelay, _deleteDelay;
  Subscription _typed;
};

// One relic out of a few, free of charge.
class RelicChoiceBase : public PopupBase {
  COMPONENT_BASE(RelicChoiceBase, PopupBase)
  SETTINGS((std::vector<Ptr<RelicShopViewItem>>, _relicItems, 3), (Ptr<UIButton>, _selectButton),
           (Ptr<Object>, _rangeSwitchRoot), (Ptr<Toggle>, _rangeSwitch),
           (Ptr<CanvasGroup>, _contentsCanvasGroup))
 public:
  void Select(RelicShopViewItem* card);

 protected:
  Task<> OfferAsync(Relics selectSkills);
  // Without a relic where none was tapped.
  Task<DataRelicShopItem> ChooseAsync();

 private:
  void Confirm();
  DataRelicShopItem _selectedRelic;
};

// In an event's room, by somebody who speaks.
class PopupRelicSelect final : public RelicChoiceBase, public IPopupRelicSelect {
  COMPONENT(PopupRelicSelect, RelicChoiceBase)
  SETTINGS((Ptr<TypewriteText>, _typewriteText), (Ptr<Label>, _name), (Ptr<Label>, _desc))
 public:
  // The script may be null. It stays hidden until it is shown.
  Task<> InitializeAsync(Row<StageEventScriptMaster> scriptMaster, Relics selectSkills) override;
  Task<DataRelicShopItem> ShowAsync(Row<StageEventScriptMaster> scriptMaster) override;

 private:
  RelicSpeechBubble _bubble;
};

// Weapon relics of the invasion event.
class PopupRelicInvasion final : public RelicChoiceBase, public IPopupRelicInvasion {
  COMPONENT(PopupRelicInvasion, RelicChoiceBase)
 public:
  Task<> InitializeAsync(Relics selectSkills) override { return OfferAsync(std::move(selectSkills)); }
  Task<DataRelicShopItem> ShowAsync() override { return ChooseAsync(); }
};

// One relic, for a penalty on the run.
class PopupRelicDeathCall final : public PopupBase, public IPopupRelicDeathCall {
  COMPONENT(PopupRelicDeathCall, PopupBase)
  SETTINGS((Ptr<TypewriteText>, _typewriteText), (Ptr<Label>, _name), (Ptr<Label>, _desc),
           (Ptr<Label>, _penalty), (Ptr<RelicShopViewItem>, _relicItem), (Ptr<Button>, _yesButton),
           (Ptr<Object>, _rangeSwitchRoot), (Ptr<Toggle>, _rangeSwitch))
 public:
  Task<> InitializeAsync(Row<StageEventScriptMaster> scriptMaster, Shared<DataHeroSkill> selectSkill,
                         std::string penalty) override;
  // 1 when the player accepts, else -1.
  Task<int> ShowAsync(Row<StageEventScriptMaster> scriptMaster) override;

 private:
  RelicSpeechBubble _bubble;
};

// All about one relic.
class PopupRelicDetail final : public PopupBase {
  COMPONENT(PopupRelicDetail, PopupBase)
  SETTINGS((Ptr<Label>, _desc), (Ptr<RelicIconViewItem>, _iconViewItem))
 public:
  Task<> ShowAsync(Shared<DataHeroSkill> heroSkill);
  // In a popup of its own.
  static Task<> OpenAsync(Shared<DataHeroSkill> heroSkill);
};

}  // namespace Korvane
