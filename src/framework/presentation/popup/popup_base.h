#pragma once

#include "engine/core/stream.h"
#include "engine/object/object.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/framework.h"
#include "framework/presentation/widgets/button_of.h"

namespace Tarsel {

class PopupManager;

// A layer of popups; one that is kept across scenes.
class PopupRoot : public Component {
  COMPONENT(PopupRoot, Component)
  SETTINGS((Ptr<Canvas>, _canvas), (Ptr<Rectangle>, _contentsRoot))  // popups go below the contents root
};

// Where a popup stands above the screen.
ENUM(PopupLayer, Popup, Upper, System, Custom);

// Base of every popup. OpenPopupAsync creates it hidden; its own ShowAsync fills it, says what closes it,
// shows it and waits:
//
//   Task<bool> PopupAsk::ShowAsync(std::string question) {
//     Ui::Text(_question, question);
//     CloseOn(_yesButton, Confirmed);
//     co_return co_await ShowAndWaitAsync() == Confirmed;
//   }
//
// An id tells how it was closed: Dismissed, Confirmed, or a number of the popup's own for a further button.
class PopupBase : public Component {
  COMPONENT(PopupBase, Component)
  SETTINGS((Ptr<Label>, _titleText), (Ptr<Button>, _outsideButton),  // the area outside the popup's body
           (Ptr<Button>, _closeButton),                              // may be the same
           (std::string, _openSound, "Outgame_Popup_Appear"))        // a sound effect; "None" for silence
 public:
  static constexpr int Dismissed = -1, Confirmed = 1;

  // Closing from outside does nothing while this is set.
  bool isBlockClose = false;
  Subject<Unit> OnHideComplete;
  Subject<Unit> OnShowComplete;

  void Initialize(PopupManager& manager, PopupRoot* root);
  PopupRoot* Root() const { return _root.Get(); }
  virtual PopupLayer LayerRoot() const { return PopupLayer::Popup; }
  // The newest of a kind closes the older one; empty for popups that stand side by side.
  virtual std::string_view ReplacesKind() const { return {}; }

  void SetTitle(std::string_view title);
  // Shows it, waits until it is closed and removes it. Its parts are gone afterwards, its own members are
  // not.
  Task<int> ShowAndWaitAsync();
  // A tap on the button, of whatever kind, closes it. A missing button closes nothing.
  template <class AnyButton>
  void CloseOn(const AnyButton& button, int id = Dismissed) {
    if (auto* plain = ButtonOf(button)) CloseOnClick(*plain, id);
  }
  // From its own handlers, for example after a purchase.
  void Close(int id = Dismissed);
  bool WasShown() const { return _wasShown; }

  // ── The steps of ShowAndWaitAsync, for popups that do something between them ──
  // With the standard ways to close it: outside button, close button, back key, ForceClose.
  virtual void Show(bool isCreateAsync);
  // The first of several tasks that are done counts. `onCloseAction` runs once the popup has hidden.
  void AddCloseTask(Task<> task, int id, std::function<void()> onCloseAction = {});
  Task<int> WaitInputAsync();
  virtual Task<> HideAsync();

  // From outside. One that is still being filled closes as soon as it waits.
  void ForceClose();
  // What the back key does.
  virtual Task<> ClosePopupBackKey();
  void HideOutside();
  // Lays it out anew over several frames, from the outside in.
  Task<> RebuildLayout();

  // The back key is swallowed without closing it.
  bool DisableBackKey() const { return _isDisableBackKey; }
  void SetDisableBackKey(bool disable) { _isDisableBackKey = disable; }
  // The same for a while; on until it is shown.
  bool BackKeyLock() const { return _isBackKeyLock; }
  void SetBackKeyLock(bool lock) { _isBackKeyLock = lock; }

  // A copy of a part's template, by its class or by name, below `parent` or the popup. Null, with a line in
  // the log, where there is none.
  template <class T>
  Task<T*> AddComponentAsync(Object* parent = nullptr,
                             std::string templateName = std::string(T::Class().name)) {
    auto* part = co_await AddPartAsync(std::move(templateName), parent);
    co_return part ? part->template Get<T>() : nullptr;
  }

 private:
  struct CloseTask {
    Task<> task;
    int id;
    std::function<void()> onCloseAction;
  };
  void CloseOnClick(Button& button, int id);
  Task<Object*> AddPartAsync(std::string templateName, Object* parent);

  PopupManager* _manager = nullptr;
  Ptr<PopupRoot> _root;
  Subject<Unit> _closeEvent;
  std::vector<CloseTask> _closeTaskList;
  std::optional<int> _closedWith;
  bool _wasShown = false;
  bool _isDisableBackKey = false;
  bool _isBackKeyLock = true;
};

// A popup that needs no code of its own.
class PopupPlain : public PopupBase {
  COMPONENT(PopupPlain, PopupBase)
};

// The next click of a button, with its sound. Cancelled when the button goes.
Task<> OnClickWithSoundAsync(Ptr<Button> button, std::string sound = "Touch");

// The next value of a stream, as something that closes a popup.
Task<> NextOf(Stream<Unit> stream);

}  // namespace Tarsel
