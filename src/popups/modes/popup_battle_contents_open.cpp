/*
 * Tells the player that a side mode has opened, with its name, description and picture. One table
 * decides both which modes have a notice and which texts they get, so Announces and ShowAsync
 * can't disagree.
 */
#include "popups/modes/popup_battle_contents_open.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleContentsOpen);

namespace {

struct ModeNotice {
  E_WorldType Mode;
  std::string_view NameKey, DescKey;
};
constexpr ModeNotice modeNotices[] = {
    {E_WorldType::Storehouse, "UI_SUBWORLD_TXT_SCENETITLE", "UI_WORLD_TXT_UNLOCK_DESCRIPTION_STOREHOUSE"},
    {E_WorldType::Durirude, "UI_DURIRUDE_TXT_SCENETITLE", "UI_WORLD_TXT_UNLOCK_DESCRIPTION_DURIRUDE"},
    {E_WorldType::Zedizev, "UI_ZEDIZEV_TXT_SCENETITLE", "UI_WORLD_TXT_UNLOCK_DESCRIPTION_ZEDIZEV"}};

const ModeNotice* NoticeOf(E_WorldType mode) {
  auto notice = std::ranges::find(modeNotices, mode, &ModeNotice::Mode);
  return notice == std::end(modeNotices) ? nullptr : notice;
}

}  // namespace

bool PopupBattleContentsOpen::Announces(E_WorldType worldType) { return NoticeOf(worldType) != nullptr; }

Task<> PopupBattleContentsOpen::ShowAsync(E_WorldType worldType) {
  // A mode without a row changes nothing here, yet the popup still opens, so ask Announces first.
  if (auto* notice = NoticeOf(worldType)) {
    SetTitle(Localize::Get("UI_WORLD_TXT_UNLOCK_TITLE", {Localize::Get(notice->NameKey)}));
    Ui::Localized(_desc, notice->DescKey);
    // The picture's name ends in the enum's name, so a new row in the table needs a matching
    // picture too.
    Ui::Picture(_picture, {"Atlas_SceneGloomrift", "Img_Open_Contents_" + EnumName(worldType)});
  }
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
