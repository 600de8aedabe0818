/*
 * Sets the buttons and texts that both fusion views share, from flags that the calling view works
 * out from its own board and batch.
 */
#include "scenes/workroom/fusion_board.h"

#include "popups/help/popup_help.h"
#include "popups/inventory/inventory_types.h"

namespace Korvane {

void FusionViewBase::BindHelp(E_GuideType guide) {
  OnTap(_infoButton, this, [guide] { return OpenPopupAsync<PopupHelpCommon>(guide); });
}

void FusionViewBase::ShowProgress(bool hasBase, bool isReady) {
  Ui::Show(_emptyTextObject, !hasBase);
  Ui::Show(_recipeObject, hasBase);
  _combineBtn->SetButtonType(ButtonTypeOf(isReady));
}

void FusionViewBase::ShowAutoButton(bool hasBatch, bool hasRedDot) {
  _autoCombineBtn->SetButtonType(ButtonTypeOf(hasBatch));
  // A red dot asked for without a batch stays hidden.
  _autoCombineBtn->SetRedDot(hasBatch && hasRedDot);
}

}  // namespace Korvane
