#pragma once

#include "data/enums/common_enums.h"
#include "framework/presentation/popup/popup_base.h"

namespace Korvane {

class PopupHelpCommonItem final : public Component {
  COMPONENT(PopupHelpCommonItem, Component)
  SETTINGS((Ptr<Label>, _titleText), (Ptr<Label>, _descText))
 public:
  void Initialize(const std::string& titleKey, const std::string& descKey);
};

// The rules of a screen: all that the table of tips files under it.
class PopupHelpCommon final : public PopupBase {
  COMPONENT(PopupHelpCommon, PopupBase)
  SETTINGS((Ptr<PopupHelpCommonItem>, _objBase),
           (Ptr<Object>, _contentRoot))  // the entry that is copied, and where to
 public:
  Task<> ShowAsync(E_GuideType guideType);
};

// A page of help that is all in its layout: that of the heroes.
class PopupHelp : public PopupBase {
  COMPONENT(PopupHelp, PopupBase)
 public:
  Task<> ShowAsync() { co_await ShowAndWaitAsync(); }
};

class PopupHelpDurirude final : public PopupHelp {
  COMPONENT(PopupHelpDurirude, PopupHelp)
};

class PopupHelpSeasonPass final : public PopupHelp {
  COMPONENT(PopupHelpSeasonPass, PopupHelp)
};

// Tells how the tickets of the side worlds come back.
class PopupHelpSubworld final : public PopupBase {
  COMPONENT(PopupHelpSubworld, PopupBase)
  SETTINGS((Ptr<Label>, _ticketDesc))
 public:
  Task<> ShowAsync();
};

}  // namespace Korvane
