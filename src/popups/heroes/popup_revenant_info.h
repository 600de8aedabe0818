#pragma once

#include "common/navigation/open_popup.h"
#include "ui/status/character_status_view.h"

namespace Korvane {

// A hero, held or not, at the best that it can become; and what a held one is now.
class PopupRevenantInfo final : public PopupBase, public IPopupRevenantInfo {
  COMPONENT(PopupRevenantInfo, PopupBase)
  SETTINGS((Ptr<Object>, _spineRoot), (Ptr<CharacterStatusView>, _statusView), (Ptr<Label>, _present))
 public:
  Task<> ShowAsync(Shared<UserCharacterModel> characterModel) override;

 private:
  Task<> FillAsync(Shared<UserCharacterModel> characterModel);
};

// All the stats of a hero.
class PopupStatusDetail final : public PopupBase {
  COMPONENT(PopupStatusDetail, PopupBase)
  SETTINGS((Ptr<CharacterStatusView>, _statusView))
 public:
  Task<> ShowAsync(Shared<UserCharacterModel> characterModel);
  Task<> ShowAsync(Shared<DataCharacterHero> dataCharacter);
};

}  // namespace Korvane
