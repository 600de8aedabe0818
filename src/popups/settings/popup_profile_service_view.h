#pragma once

#include "ui/kit/popup_kit.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

// Links the account to one provider, or unlinks it. The last link stays.
class PopupProfileServiceLoginLink final : public Component {
  COMPONENT(PopupProfileServiceLoginLink, Component)
  SETTINGS((LinkingType, _linkType), (Ptr<UIButton>, _linkButton))
 public:
  void Initialize();

 private:
  bool IsLinked() const;
  Task<> OpenPopup(bool bLinking);
};

// The account page.
class PopupProfileServiceView final : public Component {
  COMPONENT(PopupProfileServiceView, Component)
  SETTINGS((std::vector<Ptr<Button>>, _servicePages),  // policy, inquiry and so on, which have no address yet
           (std::vector<Ptr<PopupProfileServiceLoginLink>>, _loginLinks), (Ptr<Object>, _couponRoot),
           (Ptr<Label>, _memberId), (Ptr<Button>, _memberIdCopy), (Ptr<Button>, _coupon),
           (Ptr<Button>, _logout), (Ptr<Button>, _withdraw))
 public:
  void Initialize();
};

// Customer service, by itself.
class PopupService final : public PopupBase {
  COMPONENT(PopupService, PopupBase)
  SETTINGS((std::vector<Ptr<Button>>, _servicePages), (Ptr<Button>, _withdraw))
 public:
  Task<> ShowAsync();
};

}  // namespace Korvane
