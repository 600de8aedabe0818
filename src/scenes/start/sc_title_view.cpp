/*
 * Fills in the title's version and ID texts and decides which of its objects are active.
 */
#include "scenes/start/sc_title_view.h"

#include "common/localization/localize.h"
#include "engine/core/log.h"
#include "userdata/device/user_account.h"

namespace Korvane {

REGISTER_COMPONENT(ScTitleView);

void ScTitleView::Initialize(const std::string& versionText) {
  _textVersion->text = Localize::Get("UI_TITLESCENE_TXT_VERSION") + " " + versionText;
  int64_t account = 0;
  // A failed read is only logged: account stays 0, which hides the ID text below, and the title
  // still gets its texts.
  try {
    account = UserAccount::Load().Uuid;
  } catch (const std::exception& error) {
    LogError("The account on this device can't be read: {}", error.what());
  }
  _textUuid10->Host().SetActive(account != 0);
  _textUuid10->text = fmt::format("{}:{}", Localize::Get("UI_TITLESCENE_TXT_ID"), account);
  if (_debugStartButton) _debugStartButton->Host().SetActive(false);
}

}  // namespace Korvane
