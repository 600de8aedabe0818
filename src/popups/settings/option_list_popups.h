#pragma once

#include "ui/kit/popup_kit.h"

namespace Korvane {

// Choices of which one is marked. A tap moves the mark.
class OptionListPopup : public PopupBase {
  COMPONENT_BASE(OptionListPopup, PopupBase)
  SETTINGS((Ptr<ScrollList>, _listView))  // of buttons
 protected:
  template <class Value, class NameOf, class Pick>
  void Offer(std::vector<Value> values, Value current, NameOf nameOf, Pick pick) {
    _marked = static_cast<int>(current);
    _listView->Show<UIButton>(std::move(values), [=, this](UIButton& row, Value value) {
      row.SetName(nameOf(value));
      row.SetSelect(static_cast<int>(value) == _marked);
      OnTap(row, this, [=, this] {
        _marked = static_cast<int>(value);
        pick(value);
        _listView->Refresh();
      });
    });
  }

 private:
  int _marked = 0;
};

class PopupLanguageList final : public OptionListPopup {
  COMPONENT(PopupLanguageList, OptionListPopup)
  SETTINGS((Ptr<Button>, _okButton))
 public:
  // Gives the language that is marked when the popup closes. Applying it is up to the opener.
  Task<E_Language> ShowAsync(std::vector<E_Language> languages, E_Language currentLanguage);

 private:
  E_Language _chosen{};
};

// These two apply each pick at once, and save the last.
class GraphicsListPopup final : public OptionListPopup {
  COMPONENT(GraphicsListPopup, OptionListPopup)
 public:
  Task<> ShowAsync(std::vector<PerformanceType> performanceTypes);
};

class ResolutionListPopup final : public OptionListPopup {
  COMPONENT(ResolutionListPopup, OptionListPopup)
  SETTINGS((Ptr<Button>, _button))  // closes it
 public:
  Task<> ShowAsync(std::vector<ResolutionType> resolutionTypes);
};

}  // namespace Korvane
