/*
 * Registers samples of the general message popups and toasts. Most return the popup's task, but
 * the question and the toast message return nothing.
 */
#include "app/journey/samples/samples.h"
#include "common/localization/localize.h"
#include "framework/presentation/popup/popup_system.h"
#include "framework/presentation/popup/popup_system_oneday.h"
#include "ui/popups/item_toast_message.h"

namespace Korvane {
namespace {

// Both texts are literals, which live as long as the program, so a popup may still read them after
// the lambda has returned.
constexpr const char* sampleNotice = "The gates of the rift close for an hour tonight.";
constexpr const char* sampleQuestion = "Spend 100 Moonstones?";

// The question's task is dropped with Forget, so its sample is over at once and the answer goes
// nowhere.
[[maybe_unused]] const bool systemSamples = AddSamples({
    {"PopupSystem", [] { return App::Popup->ShowOkAsync(sampleNotice); }},
    {"PopupSystem question", [] { App::Popup->ShowYesNoAsync(sampleQuestion).Forget(); }},
    {"PopupSystemNotice", [] { return ShowSample<PopupSystemNotice>(2, sampleNotice); }},
    {"PopupSystemOneday", [] { return ShowSample<PopupSystemOneday>(sampleQuestion); }},
    {"ToastMessage", [] { App::Popup->ShowToastMessage("TOASTMSG_SELECT_RELIC"); }},
    {"ItemToastMessage",
     [] {
       // The item is built from the first row of the item table, which must exist.
       return ShowSample<ItemToastMessage>(std::make_shared<DataItem>(ItemMaster::GetList().front(), 5));
     }},
});

}  // namespace
}  // namespace Korvane
