#pragma once

#include "engine/core/stream.h"
#include "engine/object/object.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/framework.h"

namespace Tarsel {

class PopupManager;

// A layer of popups; one that is kept across scenes.
class PopupRoot : public Component {
  COMPONENT(PopupRoot, Component)
  SETTINGS((Ptr<Canvas>, _canvas), (Ptr<Rectangle>, _contentsRoot))  // popups go below the contents root
};

// Where a popup stands above the screen.
ENUM(PopupLayer, Popup, Upper, System, Custom);

// Base of every popup. The popup manager creates it hidden; its own ShowAsync fills it, registers what closes
// it, shows it and waits:
//
//   Task<bool> PopupAsk::ShowAsync(std::string question) {
//     SetLabelText(questionText, question);
//     AddCloseTask(NextClick(yesButton), 1);
//     Show(true);
//     int id = co_await WaitInputAsync();
//     co_await HideAsync();
//     co_return id == 1;
//   }
//
// The id is -1 where it was closed without a choice, 1 for OK or yes, others for further buttons.
class PopupBase : public Component {
  COMPONENT(PopupBase, Component)
  SETTINGS((Ptr<Label>, _titleText), (Ptr<Button>, _outsideButton),  // the area outside the popup's body
           (Ptr<Button>, _closeButton),                              // may be the same
           (std::string, _openSound, "Outgame_Popup_Appear"))        // a sound effect; "None" for silence
 public:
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
  // With the standard ways to close it: outside button, close button, back key, ForceClose.
  virtual void Show(bool isCreateAsync);
  // The first of several tasks that are done counts. `onCloseAction` runs once the popup has hidden.
  void AddCloseTask(Task<> task, int id, std::function<void()> onCloseAction = {});
  Task<int> WaitInputAsync();
  virtual Task<> HideAsync();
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

 protected:
  void OnQuit() override { ForceClose(); }

 private:
  struct CloseTask {
    Task<> task;
    int id;
    std::function<void()> onCloseAction;
  };
  Task<Object*> AddPartAsync(std::string templateName, Object* parent);

  PopupManager* _manager = nullptr;
  Ptr<PopupRoot> _root;
  Subject<Unit> _closeEvent;
  std::vector<CloseTask> _closeTaskList;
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
