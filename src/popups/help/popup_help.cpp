/*
 * Fills the help popups that need data. The common one copies an entry for each tip filed under
 * the screen's guide type, and the one for side worlds puts configured numbers into a single text.
 * Both finish their content before they wait for the popup to close.
 */
#include "popups/help/popup_help.h"

#include "engine/templates/template.h"
#include "master/config_masters.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupHelpCommonItem);
REGISTER_COMPONENT(PopupHelpCommon);
REGISTER_COMPONENT(PopupHelp);
REGISTER_COMPONENT(PopupHelpDurirude);
REGISTER_COMPONENT(PopupHelpSeasonPass);
REGISTER_COMPONENT(PopupHelpSubworld);

void PopupHelpCommonItem::Initialize(const std::string& titleKey, const std::string& descKey) {
  Ui::Localized(_titleText, titleKey);
  Ui::Localized(_descText, descKey);
}

Task<> PopupHelpCommon::ShowAsync(E_GuideType guideType) {
  // The template itself stays hidden, and each copy is switched on only after its texts are set.
  Ui::Show(_objBase, false);
  for (auto& tip : GuideTipMaster::Where<&GuideTipMaster::Guide_Locate>(EnumName(guideType))) {
    auto& entry = Instantiate(*_objBase, _contentRoot.Get());
    entry.Initialize(tip->Title_Key, tip->Body_Key);
    entry.Host().SetActive(true);
  }
  co_await ShowAndWaitAsync();
}

Task<> PopupHelpSubworld::ShowAsync() {
  std::string resetTime = GlobalConfigMaster::GetString("WorldResetTime", "");
  // Only the hour of the reset time goes into the text: "05:00" gives "05". Without a colon, find
  // returns npos and substr keeps the whole string.
  Ui::Localized(
      _ticketDesc, "POPUP_HELP_SUBWORLD_ENTER_TICKET_INFO",
      {resetTime.substr(0, resetTime.find(':')), GlobalConfigMaster::GetInt("SubWorldTicketBasicCount", 0),
       GlobalConfigMaster::GetInt("SubWorldRecoveryLimitCount", 0)});
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
